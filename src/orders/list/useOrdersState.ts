/*
 * Keeps the filters, the view and the sorting of the orders screen. They start from stored
 * choices, the preferred tab and whatever another screen has handed over; later handoffs and
 * events change the same state. Effects write the period, page size and view back to storage, and
 * pass on the query that a plain start would ask for.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { useCurrency } from '@/core/currency'
import { useKordyxEvent } from '@/core/events'
import { awaitedHandoff, useHandoff } from '@/core/handoff'
import { readText, writeText } from '@/core/storage'
import { rememberFirstList } from '../orderListData'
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
  // Only the returned view is replaced: with a stored 'kanban' and marketplace 'all' the table
  // shows, and the board is back once one marketplace is chosen.
  return view === 'kanban' && marketplace === 'all' ? 'table' : view
}

export type UpdateFilters = (change: (filters: OrderFilters) => OrderFilters) => void

/** What the user chose on this screen, and what other screens ask it to show. */
export function useOrdersState(marketplace: string) {
  const defaultTab = useCurrency().uiPrefs?.orders_default_tab
  const [filters, setFilters] = useState(() => {
    // Each step below works on the result of the one before, so the order matters: the filter
    // another screen asked for is applied last, over the tab and the search.
    const [search, wanted] = [awaitedHandoff('open-order')?.q, awaitedHandoff('orders-filter')]
    let start = startFilters(readText('kordyx_orders_period'), readText('orders_page_size'))
    start = takeDefaultTab(start, defaultTab, marketplace)
    if (search) start = searchFor(start, search)
    return wanted ? takeHandoff(start, wanted) : start
  })
  const [view, setView] = useState(() =>
    awaitedHandoff('orders-filter') ? 'table' : viewMode(readText('orders_view_mode')),
  )
  const [sort, setSort] = useState<OrderSort>({ key: 'date_created', direction: 'desc' })
  const update: UpdateFilters = setFilters

  // Preferences that come late still bring their tab, once.
  const isTabTaken = useRef(Boolean(defaultTab))
  // The mark starts as true when the preference was there at the first render. A later change of
  // preference or marketplace therefore does not move the user off the current tab.
  useEffect(() => {
    if (!defaultTab || isTabTaken.current) return
    isTabTaken.current = true
    setFilters((now) => takeDefaultTab(now, defaultTab, marketplace))
  }, [defaultTab, marketplace])

  useEffect(() => writeText('kordyx_orders_period', filters.period), [filters.period])
  useEffect(() => writeText('orders_page_size', String(filters.pageSize)), [filters.pageSize])
  useEffect(() => writeText('orders_view_mode', view), [view])
  const { period, pageSize } = filters
  // Built from the period, page size, tab and marketplace alone, so a search or a filter picked
  // for the moment does not get into the remembered query.
  useEffect(() => {
    const next = takeDefaultTab(startFilters(period, String(pageSize)), defaultTab, marketplace)
    rememberFirstList(marketplace, listQuery(next, marketplace))
  }, [period, pageSize, defaultTab, marketplace])

  useHandoff('open-order', ({ q }) => {
    if (!q) return
    update((now) => searchFor(now, String(q)))
    // The droppers' panel has no list in which the order could show.
    setView((now) => (now === 'dropship' ? 'table' : now))
  })
  useHandoff('orders-filter', (wanted) => {
    setView('table')
    update((now) => takeHandoff(now, wanted))
  })
  useKordyxEvent('set-orders-view', (wanted) => {
    if (wanted) setView(viewMode(wanted))
  })

  // A new column starts descending, and pressing the same one again flips it: from the initial
  // date_created 'desc' to 'asc', then back. Reading the sort inside the setter lets this function
  // stay the same object between renders.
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
