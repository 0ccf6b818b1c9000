import { errorText } from '@/core/api/failures'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { ofShop, sendJson } from '@/core/api/requests'
import type { OrderDetail, OrderRecord } from '@/orders/order'
import { type OrderSource, untilLongestAnswer } from '@/orders/paidRequest'
import type { ScannedGoods } from '@/stock/intake'
import type { MasterStockRecord } from '@/stock/stock'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import type { NpSenderSettings } from '@/waybills/npSender'
import { apiGet } from '../api'
import { haptic } from '../native'
import { refreshOrders } from '../orders_tab/ordersData'

export const inQuery = encodeURIComponent

/** After a lost answer. The offline copy would pass for a fresh one, so the server itself has to answer `probe` first. */
export async function rereadAfter(probe: string, refresh: () => Promise<unknown>) {
  await apiGet(probe, { isFresh: true })
  await refresh()
}

export const orderAddress = (id: number) => `/api/orders/${id}`
export const useOrderDetail = (id: number) => useRead<OrderDetail>(orderAddress(id), { dedupingInterval: 0 })

export async function rereadOrder(id: number): Promise<OrderDetail> {
  const order = await apiGet<OrderDetail>(orderAddress(id), { isFresh: true })
  await setRead(orderAddress(id), order)
  return order
}
/** The phone's way to its orders, for the guards against a second waybill or receipt. */
export const PHONE_ORDERS: OrderSource = { reread: rereadOrder, refresh: refreshOrders }

/** Asks a carrier. Orders are read anew also after a failure: the answer alone may be lost. */
export async function sendWaybill<T>(address: string, body: object, shopId?: number) {
  try {
    return await sendJson<Partial<T>>('POST', address, body, { headers: ofShop(shopId), signal: untilLongestAnswer() })
  } finally {
    void refreshOrders()
  }
}

export const useSenderSettings = (shopId: number | null) =>
  useRead<NpSenderSettings>(shopId ? `/api/np/settings?shop_id=${shopId}` : null)

/** Asks first. False when the order is still there, and the user knows why. */
export async function confirmDeleteManualOrder({ id, shop_id }: Pick<OrderRecord, 'id' | 'shop_id'>): Promise<boolean> {
  haptic(true)
  if (!confirm(`Видалити замовлення №${id}? Списаний товар повернеться на склад.`)) return false
  try {
    await sendJson('DELETE', `/api/manual/orders/${id}${shop_id ? `?shop_id=${shop_id}` : ''}`)
    void refreshKeys('/api/orders/list', '/api/orders/summary', '/api/master-stock')
    return true
  } catch (problem) {
    alert(`Не вдалось видалити: ${errorText(problem)}`)
    return false
  }
}

export const refreshGoods = () =>
  refreshKeys('/api/master-stock', '/api/batches', '/api/incoming', '/api/manual/products')
export const rereadGoods = () => rereadAfter('/api/master-stock?page_size=1', refreshGoods)

export const useGoodsSearch = (text: string) =>
  useSuggestions<MasterStockRecord>(text.trim(), (query) =>
    query ? `/api/master-stock?search=${inQuery(query)}&page_size=8` : null,
  )

export const resolveCode = (code: string) =>
  apiGet<({ found: true } & ScannedGoods) | { found: false }>(`/api/scan/resolve?code=${inQuery(code)}`)

export const findThread = async (orderId: number) =>
  (await apiGet<{ thread_id?: number | null }>(`/api/chats/find-by-order/${orderId}`, { isFresh: true })).thread_id ??
  null
