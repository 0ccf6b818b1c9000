/*
 * Sends the signed-in user's own changes to the server and then brings the local copy up to date.
 * The name goes through a shared record of `/api/auth/me` that is cut down to `full_name`, while
 * the password and both second-factor switches hand their pending request to `changeMe`. Sessions
 * are read under one key, and removing them refreshes that same key.
 */
import { at } from '@/core/api/contract'
import { thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendForm, sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { formWith } from '@/core/api/upload'
import { writeRecord } from '@/core/api/writeRecord'
import { storedUser } from '@/core/session'
import { writeJson } from '@/core/storage'
import { changeMe, reloadMe } from '../meData'
import type { DeviceSessionRecord } from '../records'
import '../settingsContract'

const SESSIONS = '/api/me/sessions'

const ownName = recordAt('/api/auth/me', ({ full_name }) => ({ full_name }))
export const saveName = (full_name: string) =>
  writeRecord(ownName, {
    make: () => ({ full_name }),
    send: () => sendJson('POST', '/api/auth/update-profile', { full_name }),
  })

/** False when the server has named no picture. */
export async function uploadAvatar(file: File): Promise<boolean> {
  const answer = await sendForm('/api/profile/avatar', formWith(file))
  if (!answer.url) return false
  // The spread keeps the other stored fields and replaces `avatar_url` alone. It comes before the
  // reload, so a reload that fails still leaves the new picture stored.
  writeJson('kordyx_user', { ...storedUser(), avatar_url: answer.url })
  await reloadMe()
  return true
}

export const changePassword = (current_password: string, new_password: string) =>
  changeMe(sendJson('POST', '/api/auth/change-password', { current_password, new_password }))

/**
 * Changes nothing about the user yet, so it is not wrapped in `changeMe`: the caller needs the
 * setup answer itself, and `switchOnSecondFactor` later sends the code.
 */
export const beginSecondFactor = () => sendJson('POST', '/api/auth/2fa/setup-init')
export const switchOnSecondFactor = (code: string) => changeMe(sendJson('POST', '/api/auth/2fa/verify', { code }))
export const switchOffSecondFactor = (password: string, code: string) =>
  changeMe(sendJson('POST', '/api/auth/2fa/disable', { password, code }))

export const useDevices = () => useRead(SESSIONS)
/**
 * One DELETE per id, all started at once. `Promise.all` rejects on the first failure but does not
 * stop the rest, so some devices may be gone although the call failed.
 */
export const removeDevices = (ids: readonly DeviceSessionRecord['id'][]) =>
  thenRefreshed(Promise.all(ids.map((id) => sendJson('DELETE', at('/api/me/sessions/:id', { id })))), SESSIONS)
