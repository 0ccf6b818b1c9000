import { expect, test } from 'vitest'
import type { CustomerRecord } from '@/crm/customer'
import type { PipelineStageRecord } from '@/crm/pipeline'
import { endCall, startCall } from '../conversations/callFacts'
import { pbxOf } from '../conversations/telephonyFacts'
import { clock } from '../core/clock'
import { DAY, later } from '../core/days'
import { commonBeside } from '../core/facts'
import { startTestService } from '../testService'
import { makeTask, type TaskFacts } from './taskFacts'
import { remindOfTasks } from './taskReminders'

const { askAs, addMember, inStore } = startTestService()
const ask = askAs('owner')
const inMinutes = (minutes: number) => new Date(clock.now().getTime() + minutes * 60_000)
const lettersWith = (words: string) =>
  inStore((store) => commonBeside(store).letter.all()).filter(({ text }) => text.includes(words))
const bestBuyer = async (): Promise<CustomerRecord> =>
  (await ask('GET /api/customers?sort=total_orders&limit=1')).body.items[0]

test('list, card and order card tell the same of a buyer, whose phone is found however it is typed', async () => {
  const buyer = await bestBuyer()
  const order = inStore((store) => store.order.find('customer_id', buyer.id))
  const figures = { orders: buyer.total_orders, spent: buyer.total_spent_uah }
  expect((await ask(`GET /api/orders/${order?.id}`)).body.buyer_repeat).toMatchObject(figures)
  expect((await ask(`GET /api/customers/${buyer.id}`)).body).toMatchObject(buyer)
  const typed = buyer.phone.replace(/^\+38(\d{3})(\d{3})/, '($1) $2-')
  expect((await ask(`GET /api/customers?q=${encodeURIComponent(typed)}`)).body.items).toEqual([buyer])
})

test('the base counts all orders, as it counts buyers whose only order was cancelled', async () => {
  const { total_customers, total_orders } = (await ask('GET /api/customers/stats/summary')).body
  const orders = inStore((store) => store.order.all()).filter(({ customer_id }) => customer_id !== null)
  expect(total_orders).toBe(orders.length)
  expect(total_orders).toBeGreaterThanOrEqual(total_customers)
})

test('a buyer is called as the seller has typed it last, found by earlier names too, and goes with his last order', async () => {
  const phone = '+380631230987'
  async function order(name: string): Promise<number> {
    const [first_name = '', last_name = ''] = name.split(' ')
    const items = [{ sku: 'TK-450', qty: 1 }]
    return (await ask('POST /api/manual/orders', { customer: { first_name, last_name, phone }, items })).body.id
  }
  const orders = [await order(''), await order('Орися Верес'), await order('Орися Гай')]
  const { items } = (await ask(`GET /api/customers?q=${encodeURIComponent('Гай Орися')}`)).body
  expect(items).toMatchObject([{ name: 'Орися Гай', phone, total_orders: 3 }])
  const link = { linked_type: 'customer', linked_id: String(items[0].id), linked_label: 'Орися Верес' }
  const task = (await ask('POST /api/tasks', { title: 'Подзвонити завтра', ...link })).body
  expect(task.linked_label).toBe('Орися Гай')
  const found = async () => (await ask(`GET /api/customers?q=${encodeURIComponent('Верес Орися')}`)).body.items
  expect(await found()).toEqual(items)
  expect((await ask(`DELETE /api/manual/orders/${orders.pop()}`)).status).toBe(200)
  expect(await found()).toMatchObject([{ name: 'Орися Верес', total_orders: 2 }])
  for (const id of orders) expect((await ask(`DELETE /api/manual/orders/${id}`)).status).toBe(200)
  expect(await found(), 'who is still to be called').toMatchObject([{ phone }])
  await ask(`PATCH /api/tasks/${task.id}`, { completed: true })
  await ask(`DELETE /api/manual/orders/${await order('Орися Верес')}`)
  expect([await found(), inStore((store) => store.customerPhone.get(phone))]).toEqual([[], undefined])
})

test('who has lost his last order stays while the seller keeps anything of him, and is forgotten the day after', async () => {
  const phone = '+380631230989'
  const customer = { first_name: 'Орися', last_name: 'Гай', phone }
  const { id } = (await ask('POST /api/manual/orders', { customer, items: [{ sku: 'TK-450', qty: 1 }] })).body
  const find = async () => (await ask(`GET /api/customers?q=${encodeURIComponent(phone)}`)).body.items
  const [{ id: buyer }] = await find()
  const change = (kept: object) => ask(`PATCH /api/customers/${buyer}`, kept)
  const [stage] = (await ask('GET /api/pipelines/1')).body.stages
  const card = { pipeline_id: 1, stage_id: stage.id, title: 'Орися Гай', customer_id: buyer }
  const deal = (await ask('POST /api/pipelines/cards', card)).body.id
  await ask(`DELETE /api/manual/orders/${id}`)
  await change({ notes: 'Просить знижку' })
  expect(await find(), 'a deal and a note').toHaveLength(1)
  await ask(`DELETE /api/pipelines/cards/${deal}`)
  expect(await find(), 'a note').toHaveLength(1)
  await change({ tags: ['опт'] })
  await change({ notes: '' })
  expect(await find(), 'a tag').toHaveLength(1)
  await change({ tags: [] })
  expect(await find()).toEqual([])
  expect((await change({ notes: 'Передумав' })).status, 'typed anew in the open card').toBe(200)
  expect(await find()).toHaveLength(1)

  await change({ notes: '' })
  const count = () => inStore((store) => store.customer.all().length)
  const before = count()
  clock.setAhead(clock.ahead() + DAY)
  await find()
  expect([count(), inStore((store) => store.customerPhone.get(phone))]).toEqual([before - 1, undefined])
  clock.setAhead(clock.ahead() - DAY)
})

test('who has moved is shown at the new branch; a first name alone takes no surname away', async () => {
  const [phone, items] = ['+380631230988', [{ sku: 'TK-450', qty: 1 }]]
  const order = (branch: number, first_name = 'Оксана', last_name = 'Левчук') => {
    const customer = { first_name, last_name, phone }
    return ask('POST /api/manual/orders', { customer, items, address: `Київ, Відділення №${branch}` })
  }
  for (const branch of [13, 13, 13, 4]) await order(branch)
  await order(4, 'Оксана', '')
  await order(4, 'Ксеня', '')
  const id = inStore((store) => store.customerPhone.get(phone)?.customer)
  const { name, delivery_preference } = (await ask(`GET /api/customers/${id}`)).body
  expect([name, delivery_preference.warehouse]).toEqual(['Оксана Левчук', 'Відділення №4'])
})

test('hidden spend is in no answer, no file and no sort order', async () => {
  addMember('discreet', { sections: ['customers'], actions: ['bulk_export'], hidden_fields: ['ltv'] })
  const member = askAs('discreet')
  for (const address of [
    'customers',
    'customers/stats/summary',
    `customers/${(await bestBuyer()).id}`,
    'export/customers',
  ]) {
    const { status, text } = await member(`GET /api/${address}`)
    expect([status, /spent|avg_|Витрачено/.test(text)], address).toEqual([200, false])
  }
  const ids = (await member('GET /api/customers?sort=total_spent_uah&order=asc')).body.items.map(
    ({ id }: CustomerRecord) => id,
  )
  expect(ids).toEqual(ids.toSorted((one: number, other: number) => one - other))
})

test('a member kept to one ФОП sees only its buyers; one with only orders opens a card, but not the base', async () => {
  addMember('kept', { sections: ['customers'], actions: [], shops: [2] })
  const own = inStore((store) => store.order.where('shop_id', 2)).flatMap((order) => order.customer_id ?? [])
  const foreign = inStore((store) => store.customer.all()).find(({ id }) => !own.includes(id))
  expect((await askAs('kept')('GET /api/customers')).body.total).toBe(new Set(own).size)
  expect((await askAs('kept')(`GET /api/customers/${foreign?.id}`)).status).toBe(404)
  expect((await askAs('packer')(`GET /api/customers/${foreign?.id}`)).status).toBe(200)
  expect((await askAs('packer')('GET /api/customers')).status).toBe(403)
})

test('a member kept to one ФОП reads the same smaller figures on the order card as on the buyer’s', async () => {
  addMember('narrow', { sections: ['orders'], actions: [], shops: [2] })
  const member = askAs('narrow')
  const order = inStore((store) =>
    store.order
      .where('shop_id', 2)
      .find(
        ({ customer_id }) =>
          customer_id &&
          store.order.where('customer_id', customer_id).some((one) => one.shop_id !== 2 && one.status === 'delivered'),
      ),
  )
  const card = `GET /api/customers/${order?.customer_id}`
  const { total_orders: orders, total_spent_uah: spent } = (await member(card)).body
  expect(spent).toBeLessThan((await ask(card)).body.total_spent_uah)
  expect((await member(`GET /api/orders/${order?.id}`)).body.buyer_repeat).toMatchObject({ orders, spent })
})

test('events of one moment are neither lost nor doubled between pages of the history', async () => {
  const { id } = await bestBuyer()
  const at = clock.now().toISOString()
  for (const title of 'абвгд')
    inStore((store) => makeTask(store, { title, linked_type: 'customer', linked_id: id }, at))
  const paged = []
  for (let before: string | null = ''; before !== null; ) {
    const { body } = await ask(`GET /api/customers/${id}/timeline?limit=2&before=${encodeURIComponent(before)}`)
    paged.push(...body.items)
    before = body.next_before
  }
  expect(paged).toEqual((await ask(`GET /api/customers/${id}/timeline?limit=200`)).body.items)
})

test('a bulk message counts an unreadable phone as failed; a refusal sends nothing', async () => {
  const send = (text: string) =>
    ask('POST /api/sms/bulk-send', {
      channel: 'sms',
      messages: ['380671112233', '12'].map((phone) => ({ phone, text })),
    })
  expect((await send('Знижка сьогодні')).body).toEqual({ sent: 1, failed: 1 })
  expect((await send('Знижка refused')).status).toBe(400)
  const journal = inStore((store) => store.action.all().map(({ summary }) => summary))
  expect(journal.filter((text) => text.startsWith('Розсилка'))).toEqual(['Розсилка покупцям (SMS): 1'])
  expect(lettersWith('Знижка')).toHaveLength(1)
})

test('each due time is reminded of once; a done task and one made overdue never are', async () => {
  const make = async (title: string, minutes: number) =>
    (await ask('POST /api/tasks', { title, due_at: inMinutes(minutes) })).body.id
  const pass = (minutes: number) =>
    inStore((store) => remindOfTasks({ store, common: commonBeside(store), now: inMinutes(minutes), at: '' }))
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '51234567' })
  const id = await make('Проба вчасна', 30)
  await make('Проба запізніла', -5)
  await ask(`PATCH /api/tasks/${await make('Проба зроблена', 30)}`, { completed: true })
  pass(19)
  expect(lettersWith('Проба')).toHaveLength(0)
  pass(21)
  await ask(`PATCH /api/tasks/${id}`, {
    title: 'Проба вчасна',
    due_at: (await ask(`GET /api/tasks/${id}`)).body.due_at,
  })
  pass(25)
  expect(lettersWith('Проба')).toHaveLength(1)
  await ask(`PATCH /api/tasks/${id}`, { due_at: inMinutes(90) })
  pass(85)
  expect(lettersWith('Проба')).toHaveLength(2)
})

test('a bare date is nine in Kyiv, also when the clock changes; a task due that day keeps its time', async () => {
  const { body } = await ask('POST /api/tasks', { title: 'З телефона', due_at: '2027-03-28' })
  expect(body.due_at).toBe('2027-03-28T06:00:00.000Z')
  await ask(`PATCH /api/tasks/${body.id}`, { due_at: '2027-03-27T22:30:00Z' })
  expect((await ask(`PATCH /api/tasks/${body.id}`, { due_at: '2027-03-28' })).body.due_at).toBe(
    '2027-03-27T22:30:00.000Z',
  )
})

test('a task that the phone sets for today is not overdue at once', async () => {
  const ahead = clock.ahead()
  clock.setAhead(Date.parse('2027-03-10T12:20:00Z') - Date.now())
  const { body } = await ask('POST /api/tasks', { title: 'Сьогодні', due_at: '2027-03-10' })
  clock.setAhead(ahead)
  expect(body.due_at).toBe('2027-03-10T13:00:00.000Z')
})

test('the counts are the lengths of the lists', async () => {
  const counts = (await ask('GET /api/tasks/counts')).body
  for (const due of ['overdue', 'today', 'week'])
    expect((await ask(`GET /api/tasks?due=${due}&include_subtasks=true`)).body.items).toHaveLength(counts[due])
})

test('a member kept to one ФОП sees and hears of no task about the others, unless it is his own', async () => {
  const { id: user } = addMember('helper', { sections: ['tasks', 'orders'], actions: [], shops: [2] })
  const member = askAs('helper')
  await member('POST /api/push/devices', { token: 'helper-phone', platform: 'ios' })
  const at = clock.now().toISOString()
  const titles = inStore((store) => {
    const [own, closed] = [2, 1].map((shop) => store.order.where('shop_id', shop).at(-1) ?? expect.fail())
    const { id: buyer } =
      store.customer.all().find(({ id }) => store.order.where('customer_id', id).every((one) => one.shop_id === 1)) ??
      expect.fail()
    const missed = (shop_id: number, phone: string) => {
      endCall(store, startCall(store, pbxOf(store, shop_id, 'binotel'), { direction: 'in', phone }, at), at)
      return { missed_phone: phone }
    }
    const about = (linked_type: 'customer' | 'order', linked_id: number | string) => ({ linked_type, linked_id })
    const tasks: [title: string, about: Partial<TaskFacts>, isSeen: boolean][] = [
      ['про нікого', {}, true],
      ['про своє замовлення', about('order', own?.order_id ?? ''), true],
      ['про чуже замовлення', about('order', closed?.order_id ?? ''), false],
      ['про чужого покупця', about('customer', buyer), false],
      ['доручена', { ...about('customer', buyer), assignee_id: user }, true],
      ['власна', { ...about('customer', buyer), author_id: user }, true],
      ['дзвінок до свого ФОПа', missed(2, '+380990002201'), true],
      ['дзвінок до чужого ФОПа', missed(1, '+380990002202'), false],
    ]
    return tasks.map(([title, known, isSeen]) => {
      const { id } = makeTask(store, { title, due_at: later(at, 60_000), ...known }, at)
      makeTask(store, { title: `крок ${title}`, parent_task_id: id }, at)
      return { id, title, isSeen }
    })
  })
  const { body } = await member('GET /api/tasks?include_subtasks=true')
  const pushes = lettersWith('Нагадування').filter(({ to }) => to.startsWith('helper@'))
  const seen = body.items.map(({ title }: TaskFacts) => title)
  for (const { id, title, isSeen } of titles) {
    expect([seen.includes(title), seen.includes(`крок ${title}`)], title).toEqual([isSeen, isSeen])
    expect(pushes.filter(({ text }) => text.includes(title)).length, title).toBe(Number(isSeen))
    expect((await member(`PATCH /api/tasks/${id}`, { title })).status, title).toBe(isSeen ? 200 : 404)
  }
})

test('missed calls of one number make one task, which a try is noted in and a talk closes', () => {
  const phone = '+380990001122'
  const at = clock.now().toISOString()
  const call = (direction: 'in' | 'out', isTaken = false) =>
    inStore((store) => {
      const [pbx] = store.pbx.where('missed_alerts', true)
      const begun = startCall(store, pbx ?? expect.fail(), { direction, phone }, at)
      endCall(store, { ...begun, answered_at: isTaken ? at : null }, later(at, 60_000))
      return store.task.where('missed_phone', phone)
    })
  const isUnreturned = () =>
    inStore((store) => store.call.where('phone', phone).some((one) => !one.returned_at && one.direction === 'in'))
  call('in')
  expect(call('in')).toMatchObject([{ title: 'Передзвонити', completed_at: null }])
  expect(call('out')).toMatchObject([{ completed_at: null, description: expect.stringContaining('без відповіді') }])
  expect(isUnreturned()).toBe(false)
  expect(call('out', true)).toMatchObject([{ completed_at: later(at, 60_000) }])
})

const board = async (): Promise<PipelineStageRecord[]> => (await ask('GET /api/pipelines/1')).body.stages

test('a deal is closed while it lies in a won stage, and keeps its place when it is edited', async () => {
  const stages = await board()
  const [first, won] = [stages[0], stages.find(({ is_won }) => is_won)]
  const id = first?.cards[0]?.id
  const change = async (fields: object) => {
    await ask(`PATCH /api/pipelines/cards/${id}`, fields)
    return (await board()).flatMap(({ cards }) => cards).find((card) => card.id === id)
  }
  expect(await change({ title: 'Інша назва', stage_id: first?.id })).toMatchObject({ position: 1 })
  expect((await change({ stage_id: won?.id }))?.closed_at).toBeTruthy()
  expect(await change({ stage_id: first?.id, position: 3 })).toMatchObject({ closed_at: null, position: 3 })
})

test('a stage goes only with a place for its cards', async () => {
  const [first, second] = await board()
  expect((await ask(`DELETE /api/pipelines/stages/${first?.id}`)).status).toBe(409)
  await ask(`DELETE /api/pipelines/stages/${first?.id}?move_cards_to_stage_id=${second?.id}`)
  expect((await board())[0]?.cards_count).toBe((first?.cards_count ?? 0) + (second?.cards_count ?? 0))
})

test('a new account has a pipeline; a member learns its stages, but no deal and no sum', async () => {
  expect((await askAs('new')('GET /api/pipelines')).body.items).toHaveLength(1)
  const { body, text } = await askAs('packer')('GET /api/pipelines/1')
  expect(text).not.toContain('cards')
  const deal = { pipeline_id: 1, stage_id: body.stages[0].id, title: 'Із замовлення' }
  expect((await askAs('packer')('POST /api/pipelines/cards', deal)).status).toBe(200)
})
