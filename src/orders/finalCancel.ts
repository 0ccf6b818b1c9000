import type { Question } from '@/core/askFirst'
import { channelLabel, channelOf } from '@/core/vocab/channels'
import { nextStatuses } from '@/core/vocab/orderPhases'
import { isCanceledStatus, orderStatusLabel } from '@/core/vocab/orderStatuses'
import { demandOf, isCancelingOption, type StatusOption } from './order'

/** What ends an order never stands among its steps: some of Rozetka's codes for it read like one, as «Передоплата» does. */
export const offeredSteps = (marketplace: string, options: readonly StatusOption[]) => ({
  steps: options.filter((option) => !isCancelingOption(option)),
  ends: options.filter(isCancelingOption),
  endsTitle: marketplace === 'rozetka' ? 'Скасувати через…' : 'Завершити без продажу',
})

/** Who is asked for a reason has time to think, and in one's own shop all can be taken back. */
const isFinal = (marketplace: string, status: string) =>
  isCanceledStatus(status) &&
  channelOf(marketplace) !== 'manual' &&
  demandOf(marketplace, status) !== 'reason' &&
  nextStatuses({ marketplace, status }).every(isCanceledStatus)

/** Asked before an order gets a status from which its channel never lets it back. `what` is its number, or how many there are. */
export function finalCancelQuestion(marketplace: string, status: string, what: string): Question | undefined {
  if (!isFinal(marketplace, status)) return undefined
  const { label } = orderStatusLabel({ marketplace, status })
  return {
    title: `Скасувати ${what} назавжди?`,
    text: `Статус буде «${label}», і повернути в роботу ${channelLabel(marketplace)} вже не дозволить.`,
    verb: 'Скасувати назавжди',
    refusal: 'Не скасовувати',
    isDanger: true,
  }
}
