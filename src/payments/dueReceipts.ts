import { useState } from 'react'
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { ofShop, readOnce } from '@/core/api/requests'
import { MINUTE } from '@/core/durations'
import { useShops } from '@/core/shop'
import type { OrdersAddress } from '@/orders/ordersContract'
import { isReceiptDue, sumAndOldest } from './receipts'

// Some of the orders that wait for a receipt need a look first, and a server may count others among them than we do. So
// whoever issues them all goes by the orders themselves, and so does his button.

function pageOf(listUrl: OrdersAddress, page: number): OrdersAddress {
  if (page === 1) return listUrl
  const query = new URLSearchParams(listUrl.split('?')[1])
  query.set('page', String(page))
  return at('/api/orders/list', query.toString())
}

/**
 * How many receipts one run would ask for, and the page of the list that it is to go over: the first with any. Those that
 * are no concern of ours wait for good, and may fill whole pages before it.
 */
export function useDueReceipts(listUrl: OrdersAddress, shopId?: number) {
  const { shops } = useShops()
  const [passed, setPassed] = useState({ listUrl, pages: 0, orders: 0 })
  const { pages, orders } = passed.listUrl === listUrl ? passed : { pages: 0, orders: 0 }
  const pageUrl = pageOf(listUrl, pages + 1)
  const { data } = useRead(pageUrl, { shopId, refreshInterval: MINUTE, dedupingInterval: 0 })
  const due = shops && data?.items.filter((order) => isReceiptDue(order, shops))
  const seen = orders + (data?.items.length ?? 0)
  const hasFurtherPages = data !== undefined && seen > orders && data.total > seen
  if (due?.length === 0 && hasFurtherPages) setPassed({ listUrl, pages: pages + 1, orders: seen })
  return { pageUrl, count: due?.length ?? 0, told: sumAndOldest(due ?? []), hasFurtherPages }
}

export async function readDueReceipts(listUrl: OrdersAddress, shopId?: number) {
  const [{ items }, { shops }] = await Promise.all([
    readOnce(listUrl, { headers: ofShop(shopId) }),
    readOnce('/api/shops'),
  ])
  return items.filter((order) => isReceiptDue(order, shops))
}
