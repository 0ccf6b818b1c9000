import { mayUseShop } from '@/core/access'
import type { ReconcileReport, ReconcileShop } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { isBehind, isOwnCard, type ListingFacts, pushQty, withListed } from './cardFacts'
import { isStockShared } from './places'
import { visibleRows } from './stockFacts'

interface Checked {
  sku: string
  /** The seller's own pieces, and what its cards should tell. */
  qty: number
  target: number
  behind: ListingFacts[]
}
/** Each counted article of a ФОП, with the cards that hold something else than its row. */
function checkShop(store: Store, shop_id: number): Checked[] {
  return visibleRows(store).flatMap((row) => {
    const { id: sku, qty } = row
    const cards = store.listing.where('sku', sku).filter((card) => card.shop_id === shop_id && !isOwnCard(card))
    if (qty === null || cards.length === 0) return []
    const target = Math.max(0, withListed(row, qty))
    return [{ sku, qty, target, behind: cards.filter((card) => isBehind(store, card, qty)) }]
  })
}

function reportOf(store: Store, shop_id: number, isDryRun: boolean): ReconcileShop {
  const checked = checkShop(store, shop_id)
  const found = checked.filter(({ behind }) => behind.length > 0)
  const left = isDryRun ? found : found.filter(({ behind, qty }) => pushQty(store, behind, qty).failed.length > 0)
  return {
    total_checked: checked.length,
    diverged: found.length,
    reconciled: found.length - left.length,
    details: left.map(({ sku, target, behind }) => ({
      sku,
      target,
      cards: behind.map(({ product_id, marketplace, name, qty }) => ({
        id: product_id,
        marketplace,
        name,
        old_qty: qty,
      })),
    })),
  }
}

export default [
  route(
    'POST /api/sync/sku-stocks',
    { right: 'stock', query: { dry_run: field.flag().default(true) } },
    ({ store, user, at, need, query: { dry_run } }): ReconcileReport => {
      if (!dry_run) {
        need('stock_edit')
        if (!isStockShared(store)) refuse(409, 'Спільний склад вимкнено: кожна картка веде свою кількість')
        logAction(store, 'stock', 'Залишки на маркетплейсах вирівняно зі складом', at)
      }
      const per_shop = new Map<string, ReconcileShop>()
      for (const { id, name } of store.shop.all().filter((shop) => mayUseShop(user, shop.id)))
        per_shop.set(per_shop.has(name) ? `${name} (${id})` : name, {
          shop_name: name,
          ...reportOf(store, id, dry_run),
        })
      return { per_shop: Object.fromEntries(per_shop) }
    },
  ),
]
