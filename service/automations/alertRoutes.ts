import { NOTIFY_KEYS, type NotifyPrefs, type TelegramLink, type TelegramStatus } from '@/automations/records'
import { NOTIFY_BOT_USERNAME } from '@/core/outside'
import { DAY, later } from '../core/days'
import { field, fieldsOf } from '../core/fields'
import { publishCode } from '../core/publicCodes'
import { type PublicCall, refuse, route } from '../core/route'
import { randomDigits } from '../core/secrets'
import { servicePage } from '../core/servicePage'
import { alertSettings, isAlertOn, isChatReachable, pushPhones, saveChats, sendTelegram, writeToChat } from './alerts'

declare module '../core/publicCodes' {
  interface PublicCodes {
    alertBot: { until: string }
  }
}

const MOST_CHATS = 20
const BOT = `@${NOTIFY_BOT_USERNAME}`
const JOINED = 'Готово: сповіщення Kordyx приходитимуть у цей чат.'

function invitedStore({ openCode, params, at }: PublicCall) {
  const opened = openCode('alertBot', params.code)
  return opened && opened.target.until > at ? opened.store : refuse(404, 'Посилання вже не діє')
}
const newChatId = (isGroup: boolean) => `${isGroup ? '-' : ''}5${randomDigits(9).replaceAll('0', '7')}`
const OF_CHAT = { group: field.flag().default(false) }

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
    const { chat_ids } = alertSettings(store)
    if (chat_ids.length === 0) refuse(400, 'Спершу підключіть Telegram')
    const lost = chat_ids.filter((chat) => !isChatReachable(chat))
    if (lost.length > 0) refuse(400, `Бот не може написати в чат ${lost.join(', ')}: натисніть там /start`)
    sendTelegram(store, { text: 'Тестове повідомлення: сповіщення працюють.' }, at)
    return { bot: { username: NOTIFY_BOT_USERNAME } }
  }),

  route('GET /api/me/telegram', { right: 'member' }, ({ store }): TelegramStatus => {
    const { chat_ids } = alertSettings(store)
    const push_devices = pushPhones(store).length
    return { telegram_chat_id: chat_ids.join(',') || null, chats: chat_ids.length, push_devices }
  }),
  // The chats get the day's profit, so not every member may add one.
  route(
    'PATCH /api/me/telegram',
    { right: 'settings', body: { telegram_chat_id: field.maybe(field.text(500)) } },
    (call) => {
      if (call.body.telegram_chat_id === undefined) return
      const chats = (call.body.telegram_chat_id ?? '').split(/[\s,;]+/).filter(Boolean)
      if (chats.some((chat) => !/^-?\d{3,20}$/.test(chat))) refuse(400, 'chat_id — це число; кілька пишіть через кому')
      if (chats.length > MOST_CHATS) refuse(400, `Не більше ${MOST_CHATS} чатів`)
      saveChats(call.store, chats, call.at)
    },
  ),
  route('POST /api/me/telegram/link', { right: 'settings' }, ({ store, origin, now }): TelegramLink => {
    const code = publishCode(store, 'alertBot', { until: later(now, DAY) })
    const url = `${origin}/outside/alert-bot/${code}`
    return { url, group_url: `${url}?group=1` }
  }),

  route('GET /outside/alert-bot/:code', { right: 'public', query: OF_CHAT }, (call) => {
    invitedStore(call)
    const place = call.query.group ? 'вашу робочу групу' : 'цей чат'
    return servicePage(
      `Telegram · ${BOT}`,
      `<p>Бот надсилатиме сповіщення Kordyx у ${place}.</p><form method="post"><button>Старт</button></form>`,
    )
  }),
  route('POST /outside/alert-bot/:code', { right: 'public', query: OF_CHAT }, (call) => {
    const store = invitedStore(call)
    const { chat_ids } = alertSettings(store)
    if (chat_ids.length >= MOST_CHATS) refuse(400, `Не більше ${MOST_CHATS} чатів`)
    const chat = newChatId(call.query.group)
    saveChats(store, [...chat_ids, chat], call.at)
    writeToChat(store, chat, JOINED, call.at)
    return servicePage(`Telegram · ${BOT}`, `<p>${JOINED}</p><p>Читайте їх у <a href="/outbox">вихідних</a>.</p>`)
  }),
]
