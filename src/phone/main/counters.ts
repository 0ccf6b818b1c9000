import { setRead, useRead } from '@/core/api/reads'
import type { MobilePermissions } from '../permissions'

export const POLLED = { refreshInterval: 30_000 }
const SUPPORT_UNREAD = '/api/support/unread'

/** The badges of the dock and the menu. */
export function useCounters(perm: MobilePermissions, isSupportOpen: boolean) {
  const chats = useRead(perm.can('chats') ? '/api/chats/counts' : null, POLLED)
  const tasks = useRead(perm.can('tasks') ? '/api/tasks/counts' : null, POLLED)
  const support = useRead(isSupportOpen ? null : SUPPORT_UNREAD, POLLED)
  return {
    chats: chats.data,
    tasks: tasks.data,
    supportUnread: support.data?.unread ?? 0,
    hasFailed: [chats, tasks].some(({ data, error }) => error && !data),
  }
}
export type Counters = ReturnType<typeof useCounters>

export const clearSupportUnread = () => setRead(SUPPORT_UNREAD, { unread: 0 })
