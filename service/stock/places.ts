import { isMarketplace } from '@/core/vocab/channels'
import type { CardKey } from '@/stock/stock'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { sumOf } from '../core/money'
import { cardsOf, isOnOrder, isOwnCard, type ListingFacts, mostOf, soldCard, toldCards, withListed } from './cardFacts'
import type { LedgerFacts, Movement, StockFacts } from './stockFacts'

// An article is counted in one place, or in several. With shared stock there is one, and all cards tell its number. Without
// it each marketplace's card is a place of its own, and the seller's shelf another: all his own products tell what lies
// there. The row goes up and down with the fullest place.

/** One quantity for all cards of a row, or each marketplace its own. */
export const isStockShared = (store: Store): boolean =>
  commonBeside(store).account.get(accountOf(store))?.stock_sync_enabled === true

export interface Place {
  id: string
  /** Below 0, so many are owed to orders. */
  held: number
  /** Those that tell it. */
  cards: readonly ListingFacts[]
}
const SHELF = 'shelf'
/** With shared stock. */
export const EVERYWHERE = 'all'

export function placesOf(store: Store, { id, qty, is_hidden }: StockFacts): Place[] {
  const held = qty ?? 0
  // Hidden goods are left to their marketplaces.
  if (isStockShared(store) && !is_hidden) return [{ id: EVERYWHERE, held, cards: cardsOf(store, id) }]
  const cards = toldCards(store, id)
  const own = cards.filter(isOwnCard)
  const markets = cards.filter((card) => !isOwnCard(card)).map((card) => ({ id: card.id, cards: [card] }))
  const counted = [{ id: SHELF, cards: own }, ...markets].flatMap((place) => {
    const held = mostOf(place.cards)
    return held === null ? [] : { ...place, held }
  })
  // What no card counts lies on the shelf.
  return counted.length > 0 ? counted : [{ id: SHELF, held, cards: own }]
}
export const fullest = (places: readonly Place[]): number => Math.max(...places.map(({ held }) => held))
/** A marketplace that has withdrawn its card counts for nothing there. */
export function emptiest(places: readonly Place[]): number {
  const selling = places.filter(({ cards }) => cards.some(({ status }) => !status))
  return Math.min(...(selling.length > 0 ? selling : places).map(({ held }) => held))
}
/** An own product's empty field is a 0 too. It is no count: all cards would be told that these goods are sold out. */
function countedPlaces(store: Store, row: StockFacts): Place[] {
  const places = placesOf(store, row)
  const orders = store.ledger.where('sku', row.id).filter(({ holder }) => holder)
  const isCounted = (place: Place) =>
    place.cards.some(({ is_counted }) => is_counted) || place.held + lostBy(places, place, orders) !== 0
  const others = places.filter((place) => place.id !== SHELF || isCounted(place))
  return others.length > 0 ? others : places
}
/** What all cards tell once they are counted together. An accounting program may have told the row of fewer. */
export const qtyTogether = (store: Store, row: StockFacts): number | null =>
  row.qty === null ? null : Math.min(row.qty, emptiest(countedPlaces(store, row)))
/** How many pieces are promised to orders that nobody has yet. */
export const owedIn = (places: readonly Place[]): number => sumOf(places, ({ held }) => Math.max(0, -held))

/** The cards of this article tell several numbers. */
export function isCountedApart(store: Store, sku: string): boolean {
  const row = store.stock.get(sku)
  return row !== undefined && placesOf(store, row).length > 1
}

/** Where the seller has what he sells by himself; nothing where he keeps no pieces beside the marketplaces. */
export const shelfIn = (places: readonly Place[]) => places.find(({ id }) => id === EVERYWHERE || id === SHELF)
export const shelfOf = (store: Store, row: StockFacts): Place | undefined => shelfIn(placesOf(store, row))
/** How many pieces he has there. Null: nobody counts it. */
export const qtyOnShelf = (store: Store, row: StockFacts | undefined): number | null =>
  !row || row.qty === null ? null : (shelfOf(store, row)?.held ?? row.qty)
/** What he can sell at the counter, on his sites and to droppers: also what his supplier has. */
export const qtyToSell = (store: Store, row: StockFacts | undefined): number | null =>
  row ? withListed(row, qtyOnShelf(store, row)) : null
/** The place that a new card joins, whose number it tells from then on; nothing where it begins one. */
export function placeToJoin(store: Store, row: StockFacts, card: ListingFacts): Place | undefined {
  const shelf = shelfOf(store, row)
  return isOwnCard(card) || shelf?.id === EVERYWHERE ? shelf : undefined
}

/** Who takes goods: an order, or whatever else names itself. */
type Taker = Pick<Movement, 'article' | 'ref'> & { order?: Omit<CardKey, 'product_id'> }

/** Where its goods lie: at the order's channel, if that has a card of its own, else on the shelf. */
export function sourceOf(
  store: Store,
  row: StockFacts,
  { order, article = '', ref }: Taker,
  places = placesOf(store, row),
): Place | undefined {
  if (!order && !ref) return undefined
  const card = order && soldCard(store, order, { sku: row.id, channel_sku: article })
  const place = places.find(({ cards }) => cards.some(({ id }) => id === card?.id))
  // Nobody counts what a marketplace sells whose card has no number.
  const uncounted = card && isMarketplace(card.marketplace) ? { id: card.id, held: 0, cards: [] } : undefined
  return place ?? shelfIn(places) ?? uncounted
}

/** How many pieces each place has got, or lost below 0, by its `id`. */
export type Shares = Record<string, number>
function sharesOf(places: readonly Place[], shareOf: (place: Place) => number): Shares {
  const shares = places.map((place) => [place.id, shareOf(place)] as const)
  return Object.fromEntries(shares.filter(([, share]) => share !== 0))
}

/** Of so many pieces those that are there. */
const upTo = (held: number, qty: number) => Math.min(qty, Math.max(0, held))

/** A purchase reaches every place; below 0, so many were never bought, and so many of these are `owed` to orders now. */
export const sharesBought = (store: Store, row: StockFacts, qty: number, owed = 0): Shares =>
  sharesOf(placesOf(store, row), ({ held }) => (qty > 0 ? qty : -upTo(Math.max(0, held) + owed, -qty)))

/** What is sold leaves its source. All else leaves every place that would tell of more than is left. */
export function sharesTaken(store: Store, row: StockFacts, qty: number, why: Movement): Shares {
  const places = placesOf(store, row)
  const from = sourceOf(store, row, why, places)
  // The buyer at the counter has it in his hands, and a marketplace that counts by itself sells no more than it has, unless
  // the goods are yet to be brought.
  const isCountedThere = isMarketplace(why.order?.marketplace ?? '') && !isStockShared(store) && !why.isAwaited
  const isThere = (why.isHandedOver || isCountedThere) && !isOnOrder(store, row) && !row.listed_qty
  const taken = isThere ? upTo(from?.held ?? row.qty ?? 0, qty) : qty
  if (from) return sharesOf(places, ({ id }) => (id === from.id ? -taken : 0))
  const left = fullest(places) - taken
  return sharesOf(places, ({ held }) => Math.min(0, left - held))
}

/** What a place has lost by these movements. */
export function lostBy(places: readonly Place[], { id }: Place, moves: readonly LedgerFacts[]): number {
  const isThere = (one: string) => places.some((place) => place.id === one)
  return -sumOf(moves, ({ shares = {}, delta }) => {
    // Taken while the stock was shared.
    if (shares[EVERYWHERE] !== undefined) return shares[EVERYWHERE]
    // What a card has lost that is no more comes back to the others, as far as their row has lost it.
    return Object.keys(shares).every(isThere) ? (shares[id] ?? 0) : delta
  })
}

/**
 * Each place gets back what it has lost by `before`: how the same order has moved the row so far, or where somebody counts,
 * he himself a moment ago.
 */
export function sharesReturned(
  store: Store,
  row: StockFacts,
  qty: number,
  why: Movement,
  before: readonly LedgerFacts[],
): Shares {
  const places = placesOf(store, row)
  const noted = before.filter(({ shares }) => shares)
  // Some pieces have left no place that is noted: those of a first sync or an older version, and what a count finds. They
  // come to their source, or to every place that tells the most.
  const isMoreToCome = noted.length === 0 || why.isLoaded || !(why.order || why.ref)
  const unnoted = isMoreToCome ? qty - upTo(-sumOf(noted, ({ delta }) => delta), qty) : 0
  const [source, most] = [sourceOf(store, row, why, places), fullest(places)]
  const getsUnnoted = ({ id, held }: Place) => (source ? id === source.id : held === most)
  return sharesOf(places, (place) => upTo(lostBy(places, place, noted), qty) + (getsUnnoted(place) ? unnoted : 0))
}

/**
 * For shared stock the places of a row become one, which begins with what the emptiest has. What orders have taken from them
 * will come back to it as far as the emptiest would have grown: that of the latest first, which are cancelled most.
 */
export function uniteShares(store: Store, row: StockFacts) {
  const places = countedPlaces(store, row)
  const noted = store.ledger.where('sku', row.id).filter(({ holder, shares }) => holder && shares)
  const latestFirst = [...noted].sort((a, b) => b.id - a.id)
  for (const holder of new Set(latestFirst.map((entry) => entry.holder))) {
    const [last, ...earlier] = store.ledger
      .where('holder', holder)
      .filter((entry) => entry.sku === row.id && entry.shares)
      .sort((a, b) => b.id - a.id)
    if (!last) continue
    const before = emptiest(places)
    for (const place of places) place.held += lostBy(places, place, [last, ...earlier])
    store.ledger.put({ ...last, shares: { [EVERYWHERE]: before - emptiest(places) } })
    for (const entry of earlier) store.ledger.put({ ...entry, shares: {} })
  }
}
