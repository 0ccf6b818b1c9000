import {
  ACCESS_LOST,
  COMMENT_FILTERS,
  type CommentFilter,
  IG_DIRECT_MAX_BYTES,
  type InstagramCommentRecord,
  type InstagramCommentsPage,
  utf8ByteLength,
} from '@/conversations/instagram'
import { mayUseShop } from '@/core/access'
import { DAY, later } from '../core/days'
import { field } from '../core/fields'
import { playedAnswer, playsIn } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { addMessage, isChannelConnected, openThread } from './chatFacts'
import type { IgCommentFacts } from './commentFacts'

const DIRECT_DAYS = 7
const TEXT = field.filled(2_200, 'Напишіть текст відповіді')

const FILTERS: Record<CommentFilter, (comment: IgCommentFacts) => boolean> = {
  all: () => true,
  unanswered: (comment) => !comment.hidden && !comment.replied_at && !comment.private_reply_at,
  hidden: (comment) => comment.hidden,
}

const directDeadline = ({ commented_at }: IgCommentFacts) => later(commented_at, DIRECT_DAYS * DAY)

function directRefusal(comment: IgCommentFacts, at: string): string | null {
  if (comment.private_reply_at) return 'Автору цього коментаря вже писали в Direct'
  return directDeadline(comment) <= at ? 'Минуло понад 7 днів — Instagram уже не дозволяє написати в Direct' : null
}

const commentRecord = ({ store, at }: RouteCall, comment: IgCommentFacts): InstagramCommentRecord => ({
  ...comment,
  shop_name: store.shop.get(comment.shop_id)?.name ?? null,
  can_private_reply: directRefusal(comment, at) === null,
  private_reply_deadline: directDeadline(comment),
  private_reply_reason: directRefusal(comment, at),
})

const shownComments = ({ store, isShopShown }: RouteCall) =>
  store.igComment.all().filter(({ shop_id }) => isShopShown(shop_id))
const instagramShops = ({ store, isShopShown }: RouteCall) =>
  store.shop.all().filter(({ id, has_ig }) => has_ig && isShopShown(id))

/** A comment that Instagram lets this person act on. */
function askedComment({ store, params, user, need }: RouteCall, text = '') {
  need('chats')
  const comment = store.igComment.get(Number(params.id))
  if (!comment || !mayUseShop(user, comment.shop_id)) return refuse(404, 'Коментар не знайдено')
  if (!isChannelConnected(store.shop.get(comment.shop_id), 'instagram')) refuse(409, 'Instagram не підключено')
  if (playsIn('refused', text)) refuse(400, 'Instagram не прийняв відповідь — спробуйте трохи згодом')
  return comment
}

export default [
  route(
    'GET /api/chats/ig-comments',
    {
      right: 'chats',
      query: { filter: field.oneOf(COMMENT_FILTERS).default('all'), limit: field.whole(1, 500).default(100) },
    },
    (call): InstagramCommentsPage => ({
      connected: instagramShops(call).length > 0,
      needs_reconnect: instagramShops(call)
        .filter((shop) => !shop.ig_comments_ok || shop.ig_status === ACCESS_LOST)
        .map(({ id, name, ig_username }) => ({ id, name, ig_username })),
      items: shownComments(call)
        .filter(FILTERS[call.query.filter])
        .sort((one, other) => other.commented_at.localeCompare(one.commented_at))
        .slice(0, call.query.limit)
        .map((comment) => commentRecord(call, comment)),
    }),
  ),
  route('POST /api/chats/ig-comments/read', { right: 'chats' }, (call) => {
    for (const comment of shownComments(call))
      if (!comment.is_read) call.store.igComment.put({ ...comment, is_read: true })
  }),
  route('POST /api/chats/ig-comments/refresh', { right: 'chats' }, (call) => {
    if (instagramShops(call).length === 0) refuse(409, 'Instagram не підключено')
  }),
  route('POST /api/chats/ig-comments/:id/reply', { right: 'chat_reply', body: { text: TEXT } }, (call) => {
    const { text } = call.body
    call.store.igComment.put({ ...askedComment(call, text), reply_text: text, replied_at: call.at })
    return playedAnswer({ ok: true }, text)
  }),
  route('POST /api/chats/ig-comments/:id/private-reply', { right: 'chat_reply', body: { text: TEXT } }, (call) => {
    const { store, body, at } = call
    const comment = askedComment(call, body.text)
    const refusal = directRefusal(comment, at)
    if (refusal) refuse(409, refusal)
    if (utf8ByteLength(body.text) > IG_DIRECT_MAX_BYTES)
      refuse(422, `Задовге повідомлення: до ${IG_DIRECT_MAX_BYTES} байт`)
    const buyer = { shop_id: comment.shop_id, marketplace: 'instagram', customer_name: comment.author_username ?? '' }
    const { id } = openThread(store, { ...buyer, subject: `Коментар: ${comment.text.slice(0, 120)}` }, at)
    // The one message that Instagram takes outside the reply window.
    addMessage(store, id, 'out', body, at)
    store.igComment.put({ ...comment, private_reply_at: at, private_thread_id: id })
    return playedAnswer({ ok: true, thread_id: id }, body)
  }),
  route('POST /api/chats/ig-comments/:id/hide', { right: 'chat_reply', body: { hidden: field.flag() } }, (call) => {
    call.store.igComment.put({ ...askedComment(call), hidden: call.body.hidden })
  }),
  route('DELETE /api/chats/ig-comments/:id', { right: 'chat_reply' }, (call) =>
    call.store.igComment.remove(askedComment(call).id),
  ),
]
