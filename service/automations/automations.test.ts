import { afterEach, beforeEach, expect, test } from 'vitest'
import { aboutOrder, openThread, receiveChatMessage, writeToBuyer } from '../conversations/chatFacts'
import { clock } from '../core/clock'
import { addDays, kyivDay, kyivHour } from '../core/days'
import { commonBeside } from '../core/facts'
import { seal } from '../core/secrets'
import {
  arriveOrder,
  attachWaybill,
  changeStatus,
  markLabelsPrinted,
  type NewOrder,
  trackParcel,
} from '../orders/orderFacts'
import { receiveTransfer } from '../payments/incomingMoney'
import type { ShopFacts } from '../shops/shopFacts'
import { addCard } from '../stock/cardLinks'
import { receiveBatch } from '../stock/purchases'
import { PROM_ORDER, startTestService } from '../testService'
import { replyKindOf } from './conditions'

const { askAs, inStore } = startTestService()
let ask = askAs('owner')
const pass = (minutes: number) => clock.setAhead(clock.ahead() + minutes * 60_000)
const preset = (key: string) => ask(`PATCH /api/automations/standard/${key}`, { enabled: true })
const rule = (fields: object) =>
  ask('POST /api/automations', { name: '', enabled: true, conditions: {}, delay: 'now', ...fields })
const setStatus = (id: number, status: string) => ask(`PATCH /api/orders/${id}/status`, { status, reason: 'duplicate' })
const orderOf = (id: number) => inStore((store) => store.order.get(id))

async function runsOf(id: number) {
  await ask('GET /api/automations')
  return inStore((store) => store.automationRun.where('order', id).toSorted((one, other) => one.id - other.id))
}
const statusesOf = async (id: number) => (await runsOf(id)).map(({ steps }) => steps.map(({ status }) => status).join())

let buyers = 0
/** Each from a buyer of his own: who orders the same once more is asked about. */
const arrive = (more: Partial<NewOrder> = {}) =>
  inStore((store, at) => arriveOrder(store, { ...PROM_ORDER, phone: `+38067555${1000 + ++buyers}`, ...more }, at).id)

async function ship(more: Partial<NewOrder> = {}) {
  await preset('auto_ttn')
  const id = arrive(more)
  await setStatus(id, more.marketplace === 'rozetka' ? '26' : 'received')
  await runsOf(id)
  pass(1)
  await runsOf(id)
  inStore((store, at) => markLabelsPrinted(store, [store.order.get(id)?.ttn ?? ''], at))
  return id
}
const notesOf = async (id: number) => (await runsOf(id)).flatMap(({ steps }) => steps.map(({ note }) => note))
const lettersTo = (to: string) =>
  inStore((store) =>
    commonBeside(store)
      .letter.where('to', to)
      .map(({ text }) => text),
  )
const changeShop = (change: Partial<ShopFacts>) =>
  inStore((store) => store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), ...change }))

beforeEach(() => {
  clock.setAhead(Date.parse(kyivHour(addDays(kyivDay(clock.now()), 1), 12)) - Date.now())
  // The days add up to more than a session lasts.
  ask = askAs('owner')
  // Its runs would stand among those that a test looks at.
  changeShop({ sms_auto_ttn: false })
})
afterEach(() =>
  inStore((store) => {
    for (const { id } of store.automationRule.all()) store.automationRule.remove(id)
    for (const { id } of store.automationPreset.all()) store.automationPreset.remove(id)
    for (const { id } of store.automationPause.all()) store.automationPause.remove(id)
  }),
)

// Each test takes a day or more: after a month without sales, nothing runs out.
test('the alerts of the day come at their hours, once each', async () => {
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  const countAfter = async (hours: number, words: string) => {
    pass(hours * 60)
    await runsOf(0)
    return lettersTo('777').filter((text) => text.includes(words)).length
  }
  arrive()
  expect(await countAfter(7, 'Підсумок дня')).toBe(0)
  expect(await countAfter(2, 'Підсумок дня')).toBe(1)
  expect(await countAfter(1, 'Підсумок дня')).toBe(1)
  expect(await countAfter(12, 'Що закінчується')).toBe(1)
  await ask('PATCH /api/me/telegram', { telegram_chat_id: null })
})

test('an accepted order goes its whole way by itself, with one receipt', async () => {
  await Promise.all([preset('auto_ttn'), preset('buyer_ttn')])
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'prom' })
  await ask('PATCH /api/shops/1/automation/delivery-receipt', { enabled: true })
  const id = arrive()
  await setStatus(id, 'received')
  await runsOf(id)
  inStore((store, at) => markLabelsPrinted(store, [store.order.get(id)?.ttn ?? ''], at))
  pass(10)
  expect(await statusesOf(id)).toEqual(['done', 'done', 'done,pending', 'done'])
  expect(orderOf(id)?.status).toBe('delivered')
  pass(24 * 60)
  expect((await statusesOf(id))[2]).toBe('done,done')
  expect(inStore((store) => store.receipt.where('order', id))).toHaveLength(1)
})

test('receipts by waybill begin with what is sent from then on: a switch turned by mistake issues none', async () => {
  const paid = { payment_option_name: 'Пром-оплата', payment_status: 'paid' } as const
  const earlier = await ship(paid)
  const turn = (enabled: boolean) => ask('PATCH /api/shops/1/automation/delivery', { enabled, marketplace: 'paid_ttn' })
  await turn(true)
  const later = await ship(paid)
  await turn(false)
  expect([earlier, later].map((id) => Boolean(orderOf(id)?.fiscal?.fiscal_code))).toEqual([false, true])
})

test('the buyer gets the number of each parcel, also when the order is sent anew', async () => {
  await preset('buyer_ttn')
  const id = await ship({ crm_note: 'comesback' })
  const numbers = [orderOf(id)?.ttn]
  pass(24 * 60)
  await runsOf(id)
  await ask(`DELETE /api/orders/${id}/ttn`)
  numbers.push((await ask(`POST /api/orders/${id}/np-auto`)).body.ttn)
  inStore((store, at) => markLabelsPrinted(store, [numbers[1] ?? ''], at))
  pass(3)
  const told = (await notesOf(id)).filter((note) => note.includes('Номер ТТН'))
  expect(told.map((note) => /\d{14}/.exec(note)?.[0])).toEqual(numbers)
})

test('nobody is written to about a parcel that has gone back when its order is sent anew', async () => {
  await preset('arrived_3d')
  await rule({ event: 'refused', delay: '3d', actions: [{ type: 'chat', text: 'Чому ви не забрали посилку?' }] })
  const id = await ship({ crm_note: 'comesback' })
  pass(24 * 60)
  await runsOf(id)
  await ask(`DELETE /api/orders/${id}/ttn`)
  await ask(`POST /api/orders/${id}/np-auto`)
  pass(3 * 24 * 60)
  expect((await statusesOf(id)).slice(1)).toEqual(['skipped', 'skipped'])
})

test('a refused waybill leaves a task, and a retry repeats only what was not done', async () => {
  const actions = [{ type: 'task', title: 'Зібрати' }, { type: 'ttn' }, { type: 'chat', text: '{ТТН}' }]
  await rule({ event: 'confirmed', actions })
  const id = arrive({ crm_note: 'refused' })
  // Another shop's order has the same number, and tasks of its own.
  const twin = arrive({ shop_id: 2, order_id: String(id), crm_note: 'refused' })
  for (const one of [id, twin]) {
    await setStatus(one, 'received')
    expect(await statusesOf(one)).toEqual(['done,failed,pending'])
  }
  inStore((store) => store.order.put({ ...(store.order.get(id) ?? expect.fail()), crm_note: null }))
  await ask(`POST /api/automations/runs/${(await runsOf(id))[0]?.id}/retry`)
  expect(await statusesOf(id)).toEqual(['done,done,done'])
  const tasks = inStore((store) => store.task.where('linked_id', String(id)))
  expect(tasks.map(({ completed_at }) => Boolean(completed_at)).sort()).toEqual([false, false, false, true])
})

test('returned goods of an order that still counts as paid are left to the seller: an exchange, or sold anew', async () => {
  await preset('auto_ttn')
  const id = arrive({ marketplace: 'manual', payment_status: 'paid' })
  await ask(`POST /api/orders/${id}/customer-return`, { now: true })
  await setStatus(id, 'received')
  expect(await statusesOf(id)).toEqual(['failed'])
  expect(orderOf(id)?.ttn).toBe('')
})

test.each([
  { kind: 'is given by a retry, then a review is asked for', end: ['done,done', 'done'] },
  {
    kind: 'is not given once the goods are back, nor is a review asked for',
    isReturned: true,
    end: ['done,skipped', 'skipped'],
  },
  {
    kind: 'is given by a retry also where an earlier version has tried it',
    isEarlier: true,
    end: ['done,done', 'done'],
  },
])('a receipt that fails shows at once and $kind', async ({ isReturned, isEarlier, end }) => {
  await preset('buyer_ttn')
  changeShop({ auto_complete_delivery_prom: true, auto_receipt_on_delivery: true })
  const id = await ship()
  const register = inStore(({ shop }) => shop.get(1)?.secrets.vchasno_token ?? expect.fail())
  inStore((store) => store.endedKey.put({ id: register }))
  pass(10)
  const run = (await runsOf(id)).at(-1)
  const { runs } = (await ask('GET /api/automations/runs')).body
  expect(runs.find((one: { id: number }) => one.id === run?.id).status).toBe('failed')
  inStore((store) => store.endedKey.remove(register))
  if (isEarlier)
    inStore(({ automationRun }) =>
      automationRun.put({ ...(automationRun.get(run?.id ?? 0) ?? expect.fail()), source: 'routine:delivered_prom' }),
    )
  if (isReturned) await ask(`POST /api/orders/${id}/customer-return`, { now: true })
  await ask(`POST /api/automations/runs/${run?.id}/retry`)
  expect((await statusesOf(id)).slice(-2)).toEqual(['done,pending', end[1]])
  pass(24 * 60)
  expect((await statusesOf(id)).slice(-2)).toEqual(end)
})

test.each([
  { crm_note: null, status: 6, isInStock: false, events: ['confirmed', 'delivered'] },
  { crm_note: 'uncollected', status: 5, isInStock: false, events: ['confirmed'] },
  { crm_note: 'comesback', status: 12, isInStock: true, events: ['confirmed', 'refused', 'returned'] },
])('a Rozetka parcel with the note $crm_note ends in status $status', async ({ crm_note, ...end }) => {
  await Promise.all(['refused_alert', 'returned_alert', 'canceled_alert'].map(preset))
  await rule({ event: 'delivered', actions: [{ type: 'task' }] })
  const id = await ship({ marketplace: 'rozetka', status: 1, crm_note })
  pass(20)
  const events = (await runsOf(id)).map(({ event }) => event)
  expect({ status: orderOf(id)?.status, isInStock: !orderOf(id)?.stock_deducted, events }).toEqual(end)
})

test('the options of a waybill, as they are typed, reach Rozetka Delivery', async () => {
  const ttn = { weight_mode: 'fixed', weight: '1,5', places: '2', payer_from: '', description: 'Посуд: {товар}' }
  expect((await ask('PATCH /api/automations/standard/auto_ttn', { ttn })).status).toBe(200)
  const id = await ship({ marketplace: 'rozetka', status: 1, delivery_provider: 'ROZETKA Delivery' })
  const { facts } = inStore((store) => store.carrierWaybill.get(store.order.get(id)?.ttn ?? '')) ?? {}
  expect(facts).toEqual(expect.arrayContaining(['1,5 кг', 'місць: 2', 'Посуд: Чашка']))
})

test('a new order is accepted after the chosen time, and then gets its waybill', async () => {
  await preset('auto_ttn')
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 5 })
  const id = arrive()
  pass(4)
  expect(await statusesOf(id)).toEqual(['pending'])
  pass(2)
  expect(await statusesOf(id)).toEqual(['done', 'done'])
  changeShop({ auto_accept_new_orders: false })
})

test.each([
  ['sms', '+380671112233', 'SMS на +380671112233'],
  ['viber_sms', '+380671112233', 'Viber на +380671112233'],
  ['viber_sms', '+380671112230', 'Viber не дійшов — SMS на +380671112230'],
  ['viber_own', '+380671112244', 'Написали покупцю у Viber'],
])('by %s to %s goes one message a day', async (channel, phone, note) => {
  const secrets = { sms_api_token: seal('key'), viber_number_key: seal('key') }
  changeShop({ secrets: { ...inStore((store) => store.shop.get(1)?.secrets), ...secrets } })
  await rule({ event: 'new', actions: Array(2).fill({ type: 'sms', channel, text: 'Вітаємо' }) })
  const id = arrive({ phone })
  expect(await notesOf(id)).toEqual([note, expect.stringContaining('чекає черги')])
  pass(24 * 60 + 1)
  expect(await statusesOf(id)).toEqual(['done,done'])
})

test('BlackBox takes no refused key, and marks the buyers that it knows', async () => {
  expect((await ask('POST /api/blackbox/settings', { on: true, key: 'refused' })).status).toBe(400)
  await ask('POST /api/blackbox/settings', { on: true, key: 'a-good-key' })
  const isKnown = (phone: string) => {
    const buyer = orderOf(arrive({ phone }))?.customer_id ?? 0
    return inStore((store) => store.customer.get(buyer)?.blackbox?.hit)
  }
  expect(['+380501119907', '+380501119908'].map(isKnown)).toEqual([true, false])
})

test('no waybill is made for goods that the buyer has not paid to the account yet', async () => {
  await preset('auto_ttn')
  const id = arrive({ payment_option_name: 'Оплата на рахунок' })
  await setStatus(id, 'received')
  expect(await statusesOf(id)).toEqual(['pending'])
  await ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  expect(await statusesOf(id)).toEqual(['done'])
})

test.each(['2', '55'])('an order that Rozetka keeps in %s is accepted only with the next status', async (aside) => {
  await preset('auto_ttn')
  const id = arrive({ marketplace: 'rozetka', status: 1 })
  await setStatus(id, aside)
  expect(await statusesOf(id)).toEqual([])
  await setStatus(id, '3')
  expect(await statusesOf(id)).toEqual(['done'])
})

test.each([
  ['has been cancelled', 'new', (id: number) => setStatus(id, 'canceled')],
  ['comes back', 'new', (id: number) => ask(`POST /api/orders/${id}/customer-return`, { now: true })],
])('a waiting run checks its order again, which %s', async (_what, event, change) => {
  await rule({ event, delay: '1h', actions: [{ type: 'chat', text: 'Вітаємо' }] })
  const id = arrive({ payment_option_name: 'Оплата на рахунок', payment_status: 'paid' })
  await change(id)
  pass(61)
  expect(await statusesOf(id)).toEqual(['skipped'])
})

test('a message about a payment that was marked by mistake waits for the real one', async () => {
  await rule({ event: 'paid', delay: '1h', actions: [{ type: 'chat', text: 'Дякуємо за оплату' }] })
  const id = arrive({ payment_option_name: 'Оплата на рахунок' })
  await ask(`POST /api/orders/${id}/mark-paid`, {})
  await ask(`POST /api/orders/${id}/mark-paid`, { unset: true })
  pass(61)
  expect(await statusesOf(id)).toEqual(['pending'])
  await ask(`POST /api/orders/${id}/mark-paid`, {})
  expect(await statusesOf(id)).toEqual(['done'])
})

test('a refused message whose payment is taken back before it is tried again waits as well', async () => {
  await rule({ event: 'paid', actions: [{ type: 'sms', text: 'Дякуємо, refused' }] })
  const id = arrive({ payment_option_name: 'Оплата на рахунок' })
  await ask(`POST /api/orders/${id}/mark-paid`, {})
  expect(await statusesOf(id)).toEqual(['failed'])
  inStore((store) => {
    for (const one of store.automationRule.all())
      store.automationRule.put({ ...one, actions: [{ type: 'sms', text: 'Дякуємо' }] })
  })
  await ask(`POST /api/orders/${id}/mark-paid`, { unset: true })
  pass(61)
  expect(await statusesOf(id)).toEqual(['pending'])
  await ask(`POST /api/orders/${id}/mark-paid`, {})
  expect(await statusesOf(id)).toEqual(['done'])
})

test.each(['received', 'delivered'])(
  'in status %s, too, the buyer is told of a parcel that goes out in exchange before the first goods are back',
  async (status) => {
    changeShop({ auto_complete_delivery_prom: false })
    await Promise.all([preset('buyer_ttn'), preset('arrived_3d')])
    const id = await ship()
    pass(10)
    await setStatus(id, status)
    await ask(`POST /api/orders/${id}/customer-return`, {})
    await ask(`PATCH /api/orders/${id}/crm-note`, { note: 'uncollected' })
    await ask(`DELETE /api/orders/${id}/ttn`)
    const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
    inStore((store, at) => markLabelsPrinted(store, [ttn], at))
    pass(3 * 24 * 60 + 10)
    expect((await runsOf(id)).filter((run) => run.ttn === ttn).map(({ status }) => status)).toEqual(['done', 'done'])
    expect(await notesOf(id)).toContainEqual(expect.stringContaining(`Номер ТТН: ${ttn}`))
  },
)

test('no buyer of one marketplace is sent to another for a review', async () => {
  const goods = { sku: 'ONLY-AT-KASTA', name: 'Чашка', price: 1000 }
  inStore((store, at) => addCard(store, { ...goods, shop_id: 1, marketplace: 'kasta', qty: 5 }, at))
  await rule({ event: 'new', actions: [{ type: 'chat', text: 'Відгук: {відгук}' }] })
  const id = arrive({ lines: [{ ...goods, quantity: 1 }] })
  expect(await notesOf(id)).toEqual([expect.stringContaining('Відгук: на сторінці замовлення')])
})

test('a rule that is given another event begins anew, and drops what waited after the old one', async () => {
  const { body } = await rule({ event: 'new', delay: '1h', actions: [{ type: 'task' }] })
  const id = arrive()
  await runsOf(id)
  await ask(`PATCH /api/automations/${body.id}`, { event: 'confirmed', delay: 'now' })
  await setStatus(id, 'received')
  pass(61)
  expect(await statusesOf(id)).toEqual(['skipped', 'done'])
})

test('a rule for all marketplaces passes over an order that has no chat', async () => {
  const actions = [{ type: 'chat', text: 'Вітаємо' }, { type: 'pay', text: '{посилання}' }, { type: 'task' }]
  await rule({ event: 'new', actions })
  const id = arrive({ marketplace: 'epicentr', status: 'new', phone: '+380671112255' })
  expect(await statusesOf(id)).toEqual(['skipped,skipped,done'])
})

test.each([{ payment_option_name: 'Пром-оплата', payment_status: 'unpaid' }, { prepaid: 300 }] as const)(
  'an order of %o that is moved to «Відправлено» brings no thanks for paying, the money does',
  async (known) => {
    await rule({ event: 'paid', actions: [{ type: 'chat', text: 'Дякуємо за оплату' }] })
    const id = arrive(known)
    await setStatus(id, 'paid')
    expect(await statusesOf(id)).toEqual([])
    await ask(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
    expect(await statusesOf(id)).toEqual(['done'])
  },
)

test('who pays when taking the parcel is not told that it will be sent', async () => {
  await rule({ event: 'paid', actions: [{ type: 'chat', text: 'Уже відправляємо: {ТТН}' }, { type: 'task' }] })
  const id = await ship()
  pass(20)
  const own = (await runsOf(id)).find(({ event }) => event === 'paid')
  expect(own?.steps.map(({ status }) => status)).toEqual(['skipped', 'done'])
})

test('a buyer who asks for it has the order cancelled', async () => {
  await rule({ event: 'reply', conditions: { reply: 'cancel' }, actions: [{ type: 'cancel' }, { type: 'task' }] })
  const id = arrive()
  inStore((store, at) => {
    const thread = writeToBuyer(store, store.order.get(id) ?? expect.fail(), 'Вітаємо', at)
    receiveChatMessage(store, thread.id, { text: 'Скасуйте, будь ласка' }, at)
  })
  expect(await statusesOf(id)).toEqual(['done,done'])
  expect(orderOf(id)?.status).toBe('canceled')
})

test('who asks to cancel is neither asked to pay nor thanked, and no parcel is made for him before the seller decides', async () => {
  await Promise.all(['prepay_qr', 'thanks', 'auto_ttn'].map(preset))
  const [id, another] = inStore((store, at) =>
    ['Скасуйте, будь ласка', 'Скасуйте. Ні, все добре, відправляйте'].map((text, place) => {
      const order = arriveOrder(store, { ...PROM_ORDER, phone: `+38067555999${place}` }, at)
      receiveChatMessage(store, openThread(store, aboutOrder(order), at).id, { text }, at)
      return order.id
    }),
  ) as [number, number]
  for (const one of [id, another]) await setStatus(one, 'received')
  pass(25 * 60)
  expect(await statusesOf(id)).toEqual(['skipped', 'skipped', 'skipped'])
  expect(await statusesOf(another)).toEqual(['done', 'done', 'done'])
  const tasks = () => inStore((store) => store.task.where('order', id).map((task) => [task.title, !task.completed_at]))
  expect(tasks()).toEqual([[`Покупець просить не відправляти замовлення #${id}`, true]])
  await setStatus(id, 'canceled')
  expect(tasks()).toEqual([[`Покупець просить не відправляти замовлення #${id}`, false]])
})

const write = (id: number, text: string) =>
  inStore((store, at) => {
    const about = () => openThread(store, aboutOrder(store.order.get(id) ?? expect.fail()), at)
    receiveChatMessage(store, (store.chatThread.find('order', id) ?? about()).id, { text }, at)
  })
const tasksOf = (id: number) =>
  inStore((store) => store.task.where('order', id).map(({ title }) => title.replace(/[:\s]*замовлення #\d+$/i, '')))

test('an order that its buyer or its marketplace cancels is news, one that the seller cancels himself is none', async () => {
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  await preset('canceled_alert')
  await rule({ event: 'reply', conditions: { reply: 'cancel' }, actions: [{ type: 'cancel' }] })
  const [byBuyer, byMarketplace, bySeller] = [arrive(), arrive(), arrive()]
  write(byBuyer, 'Скасуйте, будь ласка')
  inStore((store, at) => changeStatus(store, store.order.get(byMarketplace) ?? expect.fail(), 'canceled', at))
  await setStatus(bySeller, 'canceled')
  await runsOf(0)
  const isTold = (id: number) =>
    lettersTo('777').some((text) => text.includes(`Скасовано замовлення #${orderOf(id)?.order_id} `))
  expect([byBuyer, byMarketplace, bySeller].map(isTold)).toEqual([true, true, false])
  await ask('PATCH /api/me/telegram', { telegram_chat_id: null })
})

test('an order is cancelled by itself only on the last word of its buyer, and his money goes back', async () => {
  await rule({ event: 'reply', delay: '1h', conditions: { reply: 'cancel' }, actions: [{ type: 'cancel' }] })
  const [hasty, paid] = [arrive(), arrive({ payment_option_name: 'Оплата на рахунок' })]
  await ask(`POST /api/orders/${paid}/mark-paid`, { source: 'manual' })
  for (const id of [hasty, paid]) write(id, 'Скасуйте, будь ласка')
  write(hasty, 'Не скасовуйте, це я помилилась')
  pass(61)
  await runsOf(paid)
  expect([hasty, paid].map((id) => orderOf(id)?.status)).toEqual(['pending', 'canceled'])
  expect([hasty, paid].map(tasksOf)).toEqual([[], ['Повернути гроші покупцю']])
})

test('what a person would be asked about before a parcel is left to the seller', async () => {
  await preset('auto_ttn')
  const [first, twin, came] = [arrive({ phone: '+380675550001' }), arrive({ phone: '+380675550001' }), arrive()]
  const present = arrive({ delivery_address: 'Львів, відділення №5, отримає Ткач Оля 0931234567' })
  const transfer = { shop_id: 1, provider: 'mono', amount: 200, payer: 'Ткач' } as const
  inStore((store, at) => receiveTransfer(store, { ...transfer, purpose: `Передоплата за замовлення ${came}` }, at))
  const paid = { payment_option_name: 'Оплата карткою', payment_status: 'paid' } as const
  const another = arrive({ phone: '+380675550001', delivery_address: 'Львів, відділення №9', ...paid })
  const all = [first, twin, another, came, present]
  for (const id of all) await setStatus(id, 'received')
  await runsOf(came)
  expect(all.map((id) => Boolean(orderOf(id)?.ttn))).toEqual([true, false, true, false, false])
  const left = [['Дубль чи ще одна посилка?'], ['Зарахувати оплату'], ['Хто отримає посилку?']]
  expect([twin, came, present].map(tasksOf)).toEqual(left)
  inStore((store, at) => {
    for (const id of [twin, present])
      attachWaybill(store, store.order.get(id) ?? expect.fail(), { ttn: `2045${id}`, delivery_type: 'nova_poshta' }, at)
  })
  const open = inStore((store) => store.task.all().filter(({ order, completed_at }) => order && !completed_at))
  expect(open.flatMap(({ order }) => ([twin, came, present].includes(order ?? 0) ? order : []))).toEqual([came])
})

test('who has been told his waybill is thanked without a promise to send the goods', async () => {
  await Promise.all(['thanks', 'auto_ttn'].map(preset))
  const [sent, unsent] = [arrive(), arrive({ delivery_provider: 'Укрпошта' })]
  for (const one of [sent, unsent]) await setStatus(one, 'received')
  pass(61)
  expect((await notesOf(sent))[0]).toMatch(/дякуємо за замовлення #\d+!»$/)
  expect((await notesOf(unsent))[0]).toContain('Уже готуємо його до відправлення')
})

test('what waits at Epicentr when orders begin to be accepted gets its waybill by what is switched on next', async () => {
  const id = arrive({ marketplace: 'epicentr', status: 'new' })
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 5 })
  await runsOf(id)
  await preset('auto_ttn')
  pass(6)
  expect(await statusesOf(id)).toEqual(['done', 'done'])
  changeShop({ auto_accept_new_orders: false })
})

const sentAddress = (order: number) =>
  inStore((store) => /http\S+/.exec(store.chatThread.find('order', order)?.preview ?? '')?.[0] ?? '')

test('a prepayment can be paid by card, once', async () => {
  await rule({
    event: 'new',
    actions: [{ type: 'pay', method: 'card', amount: 'percent', value: '30', text: '{посилання}' }],
  })
  expect(await statusesOf(arrive({ prepaid: 300 }))).toEqual(['skipped'])
  const id = arrive()
  expect(await statusesOf(id)).toEqual(['done'])
  const pay = () => ask(`POST ${new URL(sentAddress(id)).pathname}`, { outcome: 'pay' })
  await rule({ event: 'paid', actions: [{ type: 'task' }] })
  await pay()
  await pay()
  expect(orderOf(id)).toMatchObject({ prepaid: 300, payment_status: '' })
  expect(await statusesOf(id)).toEqual(['done', 'done'])
})

test.each([
  ['its shop', 1],
  ['a second cabinet of the same ФОП', 3],
])('a prepayment for %s is asked for once, and taken off what is owed', async (_place, shop_id) => {
  await preset('prepay_qr')
  await rule({ event: 'new', actions: [{ type: 'pay', method: 'iban', text: '{посилання}' }] })
  const id = arrive({ shop_id })
  expect(await statusesOf(id)).toEqual(['done', 'skipped'])
  const transfer = { shop_id: 1, provider: 'mono', amount: 300, payer: 'Ткач' } as const
  const isLinkPaid = async () => (await ask(`GET /api/payment-links/${sentAddress(id).split('/').pop()}`)).body.paid
  expect(await isLinkPaid()).toBe(false)
  await rule({ event: 'paid', actions: [{ type: 'task' }] })
  inStore((store, at) => receiveTransfer(store, { ...transfer, purpose: `Оплата за замовлення №${id}` }, at))
  expect(orderOf(id)).toMatchObject({ prepaid: 300, status: 'paid', payment_status: '' })
  expect(await statusesOf(id)).toEqual(['done', 'skipped', 'done'])
  expect(await isLinkPaid()).toBe(true)
})

test('whom to call, the seller reads also where nothing tells the first name', async () => {
  await rule({ event: 'new', actions: [{ type: 'task', title: 'Подзвонити: {імʼя}' }] })
  const id = arrive({ client_first_name: '', client_last_name: 'Сорока Квітка' })
  await runsOf(id)
  expect(inStore((store) => store.task.where('order', id)[0]?.title)).toBe('Подзвонити: Сорока Квітка')
})

test('a part of what no carrier will collect does not pay the order', async () => {
  const asked = { type: 'pay', method: 'iban', amount: 'percent', value: '30', text: '{посилання}' }
  await rule({ event: 'new', actions: [asked] })
  await rule({ event: 'paid', actions: [{ type: 'task' }] })
  const id = arrive({ payment_option_name: 'Оплата за реквізитами', payment_status: 'unpaid' })
  await runsOf(id)
  const receive = (amount: number) => {
    const transfer = { shop_id: 1, provider: 'mono', amount, payer: 'Ткач' } as const
    inStore((store, at) => receiveTransfer(store, { ...transfer, purpose: `Оплата за замовлення №${id}` }, at))
  }
  receive(300)
  expect(orderOf(id)).toMatchObject({ prepaid: 300, status: 'pending', payment_status: 'unpaid' })
  expect(await statusesOf(id)).toEqual(['done'])
  receive(700)
  expect(await statusesOf(id)).toEqual(['done', 'done'])
})

test('after a part is paid by card the carrier collects the rest', async () => {
  await rule({ event: 'new', actions: [{ type: 'pay', amount: 'percent', value: '30', text: '{посилання}' }] })
  await preset('auto_ttn')
  const id = arrive()
  await runsOf(id)
  const code = inStore((store) => store.invoice.find('order', id)?.code)
  await ask(`POST /api/acquiring/${code}`, { outcome: 'pay' })
  await setStatus(id, 'received')
  expect(await statusesOf(id)).toEqual(['done', 'done'])
  expect(orderOf(id)?.collected).toBe(700)
})

test('no waybill collects what waits for the seller to credit it', async () => {
  await preset('auto_ttn')
  const id = arrive()
  const transfer = { shop_id: 1, provider: 'mono', amount: 200, payer: 'Ткач' } as const
  const { incoming } = inStore((store, at) => {
    receiveTransfer(store, { ...transfer, purpose: `Передоплата за замовлення №${id}` }, at)
    return { incoming: store.bankIncoming.all().at(-1)?.id }
  })
  await setStatus(id, 'received')
  expect(await statusesOf(id)).toEqual(['pending'])
  await ask(`POST /api/orders/${id}/mark-paid`, { source: 'mono', marketplace: 'prom', txn_id: incoming })
  pass(61)
  expect(await statusesOf(id)).toEqual(['done'])
  expect(orderOf(id)?.collected).toBe(800)
})

test('nothing is asked in advance once the parcel that collects it all has left', async () => {
  await rule({ event: 'new', delay: '1h', actions: [{ type: 'pay', method: 'iban', text: '{посилання}' }] })
  const id = await ship({ crm_note: 'uncollected' })
  pass(61)
  expect(await statusesOf(id)).toEqual(['skipped', 'done'])
})

test.each([30, 100])('%i percent paid after the waybill is not collected again', async (percent) => {
  await ask('PATCH /api/automations/standard/prepay_qr', { enabled: true, percent })
  await preset('auto_ttn')
  const id = arrive()
  await runsOf(id)
  await setStatus(id, 'received')
  expect(await statusesOf(id)).toEqual(['done', 'done'])
  const transfer = { shop_id: 1, provider: 'mono', amount: percent * 10, payer: 'Ткач' } as const
  inStore((store, at) => receiveTransfer(store, { ...transfer, purpose: `Оплата за замовлення №${id}` }, at))
  expect(orderOf(id)?.collected).toBe(1000 - percent * 10)
})

test.each([
  { event: 'new', actions: [{ type: 'ttn' }] },
  { event: 'new', actions: Array(6).fill({ type: 'task' }) },
  { event: 'new', actions: [{ type: 'task' }], delay: 'custom', delay_hours: 721 },
])('the rule %j is refused', async (fields) => {
  expect((await rule(fields)).status).toBe(400)
})

test.each([
  ['Скасуйте, вже не актуально', 'cancel'],
  ['Не скасовуйте', 'question'],
  ['Можна скасувати?', 'question'],
  ['Так, підтверджую', 'confirm'],
  ['Так, все вірно, можна відправляти', 'confirm'],
  ['+', 'confirm'],
  ['Дякую, чекаю на посилку!', 'confirm'],
  ['Добре, чекатиму на відправку', 'confirm'],
  ['Замовлення вже відправили', 'question'],
  ['Доброго дня', 'question'],
  ['Так, підтверджую, відправте у відділення 5', 'question'],
  ['Вже не треба, дякую', 'cancel'],
  ['Відмінно, дякую', 'question'],
  ['Коробка не потрібна', 'question'],
  ['Скасувати', 'cancel'],
  ['Добрий день. Прошу скасувати моє замовлення, передумала. Вибачте!', 'cancel'],
  ['Скасовувати не треба', 'question'],
  ['Я не просила скасувати', 'question'],
  ['Скасуйте лише одну чашку, решту залиште', 'question'],
  ['Так, скасуйте', 'question'],
  ['Не треба', 'question'],
])('«%s» is read as %s', (text, kind) => {
  expect(replyKindOf(text)).toBe(kind)
})

test.each([
  { action: { type: 'chat', text: 'Ваша знижка {знижка}' }, status: 400 },
  { action: { type: 'sms', text: 'Сплатіть: {посилання}' }, status: 400 },
  { action: { type: 'pay', text: 'Сплатіть {до_оплати} грн: {посилання}' }, status: 200 },
  { action: { type: 'telegram', text: 'Покупець: {імʼя}, {знижка}' }, status: 200 },
])('a text with $action.text is switched on only when a buyer can get it whole', async ({ action, status }) => {
  expect((await rule({ event: 'new', actions: [action] })).status).toBe(status)
  expect((await rule({ event: 'new', actions: [action], enabled: false })).status).toBe(200)
})

test('a buyer without a name is greeted without its comma', async () => {
  await rule({ event: 'new', actions: [{ type: 'chat', text: 'Вітаємо, {імʼя}! Разом {сума} грн.' }] })
  const id = arrive({ client_first_name: '', lines: [{ name: 'Чашка', price: 99.5, quantity: 1 }] })
  expect(await notesOf(id)).toEqual([expect.stringContaining('«Вітаємо! Разом 99,50 грн.»')])
})

test('a waybill is described in words, whatever variables the rule names', async () => {
  await rule({ event: 'confirmed', actions: [{ type: 'ttn', description: '{Товар} {сума}' }] })
  const id = arrive()
  await setStatus(id, 'received')
  await runsOf(id)
  expect(inStore((store) => store.npWaybill.get(orderOf(id)?.ttn ?? ''))?.description).toBe('Чашка')
})

test('what waits for its time is done as its rule stands by then', async () => {
  const task = (title: string) => ({ type: 'task', title })
  const actions = [task('Стара назва'), task('Незмінна'), { type: 'push', text: 'Зайве' }]
  await rule({ event: 'confirmed', delay: '1h', actions })
  const id = arrive()
  await setStatus(id, 'received')
  const { rules } = (await ask('GET /api/automations')).body
  const hours = { work_hours: true, work_from: 15, work_to: 18 }
  await ask(`PATCH /api/automations/${rules[0].id}`, { actions: [task('Незмінна'), task('Нова назва')], ...hours })
  pass(61)
  expect(await statusesOf(id)).toEqual(['pending,pending,skipped'])
  pass(3 * 60)
  expect(await statusesOf(id)).toEqual(['done,done,skipped'])
  // Each stays itself: of two messages the first may have gone by then, and must not go again.
  expect((await notesOf(id)).slice(0, 2)).toEqual(['Задача: «Нова назва»', 'Задача: «Незмінна»'])
})

test('what is cancelled after it was handed over without a parcel tells of none on its way back', async () => {
  await preset('returned_alert')
  const id = arrive({ marketplace: 'manual' })
  await setStatus(id, 'delivered')
  await setStatus(id, 'canceled')
  expect(orderOf(id)).toMatchObject({ status: 'canceled', return_state: 'handed_over' })
  expect(await runsOf(id)).toEqual([])
})

test('what is cancelled once the buyer has collected it comes back, though nobody had moved its status', async () => {
  changeShop({ auto_complete_delivery_prom: false })
  for (const event of ['canceled', 'returned']) await rule({ event, actions: [{ type: 'task' }] })
  const id = await ship()
  pass(10)
  await runsOf(id)
  await setStatus(id, 'canceled')
  expect((await runsOf(id)).at(-1)?.event).toBe('returned')
})

test.each([
  ['that promise to send it are held back', {}, 'uncollected', 'skipped'],
  ["in the seller's own words are sent", { text: 'Дякуємо, {імʼя}!' }, 'uncollected', 'done'],
  ['in his own words reach who has the goods', { text: 'Дякуємо, {імʼя}!' }, null, 'done'],
  ['in his own words spare who refused them', { text: 'Дякуємо, {імʼя}!' }, 'comesback', 'skipped'],
])('once the parcel has left, thanks %s', async (_what, own, crm_note, status) => {
  await ask('PATCH /api/automations/standard/thanks', { enabled: true, delay: '24h', ...own })
  const id = await ship({ crm_note })
  pass(25 * 60)
  const thanks = (await runsOf(id)).find(({ source }) => source === 'preset:thanks')
  expect(thanks?.status).toBe(status)
})

test.each([
  ['Київ, відділення №13', 'done'],
  ['м. Львів, НП 3', 'done'],
  ['Київ, Укрпошта, відділення 5', 'skipped'],
  ['Самовивіз у суботу', 'skipped'],
  ['Київ, вул. Саксаганського, буд. №5', 'skipped'],
])('an order by phone to «%s» gets its waybill by itself: %s', async (address, end) => {
  await preset('auto_ttn')
  const customer = { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112233' }
  const sale = { shop_id: 1, customer, address, items: [{ sku: 'TK-450', qty: 1 }] }
  const { id } = (await ask('POST /api/manual/orders', sale)).body
  await setStatus(id, 'received')
  expect(await statusesOf(id)).toEqual([end])
})

test('what came or waited while automatic waybills were paused gets its waybill once they go on', async () => {
  const turn = (enabled: boolean) => ask('PATCH /api/automations/standard/auto_ttn', { enabled })
  await turn(true)
  const awaiting = arrive({ payment_option_name: 'Оплата на рахунок' })
  await setStatus(awaiting, 'received')
  await runsOf(awaiting)
  await turn(false)
  const [accepted, fresh] = [arrive(), arrive()]
  await setStatus(accepted, 'received')
  await ask(`POST /api/orders/${awaiting}/mark-paid`, { source: 'manual' })
  pass(2 * 24 * 60)
  expect([await statusesOf(awaiting), await statusesOf(accepted)]).toEqual([['skipped'], []])
  await turn(true)
  await runsOf(accepted)
  expect([awaiting, accepted, fresh].map((id) => Boolean(orderOf(id)?.ttn))).toEqual([true, true, false])
})

test('an own rule that is switched on again makes no waybill that it has missed, until the seller says so', async () => {
  const actions = [{ type: 'ttn' }, { type: 'telegram', text: 'Зібрано' }]
  await rule({ event: 'confirmed', delay: '1h', actions })
  const own = inStore((store) => store.automationRule.all()[0]?.id)
  const id = arrive()
  await setStatus(id, 'received')
  await ask(`PATCH /api/automations/${own}`, { enabled: false })
  pass(61)
  expect(await statusesOf(id)).toEqual(['skipped,skipped'])
  await ask(`PATCH /api/automations/${own}`, { enabled: true })
  expect(await statusesOf(id)).toEqual(['skipped,skipped'])
  const [run] = (await ask('GET /api/automations/runs')).body.runs
  expect(run).toMatchObject({ status: 'skipped', is_missed: true })
  await ask(`POST /api/automations/runs/${run.id}/retry`)
  expect(await statusesOf(id)).toEqual(['done,skipped'])
})

test('goods that are brought to order hold their waybill back until they are there, the earliest order first', async () => {
  await preset('auto_ttn')
  const sku = 'BROUGHT'
  inStore((store, at) => {
    addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: 0 }, at)
    store.stock.put({ ...(store.stock.get(sku) ?? expect.fail()), on_order: true })
  })
  const lines = [{ sku, name: 'Килим', price: 700, quantity: 1 }]
  const [first, second] = [arrive({ lines }), arrive({ lines })]
  for (const id of [first, second]) await setStatus(id, 'received')
  const haveWaybill = async () => {
    await runsOf(first)
    return [first, second].map((id) => Boolean(orderOf(id)?.ttn))
  }
  expect(await haveWaybill()).toEqual([false, false])
  for (const made of [
    [true, false],
    [true, true],
  ]) {
    inStore((store, at) => receiveBatch(store, sku, { qty: 1, unit_cost: 7 }, { at, source: 'incoming_receive' }))
    pass(61)
    expect(await haveWaybill()).toEqual(made)
  }
})

test('the seller hears of goods that are not there as their waybill is made', async () => {
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  await preset('auto_ttn')
  const sku = 'SOLD-BEYOND'
  inStore((store, at) => addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: 1 }, at))
  const lines = [{ sku, name: 'Глек', price: 600, quantity: 1 }]
  const [last, beyond] = [arrive({ lines }), arrive({ lines })]
  for (const id of [last, beyond]) await setStatus(id, 'received')
  await runsOf(beyond)
  expect([last, beyond].map((id) => Boolean(orderOf(id)?.ttn))).toEqual([true, true])
  const told = (id: number) =>
    lettersTo('777').filter(
      (text) => text.includes('Немає на складі: Глек') && text.includes(orderOf(id)?.order_id ?? '?'),
    )
  expect([told(last).length, told(beyond).length]).toEqual([0, 1])
  const open = () => inStore((store) => store.task.where('order', beyond).filter((task) => !task.completed_at)).length
  expect(open()).toBe(1)
  await ask(`POST /api/orders/${beyond}/pack`)
  expect(open()).toBe(0)
  await ask('PATCH /api/me/telegram', { telegram_chat_id: null })
})

test('messages that a provider refuses go out once it is back, and an outage is told every day with its size', async () => {
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '779' })
  await rule({ event: 'new', actions: [{ type: 'sms', text: 'Вітаємо, refused' }] })
  const told = () => lettersTo('779').filter((text) => text.includes('не спрацювало, замовлення'))
  const ids: number[] = []
  for (let day = 0; day < 3; day++) {
    for (let count = 0; count < 3; count++) {
      ids.push(arrive({ phone: `+38067111${3000 + ids.length}` }))
      await runsOf(0)
    }
    expect(told()).toHaveLength(day + 1)
    pass(24 * 60 + 1)
  }
  expect(told().at(-1)).toMatch(/За добу не спрацювало \d+ раз/)

  const last = arrive({ phone: '+380671113999' })
  expect(await statusesOf(last)).toEqual(['failed'])
  inStore((store) => {
    for (const one of store.automationRule.all())
      store.automationRule.put({ ...one, actions: [{ type: 'sms', text: 'Вітаємо' }] })
  })
  pass(61)
  expect(await statusesOf(last)).toEqual(['done'])
  // Those of the first day have been tried often enough.
  expect(await statusesOf(ids[0] ?? 0)).toEqual(['failed'])
  await ask('PATCH /api/me/telegram', { telegram_chat_id: null })
})

test.each([
  ['in its own conversation', {}],
  ['in Telegram', { marketplace: 'telegram', order: null }],
])('a parcel whose buyer says %s that he wants it no more tells it where labels are printed', async (_where, place) => {
  const id = await ship({ status: 'pending' })
  const said = async () => {
    const { items } = (await ask('GET /api/np/ttn-today')).body
    const { ttn } = orderOf(id) ?? expect.fail()
    const waybill = items.find((one: { ttn: string }) => one.ttn === ttn)
    return [waybill.asks_to_cancel, (await ask(`GET /api/orders/${id}`)).body.asks_to_cancel]
  }
  expect(await said()).toEqual([false, false])
  for (const [text, isUnwanted] of [
    ['Передумала, не відправляйте', true],
    ['Добре, дякую', true],
    ['Ні, вибачте, відправляйте', false],
  ] as const) {
    inStore((store, at) => {
      const thread = openThread(store, { ...aboutOrder(store.order.get(id) ?? expect.fail()), ...place }, at)
      receiveChatMessage(store, thread.id, { text }, at)
    })
    expect(await said()).toEqual([isUnwanted, isUnwanted])
  }
})

test.each([
  ['there', {}],
  ['in Telegram', { marketplace: 'telegram', order: null }],
])(
  'a waybill that is made by itself names what its buyer wrote %s, and no task for a number that goes on by itself',
  async (_where, place) => {
    await ask('PATCH /api/me/telegram', { telegram_chat_id: '780' })
    await preset('auto_ttn')
    await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 5 })
    const id = arrive({ crm_note: 'nopush', client_notes: 'Кришка чорна' })
    inStore((store, at) => {
      const thread = openThread(store, { ...aboutOrder(store.order.get(id) ?? expect.fail()), ...place }, at)
      for (const text of ['Так, актуально', 'Помилилась, треба відділення №4'])
        receiveChatMessage(store, thread.id, { text }, at)
    })
    await runsOf(id)
    pass(6)
    expect((await notesOf(id)).join()).toContain('Номер ТТН ще не передано: Prom тимчасово не відповідає')
    const told = lettersTo('780').filter((text) => text.includes(`ТТН ${orderOf(id)?.ttn}`))
    expect(told).toEqual([
      expect.stringContaining(`Створено ТТН ${orderOf(id)?.ttn} для замовлення #${orderOf(id)?.order_id}`),
    ])
    expect(told[0]).toMatch(/писав: «Кришка чорна» «Помилилась, треба відділення №4»\./)
    expect(inStore((store) => store.task.where('order', id))).toEqual([])
    await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: false })
    await ask('PATCH /api/me/telegram', { telegram_chat_id: null })
  },
)

test('a reminder of an order without a waybill says that nobody has paid it yet', async () => {
  await rule({
    event: 'confirmed',
    conditions: { no_ttn: true },
    actions: [{ type: 'task', title: 'Відправити #{номер}' }],
  })
  const ids = [{ payment_option_name: 'Пром-оплата', payment_status: 'unpaid' as const }, {}].map(arrive)
  for (const id of ids) await setStatus(id, 'received')
  await runsOf(0)
  const titles = ids.flatMap((id) => inStore((store) => store.task.where('order', id).map(({ title }) => title)))
  expect(titles).toEqual(
    ids.map((id, place) => `Відправити #${orderOf(id)?.order_id}${place ? '' : ' (ще не оплачено)'}`),
  )
})

test('what a message has missed while it was off stands in the journal, and is sent when that is repeated', async () => {
  const accepted = async () => {
    const id = arrive({ phone: `+38067222${1000 + Math.floor(Math.random() * 8999)}` })
    await setStatus(id, 'received')
    return id
  }
  const never = await accepted()
  await preset('thanks')
  await ask('PATCH /api/automations/standard/thanks', { enabled: false })
  const missed = await accepted()
  await preset('thanks')
  expect([await statusesOf(never), await statusesOf(missed)]).toEqual([[], ['skipped']])
  const [run] = await runsOf(missed)
  // A weekend's lie further back than the journal's newest.
  await accepted()
  const { runs } = (await ask('GET /api/automations/runs?limit=1')).body
  expect(runs.map(({ id }: { id: number }) => id)).toContain(run?.id)
  await ask(`POST /api/automations/runs/${run?.id}/retry`)
  expect(await statusesOf(missed)).toEqual(['done'])
  // What nobody wanted then is not offered again after the next pause.
  await ask('PATCH /api/automations/standard/thanks', { enabled: false })
  const declined = await accepted()
  await preset('thanks')
  await ask('PATCH /api/automations/standard/thanks', { enabled: false })
  expect(await notesOf(declined)).toEqual([expect.not.stringContaining('вимкнено')])
})

test('only the ФОП that switches its receipts on again is offered those that it has missed', async () => {
  const turn = (shop: number, enabled: boolean) =>
    ask(`PATCH /api/shops/${shop}/automation/delivery`, { enabled, marketplace: 'manual' })
  const shops = [1, 3]
  for (const shop of shops) await turn(shop, true)
  for (const shop of shops) await turn(shop, false)
  const ids = shops.map((shop_id) => arrive({ marketplace: 'manual', shop_id, ttn: `2045000000000${shop_id}` }))
  inStore((store, at) => {
    for (const id of ids)
      trackParcel(store, store.order.get(id) ?? expect.fail(), { category: 'delivered', label: 'Отримано' }, at)
  })
  await turn(1, true)
  const { runs } = (await ask('GET /api/automations/runs')).body
  const isMissed = (id: number) =>
    runs.find((run: { order_id: string }) => run.order_id === orderOf(id)?.order_id).is_missed
  expect(ids.map(isMissed)).toEqual([true, false])
  await turn(1, false)
})

test('a waybill that its carrier refused is made once that answers again, unless its task was ticked off', async () => {
  await rule({ event: 'confirmed', actions: [{ type: 'ttn' }, { type: 'chat', text: 'Номер: {ТТН}' }] })
  const [later, settled] = [arrive({ crm_note: 'refused' }), arrive({ crm_note: 'refused' })]
  for (const id of [later, settled]) await setStatus(id, 'received')
  await runsOf(later)
  const tasks = (id: number) => inStore((store) => store.task.where('order', id))
  expect([tasks(later).length, tasks(settled).length]).toEqual([1, 1])
  await ask(`PATCH /api/tasks/${tasks(settled)[0]?.id}`, { completed: true })
  pass(61)
  await runsOf(later)
  expect(tasks(later)).toHaveLength(1)
  for (const id of [later, settled]) await ask(`PATCH /api/orders/${id}/crm-note`, { note: '' })
  pass(3 * 60)
  await runsOf(later)
  expect([later, settled].map((id) => Boolean(orderOf(id)?.ttn))).toEqual([true, false])
  expect(tasks(later)[0]?.completed_at).toBeTruthy()
  expect(await statusesOf(later)).toEqual(['done,done'])
})

test.each([
  { from: 60, to: 5, after: 10, isAccepted: true },
  { from: 5, to: 60, after: 10, isAccepted: false },
  { from: 60, to: 5, after: 10, isAccepted: true, isPaused: true },
  { from: 5, to: 60, after: 10, isAccepted: false, isPaused: true },
])(
  'an order that waits $from minutes to be accepted waits $to once these are chosen, paused: $isPaused',
  async (row) => {
    const choose = (minutes: number, enabled = true) =>
      ask('PATCH /api/shops/1/automation/auto-accept', { enabled, minutes })
    await choose(row.from)
    const id = arrive()
    pass(2)
    if (row.isPaused) await choose(row.to, false)
    await choose(row.to)
    pass(row.after)
    await runsOf(id)
    expect(orderOf(id)?.status === 'received').toBe(row.isAccepted)
    await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: false })
  },
)
