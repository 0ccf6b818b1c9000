import type { OrderDetail } from '@/orders/order'

type CarrierChoice =
  'epicentr_cabinet' | 'rozetka_delivery' | 'meest_by_rozetka' | 'ukrposhta' | 'meest' | 'nova_poshta'

const NOVA_POSHTA = /nova|нова|поштомат|np(?![a-z0-9_])/i
const UKRPOSHTA = /укрпо[шч]т|ukrpo[sc]h/i
const MEEST = /meest|міст/i
const MEEST_EXPRESS = /meest|міст[- ]?експрес/i
const ROZETKA = /rozetka|розетк/i

type Shipped = Pick<
  OrderDetail,
  'marketplace' | 'delivery_service_name' | 'delivery_provider' | 'delivery_service_id'
> &
  Partial<Pick<OrderDetail, 'raw'>>

/** The order's delivery as its channel names it. */
export const deliveryName = (order: Pick<Shipped, 'delivery_service_name' | 'delivery_provider'>): string =>
  order.delivery_service_name || order.delivery_provider || ''

/** Whose way of making a waybill fits the order. The order of the rules counts: names of carriers hold one another. */
export function carrierChoice(order: Shipped): CarrierChoice {
  const name = deliveryName(order)
  const isRozetkaOrder = order.marketplace === 'rozetka'
  if (order.marketplace === 'epicentr' && /міст-епіцентр/i.test(name)) return 'epicentr_cabinet'
  if (
    ROZETKA.test(name) ||
    (isRozetkaOrder &&
      (order.delivery_service_id === 1 || ![NOVA_POSHTA, UKRPOSHTA, MEEST].some((one) => one.test(name))))
  )
    return 'rozetka_delivery'
  if (isRozetkaOrder && MEEST.test(name)) return 'meest_by_rozetka'
  if (UKRPOSHTA.test(name)) return 'ukrposhta'
  if (MEEST_EXPRESS.test(name) || order.raw?.delivery_provider_data?.provider === 'meest_express') return 'meest'
  return 'nova_poshta'
}
