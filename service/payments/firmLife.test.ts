import { expect, test } from 'vitest'
import { dueOf } from '@/waybills/cashOnDelivery'
import { clock } from '../core/clock'
import { sumOf } from '../core/money'
import { faultsOfLives, type Pick } from '../lives'
import type { OrderFacts } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { collectedByParcel } from '../waybills/collectedSum'
import { b2bInvoiceOf, isForAll, isPayable } from './invoiceFacts'
import { transferUse } from './transferUse'

// A firm's two orders get invoices, transfers and parcels in any order. More lives: `LIVES=500 LIFE=1000`.

const { askAs, askAsStranger, inStore } = startTestService()
const ask = askAs('owner')
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail('the order is gone')

const GOODS = { name: 'Чашка', qty: 2, price: 500 }
async function enter(life: number): Promise<number> {
  const customer = { first_name: 'Олег', last_name: 'Ткач', phone: `+38067${7_000_000 + life}` }
  const goods = { shop_id: 1, items: [{ sku: 'TK-450', ...GOODS }], address: 'Київ, відділення №2' }
  return (await ask('POST /api/manual/orders', { ...goods, customer })).body.id
}

let transfers = 0
const pay = (amount: number, ...ids: number[]) => {
  const purpose = `Оплата за рахунками №${ids.join(', №')}, платіж ${++transfers}-й`
  return askAsStranger('POST /outside/transfer', { bank: '1:mono', amount: String(amount), purpose })
}
/** What the firm's invoice for the order's own goods still asks for. */
const askedFor = (id: number): number =>
  inStore((store, at) => {
    const order = orderOf(id)
    const invoice = b2bInvoiceOf(store, order)
    const isAsked = invoice && isForAll(invoice, order) && isPayable(store, invoice, at)
    return isAsked ? dueOf(order) : 0
  })
async function payInvoices(...ids: number[]) {
  const sums = ids.map(askedFor)
  if (sums.includes(0)) return null
  const total = sumOf(sums, (sum) => sum)
  await pay(total, ...ids)
  const isPaid = ids.map(orderOf).every(({ payment_status }) => payment_status === 'paid')
  return isPaid ? 'pays what is asked for' : 'PAYS WHAT IS ASKED FOR, AND STILL OWES'
}

type Step = (id: number, other: number) => Promise<string | null>
const asking =
  (what: string, address: string, body?: object): Step =>
  async (id) =>
    (await ask(address.replace(':id', String(id)), body)).status < 400 ? what : null
const invoice = (what: string, content: object) =>
  asking(what, 'POST /api/orders/:id/b2b-invoice', { payer: { name: 'ТОВ «Тест»' }, items: [GOODS], ...content })
const mark = (what: string, body: object) => asking(what, 'POST /api/orders/:id/mark-paid', body)
const STEPS: Step[] = [
  invoice('gets an invoice', {}),
  invoice('gets one with delivery', { items: [GOODS, { name: 'Доставка', qty: 1, price: 100 }] }),
  invoice('gets one with a discount', { discount: 150 }),
  invoice('gets one for a half', { items: [{ name: 'Аванс', qty: 1, price: 500 }] }),
  (id) => payInvoices(id),
  (id, other) => payInvoices(id, other),
  async (id) => ((await pay(300, id)) ? 'pays 300' : null),
  async (id) => {
    const txn_id = inStore((store) => store.bankIncoming.all().at(-1)?.id)
    return mark('gets the last transfer', { marketplace: 'manual', source: 'mono', txn_id })(id, id)
  },
  mark('is marked as paid', { source: 'manual' }),
  mark('is not paid after all', { unset: true }),
  asking('has no prepayment after all', 'DELETE /api/orders/:id/prepayment'),
  asking('gets a waybill', 'POST /api/orders/:id/np-auto'),
  async (id, other) => asking('joins the other', 'PATCH /api/orders/:id/ttn', { ttn: orderOf(other).ttn })(id, other),
  asking('leaves its parcel', 'DELETE /api/orders/:id/ttn'),
  asking('is cancelled', 'PATCH /api/orders/:id/status', { status: 'canceled' }),
  asking('is accepted', 'PATCH /api/orders/:id/status', { status: 'received' }),
]

const isInvoiced = ({ payment_option_name }: OrderFacts) => payment_option_name === 'Переказ на рахунок'
/** No transfer pays more than it brought, and no parcel collects what a firm is to transfer. */
const faultsOf = (ids: readonly number[]) =>
  inStore((store) => {
    const orders = ids.map(orderOf)
    const overspent = store.bankIncoming.all().filter((one) => transferUse(store, one).left < 0)
    const parcels = orders.flatMap(({ ttn }) => store.npWaybill.get(ttn) ?? [])
    return [
      ...overspent.map(({ id, amount }) => `${id} has paid more than its ${amount}`),
      ...parcels.flatMap((made) => {
        const inside = orders.filter(({ ttn, status }) => ttn === made.id && status !== 'canceled')
        const owed = sumOf(inside, (order) => (isInvoiced(order) ? 0 : dueOf(order)))
        const collected = inside.length > 0 ? collectedByParcel(store, made) : owed
        return collected === owed ? [] : `its parcel collects ${collected} of ${owed}`
      }),
    ]
  })

async function live(life: number, pick: Pick): Promise<string | null> {
  clock.restart()
  const ids = [await enter(life), await enter(life)] as const
  const story: string[] = []
  while (story.length < 12) {
    const [id, other] = pick([ids, ids.toReversed() as [number, number]])
    const step = await pick(STEPS)(id, other)
    if (!step) continue
    story.push(`${ids.indexOf(id) + 1} ${step}`)
    const faults = faultsOf(ids)
    if (faults.length > 0 || step.startsWith('PAYS'))
      return `life ${life}: ${[story.join(' → '), ...faults].join('\n  ')}`
  }
  return null
}

test('whatever a firm gets and pays, its money is counted once, and what its invoice asks for is enough', async () => {
  expect(await faultsOfLives(live)).toBe('')
}, 600_000)
