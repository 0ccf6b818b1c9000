import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { type Store, storeOf } from '../core/facts'
import { choices, FIRST_LIFE, LIVES } from '../lives'
import { arriveOrder, deleteOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'
import { moveStock, receiveBatch, rowOf } from './stockFacts'

// Goods are sold wherever a seller may sell them, and delivered meanwhile. Once every sale is cancelled, each place has what
// it had, and what was delivered. More lives than these: `LIVES=500 LIFE=1000 npx vitest run places`.

const { records, askAs, askAsStranger } = startTestService()
const owner = askAs('owner')
const inStore = <Result>(work: (store: Store, at: string) => Result) =>
  records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.owner), clock.now().toISOString()))

/** What the cards hold at first. */
const GOODS = {
  'the same at each marketplace': { prom: 10, rozetka: 10 },
  'fewer at Rozetka': { prom: 10, rozetka: 4 },
  'none at Rozetka': { prom: 6, rozetka: 0 },
  'a mark at each marketplace': { prom: 1, rozetka: 1, kasta: 1 },
  'an own product alone': { manual: 8 },
  'an own product beside marks': { prom: 1, rozetka: 1, manual: 20 },
  'an own product beside more': { prom: 12, rozetka: 9, manual: 3 },
}
const DOORS = ['prom', 'rozetka', 'pos', 'manual', 'woocommerce', 'dropper'] as const

/** Sells; the answer cancels it. */
function sell(sku: string, door: (typeof DOORS)[number], quantity: number, number: number): () => void {
  if (door === 'dropper') {
    const move = (qty: number) =>
      inStore((store, at) => moveStock(store, sku, qty, { at, source: 'dropship', ref: `dropship ${sku} ${number}` }))
    move(-quantity)
    return () => move(quantity)
  }
  const lines = [{ sku, name: sku, price: 10, quantity }]
  const order = inStore((store, at) =>
    arriveOrder(store, { marketplace: door, shop_id: 1, status: 'pending', lines }, at),
  )
  return () => inStore((store, at) => deleteOrder(store, order, at))
}

test.each(
  [true, false].flatMap((isShared) => Object.entries(GOODS).map(([name, cards]) => ({ name, cards, isShared }))),
)('$name: cancelled sales leave all as it was; shared stock: $isShared', async ({ name, cards, isShared }) => {
  await owner('POST /api/master-stock/sync-confirm', { enable: isShared })
  const faults: string[] = []
  for (let life = FIRST_LIFE; life < FIRST_LIFE + LIVES; life++) {
    const pick = choices(life)
    const sku = `${name} ${isShared} ${life}`
    inStore((store, at) => {
      for (const [marketplace, qty] of Object.entries(cards))
        addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty }, at)
    })
    const quantities = () =>
      inStore((store) => [store.stock.get(sku)?.qty ?? 0, ...cardsOf(store, sku).map(({ qty }) => qty ?? 0)])
    const [before, story, sales] = [quantities(), [] as string[], [] as (() => void)[]]
    let delivered = 0
    for (let step = 0; step < 8; step++) {
      const qty = pick([1, 2, 3, 5])
      const what = pick(['sale', 'sale', 'sale', 'cancelled', 'delivery', 'slip'])
      if (what === 'slip') {
        // Nobody takes what isn't there.
        if (inStore((store) => (rowOf(store, sku)?.qty ?? 0) < 2 || cardsOf(store, sku).some(({ owed }) => owed)))
          continue
        const way = pick([1, -1])
        for (const delta of [way, way, -way, -way])
          inStore((store, at) => moveStock(store, sku, delta, { at, source: 'manual_topup' }))
        story.push(`two taps on ${way}, taken back`)
      } else if (what === 'delivery') {
        inStore((store, at) => receiveBatch(store, sku, { qty, unit_cost: 7 }, { at, source: 'incoming_receive' }))
        delivered += qty
        story.push(`${qty} delivered`)
      } else if (what === 'sale') {
        const door = pick(DOORS)
        sales.push(sell(sku, door, qty, step))
        story.push(`${qty} sold: ${door}`)
      } else if (sales.length > 0) {
        sales.splice(pick([...sales.keys()]), 1)[0]?.()
        story.push('one cancelled')
      }
      story.push(`(${quantities()})`)
    }
    while (sales.length > 0) sales.splice(pick([...sales.keys()]), 1)[0]?.()
    const [after, wanted] = [quantities(), before.map((qty) => qty + delivered)]
    if (String(after) !== String(wanted)) faults.push(`life ${life}: ${story.join(', ')}: ${after}, not ${wanted}`)
  }
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
  expect(faults).toEqual([])
})

test('beside marketplaces that count apart, the seller offers everywhere what lies on his shelf', async () => {
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  const sku = 'ON-SHELF'
  inStore((store, at) => {
    for (const [marketplace, qty] of Object.entries({ prom: 37, rozetka: 1, manual: 20 }))
      addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty }, at)
  })
  const { api_key } = (await owner('POST /api/shops/1/api-key')).body
  const { token } = (await owner('POST /api/dropper-links', { name: sku, sku_list: [sku], prices: { [sku]: 5 } })).body
  const feed = new URL((await owner('GET /api/catalog-feed/link')).body.url).pathname
  const offered = async () => {
    const site = await askAsStranger(`GET /api/external/stock?sku=${sku}`, undefined, { 'x-api-key': api_key })
    const lists = [
      (await owner(`GET /api/master-stock/sellable?q=${sku}`)).body.items,
      (await askAsStranger('GET /api/storefront/dim-kovalchuk')).body.items,
      (await askAsStranger(`GET /api/drop/${token}`)).body.items,
      site.body.items,
    ]
    const { stock: forAds } = (await owner(`GET /api/adshub/products?q=${sku}`)).body.items[0]
    const inFeed = (await askAsStranger(`GET ${feed}`)).text.match(`"${sku}".*?in_stock>(\\d+)`)?.[1]
    const isMeant = (one: Record<string, unknown>) => [one.sku, one.name, one.name_uk].includes(sku)
    return [...lists.map((list) => list.find(isMeant)?.qty), forAds, Number(inFeed)]
  }
  expect(await offered()).toEqual([20, 20, 20, 20, 20, 20])
  for (const [place, door] of DOORS.entries()) sell(sku, door, 2, place)
  expect(await offered()).toEqual([12, 12, 12, 12, 12, 12])
  // Shared from now on, it begins with the most that any place has.
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
  expect(inStore((store) => cardsOf(store, sku).map(({ qty }) => qty))).toEqual([35, 35, 35])
})

test.each([
  ['prom', 'rozetka'],
  ['prom', 'rozetka', 'manual'],
])(
  'what an accounting program says of the stock stays, and is taken from the batches once: %s %s %s',
  async (...places) => {
    await owner('POST /api/master-stock/sync-confirm', { enable: false })
    const { key } = (await owner('POST /api/api-keys', { name: 'BAS', scopes: 'write' })).body
    const sku = `TOLD-${places.length}`
    inStore((store, at) => {
      for (const marketplace of places)
        addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty: 0 }, at)
      for (const unit_cost of [50, 100])
        receiveBatch(store, sku, { qty: 10, unit_cost }, { at, source: 'incoming_receive' })
    })
    for (let left = 19; left >= 14; left--) {
      sell(sku, DOORS[left % DOORS.length] ?? 'prom', 1, left)
      // Somebody puts a marketplace's card right.
      if (left === 16)
        await owner('POST /api/stock/card-qty', { ...inStore((store) => cardsOf(store, sku).at(-1)), qty: 25 })
      const sent = { items: [{ sku, qty: left }] }
      expect((await askAsStranger('POST /api/v1/stock', sent, { authorization: `Bearer ${key}` })).status).toBe(200)
    }
    const { qty, batches } = inStore((store) => rowOf(store, sku)) ?? expect.fail()
    expect([qty, ...batches.map(({ qty_remaining }) => qty_remaining)]).toEqual([14, 4, 10])
    await owner('POST /api/master-stock/sync-confirm', { enable: true })
  },
)

test('an order takes from the very card that it was made at, also where its marketplace has several of these goods', async () => {
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  const quantities = inStore((store, at) => {
    const card = { shop_id: 1, marketplace: 'prom', sku: 'TWO-CARDS', name: 'Чашка', price: 10 }
    for (const [orig_sku, qty] of Object.entries({ 'CUP-1': 5, 'CUP-2': 9 }))
      addCard(store, { ...card, orig_sku, qty }, at)
    const lines = [{ sku: 'CUP-2', name: 'Чашка', price: 10, quantity: 3 }]
    arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'pending', lines }, at)
    return cardsOf(store, 'TWO-CARDS').map(({ orig_sku, qty }) => [orig_sku, qty])
  })
  expect(Object.fromEntries(quantities)).toEqual({ 'CUP-1': 5, 'CUP-2': 6 })
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
})
