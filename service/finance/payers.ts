import type { RouteCall } from '../core/route'
import { permittedShops, type ShopFacts } from '../shops/shopFacts'
import { groupBy } from './sums'

type Call = Pick<RouteCall, 'store' | 'user'>

/**
 * However many cabinets a ФОП sells from, it has one income and one limit: a second one counts with the main one, and so
 * does a shop that was entered by itself with the same tax number.
 */
export function payerOf({ store }: Pick<Call, 'store'>, shop: ShopFacts): ShopFacts {
  const shops = store.shop.all()
  const isParent = ({ id, edrpou }: ShopFacts) => id === shop.fop_parent_id && (!shop.edrpou || shop.edrpou === edrpou)
  const main = shops.find(isParent) ?? shop
  return shops.find(({ fop_parent_id, edrpou }) => !fop_parent_id && edrpou && edrpou === main.edrpou) ?? main
}

/**
 * Whose income the sales of each cabinet are, where this person may see any cabinet of that ФОП: the tax knows nothing of
 * who may see which. The ФОП is shown as its main cabinet, else as the first that he may see.
 */
export function shownPayers(call: Call): Map<number, ShopFacts> {
  const permitted = groupBy(permittedShops(call), (shop) => payerOf(call, shop).id)
  return new Map(
    call.store.shop.all().flatMap((shop): [number, ShopFacts][] => {
      const payer = payerOf(call, shop).id
      const [first, ...others] = permitted.get(payer) ?? []
      return first ? [[shop.id, [first, ...others].find(({ id }) => id === payer) ?? first]] : []
    }),
  )
}
