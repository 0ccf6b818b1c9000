import type { SpecialAnswer } from './answers'
import type { Open } from './store'

interface Aftermath {
  /** What is written although the request fails, in a transaction of its own: the record of the failure itself. */
  trace?: (open: Open) => void
  /** What the caller gets in place of `{detail}`: a page, or the way back to one. */
  answer?: SpecialAnswer
}

export class Refusal extends Error {
  readonly status: number
  readonly detail: unknown
  readonly aftermath: Aftermath

  constructor(status: number, detail: unknown, aftermath: Aftermath = {}) {
    super(typeof detail === 'string' ? detail : JSON.stringify(detail))
    this.status = status
    this.detail = detail
    this.aftermath = aftermath
  }
}

/** Ends the request with `{detail}`; nothing that it has written takes effect. */
export function refuse(status: number, detail: string | object): never {
  throw new Refusal(status, detail)
}

/**
 * For work that goes on after a refusal (a bulk action, an automation): what came of it, or the refusal's words.
 * Nothing is taken back, so `work` has to refuse before it writes (and its listeners not at all).
 */
export function attempt<Result>(
  work: () => Result,
): { done: Result; refusal?: never } | { done?: never; refusal: string } {
  try {
    return { done: work() }
  } catch (problem) {
    if (problem instanceof Refusal) return { refusal: problem.message }
    throw problem
  }
}
