import type { OrderDetail } from './order'

type Labelled = Partial<Pick<OrderDetail, 'ttn' | 'delivery_status' | 'return_state' | 'ttn_printed' | 'packed_at'>>

const hasLeft = ({ delivery_status, return_state }: Labelled) =>
  return_state === 'handed_over' || (delivery_status?.category ?? 'created') !== 'created'

/** The box of a cancelled order may stand among those that the carrier is about to take. */
export function canceledParcelText(order: Labelled): string | null {
  if (!order.ttn || hasLeft(order)) return null
  return order.ttn_printed
    ? 'Наклейку вже надруковано: вийміть посилку з відправлення й приберіть ТТН.'
    : 'ТТН ще чинна: приберіть її.'
}

/** Once the order is deleted, nothing tells of its box any more. */
export const deletedParcelText = (order: Labelled): string | null =>
  order.packed_at && !hasLeft(order) ? 'Посилку вже запаковано: вийміть її з відправлення.' : null
