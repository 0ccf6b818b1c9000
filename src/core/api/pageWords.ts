import { ApiError, errorText } from './failures'

/** What an error page says, without its markup. */
export const wordsOf = (page: string): string =>
  page
    .replace(/<(script|style|title)\b[\s\S]*?<\/\1\s*>/gi, ' ')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 200)

/** A failure in the server's own words, also where its answer was no JSON. */
export const spokenText = (problem: unknown): string =>
  (problem instanceof ApiError && wordsOf(problem.text)) || errorText(problem)
