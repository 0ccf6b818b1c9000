import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { isExpired, partsToGiveBack, partsToTake, piecesOf, withParts } from './batchFacts'
import { articleNow } from './cardFacts'
import { giveParts, isWaiting, movesFor, orderHolder, partsHeld } from './soldCosts'
import { putBatches, type StockFacts } from './stockFacts'

declare module '../core/facts' {
  interface Facts {
    /** Until which day orders have others for what has expired. */
    expiredReplaced: { id: number; day: string }
  }
}

/** Nobody sends what has expired on the shelf: it lies there to be thrown away, and good pieces go into the parcels. */
export function replaceExpired({ store, at }: { store: Store; at: string }) {
  const today = kyivDay(at)
  if (store.expiredReplaced.get(1)?.day === today) return
  store.expiredReplaced.put({ id: 1, day: today })
  // What is packed has left the shelf.
  const waiting = store.order.all().filter((order) => order.stock_deducted && !order.packed_at && isWaiting(order))
  for (const { id } of waiting)
    for (const sku of new Set(
      store.ledger.where('holder', orderHolder(id)).map((move) => articleNow(store, move.sku)),
    )) {
      const row = store.stock.get(sku)
      if (row?.track_expiry) replaceIn(store, row, id, today)
    }
}

function replaceIn(store: Store, row: StockFacts, order: number, today: string) {
  const expired = new Set(row.batches.flatMap((batch) => (isExpired(batch, today) ? batch.id : [])))
  const held = partsHeld(movesFor(store, orderHolder(order), row)).filter(({ batch }) => expired.has(batch))
  const good = row.batches.filter(({ id }) => !expired.has(id))
  const fresh = partsToTake(good, piecesOf(held), { today, isSold: true })
  if (fresh.length === 0) return
  const parts = [...partsToGiveBack(held, piecesOf(fresh)), ...fresh]
  putBatches(store, row, withParts(row.batches, parts))
  giveParts(store, orderHolder(order), row, parts)
}
