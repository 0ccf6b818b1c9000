import { afterEach, expect, test } from 'vitest'
import type { ShopRecord } from '@/core/shop'
import { isCashOnDelivery } from '@/core/vocab/payments'
import type { OrderRecord } from '@/orders/order'
import type { InvoiceRecord } from '@/payments/invoice'
import { bankLinkOf } from '@/payments/paymentLink'
import type { BankIncomingRecord } from '@/shops/incomings'
import { moneyOf } from '@/waybills/cashOnDelivery'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { DAY, HOUR } from '../core/days'
import { storeOf } from '../core/facts'
import { editOrder, receiveMoney, receiveRest, trackParcel } from '../orders/orderFacts'
import { statementLines } from '../shops/bankFacts'
import { ordersToSend, startTestService } from '../testService'

const { addMember, askAs, askAsStranger: stranger, records } = startTestService()
const owner = askAs('owner')
const { takeOrder } = ordersToSend(owner, (order) => order.shop_id === 1 && order.payment_status !== 'paid')
const unpaidOrder = () => takeOrder(() => true)
afterEach(() => clock.restart())

const TRANSFER = {
  receiver_name: 'ФОП Ковальчук Олена Вікторівна',
  receiver_iban: 'UA213223130000026007233566001',
  receiver_code: '3184710381',
  amount: '1520.50',
  purpose: 'За товар',
}
const readLink = (url: string) => stranger(`GET /api/payment-links/${url.split('/').pop()}`)
const paymentOf = async (id: number) => (await owner(`GET /api/orders/${id}`)).body.payment_status
const invoices = async (): Promise<InvoiceRecord[]> => (await owner('GET /api/invoices')).body.items
const statusOf = async (id: number) => (await owner(`GET /api/invoices/${id}`)).body.status
const pay = (url: string | null) => stranger(`POST ${new URL(url ?? '').pathname}`, { outcome: 'pay' })
const transfer = (amount: number, purpose: string) =>
  stranger('POST /outside/transfer', { bank: '1:mono', amount: String(amount), purpose })
/** What has come to Monobank's account. The bank gives one statement a minute. */
const readStatement = async (): Promise<BankIncomingRecord[]> =>
  (await owner('GET /api/shops/1/mono/incoming?days=7')).body.incoming
/** By its purpose: sums repeat, and as each test begins at the same moment, the newest may be another one's. */
const readIncoming = async (purpose: string) => (await readStatement()).find(({ comment }) => comment === purpose)
const cardInvoice = async (): Promise<InvoiceRecord> =>
  (await owner('POST /api/invoices', { shop_id: 1, amount: 100, validity_hours: 1 })).body
const transfersFor = (purpose: string) =>
  records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).bankIncoming.where('comment', purpose))
/** What the statement says of them. */
const linesFor = (purpose: string) =>
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    return store.bankIncoming.where('comment', purpose).flatMap((one) => statementLines(store, one, () => true))
  })
const creditTo = (id: number, purpose: string) => {
  const sent = { marketplace: 'manual', source: 'mono', txn_id: transfersFor(purpose)[0]?.id }
  return owner(`POST /api/orders/${id}/mark-paid`, sent)
}
/** Pieces at 500 ₴ with their invoice. */
async function orderOfFirm(qty: number): Promise<number> {
  const { id } = (await owner('POST /api/manual/orders', { shop_id: 1, items: [{ sku: 'TK-450', qty, price: 500 }] }))
    .body
  await owner(`POST /api/orders/${id}/b2b-invoice`, { ...forFirm(0), items: [{ name: 'Чашка', qty, price: 500 }] })
  return id
}
const forFirm = (price: number) => ({ payer: { name: 'ТОВ «Тест»' }, items: [{ name: 'Чашка', qty: 2, price }] })

test("a visitor's link tells nothing of any order, and leads to the account that it shows", async () => {
  const { id } = await unpaidOrder()
  const sent = { ...TRANSFER, order_id: id, shop_id: 1, bank_link: 'https://evil.test/' }
  const visitors = await stranger('POST /api/payment-links', sent)
  expect((await readLink(visitors.body.url)).body).toEqual({ ...TRANSFER, paid: null, bank_link: bankLinkOf(TRANSFER) })
  const owners = await owner('POST /api/payment-links', { ...sent, amount: '1' })
  expect((await readLink(owners.body.url)).body.paid).toBe(false)
})

test('money that a link without an order has brought is told beside the tax, which lacks it, and only once', async () => {
  const apart = async () => {
    const { note } = (await owner('GET /api/finance/single-tax?year=2026')).body
    return Number(/за рік ([\d\s]+,?\d*)/.exec(note)?.[1]?.replace(/\s/g, '').replace(',', '.') ?? 0)
  }
  const before = await apart()
  const link = { ...TRANSFER, amount: '700', purpose: 'Подарунковий набір' }
  await owner('POST /api/payment-links', { ...link, shop_id: 1 })
  await transfer(700, 'Поповнення рахунку')
  expect(await apart()).toBe(before)
  await transfer(700, link.purpose)
  expect(await apart()).toBeCloseTo(before + 700)
})

test.each([{ receiver_name: 'ФОП\nUA00' }, { purpose: 'а\rб' }, { amount: '0' }, { receiver_iban: 'UA00' }])(
  'no link is made with %j',
  async (wrong) => {
    expect((await stranger('POST /api/payment-links', { ...TRANSFER, ...wrong })).status).toBe(422)
  },
)

test('a one-off link ends after 30 days, a permanent one does not', async () => {
  const make = async (kind: string) => (await stranger('POST /api/payment-links', { ...TRANSFER, kind })).body.url
  const links = [await make('payment'), await make('template')]
  clock.setAhead(clock.ahead() + 31 * DAY)
  expect((await Promise.all(links.map(readLink))).map(({ status }) => status)).toEqual([410, 200])
})

test('no link is paid for more than its order still needs, nor for a cancelled one', async () => {
  const sale = { shop_id: 1, prepaid: 100, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
  const { id: order_id } = (await owner('POST /api/manual/orders', sale)).body
  const make = (amount: string) => owner('POST /api/payment-links', { ...TRANSFER, amount, order_id })
  expect((await make('500')).status).toBe(409)
  const links = [(await make('400')).body.url, (await make('300')).body.url]
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const paid = { by: 'bank', sum: 90 } as const
    receiveMoney(store, store.order.get(order_id) ?? expect.fail(), paid, clock.now().toISOString())
  })
  const asked = async () => (await Promise.all(links.map(readLink))).map(({ status, body }) => body.amount ?? status)
  expect(await asked()).toEqual(['310.00', '300'])
  await owner(`PATCH /api/orders/${order_id}/status`, { status: 'canceled' })
  expect(await asked()).toEqual([410, 410])
  expect((await make('300')).status).toBe(409)
})

test('a link for the whole sum asks for what its order has come to cost', async () => {
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
  const { id: order_id } = (await owner('POST /api/manual/orders', sale)).body
  const make = async (amount: string) =>
    (await owner('POST /api/payment-links', { ...TRANSFER, amount, order_id })).body.url
  const links = [await make('500'), await make('200')]
  records.change((open) => {
    const { order } = storeOf(open, DEMO_ACCOUNTS.owner)
    order.put({ ...(order.get(order_id) ?? expect.fail()), amount_total: 750 })
  })
  expect((await Promise.all(links.map(readLink))).map(({ body }) => body.amount)).toEqual(['750.00', '200'])
})

test('what the carrier is about to collect can be paid to the seller no more', async () => {
  const isByNp = (one: OrderRecord) =>
    isCashOnDelivery(one.payment_option_name) && /нова пошта/i.test(one.delivery_provider)
  const { id, amount_total } = await takeOrder(isByNp)
  expect((await owner(`POST /api/orders/${id}/np-auto`)).body.cod_amount).toBe(Math.round(amount_total))
  const make = () => owner('POST /api/payment-links', { ...TRANSFER, amount: amount_total.toFixed(2), order_id: id })
  const byCard = () => owner(`POST /api/orders/${id}/payment-link`)
  const [link, card] = [(await make()).body.url, (await byCard()).body.payment_url]
  expect((await readLink(link)).status).toBe(200)
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const order = store.order.get(id)
    if (order) trackParcel(store, order, { category: 'in_transit', label: '' }, clock.now().toISOString())
  })
  await pay(card)
  expect(await paymentOf(id)).not.toBe('paid')
  const asked = [readLink(link), make(), byCard(), owner(`GET /api/orders/${id}/requisites-text`)]
  expect((await Promise.all(asked)).map(({ status }) => status)).toEqual([410, 409, 409, 409])
})

test('the payment page of a ФОП follows it to a new account, and goes with it', async () => {
  const { receiver_name: legal_name, receiver_iban: iban, receiver_code: edrpou } = TRANSFER
  const { id } = (await owner('POST /api/shops', { name: 'ФОП на місяць', legal_name, iban, edrpou })).body.shop
  const { url } = (await owner(`POST /api/shops/${id}/pay-template`)).body
  const sent = await owner('POST /api/payment-links', { ...TRANSFER, amount: '300', shop_id: id })
  const receiver_iban = 'UA903052992990004149123456789'
  await owner(`PATCH /api/shops/${id}`, { iban: receiver_iban })
  const transfer = { ...TRANSFER, receiver_iban, amount: '', purpose: '' }
  expect((await readLink(url)).body).toEqual({ ...transfer, paid: null, bank_link: bankLinkOf(transfer) })
  expect((await readLink(sent.body.url)).body).toMatchObject({ receiver_iban, amount: '300' })
  await owner(`DELETE /api/shops/${id}`)
  expect((await readLink(url)).status).toBe(404)
})

test('the acquirer takes one payment, and none for a cancelled or expired invoice', async () => {
  const [paid, canceled, expired] = [await cardInvoice(), await cardInvoice(), await cardInvoice()]
  await pay(paid.payment_url)
  const { paid_at } = (await owner(`GET /api/invoices/${paid.id}`)).body
  expect((await owner(`POST /api/invoices/${paid.id}/cancel`)).status).toBe(409)
  expect((await owner(`DELETE /api/invoices/${paid.id}`)).status).toBe(409)
  await owner(`POST /api/invoices/${canceled.id}/cancel`)
  await pay(canceled.payment_url)
  clock.setAhead(clock.ahead() + 2 * HOUR)
  await pay(expired.payment_url)
  await pay(paid.payment_url)
  expect((await owner(`GET /api/invoices/${paid.id}`)).body).toMatchObject({ status: 'paid', paid_at })
  expect([await statusOf(canceled.id), await statusOf(expired.id)]).toEqual(['canceled', 'expired'])
})

test('a card link that is sent once more can be paid as long as a new one', async () => {
  const { id } = await unpaidOrder()
  const send = async () => (await owner(`POST /api/orders/${id}/payment-link`)).body.payment_url
  const first = await send()
  clock.setAhead(clock.ahead() + 71 * HOUR)
  expect(await send()).toBe(first)
  clock.setAhead(clock.ahead() + 2 * HOUR)
  await pay(first)
  expect(await paymentOf(id)).toBe('paid')
})

test("a deleted invoice's number is not given again", async () => {
  const deleted = await cardInvoice()
  await owner(`DELETE /api/invoices/${deleted.id}`)
  expect((await cardInvoice()).number).not.toBe(deleted.number)
})

test("an order's card link pays the order, unless that was paid in another way", async () => {
  const [byCard, byHand] = [await unpaidOrder(), await unpaidOrder()]
  const linkOf = async (id: number) => (await owner(`POST /api/orders/${id}/payment-link`)).body.payment_url
  await pay(await linkOf(byCard.id))
  expect(await paymentOf(byCard.id)).toBe('paid')

  const needless = await linkOf(byHand.id)
  await owner(`POST /api/orders/${byHand.id}/mark-paid`, { source: 'manual' })
  await pay(needless)
  expect((await invoices()).find(({ payment_url }) => payment_url === needless)?.status).toBe('canceled')
})

test.each(['order_id', 'id'] as const)(
  'a transfer that names its %s pays an order with the right sum alone',
  async (by) => {
    const order = await unpaidOrder()
    await transfer(order.amount_total - 1, `Оплата замовлення №${order[by]}`)
    expect(await paymentOf(order.id)).not.toBe('paid')
    await transfer(order.amount_total, `Оплата замовлення №${order[by]}`)
    expect(await paymentOf(order.id)).toBe('paid')
  },
)

async function soldOnSite(external_id: string, shop = 1): Promise<number> {
  const { api_key } = (await owner(`POST /api/shops/${shop}/api-key`)).body
  const sold = { external_id, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
  return (await stranger('POST /api/external/orders', sold, { 'x-api-key': api_key })).body.order_id
}
function awaitFromDropper(id: number, pay_amount: number) {
  records.change((open) => {
    const { dropperOrder } = storeOf(open, DEMO_ACCOUNTS.owner)
    const [known = expect.fail('the demo has no dropper')] = dropperOrder.all()
    dropperOrder.put({ ...known, id, pay_amount, owner_confirmed: false, status: 'awaiting_payment' })
  })
}
test.each([
  ['C-1001', 'замовлення №'],
  ['25-0157', 'заказа #'],
  ['25-0158', 'замовлення №'],
  ['C-1002', 'товар згідно рахунку №'],
  ['C-1003', 'товар зг. рах. № '],
  ['C-1004', 'товар згідно рахунку-фактури № '],
  ['C-1005', 'товар по рахунку на оплату '],
  ['C-1006', 'товар за рахунками №'],
])("a site's order %s is found by its number, and paid by the transfer", async (number, named) => {
  awaitFromDropper(25, 565)
  const id = await soldOnSite(number)
  const found = (await owner(`GET /api/orders/list?marketplace=all&search=${number}`)).body.items
  expect(found.map((order: OrderRecord) => order.id)).toEqual([id])
  await transfer(500, `Оплата ${named}${number}.`)
  expect(await paymentOf(id)).toBe('paid')
})

test('the transfer of a prepayment whose receipt came first does not pay the other half as well', async () => {
  const id = await soldOnSite('E-1')
  await owner(`POST /api/orders/${id}/fiscal-prepayment`, { amount: 250 })
  await transfer(250, 'Оплата замовлення №E-1')
  expect(await paymentOf(id)).not.toBe('paid')
})

test.each(['За замовлення №', 'замовлення #', 'Замовлення: ', 'оплата, замовлення номер ', 'за заказ '])(
  "a transfer that names the account's own number, as the seller calls the order, pays it: %s",
  async (named) => {
    const id = await soldOnSite(`D-${named}`)
    const { local_no } = (await owner(`GET /api/orders/${id}`)).body
    await transfer(500, `${named}${local_no}`)
    expect(await paymentOf(id)).toBe('paid')
  },
)

test.each([
  { what: 'an invoice that nobody knows', of: 'none', named: 'рахунком', match: null },
  { what: 'an invoice of «Виробництво»', of: 'production', named: 'рахунком', match: null },
  { what: "a dropper's order", of: 'dropper', named: 'замовлення', match: { status: 'dropper', fully_paid: false } },
  {
    what: "a dropper's order, for which he pays too little",
    of: 'dropper',
    asked: 565,
    paid: 480,
    named: 'замовлення',
    match: { status: 'dropper', fully_paid: false, expected: 565 },
  },
  {
    what: "a dropper's order, confirmed though he has paid too little,",
    of: 'dropper',
    asked: 566,
    paid: 480,
    end: 'confirm',
    named: 'замовлення',
    match: { status: 'dropper', expected: 566 },
  },
  {
    what: "the rest of a dropper's order",
    of: 'dropper',
    asked: 568,
    earlier: 480,
    paid: 88,
    end: 'confirm',
    named: 'замовлення',
    match: { status: 'dropper', fully_paid: true, expected: 88 },
  },
  {
    what: "a dropper's order that he pays a second time",
    of: 'dropper',
    asked: 569,
    earlier: 569,
    paid: 569,
    named: 'замовлення',
    match: { status: 'dropper', expected: 0 },
  },
  {
    what: "a dropper's order that was deleted before its payment came",
    of: 'dropper',
    start: 'remove',
    asked: 570,
    paid: 570,
    named: 'замовлення',
    match: { status: 'dropper', doubt: 'canceled' },
  },
  {
    what: "a dropper's order that was deleted after its payment",
    of: 'dropper',
    asked: 567,
    paid: 567,
    end: 'remove',
    named: 'замовлення',
    match: { status: 'dropper', doubt: 'canceled' },
  },
])(
  "$what has the account's own number of an order, which its payment leaves alone",
  async ({ of, start, asked = 500, earlier, paid = 500, end, named, match }) => {
    const id = await soldOnSite(`F-${of}-${asked}`)
    const { local_no } = (await owner(`GET /api/orders/${id}`)).body
    const number = String(local_no)
    const items = [{ name: 'Стіл', qty: 1, unit: 'шт', price: 500 }]
    const document = { doc_type: 'invoice', doc_date: '2026-12-01', number, vat_percent: 0, shop_id: 1, items }
    if (of === 'production') expect((await owner('POST /api/production/documents', document)).status).toBe(200)
    if (of === 'dropper') awaitFromDropper(local_no, asked)
    if (start === 'remove') expect((await owner(`DELETE /api/dropper-orders/${local_no}`)).status).toBe(200)
    const purpose = `Оплата за ${named} №${number}`
    if (earlier) await transfer(earlier, `${purpose}, раніше`)
    await transfer(paid, purpose)
    expect(await paymentOf(id)).not.toBe('paid')
    records.change((open) => {
      const { dropperOrder } = storeOf(open, DEMO_ACCOUNTS.owner)
      const order = dropperOrder.get(local_no)
      if (order && end === 'confirm') dropperOrder.put({ ...order, owner_confirmed: true })
      if (end === 'remove') dropperOrder.remove(local_no)
    })
    // Nor is it told to have paid one that the seller has marked by hand.
    await owner(`POST /api/orders/${id}/mark-paid`, {})
    const told = linesFor(purpose)[0]?.match
    if (match) expect(told).toMatchObject(match)
    else expect(told).toBeNull()
  },
)

test.each([
  ['of that number awaits another', 565, false],
  ['of both was deleted', 500, true],
])("the whole sum of the seller's own order pays it, though a dropper's %s", async (_, asked, isGone) => {
  const id = await soldOnSite(`G-${asked}`)
  const { local_no } = (await owner(`GET /api/orders/${id}`)).body
  awaitFromDropper(local_no, asked)
  if (isGone) await owner(`DELETE /api/dropper-orders/${local_no}`)
  await transfer(500, `За замовлення №${local_no}`)
  expect(await paymentOf(id)).toBe('paid')
})

test("a payment credited by hand reaches its order, though the number is another one's key", async () => {
  const isElsewhere = (order: OrderRecord) => order.marketplace !== 'manual' && order.order_id !== String(order.id)
  const others = [(await takeOrder(isElsewhere)).id, await soldOnSite('A-17')]
  const named: number[] = []
  for (const id of others) {
    named.push(await soldOnSite(String(id)))
    await transfer(499.5, `Оплата замовлення №${id}`)
  }
  for (const { id: txn_id, match } of await readStatement())
    if (match && others.includes(Number(match.order_id))) {
      const { order_id, marketplace } = match
      await owner(`POST /api/orders/${order_id}/mark-paid`, { source: 'mono', marketplace, txn_id })
    }
  for (const id of named) expect(await paymentOf(id)).toBe('paid')
  for (const id of others) expect(await paymentOf(id)).not.toBe('paid')
})

test("a payment credited by hand reaches its own ФОП's order, though another's has the same number", async () => {
  const [other, id] = [await soldOnSite('B-5', 2), await soldOnSite('B-5')]
  const purpose = `Оплата замовлення №${id}`
  await transfer(499.4, purpose)
  clock.setAhead(clock.ahead() + 2 * 60_000)
  const incoming = await readIncoming(purpose)
  const { order_id, marketplace } = incoming?.match ?? expect.fail()
  await owner(`POST /api/orders/${order_id}/mark-paid`, { source: 'mono', marketplace, txn_id: incoming?.id })
  expect([await paymentOf(id), await paymentOf(other)]).toEqual(['paid', ''])
})

/** Credits a transfer by hand, however often it is asked to. */
async function credited(
  amount: number,
  { id, order_id, marketplace }: Pick<OrderRecord, 'id' | 'order_id' | 'marketplace'>,
) {
  const purpose = `Оплата замовлення №${order_id}`
  await transfer(amount, purpose)
  const incoming = records.change((open) =>
    storeOf(open, DEMO_ACCOUNTS.owner)
      .bankIncoming.all()
      .find(({ comment }) => comment === purpose),
  )
  const credit = { source: 'mono', marketplace, txn_id: incoming?.id }
  for (const _twice of [1, 2]) await owner(`POST /api/orders/${order_id}/mark-paid`, credit)
  return (await owner(`GET /api/orders/${id}`)).body
}

test.each([
  ['Накладений платіж', ''],
  ['Переказ на рахунок', 'unpaid'],
])('a smaller transfer, credited by hand, leaves the rest owed: %s', async (payment_option, payment_status) => {
  const sale = { shop_id: 1, payment_option, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  const order = await credited(30, (await owner(`GET /api/orders/${id}`)).body)
  expect(order).toMatchObject({ prepaid: 30, payment_status })
})

test('one that lacks nothing but kopecks leaves no rest', async () => {
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price: 500.4 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  expect(await credited(500, (await owner(`GET /api/orders/${id}`)).body)).toMatchObject({ payment_status: 'paid' })
})

test("a payment to one ФОП tells nothing of another's order to who may not see it", async () => {
  addMember('second', { sections: ['orders'], actions: [], bank: true, shops: [2] })
  const { order_id } = await takeOrder(({ marketplace }) => marketplace === 'prom')
  await stranger('POST /outside/transfer', {
    bank: '2:mono',
    amount: '1.23',
    purpose: `Оплата замовлення №${order_id}`,
  })
  const matchFor = async (ask: typeof owner) => {
    const statement: BankIncomingRecord[] = (await ask('GET /api/shops/2/mono/incoming?days=7')).body.incoming
    return statement.find(({ amount_uah }) => amount_uah === 1.23)?.match
  }
  expect(await matchFor(askAs('second'))).toBeNull()
  clock.setAhead(clock.ahead() + HOUR)
  expect(await matchFor(owner)).toMatchObject({ order_id, status: 'amount_mismatch' })
})

test("what has paid a deleted cabinet's order is free for another one", async () => {
  const { id: shop_id } = (await owner('POST /api/shops', { name: 'Другий кабінет', same_fop_as: 1 })).body.shop
  const sale = { shop_id, payment_option: 'Переказ на рахунок', items: [{ sku: 'TK-450', qty: 1, price: 612.37 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  const purpose = `Оплата замовлення №${id}`
  await transfer(612.37, purpose)
  expect(await paymentOf(id)).toBe('paid')
  await owner(`DELETE /api/shops/${shop_id}`)
  clock.setAhead(clock.ahead() + HOUR)
  const freed = await readIncoming(purpose)
  expect(freed?.match).toBeNull()
  const { id: other, order_id, marketplace } = await takeOrder(({ amount_total }) => amount_total <= 612)
  await owner(`POST /api/orders/${order_id}/mark-paid`, { source: 'mono', marketplace, txn_id: freed?.id })
  expect(await paymentOf(other)).toBe('paid')
})

test('an order that has an invoice to a firm and a link for a card awaits its sum once, and is paid once', async () => {
  const summary = async () => Object.values((await owner('GET /api/invoices')).body.summary as Record<string, number>)
  const [awaited = 0, paid = 0] = await summary()
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price: 500 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(250))
  const { payment_url } = (await owner(`POST /api/orders/${id}/payment-link`)).body
  expect(await summary()).toEqual([awaited + 500, paid])
  await pay(payment_url)
  expect(await summary()).toEqual([awaited, paid + 500])
})

test('what a firm owes is what its order still needs, also after the last day to pay', async () => {
  const awaited = async () => (await owner('GET /api/invoices')).body.summary.unpaid_uah
  clock.setAhead(clock.ahead() + Date.parse('2027-01-04T09:00:00Z') - clock.ms())
  const before = await awaited()
  const sale = { shop_id: 1, payment_option: 'Переказ на рахунок', items: [{ sku: 'TK-450', qty: 1, price: 1200 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  await owner(`POST /api/orders/${id}/b2b-invoice`, { ...forFirm(600), due_date: '2026-12-31' })
  expect(await awaited()).toBe(before + 1200)
  await credited(500, (await owner(`GET /api/orders/${id}`)).body)
  expect(await awaited()).toBe(before + 700)
  const invoice = (await invoices()).find(({ order_id }) => order_id === String(id))
  expect(invoice).toMatchObject({ status: 'expired', amount: 1200, rest: 700 })
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20450000777799' })
  await owner(`POST /api/orders/${id}/customer-return`, { now: true })
  expect(await awaited()).toBe(before)
})

test('what a carrier has collected is back with the number that was taken off by mistake', async () => {
  const sale = {
    items: [{ sku: 'TK-450', qty: 1, price: 500 }],
    phone: '+380671112233',
    payment_option: 'Накладений платіж',
  }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  const typeNumber = () => owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20450000777788' })
  await typeNumber()
  clock.setAhead(clock.ahead() + 10 * DAY)
  expect(await paymentOf(id)).toBe('paid')
  await owner(`DELETE /api/orders/${id}/ttn`)
  expect(await paymentOf(id)).toBe('')
  await typeNumber()
  expect(await paymentOf(id)).toBe('paid')
})

test('an order has one invoice to a firm, and its transfer pays both', async () => {
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 2, price: 150 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  const { order_id } = (await owner(`GET /api/orders/${id}`)).body
  for (const price of [100, 150])
    expect((await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(price))).text).toMatch(/^%PDF/)
  await transfer(300, `Оплата згідно з рахунком №${order_id}`)
  expect((await invoices()).filter(({ number }) => number === order_id)).toMatchObject([
    { amount: 300, status: 'paid' },
  ])
  expect(await paymentOf(id)).toBe('paid')
})

test.each([
  { by: 'transfer', paid: 1400, costs: 1400 },
  { by: 'transfer', paid: 1501.5, costs: 1400 },
  { by: 'mark', paid: 1400, costs: 1400 },
  { by: 'transfer', paid: 1400, price: 490, costs: 1501.5 },
  { by: 'halves', paid: 700, costs: 1400 },
  { by: 'transfer', paid: 1400, hasReceipt: true, costs: 1400 },
])(
  'a firm that has a discount in its invoice and pays %j has papers of one sum',
  async ({ by, paid, price, hasReceipt, costs }) => {
    const sale = { shop_id: 1, payment_option: 'Переказ на рахунок', items: [{ sku: 'TK-450', qty: 3, price: 500.5 }] }
    const { id } = (await owner('POST /api/manual/orders', sale)).body
    const { items } = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
    const rows = price ? [{ ...items[0], price }] : items
    const content = { ...forFirm(0), items: rows, discount: 3 * (price ?? 500.5) - 1400 }
    await owner(`POST /api/orders/${id}/b2b-invoice`, content)
    const noted = async () => (await owner(`GET /api/orders/${id}/waybill`)).body.total
    expect(await noted()).toBe(price ? costs : 1400)
    if (hasReceipt) await owner(`POST /api/orders/${id}/fiscal-receipt`, {})
    const { order_id } = (await owner(`GET /api/orders/${id}`)).body
    if (by === 'halves') {
      const purpose = `Перша частина за рахунком №${order_id}`
      await transfer(paid, purpose)
      clock.setAhead(clock.ahead() + 1.5 * HOUR)
      const incoming = await readIncoming(purpose)
      expect(incoming?.match).toMatchObject({ expected: costs, price: costs })
      const credit = { marketplace: 'manual', source: 'mono', txn_id: incoming?.id }
      await owner(`POST /api/orders/${order_id}/mark-paid`, credit)
    }
    if (by === 'mark') await owner(`POST /api/orders/${id}/mark-paid`, {})
    else await transfer(paid, `Оплата згідно з рахунком №${order_id}`)
    const { payment_status, amount_total, economics } = (await owner(`GET /api/orders/${id}`)).body
    // Other goods than the order's are only a part of it, and what is too much waits for the seller.
    const status = price || paid > costs ? 'unpaid' : 'paid'
    expect([payment_status, amount_total, economics.revenue, await noted()]).toEqual([status, costs, costs, costs])
  },
)

test("a firm's invoice has a row for the delivery: it pays what the order costs then", async () => {
  const sale = { shop_id: 1, payment_option: 'Переказ на рахунок', items: [{ sku: 'TK-450', qty: 2, price: 600 }] }
  const { id } = (await owner('POST /api/manual/orders', sale)).body
  const { items } = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
  const content = { ...forFirm(0), items: [...items, { name: 'Доставка', qty: 1, price: 100 }] }
  await owner(`POST /api/orders/${id}/b2b-invoice`, content)
  const { order_id } = (await owner(`GET /api/orders/${id}`)).body
  const asked = (await invoices()).find(({ number }) => number === order_id)
  expect([asked?.amount, asked?.rest]).toEqual([1300, undefined])
  await transfer(1300, `Оплата згідно з рахунком №${order_id}`)
  const paid = (await owner(`GET /api/orders/${id}`)).body
  expect(paid).toMatchObject({ payment_status: 'paid', amount_total: 1300 })
  expect(paid.overpaid).toBeUndefined()
  const paper = (await owner(`GET /api/orders/${id}/waybill`)).body
  expect([paper.items.map(({ sum }: { sum: number }) => sum), paper.discount]).toEqual([[1200, 100], 0])
})

test('a firm that gets a discount after a first part owes the rest of its new invoice', async () => {
  const id = await orderOfFirm(10)
  await transfer(2000, `Аванс за рахунком №${id}`)
  await creditTo(id, `Аванс за рахунком №${id}`)
  await owner(`POST /api/orders/${id}/b2b-invoice`, {
    ...forFirm(0),
    items: [{ name: 'Чашка', qty: 10, price: 500 }],
    discount: 400,
  })
  await transfer(2600, `Решта за рахунком №${id}`)
  expect((await owner(`GET /api/orders/${id}`)).body).toMatchObject({ payment_status: 'paid', amount_total: 4600 })
})

test('one transfer pays all invoices that it names, and what an order does not need can be for another one', async () => {
  const orders = [await orderOfFirm(1), await orderOfFirm(2), await orderOfFirm(3), await orderOfFirm(4)] as const
  const came = async () => {
    const all = await Promise.all(orders.map((id) => owner(`GET /api/orders/${id}`)))
    return all.map(({ body }) => moneyOf(body).came)
  }
  await transfer(1500, `Оплата за рахунками №${orders[0]},${orders[1]} від 15.12.2026`)
  expect(await came()).toEqual([500, 1000, 0, 0])

  // It names the invoice of last month once more.
  const purpose = `Оплата за рахунком №${orders[0]}, канцтовари`
  await transfer(3400, purpose)
  await creditTo(orders[2], purpose)
  expect(await came()).toEqual([500, 1000, 3400, 0])
  await creditTo(orders[3], purpose)
  expect(await came()).toEqual([500, 1000, 1500, 1900])
  expect((await creditTo(orders[0], purpose)).status).toBe(409)
  expect(linesFor(purpose).map(({ amount_uah, match }) => [amount_uah, match?.order_id])).toEqual([
    [1500, String(orders[2])],
    [1900, String(orders[3])],
  ])
})

test('a firm that pays its invoice pays nothing more when it takes the parcel, whichever was made first', async () => {
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 2, price: 600 }], address: 'Київ, відділення №2' }
  const customer = { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112233' }
  for (const steps of [
    ['b2b-invoice', 'np-auto'],
    ['np-auto', 'b2b-invoice'],
  ]) {
    const { id } = (await owner('POST /api/manual/orders', { ...sale, customer })).body
    for (const step of steps)
      expect(
        (await owner(`POST /api/orders/${id}/${step}`, step === 'np-auto' ? undefined : forFirm(600))).status,
      ).toBe(200)
    expect((await owner(`GET /api/orders/${id}`)).body).toMatchObject({
      collected_on_delivery: 0,
      payment_status: 'unpaid',
    })
  }
})

test("a site's order awaits the transfer of its firm as well", async () => {
  const { id } = await takeOrder(
    (one) => one.marketplace === 'horoshop' && !one.ttn && isCashOnDelivery(one.payment_option_name),
  )
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(100))
  expect((await owner(`GET /api/orders/${id}`)).body.payment_option_name).toBe('Переказ на рахунок')
})

test('the ФОП that ships an order sends the firm its invoice, and is paid for it', async () => {
  const { id, order_id } = await unpaidOrder()
  expect((await owner(`PATCH /api/orders/${id}/fulfill-shop`, { shop_id: 2 })).status).toBe(200)
  const { seller, seller_error } = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
  const shops: ShopRecord[] = (await owner('GET /api/shops')).body.shops
  expect([seller.edrpou, seller_error]).toEqual([shops.find((shop) => shop.id === 2)?.edrpou, null])
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(150))
  const issued = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).invoice.find('order', id))
  expect(issued).toMatchObject({ number: order_id, shop_id: 2 })
})

test('a firm keeps its code when its namesake without one gets an invoice', async () => {
  const { id } = await unpaidOrder()
  const name = 'ТОВ «Однойменне»'
  for (const edrpou of ['32855961', ''])
    await owner(`POST /api/orders/${id}/b2b-invoice`, { ...forFirm(100), payer: { name, edrpou } })
  const { payers } = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
  expect(payers.filter((payer: { name: string }) => payer.name === name)).toMatchObject([
    { edrpou: '' },
    { edrpou: '32855961' },
  ])
})

test('an invoice to a firm that has expired is issued again with a day to come', async () => {
  const { id } = await unpaidOrder()
  await owner(`POST /api/orders/${id}/b2b-invoice`, { ...forFirm(100), due_date: '2026-12-31' })
  const offered = async () => (await owner(`GET /api/orders/${id}/b2b-invoice`)).body.due_date
  expect(await offered()).toBe('2026-12-31')
  clock.setAhead(clock.ahead() + Date.parse('2027-01-04T09:00:00Z') - clock.ms())
  expect(await offered()).toBe('2027-01-09')
})

test('of an invoice to a firm only the payer outlives a change of its goods', async () => {
  const { id, order_id } = await takeOrder(({ marketplace }) => marketplace === 'rozetka')
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(100))
  const [{ purchase_id, quantity }] = (await owner(`GET /api/orders/${id}`)).body.items
  const qty = quantity + 1
  await owner(`POST /api/orders/${id}/rozetka-quantities`, { items: [{ purchase_id, quantity: qty }] })
  await transfer(200, `Оплата згідно з рахунком №${order_id}`)
  expect(await paymentOf(id)).not.toBe('paid')
  const { payer, items } = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
  expect([payer.name, items[0].qty]).toEqual(['ТОВ «Тест»', qty])
})

test('what paid an order in full is a part of what it costs with more goods', async () => {
  const { id, amount_total } = await takeOrder(({ marketplace }) => marketplace === 'rozetka')
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  const { items } = (await owner(`GET /api/orders/${id}`)).body
  const [{ purchase_id, quantity }] = items
  const paidWith = async (more: number) => {
    const wanted = [{ purchase_id, quantity: quantity + more }]
    await owner(`POST /api/orders/${id}/rozetka-quantities`, { items: wanted })
    const { prepaid, payment_status } = (await owner(`GET /api/orders/${id}`)).body
    return [prepaid, payment_status === 'paid']
  }
  expect([await paidWith(1), await paidWith(0)]).toEqual([
    [amount_total, false],
    [0, true],
  ])
  const unmark = async () => {
    await owner(`POST /api/orders/${id}/mark-paid`, { unset: true })
    return (await owner(`GET /api/orders/${id}`)).body.prepaid
  }
  expect(await unmark()).toBe(0)

  // The bank payments behind both marks are free again, so neither may count as a prepayment.
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  await paidWith(1)
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  expect(await unmark()).toBe(0)

  // What the marketplace has taken is nobody's mark.
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const order = store.order.get(id) ?? expect.fail()
    const at = clock.now().toISOString()
    editOrder(store, order, { money: [{ by: 'channel', sum: order.amount_total, at }] }, at)
  })
  const [taken] = await paidWith(2)
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  expect(await unmark()).toBe(taken)
})

test('where an order has no chat, its requisites go by SMS', async () => {
  const { id, phone } = await takeOrder(({ marketplace }) => marketplace === 'epicentr')
  expect((await owner(`POST /api/orders/${id}/send-requisites`)).body).toMatchObject({ via: 'sms', phone })
})

test('the right to the counter is enough to search and to sell', async () => {
  addMember('cashier', { sections: ['pos'], actions: [] })
  const cashier = askAs('cashier')
  const [{ sku }] = (await cashier('GET /api/master-stock/sellable?limit=1')).body.items
  const sale = { shop_id: 1, instant: true, pos: true, discount: 29.9985, items: [{ sku, qty: 1, price: 199.99 }] }
  const { id } = (await cashier('POST /api/manual/orders', sale)).body
  expect((await owner(`GET /api/orders/${id}`)).body).toMatchObject({ amount_total: 169.99, payment_status: 'paid' })
})

test('a payment for a cancelled order is not offered to be credited to it', async () => {
  const { id, order_id } = await takeOrder(({ marketplace }) => marketplace === 'prom')
  const purpose = `Оплата замовлення №${order_id}`
  await transfer(2.34, purpose)
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'another' })
  clock.setAhead(clock.ahead() + 2 * HOUR)
  expect((await readIncoming(purpose))?.match).toMatchObject({ order_id, doubt: 'canceled', expected: 0 })
})

test.each([0, 1])(
  'a payment that lacks %d ₴ is that of its order once the seller has marked this by hand',
  async (less) => {
    const { id, order_id, amount_total } = await takeOrder(({ marketplace }) => marketplace === 'prom')
    const purpose = `Оплата замовлення №${order_id}`
    if (less) await transfer(amount_total - less, purpose)
    await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
    if (!less) await transfer(amount_total, purpose)
    clock.setAhead(clock.ahead() + (3 + less) * HOUR)
    expect((await readIncoming(purpose))?.match).toMatchObject({ order_id, status: 'paid', fully_paid: true })
  },
)

test('a transfer that nobody credited is not hidden once the carrier has collected the whole sum', async () => {
  const { id, order_id } = await takeOrder((one) => isCashOnDelivery(one.payment_option_name))
  const purpose = `Оплата замовлення №${order_id}`
  await transfer(23.45, purpose)
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const at = clock.now().toISOString()
    const taken = { category: 'delivered', label: 'Відправлення отримано' } as const
    receiveRest(store, trackParcel(store, store.order.get(id) ?? expect.fail(), taken, at), 'carrier', at)
  })
  clock.setAhead(clock.ahead() + 5 * HOUR)
  expect((await readIncoming(purpose))?.match).toMatchObject({ order_id, status: 'paid', surplus: 23.45 })
})

test("a firm's invoice that another ФОП issues anew has today's date, and one that was paid stays with who was paid", async () => {
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const sell = async (instant: boolean) =>
    (await owner('POST /api/manual/orders', { shop_id: 1, items, instant })).body.id as number
  const orders = [await sell(false), await sell(true)]
  const issue = async () => {
    for (const id of orders) await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(250))
    return records.change((open) => {
      const { invoice } = storeOf(open, DEMO_ACCOUNTS.owner)
      return orders
        .map((id) => invoice.find('order', id))
        .map((one) => [one?.created_at.slice(0, 10), one?.issuer?.edrpou])
    })
  }
  const [[day] = []] = await issue()
  clock.setAhead(clock.ahead() + 20 * DAY)
  await owner('PATCH /api/shops/1', { legal_name: 'ФОП Новенко Н. Н.', edrpou: '2990315546' })
  const today = clock.now().toISOString().slice(0, 10)
  expect(await issue()).toEqual([
    [today, '2990315546'],
    [day, TRANSFER.receiver_code],
  ])
})
