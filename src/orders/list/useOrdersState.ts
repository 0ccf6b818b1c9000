import { useCallback, useEffect, useRef, useState } from 'react'
import { useCurrency } from '@/core/currency'
import { type OrdersFilterHandoff, useKordyxEvent } from '@/core/events'
import { readSession, readText, removeSession, writeText } from '@/core/storage'
import { rememberFirstList } from '../orderData'
import { dropshipPanel } from '../screenParts'
import {
  listQuery,
  type OrderFilters,
  type OrderSort,
  searchFor,
  startFilters,
  takeDefaultTab,
  takeHandoff,
} from './filters'

const VIEW_MODES = ['table', 'kanban', 'dropship'] as const
export type ViewMode = (typeof VIEW_MODES)[number]
export const viewMode = (value: unknown): ViewMode => VIEW_MODES.find((mode) => mode === value) ?? 'table'

/** The board needs one marketplace; elsewhere the table stands in for it, and the choice itself stays. */
function shownView(view: ViewMode, marketplace: string): ViewMode {
  if (view === 'kanban') return marketplace === 'all' ? 'table' : view
  return view === 'dropship' && !dropshipPanel ? 'table' : view
}

export type UpdateFilters = (change: (filters: OrderFilters) => OrderFilters) => void

const HANDOFF_MS = 8000

/** What another screen left for this one while it was not on the page yet. */
function awaitedSearch(): string {
  try {
    const { q } = JSON.parse(readSession('kx_pending_order_search') ?? '{}')
    return q ? String(q) : ''
  } catch {
    return ''
  }
}
function awaitedFilter(): OrdersFilterHandoff | null {
  const wanted = window.__kxOrdersFilter
  return wanted && Date.now() - (wanted.at ?? 0) < HANDOFF_MS ? wanted : null
}

/** What the user chose on this screen, and what other screens ask it to show. */
export function useOrdersState(marketplace: string) {
  const defaultTab = useCurrency().uiPrefs?.orders_default_tab
  const [filters, setFilters] = useState(() => {
    const [search, wanted] = [awaitedSearch(), awaitedFilter()]
    let start = startFilters(readText('kordyx_orders_period'), readText('orders_page_size'))
    start = takeDefaultTab(start, defaultTab, marketplace)
    if (search) start = searchFor(start, search)
    return wanted ? takeHandoff(start, wanted) : start
  })
  const [view, setView] = useState(() => (awaitedFilter() ? 'table' : viewMode(readText('orders_view_mode'))))
  const [sort, setSort] = useState<OrderSort>({ key: 'date_created', direction: 'desc' })
  const update: UpdateFilters = setFilters

  // Not while rendering: a screen that is prepared in the background may be thrown away and prepared again.
  useEffect(() => removeSession('kx_pending_order_search'), [])

  // Preferences that come late still bring their tab, once.
  const isTabTaken = useRef(Boolean(defaultTab))
  useEffect(() => {
    if (!defaultTab || isTabTaken.current) return
    isTabTaken.current = true
    setFilters((now) => takeDefaultTab(now, defaultTab, marketplace))
  }, [defaultTab, marketplace])

  useEffect(() => writeText('kordyx_orders_period', filters.period), [filters.period])
  useEffect(() => writeText('orders_page_size', String(filters.pageSize)), [filters.pageSize])
  useEffect(() => writeText('orders_view_mode', view), [view])
  const { period, pageSize } = filters
  useEffect(() => {
    const next = takeDefaultTab(startFilters(period, String(pageSize)), defaultTab, marketplace)
    rememberFirstList(marketplace, listQuery(next, marketplace))
  }, [period, pageSize, defaultTab, marketplace])

  useKordyxEvent('open-order', (wanted) => {
    removeSession('kx_pending_order_search') // done here: the next visit starts without it
    if (wanted?.q) update((now) => searchFor(now, String(wanted.q)))
  })
  useKordyxEvent('orders-filter', (wanted) => {
    setView('table')
    update((now) => takeHandoff(now, wanted ?? {}))
  })
  useKordyxEvent('set-orders-view', (wanted) => {
    if (wanted) setView(viewMode(wanted))
  })

  const sortBy = useCallback((key: string) => {
    setSort((now) => ({ key, direction: now.key === key && now.direction === 'desc' ? 'asc' : 'desc' }))
  }, [])

  return {
    filters,
    update,
    sort,
    setSort,
    sortBy,
    view: shownView(view, marketplace),
    setView,
  }
}
