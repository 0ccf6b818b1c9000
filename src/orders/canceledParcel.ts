import type { OrderDetail } from './order'

type Labelled = Partial<Pick<OrderDetail, 'ttn' | 'delivery_status' | 'ttn_printed'>>

/** The box of a cancelled order may stand among those that the carrier is about to take. */
export function canceledParcelText({ ttn, delivery_status, ttn_printed }: Labelled): string | null {
  if (!ttn || (delivery_status && delivery_status.category !== 'created')) return null
  return ttn_printed
    ? 'Наклейку вже надруковано: вийміть посилку з відправлення й приберіть ТТН.'
    : 'ТТН ще чинна: приберіть її.'
}
