import { useState } from 'react'
import type { Addressed, AnswerTo } from './contract'
import type { ApiError } from './failures'
import { useRead } from './reads'

/** A read whose question changes: another period, another filter. */
export interface Feed<T> {
  /** Absent while there is none yet, and after a failure. */
  data: T | undefined
  /** `data` still answers the question before this one. */
  isStale: boolean
  /** Why there is no answer to this question. */
  error: ApiError | undefined
  mutate: () => unknown
}

/**
 * What is known shows at once and is read again. While another answer is awaited the last one stays, marked as stale;
 * once that read has failed it goes, which the cache's own `keepPreviousData` would not do.
 */
export function useFeed<A extends Addressed<'GET'>>(
  address: A | null,
  options?: Parameters<typeof useRead<A>>[1],
): Feed<AnswerTo<'GET', A>> {
  const { data, error, mutate } = useRead<A>(address, { dedupingInterval: 0, ...options })
  const [last, setLast] = useState(data)
  if (data !== undefined && data !== last) setLast(data)
  const retry = () => mutate()
  if (data !== undefined || !address) return { data, isStale: false, error: undefined, mutate: retry }
  if (error) return { data: undefined, isStale: false, error, mutate: retry }
  return { data: last, isStale: last !== undefined, error: undefined, mutate: retry }
}
