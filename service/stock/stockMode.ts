import { logAction } from '../core/actionLog'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { followCards, recountKit } from './stockFacts'

/** One stock for all marketplaces, or each card its own. Either way begins with what the cards hold. */
function keepStock(store: Store, isShared: boolean, isChosen: boolean, at: string) {
  const { account } = commonBeside(store)
  const owner = account.get(accountOf(store))
  if (!owner) return
  account.put({ ...owner, stock_sync_enabled: isShared, stock_mode_chosen: isChosen })
  if (owner.stock_sync_enabled === isShared) return
  const note = isShared ? 'Увімкнено спільний склад' : 'Вимкнено спільний склад'
  for (const row of store.stock.all()) followCards(store, row.id, { at, source: 'reconcile', note })
  for (const kit of store.kit.all()) recountKit(store, kit, at)
  if (isChosen) logAction(store, 'stock', note, at)
}
export const chooseStockMode = (store: Store, isShared: boolean, at: string) => keepStock(store, isShared, true, at)

/**
 * Who sells at no marketplace has one stock, and nothing to choose. The first marketplace brings quantities of its own:
 * until the owner has chosen, nothing is sent there.
 */
export const keepOwnStock = (store: Store, at: string) => keepStock(store, true, false, at)
export function askForStockMode(store: Store, at: string) {
  const owner = commonBeside(store).account.get(accountOf(store))
  if (owner?.stock_sync_enabled && !owner.stock_mode_chosen) keepStock(store, false, store.stock.all().length === 0, at)
}
