import { at } from '@/core/api/contract'
import { isUnanswered } from '@/core/api/failures'
import { patchReads, refreshKeys, rereadKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '@/stock/stockContract'

import { PAGE_SIZE, usePagedList } from '../main/usePagedList'
import { searchQuery } from '../orders_tab/ordersQuery'
import type { StockView } from './useStockView'

const LIST = '/api/master-stock'

export function useStockPages(shopId: number | undefined, asked: StockView['asked']) {
  const query = [
    searchQuery(asked.search),
    asked.category && `&category=${encodeURIComponent(asked.category)}`,
    asked.hideZero ? '&hide_zero=true' : '',
    asked.hideBlocked ? '&hide_blocked=true' : '',
  ].join('')
  const addressOf = (page: number) => at(LIST, `page_size=${PAGE_SIZE}&page=${page}&filter=${asked.filter}${query}`)
  return usePagedList(addressOf, shopId, (row) => row.sku)
}

export const refreshStock = () => refreshKeys(`${LIST}?`)
export const rereadStock = () => rereadKeys(`${LIST}?`)

/** Before the rows are read again. */
export const showMovedQty = (sku: string, delta: number) =>
  patchReads(LIST, (list) => ({
    ...list,
    items: list.items.map((row) => (row.sku === sku ? { ...row, qty: Math.max(0, (row.qty ?? 0) + delta) } : row)),
  }))

/** The row shows it at once, and goes back when it fails. */
export async function adjustStock(sku: string, delta: number) {
  const note = `${delta > 0 ? '+' : ''}${delta} коригування (моб.)`
  await showMovedQty(sku, delta)
  try {
    await sendJson('POST', '/api/master-stock/delta', { sku, delta, source: 'manual_topup', note })
  } catch (problem) {
    await showMovedQty(sku, -delta)
    // The list may have been read anew meanwhile: then the step back was one too many.
    if (!isUnanswered(problem)) void refreshStock()
    throw problem
  }
  void refreshStock()
}
