import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { groupBy } from '../finance/sums'
import { EVERYWHERE, fullest, lostBy, placesOf } from './places'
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

export default [
  /** One stock for all marketplaces, or each card its own. Either way begins with what the cards hold. */
  route(
    'POST /api/master-stock/sync-confirm',
    { right: 'owner', body: { enable: field.flag() } },
    ({ store, common, user, at, body: { enable } }) => {
      const owner = common.account.get(user.owner) ?? refuse(400, 'Оберіть, як вести залишки')
      const isChanged = owner.stock_sync_enabled !== enable
      if (isChanged && enable) for (const row of store.stock.all()) uniteShares(store, row)
      common.account.put({ ...owner, stock_sync_enabled: enable, stock_mode_chosen: true })
      if (!isChanged) return
      const note = enable ? 'Увімкнено спільний склад' : 'Вимкнено спільний склад'
      for (const row of store.stock.all()) followCards(store, row.id, { at, source: 'reconcile', note })
      for (const kit of store.kit.all()) recountKit(store, kit, at)
      logAction(store, 'stock', note, at)
    },
  ),
]
