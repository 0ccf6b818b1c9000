import { errorText } from '@/core/api/failures'
import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { pickLang } from '@/core/lang'
import { safeHref } from '@/core/safeLink'
import type { CommentFilter, InstagramCommentsPage, InstagramStatus } from './instagram'

export const useInstagramStatus = () =>
  useRead<InstagramStatus>('/api/instagram/status', { revalidateOnFocus: false, revalidateOnReconnect: false }).data

/** Sends the whole window to the page of consent that `address` names; `otherwise` is said where it names none. */
export async function leaveForConsent(address: string, otherwise: string) {
  const answer = await readOnce<{ url?: string }>(address).catch((problem) => {
    throw new Error(errorText(problem, otherwise))
  })
  const url = safeHref(answer.url)
  if (!url) throw new Error(otherwise)
  location.href = url
}
export const startInstagramOAuth = (shopId: number) =>
  leaveForConsent(
    `/api/instagram/oauth/start?shop_id=${shopId}`,
    pickLang('Instagram не налаштований на сервері', 'Instagram is not configured on the server'),
  )

const COMMENTS = '/api/chats/ig-comments'

export const useComments = (filter: CommentFilter) =>
  useRead<InstagramCommentsPage>(`${COMMENTS}?filter=${filter}&limit=100`, {
    refreshInterval: 30_000,
    // The panel itself asks, to mark the comments seen once the answer is there.
    revalidateOnMount: false,
  })
export const rereadComments = () => rereadKeys(COMMENTS)

export async function markCommentsSeen() {
  await sendJson('POST', `${COMMENTS}/read`)
  void refreshKeys('/api/chats/counts')
}

async function changeComments<T>(method: WriteMethod, suffix: string, body?: object) {
  const answer = await sendJson<T>(method, `${COMMENTS}/${suffix}`, body)
  await refreshKeys(COMMENTS, '/api/chats/counts')
  return answer
}
export const fetchNewComments = () => changeComments('POST', 'refresh')
export const replyToComment = (id: number, text: string) => changeComments('POST', `${id}/reply`, { text })
export const replyInDirect = (id: number, text: string) =>
  changeComments<{ thread_id?: number }>('POST', `${id}/private-reply`, { text })
export const hideComment = (id: number, hidden: boolean) => changeComments('POST', `${id}/hide`, { hidden })
export const deleteComment = (id: number) => changeComments('DELETE', String(id))
