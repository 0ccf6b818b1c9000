import { isSentBack } from '@/core/vocab/delivery'
import { isCashOnDelivery } from '@/core/vocab/payments'
import type { CustomerReturnRecord } from '@/orders/order'
import { rounded, sumOf } from '../core/money'
import type { Renew } from '../core/store'
import { groupBy } from '../finance/sums'
import { type InvoiceFacts, isPriceOf } from '../payments/invoiceFacts'
import type { BankIncomingFacts } from '../shops/bankFacts'
import { costOfParts } from '../stock/batchFacts'
import { orderHolder, partsHeld } from '../stock/soldCosts'
import type { LedgerFacts, StockFacts } from '../stock/stockFacts'
import type { OrderFacts, OrderLineFacts } from './orderFacts'
import { lessSaid, type Money, type MoneyFacts } from './orderMoney'
import {
  type ParcelFacts,
  type Parcels,
  parcelTold,
  presentOf,
  type TypedSum,
  tellPresent,
  type WaybillFacts,
} from './orderParcels'
import { agreedWith, collecting, reckoned, sumToCollect } from './orderPrice'

/** An order as earlier versions have stored it: with sums for its money, and a few fields of the parcels before its last. */
type EarlierOrder = Omit<OrderFacts, 'money' | 'is_payment_awaited' | 'parcels' | 'customer_return'> & {
  money?: undefined
  prepaid_told?: number
  paid_for_others?: number
  customer_return: (CustomerReturnRecord & { is_replaced?: boolean }) | null
  parcel_taken_off?: TakenOff
  refused_parcels?: Record<string, number>
  before_resending?: Partial<
    Pick<OrderFacts, 'customer_return' | 'delivery_provider' | 'fiscal' | 'return_state' | 'stock_deducted'>
  > & { parcel_taken_off?: TakenOff }
}
type EarlierTransfer = BankIncomingFacts & { paid: { order: number; surplus?: number } | null }
type TakenOff = WaybillFacts & { amount_total?: number }

interface Known {
  transfers: readonly MoneyFacts[]
  /** What was too much of these, beyond the order's own sums. */
  surplus: number
  cards: readonly MoneyFacts[]
  parcels: Parcels
}
/** What the bank and the acquirers have told of comes first; of all else only the sums are known. */
function moneyOf(order: EarlierOrder, { transfers, surplus, cards, parcels }: Known): Money {
  const { date_modified: at, payment_status, payment_option_name, ttn, fiscal_prepay } = order
  const { prepaid, prepaid_told = 0, paid_to_carrier = 0, paid_for_others = 0, amount_total } = order
  const isPaid = payment_status === 'paid'
  const came = surplus + (isPaid ? Math.max(amount_total + paid_for_others, prepaid) : prepaid + paid_to_carrier)
  const seen = [...transfers]
  // «Оплачено» may have been taken off after a payment by card: then the sums are without it.
  for (const card of cards) if (rounded(sumOf([...seen, card], ({ sum }) => sum) - came) <= 0) seen.push(card)
  // In an exchange, the parcel before the present one has collected it.
  const taken = parcels.findLast(({ parcel }) => parcel?.category === 'delivered')
  const isCollected = taken !== undefined && isCashOnDelivery(payment_option_name)
  const payer = isCollected ? 'carrier' : order.payment_reconciled ? 'marked' : 'channel'
  // The sums have left out a prepayment that only its receipt tells of.
  const receipted = isPaid ? (fiscal_prepay?.amount ?? 0) - prepaid : 0
  const told: MoneyFacts[] = [
    { by: 'typed' as const, sum: prepaid_told, at },
    { by: 'receipt' as const, sum: rounded(receipted), at },
    ...seen,
    { by: 'carrier' as const, sum: paid_to_carrier, at, of: ttn },
  ].filter(({ sum }) => sum > 0)
  // Whoever has paid all at once, has paid with it what the receipt of a prepayment tells of.
  const known = lessSaid(told, rounded(sumOf(told, ({ sum }) => sum) - came))
  const rest = rounded(came - sumOf(known, ({ sum }) => sum))
  return rest > 0
    ? [...known, { by: isPaid ? payer : 'typed', sum: rest, at, of: isCollected ? taken.ttn : undefined }]
    : known
}

function parcelsOf(order: EarlierOrder): Parcels {
  const { customer_return: shown, parcel_taken_off, refused_parcels = {}, before_resending: before } = order
  const { is_replaced, ...sent } = shown ?? {}
  const told = shown && (sent as CustomerReturnRecord)
  const customer_return = is_replaced ? null : told
  // Without a number the order tells of the parcel whose waybill was taken off.
  const now: ParcelFacts = {
    ...parcelTold({ ...order, customer_return, ...(!order.ttn && parcel_taken_off) }),
    is_off: !order.ttn && parcel_taken_off !== undefined,
  }
  const refused = Object.entries(refused_parcels).filter(([ttn]) => ttn !== now.ttn)
  const back = refused.map(([ttn, delivery_cost]): ParcelFacts => {
    const parcel = { category: 'returned', label: 'Повернення отримано відправником' } as const
    return { ...parcelTold({ ttn, parcel, delivery_cost, is_delivery_paid_by_seller: true }), is_off: true }
  })
  if (!before) return [...back, now]
  const { parcel_taken_off: last, stock_deducted = false, return_state = null, delivery_provider, fiscal } = before
  // One that was refused is among those that are back.
  const former = isSentBack(last?.parcel?.category) ? undefined : last
  const returned = is_replaced ? told : (before.customer_return ?? null)
  const next = { ...now, changed: { delivery_provider, fiscal } }
  if (!(former || stock_deducted || returned)) return [...back, next]
  const first = parcelTold({ ...former, stock_deducted, return_state, customer_return: returned })
  const takes_former_goods = !stock_deducted && !returned
  return [...back, { ...first, is_off: true, amount_total: former?.amount_total }, { ...next, takes_former_goods }]
}

/** Its lists: of its money, and of its parcels. */
function withLists(orders: readonly (OrderFacts | EarlierOrder)[], read: Parameters<Renew>[1]): readonly OrderFacts[] {
  const transfers = groupBy(read('bankIncoming') as readonly EarlierTransfer[], ({ paid }) => paid?.order)
  const invoices = groupBy(read('invoice') as readonly InvoiceFacts[], ({ order }) => order)
  return orders.map((order) => {
    if (order.money) return order
    const byBank = transfers.get(order.id) ?? []
    const byCard = (invoices.get(order.id) ?? []).filter(({ provider, paid_at }) => provider !== 'b2b' && paid_at)
    const parcels = parcelsOf(order)
    const money = moneyOf(order, {
      transfers: byBank.map(({ id, amount, at }) => ({ by: 'bank', sum: amount, at, of: id })),
      surplus: sumOf(byBank, ({ paid }) => paid?.surplus ?? 0),
      cards: byCard.map(({ id, amount, paid_at }) => ({ by: 'card', sum: amount, at: paid_at ?? '', of: id })),
      parcels,
    })
    const { parcel_taken_off: _off, refused_parcels: _refused, before_resending: _before, ...kept } = order
    const { prepaid_told: _told, paid_for_others: _others, ...known } = kept
    const renewed = { ...known, price: order.amount_total, money, parcels }
    return reckoned({ ...renewed, is_payment_awaited: order.payment_status !== '' })
  })
}

/** What a parcel collects stood with its waybill. */
interface EarlierWaybill {
  id: string
  collected: number
}
/** What the seller had typed for a parcel became the order's price only as that was paid. */
type EarlierTyped = TypedSum & { price?: number }
const isUnsettled = (order: OrderFacts) => (presentOf(order).typed as EarlierTyped | undefined)?.price !== undefined

function withCollected(order: OrderFacts, collected: number): OrderFacts {
  const { price, amount_total, parcel } = order
  const isSettled = amount_total !== price || !['created', 'in_transit', 'arrived'].includes(parcel?.category ?? '')
  if (isSettled) {
    const agreed_price = amount_total === price ? undefined : amount_total
    return reckoned({ ...order, agreed_price, parcels: tellPresent(order, { collected, typed: undefined }) })
  }
  const parcels = tellPresent(order, collecting(order, collected))
  return reckoned({ ...order, agreed_price: agreedWith(order, collected), parcels })
}

type EarlierLine = OrderLineFacts & { unit_cost?: number | null }
/** Each line had a copy of what its pieces have cost. It stays where these don't tell the same by themselves. */
function withoutCopies(orders: readonly OrderFacts[], read: Parameters<Renew>[1]): readonly OrderFacts[] {
  const rows = new Map((read('stock') as readonly StockFacts[]).map((row) => [row.id, row]))
  const moves = groupBy(read('ledger') as readonly LedgerFacts[], ({ holder, sku }) => `${holder} ${sku}`)
  return orders.map((order) => {
    const lines = order.lines.map(({ unit_cost, ...line }: EarlierLine): OrderLineFacts => {
      const { batches = [], cost_price = null, qty = null } = rows.get(line.sku) ?? {}
      const cost = costOfParts(batches, partsHeld(moves.get(`${orderHolder(order.id)} ${line.sku}`) ?? []))
      // What it waits for will tell its cost as it comes.
      const noted_cost = unit_cost ?? ((qty ?? 0) < 0 ? null : (cost ?? cost_price))
      return noted_cost === cost || noted_cost === null ? line : { ...line, noted_cost }
    })
    return { ...order, lines }
  })
}

/** What a firm's invoice asked for became the order's price only as that was paid. */
function withInvoiced(orders: readonly OrderFacts[], read: Parameters<Renew>[1]): readonly OrderFacts[] {
  const newest = new Map((read('invoice') as readonly InvoiceFacts[]).map((one) => [one.order, one]))
  const invoiceOf = (order: OrderFacts) => {
    const invoice = newest.get(order.id)
    const isOpen = invoice?.provider === 'b2b' && !invoice.paid_at && !invoice.is_canceled
    const isSame = invoice?.order_total === order.amount_total && invoice.amount !== order.amount_total
    return isOpen && isSame && order.agreed_price === undefined && isPriceOf(invoice, order) ? invoice : undefined
  }
  if (!orders.some(invoiceOf)) return orders
  return orders.map((order) => reckoned({ ...order, price: invoiceOf(order)?.amount ?? order.price }))
}

export const renewOrders: Renew = (stored, read) => {
  const orders = withPrices(stored, read)
  const isEarlier = orders.some(({ lines }) => lines.some((line) => 'unit_cost' in line))
  return isEarlier ? withoutCopies(withInvoiced(orders, read), read) : orders
}
function withPrices(stored: Parameters<Renew>[0], read: Parameters<Renew>[1]): readonly OrderFacts[] {
  const orders = stored as readonly (OrderFacts | EarlierOrder)[]
  if (orders.every((order) => order.money && order.price !== undefined && !isUnsettled(order)))
    return stored as readonly OrderFacts[]
  const waybills = ['npWaybill', 'carrierWaybill'].flatMap((kind) => read(kind) as readonly EarlierWaybill[])
  const made = new Map(waybills.map(({ id, collected }) => [id, collected]))
  return withLists(orders, read).map((order, place) => {
    const { ttn, parcel_of, collected = made.get(ttn) } = presentOf(order)
    const isPriced = orders[place]?.price !== undefined
    if (isPriced && !isUnsettled(order)) return order
    const priced = isPriced ? order : { ...order, price: order.amount_total }
    return collected === undefined ? priced : withCollected(priced, parcel_of ? sumToCollect(order) : collected)
  })
}
