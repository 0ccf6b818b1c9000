import { type OrderDetail, type OrderRecord, orderFacts } from './order'

type Labelled = Partial<Pick<OrderDetail, 'ttn' | 'delivery_status' | 'ttn_printed'>>

/** The box of a cancelled order may stand among those that the carrier is about to take. */
export function canceledParcelText({ ttn, delivery_status, ttn_printed }: Labelled): string | null {
  if (!ttn || (delivery_status && delivery_status.category !== 'created')) return null
  return ttn_printed
    ? 'Наклейку вже надруковано: вийміть посилку з відправлення й приберіть ТТН.'
    : 'ТТН ще чинна: приберіть її.'
}

/** Once the order is deleted, nothing tells of its box any more. */
export function deletedParcelText(order: OrderRecord): string | null {
  const { isShipped, isRefused } = orderFacts(order)
  const hasLeft = isShipped || isRefused || order.return_state === 'handed_over'
  return order.packed_at && !hasLeft ? 'Посилку вже запаковано: вийміть її з відправлення.' : null
}
