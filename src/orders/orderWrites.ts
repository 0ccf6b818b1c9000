import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { refreshKeys } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { writeRecord } from '@/core/api/writeRecord'
import { showToast } from '@/core/events'
import { normKey, orderNoLabel } from '@/core/format'
import { having } from '@/core/merged'
import { formatShortDateTime } from '@/core/time'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { fulfillingShopId, type OrderDetail, type OrderRecord, type StatusChange, withRow } from './order'
import { type NamedOrder, namedOrder, rereadOrder } from './orderData'
import { leftRows, type OrderId, orderAddress, refreshWithOrders } from './orderListData'
import { carrierQueue, registerQueue } from './paidRequest'
import { isPaidByStatus, markPaidWith } from './paidStatus'
import { checkSeen, packingFacts } from './seenOrder'
import { tellAfter } from './tellLeftToDo'

// What is written to one order. The list of orders, which has to be there first, needs none of it.

/** An order, for whoever writes it or needs it as it is. */
export const orderRecord = (id: OrderId) => ({
  key: orderAddress(id),
  read: () => rereadOrder(id),
  refresh: () => refreshWithOrders(),
})
/**
 * The one way to change a single order. `isDone`: whether the order tells that it was done, where only the answer was
 * lost.
 */
export const writeOrder = <T>(
  id: OrderId,
  send: (wanted: OrderDetail, now: OrderDetail) => Promise<T>,
  isDone: (now: OrderDetail) => boolean,
  refresh: () => Promise<unknown> = () => refreshWithOrders(),
) => writeRecord({ ...orderRecord(id), refresh }, { send, isDone })

/** What waybills and receipts go by: one that is being made goes by the order as it was. */
export const writeAfterPapers = (id: OrderId, send: () => Promise<unknown>, isDone: (now: OrderDetail) => boolean) =>
  writeRecord(orderRecord(id), { send, isDone }, carrierQueue(id), registerQueue(id))

/** `check` looks at the order when the change's turn has come, and throws where it must not go. */
export function saveOrderStatus(
  id: OrderId,
  change: StatusChange,
  check?: (now: OrderDetail) => Promise<unknown>,
  refresh: () => Promise<unknown> = () => refreshWithOrders(),
) {
  const isDone = (now: OrderDetail) => String(now.status) === change.status && !isPaidByStatus(now, change.status)
  async function send(_: unknown, now: OrderDetail) {
    await check?.(now)
    await markPaidWith(change.status, now)
    await sendJson('PATCH', at('/api/orders/:id/status', { id }), change).catch(async (problem) => {
      // Somebody else was faster: the order stands where it should.
      if (!isRefusal(problem) || !(await rereadOrder(id).then(isDone, () => false))) throw problem
    })
  }
  // Waybills and receipts go by its money too.
  const queues = change.ttn ? [carrierQueue(id)] : change.status === 'paid' ? [carrierQueue(id), registerQueue(id)] : []
  const write = writeRecord({ ...orderRecord(id), refresh }, { send, isDone }, ...queues)
  void tellAfter(write, change, [Number(id)])
  return write
}

export const saveOrderCrmStatus = (id: OrderId, crm_status_id: number | null) =>
  writeOrder(
    id,
    () => sendJson('PATCH', at('/api/orders/:id/crm-status', { id }), { status_id: crm_status_id }),
    having({ crm_status_id }),
  )

export const linkOrderItem = (id: OrderId, itemId: number, master_sku: string) =>
  writeOrder(
    id,
    () => sendJson('POST', at('/api/orders/:id/items/:item/link', { id, item: itemId }), { master_sku }),
    ({ items }) =>
      items.some(({ id, sku, unlinked }) => id === itemId && !unlinked && normKey(sku) === normKey(master_sku)),
  )

export const saveRozetkaQuantities = (id: OrderId, changes: { purchase_id: number; quantity: number }[]) =>
  writeAfterPapers(
    id,
    () => sendJson('POST', at('/api/orders/:id/rozetka-quantities', { id }), { items: changes }),
    ({ items }) => changes.every((change) => items.some(having(change))),
  )

export const saveRozetkaPayment = (id: OrderId, method: { id: number; name: string }) =>
  writeAfterPapers(
    id,
    () => sendJson('PUT', at('/api/orders/:id/rozetka-payment', { id }), { payment_method_id: method.id }),
    having({ payment_option_name: method.name }),
  )

export const taggedOrder = (id: OrderId) => ({
  ...orderRecord(id),
  refresh: () => refreshWithOrders('/api/tags/popular'),
})
export const saveTags = (id: OrderId, tags: string[]) => sendJson('PATCH', at('/api/orders/:id/tags', { id }), { tags })

export const saveFulfillShop = (id: OrderId, shop_id: number) =>
  writeAfterPapers(
    id,
    () => sendJson('PATCH', at('/api/orders/:id/fulfill-shop', { id }), { shop_id }),
    (now) => fulfillingShopId(now) === shop_id,
  )

/** The other orders whose goods travel in the same parcel. */
export async function readParcelMates({ id, ttn }: Pick<OrderDetail, 'id' | 'ttn'>): Promise<OrderDetail[]> {
  if (!ttn) return []
  const query = { marketplace: 'all', period: 'all', days: 9999, search: ttn, page: 1, page_size: 50 }
  const { items } = await readOnce(at('/api/orders/list', query))
  const mates = items.filter((row) => row.ttn === ttn && row.id !== id && !isCanceledStatus(row.status))
  return Promise.all(mates.map((mate) => rereadOrder(mate.id)))
}

/** After every unit was scanned into the parcel, which takes its time: the order may be another by then. */
export const packOrder = (seen: OrderDetail) =>
  writeRecord(orderRecord(seen.id), {
    async send(_, now) {
      await checkSeen(packingFacts(seen), seen, now)
      await sendJson('POST', at('/api/orders/:id/pack', { id: seen.id }))
    },
    isDone: ({ packed_at }) => Boolean(packed_at),
  })

/** Rows that have left their list stand in the table as their orders now are. */
export async function readLeftRows(rows: readonly OrderRecord[]) {
  async function rowNow(row: OrderRecord): Promise<OrderRecord> {
    const {
      status,
      status_label_uk,
      is_canceled,
      packed,
      packed_at,
      ttn,
      ttn_printed,
      delivery_status,
      payment_status,
    } = withRow(await rereadOrder(row.id), row)
    const parcel = { packed, packed_at, ttn, ttn_printed, delivery_status }
    return { ...row, status, status_label_uk, is_canceled, payment_status, ...parcel }
  }
  const read = await Promise.all(rows.map((row) => rowNow(row).catch(() => row)))
  leftRows.set([...leftRows.current()].map((row) => read[rows.indexOf(row)] ?? row))
}

/** For whoever marks a box without a scanner. `onRead` hears when the order has just been read. */
export function writePacked(
  { id, marketplace, shop_id, packed }: OrderRecord,
  isPacked: boolean,
  onRead: () => void,
  // It may have left the known list, and stand there as packed only to keep its place.
  refresh: () => Promise<unknown> = async () => isPacked || refreshKeys('/api/orders/list'),
) {
  const query = { id, marketplace, shop_id }
  function send(_: unknown, now: OrderDetail) {
    if (isPacked && !packed) tellPackedBefore(now)
    onRead()
    return sendJson('POST', at(isPacked ? '/api/orders/:id/pack' : '/api/orders/:id/unpack', query))
  }
  return writeOrder(id, send, (now) => Boolean(now.packed_at) === isPacked, refresh)
}
function tellPackedBefore(now: OrderDetail) {
  if (isCanceledStatus(now.status)) throw new Error('Замовлення скасовано: не відправляйте його')
  if (now.packed_at)
    showToast({
      ok: false,
      title: `${orderNoLabel(now)} хтось уже запакував (${formatShortDateTime(now.packed_at)})`,
      text: 'Перевірте, чи немає другої посилки.',
      ms: 12_000,
    })
}

// Returns

/** A returned order also leaves the figures. */
const refreshReturns = () => refreshWithOrders('/api/kpi', '/api/analytics')

/** A parcel came back: its goods are on the shelf again. */
export const returnToStock = (order: NamedOrder) =>
  writeOrder(
    order.id,
    () => sendJson('POST', at('/api/orders/:id/return-to-stock', namedOrder(order))),
    // Goods that wait for their next parcel are taken off the stock again at once.
    ({ stock_deducted, is_returning }) => !stock_deducted || !is_returning,
  )

const customerReturn = (order: NamedOrder) => at('/api/orders/:id/customer-return', namedOrder(order))
/** `now`: the goods are already in hand. */
export const startCustomerReturn = (
  order: NamedOrder,
  body: { ttn: string | null; reason: string | null; now: boolean },
) =>
  writeOrder(
    order.id,
    () => sendJson('POST', customerReturn(order), body),
    (now) => Boolean(now.customer_return),
    refreshReturns,
  )
export const receiveCustomerReturn = (order: NamedOrder) =>
  writeOrder(
    order.id,
    () => sendJson('POST', at('/api/orders/:id/customer-return/receive', namedOrder(order))),
    // An order whose buyer got other goods instead goes on without the return.
    (now) => now.customer_return?.state !== 'waiting',
    refreshReturns,
  )
export const dropCustomerReturn = (order: NamedOrder) =>
  writeOrder(
    order.id,
    () => sendJson('DELETE', customerReturn(order)),
    (now) => !now.customer_return,
    refreshReturns,
  )
