import { expect, test } from 'vitest'
import type { OrderRecord } from '@/orders/order'
import { clock } from '../core/clock'
import type { Store } from '../core/facts'
import { arriveOrder, type NewOrder, type OrderFacts, receiveMoney, trackParcel } from '../orders/orderFacts'
import { ordersToSend, startTestService, type TestAnswer } from '../testService'

const { askAs, inStore } = startTestService()
const ask = askAs('owner')

const { waiting, findOrder, takeOrder } = ordersToSend(ask)
const readOrder = async (id: number) => (await ask(`GET /api/orders/${id}`)).body
const pagesOf = ({ text }: TestAnswer) => text.match(/\/Type \/Page\b(?!s)/g)?.length

const SOLD: NewOrder = {
  marketplace: 'rozetka',
  shop_id: 1,
  status: 26,
  client_first_name: 'Олена',
  client_last_name: 'Ткач',
  phone: '+380671112233',
  delivery_provider: 'Rozetka',
  delivery_service_id: 1,
  payment_option_name: 'Оплата при отриманні',
  lines: [{ name: 'Чашка', price: 1000, quantity: 1 }],
}
const isRozetkaStore = (order: OrderRecord) => order.marketplace === 'rozetka' && order.delivery_service_id === 1
const rzdRequest = (order: OrderRecord, change: object = {}) => ({
  order_pk: order.id,
  weight: 1,
  length: 20,
  width: 15,
  height: 10,
  sender: { name: 'Олена', city: 'Київ' },
  places: 1,
  has_paid: false,
  cost: Math.round(order.amount_total),
  carrier: 1,
  payer: 'sender',
  ...change,
})

test('Rozetka gives the number some seconds later, and takes no second request meanwhile', async () => {
  const order = await takeOrder((one) => isRozetkaStore(one) && one.delivery_provider !== '')
  expect((await ask('POST /api/rz-delivery/ttn/create', rzdRequest(order))).body).toEqual({ note: 'Доставка 49 грн' })
  const poll = `GET /api/rz-delivery/ttn/poll/${order.id}`
  expect((await ask(poll)).body.ready).toBe(false)
  const second = await ask('POST /api/rz-delivery/ttn/create', rzdRequest(order))
  expect(second).toMatchObject({ status: 409, body: { detail: expect.stringContaining('заявку вже прийнято') } })

  clock.setAhead(clock.ahead() + 15_000)
  const { ttn } = (await ask(poll)).body
  expect(ttn).toMatch(/^RMP-\d{9}$/)
  expect(await readOrder(order.id)).toMatchObject({ ttn, delivery_status: { category: 'created' }, ttn_printed: false })

  const batch = `POST /api/rz-delivery/labels/batch?shop_id=${order.shop_id}`
  const refused = await ask(batch, [ttn, 'RMP-1'])
  expect(refused).toMatchObject({ status: 404, body: { detail: 'ROZETKA Delivery: не знайдено: RMP-1' } })
  expect((await readOrder(order.id)).ttn_printed).toBe(false)
  expect(pagesOf(await ask(batch, [ttn]))).toBe(1)
  expect((await readOrder(order.id)).ttn_printed).toBe(true)

  await ask(`DELETE /api/orders/${order.id}/ttn`)
  expect(await readOrder(order.id)).toMatchObject({ ttn: '', raw: {} })
  expect((await ask(`GET /api/rz-delivery/ttn/${ttn}/label?shop_id=${order.shop_id}`)).status).toBe(404)
})

test("the parcel that is sent in an exchange doesn't change what the way of the first one has cost", async () => {
  const { id } = inStore((store, at) => arriveOrder(store, SOLD, at))
  async function send(weight: number) {
    await ask('POST /api/rz-delivery/ttn/create', rzdRequest(await readOrder(id), { weight }))
    clock.setAhead(clock.ahead() + 15_000)
    await ask(`GET /api/rz-delivery/ttn/poll/${id}`)
  }
  await send(1)
  const sent = inStore((store) => store.order.get(id)) ?? expect.fail()
  inStore((store, at) => trackParcel(store, sent, { category: 'delivered', label: '' }, at))
  await ask(`POST /api/orders/${id}/customer-return`, { now: false })
  await ask(`DELETE /api/orders/${id}/ttn`)
  await send(5)
  const { parcels } = inStore((store) => store.order.get(id)) ?? expect.fail()
  expect(parcels.map(({ delivery_cost }) => delivery_cost)).toEqual([49, 75])
})

test('while Rozetka makes the number its order keeps the payment, and once cancelled gets none', async () => {
  const order = await takeOrder(
    (one) => one.marketplace === 'rozetka' && String(one.status) === '26' && one.payment_status !== 'paid',
  )
  const methods = async () => (await ask(`GET /api/orders/${order.id}/rozetka-payment-options`)).body.methods.length
  expect(await methods()).toBeGreaterThan(0)
  await ask('POST /api/rz-delivery/ttn/create', rzdRequest(order))
  expect(await methods()).toBe(0)
  await ask(`PATCH /api/orders/${order.id}/status`, { status: '18' })
  clock.setAhead(clock.ahead() + 15_000)
  await ask(`GET /api/rz-delivery/ttn/poll/${order.id}`)
  expect(await readOrder(order.id)).toMatchObject({ is_canceled: true, ttn: '', stock_deducted: false })
})

test.each([
  ['waybill, number, paid', 0],
  ['waybill, paid, number', 0],
  ['waybill, paid, number, unpaid', 1000],
  ['waybill, paid, unpaid, number', 1000],
  ['paid, waybill, number, unpaid', 1000],
  ['paid, waybill, unpaid, number', 1000],
  ['waybill, prepaid, number', 700],
  ['prepaid, waybill, number, paid, unpaid', 700],
  ['paid, waybill, number, unpaid, prepaid', 700],
  // The seller's own sum: the buyer has promised a part.
  ['waybill of 600, number, prepaid', 600],
  ['waybill of 600, paid, number', 0],
  ['waybill of 600, number, paid, unpaid', 600],
  // What has left collects what it left with.
  ['waybill, number, sent, paid', 1000],
  ['paid, waybill, number, sent, unpaid', 0],
  ['waybill, number, sent, refused, paid', 1000],
])('%s: the parcel collects %d', async (steps, sum) => {
  const { id } = inStore((store, at) => arriveOrder(store, SOLD, at))
  const order = await readOrder(id)
  const change = (work: (store: Store, known: OrderFacts, at: string) => unknown) =>
    inStore((store, at) => work(store, store.order.get(id) ?? expect.fail(), at))
  const track = (category: 'in_transit' | 'refused') =>
    change((store, known, at) => trackParcel(store, known, { category, label: '' }, at))
  const doing: Record<string, () => unknown> = {
    waybill: () => ask(`POST /api/orders/${id}/accept-and-ttn`, {}),
    'waybill of 600': () => ask('POST /api/rz-delivery/ttn/create', rzdRequest(order, { cost: 600 })),
    async number() {
      clock.setAhead(clock.ahead() + 15_000)
      await ask(`GET /api/rz-delivery/ttn/poll/${id}`)
    },
    paid: () => ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual' }),
    unpaid: () => ask(`POST /api/orders/${id}/mark-paid`, { unset: true }),
    prepaid: () => change((store, known, at) => receiveMoney(store, known, { by: 'bank', sum: 300 }, at)),
    sent: () => track('in_transit'),
    refused: () => track('refused'),
  }
  for (const step of steps.split(', ')) await doing[step]?.()
  expect(inStore((store) => store.order.get(id)?.collected)).toBe(sum)
})

test('a label is printed for a number that so far only Prom knows', async () => {
  const ofProm = (await waiting).filter(({ marketplace }) => marketplace === 'prom')
  const orders = await Promise.all(ofProm.map(({ id }) => readOrder(id)))
  const { raw, shop_id } = orders.find(({ raw }) => raw.invoices)
  const [{ number }] = raw.invoices
  expect(pagesOf(await ask(`GET /api/rz-delivery/ttn/${number}/label?shop_id=${shop_id}`))).toBe(1)
})

test.each([
  ['no weight', { weight: null }, 'вкажіть вагу'],
  ['too much of it', { weight: 31 }, 'посилка до 30 кг'],
  ['no money for goods that are not paid', { cost: 0 }, 'вкажіть суму накладеного платежу'],
  ['a hundredfold sum', { cost: 100_000 }, 'не може бути більшим за суму замовлення'],
  ['no sender', { sender: {} }, 'вкажіть відправника'],
])('Rozetka refuses %s', async (_what, change, text) => {
  const order = await findOrder(isRozetkaStore)
  const answer = await ask('POST /api/rz-delivery/ttn/create', rzdRequest(order, change))
  expect(answer).toMatchObject({ status: 400, body: { detail: expect.stringContaining(text) } })
})

test('Ukrposhta collects what is still to be paid; its label has one page', async () => {
  const order = await takeOrder(
    (one) => one.delivery_provider === 'Укрпошта' && one.payment_option_name === 'Накладений платіж',
  )
  const request = {
    order_pk: order.id,
    recipient_name: 'Оля Інша',
    recipient_phone: '0971112233',
    recipient_address: 'м. Полтава, вул. Соборності, 22',
    declared_price: order.amount_total,
  }
  const refused = await ask('POST /api/ukrposhta/ttn/create', request)
  expect(refused.body.detail).toContain('немає поштового індексу')
  const made = await ask('POST /api/ukrposhta/ttn/create', {
    ...request,
    recipient_address: '36011, м. Полтава, вул. Соборності, 22',
  })
  expect(await readOrder(order.id)).toMatchObject({ ttn: made.body.barcode, ttn_delivery_type: 'ukr_poshta' })
  expect(pagesOf(await ask(`GET /api/ukrposhta/ttn/${made.body.uuid}/label`))).toBe(1)

  // Another carrier has taken the parcel in the end: nobody prints the old label for it.
  await ask(`PATCH /api/orders/${order.id}/ttn`, { ttn: '20459900000055' })
  const { by_order } = (await ask('POST /api/orders/pick-list', { orders: [{ id: order.id }] })).body
  expect(by_order[0].print).not.toBe('up')
})

test('Meest sends to the branch of the order, unless it takes too little', async () => {
  const { id } = await takeOrder(
    (one) => one.delivery_provider === 'Meest ПОШТА' && one.payment_option_name === 'Накладений платіж',
  )
  const order = await readOrder(id)
  const request = {
    order_pk: id,
    recipient_name: 'Інша Оля',
    recipient_phone: '0971112233',
    branch_id: null,
    weight: 1,
    declared_price: null,
    cod: true,
    cod_amount: null,
    receiver_pays: true,
  }
  const heavy = await ask('POST /api/meest/ttn/create', { ...request, weight: 31 })
  expect(heavy.body.detail).toContain('приймає до 30 кг')
  const { barcode } = (await ask('POST /api/meest/ttn/create', request)).body
  expect(await readOrder(order.id)).toMatchObject({ ttn: barcode, raw: { meest_state: { barcode } } })
  expect(pagesOf(await ask(`GET /api/meest/orders/${order.id}/label`))).toBe(1)

  // Without a sum it collects what is owed, also where that was to be paid in advance.
  const { marketplace, shop_id, raw } = order
  const sold = { marketplace, shop_id, raw, status: 'received', payment_option_name: 'Оплата на рахунок' }
  const lines = [{ name: 'Чашка', price: 700, quantity: 1 }]
  const other = inStore((store) => arriveOrder(store, { ...sold, lines }, clock.now().toISOString()))
  const made = await ask('POST /api/meest/ttn/create', { ...request, order_pk: other.id })
  expect(inStore((store) => store.carrierWaybill.get(made.body.barcode)?.collected)).toBe(700)
})

test('one press sends a Rozetka order with the carrier that its buyer chose, once', async () => {
  const order = await takeOrder((one) => isRozetkaStore(one) && one.delivery_provider !== '')
  const accept = `POST /api/orders/${order.id}/accept-and-ttn`
  const { body } = await ask(accept, {})
  expect(body.rozetka_delivery).toBe(true)
  expect(body.ttn).toBeUndefined()
  expect((await ask(accept, {})).status).toBe(409)
})

test('a buyer at Rozetka who chose Nova Poshta gets its parcel, also by one press', async () => {
  const order = await takeOrder((one) => one.marketplace === 'rozetka' && !one.delivery_provider)
  const { body } = await ask(`POST /api/orders/${order.id}/accept-and-ttn`, {})
  expect(body).toMatchObject({ ttn: expect.stringMatching(/^2045/) })
})

test('a parcel for Meest gets no Nova Poshta waybill', async () => {
  const order = await takeOrder((one) => /meest/i.test(one.delivery_provider))
  for (const path of ['np-auto', 'accept-and-ttn'])
    expect(await ask(`POST /api/orders/${order.id}/${path}`, {})).toMatchObject({
      status: 400,
      body: { detail: expect.stringContaining('Meest') },
    })
  expect((await readOrder(order.id)).ttn).toBe('')
})
