import { normKey } from '@/core/format'
import type { DropCatalogItem, DropOrderLine } from '@/dropship/dropper'
import type { Store } from '../core/facts'
import { articleNow, isOnOrder } from '../stock/cardFacts'
import { qtyToSell } from '../stock/places'
import { partsOf, type StockFacts, UNCOUNTED, visibleRows } from '../stock/stockFacts'
import { isBack } from './dropperOrder'
import { type DropperLinkFacts, dropperPrice } from './linkFacts'

/** What is there, less what `hold` was told of. */
export function wholeStock(store: Store) {
  const held = new Map<string, number>()
  function hold(line: DropOrderLine) {
    for (const { sku, qty } of partsOf(store, articleNow(store, line.sku)))
      held.set(sku, (held.get(sku) ?? 0) + qty * line.qty)
  }
  function qtyOf(row: StockFacts) {
    if (row.qty === null) return UNCOUNTED
    const left = (sku: string) => (qtyToSell(store, store.stock.get(sku)) ?? 0) - (held.get(sku) ?? 0)
    return Math.max(0, Math.min(...partsOf(store, row.id).map(({ sku, qty }) => Math.floor(left(sku) / qty))))
  }
  return { hold, qtyOf }
}

/** What may be offered to buyers: an order of a dropper keeps its pieces. A failed one doesn't, he sends it again. */
export function freeStock(store: Store) {
  const stock = wholeStock(store)
  for (const order of store.dropperOrder.where('owner_confirmed', false))
    if (order.status !== 'error' && !order.is_written_off && !isBack(order))
      for (const line of order.lines) stock.hold(line)
  /** What buyers may order: goods that are brought on order need not lie there. */
  const qtyToOrder = (row: StockFacts) => (isOnOrder(store, row) ? UNCOUNTED : stock.qtyOf(row))
  return { ...stock, qtyToOrder }
}

/** In the seller's order, without what has left the stock's list since. */
export function offeredGoods(store: Store, link: DropperLinkFacts): { row: StockFacts; item: DropCatalogItem }[] {
  const rows = new Map(visibleRows(store).map((row) => [normKey(row.id), row]))
  const { qtyOf } = freeStock(store)
  const offered = new Set<StockFacts>()
  return link.sku_list.flatMap((listed) => {
    const row = rows.get(normKey(articleNow(store, listed)))
    if (!row || offered.has(row)) return []
    offered.add(row)
    const { id: sku, name, image_url } = row
    const price = dropperPrice(link, sku) ?? dropperPrice(link, listed)
    return { row, item: { sku, name, image_url, qty: qtyOf(row), price } }
  })
}
