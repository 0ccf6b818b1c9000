import { circumstancesOf, type Store } from './facts'

/**
 * What happens in an account, with what there is to know of it. Each subsystem names its own beside its facts:
 *
 *     declare module '../core/events' {
 *       interface Events { 'order.arrived': { order: OrderFacts } }
 *     }
 *
 * What must always hold (an order finds its buyer and takes its goods) is a direct call, not an event.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface Events {}

export type Heard<Name extends keyof Events> = Events[Name] & {
  store: Store
  at: string
  /** It is history (demo data, a first sync): keep the books, but write to no buyer and ring no bell. */
  isReplay: boolean
}

export interface Listener {
  name: keyof Events
  hear: (heard: never) => void
}

/**
 * For the `listeners` of a module. It hears in the transaction of the event, so a refusal undoes the event too.
 * An earlier listener may have changed the record that the event carries: read it anew before you write it.
 */
export const on = <Name extends keyof Events>(name: Name, hear: (heard: Heard<Name>) => void): Listener => ({
  name,
  hear,
})

let listeners: readonly Listener[] = []

/** Once, at the start: the listeners of all modules. */
export function hearWith(all: readonly Listener[]) {
  listeners = all
}

export function emit<Name extends keyof Events>(store: Store, name: Name, event: Events[Name], at: string) {
  const heard = { ...event, store, at, isReplay: isReplaying(store) }
  for (const listener of listeners) if (listener.name === name) listener.hear(heard as never)
}

export const isReplaying = (store: Store): boolean => circumstancesOf(store).isReplay

/** Whatever `work` lets happen is history. */
export function replaying<Result>(store: Store, work: () => Result): Result {
  const circumstances = circumstancesOf(store)
  const { isReplay } = circumstances
  circumstances.isReplay = true
  try {
    return work()
  } finally {
    circumstances.isReplay = isReplay
  }
}
