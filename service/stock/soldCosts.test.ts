import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, DAY, kyivDay } from '../core/days'
import { storeOf } from '../core/facts'
import { startTestService } from '../testService'

const { askAs, records } = startTestService()
const ask = askAs('owner')

test('goods that are made to order cost each buyer what his own piece has cost', async () => {
  const sku = 'CLOCK-ENGRAVED'
  await ask('POST /api/manual/products', { name_uk: 'Годинник з гравіюванням', sku, price: 900, qty: 0 })
  const orders: number[] = []
  for (const phone of ['+380671110001', '+380671110002', '+380671110003']) {
    const customer = { first_name: 'Ірина', last_name: 'Гай', phone }
    orders.push((await ask('POST /api/manual/orders', { customer, items: [{ sku, qty: 1, price: 900 }] })).body.id)
  }
  for (const cost_price of [150, 300, 600]) await ask('POST /api/master-stock/batch', { sku, qty: 1, cost_price })
  const costs = records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    return orders.map((id) => store.order.get(id)?.lines[0]?.unit_cost)
  })
  expect(costs).toEqual([150, 300, 600])
})

test('one piece too many is sold: only its buyer waits for the next purchase, and pays for it', async () => {
  const sku = 'ONE-TOO-MANY'
  await ask('POST /api/manual/products', { name_uk: 'Кухоль', sku, price: 200, qty: 2, cost_price: 50 })
  const orders: number[] = []
  for (const qty of [1, 1, 1])
    orders.push((await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty, price: 200 }] })).body.id)
  await ask('POST /api/master-stock/batch', { sku, qty: 5, cost_price: 100 })
  const costs = await Promise.all(orders.map((id) => ask(`GET /api/orders/${id}`)))
  expect(costs.map(({ body }) => body.economics.cogs)).toEqual([50, 50, 100])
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
  const costs = await Promise.all([waiting, packed].map((id) => ask(`GET /api/orders/${id}`)))
  expect(costs.map(({ body }) => body.economics.cogs)).toEqual([150, 100])
})
