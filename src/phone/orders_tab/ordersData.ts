import { isOrderNamed, type NamedOrder } from '@/conversations/threadOrder'
import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { patchReads, setRead } from '@/core/api/reads'
import { ofShop, readOnce } from '@/core/api/requests'
import { savePackedBulk } from '@/orders/bulkWrites'
import { type OrderList, type OrderRecord, withRow } from '@/orders/order'
import { orderAddress, refreshOrders } from '@/orders/orderListData'
import { apiGet } from '../api'
import { isSameOrder, mobileOrderKey, type OrderRef } from '../format'
import { PAGE_SIZE, usePagedList } from '../main/usePagedList'
import { withPatch } from '../orderStatus'
import { type OrdersAsked, ordersQuery, searchQuery } from './ordersQuery'

const LIST = '/api/orders/list'

/** Whose orders: without a shop, those of all. */
export interface OrdersScope {
  shopId: number | undefined
  marketplace: string
}

export function useOrderPages({ shopId, marketplace }: OrdersScope, asked: OrdersAsked, isShown: boolean) {
  const addressOf = (page: number) =>
    at(LIST, `marketplace=${marketplace}&page_size=${PAGE_SIZE}&page=${page}${ordersQuery(asked)}`)
  return usePagedList(isShown ? addressOf : null, shopId, mobileOrderKey)
}

/** The orders that «Видати всі чеки» goes over: what the list hides, gets no receipt. */
export const receiptsAddress = (marketplace: string, asked: OrdersAsked) =>
  at(LIST, `marketplace=${marketplace}&page_size=200&page=1${ordersQuery(asked)}`)

/** Never from the offline cache: these orders are about to be written to. Short, since hundreds go into one request. */
export async function readOrderRefs({ shopId, marketplace }: OrdersScope, asked: OrdersAsked) {
  const address = at(LIST, `marketplace=${marketplace}&ids_only=true${ordersQuery(asked)}`)
  const { items, total } = await readOnce(address, { headers: ofShop(shopId) })
  return { items: items.map(({ id, marketplace, shop_id }): OrderRef => ({ id, marketplace, shop_id })), total }
}

const readRowsOf = async (number: string) =>
  (await apiGet(at(LIST, `marketplace=all&period=all&page_size=${PAGE_SIZE}&page=1${searchQuery(number)}`))).items

/** An order as the card expects it from a row: only that tells its status in words, and of a receipt by Rozetka. */
export async function readOrderForCard(id: number | string, shopId?: number): Promise<OrderRecord> {
  const order = await apiGet(orderAddress(id), { shopId })
  const rows = await readRowsOf(order.order_id).catch(() => [])
  const { items } = order
  return {
    ...withRow(
      order,
      rows.find((row) => isSameOrder(row, order)),
    ),
    items_count: items.length,
    preview_images: items.flatMap(({ image_url }) => image_url || []),
  }
}

/** The order of a conversation. Where its number leads to another one, or to none, the list tells which is meant. */
export async function readThreadOrder(thread: NamedOrder): Promise<OrderRecord> {
  const number = String(thread.order_id)
  const asked = readOrderForCard(number)
  const found = await asked.catch((problem) => {
    if (!isRefusal(problem)) throw problem
  })
  if (found && isOrderNamed(found, thread)) return found
  return (await readRowsOf(number)).find((row) => isOrderNamed(row, thread)) ?? asked
}

/** Shows a change at once; the server's own rows follow. */
async function changeLists(change: (list: OrderList) => OrderList) {
  await patchReads(LIST, change)
  void refreshOrders()
}

/** In the lists, and in what a card would begin with when it is opened again. */
export function patchOrderRows(orders: readonly OrderRef[], patch: Partial<OrderRecord>) {
  const keys = new Set(orders.map(mobileOrderKey))
  for (const { id } of orders) void setRead(orderAddress(id), (known) => known && withPatch(known, patch))
  return changeLists((list) => ({
    ...list,
    items: list.items.map((row) => (keys.has(mobileOrderKey(row)) ? withPatch(row, patch) : row)),
  }))
}

export const removeOrderRow = (order: OrderRef) =>
  changeLists((list) => {
    const items = list.items.filter((row) => !isSameOrder(row, order))
    return { ...list, items, total: list.total - (list.items.length - items.length) }
  })

/** Gives how many of them were not packed before. */
export async function packOrders(orders: OrderRef[]): Promise<number> {
  const { changed } = await savePackedBulk(orders)
  await patchOrderRows(orders, { packed: true })
  return changed
}
