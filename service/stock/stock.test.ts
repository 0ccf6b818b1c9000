import { XMLParser } from 'fast-xml-parser'
import { expect, test } from 'vitest'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import type { LowStockRow } from '@/finance/feeds'
import type { TurnoverRow } from '@/stock/accounting'
import type { BatchRecord, MasterStockRecord, PriceAllResult } from '@/stock/stock'
import { clock } from '../core/clock'
import { addDays, DAY, kyivDay } from '../core/days'
import { commonBeside } from '../core/facts'
import { workbookBytes } from '../core/tables'
import { arriveOrder, changeStatus, deleteOrder, type OrderFacts } from '../orders/orderFacts'
import { WORKING_KEYS } from '../shops/seed'
import { startTestService } from '../testService'
import { articleReader, cardsOf } from './cardFacts'
import { addCard, linkCard } from './cardLinks'
import { pieceCostOf } from './pieceCosts'
import { ensureRow } from './stockFacts'

const service = startTestService()
const { inStore } = service
const ask = service.askAs('owner')
const now = () => clock.now().toISOString()
const today = kyivDay(clock.now())

const allRows = async (): Promise<MasterStockRecord[]> => (await ask('GET /api/master-stock?page_size=500')).body.items
const rowOf = async (sku: string) => (await allRows()).find((row) => row.sku === sku) as MasterStockRecord
const batchesOf = async (sku: string): Promise<BatchRecord[]> => (await ask(`GET /api/batches?sku=${sku}`)).body
const soldOut = () =>
  inStore((store) =>
    commonBeside(store)
      .letter.where('to', '777')
      .flatMap(({ text }) => (text.includes('Товар закінчився') ? [text] : [])),
  )
const cardQtys = async (sku: string) => [...new Set((await rowOf(sku)).variations?.map(({ qty }) => qty))]

async function sendFile(
  url: string,
  content: BlobPart,
  name: string,
  fields: Record<string, string> = {},
  more: Record<string, string> = {},
) {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.set(key, value)
  form.set('file', new File([content], name))
  const { token } = (
    await service.askAsStranger('POST /api/auth/login', { email: 'owner@demo.test', password: 'kordyx-demo' })
  ).body
  const headers = { authorization: `Bearer ${token}`, ...more }
  return service.app.inject({ method: 'POST', url, headers, payload: form })
}

async function expectBooksToAgree() {
  const { body } = await ask(`GET /api/accounting/turnover?from=${today.slice(0, 8)}01&to=${today}`)
  const report = new Map((body.rows as TurnoverRow[]).map((row) => [row.sku, row]))
  const kits: string[] = (await ask('GET /api/product-kits')).body.items.map(({ sku }: MasterStockRecord) => sku)
  const goods = (await allRows()).filter(({ sku }) => !kits.includes(sku))
  // What a supplier has is in nobody's books.
  for (const { sku, qty, own_qty } of goods) expect(report.get(sku)?.end ?? 0, sku).toBe(own_qty ?? qty ?? 0)
  for (const row of report.values())
    expect(row.start + row.in - row.sold + row.returned + row.adjust, row.sku).toBe(row.end)
}

test('a receipt adds goods, cost and debt; cancelling takes them back, also what was written off since', async () => {
  const before = await rowOf('BZB-40')
  const lines = [
    { sku: 'bzb-40', qty: 3, unit_cost: 100 },
    { sku: 'CHL-15', qty: 7, unit_cost: 33.33 },
  ]
  const post = async () => {
    const receipt = { supplier_name: 'Тест', doc_date: today, delivery_cost: 100, lines }
    const { body } = await ask('POST /api/accounting/receipts', receipt)
    return { ...body, id: (await ask('GET /api/accounting/receipts')).body.items[0].id }
  }
  const first = await post()
  expect(first.debt).toBe(633.31)
  expect(await cardQtys('BZB-40')).toEqual([(before.qty ?? 0) + 3])
  expect((await ask(`POST /api/accounting/receipts/${first.id}/cancel`)).status).toBeLessThan(300)
  expect(await rowOf('BZB-40')).toMatchObject({ qty: before.qty, cost_price: before.cost_price })

  const second = await post()
  expect(second.debt).toBe(633.31)
  const [batch] = await batchesOf('BZB-40')
  await ask(`POST /api/batches/${batch?.id}/write-off`, { qty: 1 })
  await ask(`POST /api/accounting/receipts/${second.id}/cancel`)
  expect(await rowOf('BZB-40')).toMatchObject({ qty: (before.qty ?? 0) - 1, cost_price: before.cost_price })
  const suppliers: { name: string; debt: number }[] = (await ask('GET /api/accounting/suppliers')).body.items
  expect(suppliers.find(({ name }) => name === 'Тест')?.debt).toBe(0)
  await expectBooksToAgree()
})

test('a cancelled receipt takes its mistaken cost away from goods that have no other batch', async () => {
  await ask('POST /api/manual/products', { name_uk: 'Ваза', sku: 'VASE', qty: 10, cost_price: 50 })
  const lines = [5_000, 6_000].map((unit_cost) => ({ sku: 'VASE', qty: 1, unit_cost }))
  await ask('POST /api/accounting/receipts', { supplier_name: 'Тест', doc_date: today, lines })
  const [{ id }] = (await ask('GET /api/accounting/receipts')).body.items
  await ask(`POST /api/accounting/receipts/${id}/cancel`)
  expect(await rowOf('VASE')).toMatchObject({ qty: 10, cost_price: 50, stock_value: 500 })
})

test('a purchase leaves the goods that were there before their cost, and they are sold first', async () => {
  const sku = 'OLD-VASE'
  await ask('POST /api/manual/products', { name_uk: 'Ваза', sku, qty: 12, cost_price: 120 })
  const lines = [{ sku, qty: 8, unit_cost: 145 }]
  await ask('POST /api/accounting/receipts', { supplier_name: 'Тест', doc_date: addDays(today, -3), lines })
  expect(await rowOf(sku)).toMatchObject({ qty: 20, cost_price: 130, stock_value: 2_600 })
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 2, price: 400 }] })).body
  expect(inStore((store) => pieceCostOf(store, store.order.get(id) as OrderFacts, sku))).toBe(120)
})

test('a batch that stands for pieces that were there leaves them when it is deleted', async () => {
  const sku = 'FOUND-VASE'
  await ask('POST /api/manual/products', { name_uk: 'Ваза', sku, qty: 5, cost_price: 120 })
  await ask('POST /api/batches', { sku, qty: 2, unit_cost: 150 })
  const [bought, found] = await batchesOf(sku)
  for (const [batch, qty] of [
    [found, 7],
    [bought, 5],
  ] as const) {
    await ask(`DELETE /api/batches/${batch?.id}`)
    expect((await rowOf(sku)).qty).toBe(qty)
  }
})

test('a purchase changes no cost of what was sold before, also where that was entered later', async () => {
  const sku = 'SOLD-VASE'
  await ask('POST /api/manual/products', { name_uk: 'Ваза', sku, qty: 9, cost_price: 0 })
  const sell = async () =>
    (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 2, price: 400 }] })).body.id
  const costs = async (ids: number[]) =>
    Promise.all(ids.map(async (id) => (await ask(`GET /api/orders/${id}`)).body.economics.cogs))
  const sent = await sell()
  inStore((store) => changeStatus(store, store.order.get(sent) as OrderFacts, 'delivered', now()))
  expect(await costs([sent])).toEqual([null])
  await ask('POST /api/master-stock/cost', { sku, cost_price: 100 })
  const waiting = await sell()
  const buy = (unit_cost: number) => ask('POST /api/batches', { sku, qty: 5, unit_cost })
  await buy(200)
  expect(await costs([sent, waiting])).toEqual([200, 200])

  // Pieces that are still missing cost what they are bought for.
  await ask('POST /api/master-stock/set', { sku, qty: 0 })
  const missing = await sell()
  await buy(300)
  expect(await costs([sent, missing])).toEqual([200, 600])
})

test('a kit costs what its components cost, and nobody enters a cost that follows from others', async () => {
  const [part, kit] = ['TEA-CUP', 'TEA-CUPS']
  const { id } = (await ask('POST /api/manual/products', { name_uk: 'Чашка', sku: part, qty: 9 })).body
  await ask('POST /api/manual/products', { name_uk: 'Чашки', sku: kit })
  await ask('POST /api/batches', { sku: kit, qty: 2, unit_cost: 70 })
  await ask('POST /api/product-kits', { sku: kit, components: [{ sku: part, qty: 3 }] })
  expect(await rowOf(kit)).toMatchObject({ cost_price: 70 })
  await ask('POST /api/master-stock/cost', { sku: part, cost_price: 40 })
  expect(await rowOf(kit)).toMatchObject({ qty: 3, cost_price: 120, stock_value: 0 })
  await ask('POST /api/batches', { sku: part, qty: 3, unit_cost: 80 })
  expect(await rowOf(kit)).toMatchObject({ qty: 4, cost_price: 150 })
  expect((await ask('POST /api/master-stock/cost', { sku: kit, cost_price: 10 })).status).toBe(409)
  const [old] = await batchesOf(kit)
  expect((await ask(`POST /api/batches/${old?.id}/write-off`, { qty: 1 })).status).toBe(409)
  const emptied = { name_uk: 'Чашка', sku: part, qty: 12, cost_price: null }
  expect((await ask(`PATCH /api/manual/products/${id}`, emptied)).status).toBe(409)
  expect(await rowOf(part)).toMatchObject({ cost_price: 50 })
})

test('a piece that costs a part of a kopeck keeps its cost, and only the sum is rounded', async () => {
  const sku = 'BEAD'
  await ask('POST /api/manual/products', { name_uk: 'Намистина', sku })
  const lines = [{ sku, qty: 10_000, unit_cost: 0.015 }]
  const receipt = { supplier_name: 'Бісер', doc_date: today, delivery_cost: 0, lines }
  const { debt } = (await ask('POST /api/accounting/receipts', receipt)).body
  const items = [{ sku, qty: 1000, price: 0.045 }]
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 0, items })).body
  const { economics } = (await ask(`GET /api/orders/${id}`)).body
  expect([debt, (await rowOf(sku)).cost_price, economics.cogs]).toEqual([150, 0.015, 15])
})

test('an order costs what its batches cost, and goes back into them when it is cancelled', async () => {
  const sku = 'JUG'
  await ask('POST /api/manual/products', { name_uk: 'Глечик', sku })
  for (const cost_price of [100, 200]) await ask('POST /api/master-stock/batch', { sku, qty: 2, cost_price })
  const left = async () => (await batchesOf(sku)).map(({ unit_cost, qty_remaining }) => [unit_cost, qty_remaining])
  const before = await left()
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 3, price: 400 }] })).body
  expect(await left()).toEqual([
    [200, 1],
    [100, 0],
  ])
  inStore((store) => {
    const order = store.order.get(id) as OrderFacts
    expect(pieceCostOf(store, order, sku)).toBe(133.3333)
    changeStatus(store, order, 'canceled', order.date_created)
  })
  expect(await left()).toEqual(before)
  await expectBooksToAgree()
  expect((await ask(`GET /api/accounting/turnover.csv?from=${today}&to=${today}&q=jug`)).text).toMatch(
    /JUG.Глечик.0.4.3.3.0.4.150/,
  )
})

test.each([
  ['too many', [100, 10], [3, 7]],
  ['too few', [1, 12], [5, 7]],
  ['none, then twice wrong', [0, 120, 2, 12], [5, 7]],
  ['too few, and one more than there were', [2, 13], [5, 7]],
])('a mistyped quantity that is corrected at once leaves the batches as they were: %s', async (what, typed, left) => {
  const sku = `TYPED ${what}`
  await ask('POST /api/manual/products', { name_uk: 'Ваза', sku, qty: 0 })
  for (const [qty, unit_cost] of [
    [5, 100],
    [7, 200],
  ])
    await ask('POST /api/batches', { sku, qty, unit_cost })
  for (const qty of typed) expect((await ask('POST /api/master-stock/set', { sku, qty })).status).toBe(200)
  const batches = await batchesOf(encodeURIComponent(sku))
  expect(batches.map((batch) => batch.qty_remaining).toSorted()).toEqual(left)
})

test('empty rows that are hidden are there for whoever asks for them', async () => {
  await ask('POST /api/manual/products', { name_uk: 'Порожній глечик', sku: 'EMPTY-JUG', qty: 0 })
  const listed = async (query: string) => (await ask(`GET /api/master-stock?hide_zero=1&${query}`)).body
  for (const filter of ['out_of_stock', 'low']) {
    const { total, counts } = await listed(`filter=${filter}`)
    expect([total > 0, total]).toEqual([true, counts[filter]])
  }
  expect([(await listed('search=empty-jug')).total, (await listed('search=порожній')).total]).toEqual([1, 0])
  // Nor does a chosen category keep a whole article away.
  const ofOthers = async (search: string) => (await listed(`category=Інше&search=${encodeURIComponent(search)}`)).total
  expect([await ofOthers('empty-jug'), await ofOthers('порожній')]).toEqual([1, 0])
})

test('goods that are searched by their whole article come first, before those of which it is a part', async () => {
  const { items } = (await ask('GET /api/master-stock?search=vsh-s&page_size=8')).body
  expect(items.map(({ sku }: MasterStockRecord) => sku)).toEqual(['VSH-S', 'DIM-VSH-S'])
})

test('goods are found by the name of any card, and renamed with the card that they are called like', async () => {
  const found = async (search: string) =>
    (await ask(`GET /api/master-stock?search=${encodeURIComponent(search)}`)).body.items.map(
      ({ sku, name }: MasterStockRecord) => [sku, name],
    )
  expect(await found('термочашка')).toEqual([['TK-450', expect.stringContaining('Термокухоль')]])

  const { name, variations } = await rowOf('BZB-40')
  const [card] = variations
  const rename = (text: string) =>
    ask('POST /api/products/content', { shop_id: 1, product_id: card?.product_id, language: 'uk', name: text })
  expect((await rename('Дошка розвиваюча')).status).toBe(200)
  expect(await found('розвиваюча')).toEqual([['BZB-40', 'Дошка розвиваюча']])
  await rename(name)
  expect((await rowOf('BZB-40')).name).toBe(name)

  await sendFile('/api/manual/import-file', 'Артикул;Назва\nFILE-1;Кошик', 'goods.csv')
  await sendFile('/api/manual/import-file', 'Артикул;Назва\nFILE-1;Кошик плетений', 'goods.csv')
  expect((await rowOf('FILE-1')).name).toBe('Кошик плетений')
})

test.each([true, false])(
  'the goods that run out are those that the overview names, and the last few pieces; shared stock: %s',
  async (enable) => {
    await ask('POST /api/master-stock/sync-confirm', { enable })
    const named: LowStockRow[] = (await ask('GET /api/stock/low?window_days=30&days_threshold=30')).body
    const listed: MasterStockRecord[] = (await ask('GET /api/master-stock?filter=low&page_size=500')).body.items
    expect(named.some(({ quantity_in_stock }) => quantity_in_stock === 0)).toBe(true)
    const isFew = ({ qty }: MasterStockRecord) => (qty ?? 0) > 0 && (qty ?? 0) <= 5
    const isNamed = ({ sku }: MasterStockRecord) => named.some((one) => one.sku === sku)
    expect(listed.filter((row) => isNamed(row) || isFew(row))).toEqual(listed)
    expect(listed.filter(isNamed)).toHaveLength(named.length)
    await ask('POST /api/master-stock/sync-confirm', { enable: true })
  },
)

test('shared stock, turned on by mistake and off again, leaves each card its own number where nothing was sold', async () => {
  const had = { prom: 20, rozetka: 3, kasta: 6 }
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  inStore((store) => {
    for (const [marketplace, qty] of Object.entries(had))
      addCard(store, { shop_id: 1, marketplace, sku: 'TURNED', name: 'Лампа', price: 260, qty }, now())
  })
  await ask('POST /api/master-stock/seed-batches', { sku: 'TURNED', batches: [{ qty: 20, unit_cost: 90 }] })
  const turn = async (enable: boolean) => {
    await ask('POST /api/master-stock/sync-confirm', { enable })
    const { batches_total_qty, variations } = await rowOf('TURNED')
    return [['bought', batches_total_qty], ...variations.map(({ marketplace, qty }) => [marketplace, qty])]
  }
  const all = (bought: number, qtys: number[]) =>
    expect.arrayContaining([['bought', bought], ...Object.keys(had).map((marketplace, at) => [marketplace, qtys[at]])])
  expect(await turn(true)).toEqual(all(3, [3, 3, 3]))
  expect(await turn(false)).toEqual(all(20, [20, 3, 6]))
  await turn(true)
  await ask('POST /api/master-stock/delta', { sku: 'TURNED', delta: -1, source: 'manual', note: '' })
  expect(await turn(false)).toEqual(all(2, [2, 2, 2]))
  await turn(true)
})

test.each([
  ['sold at one of them', { prom: { qty: 17 }, rozetka: { qty: 1 } }, 1],
  ['sold at the till', { prom: { qty: 9 }, rozetka: { qty: 9 }, manual: { qty: 4 } }, 4],
  ['uncounted at one of them', { prom: { qty: null }, rozetka: { qty: 5 } }, 5],
  ['withdrawn at one of them', { prom: { qty: 0, status: 'archived' }, rozetka: { qty: 5 } }, 5],
] as const)('shared stock begins with the fewest pieces that a card tells of: %s', async (name, cards, qty) => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  inStore((store) => {
    for (const [marketplace, card] of Object.entries(cards))
      addCard(store, { shop_id: 1, marketplace, sku: name, name, price: 260, ...card }, now())
  })
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
  const row = await rowOf(name)
  expect([row.qty, ...row.variations.map((card) => card.qty)]).toEqual([qty, ...Object.keys(cards).map(() => qty)])
})

test('hidden goods that a marketplace sells while the stock is shared by mistake are not on sale again after it', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const sku = 'TURNED-HIDDEN'
  inStore((store) => {
    addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: 'Лампа', price: 260, qty: 20 }, now())
    store.stock.put({ ...ensureRow(store, sku), is_hidden: true })
  })
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
  const lines = [{ sku, name: sku, price: 260, quantity: 5 }]
  inStore((store) => arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'received', lines }, now()))
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  expect(inStore((store) => cardsOf(store, sku).map(({ qty }) => qty))).toEqual([15])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('the exported stock, read back as a file of goods, changes nothing', async () => {
  const { id } = (await ask('POST /api/manual/products', { name_uk: 'Тека', sku: 'FOLDER-OLD', qty: 1 })).body
  await ask('POST /api/manual/orders', { items: [{ sku: 'FOLDER-OLD', qty: 3, price: 90 }] })
  await ask(`PATCH /api/manual/products/${id}`, { name_uk: 'Тека', sku: 'FOLDER', qty: 0 })
  const lines = (await ask('GET /api/export/stock')).text.split('\n')
  const file = lines.filter((line, place) => place === 0 || line.includes('FOLDER')).join('\n')
  expect((await sendFile('/api/manual/import-file', file, 'stock.csv')).json()).toMatchObject({ updated: 1 })
  const folders = (await allRows()).filter(({ sku }) => sku.startsWith('FOLDER'))
  expect(folders.map(({ sku, qty, variations }) => [sku, qty, variations?.length])).toEqual([['FOLDER', -2, 1]])
})

test.each([
  ['stock', 0],
  ['products', 0],
  ['products', 9],
])(
  'goods at several places keep name, price and quantity when the file of %s is read back after %i were sold',
  async (kind, sold) => {
    const sku = `-TRAY-${kind}-${sold}`
    await ask('POST /api/manual/products', { name_uk: 'Таця', sku, qty: 7, price: 200 })
    inStore((store) => {
      for (const marketplace of ['prom', 'rozetka'])
        addCard(store, { shop_id: 1, marketplace, sku, name: 'Таця для сніданку', price: 260, qty: 7 }, now())
    })
    if (sold) await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: sold, price: 90 }] })
    const before = await rowOf(sku)
    const lines = (await ask(`GET /api/export/${kind}`)).text.split('\n')
    const file = lines.filter((line, place) => place === 0 || line.includes(sku)).join('\n')
    expect((await sendFile('/api/manual/import-file', file, 'goods.csv')).json()).toMatchObject({
      created: 0,
      updated: 1,
      pushed: 0,
    })
    expect(await rowOf(sku)).toEqual(before)
  },
)

test("a marketplace that is connected after a file of goods keeps selling what the file doesn't count", async () => {
  // The first letters of one are Cyrillic here, and Latin at Prom; Excel has dropped the zeros of another.
  const file =
    'Артикул;Назва;Залишок\nMUG-1;Чашка;\nMUG-2;Чашка;в наявності\nMUG-3;Чашка;немає\nМУС-4;Чашка;6\n7105;Чашка;5'
  await sendFile('/api/manual/import-file', file, 'goods.csv')
  const skus = ['MUG-1', 'MUG-2', 'MUG-3', 'MYC-4', '007105', '07105']
  const cards = inStore((store) =>
    skus.map((sku) =>
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: 'Чашка', price: 90, qty: 38 }, now()),
    ),
  )
  expect(cards.map(({ sku, qty }) => [sku, qty])).toEqual([
    ['MUG-1', 38],
    ['MUG-2', 38],
    ['MUG-3', 0],
    ['МУС-4', 6],
    ['7105', 5],
    // One shop has two articles for two things.
    ['07105', 38],
  ])
  expect(inStore((store) => articleReader(store)('0007105'))).toBe('0007105')
  expect((await ask('GET /api/scan/resolve?code=MYC-4')).body.sku).toBe('МУС-4')
  await ask('POST /api/master-stock/delta', { sku: 'МУС-4', delta: -1 })
  // Sent again, the older file would put the sold piece on sale.
  expect((await sendFile('/api/manual/import-file', file, 'goods.csv', { dry_run: '1' })).json().stats).toMatchObject({
    existing: 5,
    new_qty: 1,
  })
})

test.each([
  [
    'Код_товару,Назва_позиції,Назва_позиції_укр,Ціна,Валюта,Номер_групи,Назва_групи,Опис',
    'A-1,Кружка,Чашка,10,USD,7,Посуд,<p>Біла &amp; міцна</p> <ul><li>300 мл</li></ul>',
    { description: 'Біла & міцна\n300 мл' },
  ],
  [
    'Назва,Артикул виробника,Артикул,Ціна стара,Ціна,Залишок,Резерв,Доступно',
    'Чашка,X-9,A-1,500,415 грн,10,3,7',
    { qty: 7 },
  ],
  [
    'Код_товару,Назва_позиції,Ціна,Кількість,Назва_Характеристики,Одиниця_виміру_Характеристики,Значення_Характеристики,Назва_Характеристики,Одиниця_виміру_Характеристики,Значення_Характеристики',
    'A-1,Чашка,415,7,Матеріал,,Скло,Розмір,,L',
    { name_uk: 'Чашка, L' },
  ],
  ['Артикул;Назва;Ціна, $;Залишок', 'A-1;Чашка;10;7', { qty: 7 }],
  ['Арт.;Назва;Вартість за од.;Цена розница;Залишок', 'A-1;Чашка;70;415;7', { qty: 7, cost_price: null }],
  ['Артикул;Назва;Ціна прих.;Ціна розд.;Кіл.;Сума розд.', 'A-1;Чашка;70;415;7;2905', { qty: 7, cost_price: 70 }],
  [
    'Артикул;Номенклатура;Ціна;Кінцевий залишок;Собівартість',
    'A-1;Чашка;415;7,000;700,00\nРазом;;;7,000;700,00',
    { qty: 7, cost_price: 100 },
  ],
  [
    'Артикул;Назва;Ціна;Хіт продажу;Рекомендований вік;К-сть в ящику;Залишок',
    'A-1;Чашка;415;1;3+;48;7',
    { qty: 7, cost_price: null },
  ],
  [
    'Артикул;Назва;Ціна;Штрих-код;Залишок',
    'A-1;Чашка;415;4820000077004;3\nA-1;Чашка чайна;415;4820000077004;4',
    { qty: 7, variations: [] },
  ],
  ['"Код\nтовару";Товар;Кол.;Ціна;Сума', 'ПОСУД;;;;\nA-1;Чашка;7;415;2905', { qty: 7, cost_price: null }],
])('the columns of other programs are known: %s', async (header, line, more) => {
  await sendFile('/api/manual/import-file', `${header}\n${line}`, 'goods.csv')
  const { items } = (await ask('GET /api/manual/products')).body
  const made = items.find(({ sku }: { sku: string }) => sku === 'A-1')
  expect(items.some(({ sku }: { sku: string }) => sku === 'ПОСУД')).toBe(false)
  expect(made).toMatchObject({ name_uk: 'Чашка', price: 415, ...more })
  await ask(`DELETE /api/manual/products/${made.id}`)
})

test.each([
  ['a list of counts', 'Артикул;Назва;Кількість\nFILE-OWN;Чашка;9\nFILE-PROM;Миска;9', { new: 0, existing: 2 }, []],
  [
    'a list of prices',
    'Артикул;Назва;Ціна\nFILE-OWN;Чашка;130\nFILE-PROM;Миска;140',
    { new: 2, existing: 0, kept_prices: 1 },
    [130, 140],
  ],
  ['the same once more', 'Артикул;Назва;Ціна\nFILE-OWN;Чашка;135', { new: 0, existing: 1 }, [135, 140]],
  [
    'lines without a name',
    'Артикул;Кількість\nFILE-OWN;7\nFILE-NAMELESS;5',
    { new: 0, existing: 1, no_name: 1 },
    [135, 140],
  ],
])("%s for one ФОП leaves another's product and Prom's price, and makes what its preview says", async (...told) => {
  const [, file, stats, prices] = told
  if (!(await rowOf('FILE-OWN'))) {
    await ask('POST /api/manual/products', { name_uk: 'Кухоль', sku: 'FILE-OWN', qty: 4, price: 100, shop_id: 1 })
    const card = { shop_id: 1, marketplace: 'prom', sku: 'FILE-PROM', name: 'Миска', price: 90, qty: 4 }
    inStore((store) => addCard(store, card, now()))
  }
  const send = async (dry_run: string) =>
    (await sendFile('/api/manual/import-file', file, 'goods.csv', { dry_run }, { 'x-active-shop-id': '2' })).json()
  expect((await send('1')).stats).toMatchObject(stats)
  expect(await send('0')).toMatchObject({ created: stats.new, updated: stats.existing })
  const cards = inStore((store) => store.listing.all().filter(({ sku }) => sku.startsWith('FILE-') && sku !== 'FILE-1'))
  expect(cards.filter(({ shop_id }) => shop_id === 2).map(({ price }) => price)).toEqual(prices)
  expect(cards.flatMap(({ shop_id, name, price }) => (shop_id === 1 ? [[name, price]] : []))).toEqual([
    ['Кухоль', 100],
    ['Миска', 90],
  ])
})

test('goods that a file knows only by their barcode are those that have it', async () => {
  await sendFile('/api/manual/import-file', 'Артикул;Назва;Залишок;Штрих-код\nCARAFE;Глек;3;4820000077003', 'goods.csv')
  await sendFile('/api/manual/import-file', 'Артикул;Назва;Залишок\n4820000077003;Глек;5', 'barcodes.csv')
  expect((await allRows()).filter(({ name }) => name === 'Глек').map(({ sku, qty }) => [sku, qty])).toEqual([
    ['CARAFE', 5],
  ])
})

test('a file of purchases that is sent again with further lines brings only these', async () => {
  const sku = 'BZB-40'
  const { qty } = await rowOf(sku)
  const file = `sku,qty,unit_cost,currency,purchased_at,delivery_cost\n${sku},3,2,USD,2026-05-10,1`
  for (const more of ['', `\n${sku},4,80,,,`]) await sendFile('/api/batches/import-csv', file + more, 'purchases.csv')
  expect((await rowOf(sku)).qty).toBe((qty ?? 0) + 7)
})

test("a supplier's invoice is a file of purchases too", async () => {
  const { qty } = await rowOf('BZB-40')
  const file = 'Код;Товар;К-сть;РРЦ;Ціна;Сума\nBZB-40;Бізіборд;6;900;310,50;1863\nРазом;;6;;;1863'
  expect((await sendFile('/api/batches/import-csv', file, 'invoice.csv')).json()).toMatchObject({
    created: 1,
    failed: [],
  })
  expect((await rowOf('BZB-40')).qty).toBe((qty ?? 0) + 6)
  expect((await batchesOf('BZB-40')).some(({ unit_cost }) => unit_cost === 310.5)).toBe(true)
})

test('a purchase is in the currency that its column, its price or the title of its price names', async () => {
  const files = [
    ['Артикул;К-сть;Ціна, USD\nBZB-40;1;2,5', 103.75],
    ['Артикул;К-сть;Ціна $\nBZB-40;1;2,6', 107.9],
    ['Артикул;К-сть;Ціна, юань\nBZB-40;1;10', 57.5],
    ['Артикул;К-сть;Ціна\nBZB-40;1;¥12', 69],
    ['Артикул;К-сть;Ціна;Валюта\nBZB-40;1;11;¥', 63.25],
    ['Артикул;К-сть;Ціна, $;Валюта\nBZB-40;1;77;грн', 77],
  ] as const
  for (const [file, cost] of files) {
    expect((await sendFile('/api/batches/import-csv', file, 'invoice.csv')).json(), file).toMatchObject({ created: 1 })
    const newest = (await batchesOf('BZB-40')).toSorted((a, b) => b.id - a.id)[0]
    expect(newest?.unit_cost, file).toBe(cost)
  }
})

test('codes that Excel has cut short make no product, nor do dashes and «б/н»', async () => {
  const file = 'Артикул;Назва;Кількість\n4,82E+12;Чашка;5\n4,82E+12;Блюдце;3\n—;Ложка;2\nб/н;Виделка;2\nSAUCER;Блюдце;3'
  const answer = await sendFile('/api/manual/import-file', file, 'goods.csv')
  expect(answer.json()).toMatchObject({ created: 1, updated: 0 })
})

test('a barcode that several goods of a file bear means none of them until the seller chooses', async () => {
  const file =
    'Артикул;Назва;Штрих-код\nSOCK-S;Шкарпетки S;4820000077001\nSOCK-M;Шкарпетки M;4820000077001\nGLOVE;Рукавиці S;4820000077002\nGLOVE;Рукавиці M;4820000077002\nHAT-1;Шапка;0036000291452\nB-12;Брелок;\nD-12;Дзвоник;'
  await sendFile('/api/manual/import-file', file, 'goods.csv')
  const meant = async (code: string) => (await ask(`GET /api/scan/resolve?code=${code}`)).body.sku
  for (const code of ['4820000077001', '4820000077002']) expect(await meant(code)).toBeUndefined()
  // A scanner leaves the first 0 of an American code out, and an article may be typed with Cyrillic letters.
  for (const code of ['0036000291452', '036000291452', encodeURIComponent('НАТ-1')])
    expect(await meant(code)).toBe('HAT-1')
  // The label "D-12", scanned with the Ukrainian keyboard on.
  expect(await meant(encodeURIComponent('В-12'))).toBe('D-12')
})

test('a model that a file with a column for each size leaves empty is sold out', async () => {
  const leftOf = async (line: string) => {
    await sendFile('/api/manual/import-file', `Артикул;Назва;Ціна;S;M\n${line}`, 'goods.csv')
    return [(await rowOf('GRID-S')).qty, (await rowOf('GRID-M')).qty]
  }
  expect(await leftOf('GRID;Туніка;900;3;4')).toEqual([3, 4])
  expect(await leftOf('GRID;Туніка;900;;4')).toEqual([0, 4])
  expect(await leftOf('GRID;Туніка;900;;')).toEqual([0, 0])
})

test('sizes that share an article in a file become one product, each with its pieces and its barcode', async () => {
  const header = 'Артикул;Штрихкод;Назва;Розмір;Кількість;Ціна'
  const first = 'SHK-1;4820000088001;Шкарпетки вовняні;36-38;5;120'
  const more = 'SHK-1;4820000088002;Шкарпетки вовняні;39-41;4;120\nSHK-1;4820000088003;Шкарпетки вовняні;42-44;3;130'
  const send = (file: string, dry_run = '0') =>
    sendFile('/api/manual/import-file', `${header}\n${file}`, 'goods.csv', { dry_run }).then((answer) => answer.json())
  const made = async () => {
    const { items } = (await ask('GET /api/manual/products')).body
    return items.filter((one: { name_uk: string }) => one.name_uk.startsWith('Шкарпетки вовняні'))
  }
  // One size alone is a plain product, and gets its sizes with the next file.
  await send(first)
  expect(await made()).toMatchObject([{ name_uk: 'Шкарпетки вовняні, 36-38', sku: 'SHK-1', qty: 5, variations: [] }])
  expect((await send(`${first}\n${more}`, '1')).stats).toMatchObject({
    items: 1,
    existing: 1,
    sizes: 3,
    merged: 0,
    units: 12,
  })
  for (let times = 2; times > 0; times--)
    expect(await send(`${first}\n${more}`)).toMatchObject({ created: 0, updated: 1 })
  const sizes = [
    { size: '36-38', sku: 'SHK-1-36-38', qty: 5, price: null },
    { size: '39-41', sku: 'SHK-1-39-41', qty: 4, price: null },
    { size: '42-44', sku: 'SHK-1-42-44', qty: 3, price: 130 },
  ]
  expect(await made()).toMatchObject([
    { name_uk: 'Шкарпетки вовняні', sku: 'SHK-1', qty: 12, price: 120, variations: sizes },
  ])
  expect((await ask('GET /api/scan/resolve?code=4820000088002')).body).toMatchObject({ sku: 'SHK-1-39-41' })
  expect((await allRows()).filter(({ sku, qty }) => sku.startsWith('SHK-1') && qty)).toHaveLength(3)

  // By its own article, in a list that knows the model alone, a size keeps its name.
  await sendFile('/api/manual/import-file', 'Артикул;Назва;Кількість\nSHK-1-39-41;Шкарпетки;9', 'counts.csv')
  expect(await rowOf('SHK-1-39-41')).toMatchObject({ name: expect.stringContaining('39-41'), qty: 9 })
})

test('the price of a new model that stands in its first line alone is that of all its sizes', async () => {
  const file = 'Артикул;Назва;Розмір;Кількість;Ціна\nSHT-1;Штани;S;5;700\nSHT-1;Штани;M;4;'
  await sendFile('/api/manual/import-file', file, 'goods.csv')
  const { items } = (await ask('GET /api/manual/products')).body
  expect(items.find(({ sku }: ManualProductRecord) => sku === 'SHT-1')).toMatchObject({
    price: 700,
    variations: [{ price: null }, { price: null }],
  })
})

test('a later file of other sizes, or of the model alone, finds the sizes that are there', async () => {
  const header = 'Артикул;Назва;Колір;Розмір;Кількість;Ціна'
  const send = async (lines: string, dry_run = '0') =>
    (await sendFile('/api/manual/import-file', lines, 'goods.csv', { dry_run })).json()
  const sizes = async () => {
    const { items } = (await ask('GET /api/manual/products')).body
    const made: ManualProductRecord[] = items.filter(({ name_uk }: ManualProductRecord) => name_uk.startsWith('Пальто'))
    return made.map(({ name_uk, variations }) => [
      name_uk,
      ...variations.map(({ size, qty, price }) => `${size}: ${qty} à ${price}`),
    ])
  }
  await send(`${header}\nPZ;Пальто;Чорний;S;5;1800\nPZ;Пальто;Чорний;M;4;1800\nPZ;Пальто;Білий;S;2;1800`)
  const files = [
    // The whole model: its price, and no pieces of any size.
    ['Артикул;Назва;Кількість;Ціна\nPZ;Пальто;9;1990', ['5 à null', '4 à null', '2 à null']],
    [`${header}\nPZ;Пальто;Чорний;S;3;1990\nPZ;Пальто;Чорний;M;1;1990`, ['3 à null', '1 à null', '2 à null']],
    [`${header}\nPZ;Пальто;Білий;S;6;1700`, ['3 à null', '1 à null', '6 à 1700']],
  ] as const
  for (const [file, [blackS, blackM, white]] of files) {
    const { stats } = await send(file, '1')
    expect(stats).toMatchObject({ items: 1, new: 0, uncounted: file === files[0][0] ? 1 : 0 })
    await send(file)
    expect(await sizes()).toEqual([['Пальто', `Чорний, S: ${blackS}`, `Чорний, M: ${blackM}`, `Білий, S: ${white}`]])
  }
  // A new size that nobody has counted isn't sold out: its card at a marketplace would be taken off sale.
  await send('Артикул;Назва;Колір;Розмір\nPZ;Пальто;Білий;XL')
  expect(await rowOf('PZ-bilyi-XL')).toMatchObject({ name: 'Пальто, Білий, XL', qty: null })

  // The supplier's invoice names them the same way, here with a Cyrillic "М"; one line says nothing of the size.
  const invoice = 'Артикул;Назва;Колір;Розмір;К-сть;Ціна\nPZ;Пальто;чорне;М;10;700\nPZ;Пальто;;;5;700'
  expect((await sendFile('/api/batches/import-csv', invoice, 'invoice.csv')).json()).toMatchObject({
    created: 1,
    failed: [{ row: 3, error: 'не зрозуміло, який це розмір товару' }],
  })
  expect(await rowOf('PZ-chornyi-M')).toMatchObject({ qty: 11, cost_price: 700 })
  const costs = await sendFile('/api/master-stock/costs-file', 'Артикул;Собівартість\nPZ;650', 'costs.csv')
  expect(costs.json()).toMatchObject({ updated: 4, not_found: 0 })
})

test("a supplier's invoice may name a size in the name alone", async () => {
  const send = (url: string, lines: string) => sendFile(url, `Артикул;Назва;К-сть;Ціна\n${lines}`, 'goods.csv')
  await send('/api/manual/import-file', 'LSN;Лосини чорні S;1;300\nLSN;Лосини сірі S;1;300')
  expect((await send('/api/batches/import-csv', 'LSN;Лосини сірі S;4;90')).json()).toMatchObject({ created: 1 })
  expect([await rowOf('LSN-siri-S'), await rowOf('LSN-chorni-S')]).toMatchObject([{ qty: 5 }, { qty: 1 }])
})

test("a supplier's invoice adds no other sizes to the only one that there has been so far", async () => {
  const send = (url: string, lines: string) => sendFile(url, `Артикул;Назва;Розмір;К-сть;Ціна\n${lines}`, 'goods.csv')
  await send('/api/manual/import-file', 'BLZ;Блуза;L;5;300')
  const answer = await send('/api/batches/import-csv', 'BLZ;Блуза;M;4;90\nBLZ;Блуза;L;3;90')
  expect(answer.json()).toMatchObject({
    created: 1,
    failed: [{ row: 2, error: 'не зрозуміло, який це розмір товару' }],
  })
  expect(await rowOf('BLZ')).toMatchObject({ qty: 8 })
})

test('a size that a later file calls otherwise is known by its barcode, and every size can be printed as one', async () => {
  const header = 'Артикул;Штрихкод;Назва;Колір;Розмір;Кількість'
  const codes = ['4820000099001', '4820000099002', '4820000099003']
  const send = (...sizes: string[]) =>
    sendFile(
      '/api/manual/import-file',
      [header, ...sizes.map((size, place) => `СК-7;${codes[place]};Спідниця;${size}`)].join('\n'),
      'goods.csv',
    )
  const made = async () => (await allRows()).filter(({ name, qty }) => name.startsWith('Спідниця') && qty !== null)
  await send('чорн;S;5', 'малин;S;4', 'мʼята;М;3')
  const before = await made()
  const skus = codes.map(async (code) => (await ask(`GET /api/scan/resolve?code=${code}`)).body.sku)
  expect(await Promise.all(skus)).toEqual(['CK-7-chorn-S', 'CK-7-malyn-S', 'CK-7-miata-M'])
  await send('чорний;S;2', 'малиновий;S;4', 'мʼятний;М;3')
  expect((await made()).map(({ sku, qty }) => [sku, qty])).toEqual(
    before.map(({ sku, qty }) => [sku, sku === 'CK-7-chorn-S' ? 2 : qty]),
  )
})

/** Sends lines of one article, "name|colour|size|pieces", and tells the own products that it then has. */
async function sendGoods(
  sku: string,
  lines: readonly string[],
  titles = 'Назва|Колір|Розмір|Кількість',
  fields?: Record<string, string>,
) {
  const file = [`Артикул|${titles}`, ...lines.map((line) => `${sku}|${line}`)].join('\n')
  await sendFile('/api/manual/import-file', file.replaceAll('|', ';'), 'goods.csv', fields)
  const items: ManualProductRecord[] = (await ask('GET /api/manual/products')).body.items
  return items.filter((one) => one.sku === sku)
}
const withSizes = ({ name_uk, variations }: ManualProductRecord) => [
  name_uk,
  ...variations.map(({ size, qty }) => `${size}: ${qty}`),
]

test.each([
  ['Кофта|Малиновий', 'Кофта|Білий', ['Малиновий', 'Білий']],
  ['Кофта чорна|чорний', 'Кофта біла|білий', ['чорний', 'білий']],
  ['Кофта|леопард', 'Кофта|тай-дай', ['леопард', 'тай-дай']],
  ['Кофта|чорно-білий', 'Кофта|чорний', ['чорно-білий', 'чорний']],
  ['Кофта|темно-синій', 'Кофта|синій', ['темно-синій', 'синій']],
  ['Кофта|чорний', 'Кофта|чорний меланж', ['чорний', 'чорний меланж']],
])('a model of one colour, "%s", that gets another, "%s", has the pieces of each', async (first, second, colors) => {
  const sku = `KFT-${first}-${second}`.replaceAll('|', '-')
  const send = (told: string, qty: number) => sendGoods(sku, [`${told}|S|${qty}`, `${told}|M|${qty}`])
  await send(first, 2)
  const [one, other] = colors
  for (const [told, qty] of [[second, 3] as const, [first, 2] as const, [second, 3] as const])
    expect((await send(told, qty)).map(withSizes)).toEqual([
      ['Кофта', `${one}, S: 2`, `${one}, M: 2`, `${other}, S: 3`, `${other}, M: 3`],
    ])
  expect((await allRows()).map(({ name }) => name)).toContain(`Кофта · ${colors[0]}, S`)
})

test('articles that only sound alike have sizes of their own', async () => {
  const lines = ['ПЛ-5;Плащ;S;2', 'ПЛ-5;Плащ;M;3', 'PL-5;Сумка;S;7', 'PL-5;Сумка;M;8']
  await sendFile('/api/manual/import-file', ['Артикул;Назва;Розмір;Кількість', ...lines].join('\n'), 'goods.csv')
  expect([await rowOf('ПЛ-5-S'), await rowOf('PL-5-S')]).toMatchObject([{ qty: 2 }, { qty: 7 }])
})

test.each([
  [
    'dashes of another kind',
    'N1',
    ['Носки||36-38|5', 'Носки||39-41|4'],
    ['Носки||36–38|2'],
    ['Носки', '36-38: 2', '39-41: 4'],
  ],
  [
    'a colour that is a part of another',
    'N2',
    ['Чохол|матовий синій||7', 'Чохол|чорний||5'],
    ['Чохол|синій||1'],
    ['Чохол', 'матовий синій: 7', 'чорний: 5', 'синій: 1'],
  ],
  [
    'sizes in the names alone',
    'N3',
    ['Майка біла S|||5', 'Майка біла M|||6', 'Майка чорна M|||7'],
    ['Майка біла S|||4', 'Майка біла M|||3'],
    ['Майка', 'біла S: 4', 'біла M: 3', 'чорна M: 7'],
  ],
  [
    'one colour, then another',
    'N4',
    ['Кофта чорна|Чорний|S|5', 'Кофта чорна|Чорний|M|6'],
    ['Кофта біла|Білий|S|1', 'Кофта біла|Білий|M|2'],
    ['Кофта', 'Чорний, S: 5', 'Чорний, M: 6', 'Білий, S: 1', 'Білий, M: 2'],
  ],
  [
    'one colour that no other goods have',
    'N5',
    ['Фартух|леопард|S|5', 'Фартух|леопард|M|6'],
    ['Фартух|леопард|M|4'],
    ['Фартух', 'леопард, S: 5', 'леопард, M: 4'],
  ],
  [
    'colours in the names, and other sizes of each',
    'N6',
    ['Туніка біла||S|5', 'Туніка чорна||S|7', 'Туніка чорна||M|6'],
    ['Туніка біла||S|1', 'Туніка чорна||M|2'],
    ['Туніка', 'біла, S: 1', 'чорна, S: 7', 'чорна, M: 2'],
  ],
  [
    'half sizes in the names, and colours in a column',
    'N7',
    ['Кеди 42|індиго||5', 'Кеди 42,5|індиго||6', 'Кеди 42|меланж||7', 'Кеди 42,5|меланж||8'],
    ['Кеди 42,5|меланж||1'],
    ['Кеди', '42, індиго: 5', '42,5, індиго: 6', '42, меланж: 7', '42,5, меланж: 1'],
  ],
  [
    'a new size of the colour so far beside a new colour',
    'N8',
    ['Жилет|чорний|S|5', 'Жилет|чорний|M|6'],
    ['Жилет|чорний|L|1', 'Жилет|меланж|S|2'],
    ['Жилет', 'чорний, S: 5', 'чорний, M: 6', 'чорний, L: 1', 'меланж, S: 2'],
  ],
  ['one size, then another', 'N15', ['Парка||L|5'], ['Парка||M|3'], ['Парка', 'M: 3', 'L: 5']],
  [
    'one size that the name tells, then others',
    'N14',
    ['Парео L|||5'],
    ['Парео S|||1', 'Парео M|||2'],
    ['Парео', 'S: 1', 'M: 2', 'L: 5'],
  ],
  ['one size, then others', 'N9', ['Худі||L|5'], ['Худі||S|1', 'Худі||M|2'], ['Худі', 'S: 1', 'M: 2', 'L: 5']],
  [
    'one colour in the name, then another',
    'N10',
    ['Термос бордо||S|5', 'Термос бордо||M|6'],
    ['Термос чорний||S|1', 'Термос чорний||M|2'],
    ['Термос', 'бордо, S: 5', 'бордо, M: 6', 'чорний, S: 1', 'чорний, M: 2'],
  ],
  [
    'a new size that the name alone tells',
    'N11',
    ['Поло||S|5', 'Поло||M|6'],
    ['Поло XL|||1'],
    ['Поло', 'S: 5', 'M: 6', 'XL: 1'],
  ],
  [
    'sizes written in another way',
    'N77',
    ['Виріб||37.5|3', 'Виріб||180х200|4', 'Виріб||XXL|1'],
    ['Виріб||37,5|2', 'Виріб||180×200 см|5', 'Виріб||2XL|6'],
    ['Виріб', '37.5: 2', '180х200: 5', 'XXL: 6'],
  ],
  [
    'sizes that only their column knows',
    'N12',
    ['Шапка|чорний|дитячий|5', 'Шапка|чорний|дорослий|6'],
    ['Шапка|чорний|дорослий|1'],
    ['Шапка', 'чорний, дитячий: 5', 'чорний, дорослий: 1'],
  ],
  [
    'sizes that are plain words of the names, a new one among them, under another name of the model',
    'N21',
    ['Комплект полуторний|||4', 'Комплект двоспальний|||6', 'Комплект євро|||5'],
    ['Комплект Люкс сімейний|||3', 'Комплект Люкс євро|||1'],
    ['Комплект', 'полуторний: 4', 'двоспальний: 6', 'євро: 1', 'Люкс сімейний: 3'],
  ],
  [
    'words beside the numbers of sizes',
    'N22',
    ['Плед полуторний 150х215|||4', 'Плед євро 200х220|||5'],
    ['Плед євро 200х220|||1'],
    ['Плед', 'полуторний 150х215: 4', 'євро 200х220: 1'],
  ],
  [
    'another colour under another name',
    'N23',
    ['Сумка шопер|чорна||5'],
    ['Сумка-шопер екошкіра|біла||4'],
    ['Сумка-шопер екошкіра', 'біла: 4', 'чорна: 5'],
  ],
  [
    'a number that all lines of the later file have',
    'N24',
    ['Лампа 7W E27|||4', 'Лампа 10W E27|||6', 'Лампа 7W E14|||5'],
    ['Лампа 10W E27|||3', 'Лампа 15W E27|||1'],
    ['Лампа', '7W E27: 4', '10W E27: 3', '7W E14: 5', '15W E27: 1'],
  ],
  [
    'jeans of two numbers under another name',
    'N26',
    ['Джинси||30/32|3', 'Джинси||31/32|4'],
    ['Джинси класичні||30/32|1', 'Джинси класичні||32/30|2'],
    ['Джинси', '30/32: 1', '31/32: 4', '32/30: 2'],
  ],
  [
    'the same colours of other kinds',
    'N27',
    ['Сатин євро|синій||3', 'Сатин євро|білий||4'],
    ['Сатин євро|білий||1', 'Сатин дитячий|синій||2'],
    ['Сатин', 'євро, синій: 3', 'євро, білий: 1', 'дитячий, синій: 2'],
  ],
  [
    'one size alone, under another name of its product',
    'N28',
    ['Кава Арабіка 250 г|||3', 'Кава Арабіка 1 кг|||4'],
    ['Кава Преміум Арабіка 250 г|||1'],
    ['Кава Арабіка', '250 г: 1', '1 кг: 4'],
  ],
  [
    'a new size alone, which begins as another does',
    'N29',
    ['Чохол iPhone 13|||3', 'Чохол iPhone 14|||4'],
    ['Чохол iPhone 13 Pro|||1'],
    ['Чохол iPhone', '13: 3', '14: 4', '13 Pro: 1'],
  ],
  [
    'pieces whose line says less than the others',
    'N25',
    ['Покривало|||4', 'Покривало дитяче|||6'],
    ['Покривало|||3'],
    ['Покривало', 'без розміру: 3', 'дитяче: 6'],
  ],
])('a later file of some sizes leaves names and other pieces alone: %s', async (_what, sku, first, later, product) => {
  for (const lines of [first, later]) await sendGoods(sku, lines)
  expect((await sendGoods(sku, later)).map(withSizes)).toEqual([product])
})

test.each([
  ['chosen by hand', 'Варіант виконання', { sku: 0, name: 1, size: 2, qty: 3 }],
  ['that told the lengths apart', 'Довжина', undefined],
])('a column %s tells the size in a later file too', async (_what, title, chosen) => {
  const [sku, titles] = [`CBL-${title}`, `Назва|${title}|Кількість`]
  await sendGoods(sku, ['Кабель|1 м|5', 'Кабель|2 м|6'], titles, chosen && { mapping: JSON.stringify(chosen) })
  expect((await sendGoods(sku, ['Кабель|2 м|4'], titles)).map(withSizes)).toEqual([['Кабель', '1 м: 5', '2 м: 4']])
})

test('goods of another colour are told from those that came before, also where the seller has changed their name', async () => {
  const [black] = await sendGoods('RDN', ['Реглан|чорний|S|5', 'Реглан|чорний|M|5'])
  await ask(`PATCH /api/manual/products/${black?.id}`, { ...black, name_uk: 'Реглан теплий' })
  const [made] = await sendGoods('RDN', ['Реглан|білий|S|2', 'Реглан|білий|M|2'])
  expect(made && withSizes(made).slice(1)).toEqual([
    ...['чорний, S: 5', 'чорний, M: 5'],
    ...['білий, S: 2', 'білий, M: 2'],
  ])
})

test('sizes that were made by hand are those that the names of a file tell', async () => {
  const sku = 'CVR'
  const variations = ['13', '13 Pro'].map((size) => ({
    size,
    sku: `${sku}-${size}`,
    price: null,
    cost_price: null,
    qty: 2,
  }))
  await ask('POST /api/manual/products', { name_uk: 'Чохол iPhone', sku, price: 300, qty: 0, variations })
  const made = await sendGoods(sku, ['Чохол iPhone 13 Pro|||7', 'Чохол iPhone 14|||9'])
  expect(made.map(withSizes)).toEqual([['Чохол iPhone', '13: 2', '13 Pro: 7', '14: 9']])
})

test('a size whose colour the seller has renamed is the same for a file that goes on calling it as before', async () => {
  const lines = ['Бодлер|хакі|S|5', 'Бодлер|білий|S|6', 'Бодлер|хакі|M|7']
  const [made] = await sendGoods('BDL', lines)
  const [khaki, ...others] = made?.variations ?? []
  await ask(`PATCH /api/manual/products/${made?.id}`, {
    ...made,
    variations: [{ ...khaki, size: 'олива, S' }, ...others],
  })
  expect((await sendGoods('BDL', lines)).map(withSizes)).toEqual([
    ['Бодлер', 'олива, S: 5', 'білий, S: 6', 'хакі, M: 7'],
  ])
})

test('goods that come one by one, each with an article, have their colour in the name', async () => {
  const send = (line: string) => sendFile('/api/manual/import-file', `Артикул;Назва;Колір;Розмір\n${line}`, 'goods.csv')
  for (const line of ['TOP-1;Топ літній;чорний;S', 'TOP-2;Топ літній;чорний;M', 'TOP-3;Топ літній;леопард;M'])
    await send(line)
  expect(await Promise.all(['TOP-1', 'TOP-2', 'TOP-3'].map(async (sku) => (await rowOf(sku)).name))).toEqual([
    'Топ літній, чорний, S',
    'Топ літній, чорний, M',
    'Топ літній, леопард, M',
  ])
})

test('where each size has an article, a file may correct what size it is', async () => {
  for (const [first, second] of [
    ['38', '40'],
    ['44', '46'],
  ]) {
    const lines = [`GLF-1;Гольф;${first};5`, `GLF-2;Гольф;${second};6`]
    await sendFile('/api/manual/import-file', ['Артикул;Назва;Розмір;Кількість', ...lines].join('\n'), 'goods.csv')
  }
  const rows = (await allRows()).filter(({ sku }) => sku.startsWith('GLF'))
  expect(rows.map(({ sku, name, qty }) => [sku, name, qty]).sort()).toEqual([
    ['GLF-1', 'Гольф, 44', 5],
    ['GLF-2', 'Гольф, 46', 6],
  ])
})

test("a size that bears its product's article is the one that a file counts by it", async () => {
  const sizes = ['CAP', 'CAP-M'].map((sku, place) => ({
    size: 'SM'[place],
    sku,
    price: null,
    cost_price: null,
    qty: 2,
  }))
  await ask('POST /api/manual/products', { name_uk: 'Кепка', sku: 'CAP', price: 300, qty: 0, variations: sizes })
  await sendFile('/api/manual/import-file', 'Артикул;Назва;Кількість\nCAP;Кепка;9', 'counts.csv')
  expect([await rowOf('CAP'), await rowOf('CAP-M')]).toMatchObject([{ qty: 9 }, { qty: 2 }])
})

test.each([
  ['no quantities', 'Ціна', ['900', '900'], [['VEST', 30, 300]]],
  [
    'quantities',
    'Кількість',
    ['10', '20'],
    [
      ['VEST-S', 10, 300],
      ['VEST-M', 20, 300],
    ],
  ],
])('a product that a file knows in sizes, with %s, keeps its pieces and its cost', async (_, title, told, wanted) => {
  const vest = { name_uk: 'Жилет', sku: 'VEST', qty: 30, price: 800, cost_price: 300 }
  const { id } = (await ask('POST /api/manual/products', vest)).body
  const lines = ['S', 'M'].map((size, place) => `VEST;Жилет;${size};${told[place]}`)
  await sendFile('/api/manual/import-file', [`Артикул;Назва;Розмір;${title}`, ...lines].join('\n'), 'goods.csv')
  const rows = (await allRows()).filter(({ sku, qty }) => sku.startsWith('VEST') && qty)
  const byName = (one: unknown[], other: unknown[]) => String(other[0]).localeCompare(String(one[0]))
  expect(rows.map(({ sku, qty, cost_price }) => [sku, qty, cost_price]).sort(byName)).toEqual(wanted)
  await ask(`DELETE /api/manual/products/${id}`)
})

test('goods that were renamed and deleted come back under the article that a file names, with its cost', async () => {
  const pen = { name_uk: 'Ручка', sku: 'PEN', qty: 3, cost_price: 40 }
  const { id } = (await ask('POST /api/manual/products', pen)).body
  const sell = (sku: string) => ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 90 }] })
  await sell('PEN')
  await ask(`PATCH /api/manual/products/${id}`, { ...pen, sku: 'PEN-2', qty: 2 })
  await sell('PEN-2')
  await ask(`DELETE /api/manual/products/${id}`)
  const file = 'Артикул,Назва,Кількість,Собівартість\nPEN,Ручка,5,40'
  await sendFile('/api/manual/import-file', file, 'goods.csv')
  expect(await rowOf('PEN')).toMatchObject({
    qty: 5,
    cost_price: 40,
    variations: [{ marketplace: 'manual', price: null }],
  })
})

test('deleted goods that are bought again stay in the list once they are sold out', async () => {
  const { id } = (await ask('POST /api/manual/products', { name_uk: 'Олівець', sku: 'PENCIL', qty: 2 })).body
  const sell = () => ask('POST /api/manual/orders', { items: [{ sku: 'PENCIL', qty: 1, price: 20 }] })
  const listed = async () => (await allRows()).flatMap(({ sku, qty }) => (sku === 'PENCIL' ? qty : []))
  await sell()
  await ask(`DELETE /api/manual/products/${id}`)
  expect(await listed()).toEqual([])
  const lines = [{ sku: 'PENCIL', qty: 1, unit_cost: 8 }]
  await ask('POST /api/accounting/receipts', { supplier_name: 'Канцелярія', doc_date: today, lines })
  await sell()
  expect(await listed()).toEqual([0])
})

test('a supplier whose name is typed with other signs is owed for both deliveries', async () => {
  const lines = [{ sku: 'TK-450', qty: 1, unit_cost: 30 }]
  for (const supplier_name of ['ТОВ «Глиняна п’ятірка»', 'Тов "Глиняна пʼятірка"'])
    await ask('POST /api/accounting/receipts', { supplier_name, doc_date: today, lines })
  const { items } = (await ask('GET /api/accounting/suppliers')).body
  const found = items.filter(({ name }: { name: string }) => name.includes('Глиняна'))
  expect(found).toMatchObject([{ receipts: 2, debt: 60 }])
})

test('goods that go back to their supplier are not owed for, and other write-offs are', async () => {
  const sku = 'TK-450'
  const lines = [{ sku, qty: 13, unit_cost: 100 }]
  await ask('POST /api/accounting/receipts', { supplier_name: 'Повернення', doc_date: today, delivery_cost: 26, lines })
  const [batch] = (await batchesOf(sku)).toSorted((a, b) => b.id - a.id)
  const writeOff = (qty: number, note: string) => ask(`POST /api/batches/${batch?.id}/write-off`, { qty, note })
  await writeOff(5, 'Повернення постачальнику')
  await writeOff(1, 'брак')
  await writeOff(1, 'повернення від покупця')
  await ask('POST /api/master-stock/batch', { sku, qty: -2, note: 'повернення постачальнику' })
  const { items } = (await ask('GET /api/accounting/suppliers')).body
  expect(items.find(({ name }: { name: string }) => name === 'Повернення').debt).toBe(626)
  const [{ id }] = (await ask('GET /api/accounting/receipts')).body.items
  const receipt = (await ask(`GET /api/accounting/receipts/${id}`)).body
  expect(receipt).toMatchObject({ sum: 626, items: [{ qty: 13, returned: 7, sold: 2 }] })
})

test('two older suppliers whose names differ in a sign keep a balance each', async () => {
  const names = ['Глина Дар’я', 'Глина Дарʼя']
  inStore(({ supplier }) => {
    for (const name of names) supplier.put({ id: supplier.nextId(), name, opening: { debt: 10, date: today } })
  })
  const { id } = (await ask('POST /api/production/suppliers', { name: names[1] })).body
  await ask(`POST /api/production/suppliers/${id}/payments`, { amount: 30 })
  const file = `Контрагент;Борг\n${names[1]};50\n${names[0]};100`
  await sendFile('/api/accounting/suppliers/opening', file, '631.csv', { date: today })
  const { items } = (await ask('GET /api/accounting/suppliers')).body
  const found = items.filter(({ name }: { name: string }) => name.includes('Глина'))
  expect(found).toMatchObject([
    { name: names[0], debt: 100 },
    { name: names[1], debt: 20 },
  ])
})

test.each([
  ['of one piece', 'Артикул;Собівартість\nTK-450;71,5\nРазом;71,5', 71.5],
  ['of one piece, above what all are worth', 'Артикул;Кількість;Собівартість\nTK-450;4;73\nРазом;4;292', 73],
  ['of all pieces, in a report of 1C', 'Артикул;Кількість;Собівартість\nTK-450;4,000;288,00\nРазом;4,000;288,00', 72],
])('a file of costs names that %s', async (_what, file, cost_price) => {
  const answer = await sendFile('/api/master-stock/costs-file', file, 'costs.csv')
  expect(answer.json()).toEqual({ updated: 1, not_found: 0, skipped: 0 })
  expect(await rowOf('TK-450')).toMatchObject({ cost_price })
})

test('a file that tells no cost of one piece is refused', async () => {
  const answer = await sendFile('/api/master-stock/costs-file', 'Артикул;Вартість\nTK-450;288', 'costs.csv')
  expect(answer.statusCode).toBe(400)
})

test("the balance sheet of the suppliers' account is read with its header of two lines", async () => {
  const file = [
    'Оборотно-сальдова відомість по рахунку 631;;;;;;',
    'Рахунок;Сальдо на початок періоду;;Обороти за період;;Сальдо на кінець періоду;',
    'Контрагенти;Дебет;Кредит;Дебет;Кредит;Дебет;Кредит',
    '631;;700;500;900;200;1 300,50',
    'ТОВ Глина;;700;;600,5;;1 300,50',
    'Договір № 7;;700;;600,5;;1 300,50',
    'ФОП Піч, договір 3;;;500;300;200;',
    'Разом;;700;500;900;200;1 300,50',
  ]
  const answer = await sendFile(`/api/accounting/suppliers/opening`, file.join('\n'), '631.csv', {
    date: today,
    preview: '1',
  })
  const items = [
    { name: 'ТОВ Глина', debt: 1300.5 },
    { name: 'ФОП Піч, договір 3', debt: -200 },
  ]
  expect(answer.json()).toMatchObject({ we_owe: 1300.5, prepaid: 200, items })

  const inDollars = 'Контрагент;Борг, $\nShenzhen Ltd;100'
  const read = await sendFile('/api/accounting/suppliers/opening', inDollars, 'debts.csv', {
    date: today,
    preview: '1',
  })
  expect(read.json()).toMatchObject({ we_owe: 4150 })
})

test.each([
  ['Артикул;Номенклатура;Кількість;;;', ';;Початковий залишок;Прихід;Витрата;Кінцевий залишок', '10;5;12;3'],
  ['', 'Артикул;Номенклатура;Початковий залишок;Прихід;Витрата;Залишок', '10;5;12;3'],
  [
    'Артикул;Номенклатура;Початковий залишок;;Кінцевий залишок;',
    ';;Кількість;Вартість;Кількість;Вартість',
    '10;400;3;120',
  ],
])('a sheet of the warehouses brings what is left at the end, not what was there at first (%#)', async (...file) => {
  await sendFile('/api/manual/import-file', file.join('\n').replace(/.*$/, 'LADLE;Ополоник;$&'), 'goods.csv')
  expect(await rowOf('LADLE')).toMatchObject({ name: 'Ополоник', qty: 3 })
  await ask('POST /api/master-stock/set', { sku: 'LADLE', qty: 0 })
})

test('a workbook brings goods, but no quantity for a kit', async () => {
  const kit = await rowOf('NABIR-CHAI')
  const columns = ['Артикул', 'Назва', 'Кількість', 'Собівартість'].map((title) => ({ title }))
  const rows = [
    ['BOWL', 'Миска', 4, 12.5],
    [kit.sku, kit.name, 500, null],
  ]
  const file = new Uint8Array(await workbookBytes([{ name: 'Товари', columns, rows }]))
  const answer = await sendFile('/api/manual/import-file', file, 'goods.xlsx')
  expect(answer.json()).toMatchObject({ created: 1, updated: 1 })
  expect(await rowOf('BOWL')).toMatchObject({ qty: 4, cost_price: 12.5 })
  expect((await rowOf(kit.sku)).qty).toBe(kit.qty)
})

test('what expires first is sold first, what has expired is sold last and written off first; dollars are converted once', async () => {
  const sku = 'ORG-STL'
  await ask(`PATCH /api/master-stock/${sku}/expiry`, { track_expiry: true })
  const days = ['2020-01-01', '2040-01-01', '2035-01-01']
  const terms = { cost_price: 2, currency: 'USD', exchange_rate: 40 }
  for (const address of ['/api/master-stock/batch', '/api/batches'])
    expect((await ask(`POST ${address}`, { sku, qty: 6, ...terms })).status).toBe(400)
  const expiry_rows = days.map((expires_at) => ({ qty: 2, expires_at }))
  await ask('POST /api/master-stock/batch', { sku, qty: 6, ...terms, expiry_rows })
  await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 3, price: 400 }] })
  const left = async () => {
    const batches = await batchesOf(sku)
    return days.map((day) => batches.find(({ expires_at }) => expires_at === day)?.qty_remaining)
  }
  expect(await left()).toEqual([2, 1, 0])
  expect(await rowOf(sku)).toMatchObject({ qty: 3, cost_price: 80, expired_qty: 2 })
  await ask('POST /api/master-stock/delta', { sku, delta: -1 })
  expect(await left()).toEqual([1, 1, 0])
  await ask('POST /api/master-stock/set', { sku, qty: 1 })
  expect(await left()).toEqual([0, 1, 0])
  expect((await ask('POST /api/master-stock/set', { sku, qty: -1 })).status).toBe(400)
})

test('perishables that arrive without a date are asked about until they have one, and keep it when costs are spread', async () => {
  const sku = 'YOGURT'
  await ask('POST /api/manual/products', { name_uk: 'Йогурт', sku })
  await ask(`PATCH /api/master-stock/${sku}/expiry`, { track_expiry: true })
  const hint = async () => {
    const { hints } = (await ask('GET /api/me/setup-status')).body
    return hints.find(({ id }: { id: string }) => id === 'stock_undated')?.title
  }
  const waysIn: [address: string, body: object][] = [
    ['scan/intake', { items: [{ sku, qty: 2, unit_cost: 30 }] }],
    ['accounting/receipts', { supplier_name: 'Тест', doc_date: today, lines: [{ sku, qty: 2, unit_cost: 30 }] }],
  ]
  for (const [place, [address, body]] of waysIn.entries()) {
    expect(await hint(), address).toBeUndefined()
    expect((await ask(`POST /api/${address}`, body)).status).toBeLessThan(300)
    expect(await hint(), address).toContain(sku)
    const [batch] = await batchesOf(sku)
    await ask(`PATCH /api/batches/${batch?.id}/expiry`, { expires_at: `204${place}-01-01` })
  }

  await ask('POST /api/master-stock/set', { sku, qty: 5 })
  await ask('POST /api/master-stock/seed-batches', { sku, batches: [{ qty: 5, unit_cost: 40 }] })
  const spread = (await batchesOf(sku)).filter(({ qty_remaining }) => qty_remaining > 0)
  expect(spread.map(({ expires_at, qty_remaining }) => [expires_at, qty_remaining]).sort()).toEqual([
    [null, 1],
    ['2040-01-01', 2],
    ['2041-01-01', 2],
  ])
  expect(await rowOf(sku)).toMatchObject({ qty: 5, cost_price: 40 })
})

test('a card whose article has changed takes its pieces along, and they count once', async () => {
  const [old, present] = ['CUP-OLD', 'CUP']
  await ask('POST /api/manual/products', { name_uk: 'Чашка', sku: present, qty: 3 })
  inStore((store) => {
    const card = {
      shop_id: 1,
      marketplace: 'rozetka',
      sku: old,
      name: 'Чашка',
      price: 90,
      qty: 0,
      platform_sku: present,
    }
    addCard(store, card, now())
  })
  await ask('POST /api/master-stock/batch', { sku: old, qty: 8, cost_price: 40 })
  const [card] = (await rowOf(old)).variations
  expect(card?.sku_conflict).toMatchObject({ here_qty: 8, there_qty: 3 })
  expect((await ask('POST /api/sku-links/resolve', { ...card, keep: 'here' })).status).toBeLessThan(300)
  expect([await rowOf(old), await rowOf(present)]).toMatchObject([undefined, { qty: 8, stock_value: 320 }])
  await expectBooksToAgree()
})

test('joined goods have the cost that only one of them had, until they are parted again', async () => {
  const [priced, other] = ['PLATE-A', 'PLATE-B']
  inStore((store) => {
    for (const sku of [priced, other])
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: 'Тарілка', price: 90, qty: 9 }, now())
  })
  await ask('POST /api/master-stock/cost', { sku: priced, cost_price: 40 })
  const cards = (await rowOf(priced)).variations
  await ask('POST /api/sku-links', { master_sku: other, cards })
  expect(await rowOf(other)).toMatchObject({ cost_price: 40, stock_value: 360 })
  await ask(`DELETE /api/sku-links/1/prom/${cards[0]?.product_id}`)
  expect([await rowOf(priced), await rowOf(other)]).toMatchObject([{ cost_price: 40 }, { cost_price: null }])
})

test('goods that have sold under two articles count once after their cards are joined; none is called sold out', async () => {
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  const skus = ['MUG-A', 'MUG-B']
  inStore((store) => {
    for (const [place, sku] of skus.entries())
      addCard(store, { shop_id: 1 + place, marketplace: 'prom', sku, name: 'Кухоль', price: 90, qty: 9 }, now())
  })
  await ask('POST /api/manual/orders', { shop_id: 0, items: skus.map((sku) => ({ sku, qty: 1, price: 90 })) })
  const batches = [2, 6].map((qty, place) => ({ qty, unit_cost: 40 + 10 * place }))
  await ask('POST /api/master-stock/seed-batches', { sku: 'MUG-B', batches })
  await ask('POST /api/master-stock/set', { sku: 'MUG-A', qty: 7 })
  await ask('POST /api/product-kits', { sku: 'MUGS', components: skus.map((sku) => ({ sku, qty: 1 })) })
  const cards = (await rowOf('MUG-B')).variations
  expect((await ask('POST /api/sku-links', { master_sku: 'MUG-A', cards })).body.linked).toBe(1)
  const value = 40 + 6 * 50
  expect([await rowOf('MUG-A'), await rowOf('MUG-B')]).toMatchObject([{ qty: 7, stock_value: value }, undefined])
  expect((await rowOf('MUGS')).qty).toBe(3)
  // Parted again, they get back what each has given.
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku: 'MUGS', qty: 1, price: 90 }] }))
    .body
  await ask(`DELETE /api/sku-links/2/prom/${cards[0]?.product_id}`)
  inStore((store) => changeStatus(store, store.order.get(id) as OrderFacts, 'canceled', now()))
  expect([await rowOf('MUG-A'), await rowOf('MUG-B')]).toMatchObject([{ qty: 7 }, { qty: 8 }])
  await ask('DELETE /api/product-kits?sku=MUGS')
  expect(soldOut()).toEqual([])
  await ask('POST /api/master-stock/set', { sku: 'MUG-A', qty: 0 })
  // Brought only once somebody has ordered it.
  await ask('POST /api/products/on-order', { sku: 'MUG-B', on: true })
  await ask('POST /api/master-stock/set', { sku: 'MUG-B', qty: 0 })
  expect(soldOut()).toEqual([expect.stringContaining('MUG-A')])
  await ask('PATCH /api/me/telegram', { telegram_chat_id: null })
  await expectBooksToAgree()
})

test('what names an article means the goods that it counts under: tied to others, tied elsewhere, untied again', async () => {
  const skus = ['POT-A', 'POT-B', 'POT-C']
  inStore((store) => {
    for (const sku of skus)
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: 'Горщик', price: 90, qty: 10 }, now())
  })
  const sell = async () =>
    (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku: 'POT-B', qty: 2, price: 90 }] })).body.id
  const orders = [await sell(), await sell(), await sell()]
  await ask('POST /api/scan/link', { sku: 'POT-B', code: '4820000009990' })
  await ask('POST /api/incoming', { sku: 'POT-B', qty: 5 })
  await ask('POST /api/product-kits', { sku: 'POTS', components: [{ sku: 'POT-B', qty: 2 }] })
  const [card] = (await rowOf('POT-B')).variations

  /** An old order is cancelled; who has its pieces now? */
  async function expectAllToMean(sku: string, kits: number) {
    const id = orders.pop() as number
    const before = (await rowOf(sku)).qty ?? 0
    expect((await ask('GET /api/scan/resolve?code=4820000009990')).body.sku).toBe(sku)
    expect((await ask('GET /api/master-stock/sellable?q=4820000009990')).body.items).toMatchObject([{ sku }])
    expect((await ask('GET /api/incoming')).body[0].sku).toBe(sku)
    expect((await ask(`GET /api/orders/${id}`)).body.items[0].sku).toBe(sku)
    inStore((store) => changeStatus(store, store.order.get(id) as OrderFacts, 'canceled', now()))
    expect((await rowOf(sku)).qty).toBe(before + 2)
    expect((await rowOf('POTS')).qty).toBe(kits)
  }
  await ask('POST /api/sku-links', { master_sku: 'POT-A', cards: [card] })
  await expectAllToMean('POT-A', 6)
  await ask('POST /api/sku-links', { master_sku: 'POT-C', cards: [card] })
  await expectAllToMean('POT-C', 6)
  await ask(`DELETE /api/sku-links/1/prom/${card?.product_id}`)
  expect((await rowOf('POT-B')).qty).toBe(4)
  await expectAllToMean('POT-B', 3)

  // Tied long ago, nobody knows what was sold of which: it begins with what the card holds.
  const ahead = clock.ahead()
  clock.setAhead(ahead - 2 * DAY)
  await ask('POST /api/sku-links', { master_sku: 'POT-A', cards: [card] })
  clock.setAhead(ahead)
  const { qty } = await rowOf('POT-A')
  await ask('POST /api/sku-links', { master_sku: 'POT-B', cards: [card] })
  expect((await rowOf('POT-B')).qty).toBe(qty)
  await expectBooksToAgree()
})

test.each([
  ['by hand, and untied', 'tie untie'],
  ['by hand, and then to its own', 'tie tieHome'],
  ['by hand, to others too, and untied', 'tie tieElsewhere untie'],
  ['by hand, untied, but for goods that were never bought or sold', 'untouched tie untie'],
  ['by an order, and to its own', 'order line lineHome'],
  ['by an order, untied, and the order to its own', 'order line untie lineHome'],
])('a card tied to the wrong goods and then to its own leaves both as they were: %s', async (way, steps) => {
  const [own = '', wrong = '', other = ''] = ['A', 'B', 'C'].map((name) => `${name} ${way}`)
  for (const [place, sku] of [own, wrong, other].entries()) {
    const card = { shop_id: 1, marketplace: 'prom', sku, name: 'Таця', price: 900, qty: 5 * place + 5 }
    // The last lies in the stock alone.
    inStore((store) => (sku === other ? ensureRow(store, sku) : addCard(store, card, now())))
    if (steps.includes('untouched')) await ask('POST /api/master-stock/cost', { sku, cost_price: 70 + place })
    else await ask('POST /api/batches', { sku, qty: 3, unit_cost: 100 * (place + 1) })
  }
  const lines = [{ name: 'Таця', sku: own, price: 900, quantity: 2 }]
  const order = steps.includes('order')
    ? inStore((store) => arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'pending', lines }, now()))
    : undefined
  const told = () =>
    inStore((store) => [own, wrong, other].map((sku) => ({ ...store.stock.get(sku), cards: cardsOf(store, sku) })))
  const before = told()
  const cards = before[0]?.cards
  const tie = (master_sku: string) => ask('POST /api/sku-links', { master_sku, cards })
  const line = (master_sku: string) =>
    ask(`POST /api/orders/${order?.id}/items/${order?.lines[0]?.id}/link`, { master_sku })
  const doing: Record<string, () => ReturnType<typeof ask>> = {
    tie: () => tie(wrong),
    tieElsewhere: () => tie(other),
    tieHome: () => tie(own),
    untie: () => ask(`DELETE /api/sku-links/1/prom/${cards?.[0]?.product_id}`),
    line: () => line(wrong),
    lineHome: () => line(own),
  }
  for (const step of steps.split(' ')) expect((await doing[step]?.())?.status ?? 200, step).toBe(200)
  expect(told()).toEqual(before)
  await expectBooksToAgree()
})

test.each(['POST /api/sku-links', 'DELETE /api/sku-links'])(
  'a detached card comes back with its pieces: %s',
  async (way) => {
    const sku = `TRAY ${way}`
    for (const marketplace of ['prom', 'rozetka'])
      inStore((store) => addCard(store, { shop_id: 1, marketplace, sku, name: 'Таця', price: 900, qty: 5 }, now()))
    const card = (await rowOf(sku)).variations.find(({ marketplace }) => marketplace === 'rozetka')
    await ask('POST /api/sku-links/detach', card)
    const own = `#rozetka-${card?.product_id}`
    await ask('POST /api/master-stock/set', { sku: own, qty: 4 })
    if (way.startsWith('POST')) await ask(way, { master_sku: sku, cards: [card] })
    else await ask(`${way}/1/rozetka/${card?.product_id}`)
    expect([(await rowOf(sku)).qty, (await rowOf(own))?.qty ?? 0]).toEqual([5, 0])
    // Nor does it leave them behind when it goes on to other goods.
    await ask('POST /api/sku-links/detach', card)
    await ask('POST /api/master-stock/set', { sku: own, qty: 3 })
    const master_sku = `${sku} 2`
    await ask('POST /api/manual/products', { name_uk: 'Таця', sku: master_sku, qty: 8 })
    await ask('POST /api/sku-links', { master_sku, cards: [card] })
    expect([(await rowOf(master_sku)).qty, (await rowOf(own))?.qty ?? 0]).toEqual([8, 0])
  },
)

test('a kit never holds itself: not by an article that counts elsewhere, nor by one whose card comes to the kit', async () => {
  inStore((store) => {
    for (const sku of ['CUP-A', 'CUP-B', 'CUPS'])
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: 'Чашка', price: 90, qty: 10 }, now())
  })
  await ask('POST /api/product-kits', { sku: 'CUPS', components: [{ sku: 'CUP-A', qty: 2 }] })
  await ask('POST /api/batches', { sku: 'CUP-A', qty: 1, unit_cost: 40 })
  const cards = (await rowOf('CUP-A')).variations
  const ofItself = { sku: 'CUP-B', components: [{ sku: 'CUP-A', qty: 1 }] }
  for (const master_sku of ['CUP-B', 'CUPS']) {
    expect((await ask('POST /api/sku-links', { master_sku, cards })).body).toEqual({ linked: 1, skipped: [] })
    if (master_sku === 'CUP-B') expect((await ask('POST /api/product-kits', ofItself)).status).toBe(400)
  }
  expect((await rowOf('CUPS')).qty).toBe(5)
  await ask('DELETE /api/product-kits?sku=CUPS')
})

test('a site, a program and a file that name goods by the article they had before mean those on sale', async () => {
  const [current, old] = ['VASE-A', 'VASE-B']
  inStore((store) => {
    for (const sku of [current, old])
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: 'Ваза', price: 90, qty: 10 }, now())
  })
  await ask('POST /api/sku-links', { master_sku: current, cards: (await rowOf(old)).variations })
  const pieces = async () => [(await rowOf(old))?.qty, (await rowOf(current)).qty]

  const site = { 'x-api-key': (await ask('POST /api/shops/1/api-key')).body.api_key }
  const order = { external_id: 'vase', items: [{ sku: old, name: 'Ваза', qty: 2, price: 90 }] }
  await service.askAsStranger('POST /api/external/orders', order, site)
  expect(await pieces()).toEqual([undefined, 8])
  const offered = await service.askAsStranger(`GET /api/external/stock?sku=${old}`, undefined, site)
  expect(offered.body.items).toMatchObject([{ sku: 'vase-b', qty: 8 }])

  // A full list may hold both articles, the old one with 0.
  const program = {
    authorization: `Bearer ${(await ask('POST /api/api-keys', { name: 'BAS', scopes: 'write' })).body.key}`,
  }
  const items = [
    { sku: current, qty: 30 },
    { sku: old, qty: 0 },
  ]
  const { data } = (await service.askAsStranger('POST /api/v1/stock', { items }, program)).body
  expect(data).toMatchObject([{ ok: true }, { ok: false, error: { message: expect.stringContaining(current) } }])
  expect(await pieces()).toEqual([undefined, 30])

  await sendFile('/api/batches/import-csv', `sku,qty,unit_cost\n${old},3,40`, 'purchases.csv')
  expect(await pieces()).toEqual([undefined, 33])
})

test('a refused push keeps the movement and leaves the cards behind, until they are reconciled', async () => {
  const sku = 'PLD-150'
  const behind = await cardQtys(sku)
  await ask('PUT /api/product-dims', { sku, ttn_name: 'refused' })
  const { body } = await ask('POST /api/master-stock/set', { sku, qty: 77 })
  expect(body).toMatchObject({ new_qty: 77, listings_pushed_prom: 0, listings_pushed_rozetka: 0 })
  expect(body.errors).not.toHaveLength(0)
  expect(await cardQtys(sku)).toEqual(behind)

  await ask('PUT /api/product-dims', { sku, ttn_name: null })
  expect((await ask('POST /api/sync/sku-stocks?dry_run=true')).text).toContain(sku)
  await ask('POST /api/sync/sku-stocks?dry_run=false')
  expect(await cardQtys(sku)).toEqual([77])
})

test('goods in transit arrive once', async () => {
  const [{ id, sku, qty_ordered: qty }] = (await ask('GET /api/incoming')).body
  const before = (await rowOf(sku)).qty ?? 0
  await ask(`POST /api/incoming/${id}/receive`, { qty })
  expect((await ask(`POST /api/incoming/${id}/receive`, { qty })).status).toBe(404)
  expect((await rowOf(sku)).qty).toBe(before + qty)
  await expectBooksToAgree()
})

test('goods that come in with their dates, and as they were ordered, cost what that says', async () => {
  const sku = 'PZL-UA'
  for (const [qty, unit_cost] of [
    [4, 190],
    [4, 210],
    [2, 230],
  ])
    await ask('POST /api/incoming', { sku, qty, unit_cost })
  const incoming = inStore((store) => store.incoming.all().slice(-2)).map(({ id }) => id)
  const days = ['2028-05-01', '2028-06-01']
  const expiry_rows = [3, 4].map((qty, place) => ({ qty, expires_at: days[place] }))
  await ask('POST /api/master-stock/batch', { sku, qty: 7, note: 'Полиця 3', expiry_rows, incoming })
  const { cost_before } = inStore((store) => store.stock.get(sku)?.batches.at(-1)) ?? expect.fail()
  const come = (await ask(`GET /api/batches?sku=${sku}`)).body.filter(({ notes }: BatchRecord) => notes === 'Полиця 3')
  expect(come.map((one: BatchRecord) => [one.qty_total, one.unit_cost, one.expires_at]).sort()).toEqual([
    [1, cost_before, days[1]],
    [1, 210, days[1]],
    [2, 230, days[1]],
    [3, 210, days[0]],
  ])
})

test('no renewal takes a discount that was over off a price that was set since', async () => {
  const ofProm = async () =>
    (await rowOf('PZL-UA')).variations?.find(({ marketplace }) => marketplace === 'prom') ?? expect.fail('no such card')
  const card = await ofProm()
  await ask('POST /api/stock/price-all', { sku: 'PZL-UA', price: 500, cards: [card] })
  await ask('POST /api/products/bulk-extend-discount', { product_ids: [card.product_id], extend_days: 30 })
  expect((await ofProm()).price).toBe(500)
})

test('a packer gets no cost and changes no quantity', async () => {
  const askAsPacker = service.askAs('packer')
  for (const address of ['master-stock', 'batches?sku=BZB-40', 'incoming'])
    expect((await askAsPacker(`GET /api/${address}`)).text).not.toMatch(
      /"(cost_price|unit_cost|stock_value|cost_before|value_cost)"/,
    )
  expect((await askAsPacker('POST /api/master-stock/delta', { sku: 'BZB-40', delta: -1 })).status).toBe(403)
})

test('the feed is read without signing in, and holds the quantities of the stock', async () => {
  const { pathname } = new URL((await ask('GET /api/catalog-feed/link')).body.url)
  async function read(): Promise<Record<string, unknown>[]> {
    const { text } = await service.askAsStranger(`GET ${pathname}?brand=${encodeURIComponent('A & <B>')}`)
    return new XMLParser().parse(text).yml_catalog.shop.offers.offer
  }
  const offers = await read()
  const groupOf = (list: typeof offers) => list.find(({ vendorCode }) => vendorCode === 'CHL-15')?.categoryId
  const others = offers.map(({ vendorCode }) => String(vendorCode)).filter((sku) => sku !== 'CHL-15')
  await ask('POST /api/products/selection', { exclude: others })
  expect(groupOf([await read()].flat()), 'who imports it has noted the number of the group').toBe(groupOf(offers))
  await ask('POST /api/products/selection', { include: others })
  expect(offers.find(({ vendorCode }) => vendorCode === 'CHL-15')?.quantity_in_stock).toBe((await rowOf('CHL-15')).qty)
  expect(offers.some(({ vendor }) => vendor === 'A & <B>')).toBe(true)
})

test('Epicentr reads its own price from the feed, also beside Prom, and its own quantity where each card counts apart', async () => {
  const addCardAt = (marketplace: string, qty: number) =>
    inStore((store) => addCard(store, { shop_id: 1, marketplace, sku: 'FED', name: 'Ваза', price: 90, qty }, now()))
  const { pathname } = new URL((await ask('GET /api/catalog-feed/link')).body.url)
  async function fed() {
    const { text } = await service.askAsStranger(`GET ${pathname}`)
    return /"FED".*?<price>([^<]+).*?in_stock>(\d+)/.exec(text)?.slice(1).map(Number)
  }
  const setPrice = async (price: number, cards: object[]) =>
    (await ask('POST /api/stock/price-all', { sku: 'FED', price, cards })).body.results.map(
      ({ ok }: PriceAllResult) => ok,
    )
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const epicentr = addCardAt('epicentr', 4)
  expect([await setPrice(120, [epicentr]), await fed()]).toEqual([[true], [120, 4]])
  const prom = addCardAt('prom', 7)
  expect(await fed()).toEqual([120, 4])
  expect([await setPrice(130, [prom]), await fed()]).toEqual([[true], [120, 4]])
  expect([await setPrice(140, [prom, epicentr]), ...((await fed()) ?? [])]).toEqual([[true, true], 140, 4])
  const { epicentr_api_token } = WORKING_KEYS
  await ask('PATCH /api/shops/1', { epicentr_api_token: '' })
  expect([await setPrice(150, [prom]), await fed()]).toEqual([[true], [150, 7]])
  await ask('PATCH /api/shops/1', { epicentr_api_token })
})

test('what is owed to orders is still owed after the shared stock was off, and after the goods were hidden', async () => {
  const card = { shop_id: 1, marketplace: 'prom', sku: 'OWED', name: 'Ваза', price: 90, qty: 1 }
  inStore((store) => addCard(store, card, now()))
  await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku: 'OWED', qty: 4, price: 90 }] })
  for (const enable of [false, true]) await ask('POST /api/master-stock/sync-confirm', { enable })
  for (const list of ['exclude', 'include']) await ask('POST /api/products/selection', { [list]: ['OWED'] })
  expect((await rowOf('OWED')).qty).toBe(-3)
})

test('without a shared stock one card changes alone, and a number for all has to be forced', async () => {
  const sku = 'CHL-15'
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const [card] = (await rowOf(sku)).variations ?? []
  await ask('POST /api/stock/card-qty', { ...card, qty: 500 })
  expect(await cardQtys(sku)).toHaveLength(2)
  expect((await ask('POST /api/master-stock/set', { sku, qty: 4 })).body.detail.code).toBe('cards_differ')
  const before = await cardQtys(sku)
  const { id } = (await ask('POST /api/manual/products', { name_uk: 'Чохол', sku, qty: 7 })).body
  const own = async () => (await rowOf(sku)).variations.find(({ product_id }) => product_id === id)?.qty
  await ask('POST /api/manual/orders', { shop_id: 1, items: [{ sku, qty: 2, price: 90 }], pos: true, instant: true })
  expect([await own(), await cardQtys(sku)]).toEqual([5, [...before, 5]])
  const offered = await ask(`GET /api/master-stock/sellable?q=${sku}`, undefined, { 'x-active-shop-id': '1' })
  expect(offered.body.items[0]).toMatchObject({ sku, qty: 5 })
  const product = (await ask('GET /api/manual/products')).body.items.find((one: { id: number }) => one.id === id)
  await ask(`PATCH /api/manual/products/${id}`, { ...product, qty: 3 })
  expect([await own(), await cardQtys(sku)]).toEqual([3, [...before, 3]])
  // The row shows what the fullest of them has. Where that is the own product, a typed number is its own.
  await ask(`PATCH /api/manual/products/${id}`, { ...product, qty: 900 })
  await ask('POST /api/master-stock/delta', { sku, delta: -1 })
  expect([await own(), (await rowOf(sku)).qty]).toEqual([899, 899])
  await ask('POST /api/master-stock/set', { sku, qty: 700 })
  expect([await own(), await cardQtys(sku)]).toEqual([700, [...before, 700]])
  await ask('POST /api/stock/card-qty', { ...card, qty: 400 })
  await ask(`DELETE /api/manual/products/${id}`)
  const imported = await sendFile('/api/manual/import-file', `Артикул,Назва,Кількість\n${sku},Чохол,4`, 'goods.csv')
  expect(imported.json()).toMatchObject({ pushed: 0, differing: 1 })
  expect(await cardQtys(sku)).toHaveLength(2)
  await ask('POST /api/master-stock/set', { sku, qty: 4, force: true })
  expect(await cardQtys(sku)).toEqual([4])

  await ask('POST /api/master-stock/seed-batches', { sku, batches: [{ qty: 4, unit_cost: 50 }] })
  // At each of its places at once: the row loses them only with the last of these orders.
  const orders = (await rowOf(sku)).variations?.map(({ shop_id, marketplace }) =>
    inStore((store) => {
      const lines = [{ sku, name: 'Чохол', price: 90, quantity: 2 }]
      return arriveOrder(store, { shop_id, marketplace, status: 'pending', lines }, now())
    }),
  )
  for (const order of orders ?? []) inStore((store) => deleteOrder(store, order, now()))
  expect((await batchesOf(sku)).reduce((sum, { qty_remaining }) => sum + qty_remaining, 0)).toBe(4)
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
  await expectBooksToAgree()
})

test('without a shared stock, what was delivered of goods that no marketplace counts is sold from there', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const card = { shop_id: 1, marketplace: 'prom', sku: 'UNCOUNTED', name: 'Ваза', price: 90, qty: null }
  inStore((store) => addCard(store, card, now()))
  await ask('POST /api/master-stock/batch', { sku: card.sku, qty: 5, cost_price: 40 })
  const lines = [{ ...card, quantity: 3 }]
  const orders = [1, 2].map(() => inStore((store) => arriveOrder(store, { ...card, status: 'pending', lines }, now())))
  expect((await rowOf(card.sku)).qty).toBe(0)
  for (const order of orders) inStore((store) => deleteOrder(store, order, now()))
  expect((await rowOf(card.sku)).qty).toBe(5)
  expect(await cardQtys(card.sku)).toEqual([null])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('whoever counts the shelf finds what is sold and not sent yet: a row tells of it, and a file may have counted it', async () => {
  const [earlier, sku] = ['SHELF-CRAEM', 'SHELF-CREAM']
  const product = { name_uk: 'Крем', sku: earlier, qty: 110, price: 90 }
  const { id } = (await ask('POST /api/manual/products', product)).body
  const sell = async (qty: number): Promise<number> =>
    (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku: earlier, qty, price: 90 }] })).body.id
  const [waiting, sent, dropped] = [await sell(40), await sell(5), await sell(3)]
  // Mistyped, and put right while orders wait.
  await ask(`PATCH /api/manual/products/${id}`, { ...product, sku, qty: 62 })
  inStore((store) => changeStatus(store, store.order.get(sent) as OrderFacts, 'delivered', now()))
  expect(await rowOf(sku)).toMatchObject({ qty: 62, to_send_qty: 43 })
  inStore((store) => deleteOrder(store, store.order.get(dropped) as OrderFacts, now()))
  expect(await rowOf(sku)).toMatchObject({ qty: 65, to_send_qty: 40 })

  const file = `Артикул,Кількість\n${sku},104`
  const preview = await sendFile('/api/manual/import-file', file, 'count.csv', { dry_run: 'true' })
  expect(preview.json().stats).toMatchObject({ new_qty: 1, to_send: 40 })
  await sendFile('/api/manual/import-file', file, 'count.csv', { counts_shelf: 'true' })
  expect(await rowOf(sku)).toMatchObject({ qty: 64, to_send_qty: 40 })
  inStore((store) => deleteOrder(store, store.order.get(waiting) as OrderFacts, now()))
  expect(await rowOf(sku)).toMatchObject({ qty: 104, to_send_qty: 0 })
})

test('the preview of a file of goods tells which quantities it will change, and where', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const goods = {
    'FILE-MARKET': { prom: 37, rozetka: 37 },
    'FILE-PRICED': { prom: 37, rozetka: 37 },
    'FILE-BESIDE': { prom: 37, manual: 5 },
    'FILE-DIFFER': { prom: 37, rozetka: 9 },
    // Of a shop that has disconnected its site.
    'FILE-LEFT': { woocommerce: 37 },
  }
  for (const [sku, cards] of Object.entries(goods))
    for (const [marketplace, qty] of Object.entries(cards))
      inStore((store) => {
        const shop_id = marketplace === 'woocommerce' ? 2 : 1
        addCard(store, { shop_id, marketplace, sku, name: sku, price: 90, qty }, now())
      })
  const lines = Object.keys(goods).map((sku) => `${sku},${sku},4,${sku === 'FILE-PRICED' ? 90 : ''}`)
  const send = async (dry_run: string) => {
    const file = ['Артикул,Назва,Кількість,Ціна', ...lines].join('\n')
    return (await sendFile('/api/manual/import-file', file, 'goods.csv', { dry_run })).json()
  }
  expect(await send('1')).toMatchObject({ has_marketplaces: true, stats: { new: 1, new_qty: 3, pushed_qty: 1 } })
  expect(await send('0')).toMatchObject({ created: 1, pushed: 1 })
  const counts = Object.keys(goods).map((sku) =>
    inStore((store) => Object.fromEntries(cardsOf(store, sku).map(({ marketplace, qty }) => [marketplace, qty]))),
  )
  expect(counts).toEqual([
    { prom: 4, rozetka: 4 },
    { prom: 37, rozetka: 37, manual: 4 },
    { prom: 37, manual: 4 },
    { prom: 37, rozetka: 9 },
    { woocommerce: 4 },
  ])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('the sizes of a file begin with its pieces, and marketplaces that count apart keep theirs', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const card = { shop_id: 1, marketplace: 'prom', sku: 'PIJAMA-S', name: 'Піжама, S', price: 90, qty: 37 }
  inStore((store) => addCard(store, card, now()))
  for (const qty of [5, 4]) {
    const file = `Артикул;Назва;Розмір;Кількість\nPIJAMA;Піжама;S;${qty}\nPIJAMA;Піжама;M;6`
    expect((await sendFile('/api/manual/import-file', file, 'goods.csv')).json()).toMatchObject({ pushed: 0 })
    expect((await rowOf('PIJAMA-S')).variations.map((one) => one.qty)).toEqual([37, qty])
  }
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('beside marketplaces that count apart an own product is sold from its own pieces, and keeps them when these leave', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const places = ['prom', 'rozetka'].map((marketplace, qty) => ({ shop_id: 1, marketplace, qty }))
  const cards = places.map((place) =>
    inStore((store) => addCard(store, { ...place, sku: 'APART', name: 'Ваза', price: 90 }, now())),
  )
  await sendFile('/api/manual/import-file', 'Артикул;Назва;Ціна;Кількість\nAPART;Ваза поруч;95;4', 'goods.csv')
  for (const card of cards) await ask('POST /api/stock/card-qty', { ...card, qty: 0 })
  const { items } = (await service.askAsStranger('GET /api/storefront/dim-kovalchuk')).body
  expect(items.find((item: { name_uk: string }) => item.name_uk === 'Ваза поруч')?.qty).toBe(4)
  await sendFile('/api/manual/import-file', 'Артикул;Кількість\nAPART;6', 'goods.csv')
  expect(await cardQtys('APART')).toEqual([0, 6])
  for (const { id } of cards)
    inStore((store) => store.listing.where('id', id).map((card) => linkCard(store, card, 'CHL-15', now())))
  expect([(await rowOf('APART')).qty, await cardQtys('APART')]).toEqual([6, [6]])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test.each([
  ['tied to the wrong goods', ['CHL-15'], 4],
  ['tied to one after another', ['CHL-15', 'CHL-16-BLK'], 4],
  ['set apart, and sold from there', [], 3],
])('without a shared stock, a card that was %s comes back with its own number', async (_, wrong, own) => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const [card] = inStore((store) => cardsOf(store, 'BZB-40'))
  if (!card) return expect.fail('no such card')
  await ask('POST /api/stock/card-qty', { ...card, qty: 4 })
  const [, ...others] = await cardQtys('BZB-40')
  for (const master_sku of wrong) await ask('POST /api/sku-links', { master_sku, cards: [card] })
  if (wrong.length === 0) await ask('POST /api/sku-links/detach', card)
  if (wrong.length === 0) await ask('POST /api/stock/card-qty', { ...card, qty: own })
  await ask(`DELETE /api/sku-links/${card.shop_id}/${card.marketplace}/${card.product_id}`)
  expect(await cardQtys('BZB-40')).toEqual([own, ...others])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('a description for Prom names no article where the goods have none', async () => {
  const cards = (await allRows()).flatMap((row) => (row.no_sku ? row.variations : []))
  const { uk, ru } = (
    await ask(
      'POST /api/products/content/ai-draft',
      cards.find((card) => card.marketplace === 'prom'),
    )
  ).body
  expect(uk).toContain('Перевіряємо')
  expect(`${uk} ${ru}`).not.toMatch(/#|Артик|:\n\n/)
})
