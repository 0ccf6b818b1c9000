import { entryOf } from '@/core/collections'
import { dotted, fullName, orderNoLabel } from '@/core/format'
import { parseServerDate } from '@/core/time'
import { deliveryLabel } from '@/core/vocab/delivery'
import type { DeliveryStatusRecord, OrderRecord } from '@/orders/order'
import { DELIVERY_COLOURS } from '../vocab'

type Buyer = Pick<OrderRecord, 'client_first_name' | 'client_last_name'>

export const buyerOf = ({ client_first_name, client_last_name }: Buyer) => fullName(client_first_name, client_last_name)

/** What the desk calls the order, where that is another number than the phone's own. */
export function ownNumber(order: Pick<OrderRecord, 'id' | 'order_id' | 'local_no'>) {
  const label = orderNoLabel(order)
  return label === `#${order.id}` ? null : label
}

/** Alerts, tasks and buyers call the order by its channel's number, also where the seller numbers them himself. */
export const allNumbers = ({ id, order_id, local_no }: Pick<OrderRecord, 'id' | 'order_id' | 'local_no'>) =>
  dotted(local_no && `№${local_no}`, `№${id}`, order_id && order_id !== String(id) && `#${order_id}`)

export const firstPicture = ({ preview_images }: Pick<OrderRecord, 'preview_images'>) => preview_images?.find(Boolean)

export const fullDate = (time: string | null | undefined) => parseServerDate(time)?.toLocaleDateString('uk-UA')

/** How a parcel's state is called and coloured; nothing while it has none. */
export function deliveryLook(status: DeliveryStatusRecord | null) {
  if (!status?.category) return null
  const { label, colour } = deliveryLabel(status.category)
  return { colour: entryOf(DELIVERY_COLOURS, status.category) ?? colour, label: status.label || label }
}

export const toneOfSum = (sum: number) => (sum > 0 ? 'green' : sum < 0 ? 'red' : undefined)
