import { ChangedMeanwhile, differences, type Fact, readBefore } from './seen'

/**
 * Books by a record as its user has seen it. Where it tells something else by now, nothing is sent: a colleague may have
 * booked the same payment or delivery.
 */
export async function ifUnchanged<T, Answer>(fact: Fact<T>, seen: T, read: Promise<T>, book: () => Promise<Answer>) {
  const now = await readBefore(read)
  const found = differences([fact], seen, now)
  if (found.length > 0) throw new ChangedMeanwhile(found, now)
  return book()
}
