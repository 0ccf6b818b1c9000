import { expect, test } from 'vitest'
import type { AssistantAlert } from '@/assistant/advice'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { kyivDay } from '../core/days'
import { storeOf } from '../core/facts'
import { addCard } from '../stock/cardLinks'
import { startTestService } from '../testService'

const { askAs, addMember, records } = startTestService()
const [owner, packer, fresh] = [askAs('owner'), askAs('packer'), askAs('new')]
const alertsOf = async (ask: typeof owner): Promise<AssistantAlert[]> =>
  (await ask('GET /api/onboarding/alerts')).body.items
const answerTo = async (ask: typeof owner, question: string) =>
  (await ask('POST /api/onboarding/ask', { question })).body

test('only an owner who began without a shop is led, by answers, connections and skips', async () => {
  for (const ask of [owner, packer])
    expect((await ask('GET /api/onboarding/state')).body).toMatchObject({ eligible: false, current: null })
  const after = async (change: object) => (await fresh('POST /api/onboarding/state', change)).body.current
  expect(await after({ answer: { mode: 'setup' } })).toBe('intro')
  expect(await after({ answer: { has_shop: 'none' } })).toBe('connect')
  await fresh('POST /api/shops', { name: 'ФОП Бондар' })
  expect(await after({ seen: 'wow' })).toBe('rozetka')
  expect(await after({ skip: 'rozetka' })).toBe('np')
  expect(await after({ skip: 'np' })).toBe('payments')
})

test('a key of Nova Poshta without a sender is told of, though another ФОП has no key at all', async () => {
  await fresh('POST /api/shops', { name: 'ФОП без пошти' })
  const { id } = (
    await fresh('POST /api/shops', { name: 'ФОП з поштою', np_api_key: 'key-0123456789-0123456789-0123456789' })
  ).body.shop
  const { hints } = (await fresh('GET /api/me/setup-status')).body
  expect(hints).toContainEqual(expect.objectContaining({ id: 'no_np_sender', cta_action: `open_shop:${id}:np` }))
})

test.each([
  ['unconfirmed', 'status=waiting'],
  ['no_ttn', 'attention=no_ttn'],
  ['arrived', 'delivery_status=arrived'],
])('the alert %s counts what the list shows', async (id, filter) => {
  const { total } = (await owner(`GET /api/orders/list?marketplace=all&period=30d&${filter}`)).body
  expect((await alertsOf(owner)).find((alert) => alert.id === id)?.title.match(/\d+/)?.[0]).toBe(String(total))
})

test('a handled alert is gone for that person alone; closed sections raise none', async () => {
  await owner('POST /api/onboarding/alerts/checked', { id: 'no_ttn' })
  expect((await alertsOf(owner)).map(({ id }) => id)).not.toContain('no_ttn')
  expect((await alertsOf(askAs('manager'))).map(({ id }) => id)).toContain('no_ttn')
  // He may neither accept an order nor make its waybill.
  expect((await alertsOf(packer)).map(({ id }) => id)).toEqual(['refused', 'arrived'])
})

test('what was seen stays seen while another ФОП is chosen, and a press handles only what was shown', async () => {
  const manager = askAs('manager')
  const newOnes = async () => (await alertsOf(manager)).filter((alert) => alert.new).map(({ id }) => id)
  expect(await newOnes()).toEqual([])
  const inSecond = { 'x-active-shop-id': '2' }
  await manager('GET /api/onboarding/alerts', undefined, inSecond)
  await manager('POST /api/onboarding/alerts/seen', undefined, inSecond)
  expect(await newOnes()).toEqual([])

  await manager('GET /api/onboarding/alerts', undefined, inSecond)
  // The header changes before the next look: the press still means the second ФОП's orders.
  await manager('POST /api/onboarding/alerts/checked', { id: 'no_ttn' })
  expect((await alertsOf(manager)).map(({ id }) => id)).toContain('no_ttn')
})

test.each([
  ['Яка виручка й прибуток за тиждень проти попереднього тижня?', /за 7 днів[\s\S]*Прибуток: \d/, 'page:overview'],
  ['Який товар найприбутковіший за місяць?', /Найбільше прибутку/, 'page:overview'],
  ['Який товар приносить найбільше прибутку?', /Найбільше прибутку/, 'page:overview'],
  ['Що продається найкраще?', /Найбільше продажів/, 'page:overview'],
  ['Скільки я продав на Розетці за тиждень?', /за 7 днів на Розетка/, 'page:overview'],
  ['Скільки заробила Kasta?', /З .* виручки невідома комісія/, 'page:overview'],
  ['Скільки я заробив вчора?', /продажі вчора на всіх майданчиках/, 'page:overview'],
  ['Яка виручка на пром у листопаді?', /продажі минулого місяця на Prom /, 'page:overview'],
  ['Скільки я заробив цього року?', /продажі цього року на всіх/, 'page:overview'],
  ['Яка виручка торік?', /продажі за 2025 рік на всіх/, 'page:overview'],
  ['Скільки продали за 2026 рік?', /продажі за 2026 рік на всіх/, 'page:overview'],
  ['виручка за квартал', /продажі за 90 днів на всіх/, 'page:overview'],
  ['Скільки заробив Гнатюк?', /за 30 днів на всіх майданчиках \(ФОП Гнатюк А\. М\.\)/, 'page:overview'],
  ['Яка виручка позаминулого тижня?', /окремо не порахую/, 'page:overview'],
  ['Скільки продажів курток?', /окремо не порахую/, 'page:overview'],
  ['Що мені терміново докупити?', /Найтерміновіше/, 'page:stock'],
  ['Як виписати ТТН Нової Пошти прямо із замовлення?', /ТТН/, 'page:orders'],
  ['Як додати співробітника?', /співробітника/, 'settings:team'],
  ['Покличте людину', /подзвонить/, 'callback:other'],
  ['Що робити, якщо покупець не забрав посилку?', /повернувся/, 'page:orders'],
  ['Покупець не забрав посилку, що робити?', /повернувся/, 'page:orders'],
  ['Добрий день! Що мені зараз робити?', /^Потребує уваги/, 'chats:unread'],
  ['як додати товар', /«Додати товар»/, 'page:catalog'],
  ['як змінити ціну', /→ «Ціна на всіх майданчиках»/, 'page:stock'],
  ['де чати', /«Чати»/, 'page:chats'],
  ['Яка погода на Марсі?', /не знаю/, 'support'],
])('%s', async (question, text, go) => {
  const answer = await answerTo(owner, question)
  expect(answer.text).toMatch(text)
  expect(answer.actions[0].go).toBe(go)
})

test('whoever may not do something is told whose work it is, not where its button would be', async () => {
  addMember('clerk', { sections: ['orders'], actions: ['ttn'] })
  const member = askAs('clerk')
  expect((await answerTo(member, 'Як скасувати замовлення?')).text).toMatch(/^Скасовувати .* може власник/)
  expect((await answerTo(member, 'Як виписати ТТН?')).text).not.toMatch(/може власник/)
  expect((await answerTo(member, 'Як додати ФОП?')).text).toMatch(/^Змінювати налаштування може власник/)
  // Not the way to something else that she may open.
  expect((await answerTo(member, 'Як виставити рахунок?')).text).toMatch(/«Рахунки» вам не відкрито/)
  expect((await answerTo(member, 'Скільки замовлень без ТТН?')).text).toMatch(/\d+ замовлен\S+ без ТТН/)
})

test("the profit of a ФОП with a short name is told with the seller's own expenses taken off", async () => {
  await owner('PATCH /api/shops/2', { name: 'ФОП Лис І. В.' })
  const question = 'Скільки заробив ФОП Лис за 30 днів?'
  const plain = (await answerTo(owner, question)).text
  expect(plain).toMatch(/\(ФОП Лис І\. В\.\)/)
  const date = kyivDay(clock.now())
  await owner('POST /api/expenses', { category: 'rent', amount: 1_000, date, shop_id: 2 })
  expect((await answerTo(owner, question)).text).toMatch(/Після ваших витрат: /)
  await owner('PATCH /api/shops/2', { name: 'ФОП Гнатюк А. М.' })
})

test('who names other days alone asks the same of them', async () => {
  const talker = askAs('demo')
  expect((await answerTo(talker, 'А торік?')).text).toMatch(/продажі за 2025 рік на всіх/)
  await answerTo(talker, 'Скільки я продав на Розетці за тиждень?')
  expect((await answerTo(talker, 'а вчора?')).text).toMatch(/продажі вчора на Розетка/)
  expect((await answerTo(talker, 'А минулого місяця')).text).toMatch(/продажі минулого місяця на Розетка/)
  await answerTo(talker, 'Який товар найприбутковіший за місяць?')
  expect((await answerTo(talker, 'а за рік?')).text).toMatch(/Найбільше прибутку за рік/)
})

test('thanks are no question, and what nobody could look at is not said to be well', async () => {
  for (const thanks of ['Дякую!', 'Дякую вам велике'])
    expect((await answerTo(owner, thanks)).text).toMatch(/^Будь ласка/)
  addMember('caller', { sections: ['calls'] })
  expect((await answerTo(askAs('caller'), 'Перевір мій магазин')).text).toContain('для вас закрито')
})

test('a hidden figure is in no answer', async () => {
  addMember('viewer', { sections: ['overview'], hidden_fields: ['profit'] })
  expect((await answerTo(askAs('viewer'), 'Який прибуток?')).text).toContain('Прибуток: для вас закрито')
  for (const question of ['Який прибуток?', 'Який товар найприбутковіший?'])
    expect((await answerTo(packer, question)).text).not.toMatch(/\d/)
})

test('the state counts nothing of a closed section', async () => {
  addMember('talker', { sections: ['chats'] })
  expect((await askAs('talker')('GET /api/onboarding/state')).body.context).toMatchObject({ orders: 0, products: 0 })
  expect((await owner('GET /api/onboarding/state')).body.context.orders).toBeGreaterThan(0)
})

test('goods that another marketplace sells too are still the same goods', async () => {
  const count = async () => (await owner('GET /api/onboarding/state')).body.context.products as number
  const before = await count()
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const [card] = store.listing.where('marketplace', 'prom')
    if (card) addCard(store, { ...card, marketplace: 'kasta' }, clock.now().toISOString())
  })
  expect(await count()).toBe(before)
})

test('running discounts are extended once, only with the right; those that are over stay so', async () => {
  const task = { go: 'do:extend_discounts' }
  const endingGoods = async () =>
    new Set((await owner('GET /api/products/expired-discounts')).body.items.map(({ sku }: { sku: string }) => sku))
  const [tip] = (await owner('GET /api/onboarding/tips')).body.items
  expect(tip.title).toMatch(/: 3 товари$/)
  expect((await packer('POST /api/onboarding/act', task)).status).toBe(403)
  expect((await owner('POST /api/onboarding/act', task)).body.text).toMatch(/^Готово.* 3 товари\.$/)
  expect((await owner('POST /api/onboarding/act', task)).body.text).toMatch(/вже немає/)
  expect(await endingGoods()).toEqual(new Set(['PZL-UA']))
})

test("a member has a support thread of one's own, is named in it and answered in it", async () => {
  await packer('POST /api/support/send', { text: 'Не друкує' })
  const { messages } = (await packer('GET /api/support/messages')).body
  expect(messages).toMatchObject([{ text: 'Не друкує', actor: { name: 'Назар Гнатюк' } }])
  clock.setAhead(clock.ahead() + 5_000)
  expect((await packer('GET /api/support/unread')).body.unread).toBe(1)
  expect((await owner('GET /api/support/messages')).text).not.toContain('Не друкує')
})

test('the mascot names the keys that have ended, to whoever can renew them', async () => {
  const titles = async (name: string) =>
    (await alertsOf(askAs(name))).flatMap(({ id, title }) => (id === 'ended_keys' ? title : []))
  expect(await titles('owner')).toEqual(['NovaPay більше не приймає ключ'])
  expect(await titles('packer')).toEqual([])
})
