import { beforeEach, expect, test } from 'vitest'
import { isViberNumberChat } from '@/conversations/chat'
import type { AdminUserRecord } from '@/operator/adminUser'
import { assistantActionLabel } from '@/operator/mascot/mascotLabels'
import { createProject, productOfProject, removeProject } from '../ads/adFacts'
import { sendPush } from '../automations/alerts'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { commonOf, storeOf } from '../core/facts'
import { startTestService } from '../testService'

const { askAs, records, seedAgain } = startTestService()
const [operator, owner, manager, newcomer] = [askAs('operator'), askAs('owner'), askAs('manager'), askAs('new')]
const acting = askAs('later', DEMO_ACCOUNTS.operator)
records.mark()
beforeEach(() => records.rewind())

const rowOf = async (id: number): Promise<AdminUserRecord> =>
  (await operator('GET /api/admin/users')).body.users.find((user: AdminUserRecord) => user.id === id)

test('all demo accounts but the newcomers have been here', async () => {
  const { users } = (await operator('GET /api/admin/users')).body
  const unseen = users.filter(({ last_seen_at }: AdminUserRecord) => !last_seen_at)
  expect(unseen.map(({ id }: AdminUserRecord) => id).sort()).toEqual([DEMO_ACCOUNTS.new, DEMO_ACCOUNTS.later])
})

test('the operator reads in words what a seller has done with an alert or a tip', async () => {
  const [{ items: alerts }, { items: tips }] = await Promise.all(
    ['alerts', 'tips'].map(async (list) => (await owner(`GET /api/onboarding/${list}`)).body),
  )
  for (const { id } of [...alerts, ...tips])
    expect(assistantActionLabel(`checked_${id}`)).not.toBe(`позначив «Перевірено»: ${id}`)
})

test("the table's revenue is that of the owner's overview", async () => {
  const { revenue_30d } = await rowOf(DEMO_ACCOUNTS.owner)
  expect(revenue_30d).toBeGreaterThan(0)
  expect((await owner('GET /api/kpi?period=30d&marketplace=all')).text).toContain(`:${revenue_30d},`)
})

test("a member of a team has none of its owner's figures, neither in the table nor in the drawer", async () => {
  expect(await rowOf(DEMO_ACCOUNTS.packer)).toMatchObject({ shops_count: 0, revenue_30d: 0 })
  const { body } = await operator(`GET /api/admin/users/${DEMO_ACCOUNTS.packer}/billing-metrics`)
  expect(body.shops_count).toBe(0)
  expect(Object.values(body.business).filter(Boolean)).toEqual([])
})

test("acting leaves no trace, and uses up none of the mascot's words", async () => {
  const id = DEMO_ACCOUNTS.later
  await operator('POST /api/onboarding/admin/say', { user_id: id, text: 'Вітаю', mode: 'chat' })
  const [said] = (await acting('GET /api/onboarding/followups')).body.items
  await acting('POST /api/onboarding/followups/seen', { ids: [said.id] })
  const { users } = (await operator('GET /api/onboarding/admin/funnel')).body
  await acting('GET /api/onboarding/state')
  expect((await operator('GET /api/onboarding/admin/funnel')).body.users).toBe(users)
  await acting('POST /api/onboarding/ask', { question: 'Питання оператора' })
  expect((await operator(`GET /api/admin/users/${id}/billing-metrics`)).body.ai_usage.recent_questions).toEqual([])
  expect((await rowOf(id)).last_seen_at).toBeNull()
  expect((await askAs('later')('GET /api/onboarding/followups')).body.items).toMatchObject([{ kind: 'admin_chat' }])
  expect((await rowOf(id)).last_seen_at).not.toBeNull()
})

test("what support does for a seller stands in the log under support's name", async () => {
  await acting('POST /api/shops', { name: 'ФОП Тест' })
  await acting('POST /api/manual/products', { name_uk: 'Глечик' })
  const { items, actors } = (await askAs('later')('GET /api/action-log')).body
  expect(items[0].actor).toBe('Підтримка Kordyx')
  expect(actors).toMatchObject([{ name: 'Підтримка Kordyx', owner: false }])
})

test.each([
  ['an owner stops the team', DEMO_ACCOUNTS.owner, 403],
  ['a member stops nobody else', DEMO_ACCOUNTS.manager, 200],
])('blocking %s', async (_, id, ownerStatus) => {
  await operator(`POST /api/admin/users/${id}/block`, { note: 'Борг' })
  expect((await manager('GET /api/auth/me')).body.admin_block_note).toBe('Борг')
  expect([(await owner('GET /api/tasks')).status, (await manager('GET /api/tasks')).status]).toEqual([ownerStatus, 403])
})

test('who is to be called, and when: a customer of long standing too, and tomorrow only tomorrow', async () => {
  for (const day of ['зараз', 'сьогодні', 'завтра'])
    await owner('POST /api/auth/callback-request', { topic: `Зателефонувати мені · ${day}`, name: day, phone: '0671' })
  const visitor = { email: '', message: 'Передзвоніть' }
  await owner('POST /api/contact', { ...visitor, name: 'Олена', phone: '067 123 45 67' })
  const { callback, contact } = (await operator('GET /api/admin/signup-leads')).body
  const waits = (name: string) => {
    const { call_at, created_at } = callback.find((lead: { name: string }) => lead.name === name)
    return (Date.parse(call_at) - Date.parse(created_at)) / 3_600_000
  }
  expect(waits('зараз')).toBe(0)
  expect(waits('сьогодні')).toBeGreaterThan(0)
  expect(waits('завтра')).toBeGreaterThanOrEqual(9)
  // The owner's account has this phone, and is older.
  expect(contact.find((lead: { name: string }) => lead.name === 'Олена').user_id).toBeUndefined()
})

test('an operator is not blocked, deleted or acted for', async () => {
  for (const address of [
    'POST /api/admin/users/6/block',
    'POST /api/admin/users/6/impersonate',
    'DELETE /api/admin/users/6',
  ])
    expect((await operator(address, { note: 'x' })).status).toBe(400)
})

test('what an account has spent on AI stays spent when it is deleted', async () => {
  await operator('PUT /api/admin/balances/text', { topup_usd: 500, topup_at: '2020-01-01T00:00:00.000Z' })
  const left = async () => (await operator('GET /api/admin/balances')).body[0].remaining_usd
  const before = await left()
  expect(before).toBeLessThan(500)
  await operator('DELETE /api/admin/users/1')
  expect(await left()).toBe(before)
})

test('a deleted owner leaves no team, record, file or code', async () => {
  await operator('DELETE /api/admin/users/1')
  expect((await manager('GET /api/auth/me')).status).toBe(401)
  const left = records.change((open) => {
    const { publicCode, file, account } = commonOf(open)
    return [
      storeOf(open, 1).order.all(),
      publicCode.where('account', 1),
      file.where('account', 1),
      account.where('owner', 1),
    ]
  })
  expect(left.flat()).toEqual([])
})

test.each([
  ['blocked', `POST /api/admin/users/${DEMO_ACCOUNTS.manager}/block`],
  ['deleted', `DELETE /api/admin/users/${DEMO_ACCOUNTS.manager}`],
])('the phone of a %s member gets no more pushes', async (_, address) => {
  const push = () =>
    records.change((open) => sendPush(storeOf(open, 1), { rights: [], text: 'Нове' }, clock.now().toISOString()))
  await manager('POST /api/push/devices', { token: 'members-phone' })
  const before = push()
  await operator(address, { note: 'Борг' })
  expect(push()).toBe(before - 1)
})

test('a Viber number that is switched off sends nothing until it is activated', async () => {
  const thread = records.change((open) => storeOf(open, 1).chatThread.all().find(isViberNumberChat))
  const replyAfter = async (step: string) => {
    await operator(`POST /api/viber-number/admin/numbers/1-${thread?.shop_id}/${step}`)
    return (await owner(`POST /api/chats/${thread?.id}/reply`, { text: 'Вітаю' })).status
  }
  expect([await replyAfter('off'), await replyAfter('activate')]).toEqual([409, 200])
})

test("the README's owner comes back whole at the next start", async () => {
  const { orders_count, shops_count } = await rowOf(DEMO_ACCOUNTS.owner)
  await operator(`DELETE /api/admin/users/${DEMO_ACCOUNTS.owner}`)
  seedAgain()
  const again = await rowOf(DEMO_ACCOUNTS.owner)
  expect(again.shops_count).toBe(shops_count)
  expect(again.orders_count).toBeGreaterThan(orders_count * 0.9)
  expect(await rowOf(DEMO_ACCOUNTS.manager)).toMatchObject({ parent_user_id: DEMO_ACCOUNTS.owner })
}, 120_000)

test('a ban outlives its ad project', async () => {
  await operator('POST /api/admin/ads/projects/1-1/moderation', { verdict: 'prohibited', note: 'Підробка' })
  records.change((open) => {
    const store = storeOf(open, 1)
    const banned = store.adProject.get(1)
    const product = banned && productOfProject(store, banned, clock.now())
    if (!product) throw new Error('The demo has no ad project')
    removeProject(store, 1)
    const { id, overruled } = createProject(store, product, banned.created_at)
    expect([overruled?.reason, store.landing.get(id)?.disabled_by_admin]).toEqual(['Підробка', true])
  })
})

test('a payout is decided once', async () => {
  const [{ id, card }] = (await operator('GET /api/admin/referral/payouts')).body.payouts
  expect(card).toMatch(/^\d{16}$/)
  const decide = async (how: string) => (await operator(`POST /api/admin/referral/payouts/${id}/${how}`)).status
  expect([await decide('pay'), await decide('pay'), await decide('reject')]).toEqual([200, 200, 409])
})

test("a reply to a team member's account reaches the member, not the owner", async () => {
  const thread = `/api/admin/support/threads/${DEMO_ACCOUNTS.manager}/messages` as const
  expect((await operator(`GET ${thread}`)).body).toMatchObject({ messages: [], user: { email: 'manager@demo.test' } })
  await operator(`POST ${thread}`, { text: 'Лише для менеджера' })
  expect((await manager('GET /api/support/messages')).text).toContain('Лише для менеджера')
  expect((await owner('GET /api/support/messages')).text).not.toContain('Лише для менеджера')
})

test('a question without an answer leaves a draft that the seller never gets', async () => {
  await newcomer('POST /api/support/send', { text: 'Жирафи літають?' })
  const { draft } = (await operator('GET /api/admin/support/threads/2/messages')).body
  expect(draft.text).toContain('Ірина')
  expect((await newcomer('GET /api/support/messages')).text).not.toContain('Ірина')
  await operator('POST /api/admin/support/threads/2/messages', { text: 'Ні' })
  expect((await operator('GET /api/admin/support/threads/2/messages')).body.draft).toBeNull()
})
