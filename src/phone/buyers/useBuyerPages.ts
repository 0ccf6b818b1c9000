import { useCallback, useEffect, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import type { CustomerList } from '@/crm/customer'
import { readBuyers } from './buyersData'

interface Pages {
  query: string
  list?: CustomerList
  failure?: Error
}

/** The buyers that fit a query, a page at a time. An answer only reaches the query that it was asked for. */
export function useBuyerPages(query: string) {
  const [pages, setPages] = useState<Pages>({ query })
  const more = useWrite()
  const load = useCallback(() => {
    setPages({ query })
    const show = (found: Partial<Pages>) => setPages((now) => (now.query === query ? { query, ...found } : now))
    readBuyers(query).then(
      (list) => show({ list }),
      (failure) => show({ failure }),
    )
  }, [query])
  useEffect(load, [load])

  async function append() {
    const { list } = pages
    if (!list) return
    const next = await readBuyers(query, list.items.length)
    const added = next.items.filter(({ id }) => !list.items.some((one) => one.id === id))
    setPages((now) =>
      now.list === list ? { query, list: { total: next.total, items: [...list.items, ...added] } } : now,
    )
  }
  return { ...pages, isLoadingMore: more.isBusy, loadMore: () => more.write(append), retry: load }
}
