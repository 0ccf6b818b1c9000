/*
 * Keeps the home screen widget's own token in step with the session: one is requested and handed
 * to the native side after sign-in, and withdrawn on the server and the device when the session
 * ends. Local storage remembers the token and whose it is.
 */
import { getToken } from '@/core/api/browserSession'
import { sendJson } from '@/core/api/requests'
import type { SessionUser } from '@/core/session'
import { readText, removeKey, writeText } from '@/core/storage'

import { callNative, IS_IOS_NATIVE, tellNative } from '../native'
import { isRecentIosApp } from './nativeBuild'

const revoke = (token: string) => void sendJson('POST', '/api/widget/token/revoke', { token }).catch(() => {})

/** Gives the home screen's widget a token of this user's, unless it has one. */
export async function syncWidgetToken(user: Pick<SessionUser, 'id' | 'email' | 'impersonated'>) {
  // Taken before the first wait, to be compared once the new token has arrived.
  const session = getToken()
  try {
    if (user.impersonated || !(await isRecentIosApp())) return
    const who = user.email || String(user.id)
    const { hasToken } = await callNative('WidgetBridge', 'status')
    if (hasToken && readText('kx_widget_who') === who) return
    const { token } = await sendJson('POST', '/api/widget/token', {})
    // Signed out meanwhile: the widget would go on showing the account.
    if (session !== getToken()) return revoke(token)
    // The native side comes first: if it refuses, neither key is written.
    await callNative('WidgetBridge', 'setToken', { token, baseUrl: location.origin })
    writeText('kx_widget_token', token)
    writeText('kx_widget_who', who)
  } catch (problem) {
    console.warn('widget sync', problem)
  }
}

export function revokeWidgetToken() {
  // Read before the keys go, as the server needs the token itself to revoke it.
  const token = readText('kx_widget_token')
  if (token) revoke(token)
  removeKey('kx_widget_token')
  removeKey('kx_widget_who')
  if (IS_IOS_NATIVE) tellNative('WidgetBridge', 'clear')
}
