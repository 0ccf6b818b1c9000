import { dotted, formatUah } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { formatShortDateTime } from '@/core/time'
import { isPickup } from '@/core/vocab/carriers'
import { paymentLabel } from '@/core/vocab/payments'
import {
  buyerName,
  isAtSupplier,
  missingItems,
  type NextStep,
  type OrderDetail,
  type OrderRecord,
  type orderFacts,
  untakenText,
} from '../order'
import { owes } from '../owes'

export type OrderFacts = ReturnType<typeof orderFacts>

/** What the parts of the card share about its order. */
export interface Card {
  order: OrderDetail
  facts: OrderFacts
  /** The ФОП that ships the order and issues its receipt. */
  shop: ShopRecord | undefined
  /** It has a register, and this person may issue receipts. */
  hasRegister: boolean
  step: NextStep | null
  /** What is to be done by somebody else. */
  othersWork: string | null
  mobile: boolean
}

export const isReceiptStep = (step: NextStep | null) => step === 'receipt' || step === 'receipt_return'

/** Whether the list and the card tell the same: of any change, and where the list has no time of it, of the next step. */
export const isSameState = (order: OrderRecord, row: OrderRecord): boolean =>
  (!row.date_modified || row.date_modified === order.date_modified) &&
  row.amount_total === order.amount_total &&
  String(order.status) === String(row.status) &&
  order.ttn === row.ttn &&
  order.payment_status === row.payment_status &&
  order.packed === row.packed &&
  order.fiscal?.fiscal_code === row.fiscal?.fiscal_code

/** Why there is nothing to do. */
export function restText(
  { isCanceled, isDelivered, isShipped, isRefused, isUntaken, progress }: OrderFacts,
  order: OrderDetail,
  othersWork: string | null = null,
): string {
  const { delivery_status, ttn_printed } = order
  if (isCanceled) return ['Замовлення скасовано.', othersWork].filter(Boolean).join(' ')
  if (isRefused)
    return delivery_status?.category === 'returned'
      ? 'Посилка повернулася до вас — замовлення можна скасувати.'
      : 'Покупець відмовився від посилки — вона їде назад до вас.'
  const { isLate, sum, doubt } = owes(order)
  const missing = sum < order.amount_total ? `${formatUah(sum, { unit: 'грн' })} ще не сплачено` : 'оплати ще немає'
  if ((isDelivered || isShipped) && doubt) return doubt
  if (isDelivered && isLate) return `Товар уже в покупця, а ${missing}.`
  if (order.status === 'return_requested')
    return 'Покупець просить повернути товар. Відповідь дають у кабінеті майданчика.'
  if (isUntaken) return untakenText(order)
  if (isDelivered) return othersWork ?? 'Замовлення виконано — нічого робити не треба.'
  if (!order.ttn && isPickup(order))
    return 'Покупець забере товар сам, ТТН не потрібна. Коли віддасте — змініть статус.'
  if (isShipped && isLate) return `Посилка вже в дорозі, а ${missing}.`
  if (delivery_status?.category === 'arrived') return 'Посилка чекає у відділенні — нагадайте покупцю забрати її.'
  if (isShipped) return 'Посилка їде до покупця — нічого робити не треба.'
  // Nobody tells whether a label that is printed elsewhere has been.
  if (progress === 2)
    return `ТТН ${ttn_printed ? 'надрукована' : 'створена'} — чекаємо, поки перевізник забере посилку.`
  return 'Нічого робити не треба.'
}

/** What may keep the order from being sent. */
export function orderAlerts(order: OrderDetail) {
  const missing = missingItems(order)
  const toBuy = missing.filter(isAtSupplier).length
  return {
    unlinked: order.items.filter((item) => item.unlinked).length,
    missing: missing.length - toBuy,
    toBuy,
    isUnpaid: owes(order).isLate,
  }
}

// Collapsed sections, each in one line ---------------------------------------------------------------------------------

const joined = (...parts: (string | null | undefined | false)[]): string | undefined => dotted(...parts) || undefined
export const hasBuyer = (order: OrderDetail) => Boolean(order.client_first_name || order.client_last_name)

export const itemsSummary = ({ items, packed_at }: OrderDetail) =>
  joined(
    `${Number(items.reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0).toFixed(2))} шт`,
    packed_at && 'запаковано',
  )
export const shipmentSummary = (order: OrderDetail) =>
  order.ttn || order.delivery_address || order.delivery_provider || undefined
export const buyerSummary = (order: OrderDetail) => joined(hasBuyer(order) && buyerName(order), order.phone)
export const paymentSummary = (order: OrderDetail) =>
  order.payment_option_name ? joined(paymentLabel(order.payment_option_name), paymentState(order)) : undefined
/** In a word; nothing where nobody waits for money, or a carrier brings it. */
export const paymentState = (order: OrderDetail) => {
  const { isPaid, doubt, isLate } = owes(order)
  return isPaid ? 'оплачено' : doubt ? 'гроші в «Звірці»' : isLate && 'очікує оплати'
}
export const labelsSummary = ({ crm_note, tags }: OrderDetail) => joined(crm_note, ...tags)?.slice(0, 90)
export const detailsSummary = ({ date_created }: OrderDetail) =>
  date_created ? `створено ${formatShortDateTime(date_created)}` : undefined
