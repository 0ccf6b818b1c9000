import { fulfillingShopId, type OrderRecord } from '@/orders/order'
import { useNpSettings } from './waybillData'

/** Asks for the sender's addresses while the order itself is on its way, so that the block appears whole. */
export default function WaybillAhead({ row }: { row: OrderRecord }) {
  useNpSettings(row.ttn || row.marketplace === 'rozetka' ? null : fulfillingShopId(row))
  return null
}
