import { XMLParser } from 'fast-xml-parser'
import { afterEach, expect, test, vi } from 'vitest'
import type { SupplierFeedRecord, SupplierOfferRecord } from '@/catalogue/supplierFeed'
import type { SetupHint } from '@/core/hints'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, kyivDay, kyivHour } from '../core/days'
import { commonOf, type Store, storeOf } from '../core/facts'
import { missingLines } from '../orders/missingGoods'
import {
  arriveOrder,
  attachWaybill,
  changeStatus,
  deleteOrder,
  type OrderFacts,
  returnByHand,
  startCustomerReturn,
  trackParcel,
} from '../orders/orderFacts'
import { cardsOf } from '../stock/cardFacts'
import { pieceCostOf } from '../stock/pieceCosts'
import { type Purchase, receiveBatch, takeParts } from '../stock/purchases'
import { stockValue } from '../stock/rowViews'
import { moveStock, tellListed } from '../stock/stockFacts'
import { startTestService } from '../testService'
import { npCityByName, usualBranch } from '../waybills/npDirectory'

const { records, askAs, askAsStranger } = startTestService()
const seller = askAs('demo')
const FEEDS = '/api/suppliers/feeds'

vi.useFakeTimers({ toFake: ['Date'] })
const pass = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)

const cardsAt = (sku: string | null | undefined) =>
  records.change((open) => cardsOf(storeOf(open, DEMO_ACCOUNTS.demo), sku ?? ''))
const inStore = <Result>(work: (store: Store, at: string) => Result) =>
  records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.demo), clock.now().toISOString()))
/** The seller's own pieces. */
const ownQty = (sku: string) => inStore((store) => store.stock.get(sku)?.qty ?? expect.fail())
const theFeed = async (): Promise<SupplierFeedRecord> => (await seller(`GET ${FEEDS}`)).body.feeds[0]
afterEach(async () => {
  for (const { id } of (await seller(`GET ${FEEDS}`)).body.feeds) await seller(`DELETE ${FEEDS}/${id}`)
})

async function addFeed(host: string) {
  const { id } = (await seller(`POST ${FEEDS}`, { url: `https://${host}.example.com/price.xml` })).body
  pass(5)
  const post = (rest: string, body?: object) => seller(`POST ${FEEDS}/${id}/${rest}`, body)
  const offer = async (offerId: number): Promise<SupplierOfferRecord> =>
    (await seller(`GET ${FEEDS}/${id}/items?per_page=200`)).body.items[offerId - 1001]
  async function refresh(isForced = false) {
    await post(`refresh?force=${isForced}`)
    pass(5)
    return theFeed()
  }
  return { post, offer, refresh }
}

test('a linked row follows the supplier every hour, and an own price survives', async () => {
  const { post, offer } = await addFeed('opt')
  // What has sold out at one marketplace is not on sale there again.
  const own = Math.min(...cardsAt('TK-450').map(({ qty }) => qty ?? 0))
  expect(own).toBeLessThan(ownQty('TK-450'))
  await post('link', { offer_id: 1002, sku: 'tk-450' })
  expect((await post('link', { offer_id: 1001, sku: 'TK-450' })).status).toBe(409)
  const first = await offer(1002)
  pass(3_600)
  const second = await offer(1002)
  expect(second.prev_price).toBe(first.price)
  expect(cardsAt('TK-450')[0]).toMatchObject({ qty: own + second.target_qty, price: second.target_price })
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.demo)
    // The seller's discount goes off the price that follows the supplier, and is not made up for.
    const discount = { type: 'amount', value: 100, until: '2099-01-01' } as const
    for (const card of cardsOf(store, 'TK-450')) store.listing.put({ ...card, old_price: 700, discount })
  })
  await post('own-price', { offer_id: 1002, own_price: 777 })
  pass(3_600)
  expect((await offer(1002)).target_price).toBe(777)
  await post('link', { offer_id: 1002, sku: null, zero_stock: true })
  expect(cardsAt('TK-450')[0]).toMatchObject({ qty: own, price: 777, old_price: null })
})

test('what marketplaces were told before goods are tied stays the seller’s, unless he says that it was the supplier’s', async () => {
  const { post, offer } = await addFeed('opt')
  const sku = 'PLD-150'
  await post('link', { offer_id: 1002, sku: null })
  await seller('POST /api/master-stock/set', { sku, qty: 8, force: true })
  const told = () => [ownQty(sku), ...new Set(cardsAt(sku).map(({ qty }) => qty))]
  const { target_qty } = await offer(1002)
  await post('link', { offer_id: 1002, sku })
  expect([...told(), (await offer(1002)).own_qty]).toEqual([8, 8 + target_qty, 8])
  await post('link', { offer_id: 1002, sku: null, zero_stock: true })
  expect(told()).toEqual([8, 8])
  await post('link', { offer_id: 1002, sku, owns_none: true })
  expect(Math.max(0, ownQty(sku))).toBe(0)
  expect(told()[1]).toBe(target_qty)
  // Left on sale without the list, they are one number, and who counts them anew means all.
  await post('link', { offer_id: 1002, sku: null })
  expect(told()[1]).toBe(target_qty)
  const { items } = (await seller(`GET /api/master-stock?search=${sku}`)).body
  expect([items[0].qty, items[0].own_qty]).toEqual([target_qty, undefined])
  await seller('POST /api/master-stock/set', { sku, qty: 5 })
  expect(told()).toEqual([5, 5])
})

test('untied goods are counted by their cards again, and he is asked once more whose they are when they are tied anew', async () => {
  const { post, offer } = await addFeed('opt')
  const sku = 'RKV-S'
  const { target_qty } = await offer(1002)
  const atProm = () => cardsAt(sku).find(({ marketplace }) => marketplace === 'prom') ?? expect.fail()
  const others = () => [...new Set(cardsAt(sku).flatMap(({ id, qty }) => (id === atProm().id ? [] : qty)))]
  const type = (qty: number) => seller('POST /api/stock/card-qty', { ...atProm(), qty })
  await post('link', { offer_id: 1002, sku })
  await post('link', { offer_id: 1002, sku: null })
  await seller('POST /api/master-stock/set', { sku, qty: 8, force: true })
  await type(12)
  expect([atProm().qty, ...others()]).toEqual([12, 8])
  await post('link', { offer_id: 1002, sku, owns_none: true })
  expect([Math.max(0, ownQty(sku)), atProm().qty, ...others()]).toEqual([0, target_qty, target_qty])
})

test("the stock says which price list keeps goods in step, and a price set there outlasts the list's next one", async () => {
  const { post, offer } = await addFeed('opt')
  await post('link', { offer_id: 1002, sku: 'TK-450' })
  const rowNow = async () => (await seller('GET /api/master-stock?search=TK-450&page_size=1')).body.items[0]
  const row = await rowNow()
  expect(row.price_list).toMatchObject({ keeps_qty: true, keeps_price: true })
  const { shop_id, marketplace, product_id } = row.variations[0]
  const cards = [{ shop_id, marketplace, product_id }]
  const sale = { discount_value: 10, discount_type: 'percent', discount_date_end: '2099-01-01' }
  await seller(`POST /api/products/${product_id}/price`, {
    base_price: row.variations[0].original_price ?? row.variations[0].price,
    ...sale,
  })
  expect((await rowNow()).price_list).toMatchObject({ keeps_price: true })
  await seller('POST /api/stock/price-all', { sku: 'TK-450', price: 700, cards })
  expect((await rowNow()).price_list).toMatchObject({ keeps_qty: true, keeps_price: false })
  pass(3_600)
  expect((await rowNow()).variations[0].price).toBe(700)
  expect(await offer(1002)).toMatchObject({ own_price: 700, target_price: 700 })
  await post('link', { offer_id: 1002, sku: null })
  expect((await rowNow()).price_list).toBeNull()
  // Other goods don't get the price that was meant for these.
  await post('link', { offer_id: 1002, sku: 'OLV-50' })
  expect(await offer(1002)).toMatchObject({ linked_sku: 'OLV-50', own_price: null })
})

test('a price that is typed while its list rests is kept once that is read again', async () => {
  const { post, offer } = await addFeed('opt')
  await post('link', { offer_id: 1002, sku: 'TK-450' })
  const read = (enabled: boolean) =>
    records.change((open) => {
      const { supplierFeed } = storeOf(open, DEMO_ACCOUNTS.demo)
      for (const feed of supplierFeed.all()) supplierFeed.put({ ...feed, enabled })
    })
  read(false)
  await seller('POST /api/stock/price-all', { sku: 'TK-450', price: 555, cards: cardsAt('TK-450') })
  read(true)
  pass(3_600)
  expect(await offer(1002)).toMatchObject({ own_price: 555, target_price: 555 })
})

test.each(['the catalogue', 'a file'])(
  "a new own product keeps the price that it got in %s beside a list's goods",
  async (place) => {
    const { post, offer } = await addFeed('opt')
    const sku = place === 'a file' ? 'PLD-150' : 'OLV-50'
    await post('link', { offer_id: 1002, sku })
    const price = ((await offer(1002)).target_price ?? 0) + 100
    const file = new FormData()
    file.set('file', new File([`Артикул;Назва;Кількість;Ціна\n${sku};Своє;16;${price}`], 'prices.csv'))
    const made = await (place === 'a file'
      ? seller('POST /api/manual/import-file', file)
      : seller('POST /api/manual/products', { name_uk: 'Своє', sku, price }))
    expect(made.status).toBe(200)
    pass(3_600)
    expect(await offer(1002)).toMatchObject({ own_price: price })
    expect(cardsAt(sku).find(({ marketplace }) => marketplace === 'manual')).toMatchObject({ price })
  },
)

test('goods that count under another article by now follow their price list there, and no other offer takes them', async () => {
  const { post, offer } = await addFeed('opt')
  await post('link', { offer_id: 1002, sku: 'TK-450' })
  const cards = cardsAt('TK-450').map(({ shop_id, marketplace, product_id }) => ({ shop_id, marketplace, product_id }))
  await seller('POST /api/sku-links', { master_sku: 'OLV-50', cards })
  const rowNow = async () => (await seller('GET /api/master-stock?search=OLV-50&page_size=1')).body.items[0]
  expect((await rowNow()).price_list).toMatchObject({ keeps_price: true })
  await seller('POST /api/stock/price-all', { sku: 'OLV-50', price: 700, cards })
  pass(3_600)
  expect(await offer(1002)).toMatchObject({ linked_sku: 'OLV-50', own_price: 700 })
  expect((await rowNow()).variations.map(({ price }: { price: number }) => price)).toContain(700)
  expect((await post('link', { offer_id: 1003, sku: 'OLV-50' })).status).toBe(409)
  // Whoever names goods by their earlier article is told the present one: their pieces are others than he thinks.
  const refused = { status: 409, body: { detail: expect.stringContaining('OLV-50') } }
  expect(await post('link', { offer_id: 1003, sku: 'tk-450' })).toMatchObject(refused)
  const kit = { sku: 'tk-450', components: [{ sku: 'PLD-150', qty: 1 }] }
  expect(await seller('POST /api/product-kits', kit)).toMatchObject(refused)
  for (const { marketplace, shop_id, product_id } of cards)
    await seller(`DELETE /api/sku-links/${shop_id}/${marketplace}/${product_id}`)
  expect((await rowNow()).price_list).toBeNull()
})

test("a supplier's goods are suggested for the article that has their barcode", async () => {
  const { offer } = await addFeed('opt')
  const { sku } = await offer(1002)
  records.change((open) => storeOf(open, DEMO_ACCOUNTS.demo).scanCode.put({ id: sku ?? '', sku: 'TK-450' }))
  expect((await offer(1002)).suggest_sku).toBe('TK-450')
})

test('sold-out goods are suggested with their pieces that are still to be sent, which stay the seller’s', async () => {
  const { post, offer } = await addFeed('opt')
  const { sku } = await offer(1002)
  await seller('POST /api/master-stock/set', { sku: 'DSH-38', qty: 4, force: true })
  const { to_send_qty } = (await seller('GET /api/master-stock?search=DSH-38')).body.items[0]
  await seller('POST /api/manual/orders', { items: [{ sku: 'DSH-38', qty: 4, price: 90 }] })
  inStore((store) => store.scanCode.put({ id: sku ?? '', sku: 'DSH-38' }))
  expect(await offer(1002)).toMatchObject({ suggest_qty: 0, suggest_to_send: to_send_qty + 4 })
  await post('link-suggested', {})
  expect(ownQty('DSH-38')).toBe(0)
})

test('the offer with exactly an article is suggested for it, not one before it that looks the same', async () => {
  const { offer } = await addFeed('opt')
  // The first letters of the first one are Cyrillic.
  const articles = { 1001: 'ТК-450', 1002: 'TK-450' }
  await offer(1001)
  records.change((open) => {
    const { supplierOffer } = storeOf(open, DEMO_ACCOUNTS.demo)
    for (const [id, sku] of Object.entries(articles))
      for (const one of supplierOffer.all()) if (String(one.offer_id) === id) supplierOffer.put({ ...one, sku })
  })
  expect([await offer(1001), await offer(1002)]).toMatchObject([
    { sku: 'ТК-450', suggest_sku: null },
    { sku: 'TK-450', suggest_sku: 'TK-450' },
  ])
})

test.each(['deleted', 'untied'])(
  'goods that another price list supplies by now stay on sale when one is %s',
  async (how) => {
    const [first, second] = [await addFeed('opt'), await addFeed('usd')]
    await first.post('link', { offer_id: 1002, sku: 'TK-450' })
    await second.post('link', { offer_id: 1002, sku: 'PLD-150' })
    await seller('POST /api/sku-links', { master_sku: 'PLD-150', cards: cardsAt('TK-450') })
    const { target_qty } = await second.offer(1002)
    if (how === 'deleted') await seller(`DELETE ${FEEDS}/${(await theFeed()).id}?zero_stock=true`)
    else await first.post('link', { offer_id: 1002, sku: null, zero_stock: true })
    expect([target_qty > 0, cardsAt('PLD-150')[0]?.qty]).toEqual([true, ownQty('PLD-150') + target_qty])
  },
)

test('goods that two offers lead to since they have no sizes follow neither, until one is untied', async () => {
  const { post, offer } = await addFeed('opt')
  const product = { name_uk: 'Плед', price: 500 }
  const variations = ['S', 'M'].map((size) => ({ size, sku: `RUG-${size}`, qty: 2 }))
  const { id } = (await seller('POST /api/manual/products', { ...product, variations })).body
  await post('link', { offer_id: 1002, sku: 'RUG-S' })
  await post('link', { offer_id: 1003, sku: 'RUG-M' })
  await seller(`PATCH /api/manual/products/${id}`, { ...product, sku: 'RUG', qty: 77 })
  pass(3_600)
  const notes = [(await offer(1002)).sync_note, (await offer(1003)).sync_note]
  expect(notes).toEqual([expect.stringContaining('RUG'), expect.stringContaining('RUG')])
  expect(cardsAt('RUG')).toMatchObject([{ qty: 77, price: 500 }])
  await post('link', { offer_id: 1003, sku: null })
  pass(3_600)
  const { target_qty, target_price } = await offer(1002)
  expect(cardsAt('RUG')).toMatchObject([{ qty: 77 + target_qty, price: target_price }])
})

test('a list that has lost most offers changes nothing until it is forced', async () => {
  // At night nobody is told once more.
  pass((Date.parse(kyivHour(addDays(kyivDay(clock.now()), 1), 12)) - clock.ms()) / 1000)
  const { post, refresh } = await addFeed('unstable')
  await post('link', { offer_id: 1100, sku: 'PLD-150' })
  const before = cardsAt('PLD-150')
  expect(await refresh()).toMatchObject({
    status: 'error',
    items: 120,
    last_error: expect.stringContaining('все одно'),
  })
  expect(cardsAt('PLD-150')).toEqual(before)
  // The seller hears of it once a day, though it fails every hour.
  await seller('PATCH /api/me/telegram', { telegram_chat_id: '778' })
  const told = () =>
    records.change((open) =>
      commonOf(open)
        .letter.where('to', '778')
        .filter(({ text }) => text.includes('Прайс')),
    )
  for (const count of [1, 1]) {
    pass(3_600)
    await theFeed()
    expect(told()).toHaveLength(count)
  }
  expect(told()[0]?.text).toMatch(/не оновлюється з .*1 ваш товар продається за старими даними/)
  pass(24 * 3_600)
  await theFeed()
  expect(told()).toHaveLength(2)
  expect(await refresh(true)).toMatchObject({ status: 'ok', items: 18, gone: 102 })
  expect(cardsAt('PLD-150')[0]?.qty).toBe(ownQty('PLD-150'))
})

test('a number that is typed stands, whatever part of it the price list tells', async () => {
  const { post, offer } = await addFeed('opt')
  await post('link', { offer_id: 1002, sku: 'PLD-150' })
  async function type(qty: number) {
    const { body } = await seller('POST /api/master-stock/set', { sku: 'PLD-150', qty })
    expect([body.new_qty, cardsAt('PLD-150')[0]?.qty]).toEqual([qty, qty])
    return ownQty('PLD-150')
  }
  expect(await type((await offer(1002)).target_qty + 4)).toBe(4)
  const { per_shop } = (await seller('POST /api/sync/sku-stocks?dry_run=true')).body
  expect(JSON.stringify(per_shop)).not.toContain('PLD-150')
  expect(await type(3)).toBe(0)
  pass(3_600)
  const { target_qty } = await offer(1002)
  expect(cardsAt('PLD-150')[0]?.qty).toBe(target_qty)
  // Of one card too, until the list is read again.
  const card = cardsAt('PLD-150').find(({ marketplace }) => marketplace === 'prom') ?? expect.fail()
  const { shop_id, marketplace, product_id } = card
  await seller('POST /api/stock/card-qty', { shop_id, marketplace, product_id, qty: 2 })
  const told = () => cardsAt('PLD-150').find(({ id }) => id === card.id)?.qty
  expect([told(), ownQty('PLD-150')]).toEqual([2, 0])
  await seller('POST /api/master-stock/delta', { sku: 'PLD-150', delta: 5 })
  await seller('POST /api/stock/card-qty', { shop_id, marketplace, product_id, qty: 3 })
  expect([told(), ownQty('PLD-150')]).toEqual([3, 5])
  await seller('POST /api/master-stock/delta', { sku: 'PLD-150', delta: -5 })
  pass(3_600)
  expect([(await offer(1002)).target_qty, ownQty('PLD-150')]).toEqual([told(), 0])
  await seller(`PATCH ${FEEDS}/${(await theFeed()).id}`, { sync_qty: false })
  expect(await type(3)).toBe(3)
})

/** Goods that the seller buys once somebody has ordered them. */
async function listedGoods(sku: string, offerId = 1002) {
  const { post, offer } = await addFeed('opt')
  await seller('POST /api/manual/products', { name_uk: 'Фільтр', sku, price: 900, qty: 0 })
  await post('link', { offer_id: offerId, sku })
  const told = () => cardsAt(sku)[0]?.qty
  const order = () =>
    inStore((store, at) => {
      const lines = [{ sku, name: sku, price: 900, quantity: 1 }]
      return arriveOrder(store, { marketplace: 'manual', shop_id: 1, status: 'new', lines }, at)
    })
  const buy = (unit_cost: number, bought: Partial<Purchase> = {}) =>
    inStore((store, at) =>
      receiveBatch(store, sku, { qty: 1, unit_cost, ...bought }, { at, source: 'incoming_receive' }),
    )
  const costOf = ({ id }: OrderFacts) =>
    inStore((store) => pieceCostOf(store, store.order.get(id) ?? expect.fail(), sku))
  const worth = () => inStore((store) => stockValue(store, store.stock.get(sku) ?? expect.fail()))
  return { offer: () => offer(offerId), told, order, buy, costOf, worth }
}

test('what is bought for a buyer costs him what it has cost, however often the list is read meanwhile', async () => {
  const { told, offer, order, buy, costOf, worth } = await listedGoods('OPT-1')
  const orders: OrderFacts[] = []
  for (const cost of [519, 549, 579, 609]) {
    const before = told() ?? 0
    orders.push(order())
    expect(told()).toBe(before - 1)
    pass(3_600)
    const { target_qty } = await offer()
    expect(told()).toBe(target_qty)
    buy(cost)
    expect([told(), ownQty('OPT-1'), worth()]).toEqual([target_qty, 0, 0])
  }
  expect(orders.map(costOf)).toEqual([519, 549, 579, 609])
  // On sale though none is here: whoever hides what is sold out sees it.
  const { items } = (await seller(`GET /api/master-stock?hide_zero=1&search=${encodeURIComponent('Фільтр')}`)).body
  expect(items.map(({ sku }: { sku: string }) => sku)).toContain('OPT-1')
  const { items: own } = (await seller('GET /api/manual/products')).body
  expect(own[0]).toMatchObject({ sku: 'OPT-1', qty: 0, qty_to_sell: told() })
})

test("the stock's file tells own pieces and the supplier's apart, and changes neither when it is read back", async () => {
  const { told } = await listedGoods('OPT-10')
  const offered = told()
  const lines = (await seller('GET /api/export/stock')).text.split('\r\n')
  const text = lines.filter((line, place) => place === 0 || line.startsWith('OPT-10;')).join('\n')
  expect(text).toMatch(new RegExp(`;Кількість;У постачальника;.*\\nOPT-10;Фільтр;[^;]*;0;${offered};`))
  const file = new FormData()
  file.set('file', new File([text], 'stock.csv'))
  expect((await seller('POST /api/manual/import-file', file)).body).toMatchObject({ updated: 1 })
  expect([told(), ownQty('OPT-10')]).toEqual([offered, 0])
})

test('what a buyer sends back stays on the shelf, and can go back to the supplier', async () => {
  const { told, offer, order, buy, worth } = await listedGoods('OPT-2')
  const sold = order()
  buy(333)
  inStore((store, at) => deleteOrder(store, store.order.get(sold.id) ?? expect.fail(), at))
  pass(3_600)
  const { target_qty } = await offer()
  expect([told(), ownQty('OPT-2'), worth()]).toEqual([target_qty + 1, 1, 333])
  inStore((store, at) => {
    const row = store.stock.get('OPT-2') ?? expect.fail()
    const batch = row.batches.find(({ qty_remaining }) => qty_remaining === 1) ?? expect.fail()
    takeParts(store, row, [{ batch: batch.id, qty: 1 }], { at, source: 'manual_edit' })
  })
  expect([told(), ownQty('OPT-2')]).toEqual([target_qty, 0])
})

test('what a buyer has was bought, entered or not; a receipt that comes late tells what it has cost', async () => {
  const { order, buy, costOf, worth } = await listedGoods('OPT-4')
  const deliver = ({ id }: OrderFacts) =>
    inStore((store, at) => changeStatus(store, store.order.get(id) ?? expect.fail(), 'delivered', at))
  const [first, second, third] = [order(), order(), order()]
  expect(ownQty('OPT-4')).toBe(-3)
  deliver(first)
  pass(3 * 86_400)
  const day = clock.now().toISOString()
  deliver(second)
  expect(ownQty('OPT-4')).toBe(-1)
  pass(3 * 86_400)
  buy(250, { qty: 2, purchased_at: day })
  expect([ownQty('OPT-4'), worth(), ...[first, second, third].map(costOf)]).toEqual([0, 0, 250, 250, 250])
  deliver(third)
  buy(300, { qty: 5 })
  expect([ownQty('OPT-4'), worth(), costOf(third)]).toEqual([5, 1_500, 250])
})

test('what comes back in refused parcels lies on the shelf or goes to the next buyer; its late receipt brings no more', async () => {
  const { order, buy, costOf, worth } = await listedGoods('OPT-5')
  const day = clock.now().toISOString()
  const orders = [order(), order()]
  const change = (what: (store: Store, sent: OrderFacts, at: string) => unknown) => {
    for (const { id } of orders) inStore((store, at) => what(store, store.order.get(id) ?? expect.fail(), at))
  }
  change((store, sent, at) => attachWaybill(store, sent, { ttn: `2045${sent.id}0`, delivery_type: 'nova_poshta' }, at))
  change((store, sent, at) => trackParcel(store, sent, { category: 'refused', label: '' }, at))
  change(returnByHand)
  expect(ownQty('OPT-5')).toBe(2)
  const next = order()
  pass(86_400)
  buy(70, { qty: 2, purchased_at: day })
  expect([ownQty('OPT-5'), worth(), costOf(next)]).toEqual([1, 70, 70])
})

test('what came back broken and is written off, no late receipt brings again', async () => {
  const { order, buy, worth } = await listedGoods('OPT-6')
  const day = clock.now().toISOString()
  const { id } = order()
  inStore((store, at) => changeStatus(store, store.order.get(id) ?? expect.fail(), 'delivered', at))
  const back = { ttn: null, reason: null, now: true }
  inStore((store, at) => startCustomerReturn(store, store.order.get(id) ?? expect.fail(), back, at))
  inStore((store, at) => moveStock(store, 'OPT-6', -1, { at, source: 'manual_edit', note: 'Списання: брак' }))
  buy(70, { purchased_at: day })
  expect([ownQty('OPT-6'), worth()]).toEqual([0, 0])
})

test("what a dropper's buyer has was bought too", async () => {
  const { post } = await addFeed('opt')
  await seller('POST /api/manual/products', { name_uk: 'Фільтр', sku: 'OPT-7', price: 900, qty: 0 })
  await post('link', { offer_id: 1002, sku: 'OPT-7' })
  const link = { name: 'Дропер', sku_list: ['OPT-7'], prices: { 'OPT-7': 500 }, ship_mode: 'seller' }
  const { token } = (await seller('POST /api/dropper-links', link)).body
  const lviv = npCityByName('Львів') ?? expect.fail()
  const place = { city_ref: lviv.ref, warehouse_ref: usualBranch(lviv, 1)?.ref }
  const buyer = { ...place, recipient_name: 'Мельник Ольга', recipient_phone: '380671234567', cod_amount: 900 }
  expect((await askAsStranger(`POST /api/drop/${token}/orders`, { sku: 'OPT-7', qty: 1, ...buyer })).status).toBe(200)
  const owned = [ownQty('OPT-7')]
  for (let step = 0; step < 3; step++) {
    await seller('POST /api/dropper-orders/track')
    owned.push(ownQty('OPT-7'))
  }
  expect(owned).toEqual([0, -1, -1, 0])
})

test.each(['is sold', 'leaves the list'])(
  'the seller hears of it when the last piece of a supplier %s',
  async (how) => {
    const { order } = await listedGoods(`LAST ${how}`)
    await seller('PATCH /api/me/telegram', { telegram_chat_id: '779' })
    const tell = (listed: number) =>
      inStore((store, at) => tellListed(store, store.stock.get(`LAST ${how}`) ?? expect.fail(), listed, at))
    tell(1)
    if (how === 'is sold') order()
    else tell(0)
    const news = inStore((store) => store.dayNews.where('kind', 'emptied').map(({ text }) => text))
    expect(news).toContainEqual(expect.stringContaining(`LAST ${how}`))
  },
)

test('the stock says what is to be bought for its buyers, how many, and from whom', async () => {
  const { order } = await listedGoods('OPT-9')
  for (const _ of [1, 2]) order()
  const { hints }: { hints: SetupHint[] } = (await seller('GET /api/me/setup-status')).body
  expect(hints.find(({ id }) => id === 'stock_to_buy')?.title).toMatch(/^Чекає постачання: «.+» OPT-9 × 2$/)
  const { text } = (await seller('POST /api/onboarding/ask', { question: 'Що мені терміново докупити?' })).body
  expect(text).toMatch(/^Чекає постачання: «.+» OPT-9 × 2$/m)
})

test('what nobody has is owed to its buyer until it is bought', async () => {
  const { told, offer, order, buy } = await listedGoods('OPT-3', 1011)
  expect((await offer()).target_qty).toBe(0)
  const { id } = order()
  pass(3_600)
  await theFeed()
  const missing = () => inStore((store) => missingLines(store, store.order.get(id) ?? expect.fail()).length)
  expect([ownQty('OPT-3'), told(), missing()]).toEqual([-1, 0, 1])
  buy(100)
  expect([ownQty('OPT-3'), told(), missing()]).toEqual([0, 0, 0])
})

test('publications wait for each other, move the feed at each step and end as cards', async () => {
  const { post, offer } = await addFeed('usd')
  const publish = async (...offer_ids: number[]) => {
    const { categories } = (await post('prom-categories', { offer_ids, shop_id: 1 })).body
    const category_map = Object.fromEntries(
      categories.map((row: { category: string; prom: { id: number } }) => [row.category, row.prom.id]),
    )
    return (await post('publish-prom', { offer_ids, shop_id: 1, group_id: 1000, category_map })).body
  }
  expect(await publish(1001, 1004)).toEqual({ count: 1, queued: false, skipped: [{ reason: 'немає ціни в гривнях' }] })
  expect(await publish(1001, 1002)).toEqual({ count: 1, queued: true, skipped: [{ reason: 'уже публікується' }] })
  const steps = []
  for (let step = 0; step < 3; step += 1, pass(9))
    steps.push([(await offer(1002)).prom_status, (await theFeed()).last_synced_at])
  expect(steps.map(([status]) => status)).toEqual(['queued', 'publishing', 'published'])
  expect(new Set(steps.map(([, time]) => time)).size).toBe(3)
  const { linked_sku, target_price, target_qty } = await offer(1002)
  expect(cardsAt(linked_sku)).toMatchObject([{ marketplace: 'prom', price: target_price, qty: target_qty }])
})

test("a supplier's goods don't take over the seller's own, whose article only looks like theirs", async () => {
  const { post } = await addFeed('usd')
  // Its «Т» is Cyrillic.
  await seller('POST /api/manual/products', { name_uk: 'Своє', sku: 'IMPRТ-1007', price: 100, qty: 3 })
  const offers = { offer_ids: [1007], shop_id: 1 }
  const [{ category, prom }] = (await post('prom-categories', offers)).body.categories
  const sent = await post('publish-prom', { ...offers, group_id: 1000, category_map: { [category]: prom.id } })
  expect(sent.body).toMatchObject({ count: 0, skipped: [{ reason: expect.stringContaining('спершу звʼяжіть') }] })
})

test.each([
  ['deleted', 'Магазин видалено'],
  ['disconnected', 'Prom не підключено'],
])('goods on their way to a shop that is %s meanwhile say so, and do not get there', async (fate, prom_error) => {
  const { post, offer } = await addFeed('usd')
  const { id: shop_id } = (await seller('POST /api/shops', { name: 'ФОП на день', prom_api_token: 'a'.repeat(40) }))
    .body.shop
  const offer_ids = [1003]
  const { categories } = (await post('prom-categories', { offer_ids, shop_id })).body
  const category_map = { [categories[0].category]: categories[0].prom.id }
  expect(
    (await post('publish-prom', { offer_ids, shop_id, group_id: shop_id * 1000, category_map })).body,
  ).toMatchObject({ count: 1 })
  if (fate === 'deleted') await seller(`DELETE /api/shops/${shop_id}`)
  else await seller(`PATCH /api/shops/${shop_id}`, { prom_api_token: '' })
  pass(9)
  expect(await offer(1003)).toMatchObject({ prom_status: 'failed', prom_error, linked_sku: null })
  await seller(`DELETE /api/shops/${shop_id}`)
})

test("the outgoing feed is open at its address and holds the seller's prices", async () => {
  const { post, offer } = await addFeed('opt')
  await post('marketplace', { offer_ids: [1001, 1011], mp: 'epicentr', on: true })
  const { url } = (await seller('GET /api/suppliers/outfeeds')).body.epicentr
  const { text } = await askAsStranger(`GET ${new URL(url).pathname}`)
  const { name, target_price } = await offer(1001)
  expect(new XMLParser({ ignoreAttributes: false }).parse(text).yml_catalog.shop.offers.offer).toMatchObject([
    { name, price: target_price, '@_available': 'true' },
    { '@_available': 'false' },
  ])
})

test('under a new address, other goods with the same number are not taken for those that were linked', async () => {
  const { post, offer, refresh } = await addFeed('usd')
  const { sku } =
    inStore((store) => store.listing.all().find((card) => card.qty && store.stock.get(card.sku)?.qty)) ?? {}
  const before = cardsAt(sku)[0]
  expect((await post('link', { offer_id: 1002, sku })).status).toBe(200)
  const { id } = await theFeed()
  const move = (url: string) => seller(`PATCH ${FEEDS}/${id}`, { url })
  await move('https://usd.example.com/new/price.csv')
  await refresh()
  expect((await offer(1002)).linked_sku).toBe(sku)
  await move('https://opt.example.com/price.xml')
  await refresh()
  expect((await offer(1002)).linked_sku).toBeNull()
  expect(cardsAt(sku)[0]?.qty).toBe(before?.qty)
})

test('goods in the file for Epicentr outlive their price list there, as unavailable ones', async () => {
  const { post } = await addFeed('opt')
  await post('marketplace', { offer_ids: [1002], mp: 'epicentr', on: true })
  const { url } = (await seller('GET /api/suppliers/outfeeds')).body.epicentr
  const id = `${(await theFeed()).id}-1002`
  const told = async () => {
    const { text } = await askAsStranger(`GET ${new URL(url).pathname}`)
    const { offer } = new XMLParser({ ignoreAttributes: false }).parse(text).yml_catalog.shop.offers
    return [offer].flat().find((one) => one['@_id'] === id)
  }
  const offered = await told()
  expect(offered).toMatchObject({ '@_available': 'true' })
  await seller(`DELETE ${FEEDS}/${(await theFeed()).id}?zero_stock=true`)
  expect(await told()).toEqual({ ...offered, '@_available': 'false', quantity_in_stock: 0 })
})
