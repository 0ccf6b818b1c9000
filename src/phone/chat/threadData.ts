import type { ChatThreadDetail } from '@/conversations/chat'
import { refreshKeys, useRead } from '@/core/api/reads'
import type { ChatTemplateRecord } from '@/settings/chatTemplate'
import { apiPatch, apiPost } from '../api'

const threadAddress = (id: number) => `/api/chats/${id}`
const refreshChats = () => refreshKeys('/api/chats')

export const useOpenThread = (id: number) =>
  useRead<ChatThreadDetail>(threadAddress(id), { refreshInterval: 8_000, dedupingInterval: 0 })

export const useReplyTemplates = () =>
  (useRead<{ items?: ChatTemplateRecord[] }>('/api/chat-templates').data?.items ?? []).filter(
    ({ order_only }) => !order_only,
  )

export async function markRead(id: number) {
  await apiPatch(`${threadAddress(id)}/read`, {})
  void refreshChats()
}
export async function saveEdit(id: number, messageId: number, text: string) {
  await apiPatch(`${threadAddress(id)}/messages/${messageId}`, { text })
  await refreshChats()
}
export const suggestReply = async (id: number) =>
  (await apiPost<{ suggestion?: string }>(`${threadAddress(id)}/ai-suggest`)).suggestion ?? ''

export async function startChat(orderId: number, text: string): Promise<number> {
  const { thread_id } = await apiPost<{ thread_id?: number }>('/api/chats/send-review-request', {
    order_pk: orderId,
    custom_text: text,
  })
  if (!thread_id) throw new Error('Не вдалось створити чат')
  void refreshChats()
  return thread_id
}
