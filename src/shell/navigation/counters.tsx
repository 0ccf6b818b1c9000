import { useRead } from '@/core/api'
import { useIsSettled } from '../settled'

const COUNTERS = {
  chats: { address: '/api/chats/counts', field: 'unread', every: 30_000 },
  dropship: { address: '/api/dropper-orders/pending-count', field: 'pending', every: 30_000 },
  support: { address: '/api/support/unread', field: 'unread', every: 60_000 },
  waybills: { address: '/api/np/ttn-today?days=1', field: 'count', every: 60_000 },
} as const
export type CounterKey = keyof typeof COUNTERS

/** 0 also while nothing is known. `isPolled` off: asked once when it comes on the page. */
export function useCounter(key: CounterKey | undefined, isPolled = true): number {
  const isSettled = useIsSettled()
  const counter = key && COUNTERS[key]
  const { data } = useRead<Record<string, number>>(counter && isSettled ? counter.address : null, {
    refreshInterval: isPolled ? counter?.every : 0,
  })
  return (counter && data?.[counter.field]) || 0
}

export const countText = (count: number) => (count > 99 ? '99+' : String(count))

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
      {countText(count)}
    </span>
  )
}
