import { storedUser } from '../session'
import { keepText, readText, removeKey, type StorageKey, writeText } from '../storage'
import { mayReload } from '../unsaved'

let isSomebodyElses = false
/**
 * Another tab has signed in as somebody else, and this one is kept for the text in it. It speaks for nobody then: what
 * it saves would go into the other account.
 */
export function disownSession(isOthers: boolean) {
  isSomebodyElses = isOthers
}
export const getToken = () => (isSomebodyElses ? null : readText('kordyx_token') || null)
/** "" means all shops. */
export const getActiveShopId = () => readText('kordyx_active_shop_id') ?? ''

/** The key of a setting that belongs to one user of this browser. */
export function userScopedKey<K extends StorageKey>(key: K): K | `${K}:${number}` {
  const id = storedUser()?.id
  return typeof id === 'number' ? `${key}:${id}` : key
}

/** The chosen shop goes with its account: the next one to sign in may have others. */
const SESSION_KEYS: StorageKey[] = ['kordyx_token', 'kordyx_user', 'kordyx_active_shop_id']
const ACTING_KEYS: StorageKey[] = ['kordyx_token_admin_backup', 'kordyx_impersonation_email', 'kordyx_ai_chat']

/** Signs out on this device, an operator's own session behind an acting one included. */
export function forgetSession() {
  for (const key of [...ACTING_KEYS, ...SESSION_KEYS]) removeKey(key)
}
export function logout() {
  if (!mayReload()) return
  forgetSession()
  location.replace('/')
}

/** Begins to act as another user. An operator's own token that is already set aside stays the one to return to. */
export function beginActing(token: string, email: string) {
  keepText('kordyx_token_admin_backup', readText('kordyx_token_admin_backup') || (getToken() ?? ''))
  writeText('kordyx_impersonation_email', email)
  writeText('kordyx_token', token)
  removeKey('kordyx_ai_chat')
  removeKey('kordyx_active_shop_id')
}

/** Ends acting as another user; false when nobody does. */
export function restoreOperatorSession(): boolean {
  const own = readText('kordyx_token_admin_backup')
  if (!own) return false
  writeText('kordyx_token', own)
  for (const key of ACTING_KEYS) removeKey(key)
  removeKey('kordyx_active_shop_id')
  return true
}

/** For a session that the server no longer knows. True when an operator who acted as somebody got his own one back. */
export function dropRefusedSession(): boolean {
  for (const key of SESSION_KEYS) removeKey(key)
  return restoreOperatorSession()
}
