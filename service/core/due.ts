import { type Common, commonOf, type Store, storeOf } from './facts'
import { Refusal } from './refusal'
import type { Records } from './store'

export interface DueCall {
  store: Store
  common: Common
  now: Date
  at: string
}

/**
 * For the `due` of a module: what happens by itself as time passes (a job ends, a parcel moves). The service sets no
 * timers: each piece runs before every request of an account, so it must cost next to nothing while nothing is due.
 */
export type Due = (call: DueCall) => unknown

/**
 * What a piece of due work returns to have `work` done in a transaction of its own; then the piece is asked again.
 * When `work` fails, nothing of it stays, and `failed` writes down why.
 */
export class DueStep {
  readonly work: (store: Store, origin: string) => void
  readonly failed: (store: Store, reason: string) => void

  constructor(work: DueStep['work'], failed: DueStep['failed']) {
    this.work = work
    this.failed = failed
  }
}
/** For one request; the next one goes on. */
const MOST_STEPS = 2_000

/** Each piece in a transaction of its own: one that fails neither stops the others nor the request that met it. */
export function bringDue(records: Records, pieces: readonly Due[], account: number, now: Date, origin = '') {
  const at = now.toISOString()
  const ask = (piece: Due) =>
    records.change((open) => piece({ store: storeOf(open, account), common: commonOf(open), now, at }))
  function take(step: DueStep) {
    try {
      ask(({ store }) => step.work(store, origin))
    } catch (problem) {
      if (!(problem instanceof Refusal)) console.error(problem)
      ask(({ store }) => step.failed(store, problem instanceof Refusal ? problem.message : 'Помилка сервера'))
    }
  }
  for (const piece of pieces)
    try {
      for (let count = 0; count < MOST_STEPS; count++) {
        const step = ask(piece)
        if (!(step instanceof DueStep)) break
        take(step)
      }
    } catch (problem) {
      console.error(`Due work of account ${account} failed`, problem)
    }
}

interface Progress {
  /** From 0 to 1. */
  share: number
  isOver: boolean
  ends_at: string
  /** How many of so many are done; all of them only at the end. */
  countOf: (all: number) => number
}

/** How far a job is that ends `lastsMs` after its start, and shows nothing during the first `waitsMs` of them. */
export function progressOf(started_at: string, now: Date, lastsMs: number, waitsMs = 0): Progress {
  const start = Date.parse(started_at)
  const passed = now.getTime() - start
  const isOver = passed >= lastsMs
  const share = isOver ? 1 : passed <= waitsMs ? 0 : (passed - waitsMs) / (lastsMs - waitsMs)
  return {
    share,
    isOver,
    ends_at: new Date(start + lastsMs).toISOString(),
    countOf: (all) => Math.floor(all * share),
  }
}
