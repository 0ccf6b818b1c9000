import { orderNoLabel } from '@/core/format'
import { orderStage } from '@/core/vocab/orderPhases'
import { type OrderDetail, orderFacts } from '@/orders/order'
import { type ParcelDoubt, parcelDoubts } from '@/orders/parcelDoubts'
import { hasAskedToCancel } from '../automations/conditions'
import { DAY, later } from '../core/days'
import type { Store } from '../core/facts'
import { uncreditedFor, uncreditedOf } from '../shops/bankFacts'
import { type OrderFacts, takenAt } from './orderFacts'
import { ordersOfBuyer } from './orderIndex'
import { shownNumber } from './orderNumbers'

const goodsOf = ({ lines }: OrderFacts) =>
  lines
    .map(({ sku, channel_sku, name, quantity }) => `${sku || channel_sku || name} ${quantity}`)
    .toSorted()
    .join()

/** Who hears nothing for hours orders once more. Of two alike the later one is doubted, or neither would be sent by itself. */
function twinOf(store: Store, order: OrderFacts): OrderFacts | undefined {
  // Whoever writes one down has been asked then.
  if (order.entered_by) return undefined
  const since = later(order.date_created, -DAY)
  return ordersOfBuyer(store, order.customer_id ?? 0).find((one) => {
    const { isDelivered, isUnsold } = orderFacts({ ...one, delivery_status: one.parcel })
    const isEarlier = one.date_created >= since && one.date_created <= order.date_created && one.id < order.id
    // Of several presents each is paid, and goes to somebody else.
    const isMeant = order.payment_status === 'paid' && one.delivery_address !== order.delivery_address
    // Who had his goods already wants more of them.
    const isReordered = isDelivered && takenAt(one) <= order.date_created
    return isEarlier && !isReordered && !isUnsold && !isMeant && goodsOf(one) === goodsOf(order)
  })
}

/** What the order itself doesn't tell whoever is about to send it, or to ask for its money. */
export function toldBeside(
  store: Store,
  order: OrderFacts,
): Pick<OrderDetail, 'asks_to_cancel' | 'twin_no' | 'uncredited' | 'uncredited_at'> {
  const uncredited = uncreditedFor(store, order) || undefined
  const [waiting] = uncreditedOf(store, order)
  const money = { uncredited, uncredited_at: waiting && { shop_id: waiting.shop_id, provider: waiting.provider } }
  if (!['new', 'working'].includes(orderStage(order))) return money
  const twin = order.ttn ? undefined : twinOf(store, order)
  return {
    ...money,
    asks_to_cancel: hasAskedToCancel(store, order),
    twin_no: twin && orderNoLabel({ ...twin, local_no: shownNumber(store, twin) }),
  }
}

export const doubtsOf = (store: Store, order: OrderFacts): ParcelDoubt[] =>
  parcelDoubts({ ...order, delivery_status: order.parcel, ...toldBeside(store, order) })
