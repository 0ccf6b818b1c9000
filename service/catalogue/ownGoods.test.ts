import { readSheet } from 'read-excel-file/node'
import { expect, test } from 'vitest'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { carrierOf } from '@/core/vocab/carriers'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { commonOf } from '../core/facts'
import { sumOf } from '../core/money'
import { newSession } from '../core/sessions'
import { changeStatus } from '../orders/orderFacts'
import { cardsOf } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { startTestService } from '../testService'
import { proposePairs } from './skuPairs'

const { app, records, askAs, askAsStranger, addMember, inStore } = startTestService()
const owner = askAs('owner')
const qtyOf = (...skus: string[]) => inStore((store) => skus.map((sku) => store.stock.get(sku)?.qty))
const orderOf = (id: number) => inStore((store) => store.order.get(id))
const setStatus = (id: number, status: string) =>
  inStore((store) => store.order.where('id', id).map((order) => changeStatus(store, order, status, order.date_created)))
const cancel = (id: number) => setStatus(id, 'canceled')

const PRODUCTS = '/api/manual/products'
const productOf = async (id: number, ask = owner): Promise<ManualProductRecord> =>
  (await ask(`GET ${PRODUCTS}`)).body.items.find((one: ManualProductRecord) => one.id === id)
const addProduct = async (body: object) =>
  productOf((await owner(`POST ${PRODUCTS}`, { name_uk: 'Сумка', price: 500, ...body })).body.id)
const change = (product: ManualProductRecord, changes: object, ask = owner) =>
  ask(`PATCH ${PRODUCTS}/${product.id}`, { ...product, ...changes })
const sell = async (sku: string, qty: number, more = {}): Promise<number> =>
  (await owner('POST /api/manual/orders', { items: [{ sku, qty, price: 100 }], ...more })).body.id

/** The product is gone; pieces of it that turn up later are counted without one. */
async function deleteLeaving(id: number, sku: string, qty: number) {
  await owner(`DELETE ${PRODUCTS}/${id}`)
  await owner('POST /api/master-stock/set', { sku, qty })
}

const sizesOf = (sku: string, ...counts: number[]) =>
  counts.map((qty, place) => ({ size: `${36 + place}`, sku: `${sku}-${36 + place}`, qty, price: null }))

test('a product keeps its id and counts its pieces once through a new article and sizes', async () => {
  const product = await addProduct({ sku: 'BAG', qty: 5 })
  await sell('BAG', 1)
  await change(await productOf(product.id), { sku: 'BAG-2' })
  expect(qtyOf('BAG', 'BAG-2')).toEqual([0, 4])
  const variations = [
    { size: 'S', sku: 'BAG-S', qty: 1, price: null },
    { size: 'M', sku: 'BAG-M', qty: 2, price: 550 },
    // As much as the product itself, but its own.
    { size: 'L', sku: 'BAG-L', qty: 1, price: 500 },
  ]
  await change(product, { variations })
  expect(await productOf(product.id)).toMatchObject({ qty: 4, variations })
  expect(qtyOf('BAG-2', 'BAG-S', 'BAG-M', 'BAG-L')).toEqual([undefined, 1, 2, 1])
  expect((await owner(`POST ${PRODUCTS}`, { name_uk: 'Інша', sku: 'bag-s' })).status).toBe(409)
})

test('goods that were here before their marketplace take category and weight from its first card, and keep their own', async () => {
  await addProduct({ sku: 'BEFORE-PROM', qty: 5 })
  const card = { shop_id: 1, marketplace: 'prom', sku: 'BEFORE-PROM', name: 'Худі', price: 500, qty: 5 }
  const known = { category: 'Одяг', weight_kg: 0.4 }
  for (const [place, goods] of [known, { category: 'Інше', weight_kg: 9 }].entries())
    inStore((store, at) => addCard(store, { ...card, shop_id: place + 1 }, at, goods))
  expect(inStore((store) => store.stock.get('BEFORE-PROM'))).toMatchObject(known)
})

test.each([0, 2, -1])("a product's pieces, also those of its sizes, come to %d that others have left", async (left) => {
  const articles = ['COAT', 'CAPE'].map((name) => `${name}${left}`)
  for (const sku of articles) {
    const old = await addProduct({ sku, qty: 3 })
    await sell(sku, 3 - left)
    await deleteLeaving(old.id, sku, left)
  }
  const [COAT, CAPE] = articles
  const coat = await addProduct({ sku: `${COAT}-2`, qty: 5, cost_price: 70 })
  await change(coat, { sku: COAT })
  expect(await productOf(coat.id)).toMatchObject({ qty: 5 + left, cost_price: 70 })
  const variations = ['S', 'M'].map((size) => ({ size, sku: `${COAT}-${size}`, qty: 2 }))
  await change(await productOf(coat.id), { variations })
  await change(await productOf(coat.id), { sku: CAPE, variations: [] })
  expect(await productOf(coat.id)).toMatchObject({ sku: CAPE, qty: 4 + left })
})

test('pieces that lie under a new article keep their cost, and get none that a marketplace goes on selling', async () => {
  const old = await addProduct({ sku: 'TIN', qty: 3, cost_price: 40 })
  await sell('TIN', 1)
  await deleteLeaving(old.id, 'TIN', 2)
  const before = qtyOf('PZL-UA')
  const puzzle = await addProduct({ sku: 'PZL-UA' })
  await change(await productOf(puzzle.id), { sku: 'TIN' })
  expect([qtyOf('PZL-UA'), qtyOf('TIN')]).toEqual([before, [2]])
  await deleteLeaving(puzzle.id, 'TIN', 2)
  const box = await addProduct({ sku: 'TIN-2', qty: 1 })
  await change(box, { sku: 'TIN' })
  expect(await productOf(box.id)).toMatchObject({ qty: 3, cost_price: 40 })

  const sizes = ['PZL-UA', 'TIN-M'].map((sku, place) => ({ size: `${place}`, sku, qty: place * 2 }))
  const sized = await addProduct({ variations: sizes })
  await change(sized, { sku: 'TIN-ALL', variations: [] })
  expect([qtyOf('PZL-UA'), qtyOf('TIN-ALL')]).toEqual([before, [2]])
  await owner(`DELETE ${PRODUCTS}/${sized.id}`)
})

test('sizes that are given up leave their orders and costs to the product, and have them again when they return', async () => {
  const variations = ['S', 'M'].map((size) => ({ size, sku: `GOWN-${size}`, qty: 2, cost_price: 50 }))
  const gown = await addProduct({ variations })
  await owner('POST /api/master-stock/seed-batches', { sku: 'GOWN-S', batches: [{ qty: 2, unit_cost: 70 }] })
  const [first, second] = [await sell('GOWN-S', 1), await sell('GOWN-S', 1)]
  const third = await sell('GOWN-M', 3)
  await change(await productOf(gown.id), { sku: 'GOWN', variations: [] })
  expect(qtyOf('GOWN')).toEqual([-1])
  setStatus(third, 'delivered')
  expect((await owner(`GET /api/orders/${third}`)).body.economics.cogs).toBe(150)
  cancel(first)
  expect(qtyOf('GOWN', 'GOWN-S')).toEqual([0, 0])
  await owner('POST /api/master-stock/set', { sku: 'GOWN', qty: 1 })
  await change(await productOf(gown.id), { variations })
  cancel(second)
  expect(qtyOf('GOWN', 'GOWN-S', 'GOWN-M')).toEqual([0, 3, 2])
})

test("a product that gives up its sizes under a marketplace's article leaves that stock alone, unless it is typed", async () => {
  const sku = 'PZL-UA'
  const before = qtyOf(sku)
  const sizes = { variations: ['S', 'M'].map((size) => ({ size, sku: `PZL-${size}`, qty: 2 })) }
  const puzzle = await addProduct(sizes)
  await change(await productOf(puzzle.id), { sku, variations: [] })
  expect([before, qtyOf(sku)]).toEqual([[expect.any(Number)], before])
  await change(await productOf(puzzle.id), sizes)
  await change(await productOf(puzzle.id), { sku, variations: [], qty: 6 })
  expect(qtyOf(sku)).toEqual([6])
  await deleteLeaving(puzzle.id, 'TIN', 2)
})

test('a new article takes along batches, weight, barcode, goods on the way and kits; a new cost is kept', async () => {
  const lamp = await addProduct({ sku: 'LAMP', qty: 0 })
  const lines = [{ sku: 'LAMP', qty: 4, unit_cost: 70 }]
  await owner('POST /api/accounting/receipts', { supplier_name: 'Тест', doc_date: '2025-01-01', lines })
  const sold = await sell('LAMP', 1)
  await owner('PUT /api/product-dims', { sku: 'LAMP', weight_kg: 1.5 })
  await owner('POST /api/scan/link', { sku: 'LAMP', code: '4820000001234' })
  await owner('POST /api/incoming', { sku: 'LAMP', qty: 5 })
  await owner('POST /api/product-kits', { sku: 'LAMPS', components: [{ sku: 'LAMP', qty: 2 }] })
  await change(await productOf(lamp.id), { sku: 'LAMP-2' })
  cancel(sold)
  expect((await owner('GET /api/batches?sku=LAMP-2')).body).toMatchObject([{ qty_remaining: 4, unit_cost: 70 }])
  const receipt = (await owner('GET /api/accounting/receipts')).body.items.find(
    ({ sum }: { sum: number }) => sum === 280,
  )
  expect((await owner(`GET /api/accounting/receipts/${receipt.id}`)).body.items).toMatchObject([{ qty: 4, sold: 0 }])
  expect((await owner('GET /api/product-dims?sku=LAMP-2')).body.weight_kg).toBe(1.5)
  expect((await owner('GET /api/scan/resolve?code=4820000001234')).body.sku).toBe('LAMP-2')
  const [incoming] = (await owner('GET /api/incoming')).body
  await owner(`POST /api/incoming/${incoming.id}/receive`, { qty: 5 })
  expect(qtyOf('LAMP', 'LAMP-2', 'LAMPS')).toEqual([0, 9, 4])
  await change(await productOf(lamp.id), { sku: 'LAMP-3', cost_price: 80, qty: 8 })
  expect(await productOf(lamp.id)).toMatchObject({ sku: 'LAMP-3', cost_price: 80, qty: 8 })
  await change(await productOf(lamp.id), { sku: 'LAMP' })
  expect(qtyOf('LAMP', 'LAMP-2', 'LAMP-3', 'LAMPS')).toEqual([8, 0, 0, 4])
  expect(await productOf(lamp.id)).toMatchObject({ sku: 'LAMP', cost_price: 80 })
})

test('other goods under an old article get nothing of the earlier ones', async () => {
  const jar = await addProduct({ sku: 'JAR', qty: 5 })
  const sold = await sell('JAR', 2)
  await owner('PUT /api/product-dims', { sku: 'JAR', ttn_name: 'Банка' })
  await owner('POST /api/scan/link', { sku: 'JAR', code: '4820000005678' })
  await owner('POST /api/product-kits', { sku: 'JARS', components: [{ sku: 'JAR', qty: 2 }] })
  const soldKit = await sell('JARS', 1)
  const priceList = { name: 'Дропер', sku_list: ['JAR'], prices: { jar: 40 } }
  const { token } = (await owner('POST /api/dropper-links', priceList)).body
  await change(await productOf(jar.id), { sku: 'JAR-2' })
  await owner('POST /api/scan/intake', { items: [{ sku: 'JAR', qty: 1 }] })
  await change(await productOf(jar.id), { sku: 'JAR-3' })
  for (const sku of ['JAR', 'JAR-2']) await addProduct({ name_uk: 'Тарілка', sku, qty: 7 })
  cancel(sold)
  cancel(soldKit)
  expect(qtyOf('JAR', 'JAR-2', 'JAR-3', 'JARS')).toEqual([7, 7, 6, 3])
  expect((await owner('GET /api/scan/resolve?code=4820000005678')).body.sku).toBe('JAR-3')
  expect((await owner('GET /api/product-dims?sku=JAR')).body.ttn_name).toBeNull()
  expect((await owner('GET /api/master-stock?search=JAR-2')).body.items).toMatchObject([{ name: 'Тарілка' }])
  expect((await askAsStranger(`GET /api/drop/${token}`)).body.items).toMatchObject([{ sku: 'JAR-3', price: 40 }])
})

test('recipes, purchases and advertisements keep their goods when others take the old article', async () => {
  const photo = { images: ['/wax.jpg'] }
  const wax = await addProduct({ sku: 'WAX', qty: 5, ...photo })
  const advertise = async (product_id: number): Promise<number> =>
    (await owner('POST /api/ads/projects', { product_marketplace: 'manual', product_id })).body.id
  const project = await advertise(wax.id)
  const lines = [{ sku: 'WAX', qty: 3, unit_cost: 70 }]
  await owner('POST /api/accounting/receipts', { supplier_name: 'Пасіка', doc_date: '2025-01-01', lines })
  const costs = { labor_cost: 0, overhead_cost: 0 }
  const run = { output_qty: 1, shelf_life_days: 0, min_stock: 0, items: [{ component_sku: 'WAX', qty_per: 2 }] }
  const recipe = (await owner('PUT /api/production/boms', { finished_sku: 'WAX-CANDLE', ...costs, ...run })).body
  const planned = { finished_sku: 'WAX-CANDLE', qty: 1, bom_id: recipe.id }
  const order = (await owner('POST /api/production/orders', planned)).body

  await change(await productOf(wax.id), { sku: 'WAX-2' })
  const other = await addProduct({ name_uk: 'Тарілка', sku: 'WAX', qty: 7, ...photo })
  expect(await advertise(wax.id)).toBe(project)
  expect(await advertise(other.id)).not.toBe(project)
  const receipts = (await owner('GET /api/accounting/receipts')).body.items
  const { id } = receipts.find(({ sum }: { sum: number }) => sum === 210)
  expect((await owner(`POST /api/accounting/receipts/${id}/cancel`)).status).toBe(200)
  await owner(`POST /api/production/orders/${order.id}/complete`, {})
  expect(qtyOf('WAX', 'WAX-2', 'WAX-CANDLE')).toEqual([7, 3, 1])
})

test('a new article takes along what is owed to orders, so goods that arrive are theirs', async () => {
  const mug = await addProduct({ sku: 'MUG', qty: 1 })
  const sold = await sell('MUG', 3)
  await owner('POST /api/incoming', { sku: 'MUG', qty: 10 })
  await change(await productOf(mug.id), { sku: 'MUG-2' })
  const [incoming] = (await owner('GET /api/incoming')).body
  await owner(`POST /api/incoming/${incoming.id}/receive`, { qty: 10 })
  expect(qtyOf('MUG', 'MUG-2')).toEqual([0, 8])
  cancel(sold)
  expect(qtyOf('MUG', 'MUG-2')).toEqual([0, 11])
})

test('goods that have come, or were made a set, before they got a product are called like it', async () => {
  await owner('POST /api/incoming', { sku: 'SCARF', qty: 3 })
  const incoming = (await owner('GET /api/incoming')).body.find(({ sku }: { sku: string }) => sku === 'SCARF')
  await owner(`POST /api/incoming/${incoming.id}/receive`, { qty: 3 })
  await owner('POST /api/product-kits', { sku: 'SCARVES', components: [{ sku: 'SCARF', qty: 2 }] })
  for (const [sku, name_uk] of [
    ['SCARF', 'Шарф'],
    ['SCARVES', 'Два шарфи'],
  ] as const) {
    await addProduct({ sku, name_uk, qty: null })
    const { items } = (await owner(`GET /api/master-stock?search=${encodeURIComponent(name_uk)}`)).body
    expect(items).toContainEqual(expect.objectContaining({ sku, name: name_uk }))
  }
})

test('pieces that are entered for goods which nobody has counted are counted from now on', async () => {
  const card = { shop_id: 1, marketplace: 'prom', sku: 'NO-COUNT', name: 'Ваза', price: 90, qty: null }
  inStore((store, at) => addCard(store, card, at))
  const { id } = await addProduct({ sku: 'NO-COUNT', qty: 7 })
  await sell('NO-COUNT', 2)
  expect([(await productOf(id)).qty, ...qtyOf('NO-COUNT')]).toEqual([5, 5])
})

test('a kit keeps its article: under another it would have pieces that nobody has', async () => {
  await addProduct({ sku: 'SPOON', qty: 6 })
  const spoons = await addProduct({ sku: 'SPOONS', qty: 0 })
  await owner('POST /api/product-kits', { sku: 'SPOONS', components: [{ sku: 'SPOON', qty: 6 }] })
  expect((await change(await productOf(spoons.id), { sku: 'SPOONS-6' })).status).toBe(409)
  expect(qtyOf('SPOONS', 'SPOONS-6')).toEqual([1, undefined])
})

test("a product under a marketplace's article leaves that stock and its cost alone, also when it goes", async () => {
  const { qty, cost_price } = inStore((store) => store.stock.get('PZL-UA')) ?? {}
  // The first and the last letter are Cyrillic.
  const puzzle = await addProduct({ sku: 'рzl-uа', qty: 0, cost_price: null })
  expect(puzzle).toMatchObject({ qty, cost_price, is_on_marketplaces: true })
  await change(puzzle, { sku: 'PZL-GONE' })
  expect(qtyOf('PZL-UA', 'PZL-GONE')).toEqual([qty, 0])
})

test('goods that get sizes keep their cost where a size has none of its own, and cost as much together again', async () => {
  const cap = await addProduct({ sku: 'CAP', qty: 4, cost_price: 150 })
  const variations = [
    { size: 'S', sku: 'CAP-S', qty: 3 },
    { size: 'M', sku: 'CAP-M', qty: 1, cost_price: 170 },
  ]
  await change(cap, { variations })
  expect((await productOf(cap.id)).variations.map(({ cost_price }) => cost_price)).toEqual([150, 170])
  await change(await productOf(cap.id), { variations: [] })
  expect(await productOf(cap.id)).toMatchObject({ qty: 4, cost_price: 155 })
})

test('a member who sees no costs gets none and erases none', async () => {
  addMember('clerk', { sections: ['catalog'], actions: ['stock_edit'], hidden_fields: ['cogs'] })
  const { id } = await addProduct({ sku: 'BELT', cost_price: 210 })
  const seen = await productOf(id, askAs('clerk'))
  expect(seen.cost_price).toBeNull()
  await change(seen, { qty: 2 }, askAs('clerk'))
  expect(await productOf(id)).toMatchObject({ qty: 2, cost_price: 210 })
  expect((await change(seen, { price: 1 }, askAs('clerk'))).status).toBe(403)
})

test('whoever buys more over the counter than was counted has them all: nothing is owed to him', async () => {
  await addProduct({ sku: 'FOUND', qty: 5 })
  const sold = await sell('FOUND', 8, { instant: true })
  expect(qtyOf('FOUND')).toEqual([0])
  await owner('POST /api/scan/intake', { items: [{ sku: 'FOUND', qty: 10 }] })
  cancel(sold)
  expect(qtyOf('FOUND')).toEqual([15])
})

test.each([
  [{ payment_option: 'Передоплата' }, { payment_status: 'paid', status: 'pending' }],
  [{ prepaid: 50 }, { prepaid: 50, payment_status: '' }],
  [
    { instant: true, customer: { phone: '+380' } },
    { status: 'delivered', phone: '' },
  ],
  [
    { instant: true, pos: true, discount: 30.005 },
    { marketplace: 'pos', amount_total: 170, lines: [{ price: 100 }] },
  ],
])('an order sent with %j', async (sent, kept) => {
  expect(orderOf(await sell('DIM-FTB-M', 2, sent))).toMatchObject(kept)
})

test('goods without an article are sold at the counter, by their name and by a barcode', async () => {
  const soap = await addProduct({ name_uk: 'Мило ручної роботи', sku: null, qty: 5 })
  const find = async (q: string) =>
    (await owner(`GET /api/master-stock/sellable?limit=5&q=${encodeURIComponent(q)}`)).body.items
  const [found] = await find('мило руч')
  expect(found).toMatchObject({ name: 'Мило ручної роботи', price: 500, qty: 5 })
  await owner('POST /api/scan/link', { sku: found.sku, code: '4820000007771' })
  expect(await find('4820000007771')).toEqual([found])
  expect(await find(found.sku.slice(-8))).toEqual([])
  await sell(found.sku, 2, { pos: true, instant: true })
  expect((await productOf(soap.id)).qty).toBe(3)
})

test('a sale that names no shop belongs to the one whose goods they are', async () => {
  const { id, shop_id } = await addProduct({ sku: 'SCARF', qty: 1, shop_id: 3 })
  const items = [
    { sku: 'DIM-FTB-M', qty: 1 },
    { product_id: id, qty: 1 },
  ]
  expect([shop_id, orderOf(await sell('', 1, { items }))?.shop_id]).toEqual([3, 3])
  const listedBy = (shop: number) => inStore(({ listing }) => listing.where('shop_id', shop).map(({ sku }) => sku))
  const sku = listedBy(2).find((one) => !listedBy(1).includes(one)) ?? ''
  expect(orderOf(await sell(sku, 1))?.shop_id).toBe(2)
})

test("a kit sells as its components; cancelled, it returns what it took, and taken up again it is today's", async () => {
  for (const [sku, qty] of [
    ['TROUSERS', 7],
    ['JACKET', 3],
    ['VEST', 9],
  ] as const)
    await addProduct({ sku, qty, cost_price: 100 })
  const suit = (other: string) => ({
    sku: 'SUIT',
    components: [
      { sku: 'trousers', qty: 2 },
      { sku: other, qty: 1 },
    ],
  })
  expect((await owner('POST /api/product-kits', suit('JACKET'))).body.synced).toEqual({ old_qty: 0, new_qty: 3 })
  const id = await sell('SUIT', 2)
  expect(qtyOf('SUIT', 'TROUSERS', 'JACKET')).toEqual([1, 3, 1])
  expect((await owner(`GET /api/orders/${id}`)).body.economics.cogs).toBe(600)
  await owner('PUT /api/product-kits', suit('VEST'))
  cancel(id)
  expect(qtyOf('SUIT', 'TROUSERS', 'JACKET', 'VEST')).toEqual([3, 7, 3, 9])
  setStatus(id, 'pending')
  expect(qtyOf('SUIT', 'TROUSERS', 'JACKET', 'VEST')).toEqual([1, 3, 3, 7])
  for (const [sku, part] of [
    ['BIG', 'SUIT'],
    ['VEST', 'JACKET'],
  ])
    expect((await owner('POST /api/product-kits', { sku, components: [{ sku: part, qty: 1 }] })).status).toBe(400)
})

test('a kit has no pieces of its own: none are set by hand, summed or lost with a component', async () => {
  const part = await addProduct({ sku: 'CUP', qty: 6, cost_price: 10 })
  await addProduct({ sku: 'CUPS', cost_price: 20 })
  const sums = async () => [
    (await owner('GET /api/master-stock')).body.totals,
    (await owner('GET /api/stock/value?marketplace=all')).body,
  ]
  const before = await sums()
  await owner('POST /api/product-kits', { sku: 'CUPS', components: [{ sku: 'CUP', qty: 2 }] })
  expect(await sums()).toEqual(before)
  expect((await owner('POST /api/master-stock/set', { sku: 'CUPS', qty: 50 })).status).toBe(409)
  await owner(`DELETE ${PRODUCTS}/${part.id}`)
  await sell('CUPS', 1)
  expect(qtyOf('CUPS', 'CUP')).toEqual([2, 4])
  await owner('DELETE /api/product-kits?sku=CUPS')
  expect(qtyOf('CUPS', 'CUP')).toEqual([0, 4])
})

test('who may not change quantities cannot drop them with an article or a product either', async () => {
  addMember('editor', { sections: ['catalog'], actions: [], hidden_fields: [] })
  const product = await addProduct({ sku: 'HAT', qty: 3 })
  expect((await change(product, { sku: 'HAT-2', qty: 0 }, askAs('editor'))).status).toBe(403)
  expect((await askAs('editor')(`DELETE ${PRODUCTS}/${product.id}`)).status).toBe(403)
  expect(qtyOf('HAT')).toEqual([3])
})

test("a hidden product is not moved, and comes back with the least of its cards' quantities", async () => {
  const before = qtyOf('YGA-6')
  await owner('POST /api/products/selection', { exclude: ['YGA-6'] })
  await sell('YGA-6', 1)
  expect(qtyOf('YGA-6')).toEqual(before)
  expect((await owner('GET /api/master-stock?search=YGA-6')).body.total).toBe(0)
  inStore((store) => cardsOf(store, 'YGA-6').map((card, place) => store.listing.put({ ...card, qty: 2 + place })))
  await owner('POST /api/products/selection', { include: ['YGA-6'] })
  expect(qtyOf('YGA-6')).toEqual([2])
})

test('a product that is deleted, or loses a size, takes its pieces along; those of a gift set stay for it', async () => {
  const variations = sizesOf('SET', 3, 3, 3)
  const { id } = await addProduct({ name_uk: 'Чашка', variations })
  for (const { sku } of variations) await sell(sku, 1)
  await addProduct({ name_uk: 'Набір', sku: 'SET-BOX', qty: 0 })
  await owner('POST /api/product-kits', { sku: 'SET-BOX', components: [{ sku: 'SET-36', qty: 1 }] })
  await change(await productOf(id), { variations: (await productOf(id)).variations.slice(0, 2) })
  expect(qtyOf('SET-36', 'SET-37', 'SET-38', 'SET-BOX')).toEqual([2, 2, 0, 2])
  await owner(`DELETE ${PRODUCTS}/${id}`)
  expect(qtyOf('SET-36', 'SET-37', 'SET-38', 'SET-BOX')).toEqual([2, 0, 0, 2])
  expect((await owner('GET /api/master-stock/SET-37/ledger')).text).toContain('артикул прибрано з товару')
})

test('a deleted product is gone from the stock, not from its history', async () => {
  const { id } = await addProduct({ name_uk: 'Сарафан', sku: 'SUNDRESS', qty: 3 })
  await sell('SUNDRESS', 1)
  await owner(`DELETE ${PRODUCTS}/${id}`)
  const isListed = async () => (await owner('GET /api/master-stock?search=SUNDRESS')).body.total === 1
  expect(await isListed()).toBe(false)
  expect((await owner('GET /api/stock/low?window_days=30&days_threshold=30')).text).not.toContain('SUNDRESS')
  expect((await owner('GET /api/accounting/turnover?from=2020-01-01&to=2090-01-01&q=SUNDRESS')).body.rows).toHaveLength(
    1,
  )
  await addProduct({ name_uk: 'Сарафан', sku: 'SUNDRESS', qty: 0 })
  expect(await isListed()).toBe(true)
})

test('goods that are brought on order can be ordered and advertised while none is there', async () => {
  const { id } = await addProduct({
    name_uk: 'Плед на замовлення',
    sku: 'PLAID-ORDER',
    qty: 0,
    images: ['/plaid.webp'],
  })
  const order = { customer: { phone: '0671112233' }, items: [{ product_id: id, qty: 2 }] }
  const send = async () => (await askAsStranger('POST /api/storefront/dim-kovalchuk/order', order)).status
  const advertise = async () =>
    (await owner('POST /api/ads/projects', { product_marketplace: 'manual', product_id: id })).status
  expect([await send(), await advertise()]).toEqual([409, 400])
  await owner('POST /api/products/on-order', { sku: 'PLAID-ORDER', on: true })
  expect([await send(), await advertise()]).toEqual([200, 200])
})

test('the storefront leaves out a size without a price, not its model', async () => {
  const variations = ['S', 'M'].map((size) => ({
    size,
    sku: `SHORTS-${size}`,
    qty: 3,
    price: size === 'S' ? 650 : null,
  }))
  const { id } = await addProduct({ name_uk: 'Шорти', price: null, variations })
  const { items } = (await askAsStranger('GET /api/storefront/dim-kovalchuk')).body
  const shown = items.find((item: { id: number }) => item.id === id)
  expect(shown).toMatchObject({ qty: 3, variations: [{ sku: 'SHORTS-S', price: 650 }] })
  const order = { customer: { phone: '0671112233' }, items: [{ product_id: id, variation_sku: 'SHORTS-M', qty: 1 }] }
  expect((await askAsStranger('POST /api/storefront/dim-kovalchuk/order', order)).status).toBe(409)
  await owner(`DELETE ${PRODUCTS}/${id}`)
})

test('the storefront shows no cost, takes no price from the buyer and sells the last piece once', async () => {
  const { id } = await addProduct({ name_uk: 'Остання ваза', sku: 'VASE', qty: 1, cost_price: 77 })
  const unpriced = await addProduct({ name_uk: 'Без ціни', sku: 'UNPRICED', qty: 3, price: null })
  const shown = (await askAsStranger('GET /api/storefront/DIM-kovalchuk')).text
  expect(shown).not.toMatch(/cost|Без ціни/)
  const item = { product_id: id, qty: 1, price: 1 }
  const order = (...items: object[]) =>
    askAsStranger('POST /api/storefront/dim-kovalchuk/order', {
      customer: { first_name: 'Олена Ткач', phone: '0671112233' },
      address: 'Львів, відділення №3',
      items,
    })
  for (const items of [[item, item], [{ product_id: unpriced.id, qty: 1 }]])
    expect((await order(...items)).status).toBe(409)
  const { pay_url } = (await order(item)).body
  const made = inStore((store) => store.order.where('delivery_address', 'Львів, відділення №3'))
  expect(made.map(carrierOf)).toEqual(['nova_poshta'])
  expect(made[0]).toMatchObject({ client_first_name: 'Олена', client_last_name: 'Ткач' })
  expect((await askAsStranger(`GET ${new URL(pay_url).pathname}`)).text).toContain('500,00')
  expect((await order(item)).body.detail).toContain('Остання ваза')

  const [cup, pair] = [await addProduct({ sku: 'SET-CUP', qty: 2 }), await addProduct({ sku: 'SET-PAIR' })]
  await owner('POST /api/product-kits', { sku: 'SET-PAIR', components: [{ sku: 'SET-CUP', qty: 2 }] })
  expect((await order(...[cup, pair].map((one) => ({ product_id: one.id, qty: 1 })))).status).toBe(409)
})

test('a filled form that is sent again is corrected and leads to the same payment', async () => {
  const { id } = await addProduct({ name_uk: 'Єдиний глечик', sku: 'JUG', qty: 1, price: 640 })
  const send = (first_name: string, qty = 1) =>
    askAsStranger('POST /api/storefront/dim-kovalchuk/order', {
      form_key: 'jug',
      customer: { first_name, phone: '0671119933' },
      items: [{ product_id: id, qty }],
    })
  const first = await send('Ольга Глк')
  expect(first.body.pay_url).toBeTruthy()
  expect((await send('Ольга Глек')).body).toEqual(first.body)
  expect((await send('Ольга Глек', 2)).status).toBe(409)
  const made = inStore((store) => store.order.where('phone', '+380671119933'))
  expect(made.map(({ client_last_name }) => client_last_name)).toEqual(['Глек'])
})

test('an address belongs to one shop of all accounts until it is given up', async () => {
  const take = (name: string) => askAs(name)('POST /api/manual/storefront', { slug: ' Dim Kovalchuk ' })
  expect((await take('demo')).status).toBe(409)
  await owner('DELETE /api/manual/storefront')
  expect((await take('demo')).body.slug).toBe('dim-kovalchuk')
})

test('payment keys stay stored while their fields are empty, and never come back', async () => {
  const save = (body: object) =>
    owner('POST /api/manual/payments', { provider: 'wayforpay', wfp_account: 'dim', ...body })
  expect((await save({})).status).toBe(400)
  // Chosen without its private key, nobody would take the payments any more.
  expect((await save({ shop_id: 2, provider: 'liqpay', liqpay_public_key: 'i11112222333' })).status).toBe(400)
  await save({ wfp_secret: '0123456789abcdef0123' })
  await save({ provider: null })
  expect((await owner('GET /api/manual/payments')).body).toEqual({
    provider: null,
    wfp_account: 'dim',
    mono_set: true,
    wfp_set: true,
  })
})

test('an own shop without cards leaves the provider of the other orders as it is', async () => {
  const provider = async () => (await owner('GET /api/shops')).body.shops[0].acquire_provider
  const chosen = await provider()
  expect(chosen).toBeTruthy()
  await owner('POST /api/manual/payments', { provider: '' })
  expect(await provider()).toBe(chosen)
  expect((await owner('GET /api/manual/payments')).body.provider).toBeNull()
})

test("a site's import doubles nothing, not even what has another article by now, and leaves debts and the marketplaces' stock alone", async () => {
  const before = qtyOf('ORG-KS', 'SOCK-16')
  const run = async () =>
    (await owner('POST /api/manual/import-feed', { feed_url: 'https://shop.example.com/feed.xml' })).body
  expect(await run()).toMatchObject({ imported: 15, total: 17, duplicates_count: 2, on_marketplaces: 3 })
  const [product] = (await owner(`GET ${PRODUCTS}`)).body.items
  expect((await change(product, { sku: 'RENAMED' })).status).toBe(200)
  // The site has none of these.
  await sell('SITE-1011', 2)
  expect(await run()).toMatchObject({ imported: 0, updated: 15 })
  expect(qtyOf('ORG-KS', 'SOCK-16', 'SITE-1011')).toEqual([...before, -2])
})

test('a site that names dollars brings its prices in hryvnias', async () => {
  await owner('POST /api/manual/import-feed', { feed_url: 'https://usd.example.com/feed.xml' })
  const prices = inStore((store) =>
    store.listing.where('marketplace', 'manual').flatMap(({ sku, price }) => (/^IMPRT/.test(sku) ? [price] : [])),
  )
  expect(prices.filter((price) => price > 0 && price < 60)).toEqual([])
})

test("another ФОП's product keeps its name and price when a member who is kept to one imports the same goods", async () => {
  const ownCard = () =>
    inStore((store) => store.listing.all().find((one) => one.sku === sku && one.marketplace === 'manual'))
  const { sku } = inStore((store) => {
    const cards = store.listing.where('marketplace', 'manual').filter(({ shop_id }) => shop_id === 1)
    return store.listing.put({
      ...(cards.at(-1) ?? expect.fail('the import has made none')),
      name: 'Своя назва',
      price: 7,
    })
  })
  addMember('other', { sections: ['catalog'], actions: ['stock_edit', 'prices'], shops: [2] })
  const { status } = await askAs('other')('POST /api/manual/import-feed', {
    feed_url: 'https://shop.example.com/feed.xml',
  })
  expect([status, ownCard()]).toEqual([200, expect.objectContaining({ shop_id: 1, name: 'Своя назва', price: 7 })])
})

test('two ФОПи sell one article, each by its own card and at its own price', async () => {
  const asShop = (id: number) => ({ 'x-active-shop-id': String(id) })
  const first = await addProduct({ sku: 'TWICE', qty: 4, price: 100, shop_id: 1 })
  const second = await addProduct({ sku: 'TWICE', price: 130, shop_id: 2, qty: 9 })
  expect([second.qty, qtyOf('TWICE')]).toEqual([4, [4]])
  expect((await owner(`POST ${PRODUCTS}`, { name_uk: 'Ще одна', sku: 'TWICE', shop_id: 2 })).status).toBe(409)

  addMember('of-first', { sections: ['pos', 'catalog'], actions: ['stock_edit'], shops: [1] })
  for (const changes of [{ sku: 'TWICE-2' }, { variations: sizesOf('TWICE', 4) }])
    expect((await change(first, changes, askAs('of-first'))).status).toBe(403)
  const priceAt = async (ask: typeof owner, headers = {}) =>
    (await ask('GET /api/master-stock/sellable?q=TWICE', undefined, headers)).body.items[0].price
  expect([await priceAt(owner, asShop(1)), await priceAt(owner, asShop(2))]).toEqual([100, 130])
  await owner(`DELETE ${PRODUCTS}/${first.id}`)
  // What only another ФОП asks is none of this member's business.
  expect([await priceAt(owner, asShop(1)), await priceAt(askAs('of-first'))]).toEqual([130, 0])

  const feed_url = 'https://shop.example.com/feed.xml'
  const importFor = (id: number) => owner('POST /api/manual/import-feed', { feed_url }, asShop(id))
  const listed = async (id: number): Promise<ManualProductRecord[]> =>
    (await owner(`GET ${PRODUCTS}`, undefined, asShop(id))).body.items
  await importFor(2)
  const theirs = (await listed(2)).find(({ sku }) => sku?.startsWith('SITE-')) ?? expect.fail('nothing was imported')
  await change(theirs, { name_uk: 'Власна назва' })
  await importFor(1)
  expect((await listed(1)).some(({ sku }) => sku === theirs.sku)).toBe(true)
  expect((await productOf(theirs.id)).name_uk).toBe('Власна назва')
})

const ofSizes = (...sizes: object[]) => ({ variations: sizes })

test.each([
  ['a new article', {}, { sku: 'LOZ-2' }, { sku: 'LOZ-2', qty: 20 }],
  ['no article any more', {}, { sku: null }, { sku: null, qty: 20 }],
  ['an article with pieces left', {}, { sku: 'LOZ-LEFT' }, { sku: 'LOZ-LEFT', qty: 23 }],
  ["a third ФОП's article", {}, { sku: 'LOZ-THIRD' }, { sku: 'LOZ-THIRD', qty: 24 }],
  ['sizes', {}, ofSizes(...sizesOf('LOZ-A', 15, 5)), { qty: 20, ...ofSizes({ qty: 15 }, { qty: 5 }) }],
  [
    'other articles of the sizes',
    ofSizes(...sizesOf('LOZ-B', 16, 5)),
    ofSizes(...sizesOf('LOZ-C', 15, 5)),
    { qty: 20, ...ofSizes({ sku: 'LOZ-C-36', qty: 15 }, { sku: 'LOZ-C-37', qty: 5 }) },
  ],
  ['no sizes any more', ofSizes(...sizesOf('LOZ-D', 16, 5)), { sku: 'LOZ-D', variations: [] }, { qty: 20 }],
])('goods that two ФОПи sell get %s at both, and their pieces lie there once', async (what, shape, changes, has) => {
  const sku = `LOZ ${what}`
  const left = await addProduct({ sku: 'LOZ-LEFT', qty: 4 })
  await sell('LOZ-LEFT', 1)
  await deleteLeaving(left.id, 'LOZ-LEFT', 3)
  const third = await addProduct({ sku: 'LOZ-THIRD', qty: 4, shop_id: 3 })
  const first = await addProduct({ sku, qty: 21, ...shape })
  const second = await addProduct({ name_uk: 'Ложка', sku, price: 70, shop_id: 2, ...shape })
  await sell(first.variations[0]?.sku ?? sku, 1)
  const pieces = () => inStore((store) => sumOf(store.stock.all(), ({ qty }) => Math.max(0, qty ?? 0)))
  const before = pieces()
  expect((await change(await productOf(first.id), changes)).status).toBe(200)
  for (const { id, name_uk, price } of [first, second])
    expect(await productOf(id)).toMatchObject({ name_uk, price, ...has })
  expect(pieces()).toBe(before)
  for (const { id } of [first, second, third]) await owner(`DELETE ${PRODUCTS}/${id}`)
  for (const used of ['LOZ-LEFT', 'LOZ-THIRD']) await owner('POST /api/master-stock/set', { sku: used, qty: 0 })
})

test('where marketplaces count apart, own products have pieces of their own, which go along when their sizes do', async () => {
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  const place = { shop_id: 1, marketplace: 'prom', name: 'Капці', price: 90, qty: 2 }
  for (const { sku } of sizesOf('APART', 0, 0)) inStore((store, at) => addCard(store, { ...place, sku }, at))
  const first = await addProduct({ sku: 'APART', variations: sizesOf('APART', 3, 4) })
  const second = await addProduct({ sku: 'APART', shop_id: 2, variations: sizesOf('APART', 8, 9) })
  await change(first, { sku: 'APART-ALL', variations: [] })
  for (const { id } of [first, second])
    expect(await productOf(id)).toMatchObject({ sku: 'APART-ALL', qty: 7, variations: [] })
  expect(qtyOf('APART-36', 'APART-37')).toEqual([2, 2])
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
})

test('sizes, colours and cards of one shop for the same product of the site are never paired without a question', () => {
  const site = ['Сукня жіноча літня Флора чорна', 'Халат махровий Мрія довгий', 'Піжама тепла з начосом сіра']
  const prom = ['Сукня жіноча літня Флора чорна, S', 'Сукня жіноча літня Флора чорна, M']
  const twins = ['Халат махровий Мрія довгий', 'Халат махровий довгий Мрія']
  const tiers = inStore((store, at) => {
    const cardAt = (marketplace: string) => (name: string, place: number) =>
      addCard(store, { shop_id: 3, marketplace, sku: `${marketplace} ${name} ${place}`, name, price: 9, qty: 1 }, at)
    const sold = site.map(cardAt('magento'))
    const cards = [...prom, ...twins, site[2] ?? ''].map(cardAt('prom'))
    const pairs = proposePairs(store, cards, 'magento')
    for (const { id, sku } of [...sold, ...cards]) {
      store.listing.remove(id)
      store.stock.remove(sku)
    }
    return cards.map(({ product_id }) => pairs.find((pair) => pair.product_id === product_id)?.tier)
  })
  expect(tiers).toEqual(['check', 'check', 'check', 'check', 'sure'])
})

test("confirmed Prom cards count under the site's article and stand in the file for Prom", async () => {
  const { stats, sure_threshold, items } = (await owner('GET /api/sku-unify')).body
  expect(Math.min(stats.sure, stats.likely, stats.check)).toBeGreaterThan(0)
  const confirmed = await owner('POST /api/sku-unify/confirm', { min_confidence: sure_threshold })
  expect(confirmed.body.linked).toBe(stats.sure)
  expect((await owner('POST /api/sku-unify/prom-ids', {})).body.linked).toBe(stats.no_pair)
  const [{ sku, product_id, prom_name }] = items
  expect(inStore((store) => store.listing.find('product_id', product_id)?.sku)).toBe(sku)

  const device = { ip: '127.0.0.1', user_agent: 'tests' }
  const token = records.change((open) => newSession(commonOf(open), DEMO_ACCOUNTS.owner, clock.now(), device))
  const file = await app.inject({
    url: '/api/sku-unify/prom-file?shop_id=3',
    headers: { authorization: `Bearer ${token}` },
  })
  const rows = await readSheet(file.rawPayload)
  expect(rows).toContainEqual([sku, prom_name, product_id])
  expect(file.headers['x-rows']).toBe(String(rows.length - 1))

  const countUnified = async () => (await owner('GET /api/sku-unify')).body.stats.linked
  const before = await countUnified()
  await owner(`DELETE /api/sku-links/${items[0].shop_id}/prom/${product_id}`)
  expect(await countUnified()).toBe(before - 1)
})

test('a product says what would lose it: a set, or a page that advertisements lead to', async () => {
  const { id, sku } = await addProduct({ sku: 'BAG-REST', qty: 3, images: ['/cup.png'] })
  const losers = async () => {
    const { is_in_kit, has_landing } = await productOf(id)
    return { is_in_kit, has_landing }
  }
  expect(await losers()).toEqual({})
  const [goods] = (await owner('GET /api/ads/products?q=BAG-REST')).body.items
  const advertised = { product_marketplace: goods.marketplace, product_id: goods.id }
  const { body } = await owner('POST /api/ads/projects', advertised)
  inStore((store, at) => {
    store.kit.put({ id: 'BAG-SET', components: [{ sku: sku ?? '', qty: 1 }] })
    store.landing.put({ ...(store.landing.get(body.id) ?? expect.fail()), published_at: at })
  })
  expect(await losers()).toEqual({ is_in_kit: true, has_landing: true })
  const card = { shop_id: 1, marketplace: 'prom', sku: 'BAG-REST', name: 'Сумка', price: 500, qty: 3 }
  inStore((store, at) => addCard(store, card, at))
  expect(await losers()).toEqual({ is_in_kit: true })
})
