import type { OrderDetail } from './order'
import { checkSeen } from './seenOrder'

type WithTtn = Pick<OrderDetail, 'id' | 'ttn'>
const TTN_FACTS = [['ТТН', ({ ttn }: Partial<WithTtn>) => ttn]] as const

/**
 * Nobody replaces or takes away a parcel's number that he has not seen. The check gets the number that is wanted and the
 * order as it is now. It fails where a colleague's parcel has got a number since the order was `shown`, and its error
 * names that number. So the user has seen it then, and the same check lets him go on when he presses again.
 */
export function unseenTtnCheck(shown: WithTtn) {
  let lastSeen = shown
  return async (wanted: string, now: OrderDetail) => {
    const before = lastSeen
    lastSeen = now
    if (now.ttn !== wanted) await checkSeen(TTN_FACTS, before, now)
  }
}
