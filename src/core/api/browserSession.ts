import { leavePage } from '../leavePage'
import { storedUser } from '../session'
import { keepText, readSession, readText, removeKey, type StorageKey, writeSession, writeText } from '../storage'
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

let shownShop: string | undefined
/** The next session in this tab may be another account's, which has other shops. */
const tabKey = () => `kx_tab_shop:${getToken()?.slice(-12)}` as const
function showInTab(id: string) {
  writeSession(tabKey(), id)
  shownShop = id
  return id
}
/**
 * "" means all shops. A tab keeps the one that it shows, also when it is loaded anew: two of them may stand side by side.
 * What was chosen last, in any tab, counts for new ones.
 */
export const getActiveShopId = () =>
  shownShop ?? showInTab(readSession(tabKey()) ?? readText('kordyx_active_shop_id') ?? '')
export function storeActiveShop(id: string) {
  showInTab(id)
  if (id) writeText('kordyx_active_shop_id', id)
  else removeKey('kordyx_active_shop_id')
}

/** The key of a setting that belongs to one user of this browser. */
export function userScopedKey<K extends StorageKey>(key: K): K | `${K}:${number}` {
  const id = storedUser()?.id
  return typeof id === 'number' ? `${key}:${id}` : key
}
/** Where it is found: an older version kept it for everybody in this browser. */
export function keptKey<K extends StorageKey>(key: K) {
  const own = userScopedKey(key)
  return readText(own) === null ? key : own
}

const SESSION_KEYS: StorageKey[] = ['kordyx_token', 'kordyx_user']
const ACTING_KEYS: StorageKey[] = ['kordyx_token_admin_backup', 'kordyx_impersonation_email', 'kordyx_ai_chat']

/** Signs out on this device, an operator's own session behind an acting one included. */
export function forgetSession() {
  for (const key of [...ACTING_KEYS, ...SESSION_KEYS]) removeKey(key)
  // It goes with its account: the next one to sign in may have others.
  storeActiveShop('')
}
export function logoutTo(address: string) {
  if (!mayReload()) return
  forgetSession()
  leavePage(() => location.replace(address))
}
export const logout = () => logoutTo('/')

/** By the user that is gone other tabs notice at once that the session is no longer theirs. */
function changeSession(token: string) {
  removeKey('kordyx_user')
  writeText('kordyx_token', token)
}

/** Begins to act as another user. An operator's own token that is already set aside stays the one to return to. */
export function beginActing(token: string, email: string) {
  keepText('kordyx_token_admin_backup', readText('kordyx_token_admin_backup') || (getToken() ?? ''))
  writeText('kordyx_impersonation_email', email)
  changeSession(token)
  removeKey('kordyx_ai_chat')
  storeActiveShop('')
}

/** Whoever signs in where an operator acts as somebody must not come to the operator's own session. */
export function forgetActing() {
  if (readText('kordyx_token_admin_backup')) for (const key of ACTING_KEYS) removeKey(key)
}

/** Ends acting as another user; false when nobody does. */
export function restoreOperatorSession(): boolean {
  const own = readText('kordyx_token_admin_backup')
  if (!own) return false
  changeSession(own)
  forgetActing()
  storeActiveShop('')
  return true
}

/** For a session that the server no longer knows. True when an operator who acted as somebody got his own one back. */
export function dropRefusedSession(): boolean {
  for (const key of SESSION_KEYS) removeKey(key)
  storeActiveShop('')
  return restoreOperatorSession()
}
