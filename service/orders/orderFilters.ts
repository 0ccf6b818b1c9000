import { matcher, typedNumber } from '@/core/search'
import { isPickup } from '@/core/vocab/carriers'
import { channelOf } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { matchesStatusFilter } from '@/core/vocab/orderStatuses'
import { paymentKind } from '@/core/vocab/payments'
import type { OrderSummaryRecord } from '@/orders/order'
import { isWithin, spanOf } from '../core/days'
import type { Store } from '../core/facts'
import { field, fieldsOf, type Input } from '../core/fields'
import { sumOf } from '../core/money'
import { ordersOwingReceipt } from './awaitedReceipts'
import { isRefused, isTurnover } from './orderEconomics'
import type { OrderFacts } from './orderFacts'
import { orderIndex } from './orderIndex'
import { owedFor } from './orderState'

const FILTERS = [
  'status',
  'delivery_status',
  'crm_status',
  'payment',
  'ttn',
  'packed',
  'attention',
  'awaiting_fiscal',
  'returns',
] as const
export const TAB_QUERY = {
  ...fieldsOf(['marketplace', 'days'], field.text(100).optional()),
  period: field.period().optional(),
}
export const ORDER_QUERY = {
  ...TAB_QUERY,
  ...fieldsOf(FILTERS, field.text(100).optional()),
  search: field.cut(200),
}
type OrderQuery = Partial<Input<typeof ORDER_QUERY>>
type Test = (order: OrderFacts) => boolean

/** In work. A refused parcel has ended the sale, even where the marketplace leaves the order's status as it was. */
const isOpen: Test = (order) => matchesStatusFilter(order, 'processing') && !isRefused(order)
/** Orders for which something is missing; the tiles count the same. */
const ATTENTION: Record<string, Test> = {
  no_ttn: (order) => isOpen(order) && !order.ttn && !isPickup(order),
  // Cash on delivery is none of them, unless the carrier was to collect nothing.
  unpaid: (order) => isTurnover(order) && owedFor(order).isDue && !order.paid_to_carrier,
  risky_buyer: (order) => order.buyer_rating === 3 && orderStage(order) !== 'canceled',
}
/** Where its parcel is; none is to be sent while the goods lie here. */
const whereParcelIs = ({ parcel, stock_deducted }: OrderFacts) =>
  parcel?.category === 'created' && !stock_deducted ? undefined : parcel?.category
/** Parcels and goods that still have to come back. */
export const isAwaitedBack: Test = (order) =>
  order.stock_deducted && (order.return_state !== null || order.customer_return?.state === 'waiting')

function receiptTest(store: Store): Test {
  const owing = new Set(ordersOwingReceipt(store))
  return (order) => owing.has(order)
}

const YES: Record<string, boolean> = { yes: true, no: false, true: true, false: false }

const digitsOf = (text: string) => text.replace(/\D/g, '')
function searchTest(store: Store, text: string): Test {
  // Banks and chats have words around it: "Оплата замовлення №57".
  const number = (/[№#]\s*(\d+)/.exec(text) ?? /^(\d+)$/.exec(text.trim()))?.[1]
  const digits = typedNumber(text)
  const plain = text.trim().replace(/^[№#]\s*/, '')
  const fits = matcher(text)
  return (order) => {
    if (order.order_id === plain) return true
    if (number && (order.order_id === number || String(order.id) === number || String(order.local_no) === number))
      return true
    const payers = store.invoice.where('order', order.id).flatMap(({ content }) => content?.payer ?? [])
    const codes = payers.map(({ edrpou }) => edrpou)
    const numbers = [digitsOf(order.phone), digitsOf(order.recipient_phone), order.ttn, ...codes]
    if (digits.length >= 4 && numbers.some((one) => one.includes(digits))) return true
    if (digits.length >= 4 && digitsOf(order.order_id).includes(digits)) return true
    if (digits) return order.lines.some(({ sku }) => typedNumber(sku) === digits)
    return fits(
      order.client_first_name,
      order.client_last_name,
      order.recipient_first_name,
      order.recipient_last_name,
      order.phone,
      order.recipient_phone,
      order.email,
      order.order_id,
      order.ttn,
      ...payers.flatMap(({ name, edrpou }) => [name, edrpou]),
      ...order.lines.map((line) => line.sku),
    )
  }
}

/** The orders of a tab and period that this person and the chosen shop may show. */
export function ordersOf(store: Store, query: OrderQuery, now: Date, isShopShown: (shop: number) => boolean) {
  const { marketplace = 'all' } = query
  const span = spanOf(query.period, query.days, now)
  const { newestFirst } = orderIndex(store)
  const older = newestFirst.findIndex(({ date_created }) => date_created < span.from)
  return newestFirst
    .slice(0, older < 0 ? undefined : older)
    .filter(
      (order) =>
        isWithin(order.date_created, span) &&
        (marketplace === 'all' || marketplace === '' || channelOf(order.marketplace) === marketplace) &&
        isShopShown(order.shop_id),
    )
}

const GROUPS_IN_WORK = ['processing', 'received']
const statusTest =
  (status: string): Test =>
  (order) =>
    matchesStatusFilter(order, status) && !(GROUPS_IN_WORK.includes(status) && isRefused(order))

/** Every filter of the list but tab and period. */
export function filterTest(store: Store, query: OrderQuery): Test {
  const tests: Test[] = []
  const { status, delivery_status, crm_status, payment, ttn, attention, packed, search } = query
  if (status && status !== 'all') tests.push(statusTest(status))
  if (delivery_status && delivery_status !== 'all') tests.push((order) => whereParcelIs(order) === delivery_status)
  if (crm_status) tests.push((order) => String(order.crm_status_id) === crm_status)
  if (payment) tests.push((order) => paymentKind(order.payment_option_name) === payment)
  if (ttn && ttn in YES) tests.push((order) => Boolean(order.ttn) === YES[ttn])
  if (packed && packed in YES) tests.push((order) => (order.packed_at !== null) === YES[packed])
  if (query.awaiting_fiscal === 'true') tests.push(receiptTest(store))
  if (query.returns === 'active') tests.push(isAwaitedBack)
  const attentionTest = attention && Object.hasOwn(ATTENTION, attention) && ATTENTION[attention]
  if (attentionTest) tests.push(attentionTest)
  if (search?.trim()) tests.push(searchTest(store, search))
  return (order) => tests.every((test) => test(order))
}

export function summaryOf(orders: readonly OrderFacts[]): Required<OrderSummaryRecord> {
  const count = (test: Test = () => true) => orders.filter(test).length
  const sold = orders.filter(isTurnover)
  const unpaid = orders.filter(ATTENTION.unpaid as Test)
  return {
    count: orders.length,
    completed: count((order) => orderStage(order) === 'done'),
    sold: sold.length,
    revenue: sumOf(sold, (order) => order.amount_total),
    processing: count(isOpen),
    no_ttn: count(ATTENTION.no_ttn),
    unpaid_sum: sumOf(unpaid, (order) => owedFor(order).sum),
    unpaid_count: unpaid.length,
  }
}
