import type { Question } from '@/core/askFirst'
import { orderNoLabel } from '@/core/format'
import { channelLabel, channelOf, isOtherMarket, isOwnSale } from '@/core/vocab/channels'
import { nextStatuses, orderPhase, orderStage } from '@/core/vocab/orderPhases'
import { isCanceledStatus, orderStatusLabel } from '@/core/vocab/orderStatuses'
import { ordersWord } from './badges'
import { demandOf, isCancelingOption, type OrderRecord, type StatusOption } from './order'
import { paidQuestion, type Unpaid } from './paidStatus'

/** What ends an order never stands among its steps: some of Rozetka's codes for it read like one, as «Передоплата» does. */
export const offeredSteps = (marketplace: string, options: readonly StatusOption[]) => ({
  steps: options.filter((option) => !isCancelingOption(option)),
  // Rozetka calls two codes «Повернено», and its second only follows the first.
  ends: options
    .filter(isCancelingOption)
    .filter(({ label }, place, ends) => ends.findIndex((one) => one.label === label) === place),
  endsTitle: marketplace === 'rozetka' ? 'Скасувати через…' : 'Завершити без продажу',
})

/**
 * Epicentr, Kasta, sites and the own shop go step by step, and refuse any other of their codes. A step may have two, and a
 * server offer the one that we don't send: both have one name. Rozetka is asked each time.
 */
export function acceptedNext(order: Stated, options: readonly StatusOption[]) {
  const { marketplace, delivery_status: parcel } = order
  const status = String(order.status ?? '')
  const nameOf = (code: string) => orderStatusLabel({ marketplace, status: code }).label
  const next = nextStatuses({ marketplace, status, parcel }).map(nameOf)
  const accepted = options.filter(({ value }) => value === status || next.includes(nameOf(value)))
  const isByStep = isOtherMarket(marketplace) || isOwnSale(marketplace)
  return isByStep && accepted.length > 0 ? accepted : options
}

type Stated = Pick<OrderRecord, 'marketplace' | 'status'> & Partial<Pick<OrderRecord, 'delivery_status'>>
/** Whether the channel takes an order back from this status. */
const leadsOn = (marketplace: string, status: string) =>
  !nextStatuses({ marketplace, status }).every((code) => orderPhase({ marketplace, status: code }) === 'canceled')

/**
 * Asked before an order is cancelled for good; `what` names it, or how many there are. Whoever is asked for a reason has time
 * to think, and in one's own shop nobody asks.
 */
export function cancelQuestion(marketplace: string, status: string, what: string): Question | null {
  const isOwn = channelOf(marketplace) === 'manual'
  if (!isCanceledStatus(status) || isOwn || demandOf(marketplace, status) === 'reason') return null
  if (leadsOn(marketplace, status)) return null
  const { label } = orderStatusLabel({ marketplace, status })
  return {
    title: `Скасувати ${what} назавжди?`,
    text: `Статус буде «${label}», і повернути в роботу ${channelLabel(marketplace)} вже не дозволить.`,
    verb: 'Скасувати назавжди',
    refusal: 'Не скасовувати',
    isDanger: true,
  }
}

type Closed = Pick<OrderRecord, 'marketplace' | 'status' | 'ttn' | 'order_id' | 'local_no' | 'delivery_status'>

/** Who marks goods as delivered that nobody has sent can't take it back, and their buyers wait. */
function doneQuestion(orders: readonly Closed[], status: string): Question | null {
  const unsent = orders.filter(
    (order) =>
      orderPhase({ ...order, status }) === 'done' &&
      !leadsOn(order.marketplace, status) &&
      !order.ttn &&
      ['new', 'working'].includes(orderStage({ ...order, parcel: order.delivery_status })),
  )
  const [first, second] = unsent
  if (!first) return null
  const what = second ? `${unsent.length} ${ordersWord(unsent.length)}` : `Замовлення ${orderNoLabel(first)}`
  return {
    title: `${what} без ТТН уже в ${second ? 'покупців' : 'покупця'}?`,
    text: `«Виконано» — остаточний статус: ${channelLabel(first.marketplace)} не дозволить повернути попередній.`,
    verb: 'Так, виконано',
    refusal: 'Ще ні',
  }
}

/** For orders of one channel, before they get a status that notes their money, or from which it takes none back. */
export function statusQuestion(orders: readonly (Closed & Unpaid)[], status: string): Question | null {
  const [first, second] = orders
  if (!first) return null
  const what = second ? `${orders.length} ${ordersWord(orders.length)}` : `замовлення ${orderNoLabel(first)}`
  return paidQuestion(orders, status) ?? cancelQuestion(first.marketplace, status, what) ?? doneQuestion(orders, status)
}
