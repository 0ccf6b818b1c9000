import type { KitComponent } from '@/catalogue/productKit'
import { dotted, normKey } from '@/core/format'
import { kyivDay, timeBefore } from '../core/days'
import { emit } from '../core/events'
import type { Store } from '../core/facts'
import { sumIfKnown } from '../core/money'
import { refuse } from '../core/refusal'
import {
  averageCost,
  type BatchPart,
  costOfParts,
  netParts,
  neverHeld,
  partsToGiveBack,
  partsToTake,
  piecesIn,
  piecesOf,
  type StockBatch,
  withParts,
} from './batchFacts'
import {
  articleNow,
  cardsOf,
  heldAt,
  holding,
  holdingAt,
  isOwnCard,
  type ListingFacts,
  mostOf,
  type Pushes,
  pushQty,
  toldCards,
  withListed,
} from './cardFacts'
import { type KitFacts, kitParts, kitsAvailable, kitsWith, partsNow, takenKit } from './kitFacts'
import {
  fullest,
  isStockShared,
  owedIn,
  type Place,
  placesOf,
  qtyTogether,
  type Shares,
  sharesReturned,
  sharesTaken,
  shelfIn,
  shelfOf,
  sourceOf,
  uniteShares,
} from './places'
import { awaitedBy, giveParts, giveToAwaiting, movesFor, orderHolder, partsHeld } from './soldCosts'
import type { ApartFacts } from './stockMode'

/** One article of the stock. */
export interface StockFacts {
  /** The SKU as the seller writes it; one that begins with "#" stands for goods without any. */
  id: string
  name: string
  name_ru?: string
  category: string
  image_url: string
  /** For goods that have no card: `retailPrice` tells what they sell for. */
  price: number
  /** The seller's own pieces, or those that he owes below 0. Null: nobody counts this article. */
  qty: number | null
  /** What his supplier has of it, as the price list says: offered beside his own. */
  listed_qty?: number
  /** The weighted average of the batches that are left, else what the seller has entered or paid last. */
  cost_price: number | null
  /** When the seller entered it, or the mistaken one that it has taken the place of; none, where that was not noted yet. */
  cost_since?: string
  weight_kg: number | null
  /** Of one piece as it is packed. */
  length_cm?: number | null
  width_cm?: number | null
  height_cm?: number | null
  /** What waybills call it, in place of the marketplace's name. */
  ttn_name?: string | null
  /** Bought only once somebody has ordered it. */
  on_order?: boolean
  /** Not shown, and nothing is sent to its marketplaces. What no marketplace counts is still counted here. */
  is_hidden?: boolean
  /** Its product has been deleted. */
  is_given_up?: boolean
  /** How its cards were counted before the stock became shared. */
  apart?: ApartFacts
  track_expiry?: boolean
  shelf_life_days?: number | null
  expiry_alert_days?: number | null
  /** Together they never hold more than `qty`; pieces beyond them belong to no batch. */
  batches: StockBatch[]
}

export type LedgerSource =
  | 'order_confirmed'
  | 'order_canceled'
  | 'manual_return'
  | 'customer_return'
  | 'manual_topup'
  | 'manual_topup_external'
  | 'manual_edit'
  | 'initial_import'
  | 'incoming_receive'
  | 'api'
  | 'kit_sync'
  | 'scan_intake'
  | 'reconcile'
  | 'production'
  | 'dropship'

/** The order behind a movement. */
interface LedgerOrder {
  order: number
  order_id: string
  marketplace: string
  shop_id: number
  customer: string
  had_ttn?: boolean
}
export interface LedgerFacts extends Partial<LedgerOrder> {
  id: number
  sku: string
  source: LedgerSource
  delta: number
  qty_after: number
  created_at: string
  note: string
  /** Who has the pieces, from which batches and places: a return or a correction finds its way back by these. */
  holder?: string
  parts?: BatchPart[]
  shares?: Shares
  is_purchase?: boolean
}

declare module '../core/facts' {
  interface Facts {
    stock: StockFacts
    ledger: LedgerFacts
    /** Counts the batches, which lie inside their rows; holds no records. */
    batchNumber: { id: number }
  }
}

declare module '../core/events' {
  interface Events {
    'stock.emptied': { row: StockFacts }
  }
}

export interface Movement {
  at: string
  source: LedgerSource
  note?: string
  order?: LedgerOrder
  /** What the order's channel calls the goods: of several cards there it names one. */
  article?: string
  /** The buyer at the counter has his pieces in his hands: elsewhere orders wait for some that are yet to come. */
  isHandedOver?: boolean
  /** Sold while nobody counted these goods: they are yet to be bought, whoever has sold them. */
  isAwaited?: true
  /** The order came with a first sync: what it had taken before, no movement tells. */
  isLoaded?: boolean
  /** Names what takes the pieces where that is no order ("dropship 12"), so that they can come back to their batches. */
  ref?: string
  /** The pieces count under another article from now on: nothing has sold out. */
  isRegrouped?: true
}
export interface Moved extends Pushes {
  row: StockFacts
  old_qty: number
  /** What a piece cost in the batches that the order (or `ref`) now has it from; null when no batch tells. */
  unit_cost: number | null
}

/** The row of an article, however its letters are cased. */
export function rowOf(store: Store, sku: string): StockFacts | undefined {
  const key = normKey(sku)
  if (!key) return undefined
  return store.stock.get(sku) ?? store.stock.alike(key)
}

/** The row of goods that something kept names by their article: they may count under another by now. */
export const rowNow = (store: Store, sku: string) => rowOf(store, articleNow(store, sku))

/** With shared stock a kit has no pieces of its own: its row shows what its components make up. */
export const kitBehind = (store: Store, sku: string): KitFacts | undefined =>
  isStockShared(store) ? store.kit.get(sku) : undefined

/**
 * What leaves the shelf with a piece of this article: itself, or the components of a kit. `holder`: an order has taken those
 * that the kit had then.
 */
export function partsOf(store: Store, sku: string, holder?: string): KitComponent[] {
  const kit = (holder && takenKit(store, holder, sku)) || kitBehind(store, sku)
  return partsNow(store, kit?.components ?? [{ sku, qty: 1 }])
}

export const KIT_QTY_TEXT = 'це комплект: його залишок рахується зі складових'
export function refuseKitQty(store: Store, sku: string) {
  if (kitBehind(store, sku)) refuse(409, `${sku} — ${KIT_QTY_TEXT}`)
}

/** What droppers and sites are told of goods that nobody counts. */
export const UNCOUNTED = 999

/** With those that only their history tells of. */
export const rowsEverCounted = (store: Store): readonly StockFacts[] =>
  store.stock.all().filter((row) => !row.is_hidden)
/** Deleted, or counted under another article by now, and nobody has any more of it. */
const isGone = (store: Store, { id, qty, is_given_up }: StockFacts) =>
  (is_given_up || articleNow(store, id) !== id) &&
  !qty &&
  cardsOf(store, id).length === 0 &&
  !store.kit.get(id) &&
  kitsWith(store, id).length === 0
/** The rows that lists, searches and reports show. */
export const visibleRows = (store: Store): readonly StockFacts[] =>
  rowsEverCounted(store).filter((row) => !isGone(store, row))

/** The row of an article; a new one is empty, or uncounted with `qty: null`. */
export function ensureRow(
  store: Store,
  sku: string,
  known: Partial<Omit<StockFacts, 'id' | 'qty' | 'batches'>> & { qty?: 0 | null } = {},
): StockFacts {
  const id = sku.trim()
  const blank = { name: id, category: '', image_url: '', price: 0, qty: 0, cost_price: null, weight_kg: null }
  return rowOf(store, id) ?? store.stock.put({ ...blank, ...known, id, batches: [] })
}

// Changes of a quantity. They all end in `settle`, so the ledger always explains the stock. -----------------------------

/** Pieces leave or come back. A row that nobody counts stays as it is; nothing is returned where there is no row. */
export function moveStock(store: Store, sku: string, delta: number, why: Movement): Moved | undefined {
  const row = rowOf(store, sku)
  if (!row) return undefined
  if (isLeftToMarketplaces(store, row)) return moveAtMarketplace(store, row, delta, why)
  // A kit that was sold while the stock was not shared has taken none of its components.
  const isItself = delta > 0 && !takenKit(store, holderOf(why) ?? '', row.id) && movesBefore(store, row, why).length > 0
  const parts = isItself ? undefined : kitParts(store, row, delta, holderOf(why), isStockShared(store))
  if (parts) return moveKit(store, row, delta, parts, why)
  if (row.qty === null || delta === 0) return unmoved(row)
  if (delta < 0) return share(store, row, sharesTaken(store, row, -delta, why), why)
  return share(store, row, sharesReturned(store, row, delta, why, movesBefore(store, row, why)), why)
}

/**
 * Each place gets its share, or loses it, and the row as much as the fullest of them. An accounting program may have told it
 * less than a marketplace has, yet never less than lies on the shelf.
 */
export function share(
  store: Store,
  row: StockFacts,
  shares: Shares,
  why: Movement,
  known: Partial<Outcome> = {},
): Moved {
  const before = placesOf(store, row)
  const places = before.map((place) => ({ ...place, held: place.held + (shares[place.id] ?? 0) }))
  const moved = (row.qty ?? 0) + fullest(places) - fullest(before)
  const qty = Math.max(moved, shelfIn(places)?.held ?? moved)
  // What is sold beyond the seller's own pieces, his supplier has no longer, whatever his last price list says.
  const isOrdered = holderOf(why) && !known.parts
  const ordered = row.listed_qty && isOrdered ? owedIn(places) - owedIn(before) : 0
  const listed_qty = row.listed_qty && Math.max(0, row.listed_qty - ordered)
  const changed = places.filter(({ id }) => shares[id] || ordered !== 0)
  return settle(
    store,
    { ...row, ...(ordered !== 0 && { listed_qty }) },
    { ...known, qty, shares, places: changed },
    why,
  )
}

function tellEmptied(store: Store, before: StockFacts, row: StockFacts, at: string) {
  const isOffered = (one: StockFacts) => (withListed(one, one.qty) ?? 0) > 0
  if (isOffered(before) && !isOffered(row)) emit(store, 'stock.emptied', { row }, at)
}

/** The supplier's price list says how many he has: all cards tell them beside the seller's own. */
export function tellListed(store: Store, row: StockFacts, listed_qty: number, at: string): Pushes {
  const told = store.stock.put({ ...row, qty: row.qty ?? 0, listed_qty })
  tellEmptied(store, row, told, at)
  const { qty } = told
  const heldBy = (card: ListingFacts) => (isStockShared(store) ? qty : heldAt(card)) ?? 0
  const cards = cardsOf(store, row.id).map((card) => ({ ...card, most_listed: undefined }))
  const pushes = joinedPushes(cards.map((card) => pushQty(store, [card], heldBy(card))))
  recountKitsWith(store, row.id, at)
  return pushes
}

/** A hidden product is counted where it is sold, unless no marketplace counts it. */
export const isLeftToMarketplaces = (store: Store, { id, is_hidden }: StockFacts): boolean =>
  is_hidden === true && toldCards(store, id).some((card) => !isOwnCard(card) && card.qty !== null)
function moveAtMarketplace(store: Store, row: StockFacts, delta: number, why: Movement): Moved {
  const { cards = [], held = 0 } = sourceOf(store, row, why) ?? {}
  for (const card of cards) store.listing.put({ ...card, ...holding(Math.max(0, held + delta)) })
  return unmoved(row)
}

/** A kit moves as its components. */
function moveKit(store: Store, kit: StockFacts, delta: number, parts: readonly KitComponent[], why: Movement): Moved {
  const note = dotted(`Комплект ${kit.id}`, why.note)
  for (const part of partsNow(store, parts)) moveStock(store, part.sku, part.qty * delta, { ...why, note })
  return { ...unmoved(kit), row: store.stock.get(kit.id) ?? kit }
}

/** The kit's row and its cards show how many kits the components make up, and what these cost together. */
export function recountKit(store: Store, kit: KitFacts, at: string): Moved | undefined {
  const row = store.stock.get(kit.id)
  if (!row || !isStockShared(store)) return undefined
  const moved = settle(store, row, { qty: kitsAvailable(store, kit) }, { at, source: 'kit_sync' })
  // Batches from before it was a kit tell another cost.
  const cost_price = kitCost(store, kit) ?? moved.row.cost_price
  return { ...moved, row: store.stock.put({ ...moved.row, cost_price }) }
}

/** Null while the cost of a component is unknown. */
const kitCost = (store: Store, { components }: KitFacts): number | null =>
  sumIfKnown(partsNow(store, components), ({ sku, qty }) => {
    const cost = store.stock.get(sku)?.cost_price || null
    return cost && cost * qty
  })

/** Nobody enters what a kit costs as long as its components tell it. */
export function hasCostOfParts(store: Store, sku: string): boolean {
  const kit = kitBehind(store, sku)
  return kit !== undefined && kitCost(store, kit) !== null
}

export function recountKitsWith(store: Store, sku: string, at: string) {
  for (const kit of kitsWith(store, sku)) recountKit(store, kit, at)
}

/** The row and every card of it get this quantity; from now on the row is counted. */
export function setStock(store: Store, sku: string, qty: number, why: Movement): Moved | undefined {
  const row = rowOf(store, sku)
  return row && settle(store, row, { qty }, why)
}

/**
 * Somebody counts so many: the places that tell the row's number now tell this one, and none tells of more. `isForAll`:
 * so does every marketplace.
 */
export function correctStock(store: Store, row: StockFacts, qty: number, why: Movement, isForAll = false): Moved {
  if (row.qty === null) return settle(store, row, { qty }, why)
  const places = placesOf(store, row)
  const most = fullest(places)
  const isMeant = ({ held, cards }: Place) => held === most || held > qty || (isForAll && !cards.every(isOwnCard))
  return settle(store, row, { qty, places: places.filter(isMeant).map((place) => ({ ...place, held: qty })) }, why)
}

export const UNITED = 'Увімкнено спільний склад'
/** All cards tell what the emptiest does: what has sold out there is not on sale again. */
export function uniteStock(store: Store, row: StockFacts, why: Movement): StockFacts {
  const qty = qtyTogether(store, row)
  uniteShares(store, row)
  if (qty !== null && !row.is_hidden) correctStock(store, row, qty, { ...why, isRegrouped: true }, true)
  return store.stock.get(row.id) ?? row
}

/** Pieces come to the shelf alone, or are owed by it: those of another article. */
export function moveShelf(store: Store, row: StockFacts, qty: number, why: Movement): Moved {
  const shelf = shelfOf(store, row)
  return shelf ? share(store, row, { [shelf.id]: qty }, why) : unmoved(row)
}

/** So many lie at the seller's, as his accounting program says: a marketplace that counts by itself hears nothing of it. */
export function setRowQty(store: Store, row: StockFacts, qty: number, why: Movement): Moved {
  const shelf = shelfOf(store, row)
  return settle(store, row, { qty, places: shelf ? [{ ...shelf, held: qty }] : [] }, why)
}

/** The place of this card gets this quantity of the seller's own pieces; `most_listed`: and tells no more of his supplier's. */
export function setCardQty(
  store: Store,
  card: ListingFacts,
  qty: number,
  why: Movement,
  most_listed?: number,
): Moved | undefined {
  if (isStockShared(store)) return setStock(store, card.sku, qty, why)
  const is_counted = isOwnCard(card) || undefined
  for (const one of is_counted ? cardsOf(store, card.sku).filter(isOwnCard) : [card])
    store.listing.put({ ...one, is_counted, most_listed, ...holdingAt(store, { ...one, most_listed }, qty) })
  return followCards(store, card.sku, why)
}
/** The marketplaces' cards of a row where each counts by itself and they differ: one number for all is a choice. */
export function differingCards(store: Store, sku: string): ListingFacts[] {
  const cards = isStockShared(store) ? [] : toldCards(store, sku).filter((card) => !isOwnCard(card))
  return new Set(cards.map(heldAt)).size > 1 ? cards : []
}
/** Goods that a file or a site has none of are gone; what is owed to orders here stays owed. */
export const tellsQty = (row: StockFacts, qty: number | null): qty is number =>
  qty !== null && (qty > 0 || row.qty === null || row.qty > 0)

/** The row takes the quantity of the fullest of its cards, where any counts. */
export function followCards(store: Store, sku: string, why: Movement): Moved | undefined {
  const row = rowOf(store, sku)
  if (!row) return undefined
  const qty = mostOf(toldCards(store, row.id))
  return qty === null ? unmoved(row) : settle(store, row, { qty, places: placesOf(store, { ...row, qty }) }, why)
}

export const putBatches = (store: Store, row: StockFacts, batches: StockBatch[]): StockFacts =>
  store.stock.put({ ...row, batches, cost_price: averageCost(batches) ?? row.cost_price })

const unmoved = (row: StockFacts): Moved => ({
  row,
  old_qty: row.qty ?? 0,
  unit_cost: null,
  pushed: [],
  failed: [],
})

const holderOf = ({ ref, order }: Movement) => ref ?? (order && orderHolder(order.order))

export interface Outcome {
  qty: number
  /** The places that have another number now; else every card gets the row's. */
  places?: readonly Place[]
  /** How they have come to it. */
  shares?: Shares
  /** The batches with this change in them, and what it is; else they follow the quantity. */
  batches?: StockBatch[]
  parts?: BatchPart[]
  isPurchase?: boolean
  /** Of a purchase, so many were in the books before it: they are taken off next. */
  supplied?: number
}

/** Who turns shared stock on by mistake sees it soon, and finds each card's own number again. */
const REGRET_DAYS = 1
export const isRecent = ({ at }: ApartFacts, now: string) => at >= timeBefore(new Date(now), REGRET_DAYS)

export function settle(store: Store, before: StockFacts, outcome: Outcome, why: Movement): Moved {
  const { qty } = outcome
  // A file, a feed or an accounting program may name a quantity for a kit: it would offer kits that nobody can pack.
  if (why.source !== 'kit_sync' && kitBehind(store, before.id)) return unmoved(before)
  const old_qty = before.qty ?? 0
  // What is sold may have been the last that the supplier had.
  const known = store.stock.get(before.id) ?? before
  const holder = holderOf(why)
  const { held, parts, owed, batches } = batchesAfter(store, before, outcome, why)
  // Once somebody has counted anew, its cards get no numbers of their own back.
  const isCountedAnew = qty !== old_qty && !holder && !outcome.isPurchase
  const apart = before.apart && isRecent(before.apart, why.at) && !isCountedAnew ? before.apart : undefined
  const row = putBatches(store, { ...before, qty, apart }, batches)
  if (qty !== 0) store.joinedArticle.remove(normKey(row.id))

  const bought = outcome.isPurchase ? row.batches.filter(({ id }) => owed.some(({ batch }) => batch === id)) : []
  const [boughtOn] = bought.map(({ purchased_at }) => kyivDay(purchased_at)).sort()
  if (owed.length > 0) giveToAwaiting(store, before, owed, { giver: holder, boughtOn })

  if (qty !== old_qty || holder || before.qty === null)
    store.ledger.put({
      id: store.ledger.nextId(),
      sku: row.id,
      source: why.source,
      delta: qty - old_qty,
      qty_after: qty,
      created_at: why.at,
      note: why.note ?? '',
      ...why.order,
      ...(holder && { holder }),
      ...(outcome.shares && { shares: outcome.shares }),
      parts: outcome.parts ?? parts,
      ...(outcome.isPurchase && { is_purchase: true }),
    })
  const unit_cost = costOfParts(row.batches, netParts([...held, ...parts]))
  if (!why.isRegrouped) tellEmptied(store, known, row, why.at)
  recountKitsWith(store, row.id, why.at)
  return { ...unmoved(row), old_qty, unit_cost, ...tellCards(store, row, outcome) }
}

/**
 * The batches once the row has its new quantity. `parts`: what this change takes from them or brings back; `held`: what
 * its holder had from them before.
 */
function batchesAfter(
  store: Store,
  row: StockFacts,
  { qty, shares = {}, batches: given, supplied = 0 }: Outcome,
  why: Movement,
) {
  const old_qty = row.qty ?? 0
  const known = piecesIn(row.batches)
  const holder = holderOf(why)
  let held = partsHeld(movesBefore(store, row, why, lastUnited(store, row, why)))
  const byExpiry = row.track_expiry ? { today: kyivDay(why.at), isSold: holder !== undefined } : undefined
  const take = (batches: readonly StockBatch[], pieces: number) => partsToTake(batches, pieces, byExpiry)

  let parts: BatchPart[] = []
  if (!given && qty < old_qty) {
    // What no batch tells of goes first where somebody counts: it may be a slip of a moment ago.
    const loose = holder ? 0 : Math.max(0, old_qty - known)
    parts = take(row.batches, old_qty - qty - loose)
  } else if (!given) {
    // A place that isn't the fullest gets pieces that the row has shown all along.
    const back = Math.min(Math.max(0, ...Object.values(shares)), qty - known)
    const returned = Math.max(qty - old_qty, back)
    const earlier = row.batches.every(neverHeld)
      ? undefined
      : row.batches.find(({ was_there, unit_cost }) => was_there && unit_cost !== null)
    // Pieces that he is still waiting for are the first that he does without.
    const lacking = awaitedBy(store, row, holder)
    const loose = Math.min(returned, qty - known - Math.min(0, old_qty)) - lacking - piecesOf(held)
    if (holder && earlier && loose > 0) {
      // Sold before a purchase gave a batch to those beside them, they cost what these do, not the average since then.
      const untold = { batch: earlier.id, qty: loose }
      giveParts(store, holder, row, [untold])
      held = netParts([untold, ...held])
    }
    parts = partsToGiveBack(held, Math.max(0, returned - lacking))
  }
  const filled = given ?? withParts(row.batches, parts)
  // What comes to a row below zero is owed to orders already.
  const owed = take(filled, piecesIn(filled) - Math.max(0, qty - supplied))
  return { held, parts, owed, batches: withParts(filled, owed) }
}

/** A hidden product's marketplaces hear nothing. */
function tellCards(store: Store, { id, qty, is_hidden }: StockFacts, { places }: Outcome): Pushes {
  return joinedPushes(
    (places ?? [{ cards: cardsOf(store, id), held: qty ?? 0 }]).map(({ cards, held }) =>
      pushQty(store, is_hidden ? cards.filter(isOwnCard) : cards, held),
    ),
  )
}
const joinedPushes = (pushes: readonly Pushes[]): Pushes => ({
  pushed: pushes.flatMap(({ pushed }) => pushed),
  failed: pushes.flatMap(({ failed }) => failed),
})

const BY_HAND: readonly LedgerSource[] = ['manual_edit', 'manual_topup']
const isTyped = (why: Movement) => !holderOf(why) && BY_HAND.includes(why.source)

/** The seller is asked to see how many there are: those that he finds are still in their purchases. */
const CHECK_DAYS = 7
function lastUnited(store: Store, row: StockFacts, { at }: Movement): LedgerFacts | undefined {
  const since = timeBefore(new Date(at), CHECK_DAYS)
  const isUnited = ({ note, created_at }: LedgerFacts) => note === UNITED && created_at >= since
  return store.ledger.where('sku', row.id).findLast(isUnited)
}

/**
 * How the same order has moved the row so far. A mistyped quantity is corrected soon: what it took from batches and places
 * comes back to them. So does what `united` has taken, when all cards began to tell what the emptiest did.
 */
function movesBefore(store: Store, row: StockFacts, why: Movement, united?: LedgerFacts): LedgerFacts[] {
  const holder = holderOf(why)
  if (holder) return movesFor(store, holder, row)
  const since = united?.created_at ?? timeBefore(new Date(why.at), 1 / 24)
  const isSame = (one: LedgerFacts) =>
    !one.holder && !one.is_purchase && (one === united || BY_HAND.includes(one.source)) && one.created_at >= since
  return isTyped(why) ? store.ledger.where('sku', row.id).filter(isSame) : []
}
