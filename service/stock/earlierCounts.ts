import { listBehind } from '../catalogue/feedFacts'
import type { Due } from '../core/due'
import { accountOf, type Store } from '../core/facts'
import { sumOf } from '../core/money'
import type { Renew } from '../core/store'
import { netParts, partsToTake, piecesIn, withParts } from './batchFacts'
import { cardsOf, isOwnCard, type ListingFacts, pushQty } from './cardFacts'
import { shelfOf } from './places'
import { giveToAwaiting } from './soldCosts'
import { followCards, type LedgerFacts } from './stockFacts'

type EarlierCard = ListingFacts & { owed?: number; refused_qty?: number }
/** Cards of an earlier version tell what they owe, and what their channel has refused, in fields of their own. */
export const renewCards: Renew = (stored) => {
  return (stored as readonly EarlierCard[]).map((one) => {
    const { owed, refused_qty, ...card } = one
    return owed || refused_qty !== undefined ? { ...card, held: refused_qty ?? -(owed ?? 0) } : one
  })
}

const BY_LIST = 'Прайс постачальника'
const UNTIED = 'Відвʼязано від прайсу'
/** Where the list has told the number of these goods: since the seller has typed one last, which was his own. */
function movesByList(store: Store, sku: string): LedgerFacts[] {
  // What no list counts any more, he has kept as it was.
  if (!listBehind(store, sku)?.feed.sync_qty) return []
  // What a marketplace told at first was in that list's count too: the seller had agreed to it.
  const isOnlySold = cardsOf(store, sku).every((card) => !isOwnCard(card))
  const moves = store.ledger.where('sku', sku).toSorted((one, other) => one.id - other.id)
  const typed = moves.findLastIndex(
    ({ source, note }) => source === 'manual_edit' && (!note || note.startsWith(UNTIED)),
  )
  return moves
    .slice(typed + 1)
    .filter(({ source, note }) => note.startsWith(BY_LIST) || (isOnlySold && source === 'initial_import'))
}
/** An earlier version has written price lists' counts over the seller's own pieces: its ledger tells by how much. */
export const partFromLists: Due = ({ store, common, at }) => {
  const account = common.account.get(accountOf(store))
  if (!account || account.has_own_counts) return
  common.account.put({ ...account, has_own_counts: true })
  for (const row of store.stock.all()) {
    const moves = movesByList(store, row.id)
    if (row.qty === null || moves.length === 0) continue
    const qty = Math.max(0, row.qty - sumOf(moves, ({ delta }) => delta))
    const { listed_qty = Math.max(0, row.qty - qty) } = row
    // A shorter list has taken pieces out of their purchases. Those of buyers who got the supplier's are still in theirs.
    const taken = netParts(moves.flatMap(({ parts = [] }) => parts))
    const returned = taken.map((part) => ({ ...part, qty: -part.qty }))
    const batches = withParts(row.batches, returned)
    const tooMany = Math.max(0, piecesIn(batches) - qty)
    const sold = partsToTake(batches, tooMany)
    store.stock.put({ ...row, qty, listed_qty, batches: withParts(batches, sold) })
    // The turnover reckons back from today's number.
    const entry = { sku: row.id, delta: qty - row.qty, qty_after: qty, created_at: at, source: 'reconcile' } as const
    if (entry.delta !== 0) store.ledger.put({ ...entry, id: store.ledger.nextId(), note: 'Без залишку постачальника' })
    giveToAwaiting(store, { ...row, qty: -tooMany }, sold)
    pushQty(store, cardsOf(store, row.id), qty)
  }
}

/**
 * An account of an earlier version: what it owes to orders stands in the row alone, and the seller's own pieces beside
 * marketplaces, which each own product counted by itself, are in no row.
 */
export const countInPlaces: Due = ({ store, common, at }) => {
  const account = common.account.get(accountOf(store))
  if (!account || account.has_places) return
  common.account.put({ ...account, has_places: true })
  for (const row of store.stock.all()) {
    if (row.qty === null) continue
    const { held, cards } = shelfOf(store, row) ?? { held: 0, cards: cardsOf(store, row.id) }
    if (row.qty < 0) pushQty(store, cards, row.qty)
    if (row.qty < held || row.qty < 0)
      followCards(store, row.id, { at, source: 'reconcile', note: 'Враховано власні товари' })
  }
}
