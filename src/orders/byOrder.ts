import { useSyncExternalStore } from 'react'

/** What is known of orders beside their records. Kept here, because panels and dialogs come and go meanwhile. */
export function byOrder<T>() {
  const known = new Map<number, T>()
  const listeners = new Set<() => void>()
  const listen = (changed: () => void) => {
    listeners.add(changed)
    return () => listeners.delete(changed)
  }
  const get = (orderId: number) => known.get(orderId)
  return {
    get,
    set(orderId: number, value: T | undefined) {
      if (value === undefined) known.delete(orderId)
      else known.set(orderId, value)
      for (const changed of listeners) changed()
    },
    use: (orderId: number) => useSyncExternalStore(listen, () => get(orderId)),
  }
}
