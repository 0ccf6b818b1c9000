import { orderChannelLabel } from '@/core/vocab/channels'
import { nextStatuses } from '@/core/vocab/orderPhases'
import { orderStatusLabel, type StatusCode } from '@/core/vocab/orderStatuses'
import type { StatusChange } from '@/orders/order'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { attachWaybill, changeStatus, type OrderFacts } from './orderFacts'

export const hasStatus = (order: OrderFacts, status: StatusCode) => String(order.status) === String(status)

/** Why the channel refuses this change; nothing when it accepts. */
function refusalOf(order: OrderFacts, change: StatusChange): string | null {
  const { marketplace } = order
  if (!nextStatuses(order).includes(change.status)) {
    const [from, to] = [order.status, change.status].map(
      (status) => orderStatusLabel({ marketplace, status: status ?? '' }).label,
    )
    return `${orderChannelLabel(marketplace)} не дозволяє перевести замовлення зі статусу «${from}» у «${to}»`
  }
  if (marketplace === 'prom' && change.status === 'canceled' && !change.reason && !change.cancellation_reason?.trim())
    return 'Для скасування на Prom потрібна причина'
  if (marketplace === 'epicentr' && change.status === 'sent' && !change.ttn?.trim() && !order.ttn)
    return 'Щоб перевести замовлення у «Відправлено», вкажіть номер ТТН'
  if (marketplace === 'rozetka' && change.status === '49' && !/^\d+$/.test(change.duplicate_order_id ?? ''))
    return 'Вкажіть ID замовлення-дубля на Rozetka'
  return null
}

/** Asks the order's channel for another status. It refuses before anything is written; the same status changes nothing. */
export function setOrderStatus(store: Store, order: OrderFacts, change: StatusChange, at: string): OrderFacts {
  if (hasStatus(order, change.status)) return order
  const refusal = refusalOf(order, change)
  if (refusal) refuse(409, refusal)
  const ttn = change.ttn?.trim()
  const shipped =
    order.marketplace === 'epicentr' && change.status === 'sent' && ttn
      ? attachWaybill(store, order, { ttn, delivery_type: 'nova_poshta' }, at)
      : order
  // Rozetka counts its codes as numbers.
  const status = order.marketplace === 'rozetka' ? Number(change.status) : change.status
  return changeStatus(store, shipped, status, at)
}
