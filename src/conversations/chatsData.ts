import { at } from '@/core/api/contract'
import { errorText, isOffline, WordedRefusal } from '@/core/api/failures'
import { patchReads, refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, request, sendForm, sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { formWith } from '@/core/api/upload'
import { useFeed } from '@/core/api/useFeed'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import '@/settings/settingsContract'
import { type ChatThreadDetail, type ChatThreadRecord, NO_CONNECTION_TEXT } from './chat'
import './conversationsContract'
import { refuseGap } from './templates'

const POLLED = { refreshInterval: 30_000 }
const POPULAR_TAGS = at('/api/tags/popular', { scope: 'chats' })
const threadAddress = (id: number) => at('/api/chats/:id', { id })

export const statusText = (status: number) => pickLang(`Помилка ${status}`, `Error ${status}`)
export const chatErrorText = (problem: unknown) =>
  isOffline(problem) ? NO_CONNECTION_TEXT : errorText(problem, statusText)

export interface ThreadFilter {
  channel: string
  isUnreadOnly: boolean
  tag: string
}
/** The list has no pages. */
const LATEST = 100
/** Automations alone write to a hundred buyers a week: a search goes further back, where the server does. */
const SEARCHED = 500
const listAddress = ({ channel, isUnreadOnly, tag }: ThreadFilter, limit: number) =>
  at('/api/chats', { limit, marketplace: channel !== 'all' && channel, unread: isUnreadOnly, tag })

export function useThreads(filter: ThreadFilter | null, search: string) {
  const latest = useFeed(filter && listAddress(filter, LATEST), POLLED)
  const searched = useFeed(filter && search.trim() ? listAddress(filter, SEARCHED) : null, POLLED)
  if (searched.data) return { ...searched, most: SEARCHED }
  const isAwaited = search.trim() !== '' && !searched.error
  return { ...latest, isStale: latest.isStale || isAwaited, most: LATEST }
}
export const useThread = (id: number | null) => useRead(id === null ? null : threadAddress(id), POLLED)
export const useChatCounts = () => useRead('/api/chats/counts', POLLED)
export const useChatTemplates = () => useRead('/api/chat-templates')
export const usePopularChatTags = () => useRead(POPULAR_TAGS).data?.items.map(({ tag }) => tag) ?? []

/** The list, and the numbers on tabs and badges. */
const refreshInbox = () => refreshKeys('/api/chats?', '/api/chats/counts')
export const refreshThread = (id: number) => Promise.all([refreshInbox(), refreshKeys(threadAddress(id))])

/** The thread as it is now; fails when it cannot be read. */
export async function rereadThread(id: number): Promise<ChatThreadDetail> {
  const detail = await readOnce(threadAddress(id))
  await setRead(threadAddress(id), detail)
  return detail
}

/** Whoever may not answer leaves it unread for those who may. */
export async function markThreadRead(id: number) {
  if (!canDo('chat_reply')) return
  // A failure shows in the list: the thread stays unread.
  await sendJson('PATCH', at('/api/chats/:id/read', { id })).catch(() => {})
  void refreshInbox()
}

/** A server need not name the tags in the thread itself. */
export const taggedThread = ({ id, tags: listed }: Pick<ChatThreadRecord, 'id' | 'tags'>) =>
  recordAt(threadAddress(id), ({ tags }) => ({ tags: tags ?? listed }), '/api/chats?', POPULAR_TAGS)
export async function saveChatTags(id: number, tags: string[]) {
  await sendJson('PATCH', at('/api/chats/:id/tags', { id }), { tags })
  // The list of a tag that was taken away drops the thread: its last row there is all that an open thread may know.
  await patchReads('/api/chats', ({ items }) => ({
    items: items.map((thread) => (thread.id === id ? { ...thread, tags } : thread)),
  }))
  // And where no list has it any more.
  await patchReads(threadAddress(id), (thread) => ({ ...thread, tags }))
}

export async function postReply(id: number, text: string) {
  try {
    await sendJson('POST', at('/api/chats/:id/reply', { id }), { text })
  } finally {
    // A refused reply may have gone in part.
    void refreshThread(id)
  }
}
export async function saveMessageEdit(id: number, message: number, text: string) {
  refuseGap(text)
  await sendJson('PATCH', at('/api/chats/:id/messages/:message', { id, message }), { text })
  await refreshThread(id)
}
export const askSuggestion = async (id: number) =>
  (await sendJson('POST', at('/api/chats/:id/ai-suggest', { id }))).suggestion

export async function sendChatFile(id: number, file: File) {
  try {
    await sendForm(at('/api/chats/:id/reply-file', { id }), formWith(file))
  } finally {
    // Also after a lost answer: the thread then shows whether the file went.
    await refreshThread(id)
  }
}
export const attachmentAddress = (id: number, message: number, index: number) =>
  at('/api/chats/:id/attachment/:message', { id, message, idx: index })
export async function readAttachment(address: string): Promise<Blob | null> {
  const answer = await request(address).catch(() => null)
  return answer?.ok ? answer.blob().catch(() => null) : null
}

/** How many threads were looked at. */
export async function triageChats(): Promise<number> {
  const { triaged } = await sendJson('POST', '/api/chats/triage')
  void refreshInbox()
  return triaged
}

const CHANNELS_ANSWER_MS = 90_000
export async function refreshFromChannels() {
  await sendJson('POST', '/api/chats/refresh')
  void refreshInbox()
  setTimeout(refreshInbox, CHANNELS_ANSWER_MS)
}

export const findOrderThread = async (id: number) =>
  (await readOnce(at('/api/chats/find-by-order/:id', { id }))).thread_id

/** Gives the thread that the message began. */
export async function postFirstMessage(orderPk: number, text: string): Promise<number> {
  const body = { order_pk: orderPk, custom_text: text }
  // Also after a lost answer: the conversation may be there.
  const { thread_id } = await sendJson('POST', '/api/chats/send-review-request', body).finally(
    () => void refreshInbox(),
  )
  if (!thread_id) throw new WordedRefusal(200, 'Не вдалось створити чат')
  return thread_id
}
