import { useSyncExternalStore } from 'react'
import { makeHearers } from '@/core/hearers'

/**
 * A set that lives outside of rendering: who asks for one value re-renders only when that value comes or goes.
 * Ticking one of two hundred rows must not draw the other ones.
 */
export class LiveSet<T> {
  private values: ReadonlySet<T> = new Set()
  private readonly hearers = makeHearers()

  /** The same object until something changes. */
  readonly current = () => this.values
  readonly listen = this.hearers.listen
  readonly has = (value: T) => this.values.has(value)

  readonly add = (...values: T[]) => this.replace([...this.values, ...values])
  readonly remove = (...values: T[]) => this.replace([...this.values].filter((value) => !values.includes(value)))
  readonly toggle = (value: T) => (this.has(value) ? this.remove(value) : this.add(value))
  readonly set = (values: readonly T[]) => this.replace([...values])
  readonly clear = () => this.replace([])

  private replace(values: T[]) {
    const next = new Set(values)
    if (next.size === this.values.size && values.every((value) => this.values.has(value))) return
    this.values = next
    this.hearers.tell()
  }
}

export const useLiveSet = <T>(set: LiveSet<T>): ReadonlySet<T> => useSyncExternalStore(set.listen, set.current)
export const useHas = <T, V extends T>(set: LiveSet<T>, value: V): boolean =>
  useSyncExternalStore(set.listen, () => set.has(value))
