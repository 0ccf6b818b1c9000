/*
 * Checks over HTTP how drafts become listings in the shops, and what a repeated send may overwrite
 * in price, discount, quantity and texts. Most tests make a draft with `pricedDraft`, send it,
 * move the clock with `pass` and then compare the draft's answer with the listings in the records.
 * `listingsOf` reads those records directly, so a request such as `draftOf` comes between `pass`
 * and that reading even where its answer is not used. The tests use articles of their own, which
 * keeps their listings apart.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, kyivDay } from '../core/days'
import { storeOf } from '../core/facts'
import { cardPrice } from '../stock/cardFacts'
import { addCard, linkCard } from '../stock/cardLinks'
import { ensureRow, moveStock } from '../stock/stockFacts'
import { startTestService } from '../testService'

const { askAs, records, addMember } = startTestService()
const ask = askAs('owner')
const DRAFTS = '/api/listing/drafts'
afterEach(() => vi.useRealTimers())

/**
 * Moves the date alone and fires no timers. Calls add up, as each starts from the date that the
 * last one set.
 */
const pass = (ms: number) => vi.setSystemTime(Date.now() + ms)
const draftOf = async (id: number) =>
  (await ask(`GET ${DRAFTS}`)).body.items.find((draft: { id: number }) => draft.id === id)
/**
 * Returns the listings of all shops and marketplaces under the article, so a test that expects one
 * element also proves that there is no second listing.
 */
const listingsOf = (sku: string) =>
  records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).listing.where('sku', sku))

/**
 * Takes two requests, because the route that creates a draft accepts no price, article or
 * quantity. The result sells at 900 instead of 1000, which the tests below see on Prom as a price
 * of 1000 with a discount of 100, and has 7 pieces.
 */
async function pricedDraft(title: string, sku: string): Promise<number> {
  const { id } = (await ask(`POST ${DRAFTS}`, { title, description: 'Опис', photos: ['https://a.example/1.jpg'] })).body
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 900, rz_price_old: 1000, sku, quantity: 7 })
  return id
}
/**
 * The group follows from the shop, so shop 2 gets group 2000. Pass another `as` to send with the
 * rights of another member.
 */
const toProm = (id: number, as = ask, shop_id = 1) =>
  as(`POST ${DRAFTS}/publish`, { ids: [id], shop_id, group_id: shop_id * 1000, categories: { [id]: 14101 } })

test('a draft becomes one listing at each marketplace, however often it is sent', async () => {
  const id = await pricedDraft('Термос', 'NEW-1')
  const toRozetka = () =>
    ask(`POST ${DRAFTS}/publish/rozetka`, { ids: [id], shop_id: 1, categories: { [id]: { id: 4620101 } } })
  // The clock stands still between the two sends, so the second meets a draft that is still on its
  // way. Prom's route answers that with 409, Rozetka's with a count of 0.
  expect([(await toProm(id)).status, (await toProm(id)).status]).toEqual([200, 409])
  expect([(await toRozetka()).body.count, (await toRozetka()).body.count]).toEqual([1, 0])
  pass(60_000)
  expect(await draftOf(id)).toMatchObject({ status: 'published', rozetka: { card: { price: 900, active: true } } })

  expect((await draftOf(id)).rozetka.is_outdated).toBe(false)
  await ask(`PATCH ${DRAFTS}/${id}`, { title_ru: 'Термос стальной' })
  expect((await draftOf(id)).rozetka.is_outdated).toBe(true)

  // Only Prom is sent the new price. The old price of 1000 stays, so its discount grows to 1000 −
  // 800 = 200, while the Rozetka listing keeps 900.
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 800 })
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  expect([...listingsOf('NEW-1')].sort((one, other) => other.price - one.price)).toMatchObject([
    { marketplace: 'prom', price: 1000, discount: { value: 200 }, qty: 7 },
    { marketplace: 'rozetka', price: 900, old_price: 1000, qty: 7 },
  ])
  // An xlsx workbook is a zip archive, and those begin with the letters PK.
  expect((await ask(`POST ${DRAFTS}/export/prom.xlsx`, { ids: [id] })).text).toMatch(/^PK/)

  // Changes the listings behind the draft's back: the card in the answer has to show the listing's
  // own price, and no pieces left means that it is not active.
  records.change((open) => {
    const { listing } = storeOf(open, DEMO_ACCOUNTS.owner)
    for (const card of listing.where('sku', 'NEW-1')) listing.put({ ...card, price: 950, qty: 0 })
  })
  expect((await draftOf(id)).rozetka.card).toEqual({ price: 950, active: false })
})

// The refusal names the other draft that holds the article. Giving that one a new article is
// enough to let the first through, though the first itself was not touched.
test('sizes are not published under one article', async () => {
  const [small, medium] = [await pricedDraft('Куртка, S', 'KURT-1'), await pricedDraft('Куртка, M', 'KURT-1')]
  const refused = await toProm(small)
  expect([refused.status, refused.body.detail]).toEqual([409, expect.stringContaining('«Куртка, M»')])
  await ask(`PATCH ${DRAFTS}/${medium}`, { sku: 'KURT-2' })
  expect((await toProm(small)).status).toBe(200)
})

test('only those who may change prices give goods that are on sale a new one', async () => {
  addMember('content', { sections: ['listing'], actions: [] })
  const id = await pricedDraft('Термос', 'NEW-4')
  // Sends as the member without actions, who may publish a first time but is refused a price that
  // differs from the one on sale. Back at 900 the same send passes again.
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
  // The price of 1 was saved after the send had been accepted, so the import must finish with the
  // price as sent: 1000 less 100.
  expect((await draftOf(id)).status).toBe('published')
  expect(listingsOf('NEW-4')).toMatchObject([{ price: 1000, discount: { value: 100 } }])
})

test('goods go to the next shop at the price that they have on sale by now', async () => {
  const id = await pricedDraft('Термос', 'NEXT-1')
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  const cards = listingsOf('NEXT-1').map(({ shop_id, marketplace, product_id }) => ({
    shop_id,
    marketplace,
    product_id,
  }))
  await ask('POST /api/stock/price-all', { sku: 'NEXT-1', price: 990, cards })
  // The stock's new price reaches the draft without a save, and the gap of 100 to the old price is
  // kept: 990 + 100 = 1090.
  expect(await draftOf(id)).toMatchObject({ price: 990, prom_price: 990, rozetka: { price_old: 1090 } })
  await toProm(id, ask, 2)
  await ask(`POST ${DRAFTS}/publish/rozetka`, { ids: [id], shop_id: 1, categories: { [id]: { id: 4620101 } } })
  pass(60_000)
  // The new price is saved but not sent, so the draft shows 1050 beside the 990 that all three
  // listings still sell at: Prom in shops 1 and 2, and Rozetka.
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 1050 })
  expect(await draftOf(id)).toMatchObject({ price: 1050, prom_price: 990, rozetka: { card: { price: 990 } } })
  const now = clock.now()
  expect(listingsOf('NEXT-1').map((card) => cardPrice(card, now).price)).toEqual([990, 990, 990])
})

test("a price that a draft brings to goods on sale outlasts the supplier's next list", async () => {
  const id = await pricedDraft('Термос', 'NEW-LISTED')
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  const feed = `/api/suppliers/feeds/${(await ask('POST /api/suppliers/feeds', { url: 'https://opt.example.com/draft.xml' })).body.id}`
  pass(5_000)
  expect((await ask(`POST ${feed}/link`, { offer_id: 1002, sku: 'NEW-LISTED' })).status).toBe(200)
  // Null takes the old price away, so 777 becomes the listing's price itself and not a base with a
  // discount.
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 777, rz_price_old: null })
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  pass(3_600_000)
  // Asks for the supplier's goods an hour after the send, when the linked offer could bring its
  // own price; 777 has to hold.
  await ask(`GET ${feed}/items`)
  expect(listingsOf('NEW-LISTED')).toMatchObject([{ price: 777 }])
  await ask(`DELETE ${feed}`)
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
  // An empty change just publishes the draft and gives the listing that the next step overwrites.
  const [listing] = await update({})
  records.change((open) => {
    if (listing) storeOf(open, DEMO_ACCOUNTS.owner).listing.put({ ...listing, price: 1200 })
  })
  // The stock's base of 1200 keeps its discount of 100 while only a text is sent. A new price of
  // 850 then leaves that base alone and is reached through the discount: 1200 − 850 = 350.
  const russian = { price: 1200, discount: { value: 100 }, name_ru: 'Термос стальной' }
  expect(await update({ title_ru: russian.name_ru })).toMatchObject([russian])
  expect(await update({ price: 850 })).toMatchObject([{ price: 1200, discount: { value: 350 } }])
})

test('a draft tells until when the stock has prolonged its discount, and brings back one that is over or taken away', async () => {
  const id = await pricedDraft('Термос', 'NEW-13')
  const send = async () => {
    await toProm(id)
    pass(60_000)
    return (await draftOf(id)).prom_discount
  }
  await send()
  const [card] = listingsOf('NEW-13')
  const until = '2030-01-31'
  await ask('POST /api/products/bulk-extend-discount', { product_ids: [card?.product_id], extend_to_date: until })
  expect((await draftOf(id)).prom_discount).toEqual({ base: 1000, value: 100, until })
  // A discount whose last day has passed and one that was removed must look the same to the draft:
  // null. Each round writes the listing as it was read after the first send, and sending again
  // restores 100 off 1000.
  for (const discount of [{ type: 'amount' as const, value: 100, until: '2020-01-31' }, null]) {
    records.change((open) => {
      if (card) storeOf(open, DEMO_ACCOUNTS.owner).listing.put({ ...card, discount })
    })
    expect((await draftOf(id)).prom_discount).toBeNull()
    expect(await send()).toMatchObject({ base: 1000, value: 100 })
  }
})

test('a draft sent again brings the quantity that was typed since, and else leaves what the stock has counted', async () => {
  addMember('writer', { sections: ['listing'], actions: [] })
  const id = await pricedDraft('Термос', 'NEW-10')
  const update = async (as = ask) => {
    const { status } = await toProm(id, as)
    pass(60_000)
    await draftOf(id)
    return [status, listingsOf('NEW-10')[0]?.qty]
  }
  expect(await update()).toEqual([200, 7])
  // The stock goes from 7 to 5 without a change to the draft, so the next send must not bring the
  // 7 back.
  await ask('POST /api/master-stock/delta', { sku: 'NEW-10', delta: -2 })
  expect(await update()).toEqual([200, 5])
  await ask(`PATCH ${DRAFTS}/${id}`, { quantity: 10 })
  // A typed quantity changes the stock of goods on sale, which this member may not do. The refused
  // send leaves 5, and the owner's send then brings 10.
  expect(await update(askAs('writer'))).toEqual([403, 5])
  expect(await update()).toEqual([200, 10])

  // What was sold since has left that quantity, too; one that was counted since holds.
  await ask(`PATCH ${DRAFTS}/${id}`, { quantity: 20 })
  // The minute places the sale after the typing, whose time PATCH keeps in `quantityAt`. The 6
  // sold are taken off the typed 20, which leaves 14.
  pass(60_000)
  const sale = { at: clock.now().toISOString(), source: 'dropship', ref: 'dropship 0' } as const
  records.change((open) => moveStock(storeOf(open, DEMO_ACCOUNTS.owner), 'NEW-10', -6, sale))
  expect(await update()).toEqual([200, 14])
  await ask(`PATCH ${DRAFTS}/${id}`, { quantity: 30 })
  pass(60_000)
  // A count made after the typing replaces it altogether, so the 30 is dropped and 9 stays.
  await ask('POST /api/master-stock/set', { sku: 'NEW-10', qty: 9 })
  expect(await update()).toEqual([200, 9])

  // Under another article it is other goods, for those who may not change the stock, too.
  await ask(`PATCH ${DRAFTS}/${id}`, { sku: 'NEW-11', quantity: 3 })
  // The new article has no stock yet, so the member who was refused above may bring its 3 pieces.
  // The listing under the old article keeps its 9.
  expect((await toProm(id, askAs('writer'), 2)).status).toBe(200)
  pass(60_000)
  await draftOf(id)
  expect(['NEW-10', 'NEW-11'].map((sku) => listingsOf(sku).map(({ qty }) => qty))).toEqual([[9], [3]])
})

test('a draft sent again for its price leaves the texts that were changed on Prom since', async () => {
  const id = await pricedDraft('Термос', 'NEW-7')
  const update = async () => {
    await toProm(id)
    pass(60_000)
    await draftOf(id)
    return listingsOf('NEW-7')
  }
  const [listing] = await update()
  const onProm = { shop_id: 1, product_id: listing?.product_id, language: 'uk', name: 'Термос сталевий' }
  expect((await ask('POST /api/products/content', onProm)).status).toBe(200)
  // Only the price differs from what was sent before, so the name given on Prom survives and the
  // discount becomes 1000 − 850 = 150.
  await ask(`PATCH ${DRAFTS}/${id}`, { price: 850 })
  expect(await update()).toMatchObject([{ name: onProm.name, description: 'Опис', discount: { value: 150 } }])
  // Now the description differs but the title does not, so one text is replaced and the other
  // still holds.
  await ask(`POST ${DRAFTS}`, { id, title: 'Термос', description: 'Новий опис' })
  expect(await update()).toMatchObject([{ name: onProm.name, description: 'Новий опис' }])
})

test('goods that a price file has brought to the stock uncounted go on sale with the quantity of their draft', async () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const { id: sku, name, price } = ensureRow(store, 'NEW-12')
    const [at, marketplace] = [clock.now().toISOString(), 'manual']
    // Puts a card with no pieces under the article, as goods whose number nobody has counted. The
    // send must then bring the draft's 7 to this card as well as to the new listing.
    addCard(store, { shop_id: 1, marketplace, sku, name, price, qty: 0 }, at)
  })
  const id = await pricedDraft('Термос', 'NEW-12')
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  expect(listingsOf('NEW-12').map(({ qty }) => qty)).toEqual([7, 7])
})

test("the seller's own Russian texts stay when the Ukrainian ones change; the translator's follow", async () => {
  const id = await pricedDraft('Термос', 'NEW-8')
  pass(10_000)
  const { description_ru } = await draftOf(id)
  // The Russian description goes back just as it was read, which must not make it the seller's
  // own. Only the title differs and counts as typed by hand, so only the description follows the
  // next Ukrainian text.
  await ask(`PATCH ${DRAFTS}/${id}`, { title_ru: 'Термос стальной', description_ru, keywords_ru: [] })
  await ask(`POST ${DRAFTS}`, { id, title: 'Термос', description: 'Колір синій' })
  pass(10_000)
  const draft = await draftOf(id)
  expect(draft.title_ru).toBe('Термос стальной')
  expect(draft.description_ru).not.toBe(description_ru)
})

test('a characteristic that was taken out of the card leaves its draft', async () => {
  const id = await pricedDraft('Термос', 'NEW-9')
  // PATCH adds the brand to the characteristics, while the POST after it replaces them whole, so
  // the brand has to be gone.
  await ask(`PATCH ${DRAFTS}/${id}`, { brand: 'Інший' })
  await ask(`POST ${DRAFTS}`, { id, title: 'Термос', characteristics: { Колір: 'синій' } })
  expect((await draftOf(id)).characteristics).toEqual({ Колір: 'синій' })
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
    // Moves the listing to the row TK-450, so that the article NEW-6 on later drafts has to be
    // followed to that row.
    for (const card of store.listing.where('sku', 'NEW-6')) linkCard(store, card, 'TK-450', clock.now().toISOString())
  })
  const pieces = listingsOf('TK-450')[0]?.qty
  // Shop 1 already has the goods and its draft fails; shop 2 has none and gets a listing. Both
  // must show the row's quantity, which was read before these sends.
  expect([await publish(1), await publish(2)]).toEqual(['failed', 'published'])
  expect(listingsOf('TK-450').filter(({ name }) => name === 'Казан')).toMatchObject([{ qty: pieces }, { qty: pieces }])
})

test('goods that have a card get no second one, neither from the next price list nor in the same shop', async () => {
  const csv = 'Артикул,Назва,Ціна\nPL-1,Ваза синя,100\nPL-2,Ваза біла,100\nPL-3,Ваза руда,100'
  const send = async (route: string, fields: Record<string, string> = {}) => {
    const form = new FormData()
    form.set('file', new File([csv], 'price.csv'))
    for (const [name, value] of Object.entries(fields)) form.set(name, value)
    return (await ask(`POST /api/listing/batch${route}`, form)).body
  }
  const statsNow = async () => (await send('/preview')).stats
  const first = await pricedDraft('Ваза', 'PL-1')
  // Of the three goods in the file, PL-1 has a draft by now and counts as a duplicate, which
  // leaves two.
  expect(await statsNow()).toMatchObject({ items: 2, dupes: 1 })
  expect((await send('/test')).draft.sku).toBe('PL-2')
  // The test card is the first of those that its batch brings.
  expect(await statsNow()).toMatchObject({ items: 2 })
  // PL-2 came with the test card, so skipping the first leaves PL-3 alone.
  expect((await send('', { skip_first: 'true' })).batch.total).toBe(1)
  expect(await statsNow()).toMatchObject({ items: 0, dupes: 3 })

  const second = await pricedDraft('Ваза', 'PL-1')
  for (const id of [first, second]) {
    await toProm(id)
    pass(60_000)
    await draftOf(id)
  }
  expect([(await draftOf(first)).status, (await draftOf(second)).status]).toEqual(['published', 'failed'])
})

test('a corrected text reaches each shop that has the goods', async () => {
  const id = await pricedDraft('Плед', 'NEW-2S')
  for (const shop_id of [1, 2]) {
    await toProm(id, ask, shop_id)
    pass(60_000)
    await draftOf(id)
  }
  await ask(`POST ${DRAFTS}`, {
    id,
    title: 'Плед',
    description: 'Містить ланолін',
    photos: ['https://a.example/1.jpg'],
  })
  // Sent to shop 2 only, yet the listing in shop 1 must get the new description, too.
  await toProm(id, ask, 2)
  pass(60_000)
  expect((await draftOf(id)).prom_shops).toEqual([1, 2])
  expect(listingsOf('NEW-2S').map(({ description }) => description)).toEqual(['Містить ланолін', 'Містить ланолін'])
})

test('a rejected draft makes no listing', async () => {
  // Apart from the article only the title differs from other tests, and the word in it makes the
  // import fail.
  const id = await pricedDraft('Термос rejected', 'NEW-2')
  await toProm(id)
  pass(60_000)
  expect((await draftOf(id)).status).toBe('failed')
  expect(listingsOf('NEW-2')).toEqual([])
})

test('photos that were changed elsewhere are not overwritten', async () => {
  const id = await pricedDraft('Термос', 'NEW-3')
  // The stored draft has one photo, while both lists here are empty, so the save is refused and
  // the answer carries the current photos. The title is there because the body requires one even
  // for photos alone.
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
  // The address claims PNG while the bytes are SVG, so a check of the label alone would let it
  // pass.
  const source = `data:image/png;base64,${btoa('<svg xmlns="http://www.w3.org/2000/svg"/>')}`
  expect((await ask(`POST ${DRAFTS}/photo`, { source })).status).toBe(415)
  expect((await askAs('demo')(`POST ${DRAFTS}`, { title: 'Термос' })).status).toBe(403)
})

test('a discount of two days ends on the same day in the next shop, and no corrected text prolongs or renews it', async () => {
  const id = await pricedDraft('Плед', 'SALE-1')
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  // Two days from today in Kyiv. The next shop has to get this very date and not a new term
  // counted from its own send.
  const until = addDays(kyivDay(clock.now()), 2)
  records.change((open) => {
    const { listing } = storeOf(open, DEMO_ACCOUNTS.owner)
    for (const card of listing.where('sku', 'SALE-1'))
      listing.put({ ...card, price: 1200, discount: { type: 'percent', value: 15, until } })
  })
  await toProm(id, ask, 2)
  pass(60_000)
  await draftOf(id)
  await ask(`PATCH ${DRAFTS}/${id}`, { description: 'Новий опис' })
  await toProm(id)
  pass(60_000)
  await draftOf(id)
  expect(listingsOf('SALE-1').map(({ price, discount }) => [price, discount?.until])).toEqual([
    [1200, until],
    [1200, until],
  ])

  // Nor does one begin it anew once it is over.
  pass(4 * 86_400_000)
  await ask(`PATCH ${DRAFTS}/${id}`, { description: 'Ще новіший опис' })
  await toProm(id)
  await toProm(id, ask, 2)
  pass(60_000)
  expect(await draftOf(id)).toMatchObject({ price: 1200, prom_price: 1200 })
  // Four days on, the discount is over, so the full 1200 counts in both shops and not 1020, which
  // is 15 percent less.
  expect(listingsOf('SALE-1').map((card) => cardPrice(card, clock.now()).price)).toEqual([1200, 1200])
})
