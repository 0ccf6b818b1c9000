import { type Part, part } from '@/orders/LazyPart'
import type { OrderDetail } from '@/orders/order'

/**
 * How each carrier makes its waybills: `part(() => import('./RozetkaDeliveryBlock'))`. What is `null` is not built yet,
 * and the order card offers only to type the number in. Whoever asks a carrier does so through `makeWaybill`.
 */
export interface CarrierPartProps {
  order: OrderDetail
}
/** 1: Rozetka Delivery, 4: Meest through Rozetka. */
export type RozetkaCarrier = 1 | 4

export const rozetkaDeliveryBlock: Part<CarrierPartProps & { carrier?: RozetkaCarrier }> | null = part(
  () => import('./rozetka/RozetkaDeliveryBlock'),
)
export const ukrposhtaWaybillButton: Part<CarrierPartProps> | null = part(
  () => import('./ukrposhta/UkrposhtaWaybillButton'),
)
export const meestWaybillButton: Part<CarrierPartProps> | null = part(() => import('./meest/MeestWaybillButton'))
export const meestLabelButton: Part<{ orderId: number; compact?: boolean }> | null = part(
  () => import('./meest/MeestLabelButton'),
)
