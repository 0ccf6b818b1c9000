import { refreshThread } from '@/conversations/chatsData'
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'

export const useOpenThread = (id: number) =>
  useRead(at('/api/chats/:id', { id }), { refreshInterval: 8_000, dedupingInterval: 0 })

export const useReplyTemplates = () =>
  (useRead('/api/chat-templates').data?.items ?? []).filter(({ order_only }) => !order_only)

/** Fails where it could not: the thread then stays unread here as well. */
export async function markRead(id: number) {
  await sendJson('PATCH', at('/api/chats/:id/read', { id }))
  void refreshThread(id)
}
