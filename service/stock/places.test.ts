import { expect, test } from 'vitest'
import type { SetupHint } from '@/core/hints'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { DAY, HOUR } from '../core/days'
import { commonOf, type Store, storeOf } from '../core/facts'
import { choices, FIRST_LIFE, LIVES } from '../lives'
import { arriveOrder, deleteOrder } from '../orders/orderFacts'
import { newShop, withSecrets } from '../shops/shopFacts'
import { startTestService } from '../testService'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'
import { pieceCostOf } from './pieceCosts'
import { leaveToSupplier, receiveBatch } from './purchases'
import { ensureRow, moveStock, rowOf, tellListed } from './stockFacts'

// Goods are sold wherever a seller may sell them, and delivered meanwhile. Once every sale is cancelled, each place has what
// it had, and what was delivered. More lives than these: `LIVES=500 LIFE=1000 npx vitest run places`.

const { records, askAs, askAsStranger } = startTestService()
const owner = askAs('new')
const inStore = <Result>(work: (store: Store, at: string) => Result) =>
  records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.new), clock.now().toISOString()))

const KEYS = { prom_api_token: 'prom', rozetka_api_token: 'rozetka', kasta_api_token: 'kasta' }
inStore((store) => store.shop.put(withSecrets(newShop(1, 'ФОП'), KEYS)))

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

const tell = (sku: string, listed: number) =>
  inStore((store, at) => tellListed(store, rowOf(store, sku) ?? expect.fail(), listed, at))
const share = (enable: boolean) => owner('POST /api/master-stock/sync-confirm', { enable })
const MODES = {
  shared: [],
  apart: [],
  'shared and apart by turns': ['turn'],
  'shared, beside a price list': ['list'],
  'apart, beside a price list': ['list'],
} as const

test.each(
  (Object.keys(MODES) as (keyof typeof MODES)[]).flatMap((mode) =>
    Object.entries(GOODS).map(([name, cards]) => ({ name, cards, mode })),
  ),
)(
  '$name, stock $mode: cancelled sales leave all as it was',
  async ({ name, cards, mode }) => {
    const faults: string[] = []
    for (let life = FIRST_LIFE; life < FIRST_LIFE + LIVES; life++) {
      const pick = choices(life)
      const sku = `${name} ${mode} ${life}`
      let isShared = mode.startsWith('shared') && mode !== 'shared and apart by turns'
      await share(isShared)
      inStore((store, at) => {
        for (const [marketplace, qty] of Object.entries(cards))
          addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty }, at)
      })
      const quantities = () =>
        inStore((store) => [store.stock.get(sku)?.qty ?? 0, ...cardsOf(store, sku).map(({ qty }) => qty ?? 0)])
      const rowOfSku = () => inStore((store) => rowOf(store, sku) ?? expect.fail())
      const [story, sales] = [[] as string[], [] as (() => void)[]]
      let wanted = quantities()
      /** What each place had before the stock became shared, as long as only new sales and deliveries have moved it. */
      let apart: number[] | undefined
      let older: (() => void)[] = []
      for (let step = 0; step < 8; step++) {
        const qty = pick([1, 2, 3, 5])
        const before = [...sales]
        const what = pick(['sale', 'sale', 'sale', 'cancelled', 'delivery', 'slip', ...MODES[mode]])
        if (what === 'turn') {
          isShared = !isShared
          await share(isShared)
          const earlier = wanted
          if (isShared) older = [...sales]
          if ((rowOfSku().qty ?? 0) < 0) apart = undefined
          if (isShared) wanted = wanted.map(() => Math.min(...wanted))
          else wanted = apart ?? wanted
          apart = isShared ? earlier : undefined
          story.push(isShared ? 'shared' : 'apart')
        } else if (what === 'list') {
          const listed = pick([0, 2, 40])
          tell(sku, listed)
          story.push(`the supplier has ${listed}`)
        } else if (what === 'slip') {
          // Nobody takes what isn't there.
          if (inStore((store) => (rowOf(store, sku)?.qty ?? 0) < 2)) continue
          const way = pick([1, -1])
          for (const delta of [way, way, -way, -way])
            inStore((store, at) => moveStock(store, sku, delta, { at, source: 'manual_topup' }))
          story.push(`two taps on ${way}, taken back`)
        } else if (what === 'delivery') {
          inStore((store, at) => receiveBatch(store, sku, { qty, unit_cost: 7 }, { at, source: 'incoming_receive' }))
          wanted = wanted.map((one) => one + qty)
          apart = apart?.map((one) => one + qty)
          story.push(`${qty} delivered`)
        } else if (what === 'sale') {
          const door = pick(DOORS)
          sales.push(sell(sku, door, qty, step))
          story.push(`${qty} sold: ${door}`)
        } else if (sales.length > 0) {
          sales.splice(pick([...sales.keys()]), 1)[0]?.()
          story.push('one cancelled')
        }
        const isOlder = before.some((sale) => older.includes(sale) && !sales.includes(sale))
        if (what === 'slip' || isOlder) apart = undefined
        story.push(`(${quantities()})`)
      }
      while (sales.length > 0) sales.splice(pick([...sales.keys()]), 1)[0]?.()
      tell(sku, 0)
      const after = quantities()
      if (String(after) !== String(wanted)) faults.push(`life ${life}: ${story.join(', ')}: ${after}, not ${wanted}`)
    }
    await share(true)
    expect(faults).toEqual([])
  },
  600_000,
)

test.each([
  { mode: 'shared', enable: true },
  { mode: 'apart', enable: false },
])('goods that are brought on order are owed to whoever has bought them, stock $mode', async ({ mode, enable }) => {
  await share(enable)
  const sku = `ON-ORDER ${mode}`
  inStore((store, at) => {
    addCard(store, { shop_id: 1, marketplace: 'manual', sku, name: sku, price: 10, qty: 2 }, at)
    store.stock.put({ ...(rowOf(store, sku) ?? expect.fail()), on_order: true })
  })
  const quantity = () => inStore((store) => rowOf(store, sku)?.qty)
  const cancels = DOORS.map((door, number) => sell(sku, door, 1, number))
  expect(quantity()).toBe(2 - DOORS.length)
  inStore((store, at) => receiveBatch(store, sku, { qty: 5, unit_cost: 7 }, { at, source: 'incoming_receive' }))
  expect(quantity()).toBe(7 - DOORS.length)
  for (const cancel of cancels) cancel()
  expect(quantity()).toBe(7)
  await share(true)
})

test.each([true, false])(
  'goods on order that nobody has counted stay on sale once one is bought (shared: %s)',
  async (enable) => {
    await share(enable)
    const sku = `BROUGHT ${enable}`
    inStore((store, at) => {
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: null }, at)
      store.stock.put({ ...(rowOf(store, sku) ?? expect.fail()), on_order: true })
    })
    for (const unit_cost of [100, 140]) {
      const lines = [{ sku, name: sku, price: 10, quantity: 1 }]
      const { id } = inStore((store, at) =>
        arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'pending', lines }, at),
      )
      inStore((store, at) => receiveBatch(store, sku, { qty: 1, unit_cost }, { at, source: 'incoming_receive' }))
      const told = inStore((store) => [
        rowOf(store, sku)?.qty,
        cardsOf(store, sku)[0]?.qty,
        pieceCostOf(store, store.order.get(id) ?? expect.fail(), sku),
      ])
      expect(told).toEqual([0, null, unit_cost])
      // Nor does anybody have to put that right.
      expect((await owner('POST /api/sync/sku-stocks?dry_run=true')).text).not.toContain(sku)
    }
    await share(true)
  },
)

/** Each piece is bought once it is sold, and costs its own price. */
function sellAndBuy(sku: string, doors: readonly string[]) {
  const costs = doors.map((marketplace, place) => {
    const lines = [{ sku, name: sku, price: 100, quantity: 1 }]
    const { id } = inStore((store, at) => arriveOrder(store, { marketplace, shop_id: 1, status: 'pending', lines }, at))
    const unit_cost = 50 + 10 * place
    inStore((store, at) => receiveBatch(store, sku, { qty: 1, unit_cost }, { at, source: 'incoming_receive' }))
    return id
  })
  return inStore((store) => costs.map((id) => pieceCostOf(store, store.order.get(id) ?? expect.fail(), sku)))
}

test('what is bought for a buyer of listed goods is on sale nowhere', () => {
  const sku = 'BOUGHT'
  inStore((store, at) => {
    for (const marketplace of ['prom', 'rozetka', 'manual'])
      addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 100, qty: 0 }, at)
  })
  tell(sku, 42)
  expect(sellAndBuy(sku, ['prom', 'prom', 'rozetka', 'prom', 'manual'])).toEqual([50, 60, 70, 80, 90])
  const told = () => inStore((store) => [rowOf(store, sku)?.qty, ...cardsOf(store, sku).map(({ qty }) => qty)])
  expect(told()).toEqual([0, 37, 37, 37])
  // What he then keeps himself is sold once, wherever that is.
  inStore((store, at) => receiveBatch(store, sku, { qty: 3, unit_cost: 50 }, { at, source: 'incoming_receive' }))
  sell(sku, 'prom', 3, 1)
  tell(sku, 0)
  expect(told()).toEqual([0, 0, 0, 0])
})

test('the seller is told to buy what all marketplaces have sold, less what is on its way', async () => {
  const sku = 'TO-BUY'
  inStore((store, at) => {
    for (const marketplace of ['prom', 'rozetka'])
      addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 100, qty: 0 }, at)
  })
  tell(sku, 42)
  async function toBuy() {
    const { hints }: { hints: SetupHint[] } = (await owner('GET /api/me/setup-status')).body
    return hints.find(({ id }) => id === 'stock_to_buy')?.title
  }
  sell(sku, 'prom', 4, 1)
  sell(sku, 'rozetka', 1, 2)
  expect(await toBuy()).toBe(`Чекає постачання: ${sku} × 5`)
  for (const title of [`Чекає постачання: ${sku} × 2`, undefined]) {
    await owner('POST /api/incoming', { sku, qty: 3 })
    expect(await toBuy()).toBe(title)
  }
})

test.each([true, false])(
  'what was sold without a number, then tied to a price list, leaves none (shared: %s)',
  async (enable) => {
    await share(enable)
    const sku = `TIED ${enable}`
    const doors = ['prom', 'rozetka'] as const
    inStore((store, at) => {
      for (const marketplace of doors)
        addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 100, qty: null }, at)
    })
    const sales = doors.map((door, place) => sell(sku, door, 1 + place, 1))
    inStore((store, at) => leaveToSupplier(store, rowOf(store, sku) ?? expect.fail(), at))
    tell(sku, 16)
    for (const cancel of sales) cancel()
    tell(sku, 0)
    expect(inStore((store) => cardsOf(store, sku).map(({ qty }) => qty))).toEqual([0, 0])
    await share(true)
  },
)

test.each([true, false])(
  'goods that a marketplace sells without a number cost what was paid for each (shared: %s)',
  async (enable) => {
    await share(enable)
    const sku = `NO-NUMBER ${enable}`
    inStore((store, at) =>
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 100, qty: null }, at),
    )
    expect(sellAndBuy(sku, ['prom', 'prom', 'prom', 'prom'])).toEqual([50, 60, 70, 80])
    expect(inStore((store) => rowOf(store, sku)?.qty)).toBeNull()
    await share(true)
  },
)

test.each([
  ['prom', 'rozetka'],
  ['prom', 'rozetka', 'manual'],
])(
  'what an accounting program says of the stock stays, and is taken from the batches once: %s %s %s',
  async (...places) => {
    await share(false)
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
    await share(true)
  },
)

test('an order takes from the very card that it was made at, also where its marketplace has several of these goods', async () => {
  await share(false)
  const quantities = inStore((store, at) => {
    const card = { shop_id: 1, marketplace: 'prom', sku: 'TWO-CARDS', name: 'Чашка', price: 10 }
    for (const [orig_sku, qty] of Object.entries({ 'CUP-1': 5, 'CUP-2': 9 }))
      addCard(store, { ...card, orig_sku, qty }, at)
    const lines = [{ sku: 'CUP-2', name: 'Чашка', price: 10, quantity: 3 }]
    arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'pending', lines }, at)
    return cardsOf(store, 'TWO-CARDS').map(({ orig_sku, qty }) => [orig_sku, qty])
  })
  expect(Object.fromEntries(quantities)).toEqual({ 'CUP-1': 5, 'CUP-2': 6 })
  await share(true)
})

test('a marketplace that was disconnected counts no goods, until it is connected again', async () => {
  await share(false)
  const [sku, other] = ['LEFT-PROM', 'ONLY-AT-PROM']
  inStore((store, at) => {
    for (const [marketplace, qty] of Object.entries({ prom: 30, rozetka: 10 }))
      addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty }, at)
    addCard(store, { shop_id: 1, marketplace: 'prom', sku: other, name: other, price: 10, qty: 5 }, at)
  })
  const held = () => inStore((store) => [rowOf(store, sku)?.qty, ...cardsOf(store, sku).map(({ qty }) => qty)])
  const connect = (prom_api_token: string) => owner('PATCH /api/shops/1', { prom_api_token })
  const [atProm] = inStore((store) => cardsOf(store, sku))
  const lackingDiscount = async () =>
    (await owner(`GET /api/master-stock?filter=no_discount&search=${other}`)).body.total as number
  expect(await lackingDiscount()).toBe(1)

  await connect('')
  expect(await lackingDiscount()).toBe(0)
  sell(sku, 'rozetka', 4, 1)
  expect(held()).toEqual([6, 30, 6])
  expect(inStore((store) => rowOf(store, other)?.qty)).toBe(5)
  expect(await owner('POST /api/stock/card-qty', { ...atProm, qty: 7 })).toMatchObject({
    status: 409,
    body: { detail: 'Prom не підключено' },
  })
  await connect('5f8e2c9b7a1d4036be5c71f9a8d2e604')
  expect(held()).toEqual([30, 30, 6])

  await connect('')
  await share(true)
  expect(held()).toEqual([6, 6, 6])
  await connect('5f8e2c9b7a1d4036be5c71f9a8d2e604')
})

test('neither does a site', async () => {
  await share(false)
  const sku = 'ON-SITE'
  inStore((store, at) => {
    const shop = store.shop.get(1) ?? expect.fail()
    store.shop.put(withSecrets(shop, { woo_consumer_secret: 'woo' }))
    for (const [marketplace, qty] of Object.entries({ woocommerce: 30, rozetka: 10 }))
      addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty }, at)
  })
  await owner('DELETE /api/shops/1/woocommerce')
  expect(inStore((store) => rowOf(store, sku)?.qty)).toBe(10)
  await share(true)
})

test('what a deleted ФОП had at its marketplace is no more than the others have', async () => {
  await share(false)
  const sku = 'TWO-FOPS'
  inStore((store, at) => {
    store.shop.put(withSecrets(newShop(2, 'Другий ФОП'), KEYS))
    for (const [shop_id, qty] of [10, 30].entries())
      addCard(store, { shop_id: shop_id + 1, marketplace: 'prom', sku, name: sku, price: 10, qty }, at)
  })
  expect((await owner('DELETE /api/shops/2')).status).toBe(200)
  sell(sku, 'prom', 4, 1)
  expect(inStore((store) => [rowOf(store, sku)?.qty, ...cardsOf(store, sku).map(({ qty }) => qty)])).toEqual([6, 6])
  await share(true)
})

test('an earlier version’s own pieces and debts keep their place', async () => {
  await share(false)
  const place = { shop_id: 1, price: 10, image_url: '' }
  const putOld = (sku: string, qty: number, cards: Record<string, number>) =>
    inStore((store) => {
      ensureRow(store, sku)
      store.stock.put({ ...(store.stock.get(sku) ?? expect.fail()), qty })
      for (const [index, [marketplace, held]] of Object.entries(cards).entries())
        store.listing.put({
          ...place,
          id: `${sku} ${index}`,
          marketplace,
          product_id: index,
          sku,
          name: sku,
          qty: held,
        })
    })
  putOld('OLD-OWN', 1, { prom: 1, manual: 20 })
  putOld('OLD-DEBT', -2, { prom: 0, manual: 0 })
  putOld('OLD-DEBTS', -2, { prom: 0, rozetka: 0 })
  records.change((open) => {
    const { account } = commonOf(open)
    const { has_places: _places, ...earlier } = account.get(DEMO_ACCOUNTS.new) ?? expect.fail()
    account.put(earlier)
  })
  await owner('GET /api/auth/me')
  const counts = () =>
    ['OLD-OWN', 'OLD-DEBT', 'OLD-DEBTS'].map((sku) =>
      inStore((store) => [store.stock.get(sku)?.qty, ...cardsOf(store, sku).map(({ qty }) => qty)]),
    )
  expect(counts()).toEqual([
    [20, 1, 20],
    [0, 0, 0],
    [-2, 0, 0],
  ])
  for (const sku of ['OLD-OWN', 'OLD-DEBT', 'OLD-DEBTS'])
    inStore((store, at) => receiveBatch(store, sku, { qty: 5, unit_cost: 7 }, { at, source: 'incoming_receive' }))
  expect(counts()).toEqual([
    [25, 6, 25],
    [5, 5, 3],
    [3, 3, 3],
  ])
  await share(true)
})

test('a set that was sold as itself brings none of its parts back', async () => {
  await share(false)
  inStore((store, at) => {
    for (const sku of ['PART', 'SET'])
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: 8 }, at)
  })
  await owner('POST /api/product-kits', { sku: 'SET', components: [{ sku: 'PART', qty: 2 }] })
  const cancel = sell('SET', 'prom', 1, 1)
  await share(true)
  cancel()
  expect(inStore((store) => ['PART', 'SET'].map((sku) => store.stock.get(sku)?.qty))).toEqual([8, 4])
})

test.each([0, 2])(
  'who finds more than shared stock began with has them from their purchases again, %d days later',
  async (days) => {
    await share(false)
    const sku = `FOUND ${days}`
    const why = () => ({ at: clock.now().toISOString(), source: 'incoming_receive' }) as const
    inStore((store, at) => {
      for (const marketplace of ['prom', 'rozetka'])
        addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 90, qty: 0 }, at)
      for (const unit_cost of [40, 60]) receiveBatch(store, sku, { qty: 10, unit_cost }, why())
    })
    const [card] = inStore((store) => cardsOf(store, sku).filter(({ marketplace }) => marketplace === 'rozetka'))
    await owner('POST /api/stock/card-qty', { ...card, qty: 5 })
    await share(true)
    async function count(qty: number) {
      await owner('POST /api/master-stock/set', { sku, qty })
      clock.setAhead(clock.ahead() + 2 * HOUR)
      const { cost_price, batches } = inStore((store) => rowOf(store, sku)) ?? expect.fail()
      return [cost_price, ...batches.map(({ qty_remaining }) => qty_remaining)]
    }
    expect(inStore((store) => rowOf(store, sku)?.qty)).toBe(5)
    clock.setAhead(clock.ahead() + days * DAY)
    expect(await count(20)).toEqual([50, 10, 10])
    // Once each.
    expect(await count(12)).toEqual([expect.any(Number), 2, 10])
    expect(await count(25)).toEqual([50, 10, 10])
  },
)
