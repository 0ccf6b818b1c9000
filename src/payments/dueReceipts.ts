import { useRead } from '@/core/api/reads'
import { ofShop, readOnce } from '@/core/api/requests'
import { MINUTE } from '@/core/durations'
import { useShops } from '@/core/shop'
import { isReceiptDue } from '@/orders/order'
import type { OrdersAddress } from '@/orders/ordersContract'

// Some of the orders that wait for a receipt need a look first, and a server may count others among them than we do. So
// whoever issues them all goes by the orders themselves, and so does his button.

/** How many receipts one run over this page would ask for; further pages wait for the next one. */
export function useDueReceipts(listUrl: OrdersAddress, shopId?: number) {
  const { shops } = useShops()
  const { data } = useRead(listUrl, { shopId, refreshInterval: MINUTE, dedupingInterval: 0 })
  const due = shops && data?.items.filter((order) => isReceiptDue(order, shops))
  return { count: due?.length ?? 0, hasFurtherPages: data !== undefined && data.total > data.items.length }
}

export async function readDueReceipts(listUrl: OrdersAddress, shopId?: number) {
  const [{ items }, { shops }] = await Promise.all([
    readOnce(listUrl, { headers: ofShop(shopId) }),
    readOnce('/api/shops'),
  ])
  return items.filter((order) => isReceiptDue(order, shops))
}
