import { at } from '@/core/api/contract'
import { setRead, useRead } from '@/core/api/reads'
import { useNow } from '@/core/useNow'
import { countTasks } from '@/crm/task'
import type { MobilePermissions } from '../permissions'

export const POLLED = { refreshInterval: 30_000 }
const SUPPORT_UNREAD = '/api/support/unread'

/** Their counts follow from the list: the service's own end the day at Kyiv's midnight, not at the user's. */
export const OPEN_TASKS = at('/api/tasks', { status: 'open', include_subtasks: true })

/** The badges of the dock and the menu. */
export function useCounters(perm: MobilePermissions, isSupportOpen: boolean) {
  const chats = useRead(perm.can('chats') ? '/api/chats/counts' : null, POLLED)
  const tasks = useRead(perm.can('tasks') ? OPEN_TASKS : null, POLLED)
  const support = useRead(isSupportOpen ? null : SUPPORT_UNREAD, POLLED)
  // The answer stays the same while a task comes due.
  useNow(60_000)
  return {
    chats: chats.data,
    tasks: tasks.data && countTasks(tasks.data.items),
    supportUnread: support.data?.unread ?? 0,
    hasFailed: [chats, tasks].some(({ data, error }) => error && !data),
  }
}
export type Counters = ReturnType<typeof useCounters>

export const clearSupportUnread = () => setRead(SUPPORT_UNREAD, { unread: 0 })
