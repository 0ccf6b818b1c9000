import { expect, test } from 'vitest'
import { arriveOrder, deleteOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'
import { receiveBatch } from './purchases'

const { askAs, inStore } = startTestService()
const ask = askAs('owner')
const sell = (sku: string, marketplace: string, quantity: number) =>
  inStore((store, at) => {
    const lines = [{ sku, name: sku, price: 10, quantity }]
    return arriveOrder(store, { marketplace, shop_id: 1, status: 'pending', lines }, at)
  })

test.each([
  ['at the till', 'pos', true, [5, 5, 5], [0, 0, 0]],
  ['at the till, where each card counts by itself', 'pos', false, [5, 5, 5], [0, 0, 0]],
  ['at the till, where Prom tells of fewer', 'pos', false, [5, 2, 5], [0, 0, 0]],
  ['at Prom, which counts by itself', 'prom', false, [5, 5, 5], [5, 0, 5]],
])('more is sold %s than is there: nothing is owed, and what was taken comes back', async (...known) => {
  const [name, marketplace, enable, had, left] = known
  await ask('POST /api/master-stock/sync-confirm', { enable })
  const quantities = () =>
    inStore((store) => [store.stock.get(name)?.qty, ...cardsOf(store, name).map((card) => card.qty)])
  inStore((store, at) => {
    for (const [place, channel] of ['prom', 'rozetka'].entries())
      addCard(store, { shop_id: 1, marketplace: channel, sku: name, name, price: 10, qty: had[place + 1] ?? null }, at)
  })
  const order = sell(name, marketplace, 8)
  expect(quantities()).toEqual(left)
  inStore((store, at) => deleteOrder(store, order, at))
  expect(quantities()).toEqual(had)
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('without a shared stock, what is owed to an order stays owed while a marketplace sells what it has not', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const sku = 'OWED-TWICE'
  inStore((store, at) => addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: 1 }, at))
  sell(sku, 'manual', 4)
  sell(sku, 'prom', 1)
  inStore((store, at) => receiveBatch(store, sku, { qty: 5, unit_cost: 7 }, { at, source: 'incoming_receive' }))
  expect(inStore((store) => [store.stock.get(sku)?.qty, cardsOf(store, sku)[0]?.qty])).toEqual([2, 2])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('an own product that is hidden is counted all the same, since no marketplace does', async () => {
  const sku = 'HIDDEN-VASE'
  await ask('POST /api/manual/products', { name_uk: 'Ваза', sku, qty: 3 })
  await ask('POST /api/products/selection', { exclude: [sku] })
  sell(sku, 'site', 2)
  expect(inStore((store) => [store.stock.get(sku)?.qty, cardsOf(store, sku)[0]?.qty])).toEqual([1, 1])
})
