import type { Question } from '@/core/askFirst'
import { orderNoLabel, pluralUk } from '@/core/format'
import { channelLabel } from '@/core/vocab/channels'
import { nextStatuses, orderPhase, orderStage } from '@/core/vocab/orderPhases'
import type { OrderRecord } from './order'

type Closed = Pick<OrderRecord, 'marketplace' | 'status' | 'ttn' | 'order_id' | 'local_no' | 'delivery_status'>

/** Whether the status ends an order at a channel that takes nothing back. */
function isFinal(marketplace: string, status: string): boolean {
  const phaseOf = (code: string) => orderPhase({ marketplace, status: code })
  return (
    phaseOf(status) === 'done' && nextStatuses({ marketplace, status }).every((code) => phaseOf(code) === 'canceled')
  )
}

/** Who marks goods as delivered that nobody has sent can't take it back, and their buyers wait. */
export function finalQuestion(orders: readonly Closed[], status: string): Question | null {
  const unsent = orders.filter(
    (order) =>
      isFinal(order.marketplace, status) &&
      !order.ttn &&
      ['new', 'working'].includes(orderStage({ ...order, parcel: order.delivery_status })),
  )
  const [first, second] = unsent
  if (!first) return null
  const count = `${unsent.length} ${pluralUk(unsent.length, 'замовлення', 'замовлення', 'замовлень')}`
  return {
    title: `${second ? count : `Замовлення ${orderNoLabel(first)}`} без ТТН уже в ${second ? 'покупців' : 'покупця'}?`,
    text: `«Виконано» — остаточний статус: ${channelLabel(first.marketplace)} не дозволить повернути попередній.`,
    verb: 'Так, виконано',
  }
}
