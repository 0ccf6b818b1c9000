import { orderStatusLabel } from '@/core/vocab/orderStatuses'
import { logAction } from '../core/actionLog'
import { type Heard, on } from '../core/events'
import type { ReceiptKind } from '../payments/receiptFacts'
import type { OrderFacts } from './orderFacts'
import { shownNumber } from './orderNumbers'

/** A line of the action log about an order. */
export const logOrder = ({ store, order, at }: Pick<Heard<'order.arrived'>, 'store' | 'order' | 'at'>, what: string) =>
  logAction(store, 'order', `Замовлення №${shownNumber(store, order) ?? order.order_id}: ${what}`, at, order.shop_id)

const statusName = ({ marketplace }: OrderFacts, status: string | number) =>
  orderStatusLabel({ marketplace, status }).label

const RECEIPTS: Record<ReceiptKind, string> = {
  sale: 'чек',
  prepay: 'чек передоплати',
  rest: 'чек',
  return: 'чек повернення',
}

export const orderLog = [
  on('order.status', (heard) => {
    const { order, before } = heard
    logOrder(heard, `статус «${statusName(order, before)}» → «${statusName(order, order.status)}»`)
  }),
  on('order.paid', (heard) => logOrder(heard, 'позначено оплаченим')),
  on('order.packed', (heard) => logOrder(heard, 'запаковано')),
  on('order.sentBack', (heard) => logOrder(heard, 'покупець повертає товар')),
  on('order.restocked', (heard) => logOrder(heard, 'товар повернуто на склад')),
  on('order.deleted', (heard) => logOrder(heard, 'видалено')),
  on('waybill.made', (heard) => logOrder(heard, `додано ТТН ${heard.order.ttn}`)),
  on('waybill.removed', (heard) => logOrder(heard, `видалено ТТН ${heard.ttn}`)),
  on('receipt.issued', (heard) => logOrder(heard, `видано ${RECEIPTS[heard.receipt.kind]} № ${heard.receipt.id}`)),
]
