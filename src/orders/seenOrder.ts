import { at } from '@/core/api/contract'
import { knownToUser } from '@/core/api/ownEdits'
import { readOnce } from '@/core/api/requests'
import { untilWritten } from '@/core/api/writeRecord'
import { formatUah } from '@/core/format'
import { ChangedMeanwhile, differences, type Fact, readBefore } from '@/core/seen'
import { formatShortDateTime } from '@/core/time'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { paymentLabel } from '@/core/vocab/payments'
import { prepaidPart } from '@/waybills/cashOnDelivery'
import { fulfillingShopId, type OrderDetail, parcelRecipient } from './order'

/** An order as the screen shows it: a list's row knows less than the card, and a reference nothing but its number. */
export type SeenOrder = Pick<OrderDetail, 'id'> & Partial<OrderDetail>

const FOP = 'ФОП'
const told = <T>(value: T | undefined, text: (value: T) => string) => (value === undefined ? undefined : text(value))
const sum = (value: number | null | undefined) =>
  told(value, (amount) => formatUah(amount ?? 0, { unit: 'грн', digits: 'exact' }))
const words = (value: string | null | undefined) => told(value, (text) => (text ?? '').replace(/\s+/g, ' ').trim())
/** A list's row need not have what the card shows: where it is empty there, it tells nothing. */
const ofCard = <T>(order: SeenOrder, value: T) => (order.prepaid === undefined && !value ? undefined : value)

const STATE: Fact<SeenOrder> = [
  'Замовлення',
  ({ status }) => told(status, (code) => (isCanceledStatus(code) ? 'скасоване' : 'чинне')),
]
const goodsText = ({ items }: SeenOrder) =>
  told(items, (lines) => lines.map(({ sku, name, quantity }) => `${sku || name} × ${quantity}`).join(', '))
/** What somebody puts into a parcel goes by these. */
export const PACKING_FACTS: readonly Fact<SeenOrder>[] = [STATE, ['Товари', goodsText]]
const PACKED: Fact<SeenOrder> = [
  'Упаковка',
  ({ packed_at }) => told(packed_at, (at) => (at ? `запаковано ${formatShortDateTime(at)}` : 'ні')),
]
/** The box bears this number. One that comes later is glued on then. */
const LABEL: Fact<SeenOrder> = ['ТТН', ({ ttn }) => ttn]
/** An order that was packed before is packed anew on purpose. */
export const packingFacts = ({ packed_at, ttn }: SeenOrder) => [
  ...PACKING_FACTS,
  ...(ttn ? [LABEL] : []),
  ...(packed_at ? [] : [PACKED]),
]
/** What takes the order's money goes by these. */
export const MONEY_FACTS: readonly Fact<SeenOrder>[] = [
  [
    FOP,
    (order) =>
      ofCard(order, order.fulfill_shop_id) === undefined
        ? undefined
        : told(order.shop_id, (id) => String(fulfillingShopId({ ...order, shop_id: id }))),
  ],
  ['Сума', ({ amount_total }) => sum(amount_total)],
  ['Передоплата', (order) => (order.prepaid === undefined ? undefined : sum(prepaidPart(order)))],
  ['Післяплата', (order) => (order.prepaid === undefined ? undefined : sum(order.paid_to_carrier ?? 0))],
  ['Оплата', ({ payment_option_name }) => words(told(payment_option_name, paymentLabel))],
  ['Стан оплати', ({ payment_status }) => told(payment_status, (now) => (now === 'paid' ? 'оплачено' : 'не оплачено'))],
  STATE,
]
/** A parcel also by these. */
export const PARCEL_FACTS: readonly Fact<SeenOrder>[] = [
  ...MONEY_FACTS,
  ['Одержувач', recipientText],
  ['Адреса', (order) => words(ofCard(order, order.delivery_address))],
]

function recipientText(order: SeenOrder) {
  const { recipient_first_name, client_first_name, phone } = order
  if (recipient_first_name === undefined || client_first_name === undefined || phone === undefined) return undefined
  const { name, phone: called } = parcelRecipient(order as OrderDetail)
  return words(`${name} ${called}`)
}

const orderKey = ({ id }: Pick<SeenOrder, 'id'>) => at('/api/orders/:id', { id })

/** Fails when the order is no longer what somebody has decided by; what he has written to it since counts as seen. */
export async function checkSeen(facts: readonly Fact<SeenOrder>[], seen: SeenOrder, now: OrderDetail) {
  const found = differences(facts, knownToUser<SeenOrder>(orderKey(seen), seen, now), now)
  if (found.length === 0) return
  const isOtherFop = found.some(({ label }) => label === FOP)
  const shops = isOtherFop ? await readOnce('/api/shops').catch(() => null) : null
  const nameOf = (id: string) => shops?.shops?.find((shop) => String(shop.id) === id)?.name ?? `№${id}`
  const named = found.map((one) => (one.label === FOP ? { ...one, seen: nameOf(one.seen), now: nameOf(one.now) } : one))
  throw new ChangedMeanwhile(named, now)
}

/** Before a buyer is asked for an order's money. Answers with the order as it is now. */
export async function checkMoney(seen: SeenOrder, reread: (id: number) => Promise<OrderDetail>): Promise<OrderDetail> {
  await untilWritten(orderKey(seen))
  const now = await readBefore(reread(seen.id))
  await checkSeen(MONEY_FACTS, seen, now)
  if (isCanceledStatus(now.status)) throw new Error('Замовлення скасовано: платити за ним не потрібно')
  return now
}
