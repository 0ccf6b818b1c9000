import { hiddenFieldsOf, maySeeCosts, mayUseShop } from '@/core/access'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { type RouteCall, refuse } from '../core/route'
import { commissionOf } from '../orders/commissions'
import type { ListingFacts } from '../stock/cardFacts'

export type Call = Pick<RouteCall, 'store' | 'common' | 'session' | 'user' | 'now' | 'at' | 'params' | 'isShopShown'>

/** The product card opens from the overview too. */
export const CARD_RIGHTS = ['products', 'overview'] as const

export const isMarketCard = ({ marketplace }: ListingFacts) => marketplace === 'prom' || marketplace === 'rozetka'

/** The listing that the address names, among those of the ФОПи that this person may use. */
export function askedListing({ store, user, params }: Call, marketplace?: string): ListingFacts {
  const cards = store.listing
    .where('product_id', Number(params.id))
    .filter((card) => mayUseShop(user, card.shop_id) && (!marketplace || card.marketplace === marketplace))
  return cards.find(isMarketCard) ?? cards[0] ?? refuse(404, 'Товар не знайдено')
}

export const isTracked = (store: Store, card: ListingFacts) =>
  card.status !== 'archived' && !store.stock.get(card.sku)?.is_hidden

export const isOnOrder = (store: Store, card: ListingFacts) =>
  store.stock.get(card.sku)?.on_order === true || card.presence === 'order'

/** The tracked listings of the ФОПи on this person's screen. */
export const shownListings = ({ store, isShopShown }: Call, marketplace = 'all') =>
  store.listing
    .all()
    .filter(
      (card) =>
        (marketplace === 'all' || card.marketplace === marketplace) &&
        isShopShown(card.shop_id) &&
        isTracked(store, card),
    )

/** Goods without an article have a row whose name begins with "#". */
export const shownSku = (sku: string) => (sku.startsWith('#') ? '' : sku)

/** The words that steer the played marketplace stand in the row's parcel description. */
export const steeringOf = (store: Store, card: ListingFacts) => store.stock.get(card.sku)?.ttn_name ?? ''

export function commissionPct(store: Store, { marketplace, sku }: ListingFacts): number | null {
  const { commission } = commissionOf(store, marketplace, [{ sku, price: 10_000, quantity: 1 }])
  return commission === null ? null : rounded(commission / 100)
}

export const shownCost = ({ store, user }: Call, card: ListingFacts) =>
  maySeeCosts(user) ? (store.stock.get(card.sku)?.cost_price ?? null) : null
export const shownRevenue = ({ user }: Call, revenue: number) => (hiddenFieldsOf(user).has('revenue') ? null : revenue)
export const maySeeMargins = ({ user }: Call) => maySeeCosts(user) && !hiddenFieldsOf(user).has('commission')
