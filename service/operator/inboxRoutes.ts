import { isBotReply, lastIdOf, SUPPORT_FILE_MB } from '@/assistant/supportMessage'
import { LONGEST_TAG, type SupportPage, type SupportThreadRecord, type SupportThreads } from '@/operator/supportThread'
import { addSupportMessage, supportMessagesOf, supportRecord } from '../assistant/supportFacts'
import { accountByEmail } from '../core/accounts'
import { accountOf, type Store } from '../core/facts'
import { field } from '../core/fields'
import { sendOut } from '../core/outbox'
import { playedAnswer, playsIn } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { changeDesk, clientOf, deskOf } from './inboxFacts'
import { audit, OPERATOR } from './operatorFacts'

const LONGEST_TEXT = 10_000
const PAGE = { before_id: field.id().optional(), limit: field.whole(1, 200).default(50) }
const TEMPLATE = { label: field.filled(80), text: field.filled(LONGEST_TEXT) }
const NO_THREAD = 'Розмову не знайдено'

function askedThread({ common, params, storeOf }: RouteCall) {
  const id = Number(params.id)
  const store = storeOf(common.account.get(id)?.id ?? common.supportGuest.get(id)?.id ?? refuse(404, NO_THREAD))
  return { store, client: clientOf(store) ?? refuse(404, NO_THREAD) }
}

const storeOfMessage = ({ common, params, storeOf }: RouteCall) =>
  storeOf(common.supportIndex.get(Number(params.id))?.account ?? refuse(404, 'Повідомлення не знайдено'))

function threadOf(store: Store): SupportThreadRecord[] {
  const messages = supportMessagesOf(store)
  const [last, client] = [messages.at(-1), clientOf(store)]
  if (!last || !client) return []
  const { email, full_name, phone, anon, tags } = client
  const { read_id } = deskOf(store)
  return [
    {
      user_id: accountOf(store),
      email,
      full_name,
      phone,
      anon,
      tags,
      last_direction: last.direction,
      last_text: last.text || `📎 ${last.attachment?.name ?? ''}`,
      last_at: last.created_at,
      unread: messages.filter(({ id, direction }) => direction === 'in' && id > read_id).length,
    },
  ]
}

/** Whether there is a Telegram chat that it went to. */
function copyToTelegram({ common, now }: RouteCall, store: Store, subject: string, text: string): boolean {
  const client = clientOf(store)
  // A guest goes on writing from his own, whoever's account support has found behind him.
  const to = common.supportGuest.get(accountOf(store))?.handle ?? client?.email ?? ''
  if (client?.telegram_linked) sendOut(common, now, { kind: 'telegram', to, subject, text })
  return Boolean(client?.telegram_linked)
}

const askedTemplate = ({ common, params }: RouteCall) =>
  common.supportTemplate.get(Number(params.id)) ?? refuse(404, 'Шаблон не знайдено')

export default [
  route('GET /api/admin/support/threads', OPERATOR, ({ common, storeOf }): SupportThreads => {
    const threads = [...common.account.all(), ...common.supportGuest.all()]
      .flatMap(({ id }) => threadOf(storeOf(id)))
      .sort((one, other) => other.last_at.localeCompare(one.last_at))
    return { threads, unread_total: threads.reduce((sum, { unread }) => sum + unread, 0) }
  }),

  route('GET /api/admin/support/threads/:id/messages', { ...OPERATOR, query: PAGE }, (call): SupportPage => {
    const { store, client } = askedThread(call)
    const { before_id = Number.POSITIVE_INFINITY, limit } = call.query
    const messages = supportMessagesOf(store).filter(({ id }) => id < before_id)
    const { read_id, draft } = deskOf(store)
    if (lastIdOf(messages) > read_id) changeDesk(store, { read_id: lastIdOf(messages) })
    return {
      messages: messages.slice(-limit).map(supportRecord),
      has_more: messages.length > limit,
      user: client,
      draft,
    }
  }),

  route(
    'POST /api/admin/support/threads/:id/messages',
    { ...OPERATOR, maxMb: SUPPORT_FILE_MB + 1, body: { text: field.text(LONGEST_TEXT).default('') } },
    (call) => {
      const { store, client } = askedThread(call)
      // A form turns every line break into two characters.
      const text = call.body.text.replaceAll('\r\n', '\n')
      const upload = call.upload.file('file')
      if (!text && !upload) refuse(422, 'Напишіть текст або додайте файл')
      if (playsIn('refused', text)) refuse(503, 'Повідомлення не прийнято')
      const { id } = addSupportMessage(store, { direction: 'out', text, upload }, call.at)
      copyToTelegram(call, store, 'Підтримка Kordyx', [text, upload && `📎 ${upload.name}`].filter(Boolean).join('\n'))
      audit(call, 'відповів у підтримці', client.email)
      return playedAnswer({ ok: true, id }, text)
    },
  ),

  route(
    'PATCH /api/admin/support/messages/:id',
    { ...OPERATOR, body: { text: field.filled(LONGEST_TEXT) } },
    (call) => {
      const store = storeOfMessage(call)
      const message = store.supportMessage.get(Number(call.params.id)) ?? refuse(404, 'Повідомлення не знайдено')
      if (message.direction !== 'out' || message.file || isBotReply(message.text))
        refuse(400, 'Виправити можна лише текстову відповідь підтримки')
      store.supportMessage.put({ ...message, ...call.body })
      audit(call, 'виправив відповідь', clientOf(store)?.email)
      return { edited_tg: copyToTelegram(call, store, 'Підтримка Kordyx · виправлено', call.body.text) }
    },
  ),

  route('POST /api/admin/support/drafts/:id/dismiss', OPERATOR, (call) => {
    const store = storeOfMessage(call)
    if (deskOf(store).draft?.id !== Number(call.params.id)) return
    changeDesk(store, { draft: null })
    audit(call, 'прибрав чернетку ШІ', clientOf(store)?.email)
  }),

  route(
    'PUT /api/admin/support/threads/:id/tags',
    { ...OPERATOR, body: { tags: field.list(field.filled(LONGEST_TAG), 30) } },
    (call) => {
      const { store, client } = askedThread(call)
      changeDesk(store, { tags: [...new Set(call.body.tags)] })
      audit(call, 'змінив мітки', client.email)
    },
  ),

  route('PUT /api/admin/support/threads/:id/owner', { ...OPERATOR, body: { email: field.filled(254) } }, (call) => {
    const { common, params, body } = call
    const guest = common.supportGuest.get(Number(params.id)) ?? refuse(404, NO_THREAD)
    const owner = accountByEmail(common, body.email) ?? refuse(404, 'Акаунта з таким email немає')
    common.supportGuest.put({ ...guest, owner_user_id: owner.id })
    audit(call, `вказав власника чату ${guest.handle}`, owner.email)
  }),

  route('GET /api/admin/support/templates', OPERATOR, ({ common }) => ({
    items: common.supportTemplate.all().toSorted((one, other) => one.id - other.id),
  })),
  route('POST /api/admin/support/templates', { ...OPERATOR, body: TEMPLATE }, (call) => {
    audit(call, `додав шаблон «${call.body.label}»`)
    return call.common.supportTemplate.put({ id: call.common.supportTemplate.nextId(), ...call.body })
  }),
  route('PUT /api/admin/support/templates/:id', { ...OPERATOR, body: TEMPLATE }, (call) => {
    audit(call, `змінив шаблон «${call.body.label}»`)
    return call.common.supportTemplate.put({ id: askedTemplate(call).id, ...call.body })
  }),
  route('DELETE /api/admin/support/templates/:id', OPERATOR, (call) => {
    const { id, label } = askedTemplate(call)
    call.common.supportTemplate.remove(id)
    audit(call, `видалив шаблон «${label}»`)
  }),
]
