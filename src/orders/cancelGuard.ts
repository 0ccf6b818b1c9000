import { isRefusal } from '@/core/api/failures'
import { orderNoLabel } from '@/core/format'
import { ChangedMeanwhile } from '@/core/seen'
import { isMarketplace } from '@/core/vocab/channels'
import { isCanceledStatus, type StatusCode } from '@/core/vocab/orderStatuses'
import { refreshOrders, rereadOrder } from './orderData'

interface ShownOrder {
  id: number
  marketplace: string
  status: StatusCode
}

/** The server has its own word for a change of an order that is gone. */
async function readIfThere(id: number) {
  try {
    return [await rereadOrder(id)]
  } catch (problem) {
    if (isRefusal(problem) && problem.status === 404) return []
    throw problem
  }
}

/**
 * For orders as a screen shows them. The check, asked before they get another status, fails when a colleague has
 * cancelled one since: it would come back unseen. Marketplaces refuse that themselves, one's own shop and sites don't.
 * Who has been told may go on.
 */
export function cancelGuard(shown: readonly ShownOrder[]) {
  let open = shown.filter(({ marketplace, status }) => !isMarketplace(marketplace) && !isCanceledStatus(status))
  return async (status: string) => {
    if (isCanceledStatus(status)) return
    const now = (await Promise.all(open.map(({ id }) => readIfThere(id)))).flat()
    const canceled = now.filter((order) => isCanceledStatus(order.status))
    if (canceled.length === 0) return
    open = open.filter(({ id }) => !canceled.some((order) => order.id === id))
    refreshOrders()
    const found = canceled.map((order) => ({
      label: `Замовлення ${orderNoLabel(order)}`,
      seen: 'чинне',
      now: 'скасоване',
    }))
    throw new ChangedMeanwhile(found, canceled)
  }
}
