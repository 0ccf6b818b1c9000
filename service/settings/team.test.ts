/*
 * Checks what a team member may do, and how soon that ends when the owner changes or deletes them.
 * Most tests add a member with addAndSignIn and then go on using the token of that one sign-in
 * while the owner changes things behind it. All tests share one service, so every member has an
 * email of their own. The order of the tests matters at the end: the last two delete shops 2 and
 * 3, and the members of earlier tests are kept to shop 2.
 */
import { expect, test } from 'vitest'
import { ordersToSend, startTestService } from '../testService'

const { askAs, askAsStranger } = startTestService()
const owner = askAs('owner')
/**
 * The usual rights, kept to shop 2. Tests spread this object and replace just the part they are
 * about.
 */
const CASHIER = { sections: ['pos', 'orders'], actions: ['receipts'], shops: [2] }

/**
 * Creates the member as the owner, signs in as them, and returns their id for the owner's requests
 * with an ask that sends their token.
 */
async function addAndSignIn(email: string, permissions: object = CASHIER) {
  const { body: member } = await owner('POST /api/team', { email, password: 'secret', permissions })
  const { body } = await askAsStranger('POST /api/auth/login', { email, password: 'secret' })
  const ask = (address: string, sent?: unknown) =>
    askAsStranger(address, sent, { authorization: `Bearer ${body.token}` })
  return { id: member.id, ask }
}

test('changed rights bind at the next request; a new password and deletion sign out', async () => {
  const first = await addAndSignIn('first@shop.test')
  expect((await first.ask('GET /api/orders/list')).status).toBe(200)
  await owner(`PATCH /api/team/${first.id}`, { permissions: { ...CASHIER, sections: ['pos'] } })
  // The token is the same as in the 200 above, so the rights must be read afresh at each request.
  // 403 means signed in without the right; the 401 further down means the session itself is gone.
  expect((await first.ask('GET /api/orders/list')).status).toBe(403)
  await owner(`PATCH /api/team/${first.id}`, { password: 'another' })
  expect((await first.ask('GET /api/auth/me')).status).toBe(401)

  const second = await addAndSignIn('second@shop.test')
  await owner(`DELETE /api/team/${second.id}`)
  expect((await second.ask('GET /api/auth/me')).status).toBe(401)
})

test("a cashier's receipt is in the log, and the next one is refused once the right is taken", async () => {
  // The order below is in shop 1, which CASHIER does not reach.
  const rights = { ...CASHIER, shops: [1] }
  const { id, ask } = await addAndSignIn('cashier@shop.test', rights)
  const order = await ordersToSend(owner).findOrder(({ shop_id }) => shop_id === 1)
  // Both calls go to the same order with the same token, so the right taken between them is all
  // that turns 200 into 403.
  const issue = () => ask(`POST /api/orders/${order.id}/fiscal-receipt`, {})
  expect((await issue()).status).toBe(200)
  await owner(`PATCH /api/team/${id}`, { permissions: { ...rights, actions: [] } })
  expect((await issue()).status).toBe(403)
  expect((await owner(`GET /api/action-log?actor_id=${id}`)).text).toContain('видано чек')
})

test('the phone of a member who is signed out gets no more pushes', async () => {
  const { id, ask } = await addAndSignIn('phone@shop.test')
  await ask('POST /api/push/devices', { token: 'members-phone' })
  // The device was added by the member, but it is the owner who counts it: the account's phones
  // are kept together.
  expect((await owner('GET /api/me/telegram')).body.push_devices).toBe(1)
  await owner(`PATCH /api/team/${id}`, { password: 'another' })
  expect((await owner('GET /api/me/telegram')).body.push_devices).toBe(0)
})

test.each([
  ['new', 'PATCH /api/team/4', { password: 'stolen' }, 404],
  ['owner', 'DELETE /api/team/1', undefined, 404],
  ['owner', 'PATCH /api/team/4', { permissions: { ...CASHIER, actions: ['owner'] } }, 422],
  ['owner', 'PATCH /api/team/4', { permissions: { ...CASHIER, shops: [99] } }, 422],
  ['owner', 'POST /api/team', { email: 'NEW@demo.test', password: 'secret', permissions: CASHIER }, 409],
])('%s is refused %s', async (who, address, body, status) => {
  expect((await askAs(who)(address, body)).status).toBe(status)
})

test('the log tells a member nothing of a closed ФОП', async () => {
  // An order of shop 1, while the reader added below is kept to shop 2.
  const order = await ordersToSend(owner).findOrder(({ shop_id }) => shop_id === 1)
  await owner(`POST /api/orders/${order.id}/mark-paid`, { paid: true })
  const { ask } = await addAndSignIn('reader@shop.test')
  const line = `№${order.local_no}: позначено оплаченим`
  // The owner's view comes first: it proves that the line was written, so its absence for the
  // member means it was held back.
  expect((await owner('GET /api/action-log')).text).toContain(line)
  expect((await ask('GET /api/action-log')).text).not.toContain(line)
})

test('a member who is kept to one ФОП may work with the next one they add, and takes nothing from a closed one', async () => {
  const { ask } = await addAndSignIn('settings@shop.test', { ...CASHIER, actions: ['settings'] })
  // Shop 1 is closed to this member, so a new shop may not take its ФОП details from there.
  expect((await ask('POST /api/shops', { name: 'Другий кабінет', same_fop_as: 1 })).status).toBe(400)
  const { id } = (await ask('POST /api/shops', { name: 'Новий' })).body.shop
  expect((await ask(`PATCH /api/shops/${id}`, { vat_payer: true })).status).toBe(200)
  // toMatchObject compares the length of an array too, so the member sees shop 2 and the new shop
  // and nothing else.
  expect((await ask('GET /api/shops')).body.shops).toMatchObject([{ id: 2 }, { id, name: 'Новий' }])
})

test('deleting the only ФОП of a member opens no other', async () => {
  const { id, ask } = await addAndSignIn('kept@shop.test')
  expect((await owner('DELETE /api/shops/2')).status).toBe(200)
  // Saving the same rights passes although shop 2 is gone, because the member already had it.
  expect((await owner(`PATCH /api/team/${id}`, { permissions: CASHIER })).status).toBe(200)
  // The list of allowed shops still holds the deleted id. Were it emptied, it would mean all
  // shops, and orders would appear here.
  expect((await ask('GET /api/orders/list?marketplace=all&period=all')).body.items).toEqual([])
})

test('the log has what production moved, the discount of a sale, where buyers pay to, and a deleted ФОП', async () => {
  const { sku } = (await owner('GET /api/master-stock?page_size=1')).body.items[0]
  const fields = { code: 'LOG', name: 'Нитка', unit: 'кг', reorder_point: 0, shelf_life_days: 0 }
  // The 5 kg become 4 when the production order uses 1, and 3 after the adjustment of -1; this is
  // the '4 → 3 кг' expected below.
  const { body: material } = await owner('POST /api/production/materials', { ...fields, qty: 5, avg_cost: 10 })
  const { body: order } = await owner('POST /api/production/orders', { finished_sku: sku, qty: 3 })
  const consumption = [{ material_id: material.id, qty: 1 }]
  await owner(`POST /api/production/orders/${order.id}/complete`, { consumption })
  await owner(`POST /api/production/materials/${material.id}/adjust`, { source: 'adjust', delta: -1 })
  await owner('POST /api/manual/orders', {
    items: [{ sku, qty: 1, price: 100 }],
    discount: 40,
    instant: true,
    pos: true,
  })
  // Clearing the account number is a change as well, and the log has to name the empty value in
  // words: '→ немає'.
  await owner('PATCH /api/shops/1', { iban: '' })
  await owner('DELETE /api/shops/3')
  const { text } = await owner('GET /api/action-log')
  for (const line of [`${sku}: вироблено 3 шт`, 'Сировина LOG: 4 → 3 кг', 'знижка', '→ немає', 'Prom 2: видалено'])
    expect(text).toContain(line)
})
