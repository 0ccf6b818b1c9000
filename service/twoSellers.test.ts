import { beforeAll, expect, test } from 'vitest'
import { startTestService } from './testService'

const ask = startTestService().askAs('owner')
const at = (shop: number) => ({ 'x-active-shop-id': String(shop) })

// The same mugs at two ФОПи, and a third who has none of his own.
const SKU = 'TWO-MUGS'
const [HERS, HIS] = [
  { shop_id: 1, name_uk: 'Кухоль дубовий', price: 100, images: ['/hers.jpg'] },
  { shop_id: 2, name_uk: 'Чашка різьблена', price: 145, images: ['/his.jpg'] },
]
const ids = { hers: 0, his: 0 }
const SELLERS = [
  [1, HERS],
  [2, HIS],
  [3, HERS],
] as const

beforeAll(async () => {
  ids.hers = (await ask('POST /api/manual/products', { ...HERS, sku: SKU, qty: 500 })).body.id
  ids.his = (await ask('POST /api/manual/products', { ...HIS, sku: SKU, qty: 500 })).body.id
})

test.each([
  '/api/master-stock/sellable?limit=5',
  '/api/b2b-invoice/products?',
  '/api/production/documents/item-search?',
])('%s offers an article once, as the ФОП that sells calls and prices it', async (address) => {
  for (const [shop, { name_uk: name, price }] of SELLERS)
    for (const typed of [SKU, HERS.name_uk, HIS.name_uk]) {
      const { items } = (await ask(`GET ${address}&q=${encodeURIComponent(typed)}`, undefined, at(shop))).body
      expect(items, `${typed} at ${shop}`).toMatchObject([{ sku: SKU, name, price }])
    }
})

test.each([
  ['at the till', { pos: true, instant: true }, () => ({ sku: SKU })],
  ['over the counter', { instant: true }, () => ({ product_id: ids.his })],
  ['with delivery', {}, () => ({ product_id: ids.hers })],
])('goods sold %s are those of the ФОП that sells, in the order and its invoice', async (_, kind, item) => {
  for (const [shop_id, { name_uk: name, price, images }] of SELLERS) {
    const { id } = (await ask('POST /api/manual/orders', { ...kind, shop_id, items: [{ ...item(), qty: 2 }] })).body
    const line = { sku: SKU, name, price, image_url: images[0], quantity: 2 }
    expect((await ask(`GET /api/orders/${id}`)).body).toMatchObject({ shop_id, items: [line] })
    expect((await ask(`GET /api/orders/${id}/b2b-invoice`)).body.items).toEqual([{ name, price, qty: 2 }])
  }
})

test('with no ФОП chosen, a picked product tells who sells', async () => {
  const { id } = (await ask('POST /api/manual/orders', { items: [{ product_id: ids.his, qty: 1 }] })).body
  expect((await ask(`GET /api/orders/${id}`)).body).toMatchObject({ shop_id: 2, items: [{ name: HIS.name_uk }] })
})
