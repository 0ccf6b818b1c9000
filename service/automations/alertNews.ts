import type { NotifyKey } from '@/automations/records'
import { threadChannelLabel } from '@/conversations/chat'
import { dotted, fullName } from '@/core/format'
import { orderChannelLabel } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { addDays, kyivDay, kyivHour } from '../core/days'
import type { Due } from '../core/due'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { shownSum } from '../core/money'
import { lowStock } from '../finance/lowStock'
import { soldLines } from '../finance/soldLines'
import { groupBy, isProfitKnown, sumLines } from '../finance/sums'
import { isOnOrder } from '../stock/rowViews'
import { type Alert, alertSeller, alertSettings, hasAlertChannel, isAlertOn, sendTelegram } from './alerts'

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
      shop_id,
      text: `Нове замовлення #${order_id}: ${shownSum(amount_total)} · ${about}`,
      textWithoutSums: `Нове замовлення #${order_id}: ${about}`,
      opens: { type: 'order', order_id: heard.order.id },
    })
  }),
  on('chat.message', (heard) => {
    const { thread } = heard
    const text = `${thread.customer_name} пише (${threadChannelLabel(thread)}): ${thread.preview}`
    tell(heard, 'notify_new_chat_messages', {
      shop_id: thread.shop_id,
      text,
      opens: { type: 'chat', thread_id: thread.id },
    })
  }),
  on('competitors.changed', ({ store, card, changes, at, isReplay }) => {
    const text = `Конкуренти «${card.name}»: ${changes.join('; ')}`
    if (!isReplay) sendTelegram(store, { shop_id: card.shop_id, text }, at)
  }),
  on('stock.emptied', (heard) => {
    if (isOnOrder(heard.store, heard.row)) return
    tell(heard, 'notify_out_of_stock', { text: `Товар закінчився: ${heard.row.name} (${heard.row.id})` })
  }),
]

const LOW_DAYS = 14
const MOST_LISTED = 15

function lowStockDigest(store: Store, at: string): Alert[] {
  const everywhere = { store, now: new Date(at), isShopShown: () => true }
  const low = lowStock(everywhere, { marketplace: 'all', window_days: 30, days_threshold: LOW_DAYS })
  const listed = low.slice(0, MOST_LISTED).map((row) => `${row.name} — ${row.quantity_in_stock} шт.`)
  if (low.length > MOST_LISTED) listed.push(`і ще ${low.length - MOST_LISTED}`)
  return low.length > 0 ? [{ text: `Що закінчується: ${listed.join('; ')}` }] : []
}

function dayReport(store: Store, at: string): Alert[] {
  const today = kyivDay(at)
  const lines = soldLines(store).filter(({ day }) => day === today)
  if (lines.length === 0) return [{ text: 'Підсумок дня: продажів сьогодні не було' }]
  return [...groupBy(lines, (line) => line.shop_id)].map(([shop_id, own]) => {
    const sums = sumLines(own)
    const { orders, revenue, profit } = sums
    const earned = isProfitKnown(store, sums) ? `, прибуток ${shownSum(profit)}` : ''
    return { shop_id, text: `Підсумок дня: замовлень ${orders}, виручка ${shownSum(revenue)}${earned}` }
  })
}

const DAILY = [
  { key: 'notify_low_stock_digest', hour: 9, compose: lowStockDigest },
  { key: 'notify_daily_report', hour: 20, compose: dayReport },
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
  for (const { key, hour, compose } of due) {
    const stroke = lastStroke(hour, at)
    if (isAlertOn(store, key)) for (const alert of compose(store, stroke)) alertSeller(store, alert, stroke)
  }
}
