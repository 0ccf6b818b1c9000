import type { MayBeOff } from '@/core/api/contract'
import { DAY } from '@/core/durations'
import type { OrdersFilterHandoff } from '@/core/events'
import { periodLabel } from '@/core/format'
import { queryOf } from '@/core/query'
import { kyivToday } from '@/core/time'
import { statusFilterOptions } from '@/core/vocab/orderStatuses'
import { type CustomStatusRecord, type OrdersSavedView, type OrdersViewFilters, RECEIPT_DAYS } from '../order'
import type { OrdersQuery } from '../ordersContract'

const ATTENTION_KEYS = ['risky_buyer', 'no_ttn', 'unpaid'] as const
export type Attention = (typeof ATTENTION_KEYS)[number]
export type PackedFilter = 'all' | 'yes' | 'no'
export const PACKED_CHOICES: readonly (readonly [PackedFilter, string])[] = [
  ['all', 'Усі'],
  ['yes', 'Так'],
  ['no', 'Ні'],
]
/** Filters that stand in the table's own header; empty is off. `date`: "YYYY-MM-DD:YYYY-MM-DD". */
export type ColumnFilterKey = 'payment' | 'ttn' | 'market' | 'date'
type ColumnFilters = Partial<Record<ColumnFilterKey, string>>

export const PAGE_SIZES = [50, 100, 200] as const
export type PageSize = (typeof PAGE_SIZES)[number]

/** Everything that decides which orders the list shows. */
export interface OrderFilters {
  /** "all", a status tab, a code or codes with commas. */
  status: string
  delivery: string
  crmStatus: number | null
  columns: ColumnFilters
  awaitingFiscal: boolean
  returnsOnly: boolean
  attention: Attention | ''
  /** As typed. */
  search: string
  packed: PackedFilter
  /** "30d", "all" or "r:<from>:<to>". */
  period: string
  page: number
  pageSize: PageSize
}

const NO_FILTERS = {
  status: 'all',
  delivery: 'all',
  crmStatus: null,
  columns: {},
  awaitingFiscal: false,
  returnsOnly: false,
  attention: '',
  search: '',
  packed: 'all',
} as const satisfies Partial<OrderFilters>

export function startFilters(period: string | null, pageSize: string | null): OrderFilters {
  return {
    ...NO_FILTERS,
    period: period || '30d',
    page: 1,
    pageSize: PAGE_SIZES.find((size) => String(size) === pageSize) ?? 50,
  }
}

/** Other filters give other orders: back to the first page. */
export const changed = (filters: OrderFilters, change: Partial<OrderFilters>): OrderFilters => ({
  ...filters,
  ...change,
  page: 1,
})

export const chooseStatus = (filters: OrderFilters, status: string) => changed(filters, { status, attention: '' })

/** A search looks among all orders: what would hide the one sought goes off, and stays off when the text is deleted. */
export function searchFor(filters: OrderFilters, search: string): OrderFilters {
  if (!search.trim()) return changed(filters, { search })
  const { status, delivery, crmStatus, awaitingFiscal, returnsOnly } = NO_FILTERS
  return changed(filters, { search, status, delivery, crmStatus, awaitingFiscal, returnsOnly })
}

/** What has a number on it shows just the orders that it has counted. Off by a second click, which leaves what was chosen since. */
export const toggleAttention = (filters: OrderFilters, key: Attention) =>
  changed(filters, filters.attention === key ? { attention: '', status: 'all' } : { ...NO_FILTERS, attention: key })
export function toggleCounted(filters: OrderFilters, key: 'awaitingFiscal' | 'returnsOnly') {
  // The chosen delivery doesn't count while receipts are awaited, and comes back afterwards.
  const delivery = key === 'awaitingFiscal' ? filters.delivery : NO_FILTERS.delivery
  return changed(filters, filters[key] ? { [key]: false } : { ...NO_FILTERS, delivery, [key]: true })
}

/** The filters of the table's columns count where the table shows them. */
export const shownFilters = (filters: OrderFilters, hasTable: boolean): OrderFilters =>
  hasTable ? filters : { ...filters, columns: NO_FILTERS.columns }

export function setColumnFilter(filters: OrderFilters, key: ColumnFilterKey | 'status', value: string): OrderFilters {
  if (key === 'status') return chooseStatus(filters, value || 'all')
  return changed(filters, { columns: { ...filters.columns, [key]: value } })
}

export const resetFilters = (filters: OrderFilters) => changed(filters, NO_FILTERS)
export const searchAll = (filters: OrderFilters) => changed(filters, { ...NO_FILTERS, search: filters.search })

/** Another screen asks for certain orders. */
export function takeHandoff(filters: OrderFilters, wanted: OrdersFilterHandoff): OrderFilters {
  return changed(filters, {
    ...NO_FILTERS,
    status: wanted.status || 'all',
    delivery: wanted.delivery || 'all',
    awaitingFiscal: Boolean(wanted.awaitingFiscal),
    attention: ATTENTION_KEYS.find((key) => key === wanted.attention) ?? '',
    period: isOver(filters.period) ? '30d' : filters.period,
  })
}
/** Days of the past: what waits now is not among their orders. */
const isOver = (period: string) => period.startsWith('r:') && (period.split(':')[2] ?? '') < kyivToday()

/** The account's default tab; codes of Prom alone mean nothing on other marketplaces. */
export function takeDefaultTab(filters: OrderFilters, tab: unknown, marketplace: string): OrderFilters {
  if (typeof tab !== 'string' || !tab) return filters
  const isOfProm = tab === 'received' || tab.startsWith('custom-')
  if (isOfProm && marketplace !== 'all' && marketplace !== 'prom') return filters
  // Among all marketplaces the same orders stand under another tab.
  return changed(filters, { status: tab === 'received' && marketplace === 'all' ? 'processing' : tab })
}

const isOn = (value: unknown) => Boolean(value) && value !== 'all'

/** Filters that a saved view, or the hint to save one, takes for a choice. */
export function hasToolbarFilter(filters: OrderFilters): boolean {
  const { status, delivery, packed, crmStatus, awaitingFiscal, returnsOnly, search } = filters
  return [status, delivery, packed, crmStatus, awaitingFiscal, returnsOnly, search.trim()].some(isOn)
}
export const hasFilter = (filters: OrderFilters): boolean =>
  hasToolbarFilter(filters) || Boolean(filters.attention) || Object.values(filters.columns).some(Boolean)

/** How many of the filters that a phone hides in its sheet are on. */
export function hiddenFilterCount(filters: OrderFilters): number {
  const { delivery, packed, crmStatus, awaitingFiscal, returnsOnly, attention } = filters
  return [delivery, packed, crmStatus, awaitingFiscal, returnsOnly, attention === 'risky_buyer'].filter(isOn).length
}

// The query ----------------------------------------------------------------------------------------------------------

const LONGEST = 9999

export function periodDays(period: string): number {
  if (period === 'all') return LONGEST
  const [kind, from, to] = period.split(':')
  const days =
    kind === 'r' ? Math.round((Date.parse(to ?? '') - Date.parse(from ?? '')) / DAY) + 1 : Number.parseInt(period, 10)
  if (Number.isNaN(days) || (kind !== 'r' && days < 1)) return 30
  return Math.min(Math.max(days, 1), LONGEST)
}

/** A search goes through all times; only the days of the table's own column bound it. */
export const listedPeriod = ({ search, period }: OrderFilters) => (search.trim() ? 'all' : period)

/** Without its page: what the selection belongs to, and what "all by filter" asks for. */
export const filterQuery = (filters: OrderFilters, marketplace: string): string =>
  ordersQuery(filters, marketplace, listedPeriod(filters))
export const listQuery = (filters: OrderFilters, marketplace: string): string =>
  ordersQuery(filters, marketplace, listedPeriod(filters), filters)
/** The orders that «Видати всі» goes over: what the list hides, gets no receipt. */
export function receiptsQuery(filters: OrderFilters, marketplace: string): string {
  const period = listedPeriod(filters)
  const isLong = !period.startsWith('r:') && periodDays(period) > RECEIPT_DAYS
  return ordersQuery(filters, marketplace, isLong ? `${RECEIPT_DAYS}d` : period, { page: 1, pageSize: 200 })
}

function ordersQuery(
  filters: OrderFilters,
  marketplace: string,
  period: string,
  shown?: Pick<OrderFilters, 'page' | 'pageSize'>,
): string {
  const { status, delivery, columns, packed, awaitingFiscal } = filters
  const isPreset = period !== 'all' && !period.startsWith('r:')
  return queryOf({
    marketplace: (marketplace === 'all' && columns.market) || marketplace,
    days: periodDays(period),
    page: shown?.page,
    page_size: shown?.pageSize,
    period: columns.date ? `r:${columns.date}` : !isPreset && period,
    status: status !== 'all' && status,
    delivery_status: delivery !== 'all' && !awaitingFiscal && delivery,
    crm_status: filters.crmStatus,
    payment: columns.payment,
    ttn: columns.ttn,
    awaiting_fiscal: awaitingFiscal,
    returns: filters.returnsOnly && 'active',
    attention: filters.attention,
    search: filters.search.trim(),
    packed: packed !== 'all' && packed,
  } satisfies MayBeOff<OrdersQuery>)
}

// Status tabs --------------------------------------------------------------------------------------------------------

const TAB_LABELS: Readonly<Record<string, string>> = {
  all: 'Усі',
  waiting: 'Нові',
  received: 'Прийняті',
  processing: 'В обробці',
  completed: 'Виконані',
  canceled: 'Скасовані',
}
export const statusTabLabel = (key: string): string => TAB_LABELS[key] ?? key

export function statusTabs(marketplace: string, own: readonly CustomStatusRecord[]): [key: string, label: string][] {
  const takesOwn = marketplace === 'all' || marketplace === 'prom'
  const working = marketplace === 'all' || marketplace === 'rozetka' ? 'processing' : 'received'
  const tab = (key: string): [string, string] => [key, statusTabLabel(key)]
  return [
    tab('all'),
    tab('waiting'),
    ...(takesOwn ? own.map(({ code, name }): [string, string] => [code, name]) : []),
    tab(working),
    tab('completed'),
    tab('canceled'),
  ]
}

/** A status of the table's column may have none. */
export const hasStatusTab = (marketplace: string, status: string) =>
  status.startsWith('custom-') || statusTabs(marketplace, []).some(([key]) => key === status)

const statusLabel = (marketplace: string, own: readonly CustomStatusRecord[], status: string): string =>
  [...statusTabs(marketplace, own), ...statusFilterOptions(marketplace)].find(([key]) => key === status)?.[1] ?? status

/** Without the table, nothing else shows that a status of its column is chosen, or takes it off. */
export function tabsWithoutTable(marketplace: string, own: readonly CustomStatusRecord[], status: string) {
  const tabs = statusTabs(marketplace, own)
  if (!status || hasStatusTab(marketplace, status)) return tabs
  return [...tabs, [status, statusLabel(marketplace, own, status)] as [string, string]]
}

/** What an export takes: the list's other filters don't count for it. */
export function exportedText(filters: OrderFilters, marketplace: string, own: readonly CustomStatusRecord[]): string {
  const { status } = filters
  const search = filters.search.trim()
  return [
    periodLabel(listedPeriod(filters)),
    status !== 'all' && `лише «${statusLabel(marketplace, own, status)}»`,
    search && `пошук «${search}»`,
  ]
    .filter(Boolean)
    .join(', ')
}

// Saved views --------------------------------------------------------------------------------------------------------

type SortDirection = 'asc' | 'desc'
export interface OrderSort {
  key: string
  direction: SortDirection
}

export function viewOf(filters: OrderFilters, sort: OrderSort, viewMode: string): OrdersViewFilters {
  return {
    status: filters.status,
    deliveryStatus: filters.delivery,
    awaitingFiscal: filters.awaitingFiscal,
    returnsOnly: filters.returnsOnly,
    search: filters.search.trim(),
    periodValue: filters.period,
    sortKey: sort.key,
    sortDir: sort.direction,
    viewMode,
    packed: filters.packed,
  }
}

const packedFilter = (value: string | undefined): PackedFilter => (value === 'yes' || value === 'no' ? value : 'all')

export function takeView(filters: OrderFilters, view: OrdersViewFilters): OrderFilters {
  return changed(filters, {
    status: view.status || 'all',
    delivery: view.deliveryStatus || 'all',
    awaitingFiscal: Boolean(view.awaitingFiscal),
    returnsOnly: Boolean(view.returnsOnly),
    search: view.search || '',
    packed: packedFilter(view.packed),
    period: view.periodValue || filters.period,
  })
}

/** The first saved view that shows what the list shows now; its sort and view mode do not count. */
export function matchingView(views: readonly OrdersSavedView[], filters: OrderFilters): OrdersSavedView | undefined {
  return views.find(
    ({ filters: view }) =>
      (view.status || 'all') === filters.status &&
      (view.packed || 'all') === filters.packed &&
      (view.deliveryStatus || 'all') === filters.delivery &&
      Boolean(view.awaitingFiscal) === filters.awaitingFiscal &&
      Boolean(view.returnsOnly) === filters.returnsOnly &&
      (view.search || '') === filters.search.trim() &&
      (view.periodValue || '') === filters.period,
  )
}
