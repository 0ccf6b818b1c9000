import { useDeferredValue, useMemo, useRef } from 'react'
import type { CustomStatusRecord, OrderRecord } from '../order'
import { useOrderList } from '../orderListData'
import type { OrderSort } from './filters'
import { sortOrderRows } from './sortRows'
import { useHeldRows } from './useHeldRows'

const NO_ROWS: OrderRecord[] = []
const NO_STATUSES: CustomStatusRecord[] = []

/** More than two of the longest pages. */
const MOST_KNOWN = 500

/**
 * Rows that did not change stay the same objects: a poll that brings one new order draws one row, and the list from
 * before a search draws none.
 */
function useSteadyRows(rows: OrderRecord[]): OrderRecord[] {
  const known = useRef(new Map<string, OrderRecord>())
  return useMemo(() => {
    if (known.current.size > MOST_KNOWN) known.current = new Map()
    return rows.map((row) => {
      const text = JSON.stringify(row)
      const same = known.current.get(text) ?? row
      known.current.set(text, same)
      return same
    })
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
  const shownQuery = shown?.query ?? ''
  const sorted = useMemo(() => sortOrderRows(served, sort), [served, sort])
  const { listed: rows, ...news } = useHeldRows(sorted, `${shownQuery} ${sort.key} ${sort.direction}`)
  return {
    /** In the server's order. */
    served,
    rows,
    /** The query that they answer. */
    query: shownQuery,
    hasAnswer: answer !== undefined,
    isOld: shown !== undefined && shown.query !== query,
    /** Why the wanted page is not there. */
    problem: data ? undefined : error,
    total: answer?.total ?? 0,
    returnsCount: answer?.returns_count ?? 0,
    customStatuses: statuses.current,
    refresh: mutate,
    news,
  }
}
