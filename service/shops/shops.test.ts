import { expect, test } from 'vitest'
import type { OrderRecord } from '@/orders/order'
import type { ExpiringDiscounts, MasterStockRecord } from '@/stock/stock'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { kyivDay } from '../core/days'
import { commonOf, storeOf } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { changeRivalry } from '../products/competitorFacts'
import { soldCard } from '../stock/cardFacts'
import { ordersToSend, startTestService } from '../testService'
import { WORKING_KEYS } from './seed'

const { askAs, askAsStranger, records, inStore } = startTestService()
const owner = askAs('owner')
const stranger = askAs('new')
const packer = askAs('packer')
const shopNo = async (id: number) =>
  (await owner('GET /api/shops')).body.shops.find((shop: { id: number }) => shop.id === id)

test('null keeps a credential, "" erases it, and no answer holds a secret', async () => {
  const made = await owner('POST /api/shops', {
    name: ' ФОП Тест ',
    ...WORKING_KEYS,
    prom_login: 'a@b.ua',
    prom_password: ' pass ',
  })
  const { id } = made.body.shop
  expect(made.body.shop).toMatchObject({ name: 'ФОП Тест', has_prom: true, has_prom_credentials: true, has_np: false })

  await owner(`PATCH /api/shops/${id}`, { prom_api_token: null, kasta_api_token: '' })
  expect(await shopNo(id)).toMatchObject({ has_prom: true, prom_login: 'a@b.ua', has_kasta: false, has_epicentr: true })
  const everything = made.text + (await owner('GET /api/shops')).text
  for (const secret of [...Object.values(WORKING_KEYS), ' pass ']) expect(everything).not.toContain(secret)
  await owner(`DELETE /api/shops/${id}`)
})

test('a refused key changes nothing of the shop', async () => {
  const answer = await owner('PATCH /api/shops/2', { name: 'Інша назва', prom_api_token: 'refused-0123456789abcdef' })
  expect(answer).toMatchObject({ status: 400, body: { detail: expect.stringContaining('Prom не прийняв') } })
  expect((await shopNo(2)).name).toBe('ФОП Гнатюк А. М.')
  const foreign = await owner('PATCH /api/shops/2', { prom_api_token: WORKING_KEYS.epicentr_api_token })
  expect(foreign.body.detail).toContain('ключ Епіцентру')
})

test('a disconnected marketplace hears of no price, text or waybill, and tells nothing of its orders', async () => {
  const { takeOrder } = ordersToSend(owner)
  const { id } = await takeOrder(({ marketplace, shop_id }) => marketplace === 'prom' && shop_id === 1)
  const card = records.change((open) =>
    storeOf(open, DEMO_ACCOUNTS.owner)
      .listing.where('marketplace', 'prom')
      .find(({ shop_id }) => shop_id === 1),
  )
  const priceOf = (price: number) => ({ sku: card?.sku, price, cards: [card] })
  const error = 'Prom не підключено'
  await owner('PATCH /api/shops/1', { prom_api_token: '', prom_password: '' })
  expect((await owner('POST /api/stock/price-all', priceOf(77))).body.results).toMatchObject([
    { ok: true, new_price: 77, error },
  ])
  const text = await owner('POST /api/products/content', { ...card, language: 'uk', name: 'Нова назва' })
  const order = await owner(`POST /api/orders/${id}/resync`)
  for (const answer of [text, order]) expect(answer).toMatchObject({ status: 409, body: { detail: error } })
  const waybill = (await owner(`POST /api/orders/${id}/np-auto`, {})).body
  expect(waybill).toMatchObject({ pushed_to_marketplace: false, push_error: error })

  await owner('PATCH /api/shops/1', { prom_api_token: WORKING_KEYS.prom_api_token })
  expect((await owner('POST /api/stock/price-all', priceOf(77))).body.results).toMatchObject([{ ok: true }])
  expect((await owner(`POST /api/orders/${id}/resync`)).status).toBe(200)
})

test('a shop is closed to other accounts, and its settings to members without the right', async () => {
  expect((await stranger('PATCH /api/shops/1', { name: 'Моє' })).status).toBe(404)
  expect((await packer('PATCH /api/shops/1', { name: 'Моє' })).body.detail).toMatch(/^Немає права/)
  const seen = (await packer('GET /api/shops')).body.shops[0]
  expect(seen).toMatchObject({ has_api_key: true, api_key: null })
})

const LONG = '0123456789abcdef0123'
test.each([
  [
    'has_woocommerce',
    'woocommerce',
    { store_url: 'https://a.ua', consumer_key: `ck_${LONG}`, consumer_secret: `cs_${LONG}` },
  ],
  ['has_magento', 'magento', { url: 'https://a.ua', api_user: 'kordyx', api_key: LONG }],
  ['has_horoshop', 'horoshop', { domain: 'a.ua', login: 'kordyx', password: 'secret', warehouse: null }],
  ['has_api_key', 'api-key', {}],
  ['has_novapay', 'novapay/setup', { login: 'a', refresh_token: LONG, certificate: `-----BEGIN ${LONG}` }],
  ['has_mono', 'mono/setup', { token: LONG }],
  ['has_fiscal', 'vchasno/setup', { token: LONG, taxgrp: '2' }],
  ['has_fiscal', 'checkbox/setup', { license_key: LONG, pin_code: '1234' }],
])('%s follows the connection by %s', async (flag, path, body) => {
  const off = path.startsWith('vchasno') ? 'checkbox' : path.replace('/setup', '')
  await owner(`DELETE /api/shops/2/${off}`)
  expect((await shopNo(2))[flag]).toBe(false)
  expect((await owner(`POST /api/shops/2/${path}`, body)).status).toBe(200)
  expect((await shopNo(2))[flag]).toBe(true)
  expect((await owner(`DELETE /api/shops/2/${off}`)).status).toBe(200)
  expect((await shopNo(2))[flag]).toBe(false)
})

test('a second cabinet takes requisites, register and delivery from its ФОП, and keeps them when that one goes', async () => {
  const main = (await owner('POST /api/shops', { name: 'Основний', np_api_key: LONG })).body.shop.id
  await owner(`PATCH /api/shops/${main}`, {
    legal_name: 'ФОП А',
    edrpou: '3184710381',
    iban: 'UA213223130000026007233566001',
    legal_address: 'м. Київ',
  })
  await owner(`POST /api/shops/${main}/checkbox/setup`, { license_key: LONG, pin_code: '1234' })
  const second = (await owner('POST /api/shops', { name: 'Другий', same_fop_as: main })).body.shop
  const taken = {
    has_np: true,
    has_requisites: true,
    legal_name: 'ФОП А',
    fiscal_provider: 'checkbox',
    has_prom: false,
  }
  expect(second).toMatchObject({ ...taken, fop_parent_id: main })
  expect((await owner(`DELETE /api/shops/${second.id}/checkbox`)).status).toBe(409)
  expect((await owner('POST /api/shops', { name: 'Третій', same_fop_as: second.id })).status).toBe(400)

  await owner(`PATCH /api/shops/${second.id}`, { vat_payer: true })
  const { legal_name, edrpou, iban } = await shopNo(second.id)
  await owner(`PATCH /api/shops/${second.id}`, { legal_name, edrpou, iban, legal_address: 'м. Львів' })
  const moved = 'UA903052992990004149123456789'
  await owner(`PATCH /api/shops/${main}`, { iban: moved })
  expect(await shopNo(second.id)).toMatchObject({
    ...taken,
    vat_payer: true,
    iban: moved,
    legal_address: 'м. Львів',
  })
  const fees = { cod_novapay_tariff: 'standard', cod_novapay_bank: 'novapay', prom_payout: null }
  await owner(`POST /api/shops/${main}/fee-settings`, fees)
  await owner(`POST /api/shops/${second.id}/fee-settings`, { ...fees, prom_payout: 'account' })
  await owner(`POST /api/shops/${main}/fee-settings`, { ...fees, cod_novapay_tariff: 'universal' })
  const ownFees = { ...fees, cod_novapay_tariff: 'universal', prom_payout: 'account' }
  expect(await shopNo(second.id)).toMatchObject(ownFees)
  await owner(`PATCH /api/shops/${second.id}`, { legal_address: '' })
  await owner(`DELETE /api/shops/${main}`)
  expect(await shopNo(second.id)).toMatchObject({
    ...taken,
    ...ownFees,
    fop_parent_id: null,
    iban: moved,
    legal_address: null,
  })
})

test('a new shop fills with orders and products within a minute, and takes them along when it is deleted', async () => {
  const { id } = (await stranger('POST /api/shops', { name: 'Перший', prom_api_token: WORKING_KEYS.prom_api_token }))
    .body.shop
  const orders = async () => (await stranger('GET /api/orders/list')).body.total as number
  const sync = async () => (await stranger('GET /api/sync/state')).body
  const counts = [await orders()]
  for (const seconds of [20, 25, 30]) {
    expect(await sync()).toMatchObject({ is_syncing: true, running: expect.arrayContaining([{ entity: 'orders' }]) })
    clock.setAhead(clock.ahead() + seconds * 1_000)
    counts.push(await orders())
  }
  expect(await sync()).toMatchObject({ is_syncing: false, orders: { last_synced_at: expect.any(String) } })
  expect(counts[0]).toBe(0)
  expect(counts[1]).toBeGreaterThan(10)
  expect(counts[2]).toBeGreaterThan(counts[1] ?? 0)
  expect(counts[3]).toBe(300)
  await stranger(`PATCH /api/shops/${id}`, { rozetka_api_token: WORKING_KEYS.rozetka_api_token })
  clock.setAhead(clock.ahead() + 75_000)
  // The phone calls an order by its id, all else by the marketplace's number.
  const { items } = (await stranger('GET /api/orders/list?marketplace=all&page_size=200')).body
  expect(new Set(items.map((order: OrderRecord) => order.marketplace))).toEqual(new Set(['prom', 'rozetka']))
  for (const order of items) expect(order.order_id).toBe(String(order.id))
  await stranger(`DELETE /api/shops/${id}`)
  expect(await orders()).toBe(0)
})

test("a site's key brings in its orders once, until another key takes its place", async () => {
  const { api_key } = (await owner('POST /api/shops/2/api-key')).body
  const headers = { 'x-api-key': api_key }
  expect((await askAsStranger('GET /api/external/ping', undefined, headers)).body.shop).toBe('ФОП Гнатюк А. М.')
  const order = {
    external_id: 'web-17',
    customer: { name: 'Бойко Тарас', phone: '380671112233' },
    // A discount that the site has divided among the pieces.
    items: [{ sku: 'WEB-CUP', name: 'Чашка', qty: 2, price: 149.999 }],
    payment_option: 'Оплата на рахунок',
    note: 'Після обіду',
    address: 'Львів, відділення 3',
  }
  const first = await askAsStranger('POST /api/external/orders', order, headers)
  expect(await askAsStranger('POST /api/external/orders', order, headers)).toMatchObject({
    body: { duplicate: true, order_id: first.body.order_id },
  })
  expect(first.body).toEqual({ ok: true, order_id: expect.any(Number), total: 300 })
  const stock = await askAsStranger('GET /api/external/stock?sku=Web-Cup', undefined, headers)
  expect(stock.body.items).toMatchObject([{ sku: 'web-cup', name: 'Чашка', price: 150 }])
  const found = (await owner(`GET /api/orders/${first.body.order_id}`)).body
  expect(found).toMatchObject({
    order_id: 'web-17',
    amount_total: 300,
    shop_id: 2,
    client_last_name: 'Бойко',
    phone: '+380671112233',
    payment_status: 'unpaid',
  })

  // What the seller has deleted does not come back when the site sends it once more.
  expect((await owner(`DELETE /api/manual/orders/${first.body.order_id}`)).status).toBe(200)
  expect((await askAsStranger('POST /api/external/orders', order, headers)).body).toMatchObject({ duplicate: true })
  expect((await owner(`GET /api/orders/${first.body.order_id}`)).status).toBe(404)

  await owner('POST /api/shops/2/api-key')
  expect((await askAsStranger('GET /api/external/stock', undefined, headers)).status).toBe(401)
})

test.each([
  { name: 'Бойко Тарас Іванович', last: 'Бойко', first: 'Тарас Іванович', typed: '8 (067) 111-22-44' },
  { name: 'Тарас', last: '', first: 'Тарас', typed: '+380 067 111 22 44' },
  { name: 'Тарас Б.', last: 'Б.', first: 'Тарас', typed: '0671112244, 0501112244', phone: '0671112244, 0501112244' },
])("a site's buyer «$name» is known by the phone, and greeted by the first name", async (buyer) => {
  const { name, last, first, typed, phone = '+380671112244' } = buyer
  const headers = { 'x-api-key': (await owner('POST /api/shops/3/api-key')).body.api_key }
  const order = { external_id: name, customer: { name, phone: typed }, items: [{ sku: 'WEB-CUP', price: 1 }] }
  const { body } = await askAsStranger('POST /api/external/orders', order, headers)
  const found = (await owner(`GET /api/orders/${body.order_id}`)).body
  expect(found).toMatchObject({ client_last_name: last, client_first_name: first, phone })
  expect((await owner(`GET /api/customers/${found.customer_id}`)).body.phone).toBe('+380671112244')
})

type Row = MasterStockRecord
test("a site's key reads the goods of its own ФОП, and its orders take whole pieces off the account's stock", async () => {
  const headers = { 'x-api-key': (await owner('POST /api/shops/3/api-key')).body.api_key }
  expect(headers['x-api-key']).toMatch(/^kxk_/)
  const order = (external_id: string, sku: string, qty: number) =>
    askAsStranger('POST /api/external/orders', { external_id, items: [{ sku, name: 'Товар', qty, price: 1 }] }, headers)
  const { body: rows } = await owner('GET /api/master-stock?limit=500')
  const isOffered = ({ variations = [] }: Row) => variations.some(({ shop_id }) => shop_id === 3)
  const foreign = rows.items.find((row: Row) => (row.qty ?? 0) > 5 && row.variations?.length && !isOffered(row))
  const read = async () =>
    (await askAsStranger(`GET /api/external/stock?sku=${foreign.sku}`, undefined, headers)).body.items
  expect(await read()).toEqual([])
  expect((await order('web-1', foreign.sku, 1)).status).toBe(200)
  expect(await read()).toEqual([])
  const { body: after } = await owner('GET /api/master-stock?limit=500')
  expect(after.items.find(({ sku }: Row) => sku === foreign.sku).qty).toBe(foreign.qty - 1)
  for (const qty of [1.4, 0]) expect((await order('web-2', 'WEB-CUP', qty)).status).toBe(400)
})

test.each([
  // The first letters of the site's article are Cyrillic.
  ['TK-451', 'ТК-451', 1],
  // A number with zeros before it is another article.
  ['00000105', '105', 0],
])("of the goods %s a site's order for %s takes %i", async (sku, ordered, taken) => {
  const headers = { 'x-api-key': (await owner('POST /api/shops/3/api-key')).body.api_key }
  await owner('POST /api/manual/products', { name_uk: 'Термокухоль', sku, qty: 9 })
  const order = { external_id: `for ${ordered}`, items: [{ sku: ordered, name: 'Термокухоль', qty: 1, price: 1 }] }
  await askAsStranger('POST /api/external/orders', order, headers)
  const row = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).stock.get(sku))
  expect(row?.qty).toBe(9 - taken)
})

test('goods that a deleted ФОП has not sent yet are in the stock again', async () => {
  const pieces = () => records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).stock.get('TK-450')?.qty ?? 0)
  const before = pieces()
  const { id } = (await owner('POST /api/shops', { name: 'ФОП на місяць' })).body.shop
  await owner('POST /api/manual/orders', { shop_id: id, items: [{ sku: 'TK-450', qty: 2 }] })
  expect(pieces()).toBe(before - 2)
  await owner(`DELETE /api/shops/${id}`)
  expect(pieces()).toBe(before)
})

test.each([
  [7, 7],
  [0, 0],
  [-2, 0],
  [null, 999],
])('a stock of %s is %i pieces for a site', async (qty, told) => {
  const headers = { 'x-api-key': (await owner('POST /api/shops/1/api-key')).body.api_key }
  records.change((open) => {
    const { stock } = storeOf(open, DEMO_ACCOUNTS.owner)
    const row = stock.get('DSH-38')
    if (row) stock.put({ ...row, qty })
  })
  const { body } = await askAsStranger('GET /api/external/stock?sku=DSH-38', undefined, headers)
  expect(body.items).toMatchObject([{ sku: 'dsh-38', qty: told }])
})

test("a site's order is not taken for one that was made by hand", async () => {
  const headers = { 'x-api-key': (await owner('POST /api/shops/1/api-key')).body.api_key }
  const { body: list } = await owner('GET /api/orders/list?marketplace=manual&period=all')
  const external_id = list.items.find(({ shop_id }: { shop_id: number }) => shop_id === 1).order_id
  const order = { external_id, items: [{ name: 'Чашка', qty: 1, price: 150 }] }
  const { body: first } = await askAsStranger('POST /api/external/orders', order, headers)
  expect(first).toEqual({ ok: true, order_id: expect.any(Number), total: 150 })
  const again = await askAsStranger('POST /api/external/orders', order, headers)
  expect(again.body).toEqual({ ok: true, duplicate: true, order_id: first.order_id })

  // By its id the next order made by hand would be called as the site has called this one.
  const number = String(first.order_id + 2)
  await askAsStranger('POST /api/external/orders', { ...order, external_id: number }, headers)
  const { body: byHand } = await owner('POST /api/manual/orders', { shop_id: 1, items: [{ sku: 'TK-450', qty: 1 }] })
  expect((await owner(`GET /api/orders/${byHand.id}`)).body.order_id).not.toBe(number)
})

test("a site's order without prices costs what the site is told that the goods cost", async () => {
  const headers = { 'x-api-key': (await owner('POST /api/shops/1/api-key')).body.api_key }
  const { body: stock } = await askAsStranger('GET /api/external/stock?sku=TK-450', undefined, headers)
  const order = { external_id: 'web-unpriced', items: [{ sku: 'TK-450', qty: 2 }] }
  const { body } = await askAsStranger('POST /api/external/orders', order, headers)
  expect(body.total).toBe(2 * stock.items[0].price)
})

test.each([
  ['Нова Пошта', 'Передоплата', { fulfill_shop_id: null, payment_status: 'unpaid' }],
  ['Укрпошта', 'Передоплата + накладений платіж', { fulfill_shop_id: 2, payment_status: '' }],
])("a site's order by %s, %s, goes the way of its carrier and payment", async (delivery, payment, expected) => {
  const headers = { 'x-api-key': (await owner('POST /api/shops/1/api-key')).body.api_key }
  for (const { id } of (await owner('GET /api/order-fop-rules')).body.items)
    await owner(`DELETE /api/order-fop-rules/${id}`)
  await owner('POST /api/order-fop-rules', { marketplace: 'manual', delivery: 'ukrposhta', shop_id: 2 })
  const order = {
    external_id: `by ${delivery}`,
    items: [{ name: 'Чашка', qty: 1, price: 150 }],
    delivery_option_name: delivery,
    payment_option: payment,
  }
  const { body } = await askAsStranger('POST /api/external/orders', order, headers)
  expect((await owner(`GET /api/orders/${body.order_id}`)).body).toMatchObject(expected)
})

test('a disconnected marketplace brings no orders and gets no quantities, and begins again where it stood', async () => {
  const rozetka = async () => (await owner('GET /api/orders/list?marketplace=rozetka&period=all')).body.total as number
  const sync = async () => {
    await owner('POST /api/sync/rozetka/all')
    clock.setAhead(clock.ahead() + 11_000)
    return rozetka()
  }
  const toldOf = async (qty: number) =>
    (await owner('POST /api/master-stock/set', { sku: 'TK-450', qty })).body.listings_pushed_rozetka
  const known = await rozetka()
  expect(await toldOf(8)).toBe(1)
  await owner('PATCH /api/shops/1', { rozetka_api_token: '' })
  expect(await sync()).toBe(known)
  expect(await toldOf(7)).toBe(0)
  await owner('PATCH /api/shops/1', { rozetka_api_token: WORKING_KEYS.rozetka_api_token })
  expect(await sync()).toBeGreaterThan(known)
})

test('new orders of a marketplace come at the prices that its cards have now', async () => {
  const before = clock.now().toISOString()
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    for (const card of store.listing.all()) store.listing.put({ ...card, price: 12_345, discount: null })
  })
  await owner('POST /api/sync/all')
  clock.setAhead(clock.ahead() + 11_000)
  await owner('GET /api/sync/state')
  const prices = records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const came = store.order.all().filter(({ date_created }) => date_created > before)
    return came.flatMap((order) => order.lines.flatMap((line) => (soldCard(store, order, line) ? line.price : [])))
  })
  expect(new Set(prices)).toEqual(new Set([12_345]))
})

test('a marketplace that moves to another ФОП brings its goods and no past, and is never in two at once', async () => {
  const prom_api_token = 'hnatiuk-0123456789abcdef'
  const revenue = async () => (await owner('GET /api/kpi?period=365d')).body.revenue
  const connect = async (name: string) => owner('POST /api/shops', { name, prom_api_token })
  await owner('PATCH /api/shops/2', { prom_api_token })
  await owner('PATCH /api/shops/2', { prom_api_token: '', prom_password: '' })
  const cardsOf = (shop: number) =>
    records.change((open) => {
      const cards = storeOf(open, DEMO_ACCOUNTS.owner).listing.where('shop_id', shop)
      return new Map(cards.flatMap(({ marketplace, sku, price }) => (marketplace === 'prom' ? [[sku, price]] : [])))
    })
  const before = await revenue()
  const sellersOfDiscounts = async () => {
    const { items } = (await owner('GET /api/products/expired-discounts')).body as ExpiringDiscounts
    return items.map(({ shop_name }) => shop_name)
  }
  records.change((open) => {
    const { listing } = storeOf(open, DEMO_ACCOUNTS.owner)
    const discount = { type: 'amount' as const, value: 5, until: kyivDay(clock.now()) }
    for (const card of listing.where('shop_id', 2)) if (card.marketplace === 'prom') listing.put({ ...card, discount })
  })
  expect(await sellersOfDiscounts()).not.toContain('ФОП Гнатюк А. М.')
  inStore((store, at) => {
    const card = store.listing.where('shop_id', 2).find(({ marketplace }) => marketplace === 'prom') ?? expect.fail()
    changeRivalry(store, card, { watched_since: at })
  })
  // Prom hears of the orders that the former ФОП still has to send.
  const isOnItsWay = ({ marketplace, parcel }: OrderFacts) =>
    marketplace === 'prom' && parcel?.category === 'in_transit'
  const sent = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.where('shop_id', 2).find(isOnItsWay))
  const untold = async () => (await owner(`GET /api/orders/${sent?.id}`)).body.ttn_untold
  expect(await untold()).toBe('Prom не підключено')
  const { id } = (await connect('ФОП Новий')).body.shop
  expect(await untold()).toBeNull()
  expect((await connect('ФОП Ще один')).body.detail).toContain('«ФОП Новий»: спершу відключіть його там')

  const ahead = clock.ahead()
  for (const seconds of [20, 90]) {
    clock.setAhead(ahead + seconds * 1_000)
    await owner('GET /api/sync/state')
  }
  const { items } = (await owner('GET /api/master-stock?page_size=200')).body as { items: MasterStockRecord[] }
  expect(items.some(({ variations }) => variations.some(({ shop_id }) => shop_id === id))).toBe(true)
  expect(await revenue()).toBe(before)
  expect([...cardsOf(id)]).toEqual(expect.arrayContaining([...cardsOf(2)]))
  expect(await sellersOfDiscounts()).toContain('ФОП Новий')
  const watched = inStore((store) => store.rivalry.all().flatMap(({ id, watched_since }) => (watched_since ? id : [])))
  expect(watched).toContainEqual(expect.stringMatching(`^${id}:prom:`))
  expect(watched).not.toContainEqual(expect.stringMatching('^2:prom:'))

  // What is ordered there from now on is the new one's.
  const hasSold = () =>
    records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.where('shop_id', id).length > 0)
  for (let syncs = 0; syncs < 60 && !hasSold(); syncs++) {
    await owner('POST /api/sync/all')
    clock.setAhead(clock.ahead() + 11_000)
    await owner('GET /api/sync/state')
  }
  clock.setAhead(ahead)
  expect(hasSold()).toBe(true)
  await owner(`DELETE /api/shops/${id}`)
})

test('the second marketplace brings the question how to count, whichever ФОП it is connected at', async () => {
  const connect = async (name: string, keys: object) =>
    (await stranger('POST /api/shops', { name, ...keys })).body.shop.id as number
  const { prom_api_token, rozetka_api_token, epicentr_api_token } = WORKING_KEYS
  for (const [first, second] of [
    [{ prom_api_token }, { rozetka_api_token }],
    [{}, { rozetka_api_token, epicentr_api_token }],
  ] as const) {
    records.change((open) => {
      const { account } = commonOf(open)
      const newcomer = account.find('email', 'new@demo.test') ?? expect.fail()
      account.put({ ...newcomer, stock_mode_chosen: true, stock_sync_enabled: false })
    })
    const ids = [await connect('ФОП 1', first)]
    clock.setAhead(clock.ahead() + 75_000)
    ids.push(await connect('ФОП 2', second))
    const { stock_mode_chosen, stock_sync_enabled } = (await stranger('GET /api/auth/me')).body
    expect([stock_mode_chosen, stock_sync_enabled]).toEqual([false, false])
    for (const id of ids) await stranger(`DELETE /api/shops/${id}`)
  }
})

test('a first load ends with its marketplace, and what it has brought is accepted by itself', async () => {
  const { id } = (await stranger('POST /api/shops', { name: 'Перший', prom_api_token: WORKING_KEYS.prom_api_token }))
    .body.shop
  const orders = async () => (await stranger('GET /api/orders/list?period=all')).body
  const pass = (seconds: number) => clock.setAhead(clock.ahead() + seconds * 1_000)
  await stranger(`PATCH /api/shops/${id}/automation/auto-accept`, { enabled: true, minutes: 5 })
  pass(20)
  await orders()
  await stranger(`PATCH /api/shops/${id}`, { prom_api_token: '' })
  const { total } = await orders()
  pass(90)
  expect((await orders()).total).toBe(total)
  expect((await stranger('GET /api/sync/state')).body.is_syncing).toBe(false)
  await stranger(`PATCH /api/shops/${id}`, { prom_api_token: WORKING_KEYS.prom_api_token })
  const isNew = ({ status }: OrderRecord) => status === 'pending'
  expect((await orders()).items.filter(isNew).length).toBeGreaterThan(0)
  pass(400)
  expect((await orders()).items.filter(isNew)).toEqual([])
  await stranger(`DELETE /api/shops/${id}`)
})

test('a marketplace sells nothing that its card says is gone', async () => {
  const soldFromCards = () =>
    inStore((store) => store.order.all().filter((one) => one.lines.every((line) => soldCard(store, one, line))).length)
  inStore((store) => {
    for (const row of store.stock.all()) store.stock.put({ ...row, qty: 0 })
    for (const card of store.listing.all()) store.listing.put({ ...card, qty: 0 })
  })
  const before = soldFromCards()
  // The test before has put the clock back: a new synchronisation begins after the last one.
  for (const minutes of [20, 1]) {
    clock.setAhead(clock.ahead() + minutes * 60_000)
    await owner('POST /api/sync/all')
  }
  expect(soldFromCards()).toBe(before)
})

test('a second cabinet with a usual weight of its own still sends from where its ФОП does', async () => {
  const { id } = (await owner('POST /api/shops', { name: 'Легкі товари', same_fop_as: 1 })).body.shop
  const settingsOf = async (shop: number) => (await owner(`GET /api/np/settings?shop_id=${shop}`)).body
  const save = (shop: number, settings: object) => owner(`POST /api/np/settings?shop_id=${shop}`, settings)
  await save(id, { ...(await settingsOf(id)), default_weight: '0.3' })
  const moved = { sender_city_name: 'Біла Церква', default_weight: '5' }
  await save(1, { ...(await settingsOf(1)), ...moved })
  expect(await settingsOf(id)).toMatchObject({ ...moved, default_weight: '0.3' })
  // Once it sends from elsewhere, it stays there.
  await save(id, { ...(await settingsOf(id)), sender_city_name: 'Київ' })
  await save(1, { ...(await settingsOf(1)), sender_contact_name: 'Бондар Ігор' })
  expect((await settingsOf(id)).sender_contact_name).not.toBe('Бондар Ігор')
})

test('droppers, and saved receivers, follow a ФОП to his new account, and others are left as they are', async () => {
  const known = inStore((store) => store.dropperLink.all().map(({ id, pay_iban }) => ({ id, pay_iban })))
  const iban = known.find(({ pay_iban }) => pay_iban)?.pay_iban
  const next = 'UA223052990000026001234567890'
  const saved = { name: 'Олена', code: '3184710691', purpose: '' }
  const other = 'UA743052990000026007233566777'
  for (const one of [iban, other]) await owner('POST /api/me/iban-templates', { ...saved, iban: one })
  await owner('PATCH /api/shops/1', { iban })
  await owner('PATCH /api/shops/1', { iban: next })
  const ibans = (await owner('GET /api/me/iban-templates')).body.items.map((one: { iban: string }) => one.iban)
  expect(ibans.slice(-2)).toEqual([next, other])
  const follows = ({ id, pay_iban }: (typeof known)[number]) => ({ id, pay_iban: pay_iban === iban ? next : pay_iban })
  expect(inStore((store) => store.dropperLink.all())).toMatchObject(known.map(follows))
})
