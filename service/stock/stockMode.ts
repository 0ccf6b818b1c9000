import type { AccountFacts } from '../core/accounts'
import { logAction } from '../core/actionLog'
import { timeBefore } from '../core/days'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { groupBy } from '../finance/sums'
import { type ListingFacts, mostOf, pushQty, toldCards } from './cardFacts'
import { regrouped } from './cardLinks'
import { EVERYWHERE, fullest, isStockShared, lostBy, placesOf, type Shares } from './places'
import { followCards, recountKit, type StockFacts } from './stockFacts'

/**
 * For shared stock the places of a row become one, which begins with what the fullest has. What orders have taken from them
 * will come back to it as far as the fullest would have grown: that of the latest first, which are cancelled most.
 */
function uniteShares(store: Store, row: StockFacts) {
  const places = placesOf(store, row)
  const noted = store.ledger.where('sku', row.id).filter(({ holder, shares }) => holder && shares)
  const byHolder = groupBy(
    [...noted].sort((a, b) => b.id - a.id),
    ({ holder }) => holder,
  )
  for (const [last, ...earlier] of byHolder.values()) {
    const before = fullest(places)
    for (const place of places) place.held += lostBy(places, place, [last, ...earlier])
    store.ledger.put({ ...last, shares: { [EVERYWHERE]: before - fullest(places) } })
    for (const entry of earlier) store.ledger.put({ ...entry, shares: {} })
  }
}

/** Who turns shared stock on by mistake sees it soon, and finds each card's own number again. */
const REGRET_DAYS = 1

/** How a row was counted before its stock became shared. */
export interface ApartFacts {
  at: string
  cards: { id: string; qty: number }[]
  shares: { id: number; shares?: Shares }[]
}
const movesOf = (store: Store, { id }: StockFacts) => store.ledger.where('sku', id)
const countedApart = (store: Store, row: StockFacts, at: string): ApartFacts => ({
  at,
  cards: toldCards(store, row.id).flatMap((card) => {
    const qty = mostOf([card])
    return qty === null ? [] : { id: card.id, qty }
  }),
  shares: movesOf(store, row).map(({ id, shares }) => ({ id, shares })),
})
/** Where nothing has come or gone meanwhile; else nobody knows from which card it went. */
function partAgain(store: Store, { apart, ...row }: StockFacts, at: string) {
  if (!apart) return
  store.stock.put(row)
  const noted = new Map(apart.shares.map(({ id, shares }) => [id, shares]))
  // What marketplaces sell of hidden goods leaves no trace here.
  const hasMoved = row.is_hidden || movesOf(store, row).some(({ id, delta }) => delta !== 0 && !noted.has(id))
  if (hasMoved || apart.at < timeBefore(new Date(at), REGRET_DAYS)) return
  for (const move of movesOf(store, row))
    if (noted.has(move.id)) store.ledger.put({ ...move, shares: noted.get(move.id) })
  const held = new Map(apart.cards.map(({ id, qty }) => [id, qty]))
  for (const card of toldCards(store, row.id)) {
    const qty = held.get(card.id)
    // Also where the channel has refused the shared number: it would be told that one later.
    if (qty !== undefined) pushQty(store, [card], qty)
  }
}

/** One stock for all marketplaces, or each card its own. Either way begins with what the cards hold. */
function keepStock(store: Store, isShared: boolean, isChosen: boolean, at: string) {
  const { account } = commonBeside(store)
  const owner = account.get(accountOf(store))
  if (!owner) return
  const isChanged = owner.stock_sync_enabled !== isShared
  if (isChanged && isShared)
    for (const row of store.stock.all()) {
      store.stock.put({ ...row, apart: countedApart(store, row, at) })
      uniteShares(store, row)
    }
  account.put({ ...owner, stock_sync_enabled: isShared, stock_mode_chosen: isChosen })
  if (!isChanged) return
  const note = isShared ? 'Увімкнено спільний склад' : 'Вимкнено спільний склад'
  if (!isShared) for (const row of store.stock.all()) partAgain(store, row, at)
  for (const row of store.stock.all()) followCards(store, row.id, { at, source: 'reconcile', note })
  for (const kit of store.kit.all()) recountKit(store, kit, at)
  if (isChosen) logAction(store, 'stock', note, at)
}
/** These cards are heard of no more, or again: where each counts by itself, their rows show what is told now. */
export function followHeard(store: Store, cards: readonly ListingFacts[], at: string) {
  if (isStockShared(store)) return
  for (const sku of new Set(cards.map((card) => card.sku))) followCards(store, sku, regrouped(at))
}

export function chooseStockMode(store: Store, isShared: boolean, at: string) {
  keepStock(store, isShared, true, at)
  changeOwner(store, { has_picked_stock_mode: true })
}
function changeOwner(store: Store, change: Partial<AccountFacts>) {
  const { account } = commonBeside(store)
  const owner = account.get(accountOf(store))
  if (owner) account.put({ ...owner, ...change })
}

/**
 * Who sells at no marketplace has one stock, and nothing to choose. The first marketplace brings quantities of its own:
 * until the owner has chosen, nothing is sent there.
 */
export const keepOwnStock = (store: Store, at: string) => keepStock(store, true, false, at)
/** From the second marketplace on, both offer the same pieces: whoever was never asked could sell them twice. */
export function askForStockMode(store: Store, isSecond: boolean, at: string) {
  const owner = commonBeside(store).account.get(accountOf(store))
  const hasNoChoice = !isSecond && store.stock.all().length === 0
  if (owner?.stock_sync_enabled && !owner.stock_mode_chosen) keepStock(store, false, hasNoChoice, at)
  else if (isSecond && owner && !owner.stock_sync_enabled && !owner.has_picked_stock_mode)
    changeOwner(store, { stock_mode_chosen: false })
}
