import { expect, test } from 'vitest'
import { SHOP_AUTOMATION_MAP } from '@/automations/shopRoutines'
import { differences } from '@/core/seen'
import { isSentBack } from '@/core/vocab/delivery'
import { knownStatuses, nextStatuses, orderPhase } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { DEDUCTIONS } from '@/finance/kpi'
import { isReceiptOutdated, type NextStep, nextStep, type OrderDetail } from '@/orders/order'
import { PARCEL_FACTS } from '@/orders/seenOrder'
import { carrierChoice } from '@/waybills/carrierChoice'
import { dueOf, owedOnDelivery, paidBefore, readCollectedSum } from '@/waybills/cashOnDelivery'
import { meestRequest, startForm as startMeestForm } from '@/waybills/meest/form'
import { startForm as startNpForm } from '@/waybills/npWaybill/form'
import { orderTotal, parcelAddress } from '@/waybills/recipient'
import { rzdRequest, startForm as startRzdForm, usualMeasures } from '@/waybills/rozetka/form'
import { toldQuestion } from '@/waybills/toldSum'
import { presetOf } from '../automations/automations'
import { clock } from '../core/clock'
import { DAY } from '../core/days'
import { accountOf, commonBeside } from '../core/facts'
import { sumOf } from '../core/money'
import { soldLines } from '../finance/soldLines'
import { choices, FIRST_LIFE, LIVES, type Pick } from '../lives'
import { receiveTransfer } from '../payments/incomingMoney'
import { shippingShop } from '../shops/shopFacts'
import { piecesIn } from '../stock/batchFacts'
import { cardsOf, isAt } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { isStockShared } from '../stock/places'
import { receiveBatch } from '../stock/purchases'
import { ensureRow } from '../stock/stockFacts'
import { startTestService } from '../testService'
import { npCityByName, usualBranch } from '../waybills/npDirectory'
import { isTurnover } from './orderEconomics'
import { arriveOrder, changeStatus, editOrder, type OrderFacts } from './orderFacts'
import { cameBy } from './orderMoney'
import { type ParcelFacts, presentOf } from './orderParcels'
import { collectedFor } from './orderPrice'
import { owedFor } from './orderState'

// Orders live through what sellers, buyers, carriers, banks and marketplaces may do to them, in any order. After each
// step goods, money, receipts and figures must agree. More lives than these: `LIVES=500 LIFE=1000 npx vitest run orderLife`.

const STEPS = 14

const service = startTestService()
const { inStore } = service
let ask = service.askAs('owner')
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail(`Order ${id} is gone`)

// How an order begins ------------------------------------------------------------------------------------------------------

const CHANNELS: [marketplace: string, status: string | number, payments: string[]][] = [
  ['prom', 'pending', ['Оплата при отриманні', 'Пром-оплата', 'Оплата на рахунок']],
  ['rozetka', 1, ['Оплата при отриманні', 'RozetkaPay']],
  ['epicentr', 'new', ['pay_on_delivery', 'monobank']],
  ['woocommerce', 'pending', ['cod', 'bacs']],
  ['pos', 'paid', ['Готівка (каса)']],
  ['manual', 'pending', ['Накладений платіж', 'Передоплата + накладений платіж', 'Переказ на рахунок']],
]
const TO_BRANCH = { delivery_provider: 'Нова Пошта', delivery_address: 'Київ, відділення №2' }
const DELIVERIES: Partial<OrderFacts>[] = [
  TO_BRANCH,
  { delivery_provider: 'Укрпошта', delivery_address: '03150, Київ, вул. Антоновича, 47' },
  {
    delivery_provider: 'Meest ПОШТА',
    delivery_address: 'Київ, відділення №26',
    raw: { delivery_provider_data: { provider: 'meest_express', recipient_warehouse_id: 'meest-1-26' } },
  },
]
const OF_ROZETKA = [TO_BRANCH, { ...TO_BRANCH, delivery_provider: 'Rozetka', delivery_service_id: 1 }]
const IN_STOCK = 52
const skusOf = (life: number) => ({ lamp: `LAMP-${life}`, other: `OTHER-${life}`, pair: `PAIR-${life}` })
type Skus = ReturnType<typeof skusOf>

function begin(life: number, pick: Pick, channel?: string): number {
  const { lamp, other, pair } = skusOf(life)
  const [marketplace, status, payments] = pick(CHANNELS.filter(([key]) => !channel || key === channel))
  const payment_option_name = (channel && payments.at(-1)) || pick(payments)
  const isPaidThere = /Пром-оплата|Rozetka|monobank|каса/.test(payment_option_name)
  const isPartPaid = payment_option_name.startsWith('Передоплата +')
  // Two pieces for a thousand, each time.
  const lines = pick([
    [{ sku: lamp, name: 'Ліхтар', price: 500, quantity: 2 }],
    [{ sku: pair, name: 'Два ліхтарі', price: 1000, quantity: 1 }],
    [400, 600].map((price) => ({ sku: lamp, name: 'Ліхтар', price, quantity: 1 })),
  ])
  const delivery = pick(marketplace === 'rozetka' ? OF_ROZETKA : DELIVERIES)
  const isShared = pick([true, true, false])
  // Without a shared stock the channel counts by itself, or has no cards at all.
  const counted = !isShared && pick([true, false])
  return inStore((store, at) => {
    const { account } = commonBeside(store)
    const owner = account.get(accountOf(store)) ?? expect.fail('no such account')
    account.put({ ...owner, stock_sync_enabled: isShared })
    const routines = Object.values(SHOP_AUTOMATION_MAP).map(({ flag }) => [flag, life % 2 === 0] as const)
    const shop = store.shop.get(1) ?? expect.fail('no such ФОП')
    store.shop.put({ ...shop, ...Object.fromEntries(routines), prom_pay_receipt_by_prom: false })
    for (const sku of [lamp, other, pair]) {
      ensureRow(store, sku, { cost_price: 100 })
      addCard(store, { shop_id: 1, marketplace: 'kasta', sku, name: sku, price: 500, qty: null }, at)
      if (counted) addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 500, qty: 0 }, at)
    }
    for (const key of ['auto_ttn', 'buyer_ttn'] as const)
      store.automationPreset.put({ ...presetOf(store, key), on: life % 3 === 1 })
    store.kit.put({ id: pair, components: [{ sku: lamp, qty: 2 }] })
    const bought = [
      { qty: 2, unit_cost: 90 },
      { qty: IN_STOCK - 2, unit_cost: 110 },
    ]
    receiveBatch(store, lamp, bought, { at, source: 'manual_edit' })
    for (const sku of isShared ? [other] : [other, pair])
      receiveBatch(store, sku, { qty: IN_STOCK, unit_cost: 100 }, { at, source: 'manual_edit' })
    const order = {
      ...{ marketplace, shop_id: 1, status, payment_option_name, lines },
      ...{ client_first_name: 'Олена', client_last_name: 'Ткач', phone: `+38067${5_000_000 + life}` },
      ...delivery,
      ...(isPaidThere && { payment_status: 'paid' as const }),
      // With a discount.
      ...(isPartPaid && { prepaid: 200, amount_total: 900 }),
    }
    return arriveOrder(store, order, at).id
  })
}

// What may happen to it -----------------------------------------------------------------------------------------------------

/** Tells what has happened; null when the order does not allow it now. */
type Step = (order: OrderFacts, pick: Pick, skus: Skus) => Promise<string | null> | string | null

async function tried(what: string, address: string, body?: unknown) {
  const { status, text } = await ask(address, body)
  expect(status, `${what}: ${text.slice(0, 300)}`).toBeLessThan(500)
  return status < 400 ? what : null
}
const asking =
  (what: string, address: string, body?: object): Step =>
  ({ id }) =>
    tried(what, address.replace(':id', String(id)), body)
const onlyIf =
  (isPossible: (order: OrderFacts) => boolean, step: Step): Step =>
  (...known) =>
    isPossible(known[0]) ? step(...known) : null
const hasLeft = (order: OrderFacts) => Boolean(order.ttn) || orderPhase(order) === 'done'

function wait(what: string, minutes: number) {
  clock.setAhead(clock.ahead() + minutes * 60_000)
  return tried(what, 'GET /api/orders/summary')
}

function labelAddress({ id, ttn, shop_id, ttn_delivery_type, raw }: OrderFacts): string {
  if (raw.ukrposhta_state) return `GET /api/ukrposhta/ttn/${raw.ukrposhta_state.uuid}/label`
  if (raw.meest_state) return `GET /api/meest/orders/${id}/label`
  return ttn_delivery_type === 'rozetka_delivery'
    ? `GET /api/rz-delivery/ttn/${ttn}/label?shop_id=${shop_id}`
    : `GET /api/np/print-pdf?ttns=${ttn}`
}
const printLabel = (order: OrderFacts) => (order.ttn ? tried('label printed', labelAddress(order)) : null)

const readCard = async (id: number): Promise<OrderDetail> => (await ask(`GET /api/orders/${id}`)).body
/** What the order card sends for a waybill of the buyer's carrier, with nothing changed in its form. */
function waybillRequest(card: OrderDetail): [address: string, body?: object] {
  const { id } = card
  switch (carrierChoice(card)) {
    case 'ukrposhta': {
      const { name, phone, address } = parcelAddress(card)
      const recipient = { recipient_name: name, recipient_phone: phone, recipient_address: address }
      return ['POST /api/ukrposhta/ttn/create', { order_pk: id, ...recipient, declared_price: orderTotal(card) }]
    }
    case 'meest':
      return ['POST /api/meest/ttn/create', meestRequest(card, startMeestForm(card))]
    case 'rozetka_delivery': {
      const filled = { form: startRzdForm(card), measures: usualMeasures(null), sender: { city: 'Київ' } }
      return ['POST /api/rz-delivery/ttn/create', rzdRequest({ ...filled, order: card, isInsured: false, carrier: 1 })]
    }
    default:
      return [`POST /api/orders/${id}/np-auto`]
  }
}
const makeWaybill: Step = async ({ id }) => tried('waybill made', ...waybillRequest(await readCard(id)))
const isNumberAwaited = (id: number) => inStore((store) => Boolean(store.rzdRequest.get(id)))

/** The usual way of a parcel. */
const goOn: Step = (order, ...known) => {
  const [pick] = known
  if (isNumberAwaited(order.id)) return wait('its number is there', 0.5)
  if (orderPhase(order) !== 'canceled' && !order.ttn) return makeWaybill(order, ...known)
  if (order.parcel?.category === 'created' && !order.ttn_printed) return printLabel(order)
  return pick([true, false]) ? wait('2 minutes later', 2.1) : wait('7 minutes later', 7)
}
const offerOf = (card: OrderDetail) =>
  nextStep(card, { has_fiscal: inStore((store) => Boolean(shippingShop(store, orderOf(card.id))?.fiscal_provider)) })
/** What the card offers as the next step must be possible. */
const takeOffer: Step = async ({ id }) => {
  const card = await readCard(id)
  const step = offerOf(card)
  if (!step || isNumberAwaited(id)) return null
  const ways: Record<NextStep, [address: string, body?: object]> = {
    return: [`POST /api/orders/${id}/return-to-stock`],
    waybill: waybillRequest(card),
    print: [labelAddress(orderOf(id))],
    receipt: [`POST /api/orders/${id}/fiscal-receipt${card.fiscal?.fiscal_code ? '/reissue' : ''}`, {}],
    receipt_return: [`POST /api/orders/${id}/fiscal-receipt/return`],
  }
  const { status, text } = await ask(...ways[step])
  return status < 400 ? `${step}, as offered` : `${step} is offered and refused: ${text}`
}
const chooseStatus: Step = ({ id, marketplace, status: now, ttn }, pick) => {
  const status = pick(nextStatuses({ marketplace, status: now }))
  const demanded = { reason: 'another', ttn: ttn || '20451234567890', duplicate_order_id: '1' }
  return status ? tried(`status ${status}`, `PATCH /api/orders/${id}/status`, { status, ...demanded }) : null
}
const hearOfChannel: Step = ({ id, marketplace }, pick) => {
  const status = pick(knownStatuses(marketplace))
  inStore((store, at) => changeStatus(store, orderOf(id), marketplace === 'rozetka' ? Number(status) : status, at))
  return `its channel says ${status}`
}
const changeMind: Step = ({ id, crm_note }) => {
  const note = crm_note ? '' : 'comesback'
  inStore((store, at) => editOrder(store, orderOf(id), { crm_note: note }, at))
  return note ? 'the buyer will refuse' : 'the buyer will take it'
}
const payByTransfer =
  (share: number): Step =>
  (order) => {
    const amount = Math.round(dueOf(order) * share)
    if (amount === 0) return null
    const purpose = `замовлення №${order.order_id}`
    const transfer = { shop_id: 1, provider: 'mono', amount, payer: 'Ткач', purpose } as const
    inStore((store, at) => receiveTransfer(store, transfer, at))
    const incoming = inStore((store) => store.bankIncoming.all().findLast(({ comment }) => comment === purpose))
    const isPaid = orderOf(order.id).money.some(({ of }) => of === incoming?.id)
    if (share === 1) return isPaid ? `${amount} paid` : `${amount} sent for nothing`
    const txn_id = incoming?.id
    const credit = { source: 'mono', txn_id, marketplace: order.marketplace, is_rest: true }
    return tried(`${amount} paid`, `POST /api/orders/${order.order_id}/mark-paid`, credit)
  }
const payByCard: Step = async (order) => {
  const { payment_url } = (await ask(`POST /api/orders/${order.id}/payment-link`)).body
  return payment_url ? tried(`${dueOf(order)} paid`, `POST ${new URL(payment_url).pathname}`, { outcome: 'pay' }) : null
}
const tieToOther: Step = (order, pick, { lamp, other, pair }) => {
  const { id, lines } = order
  const line = pick(lines)
  const master_sku = line.sku === other ? lamp : other
  // Cards that count by themselves would take their own numbers along.
  const hasOwnCount = inStore(
    (store) =>
      !isStockShared(store) && [lamp, other].some((sku) => cardsOf(store, sku).some((card) => isAt(card, order))),
  )
  return line.sku === pair || hasOwnCount
    ? null
    : tried('tied to another article', `POST /api/orders/${id}/items/${line.id}/link`, { master_sku })
}
const orderMore: Step = ({ id, lines }) => {
  const items = lines.map(({ purchase_id }) => ({ purchase_id, quantity: 3 }))
  return tried('3 of each wanted', `POST /api/orders/${id}/rozetka-quantities`, { items })
}
const lviv = npCityByName('Львів') ?? expect.fail('no such town')
const npForm = (id: number, backward_money: number | null) =>
  tried(`waybill made that collects ${backward_money}`, `POST /api/orders/${id}/np-ttn`, {
    ...{ recipient_name: 'Ткач Олена', recipient_phone: '+380671112233', recipient_city_ref: lviv.ref },
    ...{ recipient_warehouse_ref: usualBranch(lviv, 1)?.ref, weight: 1, seats_amount: 1, cost: 1000, backward_money },
  })
const fillForm: Step = ({ id, ...order }, pick) =>
  npForm(id, pick([0, owedOnDelivery(order) && 400, owedOnDelivery(order) + 150]))

/** The seller says otherwise why its parcel collects another sum. */
const tellSum: Step = async ({ id }, pick) => {
  const { toldBy, rest } = toldQuestion(await readCard(id))
  const told = toldBy({ meaning: pick(['paid', 'price', 'whole'] as const) })
  if (rest === 0 || !told) return null
  return tried(`told to cost ${told.price}, with ${told.paid} prepaid`, `PUT /api/orders/${id}/told-sum`, told)
}

/** The order as a form shows it that somebody has left open, while others go on. */
let leftOpen: OrderDetail | undefined
const leaveForm: Step = async ({ id }) => {
  leftOpen = await readCard(id)
  return 'a form is left open'
}
/** Nothing is sent when the order is another by now. */
const sendLeftForm: Step = async ({ id }) => {
  const seen = leftOpen
  const now = await readCard(id)
  if (seen?.id !== id || now.ttn || differences(PARCEL_FACTS, seen, now).length > 0) return null
  return carrierChoice(seen) === 'nova_poshta'
    ? npForm(id, readCollectedSum(startNpForm(seen).collected))
    : tried('waybill made by the form left open', ...waybillRequest(seen))
}
const payOtherwise: Step = async ({ id }, pick) => {
  const { methods = [] } = (await ask(`GET /api/orders/${id}/rozetka-payment-options`)).body
  const method = pick(methods as { id: number; name: string }[])
  return method
    ? tried(`payment ${method.name}`, `PUT /api/orders/${id}/rozetka-payment`, { payment_method_id: method.id })
    : null
}
const shipByOther: Step = ({ id, delivery_provider }, pick) => {
  // The other one has no contract with the rest.
  if (delivery_provider !== TO_BRANCH.delivery_provider) return null
  const shop_id = pick([1, 2])
  return tried(`ФОП ${shop_id} ships`, `PATCH /api/orders/${id}/fulfill-shop`, { shop_id })
}
let typed = 59_000_000_000_000
const typeNumber: Step = ({ id }) => tried('number typed in', `PATCH /api/orders/${id}/ttn`, { ttn: String(typed++) })

const USUAL = [goOn, goOn, goOn, takeOffer, chooseStatus]
const removeWaybill = asking('waybill removed', 'DELETE /api/orders/:id/ttn')
const putBackByHand = asking('put back by hand', 'POST /api/orders/:id/return-to-stock')
const sendBack = asking('buyer sends it back', 'POST /api/orders/:id/customer-return', { ttn: '20459999999999' })
const bringBack = asking('buyer has brought it back', 'POST /api/orders/:id/customer-return', { now: true })
const callOff = asking('return called off', 'DELETE /api/orders/:id/customer-return')
const setStatus = (status: string) => asking(`status ${status}`, 'PATCH /api/orders/:id/status', { status })
const receiveReturn = asking('return received', 'POST /api/orders/:id/customer-return/receive')
const ALL: Step[] = [
  ...[
    ...USUAL,
    ...USUAL,
    printLabel,
    typeNumber,
    fillForm,
    fillForm,
    // Most orders allow none of it.
    ...Array<Step>(8).fill(tellSum),
    payOtherwise,
    shipByOther,
    leaveForm,
    sendLeftForm,
    sendLeftForm,
    hearOfChannel,
    changeMind,
    tieToOther,
  ],
  ...[payByTransfer(0.3), payByTransfer(1), payByCard],
  () => wait('2 days later', 2 * 24 * 60),
  makeWaybill,
  removeWaybill,
  asking('marked paid', 'POST /api/orders/:id/mark-paid', {}),
  asking('marked unpaid', 'POST /api/orders/:id/mark-paid', { unset: true }),
  asking('receipt', 'POST /api/orders/:id/fiscal-receipt', {}),
  asking('receipt returned', 'POST /api/orders/:id/fiscal-receipt/return'),
  asking('receipt issued anew', 'POST /api/orders/:id/fiscal-receipt/reissue', {}),
  asking('receipt of 300 in advance', 'POST /api/orders/:id/fiscal-prepayment', { amount: 300 }),
  putBackByHand,
  onlyIf(hasLeft, bringBack),
  onlyIf(hasLeft, sendBack),
  receiveReturn,
  callOff,
  asking('packed', 'POST /api/orders/:id/pack'),
  onlyIf(({ fiscal }) => !fiscal, orderMore),
]

// What must hold ------------------------------------------------------------------------------------------------------------

/** Whether its goods are out of the stock follows from all else that is known of an order. */
function areGoodsAway(order: OrderFacts, isSentAnyway: boolean): boolean {
  const { parcel, return_state, customer_return, stock_returned_manually_at } = order
  if (customer_return?.state === 'received') return false
  if (return_state) return return_state !== 'received_back' || !stock_returned_manually_at
  // One that still travels back is called `returned` too.
  if (parcel?.label === 'Повернення отримано відправником') return false
  return orderPhase(order) !== 'canceled' || (parcel !== null && (parcel.category !== 'created' || isSentAnyway))
}

/** What only the buyer and the seller know. */
interface Truth {
  /** What the buyer has given; null once nobody can tell, after a return or a payment that the carrier did not hear of. */
  given: number | null
  /** The seller has shipped a cancelled order all the same. */
  isSentAnyway: boolean
  /** A return was called off: the buyer may keep goods of an earlier parcel, wherever that was. */
  isKept: boolean
}

function follow(truth: Truth, before: OrderFacts, step: string): Truth {
  const order = orderOf(before.id)
  const isCanceled = orderPhase(order) === 'canceled'
  // An automation may have made the waybill just before the order was cancelled.
  const isSentNow = orderPhase(before) === 'canceled' && order.ttn !== '' && order.ttn !== before.ttn
  const isSentAnyway = isCanceled && (truth.isSentAnyway || isSentNow)
  const known = { isSentAnyway, isKept: truth.isKept || step === 'return called off' }
  const sum = Number(/^(\d+) paid/.exec(step)?.[1] ?? 0)
  const isOnItsWay = ['in_transit', 'arrived'].includes(before.parcel?.category ?? '')
  const isGivenBack = isCanceled && /^receipt.return/.test(step)
  const isReturned = order.customer_return?.state === 'received' || order.fiscal?.returned || isGivenBack
  if (truth.given === null || isReturned || (isOnItsWay && (sum > 0 || step === 'marked paid')))
    return { ...known, given: null }
  const isHandedOut = order.parcel?.category === 'delivered' && before.parcel?.category !== 'delivered'
  const collected = isHandedOut ? collectedFor(before) : 0
  // The seller may accept a smaller sum as it is.
  const isAccepted =
    order.payment_status === 'paid' && (isHandedOut || sum > 0 || /^(marked paid|receipt.return)/.test(step))
  // What only the receipt of a prepayment tells of goes when that is returned.
  const told = cameBy(order, 'receipt')
  if (isAccepted) return { ...known, given: order.amount_total - told }
  const left = paidBefore(order) - told
  // A number that was typed in wrongly has told of another buyer's money.
  const wrong = ['waybill removed', 'number typed in'].includes(step)
    ? cameBy(before, 'carrier') - cameBy(order, 'carrier')
    : 0
  const isSaid = step === 'marked unpaid' || step.startsWith('told to cost')
  return { ...known, given: isSaid ? left : truth.given + sum + collected - wrong }
}

/** No payment, delivery or receipt changes what an order costs. With the parcel before it comes back what it cost then. */
function isPriceSet(before: OrderFacts, step: string): boolean {
  const order = orderOf(before.id)
  const isSameParcel = presentOf(order).ttn === presentOf(before).ttn
  return order.amount_total === before.amount_total || !isSameParcel || /^told|wanted$/.test(step)
}

async function faultsOf(id: number, { lamp, other, pair }: Skus, truth: Truth): Promise<string[]> {
  const { given, isSentAnyway } = truth
  const faults: string[] = []
  const must = (isRight: unknown, fault: string) => void (isRight || faults.push(fault))
  const isSame = (one: number, other: number) => Math.abs(one - other) < 0.01
  const card = await readCard(id)
  const tiles = (await ask('GET /api/orders/summary?period=all')).body
  const step = offerOf(card)

  inStore((store) => {
    const order = orderOf(id)
    const { parcel, amount_total: total, stock_deducted, return_state, customer_return, fiscal, fiscal_prepay } = order
    const phase = orderPhase(order)
    const isCanceled = phase === 'canceled'
    const isReturned = customer_return?.state === 'received'
    const isSold = !isCanceled && !isReturned && !isSentBack(parcel?.category)

    const row = store.stock.get(lamp)
    const [lamps = 0, others = 0, pairs = 0] = [lamp, other, pair].map(
      (sku) => IN_STOCK - (store.stock.get(sku)?.qty ?? 0),
    )
    // Only with a shared stock a kit is what it consists of.
    const gone = lamps + others + (isStockShared(store) ? 0 : pairs * 2)
    // Once for each parcel whose goods are with the buyer, come back from him, or were sent instead.
    const away = order.parcels.filter((one) => one.stock_deducted)
    const times = away.length
    const wanted = times * sumOf(order.lines, ({ sku, quantity }) => quantity * (sku === pair ? 2 : 1))
    // A card without a number has nobody count what its channel sells; an order tells of one when it is tied.
    const isUncounted = order.lines.some(({ sku }) =>
      cardsOf(store, sku).some((card) => isAt(card, order) && card.qty === null),
    )
    must(
      gone === wanted || (isUncounted && gone >= 0 && gone < wanted),
      `${gone} pieces have left the stock, ${wanted} are the order's`,
    )
    must(piecesIn(row?.batches ?? []) === row?.qty, 'the batches hold another number of pieces than the stock')
    must(times > 0 || row?.batches[0]?.qty_remaining === 2, 'the goods came back to another batch')
    must(
      areGoodsAway(order, isSentAnyway) === stock_deducted,
      `its goods are ${stock_deducted ? 'out of' : 'in'} the stock, against all else that is known of it`,
    )
    must(stock_deducted || !isSold, 'goods of this order are for sale')
    // The buyer keeps what he got from a parcel or over the counter. A return may also be noted before that has left.
    const isAwaited = ({ customer_return: sent, parcel: news }: ParcelFacts) =>
      sent?.state === 'waiting' || !news || ['created', 'delivered'].includes(news.category)
    const present = presentOf(order)
    must(
      truth.isKept || away.every((one) => one === present || isAwaited(one)),
      'nobody awaits the goods of an earlier parcel',
    )
    must(
      !isCanceled || !stock_deducted || isSentAnyway || return_state || customer_return?.state === 'waiting',
      'a cancelled order keeps its goods',
    )
    const isAway = ['in_transit', 'arrived', 'delivered', 'refused'].includes(parcel?.category ?? '')
    must(!isAway || stock_deducted || isReturned || order.stock_returned_manually_at, 'goods on their way are for sale')

    const paid = paidBefore(order)
    const collected = parcel?.category === 'created' ? collectedFor(order) : 0
    const { typed } = order
    const isPaidAtDoor = parcel?.category === 'created' && !typed && isCashOnDelivery(order.payment_option_name)
    const wantedSum = isPaidAtDoor ? total : Math.min(total, paid + collected)
    // At a marketplace, the sum beyond the price is no part of the order.
    const isBeside = typed && typed.sum > typed.owed
    must(
      isCanceled || isBeside || isSame(wantedSum, paid + collected),
      `${paid} paid, the parcel collects ${collected} of ${total}`,
    )
    const known = given === null ? paid : given + cameBy(order, 'receipt')
    must(paid >= (fiscal_prepay?.amount ?? 0), 'a receipt takes more than has come')
    must(isSame(known, paid), `${paid} is said to be paid, the buyer has given ${known}`)
    const hasFee = card.economics?.deductions.some(({ label }) => label === DEDUCTIONS.cod)
    must(!isSold || collected === 0 || order.marketplace === 'rozetka' || hasFee, 'the carrier collects for nothing')
    const hasTravelled = order.parcels.some(({ ttn }) => ttn)
    must(!hasFee || hasTravelled || phase !== 'done', 'the carrier is paid for an order that was handed over in person')
    must(!owedFor(order).isLate || dueOf(order) > 0, 'it waits for money that nobody owes')

    const receipts = store.receipt.where('order', id)
    const count = (...kinds: string[]) => receipts.filter(({ kind }) => kinds.includes(kind)).length
    const valid = [fiscal?.fiscal_code, fiscal_prepay?.receipt_id].filter(Boolean)
    must(count('sale', 'rest', 'prepay') - count('return') === valid.length, 'the order forgets a valid receipt')
    const receipted = sumOf(receipts, (one) => (one.kind === 'return' ? -one.paid : one.paid))
    must(
      fiscal?.fiscal_code ? receipted === fiscal.amount : receipted <= total,
      `receipts for ${receipted} of ${total}`,
    )
    must(!isReceiptOutdated(order) || !isSold || step, 'nobody is told of a receipt for another sum')

    const lines = soldLines(store).filter((line) => line.order.id === id)
    const revenue = sumOf(lines, (line) => line.revenue)
    const costs = sumOf(lines, (line) => (line.cogs ?? 0) + sumOf(line.deductions, ({ amount }) => amount))
    must(isSame(revenue, isTurnover(order) ? total : 0), `finance counts ${revenue}`)
    must(phase === 'new' || isSame(revenue - costs, card.economics?.profit ?? 0), 'card and finance tell two profits')
    must(isSame(card.buyer_repeat?.spent ?? 0, isSold ? total : 0), `the buyer has spent ${card.buyer_repeat?.spent}`)
    must(
      customer_return || !tiles.processing || Boolean(tiles.no_ttn) === (step === 'waybill') || step === 'return',
      `the card offers ${step}, the tile counts ${tiles.no_ttn} without a waybill`,
    )
    must(
      customer_return || step !== 'return' || stock_deducted || order.stock_returned_manually_at,
      'a return is offered, and nothing is to return',
    )
  })
  return faults
}

/** What went wrong before, and takes many lives to be met again. */
const KNOWN: [channel: string, steps: Step[]][] = [
  ['woocommerce', [changeMind, goOn, goOn, ...Array<Step>(3).fill(() => wait('7 minutes later', 7)), removeWaybill]],
  ['rozetka', [orderMore]],
  ['woocommerce', [changeMind, goOn, goOn, () => wait('7 minutes later', 7), removeWaybill, putBackByHand]],
  ['woocommerce', [goOn, goOn, () => wait('7 minutes later', 7), sendBack, removeWaybill, makeWaybill, receiveReturn]],
  ['woocommerce', [makeWaybill, sendBack, typeNumber, callOff, bringBack, removeWaybill]],
  [
    'woocommerce',
    [changeMind, makeWaybill, sendBack, printLabel, ...Array<Step>(4).fill(() => wait('7 minutes later', 7)), callOff],
  ],
  [
    'woocommerce',
    [makeWaybill, printLabel, () => wait('2 minutes later', 2.1), bringBack, () => wait('7 minutes later', 7), callOff],
  ],
  ['manual', [setStatus('canceled'), typeNumber, bringBack, callOff]],
  [
    'woocommerce',
    [
      makeWaybill,
      printLabel,
      ...Array<Step>(2).fill(() => wait('7 minutes later', 7)),
      typeNumber,
      bringBack,
      removeWaybill,
    ],
  ],
  [
    'woocommerce',
    [
      ...[makeWaybill, printLabel, ...Array<Step>(3).fill(() => wait('7 minutes later', 7)), sendBack, removeWaybill],
      ...[makeWaybill, printLabel, () => wait('2 minutes later', 2.1), setStatus('canceled')],
      ...[putBackByHand, removeWaybill, receiveReturn],
    ],
  ],
  [
    'pos',
    [
      changeMind,
      makeWaybill,
      sendBack,
      setStatus('canceled'),
      putBackByHand,
      setStatus('paid'),
      printLabel,
      ...Array<Step>(3).fill(() => wait('7 minutes later', 7)),
    ],
  ],
]

/** Without `known` steps, any may follow. */
async function live(life: number, known?: (typeof KNOWN)[number]): Promise<string | null> {
  const pick = choices(life)
  clock.restart()
  ask = service.askAs('owner')
  const skus = skusOf(life)
  const id = begin(life, pick, known?.[0])
  const { marketplace, payment_option_name, ...begun } = orderOf(id)
  const story = [`${marketplace}, ${payment_option_name}`]
  let truth: Truth = { given: paidBefore(begun), isSentAnyway: false, isKept: false }
  const steps = known?.[1].values()
  while (story.length <= STEPS) {
    const before = orderOf(id)
    const next = steps ? steps.next().value : pick(ALL)
    if (!next) break
    const step = await next(before, pick, skus)
    if (!step) continue
    story.push(step)
    truth = follow(truth, before, step)
    const faults = step.includes('offered and refused') ? [step] : await faultsOf(id, skus, truth)
    if (!isPriceSet(before, step)) faults.push(`it costs ${orderOf(id).amount_total}, and nobody has said so`)
    if (faults.length > 0) return `life ${life}: ${[story.join(' → '), ...faults].join('\n  ')}`
  }

  clock.setAhead(clock.ahead() + 60 * DAY)
  await ask('GET /api/orders/summary')
  const { ttn, stock_deducted, parcel, return_state } = orderOf(id)
  const isStuck =
    ['in_transit', 'refused'].includes(parcel?.category ?? '') ||
    // An earlier parcel, whose number is no longer known, is received by hand.
    (return_state === 'back_in_transit' && parcel?.category !== 'created')
  return ttn && stock_deducted && isStuck ? `life ${life}: ${story.join(' → ')}\n  its parcel never arrives` : null
}

test('whatever happens to an order, its goods, money, receipts and figures agree', async () => {
  const faults: string[] = []
  for (let turn = -KNOWN.length; turn < LIVES; turn++) {
    // Others' orders would stand in the same figures.
    inStore((store) => store.order.all().map(({ id }) => store.order.remove(id)))
    const fault = await live(FIRST_LIFE + turn, turn < 0 ? KNOWN.at(turn) : undefined)
    if (fault) faults.push(fault)
  }
  expect(faults.join('\n')).toBe('')
}, 600_000)
