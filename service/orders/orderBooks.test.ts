import { beforeEach, expect, test } from 'vitest'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import { DEDUCTIONS } from '@/finance/kpi'
import { TYPED_PAYMENT } from '@/payments/paymentsContract'
import { dueOf, paidBefore } from '@/waybills/cashOnDelivery'
import { clock } from '../core/clock'
import { addDays, kyivDay, kyivHour } from '../core/days'
import { sumOf } from '../core/money'
import { soldLines } from '../finance/soldLines'
import { statementLines } from '../shops/bankFacts'
import { startTestService } from '../testService'
import { collectedByParcel } from '../waybills/collectedSum'
import { npCityByName, usualBranch } from '../waybills/npDirectory'
import { waysOf } from './fees'
import { chargesOf } from './orderEconomics'
import { arriveOrder, changeQuantities, editOrder, markLabelsPrinted, saveParcel } from './orderFacts'
import { collectedFor } from './orderPrice'

// What every shop has each week: after each step money, goods, turnover and receipts of the order tell the same.

const { askAs, askAsStranger, inStore, forgetDroppers } = startTestService()
forgetDroppers()
const ask = askAs('owner')
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail('the order is gone')
async function done(address: string, body?: unknown) {
  const { status, text, body: answer } = await ask(address, body)
  expect(status, `${address}: ${text.slice(0, 300)}`).toBe(200)
  return answer
}
// By the evening buyers would get no messages any more.
beforeEach(() => clock.restart())
async function pass(minutes: number) {
  clock.setAhead(clock.ahead() + minutes * 60_000)
  await ask('GET /api/automations')
}

const SKU = 'TK-450'
const inStock = () => inStore((store) => store.stock.get(SKU)?.qty ?? expect.fail('no such goods'))
function booksOf(id: number, before: number) {
  const away = before - inStock()
  return inStore((store) => {
    const order = store.order.get(id) ?? expect.fail('the order is gone')
    const receipts = store.receipt.where('order', id)
    return {
      paid: paidBefore(order),
      owed: dueOf(order),
      away,
      turnover: sumOf(
        soldLines(store).filter((line) => line.order.id === id),
        ({ revenue }) => revenue,
      ),
      receipts: sumOf(receipts, ({ kind, paid }) => (kind === 'return' ? -paid : paid)),
    }
  })
}

type Step = (id: number) => Promise<unknown> | unknown
const transfer =
  (amount: number): Step =>
  (id) =>
    askAsStranger('POST /outside/transfer', {
      bank: '1:mono',
      amount: String(amount),
      purpose: `Оплата за замовлення №${orderOf(id).order_id}`,
    })
/** What «Звірка Mono» says of the order's newest transfer. */
const toldOf = (id: number) =>
  inStore((store) => {
    const purpose = `Оплата за замовлення №${orderOf(id).order_id}`
    const incoming = store.bankIncoming.all().findLast(({ comment }) => comment === purpose) ?? expect.fail()
    return { incoming, match: statementLines(store, incoming, () => true)[0]?.match }
  })
function credited(id: number, how: { is_rest?: true } = {}) {
  const { incoming, match } = toldOf(id)
  const { order_id = '', marketplace } = match ?? {}
  return done(`POST /api/orders/${order_id}/mark-paid`, { source: 'mono', marketplace, txn_id: incoming.id, ...how })
}
const credit: Step = (id) => credited(id)

const kyiv = npCityByName('Київ') ?? expect.fail('no such town')
/** Without a sum the parcel collects what the order still owes. */
const makeWaybill =
  (backward_money?: number): Step =>
  async (id) => {
    const form = {
      ...{ recipient_name: 'Ткач Олена', recipient_phone: '+380671112233', recipient_city_ref: kyiv.ref },
      ...{ recipient_warehouse_ref: usualBranch(kyiv, 1)?.ref, weight: 1, seats_amount: 1, cost: 3600, backward_money },
    }
    const way = backward_money === undefined ? 'np-auto' : 'np-ttn'
    await done(`POST /api/orders/${id}/${way}`, way === 'np-ttn' ? form : undefined)
  }
/** What the buyer pays the carrier for the order's parcel. */
const collects =
  (sum: number): Step =>
  (id) =>
    expect(collectedFor(orderOf(id))).toBe(sum)
const isDelivered: Step = (id) =>
  expect(orderOf(id)).toMatchObject({ parcel: { category: 'delivered' }, return_state: null })
/** Whether the order is among «Клієнт не оплатив». */
const isListedUnpaid =
  (isListed: boolean): Step =>
  async (id) => {
    const { items } = await done('GET /api/orders/list?days=30&attention=unpaid&ids_only=true')
    expect(items.some((one: { id: number }) => one.id === id)).toBe(isListed)
  }
const leave: Step = (id) => {
  inStore((store, at) => markLabelsPrinted(store, [orderOf(id).ttn], at))
  return pass(2.5)
}
const ship =
  (backward_money?: number): Step =>
  async (id) => {
    await makeWaybill(backward_money)(id)
    await leave(id)
  }
const arrive: Step = () => pass(20)
/** A parcel whose waybill was made elsewhere takes days. */
const travel: Step = async () => {
  for (const _ of [1, 2]) await pass(3 * 24 * 60)
}
const note =
  (crm_note: string): Step =>
  (id) =>
    inStore((store, at) => editOrder(store, store.order.get(id) ?? expect.fail(), { crm_note }, at))
const willRefuse = note('comesback')
const willTake = note('')
const receipt: Step = (id) => done(`POST /api/orders/${id}/fiscal-receipt`, {})

const prepayReceipt =
  (amount: number): Step =>
  (id) =>
    done(`POST /api/orders/${id}/fiscal-prepayment`, { amount })
const removeWaybill: Step = (id) => done(`DELETE /api/orders/${id}/ttn`)
const reissue: Step = (id) => done(`POST /api/orders/${id}/fiscal-receipt/reissue`, {})
const returnReceipt: Step = (id) => done(`POST /api/orders/${id}/fiscal-receipt/return`, {})
const typeNumber: Step = (id) => done(`PATCH /api/orders/${id}/ttn`, { ttn: `59${id}000` })
const orderPieces =
  (count: number): Step =>
  (id) =>
    inStore((store, at) => changeQuantities(store, orderOf(id), new Map([[0, count]]), at))
const accept: Step = (id) => done(`PATCH /api/orders/${id}/status`, { status: 'received' })
const finish: Step = (id) => done(`PATCH /api/orders/${id}/status`, { status: 'delivered' })
const markReturned: Step = (id) => done(`PATCH /api/orders/${id}/status`, { status: 'returned' })
const cancel: Step = (id) => done(`PATCH /api/orders/${id}/status`, { status: 'canceled' })
const payByCard: Step = async (id) => {
  const { payment_url } = await done(`POST /api/orders/${id}/payment-link`)
  await askAsStranger(`POST ${new URL(payment_url).pathname}`, { outcome: 'pay' })
}
/** By a link that the seller has made in «Рахунки», whose purpose names the order. */
const payByLink =
  (amount: number): Step =>
  async (id) => {
    const description = `Передоплата, замовлення №${orderOf(id).order_id}`
    const { payment_url } = await done('POST /api/invoices', { shop_id: 1, amount, description })
    await askAsStranger(`POST ${new URL(payment_url).pathname}`, { outcome: 'pay' })
  }

const sendBack =
  (body: { now: boolean; ttn?: string }): Step =>
  (id) =>
    done(`POST /api/orders/${id}/customer-return`, body)
const dropReturn: Step = (id) => done(`DELETE /api/orders/${id}/customer-return`)

interface Books {
  paid: number
  owed: number
  away: number
  turnover: number
  receipts: number
}
/** The seller takes a parcel that comes back before the carrier says so. */
const fetch: Step = (id) => done(`POST /api/orders/${id}/return-to-stock`)
const notePrepaid =
  (amount: number): Step =>
  async (id) => {
    const noted = { source: 'mono', marketplace: 'manual', txn_id: `${TYPED_PAYMENT}${amount}`, amount }
    for (const _twice of [1, 2]) await done(`POST /api/orders/${id}/mark-paid`, noted)
  }
/** The seller says anew why the parcel collects another sum. */
const tellSum =
  (price: number, paid = 0): Step =>
  (id) =>
    done(`PUT /api/orders/${id}/told-sum`, { price, paid })
const invoiceFirm: Step = (id) =>
  done(`POST /api/orders/${id}/b2b-invoice`, {
    payer: { name: 'ТОВ' },
    items: [{ name: 'Кружка', qty: 2, price: 600 }],
  })
const dropPrepaid: Step = (id) => done(`DELETE /api/orders/${id}/prepayment`)
const countAsPrepaid: Step = (id) =>
  inStore((store, at) => {
    const order = orderOf(id)
    editOrder(store, order, { money: order.money.map((one) => ({ ...one, by: 'typed' })) }, at)
  })
/** What «Звірка» says is too much of the newest transfer. */
const isSurplus =
  (surplus: number): Step =>
  (id) =>
    expect(toldOf(id).match).toMatchObject({ status: 'paid', surplus })
const creditAsRest: Step = (id) => credited(id, { is_rest: true })
const willFetch: Step = (id) =>
  inStore((store, at) => {
    editOrder(store, orderOf(id), { delivery_provider: '', delivery_address: 'Самовивіз' }, at)
  })
const markPaid: Step = (id) => done(`POST /api/orders/${id}/mark-paid`, {})
const unmarkPaid: Step = (id) => done(`POST /api/orders/${id}/mark-paid`, { unset: true })
const NEW: Books = { paid: 0, owed: 1200, away: 2, turnover: 0, receipts: 0 }

interface Life {
  what: string
  marketplace?: string
  prepaid?: number
  /** Each with what it changes in the books. */
  steps: [step: Step, change?: Partial<Books>][]
}
const EXCHANGE_BEGUN: Life['steps'] = [
  [accept, { turnover: 1200 }],
  [ship()],
  [arrive, { paid: 1200, owed: 0 }],
  [sendBack({ now: false })],
  [removeWaybill],
]
const EXCHANGE_REFUSED: Life['steps'] = [
  ...EXCHANGE_BEGUN,
  [willRefuse],
  [ship(), { away: 4 }],
  [() => pass(4), { turnover: 0 }],
]
const EXCHANGE_FOR_DEARER: Life['steps'] = [
  ...EXCHANGE_BEGUN,
  [makeWaybill(150), { away: 4, owed: 150, turnover: 1350 }],
  [transfer(150), { paid: 1350, owed: 0 }],
]
const LIVES: Life[] = [
  {
    what: 'the prepayment that was typed arrives, and the parcel collects the rest',
    prepaid: 200,
    steps: [
      [transfer(200)],
      [ship(), { turnover: 1200 }],
      [receipt, { receipts: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'two parts are noted after the order was made, and one of them arrives: the parcel collects the rest',
    steps: [
      [makeWaybill()],
      [notePrepaid(200), { paid: 200, owed: 1000 }],
      [notePrepaid(100), { paid: 300, owed: 900 }],
      [collects(900)],
      [transfer(200)],
      [leave, { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'a part is paid by card, by a link whose purpose names the order: the parcel collects the rest',
    steps: [
      [payByLink(200), { paid: 200, owed: 1000 }],
      [ship(), { turnover: 1200 }],
      [payByLink(200)],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'a firm gets its invoice after a surcharge was agreed on for the parcel: that collects nothing',
    steps: [
      [makeWaybill(1300), { owed: 1300 }],
      [invoiceFirm, { owed: 1200 }],
      [collects(0)],
      [transfer(1200), { paid: 1200, owed: 0, turnover: 1200 }],
      [leave],
      [arrive],
    ],
  },
  {
    what: 'less arrives than was typed: the parcel collects what is missing',
    prepaid: 300,
    steps: [
      [transfer(200)],
      [credit, { paid: 200, owed: 1000 }],
      [transfer(100)],
      [credit, { paid: 300, owed: 900 }],
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'less arrives than was typed, once the parcel has left',
    prepaid: 300,
    steps: [
      [ship(), { turnover: 1200 }],
      [transfer(200)],
      [credit, { paid: 200, owed: 1000 }],
      [arrive, { paid: 1100, owed: 100 }],
    ],
  },
  {
    what: 'the whole sum arrives, and not the prepayment that was typed',
    prepaid: 200,
    steps: [
      [transfer(1200)],
      [credit, { paid: 1200, owed: 0, turnover: 1200 }],
      [unmarkPaid, { paid: 0, owed: 1200, turnover: 0 }],
    ],
  },
  {
    what: 'a second part arrives before the typed one',
    prepaid: 200,
    steps: [
      [transfer(300)],
      [creditAsRest, { paid: 500, owed: 700 }],
      [transfer(200)],
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'all of it arrives by one transfer, after less was typed',
    prepaid: 200,
    steps: [[transfer(1000), { paid: 1200, owed: 0, turnover: 1200 }], [transfer(200)]],
  },
  {
    what: 'a discount is agreed on by phone: the order costs less from now on, and the parcel collects that',
    steps: [
      [ship(1100), { owed: 1100, turnover: 1100 }],
      [arrive, { paid: 1100, owed: 0 }],
      [receipt, { receipts: 1100 }],
    ],
  },
  {
    what: 'a discount is agreed on for the parcel, and then just that is paid by transfer',
    steps: [
      [makeWaybill(1100), { owed: 1100 }],
      [transfer(1100), { paid: 1100, owed: 0, turnover: 1100 }],
      [collects(0)],
      [leave],
      [receipt, { receipts: 1100 }],
      [arrive],
    ],
  },
  {
    what: 'a discount is agreed on for the parcel, and then the former price comes: the rest is the buyer’s',
    steps: [
      [makeWaybill(1100), { owed: 1100 }],
      [transfer(1200)],
      [credit, { paid: 1100, owed: 0, turnover: 1100 }],
      [isSurplus(100)],
      [collects(0)],
      [leave],
      [arrive],
    ],
  },
  {
    what: 'a discount is agreed on beside a typed prepayment, and then all of it is paid by one transfer',
    prepaid: 200,
    steps: [
      [makeWaybill(900), { owed: 900 }],
      [transfer(1100)],
      [credit, { paid: 1100, owed: 0, turnover: 1100 }],
      [collects(0)],
      [leave],
    ],
  },
  {
    what: 'a surcharge is agreed on for the parcel, and then just that is paid by transfer: it collects nothing',
    steps: [
      [makeWaybill(1300), { owed: 1300 }],
      [transfer(1300), { paid: 1300, owed: 0, turnover: 1300 }],
      [collects(0)],
      [leave],
      [arrive],
    ],
  },
  {
    what: 'the same, and the seller marks it as paid himself',
    steps: [
      [makeWaybill(1300), { owed: 1300 }],
      [markPaid, { paid: 1300, owed: 0, turnover: 1300 }],
      [collects(0)],
      [leave],
    ],
  },
  {
    what: 'a discount is agreed on, and the seller marks as paid what the parcel is about to collect',
    steps: [
      [ship(1100), { owed: 1100, turnover: 1100 }],
      [markPaid, { paid: 1100, owed: 0 }],
      [arrive],
      [receipt, { receipts: 1100 }],
    ],
  },
  {
    what: 'that was no discount but a slip: until the parcel leaves, it collects the whole price',
    steps: [[makeWaybill(1000), { owed: 1000 }], [tellSum(1200), { owed: 1200 }], [collects(1200)]],
  },
  {
    what: 'that was no discount but a prepayment, a prepayment with a discount, and a discount after all',
    steps: [
      [ship(950), { owed: 950, turnover: 950 }],
      [tellSum(1200, 250), { paid: 250, turnover: 1200 }],
      [tellSum(1150, 200), { paid: 200, turnover: 1150 }],
      [arrive, { paid: 1150, owed: 0 }],
      [tellSum(950), { paid: 950, turnover: 950 }],
      [tellSum(1200), { owed: 250, turnover: 1200 }],
      [tellSum(1200, 250), { paid: 1200, owed: 0 }],
      [receipt, { receipts: 1200 }],
    ],
  },
  {
    what: 'a part comes after the discount: the parcel collects the rest of the new price',
    steps: [
      [makeWaybill(1000), { owed: 1000 }],
      [transfer(200)],
      [credit, { paid: 200, owed: 800 }],
      [collects(800)],
      [leave, { turnover: 1000 }],
      [arrive, { paid: 1000, owed: 0 }],
    ],
  },
  {
    what: 'the prepayment never came, and its parcel has a new price: it collects all of that',
    prepaid: 200,
    steps: [[makeWaybill(900), { owed: 900 }], [dropPrepaid, { paid: 0, owed: 1100 }], [collects(1100)]],
  },
  {
    what: 'all is paid, and the buyer adds something by phone: the parcel collects that',
    steps: [
      [transfer(1200), { paid: 1200, owed: 0, turnover: 1200 }],
      [ship(150), { owed: 150, turnover: 1350 }],
      [arrive, { paid: 1350, owed: 0 }],
      [receipt, { receipts: 1350 }],
    ],
  },
  {
    what: 'the buyer exchanges what has its receipt for something dearer: the parcel collects the difference',
    steps: [
      [accept, { turnover: 1200 }],
      [ship()],
      [arrive, { paid: 1200, owed: 0 }],
      [receipt, { receipts: 1200 }],
      [sendBack({ now: false })],
      [removeWaybill],
      [ship(150), { away: 4, owed: 150, turnover: 1350 }],
      [arrive, { paid: 1350, owed: 0 }],
      [reissue, { receipts: 1350 }],
    ],
  },
  {
    what: 'the same, and the difference comes by transfer before the parcel leaves: it collects nothing more',
    steps: [
      [accept, { turnover: 1200 }],
      [ship()],
      [arrive, { paid: 1200, owed: 0 }],
      [receipt, { receipts: 1200 }],
      [sendBack({ now: true }), { away: 0, turnover: 0 }],
      [removeWaybill],
      [makeWaybill(150), { away: 2, owed: 150, turnover: 1350 }],
      [transfer(150), { paid: 1350, owed: 0 }],
      [collects(0)],
      [reissue, { receipts: 1350 }],
      [leave],
      [arrive],
    ],
  },
  {
    what: 'the difference has come by transfer, and the exchange is called off: it is the buyer’s',
    steps: [
      ...EXCHANGE_FOR_DEARER,
      [dropReturn],
      [removeWaybill, { away: 2, paid: 1200, turnover: 1200 }],
      [isSurplus(150)],
    ],
  },
  {
    what: 'the same, the waybill first',
    steps: [
      ...EXCHANGE_FOR_DEARER,
      [removeWaybill, { away: 2 }],
      [dropReturn, { paid: 1200, turnover: 1200 }],
      [isSurplus(150)],
    ],
  },
  {
    what: 'the same, once the buyer has refused what was sent instead',
    steps: [
      ...EXCHANGE_FOR_DEARER,
      [willRefuse],
      [leave],
      [arrive, { away: 2, turnover: 0 }],
      [dropReturn, { paid: 1200, turnover: 1200 }],
      [isSurplus(150)],
    ],
  },
  {
    what: 'the parcel of an exchange is refused, and the buyer keeps what he had',
    steps: [
      [accept, { turnover: 1200 }],
      [ship()],
      [arrive, { paid: 1200, owed: 0 }],
      [sendBack({ now: false })],
      [removeWaybill],
      [willRefuse],
      [ship(150), { away: 4, owed: 150, turnover: 1350 }],
      [arrive, { away: 2, turnover: 0 }],
      [dropReturn, { owed: 0, turnover: 1200 }],
      [isDelivered],
      [sendBack({ now: false })],
      [removeWaybill],
      [ship(150), { away: 4, owed: 150, turnover: 1350 }],
      [arrive, { away: 2, turnover: 0 }],
      [removeWaybill, { turnover: 1350 }],
      [dropReturn, { owed: 0, turnover: 1200 }],
      [isDelivered],
    ],
  },
  {
    what: 'the buyer refuses what was sent instead, and keeps what he had: he says so while it travels back',
    steps: [...EXCHANGE_REFUSED, [dropReturn], [arrive, { away: 2, turnover: 1200 }], [isDelivered]],
  },
  {
    what: 'the same, and the seller fetches it himself',
    steps: [...EXCHANGE_REFUSED, [dropReturn], [fetch, { away: 2, turnover: 1200 }], [isDelivered]],
  },
  {
    what: 'the same, once the seller has fetched it',
    steps: [...EXCHANGE_REFUSED, [fetch, { away: 2 }], [dropReturn, { turnover: 1200 }], [isDelivered]],
  },
  {
    what: 'an exchange is called off before its parcel has left: the buyer has what the first one brought',
    steps: [
      [accept, { turnover: 1200 }],
      [ship()],
      [arrive, { paid: 1200, owed: 0 }],
      [sendBack({ now: false })],
      [removeWaybill],
      [dropReturn],
      [isDelivered],
      [sendBack({ now: false })],
      [removeWaybill],
      [makeWaybill(150), { away: 4, owed: 150, turnover: 1350 }],
      [dropReturn],
      [removeWaybill, { away: 2, owed: 0, turnover: 1200 }],
      [isDelivered],
    ],
  },
  {
    what: 'the receipt comes before a paid parcel has collected what was added by phone',
    steps: [
      [transfer(1200), { paid: 1200, owed: 0, turnover: 1200 }],
      [ship(150), { owed: 150, turnover: 1350 }],
      [receipt, { receipts: 1350 }],
      [arrive, { paid: 1350, owed: 0 }],
    ],
  },
  {
    what: 'goods come back that were paid in two parts: the whole sum goes back with the mark',
    prepaid: 200,
    steps: [
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
      [sendBack({ now: true }), { away: 0, turnover: 0 }],
      [unmarkPaid, { paid: 0, owed: 1200 }],
    ],
  },
  {
    what: "goods come back that a marketplace's buyer has paid in part: that part goes back",
    marketplace: 'prom',
    steps: [
      [ship(1100), { turnover: 1200 }],
      [arrive, { paid: 1100, owed: 100 }],
      [sendBack({ now: true }), { away: 0, turnover: 0 }],
      [dropPrepaid, { paid: 0, owed: 1200 }],
    ],
  },
  {
    what: 'the receipt comes before the parcel that collects less has arrived',
    prepaid: 200,
    steps: [
      [ship(900), { owed: 900, turnover: 1100 }],
      [receipt, { receipts: 1100 }],
      [arrive, { paid: 1100, owed: 0 }],
    ],
  },
  {
    what: 'a parcel with a discount is marked as paid on its way, and refused: what goes back is what the buyer has paid',
    steps: [
      [willRefuse],
      [ship(1100), { owed: 1100, turnover: 1100 }],
      [markPaid, { paid: 1100, owed: 0 }],
      [receipt, { receipts: 1100 }],
      [arrive, { away: 0, turnover: 0 }],
      [returnReceipt, { receipts: 0 }],
    ],
  },
  {
    what: 'marked as paid by the buyer’s word alone, and sent',
    steps: [
      [markPaid, { paid: 1200, owed: 0, turnover: 1200 }],
      [ship(0)],
      [arrive],
      [unmarkPaid, { paid: 0, owed: 1200 }],
      [isListedUnpaid(true)],
    ],
  },
  {
    what: "a marketplace's order keeps its sum, and owes the rest",
    marketplace: 'prom',
    steps: [[ship(1100), { turnover: 1200 }], [arrive, { paid: 1100, owed: 100 }], [isListedUnpaid(false)]],
  },
  {
    what: 'the rest comes by transfer: what the carrier has collected was no prepayment',
    marketplace: 'prom',
    steps: [
      [ship(1100), { turnover: 1200 }],
      [arrive, { paid: 1100, owed: 100 }],
      [transfer(100), { paid: 1200, owed: 0 }],
      [dropPrepaid],
      [unmarkPaid, { paid: 1100, owed: 100 }],
    ],
  },
  {
    what: 'the same for an order that was stored while that counted as prepaid',
    marketplace: 'prom',
    steps: [
      [ship(1100), { turnover: 1200 }],
      [arrive, { paid: 1100, owed: 100 }],
      [countAsPrepaid],
      [transfer(100), { paid: 1200, owed: 0 }],
      [receipt, { receipts: 1200 }],
    ],
  },
  {
    what: 'nothing is collected, and all is still owed',
    steps: [[ship(0), { turnover: 1200 }], [arrive], [isListedUnpaid(true)]],
  },
  {
    what: 'a prepayment is given back with its receipt',
    prepaid: 200,
    steps: [
      [prepayReceipt(200), { receipts: 200 }],
      [cancel, { away: 0 }],
      [returnReceipt, { paid: 0, owed: 1200, receipts: 0 }],
    ],
  },
  {
    what: 'the parcel is refused, and the seller keeps the prepayment: its receipt stays until that is returned as well',
    steps: [
      [prepayReceipt(200), { paid: 200, owed: 1000, receipts: 200 }],
      [willRefuse],
      [ship(), { turnover: 1200 }],
      [receipt, { receipts: 1200 }],
      [arrive, { away: 0, turnover: 0 }],
      [returnReceipt, { receipts: 200 }],
      [returnReceipt, { paid: 0, owed: 1200, receipts: 0 }],
    ],
  },
  {
    what: 'a prepayment that was typed wrongly into its receipt',
    steps: [
      [prepayReceipt(1000), { paid: 1000, owed: 200, receipts: 1000 }],
      [returnReceipt, { paid: 0, owed: 1200, receipts: 0 }],
      [prepayReceipt(100), { paid: 100, owed: 1100, receipts: 100 }],
    ],
  },
  {
    what: 'a return was noted at the wrong order, and is undone',
    steps: [
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
      [sendBack({ now: true }), { away: 0, turnover: 0 }],
      [dropReturn, { away: 2, turnover: 1200 }],
      [sendBack({ now: false })],
      [dropReturn],
    ],
  },
  {
    what: 'a prepayment was typed that never came: the parcel collects everything',
    prepaid: 200,
    steps: [
      [dropPrepaid, { paid: 0, owed: 1200 }],
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'the parcel has collected the rest of a prepayment that never came',
    prepaid: 200,
    steps: [
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
      [dropPrepaid, { paid: 1000, owed: 200 }],
      [dropPrepaid],
      [tellSum(1000), { owed: 0, turnover: 1000 }],
    ],
  },
  {
    what: 'a transfer has paid the rest of a prepayment that never came',
    prepaid: 200,
    steps: [
      [transfer(1000), { paid: 1200, owed: 0, turnover: 1200 }],
      [ship()],
      [arrive],
      [dropPrepaid, { paid: 1000, owed: 200 }],
      [transfer(200), { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'a credited part is free again with the prepayment',
    steps: [
      [transfer(300)],
      [credit, { paid: 300, owed: 900 }],
      [dropPrepaid, { paid: 0, owed: 1200 }],
      [credit, { paid: 300, owed: 900 }],
    ],
  },
  {
    what: 'half was typed as prepaid: whether a transfer of as much is that or the rest, the seller says',
    prepaid: 600,
    steps: [[transfer(600)], [creditAsRest, { paid: 1200, owed: 0, turnover: 1200 }], [transfer(600)]],
  },
  {
    what: 'the same transfer is the prepayment, and the next one the rest',
    prepaid: 600,
    steps: [[transfer(600)], [credit], [transfer(600), { paid: 1200, owed: 0, turnover: 1200 }]],
  },
  {
    what: 'a transfer for a cancelled order waits there to be given back',
    steps: [
      [cancel, { away: 0 }],
      [transfer(1200), { paid: 1200, owed: 0 }],
      [unmarkPaid, { paid: 0, owed: 1200 }],
    ],
  },
  {
    what: 'a transfer pays nothing that the carrier collects',
    steps: [[ship(), { turnover: 1200 }], [transfer(1200)], [arrive, { paid: 1200, owed: 0 }]],
  },
  {
    what: 'a transfer after the refusal may be for another parcel: the seller says',
    steps: [
      [willRefuse],
      [ship(), { turnover: 1200 }],
      [arrive, { away: 0, turnover: 0 }],
      [transfer(1200)],
      [credit, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: "a number that was typed in is another order's, and the buyer of that has paid",
    steps: [
      [accept, { turnover: 1200 }],
      [typeNumber],
      [travel, { paid: 1200, owed: 0 }],
      [removeWaybill, { paid: 0, owed: 1200 }],
      [ship()],
      [arrive, { paid: 1200, owed: 0 }],
    ],
  },
  {
    what: 'marked as returned by mistake, with goods and money: its parcel was delivered, and its money is awaited',
    steps: [
      [ship(), { turnover: 1200 }],
      [arrive, { paid: 1200, owed: 0 }],
      [finish],
      [markReturned, { turnover: 0 }],
      [fetch, { away: 0 }],
      [unmarkPaid, { paid: 0, owed: 1200 }],
      [finish, { away: 2, turnover: 1200 }],
      [isDelivered],
      [isListedUnpaid(true)],
    ],
  },
  {
    what: 'the buyer refuses the parcel',
    steps: [[willRefuse], [ship(1100), { owed: 1100, turnover: 1100 }], [arrive, { away: 0, turnover: 0 }]],
  },
]

const GOODS = { sku: SKU, name: 'Термокружка', price: 600, quantity: 2 }
async function enter({ marketplace, prepaid }: Life) {
  if (marketplace)
    return inStore((store, at) => {
      const buyer = { client_first_name: 'Олена', client_last_name: 'Ткач', phone: '+380671112233' }
      const delivery = { delivery_provider: 'Нова Пошта', delivery_address: 'Київ, відділення №2' }
      const sold = { marketplace, shop_id: 1, status: 'pending', payment_option_name: 'cod', lines: [GOODS] }
      return arriveOrder(store, { ...sold, ...buyer, ...delivery }, at).id
    })
  const branch = usualBranch(kyiv, 1)
  const { id } = await done('POST /api/manual/orders', {
    shop_id: 1,
    items: [{ sku: SKU, qty: 2, price: 600 }],
    customer: { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112233' },
    payment_option: prepaid ? PAYMENT_OPTIONS.part : PAYMENT_OPTIONS.cod,
    prepaid,
    address: 'Київ, відділення №2',
    np_place: {
      ...{ city_ref: kyiv.ref, city_name: kyiv.name },
      ...{ warehouse_ref: branch?.ref, warehouse_name: branch?.name },
    },
  })
  return id as number
}

test.each(LIVES)('$what', async (life) => {
  const before = inStock()
  const id = await enter(life)
  const { prepaid = 0, steps } = life
  let books: Books = { ...NEW, paid: prepaid, owed: 1200 - prepaid }
  expect(booksOf(id, before)).toEqual(books)
  for (const [place, [step, change]] of steps.entries()) {
    await step(id)
    books = { ...books, ...change }
    expect(booksOf(id, before), `step ${place + 1}`).toEqual(books)
  }
  // The next order begins with a full shelf.
  inStore((store) => {
    const row = store.stock.get(SKU) ?? expect.fail()
    store.stock.put({ ...row, qty: before })
  })
})

const EXCHANGE = [sendBack({ now: false }), removeWaybill, ship(), arrive]
const REFUSED = [willRefuse, ship(), arrive, removeWaybill, willTake]
test.each([
  ['card', [payByCard, ship(), receipt], [16], 0],
  [
    'card, and sent with a number that was typed in: the fee is a guess',
    [payByCard, typeNumber, travel, receipt],
    [16],
    12,
  ],
  ['transfer', [transfer(1200), ship(), receipt], [1], 0],
  [
    'transfer, and sent with a number that was typed in: the fee is a guess',
    [transfer(1200), typeNumber, travel, receipt],
    [1],
    12,
  ],
  ['transfer, and exchanged', [transfer(1200), ship(), arrive, ...EXCHANGE, receipt], [1], 0],
  ['the carrier', [ship(), arrive, receipt], [4], 12],
  ['the carrier, as it says while it travels', [ship(), receipt], [4], 12],
  ['the carrier, and exchanged', [ship(), arrive, ...EXCHANGE, receipt], [4], 12],
  [
    'the carrier, and what the goods of an exchange cost more by transfer',
    [ship(), arrive, sendBack({ now: false }), removeWaybill, makeWaybill(150), transfer(150), receipt],
    [4],
    12,
  ],
  [
    'the carrier, before the goods are exchanged',
    [ship(), arrive, sendBack({ now: false }), removeWaybill, receipt],
    [4],
    12,
  ],
  [
    'cash, as he fetched it himself',
    [(id) => done(`PATCH /api/orders/${id}/status`, { status: 'delivered' }), markPaid, receipt],
    [0],
    0,
  ],
  ['cash, as he is to fetch it himself', [willFetch, markPaid, receipt], [0], 0],
  ['the carrier, who had brought it back before', [...REFUSED, ship(), arrive, receipt], [4], 76],
  ['nobody: it came back, and is cancelled', [...REFUSED, cancel], [], 64],
  ['transfer, and the rest by the carrier', [transfer(200), credit, prepayReceipt(200), ship(), receipt], [1, 4], 10],
])('cash on delivery that was paid by %s: so say the receipt and the fee', async (_, steps, forms, fee) => {
  const id = await enter({ what: '', steps: [] })
  for (const step of steps) await step(id)
  expect(inStore((store) => store.receipt.where('order', id).map(({ form }) => form))).toEqual(forms)
  expect(inStore((store) => sumOf(chargesOf(store, orderOf(id)), ({ amount }) => amount))).toBe(fee)
})

test.each([
  ['is corrected on its way', [typeNumber], 1],
  ['has brought what the buyer sends back', [arrive, sendBack({ now: true })], 1],
  ['has brought what he exchanges', [arrive, ...EXCHANGE], 2],
  ['was refused, and another one went', [willRefuse, arrive, removeWaybill, willTake, ship(), arrive], 2],
])('the seller has paid for the way of each parcel, also where one %s', async (_, steps, ways) => {
  const id = await enter({ what: '', steps: [] })
  const bySeller: Step = (order) =>
    inStore((store, at) =>
      saveParcel(store, orderOf(order), { is_delivery_paid_by_seller: true, delivery_cost: 90 }, at),
    )
  for (const step of [ship(), bySeller, ...steps]) await step(id)
  if (ways > 1) await bySeller(id)
  const paid = inStore((store) => chargesOf(store, orderOf(id)).filter(({ label }) => label === DEDUCTIONS.delivery))
  expect(paid.map(({ amount }) => amount)).toEqual(Array(ways).fill(90))
})

test.each([
  [1100, '<span>ЗНИЖКА</span><span>−100,00</span>'],
  [1300, '<span>НАДБАВКА</span><span>+100,00</span>'],
])('papers for goods of 1200 that were sold for %d add up', async (sum, line) => {
  const id = await enter({ what: '', steps: [] })
  for (const step of [ship(sum), arrive, receipt]) await step(id)
  expect((await askAsStranger(`GET /api/receipts/${orderOf(id).fiscal?.fiscal_code}`)).text).toContain(line)
  const { subtotal, discount, total } = await done(`GET /api/orders/${id}/waybill`)
  expect([subtotal - discount, total]).toEqual([sum, sum])
})

test('whoever sends an order hears of money for it that nobody has credited', async () => {
  const id = await enter({ what: '', steps: [] })
  const told = async () => (await done(`GET /api/orders/${id}`)).uncredited
  await transfer(200)(id)
  expect(await told()).toBe(200)
  await credit(id)
  expect(await told()).toBeUndefined()
})

test('what is paid too much is told as the buyer’s', async () => {
  const id = await enter({ what: '', steps: [] })
  const told = async (amount: number) => {
    await transfer(amount)(id)
    return toldOf(id).match
  }
  expect(await told(1300)).toMatchObject({ status: 'amount_mismatch', expected: 1200 })
  await credit(id)
  expect(toldOf(id).match).toMatchObject({ status: 'paid', fully_paid: true, surplus: 100 })
  // Firms pay twice: whoever sends it back notes that in the order's card.
  expect(await told(1200)).toMatchObject({ status: 'paid', surplus: 1200 })
  expect((await done(`GET /api/orders/${id}`)).overpaid).toBe(1300)
})

test('money that went back with the goods is awaited only once the return proves a mistake', async () => {
  const id = await enter({ what: '', steps: [] })
  for (const step of [ship(), arrive, sendBack({ now: true }), unmarkPaid, removeWaybill]) await step(id)
  expect(orderOf(id).payment_status).toBe('')
  await dropReturn(id)
  expect(orderOf(id).payment_status).toBe('unpaid')
})

test('the rest of a price is awaited only while the buyer has the goods', async () => {
  const id = await enter({ what: '', marketplace: 'prom', steps: [] })
  const steps: [Step, awaited: boolean][] = [
    [ship(1100), false],
    [arrive, true],
    [sendBack({ now: true }), false],
    [dropReturn, true],
    [sendBack({ now: false }), true],
    [removeWaybill, false],
  ]
  for (const [place, [step, awaited]] of steps.entries()) {
    await step(id)
    expect(orderOf(id).payment_status, `step ${place + 1}`).toBe(awaited ? 'unpaid' : '')
  }
})

test("the order's own waybill brings nothing back: its goods are with the buyer", async () => {
  const id = await enter({ what: '', steps: [] })
  for (const step of [ship(), arrive]) await step(id)
  const body = { now: false, ttn: orderOf(id).ttn }
  expect((await ask(`POST /api/orders/${id}/customer-return`, body)).status).toBe(409)
})

test.each([
  ['not sent yet', [], 200, 0],
  ['delivered', [ship(), arrive], 200, 2],
  ['cancelled after its buyer has fetched the goods', [finish, cancel], 200, 2],
  ['on its way', [ship()], 409, 2],
  ['cancelled on its way', [ship(), cancel], 409, 2],
])('an order that is deleted, %s: the goods that are here are on the shelf', async (_, steps, status, away) => {
  const before = inStock()
  const id = await enter({ what: '', steps: [] })
  for (const step of steps) await step(id)
  expect((await ask(`DELETE /api/manual/orders/${id}`)).status).toBe(status)
  expect(before - inStock()).toBe(away)
})

test.each([
  ['the first is cancelled', 0, cancel, 1000],
  ['the first leaves it', 0, (id: number) => done(`DELETE /api/orders/${id}/ttn`), 1000],
  ['the first is deleted', 0, (id: number) => done(`DELETE /api/manual/orders/${id}`), 1000],
  ['the second is cancelled', 1, cancel, 1200],
] as const)('of two orders in one parcel %s: it collects for the other alone', async (_, place, end, collected) => {
  const both = [await enter({ what: '', steps: [] }), await enter({ what: '', prepaid: 200, steps: [] })] as const
  const { ttn } = await done(`POST /api/orders/${both[0]}/np-auto`)
  inStore((store, at) => saveParcel(store, orderOf(both[0]), { is_delivery_paid_by_seller: true }, at))
  const { delivery_cost } = orderOf(both[0])
  await done(`PATCH /api/orders/${both[1]}/ttn`, { ttn })
  const ofParcel = () =>
    inStore((store) => ({
      collected: collectedByParcel(store, store.npWaybill.get(ttn) ?? expect.fail()),
      ways: both.flatMap((id) => store.order.get(id) ?? []).flatMap((order) => waysOf(order, true)),
    }))
  const ways = [{ kind: 'delivery', amount: delivery_cost }]
  await end(both[place])
  expect(ofParcel()).toMatchObject({ collected, ways })
  if (end !== cancel) return
  await accept(both[place])
  expect(ofParcel()).toMatchObject({ collected: 2200, ways })
})

test('two orders in one parcel that is refused cost one way back', async () => {
  const both = [await enter({ what: '', steps: [] }), await enter({ what: '', steps: [] })]
  const { ttn } = await done(`POST /api/orders/${both[0]}/np-auto`)
  await done(`PATCH /api/orders/${both[1]}/ttn`, { ttn })
  await willRefuse(both[0] ?? 0)
  await leave(both[0] ?? 0)
  await arrive(both[0] ?? 0)
  const kept = both.flatMap((id) => inStore((store) => chargesOf(store, orderOf(id))))
  expect(kept.map(({ amount }) => amount)).toEqual([orderOf(both[0] ?? 0).delivery_cost])
})

test('a discount on one order is its own: those that join its parcel cost and pay what they did', async () => {
  const [first = 0, ...others] = await Promise.all([1, 2, 3].map(() => enter({ what: '', steps: [] })))
  const ofParcel = () =>
    inStore((store) => collectedByParcel(store, store.npWaybill.get(orderOf(first).ttn) ?? expect.fail()))
  await makeWaybill(1100)(first)
  for (const id of others) await done(`PATCH /api/orders/${id}/ttn`, { ttn: orderOf(first).ttn })
  expect(ofParcel()).toBe(3500)
  await transfer(1200)(others[0] ?? 0)
  expect(ofParcel()).toBe(2300)
  await leave(first)
  await arrive(first)
  const prices = [first, ...others].map((id) => (orderOf(id).payment_status === 'paid' ? orderOf(id).amount_total : 0))
  expect(prices).toEqual([1100, 1200, 1200])
})

test.each([
  ['printed', (id: number) => inStore((store, at) => markLabelsPrinted(store, [orderOf(id).ttn], at))],
  ['sent', leave],
])('an order that joins a parcel once that is %s is owed: the carrier takes nothing for it', async (_, go) => {
  const [first, second] = [await enter({ what: '', steps: [] }), await enter({ what: '', steps: [] })]
  for (const step of [makeWaybill(), go]) await step(first)
  await done(`PATCH /api/orders/${second}/ttn`, { ttn: orderOf(first).ttn })
  for (const step of [leave, arrive]) await step(first)
  expect([first, second].map((id) => paidBefore(orderOf(id)))).toEqual([1200, 0])
  await isListedUnpaid(true)(second)
})

test("two orders of one buyer go in one parcel, which collects for both; another buyer's does not", async () => {
  // Buyers are written to by day alone.
  clock.setAhead(Date.parse(kyivHour(addDays(kyivDay(clock.now()), 1), 12)) - Date.now())
  const [first, second] = [await enter({ what: '', steps: [] }), await enter({ what: '', prepaid: 200, steps: [] })]
  const { ttn } = await done(`POST /api/orders/${first}/np-auto`)
  await done(`PATCH /api/orders/${second}/ttn`, { ttn })
  const made = () => inStore((store) => store.npWaybill.get(ttn) ?? expect.fail('the waybill is gone'))
  expect(inStore((store) => collectedByParcel(store, made()))).toBe(2200)

  const other = await enter({ what: '', steps: [] })
  inStore((store, at) => editOrder(store, orderOf(other), { phone: '+380509998877' }, at))
  expect((await ask(`PATCH /api/orders/${other}/ttn`, { ttn })).status).toBe(409)

  await done(`DELETE /api/orders/${second}/ttn`)
  expect(made().collected).toBe(1200)
  await done(`PATCH /api/orders/${second}/ttn`, { ttn })
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  await pass(25)
  for (const id of [first, second])
    expect(orderOf(id)).toMatchObject({ parcel: { category: 'delivered' }, payment_status: 'paid', amount_total: 1200 })
  expect(inStore((store) => store.sms.all().filter((sms) => sms.ttn === ttn))).toHaveLength(1)
})

test.each([
  ['cancelled before it comes', [cancel, transfer(1200)], { status: 'paid', doubt: 'canceled', surplus: 1200 }],
  ['cancelled after it has come', [transfer(1200), cancel], { status: 'paid', doubt: 'canceled', surplus: 1200 }],
  ['cancelled, and has gone back', [transfer(1200), cancel, unmarkPaid], { status: 'returned' }],
  [
    'refused by the buyer after it was paid',
    [transfer(1200), willRefuse, ship(), arrive],
    { status: 'paid', doubt: 'refused', surplus: 1200 },
  ],
  [
    'refused, but for a part that was prepaid for its way',
    [transfer(200), credit, willRefuse, ship(), arrive],
    { status: 'paid', fully_paid: false, surplus: undefined },
  ],
  [
    'cancelled, and the seller had marked it as paid himself',
    [markPaid, transfer(1150), cancel],
    { status: 'paid', doubt: 'canceled', surplus: 1150 },
  ],
  ['the same, and has gone back', [markPaid, transfer(1150), cancel, unmarkPaid], { status: 'returned' }],
  [
    'cancelled, and has gone back with its receipt',
    [transfer(1200), receipt, cancel, returnReceipt],
    { status: 'returned' },
  ],
  [
    'returned by the buyer, and has gone back',
    [transfer(1200), ship(), arrive, sendBack({ now: true }), unmarkPaid],
    { status: 'returned' },
  ],
  [
    'paid to the carrier at a discount',
    [ship(1100), transfer(1100)],
    { status: 'amount_mismatch', doubt: 'carrier', expected: 0 },
  ],
  [
    'marked as paid, and what was added for its parcel is paid to the carrier',
    [markPaid, ship(150), transfer(150)],
    { status: 'amount_mismatch', doubt: 'carrier', expected: 0 },
  ],
  [
    'not to: the seller had marked it as paid, and the parcel has collected what was added',
    [markPaid, transfer(1200), ship(100), arrive],
    { status: 'paid', fully_paid: false, surplus: undefined },
  ],
  [
    'not to: the seller had marked it as paid, and what was added has come before',
    [markPaid, makeWaybill(100), transfer(100), transfer(1200)],
    { status: 'paid', fully_paid: true, surplus: undefined },
  ],
  [
    'paid twice, once by the mark and once to the carrier',
    [ship(), markPaid, arrive, transfer(1200)],
    { status: 'paid', surplus: 1200 },
  ],
  ['paid to the carrier', [ship(), transfer(1200)], { status: 'amount_mismatch', doubt: 'carrier', expected: 0 }],
  [
    'paid to the carrier, and paid once more while the goods are exchanged',
    [ship(), arrive, sendBack({ now: false }), removeWaybill, transfer(1200)],
    { status: 'paid', surplus: 1200 },
  ],
  [
    'the same, once others are on their way to him',
    [ship(), arrive, ...EXCHANGE, transfer(1200)],
    { status: 'paid', surplus: 1200 },
  ],
  [
    'returned by the buyer, who has paid it twice',
    [transfer(1200), transfer(1200), ship(), arrive, sendBack({ now: true })],
    { status: 'paid', doubt: 'returned', surplus: 1200 },
  ],
  [
    'returned by the buyer before it comes',
    [transfer(1200), ship(), arrive, sendBack({ now: true }), unmarkPaid, transfer(1200)],
    { status: 'amount_mismatch', doubt: 'returned' },
  ],
  [
    'returned by the buyer, and paid',
    [transfer(1200), ship(), arrive, sendBack({ now: true })],
    { status: 'paid', doubt: 'returned', surplus: 1200 },
  ],
  ['of fewer goods by now', [transfer(1200), orderPieces(1)], { status: 'paid', surplus: 600 }],
  [
    'of fewer goods by now, and marked as paid',
    [markPaid, transfer(1200), orderPieces(1)],
    { status: 'paid', surplus: 600 },
  ],
  ['of as many goods again', [transfer(1200), orderPieces(1), orderPieces(2)], { status: 'paid', surplus: undefined }],
  [
    'not to: the seller had marked it as paid, and less has come',
    [markPaid, transfer(500)],
    { status: 'paid', missing: 700 },
  ],
  [
    'not to: the same, and the rest has come as well',
    [markPaid, transfer(500), transfer(700)],
    { status: 'paid', missing: undefined },
  ],
  [
    'not to: an earlier one went back, and the order is restored and marked as paid',
    [transfer(1200), cancel, unmarkPaid, accept, markPaid, transfer(1200)],
    { status: 'paid', fully_paid: true, surplus: undefined },
  ],
  [
    'not to: its waybill asks for just this sum by now',
    [transfer(1100), makeWaybill(1100)],
    { status: 'amount_mismatch', expected: 1100 },
  ],
])('a payment goes back where its order is %s', async (_, steps, match) => {
  const id = await enter({ what: '', steps: [] })
  for (const step of steps) await step(id)
  expect(toldOf(id).match).toMatchObject(match)
})

test.each([
  { what: 'one is cancelled', canceled: [1], category: 'delivered', away: 4, return_state: 'handed_over' },
  { what: 'both are cancelled', canceled: [1, 0], category: 'returned', away: 0, return_state: null },
])('two orders in one parcel that has left, and $what: it is one parcel still', async (end) => {
  const { canceled, category, away, return_state } = end
  const before = inStock()
  const both = [await enter({ what: '', steps: [] }), await enter({ what: '', steps: [] })]
  const { ttn } = await done(`POST /api/orders/${both[0]}/np-auto`)
  await done(`PATCH /api/orders/${both[1]}/ttn`, { ttn })
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  await pass(2.5)
  for (const place of canceled) await cancel(both[place] ?? 0)
  expect(inStore((store) => collectedByParcel(store, store.npWaybill.get(ttn) ?? expect.fail()))).toBe(2400)
  await pass(25)
  expect(both.map((id) => orderOf(id).parcel?.category)).toEqual([category, category])
  expect(before - inStock()).toBe(away)
  // Whoever looks for goods that are to come back finds them.
  expect(orderOf(both[1] ?? 0)).toMatchObject({ return_state })
})

test('a waybill that was taken off by mistake is typed in again: its parcel goes on', async () => {
  const id = await enter({ what: '', steps: [] })
  await ship()(id)
  const { ttn } = orderOf(id)
  await done(`DELETE /api/orders/${id}/ttn`)
  await done(`PATCH /api/orders/${id}/ttn`, { ttn })
  expect(orderOf(id).parcel?.category).toBe('in_transit')
  await arrive(id)
  expect(orderOf(id)).toMatchObject({ parcel: { category: 'delivered' }, payment_status: 'paid' })
})

test('a cancelled order gets no waybill: nothing would count its money', async () => {
  const id = await enter({ what: '', steps: [] })
  await cancel(id)
  const refused = await ask(`POST /api/orders/${id}/np-auto`)
  expect(refused).toMatchObject({ status: 409, body: { detail: expect.stringContaining('Замовлення скасовано') } })
})
