import { useCallback, useEffect, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import type { TrackedProductList } from '../trackedProducts'
import { loadSelectionPage, type SelectionFilters } from './selectionData'

interface Pages extends Required<TrackedProductList> {
  isLoading: boolean
  error: string | null
}
const NOTHING_YET: Pages = { items: [], total: 0, shops: [], marketplaces: [], isLoading: true, error: null }

/** The products that match the filters, a page at a time. A page asked for under other filters is dropped. */
export function useSelectionPages({ shop_id, marketplace, q }: SelectionFilters) {
  const [pages, setPages] = useState(NOTHING_YET)
  const generation = useRef(0)
  const hasAnswer = useRef(false)

  const load = useCallback(
    async (offset: number) => {
      const asked = offset === 0 ? ++generation.current : generation.current
      setPages((known) => ({ ...known, items: known.items.slice(0, offset), isLoading: true, error: null }))
      try {
        const page = await loadSelectionPage({ shop_id, marketplace, q }, offset, !hasAnswer.current)
        if (asked !== generation.current) return
        hasAnswer.current = true
        setPages((known) => ({
          ...known,
          items: [...known.items, ...(page.items ?? [])],
          total: page.total ?? 0,
          shops: page.shops ?? known.shops,
          marketplaces: page.marketplaces ?? known.marketplaces,
          isLoading: false,
        }))
      } catch (problem) {
        if (asked !== generation.current) return
        setPages((known) => ({ ...known, isLoading: false, error: errorText(problem, 'Помилка') }))
      }
    },
    [shop_id, marketplace, q],
  )
  useEffect(() => void load(0), [load])

  return { ...pages, loadMore: () => load(pages.items.length) }
}
export type SelectionPages = ReturnType<typeof useSelectionPages>
