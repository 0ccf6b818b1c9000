import { type Holder, mayUseShop } from '@/core/access'
import type { DropperLinkRecord } from '@/dropship/dropper'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import type { RouteCall } from '../core/route'
import { inForce, type ShopFacts, shopOf } from '../shops/shopFacts'
import type { DropperOrderFacts } from './dropperOrder'

/** What "the first ФОП with Nova Poshta" means among these. */
export const firstSender = (store: Store, shops: readonly ShopFacts[]): ShopFacts | undefined =>
  shops
    .map((shop) => inForce(store, shop))
    .filter(({ is_active, secrets }) => is_active !== false && secrets.np_api_key)
    .sort((one, other) => one.id - other.id)[0]

export const sendingShop = (store: Store, shopId: number | null) =>
  shopId ? shopOf(store, shopId) : firstSender(store, store.shop.all())

type Shipping = Pick<DropperLinkRecord, 'ship_mode' | 'ship_shop_id'>
export const shippingOf = ({ ship_mode, terms }: DropperOrderFacts): Shipping => ({ ...terms, ship_mode })

/** The ФОП that ships, whose such links and orders are. Those that a dropper ships by himself are the whole account's. */
const shipperOf = (store: Store, { ship_mode, ship_shop_id }: Shipping): number | undefined =>
  ship_mode === 'seller' ? sendingShop(store, ship_shop_id)?.id : undefined

/** Who may not see that ФОП reads nothing of it in the log either. */
export const logDropship = ({ store, at }: Pick<RouteCall, 'store' | 'at'>, shipped: Shipping, summary: string) =>
  logAction(store, 'dropship', summary, at, shipperOf(store, shipped))

interface Viewer {
  store: Store
  user: Holder
}
export function maySeeLink({ store, user }: Viewer, link: Shipping): boolean {
  const shop = shipperOf(store, link)
  return shop === undefined || mayUseShop(user, shop)
}
/** A link may ship from another ФОП by now than its earlier orders. */
export function maySeeOrder(viewer: Viewer, order: DropperOrderFacts): boolean {
  const link = viewer.store.dropperLink.get(order.link)
  return link !== undefined && maySeeLink(viewer, link) && maySeeLink(viewer, shippingOf(order))
}
export const shownOrders = (viewer: Viewer, link: number) =>
  viewer.store.dropperOrder.where('link', link).filter((order) => maySeeOrder(viewer, order))
