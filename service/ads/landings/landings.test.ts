/*
 * Drives landings through the HTTP routes as the seller and as a stranger, and looks into the
 * store where an answer cannot show the result. All tests share one service, so stock, orders and
 * shops changed by one are seen by those after it. That is why tests take different goods, and why
 * orders are picked out by the buyer's last name. newLanding prepares a project with generated
 * texts, and filledForm prepares what a buyer would send.
 */
import { expect, test } from 'vitest'
import type { LandingConfig } from '@/ads/landingConfig'
import { renameCard } from '../../stock/cardLinks'
import { startTestService } from '../../testService'
import { branchesOf, npCityByName } from '../../waybills/npDirectory'
import { SCHEMA, TEMPLATES } from './templates'

const { app, askAs, askAsStranger, inStore } = startTestService()
const ask = askAs('owner')

/**
 * Takes the first product that the search finds. Texts are generated at once because a blank draft
 * has no order form and could not be published. Called again for the same goods, it returns their
 * existing project.
 */
async function newLanding(sku: string) {
  const [product] = (await ask(`GET /api/ads/products?q=${sku}`)).body.items
  const { body: project } = await ask('POST /api/ads/projects', {
    product_marketplace: product.marketplace,
    product_id: product.id,
  })
  const at = `/api/ads/projects/${project.id}/landing`
  const { body } = await ask(`POST ${at}/generate`, {})
  const draft: LandingConfig = body.draft_config
  return {
    id: project.id as number,
    product,
    draft,
    page: `/lp/${project.landing.slug}`,
    preview: body.preview_url as string,
    // Lays the change over the draft generated at the start, not over the last save: a field
    // changed by one save is back to its generated value in the next, unless it is repeated.
    save: (change: object) => ask(`PUT ${at}/draft`, { config: { ...draft, ...change } }),
    generate: (template?: string) => ask(`POST ${at}/generate`, { template }),
    publish: () => ask(`POST ${at}/publish`),
  }
}
/**
 * The id equals the type, so issues can be expected under section_id "faq"; two blocks of one type
 * would share an id.
 */
const block = (type: string, content: unknown, enabled = true) => ({
  id: type,
  type,
  variant: '',
  enabled,
  tone: null,
  content,
})

/**
 * Finds the city and the branch through the same public lookups as a buyer. The same form_key
 * means the same form sent again, so an order that should be new needs a key of its own.
 */
async function filledForm(form_key: string) {
  const [city] = (await askAsStranger(`GET /lp/places/city?q=${encodeURIComponent('Львів')}`)).body.items
  const [branch] = (await askAsStranger(`GET /lp/places/branch?q=5&city=${city.ref}`)).body.items
  return { form_key, name: 'Ірина Лендингова', phone: '067 555 44 33', city_ref: city.ref, branch_ref: branch.ref }
}

test('buyers see only what was published, and a forbidden phrase stops that', async () => {
  const { page, preview, save, publish } = await newLanding('GAN-65')
  // The draft is already stored, yet the public address answers 404 until the first publication.
  expect((await askAsStranger(`GET ${page}`)).status).toBe(404)
  expect((await publish()).status).toBe(200)

  const promise = { items: [{ q: 'Допоможе?', a: 'Вилікує все' }] }
  await save({ sections: [block('faq', promise), block('order_form', {})] })
  // The path leads to the answer of the first question: items, index 0, key a.
  const issue = { phrase: 'Вилікує', field: 'items.0.a', section_id: 'faq', severity: 'block' }
  expect(await publish()).toMatchObject({ status: 400, body: { detail: { issues: [issue] } } })
  // The preview shows the saved draft, while the public page still shows what was published before
  // the refusal.
  expect((await askAsStranger(`GET ${preview}`)).text).toContain('Вилікує')
  expect((await askAsStranger(`GET ${page}`)).text).not.toContain('Вилікує')

  // With both blocks hidden the phrase no longer counts, so publication gets past the wording and
  // stops at the missing form.
  await save({ sections: [block('faq', promise, false), block('order_form', {}, false)] })
  expect((await publish()).text).toContain('немає форми')
  await save({ sections: [block('faq', promise, false), block('order_form', {})] })
  expect((await publish()).status).toBe(200)
})

test('no text, colour or address of a config becomes markup', async () => {
  const { preview, save } = await newLanding('HUB-7')
  const attack = '"><script>alert(1)</script>'
  const texts = Object.fromEntries(
    ['title', 'headline', 'text', 'pull', 'icon', 'k', 'q', 'value', 'image'].map((key) => [key, attack]),
  )
  // Besides hostile strings this holds wrong shapes: a bare string and null among the items, and a
  // number where a list of images belongs. The preview must still answer 200.
  const content = {
    ...texts,
    items: [texts, attack, null],
    rows: [texts],
    highlights: [texts],
    bullets: [attack],
    images: 7,
  }
  // One block of each known type, so that a type added to the schema is covered here without a
  // change to the test.
  const sections = Object.keys(SCHEMA.section_types).map((type) => ({ ...block(type, content), variant: attack }))
  // Saving accepts these strings as they are, so it is the drawing of the page that must escape
  // them. The photo passes because it begins with a slash.
  expect((await save({ sections, brand: attack, photos: [`/${attack}`] })).status).toBe(200)
  // Asked of the app directly, since the check below needs the response headers.
  const answer = await app.inject({ url: preview })
  expect(answer.statusCode).toBe(200)
  expect(answer.body).not.toContain('<script>alert')
  expect(answer.headers['content-security-policy']).toMatch(/script-src 'sha256-[^ ]+';/)
  // A colour and a photo address are refused already on saving, with 422, unlike the free texts
  // above.
  for (const bad of [{ theme: { accent: 'red;}' } }, { photos: ['javascript:alert(1)'] }])
    expect((await save(bad)).status).toBe(422)
})

test('every template can be published as generated, with the seller’s style kept', async () => {
  const { save, generate, publish } = await newLanding('PLD-150')
  // "noai" keeps askAi out of the loop below, and as the brand it is also part of the style that
  // must survive.
  const own = { theme: { accent: '#16a34a' }, brand: 'noai', photos: ['/a.png', '/b.png'] }
  await save(own)
  // Each round starts from the draft that the previous one stored, so the style has to outlive
  // every change of template in turn.
  for (const { key } of TEMPLATES) {
    expect((await generate(key)).body).toMatchObject({
      draft_config: { ...own, template: key },
      ai: { used_ai: false },
    })
    expect((await publish()).status).toBe(200)
  }
  // This save brings back the generated theme and photos and drops "noai", so the last generation
  // does go through askAi.
  await save({ brand: 'refused' })
  expect((await generate()).status).toBe(503)
})

test('a landing offers each size that is there, and sells the chosen one', async () => {
  // A null price means the price of the dress: S and M sell at 900, L at its own 950. M and L have
  // one piece each, so a single order sells either out.
  const variations = [
    { size: 'S', sku: 'DRS-S', qty: 2, price: null },
    { size: 'M', sku: 'DRS-M', qty: 1, price: null },
    { size: 'L', sku: 'DRS-L', qty: 1, price: 950 },
  ]
  const dress = { name_uk: 'Сукня Мальва', price: 900, images: ['https://a.example/1.jpg'], variations }
  await ask('POST /api/manual/products', dress)
  // Found by the article of one size, the landing still offers all three.
  const { page, publish } = await newLanding('DRS-M')
  await publish()
  const order = async (size: string, form_key: string) =>
    askAsStranger(`POST ${page}/order`, { ...(await filledForm(form_key)), name: 'Оля Розмірна', size })
  // Takes the only M. The page must then disable that option without showing the whole dress as
  // sold out, and its title must not name the size it was found by.
  expect((await order('M', 'size-m')).status).toBe(200)
  const { text } = await askAsStranger(`GET ${page}`)
  expect(text).not.toMatch(/Сукня Мальва · M|<a [^>]*data-sold-out/)
  expect(text).toMatch(/<option value="M"[^>]* disabled>/)

  // A size that is sold out is a conflict, 409; a size that does not exist is a bad request, 400.
  expect([(await order('M', 'size-m2')).status, (await order('XL', 'size-xl')).status]).toEqual([409, 400])
  expect((await order('L', 'size-l')).status).toBe(200)
  // Its answer was lost, and the buyer has thought again.
  expect((await order('S', 'size-l')).status).toBe(409)
  // Two sales only: the refused M and XL left no order, and the second use of the key "size-l"
  // neither added one nor turned the L into an S.
  const sold = inStore((store) => store.order.all().filter((one) => one.client_last_name === 'Розмірна'))
  expect(sold.map(({ lines, amount_total }) => [lines[0]?.sku, amount_total])).toEqual([
    ['DRS-M', 900],
    ['DRS-L', 950],
  ])
})

test('a form makes one order, at the product’s price, counted for its project', async () => {
  const { id, page, product, publish } = await newLanding('KBL-C2')
  await publish()
  // The price of 1 is sent to show that it is ignored: the order below must carry the product's
  // own.
  const form = { ...(await filledForm('one')), price: 1 }
  const lviv = npCityByName('Львів')
  // "Пункт №17" hands out nothing that is still to be paid.
  const unpaidOnly = lviv && branchesOf(lviv).find(({ takesCash }) => !takesCash)
  const found17 = async (city = lviv) => (await askAsStranger(`GET /lp/places/branch?q=17&city=${city?.ref}`)).body
  expect((await found17()).items).toEqual([])
  // There is a №171 in Kyiv: Enter behind "17" must not send the parcel there.
  expect((await found17(npCityByName('Київ'))).is_first_meant).toBe(false)
  // A phone one digit short, an unknown city, no branch, and a branch that takes no cash: each
  // alone is enough for 400.
  const wrongs = [{ phone: '067 555 44 3' }, { city_ref: 'x' }, { branch_ref: '' }, { branch_ref: unpaidOnly?.ref }]
  for (const wrong of wrongs)
    expect((await askAsStranger(`POST ${page}/order`, { ...form, ...wrong })).status).toBe(400)
  // The buyer saw a price 100 lower than the current one. He gets 409 with the current price
  // instead of an order at a sum he did not agree to.
  const dearer = await askAsStranger(`POST ${page}/order`, { ...form, shown_price: product.price - 100 })
  expect(dearer).toMatchObject({ status: 409, body: { detail: { price: product.price } } })
  // The first sending has a slip in the name and in the phone. The second, under the same
  // form_key, gets the same answer, and the order below must hold the corrected name and phone.
  const mistyped = { name: 'Ірна Лендингова', phone: '067 555 44 34', shown_price: product.price }
  const first = await askAsStranger(`POST ${page}/order`, { ...form, ...mistyped })
  expect((await askAsStranger(`POST ${page}/order`, form)).body).toEqual(first.body)

  // toMatchObject compares the length of arrays too, so this also proves that two sendings made
  // one order.
  expect(inStore(({ order }) => order.all().filter((one) => one.client_last_name === 'Лендингова'))).toMatchObject([
    {
      // As his messages and the payment page call it.
      order_id: first.body.number.replace('№', ''),
      amount_total: product.price,
      tags: ['реклама'],
      delivery_address: expect.stringMatching(/Львів.*№5/),
      client_first_name: 'Ірина',
      phone: '+380675554433',
    },
  ])
  expect((await ask(`GET /api/ads/projects/${id}`)).body.orders).toBe(1)
  // One piece fewer, not two: the repeated form took nothing more from stock.
  expect((await ask('GET /api/ads/products?q=KBL-C2')).body.items[0].qty).toBe(product.qty - 1)

  // The seller has cancelled what the buyer never saw accepted.
  inStore(({ order }) => {
    for (const one of order.all()) if (one.client_last_name === 'Лендингова') order.put({ ...one, status: 'canceled' })
  })
  // The same key again, but its order is canceled by now, so a new one is made instead of
  // repeating the old answer.
  const anew = await askAsStranger(`POST ${page}/order`, form)
  expect(anew.status).toBe(200)
  expect(anew.body).not.toEqual(first.body)

  inStore(({ stock }) => {
    const row = stock.get('KBL-C2')
    if (row) stock.put({ ...row, qty: 0 })
  })
  // With nothing left the page loses its order button, and a form sent all the same, under a fresh
  // key, is refused.
  expect((await askAsStranger(`GET ${page}`)).text).not.toContain('>Замовити<')
  expect((await askAsStranger(`POST ${page}/order`, { ...form, form_key: 'two' })).status).toBe(409)
})

test('an unpublished, disabled or deleted landing takes no order', async () => {
  const { id, page, preview, publish } = await newLanding('SOCK-16')
  // One key serves all the attempts, since none of them is accepted and leaves an order behind.
  const order = async () => (await askAsStranger(`POST ${page}/order`, await filledForm('late'))).status
  expect(await order()).toBe(404)
  await publish()
  inStore(({ landing }) => {
    const published = landing.get(id)
    if (published) landing.put({ ...published, disabled_by_admin: true })
  })
  // A disabled landing looks missing to a buyer, while the seller learns with 403 that he may not
  // publish it again.
  expect([await order(), (await publish()).status]).toEqual([404, 403])
  await ask(`DELETE /api/ads/projects/${id}`)
  // Deleting the project takes away the preview as well, not just the public page.
  expect([await order(), (await askAsStranger(`GET ${preview}`)).status]).toEqual([404, 404])
})

test('goods keep their landing under another article', async () => {
  const { id, product } = await newLanding('DIM-CHY')
  // Renames the card behind the project. Creating a project under the new article must then find
  // the old one, not start a second.
  inStore((store, at) => {
    const card = store.listing.find('product_id', product.id) ?? expect.fail()
    renameCard(store, card, 'TEA-CUP', at)
  })
  expect((await newLanding('TEA-CUP')).id).toBe(id)
})

test('what the goods cost, and who sells them, is told by a card that its marketplace still hears of', async () => {
  const { page, product, publish } = await newLanding('TK-450')
  await publish()
  const { sku } = product
  const cards = inStore((store) => store.listing.where('sku', sku))
  // The shops that have a card of these goods outside prom; the order must fall to one of them.
  const sellers = new Set(cards.flatMap(({ shop_id, marketplace }) => (marketplace === 'prom' ? [] : shop_id)))
  // Kept for the end of the test: the shops are shared with the tests that follow.
  const keys = inStore((store) => store.shop.all().map(({ id, secrets }) => ({ id, secrets })))
  for (const { id } of keys) await ask(`PATCH /api/shops/${id}`, { prom_api_token: '', prom_password: '' })
  const heard = cards.filter(({ marketplace }) => marketplace !== 'prom')
  // The new price goes to the cards outside prom only. Were a prom card still asked, the old price
  // would show up in the list or in the order.
  const change = { sku, price: 750, cards: heard }
  expect((await ask('POST /api/stock/price-all', change)).status).toBe(200)
  const { items } = (await ask(`GET /api/master-stock/sellable?q=${sku}`)).body
  const { number } = (await askAsStranger(`POST ${page}/order`, await filledForm('disconnected'))).body
  const order = inStore((store) => store.order.all().find((one) => `№${one.order_id}` === number))
  const { price } = items.find((one: { sku: string }) => one.sku === sku)
  expect([price, order?.price, sellers.has(order?.shop_id ?? 0)]).toEqual([750, 750, true])
  // Each shop is read anew and only its secrets are put back, so its other fields stay as they are
  // now.
  inStore((store) => {
    for (const { id, secrets } of keys) store.shop.put({ ...(store.shop.get(id) ?? expect.fail()), secrets })
  })
})

test('the goods’ other ФОП takes the orders of a deleted one; without any, the landing closes', async () => {
  const { id, page, publish } = await newLanding('SHK-3')
  await publish()
  // Read afresh on each call, because deleting a shop may hand the project over to another.
  const shopOf = () => inStore(({ adProject }) => adProject.get(id)?.shop_id)
  // The shop is part of the key, so an order after the handover is a new one and not a repeat.
  const order = async () => (await askAsStranger(`POST ${page}/order`, await filledForm(`shop ${shopOf()}`))).status
  expect((await ask(`DELETE /api/shops/${shopOf()}`)).status).toBe(200)
  // The project must point to a shop that still exists, not merely to a different number.
  expect([await order(), inStore(({ shop }) => shop.get(shopOf() ?? 0)?.id)]).toEqual([200, shopOf()])
  // Removes the shop that took over. The shops are not brought back, so a test placed after this
  // one would run without them.
  await ask(`DELETE /api/shops/${shopOf()}`)
  expect(await order()).toBe(404)
})
