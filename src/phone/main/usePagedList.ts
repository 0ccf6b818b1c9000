import { useRef, useState } from 'react'
import useSWR, { useSWRConfig } from 'swr'
import type { AnswerTo, At } from '@/core/api/contract'
import type { ApiError } from '@/core/api/failures'
import { apiFetcher, shopKey } from '@/core/api/reads'

export const PAGE_SIZE = 30

type PagedAddress = At<'/api/orders/list'> | At<'/api/master-stock'>
interface Page<Row> {
  items?: Row[]
  total?: number
}
type RowOf<Answer> = Answer extends Page<infer Row> ? Row : never

/**
 * A list that grows by "Завантажити ще". All its rows are one answer in the cache, under the address of the first
 * page: so a late page can only join its own list, and a refresh after a write reads all the pages that are shown.
 */
export function usePagedList<A extends PagedAddress>(
  addressOf: ((page: number) => A) | null,
  shopId: number | undefined,
  keyOf: (row: RowOf<AnswerTo<'GET', A>>) => string,
) {
  type Answer = AnswerTo<'GET', A>
  const key = addressOf && shopKey(addressOf(1), shopId)
  const shown = useRef({ key, pages: 1 })
  if (shown.current.key !== key) shown.current = { key, pages: 1 }
  const [growing, setGrowing] = useState<string | null>(null)
  const readPage = (page: number) => apiFetcher<Answer>(shopKey(addressOf?.(page) ?? '', shopId))

  /** An order that has come in meanwhile pushes a row of one page onto the next. */
  function joined(first: Answer, others: Answer[]): Answer {
    const rows = [first, ...others].flatMap(({ items = [] }) => items as RowOf<Answer>[])
    const items = [...new Map(rows.map((row) => [keyOf(row), row])).values()]
    return { ...first, total: (others.at(-1) ?? first).total, items }
  }
  async function readShown() {
    const later = Array.from({ length: shown.current.pages - 1 }, (_, index) => readPage(index + 2))
    const [first, ...others] = await Promise.all([readPage(1), ...later])
    return joined(first, others)
  }
  const { cache } = useSWRConfig()
  const read = useSWR<Answer, ApiError>(key, readShown, {
    shouldRetryOnError: false,
    dedupingInterval: 0,
    // A changed row or a further page has come before it. Nothing polls these lists: their other rows would stay old.
    onDiscarded: (dropped) => void (cache.get(dropped)?.isValidating || mutate()),
  })
  const { data, error, mutate } = read

  async function loadMore() {
    const list = shown.current
    if (growing === key) return
    setGrowing(key)
    // After a failure the button is there to be pressed again.
    const next = await readPage(list.pages + 1).catch(() => null)
    if (next && shown.current === list) {
      list.pages++
      // Where rows have left the list since, its pages begin later, and those in between would be missed.
      await mutate((known) => known && joined(known, [next]), { revalidate: next.total !== data?.total })
    }
    setGrowing((current) => (current === key ? null : current))
  }

  const known = data && ((data.items ?? []) as RowOf<Answer>[])
  // That there was nothing earlier in the day says nothing of now.
  const rows = known?.length === 0 && (read.isValidating || error) ? undefined : known
  const total = data?.total ?? 0
  return {
    answer: data,
    rows,
    total,
    error,
    reload: () => mutate(),
    more: { left: total - (rows?.length ?? 0), isLoading: key !== null && growing === key, onLoad: loadMore },
  }
}
