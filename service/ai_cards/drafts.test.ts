import { afterEach, expect, test, vi } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { storeOf } from '../core/facts'
import { linkCard } from '../stock/cardLinks'
import { startTestService } from '../testService'

const { askAs, records, addMember } = startTestService()
const ask = askAs('owner')
const DRAFTS = '/api/listing/drafts'
afterEach(() => vi.useRealTimers())

const pass = (ms: number) => vi.setSystemTime(Date.now() + ms)
const draftOf = async (id: number) =>
  (await ask(`GET ${DRAFTS}`)).body.items.find((draft: { id: number }) => draft.id === id)
const listingsOf = (sku: string) =>
  records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).listing.where('sku', sku))

async function pricedDraft(title: string, sku: string): Promise<number> {
  const { id } = (await ask(`POST ${DRAFTS}`, { title, description: 'Опис', photos: ['https://a.example/1.jpg'] })).body
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 900, rz_price_old: 1000, sku, quantity: 7 })
  return id
}
const toProm = (id: number, as = ask, shop_id = 1) =>
  as(`POST ${DRAFTS}/publish`, { ids: [id], shop_id, group_id: shop_id * 1000, categories: { [id]: 14101 } })

test('a draft becomes one listing at each marketplace, however often it is sent', async () => {
  const id = await pricedDraft('Термос', 'NEW-1')
  const toRozetka = () =>
    ask(`POST ${DRAFTS}/publish/rozetka`, { ids: [id], shop_id: 1, categories: { [id]: { id: 4620101 } } })
  expect([(await toProm(id)).status, (await toProm(id)).status]).toEqual([200, 409])
  expect([(await toRozetka()).body.count, (await toRozetka()).body.count]).toEqual([1, 0])
  pass(60_000)
  expect(await draftOf(id)).toMatchObject({ status: 'published', rozetka: { card: { price: 900, active: true } } })

  await ask(`PATCH ${DRAFTS}/${id}`, { price: 800 })
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  expect([...listingsOf('NEW-1')].sort((one, other) => other.price - one.price)).toMatchObject([
    { marketplace: 'prom', price: 1000, discount: { value: 200 }, qty: 7 },
    { marketplace: 'rozetka', price: 900, old_price: 1000, qty: 7 },
  ])
  expect((await ask(`POST ${DRAFTS}/export/prom.xlsx`, { ids: [id] })).text).toMatch(/^PK/)
})

test('only those who may change prices give goods that are on sale a new one', async () => {
  addMember('content', { sections: ['listing'], actions: [] })
  const id = await pricedDraft('Термос', 'NEW-4')
  const publish = async () => (await toProm(id, askAs('content'))).status
  expect(await publish()).toBe(200)
  pass(60_000)
  expect((await draftOf(id)).status).toBe('published')
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 1 })
  expect(await publish()).toBe(403)
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 900 })
  expect(await publish()).toBe(200)
  // Nor does one that is typed while Prom still imports.
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 1 })
  pass(60_000)
  expect((await draftOf(id)).status).toBe('published')
  expect(listingsOf('NEW-4')).toMatchObject([{ price: 1000, discount: { value: 100 } }])
})

test('a draft sent again for its texts leaves the price that the stock has set since', async () => {
  const id = await pricedDraft('Термос', 'NEW-5')
  const update = async (change: object) => {
    await ask(`PATCH ${DRAFTS}/${id}`, change)
    await toProm(id)
    pass(60_000)
    await draftOf(id)
    return listingsOf('NEW-5')
  }
  const [listing] = await update({})
  records.change((open) => {
    if (listing) storeOf(open, DEMO_ACCOUNTS.owner).listing.put({ ...listing, price: 1200 })
  })
  const russian = { price: 1200, discount: { value: 100 }, name_ru: 'Термос стальной' }
  expect(await update({ title_ru: russian.name_ru })).toMatchObject([russian])
  expect(await update({ price: 850 })).toMatchObject([{ price: 1000, discount: { value: 150 } }])
})

test('an article that counts under another row brings a new listing there, in each shop that has none', async () => {
  const publish = async (shop_id: number) => {
    const id = await pricedDraft('Казан', 'NEW-6')
    await toProm(id, ask, shop_id)
    pass(60_000)
    return (await draftOf(id)).status
  }
  expect(await publish(1)).toBe('published')
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    for (const card of store.listing.where('sku', 'NEW-6')) linkCard(store, card, 'TK-450', new Date().toISOString())
  })
  const pieces = listingsOf('TK-450')[0]?.qty
  expect([await publish(1), await publish(2)]).toEqual(['failed', 'published'])
  expect(listingsOf('TK-450').filter(({ name }) => name === 'Казан')).toMatchObject([{ qty: pieces }, { qty: pieces }])
})

test('a rejected draft makes no listing', async () => {
  const id = await pricedDraft('Термос rejected', 'NEW-2')
  await toProm(id)
  pass(60_000)
  expect((await draftOf(id)).status).toBe('failed')
  expect(listingsOf('NEW-2')).toEqual([])
})

test('photos that were changed elsewhere are not overwritten', async () => {
  const id = await pricedDraft('Термос', 'NEW-3')
  const { status, body } = await ask(`POST ${DRAFTS}`, {
    id,
    title: '',
    photos: [],
    photos_only: true,
    base_photos: [],
  })
  expect([status, body.detail.photos]).toEqual([409, ['https://a.example/1.jpg']])
})

test('a photo is judged by its bytes, and a demo account keeps no draft', async () => {
  const source = `data:image/png;base64,${btoa('<svg xmlns="http://www.w3.org/2000/svg"/>')}`
  expect((await ask(`POST ${DRAFTS}/photo`, { source })).status).toBe(415)
  expect((await askAs('demo')(`POST ${DRAFTS}`, { title: 'Термос' })).status).toBe(403)
})
