import { useSyncExternalStore } from 'react'

/** A value for each thread or order that outlives the views: an answer finds its own, whatever is on the screen by then. */
export function keyedStore<Value>(initial: (id: number) => Value) {
  const values = new Map<number, Value>()
  const listeners = new Set<() => void>()
  const subscribe = (listener: () => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  function get(id: number): Value {
    if (!values.has(id)) values.set(id, initial(id))
    return values.get(id) as Value
  }
  function set(id: number, value: Value) {
    values.set(id, value)
    for (const listener of listeners) listener()
  }
  return { get, set, subscribe, clear: () => values.clear() }
}

export const useKeyed = <Value>(store: ReturnType<typeof keyedStore<Value>>, id: number): Value =>
  useSyncExternalStore(store.subscribe, () => store.get(id))
