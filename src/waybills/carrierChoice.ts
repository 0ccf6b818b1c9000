import { entryOf, keysOf } from '@/core/collections'
import type { ShopRecord } from '@/core/shop'
import {
  CARRIERS,
  type CarrierKey,
  carrierMeant,
  carrierOfType,
  isHinted,
  isNamed,
  isNamedByOther,
} from '@/core/vocab/carriers'
import type { MarketKey } from '@/core/vocab/channels'
import { orderPhase } from '@/core/vocab/orderPhases'
import type { OrderDetail } from '@/orders/order'

export type CarrierChoice =
  | 'epicentr_cabinet'
  | 'rozetka_delivery'
  | 'nova_poshta_by_rozetka'
  | 'meest_by_rozetka'
  | 'ukrposhta'
  | 'meest'
  | 'nova_poshta'

type Shipped = Pick<
  OrderDetail,
  'marketplace' | 'delivery_service_name' | 'delivery_provider' | 'delivery_service_id'
> &
  Partial<Pick<OrderDetail, 'delivery_option_name' | 'delivery_address' | 'raw'>>

/** The order's delivery as its channel names it. */
export const deliveryName = (order: Pick<Shipped, 'delivery_service_name' | 'delivery_provider'>): string =>
  order.delivery_service_name || order.delivery_provider || ''

/** Whose number is most likely typed in, by its `ttn_delivery_type`: as the one before it, else as the buyer chose. */
export function likelyType(order: Pick<OrderDetail, 'ttn' | 'ttn_delivery_type'> & Parameters<typeof carrierMeant>[0]) {
  const { ttn, ttn_delivery_type: type } = order
  const carrier = ttn ? carrierOfType(type) : carrierMeant(order)
  if (carrier && carrier !== 'other') return CARRIERS[carrier].type
  return ttn ? type : ''
}

/** Which marketplaces hear of a parcel only once the order is accepted. */
const WANTS_ACCEPTED: Readonly<Record<MarketKey, boolean>> = { prom: false, rozetka: true, epicentr: true, kasta: true }
/** Its waybill accepts it as well. */
export const isAcceptedByWaybill = (order: Pick<OrderDetail, 'marketplace' | 'status'>): boolean =>
  Boolean(entryOf(WANTS_ACCEPTED, order.marketplace)) && (order.status === 'new' || orderPhase(order) === 'new')

/** Its waybills are made in Epicentr's own cabinet. */
export const isByEpicentr = (marketplace: string, name: string) =>
  marketplace === 'epicentr' && /міст-епіцентр/i.test(name)

/** How the buyer's choice at Rozetka is called, and whose it is. */
export function rozetkaDelivery({
  delivery_option_name,
  delivery_provider,
  raw,
}: Pick<Shipped, 'delivery_option_name' | 'delivery_provider' | 'raw'>) {
  const text =
    delivery_option_name || raw?.delivery_service?.name || raw?.delivery_service_name || delivery_provider || ''
  return {
    name: delivery_option_name || raw?.delivery_service?.name || '',
    isKnown: text !== '',
    isNovaPoshta: isHinted('nova_poshta', text),
    isRozetka: isHinted('rozetka_delivery', text),
  }
}

/** Nova Poshta goes everywhere, so whatever else the text may mean can be sent with it. */
const WAYS: Readonly<Record<CarrierKey | 'other', CarrierChoice>> = {
  nova_poshta: 'nova_poshta',
  ukrposhta: 'ukrposhta',
  meest: 'meest',
  rozetka_delivery: 'rozetka_delivery',
  other: 'nova_poshta',
}

/** Whose way of making a waybill fits the order. The order of the rules counts: names of carriers hold one another. */
export function carrierChoice(order: Shipped): CarrierChoice {
  const name = deliveryName(order)
  const isRozetkaOrder = order.marketplace === 'rozetka'
  if (isByEpicentr(order.marketplace, name)) return 'epicentr_cabinet'
  const isByOther = isNamedByOther('rozetka_delivery', name) || isHinted('meest', name)
  if (isNamed('rozetka_delivery', name) || (isRozetkaOrder && (order.delivery_service_id === 1 || !isByOther)))
    return isRozetkaOrder && rozetkaDelivery(order).isNovaPoshta ? 'nova_poshta_by_rozetka' : 'rozetka_delivery'
  if (isRozetkaOrder && isHinted('meest', name)) return 'meest_by_rozetka'
  const carrier = carrierMeant(order)
  if (carrier !== 'ukrposhta' && order.raw?.delivery_provider_data?.provider === 'meest_express') return 'meest'
  return WAYS[carrier]
}

/** Where the order names no carrier, the seller has the choice of all that its ФОП sends by. */
export function openWays(
  order: Shipped,
  shop: Pick<ShopRecord, 'has_ukrposhta' | 'has_meest'> | undefined,
): readonly (CarrierChoice & CarrierKey)[] {
  if (carrierChoice(order) !== 'nova_poshta' || carrierMeant(order) !== 'other') return []
  const isJoined = { nova_poshta: true, ukrposhta: shop?.has_ukrposhta, meest: shop?.has_meest }
  return keysOf(isJoined).filter((carrier) => isJoined[carrier])
}
