import { orderStage } from '@/core/vocab/orderPhases'
import type { OrderLineRecord } from '@/orders/order'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { piecesOf } from '../stock/batchFacts'
import { articleNow, withListed } from '../stock/cardFacts'
import { sourceOf } from '../stock/places'
import { movesFor, orderHolder, partsHeld } from '../stock/soldCosts'
import { partsOf, rowNow } from '../stock/stockFacts'
import type { OrderFacts, OrderLineFacts } from './orderFacts'

type Goods = Pick<OrderLineFacts, 'sku' | 'channel_sku' | 'quantity'>
/** What a line takes from the stock: of a set, its components. */
const goodsOf = (store: Store, order: OrderFacts, { sku, channel_sku, quantity }: Goods): Goods[] =>
  partsOf(store, articleNow(store, sku), orderHolder(order.id)).map((part) => ({
    sku: part.sku,
    channel_sku: part.sku === articleNow(store, sku) ? channel_sku : '',
    quantity: part.qty * quantity,
  }))

function placeFor(store: Store, order: OrderFacts, { sku, channel_sku }: Goods) {
  const row = rowNow(store, sku)
  return { row, source: row && sourceOf(store, row, { order, article: channel_sku }) }
}
/** What is left where this order takes its goods from, below 0 where it is owed to orders. A card without a number says nothing. */
function ownFor(store: Store, order: OrderFacts, goods: Goods): number | null {
  const { row, source } = placeFor(store, order, goods)
  return row ? (source?.cards.length && row.qty !== null ? source.held : row.qty) : null
}
/** The same for whoever looks at the order: with what the supplier has. */
export function stockFor(
  store: Store,
  order: OrderFacts,
  line: OrderLineFacts,
): Pick<OrderLineRecord, 'stock_qty' | 'own_qty'> {
  const { listed_qty } = rowNow(store, line.sku) ?? {}
  const left = ownFor(store, order, line)
  const parts = goodsOf(store, order, { ...line, quantity: 1 })
  if (parts.every(({ sku }) => sku === articleNow(store, line.sku)))
    return { stock_qty: withListed({ listed_qty }, left), own_qty: listed_qty ? (left ?? undefined) : undefined }
  // The number of a set is one with what suppliers have of its parts.
  const own_qty = Math.min(...parts.map((part) => Math.floor((ownFor(store, order, part) ?? 0) / part.quantity)))
  return { stock_qty: left, own_qty: own_qty < (left ?? 0) ? own_qty : undefined }
}

const isLater = (other: OrderFacts, order: OrderFacts) =>
  other.id > order.id && other.stock_deducted && !other.ttn && ['new', 'working'].includes(orderStage(other))

function isMissing(store: Store, order: OrderFacts, goods: Goods): boolean {
  const left = ownFor(store, order, goods)
  const lacking = left === null ? 0 : order.stock_deducted ? -left : goods.quantity - left
  if (lacking <= 0) return false
  const { row, source } = placeFor(store, order, goods)
  const ofRow = (one: OrderFacts) =>
    one.lines.flatMap((line) => goodsOf(store, one, line)).filter(({ sku }) => rowNow(store, sku)?.id === row?.id)
  // What is owed there may be others' whose parcels have left.
  const had = row ? piecesOf(partsHeld(movesFor(store, orderHolder(order.id), row))) : 0
  if (had >= sumOf(ofRow(order), ({ quantity }) => quantity)) return false
  const others = store.order
    .all()
    .filter((other) => isLater(other, order))
    .flatMap((other) => ofRow(other).filter((one) => placeFor(store, other, one).source?.id === source?.id))
  return lacking > sumOf(others, ({ quantity }) => quantity)
}

/**
 * The lines of an order whose pieces have yet to be brought, also from a supplier who has them. Of what is there, the
 * earliest orders get theirs first.
 */
export const missingLines = (store: Store, order: OrderFacts): OrderLineFacts[] =>
  order.lines.filter((line) => goodsOf(store, order, line).some((goods) => isMissing(store, order, goods)))
