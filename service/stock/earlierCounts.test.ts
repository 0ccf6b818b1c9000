import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { commonOf } from '../core/facts'
import { arriveOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { piecesIn } from './batchFacts'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'
import { renewCards } from './earlierCounts'
import { receiveBatch } from './purchases'
import { setStock } from './stockFacts'

const { records, askAs, inStore } = startTestService()
function forgetOwnCounts() {
  records.change((open) => {
    const { account } = commonOf(open)
    const { has_own_counts: _own, ...earlier } = account.get(DEMO_ACCOUNTS.owner) ?? expect.fail()
    account.put(earlier)
  })
}

let cardsSoFar = 0
type Told = [text: string, qty: number, told: (number | 'typed')[], row: { qty: number; listed_qty?: number }]
test.each<Told>([
  ['the seller’s own pieces come back from under a price list’s count', 20, [-10, -1, 1], { qty: 30, listed_qty: 0 }],
  ['what only the supplier had is his', 42, [42, 1], { qty: 0, listed_qty: 42 }],
  ['a part of both', 42, [30, 2], { qty: 10, listed_qty: 32 }],
  ['what he has typed since is his, whatever was there before', 12, [-16, 'typed', -18], { qty: 30, listed_qty: 0 }],
  ['what he has typed last is all his', 15, [-16, 'typed'], { qty: 15 }],
])('%s', async (sku, qty, told, row) => {
  inStore((store, at) => {
    const card = { shop_id: 1, marketplace: 'manual', product_id: ++cardsSoFar } as const
    addCard(store, { ...card, sku, name: sku, price: 10, qty }, at)
    const offer = store.supplierOffer.all().find(({ linked_sku, feed }) => !linked_sku && feed === 1) ?? expect.fail()
    store.supplierOffer.put({ ...offer, linked_sku: sku })
    const byList = { source: 'api', note: 'Прайс постачальника «Опт»' } as const
    for (const one of told) {
      const why = one === 'typed' ? ({ source: 'manual_edit', note: '', delta: 5 } as const) : { ...byList, delta: one }
      store.ledger.put({ id: store.ledger.nextId(), sku, qty_after: 0, created_at: at, ...why })
    }
  })
  forgetOwnCounts()
  await askAs('owner')('GET /api/auth/me')
  const shown = inStore((store) => cardsOf(store, sku)[0]?.qty)
  expect([inStore((store) => store.stock.get(sku)), shown]).toMatchObject([row, row.qty + (row.listed_qty ?? 0)])
  const moved = inStore((store) => store.ledger.where('sku', sku).filter(({ source }) => source === 'reconcile'))
  expect(moved.map(({ delta }) => delta)).toEqual(row.qty === qty ? [] : [row.qty - qty])
})

test('what a marketplace told before its goods were tied is in the list’s count, and is not sold a second time', async () => {
  const sku = 'TIED-BEFORE'
  inStore((store, at) => {
    addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: 25 }, at)
    const offer = store.supplierOffer.all().find(({ linked_sku, feed }) => !linked_sku && feed === 1) ?? expect.fail()
    store.supplierOffer.put({ ...offer, linked_sku: sku })
    const row = store.stock.get(sku) ?? expect.fail()
    setStock(store, row.id, 29, { at, source: 'api', note: 'Прайс постачальника «Опт»' })
  })
  forgetOwnCounts()
  await askAs('owner')('GET /api/auth/me')
  expect(inStore((store) => store.stock.get(sku))).toMatchObject({ qty: 0, listed_qty: 29 })
  expect(inStore((store) => cardsOf(store, sku)[0]?.qty)).toBe(29)
})

test('goods that were published from a price list have never been the seller’s, but for what he has bought', async () => {
  const sku = 'OPT-1004'
  const list = inStore((store) => store.stock.get(sku)?.listed_qty ?? expect.fail())
  const order = inStore((store, at) => {
    // As an earlier version has counted them: the list's first number began the row, and what was sold left it.
    store.stock.put({ ...(store.stock.get(sku) ?? expect.fail()), qty: list, listed_qty: undefined })
    const entry = { sku, qty_after: list, created_at: at, parts: [] }
    store.ledger.put({ ...entry, id: store.ledger.nextId(), source: 'initial_import', delta: list, note: '' })
    const lines = [{ sku, name: sku, price: 900, quantity: 1 }]
    const { id } = arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'new', lines }, at)
    receiveBatch(store, sku, { qty: 1, unit_cost: 500 }, { at, source: 'incoming_receive' })
    return id
  })
  forgetOwnCounts()
  await askAs('owner')('GET /api/auth/me')
  const row = inStore((store) => store.stock.get(sku) ?? expect.fail())
  expect([row.qty, row.listed_qty, piecesIn(row.batches)]).toEqual([0, list, 0])
  expect((await askAs('owner')(`GET /api/orders/${order}`)).body.economics.cogs).toBe(500)
})

test('a card that owes pieces, or whose channel has refused a number, holds them', () => {
  const cards = [{ qty: 0, owed: 2 }, { qty: 5, refused_qty: 3 }, { qty: 4 }].map((card, id) => ({ id, ...card }))
  expect(renewCards(cards, () => [])).toEqual([
    { id: 0, qty: 0, held: -2 },
    { id: 1, qty: 5, held: 3 },
    { id: 2, qty: 4 },
  ])
})
