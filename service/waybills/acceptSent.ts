import { isAcceptedByWaybill } from '@/waybills/carrierChoice'
import type { Due } from '../core/due'
import { on } from '../core/events'
import { acceptNew } from '../orders/statusChange'
import { unheardText } from '../shops/cabinets'

declare module '../core/facts' {
  interface Facts {
    /** An order that has its waybill, while its marketplace could not hear that it is accepted. */
    unheardAcceptance: { id: number }
  }
}

/** What has a waybill is accepted, where the marketplace waits for that, whoever has made it. */
export const acceptSent = on('waybill.made', ({ store, order: { id }, at, isReplay }) => {
  const order = store.order.get(id)
  if (isReplay || !order || !isAcceptedByWaybill(order)) return
  if (!unheardText(store, order)) acceptNew(store, order, at)
  // The waybill is made all the same.
  else store.unheardAcceptance.put({ id })
})

/** Else the marketplace would cancel, as forgotten, what is on its way. */
export const acceptUnheard: Due = ({ store, at }) => {
  for (const { id } of store.unheardAcceptance.all()) {
    const order = store.order.get(id)
    const isMeant = order?.ttn && isAcceptedByWaybill(order)
    if (isMeant && unheardText(store, order)) continue
    store.unheardAcceptance.remove(id)
    if (isMeant) acceptNew(store, order, at)
  }
}
