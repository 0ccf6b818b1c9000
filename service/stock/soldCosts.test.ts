import { expect, test } from 'vitest'
import type { MasterStockRecord } from '@/stock/stock'
import { clock } from '../core/clock'
import { addDays, DAY, kyivDay } from '../core/days'
import { arriveOrder, changeQuantities } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { ensureRow, tellListed } from './stockFacts'

const { askAs, inStore } = startTestService()
const ask = askAs('owner')
const costsOf = (orders: readonly number[]) =>
  Promise.all(orders.map(async (id) => (await ask(`GET /api/orders/${id}`)).body.economics.cogs))
const isMissing = async (id: number) => (await ask(`GET /api/orders/${id}`)).body.items[0].is_missing

test('goods that are made to order cost each buyer what his own piece has cost', async () => {
  const sku = 'CLOCK-ENGRAVED'
  await ask('POST /api/manual/products', { name_uk: 'Годинник з гравіюванням', sku, price: 900, qty: 0 })
  const orders: number[] = []
  for (const phone of ['+380671110001', '+380671110002', '+380671110003']) {
    const customer = { first_name: 'Ірина', last_name: 'Гай', phone }
    orders.push((await ask('POST /api/manual/orders', { customer, items: [{ sku, qty: 1, price: 900 }] })).body.id)
  }
  for (const cost_price of [150, 300, 600]) await ask('POST /api/master-stock/batch', { sku, qty: 1, cost_price })
  expect(await costsOf(orders)).toEqual([150, 300, 600])
})

test('goods that nobody counts stay on sale while each piece is bought for its buyer', async () => {
  const sku = 'ORG-STL'
  const sell = async () => (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 1 }] })).body.id
  const told = async () => {
    const [{ qty, variations }] = (await ask(`GET /api/master-stock?search=${sku}`)).body.items
    return [qty, ...variations.map((card: { qty: number | null }) => card.qty)]
  }
  const orders: number[] = []
  for (const unit_cost of [100, 140]) {
    orders.push(await sell())
    await ask('POST /api/batches', { sku, qty: 1, unit_cost })
    expect(await told()).toEqual([null, null])
  }
  await sell()
  // What is left of a purchase is counted.
  await ask('POST /api/batches', { sku, qty: 5, unit_cost: 200 })
  expect([await told(), await costsOf(orders)]).toEqual([
    [4, 4],
    [100, 140],
  ])
})

test('one piece too many is sold: only its buyer waits for the next purchase, and pays for it', async () => {
  const sku = 'ONE-TOO-MANY'
  await ask('POST /api/manual/products', { name_uk: 'Кухоль', sku, price: 200, qty: 2, cost_price: 50 })
  const orders: number[] = []
  for (const qty of [1, 1, 1])
    orders.push((await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty, price: 200 }] })).body.id)
  await ask('POST /api/master-stock/batch', { sku, qty: 5, cost_price: 100 })
  expect(await costsOf(orders)).toEqual([50, 50, 100])
})

test('who waits for two pieces of three and wants but two keeps the one that he has', async () => {
  const sku = 'ONE-FEWER'
  await ask('POST /api/manual/products', { name_uk: 'Миска', sku, price: 200, qty: 1, cost_price: 50 })
  const id = inStore((store, at) => {
    const lines = [{ sku, name: 'Миска', price: 200, quantity: 3 }]
    const order = arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'pending', lines }, at)
    return changeQuantities(store, order, new Map([[0, 2]]), at).id
  })
  await ask('POST /api/master-stock/batch', { sku, qty: 2, cost_price: 100 })
  expect((await ask(`GET /api/orders/${id}`)).body.economics.cogs).toBe(150)
  const [row] = (await ask(`GET /api/master-stock?search=${sku}`)).body.items
  expect(row).toMatchObject({ qty: 1, batches_total_qty: 1 })
})

test('an earlier order that is taken up again below zero waits itself, not the buyer who has his piece', async () => {
  const sku = 'TAKEN-UP-AGAIN'
  await ask('POST /api/manual/products', { name_uk: 'Чашка', sku, price: 200, qty: 1, cost_price: 50 })
  const sale = { shop_id: 0, items: [{ sku, qty: 1, price: 200 }] }
  const { id } = (await ask('POST /api/manual/orders', sale)).body
  await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'another' })
  const { id: next } = (await ask('POST /api/manual/orders', sale)).body
  await ask(`PATCH /api/orders/${id}/status`, { status: 'received' })
  await ask('POST /api/master-stock/batch', { sku, qty: 1, cost_price: 100 })
  expect(await costsOf([id, next])).toEqual([100, 50])
})

test('a piece that was sold before a purchase and comes back after it costs what those beside it do', async () => {
  const sku = 'BACK-LATER'
  await ask('POST /api/manual/products', { name_uk: 'Глек', sku, price: 500, qty: 3, cost_price: 100 })
  const { id } = (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 1, price: 500 }] })).body
  await ask('POST /api/master-stock/batch', { sku, qty: 3, cost_price: 200 })
  await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'another' })
  const [row] = (await ask(`GET /api/master-stock?search=${sku}`)).body.items
  expect(row).toMatchObject({ qty: 6, stock_value: 900, batches_total_qty: 6 })
})

test('pieces that an order has waited for cost what each has cost, and go back to their batches', async () => {
  const sku = 'CANDLE-TO-ORDER'
  await ask('POST /api/manual/products', { name_uk: 'Свічка на замовлення', sku, price: 500, qty: 0 })
  const customer = { first_name: 'Ірина', last_name: 'Гай', phone: '+380671110004' }
  const { id } = (await ask('POST /api/manual/orders', { customer, items: [{ sku, qty: 3, price: 500 }] })).body
  await ask('POST /api/master-stock/batch', { sku, qty: 1, cost_price: 100 })
  await ask(`PATCH /api/orders/${id}/ttn`, { ttn: '20451110004000' })
  await ask('POST /api/master-stock/batch', { sku, qty: 2, cost_price: 250 })
  expect((await ask(`GET /api/orders/${id}`)).body.economics.cogs).toBe(600)
  await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled' })
  const batches: { qty_remaining: number }[] = (await ask(`GET /api/batches?sku=${sku}`)).body
  expect(batches.map(({ qty_remaining }) => qty_remaining)).toEqual([2, 1])
})

test('what expires before its order is packed lies there to be thrown away, and the order gets good pieces', async () => {
  const [sku, today] = ['TEA-IN-TIME', kyivDay(clock.now())]
  await ask('POST /api/manual/products', { name_uk: 'Чай', sku, price: 500, qty: 0 })
  await ask(`PATCH /api/master-stock/${sku}/expiry`, { track_expiry: true })
  for (const [qty, cost_price, days] of [
    [4, 100, 3],
    [6, 150, 300],
  ] as const) {
    const expiry_rows = [{ qty, expires_at: addDays(today, days) }]
    await ask('POST /api/master-stock/batch', { sku, qty, cost_price, expiry_rows })
  }
  const sell = async () => (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 1 }] })).body.id
  const [waiting, packed] = [await sell(), await sell()]
  await ask(`POST /api/orders/${packed}/pack`)
  clock.setAhead(clock.ahead() + 5 * DAY)
  const [row] = (await ask(`GET /api/master-stock?search=${sku}`)).body.items
  expect(row).toMatchObject({ qty: 8, to_send_qty: 2, expired_qty: 3 })
  expect(await costsOf([waiting, packed])).toEqual([150, 100])
})

test.each([
  ['the day after, for the next buyer', 1, [100, 150], false],
  ['in the evening, for whoever it was sent to', 0, [150, 100], true],
])('a buyer has his without a receipt, another waits; one is entered %s', async (how, days, costs, isStillMissing) => {
  const sku = `NEVER-ENTERED ${how}`
  await ask('POST /api/manual/products', { name_uk: 'Ремінь', sku, price: 500, qty: 0, cost_price: 100 })
  const sell = async () => (await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 500 }] })).body.id
  const sent = await sell()
  await ask(`PATCH /api/orders/${sent}/status`, { status: 'delivered' })
  clock.setAhead(clock.ahead() + days * DAY)
  const waiting = await sell()
  await ask('POST /api/batches', { sku, qty: 1, unit_cost: 150 })
  expect(await costsOf([sent, waiting])).toEqual(costs)
  expect(await isMissing(waiting)).toBe(isStillMissing)
})

test('a corrected receipt is for whoever had the goods of the mistaken one, whose cost stays nowhere', async () => {
  const sku = 'MISTYPED'
  await ask('POST /api/manual/products', { name_uk: 'Фільтр', sku, price: 900, qty: 0 })
  const sell = async () => (await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 900 }] })).body.id
  const buy = async (unit_cost: number) => {
    const receipt = { supplier_name: 'Запчастини', doc_date: kyivDay(clock.now()), lines: [{ sku, qty: 1, unit_cost }] }
    expect((await ask('POST /api/accounting/receipts', receipt)).status).toBe(200)
  }
  const sent = await sell()
  await buy(4400)
  await ask(`PATCH /api/orders/${sent}/status`, { status: 'delivered' })
  const waiting = await sell()
  const [{ id }] = (await ask('GET /api/accounting/receipts')).body.items
  expect((await ask(`POST /api/accounting/receipts/${id}/cancel`)).status).toBe(200)
  expect(await costsOf([sent, waiting])).toEqual([null, null])
  await buy(440)
  expect(await isMissing(waiting)).toBe(true)
  await buy(500)
  expect([await costsOf([sent, waiting]), await isMissing(waiting)]).toEqual([[440, 500], false])
})

test('what was sold before its goods stood in the stock costs what they did first, whatever is bought later', async () => {
  const sku = 'SOLD-FIRST'
  const { id } = inStore((store, at) => {
    const lines = [{ sku, name: 'Фільтр', price: 900, quantity: 1 }]
    return arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'delivered', lines }, at)
  })
  const costs = [await costsOf([id])]
  await ask('POST /api/manual/products', { name_uk: 'Фільтр', sku, price: 900, qty: 5, cost_price: 100 })
  costs.push(await costsOf([id]))
  for (const unit_cost of [200, 400]) await ask('POST /api/batches', { sku, qty: 10, unit_cost })
  costs.push(await costsOf([id]))
  expect(costs).toEqual([[null], [100], [100]])
})

test('what was sold before follows a cost that is corrected at once, and none that is typed weeks later', async () => {
  const sku = 'TYPED-LATER'
  const { id } = inStore((store, at) => {
    const lines = [{ sku, name: 'Фільтр', price: 900, quantity: 1 }]
    ensureRow(store, sku, { name: 'Фільтр' })
    return arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'delivered', loaded_at: at, lines }, at)
  })
  const costs: unknown[] = []
  for (const [cost_price, days] of [
    [1000, 0],
    [100, 5],
    [110, 5],
    [300, 5],
    [310, 0],
  ]) {
    await ask('POST /api/master-stock/cost', { sku, cost_price })
    costs.push(...(await costsOf([id])))
    clock.setAhead(clock.ahead() + Number(days) * DAY)
  }
  expect(costs).toEqual([1000, 100, 110, 110, 110])
})

const today = () => kyivDay(clock.now())
async function receive(sku: string, qty: number, unit_cost: number, doc_date = today()): Promise<number> {
  const lines = [{ sku, qty, unit_cost }]
  await ask('POST /api/accounting/receipts', { supplier_name: `Постачальник ${sku}`, doc_date, lines })
  return (await ask('GET /api/accounting/receipts')).body.items[0].id
}
const supplierOf = async (sku: string): Promise<{ debt: number }> =>
  (await ask('GET /api/accounting/suppliers')).body.items.find(({ name }: { name: string }) => name.endsWith(sku))
const stockOf = async (sku: string): Promise<MasterStockRecord> =>
  (await ask(`GET /api/master-stock?search=${sku}`)).body.items[0]

test.each([
  { what: 'bought for a buyer', there: 0, brought: 1, qty: -1, cost: 440 },
  { what: 'bought for a buyer who has it', there: 0, brought: 1, qty: -1, cost: 440, isSent: true },
  { what: 'sold after it came', there: 0, brought: 5, qty: -1, cost: 440 },
  { what: 'that others lie beside', there: 3, brought: 5, qty: 2, cost: 100 },
])('a mistyped receipt is put right, also for a piece $what', async ({ what, there, brought, qty, cost, isSent }) => {
  const sku = what.replaceAll(' ', '-')
  await ask('POST /api/manual/products', { name_uk: what, sku, price: 900, qty: 0 })
  const sell = async () => (await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 900 }] })).body.id
  const early = brought === 1 ? await sell() : undefined
  const wrong = await receive(sku, brought, 4_400)
  const order = early ?? (await sell())
  expect(await costsOf([order])).toEqual([4_400])
  if (isSent) await ask(`PATCH /api/orders/${order}/status`, { status: 'delivered' })
  if (there > 0) await receive(sku, there, 100)
  expect((await ask(`POST /api/accounting/receipts/${wrong}/cancel`)).status).toBeLessThan(300)
  expect((await stockOf(sku)).qty).toBe(qty)
  await receive(sku, brought, 440)
  expect(await costsOf([order])).toEqual([cost])
  expect(await supplierOf(sku)).toMatchObject({ debt: there * 100 + brought * 440 })
  expect(await stockOf(sku)).toMatchObject({
    qty: qty + brought,
    stock_value: there ? 2 * 100 + 5 * 440 : (brought - 1) * 440,
  })
})

test("a list's cost changes nothing of what was paid, and a typed one nothing of what is sold", async () => {
  const sku = 'PAID-FOR'
  await ask('POST /api/manual/products', { name_uk: 'Фільтр', sku, price: 900, qty: 0 })
  await receive(sku, 3, 300)
  const { id } = (await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 900 }] })).body
  await ask('POST /api/manual/products', { name_uk: 'Олива', sku: 'ONLY-TYPED', price: 900, qty: 1, cost_price: 10 })
  const form = new FormData()
  form.set('file', new File([`Артикул;Собівартість\n${sku};260\nONLY-TYPED;20`], 'list.csv'))
  form.set('dry_run', '1')
  expect((await ask('POST /api/manual/import-file', form)).body.stats).toMatchObject({ new_costs: 1, kept_costs: 1 })
  form.delete('dry_run')
  await ask('POST /api/manual/import-file', form)
  expect([await stockOf(sku), await costsOf([id])]).toMatchObject([{ stock_value: 600 }, [300]])
  await ask('POST /api/master-stock/cost', { sku, cost_price: 260 })
  expect([await stockOf(sku), await costsOf([id])]).toMatchObject([{ stock_value: 520 }, [300]])
  await ask('POST /api/master-stock/batch', { sku, qty: -1, note: 'повернення постачальнику' })
  expect(await supplierOf(sku)).toMatchObject({ debt: 600 })
})

test('a cost that was mistyped with the new product is put right in its first sales, those in sets too', async () => {
  const [sku, set] = ['COST-SLIP', 'COST-SLIP-PAIR']
  await ask('POST /api/manual/products', { name_uk: 'Сумка', sku, price: 520, qty: 5, cost_price: 1_800 })
  await ask('POST /api/product-kits', { sku: set, components: [{ sku, qty: 2 }] })
  const orders: number[] = []
  for (const sold of [sku, set])
    orders.push(
      (await ask('POST /api/manual/orders', { shop_id: 1, items: [{ sku: sold, qty: 1, price: 520 }] })).body.id,
    )
  expect(await costsOf(orders)).toEqual([1_800, 3_600])
  await ask('POST /api/master-stock/cost', { sku, cost_price: 180 })
  expect([await costsOf(orders), await stockOf(sku)]).toMatchObject([[180, 360], { stock_value: 360 }])
})

test('a month that is over keeps its sums, and has what was bought in it', async () => {
  const sku = 'LAST-MONTH'
  const ahead = clock.ahead()
  await ask('POST /api/manual/products', { name_uk: 'Плед', sku, price: 900, qty: 0 })
  await receive(sku, 4, 300)
  await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 900 }] })
  const day = today()
  const told = async () => (await ask(`GET /api/accounting/turnover?from=${day}&to=${day}&q=${sku}`)).body.totals
  const before = await told()
  expect(before).toMatchObject({ in_sum: 1_200, sold_sum: 300, end_sum: 900 })
  clock.setAhead(ahead + 3 * DAY)
  await receive(sku, 10, 500)
  await ask('POST /api/manual/orders', { items: [{ sku, qty: 4, price: 900 }] })
  expect(await told()).toEqual(before)
  // Its invoice is entered late.
  await receive(sku, 2, 310, day)
  expect(await told()).toMatchObject({ in: 6, in_sum: 1_820, end: 5, end_sum: 1_520 })
  clock.setAhead(ahead)
})

test('a receipt that is entered late leaves what such goods cost by now', async () => {
  const sku = 'LATE-PAPER'
  await ask('POST /api/manual/products', { name_uk: 'Фара', sku, price: 900, qty: 0 })
  for (const [unit_cost, daysAgo] of [
    [155, 0],
    [146, 2],
  ] as const) {
    await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 900 }] })
    await receive(sku, 1, unit_cost, addDays(today(), -daysAgo))
  }
  expect(await stockOf(sku)).toMatchObject({ qty: 0, cost_price: 155 })
})

test('the receipt of goods that a price list counts comes a month late: both months are right', async () => {
  const sku = 'LISTED-LATE'
  const ahead = clock.ahead()
  await ask('POST /api/manual/products', { name_uk: 'Фільтр', sku, price: 900, qty: 0 })
  inStore((store, at) => tellListed(store, store.stock.get(sku) ?? expect.fail(), 42, at))
  const { id } = (await ask('POST /api/manual/orders', { items: [{ sku, qty: 1, price: 900 }] })).body
  await ask(`PATCH /api/orders/${id}/status`, { status: 'delivered' })
  const day = today()
  const told = async (on: string) =>
    (await ask(`GET /api/accounting/turnover?from=${on}&to=${on}&q=${sku}`)).body.totals
  expect(await told(day)).toMatchObject({ in: 1, sold: 1, end: 0 })
  clock.setAhead(ahead + 3 * DAY)
  await receive(sku, 1, 300, day)
  expect(await told(day)).toMatchObject({ in: 1, in_sum: 300, sold_sum: 300, end: 0, end_sum: 0 })
  expect(await told(today())).toMatchObject({ start: 0, in: 0, end: 0 })
  clock.setAhead(ahead)
})
