import { expect, test } from 'vitest'
import { accountOf, commonBeside } from '../core/facts'
import { addCard } from '../stock/cardLinks'
import { receiveBatch } from '../stock/purchases'
import { ensureRow, tellListed } from '../stock/stockFacts'
import { startTestService } from '../testService'
import { missingLines } from './missingGoods'
import { arriveOrder } from './orderFacts'

const { inStore, askAs } = startTestService()

test('a set whose parts a supplier has says how many of it are here', async () => {
  const ask = askAs('owner')
  for (const [sku, qty] of Object.entries({ 'CUP-1': 5, 'SAUCER-1': 0 }))
    await ask('POST /api/manual/products', { name_uk: 'Посуд', sku, qty, price: 90 })
  inStore((store, at) => tellListed(store, store.stock.get('SAUCER-1') ?? expect.fail(), 8, at))
  const components = [
    { sku: 'CUP-1', qty: 1 },
    { sku: 'SAUCER-1', qty: 2 },
  ]
  await ask('POST /api/product-kits', { sku: 'TEA-1', components })
  const { id } = (await ask('POST /api/manual/orders', { items: [{ sku: 'TEA-1', qty: 1, price: 200 }] })).body
  const line = async () => (await ask(`GET /api/orders/${id}`)).body.items[0]
  expect(await line()).toMatchObject({ is_missing: true, own_qty: -1, stock_qty: 3 })
  await ask('POST /api/batches', { sku: 'SAUCER-1', qty: 2, unit_cost: 40 })
  expect(await line()).toMatchObject({ is_missing: false })
})

test('where each marketplace has its own stock, its later orders leave nothing for those from the shelf', () => {
  const missing = inStore((store, at) => {
    const { account } = commonBeside(store)
    const owner = account.get(accountOf(store)) ?? expect.fail('no such account')
    account.put({ ...owner, stock_sync_enabled: false })
    ensureRow(store, 'JUG-1', {})
    for (const marketplace of ['manual', 'prom'])
      addCard(store, { shop_id: 1, marketplace, sku: 'JUG-1', name: 'Глек', price: 90, qty: 5 }, at)
    const lines = [{ sku: 'JUG-1', channel_sku: 'JUG-1', name: 'Глек', price: 90, quantity: 1 }]
    return ['manual', 'manual', 'prom']
      .map((marketplace) => arriveOrder(store, { marketplace, shop_id: 1, status: 'pending', lines }, at))
      .map((order) => missingLines(store, order).length)
  })
  expect(missing).toEqual([1, 1, 0])
})

test('who has one of his three pieces waits for the others, also where each marketplace has its own stock', () => {
  const missing = inStore((store, at) => {
    for (const marketplace of ['manual', 'prom'])
      addCard(store, { shop_id: 1, marketplace, sku: 'JUG-2', name: 'Глек', price: 90, qty: 0 }, at)
    receiveBatch(store, 'JUG-2', { qty: 1, unit_cost: 40 }, { at, source: 'incoming_receive' })
    const [atProm, fromShelf] = [1, 3].map((quantity, place) => {
      const lines = [{ sku: 'JUG-2', name: 'Глек', price: 90, quantity }]
      const marketplace = place === 0 ? 'prom' : 'manual'
      return arriveOrder(store, { marketplace, shop_id: 1, status: 'pending', lines }, at)
    })
    return [atProm, fromShelf].map((order) => order && missingLines(store, order).length)
  })
  expect(missing).toEqual([0, 1])
})

test('a set waits for the one part that is missing, and leaves it to earlier orders', () => {
  const missing = inStore((store, at) => {
    const { account } = commonBeside(store)
    account.put({ ...(account.get(accountOf(store)) ?? expect.fail()), stock_sync_enabled: true })
    for (const sku of ['CUP', 'PLATE', 'TEA-SET']) ensureRow(store, sku, {})
    store.kit.put({ id: 'TEA-SET', components: ['CUP', 'PLATE'].map((sku) => ({ sku, qty: 2 })) })
    for (const [sku, qty] of Object.entries({ CUP: 9, PLATE: 3 }))
      receiveBatch(store, sku, { qty, unit_cost: 40 }, { at, source: 'incoming_receive' })
    return ['PLATE', 'TEA-SET', 'TEA-SET', 'CUP']
      .map((sku) => {
        const lines = [{ sku, name: sku, price: 90, quantity: 1 }]
        return arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'pending', lines }, at)
      })
      .map((order) => missingLines(store, order).length)
  })
  expect(missing).toEqual([0, 0, 1, 0])
})
