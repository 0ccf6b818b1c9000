import { isUnanswered, isUnclear } from '@/core/api/failures'
import type { StorageKey } from '@/core/storage'
import { wait } from '@/core/time'
import { keptByOrder } from './keptByOrder'
import type { OrderDetail } from './order'
import { checkSeen, type SeenOrder } from './seenOrder'

/** A gateway gives up after a minute; a connection that broke in silence never would. */
export const untilLongestAnswer = () => AbortSignal.timeout(90_000)
/** What was asked for longer ago has come to nothing. */
const LONGEST_WORK_MS = 60_000
const LOOK_MS = 3_000

/** A gateway gives up before a carrier or a register does: what they made may show a little later. */
const SECOND_LOOK_MS = 4_000

/** How a face of the client, the workspace or the phone, gets at its orders. */
export interface OrderSource {
  /** From the server itself. An offline copy would deny a waybill just when one may have been made. */
  reread: (orderId: number) => Promise<OrderDetail>
  /** Brings the face's screens up to date after a change. */
  refresh: () => unknown
}

interface PaidRequest<T> extends Pick<OrderSource, 'reread'> {
  /** What the user has decided by, and the facts of it that count. When they differ by now, nothing is sent. */
  seen: SeenOrder
  facts: Parameters<typeof checkSeen>[0]
  /** Whether the order leaves nothing to ask for. After a lost answer `asked` is the order as it was before. */
  isDone: (now: OrderDetail, asked?: OrderDetail) => boolean
  /** An earlier request may still bring what is asked for. It is waited for, unless this throws. */
  onWait: () => void
  send: (order: OrderDetail) => Promise<T>
}

/** After a lost answer: whether the order has all the same what was asked for. */
async function isThereAfterAll(look: () => Promise<boolean>): Promise<boolean> {
  try {
    if (await look()) return true
    await wait(SECOND_LOOK_MS)
    return await look()
  } catch {
    return false // whoever tries again looks first
  }
}

/**
 * For what costs money each time, as a carrier's waybill or a register's receipt: an order never gets it twice, in
 * however many tabs it is asked for. The order is read again first, and once more when no answer came. Requests that
 * nobody has seen answered are kept under `key`, also after a reload. The function answers null when there was nothing
 * to ask for, or when the order tells what the lost answer did not.
 */
export function paidRequests(key: StorageKey) {
  const unsettled = keptByOrder(key, LONGEST_WORK_MS)

  /** The order that may be asked for, none when it is done already. */
  async function orderToAsk(
    orderId: number,
    { reread, isDone, onWait }: PaidRequest<unknown>,
  ): Promise<OrderDetail | null> {
    for (let isWaiting = false; ; isWaiting = true) {
      const order = await reread(orderId)
      if (isDone(order)) {
        unsettled.drop(orderId)
        return null
      }
      if (!unsettled.get(orderId)) return order
      if (!isWaiting) onWait()
      await wait(LOOK_MS)
    }
  }

  async function ask<T>(request: PaidRequest<T>): Promise<T | null> {
    const orderId = request.seen.id
    const order = await orderToAsk(orderId, request)
    if (!order) return null
    await checkSeen(request.facts, request.seen, order)
    unsettled.set(orderId, { since: Date.now() })
    let isSettled = true
    try {
      return await request.send(order)
    } catch (problem) {
      if (isUnanswered(problem) || isUnclear(problem)) {
        unsettled.set(orderId, { since: Date.now() })
        isSettled = await isThereAfterAll(async () => request.isDone(await request.reread(orderId), order))
        if (isSettled) return null
      }
      throw problem
    } finally {
      if (isSettled) unsettled.drop(orderId)
    }
  }

  // What one tab stores, another may read too late. Browsers know locks only on a secure page.
  return async <T>(request: PaidRequest<T>): Promise<T | null> =>
    navigator.locks ? navigator.locks.request(`${key}:${request.seen.id}`, () => ask(request)) : ask(request)
}
