import { expect, test } from 'vitest'
import type { OrderDetail, OrderList, OrderRecord, ViberTemplateRecord } from '@/orders/order'
import { type PickListRecord, type PickPageRecord, packingNotes } from '@/orders/pickList'
import { pageTotals } from '@/orders/table/columns'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { DAY, kyivDay, later } from '../core/days'
import { storeOf } from '../core/facts'
import { sumOf } from '../core/money'
import { ensureRow } from '../stock/stockFacts'
import { startTestService, type TestAnswer } from '../testService'
import { arriveOrder, attachWaybill, changeStatus, type OrderFacts, trackParcel, trackReturn } from './orderFacts'
import { waybillDay } from './waybillFacts'

const { askAs, askAsStranger, addMember, records, inStore } = startTestService()
const owner = askAs('owner')
const packer = askAs('packer')
const manager = askAs('manager')

const list = async (query: string) => (await owner(`GET /api/orders/list?${query}`)).body as OrderList
const detail = async (id: number) => (await owner(`GET /api/orders/${id}`)).body as OrderDetail
const firstOf = async (query: string, fits: (order: OrderRecord) => boolean = () => true) => {
  const order = (await list(`days=9999&${query}`)).items.find(fits)
  if (!order) throw new Error(`The demo data has no order with ${query}`)
  return order
}

const SPANS = ['days=7', 'days=30', 'days=9999&period=all', 'days=10&period=r:2020-01-01:2099-01-01']
const TABS = ['all', 'prom', 'rozetka', 'epicentr', 'kasta', 'manual', 'woocommerce']

test('whoever packs reads what the buyer has written, and the storekeeper’s own note', async () => {
  const { id } = await firstOf('marketplace=prom', ({ status }) => status === 'received')
  const client_notes = 'Запакуйте як подарунок'
  inStore(({ order }) => order.put({ ...(order.get(id) ?? expect.fail()), client_notes, crm_note: 'Без чека' }))
  const orders = [{ id }]
  const listed: PickListRecord = (await owner('POST /api/orders/pick-list', { orders })).body
  const { url } = (await owner('POST /api/pick-links', { orders })).body
  const page: PickPageRecord = (await askAsStranger(`GET /api/pick/${url.split('/').pop()}`)).body
  const notes = ['Покупець: Запакуйте як подарунок', 'Без чека']
  expect([listed.by_order, page.orders].map(([one]) => one && packingNotes(one))).toEqual([notes, notes])
})

test('whoever packs a set is told its pieces, as they were when it was ordered', async () => {
  const items = [
    { sku: 'NABIR-CHAI', qty: 2, price: 1550 },
    { sku: 'DIM-DSH', qty: 1, price: 500 },
  ]
  const { id } = (await owner('POST /api/manual/orders', { items })).body
  const components = [{ sku: 'DIM-CHY', qty: 3 }]
  await owner('PUT /api/product-kits', { sku: 'NABIR-CHAI', components })
  const pieces = (await detail(id)).items.map(({ parts }) => parts.map(({ sku, quantity }) => [sku, quantity]))
  expect(pieces).toEqual([
    [
      ['DIM-CHY', 2],
      ['DIM-DSH', 2],
    ],
    [],
  ])
  const orders = [{ id }]
  const listed: PickListRecord = (await owner('POST /api/orders/pick-list', { orders })).body
  expect(listed.items.map(({ sku, qty }) => [sku, qty]).sort()).toEqual([
    ['DIM-CHY', 2],
    ['DIM-DSH', 3],
  ])
  const { url } = (await owner('POST /api/pick-links', { orders })).body
  const address = `/api${new URL(url).pathname}`
  const toTake = async () => (await askAsStranger(`GET ${address}`)).body.orders[0].items
  expect(await toTake()).toMatchObject([
    { sku: 'DIM-CHY', qty: 2, name: expect.stringContaining('у набір NABIR-CHAI') },
    { sku: 'DIM-DSH', qty: 2 },
    { sku: 'DIM-DSH', qty: 1 },
  ])
  await askAsStranger(`POST ${address}`, { taken: { [(await toTake())[1].id]: true } })
  expect((await toTake()).map(({ taken }: { taken: boolean }) => taken)).toEqual([false, true, false])
  const before = { 'DIM-CHY': 1, 'DIM-DSH': 1 }
  await owner('PUT /api/product-kits', {
    sku: 'NABIR-CHAI',
    components: Object.entries(before).map(([sku, qty]) => ({ sku, qty })),
  })
})

test.each(SPANS.flatMap((span) => TABS.map((tab) => `marketplace=${tab}&${span}`)))(
  'tiles, tabs and list agree for %s',
  async (query) => {
    const summary = (await owner(`GET /api/orders/summary?${query}`)).body
    const totals = async (filters: string[]) =>
      Promise.all(filters.map(async (filter) => (await list(`${query}&page_size=1&${filter}`)).total))
    const [all, waiting, working, done, canceled] = await totals([
      '',
      'status=waiting',
      'status=processing',
      'status=completed',
      'status=canceled',
    ])
    const [noTtn, unpaid] = await totals(['attention=no_ttn', 'attention=unpaid'])
    expect(summary).toMatchObject({
      count: all,
      completed: done,
      processing: working,
      no_ttn: noTtn,
      unpaid_count: unpaid,
    })
    expect((waiting ?? 0) + (working ?? 0) + (done ?? 0) + (canceled ?? 0)).toBe(all)
    const { returns_count } = await list(query)
    expect(await totals(['returns=active'])).toEqual([returns_count])
    expect((await list(`${query}&search=Ковальчук`)).returns_count).toBe(returns_count)
  },
)

test('the tile of unpaid orders and the footer under just these tell the same sum', async () => {
  const asked = 'marketplace=all&days=30'
  const { items } = await list(`${asked}&attention=unpaid&page_size=200`)
  const { unpaid_sum } = (await owner(`GET /api/orders/summary?${asked}`)).body
  expect(items.some(({ prepaid }) => prepaid)).toBe(true)
  expect(pageTotals(items).awaited).toBeCloseTo(unpaid_sum)
})

test('the pages of a list hold every order once, newest first, and all references are the same orders', async () => {
  const query = 'marketplace=prom&days=30&delivery_status=delivered'
  const pages = await Promise.all([1, 2, 3, 4].map((page) => list(`${query}&page_size=50&page=${page}`)))
  const rows = pages.flatMap(({ items }) => items)
  expect(new Set(rows.map(({ id }) => id)).size).toBe(pages[0]?.total)
  expect(rows.map((row) => row.date_created)).toEqual(
    rows
      .map((row) => row.date_created)
      .sort()
      .reverse(),
  )
  const refs = await list(`${query}&ids_only=true`)
  expect(refs.items.map(({ id }) => id)).toEqual(rows.map(({ id }) => id))
})

test('what a buyer orders for himself goes along with no present, nor in the parcel of another ФОП', async () => {
  const enter = async (address: string, shop_id = 1): Promise<number> => {
    const customer = { first_name: 'Богдан', last_name: 'Гнатюк', phone: '0631112231' }
    const sale = { shop_id, customer, address, items: [{ sku: 'TK-450', qty: 1 }] }
    return (await owner('POST /api/manual/orders', sale)).body.id
  }
  const own = await enter('Львів, відділення 5')
  await enter('Київ 13, отримувач Марта Гнатюк 0671112231')
  await enter('Львів, відділення 5', 2)
  const other = await enter('Львів 5')
  const { joinable } = (await owner(`GET /api/orders/${own}`)).body
  expect(joinable.map(({ order_id }: OrderRecord) => order_id)).toEqual([String(other)])
})

test('a cancelled order leaves those to be sent, until its buyer gets the goods all the same', async () => {
  const { id } = await firstOf('marketplace=prom&ttn=no&status=received', ({ delivery_provider }) =>
    delivery_provider.includes('Нова'),
  )
  const isToSend = async () =>
    (await list('days=9999&delivery_status=created&ids_only=true')).items.some((one) => one.id === id)
  expect((await owner(`POST /api/orders/${id}/np-auto`)).status).toBe(200)
  expect(await isToSend()).toBe(true)
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'another' })
  expect(await isToSend()).toBe(false)
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '59000000012345' })
  expect(await isToSend()).toBe(true)
})

test('a search finds an old order by number, name and phone', async () => {
  const { items } = await list('days=9999&page_size=200&page=12')
  const old = items.find(({ id, order_id }) => order_id !== String(id))
  if (!old) throw new Error('There are no old orders')
  const phone = old.phone.replace('+38', '').replace(/(\d{3})(\d{3})(\d{2})/, '$1 $2 $3 ')
  const name = `${old.client_last_name} ${old.client_first_name}`.toLowerCase()
  const pasted = [`Оплата замовлення №${old.order_id}`, `${name} ${old.phone}`]
  for (const text of [old.order_id, `#${old.order_id}`, `№${old.order_id}`, phone, name, ...pasted]) {
    const found = await list(`period=all&page_size=200&search=${encodeURIComponent(text)}`)
    expect(found.items.map(({ id }) => id)).toContain(old.id)
  }
  // Whoever fetches the parcel of somebody else's order calls, too.
  const gift = inStore(({ order }) =>
    order.all().find((one) => one.recipient_phone && one.recipient_phone !== one.phone),
  )
  const called = await list(`period=all&page_size=200&search=${encodeURIComponent(gift?.recipient_phone ?? '')}`)
  expect(called.items.map(({ id }) => id)).toContain(gift?.id)
})

test('a search stays within the days that it is asked with', async () => {
  const { items } = await list('days=30&page_size=200')
  const day = items.at(-1)?.date_created.slice(0, 10) ?? ''
  const daysFound = async (query: string) => {
    const found = await list(`${query}&search=%D0%BE&page_size=200`)
    return new Set(found.items.map(({ date_created }) => kyivDay(date_created)))
  }
  expect(await daysFound(`period=r:${day}:${day}&days=9999`)).toEqual(new Set([day]))
  expect((await daysFound('days=9999&period=all')).size).toBeGreaterThan(1)
})

test('the card says the same as the list', async () => {
  const { items } = await list('days=30&page_size=200')
  for (const row of items.filter((_, position) => position % 9 === 0)) {
    const order = await detail(row.id)
    expect(order).toMatchObject(row)
    expect(order.items).toHaveLength(row.items_count)
    expect(order.economics?.profit).toBe(row.net_profit)
  }
})

test('a buyer is known by other orders that were sales, whatever became of this one', async () => {
  const arrive = (status: string) =>
    records.change((open) => {
      const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
      const order = { marketplace: 'woocommerce', shop_id: 1, status, phone: '+380671119955', lines }
      return arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), order, clock.now().toISOString()).id
    })
  const repeats = (ids: number[]) => Promise.all(ids.map(async (id) => (await detail(id)).buyer_repeat?.repeat))
  const [first, canceled] = [arrive('processing'), arrive('canceled')]
  expect(await repeats([first, canceled])).toEqual([false, true])
  expect(await repeats([first, arrive('pending')])).toEqual([true, true])
})

test('a text that was copied for Viber stands in the action log', async () => {
  const { id } = await firstOf('marketplace=prom')
  const [template] = (await owner(`GET /api/orders/${id}/viber-text`)).body.items
  await owner(`POST /api/orders/${id}/viber-copied`, { template_id: template.id, marketplace: 'prom' })
  expect((await owner('GET /api/action-log')).body.items[0].summary).toContain(template.label)
})

test('the action log tells every change of an order that somebody may ask about', async () => {
  const order = await firstOf('marketplace=rozetka&status=26&ttn=no', ({ payment_status }) => payment_status !== 'paid')
  const [line] = (await detail(order.id)).items
  const items = [{ purchase_id: line?.purchase_id, quantity: (line?.quantity ?? 0) + 1 }]
  const steps = [
    ['POST rozetka-quantities', { items }, `кількість «${line?.name}»: ${line?.quantity} → ${items[0]?.quantity}`],
    ['PUT rozetka-payment', { payment_method_id: 7 }, '→ «Безготівковий розрахунок»'],
    ['PATCH fulfill-shop', { shop_id: order.shop_id === 1 ? 2 : 1 }, 'відправляє ФОП «'],
    ['POST mark-paid', {}, 'позначено оплаченим'],
    ['POST mark-paid', { unset: true }, 'знято позначку «оплачено»'],
    ['POST customer-return', { ttn: null, reason: null }, 'покупець повертає товар'],
    ['DELETE customer-return', undefined, 'повернення від покупця скасовано'],
  ] as const
  for (const [step, body, line] of steps) {
    const [method, action] = step.split(' ')
    expect((await owner(`${method} /api/orders/${order.id}/${action}`, body)).status, step).toBe(200)
    expect((await owner('GET /api/action-log')).body.items[0].summary, step).toContain(line)
  }
})

test('what a member may not see is in no answer', async () => {
  const { id, marketplace } = await firstOf('marketplace=prom&status=completed')
  const refs = [{ id, marketplace }]
  const answers: TestAnswer[] = [
    await packer('GET /api/orders/list?days=30&page_size=200'),
    await packer(`GET /api/orders/${id}`),
    await packer('GET /api/orders/summary?days=30'),
    await packer('POST /api/orders/pick-list', { orders: refs }),
    await packer('POST /api/orders/waybills', { refs }),
    await packer('GET /api/scan/resolve?code=TK-450'),
  ]
  for (const answer of answers) {
    expect(answer.status).toBe(200)
    expect(answer.text).not.toMatch(/profit|margin|cogs|"cost/)
  }
  expect((await owner('POST /api/orders/pick-list', { orders: refs })).text).toContain('cost_total')
  expect((await owner('GET /api/scan/resolve?code=TK-450')).text).toContain('"cost"')
})

test('a refused right says which one, and nothing changes', async () => {
  const order = await firstOf('marketplace=prom&status=waiting')
  const refused = await packer(`PATCH /api/orders/${order.id}/status`, { status: 'received' })
  expect(refused).toMatchObject({ status: 403, body: { detail: expect.stringMatching(/^Немає права: /) } })
  expect((await packer('GET /api/export/orders?marketplace=all&days=30')).status).toBe(403)
  expect((await askAsStranger(`GET /api/orders/${order.id}`)).status).toBe(401)
  expect((await detail(order.id)).status).toBe('pending')
})

test('an export holds the days that were chosen, and their revenue', async () => {
  const period = 'marketplace=all&days=10&period=r:2026-05-01:2026-05-10'
  const { text } = await owner(`GET /api/export/orders?${period}`)
  const days = [...text.matchAll(/^\uFEFF?(\d{4}-\d\d-\d\d);/gm)].map(([, day]) => day ?? '')
  expect(days.length).toBeGreaterThan(0)
  expect(days.filter((day) => day < '2026-05-01' || day > '2026-05-10')).toEqual([])
  const counted = [...text.matchAll(/;([\d,]+)\r?$/gm)].map(([, sum = '']) => Number(sum.replace(',', '.')))
  expect(sumOf(counted, Number)).toBe((await owner(`GET /api/orders/summary?${period}`)).body.revenue)
  const [titles = '', ...waiting] = (await owner('GET /api/export/orders?status=waiting&marketplace=prom')).text
    .trimEnd()
    .split('\r\n')
  const place = titles.split(';').indexOf('Прибуток')
  expect(new Set(waiting.map((row) => row.split(';').at(place - titles.split(';').length)))).toEqual(new Set(['0']))
})

test('a right to export opens no closed section', async () => {
  addMember('exporter', { sections: ['stock'], actions: ['bulk_export'] })
  const answer = await askAs('exporter')('GET /api/export/orders?marketplace=all&days=30')
  expect([answer.status, answer.body.detail]).toEqual([403, 'Немає права: відкривати розділ «Замовлення»'])
})

test('only who keeps the stock or may cancel puts goods back, and only the latter begins or drops a return', async () => {
  addMember('seller', { sections: ['orders'], actions: ['order_status'] })
  addMember('keeper', { sections: ['orders'], actions: ['stock_edit'] })
  const { id } = await firstOf('marketplace=prom&status=completed')
  const ways = [
    ['POST return-to-stock', 409],
    ['POST customer-return/receive', 404],
    ['POST customer-return', 403],
    ['DELETE customer-return', 403],
  ] as const
  for (const [way, keeper] of ways) {
    const address = way.replace(' ', ` /api/orders/${id}/`)
    const answer = await askAs('seller')(address, {})
    expect([way, answer.status, answer.body.detail]).toEqual([
      way,
      403,
      'Немає права: скасовувати замовлення, повертати товар і кошти',
    ])
    expect([way, (await askAs('keeper')(address, {})).status]).toEqual([way, keeper])
  }
})

test('every account has its own orders', async () => {
  const order = await firstOf('marketplace=rozetka&status=waiting')
  await owner(`PATCH /api/orders/${order.id}/crm-note`, { note: 'Лише для мене' })
  expect((await askAs('new')(`GET /api/orders/${order.id}`)).status).toBe(404)
  expect((await askAs('new')('GET /api/orders/list?days=9999')).body.total).toBe(0)
  expect((await askAs('demo')(`GET /api/orders/list?days=9999&page_size=200`)).text).not.toContain('Лише для мене')
  expect((await manager(`GET /api/orders/${order.id}`)).body.crm_note).toBe('Лише для мене')
})

const stockOf = async (id: number) => (await detail(id)).items.map((line) => line.stock_qty)

test('a status that was set by mistake is taken back where no marketplace decides; the goods stay reserved', async () => {
  const { id, status } = await firstOf('marketplace=manual&status=waiting&ttn=no', (order) => order.stock_deducted)
  const before = await stockOf(id)
  for (const next of ['delivered', status, 'paid', status])
    expect((await owner(`PATCH /api/orders/${id}/status`, { status: next })).status).toBe(200)
  expect(await stockOf(id)).toEqual(before)
})

test('cancelling puts the goods back once', async () => {
  const { id } = await firstOf('marketplace=prom&status=received&ttn=no')
  const [line] = (await detail(id)).items
  const before = line?.stock_qty ?? 0
  const refused = await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled' })
  expect(refused).toMatchObject({ status: 409, body: { detail: 'Для скасування на Prom потрібна причина' } })
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'buyers_request' })
  expect(await detail(id)).toMatchObject({ is_canceled: true, stock_deducted: false, is_returning: false })
  expect((await stockOf(id))[0]).toBe(before + (line?.quantity ?? 0))
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'buyers_request' })
  await owner(`POST /api/orders/${id}/return-to-stock`)
  expect((await stockOf(id))[0]).toBe(before + (line?.quantity ?? 0))

  // Sent after all, and then not.
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000001' })
  expect((await stockOf(id))[0]).toBe(before)
  await owner(`DELETE /api/orders/${id}/ttn`)
  expect((await stockOf(id))[0]).toBe(before + (line?.quantity ?? 0))
})

test('a parcel that travels keeps its goods until it is back', async () => {
  const { id } = await firstOf('marketplace=prom&delivery_status=in_transit')
  const before = await stockOf(id)
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled', cancellation_reason: 'Відмова клієнта' })
  expect(await detail(id)).toMatchObject({ is_returning: true, return_state: 'back_in_transit', stock_deducted: true })
  expect(await stockOf(id)).toEqual(before)
  expect((await list('days=30&returns=active&page_size=200')).items.map((row) => row.id)).toContain(id)
  await owner(`POST /api/orders/${id}/return-to-stock`)
  const after = await detail(id)
  expect(after.stock_returned_manually_at).not.toBeNull()
  // Else it would count as on its way for ever.
  expect(after.delivery_status?.category).toBe('returned')
  expect(after.items[0]?.stock_qty).toBe((before[0] ?? 0) + (after.items[0]?.quantity ?? 0))
  await owner(`DELETE /api/orders/${id}/ttn`)
  expect((await detail(id)).is_returning).toBe(false)
})

test('an order cancelled after its buyer has collected it gives no goods back by itself', async () => {
  const { id } = await firstOf('marketplace=prom&status=delivered&delivery_status=delivered')
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'another' })
  expect(await detail(id)).toMatchObject({ return_state: 'handed_over', stock_deducted: true })
})

test('goods that the buyer sends back leave revenue once they are received', async () => {
  const { id, amount_total } = await firstOf(
    'marketplace=manual&status=completed',
    (order) => order.customer_return_state === null && order.phone !== '',
  )
  const { customer_id } = await detail(id)
  const spent = async () => (await owner(`GET /api/customers/${customer_id}`)).body.total_spent_uah
  const spentBefore = await spent()
  const revenue = async () => (await owner('GET /api/kpi?period=all')).body.revenue as number
  const before = await revenue()
  await owner(`POST /api/orders/${id}/customer-return`, { ttn: '2045 0912 3456 78', reason: null, now: false })
  expect((await detail(id)).customer_return).toMatchObject({ state: 'waiting', carrier: 'np' })
  expect(await revenue()).toBe(before)
  await owner(`POST /api/orders/${id}/customer-return/receive`)
  expect(before - (await revenue())).toBeCloseTo(amount_total)
  expect(spentBefore - (await spent())).toBeCloseTo(amount_total)
  const { economics, net_profit } = await detail(id)
  expect([economics?.outcome, economics?.profit, net_profit]).toEqual(['canceled', 0, 0])
  const texts = (await owner(`GET /api/orders/${id}/viber-text`)).body.items as ViberTemplateRecord[]
  expect(texts.map(({ label }) => label)).not.toContain('Прохання про відгук')
  await owner(`DELETE /api/orders/${id}/customer-return`)
  expect(await revenue()).toBeCloseTo(before)
})

test('goods that came back stay in stock, whatever status the order gets afterwards', async () => {
  const { id } = await firstOf('marketplace=prom&status=received&ttn=no')
  await owner(`POST /api/orders/${id}/customer-return`, { ttn: null, reason: null, now: true })
  const before = await stockOf(id)
  await owner(`PATCH /api/orders/${id}/status`, { status: 'delivered' })
  expect(await stockOf(id)).toEqual(before)
  expect(await detail(id)).toMatchObject({ status: 'delivered', stock_deducted: false })
})

test('a status neither brings back what the buyer still has to send, nor takes off the shelf what he has sent', async () => {
  const { id } = await firstOf('marketplace=manual&status=received&ttn=no')
  const isSold = async () => (await detail(id)).stock_deducted
  await owner(`POST /api/orders/${id}/customer-return`, { ttn: null, reason: null, now: false })
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled' })
  expect(await isSold()).toBe(true)
  await owner(`POST /api/orders/${id}/customer-return/receive`)
  expect(await isSold()).toBe(false)
  await owner(`PATCH /api/orders/${id}/status`, { status: 'pending' })
  expect(await detail(id)).toMatchObject({ status: 'pending', stock_deducted: false, is_returning: false })
})

test('goods that came back and are sent anew are to be packed again, sold, and may come back once more', async () => {
  const { id } = await firstOf('marketplace=prom&status=received&ttn=no')
  const sendBack = () => owner(`POST /api/orders/${id}/customer-return`, { ttn: null, reason: null, now: true })
  const [line] = (await detail(id)).items
  const { url } = (await owner('POST /api/pick-links', { orders: [{ id }] })).body
  const page = `/api/pick/${new URL(url).pathname.split('/').at(-1)}`
  await askAsStranger(`POST ${page}`, { packed: { [id]: true }, taken: { [line?.id ?? 0]: true } })
  await sendBack()
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000002' })
  const sent = await detail(id)
  expect(sent).toMatchObject({ packed: false, customer_return: null, stock_deducted: true })
  expect(sent.economics?.outcome).toBeNull()
  expect((await askAsStranger(`GET ${page}`)).body.orders[0].items[0].taken).toBe(false)
  expect((await sendBack()).status).toBe(200)

  const before = await stockOf(id)
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000003' })
  await owner(`DELETE /api/orders/${id}/ttn`)
  const { customer_return, stock_deducted } = await detail(id)
  expect([customer_return?.state, stock_deducted], 'never sent: still returned').toEqual(['received', false])
  expect(await stockOf(id)).toEqual(before)
})

test.each(['', 'NABIR-CHAI'])('of another quantity, an order is to be packed again, also a kit: %s', async (kit) => {
  const { id } = await firstOf('marketplace=rozetka&status=26&ttn=no')
  const { items } = await detail(id)
  if (kit) await owner(`POST /api/orders/${id}/items/${items[0]?.id}/link`, { master_sku: kit })
  const { url } = (await owner('POST /api/pick-links', { orders: [{ id }] })).body
  const page = `/api/pick/${new URL(url).pathname.split('/').at(-1)}`
  const toTake: { id: number }[] = (await askAsStranger(`GET ${page}`)).body.orders[0].items
  const taken = Object.fromEntries(toTake.map((line) => [line.id, true]))
  await askAsStranger(`POST ${page}`, { packed: { [id]: true }, taken })
  const change = (more: number) => {
    const [line] = items
    const wanted = [{ purchase_id: line?.purchase_id, quantity: (line?.quantity ?? 0) + more }]
    return owner(`POST /api/orders/${id}/rozetka-quantities`, { items: wanted })
  }
  const marks = async () => {
    const [order] = (await askAsStranger(`GET ${page}`)).body.orders
    return [order.packed, order.items[0].taken]
  }
  await change(0)
  expect(await marks()).toEqual([true, true])
  await change(1)
  expect(await marks()).toEqual([false, false])
})

test.each([
  ['marketplace=rozetka&status=1', { status: '49' }, 409, 'Вкажіть ID замовлення-дубля на Rozetka'],
  ['marketplace=rozetka&status=1', { status: '6' }, 409, 'Розетка не дозволяє'],
  ['marketplace=epicentr&status=confirmed,confirmed_by_merchant&ttn=no', { status: 'sent' }, 409, 'вкажіть номер ТТН'],
  [
    'marketplace=epicentr&status=confirmed,confirmed_by_merchant&ttn=no',
    { status: 'sent', ttn: '20451234567890' },
    200,
    '',
  ],
  ['marketplace=rozetka&status=1', { status: '26' }, 200, ''],
])('%s, changed by %o: %d', async (query, change, status, detailPart) => {
  const order = await firstOf(query)
  const answer = await owner(`PATCH /api/orders/${order.id}/status`, change)
  expect(answer.status).toBe(status)
  if (status !== 200) expect(answer.body.detail).toContain(detailPart)
  else expect(String((await detail(order.id)).status)).toBe(change.status)
})

test('a bulk change counts what went through, what was so already and what the channel refused', async () => {
  const [pending] = (await list('days=30&marketplace=prom&status=pending')).items
  const [received] = (await list('days=30&marketplace=prom&status=received')).items
  const [done] = (await list('days=30&marketplace=prom&status=delivered')).items
  const order_pks = [pending?.id, received?.id, done?.id]
  const answer = await owner('POST /api/orders/bulk-status', { order_pks, status: 'received' })
  expect(answer.body).toMatchObject({ ok: 1, total: 3, failed: 1, skipped: 1, errors: [{ id: done?.id }] })
})

test('the costs in a pick list add up to its total, and it says how many articles have none', async () => {
  const { items: orders } = await list('days=30&page_size=200')
  const { items, cost_total, cost_missing } = (await owner('POST /api/orders/pick-list', { orders }))
    .body as PickListRecord
  expect(items.reduce((sum, { cost_sum }) => sum + (cost_sum ?? 0), 0)).toBeCloseTo(cost_total ?? 0, 2)
  expect(cost_missing).toBeGreaterThan(0)
  expect(items.filter(({ cost_sum }) => cost_sum === null)).toHaveLength(cost_missing ?? 0)
})

test('a pick list has whatever lies in the parcels of its orders', async () => {
  const make = async () => {
    const customer = { first_name: 'Ганна', phone: '0671112299' }
    const sale = { shop_id: 1, customer, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
    const { id } = (await owner('POST /api/manual/orders', sale)).body
    await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000007' })
    return { id, marketplace: 'manual' }
  }
  const [ticked, mate] = [await make(), await make()]
  const { by_order, total_qty } = (await owner('POST /api/orders/pick-list', { orders: [ticked] }))
    .body as PickListRecord
  expect(by_order.map(({ key }) => key)).toEqual([`manual-${ticked.id}`, `manual-${mate.id}`])
  expect(total_qty).toBe(2)
})

test('the storekeeper ticks without signing in, and sees neither prices nor buyers', async () => {
  const rows = (await list('days=30&ttn=yes&packed=no&status=processing')).items.slice(0, 2)
  const orders = rows.map(({ id, marketplace, shop_id }) => ({ id, marketplace, shop_id }))
  const link = (await owner('POST /api/pick-links', { orders })).body
  const code = new URL(link.url).pathname.split('/').at(-1)
  const page = await askAsStranger(`GET /api/pick/${code}`)
  expect(page.body.orders).toHaveLength(2)
  expect(page.text).not.toMatch(/price|phone|amount|cost|client/)
  await askAsStranger(`POST /api/pick/${code}`, { packed: { [rows[1]?.id ?? 0]: true }, taken: null })
  expect((await owner(`GET /api/pick-links/${link.id}`)).body).toMatchObject({
    orders_packed: 1,
    packed: { o0: false, o1: true },
  })
  expect((await detail(rows[1]?.id ?? 0)).packed).toBe(true)
  await owner(`POST /api/pick-links/${link.id}/revoke`)
  expect((await askAsStranger(`GET /api/pick/${code}`)).status).toBe(410)
  expect((await askAsStranger('GET /api/pick/guess')).status).toBe(404)
})

test('rules choose the ФОП of open orders, and leave a choice by hand and what is paid alone', async () => {
  const [first, second] = (await list('days=7&marketplace=prom&ttn=no&status=waiting')).items
  if (!first || !second) throw new Error('Two new orders are needed')
  const other = first.shop_id === 2 ? 1 : 2
  await owner(`PATCH /api/orders/${first.id}/fulfill-shop`, { shop_id: first.shop_id })
  for (const { id } of (await owner('GET /api/order-fop-rules')).body.items)
    await owner(`DELETE /api/order-fop-rules/${id}`)
  const paid = records.change((open) => {
    const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
    const order = { marketplace: 'prom', shop_id: 3 - other, status: 'pending', payment_status: 'paid', lines } as const
    return arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), order, clock.now().toISOString()).id
  })
  const rule = { marketplace: 'prom', delivery: '', payment: '', category: '', shop_id: other }
  await owner('POST /api/order-fop-rules', rule)
  expect(await detail(first.id)).toMatchObject({ fulfill_shop_id: null, fulfill_manual: true })
  expect((await detail(second.id)).fulfill_shop_id).toBe(second.shop_id === other ? null : other)
  expect((await detail(paid)).fulfill_shop_id).toBeNull()

  await owner('POST /api/order-fop-rules', { shop_id: 2 })
  for (const pos of [true, false]) {
    const sale = { shop_id: 1, instant: true, pos, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
    const { id } = (await owner('POST /api/manual/orders', sale)).body
    expect((await detail(id)).fulfill_shop_id).toBeNull()
  }
})

test('what a deleted ФОП was to ship goes back to the own one, and its rule chooses nothing', async () => {
  for (const { id } of (await owner('GET /api/order-fop-rules')).body.items)
    await owner(`DELETE /api/order-fop-rules/${id}`)
  const [first, second] = (await list('days=7&marketplace=prom&ttn=no&status=waiting')).items
  if (!first || !second) throw new Error('Two new orders are needed')
  const { id: shop_id } = (await owner('POST /api/shops', { name: 'ФОП на місяць' })).body.shop
  await owner('POST /api/order-fop-rules', { marketplace: 'prom', shop_id })
  await owner(`PATCH /api/orders/${first.id}/fulfill-shop`, { shop_id })
  expect((await detail(first.id)).fulfill_shop_id).toBe(shop_id)
  await owner(`DELETE /api/shops/${shop_id}`)
  expect((await detail(first.id)).fulfill_shop_id).toBeNull()
  await owner('POST /api/order-fop-rules', { marketplace: 'kasta', shop_id: 1 }) // chooses anew for all
  expect((await detail(second.id)).fulfill_shop_id).toBeNull()
})

test('a sale at the counter stands among those of the own shop, as in the figures, and so does its buyer', async () => {
  const sale = {
    pos: true,
    instant: true,
    items: [{ sku: 'TK-450', qty: 1, price: 50 }],
    customer: { phone: '0507770011' },
  }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  expect((await list('marketplace=manual&days=1')).items[0]).toMatchObject({ id, marketplace: 'pos' })
  const buyers = (await owner('GET /api/customers?marketplace=manual&q=0507770011')).body.items
  expect(buyers).toMatchObject([{ phone: '+380507770011' }])
})

test('the export holds the orders of the list', async () => {
  const answer = await owner('GET /api/export/orders?marketplace=manual&days=9999')
  const [titles, ...rows] = answer.text.trimEnd().split('\r\n')
  expect(titles).toMatch(/^\uFEFFДата;Номер;№;Майданчик/)
  expect(rows).toHaveLength((await list('marketplace=manual&days=9999')).total)
})

test('the lines of an order that Rozetka has just brought can have other quantities, also where their numbers came late', async () => {
  const at = clock.now().toISOString()
  const arrive = (line: object) =>
    records.change((open) => {
      const lines = [{ name: 'Чашка', price: 100, quantity: 1, ...line }]
      return arriveOrder(
        storeOf(open, DEMO_ACCOUNTS.owner),
        { marketplace: 'rozetka', shop_id: 1, status: 1, lines },
        at,
      )
    }).id
  const older = arrive({ purchase_id: null })
  await owner(`POST /api/orders/${older}/resync`)
  for (const id of [arrive({}), older]) {
    const items = (await detail(id)).items.map(({ purchase_id }) => ({ purchase_id, quantity: 3 }))
    expect((await owner(`POST /api/orders/${id}/rozetka-quantities`, { items })).status).toBe(200)
    expect((await detail(id)).amount_total).toBe(300)
  }
})

const inStock = () => inStore((store) => store.stock.get('TK-450')?.qty ?? 0)

test('an order is deleted once what was sent first has come back from its exchange', async () => {
  const before = inStock()
  const lines = [{ sku: 'TK-450', name: 'Чайник', price: 500, quantity: 1 }]
  const { id } = inStore((store) =>
    arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'received', lines }, clock.now().toISOString()),
  )
  await owner(`POST /api/orders/${id}/customer-return`, { ttn: null, reason: null, now: false })
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000004' })
  expect(inStock()).toBe(before - 2)
  expect((await owner(`DELETE /api/manual/orders/${id}`)).status).toBe(409)
  await owner(`POST /api/orders/${id}/customer-return/receive`)
  expect((await owner(`DELETE /api/manual/orders/${id}`)).status).toBe(200)
  expect(inStock()).toBe(before)
})

test('without a shared stock, too, goods that a line was tied to come back from its cancelled order', async () => {
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  const lines = [2, 1].map((quantity) => ({ sku: `SITE-${quantity}`, name: 'Чашка', price: 100, quantity }))
  const { id } = inStore((store) =>
    arriveOrder(store, { marketplace: 'woocommerce', shop_id: 1, status: 'pending', lines }, clock.now().toISOString()),
  )
  const before = inStock()
  for (const line of (await detail(id)).items.toReversed())
    await owner(`POST /api/orders/${id}/items/${line.id}/link`, { master_sku: 'TK-450' })
  // Also by the site's card that the first tie has made, which has no number.
  expect(inStock()).toBe(before - 3)
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled' })
  expect(inStock()).toBe(before)
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
})

test('without a shared stock, goods of two lines that were tied to the wrong article leave their own as it was', async () => {
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  const [own, wrong] = ['CUP-OWN', 'CUP-WRONG']
  for (const sku of [own, wrong]) inStore((store) => ensureRow(store, sku))
  await owner('POST /api/batches', { sku: own, qty: 9, unit_cost: 50 })
  const lines = [40, 60].map((price) => ({ sku: own, name: 'Чашка', price, quantity: 1 }))
  const { id } = inStore((store) =>
    arriveOrder(store, { marketplace: 'woocommerce', shop_id: 1, status: 'pending', lines }, clock.now().toISOString()),
  )
  const { items } = await detail(id)
  for (const master_sku of [wrong, own])
    for (const line of items) await owner(`POST /api/orders/${id}/items/${line.id}/link`, { master_sku })
  expect(inStore((store) => store.stock.get(own)?.qty)).toBe(7)
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
})

test.each([
  ['turns out to be other goods is to be packed anew', 'TK-450', false],
  ['was not found in the stock stays packed', 'НОВИЙ-1', true],
])('a packed order whose line %s', async (_, sku, isPacked) => {
  const lines = [{ sku, name: 'Чайник', price: 500, quantity: 1 }]
  const { id } = inStore((store) =>
    arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'received', lines }, clock.now().toISOString()),
  )
  await owner(`POST /api/orders/${id}/pack`)
  const [line] = (await detail(id)).items
  expect((await detail(id)).packed_at).toBeTruthy()
  await owner(`POST /api/orders/${id}/items/${line?.id}/link`, { master_sku: 'BZB-40' })
  expect(Boolean((await detail(id)).packed_at)).toBe(isPacked)
})

test('who may not change the stock ties no line to other goods of it', async () => {
  addMember('clerk', { sections: ['orders'], actions: ['order_status'] })
  const { id } = await firstOf('marketplace=epicentr')
  const [line] = (await detail(id)).items
  const answer = await askAs('clerk')(`POST /api/orders/${id}/items/${line?.id}/link`, { master_sku: 'TK-450' })
  expect([answer.status, answer.body.detail]).toEqual([403, 'Немає права: змінювати залишки'])
})

const COLLECTED = { category: 'delivered', label: 'Відправлення отримано' } as const
test.each([
  { text: 'ТТН {ttn}', ttn: '', isOffered: false },
  { text: 'ТТН {ttn}', ttn: '20450000000001', isOffered: true },
  { text: 'Чекаємо на відгук:\n\n{review_link}', isOffered: false },
  { text: 'Вітаємо, {name}!\n{pay_link}', payment_status: 'paid', isOffered: true },
  { text: 'Вже в дорозі', when: 'in_transit', status: 'pending', parcel: COLLECTED, isOffered: false },
  { text: 'Чи все сподобалося?', when: 'done', status: 'pending', parcel: COLLECTED, isOffered: true },
] as const)('a ready text suits only an order that it speaks of: %o', async ({ text, when, isOffered, ...known }) => {
  const template = { label: `${text} ${isOffered}`, text, viber_on: true, viber_statuses: when ? [when] : [] }
  await owner('POST /api/chat-templates', template)
  const id = records.change((open) => {
    const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
    const order = { marketplace: 'manual', shop_id: 1, status: 'received', ...known, lines }
    return arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), order, clock.now().toISOString()).id
  })
  const { items, others } = (await owner(`GET /api/orders/${id}/viber-text`)).body
  const isIt = ({ label }: ViberTemplateRecord) => label === template.label
  expect([items.some(isIt), others.some(isIt)]).toEqual([isOffered, !isOffered])
})

test.each([
  ['Prepaid', { payment_option_name: 'Оплата на рахунок', payment_status: 'unpaid' }, /оплату/],
  ['Paid', { payment_option_name: 'Оплата на рахунок', payment_status: 'paid' }, /Нова пошта/],
  ['At the door', { payment_option_name: 'Післяплата', payment_status: 'unpaid' }, /Нова пошта/],
] as const)('the first text for a new order waits for money where it has to: %s', async (_, payment, label) => {
  const id = records.change((open) => {
    const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
    const order = {
      marketplace: 'prom',
      shop_id: 1,
      status: 'received',
      delivery_provider: 'Нова Пошта',
      lines,
      ...payment,
    }
    return arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), order, clock.now().toISOString()).id
  })
  const { items } = (await owner(`GET /api/orders/${id}/viber-text`)).body
  expect(items.find(({ label }: ViberTemplateRecord) => label.startsWith('Прийнято'))?.label).toMatch(label)
})

test('a sales waybill that the firm asks for in January has the day on which its goods were sold', async () => {
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const { id } = (await owner('POST /api/manual/orders', { items, instant: true })).body
  const sold = kyivDay(clock.now())
  const ahead = clock.ahead()
  clock.setAhead(ahead + 20 * DAY)
  const { docs } = (await owner('POST /api/orders/waybills', { refs: [{ id }], mark: true })).body
  clock.setAhead(ahead)
  expect(docs).toMatchObject([{ doc_date: sold }])
})

test('the sales waybill of goods that were refused and sent anew has the day on which they left at last', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const at = (days: number) => later(clock.now(), days * DAY)
    const lines = [{ name: 'Чашка', price: 500, quantity: 1 }]
    const news = (category: 'in_transit' | 'refused') => ({ category, label: '' })
    const send = (order: OrderFacts, ttn: string, day: number) =>
      trackParcel(
        store,
        attachWaybill(store, order, { ttn, delivery_type: 'nova_poshta' }, at(day)),
        news('in_transit'),
        at(day),
      )
    const sent = send(
      arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'received', lines }, at(0)),
      '1',
      1,
    )
    const back = trackReturn(store, trackParcel(store, sent, news('refused'), at(3)), 'received_back', at(5))
    const restored = changeStatus(store, changeStatus(store, back, 'canceled', at(6)), 'received', at(7))
    expect(waybillDay(send(restored, '2', 9), clock.now())).toBe(kyivDay(at(9)))
  })
})

test('the sales waybill of a parcel that had left before its day was noted has the day of its number', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const at = (days: number) => later(clock.now(), days * DAY)
    const lines = [{ name: 'Чашка', price: 500, quantity: 1 }]
    const order = arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'received', lines }, at(0))
    const made = attachWaybill(store, order, { ttn: '3', delivery_type: 'nova_poshta' }, at(1))
    const sent = trackParcel(store, made, { category: 'in_transit', label: '' }, at(1))
    const earlier = store.order.put({ ...sent, waybill_day: undefined })
    expect(waybillDay(trackParcel(store, earlier, { category: 'arrived', label: '' }, at(4)), clock.now())).toBe(
      kyivDay(at(1)),
    )
  })
})

test('every copy of a sales waybill has the date and the number of the first one that was printed', async () => {
  const { id } = await firstOf('marketplace=prom&status=received')
  const copy = async (mark: boolean) => {
    const { doc_date, number } = (await owner(`GET /api/orders/${id}/waybill?mark=${mark}`)).body
    return { doc_date, number }
  }
  const first = await copy(true)
  const ahead = clock.ahead()
  clock.setAhead(ahead + 3 * DAY)
  await owner('PUT /api/me/ui-prefs', { order_numbers: false })
  expect([await copy(true), await copy(false)]).toEqual([first, first])
  await owner('PUT /api/me/ui-prefs', { order_numbers: true })
  clock.setAhead(ahead)
})

test.each(['handed over', 'sent'])(
  'an own order, %s, that was marked as returned by mistake is sold again',
  async (way) => {
    const items = [{ sku: 'DIM-CHY', qty: 3, price: 400 }]
    const { id } = (await owner('POST /api/manual/orders', { items, phone: '+380671112233' })).body
    const order = () => detail(id)
    const left = async () => (await owner('GET /api/master-stock?search=DIM-CHY')).body.items[0].qty
    const setStatus = async (status: string) =>
      expect((await owner(`PATCH /api/orders/${id}/status`, { status })).status).toBe(200)
    if (way === 'sent') await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20451234567890' })
    await setStatus('delivered')
    await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
    const told = async () => {
      const { status, ttn, stock_deducted, payment_status, is_returning, return_state, economics } = await order()
      return { status, ttn, stock_deducted, payment_status, is_returning, return_state, economics, left: await left() }
    }
    const before = await told()
    await setStatus('returned')
    await setStatus('delivered')
    expect(await told()).toEqual(before)

    await setStatus('returned')
    await owner(`POST /api/orders/${id}/return-to-stock`)
    expect(await left()).toBe(before.left + 3)
    await setStatus('delivered')
    expect(await told()).toEqual(before)
  },
)
