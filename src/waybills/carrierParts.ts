import { loadable } from '@/core/loading/loadable'
import type { OrderDetail } from '@/orders/order'

/** How each carrier makes its waybills. Whoever asks a carrier does so through `makeOneWaybill`. */
export interface CarrierPartProps {
  order: OrderDetail
}
/** 1: Rozetka Delivery, 4: Meest through Rozetka. */
export type RozetkaCarrier = 1 | 4

export const rozetkaDeliveryBlock = loadable<CarrierPartProps & { carrier?: RozetkaCarrier }>(
  () => import('./rozetka/RozetkaDeliveryBlock'),
)
export const ukrposhtaWaybillButton = loadable<CarrierPartProps>(() => import('./ukrposhta/UkrposhtaWaybillButton'))
export const meestWaybillButton = loadable<CarrierPartProps>(() => import('./meest/MeestWaybillButton'))
