import { isSentBack } from '@/core/vocab/delivery'
import { orderPhase } from '@/core/vocab/orderPhases'
import { type Heard, on } from '../core/events'
import { noteBought } from './purchases'
import { orderHolder } from './soldCosts'

type About = Pick<Heard<'order.arrived'>, 'store' | 'order' | 'at'>
function hear({ store, order: { id }, at }: About) {
  const order = store.order.get(id)
  if (!order?.stock_deducted) return
  const parcel = order.parcel?.category
  // A refused parcel brings its goods back to the shelf.
  if (parcel === 'delivered' || isSentBack(parcel) || orderPhase(order) === 'done')
    noteBought(store, orderHolder(id), at)
}
export const deliveredWereBought = [on('order.arrived', hear), on('order.status', hear), on('order.parcel', hear)]
