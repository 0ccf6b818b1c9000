import { useState } from 'react'
import { useDebounced } from '@/core/useDebounced'
import type { OrderRef } from '../format'
import { filtersAt } from '../orderFilters'
import { useOrderPages } from './ordersData'
import { NOT_NARROWED, type OrdersAsked, type Wanted } from './ordersQuery'

export const SEARCH_DELAY_MS = 350

/** By `mobileOrderKey`, in the order of choosing. It may hold orders that are not loaded. */
export type Selection = ReadonlyMap<string, OrderRef>

/** What the orders tab asks for and has chosen. All but the selection outlives a change of tab. */
export function useOrdersView(shopId: number | undefined, marketplace: string, isShown: boolean) {
  const [typed, setTyped] = useState('')
  const [chosen, setChosen] = useState({ ...NOT_NARROWED, period: 'all', isOldestFirst: false })
  const search = useDebounced(typed.trim(), SEARCH_DELAY_MS)
  const asked: OrdersAsked = { ...chosen, search, filters: filtersAt(marketplace, chosen.filters) }
  const scope = { shopId, marketplace }
  const list = useOrderPages(scope, asked, isShown)

  const [selection, setSelection] = useState<Selection | null>(null)
  const place = `${shopId}|${marketplace}|${isShown}`
  const [selectedAt, setSelectedAt] = useState(place)
  if (selectedAt !== place) {
    setSelectedAt(place)
    setSelection(null)
  }

  const change = (some: Partial<typeof chosen>) => setChosen((last) => ({ ...last, ...some }))
  /** The period and the search chosen earlier would hide some of what was counted. */
  function lookFor(wanted: Wanted) {
    change({ ...NOT_NARROWED, period: 'all', ...wanted })
    setTyped('')
  }
  return { scope, asked, change, lookFor, typed, setTyped, list, selection, setSelection }
}
export type OrdersView = ReturnType<typeof useOrdersView>
