import { at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { offerBack } from '@/core/api/offerBack'
import { readOnce, sendJson } from '@/core/api/requests'
import { SECOND_LOOK_MS, watchSending } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { wait } from '@/core/time'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { namedOrders } from './bulk/bulkRules'
import { canceledParcelText } from './canceledParcel'
import type { BulkStatusResult, KnownOrderRef, OrderDetail, StatusChange } from './order'
import { changeOrder, rereadOrder } from './orderData'
import { tellAfter } from './tellLeftToDo'

// What is written to many orders at once. One order has `writeOrder`.

/** A marketplace takes one order after the other: as long as fewer are left, it is still at work. */
async function undoneAmong(ids: readonly number[], isDone: (now: OrderDetail) => boolean): Promise<readonly number[]> {
  for (let left = ids, isFirst = true; ; isFirst = false) {
    const now = await Promise.all(left.map(rereadOrder))
    const undone = now.filter((order) => !isDone(order)).map(({ id }) => id)
    if (undone.length === 0 || (undone.length === left.length && !isFirst)) return undone
    left = undone
    await wait(SECOND_LOOK_MS)
  }
}

/** After a lost answer the orders tell which of them were left out; `answerOf` says so in its place. */
async function writeOrders<Answer>(
  ids: readonly number[],
  send: () => Promise<Answer>,
  isDone: (now: OrderDetail) => boolean,
  answerOf: (undone: readonly number[], problem: unknown) => Answer,
): Promise<Answer> {
  const mayHaveCounted = watchSending()
  const write = send().catch(async (problem) => {
    const undone = mayHaveCounted(problem) ? await undoneAmong(ids, isDone).catch(() => ids) : ids
    if (undone.length === ids.length) throw problem
    return answerOf(undone, problem)
  })
  return changeOrder(write)
}

/**
 * Which of these orders are cancelled by now. The user is told of those whose boxes may stand among the others. One request
 * names all that are cancelled, and those that are meant then tell it themselves.
 */
export async function tellCanceled(orders: readonly KnownOrderRef[]): Promise<readonly OrderDetail[]> {
  const query = { marketplace: 'all', period: 'all', days: 9999, status: 'canceled', ids_only: true }
  const { items } = await readOnce(at('/api/orders/list', query), { cache: 'no-store' })
  const named = new Set(items.map(({ id }) => id))
  const now = await Promise.all(orders.filter(({ id }) => named.has(id)).map(({ id }) => rereadOrder(id)))
  const canceled = now.filter(({ status }) => isCanceledStatus(status))
  const toStop = canceled.filter(canceledParcelText)
  if (toStop.length > 0)
    showToast({
      ok: false,
      title: `Скасовано, не відправляйте: ${toStop.length}`,
      text: namedOrders(toStop.map(orderNoLabel)),
      ms: 20_000,
    })
  return canceled
}
/** What is cancelled counts as packed in no way, or it would still do so once it is restored. */
export async function withoutCanceled<Order extends KnownOrderRef>(orders: readonly Order[]): Promise<Order[]> {
  const canceled = await tellCanceled(orders)
  return orders.filter(({ id }) => !canceled.some((one) => one.id === id))
}

export const savePackedBulk = (orders: readonly KnownOrderRef[], packed = true) =>
  writeOrders(
    orders.map(({ id }) => id),
    () => sendJson('POST', '/api/orders/pack-bulk', { orders, packed }),
    ({ packed_at }) => Boolean(packed_at) === packed,
    (undone, problem) => {
      // All are marked together: some alone have been packed before.
      if (undone.length > 0) throw problem
      return { changed: orders.length }
    },
  )

export function saveBulkStatus(order_pks: number[], change: Omit<StatusChange, 'ttn' | 'duplicate_order_id'>) {
  const write = writeOrders<BulkStatusResult>(
    order_pks,
    () => sendJson('POST', '/api/orders/bulk-status', { order_pks, ...change }),
    ({ status }) => String(status) === change.status,
    (undone, problem) => {
      const [total, failed] = [order_pks.length, undone.length]
      const errors = undone.map((id) => ({ id, error: errorText(problem) }))
      return { ok: total - failed, total, failed, skipped: 0, errors }
    },
  )
  void tellAfter(write, change, order_pks)
  return write
}

/**
 * For a notice with "Скасувати". `known` are those that were not packed as far as this window knows: where the server has
 * changed another number, nobody can tell which to take back.
 */
export function tellPacked(changed: number, orders: readonly KnownOrderRef[], known: readonly KnownOrderRef[]) {
  const done = `Позначено «Запаковано»: ${changed} з ${orders.length}`
  if (changed > 0 && changed === known.length) offerBack({ done, back: () => savePackedBulk(known, false) })
  else showToast({ ok: true, title: done })
}
