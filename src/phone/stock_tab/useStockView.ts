import { useState } from 'react'
import { useDebounced } from '@/core/useDebounced'
import { useStoredFlag } from '../main/useStoredFlag'
import { SEARCH_DELAY_MS } from '../orders_tab/useOrdersView'

/** What the stock tab asks for; the menu, the overview and the order card set some of it too. */
export function useStockView() {
  const [typed, setTyped] = useState('')
  const [filter, setFilter] = useState('all')
  const [category, setCategory] = useState('')
  const [hideZero, setHideZero] = useStoredFlag('stock_hide_zero')
  const [hideBlocked, setHideBlocked] = useStoredFlag('stock_hide_blocked')
  const search = useDebounced(typed.trim(), SEARCH_DELAY_MS)

  /** Nothing asked for earlier may hide what is sought now. */
  function lookFor(wanted: { sku?: string; filter?: string }) {
    setFilter(wanted.filter ?? 'all')
    setCategory('')
    setTyped(wanted.sku ?? '')
  }
  const asked = { search, filter, category, hideZero, hideBlocked }
  return { asked, typed, setTyped, setFilter, setCategory, setHideZero, setHideBlocked, lookFor }
}
export type StockView = ReturnType<typeof useStockView>
