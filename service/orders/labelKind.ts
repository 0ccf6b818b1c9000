import { canPrintLabel, hasMeestLabel, isRozetkaWaybill } from '@/orders/order'
import type { PickOrderRecord } from '@/orders/pickList'
import type { OrderFacts } from './orderFacts'

function printKind(order: OrderFacts): PickOrderRecord['print'] {
  if (!order.ttn) return ''
  if (order.raw.ukrposhta_state?.uuid) return 'up'
  if (hasMeestLabel(order.raw, order.ttn)) return 'meest'
  if (!canPrintLabel(order)) return ''
  return isRozetkaWaybill(order) ? 'rd' : 'np'
}

/** Who prints the label of the order's waybill. */
export const labelOf = (order: OrderFacts): Pick<PickOrderRecord, 'id' | 'ttn' | 'print' | 'up_uuid'> => ({
  id: order.id,
  ttn: order.ttn,
  print: printKind(order),
  ...(order.raw.ukrposhta_state?.uuid ? { up_uuid: order.raw.ukrposhta_state.uuid } : {}),
})
