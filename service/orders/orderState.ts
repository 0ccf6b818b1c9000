import { isPickup } from '@/core/vocab/carriers'
import { orderPhase } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { owes } from '@/orders/owes'
import type { OrderFacts } from './orderFacts'
import { collectedFor } from './orderPrice'

// What follows from an order's status together with its money or its parcel.

/** Without a parcel, the buyer fetches the goods and pays for them there. */
export const isFetched = (order: OrderFacts): boolean => !order.ttn && (isPickup(order) || orderPhase(order) === 'done')

/** The carrier has handed it over and brought less than the buyer owed. */
export const isCollectedShort = (order: OrderFacts) =>
  isCashOnDelivery(order.payment_option_name) &&
  order.payment_status === 'unpaid' &&
  order.parcel?.category === 'delivered'
/** Rozetka issues the receipt as it takes the money. */
export const isReceiptedThere = ({ has_fiscal_external, payment_status }: OrderFacts) =>
  has_fiscal_external && payment_status !== 'unpaid'

/** Records never change: a tile counts many thousands at each look. */
const known = new WeakMap<OrderFacts, ReturnType<typeof owes>>()
/** The client's answer, of an order as it is stored; whoever needs the doubt tells what waits to be credited. */
export function owedFor(order: OrderFacts & Pick<OrderDetail, 'uncredited'>) {
  const owed =
    known.get(order) ??
    owes({
      ...order,
      delivery_status: order.parcel,
      collected_on_delivery: collectedFor(order),
      collected_short: isCollectedShort(order),
    })
  known.set(order, owed)
  return owed
}
