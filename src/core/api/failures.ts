/** What the server refused, with the text to show. Status 0: no answer came. */
export class ApiError extends Error {
  readonly status: number
  readonly detail: string
  /** The whole answer, for the few callers that need more than its text. */
  readonly body: unknown
  /** An answer that was no JSON, as it came: a gateway's error page, for example. */
  readonly text: string
  constructor(status: number, detail: string, body?: unknown, text = '') {
    super(detail)
    this.status = status
    this.detail = detail
    this.body = body
    this.text = text
  }
}

/** A refusal whose words have been chosen already: none stand in for them later. */
export class WordedRefusal extends ApiError {}

/** An answer came, but not what was asked for: most often a refusal. */
export const isRefusal = (problem: unknown): problem is ApiError => problem instanceof ApiError && problem.status > 0
/** Nothing came back at all: most often there is no connection. */
export const isOffline = (problem: unknown): boolean => problem instanceof ApiError && problem.status === 0
/** Browsers say so only when they are sure of it. */
export const isCutOff = () => globalThis.navigator?.onLine === false
/**
 * The server may have done what it was asked, only its answer never came: look before asking again. A 502 with words is no
 * gateway's: the server passes on what a marketplace, a carrier or a bank has refused.
 */
export const isUnanswered = (problem: unknown): boolean =>
  problem instanceof ApiError &&
  (problem.status === 0 || problem.status === 504 || (problem.status === 502 && !detailText(problem.body)))
/** The server said yes, in words that nobody can read. */
export const isUnclear = (problem: unknown): boolean =>
  problem instanceof ApiError && problem.status >= 200 && problem.status < 300

export const NO_ANSWER_TEXT = 'Сервер не відповідає. Перевірте інтернет і спробуйте ще раз.'
export const UNCLEAR_ANSWER_TEXT = 'Сервер відповів незрозуміло'

/** The text of a refusal, whichever of the server's three forms it has. */
export function detailText(body: unknown): string | null {
  const detail = body && typeof body === 'object' && 'detail' in body ? body.detail : null
  if (typeof detail === 'string') return detail || null
  if (Array.isArray(detail)) {
    const texts = detail.map((one) => (one && typeof one.msg === 'string' ? one.msg : '')).filter(Boolean)
    return texts.join('; ') || null
  }
  if (detail && typeof detail === 'object' && 'message' in detail && typeof detail.message === 'string')
    return detail.message || null
  return null
}

type Unworded = string | ((status: number) => string)
/** For a refusal whose `detail` lists fields: the form's own words for them, in place of the server's. */
interface InFields {
  ofFields: (names: string) => string
  otherwise: Unworded
}
/** Stands in where the server refused without a word; it may name the status. */
export type Otherwise = Unworded | InFields

/** The names of the fields that a refusal lists; null when it lists none. */
function refusedFields(problem: unknown): string | null {
  const detail = isRefusal(problem) && (problem.body as { detail?: unknown } | null | undefined)?.detail
  if (!Array.isArray(detail)) return null
  const names = detail.map((one) => (Array.isArray(one?.loc) ? one.loc.at(-1) : null))
  return names.filter((name) => name != null).join(', ')
}

const LOST_CHUNK = /_result|dynamically imported module|Importing a module script failed|Loading chunk|Failed to fetch/i
/** A part of the application that is fetched when it is first needed has not come. Browsers name its file. */
export const namesLostChunk = (message: string) => LOST_CHUNK.test(message)

let completed = (text: string) => text
/** What a signed-in face adds to the words of failures: signing in has no room for it. */
export function completeFailures(complete: typeof completed) {
  completed = complete
}

/** The text to show for any failure. */
export function errorText(problem: unknown, otherwise?: Otherwise): string {
  if (typeof otherwise === 'object') {
    const names = refusedFields(problem)
    return names === null ? errorText(problem, otherwise.otherwise) : otherwise.ofFields(names)
  }
  if (otherwise && isRefusal(problem) && !(problem instanceof WordedRefusal) && !detailText(problem.body))
    return typeof otherwise === 'string' ? otherwise : otherwise(problem.status)
  const text = problem instanceof Error ? problem.message : String(problem)
  return !(problem instanceof ApiError) && namesLostChunk(text) ? NO_ANSWER_TEXT : completed(text)
}

/** What a refusal without words is called where nothing better can be said of it: `errorText(problem, byStatus)`. */
export const byStatus = (status: number) => `Помилка ${status}`
