import { fullName } from '@/core/format'
import { kyivDay, timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import {
  activeBatches,
  type BatchPart,
  neverHeld,
  partsToGiveBack,
  partsToTake,
  piecesIn,
  piecesOf,
  type StockBatch,
  withParts,
} from './batchFacts'
import { allArticlesOf, articleNow, cardsOf, isOnOrder, pushQty, toldCards } from './cardFacts'
import { fullest, lostBy, placesOf, sharesBought, sharesTaken } from './places'
import { awaitedBy, giveParts, holdersOf, isWaiting, movesFor, partsHeld, takenBy, uncountedFor } from './soldCosts'
import {
  hasCostOfParts,
  kitBehind,
  type LedgerFacts,
  type Moved,
  type Movement,
  moveShelf,
  putBatches,
  recountKitsWith,
  rowOf,
  type StockFacts,
  settle,
  share,
} from './stockFacts'

// Each piece belongs to a purchase, its batch: how purchases come, are corrected, and change what their pieces have cost.

export type Purchase = Pick<StockBatch, 'unit_cost'> & { qty: number } & Partial<
    Pick<
      StockBatch,
      'purchased_at' | 'currency' | 'exchange_rate' | 'notes' | 'expires_at' | 'lot_code' | 'receipt_id' | 'was_there'
    >
  >

/** A purchase arrives, as one batch or several. One without a cost takes the row's present one. */
export function receiveBatch(store: Store, sku: string, bought: Purchase | Purchase[], why: Movement) {
  const known = rowOf(store, sku)
  if (!known) return undefined
  if (kitBehind(store, known.id)) refuse(409, `${known.id} — це комплект: оприбуткуйте його складові`)
  const purchases = [bought].flat()
  const cards = cardsOf(store, known.id)
  const isBrought = isOnOrder(store, known)
  const most = isBrought ? Number.POSITIVE_INFINITY : sumOf(purchases, ({ qty }) => qty)
  const row = known.qty === null ? countAwaited(store, store.stock.put({ ...known, qty: 0 }), most, why.at) : known
  const before = batchesBefore(store, row, purchases, why.at)
  const added = purchases.map((purchase) => newBatch(store, row, purchase, why.at))
  const { batches, supplied } = giveToSupplied(store, row, before, added)
  // A receipt that is entered late doesn't tell what such goods cost by now.
  const isLatest = (one: StockBatch) =>
    before.every((other) => other.was_there || kyivDay(other.purchased_at) <= kyivDay(one.purchased_at))
  const cost_price = added.findLast(isLatest)?.unit_cost ?? row.cost_price ?? added.at(-1)?.unit_cost ?? null
  const parts = added.map(({ id, qty_total }) => ({ batch: id, qty: -qty_total }))
  const outcome = { batches, parts, isPurchase: true, supplied: sumOf(supplied, ({ qty }) => qty) }
  // Whoever buys goods again sells them again, and has to see when they run out.
  const present = { ...row, cost_price, is_given_up: undefined }
  const moved = share(store, present, sharesBought(store, row, piecesIn(added)), why, outcome)
  if (known.qty === null && moved.row.qty === 0 && !isBrought) {
    // All of it is for buyers who wait: the goods are as much on sale as before, and still counted by nobody.
    for (const card of cards) store.listing.put(card)
    return { ...moved, row: store.stock.put({ ...moved.row, qty: null }), pushed: [], failed: [], added }
  }
  let now = moved.row
  for (const { buyer, batch, qty } of supplied) now = bringUnentered(store, now, buyer, { batch, qty: -qty }, why.at)
  return { ...moved, row: now, added }
}

/**
 * What has been told of these goods so far is his supplier's: he has none himself, and whoever waits for them waits for
 * those.
 */
export function leaveToSupplier(store: Store, row: StockFacts, at: string) {
  // A card without a number would owe nothing, and get the pieces of those who wait.
  const unnumbered = toldCards(store, row.id).filter(({ qty }) => qty === null)
  pushQty(store, unnumbered, 0)
  const listed_qty = Math.max(0, row.qty ?? 0)
  const waiting = holdersOf(store, row).filter(({ moves }) => {
    const order = store.order.get(moves[0]?.order ?? 0)
    return order && isWaiting(order)
  })
  const before = placesOf(store, row)
  const places = before.map((place) => {
    // What came with a purchase is there.
    const owed = waiting.map(({ moves }) =>
      Math.max(0, Math.min(lostBy(before, place, moves), takenBy(moves) - piecesOf(partsHeld(moves)))),
    )
    return { ...place, held: 0 - sumOf(owed, (pieces) => pieces) }
  })
  const qty = fullest(places)
  const left = store.stock.put({ ...row, qty, listed_qty, batches: row.batches.map(closedBatch) })
  const entry = {
    sku: row.id,
    delta: qty - (row.qty ?? 0),
    qty_after: qty,
    created_at: at,
    note: 'Лише в постачальника',
  }
  if (entry.delta !== 0) store.ledger.put({ ...entry, id: store.ledger.nextId(), source: 'reconcile' })
  for (const { cards, held } of places) pushQty(store, cards, held)
  countAwaited(store, left, Number.POSITIVE_INFINITY, at)
}

/** Goods are counted from their first purchase on: orders that wait for them are owed theirs, `most` pieces at most. */
function countAwaited(store: Store, row: StockFacts, most: number, at: string): StockFacts {
  let counted = row
  let left = most
  for (const one of uncountedFor(store, row)) {
    const { order, article } = one
    const quantity = Math.min(left, one.quantity)
    left -= quantity
    if (quantity === 0) break
    const { id, order_id, marketplace, shop_id, client_first_name, client_last_name } = order
    const customer = fullName(client_first_name, client_last_name)
    const taker = { order: id, order_id, marketplace, shop_id, customer }
    const why: Movement = { at, source: 'order_confirmed', order: taker, article, isAwaited: true }
    counted = share(store, counted, sharesTaken(store, counted, quantity, why), why).row
  }
  return counted
}

/**
 * Many who sell from a supplier's price list never enter what they buy there. What a buyer has in his hands was bought all
 * the same: else they would owe ever more pieces, and their first receipt would vanish in that debt.
 */
export function noteBought(store: Store, holder: string, at: string) {
  for (const sku of new Set(store.ledger.where('holder', holder).map((entry) => articleNow(store, entry.sku)))) {
    const row = store.stock.get(sku)
    const qty = row?.listed_qty === undefined ? 0 : awaitedBy(store, row, holder)
    if (!row || qty === 0) continue
    const part = { batch: keepRest(store, row, at).id, qty }
    bringUnentered(store, store.stock.get(sku) ?? row, holder, part, at)
    giveParts(store, holder, row, [part])
  }
}
const UNENTERED = 'unentered for '
/** So many pieces of a batch were bought for him, and nobody has entered them; below 0, somebody has. */
function bringUnentered(store: Store, row: StockFacts, holder: string, { batch, qty }: BatchPart, at: string) {
  const why = { at, source: 'manual_topup_external', note: 'Куплено без накладної', ref: UNENTERED + holder } as const
  const shares = sharesBought(store, row, qty, Math.max(0, -qty))
  return share(store, row, shares, why, { batches: row.batches, parts: [{ batch, qty: -qty }] }).row
}
/**
 * A receipt is entered late: it tells of what buyers have had since its day, whoever has those pieces by now. They come
 * before those who wait: a later receipt can be for these, not for them. `supplied`: so many are in the books already.
 */
function giveToSupplied(store: Store, row: StockFacts, before: StockBatch[], added: readonly StockBatch[]) {
  let batches = [...before, ...added]
  const supplied: (BatchPart & { buyer: string })[] = []
  const holders = row.listed_qty === undefined ? [] : holdersOf(store, row)
  for (const { holder, moves } of holders) {
    const [first] = moves
    const batch = first?.parts?.[0]?.batch
    if (!first || !batch || !holder.startsWith(UNENTERED)) continue
    const buyer = holder.slice(UNENTERED.length)
    const isCome = ({ id, purchased_at }: StockBatch) =>
      added.some((one) => one.id === id) && kyivDay(purchased_at) <= kyivDay(first.created_at)
    const entered = Math.min(
      sumOf(moves, ({ delta }) => delta),
      piecesIn(batches.filter(isCome)),
    )
    if (entered === 0) continue
    let left = entered
    const giveTo = (holder: string) => {
      const held = partsHeld(movesFor(store, holder, row)).find((part) => part.batch === batch)?.qty ?? 0
      const parts = partsToTake(batches.filter(isCome), Math.min(left, held))
      if (parts.length === 0) return
      left -= piecesOf(parts)
      batches = withParts(batches, parts)
      giveParts(store, holder, row, [...parts, { batch, qty: -piecesOf(parts) }])
    }
    giveTo(buyer)
    // He may have sent his back, and the next one has it.
    for (const one of holders) if (left > 0) giveTo(one.holder)
    // What nobody has lies here, or is written off.
    const here = Math.min(left, batches.find(({ id }) => id === batch)?.qty_remaining ?? 0)
    batches = withParts(batches, [{ batch, qty: here }])
    supplied.push({ buyer, batch, qty: entered })
  }
  return { batches, supplied }
}

/** What lies there in no batch gets one, with its own cost: it would take that of the purchase, and be sold after it. */
function batchesBefore(store: Store, row: StockFacts, purchases: readonly Purchase[], at: string): StockBatch[] {
  const batches = withKnownCost(row.batches, row.cost_price)
  const qty = (row.qty ?? 0) - piecesIn(batches)
  if (qty <= 0 || !row.cost_price) return batches
  const purchased_at = purchases.map((purchase) => purchase.purchased_at ?? at).sort()[0] ?? at
  const rest = restBatch(store, { ...row, batches }, at)
  return [...batches.filter(({ id }) => id !== rest.id), { ...rest, purchased_at, qty_total: qty, qty_remaining: qty }]
}

/** The batch of pieces that no purchase tells of, as long as they cost what they do now. */
const restBatch = (store: Store, row: StockFacts, at: string): StockBatch =>
  row.batches.find((batch) => neverHeld(batch) && batch.unit_cost === (row.cost_price || null)) ??
  newBatch(store, row, { qty: 0, unit_cost: row.cost_price || null, notes: 'Попередній залишок', was_there: true }, at)

/** The same, kept in its row. */
export function keepRest(store: Store, row: StockFacts, at: string): StockBatch {
  const rest = restBatch(store, row, at)
  if (!row.batches.includes(rest)) store.stock.put({ ...row, batches: [...row.batches, rest] })
  return rest
}

/** What was sold before anybody knew its cost, has cost this. */
const withKnownCost = (batches: readonly StockBatch[], cost: number | null): StockBatch[] =>
  batches.map((batch) => (batch.unit_cost === null ? { ...batch, unit_cost: cost || null } : batch))

/** These very pieces are written off. */
export function takeParts(store: Store, row: StockFacts, parts: BatchPart[], why: Movement): Moved {
  const batches = withParts(row.batches, parts)
  return share(store, row, sharesTaken(store, row, piecesOf(parts), why), why, { batches, parts })
}

/** The batch with the right cost in place of a mistaken one that it has taken from the row. What was paid for it stays. */
function corrected(batch: StockBatch, mistaken: number | null, cost: number | null): StockBatch {
  const { unit_cost, cost_before } = batch
  return {
    ...batch,
    unit_cost: neverHeld(batch) && unit_cost === mistaken ? cost : unit_cost,
    cost_before: cost_before === mistaken ? cost : cost_before,
  }
}

/** It was never bought after all. */
export function removeBatch(store: Store, row: StockFacts, part: BatchPart, why: Movement): Moved {
  const mistaken = row.batches.find(({ id }) => id === part.batch)
  const { cost_before = row.cost_price } = mistaken ?? {}
  const isAfter = ({ id }: StockBatch) => id > part.batch
  // The mistaken cost would stay with what was sold meanwhile, and on a row that no other batch tells one.
  const batches = row.batches
    .filter(({ id }) => id !== part.batch)
    .map((one) => (mistaken && isAfter(one) ? corrected(one, mistaken.unit_cost, cost_before) : one))
  const cost_price = batches.findLast((one) => isAfter(one) && !neverHeld(one))?.unit_cost ?? cost_before
  const owed = Math.max(0, part.qty - Math.max(0, row.qty ?? 0))
  return share(store, { ...row, cost_price }, sharesBought(store, row, -part.qty, owed), why, { batches })
}

const partsOfBatch = (moves: readonly LedgerFacts[], batch: number) =>
  partsHeld(moves).filter((part) => part.batch === batch)
/** Something else was made of its pieces. */
export const isUsedUp = (store: Store, row: StockFacts, batch: number) =>
  holdersOf(store, row).some(
    ({ moves }) => moves.some(({ source }) => source === 'production') && partsOfBatch(moves, batch).length > 0,
  )

const WRITTEN_OFF = 'written off'
/**
 * Whoever has ordered pieces of this batch gets others for them, as far as there are any. So does what was written off, but
 * for those `returned` to their supplier.
 */
export function recallBatch(store: Store, row: StockFacts, batch: number, returned = 0): StockFacts {
  for (const entry of allArticlesOf(store, row.id).flatMap((sku) => store.ledger.where('sku', sku)))
    if (!entry.holder && !entry.is_purchase && entry.parts?.some((part) => part.batch === batch))
      store.ledger.put({ ...entry, holder: WRITTEN_OFF })
  let recalled = row
  for (const { holder, moves } of holdersOf(store, row)) {
    const back = partsOfBatch(moves, batch)
    const pieces = piecesOf(back) - (holder === WRITTEN_OFF ? returned : 0)
    if (pieces <= 0) continue
    const others = recalled.batches.filter(({ id }) => id !== batch)
    const parts = [...partsToGiveBack(back, pieces), ...partsToTake(others, pieces)]
    recalled = putBatches(store, recalled, withParts(recalled.batches, parts))
    giveParts(store, holder, recalled, parts)
  }
  return recalled
}

/** What lies in stock is spread over new batches; the old ones are closed and keep their history. */
export function spreadOverBatches(store: Store, row: StockFacts, purchases: readonly Purchase[], at: string) {
  const closed = withKnownCost(row.batches.map(closedBatch), row.cost_price)
  const spread = keepingDates(purchases, row.batches)
  putBatches(store, row, [...closed, ...spread.map((part) => newBatch(store, row, { ...part, was_there: true }, at))])
  recountKitsWith(store, row.id, at)
}

/** What has left it keeps its cost; what is left goes on in another. */
const closedBatch = (batch: StockBatch): StockBatch =>
  batch.qty_remaining > 0
    ? { ...batch, qty_remaining: 0, superseded: (batch.superseded ?? 0) + batch.qty_remaining }
    : batch

/** The pieces get new costs and stay good as long as before: a purchase of several dates becomes a batch for each. */
function keepingDates(purchases: readonly Purchase[], before: readonly StockBatch[]): Purchase[] {
  const dated = activeBatches(before).filter(({ expires_at }) => expires_at !== null)
  return purchases.flatMap((purchase) => {
    const parts: Purchase[] = []
    let left = purchase.qty
    for (const [place, { qty_remaining, expires_at, lot_code, ...batch }] of dated.entries()) {
      const qty = Math.min(left, qty_remaining)
      if (qty === 0) continue
      parts.push({ ...purchase, qty, expires_at, lot_code })
      dated[place] = { ...batch, qty_remaining: qty_remaining - qty, expires_at, lot_code }
      left -= qty
    }
    return left > 0 ? [...parts, { ...purchase, qty: left }] : parts
  })
}

/** Two articles were the same goods: the pieces of the one that no batch tells of are those in the other's batches. */
export function takeOverBatches(store: Store, row: StockFacts, from: StockFacts) {
  if (kitBehind(store, row.id)) return
  const untold = Math.max(0, (row.qty ?? 0) - piecesIn(row.batches))
  const gone = partsToTake(from.batches, piecesIn(from.batches) - untold)
  // They keep their numbers: orders and receipts find them by these.
  const taken = activeBatches(withParts(from.batches, gone))
  const isTaken = ({ id }: StockBatch) => taken.some((batch) => batch.id === id)
  store.stock.put({ ...from, batches: from.batches.filter((batch) => !isTaken(batch)) })
  putBatches(store, row, [...row.batches, ...taken.map((batch) => ({ ...batch, cost_before: row.cost_price }))])
}

/** They were not: the one has again what it had (`was`), with the batches and the debt that the other has taken over. */
export function partGoods(store: Store, was: StockFacts, from: StockFacts, why: Movement): StockFacts {
  const isTheirs = ({ id }: StockBatch) => was.batches.some((batch) => batch.id === id)
  const taken = from.batches.find(isTheirs)
  const kept = from.batches.filter((batch) => !isTheirs(batch))
  const other = taken ? putBatches(store, { ...from, cost_price: taken.cost_before ?? null }, kept) : from
  const known = store.stock.get(was.id)
  const row = known ?? store.stock.put({ ...was, qty: null, batches: [] })
  if (was.qty === null) return row
  if (was.qty < 0) moveShelf(store, other, -was.qty, why)
  const source = known ? why.source : 'initial_import'
  return settle(store, row, { qty: was.qty, batches: was.batches }, { ...why, source }).row
}

const SLIP_DAYS = 7
/**
 * A cost that is typed anew so soon was a mistake, seen in the first profits: what has taken it, before any purchase told
 * another, takes the right one.
 */
const withoutSlip = (row: StockFacts, cost: number | null): StockFacts => ({
  ...row,
  batches: row.batches.map((batch) => corrected(batch, row.cost_price, cost)),
})
/** What the marketplace had sold before it was connected cost this until now. */
const withFormerCost = (store: Store, row: StockFacts, at: string): StockFacts =>
  row.cost_price && row.batches.length === 0 ? { ...row, batches: [restBatch(store, row, at)] } : row

/** What a piece costs from now on, in the batches that are left too. What is sold keeps its cost. */
export function setCost(store: Store, sku: string, cost_price: number | null, at: string) {
  const known = rowOf(store, sku)
  if (!known || hasCostOfParts(store, known.id)) return
  const isSlip = (known.cost_since ?? '') >= timeBefore(new Date(at), SLIP_DAYS)
  const row = isSlip ? withoutSlip(known, cost_price) : withFormerCost(store, known, at)
  const batches = withKnownCost(row.batches, cost_price).flatMap((batch) => {
    const { qty_remaining: qty, qty_total, superseded = 0 } = batch
    if (qty === 0 || batch.unit_cost === cost_price) return batch
    if (qty + superseded === qty_total) return { ...batch, unit_cost: cost_price }
    const id = store.batchNumber.nextId()
    const left = { ...batch, id, qty_total: qty, superseded: 0, unit_cost: cost_price, was_there: true }
    // They can still go back to their supplier.
    const receipt = store.supplierReceipt.get(batch.receipt_id ?? 0)
    const lines = receipt?.lines.map((line) => (line.batch === batch.id ? { ...line, batch: left.id } : line))
    if (receipt && lines) store.supplierReceipt.put({ ...receipt, lines })
    return [closedBatch(batch), left]
  })
  // Who enters costs anew each day changes no sales of earlier weeks.
  putBatches(store, { ...row, cost_price, cost_since: isSlip ? known.cost_since : at }, batches)
  recountKitsWith(store, row.id, at)
}

function newBatch(store: Store, row: StockFacts, { qty, unit_cost, ...known }: Purchase, at: string): StockBatch {
  return {
    purchased_at: at,
    currency: 'UAH',
    exchange_rate: null,
    notes: null,
    expires_at: null,
    lot_code: null,
    ...known,
    id: store.batchNumber.nextId(),
    qty_total: qty,
    qty_remaining: qty,
    unit_cost: unit_cost ?? row.cost_price,
    cost_before: row.cost_price,
  }
}
