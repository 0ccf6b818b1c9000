/*
 * Loads product pages for the current filters and keeps the rows gathered so far, the latest
 * answer and the loading state. A new filters object yields a new load function, and the effect
 * then starts again from offset 0.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { readProductPage } from '../hubData'
import type { AdsHubProductPage, AdsHubProductRecord } from '../hubRecords'
import { type ProductFilters, productsQuery } from './productFilters'

/** Loads can overlap: only the latest one changes anything. */
export function useProductRows(filters: ProductFilters) {
  const [rows, setRows] = useState<AdsHubProductRecord[]>([])
  const [answer, setAnswer] = useState<AdsHubProductPage>()
  const [state, setState] = useState<{ isLoading?: boolean; error?: unknown; offset: number }>({
    isLoading: true,
    offset: 0,
  })
  const latest = useRef(0)

  const load = useCallback(
    async (offset: number) => {
      // Numbers the loads: if load 1 answers after load 2 has begun, 1 no longer equals the
      // counter, and its page or error is dropped.
      const serial = ++latest.current
      setState({ isLoading: true, offset })
      try {
        const page = await readProductPage(productsQuery(filters, offset))
        if (serial !== latest.current) return
        // Offset 0 replaces the rows, a later page is appended. The old rows stay until the answer
        // arrives.
        setRows((shown) => (offset === 0 ? page.items : [...shown, ...page.items]))
        setAnswer(page)
        // Replaces the whole state, which clears both isLoading and an earlier error.
        setState({ offset })
      } catch (error) {
        if (serial === latest.current) setState({ error, offset })
      }
    },
    [filters],
  )
  useEffect(() => void load(0), [load])

  const noteProject = (key: string, project_id: number) =>
    setRows((shown) => shown.map((row) => (row.key === key ? { ...row, project_id } : row)))
  // After a failed first page the rows are those of other filters: nothing may be added to them.
  const loadMore = () => load(state.error ? state.offset : rows.length)
  return { rows, answer, ...state, load, loadMore, noteProject }
}
