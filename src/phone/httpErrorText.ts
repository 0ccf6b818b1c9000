import { byStatus, detailText } from '@/core/api/failures'

const BY_STATUS: Record<number, string> = {
  401: 'Сесія закінчилась — увійдіть ще раз',
  403: 'Немає доступу до цієї дії',
  404: 'Не знайдено — можливо, вже видалено',
  429: 'Забагато запитів — зачекайте хвилину',
}
const LONGEST_DETAIL = 299
/** A gateway's error page, or a piece of JSON. */
const NOT_FOR_PEOPLE = /^\s*[<{[]/

/** What a person reads of a failed request: the server's own words where they are fit for that. */
export function httpErrorText(status: number, detail?: unknown): string {
  const text = detailText({ detail })
  if (text && text.length <= LONGEST_DETAIL && !NOT_FOR_PEOPLE.test(text)) return text
  if (status >= 500) return 'Сервер тимчасово недоступний — спробуйте ще раз'
  if (status === 0) return 'Немає звʼязку з сервером — спробуйте ще раз'
  return BY_STATUS[status] ?? byStatus(status)
}
