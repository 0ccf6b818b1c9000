import { isSameValue } from '@/core/merged'
import { CARRIERS, carrierOf } from '@/core/vocab/carriers'
import { type CarrierChoice, carrierChoice } from '@/waybills/carrierChoice'
import { field, fieldsOf, type Input } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import type { OrderFacts } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { correctRecipient } from '../orders/recipient'
import { branchIn, cityIn, npBranch, npCity } from './npDirectory'
import { senderOf } from './npSender'
import { makeNpWaybill, makeQuickWaybill, refusalOfNumber, type Wanted } from './npWaybill'
import { quickRozetkaWaybill } from './rozetkaWaybill'
import { carrierAnswer, MEASURE, orderToSend, RECIPIENT, SUM, shopFor } from './sendingChecks'

const REF = field.text().default('')
const QUICK = { sender_warehouse_ref: REF, weight: MEASURE }

/** Whose parcels go to places of their own: none of Nova Poshta's waybills may take them there. */
const OTHERS: Readonly<Record<CarrierChoice, string | null>> = {
  nova_poshta: null,
  epicentr_cabinet: null,
  rozetka_delivery: null,
  nova_poshta_by_rozetka: null,
  ukrposhta: CARRIERS.ukrposhta.label,
  meest: CARRIERS.meest.label,
  meest_by_rozetka: CARRIERS.meest.label,
}
function quickWaybill(call: RouteCall<Input<typeof QUICK>>) {
  const order = askedOrder(call)
  const other = OTHERS[carrierChoice(order)]
  if (other) refuse(400, `Покупець обрав доставку ${other}: створіть цю накладну в картці замовлення на сайті`)
  return carrierAnswer(order, makeQuickWaybill(call.store, order, call.body, call.now))
}

/** Accepts a Rozetka order and sends it with the carrier that the buyer chose. */
function acceptAndSend(call: RouteCall<Input<typeof QUICK>>) {
  const order = askedOrder(call)
  if (carrierChoice(order) !== 'rozetka_delivery') return quickWaybill(call)
  return carrierAnswer(order, quickRozetkaWaybill(call.store, order, { weight: call.body.weight }, call.now))
}

/** Rozetka asks Nova Poshta itself. */
function waybillByRozetka(call: RouteCall<Input<typeof QUICK>>) {
  const order = askedOrder(call)
  if (order.marketplace !== 'rozetka') refuse(400, 'Замовлення не з Rozetka')
  const { ttn, push_error } = makeQuickWaybill(call.store, order, call.body, call.now)
  const rozetka_push_warning = push_error && `ТТН ${ttn} створено, але Rozetka її ще не має: ${push_error}`
  return carrierAnswer(order, { ok: true, rozetka_push_warning })
}

const FULL = {
  ...RECIPIENT,
  ...fieldsOf(['sender_address_ref', 'recipient_city_ref', 'recipient_warehouse_ref', 'recipient_street_ref'], REF),
  ...fieldsOf(['recipient_street_name', 'recipient_building', 'recipient_flat'], field.text().default('')),
  ...fieldsOf(
    ['service_type', 'recipient_type', 'recipient_edrpou', 'payment_method', 'payer_type'],
    field.text(40).default(''),
  ),
  ...fieldsOf(['weight', 'length', 'width', 'height', 'seats_amount'], MEASURE),
  door_settlement: field.maybe(field.object({ ref: REF })),
  cost: SUM,
  backward_money: SUM,
  description: field.text(500).default(''),
}
type FullForm = Input<typeof FULL>

/** Firms that pay for deliveries by invoice, as far as this directory goes. */
const WITH_CONTRACT = ['14360570', '20077720']

function checkPayer({ recipient_type, payment_method, payer_type, recipient_edrpou }: FullForm) {
  const paysByInvoice = recipient_type === 'Organization' && payment_method === 'NonCash' && payer_type === 'Recipient'
  if (paysByInvoice && !WITH_CONTRACT.includes(recipient_edrpou))
    refuse(400, 'Нова Пошта: одержувач не має договору на безготівкову оплату')
}

function destinationOf(form: FullForm) {
  const city = npCity(form.recipient_city_ref) ?? npCity(form.door_settlement?.ref)
  if (!city) return refuse(400, 'Нова Пошта: оберіть місто одержувача')
  if (form.service_type !== 'WarehouseDoors') {
    const branch = npBranch(form.recipient_warehouse_ref)
    if (branch?.city !== city) return refuse(400, 'Нова Пошта: оберіть відділення одержувача')
    return { city: city.name, place: branch.name, branch }
  }
  const { recipient_building: building, recipient_flat: flat } = form
  const known = city.streets.find(({ ref }) => ref === form.recipient_street_ref)
  const street = known ? `${known.kind} ${known.name}` : form.recipient_street_name
  if (!street || !building) refuse(400, 'Нова Пошта: вкажіть вулицю й будинок')
  return { city: city.name, place: [street, building, flat && `кв. ${flat}`].filter(Boolean).join(', ') }
}

/** Where the form sends what the order had sent elsewhere. Another carrier's address stays that carrier's. */
function correctedPlace(order: OrderFacts, form: FullForm, { city, place, branch }: ReturnType<typeof destinationOf>) {
  if (!['nova_poshta', 'other'].includes(carrierOf(order))) return {}
  const delivery_address = `${city}, ${place}`
  const known = cityIn(order.delivery_address)
  if (branch) {
    const isSame = !order.np_address && known === branch.city && branchIn(known, order.delivery_address) === branch
    return isSame ? {} : { delivery_address, np_address: null }
  }
  const np_address = {
    city_ref: form.recipient_city_ref || form.door_settlement?.ref || '',
    city_name: city,
    street_ref: form.recipient_street_ref,
    street_name: form.recipient_street_name || place.split(', ')[0] || '',
    building: form.recipient_building,
    flat: form.recipient_flat,
  }
  return isSameValue(np_address, order.np_address) ? {} : { delivery_address, np_address }
}

/** The full form: who, where and what stand in the request. */
function fullWaybill(call: RouteCall<FullForm>) {
  const { store, body, now, at } = call
  const asked = orderToSend(call)
  const shop = shopFor(store, asked)
  const from = senderOf(shop, body.sender_address_ref)
  const destination = destinationOf(body)
  const { city, place, branch } = destination
  checkPayer(body)
  const recipient = { name: body.recipient_name, phone: body.recipient_phone }
  const order = correctRecipient(store, asked, { ...recipient, ...correctedPlace(asked, body, destination) }, at)
  const description = body.description || 'Замовлення'
  const wanted: Wanted = {
    from,
    to: { ...recipient, city, place },
    branch,
    weight: body.weight ?? null,
    dims: [body.length ?? 0, body.width ?? 0, body.height ?? 0],
    seats: body.seats_amount ?? null,
    cost: body.cost ?? null,
    collected: body.backward_money ?? 0,
    is_delivery_paid_by_seller: body.payer_type === 'Sender',
    description,
  }
  const sent = makeNpWaybill(store, order, shop, wanted, now)
  const refusal = refusalOfNumber(store, sent)
  const warning = refusal ? `ТТН ${sent.ttn} створено, але не надіслано на маркетплейс: ${refusal}` : undefined
  return carrierAnswer(order, { ttn: sent.ttn, warning }, description, body.recipient_name)
}

export default [
  route('POST /api/orders/:id/np-auto', { right: 'ttn', body: QUICK }, quickWaybill),
  route('POST /api/orders/:id/accept-and-ttn', { right: 'ttn', body: QUICK }, acceptAndSend),
  route('POST /api/orders/:id/np-ttn', { right: 'ttn', body: FULL }, fullWaybill),
  route('POST /api/orders/:id/rozetka-ttn', { right: 'ttn', body: QUICK }, waybillByRozetka),
]
