import { expect, test } from 'vitest'
import { MEMBER_SECTIONS } from '@/core/access'
import type { MemberPermissions } from '@/core/session'
import { receiveChatMessage } from '../conversations/chatFacts'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, kyivDay, kyivHour } from '../core/days'
import { commonOf } from '../core/facts'
import { arriveOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'

const { records, askAs, askAsStranger, addMember, inStore } = startTestService()
const owner = askAs('owner')
const said = (to: string) =>
  records.change((open) =>
    commonOf(open)
      .letter.where('to', to)
      .map(({ text }) => text),
  )
const chats = async () => (await owner('GET /api/me/telegram')).body.connected
const linkOf = async (name: string) => new URL((await askAs(name)('POST /api/me/telegram/link')).body.url).pathname

/** Gives the chat's id. */
async function join(name: string): Promise<string> {
  expect((await askAsStranger(`POST ${await linkOf(name)}`, { name })).status).toBe(200)
  return (await chats()).at(-1).id
}
const arrive = (shop_id: number) =>
  inStore((store, at) => {
    const lines = [{ name: 'Чашка', price: 1000, quantity: 1, noted_cost: 400 }]
    const buyer = { client_first_name: 'Олена', client_last_name: 'Ткач', phone: '+380671112233' }
    const sent = { delivery_provider: 'Нова Пошта', delivery_address: 'Київ, відділення №2' }
    arriveOrder(store, { marketplace: 'prom', shop_id, status: 'received', ...buyer, ...sent, lines }, at)
  })

const EVERYTHING: MemberPermissions = { sections: [...MEMBER_SECTIONS], actions: ['settings'], hidden_fields: [] }
const NEWS = {
  'order of 1': '[ФОП Ковальчук О. В.] Нове замовлення',
  'order of 2': '[ФОП Гнатюк А. М.] Нове замовлення',
  'its sum': '1 000 грн',
  'buyer of 1': 'пише (',
  'day of 1': '[ФОП Ковальчук О. В.] Підсумок дня',
  'day of 2': '[ФОП Гнатюк А. М.] Підсумок дня',
  revenue: 'виручка',
  profit: 'прибуток',
  stock: 'Що закінчується',
}
const ALL = Object.keys(NEWS)

test('each chat and phone hears what its person may see, and nothing once they have left', async () => {
  const people: [name: string, rights: MemberPermissions | null, hears: string[]][] = [
    ['owner', null, ALL],
    ['everything', EVERYTHING, ALL],
    ['kept', { ...EVERYTHING, shops: [2] }, ['order of 2', 'its sum', 'day of 2', 'revenue', 'profit', 'stock']],
    ['sumless', { ...EVERYTHING, hidden_fields: ['revenue', 'profit'] }, ALL.filter((one) => !/sum|re|prof/.test(one))],
    ['packer2', { ...EVERYTHING, sections: ['orders', 'stock'] }, ['order of 1', 'order of 2', 'its sum', 'stock']],
    ['removed', EVERYTHING, []],
  ]
  clock.setAhead(Date.parse(kyivHour(addDays(kyivDay(clock.now()), 1), 12)) - Date.now())
  const joined: [string, string, string[]][] = []
  for (const [name, rights, hears] of people) {
    const member = rights && addMember(name, rights)
    const chat = await join(name)
    await askAs(name)('POST /api/push/devices', { token: name })
    const late = await linkOf(name)
    if (name === 'removed') {
      await owner(`DELETE /api/team/${member?.id}`)
      expect((await askAsStranger(`POST ${late}`, {})).status).toBe(404)
    }
    joined.push([chat, `${name}@demo.test (ios)`, hears])
  }
  const [first] = joined.map(([chat]) => chat)
  arrive(1)
  arrive(2)
  inStore((store, at) => {
    const thread = store.chatThread.all().find(({ shop_id }) => shop_id === 1)
    receiveChatMessage(store, thread?.id ?? 0, { text: 'Добрий день!' }, at)
  })
  for (const hours of [9, 13]) {
    clock.setAhead(clock.ahead() + hours * 3_600_000)
    await owner('GET /api/me/telegram')
  }
  expect(said(first ?? '')).not.toEqual([])
  for (const [chat, phone, hears] of joined)
    for (const to of [chat, phone]) {
      const all = said(to).join('\n').replaceAll('\u00a0', ' ')
      expect([to, ALL.filter((one) => all.includes(NEWS[one as keyof typeof NEWS]))]).toEqual([to, hears])
    }
})

test('a chat from before it was kept whose they are hears all, is told once, and the owner says whose it is', async () => {
  inStore((store) => store.alertSettings.put({ id: 1, chat_ids: ['51112223'], prefs: {}, told_until: null }))
  const asked = async (name: string) => {
    const { body } = await askAs(name)('GET /api/onboarding/alerts')
    return JSON.stringify(body).includes('settings:notify')
  }
  expect([await asked('owner'), await asked('everything')]).toEqual([true, false])
  expect(said('51112223')).toEqual([expect.stringContaining('чий це чат')])
  arrive(1)
  expect(said('51112223')).toHaveLength(2)
  const { id } = addMember('other', { ...EVERYTHING, shops: [2] })
  const give = (user: number) => owner('PATCH /api/me/telegram/chats/51112223', { user })
  expect((await give(DEMO_ACCOUNTS.new)).status).toBe(404)
  expect((await askAs('other')('PATCH /api/me/telegram/chats/51112223', { user: id })).status).toBe(403)
  await give(id)
  expect([await asked('owner'), await chats()]).toEqual([false, [{ id: '51112223', name: '', user: id }]])
  arrive(1)
  expect(said('51112223')).toHaveLength(2)
  // A list that is sent whole leaves each chat its person.
  await owner('PATCH /api/me/telegram', { telegram_chat_id: '51112223, 777' })
  expect((await chats()).map(({ user }: { user: number }) => user)).toEqual([id, DEMO_ACCOUNTS.owner])
})
