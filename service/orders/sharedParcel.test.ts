import { expect, test } from 'vitest'
import { orderPhase } from '@/core/vocab/orderPhases'
import { dueOf, owedOnDelivery } from '@/waybills/cashOnDelivery'
import { clock } from '../core/clock'
import { sumOf } from '../core/money'
import { faultsOfLives, type Pick } from '../lives'
import { startTestService } from '../testService'
import { collectedByParcel } from '../waybills/collectedSum'
import { markLabelsPrinted, type OrderFacts } from './orderFacts'

// Three orders of one buyer get into one parcel and out of it, in any order. More lives: `LIVES=500 LIFE=1000`.

const { askAs, askAsStranger, inStore } = startTestService()
const ask = askAs('owner')
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail('the order is gone')
const isCanceled = (order: OrderFacts) => orderPhase(order) === 'canceled'

async function enter(life: number): Promise<number> {
  const sale = {
    ...{ shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price: 500 }], address: 'Київ, відділення №2' },
    ...{ payment_option: 'Накладений платіж', customer: { first_name: 'Олена', last_name: 'Ткач' } },
  }
  const customer = { ...sale.customer, phone: `+38067${6_000_000 + life}` }
  return (await ask('POST /api/manual/orders', { ...sale, customer })).body.id
}

async function pass(minutes: number) {
  clock.setAhead(clock.ahead() + minutes * 60_000)
  await ask('GET /api/automations')
}
const printLabel = ({ ttn }: OrderFacts) => inStore((store, at) => markLabelsPrinted(store, [ttn], at))

type Step = (order: OrderFacts, other: OrderFacts) => Promise<string | null>
const asking =
  (what: string, address: string, body?: object): Step =>
  async ({ id }) =>
    (await ask(address.replace(':id', String(id)), body)).status < 400 ? what : null
const join: Step = ({ id }, { ttn }) =>
  ttn ? asking('joins another', 'PATCH /api/orders/:id/ttn', { ttn })(orderOf(id), orderOf(id)) : Promise.resolve(null)
const STEPS: Step[] = [
  ...[join, join, join],
  asking('gets a waybill', 'POST /api/orders/:id/np-auto'),
  asking('leaves its parcel', 'DELETE /api/orders/:id/ttn'),
  asking('is cancelled', 'PATCH /api/orders/:id/status', { status: 'canceled' }),
  async (order, other) =>
    isCanceled(order)
      ? asking('is restored', 'PATCH /api/orders/:id/status', { status: 'received' })(order, other)
      : null,
  async ({ order_id }) => {
    const purpose = `Оплата за замовлення №${order_id}`
    await askAsStranger('POST /outside/transfer', { bank: '1:mono', amount: '500', purpose })
    return 'is paid'
  },
]

/** A parcel that is to be sent is one order's, and collects what all in it still owe. */
const faultsOf = (ids: readonly number[]) =>
  inStore((store) => {
    const there = ids.flatMap((id) => store.order.get(id) ?? []).filter(({ ttn }) => ttn)
    return [...new Set(there.map(({ ttn }) => ttn))].flatMap((ttn) => {
      const inside = there.filter((order) => order.ttn === ttn && !isCanceled(order))
      const made = store.npWaybill.get(ttn)
      if (inside.length === 0 || !made) return []
      const owners = inside.filter(({ parcel_of }) => !parcel_of).length
      const [collected, owed] = [collectedByParcel(store, made), sumOf(inside, owedOnDelivery)]
      return [
        ...(owners === 1 ? [] : `it belongs to ${owners} of ${inside.length} orders`),
        ...(collected === owed ? [] : `it collects ${collected} of ${owed}`),
      ]
    })
  })

async function live(life: number, pick: Pick): Promise<string | null> {
  clock.restart()
  const ids = [await enter(life), await enter(life), await enter(life)]
  const story: string[] = []
  while (story.length < 12) {
    const [id, other] = [pick(ids), pick(ids)]
    const step = await pick(STEPS)(orderOf(id), orderOf(other))
    if (!step) continue
    story.push(`${ids.indexOf(id) + 1} ${step}`)
    const faults = faultsOf(ids)
    if (faults.length > 0) return `life ${life}: ${[story.join(' → '), ...faults].join('\n  ')}`
  }
  for (const id of ids) printLabel(orderOf(id))
  for (const _leg of [1, 2, 3]) await pass(10)
  const wrong = ids.map(orderOf).filter((order) => order.parcel?.category === 'delivered' && !isCanceled(order))
  return wrong.some((order) => dueOf(order) > 0 || order.amount_total !== 500)
    ? `life ${life}: ${story.join(' → ')}\n  delivered, and another sum than the price has come`
    : null
}

test('orders share a parcel, and whoever leaves it takes nothing of the others along', async () => {
  expect(await faultsOfLives(live)).toBe('')
}, 600_000)
