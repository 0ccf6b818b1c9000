import type { KitComponent } from '@/catalogue/productKit'
import { dotted, normKey } from '@/core/format'
import type { CardKey } from '@/stock/stock'
import { kyivDay, timeBefore } from '../core/days'
import { emit } from '../core/events'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { rounded, sumIfKnown, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import {
  activeBatches,
  averageCost,
  type BatchPart,
  netParts,
  partsToGiveBack,
  partsToTake,
  piecesIn,
  type StockBatch,
  withParts,
} from './batchFacts'
import {
  articleNow,
  cardOf,
  cardsOf,
  heldByCards,
  isAt,
  isOwnCard,
  type ListingFacts,
  mostOf,
  type Pushes,
  pushQty,
} from './cardFacts'
import { type KitFacts, kitParts, kitsAvailable, kitsWith, partsNow } from './kitFacts'
import { keepSoldCosts } from './soldCosts'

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
  /** Null: nobody counts this article. */
  qty: number | null
  /** The weighted average of the batches that are left, else what the seller has entered or paid last. */
  cost_price: number | null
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
  /** Who has the pieces, and from which batches: a return or a correction finds its way back by these. */
  holder?: string
  parts?: BatchPart[]
  of_card?: number
  /** Without shared stock: the cards that told of fewer pieces than their row before these left, and how many fewer. */
  behind?: Record<string, number>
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
  /** The buyer at the counter has his pieces in his hands: elsewhere orders wait for some that are yet to come. */
  isHandedOver?: boolean
  /** Names what takes the pieces where that is no order ("dropship 12"), so that they can come back to their batches. */
  ref?: string
  /** Without shared stock only this card changes; an order names its card by its channel. */
  card?: CardKey
  /** Without shared stock: what a marketplace's card gets or loses, of which its row may show less or nothing. */
  of_card?: number
  /** The pieces count under another article from now on: nothing has sold out. */
  isRegrouped?: true
}
export interface Moved extends Pushes {
  row: StockFacts
  old_qty: number
  /** What a piece cost in the batches that the order (or `ref`) now has it from; null when no batch tells. */
  unit_cost: number | null
}

/** One quantity for all cards of a row, or each card its own. */
export const isStockShared = (store: Store): boolean =>
  commonBeside(store).account.get(accountOf(store))?.stock_sync_enabled === true

/** Without shared stock a marketplace has a number of its own for these goods. */
export const isCountedApart = (store: Store, { id }: Pick<StockFacts, 'id'>): boolean =>
  !isStockShared(store) && heldByCards(cardsOf(store, id)) !== null
/** An own product shows what its row holds, unless the marketplaces count apart: then it does too. */
export const countsItself = (store: Store, card: ListingFacts): boolean =>
  isOwnCard(card) ? isCountedApart(store, { id: card.sku }) : !isStockShared(store)

/** The row of an article, however its letters are cased. */
export function rowOf(store: Store, sku: string): StockFacts | undefined {
  const key = normKey(sku)
  if (!key) return undefined
  return store.stock.get(sku) ?? store.stock.all().find((row) => normKey(row.id) === key)
}

/** The row of goods that something kept names by their article: they may count under another by now. */
export const rowNow = (store: Store, sku: string) => rowOf(store, articleNow(store, sku))

/** With shared stock a kit has no pieces of its own: its row shows what its components make up. */
export const kitBehind = (store: Store, sku: string): KitFacts | undefined =>
  isStockShared(store) ? store.kit.get(sku) : undefined

/** What leaves the shelf with a piece of this article: itself, or the components of a kit. */
export const partsOf = (store: Store, sku: string): KitComponent[] =>
  partsNow(store, kitBehind(store, sku)?.components ?? [{ sku, qty: 1 }])

export const KIT_QTY_TEXT = 'це комплект: його залишок рахується зі складових'
export function refuseKitQty(store: Store, sku: string) {
  if (kitBehind(store, sku)) refuse(409, `${sku} — ${KIT_QTY_TEXT}`)
}

/** What droppers and sites are told of goods that nobody counts. */
export const UNCOUNTED = 999

/** The rows that lists, searches and reports show. */
export const visibleRows = (store: Store): readonly StockFacts[] => store.stock.all().filter((row) => !row.is_hidden)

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
  const parts = kitParts(store, row, delta, holderOf(why), isStockShared(store))
  if (parts) return moveKit(store, row, delta, parts, why)
  if (row.qty === null || delta === 0) return unmoved(row)
  const card = isStockShared(store) ? undefined : concernedCard(store, row, why)
  if (!card && !why.isHandedOver) return settle(store, row, { qty: row.qty + delta }, why)
  const here = card ? (card.qty ?? countedHere(store, row)) : row.qty
  const upTo = (most: number) => Math.max(0, Math.min(Math.abs(delta), most))
  const moved = delta < 0 ? -upTo(here) : upTo(takenFrom(store, row, why, card))
  if (card && card.qty !== null) return setCardQty(store, card, card.qty + moved, { ...why, of_card: moved })
  return moved ? settle(store, row, { qty: row.qty + moved }, why) : unmoved(row)
}
/** Where no marketplace counts the goods, the row does, by what deliveries have brought. */
const countedHere = (store: Store, { id, qty }: StockFacts): number =>
  heldByCards(cardsOf(store, id)) === null ? (qty ?? 0) : 0
/** What the order has had from the card, or else from the row. */
function takenFrom(store: Store, { id }: StockFacts, why: Movement, card?: ListingFacts): number {
  const entries = ledgerOf(store, holderOf(why), id)
  // Orders of the first sync, and of older versions, don't tell what their card has lost: all of it comes back.
  if (typeof card?.qty === 'number' && entries.every(({ of_card }) => of_card === undefined)) return Infinity
  return -sumOf(entries, ({ of_card, delta }) => of_card ?? delta)
}

/** A hidden product is counted where it is sold, unless no marketplace counts it. */
export const isLeftToMarketplaces = (store: Store, { id, is_hidden }: StockFacts): boolean =>
  is_hidden === true && heldByCards(cardsOf(store, id)) !== null
function moveAtMarketplace(store: Store, row: StockFacts, delta: number, why: Movement): Moved {
  const card = concernedCard(store, row, why)
  if (card && card.qty !== null) store.listing.put({ ...card, qty: Math.max(0, card.qty + delta) })
  return unmoved(row)
}

/** A kit moves as its components, and costs what they cost together. */
function moveKit(store: Store, kit: StockFacts, delta: number, parts: readonly KitComponent[], why: Movement): Moved {
  const note = dotted(`Комплект ${kit.id}`, why.note)
  let cost: number | null = 0
  for (const part of partsNow(store, parts)) {
    const moved = moveStock(store, part.sku, part.qty * delta, { ...why, note })
    const ofPiece = moved?.unit_cost ?? moved?.row.cost_price ?? null
    cost = cost === null || ofPiece === null ? null : rounded(cost + ofPiece * part.qty)
  }
  return { ...unmoved(kit), row: store.stock.get(kit.id) ?? kit, unit_cost: cost }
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
  return row && settle(store, row, { qty, cards: 'all' }, why)
}

/** The same for a number that somebody types over the row's: an own product that counts apart keeps its pieces. */
export const correctStock = (store: Store, row: StockFacts, qty: number, why: Movement): Moved =>
  settle(store, row, { qty, cards: 'marketplaces' }, why)

/** The row gets this quantity; the marketplaces' cards hear of it only with shared stock. */
export const setRowQty = (store: Store, row: StockFacts, qty: number, why: Movement): Moved =>
  settle(store, row, { qty, cards: 'own' }, why)

/** Without shared stock: one card has a new quantity, and its row shows what the cards hold. */
export function setCardQty(store: Store, card: ListingFacts, qty: number, why: Movement): Moved | undefined {
  store.listing.put({ ...card, qty })
  return followCards(store, card.sku, why)
}
/** The marketplaces' cards of a row where each counts by itself and they differ: one number for all is a choice. */
export function differingCards(store: Store, sku: string): ListingFacts[] {
  const cards = isStockShared(store) ? [] : cardsOf(store, sku).filter((card) => !isOwnCard(card))
  return new Set(cards.map((card) => card.qty)).size > 1 ? cards : []
}
/** Goods that a file or a site has none of are gone; what is owed to orders here stays owed. */
export const tellsQty = (row: StockFacts, qty: number | null): qty is number =>
  qty !== null && (qty > 0 || row.qty === null || row.qty > 0)

/**
 * The row takes the quantity of its marketplaces' cards, where any of them counts; once the last of these has left, that
 * of the own products which counted beside them.
 */
export function followCards(store: Store, sku: string, why: Movement): Moved | undefined {
  const row = rowOf(store, sku)
  if (!row) return undefined
  const cards = cardsOf(store, row.id)
  const held = heldByCards(cards) ?? (row.qty === null ? null : mostOf(cards))
  if (held === null) return unmoved(row)
  // No card shows what a row owes to orders: as long as all are empty, it tells more than they do.
  const qty = held > 0 ? held : Math.min(0, row.qty ?? 0)
  return settle(store, row, { qty, cards: 'own' }, why)
}

export type Purchase = Pick<StockBatch, 'unit_cost'> & { qty: number } & Partial<
    Pick<
      StockBatch,
      'purchased_at' | 'currency' | 'exchange_rate' | 'notes' | 'expires_at' | 'lot_code' | 'receipt_id' | 'was_there'
    >
  >

/** A purchase arrives, as one batch or several. One without a cost takes the row's present one. */
export function receiveBatch(store: Store, sku: string, bought: Purchase | Purchase[], why: Movement) {
  const row = rowOf(store, sku)
  if (!row) return undefined
  if (kitBehind(store, row.id)) refuse(409, `${row.id} — це комплект: оприбуткуйте його складові`)
  keepSoldCosts(store, row)
  const purchases = [bought].flat()
  const batches = [...row.batches, ...batchBefore(store, row, purchases, why.at)]
  const added = purchases.map((purchase) => newBatch(store, row, purchase, why.at))
  const qty = (row.qty ?? 0) + piecesIn(added)
  const cost_price = added.at(-1)?.unit_cost ?? row.cost_price
  const moved = settle(store, { ...row, cost_price }, { qty, batches: [...batches, ...added], isPurchase: true }, why)
  return { ...moved, added }
}

/** What lies there in no batch gets one, with its own cost: it would take that of the purchase, and be sold after it. */
function batchBefore(store: Store, row: StockFacts, purchases: readonly Purchase[], at: string): StockBatch[] {
  const qty = (row.qty ?? 0) - piecesIn(row.batches)
  if (qty <= 0 || !row.cost_price) return []
  const purchased_at = purchases.map((purchase) => purchase.purchased_at ?? at).sort()[0]
  const found = { qty, unit_cost: row.cost_price, purchased_at, notes: 'Попередній залишок', was_there: true }
  return [newBatch(store, row, found, at)]
}

/** Pieces of one batch leave: written off, or never bought after all (`isRemoved`). */
export function takeFromBatch(store: Store, row: StockFacts, part: BatchPart, why: Movement, isRemoved = false): Moved {
  const qty = (row.qty ?? 0) - part.qty
  if (!isRemoved) return settle(store, row, { qty, batches: withParts(row.batches, [part]) }, why)
  // With no other batch left to tell a cost, the mistaken one would stay on the row.
  const { cost_before = row.cost_price } = row.batches.find(({ id }) => id === part.batch) ?? {}
  const batches = row.batches.filter(({ id }) => id !== part.batch)
  return settle(store, { ...row, cost_price: cost_before }, { qty, batches }, why)
}

/** What lies in stock is spread over new batches; the old ones are closed and keep their history. */
export function spreadOverBatches(store: Store, row: StockFacts, purchases: readonly Purchase[], at: string) {
  keepSoldCosts(store, row)
  const closed = row.batches.map((batch) =>
    batch.qty_remaining > 0
      ? { ...batch, qty_remaining: 0, superseded: (batch.superseded ?? 0) + batch.qty_remaining }
      : batch,
  )
  const spread = keepingDates(purchases, row.batches)
  putBatches(store, row, [...closed, ...spread.map((part) => newBatch(store, row, { ...part, was_there: true }, at))])
  recountKitsWith(store, row.id, at)
}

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
  const gone = partsToTake(from.batches, piecesIn(from.batches) - untold, false, '')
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
  if (was.qty < 0) setRowQty(store, other, (other.qty ?? 0) - was.qty, why)
  const source = known ? why.source : 'initial_import'
  return settle(store, row, { qty: was.qty, batches: was.batches }, { ...why, source }).row
}

/** What a piece costs from now on, in the batches that are left too. What is sold keeps its cost. */
export function setCost(store: Store, sku: string, cost_price: number | null, at: string) {
  const row = rowOf(store, sku)
  if (!row || hasCostOfParts(store, row.id)) return
  const batches = row.batches.map((batch) => (batch.qty_remaining > 0 ? { ...batch, unit_cost: cost_price } : batch))
  putBatches(store, { ...row, cost_price }, batches)
  recountKitsWith(store, row.id, at)
}

const putBatches = (store: Store, row: StockFacts, batches: StockBatch[]): StockFacts =>
  store.stock.put({ ...row, batches, cost_price: averageCost(batches) ?? row.cost_price })

const unmoved = (row: StockFacts): Moved => ({ row, old_qty: row.qty ?? 0, unit_cost: null, pushed: [], failed: [] })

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

/** An own product that only shows its row's quantity is never the one card that changes. */
function concernedCard(store: Store, row: StockFacts, { card, order }: Movement) {
  const place = order?.marketplace === 'pos' ? { ...order, marketplace: 'manual' } : order
  const named = card ? cardOf(store, card) : place && cardsOf(store, row.id).find((one) => isAt(one, place))
  return named && (!isOwnCard(named) || countsItself(store, named)) ? named : undefined
}

const holderOf = ({ ref, order }: Movement) => ref ?? (order && `order ${order.order}`)

interface Outcome {
  qty: number
  /** The batches with this change in them; else they follow the quantity. */
  batches?: StockBatch[]
  /** Which cards hear of it without shared stock; else those that the row's quantity was read from. */
  cards?: 'all' | 'marketplaces' | 'own'
  isPurchase?: boolean
}
function settle(store: Store, before: StockFacts, outcome: Outcome, why: Movement): Moved {
  const { qty } = outcome
  // A file, a feed or an accounting program may name a quantity for a kit: it would offer kits that nobody can pack.
  if (why.source !== 'kit_sync' && kitBehind(store, before.id)) return unmoved(before)
  const old_qty = before.qty ?? 0
  const holder = holderOf(why)
  const { held, parts, batches } = batchesAfter(store, before, outcome, why)
  const row = putBatches(store, { ...before, qty }, batches)
  const behind = holder && !outcome.cards && qty < old_qty && cardsBehind(store, before)
  if (qty !== 0) store.joinedArticle.remove(normKey(row.id))

  if (qty !== old_qty || why.order || before.qty === null)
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
      ...(!outcome.batches && { parts }),
      ...(why.of_card !== undefined && { of_card: why.of_card }),
      ...(behind && { behind }),
      ...(outcome.isPurchase && { is_purchase: true }),
    })
  const unit_cost = costOfParts(row, netParts([...held, ...parts]))
  if (old_qty > 0 && qty <= 0 && !why.isRegrouped) emit(store, 'stock.emptied', { row }, why.at)
  recountKitsWith(store, row.id, why.at)
  return { ...unmoved(row), old_qty, unit_cost, ...tellCards(store, row, old_qty, outcome, holder) }
}

/**
 * The batches once the row has its new quantity. `parts`: what this change takes from them or brings back; `held`: what
 * its holder had from them before.
 */
function batchesAfter(store: Store, row: StockFacts, { qty, batches: given }: Outcome, why: Movement) {
  const old_qty = row.qty ?? 0
  const known = piecesIn(row.batches)
  const holder = holderOf(why)
  const isTyped = !holder && BY_HAND.includes(why.source)
  const earlier = isTyped ? typedLately(store, row.id, why.at) : ledgerOf(store, holder, row.id)
  const held = netParts(earlier.flatMap(({ parts = [] }) => parts))
  const take = (batches: readonly StockBatch[], pieces: number) =>
    row.track_expiry ? partsToTake(batches, pieces, true, kyivDay(why.at)) : partsToTake(batches, pieces, false, '')

  let parts: BatchPart[] = []
  if (!given && qty < old_qty) {
    // What no batch tells of goes first where somebody counts: it may be a slip of a moment ago.
    const loose = isTyped ? Math.max(0, old_qty - known) : 0
    parts = take(row.batches, old_qty - qty - loose)
  } else if (!given) parts = partsToGiveBack(held, Math.max(qty - old_qty, Math.min(why.of_card ?? 0, qty - known)))
  const filled = given ?? withParts(row.batches, parts)
  // What comes to a row below zero is owed to orders already.
  return { held, parts, batches: withParts(filled, take(filled, piecesIn(filled) - Math.max(0, qty))) }
}

/** The cards that tell of fewer pieces than their row, and of how many fewer. */
function cardsBehind(store: Store, { id, qty }: StockFacts): LedgerFacts['behind'] {
  const gaps = cardsOf(store, id).map((card) => [card.id, (qty ?? 0) - (card.qty ?? 0)] as const)
  const behind = gaps.filter(([, gap]) => gap > 0)
  return behind.length > 0 && !isStockShared(store) ? Object.fromEntries(behind) : undefined
}

function tellCards(
  store: Store,
  { id, is_hidden }: StockFacts,
  before: number,
  outcome: Outcome,
  holder: string | undefined,
): Pushes {
  const { qty: after, cards: which } = outcome
  const cards = cardsOf(store, id).filter((card) => !is_hidden || isOwnCard(card))
  // What a row owes to orders, no card shows.
  const [old_qty, qty] = [Math.max(0, before), Math.max(0, after)]
  if (isStockShared(store)) return pushQty(store, cards, qty)
  const isShownByRow = (card: ListingFacts) => card.qty !== null && (card.qty === old_qty || card.qty > qty)
  const isMeant = (card: ListingFacts) => which === 'marketplaces' || (!which && isShownByRow(card))
  const hears = (card: ListingFacts) =>
    !countsItself(store, card) || which === 'all' || (!isOwnCard(card) && isMeant(card))
  // What comes back brings a card no further than it was.
  const entries = ledgerOf(store, holder, id)
  const gapOf = (card: ListingFacts) => Math.max(0, ...entries.map(({ behind }) => behind?.[card.id] ?? 0))
  const qtyFor = (card: ListingFacts) => Math.min(qty, Math.max(card.qty ?? 0, qty - gapOf(card)))
  const pushes = cards.filter(hears).map((card) => pushQty(store, [card], qtyFor(card)))
  return { pushed: pushes.flatMap(({ pushed }) => pushed), failed: pushes.flatMap(({ failed }) => failed) }
}

const ledgerOf = (store: Store, holder: string | undefined, sku: string): LedgerFacts[] =>
  holder ? store.ledger.where('holder', holder).filter((entry) => articleNow(store, entry.sku) === sku) : []

const BY_HAND: readonly LedgerSource[] = ['manual_edit', 'manual_topup']
/** A mistyped quantity is corrected soon: what it took from the batches comes back to them. */
function typedLately(store: Store, sku: string, at: string): LedgerFacts[] {
  const since = timeBefore(new Date(at), 1 / 24)
  return store.ledger
    .where('sku', sku)
    .filter(({ holder, source, created_at }) => !holder && BY_HAND.includes(source) && created_at >= since)
}

function costOfParts({ batches }: StockFacts, parts: readonly BatchPart[]): number | null {
  let [sum, pieces] = [0, 0]
  for (const { batch, qty } of parts) {
    const cost = batches.find(({ id }) => id === batch)?.unit_cost ?? null
    if (cost === null) return null
    sum += cost * qty
    pieces += qty
  }
  return pieces > 0 ? rounded(sum / pieces) : null
}
