import { errorText, isRefusal } from '@/core/api/failures'

/** What an error page says, without its markup. */
export const wordsOf = (page: string): string =>
  page
    .replace(/<(script|style|title)\b[\s\S]*?<\/\1\s*>/gi, ' ')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 200)

/** Why a carrier made no waybill, in words for the seller: the server's own, else what its error page stands for. */
export function sendingProblem(problem: unknown, otherwise?: string): string {
  if (!isRefusal(problem) || problem.body) return errorText(problem, otherwise)
  if (problem.status === 502 || problem.status === 504)
    return 'Сервер не відповів вчасно. Спробуй ще раз через хвилину.'
  if (problem.status === 401) return 'Сесія завершилась — перезайди.'
  return wordsOf(problem.text) || problem.detail
}
