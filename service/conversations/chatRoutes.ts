import { CHAT_FILE_RULES, kindRefusal, LARGEST_CHAT_FILE, noFilesText, sizeRefusal } from '@/conversations/attachments'
import { type ChatCountsRecord, fileChannelOf, type RecentUnreadThread } from '@/conversations/chat'
import { LONGEST_CHAT_TAG } from '@/conversations/tags'
import { reviewRequestText } from '@/conversations/templates'
import { hasRight, mayUseShop } from '@/core/access'
import { gapIn } from '@/core/spelling'
import { redirect, SpecialAnswer } from '../core/answers'
import { emit } from '../core/events'
import { field } from '../core/fields'
import { fileAnswer, saveFile, storedFile } from '../core/files'
import { typeOfBytes } from '../core/fileTypes'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { promProduct } from '../orders/buyerLinks'
import { askedOrder } from '../orders/orderIndex'
import { fillText } from '../orders/templateFacts'
import { suggestReply, triageThreads } from './chatAi'
import {
  type ChatThreadFacts,
  changeThread,
  messagesOf,
  needOpenThread,
  type Said,
  sendChatMessage,
  threadOfOrder,
  writeToBuyer,
} from './chatFacts'
import { isEditable, threadDetail, threadRecord } from './chatViews'
import { shownThreads, unreadThreads } from './shownThreads'

const MB = 1024 * 1024
const TEXT = field.filled(4_000, 'Напишіть текст повідомлення')

function askedThread({ store, params, user }: RouteCall) {
  const thread = store.chatThread.get(Number(params.id))
  return thread && mayUseShop(user, thread.shop_id) ? thread : refuse(404, 'Чат не знайдено')
}
function askedMessage(call: RouteCall) {
  const thread = askedThread(call)
  const message = call.store.chatMessage.get(Number(call.params.message))
  return message?.thread === thread.id ? { thread, message } : refuse(404, 'Повідомлення не знайдено')
}

const LIST_QUERY = {
  limit: field.whole(1, 500).default(100),
  marketplace: field.text(40).optional(),
  unread: field.flag().default(false),
  tag: field.text().optional(),
}

const inbox = [
  route('GET /api/chats', { right: 'chats', query: LIST_QUERY }, (call) => {
    const { limit, marketplace, unread, tag } = call.query
    const threads = (unread ? unreadThreads(call) : shownThreads(call))
      .filter((thread) => !marketplace || thread.marketplace === marketplace)
      .filter((thread) => !tag || thread.tags.includes(tag))
    return { items: threads.slice(0, limit).map((thread) => threadRecord(call.store, thread)) }
  }),
  route('GET /api/chats/counts', { right: 'member' }, (call): ChatCountsRecord => {
    const unread = unreadThreads(call)
    const unreadAt = (channel: string) => unread.filter(({ marketplace }) => marketplace === channel).length
    const comments = hasRight(call.user, 'chats') ? call.store.igComment.where('is_read', false) : []
    return {
      unread: unread.length,
      total: shownThreads(call).length,
      prom_unread: unreadAt('prom'),
      rozetka_unread: unreadAt('rozetka'),
      telegram_unread: unreadAt('telegram'),
      olx_unread: unreadAt('olx'),
      instagram_unread: unreadAt('instagram'),
      ig_comments_unread: comments.filter(({ shop_id }) => call.isShopShown(shop_id)).length,
    }
  }),
  route(
    'GET /api/chats/recent-unread',
    { right: 'chats', query: { limit: field.whole(1, 50).default(10) } },
    (call) => ({
      threads: unreadThreads(call)
        .slice(0, call.query.limit)
        .map(
          (thread): RecentUnreadThread => ({
            thread_id: thread.id,
            // Not the seller's own reply: that is no news.
            updated_at: thread.heard_at ?? thread.updated_at,
            marketplace: thread.marketplace,
            shop_name: call.store.shop.get(thread.shop_id)?.name ?? null,
            customer_name: thread.customer_name,
            preview: thread.preview,
            subject: thread.subject,
          }),
        ),
    }),
  ),
  route('POST /api/chats/triage', { right: 'chats' }, (call) => {
    const fresh = unreadThreads(call).filter(({ triage }) => !triage)
    triageThreads(call.store, fresh, call.at)
    return { triaged: fresh.length }
  }),
  /** The played channels deliver at once, so there is never anything to fetch. */
  route('POST /api/chats/refresh', { right: 'chats' }, () => {}),

  route('GET /api/chats/find-by-order/:id', { right: 'member' }, (call) => ({
    thread_id: (hasRight(call.user, 'chats') && threadOfOrder(call.store, askedOrder(call))?.id) || null,
  })),
  route(
    'POST /api/chats/send-review-request',
    { right: 'chat_reply', body: { order_pk: field.id(), custom_text: TEXT.optional() } },
    (call) => {
      const { store, body, at } = call
      call.need('chats', 'orders')
      const order = askedOrder(call, String(body.order_pk))
      const review = () => {
        if (!promProduct(store, order)) refuse(400, 'У замовленні немає товару з Prom')
        const text = fillText(call, reviewRequestText(store.chatTemplate.all()), order)
        const gap = gapIn(text)?.[0]
        return gap ? refuse(409, `У запиті на відгук лишилося ${gap}: приберіть це із шаблону`) : text
      }
      const thread = writeToBuyer(store, order, body.custom_text ?? review(), at)
      return playedAnswer({ ok: true, thread_id: thread.id }, body.custom_text)
    },
  ),
]

/** A channel may take a long text in pieces and stop between them; played, it stops after the word "partial". */
function cutShort(text: string): [sent: string, unsent: string] {
  const [, sent = text, unsent = ''] = /^(.*?partial\S*)\s+(.+)$/is.exec(text) ?? []
  return [sent, unsent]
}

/** Who answers in a conversation has read it, also what came after it was opened. */
function sendReply({ store, at }: RouteCall, thread: ChatThreadFacts, said: Said): number {
  const { id } = sendChatMessage(store, thread, said, at)
  changeThread(store, thread.id, { unread_count: 0 })
  emit(store, 'chat.answered', { thread }, at)
  return id
}

const thread = [
  route('GET /api/chats/:id', { right: 'chats' }, (call) =>
    threadDetail(call.store, askedThread(call), call.now, call.origin),
  ),
  route('PATCH /api/chats/:id/read', { right: 'chats' }, (call) =>
    changeThread(call.store, askedThread(call).id, { unread_count: 0 }),
  ),
  route(
    'PATCH /api/chats/:id/tags',
    { right: 'chats', body: { tags: field.list(field.cut(LONGEST_CHAT_TAG), 50) } },
    (call) => changeThread(call.store, askedThread(call).id, { tags: [...new Set(call.body.tags.filter(Boolean))] }),
  ),
  route('POST /api/chats/:id/ai-suggest', { right: 'chats' }, (call) => {
    const asked = askedThread(call)
    const suggestion = suggestReply(call.store, asked, call.at)
    return playedAnswer({ suggestion }, messagesOf(call.store, asked.id).at(-1)?.text)
  }),
  route('POST /api/chats/:id/reply', { right: 'chat_reply', body: { text: TEXT } }, (call) => {
    call.need('chats')
    const [text, unsent_text] = cutShort(call.body.text)
    const id = sendReply(call, askedThread(call), { text })
    if (!unsent_text) return playedAnswer({ ok: true, id }, text)
    const detail = 'Надіслано лише початок повідомлення — решта лишилась у полі'
    return new SpecialAnswer((reply) => reply.code(409).send({ detail, unsent_text }))
  }),
  route('PATCH /api/chats/:id/messages/:message', { right: 'chat_reply', body: { text: TEXT } }, (call) => {
    const { store, body, now, at } = call
    call.need('chats')
    const { thread, message } = askedMessage(call)
    if (!isEditable(thread, message, now)) refuse(409, 'Це повідомлення вже не можна змінити')
    needOpenThread(store, thread, body.text, at)
    store.chatMessage.put({ ...message, text: body.text, edited: true })
    if (messagesOf(store, thread.id).at(-1)?.id === message.id) changeThread(store, thread.id, { preview: body.text })
    return playedAnswer({ ok: true }, body)
  }),
]

const files = [
  route('POST /api/chats/:id/reply-file', { right: 'chat_reply', maxMb: LARGEST_CHAT_FILE / MB + 1 }, (call) => {
    const { store, at } = call
    call.need('chats')
    const asked = askedThread(call)
    const upload = call.upload.needFile('file')
    const channel = fileChannelOf(asked)
    const rules = CHAT_FILE_RULES[channel] ?? refuse(400, noFilesText(channel))
    // By its bytes alone: the name is the sender's word.
    const found = { name: '', type: typeOfBytes(upload.bytes), size: upload.bytes.length }
    const refusal = kindRefusal(rules, found) ?? sizeRefusal(rules, found)
    if (refusal) refuse(400, refusal)
    needOpenThread(store, asked, upload.name, at)
    // The buyer opens it too, by an address that nobody can guess.
    const fileRules = { accept: ['any'], maxMb: LARGEST_CHAT_FILE / MB, readers: 'public' } as const
    const { url, name, size, kind } = saveFile(store, upload, fileRules, at)
    const type = kind === 'image' || kind === 'video' ? kind : 'file'
    const attachment = { source: asked.marketplace, kind: type, type, url, name, size }
    const id = sendReply(call, asked, { attachments: [attachment] })
    return playedAnswer({ ok: true, id }, name)
  }),
  route(
    'GET /api/chats/:id/attachment/:message',
    { right: 'chats', query: { idx: field.whole(0, 100).default(0) } },
    (call) => {
      const url = askedMessage(call).message.attachments[call.query.idx]?.url ?? refuse(404, 'Файл не знайдено')
      const file = storedFile(call.store, url)
      return file ? fileAnswer(file) : redirect(url)
    },
  ),
]

export default [...inbox, ...thread, ...files]
