import { errorText, isOffline } from '@/core/api/failures'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, request, sendForm, sendJson } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { useFeed } from '@/core/api/useFeed'
import { pickLang } from '@/core/lang'
import { queryOf } from '@/core/query'
import type { ChatTemplateRecord } from '@/settings/chatTemplate'
import { type ChatCountsRecord, type ChatThreadDetail, type ChatThreadRecord, NO_CONNECTION_TEXT } from './chat'

const POLLED = { refreshInterval: 30_000 }
const POPULAR_TAGS = '/api/tags/popular?scope=chats'
const threadAddress = (id: number) => `/api/chats/${id}`

export const statusText = (status: number) => pickLang(`Помилка ${status}`, `Error ${status}`)
export const chatErrorText = (problem: unknown) =>
  isOffline(problem) ? NO_CONNECTION_TEXT : errorText(problem, statusText)

export interface ThreadFilter {
  channel: string
  isUnreadOnly: boolean
  tag: string
}
const listAddress = ({ channel, isUnreadOnly, tag }: ThreadFilter) =>
  `/api/chats?${queryOf({ limit: 100, marketplace: channel !== 'all' && channel, unread: isUnreadOnly, tag })}`

export const useThreads = (filter: ThreadFilter | null) =>
  useFeed<{ items: ChatThreadRecord[] }>(filter && listAddress(filter), POLLED)
export const useThread = (id: number | null) =>
  useRead<ChatThreadDetail>(id === null ? null : threadAddress(id), POLLED)
export const useChatCounts = () => useRead<ChatCountsRecord>('/api/chats/counts', POLLED)
export const useChatTemplates = () => useRead<{ items: ChatTemplateRecord[] }>('/api/chat-templates')
export const usePopularChatTags = () =>
  useRead<{ items: { tag: string }[] }>(POPULAR_TAGS).data?.items.map(({ tag }) => tag) ?? []

/** The list, and the numbers on tabs and badges. */
const refreshInbox = () => refreshKeys('/api/chats?', '/api/chats/counts')
export const refreshThread = (id: number) => Promise.all([refreshInbox(), refreshKeys(threadAddress(id))])

/** The thread as it is now; fails when it cannot be read. */
export async function rereadThread(id: number): Promise<ChatThreadDetail> {
  const detail = await readOnce<ChatThreadDetail>(threadAddress(id))
  await setRead(threadAddress(id), detail)
  void refreshInbox()
  return detail
}

export async function markThreadRead(id: number) {
  // A failure shows in the list: the thread stays unread.
  await sendJson('PATCH', `/api/chats/${id}/read`).catch(() => {})
  void refreshInbox()
}

export const saveChatTags = (id: number, tags: string[]) => sendJson('PATCH', `/api/chats/${id}/tags`, { tags })
export const refreshTags = (id: number) => Promise.all([refreshThread(id), refreshKeys(POPULAR_TAGS)])

export async function postReply(id: number, text: string) {
  try {
    await sendJson('POST', `/api/chats/${id}/reply`, { text })
  } finally {
    // A refused reply may have gone in part.
    void refreshThread(id)
  }
}
export async function saveMessageEdit(id: number, message: number, text: string) {
  await sendJson('PATCH', `/api/chats/${id}/messages/${message}`, { text })
  await refreshThread(id)
}
export async function askSuggestion(id: number): Promise<string> {
  return (await sendJson<{ suggestion?: string }>('POST', `/api/chats/${id}/ai-suggest`)).suggestion ?? ''
}

export async function sendChatFile(id: number, file: File): Promise<unknown> {
  try {
    return await sendForm(`/api/chats/${id}/reply-file`, formWith(file))
  } finally {
    // Also after a lost answer: the thread then shows whether the file went.
    await refreshThread(id)
  }
}
export const attachmentAddress = (id: number, message: number, index: number) =>
  `/api/chats/${id}/attachment/${message}?idx=${index}`
export async function readAttachment(address: string): Promise<Blob | null> {
  const answer = await request(address).catch(() => null)
  return answer?.ok ? answer.blob().catch(() => null) : null
}

/** How many threads were looked at. */
export async function triageChats(): Promise<number> {
  const { triaged = 0 } = await sendJson<{ triaged?: number }>('POST', '/api/chats/triage')
  void refreshInbox()
  return triaged
}

const CHANNELS_ANSWER_MS = 90_000
export async function refreshFromChannels() {
  await sendJson('POST', '/api/chats/refresh')
  void refreshInbox()
  setTimeout(refreshInbox, CHANNELS_ANSWER_MS)
}

type FoundThread = { thread_id?: number | null }
export const findOrderThread = async (orderPk: number) =>
  (await readOnce<FoundThread>(`/api/chats/find-by-order/${orderPk}`)).thread_id ?? null

/** Gives the thread that the message began. */
export async function sendFirstChatMessage(orderPk: number, text: string): Promise<number | null> {
  const body = { order_pk: orderPk, custom_text: text }
  const { thread_id } = await sendJson<FoundThread>('POST', '/api/chats/send-review-request', body)
  void refreshInbox()
  return thread_id ?? null
}
