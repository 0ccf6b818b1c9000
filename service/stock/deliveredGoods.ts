import { orderPhase } from '@/core/vocab/orderPhases'
import { type Heard, on } from '../core/events'
import { noteBought } from './purchases'

type About = Pick<Heard<'order.arrived'>, 'store' | 'order' | 'at'>
function hear({ store, order: { id }, at }: About) {
  const order = store.order.get(id)
  const isWithBuyer = order?.parcel?.category === 'delivered' || (order && orderPhase(order) === 'done')
  if (isWithBuyer && order.stock_deducted) noteBought(store, id, at)
}
export const deliveredWereBought = [on('order.arrived', hear), on('order.status', hear), on('order.parcel', hear)]
