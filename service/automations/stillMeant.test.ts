import { beforeEach, expect, test } from 'vitest'
import { examplesFor } from '@/automations/rules/examples'
import { aboutOrder, openThread, receiveChatMessage, writeToBuyer } from '../conversations/chatFacts'
import { sendSms } from '../conversations/sms'
import { clock } from '../core/clock'
import { addDays, kyivDay, kyivHour } from '../core/days'
import { commonBeside } from '../core/facts'
import { makeTask } from '../crm/taskFacts'
import { arriveOrder, deleteOrder, markLabelsPrinted, type NewOrder } from '../orders/orderFacts'
import { typeNumber } from '../orders/typedNumber'
import { receiveTransfer } from '../payments/incomingMoney'
import { setStock } from '../stock/stockFacts'
import { PROM_ORDER, startTestService } from '../testService'
import { tellByDay } from './dayNews'

const { askAs, inStore } = startTestService()
let ask = askAs('owner')
const pass = async (minutes: number) => {
  clock.setAhead(clock.ahead() + minutes * 60_000)
  await ask('GET /api/automations')
}
/** That hour of the next day. */
async function goTo(hour: number) {
  clock.setAhead(Date.parse(kyivHour(addDays(kyivDay(clock.now()), 1), hour)) - Date.now())
  ask = askAs('owner')
  await ask('GET /api/automations')
}
async function rule(fields: object) {
  const { status, text } = await ask('POST /api/automations', {
    name: '',
    enabled: true,
    conditions: {},
    delay: 'now',
    ...fields,
  })
  expect(status, text).toBe(200)
}
const arrive = (more: Partial<NewOrder> = {}) =>
  inStore((store, at) => arriveOrder(store, { ...PROM_ORDER, ...more }, at).id)
const orderOf = (id: number) => inStore((store) => store.order.get(id) ?? expect.fail())
const notesOf = (id: number) =>
  inStore((store) => store.automationRun.where('order', id).flatMap(({ steps }) => steps.map(({ note }) => note)))
const tasksOf = (id: number) =>
  inStore((store) => store.task.where('order', id).filter(({ completed_at }) => !completed_at)).map(
    ({ title }) => title,
  )
const told = (words: string) =>
  inStore((store) => commonBeside(store).letter.where('to', '777'))
    .map(({ text }) => text)
    .filter((text) => text.includes(words))

beforeEach(async () => {
  inStore((store) => {
    for (const { id } of store.automationRule.all()) store.automationRule.remove(id)
    for (const { id } of store.automationPreset.all()) store.automationPreset.remove(id)
    store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), sms_auto_ttn: false, auto_accept_new_orders: false })
  })
  await goTo(12)
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
})

test('what waits at a marketplace that is disconnected goes on once it is back, and the seller hears of that once', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 30 })
  // Nor is the seller told of each message to a buyer whom he has cut off himself.
  await rule({ event: 'new', delay: '1h', actions: [{ type: 'chat', text: 'Дякуємо за замовлення!' }] })
  const ids = [arrive({ phone: '+380671110001' }), arrive({ phone: '+380671110002' })]
  const secrets = inStore((store) => store.shop.get(1)?.secrets ?? expect.fail())
  const connect = (isOn: boolean) =>
    inStore((store) => {
      const { prom_api_token, prom_password, ...others } = secrets
      store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), secrets: isOn ? secrets : others })
    })
  connect(false)
  for (let hour = 0; hour < 30; hour++) await pass(60)
  expect(ids.map((id) => [orderOf(id).status, orderOf(id).ttn])).toEqual(ids.map(() => ['pending', '']))
  expect(told('Prom не підключено').filter((text) => text.includes('не спрацювало'))).toHaveLength(1)
  const sent = arrive({ marketplace: 'rozetka', status: 1, phone: '+380671110003' })
  const { rozetka_api_token: _, rozetka_password: _password, ...others } = secrets
  inStore((store) => store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), secrets: others }))
  await ask(`POST /api/orders/${sent}/np-auto`)
  await pass(60)
  expect([orderOf(sent).ttn !== '', orderOf(sent).status]).toEqual([true, 1])
  connect(true)
  await pass(60)
  expect(orderOf(sent).status).toBe(26)
  expect(ids.map((id) => [orderOf(id).status, orderOf(id).ttn !== ''])).toEqual(ids.map(() => ['received', true]))
})

test('whom the seller has asked to pay that evening gets no second request; a link that was never sent is none', async () => {
  await rule({
    event: 'new',
    delay: '1h',
    actions: [{ type: 'pay', amount: 'percent', value: 30, method: 'iban', text: '{посилання}' }],
  })
  const [asked, copied, offered] = [13, 14, 15].map((end) => arrive({ phone: `+3806711100${end}` }))
  const template = { label: 'Оплата', text: '{pay_link}', viber_on: true }
  const { id: template_id } = (await ask('POST /api/chat-templates', template)).body
  expect((await ask(`POST /api/orders/${copied}/viber-copied`, { template_id })).status).toBe(200)
  expect((await ask(`GET /api/orders/${offered}/viber-text`)).status).toBe(200)
  expect((await ask(`POST /api/orders/${asked}/send-requisites`)).status).toBe(200)
  await pass(61)
  expect([asked, copied, offered].map((id) => notesOf(id ?? 0).join())).toEqual([
    'Рахунок уже виставлено',
    'Рахунок уже виставлено',
    expect.stringContaining('надіслано в чат'),
  ])
})

test('the number of a waybill that was texted to the buyer is not texted once more', async () => {
  const id = arrive({ phone: '+380671110021' })
  inStore((store) => store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), sms_auto_ttn: true }))
  await goTo(21)
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
  inStore((store, at) =>
    sendSms(store, { shop_id: 1, phone: '+380671110021', order: id, text: `Ваша посилка ${ttn}` }, at),
  )
  await goTo(10)
  expect(inStore((store) => store.sms.where('order', id))).toHaveLength(1)
  expect(notesOf(id)).toContain('SMS з цим номером ТТН уже надіслано')
})

test('the number of a parcel is texted however long the provider was out, while it is news', async () => {
  const shop = inStore((store) => store.shop.get(1) ?? expect.fail())
  const key = shop.secrets.sms_api_token ?? expect.fail()
  inStore((store) => {
    store.shop.put({ ...shop, sms_auto_ttn: true })
    store.endedKey.put({ id: key })
  })
  const id = arrive({ phone: '+380671110022', status: 'received' })
  await ask(`POST /api/orders/${id}/np-auto`)
  for (let day = 0; day < 3; day++) await pass(24 * 60)
  inStore((store) => store.endedKey.remove(key))
  await pass(61)
  expect(inStore((store) => store.sms.where('order', id))).toHaveLength(1)
})

test('a parcel with two orders is told of once', async () => {
  await ask('PATCH /api/automations/standard/arrived_3d', { enabled: true })
  const buyer = { phone: '+380671110031', status: 'received', crm_note: 'uncollected' }
  const [one, other] = [arrive(buyer), arrive(buyer)]
  const { ttn } = (await ask(`POST /api/orders/${one}/np-auto`)).body
  inStore((store, at) => typeNumber(store, orderOf(other), { ttn, delivery_type: 'nova_poshta' }, at))
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  for (let day = 0; day < 5; day++) await pass(24 * 60)
  expect([one, other].flatMap(notesOf).filter((note) => note.includes('чекає у відділенні'))).toHaveLength(1)
})

test('a buyer is not written what he knows better by now', async () => {
  await ask('PATCH /api/automations/standard/buyer_ttn', { enabled: true })
  await ask('PATCH /api/automations/standard/arrived_3d', { enabled: true })
  inStore((store) => store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), sms_auto_ttn: true }))
  const id = arrive({ phone: '+380671110035', status: 'received', crm_note: 'uncollected' })
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
  await pass(9 * 60)
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  await goTo(10)
  expect(notesOf(id)).toContain('Посилка вже у відділенні, і покупець знає номер ТТН')
  inStore((store, at) => {
    const thread = openThread(store, aboutOrder(orderOf(id)), at)
    receiveChatMessage(store, thread.id, { text: 'Не зможу забрати, відправте назад' }, at)
  })
  for (let day = 0; day < 4; day++) await pass(24 * 60)
  expect(notesOf(id)).toContain('Покупець пише, що не забере посилку')
})

test.each([
  ['Чашка прийшла розбита!!! Що робити', 'Покупець писав уже після отримання', {}],
  ['У чашки тріщина', 'Покупець писав уже після отримання', { marketplace: 'telegram', order: null }],
  ['Дякую, все супер!', 'Написали покупцю: «Будемо вдячні за відгук»', {}],
])('who writes «%s» after he has got his goods: %s', async (text, note, where) => {
  await rule({ event: 'delivered', delay: '1h', actions: [{ type: 'chat', text: 'Будемо вдячні за відгук' }] })
  const id = arrive({ phone: '+380671110038', status: 'received' })
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  await pass(10)
  inStore((store, at) => {
    const thread = openThread(store, { ...aboutOrder(orderOf(id)), ...where }, at)
    receiveChatMessage(store, thread.id, { text }, at)
  })
  await pass(60)
  expect(notesOf(id)).toEqual([note])
})

test('who exchanges his goods gets no money back, and is thanked once', async () => {
  await rule({ event: 'delivered', actions: [{ type: 'chat', text: 'Дякуємо за покупку!' }] })
  const id = arrive({ phone: '+380671110034', status: 'received' })
  const send = async () => {
    const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
    inStore((store, at) => markLabelsPrinted(store, [ttn], at))
    await pass(10)
  }
  await send()
  await ask(`POST /api/orders/${id}/customer-return`, { ttn: '20451234567890', reason: 'Розмір' })
  await pass(10)
  expect(tasksOf(id)).toEqual([`Повернути гроші покупцю: замовлення #${orderOf(id).order_id}`])
  await ask(`DELETE /api/orders/${id}/ttn`)
  await send()
  await pass(25 * 60)
  expect(tasksOf(id)).toEqual([])
  expect(notesOf(id)).toEqual(['Написали покупцю: «Дякуємо за покупку!»', 'Покупцю вже це написали'])
})

test('an accepted order that no waybill is made for by itself is left to the seller, unless its buyer fetches it', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  await ask('PATCH /api/automations/standard/thanks', { enabled: true })
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 5 })
  const byUkrposhta = { delivery_provider: 'Укрпошта', delivery_address: '01001, Київ' }
  const ids = [
    arrive({ phone: '+380671110036', ...byUkrposhta }),
    arrive({ phone: '+380671110037', delivery_provider: 'Самовивіз', delivery_address: '' }),
    arrive({ phone: '+380671110039', ...byUkrposhta, marketplace: 'kasta', status: 'New' }),
    // Who has typed it in himself knows.
    arrive({ phone: '+380671110040', ...byUkrposhta, marketplace: 'manual', status: 'received', entered_by: 1 }),
  ]
  await pass(10)
  await pass(60)
  const task = (id = 0) => [`Створити ТТН вручну: замовлення #${orderOf(id).order_id}`]
  expect(ids.map(tasksOf)).toEqual([task(ids[0]), [], task(ids[2]), []])
  const isPromised = (id: number) => notesOf(id).some((note) => note.includes('готуємо його до відправлення'))
  expect(ids.slice(0, 2).map(isPromised)).toEqual([true, false])
})

test.each([
  ['the seller has answered sets no task', true, 'Покупцю вже відповіли'],
  ['only an automation has written after sets its task', false, 'Задача: «Відповісти»'],
])('a question that %s', async (_what, isAnswered, note) => {
  await rule({ event: 'new', delay: '1h', actions: [{ type: 'chat', text: 'Дякуємо за замовлення!' }] })
  const actions = [{ type: 'task', title: 'Відповісти' }]
  await rule({ event: 'reply', conditions: { reply: 'question' }, delay: '1h', actions })
  const id = arrive()
  await pass(5)
  inStore((store, at) => {
    const thread = openThread(store, aboutOrder(orderOf(id)), at)
    receiveChatMessage(store, thread.id, { text: 'Є інший колір?' }, at)
  })
  await pass(5)
  if (isAnswered) inStore((store, at) => writeToBuyer(store, orderOf(id), 'Так, синій', at))
  await pass(60)
  expect(notesOf(id)).toEqual(['Написали покупцю: «Дякуємо за замовлення!»', note])
})

test('the tasks that the ready rules set go once they are done', async () => {
  for (const { rule: ready } of examplesFor(['prom', 'rozetka']))
    if (ready.actions.some(({ type }) => type === 'task')) await rule({ ...ready, enabled: true })
  const id = arrive({ phone: '+380671110078' })
  await ask(`PATCH /api/orders/${id}/status`, { status: 'received' })
  const thread = inStore((store, at) => openThread(store, aboutOrder(orderOf(id)), at).id)
  inStore((store, at) => receiveChatMessage(store, thread, { text: 'Є інший колір?' }, at))
  for (let day = 0; day < 3; day++) await pass(24 * 60)
  expect(tasksOf(id)).toEqual([
    expect.stringContaining('Відповісти покупцю'),
    expect.stringContaining('2 дні без ТТН — відправити'),
  ])
  await ask(`POST /api/chats/${thread}/reply`, { text: 'Так, синій' })
  await ask(`POST /api/orders/${id}/np-auto`, {})
  expect(tasksOf(id)).toEqual([])
})

test('accepting an order leaves the status that the seller has given it', async () => {
  const [own, chosen] = inStore((store) => store.crmStatus.all().map(({ id }) => id))
  inStore((store) =>
    store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), auto_accept_crm_status_id: chosen ?? expect.fail() }),
  )
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 5 })
  const [marked, plain] = [arrive({ phone: '+380671110041' }), arrive({ phone: '+380671110042' })]
  inStore((store) => store.order.put({ ...orderOf(marked), crm_status_id: own ?? expect.fail() }))
  await pass(10)
  expect([marked, plain].map((id) => orderOf(id).crm_status_id)).toEqual([own, chosen])
})

test('a waybill that waited for a payment in vain says so in its task, which goes with its order', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const id = arrive({ marketplace: 'manual', status: 'received', payment_option_name: 'Оплата на рахунок' })
  for (let day = 0; day < 16; day++) await pass(24 * 60)
  expect(tasksOf(id)).toEqual([`Створити ТТН вручну: замовлення #${orderOf(id).order_id} (ще не оплачено)`])
  inStore((store, at) => deleteOrder(store, orderOf(id), at))
  expect(tasksOf(id)).toEqual([])
})

test('an order without a waybill has one task, which says also why', async () => {
  const stuck = examplesFor(['prom']).find(({ rule: { conditions } }) => conditions.no_ttn)
  await rule(stuck?.rule ?? expect.fail())
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const failed = arrive({ status: 'received', phone: '+380671110076', crm_note: 'refused' })
  const unpaid = arrive({ marketplace: 'manual', status: 'received', payment_option_name: 'Оплата на рахунок' })
  const byHand = (id: number) => `Створити ТТН вручну: замовлення #${orderOf(id).order_id}`
  for (let day = 0; day < 3; day++) await pass(24 * 60)
  const waiting = `Замовлення #${orderOf(unpaid).order_id} 2 дні без ТТН — відправити (ще не оплачено)`
  expect([failed, unpaid].map(tasksOf)).toEqual([[byHand(failed)], [waiting]])
  for (let day = 3; day < 16; day++) await pass(24 * 60)
  expect([failed, unpaid].map(tasksOf)).toEqual([[byHand(failed)], [`${byHand(unpaid)} (ще не оплачено)`]])
})

test('nobody is woken for what can wait, and what has come together is one message', async () => {
  await goTo(3)
  const goods = inStore((store, at) => {
    const sold = store.stock.all().filter(({ qty, is_hidden }) => Number(qty) > 0 && !is_hidden)
    const some = sold.filter(({ id }) => !store.listing.where('sku', id).some(({ presence }) => presence)).slice(0, 21)
    // One has come again by the morning, and is told no more; another is gone once more, and told once.
    for (const [place, { id }] of some.entries())
      for (const qty of place === 20 ? [0, 5] : [0, 5, 0]) setStock(store, id, qty, { at, source: 'manual_edit' })
    for (const title of ['Передзвонити', 'Зібрати']) makeTask(store, { title, due_at: kyivHour(kyivDay(at), 5) }, at)
    return some
  })
  await pass(4 * 60)
  expect([told('Закінчи'), told('Прострочено')]).toEqual([[], []])
  await pass(3 * 60)
  const [text, ...more] = told('Закінчи')
  expect([text?.includes(`20 товарів: ${goods[0]?.name}; `), more]).toEqual([true, []])
  expect(told('Прострочено 2 задачі')).toHaveLength(1)
})

test.each([
  ['Хочу скасувати замовлення', 'Ні, вибачте, відправляйте', true],
  ['Скасуйте, будь ласка', 'Добре, дякую', false],
])('after «%s» and «%s» it is accepted and sent by itself: %s', async (wish, last, isSent) => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 30 })
  const actions = [{ type: 'cancel' }, { type: 'telegram', text: 'Скасовано #{номер}' }]
  await rule({ event: 'reply', conditions: { reply: 'cancel' }, delay: '24h', actions })
  const id = arrive({ phone: `+38067111007${Number(isSent)}` })
  const thread = inStore((store, at) => openThread(store, aboutOrder(orderOf(id)), at).id)
  const say = (text: string) => inStore((store, at) => receiveChatMessage(store, thread, { text }, at))
  say(wish)
  await pass(60)
  const asked = `Покупець просить не відправляти замовлення #${orderOf(id).order_id}`
  expect([orderOf(id).status, tasksOf(id)]).toEqual(['pending', [asked]])
  say(last)
  await pass(25 * 60)
  expect([orderOf(id).ttn !== '', tasksOf(id)]).toEqual([isSent, isSent ? [] : [asked]])
  expect(told(`Скасовано #${orderOf(id).order_id}`)).toEqual([])
})

test('who takes back his wish when a rule has cancelled his order already is left to a person', async () => {
  await rule({ event: 'reply', conditions: { reply: 'cancel' }, actions: [{ type: 'cancel' }] })
  const id = arrive({ phone: '+380671110075' })
  const thread = inStore((store, at) => openThread(store, aboutOrder(orderOf(id)), at).id)
  const wanted = `Покупець усе ж хоче замовлення #${orderOf(id).order_id}`
  for (const [text, tasks] of [
    ['Скасуйте', []],
    ['Не скасовуйте, я помилилась', [wanted]],
    ['Все ж таки скасуйте', []],
  ] as const) {
    inStore((store, at) => receiveChatMessage(store, thread, { text }, at))
    await pass(5)
    expect([orderOf(id).status, tasksOf(id)]).toEqual(['canceled', tasks])
  }
})

test('a parcel that was made by itself is left to a person once its buyer wants it no more', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const id = arrive({ phone: '+380671110077', status: 'received' })
  await pass(1)
  const thread = inStore((store, at) => openThread(store, aboutOrder(orderOf(id)), at).id)
  const say = (text: string) => inStore((store, at) => receiveChatMessage(store, thread, { text }, at))
  say('Передумала, не відправляйте')
  expect(tasksOf(id)).toEqual([`Покупець просить не відправляти замовлення #${orderOf(id).order_id}`])
  say('Ой ні, відправляйте')
  expect(tasksOf(id)).toEqual([])
})

test('who has asked to wait and then pays is not forgotten', async () => {
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 30 })
  const id = arrive({ phone: '+380671110076', payment_option_name: 'Оплата на рахунок' })
  inStore((store, at) => {
    const thread = openThread(store, aboutOrder(orderOf(id)), at).id
    receiveChatMessage(store, thread, { text: 'Не відправляйте поки, оплачу завтра' }, at)
  })
  await pass(60)
  const asked = `Покупець просить не відправляти замовлення #${orderOf(id).order_id}`
  expect(tasksOf(id)).toEqual([`${asked} (ще не оплачено)`])
  const transfer = { shop_id: 1, provider: 'mono', payer: 'Ткач', amount: 1000 } as const
  inStore((store, at) => receiveTransfer(store, { ...transfer, purpose: `Замовлення №${orderOf(id).order_id}` }, at))
  await pass(1)
  expect([tasksOf(id), told(`${asked}, але вже оплатив його`).length]).toEqual([[asked], 1])
})

test('what came together by day is one message, also when nobody asked anything until the night', async () => {
  await goTo(20)
  inStore((store, at) => {
    for (let count = 0; count < 20; count++)
      tellByDay(store, 'by_hand', { rights: ['orders'], shop_id: 1, text: `Довга новина. ${'Слова '.repeat(80)}` }, at)
  })
  await goTo(3)
  expect(told('Довга новина')).toEqual([])
  await pass(7 * 60)
  const [text = '', ...more] = told('Довга новина')
  // Telegram takes no longer ones.
  expect([text.length < 4096, /і ще \d+$/.test(text), more]).toEqual([true, true, []])
})

test('money that comes in parts is told of as it comes', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const id = arrive({ marketplace: 'manual', status: 'received', payment_option_name: 'Оплата на рахунок' })
  await pass(60)
  const transfer = {
    shop_id: 1,
    provider: 'mono',
    payer: 'Ткач',
    purpose: `Замовлення №${orderOf(id).order_id}`,
  } as const
  for (const amount of [300, 700]) {
    inStore((store, at) => receiveTransfer(store, { ...transfer, amount }, at))
    await pass(1)
  }
  const title = `Зарахувати оплату: замовлення #${orderOf(id).order_id}`
  expect(tasksOf(id)).toEqual([title])
  expect(told(title).map((text) => /незараховані (.+)\s₴/u.exec(text)?.[1]?.replace(/\s/g, ''))).toEqual([
    '300',
    '1000',
  ])
  await ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual', marketplace: 'manual' })
  await pass(1)
  expect([tasksOf(id), orderOf(id).ttn !== '']).toEqual([[], true])
})

test('a mark stands also for the money that lies with another ФОП', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const way = { marketplace: 'manual', status: 'received', payment_option_name: 'Оплата на рахунок' }
  const id = arrive({ ...way, phone: '+380671110070' })
  await pass(60)
  const purpose = `Замовлення №${orderOf(id).order_id}`
  inStore((store, at) =>
    receiveTransfer(store, { shop_id: 2, provider: 'mono', payer: 'Ткач', purpose, amount: 1000 }, at),
  )
  expect(tasksOf(id)).toEqual([`Зарахувати оплату: замовлення #${orderOf(id).order_id}`])
  await ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual', marketplace: 'manual' })
  expect(tasksOf(id)).toEqual([])
})

test('what waited to be credited is told as too much once the carrier takes it all', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const id = arrive({ status: 'received', phone: '+380671110071' })
  await pass(1)
  const { order_id, ttn } = orderOf(id)
  const transfer = { shop_id: 1, provider: 'mono', payer: 'Ткач', purpose: `Замовлення №${order_id}` } as const
  inStore((store, at) => receiveTransfer(store, { ...transfer, amount: 200 }, at))
  expect(tasksOf(id)).toEqual([`Зарахувати оплату: замовлення #${order_id}`])
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  for (let leg = 0; leg < 3; leg++) {
    await pass(3)
    expect(tasksOf(id)).toEqual([`Покупець заплатив зайве: замовлення #${order_id}`])
  }
  expect(told(`Покупець заплатив зайве: замовлення #${order_id}`)).toHaveLength(1)
})

test('a second order alike is doubted also once the first one was taken, unless that was before it', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const buyer = { phone: '+380671110072', status: 'received' }
  const [first, twin] = [arrive(buyer), arrive(buyer)]
  await pass(1)
  inStore((store, at) => markLabelsPrinted(store, [orderOf(first).ttn], at))
  for (let leg = 0; leg < 3; leg++) await pass(3)
  for (const enabled of [false, true]) await ask('PATCH /api/automations/standard/auto_ttn', { enabled })
  const isSent = (id: number) => orderOf(id).ttn !== ''
  expect([first, twin].map(isSent)).toEqual([true, false])
  await ask(`PATCH /api/orders/${twin}/status`, { status: 'canceled', reason: 'duplicate' })
  const again = arrive(buyer)
  await pass(1)
  expect(isSent(again)).toBe(true)
})

test.each([
  ['which the carrier collects as well', {}, 1, /візьме перевізник/],
  ['a second time', { payment_option_name: 'Оплата на рахунок' }, 2, /вже оплачено/],
])('who pays for a parcel %s is owed that back, and the seller hears of it', async (_what, more, times, reason) => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  const id = arrive({ phone: `+38067111009${times}`, status: 'received', crm_note: 'uncollected', ...more })
  await pass(1)
  const purpose = `Замовлення №${orderOf(id).order_id}`
  inStore((store, at) => markLabelsPrinted(store, [orderOf(id).ttn], at))
  await pass(10)
  for (let time = 0; time < times; time++)
    inStore((store, at) =>
      receiveTransfer(store, { shop_id: 1, provider: 'mono', payer: 'Ткач', purpose, amount: 1000 }, at),
    )
  await pass(1)
  const title = `Покупець заплатив зайве: замовлення #${orderOf(id).order_id}`
  expect([tasksOf(id), told(title)]).toEqual([[title], [expect.stringMatching(reason)]])
  // What lies in the order's own money, its card has a button for.
  if (times > 1) await ask(`DELETE /api/orders/${id}/prepayment?too_much=true`)
  expect(tasksOf(id)).toEqual(times > 1 ? [] : [title])
})

test('a parcel that comes back at night is told of in the morning, with the money that its buyer gets back', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  await ask('PATCH /api/automations/standard/refused_alert', { enabled: true })
  const id = arrive({ phone: '+380671110095', payment_option_name: 'Оплата на рахунок', crm_note: 'comesback' })
  const { order_id } = orderOf(id)
  await ask(`PATCH /api/orders/${id}/status`, { status: 'received' })
  const transfer = { shop_id: 1, provider: 'mono', payer: 'Ткач', amount: 1000 } as const
  inStore((store, at) => receiveTransfer(store, { ...transfer, purpose: `Замовлення №${order_id}` }, at))
  await goTo(2)
  inStore((store, at) => markLabelsPrinted(store, [orderOf(id).ttn], at))
  const news = () => [`Відмова від посилки: #${order_id}`, `Повернути гроші покупцю: замовлення #${order_id}`].map(told)
  await pass(3 * 60)
  expect([orderOf(id).return_state, news()]).toEqual([null, [[], []]])
  await pass(5 * 60)
  expect(news().map(({ length }) => length)).toEqual([1, 1])
  await ask(`POST /api/orders/${id}/mark-paid`, { unset: true })
  expect(tasksOf(id)).toEqual([])
})

test('a failure of the night is told in the morning, unless it has worked by then', async () => {
  await rule({ event: 'new', actions: [{ type: 'sms', text: 'Вітаємо, refused' }] })
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  await goTo(2)
  const text = (to: string) =>
    inStore((store) => {
      for (const one of store.automationRule.all())
        store.automationRule.put({ ...one, actions: [{ type: 'sms', text: to }] })
    })
  const failing = async (phone: string) => {
    const id = arrive({ phone, status: 'received', crm_note: 'refused' })
    await pass(1)
    const { order_id } = orderOf(id)
    const telling = () =>
      ['не спрацювало', 'Створити ТТН вручну'].map((words) => told(words).some((text) => text.includes(order_id)))
    return { id, telling }
  }
  const mended = await failing('+380671110051')
  expect([tasksOf(mended.id).length, mended.telling()]).toEqual([1, [false, false]])
  inStore((store) => store.order.put({ ...orderOf(mended.id), crm_note: null }))
  text('Вітаємо')
  await pass(2 * 60)
  await pass(10 * 60)
  expect([orderOf(mended.id).ttn !== '', mended.telling()]).toEqual([true, [false, false]])
  text('Вітаємо, refused')
  await goTo(2)
  const lasting = await failing('+380671110052')
  await pass(5 * 60)
  expect(lasting.telling()).toEqual([false, false])
  await pass(3 * 60)
  expect(lasting.telling()).toEqual([true, true])
})

test('who may have ordered twice is promised nothing about the second order', async () => {
  await ask('PATCH /api/automations/standard/thanks', { enabled: true })
  const ids = [1, 2].map(() => arrive({ phone: '+380671110061', status: 'received' }))
  await pass(61)
  const promised = () => ids.map((id) => notesOf(id).some((note) => note.startsWith('Написали покупцю')))
  expect(promised()).toEqual([true, false])
})

test('a receipt that waits for its payment outlives a pause of its automation', async () => {
  const turn = (enabled: boolean) => ask('PATCH /api/shops/1/automation/delivery-receipt', { enabled })
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'prom' })
  await turn(true)
  const id = arrive({ status: 'received', payment_option_name: 'Оплата на рахунок' })
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  for (let day = 0; day < 5; day++) await pass(24 * 60)
  await turn(false)
  for (let day = 0; day < 2; day++) await pass(24 * 60)
  await turn(true)
  await ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  await pass(1)
  expect(orderOf(id).fiscal?.fiscal_code).toBeTruthy()
})
