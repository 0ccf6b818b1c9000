import { useSyncExternalStore } from 'react'
import { makeHearers } from '@/core/hearers'

/** What is known of orders beside their records. Kept here, because panels and dialogs come and go meanwhile. */
export function byOrder<T>() {
  const known = new Map<number, T>()
  const { listen, tell } = makeHearers()
  const get = (orderId: number) => known.get(orderId)
  return {
    get,
    set(orderId: number, value: T | undefined) {
      if (value === undefined) known.delete(orderId)
      else known.set(orderId, value)
      tell()
    },
    use: (orderId: number) => useSyncExternalStore(listen, () => get(orderId)),
  }
}
