import { expect, test } from 'vitest'
import { type Holder, hiddenFieldsOf } from '@/core/access'
import { sendPush } from '../automations/alerts'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { DAY } from '../core/days'
import { commonOf, storeOf } from '../core/facts'
import { findCode } from '../core/publicCodes'
import { startTestService } from '../testService'

const { records, askAs, askAsStranger, addMember } = startTestService()
const devicesOf = async (name: string) => (await askAs(name)('GET /api/push/status')).body.devices

test('a phone belongs to its last user alone', async () => {
  for (const name of ['owner', 'packer', 'demo']) await askAs(name)('POST /api/push/devices', { token: 'shared' })
  await askAs('owner')('DELETE /api/push/devices', { token: 'shared' })
  expect([await devicesOf('owner'), await devicesOf('packer'), await devicesOf('demo')]).toEqual([0, 0, 1])
  await askAs('demo')('DELETE /api/push/devices', { token: 'shared' })
  expect(await devicesOf('demo')).toBe(0)
})

test('a push reaches those who may see its section and ФОП, without sums that are hidden from them', async () => {
  addMember('here', { sections: ['orders'], actions: [], hidden_fields: ['revenue'] })
  addMember('elsewhere', { sections: ['orders'], actions: [], shops: [2] })
  addMember('chatter', { sections: ['chats'], actions: [] })
  for (const name of ['owner', 'here', 'elsewhere', 'chatter'])
    await askAs(name)('POST /api/push/devices', { token: name })
  const at = clock.now().toISOString()
  const letters = records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const pushes = () => commonOf(open).letter.where('kind', 'push')
    // Other news is told at once as well.
    const known = pushes().length
    const text = (user: Holder) => (hiddenFieldsOf(user).has('revenue') ? 'тихо' : 'сума')
    sendPush(store, { rights: ['orders'], text, shop_id: 1, opens: { type: 'order', order_id: 7 } }, at)
    sendPush(store, { rights: ['overview'], text: 'підсумок дня' }, at)
    return pushes().slice(known)
  })
  expect(letters.map(({ to, text }) => `${to.split('@')[0]}${text.replace(/^\[.*?]/, '')}`)).toEqual([
    'owner сума {"type":"order","order_id":7,"shop_id":1}',
    'here тихо {"type":"order","order_id":7,"shop_id":1}',
    'owner підсумок дня',
  ])
})

test.each<[string, (ask: ReturnType<typeof askAs>) => Promise<unknown>]>([
  [
    'was taken off the list of devices',
    async (ask) => {
      const { sessions } = (await ask('GET /api/me/sessions')).body
      await ask(`DELETE /api/me/sessions/${sessions[0].id}`)
    },
  ],
  [
    'had the old password',
    (ask) => ask('POST /api/auth/change-password', { current_password: 'kordyx-demo', new_password: 'another' }),
  ],
])('a phone that %s gets no more pushes', async (_, signOutOthers) => {
  const [phone, desk] = [askAs('packer'), askAs('packer')]
  await phone('POST /api/push/devices', { token: 'lost-phone' })
  expect(await devicesOf('packer')).toBe(1)
  await signOutOthers(desk)
  expect(await devicesOf('packer')).toBe(0)
})

test('a test push tells whether the phone has taken it', async () => {
  const ask = askAs('manager')
  await ask('POST /api/push/devices', { token: 'refused-phone' })
  expect((await ask('POST /api/push/test', {})).body.ok).toBe(false)
  await ask('POST /api/push/devices', { token: 'good-phone' })
  expect((await ask('POST /api/push/test', {})).body.ok).toBe(true)
})

test("the widget's token can be revoked without a session, and an acting operator gets none", async () => {
  const { token } = (await askAs('owner')('POST /api/widget/token', {})).body
  const found = () => records.change((open) => findCode(commonOf(open), 'widget', token))
  expect(found()).toMatchObject({ target: DEMO_ACCOUNTS.owner })
  await askAsStranger('POST /api/widget/token/revoke', { token })
  expect(found()).toBeUndefined()
  expect((await askAs('owner', DEMO_ACCOUNTS.operator)('POST /api/widget/token', {})).status).toBe(403)
})

test('a phone that signs in after days without one gets no messages of those days', async () => {
  const ask = askAs('demo')
  const said = () => records.change((open) => commonOf(open).letter.where('kind', 'push').length)
  const join = async () => {
    await ask('POST /api/push/devices', { token: 'weekend' })
    await ask('GET /api/push/status')
  }
  await join()
  await ask('DELETE /api/push/devices', { token: 'weekend' })
  const before = said()
  clock.setAhead(clock.ahead() + 3 * DAY)
  await join()
  expect(said()).toBe(before)
  clock.setAhead(clock.ahead() + DAY)
  await ask('GET /api/push/status')
  expect(said()).toBeGreaterThan(before)
})
