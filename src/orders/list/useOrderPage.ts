import { useDeferredValue, useMemo, useRef } from 'react'
import type { CustomStatusRecord, OrderRecord } from '../order'
import { useOrderList } from '../orderData'
import type { OrderSort } from './filters'
import { sortOrderRows } from './sortRows'

const NO_ROWS: OrderRecord[] = []
const NO_STATUSES: CustomStatusRecord[] = []

/** Rows that did not change stay the same objects: a poll that brings one new order draws one row. */
function useSteadyRows(rows: OrderRecord[]): OrderRecord[] {
  const known = useRef(new Map<string, OrderRecord>())
  return useMemo(() => {
    const next = new Map<string, OrderRecord>()
    for (const row of rows) {
      const text = JSON.stringify(row)
      next.set(text, known.current.get(text) ?? row)
    }
    known.current = next
    return [...next.values()]
  }, [rows])
}

/** One page of the list. While another filter's answer is awaited, the page before it stays, marked as `isOld`. */
export function useOrderPage(query: string, sort: OrderSort, isSyncing: boolean) {
  const { data, error, mutate } = useOrderList(query, isSyncing)
  const fresh = useMemo(() => data && { query, data }, [query, data])
  const last = useRef(fresh)
  if (fresh) last.current = fresh
  const latest = fresh ?? last.current
  // Drawing two hundred new rows must not hold up the next key press; the first ones are what everybody waits for.
  const shown = useDeferredValue(latest) ?? latest
  const answer = shown?.data

  const statuses = useRef(NO_STATUSES)
  const own = answer?.custom_statuses
  if (Array.isArray(own) && JSON.stringify(own) !== JSON.stringify(statuses.current)) statuses.current = own
  const served = useSteadyRows(answer?.items ?? NO_ROWS)
  const rows = useMemo(() => sortOrderRows(served, sort), [served, sort])
  return {
    /** In the server's order. */
    served,
    rows,
    /** The query that they answer. */
    query: shown?.query ?? '',
    hasAnswer: answer !== undefined,
    isOld: shown !== undefined && shown.query !== query,
    /** Why the wanted page is not there. */
    problem: data ? undefined : error,
    total: answer?.total ?? 0,
    returnsCount: answer?.returns_count ?? 0,
    customStatuses: statuses.current,
    refresh: mutate,
  }
}
