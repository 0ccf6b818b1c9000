import { useCallback, useState } from 'react'
import { readSession } from '@/core/storage'
import type { AssistantAlert } from '../advice'
import type { GuideHint } from '../tour/guideHints'

export interface PanelState {
  open: boolean
  mode: 'step' | 'chat' | 'tour' | 'callback' | 'done' | 'reply'
  /** By an event or a follow-up: leaving the call-back form then closes the whole panel. */
  openedOnRequest: boolean
  /** Nobody asked for it: it makes room for whatever the seller turns to. */
  openedByItself: boolean
  /** The newcomer has gone to see what the welcome told of: the next step waits for the next visit. */
  isLookingAround: boolean
  introFilm: boolean
  replyThreadId: number
  tourIndex: number
  callbackTopic: string
  doneText: string
  /** The seller chose to connect the shop on the phone. */
  mobileContinue: boolean
  bubble: AssistantAlert | null
  guideHint: GuideHint | null
}
export type UpdatePanel = (change: Partial<PanelState>) => void

export function usePanelState() {
  const [panel, setPanel] = useState<PanelState>(() => ({
    open: false,
    mode: 'step',
    openedOnRequest: false,
    openedByItself: false,
    isLookingAround: false,
    introFilm: false,
    replyThreadId: 0,
    tourIndex: 0,
    callbackTopic: 'connect',
    doneText: '',
    mobileContinue: readSession('gb_mobile_ok') === '1',
    bubble: null,
    guideHint: null,
  }))
  // An opening panel takes the place of whatever the mascot was saying.
  const update = useCallback<UpdatePanel>(
    (change) =>
      setPanel((now) => ({
        ...now,
        ...(change.open && { bubble: null, guideHint: null, openedByItself: false }),
        ...change,
      })),
    [],
  )
  return [panel, update] as const
}
