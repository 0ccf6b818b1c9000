import { isAcceptedByWaybill } from '@/waybills/carrierChoice'
import type { Due } from '../core/due'
import { on } from '../core/events'
import type { Store } from '../core/facts'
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

/** What has a waybill is accepted, where the marketplace waits for that, whoever has made it. */
export const acceptSent = on('waybill.made', ({ store, order: { id }, at, isReplay }) => {
  const order = store.order.get(id)
  if (isReplay || !order || !isAcceptedByWaybill(order)) return
  if (isHeard(store, order)) acceptNew(store, order, at)
  // The waybill is made all the same.
  else store.unheardAcceptance.put({ id })
})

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
