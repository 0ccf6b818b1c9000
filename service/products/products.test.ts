/*
 * Tests the products section through its HTTP routes, mostly as the owner and sometimes as a
 * member with fewer rights. The tests share one service that is started at the top, so what one of
 * them writes can be seen by the next; several therefore undo their changes at the end. Most look
 * up their goods by a property instead of a fixed id.
 */
import { expect, test } from 'vitest'
import type { AiInsightRecord, ProductDecisionRecord } from '@/products/decision'
import type { MarketplaceCardRecord, MasterStockRecord } from '@/stock/stock'
import { clock } from '../core/clock'
import { addDays, kyivDay } from '../core/days'
import { startTestService } from '../testService'

const { askAs, addMember } = startTestService()
const owner = askAs('owner')
/**
 * The return type promises at least one item, so tests can take the first without a check; nothing
 * verifies this at run time.
 */
const products = async (ask = owner): Promise<[ProductDecisionRecord, ...ProductDecisionRecord[]]> =>
  (await ask('GET /api/products/decision?marketplace=prom&window_days=30')).body.items

test('the best seller has the figures that the overview gives it', async () => {
  const [best] = await products()
  const { body } = await owner('GET /api/products/top?marketplace=prom&period=30d')
  // The route's answer may be a bare list or an object with items, and either is accepted.
  expect((body.items ?? body)[0]).toMatchObject({ product_id: best.product_id, revenue: best.revenue_30d })
})

test('advice knows what is on its way', async () => {
  // Asks the service afresh on each call, so it sees the advice after the latest change.
  const adviceOn = async (sku: string) => (await products()).find((goods) => goods.sku === sku)?.ai_hint
  const sku = (await products()).find(({ ai_hint }) => ai_hint.startsWith('Докупіть'))?.sku ?? ''
  // The first number in the hint is the quantity to buy. If it says 12, then 11 on their way must
  // leave 1, and one more must turn the advice into "Їде".
  const asked = Number((await adviceOn(sku))?.match(/\d+/)?.[0])
  await owner('POST /api/incoming', { sku, qty: asked - 1, unit_cost: 0, currency: 'UAH' })
  expect(await adviceOn(sku)).toBe('Докупіть 1 шт')
  await owner('POST /api/incoming', { sku, qty: 1, unit_cost: 0, currency: 'UAH' })
  expect(await adviceOn(sku)).toMatch(/^Їде \d+ шт$/)
  // Takes the coming goods of this article away again, so that later tests don't count them.
  for (const { id, sku: coming } of (await owner('GET /api/incoming')).body)
    if (coming === sku) await owner(`DELETE /api/incoming/${id}`)
})

// The expected numbers fit 14 units spread over a week instead of one day: 2 a day make 60 for
// thirty days, and less the 1 that is left of 15 that is 59.
test('one buyer on the first day is no reason to buy for thirty such days', async () => {
  const beginner = askAs('new')
  await beginner('POST /api/shops', { name: 'Крамниця' })
  await beginner('POST /api/manual/products', { name_uk: 'Кава', sku: 'COFFEE', price: 90, qty: 15 })
  await beginner('POST /api/manual/orders', { items: [{ sku: 'COFFEE', qty: 14 }], instant: true, pos: true })
  const { body } = await beginner('GET /api/products/decision?marketplace=manual&window_days=30')
  expect(body.items).toMatchObject([{ velocity_30d: 2, ai_hint: 'Докупіть 59 шт' }])
})

test('a discount may not eat the price, and a price without one ends it', async () => {
  const [{ product_id }] = await products()
  const paid = async () => (await owner(`GET /api/products/${product_id}/timeline`)).body.product.price
  // Each call sends a base price of 1000 unless the body says otherwise, so `save({})` is a price
  // without a discount.
  const save = (body: object) => owner(`POST /api/products/${product_id}/price`, { base_price: 1000, ...body })
  const discount = { discount_type: 'percent', discount_date_end: addDays(kyivDay(clock.now()), 5) }
  await save({ ...discount, discount_value: 15 })
  // After the refusal the price must still be 850, that is 1000 less the earlier 15%: a refused
  // request may not end the running discount.
  expect((await save({ ...discount, discount_value: 120 })).status).toBe(400)
  expect(await paid()).toBe(850)
  await save({})
  expect(await paid()).toBe(1000)
})

test('a discount that is renewed until a day never ends earlier than it did', async () => {
  const [{ product_id }] = await products()
  const dayIn = (days: number) => addDays(kyivDay(clock.now()), days)
  const daysLeft = async () => (await products()).find((one) => one.product_id === product_id)?.discount?.days_to_expire
  await owner(`POST /api/products/${product_id}/price`, {
    base_price: 1000,
    discount_type: 'percent',
    discount_value: 10,
    discount_date_end: dayIn(40),
  })
  // The discount has 40 days left. Renewing it until day 10 must change nothing, and until day 50
  // must move the end.
  const renew = (days: number) =>
    owner('POST /api/products/bulk-extend-discount', { product_ids: [product_id], extend_to_date: dayIn(days) })
  await renew(10)
  expect(await daysLeft()).toBe(40)
  await renew(50)
  expect(await daysLeft()).toBe(50)
})

test('an article of two cabinets has both discounts renewed, and so ends no more', async () => {
  const ending = async () => (await products()).find(({ sku }) => sku === 'PZL-UA')
  // One product id is sent, yet the answer must count 2 queued cards and 1 extended article,
  // because both cabinets are renewed together.
  const asked = { product_ids: [(await ending())?.product_id], extend_days: 30 }
  expect((await ending())?.discount?.days_to_expire).toBeLessThan(4)
  expect((await owner('POST /api/products/bulk-extend-discount', asked)).body).toMatchObject({ queued: 2, extended: 1 })
  expect((await ending())?.discount?.days_to_expire).toBeGreaterThan(20)
})

test('a hidden competitor leaves the minimum and the suggested price until it is brought back', async () => {
  // Goods with more than two competitors are preferred, since another offer has to remain to form
  // the new minimum.
  const { product_id, competitors: before } =
    (await products()).find(({ competitors }) => competitors.count > 2) ?? (await products())[0]
  const address = `/api/products/${product_id}`
  const lowest = async () => (await owner(`GET ${address}/suggested-price`)).body.min_competitor
  const { url } = (await owner(`GET ${address}/competitors`)).body.competitors.find(
    ({ price }: { price: number }) => price === before.min_price,
  )
  await owner(`POST ${address}/competitor-exclusions`, { competitor_url: url })
  expect(await lowest()).toBeGreaterThan(before.min_price ?? 0)
  // The key is itself a URL, so it has to be encoded to survive inside a query string.
  await owner(`DELETE ${address}/competitor-exclusions?key=${encodeURIComponent(url)}`)
  expect(await lowest()).toBe(before.min_price)
})

test('closed figures reach a member neither as numbers nor through advice made for the owner', async () => {
  // The member is denied only profit and revenue, yet cost and commission must come back empty as
  // well.
  addMember('analyst', { sections: ['products'], hidden_fields: ['profit', 'revenue'] })
  const member = askAs('analyst')
  const [goods] = await products(member)
  const address = `/api/products/${goods.product_id}`
  // The owner's advice is made first, so the member's request without force has something it could
  // wrongly be given from the cache.
  await owner(`POST ${address}/ai-advice?force=true`)
  expect(goods).toMatchObject({ revenue_30d: null, profit_30d: null })
  expect((await member(`POST ${address}/ai-advice?force=false`)).body).toEqual({ cached: false })
  // toEqual passes over undefined keys, so price_before needn't be listed here.
  expect((await member(`GET ${address}/pricing-context`)).body).toEqual({ cost_price: null, commission_pct: null })
  expect((await member(`GET ${address}/suggested-price`)).body).toMatchObject({ cost: 0, floor: 0 })
  // Advice that is held by the cost would tell it; any other is the owner's.
  const ownersAdvice = new Map((await products()).map((one) => [one.product_id, one.recommended_price]))
  const theirs = (await products(member)).filter((one) => one.recommended_price !== null)
  // Without this check an empty list would let the loop below pass without comparing anything.
  expect(theirs.length).toBeGreaterThan(0)
  for (const one of theirs) expect(one.recommended_price).toBe(ownersAdvice.get(one.product_id))
})

test('a suggested price says the same as the advice above it', async () => {
  const priced = (await products()).filter((one) => one.recommended_price !== null)
  // Collects the directions of the suggested changes under one kind of advice: -1 for down, 1 for
  // up. An empty array in flatMap drops the goods with other advice.
  const waysOf = (hint: string) => {
    const changes = priced.flatMap((one) => (one.ai_hint.startsWith(hint) ? Math.sign(one.recommended_diff_pct) : []))
    return [...new Set(changes)]
  }
  // `priced` holds only goods with a suggested price, so an empty result means that these hints
  // come without one.
  for (const hint of ['Без змін', 'Докупіть']) expect(waysOf(hint)).toEqual([])
  expect(waysOf('Знизьте ціну')).toEqual([-1])
  expect(waysOf('Можна підняти ціну')).toEqual([1])
  // Weaker than the checks above: it also passes when no such goods have a suggested price.
  expect(waysOf('Розпродайте')).not.toContain(1)
})

test('goods that are marked as brought to order lose the kept advice to restock them', async () => {
  const advised = async (): Promise<AiInsightRecord[]> =>
    (await owner('GET /api/products/ai_insights?marketplace=prom&window_days=30')).body.insights
  const restock = (await advised()).find(({ action }) => action.startsWith('Докупіть'))
  const goods = (await products()).find(({ product_id }) => product_id === restock?.product_id)
  // If no restocking advice were found, `restock` would be undefined and the last check would pass
  // for nothing.
  expect(goods).toBeDefined()
  await owner('POST /api/products/on-order', { sku: goods?.sku, on: true })
  expect(await advised()).not.toContainEqual(restock)
})

test('a watched listing is checked once a night, however many requests follow', async () => {
  const checked = async () => (await owner('GET /api/competitors/watch-list')).body.items[0].checked_at
  const before = await checked()
  // Moves the clock one day on from wherever it stands. No other request comes between, so reading
  // the watch list has to bring the new check by itself.
  clock.setAhead(clock.ahead() + 86_400_000)
  const after = await checked()
  expect(after > before).toBe(true)
  // A second reading on the same day must find the same time.
  expect(await checked()).toBe(after)
})

test('without a shared stock every place tells what the cards hold that it speaks of', async () => {
  // From here each card keeps its own quantity, which lets the cards of one article differ: 0 and
  // 4 on Prom, 0 at Rozetka.
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  const sku = 'BZB-40'
  const cards: MarketplaceCardRecord[] = (await owner(`GET /api/master-stock?search=${sku}`)).body.items[0].variations
  const [first, second] = cards.filter(({ marketplace }) => marketplace === 'prom')
  const atRozetka = cards.find(({ marketplace }) => marketplace === 'rozetka')
  for (const [card, qty] of [
    [first, 0],
    [second, 4],
    [atRozetka, 0],
  ] as const)
    expect((await owner('POST /api/stock/card-qty', { ...card, qty })).status).toBe(200)

  const left = async (card?: MarketplaceCardRecord) =>
    (await owner(`GET /api/products/${card?.product_id}/timeline`)).body.product.quantity_in_stock
  expect([await left(first), await left(second)]).toEqual([0, 4])
  // The Prom advice speaks of both Prom cards together, so 0 and 4 must come out as 4 and
  // available.
  expect((await products()).find((one) => one.sku === sku)).toMatchObject({
    quantity_in_stock: 4,
    presence: 'available',
  })
  // The low-stock list must name the empty Rozetka card even when all marketplaces are asked for,
  // where the 4 on Prom could hide it.
  for (const marketplace of ['rozetka', 'all']) {
    const { body } = await owner(`GET /api/stock/low?marketplace=${marketplace}`)
    expect(body.find((one: { sku: string }) => one.sku === sku)).toMatchObject({
      product_id: atRozetka?.product_id,
      quantity_in_stock: 0,
    })
  }
  // Turns the shared stock on again for the tests that follow.
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
})

test("a market report shows a member none of another ФОП's goods", async () => {
  addMember('market', { sections: ['market'], shops: [2] })
  const { items } = (await owner('GET /api/market/runs')).body
  // Gathers the shops of the overlap from all runs; a run whose answer has no overlap adds
  // nothing.
  const ownGoods = async (ask: typeof owner) =>
    (await Promise.all(items.map(({ id }: { id: number }) => ask(`GET /api/market/runs/${id}`)))).flatMap(
      ({ body }) => body.overlap?.map((one: { shop_id: number }) => one.shop_id) ?? [],
    )
  // Shows that goods of shop 1 do occur in the reports, without which the member's check would
  // prove nothing.
  expect(await ownGoods(owner)).toContain(1)
  expect(await ownGoods(askAs('market'))).not.toContain(1)
})

test('after a sale at Rozetka the journal and the price dialog know what the goods have cost before', async () => {
  const { items } = (await owner('GET /api/master-stock?page_size=500')).body as { items: MasterStockRecord[] }
  // A card without an original price is chosen, so that no earlier reduction mixes with the two
  // prices set below.
  const card = items
    .flatMap(({ variations }) => variations)
    .find((one) => one.marketplace === 'rozetka' && !one.original_price)
  const address = `/api/products/${card?.product_id}`
  await owner(`POST ${address}/price`, { price: 1187 })
  await owner(`POST ${address}/price`, { price: 831 })
  expect((await owner(`GET ${address}/pricing-context`)).body.price_before).toBe(1187)
  const [latest] = (await owner('GET /api/action-log')).body.items
  // `\s` also matches the no-break spaces that number formatting can put between thousands, so the
  // text is brought to plain spaces before it is compared.
  expect(latest.summary.replace(/\s/g, ' ')).toContain('1 187 → 831 грн')
})
