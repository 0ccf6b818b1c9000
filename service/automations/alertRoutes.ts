import { NOTIFY_KEYS, type NotifyPrefs, type TelegramLink, type TelegramStatus } from '@/automations/records'
import { escapeHtml } from '@/core/format'
import { NOTIFY_BOT_USERNAME } from '@/core/outside'
import type { AccountFacts } from '../core/accounts'
import { DAY, later } from '../core/days'
import { field, fieldsOf } from '../core/fields'
import { publishCode } from '../core/publicCodes'
import { type PublicCall, refuse, route } from '../core/route'
import { randomDigits } from '../core/secrets'
import { servicePage } from '../core/servicePage'
import { personLabel } from '../crm/taskFacts'
import {
  type AlertChat,
  alertChats,
  alertSettings,
  isAlertOn,
  isChatReachable,
  pushPhones,
  saveChats,
  sendTelegram,
  writeToChat,
} from './alerts'

declare module '../core/publicCodes' {
  interface PublicCodes {
    /** Whose the chat will be. */
    alertBot: { until: string; user: number }
  }
}

const MOST_CHATS = 20
const BOT = `@${NOTIFY_BOT_USERNAME}`
const JOINED = 'Готово: сповіщення Kordyx приходитимуть у цей чат.'

function invited({ openCode, common, params, at }: PublicCall) {
  const opened = openCode('alertBot', params.code)
  const person = opened && opened.target.until > at && common.account.get(opened.target.user)
  return person ? { store: opened.store, person } : refuse(404, 'Посилання вже не діє')
}
const newChatId = (isGroup: boolean) => `${isGroup ? '-' : ''}5${randomDigits(9).replaceAll('0', '7')}`
const OF_CHAT = { group: field.flag().default(false) }
const promise = ({ is_sub, ...person }: AccountFacts) =>
  is_sub
    ? `Сюди приходитиме те, що бачить у Kordyx ${personLabel(person)}.`
    : 'Сюди приходитиме все: замовлення й повідомлення покупців усіх ФОПів, підсумок дня з прибутком.'

export default [
  route(
    'GET /api/notify/prefs',
    { right: 'member' },
    ({ store }): NotifyPrefs => ({
      telegram_configured: true,
      ...Object.fromEntries(NOTIFY_KEYS.map((key) => [key, isAlertOn(store, key)])),
    }),
  ),
  route(
    'POST /api/notify/prefs',
    { right: 'settings', body: fieldsOf(NOTIFY_KEYS, field.flag().optional()) },
    (call) => {
      const settings = alertSettings(call.store)
      call.store.alertSettings.put({ ...settings, prefs: { ...settings.prefs, ...call.body } })
    },
  ),
  route('POST /api/notify/test', { right: 'member' }, ({ store, at }) => {
    const chats = alertChats(store).map(({ id }) => id)
    if (chats.length === 0) refuse(400, 'Спершу підключіть Telegram')
    const lost = chats.filter((chat) => !isChatReachable(chat))
    if (lost.length > 0) refuse(400, `Бот не може написати в чат ${lost.join(', ')}: натисніть там /start`)
    sendTelegram(store, { rights: [], text: 'Тестове повідомлення: сповіщення працюють.' }, at)
    return { bot: { username: NOTIFY_BOT_USERNAME } }
  }),

  route('GET /api/me/telegram', { right: 'member' }, ({ store }): TelegramStatus => {
    const chats = alertChats(store)
    return {
      telegram_chat_id: chats.map(({ id }) => id).join(',') || null,
      chats: chats.length,
      connected: chats.map(({ id, name = '', user = null }) => ({ id, name, user })),
      push_devices: pushPhones(store).length,
    }
  }),
  route(
    'PATCH /api/me/telegram',
    { right: 'settings', body: { telegram_chat_id: field.maybe(field.text(500)) } },
    (call) => {
      if (call.body.telegram_chat_id === undefined) return
      const chats = (call.body.telegram_chat_id ?? '').split(/[\s,;]+/).filter(Boolean)
      if (chats.some((chat) => !/^-?\d{3,20}$/.test(chat))) refuse(400, 'chat_id — це число; кілька пишіть через кому')
      if (chats.length > MOST_CHATS) refuse(400, `Не більше ${MOST_CHATS} чатів`)
      const known = alertChats(call.store)
      const chatOf = (id: string): AlertChat => known.find((chat) => chat.id === id) ?? { id, user: call.user.id }
      saveChats(call.store, [...new Set(chats)].map(chatOf), call.at)
    },
  ),
  route('PATCH /api/me/telegram/chats/:id', { right: 'owner', body: { user: field.id() } }, (call) => {
    const { store, common, params, body, at } = call
    if (common.account.get(body.user)?.owner !== call.user.id) refuse(404, 'Такої людини в команді немає')
    const chats = alertChats(store)
    if (!chats.some(({ id }) => id === params.id)) refuse(404, 'Цей чат уже відключено')
    saveChats(
      store,
      chats.map((chat) => (chat.id === params.id ? { ...chat, user: body.user } : chat)),
      at,
    )
  }),
  route('POST /api/me/telegram/link', { right: 'settings' }, ({ store, user, origin, now }): TelegramLink => {
    const code = publishCode(store, 'alertBot', { until: later(now, DAY), user: user.id })
    const url = `${origin}/outside/alert-bot/${code}`
    return { url, group_url: `${url}?group=1` }
  }),

  route('GET /outside/alert-bot/:code', { right: 'public', query: OF_CHAT }, (call) => {
    const { person } = invited(call)
    const place = call.query.group ? 'вашу робочу групу' : 'цей чат'
    return servicePage(
      `Telegram · ${BOT}`,
      `<p>Бот надсилатиме сповіщення Kordyx у ${place}.</p><p class="quiet">${escapeHtml(promise(person))}</p>
<form class="own" method="post"><input name="name" maxlength="60" aria-label="Імʼя в Telegram" placeholder="Імʼя в Telegram">
<button>Старт</button></form>`,
    )
  }),
  route('POST /outside/alert-bot/:code', { right: 'public', query: OF_CHAT, body: { name: field.cut(60) } }, (call) => {
    const { store, person } = invited(call)
    const chats = alertChats(store)
    if (chats.length >= MOST_CHATS) refuse(400, `Не більше ${MOST_CHATS} чатів`)
    const id = newChatId(call.query.group)
    saveChats(store, [...chats, { id, user: person.id, name: call.body.name }], call.at)
    writeToChat(store, id, `${JOINED} ${promise(person)}`, call.at)
    return servicePage(`Telegram · ${BOT}`, `<p>${JOINED}</p><p>Читайте їх у <a href="/outbox">вихідних</a>.</p>`)
  }),
]
