/*
 * Makes Nova Poshta waybills for orders, either in one click from the order and the shop's
 * settings or from a full form. Both ways gather a Wanted and pass it to createWaybill, which
 * checks it, prices it, stores the waybill and then writes its number, planned time and delivery
 * cost to the order. Only after that does refusalOfNumber tell whether the sales channel takes the
 * number. A refusal there is reported in the answer as a warning or push_error, and the waybill
 * stays.
 */
import { orderChannelLabel } from '@/core/channels'
import { defaultParcelDims, type ParcelDims } from '@/core/delivery'
import { orderPhase } from '@/core/orderPhases'
import { parcelRecipient } from '@/orders/order'
import { isSenderReady } from '@/waybills/npSender'
import type { QuickWaybill } from '@/waybills/waybillData'
import { numberOf, textOf } from './body'
import { addDays, DAY, dayStart, HOUR, kyivDay } from './days'
import { attachWaybill, changeStatus, editOrder, type OrderFacts } from './orderFacts'
import { askedOrder } from './orderIndex'
import { type RouteCall, refuse, route } from './route'
import { randomDigits } from './secrets'
import type { ShopFacts } from './shopFacts'
import { parcelOf } from './waybills'
import type { LabelParty } from './waybillsLabels'
import { branchIn, cityIn, npBranch, npCity, npRef } from './waybillsNpDirectory'
import { type NpSender, senderOf } from './waybillsNpSender'
import { carrierAnswer, checkRecipient, orderToSend, playsIn, shopFor, sumToCollect } from './waybillsShared'

/** A waybill as it lies in the Nova Poshta cabinet. */
export interface NpWaybillFacts {
  /** Its number. */
  id: string
  /**
   * A second key beside the number; the cabinet's routes find a draft to delete by it.
   */
  ref: string
  /**
   * Null when the waybill belongs to no order; the shop is therefore kept separately.
   */
  order: number | null
  shop_id: number
  created_at: string
  /** The day when the parcel is to be brought. */
  send_on: string
  /** Made in the cabinet, not here. */
  is_draft: boolean
  /**
   * Both parties are stored with the waybill, and its label is printed from them rather than from
   * the order or the shop's settings.
   */
  from: LabelParty
  to: LabelParty
  weight: number
  seats: number
  cost: number
  collected: number
  description: string
  /** What the delivery costs. */
  price: number
}
/**
 * Merges an npWaybill entry into the Facts interface, which gives store.npWaybill its type. Its
 * rows are looked up by id, the waybill number.
 */
declare module './facts' {
  interface Facts {
    npWaybill: NpWaybillFacts
  }
}

const newNpNumber = () => `2045${randomDigits(10)}`

/** Why the channel does not take the number now; nothing when it does. */
function refusalOfNumber(order: OrderFacts): string | null {
  // These two channels count as unconfirmed only while the order is in the phase "new". This
  // reason is checked first, so it wins when the order's note also simulates a channel that does
  // not answer.
  const isUnconfirmed = ['epicentr', 'kasta'].includes(order.marketplace) && orderPhase(order) === 'new'
  if (isUnconfirmed) return `${orderChannelLabel(order.marketplace)} приймає ТТН лише після підтвердження замовлення`
  return playsIn('nopush', order.crm_note) ? `${orderChannelLabel(order.marketplace)} тимчасово не відповідає` : null
}
/**
 * Orders entered by hand or sold at the till have no marketplace to send a number to, so
 * pushed_to_marketplace stays false for them even without an error.
 */
const hasChannel = ({ marketplace }: OrderFacts) => !['manual', 'pos'].includes(marketplace)

interface Wanted {
  from: NpSender
  to: LabelParty
  /** Where it goes; a courier takes any weight of ours. */
  branch?: ReturnType<typeof npBranch>
  /**
   * Weight, seats and cost may be null because the full form passes on whatever the request held;
   * checkWanted turns null away.
   */
  weight: number | null
  dims: ParcelDims
  seats: number | null
  cost: number | null
  collected: number
  description: string
}

/** By the tariffs for parcels; the payment on delivery costs the buyer its own share. */
function priceOf({ from, to, branch, weight, dims, cost }: Wanted): number {
  // The larger of real and volume weight counts, with sides in centimetres: 40 × 30 × 20 / 4000 =
  // 6, so a 1 kg parcel of that size pays the 120 step. Above 30 kg each further kilogram adds 6,
  // so 40 kg gives 240.
  const counted = Math.max(weight ?? 0, (dims[0] * dims[1] * dims[2]) / 4000)
  const base = counted <= 2 ? 80 : counted <= 10 ? 120 : counted <= 30 ? 180 : 180 + (counted - 30) * 6
  const isLocal = from.city === to.city
  // Only the value above 500 is insured: a cost of 1500 adds 1000 * 0.005 = 5, and 500 or less
  // adds nothing.
  const insurance = Math.max(0, (cost ?? 0) - 500) * 0.005
  return Math.round(base - (isLocal ? 20 : 0) + (branch ? 0 : 45) + insurance)
}

/**
 * The first broken rule ends the call with its message. The order matters: the branch's limits
 * come last and rely on weight and seats having been checked.
 */
function checkWanted({ to, branch, weight, seats, cost, collected }: Wanted) {
  checkRecipient('Нова Пошта', to)
  if (!weight || weight < 0.1) refuse(400, 'Нова Пошта: вкажіть вагу, найменше 0,1 кг')
  if (!seats || seats < 1) refuse(400, 'Нова Пошта: вкажіть кількість місць')
  if (!cost || cost < 1) refuse(400, 'Нова Пошта: вкажіть оголошену вартість')
  if (collected > (cost ?? 0)) refuse(400, 'Нова Пошта: післяплата не може бути більшою за оголошену вартість')
  // No branch means delivery to the door, where the limits below do not apply.
  if (!branch) return
  if (branch.isClosed) refuse(400, `Нова Пошта: «${branch.name}» тимчасово зачинено. Оберіть інше відділення`)
  // The limit is for one seat: 60 kg in two seats is 30 kg each, which a branch with max_kg 30
  // still takes.
  if ((weight ?? 0) / (seats ?? 1) > branch.max_kg)
    refuse(400, `Нова Пошта: «${branch.name}» приймає до ${branch.max_kg} кг на місце, а посилка важить ${weight} кг`)
  if (collected > 0 && !branch.takesCash)
    refuse(400, `Нова Пошта: «${branch.name}» не видає посилок з післяплатою. Оберіть інше відділення`)
}

/** Nova Poshta makes the waybill; the order, the stock and the channel follow. */
function createWaybill({ store, now }: RouteCall<unknown>, order: OrderFacts, shop: ShopFacts, wanted: Wanted) {
  // Both this refusal and checkWanted stand before the first write in this function, so it stores
  // no waybill that breaks the rules.
  if (playsIn('refused', order.crm_note, wanted.description)) refuse(400, 'Нова Пошта: сервіс не прийняв накладну')
  checkWanted(wanted)
  const at = now.toISOString()
  const today = kyivDay(now)
  const cutoff = shop.details.np_sender?.send_cutoff
  // Both sides come from toISOString, whose fixed form lets them be compared as text. A parcel
  // made exactly at the cutoff already goes the next day; a shop without a cutoff sends the same
  // day.
  const isLate = Boolean(cutoff) && at >= new Date(Date.parse(dayStart(today)) + hoursOf(cutoff)).toISOString()
  const send_on = isLate ? addDays(today, 1) : today
  // checkWanted has already refused null or zero weight, seats and cost; the fallbacks in the
  // record below are there because the compiler cannot see that.
  const { from, to, weight, seats, cost, collected, description } = wanted
  const number = newNpNumber()
  const price = priceOf(wanted)
  store.npWaybill.put({
    id: number,
    ref: npRef(number),
    order: order.id,
    shop_id: shop.id,
    created_at: at,
    send_on,
    is_draft: false,
    from,
    to,
    weight: weight ?? 0,
    seats: seats ?? 1,
    cost: cost ?? 0,
    collected,
    description,
    price,
  })
  // Two days after the start of the sending day: sent on the 10th, the parcel is planned for the
  // 12th.
  const scheduled_at = new Date(Date.parse(dayStart(send_on)) + 2 * DAY).toISOString()
  const shipped = attachWaybill(
    store,
    order,
    { ttn: number, delivery_type: 'nova_poshta', provider: order.delivery_provider || 'Нова Пошта', scheduled_at },
    at,
  )
  // Works on the order that attachWaybill returned, so the price is added to the version that
  // already has the number.
  editOrder(store, shipped, { delivery_cost: price }, at)
  return number
}
/**
 * Takes the leading whole number as hours, so "18:00" gives 18 hours in milliseconds.
 */
const hoursOf = (time: string | null | undefined) => Number.parseInt(time ?? '0', 10) * HOUR

/** One click: everything from the order and from the settings of its ФОП. */
function makeQuickly(call: RouteCall<{ sender_warehouse_ref?: unknown; weight?: unknown }>) {
  const { store, body, now } = call
  // Reassigned below when the status changes, so that the later steps see the current order.
  let order = orderToSend(call)
  const shop = shopFor(store, order)
  const settings = shop.details.np_sender
  const from = senderOf(shop, body.sender_warehouse_ref)
  const { name, phone } = parcelRecipient(order)
  const door = order.np_address
  const city = door ? cityIn(door.city_name) : cityIn(order.delivery_address)
  // A door address rules out the branch; otherwise the branch is looked for in the same address
  // text that gave the city.
  const branch = city && !door ? branchIn(city, order.delivery_address) : undefined
  if (!city || (!door && !branch))
    return refuse(400, `Не вдалося визначити відділення з адреси «${order.delivery_address || '—'}». Випишіть вручну`)
  const place = door
    ? [door.street_name, door.building, door.flat && `кв. ${door.flat}`].filter(Boolean).join(', ')
    : (branch?.name ?? '')
  const collected = sumToCollect(order)
  const isRozetka = order.marketplace === 'rozetka'
  // A new Rozetka order changes status before the waybill is made, and the returned order is the
  // one the waybill is then attached to. The address has been resolved by now, so an unreadable
  // one is refused with the status untouched.
  if (isRozetka && orderPhase(order) === 'new') order = changeStatus(store, order, 26, now.toISOString())
  // A weight that is zero or no number falls to 1 kg for Rozetka and 0.5 kg for the rest; the
  // shop's default is used only when the request has no weight. The cost is raised to at least 1
  // because checkWanted refuses less: 0.40 rounds to 0 and becomes 1.
  const number = createWaybill(call, order, shop, {
    from,
    to: { name, phone, city: city.name, place },
    branch,
    weight: Number(body.weight ?? settings?.default_weight) || (isRozetka ? 1 : 0.5),
    dims: defaultParcelDims(settings),
    seats: 1,
    cost: Math.max(1, Math.round(order.amount_total)),
    collected,
    description: parcelOf(store, order).ttn_description,
  })
  const push_error = refusalOfNumber(order)
  const made: QuickWaybill = {
    ttn: number,
    city: city.name,
    warehouse: place,
    pushed_to_marketplace: hasChannel(order) && !push_error,
    push_error,
    cod: collected > 0,
    cod_amount: collected,
  }
  return { order, made }
}

const quickWaybill = (call: RouteCall<object>) => {
  const { order, made } = makeQuickly(call)
  return carrierAnswer(order, made)
}
/** Rozetka asks Nova Poshta itself. */
const waybillByRozetka = (call: RouteCall<object>) => {
  // Checked before makeQuickly, so an order from another channel gets no waybill through this
  // route.
  if (askedOrder(call).marketplace !== 'rozetka') refuse(400, 'Замовлення не з Rozetka')
  const { order, made } = makeQuickly(call)
  const rozetka_push_warning =
    made.push_error && `ТТН ${made.ttn} створено, але Rozetka її ще не має: ${made.push_error}`
  return carrierAnswer(order, { ok: true, rozetka_push_warning })
}

/** The full form: who, where and what stand in the request. */
function fullWaybill(call: RouteCall<Record<string, unknown>>) {
  const { store, body } = call
  const order = orderToSend(call)
  const shop = shopFor(store, order)
  if (!isSenderReady(shop.details.np_sender)) refuse(400, `Відправника Нової Пошти для «${shop.name}» не налаштовано`)
  const settlement = body.door_settlement as { ref?: unknown; name?: unknown } | undefined
  // A delivery to the door may name a settlement instead of a city, so its ref is tried second.
  const city = npCity(body.recipient_city_ref) ?? npCity(settlement?.ref)
  if (!city) return refuse(400, 'Нова Пошта: оберіть місто одержувача')
  const isDoor = body.service_type === 'WarehouseDoors'
  const branch = isDoor ? undefined : npBranch(body.recipient_warehouse_ref)
  // Compares objects, not refs: the branch must hold the very city object that npCity returns. A
  // missing branch also fails here, as undefined is never equal to the city.
  if (!isDoor && branch?.city !== city) refuse(400, 'Нова Пошта: оберіть відділення одержувача')
  const street = city.streets.find(({ ref }) => ref === body.recipient_street_ref)
  // A street found in the chosen city gives its directory name; otherwise the typed name is used,
  // so a street outside the directory is accepted.
  const streetName = street ? `${street.kind} ${street.name}` : textOf(body.recipient_street_name)
  if (isDoor && !(streetName && textOf(body.recipient_building))) refuse(400, 'Нова Пошта: вкажіть вулицю й будинок')
  const isFirm = body.recipient_type === 'Organization'
  // Only this combination needs a contract: a firm as recipient that itself pays without cash.
  if (
    isFirm &&
    body.payment_method === 'NonCash' &&
    body.payer_type === 'Recipient' &&
    !hasContract(body.recipient_edrpou)
  )
    refuse(400, 'Нова Пошта: одержувач не має договору на безготівкову оплату')
  // A side that is missing or no number becomes 0. That makes the volume weight 0, and the price
  // then follows the real weight alone.
  const sides = [body.length, body.width, body.height].map((side) => numberOf(side) ?? 0)
  const [length = 0, width = 0, height = 0] = sides
  const flat = textOf(body.recipient_flat)
  const description = textOf(body.description) || 'Замовлення'
  const number = createWaybill(call, order, shop, {
    from: senderOf(shop, body.sender_address_ref),
    to: {
      name: textOf(body.recipient_name),
      phone: textOf(body.recipient_phone),
      city: city.name,
      place:
        branch?.name ?? [streetName, textOf(body.recipient_building), flat && `кв. ${flat}`].filter(Boolean).join(', '),
    },
    branch,
    weight: numberOf(body.weight),
    dims: [length, width, height],
    seats: numberOf(body.seats_amount),
    cost: numberOf(body.cost),
    collected: numberOf(body.backward_money) ?? 0,
    description,
  })
  // Asked once the waybill exists, so a refusal only adds a warning beside the number.
  const refusal = refusalOfNumber(order)
  const warning = refusal ? `ТТН ${number} створено, але не надіслано на маркетплейс: ${refusal}` : undefined
  return carrierAnswer(order, { ttn: number, warning }, description, body.recipient_name)
}
/** Firms that pay for deliveries by invoice, as far as this directory goes. */
const hasContract = (code: unknown) => ['14360570', '20077720'].includes(textOf(code))

const TTN = { right: 'ttn' } as const

/**
 * The first two paths share one handler and differ in name only.
 */
export default [
  route('POST /api/orders/:id/np-auto', quickWaybill, TTN),
  route('POST /api/orders/:id/accept-and-ttn', quickWaybill, TTN),
  route('POST /api/orders/:id/np-ttn', fullWaybill, TTN),
  route('POST /api/orders/:id/rozetka-ttn', waybillByRozetka, TTN),
]
