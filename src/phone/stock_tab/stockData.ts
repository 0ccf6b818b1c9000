import { at } from '@/core/api/contract'
import { isUnanswered } from '@/core/api/failures'
import { rereadKeys } from '@/core/api/freshReads'
import { patchReads, refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { withQty } from '@/stock/stock'
import '@/stock/stockContract'
import { tellKeptCards } from '@/stock/tellKeptCards'
import { PAGE_SIZE, usePagedList } from '../main/usePagedList'
import { searchQuery } from '../orders_tab/ordersQuery'
import type { StockView } from './useStockView'

const LIST = '/api/master-stock'

export function useStockPages(shopId: number | undefined, asked: StockView['asked']) {
  const query = [
    searchQuery(asked.search),
    asked.category && `&category=${encodeURIComponent(asked.category)}`,
    // Who searches for goods wants to see them, whatever he has hidden long ago.
    asked.hideZero && !asked.search ? '&hide_zero=true' : '',
    asked.hideBlocked && !asked.search ? '&hide_blocked=true' : '',
  ].join('')
  const addressOf = (page: number) => at(LIST, `page_size=${PAGE_SIZE}&page=${page}&filter=${asked.filter}${query}`)
  return usePagedList(addressOf, shopId, (row) => row.sku)
}

export const refreshStock = () => refreshKeys(`${LIST}?`)
export const rereadStock = () => rereadKeys(`${LIST}?`)

const showQty = (sku: string, change: (known: number) => number) =>
  patchReads(LIST, (list) => ({
    ...list,
    items: list.items.map((row) => (row.sku === sku ? withQty(row, change(row.qty ?? 0)) : row)),
  }))
/** Before the rows are read again. */
export const showMovedQty = (sku: string, delta: number) => showQty(sku, (qty) => Math.max(0, qty + delta))

/**
 * The row shows it at once, and goes back when it fails. The list is not read again: one that hides empty rows would drop
 * this one with its last piece, and the next goods would move up under a finger that still taps "−".
 */
export async function adjustStock(sku: string, delta: number) {
  const note = `${delta > 0 ? '+' : ''}${delta} коригування (моб.)`
  await showMovedQty(sku, delta)
  try {
    const result = await sendJson('POST', '/api/master-stock/delta', { sku, delta, source: 'manual_topup', note })
    const { new_qty } = result
    tellKeptCards(result)
    if (typeof new_qty === 'number') await showQty(sku, () => new_qty)
  } catch (problem) {
    await showMovedQty(sku, -delta)
    // The list may have been read anew meanwhile: then the step back was one too many.
    if (!isUnanswered(problem)) void refreshStock()
    throw problem
  }
}
