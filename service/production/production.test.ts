import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { kyivDay } from '../core/days'
import { storeOf } from '../core/facts'
import { startTestService } from '../testService'

const service = startTestService()
const owner = service.askAs('owner')

const ask = (address: string, body?: unknown) => owner(address.replace(' ', ' /api/production'), body)
async function done(address: string, body?: unknown) {
  const answer = await ask(address, body)
  expect(answer.status, answer.text).toBe(200)
  return answer.body
}
const statusOf = async (address: string, body?: unknown) => (await ask(address, body)).status

const addMaterial = async (code: string, qty = 0, avg_cost = 0): Promise<number> =>
  (await done('POST /materials', { code, name: code, unit: 'г', reorder_point: 0, shelf_life_days: 0, qty, avg_cost }))
    .id
const material = async (code: string) => (await done(`GET /materials?q=${code}`)).items[0]
const recipe = (finished_sku: string, items: object[]) => ({
  finished_sku,
  items,
  output_qty: 10,
  labor_cost: 40,
  overhead_cost: 20,
  shelf_life_days: 5,
  min_stock: 0,
})
const purchase = (supplier_id: number, material_id: number, unit_price: number, extra_cost = 0) =>
  done('POST /purchase-orders', { supplier_id, extra_cost, items: [{ material_id, qty_ordered: 3, unit_price }] })

test('a run is costed per good piece, is booked once, and keeps its cost', async () => {
  const material_id = await addMaterial('T-WAX', 3_000, 0.0305)
  const bom = await done('PUT /boms', recipe('T-CANDLE', [{ material_id, qty_per: 2_000 }]))
  const { id } = await done('POST /orders', { finished_sku: 'T-CANDLE', qty: 20, bom_id: bom.id })
  expect(await statusOf(`DELETE /boms/${bom.id}`)).toBe(409)
  expect(await statusOf(`DELETE /materials/${material_id}`)).toBe(409)
  expect(await statusOf(`POST /orders/${id}/complete`, { scrap_qty: 21 })).toBe(400)
  expect(await statusOf(`POST /orders/${id}/complete`, { labor_cost: null })).toBe(422)
  await done(`POST /orders/${id}/complete`, { scrap_qty: 2 })
  expect(await statusOf(`POST /orders/${id}/complete`, {})).toBe(409)
  expect((await material('T-WAX')).qty).toBe(-1_000)
  expect((await done('GET /expiring')).items).toContainEqual(
    expect.objectContaining({ sku: 'T-CANDLE', qty: 18, days_left: 5 }),
  )

  await done(`POST /materials/${material_id}/adjust`, { source: 'purchase', delta: 1_500, unit_cost: 0.05 })
  expect(await material('T-WAX')).toMatchObject({ qty: 500, avg_cost: 0.05 })
  expect(await done(`GET /orders/${id}`)).toMatchObject({ material_cost: 122, total_cost: 242, unit_cost: 242 / 18 })
})

test('what is made of a material without a price has no cost yet; the first purchase prices also what lies there', async () => {
  const material_id = await addMaterial('T-SOY', 20)
  const bom = await done('PUT /boms', recipe('T-GIFT', [{ material_id, qty_per: 10 }]))
  const make = async () => {
    const { id } = await done('POST /orders', { finished_sku: 'T-GIFT', qty: 10, bom_id: bom.id })
    await done(`POST /orders/${id}/complete`, {})
    return (await owner('GET /api/master-stock?search=t-gift')).body.items[0].cost_price
  }
  expect(await make()).toBeNull()
  await done(`POST /materials/${material_id}/adjust`, { source: 'purchase', delta: 10, unit_cost: 5 })
  expect(await material('T-SOY')).toMatchObject({ qty: 20, avg_cost: 5 })
  expect(await make()).toBe(11)
})

test('a run that is spoilt as a whole uses its materials and brings nothing', async () => {
  const items = [{ material_id: await addMaterial('T-BURNT', 10, 5), qty_per: 10 }]
  const bom = await done('PUT /boms', recipe('T-ASHES', items))
  const { id } = await done('POST /orders', { finished_sku: 'T-ASHES', qty: 10, bom_id: bom.id })
  const spoilt = { good_qty: 0, scrap_qty: 10, total_cost: 110 }
  expect(await done(`POST /orders/${id}/complete`, { scrap_qty: 10 })).toMatchObject(spoilt)
  expect((await material('T-BURNT')).qty).toBe(0)
  expect((await owner('GET /api/master-stock?search=t-ashes')).body.items).toEqual([])
})

test('what is made of own goods counts only what is new in it', async () => {
  const today = kyivDay(clock.now())
  const costs = async () => (await done(`GET /expenses?from=${today}&to=${today}`)).production
  const before = await costs()
  const make = async (finished_sku: string, items: object[]) => {
    const bom = await done('PUT /boms', recipe(finished_sku, items))
    const { id } = await done('POST /orders', { finished_sku, qty: 10, bom_id: bom.id })
    return done(`POST /orders/${id}/complete`, {})
  }
  const material_id = await addMaterial('T-PAPER', 100, 3)
  await make('T-CARD', [{ material_id, qty_per: 10 }])
  const set = await make('T-CARDS', [
    { component_sku: 'T-CARD', qty_per: 10 },
    { material_id, qty_per: 5 },
  ])
  expect(set.total_cost).toBe(165)
  const after = await costs()
  expect([after.material_cost - before.material_cost, after.total - before.total]).toEqual([45, 165])
})

test('material is to be ordered only where what is on its way is too little', async () => {
  const id = await addMaterial('T-ROPE', 2, 1)
  await done(`PATCH /materials/${id}`, { ...(await material('T-ROPE')), reorder_point: 5 })
  const isLow = async () => (await material('T-ROPE')).low_stock
  const order = (qty_ordered: number) =>
    done('POST /purchase-orders', { extra_cost: 0, items: [{ material_id: id, qty_ordered, unit_price: 1 }] })
  expect(await isLow()).toBe(true)
  await order(2)
  expect(await isLow()).toBe(true)
  const last = await order(1)
  expect(await isLow()).toBe(false)
  await done(`POST /purchase-orders/${last.id}/cancel`)
  expect(await isLow()).toBe(true)
})

test('goods made of materials without a price have an unknown cost, not none', async () => {
  const items = [{ material_id: await addMaterial('T-SAND', 10), qty_per: 1 }]
  const bom = await done('PUT /boms', { ...recipe('T-CASTLE', items), labor_cost: 0, overhead_cost: 0 })
  const { id } = await done('POST /orders', { finished_sku: 'T-CASTLE', qty: 10, bom_id: bom.id })
  await done(`POST /orders/${id}/complete`, {})
  const [castle] = (await owner('GET /api/master-stock?search=t-castle')).body.items
  expect(castle).toMatchObject({ qty: 10, cost_price: null })
})

test('what is made under an article typed with Cyrillic letters is added to the goods on sale', async () => {
  await owner('POST /api/manual/products', { name_uk: 'Ваза', sku: 'T-KETTLE', qty: 2, price: 100 })
  const items = [{ material_id: await addMaterial('T-CLAY', 10), qty_per: 1 }]
  const bom = await done('PUT /boms', recipe('Т-КЕТТLE', items))
  const { id } = await done('POST /orders', { finished_sku: 'Т-КЕТТLE', qty: 10, bom_id: bom.id })
  await done(`POST /orders/${id}/complete`, {})
  const found = (await owner('GET /api/master-stock?search=kettle')).body.items
  expect(found.map(({ sku, qty }: { sku: string; qty: number }) => [sku, qty])).toEqual([['T-KETTLE', 12]])
})

test('a semi-finished product must be in stock, and no recipe contains itself', async () => {
  const material_id = await addMaterial('T-GLUE', 100, 1)
  const bom = await done(
    'PUT /boms',
    recipe('T-BOX', [
      { material_id, qty_per: 5 },
      { component_sku: 'T-LID', qty_per: 10 },
    ]),
  )
  expect(await statusOf('PUT /boms', recipe('t-lid', [{ component_sku: 'T-BOX', qty_per: 1 }]))).toBe(409)
  const { id } = await done('POST /orders', { finished_sku: 'T-BOX', qty: 10, bom_id: bom.id })
  expect((await ask(`POST /orders/${id}/complete`, {})).body.detail).toContain('T-LID')
  expect((await material('T-GLUE')).qty).toBe(100)
})

test('goods that have another article by now keep their one recipe, and are no part of themselves', async () => {
  const mug = { name_uk: 'Кухоль', price: 90 }
  const { id } = (await owner('POST /api/manual/products', { ...mug, sku: 'T-MUG', qty: 3 })).body
  const items = [{ material_id: await addMaterial('T-GLAZE', 10), qty_per: 1 }]
  const bom = await done('PUT /boms', recipe('T-MUG', items))
  await owner(`PATCH /api/manual/products/${id}`, { ...mug, sku: 'T-CUP' })
  expect(await statusOf('PUT /boms', recipe('T-CUP', [{ component_sku: 'T-MUG', qty_per: 1 }]))).toBe(409)
  expect((await done('PUT /boms', recipe('T-CUP', items))).id).toBe(bom.id)
})

test('what is planned already is not advised once more, and its parts are taken', async () => {
  const material_id = await addMaterial('T-SOAP', 12, 1)
  const items = [{ material_id, qty_per: 10 }]
  const bom = await done('PUT /boms', { ...recipe('T-BAR', items), min_stock: 8 })
  const other = await done('PUT /boms', { ...recipe('T-GIFT-BAR', items), min_stock: 20 })
  const adviceOn = async ({ id }: { id: number }) => {
    const found = (await done('GET /to-produce')).items.find((one: { bom_id: number }) => one.bom_id === id)
    return found && [found.recommend_qty, found.max_producible]
  }
  expect([await adviceOn(bom), await adviceOn(other)]).toEqual([
    [8, 12],
    [20, 12],
  ])
  const { id } = await done('POST /orders', { finished_sku: 't-bar', qty: 5, bom_id: bom.id })
  expect([await adviceOn(bom), await adviceOn(other)]).toEqual([
    [3, 7],
    [20, 7],
  ])
  await done('POST /orders', { finished_sku: 'T-BAR', qty: 3, bom_id: bom.id })
  expect(await adviceOn(bom)).toBeUndefined()
  await done(`POST /orders/${id}/cancel`)
  expect(await adviceOn(bom)).toEqual([5, 9])
})

test('what is made to order is to be made for whoever waits for it', async () => {
  await owner('POST /api/manual/products', { name_uk: 'Ваза з написом', sku: 'T-VASE', qty: 0, price: 900 })
  const items = [{ material_id: await addMaterial('T-FAIENCE', 100, 1), qty_per: 10 }]
  const bom = await done('PUT /boms', recipe('T-VASE', items))
  const advised = async () =>
    (await done('GET /to-produce')).items.find((one: { bom_id: number }) => one.bom_id === bom.id)?.recommend_qty
  expect(await advised()).toBeUndefined()
  await owner('POST /api/manual/orders', { shop_id: 1, items: [{ sku: 'T-VASE', qty: 2 }] })
  expect(await advised()).toBe(2)
  await done('POST /orders', { finished_sku: 'T-VASE', qty: 2, bom_id: bom.id })
  expect(await advised()).toBeUndefined()
})

test('a count refuses what is no number', async () => {
  const material_id = await addMaterial('T-SALT', 10, 4)
  const count = (actual_qty: unknown) => ask('POST /inventory/count', { lines: [{ material_id, actual_qty }] })
  expect((await count(null)).status).toBe(422)
  expect((await count(12.5)).body.diff_value).toBe(10)
})

test('extra costs reach the material whole over partial receipts, also without prices', async () => {
  const supplier = await done('POST /suppliers', { name: 'Дарунки' })
  const { id } = await purchase(supplier.id, await addMaterial('T-GIFT'), 0, 100)
  await done(`POST /purchase-orders/${id}/receive`, { lines: [{ item_id: 1, qty: 1 }] })
  expect(await statusOf(`POST /purchase-orders/${id}/receive`, { lines: [{ item_id: 1, qty: 2.001 }] })).toBe(409)
  await done(`POST /purchase-orders/${id}/receive`, {})
  expect(await statusOf(`POST /purchase-orders/${id}/receive`, {})).toBe(409)
  expect(await material('T-GIFT')).toMatchObject({ qty: 3, stock_value: 100 })
})

test('who may not see costs orders at the usual price, not for nothing', async () => {
  const material_id = await addMaterial('T-YARN', 10, 8)
  service.addMember('buyer', { sections: ['production'], actions: [], hidden_fields: ['cogs'], bank: false })
  const items = [{ material_id, qty_ordered: 10, unit_price: 0 }]
  const made = await service.askAs('buyer')('POST /api/production/purchase-orders', { extra_cost: 0, items })
  expect(made.body.items[0]).not.toHaveProperty('unit_price')
  await done(`POST /purchase-orders/${made.body.id}/receive`, {})
  expect(await material('T-YARN')).toMatchObject({ qty: 20, avg_cost: 8 })
})

test('a general payment settles the oldest debt, a cancelled purchase bills what came, and the stock knows', async () => {
  const name = 'ТОВ «Текстиль-Центр»'
  const stockDebt = async () =>
    (await owner('GET /api/accounting/suppliers')).body.items.find((one: { name: string }) => one.name === name).debt
  const before = await stockDebt()
  const { id } = await done('POST /suppliers', { name })
  const material_id = await addMaterial('T-CORD')
  const debts = async () =>
    (await done(`GET /suppliers/${id}`)).purchase_orders.map((one: { debt: number }) => one.debt)
  await purchase(id, material_id, 100)
  const later = await purchase(id, material_id, 50)
  const payment = await done(`POST /suppliers/${id}/payments`, { amount: 350 })
  expect(await debts()).toEqual([100, 0])
  await done(`DELETE /payments/${payment.id}`)
  await done(`POST /purchase-orders/${later.id}/receive`, { lines: [{ item_id: 1, qty: 1 }] })
  await done(`POST /purchase-orders/${later.id}/cancel`)
  expect(await debts()).toEqual([0, 300])
  expect(await stockDebt()).toBeCloseTo(before + 350)
  expect(await statusOf(`DELETE /suppliers/${id}`)).toBe(409)
})

test('what is owed for goods and for raw material is one debt on both screens, and is paid once', async () => {
  let name = 'Дім глини'
  const lines = [{ sku: 'TK-450', qty: 2, unit_cost: 50 }]
  const receipt = { supplier_name: name, doc_date: kyivDay(clock.now()), lines }
  await owner('POST /api/accounting/receipts', receipt)
  const { id } = await done('POST /suppliers', { name })
  await purchase(id, await addMaterial('T-KAOLIN'), 100)
  const ofStock = async () =>
    (await owner('GET /api/accounting/suppliers')).body.items.find((one: { name: string }) => one.name === name)
  const debts = async () => {
    const { debt, purchase_orders } = await done(`GET /suppliers/${id}`)
    return [(await ofStock()).debt, debt, purchase_orders[0].debt]
  }
  expect(await debts()).toEqual([400, 400, 300])
  const pay = async (amount: number) =>
    owner(`POST /api/accounting/suppliers/${(await ofStock()).id}/payments`, { amount, paid_at: receipt.doc_date })
  await pay(150)
  expect(await debts()).toEqual([250, 250, 250])
  await pay(250)
  expect(await debts()).toEqual([0, 0, 0])
  await owner('POST /api/accounting/receipts', { ...receipt, supplier_name: 'Інша глина' })
  expect(await statusOf(`PATCH /suppliers/${id}`, { name: 'Інша глина' })).toBe(409)
  name = 'ТОВ «Дім глини»'
  expect(await statusOf(`PATCH /suppliers/${id}`, { name })).toBe(200)
  expect(await debts()).toEqual([0, 0, 0])
})

test.each([
  ['in advance', 0, 'сплачено наперед 70'],
  ['for his goods too', 70, 'оплачено разом'],
])('a supplier who was paid %s is not deleted with the money', async (how, unit_cost, told) => {
  const name = `Завтрашні нитки ${how}`
  const lines = [{ sku: 'TK-450', qty: 1, unit_cost }]
  if (unit_cost > 0)
    await owner('POST /api/accounting/receipts', { supplier_name: name, doc_date: kyivDay(clock.now()), lines })
  const { id } = await done('POST /suppliers', { name })
  const payment = await done(`POST /suppliers/${id}/payments`, { amount: 70 })
  const { status, body } = await ask(`DELETE /suppliers/${id}`)
  expect([status, body.detail.replaceAll('\u00a0', ' ')]).toEqual([409, expect.stringContaining(told)])
  await done(`DELETE /payments/${payment.id}`)
  expect(await statusOf(`DELETE /suppliers/${id}`)).toBe(200)
})

test('material that comes without a price costs what it did', async () => {
  const material_id = await addMaterial('T-FELT', 10, 8)
  const { id } = await done('POST /purchase-orders', {
    extra_cost: 20,
    items: [{ material_id, qty_ordered: 10, unit_price: 0 }],
  })
  await done(`POST /purchase-orders/${id}/receive`, {})
  expect(await material('T-FELT')).toMatchObject({ qty: 20, avg_cost: 8 })
})

test('a supplier who has long been called like another gets a new phone, but no new name like that', async () => {
  const contacts = { phone: null, email: null, note: null }
  const { id } = await done('POST /suppliers', { name: 'Майстерня «Лис»' })
  service.records.change((open) => {
    const { rawSupplier } = storeOf(open, DEMO_ACCOUNTS.owner)
    rawSupplier.put({ ...contacts, id: rawSupplier.nextId(), name: 'Майстерня "Лис"' })
  })
  expect(await statusOf(`PATCH /suppliers/${id}`, { name: 'Майстерня «Лис»', phone: '0671234567' })).toBe(200)
  expect(await statusOf(`PATCH /suppliers/${id}`, { name: 'Майстерня  „Лис“' })).toBe(409)
})

test('the last stage stays', async () => {
  const fresh = service.askAs('mode')
  const statuses = []
  for (const id of [3, 1, 2]) statuses.push((await fresh(`DELETE /api/production/stages/${id}`)).status)
  expect(statuses).toEqual([200, 200, 409])
})

test.each([
  {
    vat_payer: true,
    vat_percent: 0,
    vat_note: expect.stringMatching(/^У тому числі ПДВ 20%: 200\sгрн$/),
    total: 1_200,
  },
  { vat_payer: true, vat_percent: 20, vat_note: null, total: 1_440 },
  { vat_payer: false, vat_percent: 0, vat_note: 'Без ПДВ', total: 1_200 },
])(
  "a document says of VAT what its ФОП pays, as an order's papers do: %o",
  async ({ vat_payer, vat_percent, ...said }) => {
    const [{ id: shop_id }] = (await owner('GET /api/shops')).body.shops
    await owner(`PATCH /api/shops/${shop_id}`, { vat_payer })
    const items = [{ name: 'Стіл', qty: 1, unit: 'шт', price: 1_200 }]
    expect(await done('POST /documents', { doc_type: 'invoice', shop_id, vat_percent, items })).toMatchObject(said)
    await owner(`PATCH /api/shops/${shop_id}`, { vat_payer: false })
  },
)

test('a document has its own number, goes to Вчасно once, is closed to other members, and outlives its ФОП', async () => {
  const [first, second] = (await owner('GET /api/shops')).body.shops
  const items = Array.from({ length: 60 }, () => ({ name: 'Рушник', qty: 2, unit: 'шт', price: 100 }))
  const written = { doc_type: 'invoice', shop_id: first.id, vat_percent: 20, note: 'refused', items }
  const { id, number, total } = await done('POST /documents', written)
  expect(total).toBe(14_400)
  expect(await statusOf('POST /documents', { ...written, number })).toBe(409)
  expect((await ask(`GET /documents/${id}/pdf`)).text).toMatch(/\/Count [23]\b/)
  await done(`POST /documents/${id}/send-vchasno`)
  expect(await done(`GET /documents/${id}/vchasno-status`)).toMatchObject({ rejected: true })
  // What its buyer has refused may go again; the next one is not refused.
  await done(`PATCH /documents/${id}`, { ...written, note: '' })
  await done(`POST /documents/${id}/send-vchasno`)
  // Once sent, it goes again only with other content.
  for (const [price, status] of [
    [100, 409],
    [900, 200],
  ]) {
    await done(`PATCH /documents/${id}`, { ...written, note: '', items: [{ ...items[0], price }, ...items.slice(1)] })
    expect(await statusOf(`POST /documents/${id}/send-vchasno`)).toBe(status)
  }

  service.addMember('maker', { sections: ['production'], actions: [], shops: [second.id] })
  const member = service.askAs('maker')
  expect((await member('GET /api/production/documents')).body.items).toEqual([])
  expect((await member(`GET /api/production/documents/${id}/pdf`)).status).toBe(404)
  expect((await member('POST /api/production/documents', written)).status).toBe(404)

  const { seller } = await done(`GET /documents/${id}`)
  expect((await owner(`DELETE /api/shops/${first.id}`)).status).toBe(200)
  expect((await done(`PATCH /documents/${id}`, { ...written, vat_percent: 0 })).seller).toEqual(seller)
})

test('each ФОП numbers his documents by himself, and a second cabinet goes on with them', async () => {
  const items = [{ name: 'Рушник', qty: 1, unit: 'шт', price: 100 }]
  const numberOf = async (shop_id: number) =>
    (await done('POST /documents', { doc_type: 'act', shop_id, vat_percent: 0, items, doc_date: '2030-01-02' })).number
  const shop = { name: 'ФОП Нова', legal_name: 'Нова', edrpou: '3184710381' }
  const own = (await owner('POST /api/shops', shop)).body.shop.id
  const cabinet = (await owner('POST /api/shops', { name: 'Другий кабінет', same_fop_as: own })).body.shop.id
  expect(await numberOf(2)).toBe('1')
  expect((await done(`GET /documents/next-number?doc_type=act&shop_id=${own}`)).number).toBe('1')
  expect([await numberOf(own), await numberOf(cabinet)]).toEqual(['1', '2'])
})

test('documents go on from the last year, or are numbered anew', async () => {
  const items = [{ name: 'Рушник', qty: 1, unit: 'шт', price: 100 }]
  const numberOf = async (doc_date: string, number: string | null = null) =>
    (await done('POST /documents', { doc_type: 'act', shop_id: null, vat_percent: 0, items, doc_date, number })).number
  expect([await numberOf('2027-12-30', '900'), await numberOf('2028-01-02')]).toEqual(['900', '901'])
  expect([await numberOf('2029-01-02', '1'), await numberOf('2029-01-03')]).toEqual(['1', '2'])
  expect(await numberOf('2029-01-03', '900')).toBe('900')
})
