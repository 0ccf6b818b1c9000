import type { OrderDetail } from './order'
import { checkSeen } from './seenOrder'

type WithTtn = Pick<OrderDetail, 'id' | 'ttn'>
const TTN_FACTS = [['ТТН', ({ ttn }: Partial<WithTtn>) => ttn]] as const

/**
 * For an order as a screen shows it. Only the number that the user sees may be replaced or taken away: the check fails
 * where a colleague's parcel has got one since. Who has been told may go on.
 */
export function ttnGuard(shown: WithTtn) {
  let seen = shown
  return async (wanted: string, now: OrderDetail) => {
    const before = seen
    seen = now
    if (now.ttn !== wanted) await checkSeen(TTN_FACTS, before, now)
  }
}
