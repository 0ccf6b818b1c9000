import { at } from '@/core/api/contract'
import { isUnanswered, isUnclear } from '@/core/api/failures'
import { markedKey } from '@/core/api/reads'
import { untilWritten, writeBeside } from '@/core/api/writeRecord'
import './ordersContract'
import { readBefore } from '@/core/seen'
import type { StorageKey } from '@/core/storage'
import { wait } from '@/core/time'
import { keptByOrder } from './keptByOrder'
import type { OrderDetail } from './order'
import { checkSeen, type SeenOrder } from './seenOrder'

const addressOf = (id: number | string) => at('/api/orders/:id', { id })
/** The queue of what a carrier is asked for an order. Only who needs the parcel's number waits for it. */
export const carrierQueue = (id: number | string) => `carrier:${addressOf(id)}`
/** The same for a register. Who waits for an order's address waits for it: what it takes down changes what is left to pay. */
export const registerQueue = (id: number | string) => markedKey(addressOf(id), 'register')
/** For whoever takes an order's money, and knows it by its number alone: he waits for the papers of all. */
export const untilPapersMade = () => untilWritten(carrierQueue(''), addressOf(''))

/** What was asked for longer ago has come to nothing. */
const LONGEST_WORK_MS = 60_000
const LOOK_MS = 3_000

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

/**
 * For what costs money each time, as a carrier's waybill or a register's receipt: an order never gets it twice, in
 * however many tabs it is asked for. The order is read again first, and once more when no answer came. Requests that
 * nobody has seen answered are kept under `key`, also after a reload. The function answers null when there was nothing
 * to ask for, or when the order tells what the lost answer did not.
 */
export function paidRequests(key: StorageKey, queueOf: (id: number) => string) {
  const unsettled = keptByOrder(key, LONGEST_WORK_MS)

  /** The order that may be asked for, none when it is done already. */
  async function orderToAsk(now: OrderDetail, { reread, isDone, onWait }: PaidRequest<unknown>) {
    for (let order = now, isWaiting = false; ; isWaiting = true) {
      if (isDone(order)) {
        unsettled.drop(order.id)
        return null
      }
      if (!unsettled.get(order.id)) return order
      if (!isWaiting) onWait()
      await wait(LOOK_MS)
      order = await readBefore(reread(order.id))
    }
  }

  async function ask<T>(request: PaidRequest<T>): Promise<T | null> {
    const { seen, facts, reread, isDone, send } = request
    const record = { key: addressOf(seen.id), read: () => reread(seen.id) }
    let asked: OrderDetail | null = null
    let isSettled = true
    const answer = writeBeside(queueOf(seen.id), record, {
      async send(_, now) {
        const order = await orderToAsk(now, request)
        if (!order) return null
        await checkSeen(facts, seen, order)
        asked = order
        unsettled.set(seen.id, { since: Date.now() })
        return send(order)
      },
      isDone: (now) => asked !== null && isDone(now, asked),
    })
    try {
      return (await answer) ?? null
    } catch (problem) {
      isSettled = !isUnanswered(problem) && !isUnclear(problem)
      throw problem
    } finally {
      if (asked && isSettled) unsettled.drop(seen.id)
      else if (asked) unsettled.set(seen.id, { since: Date.now() })
    }
  }

  // What one tab stores, another may read too late. Browsers know locks only on a secure page.
  return async <T>(request: PaidRequest<T>): Promise<T | null> =>
    navigator.locks ? navigator.locks.request(`${key}:${request.seen.id}`, () => ask(request)) : ask(request)
}
