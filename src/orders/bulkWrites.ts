import { errorText } from '@/core/api/failures'
import { sendJson } from '@/core/api/requests'
import { SECOND_LOOK_MS, watchSending } from '@/core/api/useWrite'
import { wait } from '@/core/time'
import type { BulkStatusResult, KnownOrderRef, OrderDetail, StatusChange } from './order'
import { changeOrder, rereadOrder } from './orderData'

// What is written to many orders at once. One order has `writeOrder`.

/** A marketplace takes one order after the other: as long as more of them are done, it is still at work. */
async function doneAmong(ids: readonly number[], isDone: (now: OrderDetail) => boolean): Promise<number[]> {
  for (let before = -1; ; await wait(SECOND_LOOK_MS)) {
    const done = (await Promise.all(ids.map(rereadOrder))).filter(isDone).map(({ id }) => id)
    if (done.length === ids.length || done.length === before) return done
    before = done.length
  }
}

/** After a lost answer the orders tell which of them are done; `answerOf` says so in its place. */
async function writeOrders<Answer>(
  ids: readonly number[],
  send: () => Promise<Answer>,
  isDone: (now: OrderDetail) => boolean,
  answerOf: (done: readonly number[], problem: unknown) => Answer,
): Promise<Answer> {
  const mayHaveCounted = watchSending()
  const write = send().catch(async (problem) => {
    const done = mayHaveCounted(problem) ? await doneAmong(ids, isDone).catch(() => []) : []
    if (done.length === 0) throw problem
    return answerOf(done, problem)
  })
  return changeOrder(write)
}

export const savePackedBulk = (orders: readonly KnownOrderRef[]) =>
  writeOrders(
    orders.map(({ id }) => id),
    () => sendJson('POST', '/api/orders/pack-bulk', { orders, packed: true }),
    ({ packed_at }) => Boolean(packed_at),
    (done, problem) => {
      // All are marked together: some alone have been packed before.
      if (done.length < orders.length) throw problem
      return { changed: done.length }
    },
  )

export const saveBulkStatus = (order_pks: number[], change: Omit<StatusChange, 'ttn' | 'duplicate_order_id'>) =>
  writeOrders<BulkStatusResult>(
    order_pks,
    () => sendJson('POST', '/api/orders/bulk-status', { order_pks, ...change }),
    ({ status }) => String(status) === change.status,
    (done, problem) => {
      const errors = order_pks.filter((id) => !done.includes(id)).map((id) => ({ id, error: errorText(problem) }))
      return { ok: done.length, total: order_pks.length, failed: errors.length, skipped: 0, errors }
    },
  )
