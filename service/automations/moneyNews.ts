import { newParcel } from '@/orders/owes'
import { matchLines } from '@/shops/bank/matchLines'
import { on } from '../core/events'
import { transferUse } from '../payments/transferUse'
import { ordersToldBy, statementLines, uncreditedFor } from '../shops/bankFacts'
import { type ByHand, CREDIT_BY_HAND, handOver } from './sellerActions'

const TOO_MUCH: ByHand = { title: 'Покупець заплатив зайве: замовлення #{номер}', right: 'bank' }

/** Of an order that goes on by itself nobody reads the statement: what is left to do there, the seller is told. */
export const tellOfTransfer = on('transfer.received', ({ store, incoming: id, at, isReplay }) => {
  const incoming = store.bankIncoming.get(id)
  if (!incoming || isReplay) return
  const orders = [...transferUse(store, incoming).paid.map(({ order }) => order), ...ordersToldBy(store, incoming)]
  for (const { match, amount_uah } of statementLines(store, incoming, () => true)) {
    const order = orders.find(({ order_id }) => order_id === match?.order_id)
    const run = order && store.automationRun.where('order', order.id).find(({ status }) => status !== 'skipped')
    const toDo = match && matchLines(match, amount_uah).find(({ state }) => state === 'surplus' || state === 'mismatch')
    if (!run || !toDo) continue
    const acting = { store, order, action: { type: 'task' }, run, origin: '', at } as const
    const { doubt } = newParcel({ ...order, uncredited: uncreditedFor(store, order) })
    if (toDo.state === 'surplus') handOver(acting, TOO_MUCH, toDo.text, true)
    else handOver(acting, CREDIT_BY_HAND, (!match.doubt && doubt) || toDo.text, true)
  }
})
