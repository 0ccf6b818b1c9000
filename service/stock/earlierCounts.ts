import type { Due } from '../core/due'
import { accountOf } from '../core/facts'
import { cardsOf, pushQty } from './cardFacts'
import { shelfOf } from './places'
import { followCards } from './stockFacts'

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
