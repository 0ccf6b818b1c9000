import { refuse } from './refusal'
import { beforeEachTest } from './testing'

const FREE = 5
const LONGEST = 15 * 60_000

/**
 * Slows down guessing: after five wrong tries each further one has to wait, twice as long every time.
 * Kept in memory and not in the store, because a refused request writes nothing there.
 */
export class Attempts {
  readonly #wrong = new Map<string, { count: number; until: number }>()

  constructor() {
    beforeEachTest(() => this.#wrong.clear())
  }
  /** Refuses while this key has to wait. */
  check(key: string, now: Date) {
    const left = (this.#wrong.get(key)?.until ?? 0) - now.getTime()
    if (left <= 0) return
    const seconds = Math.ceil(left / 1000)
    refuse(
      429,
      `Забагато спроб. Спробуйте ще раз за ${seconds < 60 ? `${seconds} с` : `${Math.ceil(seconds / 60)} хв`}`,
    )
  }
  failed(key: string, now: Date) {
    for (const [old, { until }] of this.#wrong) if (until + LONGEST < now.getTime()) this.#wrong.delete(old)
    const count = (this.#wrong.get(key)?.count ?? 0) + 1
    const wait = count < FREE ? 0 : Math.min(5_000 * 2 ** (count - FREE), LONGEST)
    this.#wrong.set(key, { count, until: now.getTime() + wait })
  }
  succeeded(key: string) {
    this.#wrong.delete(key)
  }
}
