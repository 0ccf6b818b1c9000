import { beforeEach, expect, test, vi } from 'vitest'
import { channelOf } from '@/core/vocab/channels'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { storeOf } from '../core/facts'
import { arriveOrder, attachWaybill, changeStatus, saveParcel } from '../orders/orderFacts'
import { startTestService } from '../testService'
import type { IntegratorOrder } from './records'

const { records, askAs, askAsStranger, app } = startTestService()
const owner = askAs('owner')

async function newKey(scopes: 'read' | 'write') {
  const { body } = await owner('POST /api/api-keys', { name: 'BAS', scopes })
  const ask = (address: string, sent?: unknown, headers = {}) =>
    askAsStranger(address.replace(' ', ' /api/v1'), sent, { authorization: `Bearer ${body.key}`, ...headers })
  return { ask, id: body.id, key: body.key }
}
// Its own key for each test: the requests of one minute are counted together.
let ask: Awaited<ReturnType<typeof newKey>>['ask']
beforeEach(async () => {
  ask = (await newKey('write')).ask
})

const change = <R>(work: (store: ReturnType<typeof storeOf>) => R) =>
  records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.owner)))

async function orderIn(marketplace: string, status: string | number): Promise<IntegratorOrder> {
  const fits = change(({ order }) =>
    order.all().filter((one) => one.marketplace === marketplace && one.status === status && one.shop_id === 1),
  )
  const found = fits.find(({ ttn }) => !ttn) ?? fits[0]
  const { body } = await ask(`GET /orders/${marketplace}/${found?.order_id}?shop_id=1`)
  return body.data
}

async function inMinutes(minutes: number, work: () => Promise<void>) {
  const ahead = clock.ahead()
  clock.setAhead(ahead + minutes * 60_000)
  await work().finally(() => clock.setAhead(ahead))
}

test('who pages through the orders while they change misses none', async () => {
  const since = '/orders?updated_since=2026-12-08&limit=40'
  const seen = new Map<string, IntegratorOrder>()
  let cursor: string | null = ''
  while (cursor !== null) {
    const { body } = await ask(`GET ${since}${cursor && `&cursor=${cursor}`}`)
    for (const order of body.data as IntegratorOrder[])
      seen.set([order.marketplace, order.id, order.shop_id].join(), order)
    cursor = body.next_cursor
    if (seen.size > 60) continue
    change((store) => {
      for (const one of store.order.where('status', 'pending'))
        changeStatus(store, one, 'received', clock.now().toISOString())
    })
  }
  const recent = change(({ order }) => order.all().filter((one) => one.date_modified >= '2026-12-07T22:00'))
  const missed = recent.filter((one) => !seen.has([channelOf(one.marketplace), one.order_id, one.shop_id].join()))
  expect([seen.size > 60, missed]).toEqual([true, []])
  expect([...seen.values()].filter(({ status_raw }) => status_raw === 'pending')).toEqual([])
  const isNumber = ({ status_raw }: IntegratorOrder) => typeof status_raw === 'number'
  expect([...seen.values()].filter((one) => isNumber(one) !== (one.marketplace === 'rozetka'))).toEqual([])
})

test('an order speaks the words of the dictionary, and names the carrier that its delivery names', async () => {
  const { data: dictionary } = (await ask('GET /statuses')).body
  const returned = dictionary.find((one: { status: string }) => one.status === 'returned')
  expect(returned.status_raw.epicentr, 'a buyer who asks to return has returned nothing').toEqual(['returned'])
  const { data: orders } = (await ask('GET /orders?updated_since=2026-12-10&limit=100')).body
  for (const { marketplace, status, status_raw, delivery } of orders as IntegratorOrder[]) {
    const entry = dictionary.find((one: { status: string }) => one.status === status)
    if (!String(status_raw).startsWith('custom-')) expect(entry.status_raw[marketplace]).toContain(status_raw)
    if (/нова пошта/i.test(delivery.method ?? '')) expect(delivery.carrier).toBe('nova_poshta')
  }
})

test('an order has the figures of its card', async () => {
  for (const order of (await ask('GET /orders?updated_since=2026-12-10&limit=100')).body.data as IntegratorOrder[]) {
    const { revenue, commission, fees, cogs, profit } = order.economics
    if (cogs !== null && commission !== null)
      expect(profit, order.id).toBeCloseTo(revenue - commission - fees - cogs, 2)
    const id = change(
      (store) => store.order.where('order_id', order.id).find((one) => one.shop_id === order.shop_id)?.id,
    )
    const { body: card } = await owner(`GET /api/orders/${id}`)
    expect([profit, order.totals.price]).toEqual([card.economics.profit, card.amount_total])
    // The card writes "невідома" for it.
    if (!card.economics.outcome) expect(card.economics.commission).toBe(commission ?? 0)
  }
})

const cursorOf = (place: unknown) => Buffer.from(JSON.stringify(place)).toString('base64url')

test.each<[string, unknown, number, string]>([
  ['GET /orders?limit=101', undefined, 422, 'validation_error'],
  ['GET /orders?status=paid', undefined, 422, 'validation_error'],
  ['GET /orders?updated_since=yesterday', undefined, 422, 'validation_error'],
  ['GET /orders?cursor=x', undefined, 422, 'invalid_cursor'],
  [`GET /orders?cursor=${cursorOf(['2026-12-01T00:00:00.000Z', 'stock', 'BAG'])}`, undefined, 422, 'invalid_cursor'],
  [`GET /stock?cursor=${cursorOf(['2026-12-01T00:00:00.000Z', 'products', 'BAG'])}`, undefined, 422, 'invalid_cursor'],
  ['GET /orders?shop_id=99', undefined, 404, 'shop_not_found'],
  ['GET /orders/prom/1', undefined, 404, 'order_not_found'],
  ['GET /waybills', undefined, 404, 'not_found'],
  ['POST /stock', { items: 'all' }, 422, 'validation_error'],
  ['POST /cost', { items: [{ sku: 'TK-450', cost: 9, currency: 'USD' }] }, 422, 'currency_not_supported'],
])('%s is refused', async (address, body, status, code) => {
  const answer = await ask(address, body)
  expect(answer).toMatchObject({ status, body: { error: { code, message: expect.stringMatching(/[а-яі]/) } } })
})

test('who asks up to the time of an order gets that order', async () => {
  const { id, created_at } = await orderIn('prom', 'received')
  const { body } = await ask(`GET /orders?created_from=${created_at}&created_to=${created_at}`)
  expect(body.data).toMatchObject([{ id }])
})

test('a number that two ФОПи have needs its shop_id', async () => {
  const { id } = await orderIn('prom', 'delivered')
  change((store) => {
    const other = store.order.all().find((one) => one.marketplace === 'prom' && one.shop_id === 2)
    if (other) store.order.put({ ...other, order_id: id })
  })
  expect((await ask(`GET /orders/prom/${id}`)).body.error.code).toBe('ambiguous_order')
  expect((await ask(`GET /orders/prom/${id}?shop_id=2`)).body.data.shop_id).toBe(2)
})

test.each<[string, string | number, object, number, string]>([
  ['prom', 'received', { status: 'canceled' }, 422, 'reason_required'],
  ['prom', 'received', { status: 'canceled', reason: 'buyer_request' }, 200, 'canceled'],
  ['prom', 'delivered', { status: 'pending' }, 400, 'bad_request'],
  ['prom', 'delivered', { status: 'returned' }, 422, 'status_not_allowed'],
  ['rozetka', 1, { status: 17 }, 200, 'canceled'],
  ['rozetka', 2, { status: 49 }, 422, 'reason_required'],
  ['epicentr', 'new', { status: 'confirmed_by_merchant' }, 200, 'processing'],
  ['epicentr', 'confirmed', { status: 'sent' }, 422, 'validation_error'],
  ['epicentr', 'confirmed', { status: 'sent', ttn: '20450000000000' }, 200, 'in_transit'],
  ['horoshop', 'processing', { status: 'hs_6' }, 200, 'in_transit'],
  ['kasta', 'Created', { status: 'Cancelled' }, 422, 'status_not_supported'],
])('at %s, from %s, %o: %i %s', async (marketplace, from, body, status, outcome) => {
  const order = await orderIn(marketplace, from)
  const address = `/orders/${marketplace}/${order.id}`
  const answer = await ask(`POST ${address}/status?shop_id=1`, body)
  expect([answer.status, answer.body.data?.status ?? answer.body.error.code]).toEqual([status, outcome])
  const after = (await ask(`GET ${address}?shop_id=1`)).body.data
  if (status !== 200) expect(after).toEqual(order)
  else expect([after.status, (await owner('GET /api/action-log')).body.items[0].actor]).toEqual([outcome, 'API «BAS»'])
})

test.each([
  { typed: 'own', status: 200, isSameParcel: true },
  { typed: '20450000000001', status: 200, isSameParcel: false },
  { typed: "another order's", status: 400, isSameParcel: true },
  { typed: '12', status: 400, isSameParcel: true },
])('Epicentr is told of the number "$typed": $status', async ({ typed, status, isSameParcel }) => {
  for (const from of ['confirmed', 'sent']) {
    const own = `2045111111${from.length}${typed.length}`
    const { id, other } = change((store) => {
      const taken = store.order.all().find(({ ttn, marketplace }) => ttn && marketplace === 'prom')
      const place = { marketplace: 'epicentr', shop_id: 1, lines: [{ name: 'Чашка', price: 100, quantity: 1 }] }
      const made = arriveOrder(store, { ...place, status: 'confirmed' }, clock.now().toISOString())
      const shipped = attachWaybill(store, made, { ttn: own, delivery_type: 'meest' }, clock.now().toISOString())
      saveParcel(store, shipped, { ttn_printed: true }, clock.now().toISOString(), { status: from })
      return { id: made.id, other: taken?.ttn }
    })
    const ttn =
      typed === 'own' ? own : typed.startsWith('another') ? other : `${typed}${typed.length > 5 ? from.length : ''}`
    const answer = await ask(`POST /orders/epicentr/${id}/status`, { status: 'sent', ttn, comment: 'Крихке' })
    expect(answer.status).toBe(status)
    expect(change((store) => store.order.get(id))).toMatchObject({
      status: status === 200 ? 'sent' : from,
      ttn: isSameParcel ? own : ttn,
      ttn_printed: isSameParcel,
      ttn_delivery_type: isSameParcel ? 'meest' : 'nova_poshta',
      ...(status === 200 && { seller_comment: 'Крихке' }),
    })
  }
})

test.each([
  { known: { payment_status: 'unpaid' }, payment: 'paid' },
  // A part is paid, or the carrier collects the money: the rest is still owed.
  { known: { payment_status: 'unpaid', prepaid: 30 }, payment: 'unpaid' },
  { known: { payment_status: 'unpaid', fiscal_prepay: { amount: 30 } }, payment: 'unpaid' },
  { known: { payment_option_name: 'cod' }, payment: '' },
] as const)('«Оплачено» at Prom for $known is said by an integrator, not by the board', async ({ known, payment }) => {
  const { id, payment_status } = change((store) =>
    arriveOrder(
      store,
      {
        marketplace: 'prom',
        shop_id: 1,
        status: 'received',
        lines: [{ name: 'Чашка', price: 100, quantity: 1 }],
        ...known,
      },
      clock.now().toISOString(),
    ),
  )
  await owner(`PATCH /api/orders/${id}/status`, { status: 'paid' })
  expect(change((store) => store.order.get(id))).toMatchObject({ status: 'paid', payment_status })
  expect((await ask(`POST /orders/prom/${id}/status`, { status: 'paid' })).status).toBe(200)
  expect(change((store) => store.order.get(id))).toMatchObject({ status: 'paid', payment_status: payment })
  // Whoever cancels it there sees none of the money that has to go back.
  const canceled = { status: 'canceled', reason: 'buyer_request' }
  expect((await ask(`POST /orders/prom/${id}/status`, canceled)).status).toBe(200)
  const isLeft = change((store) => store.task.where('order', id).some(({ title }) => title.includes('скасувала')))
  expect(isLeft).toBe(payment !== '')
})

test('a list of quantities is written row by row, and once', async () => {
  change(({ stock }) => {
    const row = stock.get('FTB-L')
    if (row) stock.put({ ...row, is_hidden: true })
  })
  const items = [
    // The first letters of these are Cyrillic.
    { sku: 'РLD-150', qty: 4 },
    { sku: 'ТК-450', qty: 4 },
    { sku: ' TK-450 ', qty: 3 },
    { sku: 'tk-450', qty: 3 },
    { sku: 'TK-450', delta: -5 },
    { sku: 'none', qty: 1 },
    { sku: 'TK-450', qty: 1.5 },
    { sku: 'TK-450', qty: 1, delta: 1 },
    { sku: 'TK-450', qty: 5_000_000 },
    { sku: 'FTB-L', qty: 1 },
    { sku: 'TK-450', qty: 'немає' },
    { qty: 1 },
  ]
  const headers = { 'idempotency-key': 'batch-000128' }
  const first = await ask('POST /stock', { items }, headers)
  expect(first.body).toMatchObject({ shared_stock: true, marketplaces_pushed: true })
  expect(first.body.data).toMatchObject([
    { sku: 'рld-150', ok: true, new_qty: 4 },
    { sku: 'тк-450', ok: false, error: { code: 'sku_not_found' } },
    { sku: 'tk-450', ok: true, changed: true, new_qty: 3 },
    { changed: false },
    { old_qty: 3, new_qty: 0, clamped: true },
    { ok: false, error: { code: 'sku_not_found' } },
    { ok: false, error: { code: 'validation_error' } },
    { ok: false, error: { code: 'validation_error' } },
    { ok: false, error: { code: 'validation_error', message: 'Число має бути не більшим за 1000000' } },
    { ok: false, error: { code: 'validation_error', message: expect.stringContaining('приховано') } },
    { ok: false, error: { code: 'validation_error', message: 'Тут має бути число' } },
    { ok: false, error: { code: 'sku_not_found' } },
  ])
  expect((await ask('GET /products?sku=tk-450')).body.data[0].listings).toContainEqual(
    expect.objectContaining({ marketplace: 'rozetka', qty: 0, presence: 'not_available' }),
  )
  const { body: log } = await owner('GET /api/action-log')
  expect(log.items[0]).toMatchObject({ actor: 'API «BAS»', summary: 'TK-450: залишок 3 → 0 шт' })

  await ask('POST /stock', { items: [{ sku: 'TK-450', delta: 5 }] })
  expect((await ask('POST /stock', { items }, headers)).body).toEqual(first.body)
  expect((await ask('GET /stock?sku=TK-450')).body.data[0].qty).toBe(5)
  const other = await ask('POST /stock', { items: [] }, headers)
  expect([other.status, other.body.error.code]).toEqual([409, 'idempotency_conflict'])
  await inMinutes(24 * 60 + 1, async () => {
    expect((await ask('POST /stock', { items }, headers)).body.data[2].changed).toBe(true)
  })
})

test('whoever lost an answer gets it with the same Idempotency-Key', async () => {
  const { key } = await newKey('write')
  const send = async (note: string) => {
    const sent = { 'x-api-key': key, 'idempotency-key': note }
    const payload = { items: [{ sku: 'TK-450', delta: 1, note }] }
    const answer = await app.inject({ method: 'POST', url: '/api/v1/stock', headers: sent, payload })
    const isAgain = answer.headers['idempotent-replayed'] === 'true'
    return { status: answer.statusCode, isAgain, body: answer.statusCode === 504 ? null : answer.json() }
  }
  const { qty } = (await ask('GET /stock?sku=TK-450')).body.data[0]
  expect(await send('timeout')).toMatchObject({ status: 504, isAgain: false })
  expect(await send('timeout')).toMatchObject({ isAgain: true, body: { data: [{ new_qty: qty + 1 }] } })
  const isSlow = send('slow')
  await vi.waitFor(async () => expect((await ask('GET /stock?sku=TK-450')).body.data[0].qty).toBe(qty + 2))
  expect((await send('slow')).body.error.code).toBe('idempotency_in_progress')
  expect((await isSlow).status).toBe(200)
})

test('a cost reaches the article and all of its listings', async () => {
  const { body } = await ask('POST /cost', {
    items: [
      { sku: 'tk-450', cost: 99.498765 },
      { sku: 'X-1', cost: 10 },
      { sku: 'TK-450', cost: -1 },
      { sku: 'TK-450' },
    ],
  })
  expect(body.data).toMatchObject([
    { ok: true, cost: 99.4988, synced_listings: 4 },
    { error: { code: 'sku_not_found' } },
    { error: { code: 'validation_error' } },
    { error: { code: 'validation_error' } },
  ])
  const [product] = (await ask('GET /products?sku=TK-450')).body.data
  expect([product, ...product.listings].map(({ cost_price }) => cost_price)).toEqual(Array(5).fill(99.4988))
})

test('goods keep the barcodes of an article that they had before', async () => {
  change((store) => {
    store.scanCode.put({ id: '4820000007777', sku: 'KETTLE' })
    store.joinedArticle.put({ id: 'kettle', sku: 'TK-450' })
  })
  expect((await ask('GET /products?sku=TK-450')).body.data[0].barcodes).toEqual(['4820000000451', '4820000007777'])
})

test('what changed since then: a price, a cost, a buyer', async () => {
  await inMinutes(3 * 24 * 60, async () => {
    // Brings in what is due by then.
    await ask('GET /me')
    const since = clock.now().toISOString()
    await ask('POST /cost', { items: [{ sku: 'TK-450', cost: 77 }] })
    await owner('PATCH /api/customers/3', { tags: ['VIP'] })
    const changed = async (list: string) => (await ask(`GET /${list}?updated_since=${since}`)).body.data
    expect(await changed('products')).toMatchObject([{ sku: 'tk-450' }])
    expect(await changed('stock')).toMatchObject([{ sku: 'tk-450', cost_price: 77 }])
    expect(await changed('customers')).toMatchObject([{ id: 3, tags: ['VIP'] }])
  })
})

test('each key has 120 requests a minute, and only what it was made for', async () => {
  const reader = await newKey('read')
  expect((await reader.ask('POST /stock', { items: 'junk' })).body.error.code).toBe('read_only_key')
  for (let count = 1; count < 120; count++) await reader.ask('GET /me')
  const refused = await app.inject({ url: '/api/v1/me', headers: { 'x-api-key': reader.key } })
  expect([refused.statusCode, refused.headers['retry-after'], refused.json().error.code]).toEqual([
    429,
    '60',
    'rate_limited',
  ])
  expect((await ask('GET /me')).status).toBe(200)
  expect((await askAsStranger('GET /api/v1/orders?limit=0')).body.error.code).toBe('unauthorized')
  expect((await askAsStranger('GET /api/auth/me', undefined, { authorization: `Bearer ${reader.key}` })).status).toBe(
    401,
  )
  await inMinutes(1, async () => expect((await reader.ask('GET /me')).status).toBe(200))
  await owner(`DELETE /api/api-keys/${reader.id}`)
  expect((await reader.ask('GET /me')).body.error.code).toBe('invalid_key')
  for (const list of ['api-keys', 'action-log'])
    expect((await owner(`GET /api/${list}`)).text).not.toContain(reader.key)
})
