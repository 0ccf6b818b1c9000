import { randomInt } from 'node:crypto'
import { orderPhase } from '@/core/vocab/orderPhases'
import { parcelRecipient } from '@/orders/order'
import type { RzdWaybillAnswer } from '@/waybills/rzdProgress'
import type { RzdSender } from '@/waybills/waybillsContract'
import { later } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { field, fieldsOf, type Input } from '../core/fields'
import { hasWord, playsIn } from '../core/played'
import { refuse } from '../core/refusal'
import { attachWaybill, changeStatus, type OrderFacts } from '../orders/orderFacts'
import { collecting, sumToCollect } from '../orders/orderPrice'
import { type ShopFacts, secretOf, shopOf } from '../shops/shopFacts'
import type { LabelParty } from './labelsPdf'
import type { QuickChoices } from './npWaybill'
import {
  businessOf,
  checkRecipient,
  checkSeats,
  checkSendable,
  kilograms,
  MEASURE,
  ORDER_KEY,
  placeOf,
  SUM,
} from './sendingChecks'

/** A waybill that Rozetka has accepted; its number comes some seconds later. */
interface RzdRequestFacts {
  /** The order's. */
  id: number
  ready_at: string
  ttn: string
  delivery_cost?: number
}
declare module '../core/facts' {
  interface Facts {
    rzdRequest: RzdRequestFacts
  }
}

export const NAME = 'ROZETKA Delivery'
/** An order's note can make the number come at once, or late. */
const delayOf = ({ crm_note }: OrderFacts) => (hasWord('instant', crm_note) ? 0 : hasWord('late', crm_note) ? 90 : 13)

type Sender = RzdSender & { phone?: string }

/** Kept in Rozetka's own cabinet. */
export function senderOf(shop: ShopFacts): Sender | null {
  if (hasWord('nosender', secretOf(shop, 'rz_delivery_api_token'))) return null
  return {
    ...businessOf(shop),
    city: 'Київ',
    address: 'магазин Rozetka, просп. Степана Бандери, 6',
    department_id: 1204,
  }
}
export function partyOf(sender: Sender | null | undefined): LabelParty {
  const { name, phone, city, address } = sender ?? {}
  return { name: name ?? '', phone: phone ?? '', city: city ?? '', place: address ?? '' }
}
export function needToken(shop: ShopFacts) {
  if (!shop.secrets.rz_delivery_api_token)
    refuse(400, `Для «${shop.name}» не збережено токен ${NAME}: Налаштування → ФОПи → ${NAME}`)
}

export const giveRozetkaNumbers: Due = ({ store, at }) => {
  for (const { id, ready_at, ...made } of store.rzdRequest.all()) {
    if (ready_at > at) continue
    store.rzdRequest.remove(id)
    const order = store.order.get(id)
    if (order && !order.ttn && orderPhase(order) !== 'canceled') give(store, order, made, ready_at)
  }
}
type Made = Pick<RzdRequestFacts, 'ttn' | 'delivery_cost'>
const give = (store: Store, order: OrderFacts, made: Made, at: string) =>
  attachWaybill(
    store,
    order,
    { ...made, delivery_type: 'rozetka_delivery', raw: { rz_delivery_state: { ttn: made.ttn } } },
    at,
  )

const MOST_KG = 30
const MOST_CM = 120
const USUAL_PARCEL = { weight: 1, length: 20, width: 15, height: 10 }

export const NEW_WAYBILL = {
  order_pk: ORDER_KEY,
  sender: field.maybe(field.object(fieldsOf(['name', 'phone', 'city', 'address'], field.text(500).default('')))),
  carrier: field.maybe(field.id()),
  ...fieldsOf(['weight', 'length', 'width', 'height'], MEASURE),
  has_paid: field.flag().default(false),
  cost: SUM,
  is_insurance_enabled: field.flag().default(false),
  declared_insurance_cost: SUM,
}

type Wanted = Omit<Input<typeof NEW_WAYBILL>, 'order_pk'> & Pick<QuickChoices, 'seats' | 'description'>

function parcelIn(body: Wanted) {
  const weight = body.weight ?? 0
  const sides = [body.length, body.width, body.height].map((side) => side ?? 0)
  if (weight <= 0) refuse(400, `${NAME}: вкажіть вагу`)
  if (weight > MOST_KG) refuse(400, `${NAME}: посилка до ${MOST_KG} кг, а ця важить ${weight} кг`)
  if (sides.some((side) => side <= 0)) refuse(400, `${NAME}: вкажіть усі три габарити`)
  if (sides.some((side) => side > MOST_CM)) refuse(400, `${NAME}: жодна сторона не довша за ${MOST_CM} см`)
  return { weight, sides }
}

function collectedBy({ has_paid, cost }: Wanted, order: OrderFacts): number {
  const collected = has_paid ? 0 : (cost ?? 0)
  if (!has_paid && collected <= 0)
    refuse(400, `${NAME}: вкажіть суму накладеного платежу або позначте замовлення оплаченим`)
  if (collected > Math.ceil(order.amount_total))
    refuse(400, `${NAME}: накладений платіж не може бути більшим за суму замовлення`)
  return collected
}

function checkOrder(store: Store, order: OrderFacts) {
  if (order.marketplace !== 'rozetka') refuse(400, `${NAME}: замовлення не з Rozetka`)
  if (orderPhase(order) === 'canceled') refuse(409, `${NAME}: замовлення скасовано`)
  checkSendable(order)
  if (store.rzdRequest.get(order.id)) refuse(409, `${NAME}: заявку вже прийнято, номер готується`)
  needToken(shopOf(store, order.shop_id) ?? refuse(404, 'ФОП замовлення не знайдено'))
}

const priceOf = (weight: number) => (weight <= 1 ? 49 : weight <= 5 ? 75 : weight <= 10 ? 99 : 149)

/** Rozetka takes the request, or refuses before anything is written. */
export function requestRzdWaybill(store: Store, asked: OrderFacts, body: Wanted, now: Date): RzdWaybillAnswer {
  checkOrder(store, asked)
  const from = partyOf(body.sender)
  if (!from.city) refuse(400, `${NAME}: вкажіть відправника`)
  const to = parcelRecipient(asked)
  checkRecipient(NAME, to)
  const { weight, sides } = parcelIn(body)
  checkSeats(NAME, body.seats ?? 1)
  const collected = collectedBy(body, asked)
  if (playsIn('refused', asked.crm_note)) refuse(400, `${NAME}: сервіс не прийняв заявку`)

  const at = now.toISOString()
  const insured = body.is_insurance_enabled ? (body.declared_insurance_cost ?? 0) : 0
  const delivery_cost = priceOf(weight)
  const ttn = `RMP-${randomInt(1e8, 1e9)}`
  const order = orderPhase(asked) === 'new' ? changeStatus(store, asked, 26, at) : asked
  store.carrierWaybill.put({
    id: ttn,
    carrier: body.carrier === 4 ? 'Meest · ROZETKA' : NAME,
    created_at: at,
    from,
    to: { ...to, ...placeOf(order.delivery_address) },
    facts: [
      kilograms(weight),
      `${sides.join('×')} см`,
      (body.seats ?? 1) > 1 ? `місць: ${body.seats}` : '',
      insured > 0 ? `застраховано на ${insured} грн` : '',
      body.description ?? '',
    ],
    seats: body.seats ?? 1,
    ...collecting(order, collected),
  })
  const insurance = insured > 0 ? `, страхування ${Math.max(1, Math.round(insured * 0.005))} грн` : ''
  const note = `Доставка ${delivery_cost} грн${insurance}`
  const seconds = delayOf(asked)
  if (seconds > 0) {
    store.rzdRequest.put({ id: order.id, ready_at: later(now, seconds * 1000), ttn, delivery_cost })
    return { note }
  }
  give(store, order, { ttn, delivery_cost }, at)
  return { note, ttn }
}

/** A usual parcel from the sender in Rozetka's cabinet, for the button that asks nothing and for automations. */
export function quickRozetkaWaybill(store: Store, order: OrderFacts, chosen: QuickChoices, now: Date) {
  const shop = shopOf(store, order.shop_id) ?? refuse(404, 'ФОП замовлення не знайдено')
  const { name = '', phone = '', city = '', address = '' } = senderOf(shop) ?? {}
  const cost = sumToCollect(order)
  const wanted: Wanted = {
    sender: { name, phone, city, address },
    ...USUAL_PARCEL,
    ...(chosen.weight && { weight: chosen.weight }),
    seats: chosen.seats,
    description: chosen.description,
    has_paid: cost === 0,
    cost,
    is_insurance_enabled: Boolean(shop.rzd_always_insure),
    declared_insurance_cost: chosen.cost ?? Math.round(order.amount_total),
  }
  return { ...requestRzdWaybill(store, order, wanted, now), rozetka_delivery: true }
}
