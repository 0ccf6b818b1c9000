import { refreshKeys } from '@/core/api/reads'
import type { AdminUserRecord } from '../adminUser'
import { adminRequest, alertFailure, METRICS_PATH, THREADS_PATH, USERS_PATH } from '../consoleData'

export const refreshUsers = () => refreshKeys(USERS_PATH, METRICS_PATH)

export const saveUserNote = (id: number, admin_note: string) =>
  adminRequest(`${USERS_PATH}/${id}/note`, 'PATCH', { admin_note }, USERS_PATH)
export const blockUser = (id: number, note: string) =>
  adminRequest(`${USERS_PATH}/${id}/block`, 'POST', { note }, USERS_PATH)
export const unblockUser = (id: number) => adminRequest(`${USERS_PATH}/${id}/unblock`, 'POST', undefined, USERS_PATH)

export const toggleInternalMark = ({ id, is_internal }: AdminUserRecord) =>
  adminRequest(`${USERS_PATH}/${id}`, 'PATCH', { is_internal: !is_internal }).catch(alertFailure).then(refreshUsers)

export async function deleteUser({ id, email, shops_count, orders_count }: AdminUserRecord) {
  const losses = `• ${shops_count} ФОП(ів)\n• ${orders_count} замовлень\n• продукти, склад, AI логи, платежі`
  if (!confirm(`Видалити юзера ${email}?\n\nЦе видалить ВСЕ:\n${losses}\n\nДія незворотня.`)) return
  await adminRequest(`${USERS_PATH}/${id}`, 'DELETE', undefined, USERS_PATH, METRICS_PATH, THREADS_PATH).catch(
    alertFailure,
  )
}
