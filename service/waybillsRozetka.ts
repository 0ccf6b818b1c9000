/*
 * Makes Rozetka waybills, tells when their numbers are ready and prints their labels. Creating one
 * goes through the checks first, then stores the paper in store.carrierWaybill and either attaches
 * the number to the order at once or parks it in store.rzdRequest with a due time. The callback
 * given to bringBeforeAnswers moves due numbers from there to their orders, so the poll route has
 * nothing to do but read order.ttn. The label routes find orders by the numbers that numbersOf
 * lists, and refuse the whole request if one is not found.
 */
import { randomInt } from 'node:crypto'
import { orderPhase } from '@/core/orderPhases'
import { isRozetkaWaybill, parcelRecipient } from '@/orders/order'
import type { RzdSender, RzdSettings, RzdWaybillAnswer } from '@/waybills/waybillData'
import { numberOf, textOf } from './body'
import type { Store } from './facts'
import { attachWaybill, changeStatus, type OrderFacts } from './orderFacts'
import { askedOrder, findOrder } from './orderIndex'
import { mayUseShop } from './rights'
import { bringBeforeAnswers, type RouteCall, refuse, route } from './route'
import { askedShop, inForce, type ShopFacts, secretOf, shopOf } from './shopFacts'
import type { LabelParty } from './waybillsLabels'
import {
  businessOf,
  carrierAnswer,
  checkRecipient,
  kilograms,
  labelOfOrder,
  labelsFile,
  needNoWaybill,
  placeOf,
  playsIn,
} from './waybillsShared'

/** A waybill that Rozetka has accepted; its number comes some seconds later. */
interface RzdRequestFacts {
  /** The order's. */
  id: number
  /**
   * ISO text from toISOString, compared as text with the present time.
   */
  ready_at: string
  /**
   * Drawn when the request is accepted and already the id of the stored paper; the order gets it
   * later.
   */
  ttn: string
}
declare module './facts' {
  interface Facts {
    rzdRequest: RzdRequestFacts
  }
}

const NAME = 'ROZETKA Delivery'
/** An order's note can make the number come at once, or late. */
const delayOf = ({ crm_note }: OrderFacts) => (playsIn('instant', crm_note) ? 0 : playsIn('late', crm_note) ? 90 : 13)

/** Kept in Rozetka's own cabinet. */
function senderOf(shop: ShopFacts): RzdSender | null {
  // Without a sender the settings route answers success: false, and the labels are given blank
  // sender fields.
  if (playsIn('nosender', secretOf(shop, 'rz_delivery_api_token'))) return null
  return {
    ...businessOf(shop),
    city: 'Київ',
    address: 'магазин Rozetka, просп. Степана Бандери, 6',
    department_id: 1204,
  }
}
/**
 * Takes unknown because it serves both the sender in a request body and the result of senderOf. A
 * missing sender becomes a party whose fields come from textOf(undefined), so callers check a
 * field and not the party itself.
 */
function partyOf(sender: unknown): LabelParty {
  const { name, phone, city, address } = (sender ?? {}) as Partial<RzdSender>
  return { name: textOf(name), phone: textOf(phone), city: textOf(city), place: textOf(address) }
}
function needToken(shop: ShopFacts) {
  if (!shop.secrets.rz_delivery_api_token)
    refuse(400, `Для «${shop.name}» не збережено токен ${NAME}: Налаштування → ФОПи → ${NAME}`)
}

bringBeforeAnswers((store, now) => {
  for (const { id, ready_at, ttn } of store.rzdRequest.all()) {
    // Both texts are UTC in the same ISO form, so their text order is their time order. A request
    // due at this very moment goes through.
    if (ready_at > now.toISOString()) continue
    // Removed before the order is looked at: a request whose order is gone or already has a number
    // is dropped too, and does not come up again.
    store.rzdRequest.remove(id)
    const order = store.order.get(id)
    // A number that reached the order by another way during the wait is kept. The due time is
    // passed on, not the present one, since this may run long after it.
    if (order && !order.ttn) give(store, order, ttn, ready_at)
  }
})
/**
 * Hands over the number twice, as ttn and inside raw.rz_delivery_state, which numbersOf reads as
 * well.
 */
const give = (store: Store, order: OrderFacts, ttn: string, at: string) =>
  attachWaybill(store, order, { ttn, delivery_type: 'rozetka_delivery', raw: { rz_delivery_state: { ttn } } }, at)

const MOST_KG = 30
const MOST_CM = 120

/**
 * A number that is missing or can't be read counts as 0 and so meets the same refusal as a real
 * zero. The limits are inclusive: 30 kg and 120 cm pass.
 */
function parcelIn(body: Record<string, unknown>) {
  const weight = numberOf(body.weight) ?? 0
  const sides = [body.length, body.width, body.height].map((side) => numberOf(side) ?? 0)
  if (weight <= 0) refuse(400, `${NAME}: вкажіть вагу`)
  if (weight > MOST_KG) refuse(400, `${NAME}: посилка до ${MOST_KG} кг, а ця важить ${weight} кг`)
  if (sides.some((side) => side <= 0)) refuse(400, `${NAME}: вкажіть усі три габарити`)
  if (sides.some((side) => side > MOST_CM)) refuse(400, `${NAME}: жодна сторона не довша за ${MOST_CM} см`)
  return { weight, sides }
}

/**
 * The refusals written here stand before the first change to the store, so a refused request
 * leaves no new status, paper or pending number behind. Keep new checks above the changeStatus
 * call.
 */
function createWaybill(call: RouteCall<Record<string, unknown>>) {
  const { store, body, now } = call
  let order = askedOrder(call, String(body.order_pk))
  if (order.marketplace !== 'rozetka') refuse(400, `${NAME}: замовлення не з Rozetka`)
  needNoWaybill(order)
  // While a number is pending order.ttn is still empty, so the waiting request has to be looked up
  // by itself to stop a second one.
  if (store.rzdRequest.get(order.id)) refuse(409, `${NAME}: заявку вже прийнято, номер готується`)
  const shop = shopOf(store, order.shop_id) ?? refuse(404, 'ФОП замовлення не знайдено')
  needToken(shop)
  const from = partyOf(body.sender)
  if (!from.city) refuse(400, `${NAME}: вкажіть відправника`)
  const to = parcelRecipient(order)
  checkRecipient(NAME, to)
  const { weight, sides } = parcelIn(body)
  // A paid order collects 0. For an unpaid one the cost must be a readable number above zero.
  const collected = body.has_paid ? 0 : numberOf(body.cost)
  if (collected === null || (!body.has_paid && collected <= 0))
    return refuse(400, `${NAME}: вкажіть суму накладеного платежу або позначте замовлення оплаченим`)
  // The total is rounded up so that whole hryvnias can be collected: a total of 499.50 allows 500
  // but not 501.
  if (collected > Math.ceil(order.amount_total))
    refuse(400, `${NAME}: накладений платіж не може бути більшим за суму замовлення`)
  if (playsIn('refused', order.crm_note)) refuse(400, `${NAME}: сервіс не прийняв заявку`)

  const insured = body.is_insurance_enabled ? (numberOf(body.declared_insurance_cost) ?? 0) : 0
  // The upper bounds belong to the cheaper step: 5 kg costs 75, 5.1 kg costs 99, and above 10 kg
  // it is 149.
  const price = weight <= 1 ? 49 : weight <= 5 ? 75 : weight <= 10 ? 99 : 149
  const seconds = delayOf(order)
  // The upper bound of randomInt is exclusive, so the number has nine digits, from 100000000 to
  // 999999999.
  const ttn = `RMP-${randomInt(1e8, 1e9)}`
  // An order past the 'new' phase keeps its status. The returned record replaces the old one, as
  // the steps below work on it.
  if (orderPhase(order) === 'new') order = changeStatus(store, order, 26, now.toISOString())
  store.carrierWaybill.put({
    id: ttn,
    carrier: body.carrier === 4 ? 'Meest · ROZETKA' : NAME,
    created_at: now.toISOString(),
    from,
    to: { ...to, ...placeOf(order.delivery_address) },
    facts: [kilograms(weight), `${sides.join('×')} см`, ...(insured > 0 ? [`застраховано на ${insured} грн`] : [])],
    collected,
  })
  // Insurance costs 0.5 % of the insured sum, at least 1: 2000 gives 10, while 40 gives 0.2,
  // rounds to 0 and is raised to 1. Without insurance the entry is false and is filtered out
  // below.
  const note = [`Доставка ${price} грн`, insured > 0 && `страхування ${Math.max(1, Math.round(insured * 0.005))} грн`]
  const answer: RzdWaybillAnswer = { note: note.filter(Boolean).join(', ') }
  if (seconds > 0) {
    const ready_at = new Date(now.getTime() + seconds * 1000).toISOString()
    store.rzdRequest.put({ id: order.id, ready_at, ttn })
  } else {
    give(store, order, ttn, now.toISOString())
    answer.ttn = ttn
  }
  return carrierAnswer(order, answer)
}

/** All numbers by which Rozetka knows the order's parcel; Prom sends its own with the order. */
const numbersOf = (order: OrderFacts) => [
  isRozetkaWaybill(order) && order.ttn,
  order.raw.rz_delivery_state?.ttn,
  ...(order.raw.invoices ?? []).map(({ number }) => number),
]
/**
 * Gives one entry per asked number, in the asked order. An order of a shop closed to the user, or
 * outside the asked shop, looks the same as one not found. A shop_id that is missing, 0 or not a
 * number means no shop filter.
 */
function knownWaybills({ store, query, user }: RouteCall<unknown>, numbers: readonly string[]) {
  const shop = Number(query.shop_id) || null
  return numbers.map((ttn) => {
    const order = store.order.all().find((one) => numbersOf(one).includes(ttn))
    const isKnown = order && mayUseShop(user, order.shop_id) && (!shop || order.shop_id === shop)
    return { ttn, order: isKnown ? order : undefined }
  })
}
function labels(call: RouteCall<unknown>, numbers: readonly string[]) {
  const found = knownWaybills(call, numbers)
  const unknown = found.filter(({ order }) => !order).map(({ ttn }) => `не знайдено: ${ttn}`)
  if (unknown.length > 0) refuse(404, `${NAME}: ${unknown.join('; ')}`)
  // The copy carries the asked number in place of the order's own ttn, since the match may have
  // come from raw data or an invoice.
  const orders = found.flatMap(({ order, ttn }) => (order ? [{ ...order, ttn }] : []))
  return labelsFile(call, orders, (order) => {
    const shop = shopOf(call.store, order.shop_id)
    return labelOfOrder(order, NAME, partyOf(shop && senderOf(shop)))
  })
}

const TTN = { right: 'ttn' } as const
const READ = { right: ['orders', 'ttn'] } as const

export default [
  route(
    'GET /api/rz-delivery/settings',
    (call): RzdSettings => {
      const shop = inForce(call.store, askedShop(call, call.query.shop_id))
      needToken(shop)
      const sender = senderOf(shop)
      return sender ? { success: true, content: { sender } } : { success: false, content: {} }
    },
    READ,
  ),
  route('POST /api/rz-delivery/ttn/create', createWaybill, TTN),
  route(
    'GET /api/rz-delivery/ttn/poll/:id',
    ({ store, params, user }) => {
      const order = findOrder(store, params.id ?? '')
      // A closed order gets the same answer as a missing one, so the reply does not reveal that it
      // exists.
      if (!order || !mayUseShop(user, order.shop_id)) return refuse(404, 'Замовлення не знайдено')
      return order.ttn ? { ready: true, ttn: order.ttn } : { ready: false, ttn: null }
    },
    TTN,
  ),
  route('GET /api/rz-delivery/ttn/:number/label', (call) => labels(call, [call.params.number ?? '']), READ),
  route<unknown>(
    'POST /api/rz-delivery/labels/batch',
    (call) => {
      // Repeats are dropped before the cut to 500, so they don't use up the limit. A body that is
      // not an array counts as empty.
      const numbers = Array.isArray(call.body) ? [...new Set(call.body.map(String))].slice(0, 500) : []
      return numbers.length > 0 ? labels(call, numbers) : refuse(422, 'Не обрано жодної ТТН')
    },
    READ,
  ),
  route<{ enabled?: unknown }>(
    'POST /api/shops/:id/rzd-insure',
    (call) => {
      // Nothing but a literal true switches it on: "true" or 1 stores false.
      call.store.shop.put({ ...askedShop(call), rzd_always_insure: call.body.enabled === true })
    },
    TTN,
  ),
]
