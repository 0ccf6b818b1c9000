import { sendEvent } from './events'
import { writeSession } from './storage'

/** Searches the orders for `q`. Their screen may be on the page already or come only with `goThere`: it is told both ways. */
export function searchOrders(q: string, goThere: () => void, ms: number) {
  writeSession('kx_pending_order_search', JSON.stringify({ q }))
  goThere()
  setTimeout(() => sendEvent('open-order', { q }), ms)
}
