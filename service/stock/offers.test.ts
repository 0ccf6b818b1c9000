import { expect, test } from 'vitest'
import { arriveOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { npCityByName, usualBranch } from '../waybills/npDirectory'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'

// Wherever a seller offers his goods, he offers what a sale there takes from, and all other places tell what is left.

const { askAs, askAsStranger, inStore } = startTestService()
const owner = askAs('owner')

const city = npCityByName('Львів')
const PLACE = { city_ref: city?.ref, warehouse_ref: city && usualBranch(city, 1)?.ref }
const phone = '+380671234567'

/** All that offers an article, and all that sells a piece of it. */
async function channelsOf(sku: string) {
  const { api_key } = (await owner('POST /api/shops/1/api-key')).body
  const { key } = (await owner('POST /api/api-keys', { name: sku, scopes: 'read' })).body
  const { token } = (
    await owner('POST /api/dropper-links', { name: sku, sku_list: [sku], prices: { [sku]: 5 }, ship_mode: 'seller' })
  ).body
  const feed = new URL((await owner('GET /api/catalog-feed/link')).body.url).pathname
  const [inAds] = (await owner(`GET /api/ads/products?q=${sku}`)).body.items
  const { body: project } = await owner('POST /api/ads/projects', {
    product_marketplace: inAds.marketplace,
    product_id: inAds.id,
  })
  const landing = `/api/ads/projects/${project.id}/landing`
  await owner(`POST ${landing}/generate`, {})
  await owner(`POST ${landing}/publish`)

  const site = { 'x-api-key': api_key }
  const items = [{ sku, qty: 1, price: 400 }]
  const shop = '/api/storefront/dim-kovalchuk'
  const isMeant = (one: Record<string, unknown>) => [one.sku, one.name, one.name_uk].includes(sku)
  const isListed = { qty: (list: Record<string, unknown>[]) => list.find(isMeant)?.qty }
  const offers = {
    site: async () => isListed.qty((await askAsStranger('GET /api/external/stock', undefined, site)).body.items),
    shop: async () => isListed.qty((await askAsStranger(`GET ${shop}`)).body.items),
    till: async () => isListed.qty((await owner(`GET /api/master-stock/sellable?q=${sku}`)).body.items),
    dropper: async () => isListed.qty((await askAsStranger(`GET /api/drop/${token}`)).body.items),
    feed: async () => Number((await askAsStranger(`GET ${feed}`)).text.match(`"${sku}".*?in_stock>(\\d+)`)?.[1]),
    ads: async () => (await owner(`GET /api/adshub/products?q=${sku}`)).body.items[0].stock,
    programs: async () =>
      (await askAsStranger(`GET /api/v1/stock?sku=${sku}`, undefined, { authorization: `Bearer ${key}` })).body.data[0]
        .qty,
  }
  const sales = {
    site: () =>
      askAsStranger('POST /api/external/orders', { external_id: sku, customer: { name: 'Ткач', phone }, items }, site),
    shop: async () => {
      const { id } = (await askAsStranger(`GET ${shop}`)).body.items.find(isMeant) ?? {}
      const customer = { first_name: 'Олена', phone }
      return askAsStranger(`POST ${shop}/order`, { customer, address: 'Львів', items: [{ product_id: id, qty: 1 }] })
    },
    till: () => owner('POST /api/manual/orders', { shop_id: 1, instant: true, pos: true, items }),
    'by hand': () => owner('POST /api/manual/orders', { shop_id: 3, items }),
    dropper: async () => {
      const buyer = { ...PLACE, recipient_name: 'Мельник Ольга', recipient_phone: phone, cod_amount: 500 }
      const { body } = await askAsStranger(`POST /api/drop/${token}/orders`, { ...buyer, sku, qty: 1 })
      return owner(`POST /api/dropper-orders/${body.id}/confirm`)
    },
    landing: () =>
      askAsStranger(`POST /lp/${project.landing.slug}/order`, {
        form_key: sku,
        name: 'Ірина',
        phone,
        city_ref: PLACE.city_ref,
        branch_ref: PLACE.warehouse_ref,
      }),
    woocommerce: async () => {
      const lines = [{ sku, name: sku, price: 400, quantity: 1 }]
      const order = { marketplace: 'woocommerce', shop_id: 1, status: 'pending', lines } as const
      inStore((store, at) => arriveOrder(store, order, at))
      return { status: 200 }
    },
  }
  return { offers, sales }
}

/** What each place has at first, and once the seller has sold a piece in each way. */
const GOODS = [
  { name: 'BESIDE-MARKS', cards: { prom: 1, rozetka: 1, manual: 20 }, offered: 20, left: [13, 1, 1] },
  { name: 'BESIDE-MORE', cards: { prom: 37, rozetka: 9, manual: 8 }, offered: 8, left: [1, 37, 9] },
  { name: 'OWN', cards: { manual: 8 }, offered: 8, left: [1] },
  { name: 'AT-MARKETS', cards: { prom: 10, rozetka: 4 }, offered: 10, left: [4, 4] },
]

test.each(GOODS)('$name: each sale takes from what is offered everywhere', async ({ name, cards, offered, left }) => {
  await owner('POST /api/master-stock/sync-confirm', { enable: false })
  inStore((store, at) => {
    for (const [marketplace, qty] of Object.entries(cards))
      addCard(store, { shop_id: 1, marketplace, sku: name, name, price: 400, image_url: '/cup.png', qty }, at)
  })
  const { offers, sales } = await channelsOf(name)
  const isOwn = 'manual' in cards
  let rest = offered
  for (const [way, sell] of Object.entries(sales)) {
    // The public shop shows the catalogue alone.
    if (way === 'shop' && !isOwn) continue
    expect(await sell(), way).toMatchObject({ status: 200 })
    rest--
    for (const [place, ask] of Object.entries(offers))
      if (place !== 'shop' || isOwn) expect([place, await ask()], `after ${way}`).toEqual([place, rest])
  }
  expect(inStore((store) => cardsOf(store, name).map(({ qty }) => qty))).toEqual(left)
  await owner('POST /api/master-stock/sync-confirm', { enable: true })
})
