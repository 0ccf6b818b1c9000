import { refreshKeys } from '@/core/api/reads'
import { adminRequest, useAdminRead } from '../consoleData'
import type { AssistantAccountRecord, AssistantChats, AssistantFunnel, AssistantUserRecord } from '../mascotRecords'

const CHATS = '/api/onboarding/admin/chats'

export function useAssistantChats(days: number, status: string, search: string) {
  const filters = `${status && `&status=${status}`}${search && `&q=${encodeURIComponent(search)}`}`
  return useAdminRead<AssistantChats>(`${CHATS}?days=${days}${filters}`, 30)
}
export const useAssistantAccounts = (days: number) =>
  useAdminRead<{ items: AssistantAccountRecord[] }>(`/api/onboarding/admin/accounts?days=${days}`, 60)
export const useAssistantFunnel = (days: number, isOpen: boolean) =>
  useAdminRead<AssistantFunnel>(isOpen ? `/api/onboarding/admin/funnel?days=${days}` : null, 120)
export const useAssistantUser = (id: number) => useAdminRead<AssistantUserRecord>(`/api/onboarding/admin/user/${id}`)

/** After a lost answer too the talks are read again: they show whether the words have arrived. */
export const sayAsMascot = (user_id: number, text: string, mode: 'bubble' | 'chat') =>
  adminRequest('/api/onboarding/admin/say', 'POST', { user_id, text, mode }).finally(() => refreshKeys(CHATS))
