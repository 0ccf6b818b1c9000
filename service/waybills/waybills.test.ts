import { describe, expect, test } from 'vitest'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { DEDUCTIONS } from '@/finance/kpi'
import { type OrderEconomicsRecord, type OrderRecord, recipientName } from '@/orders/order'
import type { TodayWaybill } from '@/waybills/waybillsContract'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { commonOf, storeOf } from '../core/facts'
import { receiveRest, trackParcel } from '../orders/orderFacts'
import { ordersToSend, startTestService, type TestAnswer } from '../testService'

const { askAs, records } = startTestService()
const ask = askAs('owner')

const { findOrder, takeOrder } = ordersToSend(
  ask,
  ({ delivery_provider, phone }) => delivery_provider === 'Нова Пошта' && phone.length > 9,
)
/** What Nova Poshta is to print today. */
const numbersToday = async () =>
  ((await ask('GET /api/np/ttn-today?days=1')).body.items as TodayWaybill[]).flatMap(({ ttn, print }) =>
    print === 'np' ? ttn : [],
  )

/** What comes off an order's profit under this name. */
const amountOf = ({ deductions }: OrderEconomicsRecord, name: string) =>
  deductions.find(({ label }) => label === name)?.amount ?? 0

async function formFor(branch: string, change: object = {}) {
  const settings = (await ask('GET /api/np/settings?shop_id=1')).body
  const [city] = (await ask('GET /api/np/cities?q=київ')).body.items
  const found = await ask(`GET /api/np/warehouses?city_ref=${city.Ref}&q=${encodeURIComponent(branch)}`)
  return {
    sender_address_ref: settings.sender_warehouse_ref,
    recipient_name: 'Шевченко Олена',
    recipient_phone: '0671234567',
    weight: 1,
    length: 20,
    width: 20,
    height: 10,
    cost: 1000,
    seats_amount: 1,
    description: 'Замовлення',
    payer_type: 'Recipient',
    payment_method: 'Cash',
    backward_money: null,
    service_type: 'WarehouseWarehouse',
    recipient_city_ref: city.Ref,
    recipient_warehouse_ref: found.body.items[0]?.Ref,
    ...change,
  }
}

test('a waybill shows in the order, the list and today, takes no second one, and leaves them all', async () => {
  const { id, order_id } = await takeOrder(({ marketplace }) => marketplace === 'prom')
  const made = await ask(`POST /api/orders/${id}/np-auto`, {})
  expect(made.body).toMatchObject({ pushed_to_marketplace: true, push_error: null })
  const { ttn } = made.body
  expect(ttn).toMatch(/^20\d{12}$/)
  expect((await ask(`GET /api/orders/${id}`)).body).toMatchObject({ ttn, delivery_status: { category: 'created' } })
  const row = await ask(`GET /api/orders/list?marketplace=all&search=${order_id}`)
  expect(row.body.items).toMatchObject([{ ttn, ttn_delivery_type: 'nova_poshta', ttn_printed: false }])
  expect(await numbersToday()).toContain(ttn)

  const second = await ask(`POST /api/orders/${id}/np-auto`, {})
  expect(second).toMatchObject({ status: 409, body: { detail: `Замовлення вже має ТТН ${ttn}` } })

  expect((await ask(`DELETE /api/orders/${id}/ttn`)).body).toEqual({ ok: true })
  expect((await ask(`GET /api/orders/${id}`)).body).toMatchObject({ ttn: '', delivery_status: null })
  expect(await numbersToday()).not.toContain(ttn)
  expect((await ask(`GET /api/np/print-pdf?ttns=${ttn}`)).status).toBe(404)
})

test('the label of an order that was cancelled meanwhile is not printed with those of today', async () => {
  const { id } = await takeOrder(({ marketplace }) => marketplace === 'prom')
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`, {})).body
  expect(await numbersToday()).toContain(ttn)
  await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'buyers_request' })
  expect(await numbersToday()).not.toContain(ttn)
})

test('money that the buyer still owes is collected, whole, and only that', async () => {
  const owing = await takeOrder(
    ({ payment_option_name, shop_id }) =>
      /cashondelivery|при отриманні|cod|Накладений/.test(payment_option_name) && shop_id === 1,
  )
  const made = await ask(
    `POST /api/orders/${owing.id}/${owing.marketplace === 'rozetka' ? 'accept-and-ttn' : 'np-auto'}`,
    {},
  )
  const { prepaid } = (await ask(`GET /api/orders/${owing.id}`)).body
  expect(made.body).toMatchObject({ cod: true, cod_amount: Math.round(owing.amount_total) - prepaid })
  const paid = await takeOrder(({ payment_status, marketplace }) => payment_status === 'paid' && marketplace === 'prom')
  expect((await ask(`POST /api/orders/${paid.id}/np-auto`, {})).body).toMatchObject({ cod: false, cod_amount: 0 })
})

test('a way that the seller pays comes off the profit, until the parcel is made anew at the buyer’s cost', async () => {
  const { id } = await takeOrder(({ marketplace, shop_id }) => marketplace === 'prom' && shop_id === 1)
  const costOf = async (payer_type: string) => {
    expect((await ask(`POST /api/orders/${id}/np-ttn`, await formFor('2', { payer_type }))).status).toBe(200)
    const { delivery_cost, economics } = (await ask(`GET /api/orders/${id}`)).body
    await ask(`DELETE /api/orders/${id}/ttn`)
    return { delivery_cost, deducted: amountOf(economics, DEDUCTIONS.delivery) }
  }
  const { delivery_cost, deducted } = await costOf('Sender')
  expect(deducted).toBeGreaterThan(0)
  expect(deducted).toBe(delivery_cost)
  expect(await costOf('Recipient')).toEqual({ delivery_cost, deducted: 0 })
})

const BY_UKRPOSHTA = {
  recipient_name: 'Шевченко Олена',
  recipient_phone: '0671234567',
  recipient_address: '36011, м. Полтава, вул. Соборності, 22',
  declared_price: 5_000,
}
test.each([
  ['Нова Пошта', (id: number) => ask(`POST /api/orders/${id}/np-auto`, {})],
  ['Укрпошта', (order_pk: number) => ask('POST /api/ukrposhta/ttn/create', { ...BY_UKRPOSHTA, order_pk })],
] as const)('%s collects all again once a mistaken «Оплачено» is taken back', async (carrier, make) => {
  const { body } = await ask('GET /api/orders/list?marketplace=prom&period=all&ttn=no&page_size=200')
  const isOwing = (one: OrderRecord) => one.delivery_provider === carrier && isCashOnDelivery(one.payment_option_name)
  const { id } = body.items.find((one: OrderRecord) => !one.is_canceled && isOwing(one))
  await make(id)
  const { payment_status } = (await ask(`GET /api/orders/${id}`)).body
  const collected = () => records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.get(id)?.collected)
  const fee = async () => amountOf((await ask(`GET /api/orders/${id}`)).body.economics, DEDUCTIONS.cod)
  const whole = collected()
  expect(whole).toBeGreaterThan(0)
  // Ukrposhta's tariff is not known.
  expect((await fee()) > 0).toBe(carrier === 'Нова Пошта')
  await ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  expect(collected()).toBe(0)
  expect(await fee()).toBe(0)
  await ask(`POST /api/orders/${id}/mark-paid`, { unset: true })
  expect(collected()).toBe(whole)
  expect((await ask(`GET /api/orders/${id}`)).body.payment_status).toBe(payment_status)
})

test('what the carrier has kept of a payment stays off the profit when the goods are exchanged', async () => {
  const isOwing = ({ payment_option_name, marketplace }: OrderRecord) =>
    marketplace === 'prom' && isCashOnDelivery(payment_option_name)
  const { id } = await takeOrder(isOwing)
  const address = `/api/orders/${id}`
  const readFee = async () => amountOf((await ask(`GET ${address}`)).body.economics, DEDUCTIONS.cod)
  await ask(`POST ${address}/np-auto`, {})
  const fee = await readFee()
  expect(fee).toBeGreaterThan(0)
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const at = clock.now().toISOString()
    const taken = { category: 'delivered', label: 'Відправлення отримано' } as const
    for (const order of store.order.where('id', id))
      receiveRest(store, trackParcel(store, order, taken, at), 'carrier', at)
  })
  await ask(`POST ${address}/customer-return`, { ttn: null, reason: null, now: false })
  await ask(`DELETE ${address}/ttn`)
  await ask(`POST ${address}/np-auto`, {})
  expect(await readFee()).toBe(fee)
})

describe('Nova Poshta refuses', () => {
  test.each([
    ['a wrong phone', '2', { recipient_phone: '12345' }, 'телефон одержувача «12345» невірний'],
    ['more than a branch takes', '5', { weight: 12 }, 'приймає до 10 кг'],
    ['a bicycle in a parcel locker', '5007', { length: 140, width: 25, height: 80 }, 'приймає до 60×40×30 см'],
    ['no weight', '2', { weight: null }, 'вкажіть вагу'],
    ['cash where none is taken', '17', { backward_money: 500 }, 'не видає посилок з післяплатою'],
    ['more cash than the goods are worth', '2', { backward_money: 100_000 }, 'більшою за оголошену вартість'],
    [
      'a firm without a contract',
      '2',
      { recipient_type: 'Organization', payment_method: 'NonCash', recipient_edrpou: '32855961' },
      'не має договору',
    ],
  ])('%s, and the order stays as it was', async (_what, branch, change, text) => {
    const { id } = await findOrder()
    const answer = await ask(`POST /api/orders/${id}/np-ttn`, await formFor(branch, change))
    expect(answer.status).toBe(400)
    expect(answer.body.detail).toContain(text)
    expect((await ask(`GET /api/orders/${id}`)).body.ttn).toBe('')
  })
})

test('the directory finds a branch by its number, and no closed one', async () => {
  const [city] = (await ask(`GET /api/np/cities?q=${encodeURIComponent('м. Київ, центр')}`)).body.items
  const numbered = async (query: string) =>
    (await ask(`GET /api/np/warehouses?city_ref=${city.Ref}&q=${encodeURIComponent(query)}`)).body.items.map(
      ({ Description }: { Description: string }) => /№(\d+)/.exec(Description)?.[1],
    )
  for (const query of ['5', 'відділення №5']) expect((await numbered(query)).slice(0, 3)).toEqual(['5', '50', '51'])
  expect(await numbered('23')).not.toContain('23')
  const [village] = (await ask('GET /api/np/settlements?q=колоч')).body.items
  expect(village).toMatchObject({ name: 'Колочава', delivery_city: '' })
  const streets = await ask(`GET /api/np/settlement-streets?settlement_ref=${village.ref}&q=центр`)
  expect(streets.body.items).toEqual([])
})

test.each([
  [
    'Шевченко Олена\n+380 67 123 45 67\nКиїв, відділення №5',
    { name: 'Шевченко Олена', phone: '380671234567', city_name: 'Київ', warehouse_num: '5' },
  ],
  [
    '0501112233 Бондар Ігор, м. Біла Церква, відд. 3',
    { name: 'Бондар Ігор', city_name: 'Біла Церква', warehouse_num: '3' },
  ],
  ['Коваль Ганна, Жмеринка, відділення 2', { name: 'Коваль Ганна', city_str: 'Жмеринка', warehouse_num: '2' }],
  [
    'ПІБ: Коваль Ганна\nТелефон: 0671234567\nМісто: Жмеринка\nВідділення: 2',
    { name: 'Коваль Ганна', phone: '380671234567', city_str: 'Жмеринка', warehouse_num: '2' },
  ],
  ['Отримувач Коваль Ганна\tКиїв\tвідділення 26', { name: 'Коваль Ганна', city_name: 'Київ', warehouse_num: '26' }],
  ['Коваль Ганна\nКиїв 26 відділення', { name: 'Коваль Ганна', city_name: 'Київ', warehouse_num: '26' }],
  ['Київ, НП 10 0671234567', { city_name: 'Київ', phone: '380671234567', warehouse_num: '10' }],
  ['Київ, НП 8 067 123 45 67', { city_name: 'Київ', phone: '380671234567', warehouse_num: '8' }],
  ['Київ НП26 Коваль', { city_name: 'Київ', warehouse_num: '26' }],
  ['Київ 067 123 45 67 відділення на Хрещатику', { city_name: 'Київ' }],
  ['Київ, Хрещатик 22\nВідділення на розі', { city_name: 'Київ' }],
  ['Коваль Ганна\nКиїв 26\n0671234567', { name: 'Коваль Ганна', city_name: 'Київ', warehouse_num: '26' }],
  ['Коваль Ганна, Київ, 26, 0671234567', { name: 'Коваль Ганна', city_name: 'Київ', warehouse_num: '26' }],
  ['0671234567 Бондар Інна м. Київ від. 26', { name: 'Бондар Інна', city_name: 'Київ', warehouse_num: '26' }],
  ['Київ 02068, Хрещатик 22', { city_name: 'Київ' }],
  ['Київ 9 Травня 5', { city_name: 'Київ' }],
  ['Петрова Елена, Ивано Франковск 4', { name: 'Петрова Елена', city_name: 'Івано-Франківськ', warehouse_num: '4' }],
  ['Сорока Мар"яна Київ 5', { name: "Сорока Мар'яна", city_name: 'Київ', warehouse_num: '5' }],
  ['Lviv, поштамат 5007', { city_name: 'Львів', warehouse_num: '5007' }],
  [
    'Доброго дня! Відправте, будь ласка, Нова Пошта, Львів\n5\nМельник Юлія',
    { name: 'Мельник Юлія', city_name: 'Львів', warehouse_num: '5' },
  ],
  [
    'Жмеринка, відд 4. Отримує мама: Гнатюк Любов Іванівна тел. 067-111-22-32',
    { name: 'Гнатюк Любов Іванівна', phone: '380671112232', city_str: 'Жмеринка', warehouse_num: '4' },
  ],
  ['Київ відділення 13 отримує Ганна Мороз', { name: 'Ганна Мороз', city_name: 'Київ', warehouse_num: '13' }],
  ['Львів, вул. Івана Франка, 5, Сорока Квітка', { name: 'Сорока Квітка', city_name: 'Львів' }],
  ['Olena Bondar, Харків 5. Не дзвоніть їй', { name: 'Olena Bondar', city_name: 'Харків', warehouse_num: '5' }],
  ['(097)111-22-33', { phone: '380971112233' }],
])('the text «%s» is taken apart', async (text, found) => {
  const { body } = await ask('POST /api/np/parse-recipient', { text })
  expect(body).toMatchObject(found)
  if (!('city_name' in found)) expect(body.city_ref).toBeUndefined()
  if (!('warehouse_num' in found)) expect(body.warehouse_num).toBeUndefined()
})

test('labels are a PDF of one page for each box, and mark their orders as printed', async () => {
  const { id } = await takeOrder(({ marketplace }) => marketplace === 'prom')
  const { ttn } = (await ask(`POST /api/orders/${id}/np-ttn`, await formFor('№26', { seats_amount: 3 }))).body
  const [draft] = (await ask('GET /api/np/drafts?days=7')).body.items.filter(
    (one: { is_draft: boolean }) => one.is_draft,
  )
  const pdf: TestAnswer = await ask(`GET /api/np/print-pdf?ttns=${ttn},${draft.number}`)
  expect(pdf.text.slice(0, 5)).toBe('%PDF-')
  expect(pdf.text.match(/\/Type \/Page\b(?!s)/g)).toHaveLength(4)
  expect((await ask(`GET /api/orders/${id}`)).body.ttn_printed).toBe(true)
})

test('a typed number of another carrier is not printed as Nova Poshta’s, and saved again it starts no new parcel', async () => {
  const { id } = await takeOrder(({ marketplace }) => marketplace !== 'prom')
  const type = (ttn: string) => ask(`PATCH /api/orders/${id}/ttn`, { ttn, delivery_type: 'nova_poshta' })
  await type('0500100200300')
  expect(await numbersToday()).not.toContain('0500100200300')
  await type('59000000000017')
  expect((await ask(`GET /api/np/print-pdf?ttns=${await numbersToday()}`)).status).toBe(200)
  await type('59000000000017')
  expect((await ask(`GET /api/orders/${id}`)).body.ttn_printed).toBe(true)
})

test('a member changes no settings', async () => {
  const before = (await ask('GET /api/np/settings?shop_id=1')).body
  expect((await askAs('packer')('POST /api/np/settings', {}, { 'x-active-shop-id': '1' })).status).toBe(403)
  expect((await ask('GET /api/np/settings?shop_id=1')).body).toEqual(before)
})

test('what Nova Poshta has of a shop is closed to members who may not use it', async () => {
  const { body } = await ask('GET /api/np/drafts?days=7')
  const { ref, number } = body.items.find((one: { is_draft: boolean }) => one.is_draft)
  records.change((open) => {
    const { account } = commonOf(open)
    const manager = account.get(DEMO_ACCOUNTS.manager)
    if (manager) account.put({ ...manager, permissions: { sections: ['orders'], actions: ['ttn'], shops: [2] } })
  })
  const manager = askAs('manager')
  expect((await manager(`GET /api/np/print-pdf?ttns=${number}`)).status).toBe(404)
  expect((await manager(`DELETE /api/np/drafts/${ref}`)).status).toBe(404)
  expect((await ask(`GET /api/np/print-pdf?ttns=${number}`)).status).toBe(200)

  // Who writes the waybills of his own shop's orders needs the sender of whoever ships them.
  const sender = async () => (await manager('GET /api/np/settings?shop_id=3')).status
  expect(await sender()).toBe(404)
  records.change((open) => {
    const { order } = storeOf(open, DEMO_ACCOUNTS.owner)
    const own = order.find('shop_id', 2)
    if (own) order.put({ ...own, fulfill_shop_id: 3 })
  })
  expect(await sender()).toBe(200)
})

test.each([
  { who: 'the buyer with another phone', patronymic: '', leaves: { phone: '+380671234567', recipient_phone: '' } },
  {
    who: 'the buyer with patronymic and another phone',
    patronymic: ' Петрівна',
    leaves: { phone: '+380671234567', recipient_phone: '', client_first_name: expect.stringContaining(' Петрівна') },
  },
  {
    who: 'somebody else',
    name: 'Іван Гончар',
    leaves: { recipient_last_name: 'Гончар', recipient_phone: '+380671234567' },
  },
])('what a waybill corrects is kept for the next one: $who', async ({ name, patronymic, leaves }) => {
  const order = await takeOrder(({ marketplace }) => marketplace === 'prom')
  const buyer = `${order.client_last_name} ${order.client_first_name}${patronymic}`
  const form = await formFor('7', { recipient_name: name ?? buyer })
  const first = await ask(`POST /api/orders/${order.id}/np-ttn`, form)
  expect(first.status, first.text).toBe(200)
  await ask(`DELETE /api/orders/${order.id}/ttn`)
  expect((await ask(`GET /api/orders/${order.id}`)).body).toMatchObject(leaves)
  const found = (await ask('GET /api/orders/list?marketplace=all&search=0671234567')).body.items
  expect(found.map(({ id }: OrderRecord) => id)).toContain(order.id)

  const { ttn } = (await ask(`POST /api/orders/${order.id}/np-auto`)).body
  const { to } = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).npWaybill.get(ttn)) ?? expect.fail()
  expect(to).toMatchObject({ city: 'Київ', phone: '+380671234567', place: expect.stringContaining('№7') })
  if (name) expect(to.name).toBe(name)
})

test.each([
  ['Ганна Мороз', 'Ганна Мороз'],
  ['Морозз Ганна', 'Ганна Морозз'],
  ['Петро Гай', 'Гнна Морозз'],
])('a name that was misheard is corrected by the waybill to %s: the buyer is %s', async (recipient_name, buyer) => {
  const phone = `+38067700${String(recipient_name.length).padStart(4, '0')}`
  const customer = { first_name: 'Гнна', last_name: 'Морозз', phone }
  const items = [{ sku: 'TK-450', qty: 1 }]
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 1, customer, items })).body
  const form = await formFor('7', { recipient_name, recipient_phone: phone })
  expect((await ask(`POST /api/orders/${id}/np-ttn`, form)).status).toBe(200)
  expect((await ask(`GET /api/customers?q=${encodeURIComponent(phone)}`)).body.items).toMatchObject([{ name: buyer }])
})

test('a phone that was misheard is corrected by the waybill, and all that is known of the buyer goes along', async () => {
  const customer = { first_name: 'Орися', last_name: 'Недочута', phone: '+380677009901' }
  const items = [{ sku: 'TK-450', qty: 1 }]
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 1, customer, items })).body
  const found = async () => (await ask(`GET /api/customers?q=${encodeURIComponent('Недочута')}`)).body.items
  const [slip] = await found()
  await ask(`PATCH /api/customers/${slip.id}`, { notes: 'Дзвонити після шостої' })
  const about = { linked_type: 'customer', linked_id: String(slip.id) }
  const task = (await ask('POST /api/tasks', { title: 'Подзвонити', ...about })).body
  const form = await formFor('7', { recipient_name: 'Недочута Орися', recipient_phone: '+380677009902' })
  expect((await ask(`POST /api/orders/${id}/np-ttn`, form)).status).toBe(200)
  const buyers = await found()
  expect(buyers).toMatchObject([{ phone: '+380677009902', total_orders: 1 }])
  expect((await ask(`GET /api/customers/${buyers[0].id}`)).body.notes).toBe('Дзвонити після шостої')
  expect((await ask(`GET /api/tasks/${task.id}`)).body.linked_id).toBe(buyers[0].id)
})

const GIFT = '+380671119991'
test.each([
  // The buyer as the order knows him, what the waybill's form says, and whom texts greet and the parcel names.
  { typed: 'Ткач Олена', greeted: 'Олена' },
  { typed: 'Іванова Ганна', to: GIFT, greeted: '', received: 'Ганна Іванова' },
  { first: 'Соломія', typed: 'Дзюба Соломія', greeted: 'Соломія' },
  { first: 'Соломія', typed: 'Соломія Дзюба', greeted: 'Соломія' },
  { first: 'kate.vovk_', typed: 'Вовк Катерина', greeted: 'Катерина' },
  { first: 'Андрій', last: 'Мельник', typed: 'Мельник Ганна', to: GIFT, greeted: 'Андрій', received: 'Ганна Мельник' },
  {
    first: 'Зоряна',
    last: 'Білик',
    address: 'Одеса 12, Ірині 067 111 99 91',
    typed: 'Зоряна Білик',
    to: GIFT,
    greeted: 'Зоряна',
    received: 'Зоряна Білик',
  },
])('the buyer «$first $last» sends to «$typed»: texts greet «$greeted»', async (named) => {
  const { first: first_name = '', last: last_name = '', address, typed, to, greeted, received = '' } = named
  const phone = `+38067800${String(typed.length + first_name.length).padStart(4, '0')}`
  const sale = { shop_id: 1, address, items: [{ sku: 'TK-450', qty: 1 }] }
  const { id } = (await ask('POST /api/manual/orders', { ...sale, customer: { first_name, last_name, phone } })).body
  const form = await formFor('7', { recipient_name: typed, recipient_phone: to ?? phone })
  expect((await ask(`POST /api/orders/${id}/np-ttn`, form)).status).toBe(200)
  const order = (await ask(`GET /api/orders/${id}`)).body
  expect(order).toMatchObject({ client_first_name: greeted, phone, recipient_phone: to ?? '' })
  expect(recipientName(order)).toBe(received)
})
