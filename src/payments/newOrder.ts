import { useEffect, useRef, useState } from 'react'
import { userScopedKey } from '@/core/api/browserSession'
import { type AnswerTo, at, type BodyFor } from '@/core/api/contract'
import { ApiError, UNCLEAR_ANSWER_TEXT } from '@/core/api/failures'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import type { Unanswered } from '@/core/api/sendOnce'
import type { Write, WriteCall } from '@/core/api/useWrite'
import { whileBusy } from '@/core/events'
import { normalizePhoneUa, normKey } from '@/core/format'
import { canSeePage } from '@/core/rights'
import { readJson, removeKey, writeJson } from '@/core/storage'
import { parseServerDate } from '@/core/time'
import type { OrderLineRecord, OrderRecord } from '@/orders/order'
import { orderAddress } from '@/orders/orderListData'
import { tellKeptCards } from '@/stock/tellKeptCards'
import { untilLongestLook, useMadeOnce } from './useMadeOnce'

type NewOrder = BodyFor<'POST', '/api/manual/orders'>
type MadeOrder = AnswerTo<'POST', '/api/manual/orders'>

/** They go on selling what is gone by now. */
export const untoldText = (places: readonly string[]) =>
  `Нової кількості ще не прийняли: ${places.join(', ')}. Передамо, щойно зможуть прийняти.`

async function send(order: NewOrder): Promise<MadeOrder> {
  const answer = await whileBusy(sendJson('POST', '/api/manual/orders', order, { headers: ofShop(order.shop_id) }))
  // The counter issues the receipt by it.
  if (order.pos && !answer.id) throw new ApiError(200, UNCLEAR_ANSWER_TEXT)
  return answer
}

async function readNewest({ shop_id }: Pick<NewOrder, 'shop_id'>, search = ''): Promise<OrderRecord[]> {
  // Asking would only bring a notice of the missing right with every sale.
  if (!canSeePage('orders')) throw new Error('The orders are closed to this person')
  const init = { headers: ofShop(shop_id), signal: untilLongestLook() }
  const found = search && `&search=${encodeURIComponent(search)}`
  return (await readOnce(at('/api/orders/list', `marketplace=all&days=2&page=1&page_size=30${found}`), init)).items
}

const sumOf = ({ items, discount = 0 }: NewOrder) => items.reduce((sum, { qty, price }) => sum + qty * price, -discount)

/** Whether an order looks as this one would. A server may leave the pieces out, and round the last kopeck the other way. */
export function isOrderOf({ marketplace, phone, items_qty, amount_total }: OrderRecord, order: NewOrder): boolean {
  const pieces = order.items.reduce((sum, { qty }) => sum + qty, 0)
  const isOwn = marketplace === 'pos' || marketplace === 'manual'
  const [theirs, ours] = [phone, order.customer?.phone].map(normalizePhoneUa)
  if (theirs && ours && theirs !== ours) return false
  return isOwn && (!items_qty || items_qty === pieces) && Math.abs(amount_total - sumOf(order)) < 0.015
}

const DAY_MS = 86_400_000
/** The same for the same buyer, of the last day: a colleague may have written it down when he called before. */
export async function findTwin(order: NewOrder): Promise<OrderRecord | undefined> {
  const phone = normalizePhoneUa(order.customer?.phone)
  if (!phone) return undefined
  // What can't be read in time is left open: a buyer waits.
  const orders = await readNewest(order, phone).catch(() => [])
  const isNew = ({ date_created }: OrderRecord) => Date.now() - Number(parseServerDate(date_created)) < DAY_MS
  const isHis = (one: OrderRecord) => normalizePhoneUa(one.phone) === phone && isOrderOf(one, order)
  return orders.find((one) => !one.is_canceled && isNew(one) && isHis(one))
}

/** Whether the lines are wholly other goods than the order's. One without an article, on either side, leaves it open. */
export function isOfOtherGoods(lines: readonly Pick<OrderLineRecord, 'sku'>[], { items }: NewOrder): boolean {
  const theirs = lines.map(({ sku }) => normKey(sku))
  const ours = items.map((item) => ('sku' in item ? normKey(item.sku) : ''))
  return theirs.length > 0 && [...theirs, ...ours].every(Boolean) && !ours.some((sku) => theirs.includes(sku))
}
/** A colleague may just have sold something else for the same sum, and the list names no articles. */
async function isMade(record: OrderRecord, order: NewOrder): Promise<boolean> {
  if (!isOrderOf(record, order)) return false
  const init = { headers: ofShop(order.shop_id), signal: untilLongestLook() }
  return !isOfOtherGoods((await readOnce(orderAddress(record.id), init)).items, order)
}

const UNANSWERED = 'kx_sale_unanswered'

/** Of whichever form. Kept also for after a reload, when the same goods are chosen anew. */
const unanswered: Unanswered<NewOrder> = {
  get current() {
    return readJson(userScopedKey(UNANSWERED)) as Unanswered<NewOrder>['current']
  },
  set current(order) {
    if (order) writeJson(userScopedKey(UNANSWERED), order)
    else removeKey(userScopedKey(UNANSWERED))
  },
}

/** Makes each order once. Those before it are read while its goods are being chosen, so that it need not wait for them. */
export function useNewOrder(writing: Write, shop_id: number | undefined, isBegun: boolean) {
  const makeOnce = useMadeOnce(writing, unanswered)
  const [lastId, setLastId] = useState<number>()
  const before = useRef<Promise<OrderRecord[] | null>>(Promise.resolve(null))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the last one has to be among them
  useEffect(() => {
    if (isBegun) before.current = readNewest({ shop_id }).catch(() => null)
  }, [shop_id, isBegun, lastId])

  /** `check` comes right before the sending, and may refuse it. */
  return async (body: NewOrder, call?: WriteCall, check?: () => Promise<void>) => {
    const making = {
      body,
      before: before.current,
      async send() {
        await check?.()
        return send(body)
      },
      readNewest,
      isMade,
      fromRecord: ({ id }: OrderRecord): MadeOrder => ({ id }),
      nameOf: ({ id }: OrderRecord) => `#${id}`,
      sumOf,
    }
    const made = await makeOnce(making, call)
    if (made) setLastId(made.id)
    // The counter says it beside its sale.
    if (made?.untold_places?.length && !body.pos) tellKeptCards({ errors: [untoldText(made.untold_places)] })
    return made
  }
}
