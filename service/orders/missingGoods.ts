import { orderStage } from '@/core/vocab/orderPhases'
import type { OrderLineRecord } from '@/orders/order'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { piecesOf } from '../stock/batchFacts'
import { withListed } from '../stock/cardFacts'
import { sourceOf } from '../stock/places'
import { movesFor, orderHolder, partsHeld } from '../stock/soldCosts'
import { partsOf, rowNow } from '../stock/stockFacts'
import type { OrderFacts, OrderLineFacts } from './orderFacts'

type Piece = Pick<OrderLineFacts, 'sku' | 'channel_sku' | 'quantity'>

/** What a line takes from the shelf: its goods, or those that its set is made of. */
function piecesFor(store: Store, order: OrderFacts, line: Piece): Piece[] {
  const row = rowNow(store, line.sku)
  const parts = row ? partsOf(store, row.id, orderHolder(order.id)) : []
  const isSet = parts.some(({ sku }) => sku !== row?.id)
  return isSet ? parts.map(({ sku, qty }) => ({ sku, channel_sku: '', quantity: qty * line.quantity })) : [line]
}
function placeFor(store: Store, order: OrderFacts, { sku, channel_sku }: Piece) {
  const row = rowNow(store, sku)
  return { row, source: row && sourceOf(store, row, { order, article: channel_sku }) }
}
/** What is left where this order takes its goods from, below 0 where it is owed to orders. A card without a number says nothing. */
function ownFor(store: Store, order: OrderFacts, piece: Piece): number | null {
  const { row, source } = placeFor(store, order, piece)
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
  const pieces = piecesFor(store, order, { ...line, quantity: 1 })
  if (pieces.every(({ sku }) => sku === line.sku))
    return { stock_qty: withListed({ listed_qty }, left), own_qty: listed_qty ? (left ?? undefined) : undefined }
  // The number of a set is one with what suppliers have of its parts.
  const own_qty = Math.min(...pieces.map((piece) => Math.floor((ownFor(store, order, piece) ?? 0) / piece.quantity)))
  return { stock_qty: left, own_qty: own_qty < (left ?? 0) ? own_qty : undefined }
}

/**
 * The lines of an order whose pieces have yet to be brought, also from a supplier who has them. Of what is there, the
 * earliest orders get theirs first.
 */
export function missingLines(store: Store, order: OrderFacts): OrderLineFacts[] {
  const takenBy = (other: OrderFacts) => other.lines.flatMap((line) => piecesFor(store, other, line))
  const isLater = (other: OrderFacts) =>
    other.id > order.id && other.stock_deducted && !other.ttn && ['new', 'working'].includes(orderStage(other))
  const isMissing = (piece: Piece) => {
    const left = ownFor(store, order, piece)
    const lacking = left === null ? 0 : order.stock_deducted ? -left : piece.quantity - left
    if (lacking <= 0) return false
    const { row, source } = placeFor(store, order, piece)
    // What is owed there may be others' whose parcels have left.
    const had = row ? piecesOf(partsHeld(movesFor(store, orderHolder(order.id), row))) : 0
    const ordered = takenBy(order).filter(({ sku }) => rowNow(store, sku)?.id === row?.id)
    if (had >= sumOf(ordered, ({ quantity }) => quantity)) return false
    const isFromThere = (other: OrderFacts, one: Piece) =>
      rowNow(store, one.sku)?.id === row?.id && placeFor(store, other, one).source?.id === source?.id
    const others = store.order
      .all()
      .filter(isLater)
      .flatMap((other) => takenBy(other).filter((one) => isFromThere(other, one)))
    return lacking > sumOf(others, ({ quantity }) => quantity)
  }
  return order.lines.filter((line) => piecesFor(store, order, line).some(isMissing))
}
