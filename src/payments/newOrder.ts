import { at, type BodyFor } from '@/core/api/contract'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { formatUah } from '@/core/format'
import { canSeePage } from '@/core/rights'
import type { OrderRecord } from '@/orders/order'
import { type Making, untilLongestLook } from './useMadeOnce'

export type NewOrder = BodyFor<'POST', '/api/manual/orders'>

export async function readNewestOrders(shopId: number | undefined): Promise<OrderRecord[]> {
  // Asking would only bring a notice of the missing right with every sale.
  if (!canSeePage('orders')) throw new Error('The orders are closed to this person')
  const init = { headers: ofShop(shopId), signal: untilLongestLook() }
  return (await readOnce(at('/api/orders/list', 'marketplace=all&days=2&page=1&page_size=30'), init)).items
}

/** Whether an order looks as this one would. A server may leave the pieces out, and round the last kopeck the other way. */
export function isOrderOf({ items_qty, amount_total }: OrderRecord, { items, discount = 0 }: NewOrder): boolean {
  const pieces = items.reduce((sum, { qty }) => sum + qty, 0)
  const total = items.reduce((sum, { qty, price }) => sum + qty * price, -discount)
  return (!items_qty || items_qty === pieces) && Math.abs(amount_total - total) < 0.015
}

/** How a new order is looked for when its answer gets lost. */
export const AMONG_ORDERS = {
  readNewest: ({ shop_id }: NewOrder) => readNewestOrders(shop_id),
  isMade: isOrderOf,
  nameOf: ({ id, amount_total }: OrderRecord) => `#${id} · ${formatUah(amount_total)}`,
  missingText: 'Відповідь сервера не дійшла, і серед замовлень цього продажу немає. Спробуйте ще раз.',
}

/** For whoever needs no more than to know that it is made. */
export const newOrder = (body: NewOrder): Making<NewOrder, OrderRecord, object> => ({
  ...AMONG_ORDERS,
  body,
  before: AMONG_ORDERS.readNewest(body).catch(() => null),
  send: () => sendJson('POST', '/api/manual/orders', body),
  fromRecord: (order) => order,
})
