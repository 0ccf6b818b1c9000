import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, HOUR, kyivDay, kyivHour } from '../core/days'
import { commonBeside } from '../core/facts'
import { arriveOrder, changeStatus, type NewOrder } from '../orders/orderFacts'
import { PROM_ORDER, startTestService } from '../testService'

const { askAs, askAsStranger, inStore } = startTestService()
const ask = (address: string, body?: unknown) => askAs('owner')(address, body)

async function outside(form: string, values: Record<string, string>) {
  const { status } = await askAsStranger(`POST /outside/${form}`, { account: DEMO_ACCOUNTS.owner, ...values })
  expect(status).toBeLessThan(400)
}
const play = (service: string, answer: 'refuses' | 'works') => outside('refusal', { service, answer })

const arrive = (more: Partial<NewOrder> = {}) =>
  inStore((store, at) => arriveOrder(store, { ...PROM_ORDER, payment_option_name: 'Оплата на рахунок', ...more }, at))
const orderNow = (id: number) => inStore((store) => store.order.get(id) ?? expect.fail())
async function pass(hours: number) {
  clock.setAhead(clock.ahead() + hours * HOUR)
  await ask('GET /api/shops')
}
const NEW_KEY = { prom_api_token: '5f8e2c9b7a1d4036be5c71f9a8d2e604' }

test('a marketplace whose key has ended takes nothing and brings no orders; once it is renewed, what waited goes on', async () => {
  clock.setAhead(Date.parse(kyivHour(addDays(kyivDay(clock.now()), 1), 9)) - Date.now())
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true })
  await play('1 prom_api_token', 'refuses')
  const { id } = arrive()
  expect(await ask(`PATCH /api/orders/${id}/status`, { status: 'received' })).toMatchObject({
    status: 409,
    body: { detail: expect.stringContaining('Prom більше не приймає ключ') },
  })
  expect((await ask(`POST /api/orders/${id}/resync`)).status).toBe(409)
  const ofProm = () => inStore((store) => store.order.where('shop_id', 1).filter((one) => one.marketplace === 'prom'))
  const known = ofProm().length
  for (let count = 0; count < 30; count++) {
    await ask('POST /api/sync/all')
    await pass(1)
  }
  expect(ofProm()).toHaveLength(known)
  expect(orderNow(id).status).toBe('pending')
  const letters = inStore((store) => commonBeside(store).letter.where('to', '777'))
  expect(letters.filter(({ text }) => text.includes('нові замовлення звідти не надходять'))).toHaveLength(2)
  await ask('PATCH /api/shops/1', NEW_KEY)
  await pass(1)
  expect(orderNow(id).status).toBe('received')
})

test('a sync that every marketplace has refused makes nothing look newer', async () => {
  const seenAt = async () => (await ask('GET /api/sync/state')).body.rozetka_orders.last_synced_at
  await ask('POST /api/sync/rozetka/all')
  await pass(1)
  const before = await seenAt()
  for (const answer of ['refuses', 'works'] as const) {
    await play('1 rozetka_api_token', answer)
    const { status, text } = await ask('POST /api/sync/rozetka/all')
    expect([status, text.includes('більше не приймає ключ')]).toEqual(answer === 'refuses' ? [409, true] : [200, false])
    await pass(1)
    expect((await seenAt()) === before).toBe(answer === 'refuses')
  }
})

test('what came to an account while its key had ended pays its order once that is renewed', async () => {
  const { id, order_id } = arrive()
  await play('1 mono_token', 'refuses')
  const paid = clock.ms() / 1000
  await outside('transfer', { bank: '1:mono', amount: '1000', purpose: `замовлення №${order_id}`, payer: 'Ткач Олена' })
  await pass(5)
  expect(orderNow(id).payment_status).not.toBe('paid')
  expect((await ask('GET /api/shops/1/mono/incoming')).body.detail).toContain('Token')
  await ask('POST /api/shops/1/mono/setup', { token: 'u-0123456789abcdef' })
  await pass(0)
  expect(orderNow(id).payment_status).toBe('paid')
  const { incoming } = (await ask('GET /api/shops/1/mono/incoming')).body
  expect(incoming[0].amount_uah).toBe(1000)
  expect(incoming[0].time - paid).toBeLessThan(60)
})

test('a receipt that the tax office refuses is issued by itself once it answers again', async () => {
  inStore((store) => store.shop.put({ ...(store.shop.get(1) ?? expect.fail()), auto_receipt_delivery_rozetka: true }))
  const order = arrive({ marketplace: 'rozetka', payment_status: 'paid', status: 26 })
  const { id } = order
  await play('1 vchasno_token', 'refuses')
  const refused = await ask(`POST /api/orders/${id}/fiscal-receipt`, {})
  expect(refused).toMatchObject({ status: 409, body: { detail: expect.stringContaining('Податкова') } })
  inStore((store, at) => changeStatus(store, order, 6, at))
  await pass(30)
  expect(orderNow(id).fiscal).toBeFalsy()
  await play('1 vchasno_token', 'works')
  await pass(1)
  expect(orderNow(id).fiscal?.fiscal_code).toBeTruthy()
})

test('what was sent while its marketplace took no key is accepted there later, unless it was called off', async () => {
  const places = [['rozetka', 1, 26] as const, ['epicentr', 'new', 'confirmed_by_merchant'] as const]
  for (const [marketplace, status, accepted] of places) {
    await play(`1 ${marketplace}_api_token`, 'refuses')
    const [sent, calledOff] = [arrive({ marketplace, status }), arrive({ marketplace, status })]
    for (const { id } of [sent, calledOff])
      expect((await ask(`POST /api/orders/${id}/np-auto`)).body).toMatchObject({ pushed_to_marketplace: false })
    await ask(`DELETE /api/orders/${calledOff.id}/ttn`)
    await pass(5)
    await play(`1 ${marketplace}_api_token`, 'works')
    await pass(0)
    expect([sent, calledOff].map(({ id }) => orderNow(id).status)).toEqual([accepted, status])
  }
})

test('no receipt comes late for a waybill that was taken out meanwhile', async () => {
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'paid_ttn' })
  await play('1 vchasno_token', 'refuses')
  const paid = { payment_option_name: 'Пром-оплата', payment_status: 'paid', status: 'received' } as const
  const [kept, takenOut] = [arrive(paid).id, arrive(paid).id]
  for (const id of [kept, takenOut]) await ask(`POST /api/orders/${id}/np-auto`)
  await pass(2)
  await ask(`DELETE /api/orders/${takenOut}/ttn`)
  await play('1 vchasno_token', 'works')
  await pass(2)
  expect([kept, takenOut].map((id) => Boolean(orderNow(id).fiscal?.fiscal_code))).toEqual([true, false])
})

test('who writes to many buyers while the SMS balance is empty is told so', async () => {
  await play('1 sms_api_token', 'refuses')
  const messages = ['380671112233', '380671112244'].map((phone) => ({ phone, text: 'Знижка' }))
  const answer = await ask('POST /api/sms/bulk-send', { channel: 'sms', messages })
  expect(answer).toMatchObject({ status: 400, body: { detail: expect.stringContaining('балансі немає коштів') } })
  await play('1 sms_api_token', 'works')
})

test('while Nova Poshta takes no key, the seller hears of that once a day, and the waybills are made once it does', async () => {
  await ask('PATCH /api/automations/standard/auto_ttn', { enabled: true })
  await play('1 np_api_key', 'refuses')
  expect((await ask('GET /api/np/test?shop_id=1')).status).toBe(400)
  expect((await ask('GET /api/shops')).body.shops[0].ended_keys).toContain('Нова Пошта')
  const orders = [1, 2, 3].map(
    (buyer) =>
      arrive({ status: 'received', payment_option_name: 'Накладений платіж', phone: `+38067111500${buyer}` }).id,
  )
  for (let hour = 0; hour < 30; hour++) await pass(1)
  const told = inStore((store) => commonBeside(store).letter.where('to', '777')).filter(({ text }) =>
    /Нова Пошта.*ТТН не створюються|ТТН вручну.*Нова Пошта/.test(text),
  )
  expect(told.map(({ text }) => text)).toEqual(Array(2).fill(expect.stringContaining('Нова Пошта більше не приймає')))
  expect(orders.flatMap((id) => inStore((store) => store.task.where('order', id)))).toEqual([])
  await play('1 np_api_key', 'works')
  await pass(1)
  expect(orders.filter((id) => !orderNow(id).ttn)).toEqual([])
})
