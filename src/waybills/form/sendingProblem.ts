import { errorText, isRefusal } from '@/core/api/failures'
import { wordsOf } from '@/core/api/pageWords'

/** Why a carrier made no waybill, in words for the seller: the server's own, else what its error page stands for. */
export function sendingProblem(problem: unknown, otherwise?: string): string {
  if (!isRefusal(problem) || problem.body) return errorText(problem, otherwise)
  if (problem.status === 502 || problem.status === 504)
    return 'Сервер не відповів вчасно. Спробуй ще раз через хвилину.'
  if (problem.status === 401) return 'Сесія завершилась — перезайди.'
  return wordsOf(problem.text) || problem.detail
}
