import { useCallback, useSyncExternalStore } from 'react'

/** A value for each thread or order that outlives the views: an answer finds its own, whatever is on the screen by then. */
export function keyedStore<Value>(initial: (id: number) => Value) {
  const values = new Map<number, Value>()
  const readers = new Set<{ id: number; read: () => void }>()
  const readersOf = (id: number) => [...readers].filter((reader) => reader.id === id)
  function subscribe(id: number, read: () => void) {
    const reader = { id, read }
    readers.add(reader)
    return () => void readers.delete(reader)
  }
  function get(id: number): Value {
    if (!values.has(id)) values.set(id, initial(id))
    return values.get(id) as Value
  }
  function set(id: number, value: Value) {
    values.set(id, value)
    for (const { read } of readersOf(id)) read()
  }
  return { get, set, subscribe, isOnScreen: (id: number) => readersOf(id).length > 0, clear: () => values.clear() }
}

export function useKeyed<Value>(store: ReturnType<typeof keyedStore<Value>>, id: number): Value {
  const subscribe = useCallback((read: () => void) => store.subscribe(id, read), [store, id])
  return useSyncExternalStore(subscribe, () => store.get(id))
}
