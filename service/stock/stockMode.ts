import type { AccountFacts } from '../core/accounts'
import { logAction } from '../core/actionLog'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { sumOf } from '../core/money'
import { withParts } from './batchFacts'
import { type ListingFacts, mostOf, pushQty, toldCards } from './cardFacts'
import { regrouped } from './cardLinks'
import { isStockShared, type Shares } from './places'
import {
  followCards,
  isRecent,
  type LedgerFacts,
  putBatches,
  recountKit,
  type StockFacts,
  UNITED,
  uniteStock,
} from './stockFacts'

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
/** Each card has its own number again, less what is sold since. Where older orders have changed, nobody knows it. */
function partAgain(store: Store, { apart, ...row }: StockFacts, at: string) {
  if (!apart) return
  store.stock.put(row)
  const noted = new Map(apart.shares.map(({ id, shares }) => [id, shares]))
  const before = movesOf(store, row).filter(({ id }) => noted.has(id))
  const after = movesOf(store, row).filter(({ id }) => !noted.has(id))
  const united = after.find(({ note, created_at }) => note === UNITED && created_at === apart.at)
  // A cancelled order may have left the shared number as it was.
  const since = after.filter((move) => move !== united && (move.delta !== 0 || move.holder))
  const isNew = ({ holder, is_purchase }: LedgerFacts) =>
    is_purchase || (holder !== undefined && before.every((move) => move.holder !== holder))
  // What marketplaces sell of hidden goods leaves no trace here.
  const isUnclear = row.is_hidden || (row.qty ?? 0) < 0 || !since.every(isNew)
  if (isUnclear || !isRecent(apart, at)) return
  if (united) {
    const returned = (united.parts ?? []).map((part) => ({ ...part, qty: -part.qty }))
    putBatches(store, { ...row, qty: (row.qty ?? 0) - united.delta }, withParts(row.batches, returned))
    store.ledger.remove(united.id)
    for (const move of since) store.ledger.put({ ...move, qty_after: move.qty_after - united.delta })
  }
  for (const move of before) store.ledger.put({ ...move, shares: noted.get(move.id) })
  const held = new Map(apart.cards.map(({ id, qty }) => [id, qty]))
  const moved = sumOf(since, ({ delta }) => delta)
  for (const card of toldCards(store, row.id)) {
    const qty = held.get(card.id)
    // Also where the channel has refused the shared number: it would be told that one later.
    if (qty !== undefined) pushQty(store, [card], qty + moved)
  }
}

function uniteCards(store: Store, row: StockFacts, at: string) {
  const apart = countedApart(store, row, at)
  store.stock.put({ ...uniteStock(store, row, { ...regrouped(at), note: UNITED }), apart })
}

/** One stock for all marketplaces, or each card its own. Either way begins with what the cards hold. */
function keepStock(store: Store, isShared: boolean, isChosen: boolean, at: string) {
  const { account } = commonBeside(store)
  const owner = account.get(accountOf(store))
  if (!owner) return
  const isChanged = owner.stock_sync_enabled !== isShared
  if (isChanged && isShared) for (const row of store.stock.all()) uniteCards(store, row, at)
  account.put({ ...owner, stock_sync_enabled: isShared, stock_mode_chosen: isChosen })
  if (!isChanged) return
  const note = isShared ? UNITED : 'Вимкнено спільний склад'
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
