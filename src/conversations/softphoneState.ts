import { useReducer } from 'react'
import { sendEvent, useKordyxEvent } from '@/core/events'
import { readText, removeKey, writeText } from '@/core/storage'

export const SOFTPHONE_FLAG_KEY = 'kx_softphone_on'
/** Names for a moment the caller whom one window has refused: every window with the handset on rings. */
export const REFUSED_CALLER_KEY = 'kx_refused_caller'

interface SoftphoneState {
  /** The user wants it. */
  on: boolean
  status: 'off' | 'mic' | 'connecting' | 'ready' | 'error' | 'unavailable'
  error: string | null
  /** Until then the next call is the one that this page has asked for, and is taken without ringing. */
  expectUntil: number
  /** Both are there while the softphone is on the page. */
  enable?: () => Promise<boolean>
  disable?: () => void
}
export const softphoneState: SoftphoneState = {
  on: readText(SOFTPHONE_FLAG_KEY) === '1',
  status: 'off',
  error: null,
  expectUntil: 0,
}

export function updateSoftphone(patch: Partial<SoftphoneState>) {
  Object.assign(softphoneState, patch)
  sendEvent('softphone')
}
export function useSoftphone(): Readonly<SoftphoneState> {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useKordyxEvent('softphone', redraw)
  return softphoneState
}

export const setSoftphoneWanted = (isWanted: boolean) =>
  isWanted ? writeText(SOFTPHONE_FLAG_KEY, '1') : removeKey(SOFTPHONE_FLAG_KEY)

export function refuseInOtherWindows(caller: string) {
  writeText(REFUSED_CALLER_KEY, caller)
  removeKey(REFUSED_CALLER_KEY)
}
