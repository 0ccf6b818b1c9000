import type { ChatThreadDetail } from '@/conversations/chat'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { ChatTemplateRecord } from '@/settings/chatTemplate'

const threadAddress = (id: number) => `/api/chats/${id}`
const refreshChats = () => refreshKeys('/api/chats')

export const useOpenThread = (id: number) =>
  useRead<ChatThreadDetail>(threadAddress(id), { refreshInterval: 8_000, dedupingInterval: 0 })

export const useReplyTemplates = () =>
  (useRead<{ items?: ChatTemplateRecord[] }>('/api/chat-templates').data?.items ?? []).filter(
    ({ order_only }) => !order_only,
  )

export async function markRead(id: number) {
  await sendJson('PATCH', `${threadAddress(id)}/read`, {})
  void refreshChats()
}
export async function saveEdit(id: number, messageId: number, text: string) {
  await sendJson('PATCH', `${threadAddress(id)}/messages/${messageId}`, { text })
  await refreshChats()
}
export const suggestReply = async (id: number) =>
  (await sendJson<{ suggestion?: string }>('POST', `${threadAddress(id)}/ai-suggest`)).suggestion ?? ''

export async function startChat(orderId: number, text: string): Promise<number> {
  const { thread_id } = await sendJson<{ thread_id?: number }>('POST', '/api/chats/send-review-request', {
    order_pk: orderId,
    custom_text: text,
  })
  if (!thread_id) throw new Error('Не вдалось створити чат')
  void refreshChats()
  return thread_id
}
