import { isAcceptedByWaybill } from '@/waybills/carrierChoice'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import type { OrderFacts } from '../orders/orderFacts'
import { acceptNew } from '../orders/statusChange'
import { tellingShop } from '../shops/cabinets'
import { endedKeyText } from '../shops/endedKeys'

declare module '../core/facts' {
  interface Facts {
    /** An order that has its waybill, while its marketplace took no key to hear that it is accepted. */
    unheardAcceptance: { id: number }
  }
}

const isHeard = (store: Store, order: OrderFacts) =>
  endedKeyText(store, tellingShop(store, order), order.marketplace) === null

/** What has a waybill is accepted, where the marketplace waits for that. */
export function acceptSent(store: Store, { id }: Pick<OrderFacts, 'id'>, at: string): OrderFacts {
  const order = store.order.get(id) ?? refuse(404, 'Замовлення не знайдено')
  if (!isAcceptedByWaybill(order)) return order
  if (isHeard(store, order)) return acceptNew(store, order, at)
  // The waybill is made all the same.
  store.unheardAcceptance.put({ id })
  return order
}

/** Else the marketplace would cancel, as forgotten, what is on its way. */
export const acceptUnheard: Due = ({ store, at }) => {
  for (const { id } of store.unheardAcceptance.all()) {
    const order = store.order.get(id)
    const isMeant = order?.ttn && isAcceptedByWaybill(order)
    if (isMeant && !isHeard(store, order)) continue
    store.unheardAcceptance.remove(id)
    if (isMeant) acceptNew(store, order, at)
  }
}
