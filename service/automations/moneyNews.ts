import { moneyBackText } from '@/orders/moneyBack'
import { newParcel } from '@/orders/owes'
import { matchLines } from '@/shops/bank/matchLines'
import { type Heard, on } from '../core/events'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { overpaidFor } from '../orders/orderMoney'
import { owedFor } from '../orders/orderState'
import { transferUse } from '../payments/transferUse'
import {
  type BankIncomingFacts,
  isCalledIn,
  markedFor,
  openFor,
  ordersToldBy,
  statementLines,
  uncreditedFor,
} from '../shops/bankFacts'
import type { Acting } from './outcome'
import { type ByHand, CREDIT_BY_HAND, handOver, MONEY_BACK_BY_HAND } from './sellerActions'
import { CREDIT_TASK, closeTasks, isTaskOpen } from './taskEnds'

const TOO_MUCH: ByHand = { title: 'Покупець заплатив зайве: замовлення #{номер}', right: 'bank' }

/** Who has automations at work reads no card, and no statement, of an order: what is left to do there, he is told. */
function goingOn(store: Store, order: OrderFacts | undefined, at: string): Acting | undefined {
  const [run] = order ? store.automationRun.where('order', order.id) : []
  return order && run && { store, order, action: { type: 'task' }, run, origin: '', at }
}

interface MoneyToDo {
  order: OrderFacts
  byHand: ByHand
  text: string
}
/** What the seller has to do about a transfer, as it stands now. */
function toDoWith(store: Store, incoming: BankIncomingFacts): MoneyToDo[] {
  // «Замовлення 2 пледи» names none.
  const named = ordersToldBy(store, incoming).filter((one) => isCalledIn(incoming.comment || incoming.description, one))
  const orders = [...transferUse(store, incoming).paid.map(({ order }) => order), ...named]
  return statementLines(store, incoming, () => true).flatMap(({ match, amount_uah }): MoneyToDo[] => {
    const order = orders.find(({ order_id }) => order_id === match?.order_id)
    const toDo = match && matchLines(match, amount_uah).find(({ state }) => state === 'surplus' || state === 'mismatch')
    if (!order || !toDo) return []
    if (toDo.state === 'surplus') return [{ order, byHand: TOO_MUCH, text: toDo.text }]
    const { doubt } = newParcel({ ...order, uncredited: uncreditedFor(store, order) })
    return [{ order, byHand: CREDIT_BY_HAND, text: (!match.doubt && doubt) || toDo.text }]
  })
}

const tellOfTransfer = on('transfer.received', ({ store, incoming: id, at, isReplay }) => {
  const incoming = store.bankIncoming.get(id)
  if (!incoming || isReplay) return
  for (const { order, byHand, text } of toDoWith(store, incoming)) {
    const acting = goingOn(store, order, at)
    if (acting) handOver(acting, byHand, text, true)
  }
})

/** What waited to be credited is too much once the carrier takes it all, or nothing is sold: then it is to go back. */
function followOrder(heard: Heard<'order.arrived'>) {
  const { store, order, at, isReplay } = heard
  if (isReplay || !isTaskOpen(store, order, CREDIT_TASK)) return
  const { refusal, doubt } = owedFor({ ...order, uncredited: uncreditedFor(store, order) })
  if (!refusal && doubt) return
  closeTasks(heard, 'credited')
  // Of what the mark «Оплачено» stands for, nothing is too much.
  const left = openFor(store, order).filter((incoming) => !markedFor(store, incoming))
  for (const one of left.flatMap((incoming) => toDoWith(store, incoming))) {
    const acting = one.order.id === order.id && one.byHand === TOO_MUCH && goingOn(store, order, at)
    if (acting) handOver(acting, TOO_MUCH, one.text)
  }
}
/** Left open, they would have somebody pay the buyer back a second time. */
const closeGivenBack = on('order.refunded', (heard) => {
  const { order } = heard
  if (!moneyBackText({ ...order, delivery_status: order.parcel })) closeTasks(heard, 'paid_back')
  if (!overpaidFor(order)) closeTasks(heard, 'surplus_gone')
})

export const moneyListeners = [
  tellOfTransfer,
  closeGivenBack,
  on('order.prepaid', (heard) => followOrder(heard)),
  on('order.paid', (heard) => followOrder(heard)),
  on('order.status', (heard) => followOrder(heard)),
  on('order.parcel', (heard) => followOrder(heard)),
]

/** The goods have come back without anybody's press. */
export function leaveMoneyBack(store: Store, order: OrderFacts, at: string) {
  const acting = goingOn(store, order, at)
  const text = moneyBackText({ ...order, delivery_status: order.parcel })
  if (acting && text) handOver(acting, MONEY_BACK_BY_HAND, text)
}
