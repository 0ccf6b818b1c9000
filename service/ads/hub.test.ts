import { unzipSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { clock } from '../core/clock'
import { rounded } from '../core/money'
import { arriveOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { noteAdOrder } from './adFacts'
import { shortName } from './adTexts'
import { creativeCode } from './creativeFacts'
import { creativeFile } from './creativeFiles'
import { judge } from './verdicts'

const { askAs, addMember, app, inStore } = startTestService()
const owner = askAs('owner')
const read = async (address: string) => (await owner(`GET /api/adshub/${address}`)).body
const TEXTS = { primary: [null, 'Заряд на три дні'], headlines: ['Павербанк'], descriptions: [] }
const DRAFT = { project_id: 1, creative_ids: [1, 2], texts: TEXTS, currency: 'USD', per_creative_daily: 5 }

test.each([
  [0, 0, 'new', undefined],
  [19, 0, 'early', undefined],
  [20, 0, 'expensive', 'pause'],
  [20, 1, 'weak', undefined],
  [20, 2, 'good', 'up'],
  [30, 3, 'winner', 'scale'],
])('a spend of %d with %d orders against a target of 10 is %s', (spend, orders, key, action) => {
  const standing = { spend, orders, target: 10, isScaled: false, mayRaise: true }
  const verdict = judge({ ...standing, isSoldOut: false })
  expect([verdict.key, verdict.action]).toEqual([key, action])
  expect(judge({ ...standing, isSoldOut: true }).action).toBe('pause')
})

test('a name is not cut after a preposition', () => {
  expect(shortName({ name: 'Крем для обличчя з ніацинамідом і цинком, 50 мл' })).toBe('Крем для обличчя')
})

test('the demo has a winner, a good and a losing creative, and the reports agree', async () => {
  const [{ items, totals }, overview] = [await read('results?days=90'), await read('overview?days=90')]
  const keys = items.map(({ verdict }: { verdict: { key: string } }) => verdict.key)
  expect(keys).toEqual(expect.arrayContaining(['winner', 'good', 'expensive']))
  expect(overview).toMatchObject({ orders: totals.orders, spend_usd: totals.spend_usd, delivered: totals.delivered })
})

test('a profit is unknown while the sold goods have no cost, and takes the one typed for their campaign', async () => {
  const profits = async () => {
    const [{ totals }, { profit }] = [await read('results?days=1'), await read('overview?days=1')]
    return [totals.profit_uah, profit]
  }
  const before = await profits()
  const project_id = 900
  inStore((store) => {
    const [campaign, set] = [store.adCampaign.get(1), store.adSet.get(1)]
    if (!campaign || !set) throw new Error('The demo has no campaign')
    const calc = { ...campaign.calc, cost_uah: null, delivery_uah: 0 }
    store.adCampaign.put({ ...campaign, id: project_id, project_id, calc })
    store.adSet.put({ ...set, id: project_id, campaign_id: project_id, spends: [] })
    const line = { sku: 'DOLL', name: 'Лялька', price: 790, quantity: 1 }
    const sold = { marketplace: 'manual', shop_id: campaign.shop_id, status: 'delivered', lines: [line] }
    noteAdOrder(store, arriveOrder(store, sold, clock.now().toISOString()), project_id, creativeCode(set.creative_id))
  })
  expect(await profits()).toEqual([null, null])
  inStore((store) => {
    const campaign = store.adCampaign.get(project_id)
    if (campaign) store.adCampaign.put({ ...campaign, calc: { ...campaign.calc, cost_uah: 300 } })
  })
  const after = await profits()
  expect(after.map((profit, place) => rounded(profit - before[place]))).toEqual([490, 490])
  inStore((store) => store.adCampaign.remove(project_id))
})

test("a spend replaces the day's value, and hryvnias are converted in the sums", async () => {
  const before = await read('overview')
  const { items } = (await read('campaigns')).items.find(({ currency }: { currency: string }) => currency === 'UAH')
  for (const amount of [999, 415]) await owner(`POST /api/adshub/campaigns/items/${items[0].id}/spend`, { amount })
  expect((await read('overview')).spend_usd - before.spend_usd).toBeCloseTo(10, 1)
})

test('a forbidden phrase stops a campaign; a launched one is neither rewritten nor deleted', async () => {
  const refused = await owner('POST /api/adshub/campaigns', {
    ...DRAFT,
    texts: { ...TEXTS, headlines: ['Вилікує все'] },
  })
  expect(refused.body.detail.issues).toMatchObject([{ field: 'headlines.0', severity: 'block' }])
  const { id } = (await owner('POST /api/adshub/campaigns', DRAFT)).body
  await owner(`PATCH /api/adshub/campaigns/${id}`, { status: 'live' })
  expect((await owner(`PUT /api/adshub/campaigns/${id}`, DRAFT)).status).toBe(409)
  expect((await owner(`DELETE /api/adshub/campaigns/${id}`)).status).toBe(409)
  // The same creatives run in an older campaign, whose orders stay there.
  expect((await read('campaigns')).items[0].items).toMatchObject([{ orders: 0 }, { orders: 0 }])
})

test('the package holds the creatives by their numbers', async () => {
  const payload = { email: 'owner@demo.test', password: 'kordyx-demo' }
  const session = (await app.inject({ method: 'POST', url: '/api/auth/login', payload })).json()
  const headers = { authorization: `Bearer ${session.token ?? session.access_token}` }
  const files = unzipSync((await app.inject({ url: '/api/adshub/campaigns/1/export.zip', headers })).rawPayload)
  expect(Object.keys(files).sort()).toEqual(['01.mp4', '02.jpg', '03.jpg', '04.jpg', 'instruction.txt', 'texts.txt'])
}, 30_000)

test('hidden figures are in no answer, and ads are judged by them all the same', async () => {
  addMember('marketer', { sections: ['ads'], actions: [], hidden_fields: ['cogs', 'revenue'] })
  const ask = askAs('marketer')
  const addresses = ['overview', 'results', 'campaigns', 'products']
  const answers = await Promise.all(addresses.map((address) => ask(`GET /api/adshub/${address}`)))
  answers.push(await ask('POST /api/adshub/calc', { project_id: 1 }))
  for (const { status, text } of answers) {
    expect(status).toBe(200)
    expect(text).not.toMatch(/"(cost|cost_uah|margin_\w+|max_cpa_\w+|profit\w*|target\w*|revenue\w*|roas)":-?\d/)
  }
  const verdictsIn = ({ body }: { body: { items: { items: { verdict: object }[] }[] } }) =>
    body.items.flatMap(({ items }) => items.map(({ verdict }) => verdict))
  expect(verdictsIn(await ask('GET /api/adshub/campaigns'))).toEqual(
    verdictsIn(await owner('GET /api/adshub/campaigns')),
  )
  expect((await askAs('demo')('GET /api/adshub/overview')).status).toBe(403)
})

test("the owner's typed cost outlasts a save by a member who may not see it", async () => {
  addMember('assistant', { sections: ['ads'], actions: [], hidden_fields: ['cogs'] })
  const { id } = (await owner('POST /api/adshub/campaigns', { ...DRAFT, calc: { cost_uah: '123,5' } })).body
  expect((await askAs('assistant')(`PUT /api/adshub/campaigns/${id}`, DRAFT)).status).toBe(200)
  expect((await read('campaigns')).items[0].calc.cost_uah).toBe(123.5)
})

test('jobs run one by one, add their creatives once and keep to the limit', async () => {
  const count = async () => (await read('creatives')).items.length
  const before = await count()
  const order = { project_id: 1, voice: 'anna', template: 'kit', styles: [] }
  await owner('POST /api/adshub/creatives/motion', order)
  expect((await read('creatives/jobs')).items).toMatchObject([
    { queue_pos: 2 },
    { queue_pos: 1 },
    { status: 'running' },
  ])
  expect((await owner('POST /api/adshub/creatives/motion', order)).status).toBe(429)
  const later = vi.spyOn(clock, 'now').mockReturnValue(new Date(clock.now().getTime() + 600_000))
  expect([await count(), await count()]).toEqual([before + 3, before + 3])
  later.mockRestore()
})

test('a picture shows the photo of goods that came from an AI card or a price list', async () => {
  const source =
    'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  const { url } = (await owner('POST /api/listing/drafts/photo', { source })).body
  const draw = (image: string) =>
    inStore((store) => {
      const creative = store.creative.all().find(({ recipe }) => recipe)
      if (!creative?.recipe) throw new Error('The demo has no picture')
      return creativeFile(store, { ...creative, recipe: { ...creative.recipe, image } }, 0.1).read()
    })
  const bare = await draw('')
  for (const address of [url, '/api/listing/pictures/thermos-150.svg']) expect(await draw(address)).not.toEqual(bare)
})

test('an article is advertised once, whichever ФОП is chosen, with the photos and the brand that any card knows', async () => {
  inStore(({ listing }) => {
    const other = listing.where('sku', 'HUB-7').find(({ marketplace }) => marketplace === 'rozetka')
    if (other) listing.put({ ...other, images: ['/files/side.webp'], brand: 'Voltra' })
  })
  const ofSecond = { 'x-active-shop-id': '2' }
  const find = async (headers = {}) =>
    (await owner('GET /api/adshub/products?q=HUB-7', undefined, headers)).body.items[0]
  const row = await find()
  expect(await find(ofSecond)).toEqual(row)
  const asked = { product_marketplace: row.marketplace, product_id: row.id }
  const { body: project } = await owner('POST /api/ads/projects', asked, ofSecond)
  expect((await owner('POST /api/ads/projects', asked)).body.id).toBe(project.id)
  const { body: landing } = await owner(`GET /api/ads/projects/${project.id}/landing`)
  expect(landing.draft_config.photos).toContain('/files/side.webp')
  expect((await owner(`GET ${landing.preview_url}`)).text).toContain('Voltra')
})
