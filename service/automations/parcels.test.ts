import { expect, test } from 'vitest'
import { clock } from '../core/clock'
import { isSale } from '../orders/orderEconomics'
import { arriveOrder, changeStatus, markLabelsPrinted, type NewOrder, saveParcel } from '../orders/orderFacts'
import { PROM_ORDER, startTestService } from '../testService'

const { askAs, inStore, forgetDroppers } = startTestService()
forgetDroppers()
const ask = askAs('owner')
const pass = (minutes: number) => clock.setAhead(clock.ahead() + minutes * 60_000)
const bringDue = () => ask('GET /api/automations')
const orderOf = (id: number) => inStore((store) => store.order.get(id))

const GOODS = { sku: 'TK-450', name: 'Термокружка', price: 500, quantity: 2 }
const ORDER = { ...PROM_ORDER, status: 'received', lines: [GOODS] }
/** Its parcel has its label. */
async function ship(crm_note: string | null, known: Partial<NewOrder> = {}) {
  const { id } = inStore((store, at) => arriveOrder(store, { ...ORDER, ...known, crm_note }, at))
  await send(id)
  return id
}
async function send(id: number) {
  const { ttn } = (await ask(`POST /api/orders/${id}/np-auto`)).body
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
}
const inStock = () => inStore((store) => store.stock.get(GOODS.sku)?.qty ?? expect.fail())
const deferReturns = (defer_stock_return_until_delivered: boolean, id = 1) =>
  inStore((store) => store.shop.put({ ...(store.shop.get(id) ?? expect.fail()), defer_stock_return_until_delivered }))
const DAY = 24 * 60
const TAKEN = { moved: -2, payment: 'paid', isSale: true, category: 'delivered' }
const BACK = { moved: 0, payment: '', isSale: false, category: 'returned' }
test.each([
  { kind: 'collected', end: TAKEN },
  { kind: 'refused', crm_note: 'comesback', end: BACK },
  { kind: 'never collected', crm_note: 'uncollected', days: 20, end: BACK },
  {
    kind: 'cancelled on its way',
    onItsWay: (id: number) => ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'duplicate' }),
    end: BACK,
  },
  {
    kind: 'refused, taken back by hand and sent anew',
    crm_note: 'comesback',
    onItsWay: async (id: number) => {
      pass(5)
      await bringDue()
      await ask(`POST /api/orders/${id}/return-to-stock`)
      expect(orderOf(id)?.return_state).toBe('received_back')
      await ask(`DELETE /api/orders/${id}/ttn`)
      await ask(`PATCH /api/orders/${id}/crm-note`, { note: '' })
      await send(id)
    },
    end: TAKEN,
  },
  {
    kind: 'cancelled on its way, and sent anew before it is back',
    async onItsWay(id: number) {
      await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'duplicate' })
      await ask(`DELETE /api/orders/${id}/ttn`)
      // No waybill is made for it here.
      await ask(`PATCH /api/orders/${id}/ttn`, { ttn: '20451111222233' })
    },
    days: 5,
    end: { ...TAKEN, isSale: false },
  },
  {
    kind: 'refused, and cancelled with its next waybill unsent',
    crm_note: 'comesback',
    async onItsWay(id: number) {
      pass(5)
      await bringDue()
      await ask(`DELETE /api/orders/${id}/ttn`)
      await ask(`POST /api/orders/${id}/np-auto`)
      await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'duplicate' })
    },
    async after(id: number) {
      expect(orderOf(id)).toMatchObject({ stock_deducted: true, return_state: 'back_in_transit' })
      await ask(`DELETE /api/orders/${id}/ttn`)
      await ask(`POST /api/orders/${id}/return-to-stock`)
      await ask(`PATCH /api/orders/${id}/ttn`, { ttn: '20450000000078' })
      await ask(`DELETE /api/orders/${id}/ttn`)
      pass(DAY)
    },
    end: { ...BACK, category: undefined },
  },
  {
    kind: 'cancelled on its way, back, and sold after all',
    onItsWay: (id: number) => ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'duplicate' }),
    after: async (id: number) => {
      inStore((store, at) => changeStatus(store, store.order.get(id) ?? expect.fail(), 'received', at))
      pass(5 * DAY)
      await bringDue()
    },
    end: { moved: -2, payment: '', isSale: true, category: undefined },
  },
  {
    kind: 'cancelled on its way, back, and sold after all with its next waybill',
    async onItsWay(id: number) {
      deferReturns(true)
      await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'duplicate' })
    },
    async after(id: number) {
      deferReturns(false)
      expect(orderOf(id)?.return_state).toBe('received_back')
      await ask(`PATCH /api/orders/${id}/ttn`, { ttn: '20450000000077' })
      inStore((store, at) => changeStatus(store, store.order.get(id) ?? expect.fail(), 'received', at))
      pass(5 * DAY)
      await bringDue()
    },
    end: TAKEN,
  },
  {
    kind: "the customer's return by Nova Poshta",
    after: (id: number) => ask(`POST /api/orders/${id}/customer-return`, { ttn: '2045 0000 0000 01' }),
    end: { moved: 0, payment: 'paid', isSale: false, category: 'delivered' },
  },
  {
    kind: "the customer's return, where the ФОП that has sent the parcel looks at the goods first",
    known: { fulfill_shop_id: 2, fulfill_manual: true },
    async after(id: number) {
      deferReturns(true, 2)
      await ask(`POST /api/orders/${id}/customer-return`, { ttn: '2045 0000 0000 02' })
      pass(20)
      await bringDue()
      deferReturns(false, 2)
      expect(orderOf(id)?.customer_return).toMatchObject({ state: 'waiting', np_status: 'Відправлення отримано' })
      expect(orderOf(id)?.stock_deducted).toBe(true)
      await ask(`POST /api/orders/${id}/customer-return/receive`)
    },
    end: { moved: 0, payment: 'paid', isSale: false, category: 'delivered' },
  },
  {
    kind: "the customer's return by somebody else",
    after: async (id: number) => {
      await ask(`POST /api/orders/${id}/customer-return`, { ttn: 'MR-12345' })
      pass(DAY)
      expect(orderOf(id)?.customer_return?.state).toBe('waiting')
      await ask(`POST /api/orders/${id}/customer-return/receive`)
    },
    end: { moved: 0, payment: 'paid', isSale: false, category: 'delivered' },
  },
  {
    kind: 'exchanged, with the other goods sent before the first ones are back',
    async after(id: number) {
      await ask(`POST /api/orders/${id}/customer-return`, { ttn: 'MR-12346' })
      const before = inStock()
      await ask(`DELETE /api/orders/${id}/ttn`)
      await send(id)
      expect(inStock()).toBe(before - 2)
      pass(20)
      await ask(`POST /api/orders/${id}/customer-return/receive`)
    },
    end: TAKEN,
  },
])('what becomes of a parcel: $kind', async ({ crm_note = null, known, days = 0, onItsWay, after, end }) => {
  const before = inStock()
  const id = await ship(crm_note, known)
  pass(2)
  await bringDue()
  await onItsWay?.(id)
  pass(20 + days * DAY)
  await bringDue()
  await after?.(id)
  pass(20)
  await bringDue()
  const order = orderOf(id) ?? expect.fail()
  const { payment_status: payment, parcel } = order
  expect({ moved: inStock() - before, payment, isSale: isSale(order), category: parcel?.category }).toEqual(end)
  const isTaken = end.moved < 0
  expect([order.stock_deducted, order.return_state]).toEqual([isTaken, isTaken && !end.isSale ? 'handed_over' : null])
  expect(inStore((store) => store.parcelTrip.get(id))).toBeUndefined()
})

test('an own order is accepted once its parcel travels, done once it is collected, and open where nobody did that', async () => {
  const ids = [{ status: 'pending' }, { status: 'paid' }, { status: 'pending', crm_note: 'comesback' }].map((more) =>
    inStore((store, at) => arriveOrder(store, { ...ORDER, marketplace: 'manual', ...more }, at).id),
  )
  for (const id of ids) await send(id)
  const statuses: unknown[] = []
  for (let legs = 0; legs < 4; legs++) {
    pass(2)
    await bringDue()
    statuses.push(ids.map((id) => orderOf(id)?.status).join())
  }
  expect(new Set(statuses)).toEqual(new Set(['received,paid,received', 'delivered,delivered,received']))
})

test.each([
  { kind: 'nothing, although the order is cash on delivery', payment: 'cod', collected: 0, end: 'unpaid' },
  { kind: 'the sum of an order that was to be paid before', payment: 'invoice', collected: 1000, end: 'paid' },
])('a parcel that collects $kind', async ({ payment, collected, end }) => {
  const id = await ship(null)
  inStore((store, at) => {
    const typed = { sum: collected, owed: 1000 }
    saveParcel(store, store.order.get(id) ?? expect.fail(), { typed }, at, { payment_option_name: payment })
  })
  pass(20)
  await bringDue()
  expect(orderOf(id)).toMatchObject({ payment_status: end, parcel: { category: 'delivered' } })
  expect((await ask(`GET /api/orders/${id}`)).body.collected_short).toBe(end === 'unpaid' || undefined)
})

test('where somebody marks what is packed, the carrier takes no other parcel along', async () => {
  const [packed, left] = [await ship(null), await ship(null)]
  await ask(`POST /api/orders/${packed}/pack`)
  pass(20)
  await bringDue()
  const places = () => [packed, left].map((id) => orderOf(id)?.parcel?.category)
  expect(places()).toEqual(['delivered', 'created'])
  await ask(`POST /api/orders/${left}/pack`)
  pass(20)
  await bringDue()
  expect(places()).toEqual(['delivered', 'delivered'])
  inStore((store) => store.packsParcels.remove(1))
})
