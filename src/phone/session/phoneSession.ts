import { useSyncExternalStore } from 'react'
import { forgetDrafts } from '@/conversations/drafts'
import { beginActing, disownSession, forgetSession, getToken, restoreOperatorSession } from '@/core/api/browserSession'
import { at } from '@/core/api/contract'
import { authHeaders, type Face } from '@/core/api/face'
import { ApiError } from '@/core/api/failures'
import { refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { makeHearers } from '@/core/hearers'
import { forgetKept, restoreKept } from '@/core/kept'
import { leavePage } from '@/core/leavePage'
import { type SignedIn, storedUser } from '@/core/session'
import { keepText, readText, removeKey, writeText } from '@/core/storage'
import { hasUnsaved, mayReload } from '@/core/unsaved'
import { answerTo, phoneFailure, type ReadRules } from '../api'
import { httpErrorText } from '../httpErrorText'
import { forgetDevice } from '../notifications/pushData'
import { clearOfflineCache } from '../offlineCache'
import { setOffline } from '../offlineState'
import { revokeWidgetToken } from './widgetToken'

const hearers = makeHearers()
export const useIsSignedIn = () => useSyncExternalStore(hearers.listen, () => getToken() !== null)

/** Set when a session ends over something typed: its screens wait under the sign-in until their user is back. */
let waiting: { session: string; user: number | undefined } | null = null
/** Names the session whose screens are drawn. */
export const useDrawnSession = () => useSyncExternalStore(hearers.listen, () => waiting?.session ?? getToken())

export async function beginSession({ token, user }: SignedIn) {
  const last = waiting ? String(waiting.user) : readText('kx_last_user')
  if (last && last !== String(user.id)) {
    endSession()
    // The screens of the last user, and all that they have read, go before the next one's are drawn.
    await new Promise((done) => setTimeout(done))
  }
  removeKey('kx_last_user')
  keepText('kordyx_token', token)
  keepText('kordyx_user', JSON.stringify(user))
  disownSession(false)
  restoreKept()
  hearers.tell()
  if (waiting) void refreshKeys('/api/')
}

/** The next person on this phone finds nothing of the last. */
function endSession() {
  waiting = null
  forgetSession()
  revokeWidgetToken()
  removeKey('kx_bio_lock')
  removeKey('kx_last_user')
  forgetDrafts()
  forgetKept()
  clearOfflineCache()
  setOffline(false)
  hearers.tell()
}

/** Most often its own user signs in again: what he has written and set up stays until somebody else does. */
function suspendSession(token: string) {
  if (hasUnsaved()) waiting ??= { session: token, user: storedUser()?.id }
  // Whoever signs in meanwhile in another tab must not come to what waits here.
  disownSession(true)
  writeText('kx_last_user', String(storedUser()?.id))
  forgetSession()
  clearOfflineCache()
  setOffline(false)
  hearers.tell()
}

/** Another tab has signed out, or in as somebody else. */
export function leaveToOther(session: string, user: number | undefined) {
  if (!hasUnsaved()) return startAsOther()
  waiting ??= { session, user }
  clearOfflineCache()
  hearers.tell()
}

export function phoneLogout() {
  forgetDevice()
  endSession()
}

/** From the lock: most often its own user comes back by password, and finds what he has written. */
export function leaveLockedSession() {
  const token = getToken()
  if (!token) return
  forgetDevice()
  revokeWidgetToken()
  removeKey('kx_bio_lock')
  suspendSession(token)
}

/** The shop is named request by request: the workspace's choice in the same browser plays no part. */
export const PHONE_FACE: Face = {
  headers: authHeaders,
  emptyBody: {},
  async read<T>(address: string, rules: ReadRules) {
    if (getToken()) return answerTo<T>(address, rules)
    // Another tab may have signed out.
    hearers.tell()
    throw new ApiError(401, httpErrorText(401))
  },
  failure: phoneFailure,
  onSessionRefused(token) {
    // A late refusal of the last session must not end the next one.
    if (token && token === getToken()) suspendSession(token)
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
  clearOfflineCache()
  leavePage()
}

export const changePassword = (current: string, new_password: string) =>
  sendJson('POST', '/api/auth/change-password', { current_password: current || null, new_password })
