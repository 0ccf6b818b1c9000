import type { AssistantAlert } from '@/assistant/advice'
import { brToNewline } from '@/conversations/chat'
import { hasRight, mayHear } from '@/core/access'
import { pluralUk } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { RECEIPT_DAYS } from '@/orders/order'
import { alertChats } from '../automations/alerts'
import { messagesOf, previewOf } from '../conversations/chatFacts'
import { unreadThreads } from '../conversations/shownThreads'
import { kyivDay } from '../core/days'
import type { RouteCall } from '../core/route'
import { groupBy } from '../finance/sums'
import { filterTest, ordersOf } from '../orders/orderFilters'
import { connectedAccounts } from '../shops/bankBalances'
import { endedKeysOf } from '../shops/bankKeys'

/** `events` names what the alert is about: by them it is told what is new, and what has been handled. */
type FoundAlert = AssistantAlert & { events: string[] }

export const counted = (count: number, one: string, few: string, many: string) =>
  `${count} ${pluralUk(count, one, few, many)}`
const orders = (count: number) => counted(count, 'замовлення', 'замовлення', 'замовлень')

/** The period that the orders screen opens with. */
const PERIOD = '30d'

/** Each is counted by the very filter that its button sets on the orders screen; `go` names it there. */
const ORDER_ALERTS = [
  {
    id: 'unconfirmed',
    go: 'waiting',
    filter: { status: 'waiting' },
    rights: ['orders', 'order_status'],
    mood: 'point',
    title: (count: number) => `Чекають підтвердження: ${orders(count)}`,
    text: 'Що швидше приймете, то менше скасувань.',
  },
  {
    id: 'no_ttn',
    go: 'no_ttn',
    filter: { attention: 'no_ttn' },
    rights: ['orders', 'ttn'],
    mood: 'point',
    title: (count: number) => `${orders(count)} без ТТН`,
    text: 'Вони вже в роботі, а накладної ще немає.',
  },
  {
    id: 'refused',
    go: 'refused',
    filter: { delivery_status: 'refused' },
    rights: ['orders'],
    mood: 'sad',
    title: (count: number) => `${counted(count, 'відмова', 'відмови', 'відмов')} від посилки`,
    text: 'Простежте, щоб товар повернувся на склад.',
  },
  {
    id: 'arrived',
    go: 'arrived',
    filter: { delivery_status: 'arrived' },
    rights: ['orders'],
    mood: 'look',
    title: (count: number) => `${counted(count, 'посилка чекає', 'посилки чекають', 'посилок чекають')} у відділенні`,
    text: 'Нагадайте покупцям: за довге зберігання беруть гроші.',
  },
  {
    id: 'fiscal',
    go: 'awaiting_fiscal',
    filter: { awaiting_fiscal: 'true' },
    rights: ['orders', 'receipts'],
    mood: 'point',
    title: (count: number) => `${orders(count)} без чека`,
    text: 'Видайте чеки, а де продаж не відбувся — чеки повернення.',
  },
] as const

function orderAlerts({ store, now, isShopShown, user }: RouteCall): FoundAlert[] {
  const heard = ORDER_ALERTS.filter((alert) => mayHear(user, alert))
  if (heard.length === 0) return []
  return heard.flatMap(({ id, go, filter, title, mood, text }) => {
    // A sale of last month is reported to the tax service all the same: the list names those beside its own.
    const period = id === 'fiscal' ? `${RECEIPT_DAYS}d` : PERIOD
    const found = ordersOf(store, { period }, now, isShopShown).filter(filterTest(store, filter))
    if (found.length === 0) return []
    const groups = [...groupBy(found, (order) => order.marketplace)]
    // Marketplaces get a button each only where every one of them has its name and its tab.
    const isSplit = groups.every(([key]) => isMarketplace(key))
    const way = isSplit
      ? { go: `orders:${go}`, by: Object.fromEntries(groups.map(([key, own]) => [key, own.length])) }
      : { go: `orders:${go}:all` }
    return {
      id,
      title: title(found.length),
      text,
      mood,
      label: 'Показати',
      ...way,
      events: found.map((order) => String(order.id)),
    }
  })
}

function chatAlerts(call: RouteCall): FoundAlert[] {
  if (!hasRight(call.user, 'chat_reply')) return []
  const unread = unreadThreads(call)
  const first = unread.find(({ triage }) => triage?.urgency === 'high') ?? unread[0]
  if (!first) return []
  const isAlone = unread.length === 1
  // An automation may have written to him since.
  const said = messagesOf(call.store, first.id).findLast(({ direction }) => direction === 'in')
  return [
    {
      id: 'unanswered',
      title: `${counted(unread.length, 'покупець чекає', 'покупці чекають', 'покупців чекають')} відповіді`,
      text: `${first.customer_name || 'Покупець'}: «${brToNewline(said ? previewOf(said) : first.preview)?.slice(0, 120) ?? '…'}»`,
      mood: 'point',
      label: isAlone ? 'Відкрити чат' : 'Усі чати',
      go: isAlone ? `chats:thread:${first.id}` : 'chats:unread',
      reply: first.id,
      events: unread.map(({ id, heard_at }) => `${id} ${Date.parse(heard_at ?? '')}`),
    },
  ]
}

function bankAlerts(call: RouteCall): FoundAlert[] {
  if (!mayHear(call.user, { rights: ['bank', 'orders'] })) return []
  const shops = connectedAccounts(call).flatMap(({ account, shop }) => (account.provider === 'mono' ? shop.id : []))
  const events = call.store.bankIncoming
    .where('is_seen', false)
    .flatMap(({ id, provider, shop_id }) => (provider === 'mono' && shops.includes(shop_id) ? id : []))
  if (events.length === 0) return []
  const title = `${counted(events.length, 'нова оплата', 'нові оплати', 'нових оплат')} на monobank`
  return [
    { id: 'mono', title, text: 'Звірте їх із замовленнями.', mood: 'wow', label: 'Звірити', go: 'orders:mono', events },
  ]
}

/** Until the owner says whose such a chat is, it hears all: also when whoever reads it has left the team. */
function alertChatAlerts({ store, user }: RouteCall): FoundAlert[] {
  const events = alertChats(store).flatMap(({ id, user: person }) => (person === undefined ? id : []))
  if (events.length === 0 || !mayHear(user, { rights: ['owner'] })) return []
  const title = events.length > 1 ? 'Чиї це чати в Telegram?' : 'Чий це чат у Telegram?'
  const text = 'Туди приходять усі сповіщення магазину. Укажіть, хто їх читає.'
  return [{ id: 'alert_chats', title, text, mood: 'point', label: 'Вказати', go: 'settings:notify', events }]
}

/** Also for a seller whom no Telegram and no phone tells of it. */
function keyAlerts({ store, user, now }: RouteCall): FoundAlert[] {
  const ended = store.shop
    .all()
    .flatMap((shop) => endedKeysOf(store, shop, now))
    .filter(({ right, shop_id }) => mayHear(user, { rights: [right, 'settings'], shop_id }))
  if (ended.length === 0) return []
  const title =
    ended.length === 1
      ? `${ended[0]?.name} більше не приймає ключ`
      : counted(ended.length, 'ключ більше не діє', 'ключі більше не діють', 'ключів більше не діють')
  const whose = [...groupBy(ended, ({ shop_id }) => shop_id)].map(
    ([shop_id, own]) => `${store.shop.get(shop_id)?.name}: ${own.map(({ name }) => name).join(', ')}`,
  )
  const text = `${whose.join('; ')}. Доти звідти нічого не надходить, і туди нічого не передається.`
  // Each month's key of NovaPay ends anew.
  const events = ended.map(({ id }) => `${id} ${kyivDay(now).slice(0, 7)}`)
  return [{ id: 'ended_keys', title, text, mood: 'sad', label: 'Оновити', go: 'settings:shops', events }]
}

/** What needs this person's attention now, the most urgent first. */
export const alertsOf = (call: RouteCall): FoundAlert[] => [
  ...chatAlerts(call),
  ...orderAlerts(call),
  ...bankAlerts(call),
  ...keyAlerts(call),
  ...alertChatAlerts(call),
]
