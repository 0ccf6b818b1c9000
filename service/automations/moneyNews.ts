import { moneyBackText } from '@/orders/moneyBack'
import { newParcel } from '@/orders/owes'
import { matchLines } from '@/shops/bank/matchLines'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { transferUse } from '../payments/transferUse'
import { isCalledIn, ordersToldBy, statementLines, uncreditedFor } from '../shops/bankFacts'
import type { Acting } from './outcome'
import { type ByHand, CREDIT_BY_HAND, handOver, MONEY_BACK_BY_HAND } from './sellerActions'

const TOO_MUCH: ByHand = { title: 'Покупець заплатив зайве: замовлення #{номер}', right: 'bank' }

/** Who has automations at work reads no card, and no statement, of an order: what is left to do there, he is told. */
function goingOn(store: Store, order: OrderFacts | undefined, at: string): Acting | undefined {
  const [run] = order ? store.automationRun.where('order', order.id) : []
  return order && run && { store, order, action: { type: 'task' }, run, origin: '', at }
}

export const tellOfTransfer = on('transfer.received', ({ store, incoming: id, at, isReplay }) => {
  const incoming = store.bankIncoming.get(id)
  if (!incoming || isReplay) return
  // «Замовлення 2 пледи» names none.
  const named = ordersToldBy(store, incoming).filter((one) => isCalledIn(incoming.comment || incoming.description, one))
  const orders = [...transferUse(store, incoming).paid.map(({ order }) => order), ...named]
  for (const { match, amount_uah } of statementLines(store, incoming, () => true)) {
    const order = orders.find(({ order_id }) => order_id === match?.order_id)
    const acting = goingOn(store, order, at)
    const toDo = match && matchLines(match, amount_uah).find(({ state }) => state === 'surplus' || state === 'mismatch')
    if (!order || !acting || !toDo) continue
    const { doubt } = newParcel({ ...order, uncredited: uncreditedFor(store, order) })
    if (toDo.state === 'surplus') handOver(acting, TOO_MUCH, toDo.text, true)
    else handOver(acting, CREDIT_BY_HAND, (!match.doubt && doubt) || toDo.text, true)
  }
})

/** The goods have come back without anybody's press. */
export function leaveMoneyBack(store: Store, order: OrderFacts, at: string) {
  const acting = goingOn(store, order, at)
  const text = moneyBackText({ ...order, delivery_status: order.parcel })
  if (acting && text) handOver(acting, MONEY_BACK_BY_HAND, text)
}
