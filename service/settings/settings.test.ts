/*
 * Drives the settings routes over HTTP and looks into the records where an answer does not show
 * enough. It covers order numbering, the chat preview, answers from the knowledge base, referrals
 * and avatars. One service is started for all the tests, so what one of them writes is still there
 * for the next. The numbering tests therefore work on separate demo accounts, 'owner', 'mode' and
 * 'new'.
 */
import { expect, test, vi } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { DAY, kyivDay } from '../core/days'
import { commonOf, storeOf } from '../core/facts'
import { arriveOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'

const { records, app, askAs, askAsStranger } = startTestService()
const owner = askAs('owner')

/**
 * Sorts the orders by date, then by id for equal dates, and expects 1, 2, 3 and on without a gap.
 * Orders with no number are dropped by the flatMap, so the minimum of more than 20 keeps an almost
 * empty list from passing.
 */
function expectNumbersToRise(account: number) {
  const numbers = records
    .change((open) => storeOf(open, account).order.all())
    .toSorted((one, other) => one.date_created.localeCompare(other.date_created) || one.id - other.id)
    .flatMap(({ local_no }) => local_no ?? [])
  expect(numbers.length).toBeGreaterThan(20)
  expect(numbers).toEqual(numbers.map((_, position) => position + 1))
}

test('numbers rise with the date, and once they are given their first day stays', async () => {
  await owner('PUT /api/me/ui-prefs', { order_numbers: false })
  expect((await owner('GET /api/orders/list')).body.items[0].local_no).toBeNull()
  // Two semicolons in a row are the empty number column: the export leaves the numbers out as the
  // list does.
  expect((await owner('GET /api/export/orders?days=7')).text).toMatch(/\n[\d-]+;\d+;;/)
  await owner('PUT /api/me/ui-prefs', { order_numbers: true })
  expect((await owner('GET /api/me/ui-prefs')).body.order_numbers).toBe(true)
  // The owner's orders already have numbers, so another first day would contradict them and is
  // refused.
  expect((await owner('PUT /api/me/ui-prefs', { order_numbers_since: '2020-01-01' })).status).toBe(409)
  expectNumbersToRise(DEMO_ACCOUNTS.owner)
})

test('an order that comes before the first day is chosen does not lock it, and one that comes in a pause is numbered', async () => {
  const seller = askAs('mode')
  const chooseDay = async (daysAgo: number) =>
    (await seller('PUT /api/me/ui-prefs', { order_numbers_since: kyivDay(clock.now().getTime() - daysAgo * DAY) }))
      .status
  const lines = [{ name: 'Чашка', price: 100, quantity: 1 }]
  // Puts an order straight into the records with a chosen age, and returns it as stored at that
  // moment.
  const arrive = (daysAgo: number) =>
    records.change((open) => {
      const at = new Date(clock.now().getTime() - daysAgo * DAY).toISOString()
      const order = { marketplace: 'prom', shop_id: 1, status: 'pending', lines }
      return arriveOrder(storeOf(open, DEMO_ACCOUNTS.mode), order, at)
    })
  arrive(10)
  await seller('PUT /api/me/ui-prefs', { order_numbers: true })
  // The order of ten days ago came before numbering was switched on and takes no number, so
  // today's gets 1.
  expect(arrive(0).local_no).toBe(1)
  await seller('PUT /api/me/ui-prefs', { order_numbers: false })
  const { id, local_no } = arrive(0)
  await seller('PUT /api/me/ui-prefs', { order_numbers: true })
  // The order from the pause shows null when it arrives, yet reads as 2 once numbering is on
  // again: the count went on meanwhile.
  expect([local_no, (await seller(`GET /api/orders/${id}`)).body.local_no]).toEqual([null, 2])
  // The array awaits its items in order, so 20 days is chosen first and accepted although numbers
  // 1 and 2 are out. That choice is what locks the day, and 30 gets 409.
  expect([await chooseDay(20), await chooseDay(30)]).toEqual([200, 409])
})

test('a first load, which brings the latest orders first, is numbered from the oldest', async () => {
  const seller = askAs('new')
  const start = clock.now().getTime()
  await seller('PUT /api/me/ui-prefs', { order_numbers: true, order_numbers_since: kyivDay(start - 30 * DAY) })
  await seller('POST /api/shops', { name: 'Крамниця', prom_api_token: 'a'.repeat(40) })
  // Each request sees the clock stopped at 20, 40 or 90 seconds after the same start, which lets
  // the load move on without real waiting. The spy is undone every time, so that the next one does
  // not wrap it.
  for (const seconds of [20, 40, 90]) {
    const later = vi.spyOn(clock, 'now').mockReturnValue(new Date(start + seconds * 1_000))
    await seller('GET /api/shops')
    later.mockRestore()
  }
  expectNumbersToRise(DEMO_ACCOUNTS.new)
})

test('the preview fills in the links, on an order that suits', async () => {
  const asked = {
    text: '{product_link}\n{review_link}\n{pay_link}',
    viber_statuses: ['new'],
    viber_payments: ['unpaid'],
  }
  const { body: site } = await owner('POST /api/shops/1/api-key')
  const { body: found } = await owner('GET /api/orders/list?marketplace=prom&period=all')
  // The sku comes from an order that is already there, so the item sent in below is one the shop
  // really sells.
  const sku = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.get(found.items[0].id)?.lines[0]?.sku)
  const customer = { name: 'Мельник Ігор', phone: '+380671112233' }
  const order = { external_id: 'latest', customer, items: [{ sku, name: 'Товар', qty: 1, price: 900 }] }
  await askAsStranger('POST /api/external/orders', order, { 'x-api-key': site.api_key })
  const { body } = await owner('POST /api/chat-templates/viber-preview', asked)
  // Three lines must come out, one for each placeholder, and the last must end in a pay address
  // with its own token.
  expect(body.text).toMatch(/^https:.+\nhttps:.+\nhttp.+\/pay\/\w+$/)
})

// The first two questions have an answer in the seeded entries, such as the one on gift wrapping.
// The third also speaks of a gift but asks for something else, so a shared word must not be
// enough; it gets 'Уточню' like the last two.
test.each([
  ['Коли відправите, якщо замовлю сьогодні?', 'до 15:00'],
  ['А подарунок запакуєте?', 'крафтову'],
  ['Шукаю подарунок мамі', 'Уточню'],
  ['Прийшов брак', 'Уточню'],
  ['Яка гарантія?', 'Уточню'],
])('the AI answers «%s» only from what the seller wrote', async (question, part) => {
  expect((await owner('POST /api/knowledge-base/test', { question })).body.answer).toContain(part)
})

test('a payout is taken off what can be withdrawn, and its card is kept sealed', async () => {
  const { stats, balance } = (await owner('GET /api/referral/me')).body
  const { available, pending, withdrawable } = balance
  // Holds only while nothing has been paid out, so it is checked before the payout.
  expect([available, available + pending]).toEqual([withdrawable, stats.earned])
  // Rounding down leaves less than 1 to withdraw, which is why the same request is refused the
  // second time.
  const payout = { amount: Math.floor(withdrawable), card: '4444333322221111' }
  expect((await askAs('manager')('POST /api/referral/payout', payout)).status).toBe(400)
  expect((await owner('POST /api/referral/payout', payout)).status).toBe(200)
  expect((await owner('POST /api/referral/payout', payout)).status).toBe(400)
  // The whole stored record is searched as text, so the card's first digits may not turn up in any
  // field.
  expect(JSON.stringify(records.change((open) => commonOf(open).referralPayout.all()))).not.toContain('4444')
})

test('sign-ups stay with a person who changes their code, and nobody else takes the old one', async () => {
  const member = askAs('manager')
  await member('POST /api/referral/code', { code: 'DMYTRO' })
  // The code is sent in small letters and still has to find DMYTRO.
  await askAsStranger('POST /api/auth/signup', { email: 'f@shop.test', password: 'long enough', ref_code: 'dmytro' })
  await member('POST /api/referral/code', { code: 'DIMA' })
  // The sign-up came under the old code and is still counted under DIMA; nothing is earned, as the
  // new seller has paid nothing.
  expect((await member('GET /api/referral/me')).body).toMatchObject({ code: 'DIMA', stats: { referred: 1, earned: 0 } })
  expect((await owner('POST /api/referral/code', { code: 'DMYTRO' })).status).toBe(409)
})

test('a drawing that may hold a script is no avatar', async () => {
  const { body } = await askAsStranger('POST /api/auth/login', { email: 'owner@demo.test', password: 'kordyx-demo' })
  const form = new FormData()
  // The name and the type both say PNG while the content is SVG, so the 415 has to come from
  // reading the content.
  form.set('file', new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'me.png', { type: 'image/png' }))
  // Response turns the form into a multipart body and makes the matching header. Both are read
  // from this one object because the boundary in the header must be the one in the body.
  const sent = new Response(form)
  const headers = { authorization: `Bearer ${body.token}`, 'content-type': sent.headers.get('content-type') ?? '' }
  const answer = await app.inject({ method: 'POST', url: '/api/profile/avatar', headers, payload: await sent.text() })
  expect(answer.statusCode).toBe(415)
})
