/*
 * Reads and changes user accounts for the console's list. Block, unblock, mark and deletion go
 * through `adminWrite`, while a saved note is patched straight into the cached list. Blocking,
 * unblocking and note saving pass a failure on to the caller; the mark and the deletion show it in
 * an alert and then end normally.
 */
import { at } from '@/core/api/contract'
import { refreshKeys, setRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { AdminUserRecord } from '../adminUser'
import { adminWrite, alertFailure, METRICS_PATH, THREADS_PATH, USERS_PATH } from '../consoleData'

export const refreshUsers = () => refreshKeys(USERS_PATH, METRICS_PATH)

/**
 * Reads the whole list and picks one row, so the result is undefined when the list no longer holds
 * this id.
 */
export const readUserNote = async (id: number) =>
  (await readOnce(USERS_PATH)).users.find((user) => user.id === id)?.admin_note
/**
 * The cache is touched only after the PATCH succeeds, so a refused note leaves the list as it was.
 */
export async function saveUserNote(id: number, admin_note: string) {
  await sendJson('PATCH', at('/api/admin/users/:id/note', { id }), { admin_note })
  // A row that a search brings back before the next poll would show the older note.
  await setRead(
    USERS_PATH,
    (known) => known && { users: known.users.map((user) => (user.id === id ? { ...user, admin_note } : user)) },
  )
}
export const blockUser = (id: number, note: string) =>
  adminWrite(sendJson('POST', at('/api/admin/users/:id/block', { id }), { note }), USERS_PATH)
export const unblockUser = (id: number) =>
  adminWrite(sendJson('POST', at('/api/admin/users/:id/unblock', { id })), USERS_PATH)

/**
 * `catch` stands before `then`, so the list and the metrics are read again even after a failed
 * write.
 */
export const toggleInternalMark = ({ id, is_internal }: AdminUserRecord) =>
  adminWrite(sendJson('PATCH', at('/api/admin/users/:id', { id }), { is_internal: !is_internal }))
    .catch(alertFailure)
    .then(refreshUsers)

export async function deleteUser({ id, email, shops_count, orders_count }: AdminUserRecord) {
  const losses = `• ${shops_count} ФОП(ів)\n• ${orders_count} замовлень\n• продукти, склад, AI логи, платежі`
  if (!confirm(`Видалити юзера ${email}?\n\nЦе видалить ВСЕ:\n${losses}\n\nДія незворотня.`)) return
  await adminWrite(
    sendJson('DELETE', at('/api/admin/users/:id', { id })),
    USERS_PATH,
    METRICS_PATH,
    THREADS_PATH,
  ).catch(alertFailure)
}
