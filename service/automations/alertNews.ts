import type { NotifyKey } from '@/automations/records'
import { threadChannelLabel } from '@/conversations/chat'
import { type Holder, hiddenFieldsOf, mayHear, type NewsTopic } from '@/core/access'
import { dotted, fullName } from '@/core/format'
import { orderChannelLabel } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { ownSku } from '@/stock/stock'
import { addDays, kyivDay, kyivHour } from '../core/days'
import type { Due } from '../core/due'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { shownSum } from '../core/money'
import { lowStock } from '../finance/lowStock'
import { type SoldLine, soldLines } from '../finance/soldLines'
import { groupBy, isProfitKnown, sumLines } from '../finance/sums'
import { nightNews } from '../products/competitorFacts'
import { isOnOrder } from '../stock/cardFacts'
import {
  type Alert,
  alertChats,
  alertSeller,
  alertSettings,
  hasAlertChannel,
  isAlertOn,
  saveChats,
  writeToChat,
} from './alerts'
import { tellByDay } from './dayNews'

const seesSums = (user: Holder) => !hiddenFieldsOf(user).has('revenue')

function tell({ store, at, isReplay }: { store: Store; at: string; isReplay: boolean }, key: NotifyKey, alert: Alert) {
  if (!isReplay && isAlertOn(store, key)) alertSeller(store, alert, at)
}

export const alertListeners = [
  on('order.arrived', (heard) => {
    const { order_id, marketplace, amount_total, client_first_name, client_last_name, lines, shop_id } = heard.order
    // Sold and handed over by the seller himself, at the counter or on the phone.
    if (orderStage(heard.order) === 'done') return
    const buyer = fullName(client_first_name, client_last_name)
    const about = dotted(orderChannelLabel(marketplace), buyer, lines[0]?.name)
    tell(heard, 'notify_new_orders', {
      rights: ['orders'],
      shop_id,
      text: (user) => `Нове замовлення #${order_id}: ${dotted(seesSums(user) && shownSum(amount_total), about)}`,
      opens: { type: 'order', order_id: heard.order.id },
    })
  }),
  on('chat.message', (heard) => {
    const { thread } = heard
    const text = `${thread.customer_name} пише (${threadChannelLabel(thread)}): ${thread.preview}`
    tell(heard, 'notify_new_chat_messages', {
      rights: ['chats'],
      shop_id: thread.shop_id,
      text,
      opens: { type: 'chat', thread_id: thread.id },
    })
  }),
  on('stock.emptied', (heard) => {
    if (isOnOrder(heard.store, heard.row)) return
    if (heard.isReplay || !isAlertOn(heard.store, 'notify_out_of_stock')) return
    const { id, name } = heard.row
    const text = ownSku(id) ? `${name} (${ownSku(id)})` : name
    // A supplier's list may end many goods at once, at any hour.
    tellByDay(heard.store, 'emptied', { rights: ['stock'], text, sku: id }, heard.at)
  }),
]

const LOW_DAYS = 14
const MOST_LISTED = 15

function lowStockText(store: Store, at: string): string {
  const everywhere = { store, now: new Date(at), isShopShown: () => true }
  const low = lowStock(everywhere, { marketplace: 'all', window_days: 30, days_threshold: LOW_DAYS })
  const listed = low.slice(0, MOST_LISTED).map((row) => `${row.name} — ${row.quantity_in_stock} шт.`)
  if (low.length > MOST_LISTED) listed.push(`і ще ${low.length - MOST_LISTED}`)
  return low.length > 0 ? `Що закінчується: ${listed.join('; ')}` : ''
}

/** One message; who watches a product's competitors hears of them whatever he has switched off here. */
function morningNews(store: Store, at: string): Alert[] {
  const parts: (NewsTopic & { text: string })[] = nightNews(store, at).map(({ card, changes }) => ({
    rights: ['products'],
    shop_id: card.shop_id,
    text: `Конкуренти «${card.name}»: ${changes.join('; ')}`,
  }))
  if (isAlertOn(store, 'notify_low_stock_digest')) parts.unshift({ rights: ['stock'], text: lowStockText(store, at) })
  const text = (user: Holder) =>
    parts.flatMap((part) => (part.text && mayHear(user, part) ? part.text : [])).join('\n\n')
  return [{ rights: [], text }]
}

/** Yesterday's whole day as well: its summary came before its evening was over. */
function dayReport(store: Store, at: string): Alert[] {
  if (!isAlertOn(store, 'notify_daily_report')) return []
  const rights = ['overview'] as const
  const today = kyivDay(at)
  const days = [today, addDays(today, -1)]
  const lines = soldLines(store).filter(({ day }) => days.includes(day))
  if (lines.length === 0) return [{ rights, text: 'Підсумок дня: продажів сьогодні не було' }]
  return [...groupBy(lines, (line) => line.shop_id)].map(([shop_id, own]) => {
    const [now, before] = days.map((day) => own.filter((line) => line.day === day))
    const text = (user: Holder) =>
      [
        now?.length ? `Підсумок дня: ${salesText(store, now, user)}` : 'Підсумок дня: продажів сьогодні не було',
        before?.length && `Учора за весь день: ${salesText(store, before, user)}`,
      ]
        .filter(Boolean)
        .join('\n')
    return { rights, shop_id, text }
  })
}

function salesText(store: Store, lines: readonly SoldLine[], user: Holder): string {
  const sums = sumLines(lines)
  const seesProfit = isProfitKnown(store, sums) && !hiddenFieldsOf(user).has('profit')
  return [
    `замовлень ${sums.orders}`,
    seesSums(user) && `виручка ${shownSum(sums.revenue)}`,
    seesProfit && `прибуток ${shownSum(sums.profit)}`,
  ]
    .filter(Boolean)
    .join(', ')
}

const DAILY = [
  { hour: 9, compose: morningNews },
  { hour: 20, compose: dayReport },
] as const

function lastStroke(hour: number, at: string) {
  const today = kyivHour(kyivDay(at), hour)
  return today <= at ? today : kyivHour(addDays(kyivDay(at), -1), hour)
}

/** After days without a request only the latest of each kind is sent. */
export const sendDailyAlerts: Due = ({ store, at }) => {
  const settings = alertSettings(store)
  if (!hasAlertChannel(store)) {
    // The next chat or phone is not told what was due before it joined.
    if (settings.told_until) store.alertSettings.put({ ...settings, told_until: null })
    return
  }
  const due = DAILY.filter(({ hour }) => lastStroke(hour, at) > (settings.told_until ?? at))
  if (due.length > 0 || !settings.told_until) store.alertSettings.put({ ...settings, told_until: at })
  for (const { hour, compose } of due) {
    const stroke = lastStroke(hour, at)
    for (const alert of compose(store, stroke)) alertSeller(store, alert, stroke)
  }
}

/** Whoever has left the team since may still read one of the chats from before it was kept whose they are. */
export const askWhoseChats: Due = ({ store, at }) => {
  const chats = alertChats(store)
  if (chats.every(({ user, is_asked }) => user !== undefined || is_asked)) return
  for (const { id, user, is_asked } of chats)
    if (user === undefined && !is_asked)
      writeToChat(
        store,
        id,
        'Сюди приходять усі сповіщення магазину. Власнику: укажіть у Kordyx, чий це чат («Налаштування» → «Сповіщення»).',
        at,
      )
  saveChats(
    store,
    chats.map((chat) => ({ ...chat, is_asked: true })),
    at,
  )
}
