import { parcelRecipient } from '@/orders/order'
import { parcelDoubts } from '@/orders/parcelDoubts'
import { isPhoneValid } from '@/waybills/phone'
import { file } from '../core/answers'
import { kyivDay, shownDay } from '../core/days'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse } from '../core/route'
import { markLabelsPrinted, type OrderFacts } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import type { Collected } from '../orders/orderParcels'
import { sumToCollect } from '../orders/orderPrice'
import { type ShopFacts, shippingShop } from '../shops/shopFacts'
import { collectedByParcel } from './collectedSum'
import { type LabelParty, labelsPdf, type ParcelLabel } from './labelsPdf'

/** What a label of a carrier other than Nova Poshta says; that one has a cabinet of its own. */
interface CarrierWaybillFacts extends Omit<ParcelLabel, 'number' | 'day'>, Collected {
  /** Its number. */
  id: string
  created_at: string
  /** Waybills that were made earlier name it among their facts. */
  declared?: number
}
declare module '../core/facts' {
  interface Facts {
    carrierWaybill: CarrierWaybillFacts
  }
}

/** For trying things out, an order's note steers its carrier. */
export const carrierAnswer = <Answer>(order: OrderFacts, answer: Answer, ...texts: string[]) =>
  playedAnswer(answer, order.crm_note, ...texts)

/** What the forms of all carriers have. Each carrier says in its own words what it misses. */
export const ORDER_KEY = field.text(100)
export const RECIPIENT = { recipient_name: field.text().default(''), recipient_phone: field.text(40).default('') }
export const MEASURE = field.maybe(field.number(0, 100_000))
export const SUM = field.maybe(field.amount())

export function checkSendable(order: OrderFacts) {
  if (order.ttn) refuse(409, `Замовлення вже має ТТН ${order.ttn}`)
  const [doubt] = parcelDoubts({ ...order, delivery_status: order.parcel })
  if (doubt?.about === 'impossible') refuse(409, doubt.text)
}
export const shopFor = (store: Store, order: OrderFacts) =>
  shippingShop(store, order) ?? refuse(404, 'ФОП замовлення не знайдено')

/** The order that a waybill is wanted for. */
export function orderToSend(call: RouteCall, key?: string): OrderFacts {
  const order = askedOrder(call, key)
  checkSendable(order)
  return order
}

export function checkRecipient(carrier: string, { name, phone }: Pick<LabelParty, 'name' | 'phone'>) {
  if (!isPhoneValid(phone)) refuse(400, `${carrier}: телефон одержувача «${phone}» невірний`)
  if (name.trim().split(/\s+/).length < 2) refuse(400, `${carrier}: вкажіть прізвище та імʼя одержувача`)
}

/** Each gets a label. */
export function checkSeats(carrier: string, seats: number | null) {
  if (!seats || seats < 1 || seats > 100) refuse(400, `${carrier}: вкажіть кількість місць, від 1 до 100`)
}

export function recipientIn({ recipient_name, recipient_phone }: Input<typeof RECIPIENT>, carrier: string) {
  const recipient = { name: recipient_name, phone: recipient_phone }
  checkRecipient(carrier, recipient)
  return recipient
}

export const businessOf = ({ legal_name, name, phone }: ShopFacts) => ({
  name: (legal_name || name).replace(/^ФОП\s+/i, ''),
  phone: phone ?? '',
})

/** As people begin an address: «Укрпошта, м. Львів…». */
const CARRIER_AHEAD = /^[\s,:]*(?:(?:укр[ .-]*по[шч]т|нов\S+ по[шч]т|meest(?: по[шч]т)?)\S*[\s,:]*)?/i
const REGION = /(^|\s)(обл(асть|\.)?|р-н|район)($|\s)/i
/** "Київ, відділення №26, просп. Перемоги, 67" in the two parts that a label has: a region may come before the town. */
export function placeOf(address: string): Pick<LabelParty, 'city' | 'place'> {
  const parts = address
    .replace(CARRIER_AHEAD, '')
    .trim()
    .split(/[\s,]*,\s*/)
  const town = Math.max(
    0,
    parts.findIndex((part) => !REGION.test(part)),
  )
  return { city: parts[town] ?? '', place: [...parts.slice(town + 1), ...parts.slice(0, town)].join(', ') }
}
/** Another order may have joined the parcel since: its carrier collects no more than is declared. */
export const declaredFact = (declared: number, collected = 0) => `оголошено ${Math.max(declared, collected)} грн`
export const kilograms = (weight: number) => `${String(weight).replace('.', ',')} кг`

/** Of a waybill that was made before the service kept them, or typed in by hand. The sender may not be set up any more. */
export function labelOfOrder(order: OrderFacts, carrier: string, from: LabelParty | null | undefined): ParcelLabel {
  return {
    carrier,
    number: order.ttn,
    day: shownDay(order.ttn_created_at ?? order.date_modified),
    from: from ?? { name: '', phone: '', city: '', place: '' },
    to: {
      ...parcelRecipient(order),
      ...placeOf(order.delivery_address),
    },
    facts: [declaredFact(Math.round(order.amount_total))],
    collected: sumToCollect(order),
  }
}

/** The labels of these orders, one page each. `labelOf` serves waybills that were not made here. */
export function labelsFile(
  { store, now }: Pick<RouteCall, 'store' | 'now'>,
  orders: readonly OrderFacts[],
  labelOf: (order: OrderFacts) => ParcelLabel,
) {
  const labels = orders.map((order): ParcelLabel => {
    const made = store.carrierWaybill.get(order.ttn)
    if (!made) return labelOf(order)
    const collected = collectedByParcel(store, made)
    const facts = made.declared === undefined ? made.facts : [declaredFact(made.declared, collected), ...made.facts]
    return { ...made, number: made.id, day: shownDay(made.created_at), facts, collected }
  })
  markLabelsPrinted(
    store,
    orders.map(({ ttn }) => ttn),
    now.toISOString(),
  )
  return file({
    name: `labels-${kyivDay(now)}.pdf`,
    type: 'application/pdf',
    bytes: () => labelsPdf(labels),
    isInline: true,
  })
}
