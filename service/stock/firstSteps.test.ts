import { expect, test } from 'vitest'
import type { MasterStockRecord } from '@/stock/stock'
import { clock } from '../core/clock'
import { MINUTE } from '../core/days'
import { GOODS } from '../demo/goods'
import { startTestService } from '../testService'
import { addCard } from './cardLinks'

// A newcomer takes his first steps in any order: what he has sold before one of them is neither on sale again nor forgotten.

const { askAs, inStore } = startTestService()
type Ask = ReturnType<typeof askAs>

/** Lines of article, quantity and price. */
async function sendGoods(ask: Ask, lines: readonly string[], fields: Record<string, string> = {}) {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.set(key, value)
  const named = lines.map((line) => `Товар ${line.split(';')[0]};${line}`)
  form.set('file', new File([['Назва;Артикул;Кількість;Ціна', ...named].join('\n')], 'goods.csv'))
  expect((await ask('POST /api/manual/import-file', form)).status).toBe(200)
}
const rows = async (ask: Ask): Promise<MasterStockRecord[]> =>
  (await ask('GET /api/master-stock?page_size=500')).body.items
/** What is on sale of each, and what is sold and not sent yet. */
async function figures(ask: Ask, ...skus: string[]) {
  const all = await rows(ask)
  return skus.map((sku) => all.find((row) => row.sku === sku)).map((row) => [row?.qty, row?.to_send_qty])
}
const sell = async (ask: Ask, sku: string): Promise<number> =>
  (await ask('POST /api/manual/orders', { shop_id: 0, items: [{ sku, qty: 1, price: 90 }] })).body.id
const cancel = (ask: Ask, order: number) => ask(`PATCH /api/orders/${order}/status`, { status: 'canceled' })
const share = (ask: Ask, enable: boolean) => ask('POST /api/master-stock/sync-confirm', { enable })
/** Until all is here that its marketplace has. */
async function connect(ask: Ask, shop: number, key: object) {
  await ask(`PATCH /api/shops/${shop}`, key)
  return async () => {
    clock.setAhead(clock.ahead() + 2 * MINUTE)
    await ask('GET /api/shops')
  }
}
const PROM = { prom_api_token: '5f8e2c9b7a1d4036be5c71f9a8d2e604' }
const ROZETKA = { rozetka_api_token: 'rz_7c4a1e90b2d85f3660ae' }

test('goods are sold, then counted for the first time', async () => {
  const ask = askAs('owner')
  await sendGoods(ask, ['UNCOUNTED;;90'])
  const [order = 0] = [await sell(ask, 'UNCOUNTED'), await sell(ask, 'UNCOUNTED')]
  expect(await figures(ask, 'UNCOUNTED')).toEqual([[null, 2]])
  await sendGoods(ask, ['UNCOUNTED;10;90'], { counts_shelf: 'true' })
  expect(await figures(ask, 'UNCOUNTED')).toEqual([[8, 2]])
  await cancel(ask, order)
  expect(await figures(ask, 'UNCOUNTED')).toEqual([[9, 1]])
})

test.each([
  ['', false],
  ['5', false],
  ['5', true],
])('a set is sold, %s of which were counted, then it gets its parts (stock shared later: %s)', async (qty, isLater) => {
  const ask = askAs('owner')
  const [set, cup, tea] = ['SET', 'CUP', 'TEA'].map((name) => `${name}${qty}${isLater}`) as [string, string, string]
  const make = () => ask('POST /api/product-kits', { sku: set, components: [cup, tea].map((sku) => ({ sku, qty: 1 })) })
  if (isLater) await share(ask, false)
  await sendGoods(ask, [`${set};${qty};90`, `${cup};10;90`, `${tea};10;90`])
  if (isLater) await make()
  const [order = 0] = [await sell(ask, set), await sell(ask, set)]
  await (isLater ? share(ask, true) : make())
  expect(await figures(ask, set, cup, tea)).toEqual([8, 8, 8].map((free, place) => [free, place && 2]))
  await cancel(ask, order)
  expect(await figures(ask, set, cup, tea)).toEqual([9, 9, 9].map((free, place) => [free, place && 1]))
})

test('the shelf is counted, then its marketplaces come one by one, with orders that are still to be sent', async () => {
  const ask = askAs('new')
  const { shop } = (await ask('POST /api/shops', { name: 'ФОП' })).body
  await sendGoods(
    ask,
    GOODS.map(({ sku }) => `${sku};50;90`),
  )
  let waiting = 0
  for (const key of [PROM, ROZETKA]) {
    const load = await connect(ask, shop.id, key)
    await share(ask, true)
    await load()
    const now = await rows(ask)
    expect(now.filter((row) => (row.qty ?? 0) + (row.to_send_qty ?? 0) !== 50)).toEqual([])
    const sold = now.reduce((sum, row) => sum + (row.to_send_qty ?? 0), 0)
    expect(sold).toBeGreaterThan(waiting)
    waiting = sold
  }
})

test('two marketplaces come, and nobody has counted the shelf: their unsent orders take nothing from it', async () => {
  const ask = askAs('mode')
  const { shop } = (await ask('POST /api/shops', { name: 'ФОП' })).body
  await (await connect(ask, shop.id, ROZETKA))()
  const load = await connect(ask, shop.id, PROM)
  await share(ask, true)
  const quantities = async () => Object.fromEntries((await rows(ask)).map(({ sku, qty }) => [sku, qty]))
  const before = await quantities()
  await load()
  expect(await quantities()).toEqual(before)
})

test('a marketplace is here, then the seller counts pieces of his own: he is asked once how to keep both', async () => {
  const ask = askAs('later')
  const { shop } = (await ask('POST /api/shops', { name: 'ФОП' })).body
  await (await connect(ask, shop.id, PROM))()
  const isChosen = async () => (await ask('GET /api/auth/me')).body.stock_mode_chosen
  const cards = async (article = 'TK-450') => {
    const row = (await rows(ask)).find(({ sku }) => sku === article)
    return Object.fromEntries(row?.variations.map(({ marketplace, qty }) => [marketplace, qty]) ?? [])
  }
  const { prom } = await cards()
  await sendGoods(ask, ['TK-450;;90'])
  // Prom's pieces are not his own.
  expect([await cards(), await isChosen()]).toEqual([{ prom, manual: null }, true])
  const other = await cards('RKV-S')
  await ask('POST /api/manual/products', { shop_id: shop.id, name_uk: 'Рукавички', sku: 'RKV-S', price: 90, qty: 0 })
  expect([await cards('RKV-S'), await isChosen()]).toEqual([{ ...other, manual: null }, true])
  await sendGoods(ask, ['TK-450;7;90'])
  expect([await cards(), await isChosen()]).toEqual([{ prom, manual: 7 }, false])
  await share(ask, false)
  await sendGoods(ask, ['TK-450;8;90'])
  expect(await isChosen()).toBe(true)
})

test.each(['before', 'after'])('own goods get their first marketplace, %s which the stock is shared', async (when) => {
  const ask = askAs('owner')
  const [blank = '', sold = '', counted = ''] = ['BLANK', 'SOLD-OUT', 'COUNTED'].map((name) => `${name} ${when}`)
  await share(ask, false)
  for (const [sku, qty] of Object.entries({ [blank]: null, [sold]: 1, [counted]: null }))
    await ask('POST /api/manual/products', { shop_id: 1, name_uk: sku, sku, price: 90, qty })
  for (const sku of [blank, sold])
    await ask('POST /api/manual/orders', { instant: true, pos: true, items: [{ sku, qty: 1, price: 90 }] })
  await sell(ask, blank)
  await share(ask, when === 'before')
  inStore((store, at) => {
    for (const sku of [blank, sold, counted])
      addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 90, qty: 3 }, at)
  })
  for (const qty of [2, 0]) await sendGoods(ask, [`${counted};${qty};90`])
  await share(ask, true)
  const told = (await rows(ask)).map(({ sku, variations }) => [sku, variations.map(({ qty }) => qty)])
  // What was left empty is no count.
  expect(Object.fromEntries(told)).toMatchObject({ [blank]: [3, 3], [sold]: [0, 0], [counted]: [0, 0] })
})
