import { errorText, isUnanswered, isUnclear } from './api/failures'

/** What somebody relies on: its name on the screen, and how it reads. A record that doesn't tell gives `undefined`. */
export type Fact<T> = readonly [label: string, read: (record: T) => string | undefined]

interface Difference {
  label: string
  seen: string
  now: string
}

/** Where two states of a record tell something else; what either of them leaves open is none. */
export function differences<T>(facts: readonly Fact<T>[], seen: T, now: T): Difference[] {
  return facts.flatMap(([label, read]) => {
    const [before, after] = [read(seen), read(now)]
    return before === undefined || after === undefined || before === after ? [] : [{ label, seen: before, now: after }]
  })
}

/**
 * For what comes before the sending: a look at the record, most often. A lost answer would else pass for that of what
 * follows, which may have counted: a sale, a payment or a message.
 */
export async function readBefore<T>(read: Promise<T>): Promise<T> {
  try {
    return await read
  } catch (problem) {
    throw isUnanswered(problem) || isUnclear(problem) ? new Error(errorText(problem)) : problem
  }
}

/** Somebody decided by what is no longer true: nothing was sent. */
export class ChangedMeanwhile<T = unknown> extends Error {
  /** The record as it is now. */
  readonly now: T
  constructor(found: readonly Difference[], now: T) {
    const told = found.map((one) => `${one.label}: було «${one.seen || '—'}», тепер «${one.now || '—'}».`)
    super(`Дані тим часом змінилися, нічого не надіслано. ${told.join(' ')} Перевірте й натисніть ще раз.`)
    this.now = now
  }
}
