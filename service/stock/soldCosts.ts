import { orderPhase } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { remembering } from '../core/remembered'
import type { OrderFacts } from '../orders/orderFacts'
import { type BatchPart, netParts, piecesOf } from './batchFacts'
import { allArticlesOf, articleNow } from './cardFacts'
import type { LedgerFacts, StockFacts } from './stockFacts'

export const orderHolder = (id: number) => `order ${id}`
/** How this holder has moved the row so far: what he has of it, and from which batches. */
export const movesFor = (store: Store, holder: string, { id }: StockFacts): LedgerFacts[] =>
  store.ledger.where('holder', holder).filter(({ sku }) => articleNow(store, sku) === id)
/** All who have taken any of it, each with his movements. */
export function holdersOf(store: Store, row: StockFacts) {
  const moves = allArticlesOf(store, row.id).flatMap((sku) => store.ledger.where('sku', sku))
  const byHolder = new Map<string, LedgerFacts[]>()
  for (const move of moves.sort((one, other) => one.id - other.id))
    if (move.holder) byHolder.set(move.holder, [...(byHolder.get(move.holder) ?? []), move])
  return [...byHolder].map(([holder, moves]) => ({ holder, moves }))
}
export const partsHeld = (moves: readonly LedgerFacts[]) => netParts(moves.flatMap(({ parts = [] }) => parts))
export const takenBy = (moves: readonly LedgerFacts[]) => -sumOf(moves, ({ delta }) => delta)
/** He had his from a purchase that was cancelled since. */
const isRecalled = (moves: readonly LedgerFacts[], { batches }: StockFacts) =>
  moves.some(({ parts = [] }) => parts.some((part) => !batches.some(({ id }) => id === part.batch)))

/** Its goods are still to be sent. */
export const isWaiting = (order: OrderFacts) =>
  orderPhase(order) !== 'done' && (!order.parcel || order.parcel.category === 'created')

/** For hundreds of articles that are tied to a price list at once, to look through all orders takes seconds. */
const waitingOrders = remembering((_store, order: OrderFacts) =>
  order.stock_deducted && isWaiting(order) ? [order] : [],
)
/** What orders that are to be sent have of goods that nobody counted as they were sold. */
export const uncountedFor = (store: Store, row: StockFacts) =>
  waitingOrders(store, store.order.all()).flatMap((order) => {
    const lines = order.lines.filter(({ sku }) => articleNow(store, sku) === row.id)
    const counted = lines.length > 0 ? sumOf(movesFor(store, orderHolder(order.id), row), ({ delta }) => -delta) : 0
    const quantity = sumOf(lines, (line) => line.quantity) - counted
    return quantity > 0 ? { order, quantity, article: lines[0]?.channel_sku } : []
  })

interface Coming {
  /** Gives his back. */
  giver?: string
  /** The day of the purchase that they came with. */
  boughtOn?: string
}
/** When he took what he has, the earliest first: he gives back first what he took last. */
function takings(moves: readonly LedgerFacts[]) {
  const taken: { since: number; qty: number }[] = []
  for (const { id, delta } of moves) {
    if (delta < 0) taken.push({ since: id, qty: -delta })
    for (let back = delta; back > 0; ) {
      const last = taken.pop()
      if (!last) break
      if (last.qty > back) taken.push({ ...last, qty: last.qty - back })
      back -= last.qty
    }
  }
  return taken
}

/** Who waits for pieces that are still to come, and how many; whoever has waited longest first. */
export function awaiting(store: Store, row: StockFacts, { giver, boughtOn }: Coming = {}) {
  let owed = -Math.min(0, row.qty ?? 0)
  if (owed === 0) return []
  return (
    holdersOf(store, row)
      .flatMap(({ holder, moves }) => {
        let untold = takenBy(moves) - piecesOf(partsHeld(moves))
        const order = store.order.get(moves[0]?.order ?? 0)
        const isSent = order !== undefined && !isWaiting(order)
        const hasIt = isSent && boughtOn !== undefined && (order.waybill_day ?? '') >= boughtOn
        const rank = hasIt || isRecalled(moves, row) ? 0 : isSent ? 2 : 1
        return takings(moves)
          .reverse()
          .flatMap(({ since, qty }) => {
            const missing = Math.min(untold, qty)
            untold -= missing
            return missing > 0 ? [{ holder, missing, since, rank }] : []
          })
      })
      // The latest have taken the row below zero; the pieces of earlier ones were there.
      .sort((one, other) => other.since - one.since)
      .flatMap((one) => {
        const share = Math.min(owed, one.missing)
        owed -= share
        return share > 0 ? [{ ...one, missing: share }] : []
      })
      .reverse()
      // He needs none of his own back.
      .filter(({ holder }) => holder !== giver)
      // A cancelled purchase is entered anew, corrected, and one may be entered once its piece has left. Whose parcel had left
      // before had his from somewhere else: what comes now was bought for the others.
      .sort((one, other) => one.rank - other.rank)
  )
}
/** So many of his pieces are still to come. */
export const awaitedBy = (store: Store, row: StockFacts, holder: string | undefined) =>
  sumOf(awaiting(store, row), (one) => (one.holder === holder ? one.missing : 0))

/**
 * Pieces that come to a row below zero are those that somebody waits for (`before`: the row without them). From now on he
 * has them from their batches: they cost what those have cost, and go back there.
 */
export function giveToAwaiting(store: Store, before: StockFacts, come: readonly BatchPart[], coming?: Coming) {
  let left = [...come]
  for (const { holder, missing } of awaiting(store, before, coming)) {
    const given: BatchPart[] = []
    let wanted = missing
    left = left.flatMap((part) => {
      const qty = Math.min(wanted, part.qty)
      wanted -= qty
      if (qty > 0) given.push({ ...part, qty })
      return part.qty > qty ? [{ ...part, qty: part.qty - qty }] : []
    })
    if (given.length === 0) return
    giveParts(store, holder, before, given)
  }
}

/** He has these pieces too, or below 0 no longer. */
export function giveParts(store: Store, holder: string, row: StockFacts, given: readonly BatchPart[]) {
  const taken = movesFor(store, holder, row).at(-1)
  if (taken) store.ledger.put({ ...taken, parts: [...(taken.parts ?? []), ...given] })
}
