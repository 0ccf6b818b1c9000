import { expect, test } from 'vitest'
import type { OrderList } from '@/orders/order'
import { clock } from '../core/clock'
import { DAY, MINUTE } from '../core/days'
import { PROM_ORDER, startTestService } from '../testService'
import { arriveOrder, markLabelsPrinted, type NewOrder, trackParcel } from './orderFacts'

const { askAs, inStore } = startTestService()
const ask = askAs('owner')
const pass = (ms: number) => clock.setAhead(clock.ahead() + ms)

const ORDER = {
  ...PROM_ORDER,
  status: 'received',
  lines: [{ sku: 'TK-450', name: 'Термокружка', price: 500, quantity: 2 }],
}
const arrive = (known: Partial<NewOrder>) => inStore((store, at) => arriveOrder(store, { ...ORDER, ...known }, at).id)
const orderNo = (id: number) => inStore((store) => store.order.get(id) ?? expect.fail())
const send = (known: Partial<NewOrder>) => arrive({ ttn: `2045${Math.random().toString().slice(2, 12)}`, ...known })
function deliver(id: number): number {
  inStore((store, at) => {
    trackParcel(store, orderNo(id), { category: 'delivered', label: 'Отримано', actual_at: at }, at)
  })
  return id
}
const sell = (known: Partial<NewOrder>) => deliver(send(known))
async function waiting(...ids: number[]) {
  const { items } = (await ask('GET /api/orders/list?period=all&page_size=200&awaiting_fiscal=true')).body as OrderList
  return ids.map((id) => items.some((order) => order.id === id))
}
const PAID = { payment_option_name: 'Пром-оплата', payment_status: 'paid' } as const

test('a first register has no receipts to issue for what was sold before it, also once it is connected anew', async () => {
  const [before, onItsWay] = [sell({ shop_id: 2, ...PAID }), send({ shop_id: 2, ...PAID })]
  pass(MINUTE)
  const connect = () => ask('POST /api/shops/2/vchasno/setup', { token: 'vchasno-0123456789-0123456789', taxgrp: '2' })
  await connect()
  const after = sell({ shop_id: 2, ...PAID })
  expect(await waiting(before, deliver(onItsWay), after)).toEqual([false, false, true])
  await ask('DELETE /api/shops/2/checkbox')
  pass(MINUTE)
  await connect()
  expect(await waiting(before, after)).toEqual([false, true])
  expect((await ask(`POST /api/orders/${before}/fiscal-receipt`, {})).status).toBe(200)
})

test('what was paid before a first sync has brought it gets no second receipt by itself once it is taken', async () => {
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'prom' })
  await ask('PATCH /api/shops/1/automation/delivery-receipt', { enabled: true })
  const loaded_at = new Date(clock.now().getTime() + MINUTE).toISOString()
  const paid = { payment_option_name: 'Оплата на рахунок', payment_status: 'paid' } as const
  const orders = [send({ ...paid, loaded_at }), send(paid)]
  pass(2 * MINUTE)
  orders.forEach(deliver)
  await ask('GET /api/automations')
  expect(orders.map((id) => orderNo(id).fiscal !== null)).toEqual([false, true])
  await ask('PATCH /api/shops/1/automation/delivery-receipt', { enabled: false })
})

test('what was sold with a register still waits once that is connected anew, and meanwhile no receipt is issued', async () => {
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'manual' })
  const count = async () => (await ask('GET /api/orders/list?period=all&awaiting_fiscal=true')).body.total
  const before = await count()
  await ask('DELETE /api/shops/1/checkbox')
  const meanwhile = sell({ marketplace: 'manual', payment_option_name: 'Накладений платіж' })
  await ask('GET /api/automations')
  await ask('POST /api/shops/1/checkbox/setup', { license_key: 'checkbox-0123456789', pin_code: '1234' })
  expect([before > 100, await count()]).toEqual([true, before + 1])
  pass(DAY)
  await ask('GET /api/automations')
  expect(await waiting(meanwhile)).toEqual([true])
})

test('what waits at the register of a second cabinet’s ФОП still waits once that cabinet has its own', async () => {
  const id = sell({ shop_id: 3, ...PAID })
  pass(MINUTE)
  await ask('POST /api/shops/3/checkbox/setup', { license_key: 'checkbox-0123456789', pin_code: '1234' })
  expect(await waiting(id)).toEqual([true])
})

test('a first sync brings sales whose receipts were issued elsewhere', async () => {
  const loaded_at = new Date(clock.now().getTime() + MINUTE).toISOString()
  expect(await waiting(sell({ ...PAID, loaded_at }))).toEqual([false])
})

test('a new seller who connects his register finds no receipt of earlier sales to issue or to return', async () => {
  const seller = askAs('new')
  await seller('POST /api/shops', { name: 'Крамниця', prom_api_token: 'a'.repeat(40) })
  pass(2 * MINUTE)
  await seller('GET /api/shops')
  await seller('POST /api/shops/1/vchasno/setup', { token: 'register-0123456789', taxgrp: '2' })
  const totalOf = async (filter: string) => (await seller(`GET /api/orders/list?period=all&${filter}`)).body.total
  expect([await totalOf(''), await totalOf('awaiting_fiscal=true')]).toEqual([300, 0])
})

test('who issues the receipts of Prom’s payments is asked of the day when each was paid', async () => {
  const byProm = (enabled: boolean) => ask('PATCH /api/shops/1/automation/prom-pay-receipt', { enabled })
  await byProm(false)
  pass(MINUTE)
  const here = sell(PAID)
  pass(MINUTE)
  await byProm(true)
  pass(MINUTE)
  const there = sell(PAID)
  expect(await waiting(here, there)).toEqual([true, false])
  pass(MINUTE)
  await byProm(false)
  expect(await waiting(here, there)).toEqual([true, false])
})

test('an order that is closed as it is sent has its receipt and its thanks once the buyer has taken it', async () => {
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'prom' })
  const id = arrive({ payment_option_name: 'Накладений платіж' })
  const isOver = () =>
    inStore((store) => store.automationRun.where('order', id).some(({ event }) => event === 'delivered'))
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`, {})).body
  await ask(`PATCH /api/orders/${id}/status`, { status: 'delivered' })
  expect([await waiting(id), isOver()]).toEqual([[false], false])
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  pass(20 * MINUTE)
  await ask('GET /api/automations')
  expect(isOver()).toBe(true)
})

test('a sale that is paid weeks after its delivery has its receipt then', async () => {
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'other' })
  const id = sell({ marketplace: 'epicentr', status: 'new', payment_option_name: 'invoice', payment_status: 'unpaid' })
  for (let day = 0; day < 18; day++) {
    pass(DAY)
    await ask('GET /api/automations')
  }
  expect(orderNo(id).fiscal).toBeNull()
  await ask(`POST /api/orders/${id}/mark-paid`, { marketplace: 'epicentr' })
  await ask('GET /api/automations')
  expect(orderNo(id).fiscal?.fiscal_code).toBeTruthy()
})

test.each([
  [1, 2, false],
  [2, 1, true],
])('an order of ФОП %d that ФОП %d ships: a switch of the first ФОП alone issues its receipt: %s', async (...row) => {
  const [shop_id, fulfill_shop_id, isIssued] = row
  const on = (shop: number, enabled: boolean) =>
    ask(`PATCH /api/shops/${shop}/automation/delivery`, { enabled, marketplace: 'manual' })
  await on(1, true)
  await on(2, false)
  const id = sell({ marketplace: 'manual', shop_id, fulfill_shop_id, fulfill_manual: true })
  await ask(`POST /api/orders/${id}/mark-paid`, { marketplace: 'manual' })
  await ask('GET /api/automations')
  expect(Boolean(orderNo(id).fiscal?.fiscal_code)).toBe(isIssued)
})

test('a ФОП without Prom has no switch for its receipts: where he ships, that of the order’s own ФОП decides', async () => {
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'prom' })
  await ask('PATCH /api/shops/1/automation/delivery-receipt', { enabled: true })
  inStore(({ shop }) => {
    const other = shop.get(2) ?? expect.fail()
    shop.put({ ...other, secrets: { ...other.secrets, prom_api_token: undefined } })
  })
  const id = sell({ payment_status: 'paid', fulfill_shop_id: 2, fulfill_manual: true })
  await ask('GET /api/automations')
  expect(orderNo(id).fiscal?.fiscal_code).toBeTruthy()
})
