import { expect, test, vi } from 'vitest'
import { DEFAULT_ACTIONS, MEMBER_SECTIONS } from '@/core/access'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { commonOf, storeOf } from '../core/facts'
import { ROUTES } from '../modules'
import { ordersToSend, startTestService } from '../testService'

const { records, askAs, askAsStranger, addMember } = startTestService()
const owner = askAs('owner')

test('no route of the console answers an owner, a member or an acting operator', async () => {
  const own = ROUTES.filter(({ url }) => url.includes('/admin/'))
  expect(own.length).toBeGreaterThan(30)
  const callers = [owner, askAs('manager'), askAs('later', DEMO_ACCOUNTS.operator)]
  for (const { method, url } of own)
    for (const ask of callers) expect((await ask(`${method} ${url.replace(/:\w+/g, '1')}`)).status, url).toBe(403)
})

test('an endless e-mail is refused before any pattern sees it', async () => {
  const email = `a@${'a.'.repeat(50_000)}@`
  const answer = await askAsStranger('POST /api/auth/signup', { email, password: 'long enough' })
  expect(answer).toMatchObject({ status: 422, body: { detail: [{ loc: ['body', 'email'] }] } })
})

test('a member who is kept to one ФОП neither sees nor changes what belongs to another', async () => {
  addMember('second', { sections: ['orders'], actions: ['settings'], shops: [2] })
  const member = askAs('second')
  const { body: rule } = await owner('POST /api/order-fop-rules', { marketplace: 'prom', shop_id: 1 })
  expect((await member(`POST /api/order-fop-rules/${rule.id}/up`)).status).toBe(404)
  expect((await member(`DELETE /api/order-fop-rules/${rule.id}`)).status).toBe(404)
  expect((await member('GET /api/order-fop-rules')).body.items).not.toContainEqual(rule)
  expect((await owner(`DELETE /api/order-fop-rules/${rule.id}`)).status).toBe(200)

  const shopsOfCards = async (ask: typeof owner) => {
    const { body } = await ask(`GET /api/sku-links/cards?q=${encodeURIComponent('а')}`)
    return body.items.map(({ shop_id }: { shop_id: number }) => shop_id)
  }
  expect(await shopsOfCards(owner)).toContain(1)
  expect(await shopsOfCards(member)).not.toContain(1)
})

/** The stock is shared by all ФОПи, and with it how fast and how well its goods sell. */
const OF_SHARED_STOCK =
  /^\/api\/(master-stock|stock\/low|export\/stock|onboarding\/tips|adshub\/products|products\/(decision|ai_insights))$/

test('no figure of a member who is kept to one ФОП hangs on the orders of another', async () => {
  const actions = [...DEFAULT_ACTIONS, 'settings', 'finance']
  addMember('one-shop', { sections: [...MEMBER_SECTIONS], actions, bank: true, shops: [2] })
  const member = askAs('one-shop')
  // A workbook tells when it was made.
  const urls = ROUTES.filter(({ method, url, isPublic }) => method === 'GET' && !isPublic && !url.endsWith('.xlsx'))
    .map(({ url }) => url)
    .filter((url) => url.startsWith('/api/') && !url.includes(':') && !OF_SHARED_STOCK.test(url))
  // A buyer of both.
  const ofBuyer = records.change((open) => {
    const orders = storeOf(open, DEMO_ACCOUNTS.owner).order.all()
    const elsewhere = new Map(orders.flatMap((one) => (one.shop_id === 2 ? [] : [[one.phone, one.id]])))
    return orders.findLast((one) => one.shop_id === 2 && elsewhere.has(one.phone)) ?? expect.fail('nobody buys at both')
  })
  const { body: known } = await member(`GET /api/customers?q=${encodeURIComponent(ofBuyer.phone)}`)
  const buyer = `/api/customers/${known.items[0].id}`
  urls.push(`/api/orders/${ofBuyer.id}`, buyer, `${buyer}/timeline`)
  const answers = async () => {
    const found: Record<string, string> = {}
    for (const url of urls) {
      found[url] = (await member(`GET ${url}?period=all&from=2026-01-01&to=2026-12-31`)).text
    }
    return found
  }
  const change = (work: (store: ReturnType<typeof storeOf>) => void) =>
    records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.owner)))

  const still = vi.spyOn(clock, 'now').mockReturnValue(clock.now())
  records.mark()
  // Shared expenses are divided by the turnover of all.
  change(({ expense }) => expense.all().forEach(({ id }) => void expense.remove(id)))
  // A balance takes its time to come; then nothing may hang on how long the answers take.
  vi.useFakeTimers({ toFake: ['Date'] })
  await answers()
  vi.setSystemTime(Date.now() + 30_000)
  const before = await answers()
  change(({ order }) => {
    for (const { id, shop_id, fulfill_shop_id } of order.all())
      if (shop_id !== 2 && fulfill_shop_id !== 2) order.remove(id)
  })
  const after = await answers()
  vi.useRealTimers()
  records.rewind()
  still.mockRestore()
  expect(urls.filter((url) => after[url] !== before[url])).toEqual([])
  expect(before['/api/finance/pnl']).toContain('"revenue"')
})

test.each<[string, object?]>([
  ['PUT /api/me/ui-prefs', { analytics_since: '2026-12-15' }],
  ['PUT /api/me/ui-prefs', { order_numbers: true }],
  ['POST /api/notify/prefs', { notify_new_orders: false }],
  ['POST /api/knowledge-base', { title: 'Гарантія', content: 'Немає' }],
  ['PATCH /api/knowledge-base/1', { enabled: false }],
  ['DELETE /api/knowledge-base/1'],
  ['POST /api/order-fop-rules', { marketplace: 'prom', shop_id: 2 }],
  ['DELETE /api/order-fop-rules/1'],
])('what the whole account lives by needs the right to change settings: %s', async (address, change) => {
  const refused = await askAs('packer')(address, change)
  expect([refused.status, refused.body.detail]).toEqual([403, 'Немає права: змінювати налаштування'])
  expect((await owner(address, change)).status).toBe(200)
})

test('an order is marked as paid only by those who may change its status', async () => {
  const { id } = await ordersToSend(owner).findOrder(({ payment_status }) => payment_status !== 'paid')
  for (const mark of [{ source: 'manual' }, { unset: true }]) {
    const refused = await askAs('packer')(`POST /api/orders/${id}/mark-paid`, mark)
    expect([refused.status, refused.body.detail]).toEqual([403, 'Немає права: змінювати статус замовлення'])
  }
})

test('only those who may change settings make the permanent payment link of a shop', async () => {
  expect((await askAs('packer')('POST /api/shops/1/pay-template')).status).toBe(403)
})

test.each([
  ['POST /api/auth/2fa/setup-init', {}],
  ['POST /api/auth/2fa/verify', { code: '123456' }],
  ['POST /api/auth/change-password', { new_password: 'mine from now on' }],
])('an operator who acts as somebody is refused %s', async (address, body) => {
  expect((await askAs('new', DEMO_ACCOUNTS.operator)(address, body)).status).toBe(403)
})

test('a rule is tried on no order for a member who may open none', async () => {
  const rule = { name: 'Проба', event: 'new', enabled: false, conditions: {}, delay: 'now' }
  const asked = { ...rule, actions: [{ type: 'telegram', text: '{імʼя}' }] }
  addMember('rules', { sections: ['automations'], actions: ['settings'] })
  expect((await askAs('rules')('POST /api/automations/preview', asked)).body.order).toBeUndefined()
  expect((await owner('POST /api/automations/preview', asked)).body.order).toBeDefined()
})

async function siteKey() {
  const { body } = await owner('POST /api/shops/1/api-key')
  return { 'x-api-key': body.api_key }
}
const siteOrder = (external_id: string, qty = 1) => ({ external_id, items: [{ name: 'Лампа', qty, price: 900 }] })

test('an order with a receipt of a prepayment cannot be deleted', async () => {
  const { body } = await askAsStranger('POST /api/external/orders', siteOrder('prepaid'), await siteKey())
  expect((await owner(`POST /api/orders/${body.order_id}/fiscal-prepayment`, { amount: 200 })).status).toBe(200)
  expect((await owner(`DELETE /api/manual/orders/${body.order_id}`)).status).toBe(409)
})

test('a site cannot order more than there are numbers', async () => {
  const answer = await askAsStranger('POST /api/external/orders', siteOrder('huge', 1e6), await siteKey())
  expect(answer).toMatchObject({ status: 400, body: { detail: [{ loc: ['body', 'items', 0, 'qty'] }] } })
})

test('the public codes of a blocked account open nothing', async () => {
  const { id } = await ordersToSend(owner).findOrder()
  const { body: link } = await owner('POST /api/pick-links', { orders: [{ id }] })
  const key = await siteKey()
  const statuses = async () => [
    (await askAsStranger(`GET /api${new URL(link.url).pathname}`)).status,
    (await askAsStranger('GET /api/external/ping', undefined, key)).status,
  ]
  expect(await statuses()).toEqual([200, 200])
  records.change((open) => {
    const { account } = commonOf(open)
    const blocked = account.get(DEMO_ACCOUNTS.owner)
    if (blocked) account.put({ ...blocked, access_blocked: 'admin_blocked' })
  })
  expect(await statuses()).toEqual([404, 401])
})
