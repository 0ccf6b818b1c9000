import { useSyncExternalStore } from 'react'
import { dropKept, keptKeys, listenToKept, readKept, writeKept } from './kept'

/**
 * Like `useState`, but kept. The third part drops it, once it is saved or given up; given what was saved, it leaves what
 * was typed since.
 */
export function useKept<T>(key: string, start: T) {
  const read = () => readKept<T>(key)
  const value = useSyncExternalStore(listenToKept, read, read)
  function setValue(next: T | ((now: T) => T)) {
    const value = next instanceof Function ? next(read() ?? start) : next
    writeKept(key, JSON.stringify(value) === JSON.stringify(start) ? undefined : value)
  }
  function drop(saved?: T) {
    if (saved === undefined || read() === saved) dropKept(key)
  }
  return [value ?? start, setValue, drop] as const
}

/** What has something kept under keys with this beginning: the "7" of "note:7" for "note:". */
export function useKeptNames(beginning: string): string[] {
  const read = () =>
    JSON.stringify(keptKeys().flatMap((key) => (key.startsWith(beginning) ? key.slice(beginning.length) : [])))
  return JSON.parse(useSyncExternalStore(listenToKept, read, read))
}
