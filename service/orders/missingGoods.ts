import { orderStage } from '@/core/vocab/orderPhases'
import type { OrderLineRecord } from '@/orders/order'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { piecesOf } from '../stock/batchFacts'
import { withListed } from '../stock/cardFacts'
import { sourceOf } from '../stock/places'
import { movesFor, orderHolder, partsHeld } from '../stock/soldCosts'
import { rowNow } from '../stock/stockFacts'
import type { OrderFacts, OrderLineFacts } from './orderFacts'

function placeFor(store: Store, order: OrderFacts, { sku, channel_sku }: OrderLineFacts) {
  const row = rowNow(store, sku)
  return { row, source: row && sourceOf(store, row, { order, article: channel_sku }) }
}
/** What is left where this order takes its goods from, below 0 where it is owed to orders. A card without a number says nothing. */
function ownFor(store: Store, order: OrderFacts, line: OrderLineFacts): number | null {
  const { row, source } = placeFor(store, order, line)
  return row ? (source?.cards.length && row.qty !== null ? source.held : row.qty) : null
}
/** The same for whoever looks at the order: with what the supplier has. */
export function stockFor(
  store: Store,
  order: OrderFacts,
  line: OrderLineFacts,
): Pick<OrderLineRecord, 'stock_qty' | 'own_qty'> {
  const { listed_qty } = rowNow(store, line.sku) ?? {}
  const own_qty = ownFor(store, order, line)
  return { stock_qty: withListed({ listed_qty }, own_qty), own_qty: listed_qty ? (own_qty ?? undefined) : undefined }
}

/**
 * The lines of an order whose pieces have yet to be brought, also from a supplier who has them. Of what is there, the
 * earliest orders get theirs first.
 */
export function missingLines(store: Store, order: OrderFacts): OrderLineFacts[] {
  const isLater = (other: OrderFacts) =>
    other.id > order.id && other.stock_deducted && !other.ttn && ['new', 'working'].includes(orderStage(other))
  return order.lines.filter((line) => {
    const left = ownFor(store, order, line)
    const lacking = left === null ? 0 : order.stock_deducted ? -left : line.quantity - left
    if (lacking <= 0) return false
    const { row, source } = placeFor(store, order, line)
    // What is owed there may be others' whose parcels have left.
    const had = row ? piecesOf(partsHeld(movesFor(store, orderHolder(order.id), row))) : 0
    const ordered = order.lines.filter(({ sku }) => rowNow(store, sku)?.id === row?.id)
    if (had >= sumOf(ordered, ({ quantity }) => quantity)) return false
    const isFromThere = (other: OrderFacts, { sku, ...taken }: OrderLineFacts) =>
      rowNow(store, sku)?.id === row?.id && placeFor(store, other, { sku, ...taken }).source?.id === source?.id
    const others = store.order
      .all()
      .filter(isLater)
      .flatMap((other) => other.lines.filter((one) => isFromThere(other, one)))
    return lacking > sumOf(others, ({ quantity }) => quantity)
  })
}
