import { at } from '@/core/api/contract'
import { writeRecord } from '@/core/api/ownWrites'
import { sendJson } from '@/core/api/requests'
import { fulfillingShopId, type OrderDetail } from './order'
import { type NamedOrder, namedOrder, type OrderId, orderAddress, refreshWithOrders, rereadOrder } from './orderData'
import { checkSeen, PACKING_FACTS } from './seenOrder'

// What is written to one order. The list of orders, which has to be there first, needs none of it.

/** An order, for whoever writes it or needs it as it is. */
export const orderRecord = (id: OrderId) => ({
  key: orderAddress(id),
  read: () => rereadOrder(id),
  refresh: () => refreshWithOrders(),
})
/** `isDone`: whether the order tells that it was done, where only the answer was lost. */
export const writeOrder = <T>(id: OrderId, send: () => Promise<T>, isDone?: (now: OrderDetail) => boolean) =>
  writeRecord(orderRecord(id), { send, isDone })

export const saveRozetkaQuantities = (id: OrderId, items: { purchase_id: number; quantity: number }[]) =>
  writeOrder(id, () => sendJson('POST', at('/api/orders/:id/rozetka-quantities', { id }), { items }))

export const saveRozetkaPayment = (id: OrderId, payment_method_id: number) =>
  writeOrder(id, () => sendJson('PUT', at('/api/orders/:id/rozetka-payment', { id }), { payment_method_id }))

export const taggedOrder = (id: OrderId) => ({
  ...orderRecord(id),
  refresh: () => refreshWithOrders('/api/tags/popular'),
})
export const saveTags = (id: OrderId, tags: string[]) => sendJson('PATCH', at('/api/orders/:id/tags', { id }), { tags })

export const saveFulfillShop = (id: OrderId, shop_id: number) =>
  writeOrder(
    id,
    () => sendJson('PATCH', at('/api/orders/:id/fulfill-shop', { id }), { shop_id }),
    (now) => fulfillingShopId(now) === shop_id,
  )

/** After every unit was scanned into the parcel, which takes its time: the order may be another by then. */
export const packOrder = (seen: OrderDetail) =>
  writeRecord(orderRecord(seen.id), {
    async send(_, now) {
      await checkSeen(PACKING_FACTS, seen, now)
      await sendJson('POST', at('/api/orders/:id/pack', { id: seen.id }))
    },
    isDone: ({ packed_at }) => Boolean(packed_at),
  })

// Returns

/** A returned order also leaves the figures. */
const writeReturn = (id: number, send: () => Promise<unknown>, isDone: (now: OrderDetail) => boolean) =>
  writeRecord({ ...orderRecord(id), refresh: () => refreshWithOrders('/api/kpi', '/api/analytics') }, { send, isDone })

/** A parcel came back: its goods are on the shelf again. */
export const returnToStock = (order: NamedOrder) =>
  writeOrder(
    order.id,
    () => sendJson('POST', at('/api/orders/:id/return-to-stock', namedOrder(order))),
    // Goods that wait for their next parcel are taken off the stock again at once.
    ({ stock_deducted, is_returning }) => !stock_deducted || !is_returning,
  )

const customerReturn = (order: NamedOrder) => at('/api/orders/:id/customer-return', namedOrder(order))
/** `now`: the goods are already in hand. */
export const startCustomerReturn = (
  order: NamedOrder,
  body: { ttn: string | null; reason: string | null; now: boolean },
) =>
  writeReturn(
    order.id,
    () => sendJson('POST', customerReturn(order), body),
    (now) => Boolean(now.customer_return),
  )
export const receiveCustomerReturn = (order: NamedOrder) =>
  writeReturn(
    order.id,
    () => sendJson('POST', at('/api/orders/:id/customer-return/receive', namedOrder(order))),
    // An order whose buyer got other goods instead goes on without the return.
    (now) => now.customer_return?.state !== 'waiting',
  )
export const dropCustomerReturn = (order: NamedOrder) =>
  writeReturn(
    order.id,
    () => sendJson('DELETE', customerReturn(order)),
    (now) => !now.customer_return,
  )
