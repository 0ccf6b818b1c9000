import type { OrderRecord } from '@/orders/order'
import { useNpSettings } from './waybillData'

/** Asks for the sender's addresses while the order itself is on its way, so that the block appears whole. */
export default function WaybillAhead({ row: { ttn, marketplace, shop_id } }: { row: OrderRecord }) {
  useNpSettings(ttn || marketplace === 'rozetka' ? null : shop_id)
  return null
}
