import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { MINUTE } from '../core/days'
import { storeOf } from '../core/facts'
import { arriveOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'

const { records, askAs } = startTestService()

test('who sells without a marketplace keeps one stock and is asked nothing; the first marketplace brings the question', async () => {
  const seller = askAs('later')
  const mode = async () => {
    const { stock_sync_enabled, stock_mode_chosen } = (await seller('GET /api/auth/me')).body
    return [stock_sync_enabled, stock_mode_chosen]
  }
  const { shop } = (await seller('POST /api/shops', { name: 'ФОП Ткач' })).body
  expect(await mode()).toEqual([true, false])
  await seller('POST /api/manual/products', { shop_id: shop.id, name_uk: 'Горщик', sku: 'K-1', price: 90, qty: 9 })
  const turnover = await seller('GET /api/accounting/turnover?from=2026-01-01&to=2030-01-01')
  expect(turnover.body).toMatchObject({ has_stock: true, totals: { end: 9 } })
  // The overview of his one channel tells what to buy, and what the goods are worth.
  await seller('POST /api/manual/orders', { instant: true, pos: true, items: [{ sku: 'K-1', qty: 8, price: 90 }] })
  expect((await seller('GET /api/stock/low?marketplace=manual')).body).toMatchObject([{ quantity_in_stock: 1 }])
  expect((await seller('GET /api/stock/value?marketplace=manual')).body.stock_value_by_price).toBe(90)

  await seller(`PATCH /api/shops/${shop.id}`, { prom_api_token: '5f8e2c9b7a1d4036be5c71f9a8d2e604' })
  expect(await mode()).toEqual([false, false])
  const row = (await seller('GET /api/master-stock?search=K-1')).body.items[0]
  expect(row.qty).toBe(1)
})

test('whoever adds a second marketplace is asked once how to count the pieces that both offer; none that are sold come back', async () => {
  const seller = askAs('new')
  const isChosen = async () => (await seller('GET /api/auth/me')).body.stock_mode_chosen
  const { shop } = (
    await seller('POST /api/shops', { name: 'ФОП', prom_api_token: '7f8e2c9b7a1d4036be5c71f9a8d2e604' })
  ).body
  expect(await isChosen()).toBe(true)
  /** Once all is here that its marketplaces tell of. */
  const stock = async () => {
    clock.setAhead(clock.ahead() + 2 * MINUTE)
    return (await seller('GET /api/master-stock?search=TK-450')).body
  }
  const { items, counts } = await stock()
  expect(counts.dead).toBeGreaterThan(0)
  const lines = [{ sku: 'TK-450', name: 'Термочашка', price: 500, quantity: items[0].qty }]
  records.change((open) => {
    const sold = { marketplace: 'prom', shop_id: shop.id, status: 'received', lines }
    arriveOrder(storeOf(open, DEMO_ACCOUNTS.new), sold, clock.now().toISOString())
  })
  const connect = (rozetka_api_token: string) => seller(`PATCH /api/shops/${shop.id}`, { rozetka_api_token })
  await connect('rz_7c4a1e90b2d85f3660ae')
  expect(await isChosen()).toBe(false)
  await stock()
  await seller('POST /api/master-stock/sync-confirm', { enable: true })
  expect((await stock()).items[0]).toMatchObject({ qty: 0, variations: [{ qty: 0 }, { qty: 0 }] })
  await seller('POST /api/master-stock/sync-confirm', { enable: false })
  await seller(`PATCH /api/shops/${shop.id}`, { epicentr_api_key: 'epc_91d0c7aa34' })
  expect(await isChosen()).toBe(true)
})
