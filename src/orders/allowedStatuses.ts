import { notMine } from '@/core/notMine'
import { isCancelingOption, type StatusOption } from './order'

/** What this person may choose of them, and whose work the others are. */
export function allowedStatuses(statuses: readonly StatusOption[]) {
  const refusal = notMine('order_cancel', 'скасувати замовлення')
  const options = refusal ? statuses.filter((one) => !isCancelingOption(one)) : statuses
  return { options, refusal: options.length < statuses.length ? refusal : null }
}
