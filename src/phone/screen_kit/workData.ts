import { type Addressed, at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { refreshKeys, useRead } from '@/core/api/reads'
import { deletedParcelText } from '@/orders/canceledParcel'
import { isKeptByBuyer, moneyOfDeleted } from '@/orders/moneyBack'
import type { OrderDetail, OrderRecord } from '@/orders/order'
import { deleteManualOrder, rereadOrder } from '@/orders/orderData'
import { orderAddress, refreshOrders } from '@/orders/orderListData'
import '@/stock/stockContract'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import { apiGet } from '../api'
import { haptic } from '../native'

/** After a lost answer. The offline copy would pass for a fresh one, so the server itself has to answer `probe` first. */
export async function rereadAfter(probe: Addressed<'GET'>, refresh: () => Promise<unknown>) {
  await apiGet(probe, { isFresh: true })
  await refresh()
}

export const useOrderDetail = (id: number) => useRead(orderAddress(id), { dedupingInterval: 0 })
/** The phone's way to its orders, for the guards against a second waybill or receipt. */
export const PHONE_ORDERS = {
  reread: rereadOrder,
  refresh: refreshOrders,
  noOf: ({ id }: Pick<OrderRecord, 'id'>) => `№${id}`,
}

/** Asks first. False when the order is still there, and the user knows why. */
export async function confirmDeleteManualOrder(order: OrderRecord & Partial<OrderDetail>) {
  const { id, shop_id } = order
  haptic(true)
  const goods = isKeptByBuyer(order) ? 'Товар лишиться в покупця.' : 'Списаний товар повернеться на склад.'
  // A list's row doesn't know what was prepaid.
  const known = order.prepaid === undefined ? await rereadOrder(id).catch(() => order) : order
  const told = [`Видалити замовлення №${id}?`, goods, deletedParcelText(known), moneyOfDeleted(known)]
  if (!confirm(told.filter(Boolean).join(' '))) return false
  try {
    await deleteManualOrder(id, shop_id)
    return true
  } catch (problem) {
    alert(`Не вдалось видалити: ${errorText(problem)}`)
    return false
  }
}

export const refreshGoods = () =>
  refreshKeys('/api/master-stock', '/api/batches', '/api/incoming', '/api/manual/products')
export const rereadGoods = () => rereadAfter(at('/api/master-stock', { page_size: 1 }), refreshGoods)

export const useGoodsSearch = (text: string) =>
  useSuggestions(text.trim(), (query) => (query ? at('/api/master-stock', { search: query, page_size: 8 }) : null), {
    revalidateIfStale: true,
  })
