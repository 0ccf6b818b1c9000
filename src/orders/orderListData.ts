import { useEffect, useRef } from 'react'
import { at } from '@/core/api/contract'
import { patchReads, refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { MINUTE } from '@/core/durations'
import { writeText } from '@/core/storage'
import { LiveSet } from './list/selection'
import {
  type KnownOrderRef,
  type OrderRecord,
  type OrdersSavedView,
  type OrdersViewFilters,
  RECEIPT_DAYS,
} from './order'
import './ordersContract'

// What the list of orders needs from the first moment on, and no more: all of it is in the first load.

export type OrderId = number | string

const EMPTY: never[] = []
const inQuery = encodeURIComponent
// Writes refresh what they change after a failure too: only their answer may have been lost.

/** Rows that have left their list, and stand in the table until the hand there has gone; as they are now. */
export const leftRows = new LiveSet<OrderRecord>()

/** Orders, the stock that a change of one reserves or puts back, the tasks that it ends, and what else has changed. */
export const refreshWithOrders = (...others: string[]) =>
  refreshKeys('/api/orders', '/api/master-stock', '/api/tasks', ...others)
export const refreshOrders = () => void refreshWithOrders()

const listAddress = (query: string) => at('/api/orders/list', query)

export function useOrderList(query: string, isSyncing: boolean) {
  return useRead(listAddress(query), { refreshInterval: isSyncing ? 2_000 : 20_000 })
}
/** Next time the start page asks for this list before any code is there. */
export const rememberFirstList = (marketplace: string, query: string) =>
  writeText(`kx_first_list:${marketplace}`, listAddress(query))
/** Shows a change in the lists and on the card before the server's next answer brings it. */
function showOrderChange(
  { id, marketplace, shop_id }: Pick<OrderRecord, 'id' | 'marketplace' | 'shop_id'>,
  change: Partial<OrderRecord>,
) {
  setRead(orderAddress(id), (known) => known && { ...known, ...change })
  const changed = (row: OrderRecord) =>
    row.id === id && row.marketplace === marketplace && row.shop_id === shop_id ? { ...row, ...change } : row
  leftRows.set([...leftRows.current()].map(changed))
  return patchReads('/api/orders/list', (list) => ({ ...list, items: list.items.map(changed) }))
}
/** Labels of these waybills came out of a printer. */
export async function showLabelsPrinted(ttns: ReadonlySet<string>) {
  await patchReads('/api/orders/list', (list) => ({
    ...list,
    items: list.items.map((row) => (ttns.has(row.ttn) ? { ...row, ttn_printed: true } : row)),
  }))
  refreshOrders()
}
export const refreshOrderList = () => refreshKeys('/api/orders/list', '/api/orders/summary')

/** `period`: "all" or a range "r:<from>:<to>"; the preset periods go by `days`. */
export function useOrderSummary(
  marketplace: string,
  period: string,
  days: number,
  isSyncing: boolean,
  isWanted: boolean,
) {
  const span = period === 'all' || period.startsWith('r:') ? { period } : { days }
  return useRead(isWanted ? at('/api/orders/summary', { marketplace, ...span }) : null, {
    refreshInterval: isSyncing ? 2_000 : 30_000,
  })
}

export const receiptSpanText = (period: string, days: number) =>
  days > RECEIPT_DAYS && !period.startsWith('r:') ? `за ${RECEIPT_DAYS} днів` : ''

export function useAwaitingReceipts(marketplace: string, period: string, days: number, isWanted: boolean): number {
  const address = at('/api/orders/list', {
    marketplace,
    days: Math.min(days, RECEIPT_DAYS),
    period: period.startsWith('r:') && period,
    page: 1,
    page_size: 1,
    awaiting_fiscal: true,
  })
  const { data } = useRead(isWanted ? address : null, { refreshInterval: MINUTE })
  return data?.total ?? 0
}

/** Short references of every order of a query, up to the server's cap. `query` is without page and page size. */
export const readOrderRefs = (query: string): Promise<{ items: KnownOrderRef[]; total: number }> =>
  readOnce(listAddress(`${query}&ids_only=true`))

/** Days alone are counted back from today: a range that the user has chosen goes along as it is. */
export function ordersExportAddress(
  marketplace: string,
  period: string,
  days: number,
  status: string,
  search: string,
): string {
  const filters = [
    period.startsWith('r:') && `&period=${inQuery(period)}`,
    status && status !== 'all' && `&status=${inQuery(status)}`,
    search && `&search=${inQuery(search)}`,
  ]
  return `/api/export/orders?marketplace=${inQuery(marketplace)}&days=${days}${filters.filter(Boolean).join('')}`
}

const viewsAddress = (marketplace: string) => at('/api/orders/saved-views', { marketplace })
export function useSavedViews(marketplace: string, isWanted = true): OrdersSavedView[] {
  return useRead(isWanted ? viewsAddress(marketplace) : null).data?.views ?? EMPTY
}
const refreshViews = () => void refreshKeys('/api/orders/saved-views')
export const saveView = (marketplace: string, name: string, filters: OrdersViewFilters) =>
  sendJson('POST', '/api/orders/saved-views', { marketplace, name, filters }).finally(refreshViews)
export function deleteView(marketplace: string, id: number) {
  setRead(viewsAddress(marketplace), (known) => known && { views: known.views.filter((view) => view.id !== id) })
  return sendJson('DELETE', at('/api/orders/saved-views/:id', { id })).finally(refreshViews)
}

export const orderAddress = (id: OrderId) => at('/api/orders/:id', { id })

/**
 * The mark shows at once; a refusal takes it back. By default the list is not read again: where it shows unpacked orders
 * only, the next one would move up under a packer's next press.
 */
export async function savePacked(order: OrderRecord, isPacked: boolean, refresh?: () => Promise<unknown>) {
  const { packed, packed_at } = order
  const show = () =>
    showOrderChange(order, { packed: isPacked, packed_at: isPacked ? packed_at || new Date().toISOString() : null })
  show()
  try {
    const { writePacked } = await import('./orderWrites')
    await writePacked(order, isPacked, show, refresh)
    show() // a poll that is on its way may not know of it yet
  } catch (problem) {
    showOrderChange(order, { packed, packed_at })
    throw problem
  }
}
export const CRM_STATUSES = '/api/order-crm-statuses'
export function useCrmStatuses(isWanted = true) {
  const { data, error, mutate } = useRead(isWanted ? CRM_STATUSES : null, {
    dedupingInterval: 30_000,
    // An order with a status that a colleague has just made would look as if it had none.
    refreshInterval: MINUTE,
  })
  return { statuses: data?.items ?? EMPTY, isKnown: Boolean(data), error, mutate }
}
/** Incoming bank payments that wait to be matched with their orders. */
export const useBankPendingCount = (isWanted: boolean): number =>
  useRead(isWanted ? '/api/mono/pending-count' : null, { refreshInterval: MINUTE }).data?.count ?? 0

type TextsOf = Pick<OrderRecord, 'status' | 'ttn' | 'payment_status'>
/** What the texts of an order are made of. */
export const textFacts = ({ status, ttn, payment_status }: TextsOf) => [status, ttn, payment_status].join('|')
export const viberTextKey = ({ marketplace, id }: Pick<OrderRecord, 'marketplace' | 'id'>) => `${marketplace}:${id}`
/** Message texts of a page of orders, by `viberTextKey`; they are read again when an order is another by now. */
export function useViberTexts(orders: readonly OrderRecord[]) {
  const ids = orders.map(viberTextKey).join(',')
  const facts = orders.map(textFacts).join()
  const { data, mutate } = useRead(ids ? at('/api/orders/viber-texts', { ids }) : null, { dedupingInterval: 30_000 })
  const last = useRef({ ids, facts })
  useEffect(() => {
    if (last.current.ids === ids && last.current.facts !== facts) void mutate()
    last.current = { ids, facts }
  }, [ids, facts, mutate])
  return data?.items
}
