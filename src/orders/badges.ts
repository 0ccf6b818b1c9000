import { pluralForm } from '@/core/format'
import { isOwnSale } from '@/core/vocab/channels'
import { BUYER_RATING } from '@/core/vocab/delivery'
import type { PillTone } from '@/core/vocab/orderStatuses'
import { isCashOnDelivery, type PaymentName, paymentLabel, paymentName } from '@/core/vocab/payments'
import type { OrderRecord } from './order'
import { owes } from './owes'

export interface Badge {
  text: string
  tone: PillTone
  title: string
}

export const ordersWord = (count: number): string => pluralForm(count, 'замовлення', 'замовлення', 'замовлень')

// What to know of a buyer before shipping on cash on delivery. In the list a good record needs no badge; the card
// shows it as well (`always`).

export function ratingBadge(rating: number | null | undefined, always: boolean, isCompact: boolean): Badge | null {
  const entry = BUYER_RATING[rating ?? 0]
  if (!entry || (rating === 1 && !always)) return null
  return {
    text: isCompact ? entry.label : `${entry.label} · ~${entry.percent}%`,
    tone: entry.tone,
    title: `Рейтинг покупця за даними Розетки: ${entry.hint}`,
  }
}

export function blackBoxBadge(record: OrderRecord['blackbox'] | undefined, always: boolean): Badge | null {
  if (!record || (!record.hit && !always)) return null
  if (!record.hit) return { text: 'BlackBox: чисто', tone: 'success', title: 'Номера немає в BlackBox' }
  const names = record.names?.length ? `: ${record.names.join(', ')}` : ''
  return {
    text: 'BlackBox',
    tone: 'danger',
    title: `Номер є в BlackBox — базі покупців, які не забрали посилку${names}. Краще взяти передоплату.`,
  }
}

export function buyoutBadge(
  history: { taken?: number | null; refused?: number | null } | null | undefined,
  always: boolean,
  isCompact: boolean,
): Badge | null {
  const taken = history?.taken ?? 0
  const refused = history?.refused ?? 0
  if (!history || (refused === 0 && !always)) return null
  const total = taken + refused
  const share = total ? Math.round((taken * 100) / total) : 0
  const detail = refused > 0 ? `відмов ${refused}` : `забрав ${taken}`
  return {
    text: isCompact ? `Викуп ${share}%` : `Викуп ${share}% · ${detail} з ${total}`,
    tone: refused === 0 ? 'success' : refused >= taken ? 'danger' : 'warn',
    title: `Посилки цього покупця у вашому магазині (усі ФОПи й майданчики): забрав ${taken}, відмовився ${refused}`,
  }
}

/** Without a text of its own a payment keeps its label. */
const PAYMENT_BADGES: Readonly<Record<PaymentName, readonly [text: string, tone: PillTone]>> = {
  parts: ['Частинами', 'info'],
  prom: ['Prom Оплата', 'info'],
  wallet: ['', 'success'],
  card: ['Карта', 'success'],
  rozetka: ['Rozetka Pay', 'success'],
  account: ['На рахунок', 'neutral'],
  prepaid: ['Передоплата', 'success'],
  online: ['Онлайн-оплата', 'success'],
}

export function paymentBadge(order: OrderRecord): Badge | null {
  const method = order.payment_option_name
  if (!method) return null
  const { isPaid, isDue, isLate: isUnpaid, doubt } = owes(order)
  if (isDue && doubt) return { text: 'У «Звірці»', tone: 'warn', title: doubt }
  const label = paymentLabel(method)
  const title = isUnpaid ? `${label} — ще не сплачено` : isPaid ? `${label} — сплачено` : label
  if (isCashOnDelivery(method)) {
    // What a marketplace calls paid, the carrier may still have to collect.
    const isCleared = isPaid && (isOwnSale(order.marketplace) || order.delivery_status?.category === 'delivered')
    return { text: isCleared ? 'Післяплата ✓' : 'Післяплата', tone: isCleared ? 'success' : 'warn', title }
  }
  const known = paymentName(method)
  const [name, tone] = known ? PAYMENT_BADGES[known] : (['', 'neutral'] as const)
  const isInParts = known === 'parts'
  if (isInParts && isUnpaid)
    return { text: 'Частинами ✕', tone: 'danger', title: `${label} — оплата частинами ще не надійшла` }
  if (isPaid && (isInParts || known === 'account'))
    return { text: `${name} ✓`, tone: 'success', title: `${label} — оплачено` }
  return {
    text: name || label,
    tone: isUnpaid ? 'danger' : isPaid ? 'success' : tone,
    title,
  }
}

/** At most two decimals, without needless zeros. */
const quantityText = (quantity: number) => String(Number(quantity.toFixed(2)))

const SHOWN_LINES = 3
/** The first lines of an order, and how many more there are. */
export function itemLines(
  items: OrderRecord['items_brief'] | null | undefined,
  count: number | null | undefined,
  fallback?: string | null,
): { lines: { name: string; quantity: string }[]; rest: number } {
  const all = items?.length ? items : fallback ? [{ name: fallback, qty: 0 }] : []
  const lines = all.slice(0, SHOWN_LINES).map(({ name, qty }) => ({
    name: name || 'Без назви',
    quantity: Number(qty) > 0 ? `×${quantityText(Number(qty))}` : '',
  }))
  return { lines, rest: Math.max(0, (count ?? all.length) - lines.length) }
}
