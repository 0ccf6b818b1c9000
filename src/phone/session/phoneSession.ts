import { useSyncExternalStore } from 'react'
import { forgetDrafts } from '@/conversations/drafts'
import { beginActing, forgetSession, getToken, restoreOperatorSession } from '@/core/api/browserSession'
import { at } from '@/core/api/contract'
import { authHeaders, type Face } from '@/core/api/face'
import { sendJson } from '@/core/api/requests'
import type { SignedIn } from '@/core/session'
import { keepText, readText, removeKey } from '@/core/storage'
import { forgetKept, mayReload } from '@/core/unsaved'
import { answerTo, phoneFailure } from '../api'
import { forgetDevice } from '../notifications/pushData'
import { clearOfflineCache } from '../offlineCache'
import { setOffline } from '../offlineState'
import { revokeWidgetToken } from './widgetToken'

const subscribers = new Set<() => void>()
function subscribe(tell: () => void) {
  subscribers.add(tell)
  return () => void subscribers.delete(tell)
}
function tellAll() {
  for (const tell of subscribers) tell()
}
export const useSessionToken = () => useSyncExternalStore(subscribe, getToken)

export function beginSession({ token, user }: SignedIn) {
  keepText('kordyx_token', token)
  keepText('kordyx_user', JSON.stringify(user))
  tellAll()
}

/** Every way out ends here: the next person on this phone finds nothing of the last. */
function endSession() {
  forgetSession()
  revokeWidgetToken()
  removeKey('kx_bio_lock')
  forgetDrafts()
  forgetKept()
  clearOfflineCache()
  setOffline(false)
  tellAll()
}

export function phoneLogout() {
  forgetDevice()
  endSession()
}

/** The shop is named request by request: the workspace's choice in the same browser plays no part. */
export const PHONE_FACE: Face = {
  headers: authHeaders,
  read: answerTo,
  failure: phoneFailure,
  onSessionRefused(token) {
    // A late refusal of the last session must not end the next one.
    if (token && token === getToken()) endSession()
  },
}

export const actedForEmail = () => readText('kordyx_impersonation_email')

export async function enterImpersonation(userId: number) {
  const { token, user_email } = await sendJson('POST', at('/api/admin/users/:id/impersonate', { id: userId }))
  beginActing(token, user_email)
  startAsOther()
}

export function leaveImpersonation() {
  if (mayReload() && restoreOperatorSession()) startAsOther()
}

function startAsOther() {
  removeKey('kordyx_user')
  clearOfflineCache()
  location.reload()
}

export const changePassword = (current: string, new_password: string) =>
  sendJson('POST', '/api/auth/change-password', { current_password: current || null, new_password })
