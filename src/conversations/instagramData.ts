import { at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { readNow, rereadKeys } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import './conversationsContract'
import type { CommentFilter, InstagramCommentRecord } from './instagram'
import { answeredText } from './onceSender'
import { refuseGap } from './templates'

export const useInstagramStatus = () =>
  useRead('/api/instagram/status', { revalidateOnFocus: false, revalidateOnReconnect: false }).data

/** Sends the whole window to the page of consent that the answer names; `otherwise` is said where it names none. */
export async function leaveForConsent(asked: Promise<{ url?: string }>, otherwise: string) {
  const answer = await asked.catch((problem) => {
    throw new Error(errorText(problem, otherwise))
  })
  const url = safeHref(answer.url)
  if (!url) throw new Error(otherwise)
  location.href = url
}
export const startInstagramOAuth = (shopId: number) =>
  leaveForConsent(
    readOnce(at('/api/instagram/oauth/start', { shop_id: shopId })),
    pickLang('Instagram не налаштований на сервері', 'Instagram is not configured on the server'),
  )

const COMMENTS = '/api/chats/ig-comments'

/** The list has no pages. */
export const MOST_COMMENTS = 100
export const useComments = (filter: CommentFilter) =>
  useRead(at(COMMENTS, { filter, limit: MOST_COMMENTS }), {
    refreshInterval: 30_000,
    // The panel itself asks, to mark the comments seen once the answer is there.
    revalidateOnMount: false,
    keepsSession: true,
  })
export const rereadComments = () => rereadKeys(COMMENTS)

/** Whoever may not answer leaves them new for those who may. */
export async function markCommentsSeen() {
  if (!canDo('chat_reply')) return
  await sendJson('POST', '/api/chats/ig-comments/read')
  void refreshKeys('/api/chats/counts')
}

async function changeComments<T>(write: Promise<T>) {
  const answer = await write
  await refreshKeys(COMMENTS, '/api/chats/counts')
  return answer
}
export const fetchNewComments = () => changeComments(sendJson('POST', '/api/chats/ig-comments/refresh'))
/** Takes the comment as its writer sees it: of two who answer it the second has to learn of the first answer. */
export async function replyToComment(
  { id, replied_at }: Pick<InstagramCommentRecord, 'id' | 'replied_at'>,
  text: string,
) {
  refuseGap(text)
  const { items } = await readNow(at(COMMENTS, { filter: 'all', limit: MOST_COMMENTS }))
  const now = items.find((comment) => comment.id === id)
  if (now?.replied_at && now.replied_at !== replied_at) throw new Error(answeredText(now.reply_text ?? ''))
  return changeComments(sendJson('POST', at('/api/chats/ig-comments/:id/reply', { id }), { text }))
}
export async function replyInDirect(id: number, text: string) {
  refuseGap(text)
  const answer = await sendJson('POST', at('/api/chats/ig-comments/:id/private-reply', { id }), { text })
  // Not awaited: a list of the unanswered loses the comment, and with it the row that is to open the conversation.
  void refreshKeys(COMMENTS, '/api/chats/counts')
  return answer
}
export const hideComment = (id: number, hidden: boolean) =>
  changeComments(sendJson('POST', at('/api/chats/ig-comments/:id/hide', { id }), { hidden }))
export const deleteComment = (id: number) =>
  changeComments(sendJson('DELETE', at('/api/chats/ig-comments/:id', { id })))
