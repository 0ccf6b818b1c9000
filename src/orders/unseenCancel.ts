import { ifThere } from '@/core/api/ifThere'
import { orderNoLabel } from '@/core/format'
import { ChangedMeanwhile } from '@/core/seen'
import { isMarketplace } from '@/core/vocab/channels'
import { isCanceledStatus, type StatusCode } from '@/core/vocab/orderStatuses'
import { rereadOrder } from './orderData'
import { refreshOrders } from './orderListData'

interface ShownOrder {
  id: number
  marketplace: string
  status: StatusCode
}

/**
 * Nobody brings an order back that a colleague has cancelled since it was `shown`. The check is asked before the orders get
 * another status; its error names the cancelled ones. So the user has seen it then, and the same check lets him go on when
 * he presses again. Marketplaces refuse that themselves, one's own shop and sites don't.
 */
export function unseenCancelCheck(shown: readonly ShownOrder[]) {
  let unseen = shown.filter(({ marketplace, status }) => !isMarketplace(marketplace) && !isCanceledStatus(status))
  return async (status: string) => {
    if (isCanceledStatus(status)) return
    // The server has its own word for a change of an order that is gone.
    const now = (await Promise.all(unseen.map(({ id }) => ifThere(rereadOrder(id))))).flat()
    const canceled = now.filter((order) => isCanceledStatus(order.status))
    if (canceled.length === 0) return
    unseen = unseen.filter(({ id }) => !canceled.some((order) => order.id === id))
    refreshOrders()
    const found = canceled.map((order) => ({
      label: `Замовлення ${orderNoLabel(order)}`,
      seen: 'чинне',
      now: 'скасоване',
    }))
    throw new ChangedMeanwhile(found, canceled)
  }
}
