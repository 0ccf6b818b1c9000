import { type Addressed, type AnswerTo, at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { countBadge } from '@/core/format'
import type { PageKey } from '@/core/shell'
import { mayOpen } from '../workspace/route'
import { useIsSettled } from '../workspace/settled'

interface Counter {
  address: Addressed<'GET'>
  field: string
  every: number
  /** Who may not see this page has nothing to count there. */
  page?: PageKey
}
export type CounterKey = 'chats' | 'dropship' | 'support' | 'waybills'
const counter = <A extends Addressed<'GET'>>(
  address: A,
  field: keyof AnswerTo<'GET', A> & string,
  every: number,
  page?: PageKey,
): Counter => ({ address, field, every, page })
const COUNTERS: Record<CounterKey, Counter> = {
  chats: counter('/api/chats/counts', 'unread', 30_000, 'chats'),
  dropship: counter('/api/dropper-orders/pending-count', 'pending', 30_000, 'orders'),
  support: counter('/api/support/unread', 'unread', 60_000),
  waybills: counter(at('/api/np/ttn-today', { days: 1 }), 'count', 60_000, 'orders'),
}

/** 0 also while nothing is known. `isPolled` off: asked once when it comes on the page. */
export function useCounter(key: CounterKey | undefined, isPolled = true): number {
  const isSettled = useIsSettled()
  const counter = key && COUNTERS[key]
  const isAsked = isSettled && counter && (!counter.page || mayOpen(counter.page))
  const { data } = useRead(isAsked ? counter.address : null, {
    refreshInterval: isPolled ? counter?.every : 0,
  })
  return (counter && Number(Object(data)[counter.field])) || 0
}

interface CountProps {
  of: CounterKey
  count: number
  /** Room for a dot only. */
  isDot?: boolean
}
export function Count({ of, count, isDot = false }: CountProps) {
  // Today's waybills are a figure to know, not work that waits.
  const isCalm = of === 'waybills'
  if (count === 0 || (isDot && isCalm)) return null
  if (isDot) return <span className="kx-side-dot" />
  return (
    <span className="menu-count" data-calm={isCalm || undefined}>
      {countBadge(count)}
    </span>
  )
}
