import { afterEach, expect, test } from 'vitest'
import { moneyBackText } from '@/orders/moneyBack'
import type { BankIncomingRecord } from '@/shops/incomings'
import { clock } from '../core/clock'
import { DAY } from '../core/days'
import { collectedFor } from '../orders/orderPrice'
import { statementLines } from '../shops/bankFacts'
import { startTestService } from '../testService'
import { sellerOn } from './invoiceFacts'

const { addMember, askAs, askAsStranger, inStore } = startTestService()
const owner = askAs('owner')
// A statement is read once a minute: each test that reads one goes further ahead than those before it.
afterEach(() => clock.restart())

const customer = { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112299' }
async function sell(price: number, more = {}): Promise<number> {
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price }], address: 'Київ, відділення №2', customer }
  return (await owner('POST /api/manual/orders', { ...sale, ...more })).body.id
}
const orderOf = async (id: number) => (await owner(`GET /api/orders/${id}`)).body
const transfer = (amount: number, purpose: string, bank = '1:mono') =>
  askAsStranger('POST /outside/transfer', { bank, amount: String(amount), purpose })
const linesOf = (purpose: string): BankIncomingRecord[] =>
  inStore((store) =>
    store.bankIncoming.where('comment', purpose).flatMap((one) => statementLines(store, one, () => true)),
  )
const creditTo = (id: number, purpose: string) =>
  owner(`POST /api/orders/${id}/mark-paid`, { marketplace: 'manual', source: 'mono', txn_id: linesOf(purpose)[0]?.id })
const forFirm = (price: number) => ({
  payer: { name: 'ТОВ «Дерево»', edrpou: '32855961' },
  items: [{ name: 'Чашка', qty: 1, price }],
})

test.each([
  ['at once', [500], [{ fully_paid: true, surplus: undefined }]],
  ['in two parts', [300, 200], [{ fully_paid: true }, { fully_paid: true }]],
  ['with too much', [620], [{ fully_paid: true, surplus: 120 }]],
  ['in part', [300], [{ fully_paid: false }]],
])('what has paid an invoice without an order pays nothing else: %s', async (how, sums, told) => {
  await owner('POST /api/b2b-invoice', { ...forFirm(500), shop_id: 1 })
  const newest = inStore((store) => store.invoice.all().at(-1)?.id)
  const readInvoice = async () => (await owner(`GET /api/invoices/${newest}`)).body
  const { number } = await readInvoice()
  const purposes = sums.map((_, place) => `За рахунком №${number}, платіж ${place + 1}`)
  for (const [place, sum] of sums.entries()) await transfer(sum, purposes[place] ?? '')
  expect(purposes.flatMap(linesOf).map(({ match }) => match)).toMatchObject(told)
  const isPart = how === 'in part'
  expect(await readInvoice()).toMatchObject(isPart ? { status: 'pending', rest: 200 } : { status: 'paid' })
  const { status } = await creditTo(await sell(500), purposes[0] ?? '')
  expect(status).toBe(isPart || how === 'with too much' ? 200 : 409)
  expect((await readInvoice()).status).toBe(isPart ? 'pending' : 'paid')
})

test.each([
  [200, 300, 500],
  [250, 100, 350],
  [200, 200, 200],
])('%d ₴ are noted, and %d ₴ that name no order are credited', async (amount, came, prepaid) => {
  const id = await sell(1000)
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'mono', txn_id: `typed-${id}`, amount })
  await transfer(came, `Від подруги ${id}`)
  await creditTo(id, `Від подруги ${id}`)
  expect((await orderOf(id)).prepaid).toBe(prepaid)
})

test.each([
  ['2', 'Замовлення 2 пледи, Олені', 'amount_mismatch'],
  ['2', 'Замовлення №2', 'paid'],
  ['2', 'Згідно рахунку 2 від 15.12.2026', 'paid'],
  ['25-0157', 'Замовлення 25-0157, Ткач Олена', 'paid'],
  ['298747147', 'Замовлення 298747147, Ткач Олена', 'paid'],
])('of a paid order %s, «%s» means the number only where that can be no count', async (order_id, text, status) => {
  const id = await sell(340)
  inStore((store) => store.order.put({ ...(store.order.get(id) ?? expect.fail()), order_id }))
  await owner(`POST /api/orders/${id}/mark-paid`)
  await transfer(1234, text)
  expect(linesOf(text)).toMatchObject([{ match: { status } }])
  inStore((store) => store.order.remove(id))
})

test("what comes to another ФОП's account waits for the seller", async () => {
  const id = await sell(500, { shop_id: 2 })
  const purpose = `Оплата за рахунком №${id}`
  await transfer(500, purpose)
  expect((await orderOf(id)).payment_status).not.toBe('paid')
  expect(linesOf(purpose)).toMatchObject([{ match: { doubt: 'elsewhere', expected: 500 } }])
})

test('another ФОП ships since the invoice went out: what its firm pays to the former one waits for the seller', async () => {
  const id = await sell(500)
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(500))
  await owner(`PATCH /api/orders/${id}/fulfill-shop`, { shop_id: 2 })
  const purpose = `Оплата за рахунком №${id}`
  await transfer(500, purpose)
  expect(linesOf(purpose)).toMatchObject([{ match: { doubt: 'elsewhere', expected: 500 } }])
})

test('a statement tells of its last days, and however old of what an order waits for', async () => {
  const purposes = [`Частина за замовлення №${await sell(500)}`, 'За каву']
  for (const bank of ['1:mono', '1:novapay']) for (const purpose of purposes) await transfer(300, purpose, bank)
  const told = async (provider: string) => {
    const { incoming } = (await owner(`GET /api/shops/1/${provider}/incoming`)).body
    return purposes.filter((purpose) => incoming.some(({ comment }: BankIncomingRecord) => comment === purpose))
  }
  for (const known of [purposes, purposes.slice(0, 1)]) {
    clock.setAhead(clock.ahead() + 8 * DAY)
    expect(await told('mono')).toEqual(known)
    // Nobody reports NovaPay's.
    await owner('POST /api/mono/mark-viewed')
    expect(await told('novapay')).toEqual(known)
  }
})

test('what the seller has noted himself waits no longer to be credited', async () => {
  const id = await sell(1000)
  const purpose = `Передоплата за замовлення №${id}`
  await transfer(300, purpose, '1:novapay')
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'mono', txn_id: `typed-${id}`, amount: 300 })
  clock.setAhead(clock.ahead() + 15 * DAY)
  const { incoming } = (await owner('GET /api/shops/1/novapay/incoming')).body
  expect(incoming.filter(({ comment }: BankIncomingRecord) => comment === purpose)).toEqual([])
})

test('a payment is seen once a statement has shown it, and shown until then', async () => {
  await transfer(777, 'Без номера')
  const unseen = async () => (await owner('GET /api/mono/pending-count')).body.by_shop
  const before = await unseen()
  clock.setAhead(clock.ahead() + 20 * DAY)
  await owner('GET /api/shops/2/mono/incoming?days=7')
  await owner('POST /api/mono/mark-viewed')
  expect(await unseen()).toEqual({ 1: before[1] })
  const { incoming } = (await owner('GET /api/shops/1/mono/incoming?days=7')).body
  expect(incoming).toContainEqual(expect.objectContaining({ comment: 'Без номера' }))
})

test('what comes for a cancelled order is noted as given back', async () => {
  const id = await sell(700, { payment_option: 'Переказ на рахунок' })
  await owner(`PATCH /api/orders/${id}/status`, { marketplace: 'manual', status: 'canceled' })
  const purpose = `Оплата замовлення №${id}`
  await transfer(700, purpose)
  expect(linesOf(purpose)).toMatchObject([{ match: { status: 'paid', doubt: 'canceled', surplus: 700 } }])
  await owner(`POST /api/orders/${id}/mark-paid`, { marketplace: 'manual', unset: true })
  expect((await orderOf(id)).payment_status).toBe('unpaid')
  expect(linesOf(purpose)).toMatchObject([{ match: { status: 'returned' } }])
})

test('a part that nobody had credited before the order was cancelled is noted as given back too', async () => {
  const id = await sell(700, { payment_option: 'Переказ на рахунок' })
  const purpose = `Оплата замовлення №${id}`
  await transfer(300, purpose)
  await owner(`PATCH /api/orders/${id}/status`, { marketplace: 'manual', status: 'canceled' })
  expect((await orderOf(id)).uncredited).toBe(300)
  await owner(`DELETE /api/orders/${id}/prepayment`)
  expect((await orderOf(id)).uncredited).toBeUndefined()
  expect(linesOf(purpose)).toMatchObject([{ match: { status: 'returned' } }])
})

test.each([
  [200, 1],
  [500, 2],
])('%d of 1 000 ₴ that are noted while their transfer waits have come once', async (amount, shop_id) => {
  const id = await sell(1000, { shop_id })
  const purpose = `Оплата замовлення №${id}`
  const isOwedBack = async () => expect(moneyBackText(await orderOf(id))).toContain(`сплатив ${amount}\u00a0грн`)
  await transfer(amount, purpose, `${shop_id}:mono`)
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'mono', txn_id: `typed-${id}`, amount })
  expect((await orderOf(id)).uncredited).toBeUndefined()
  await owner(`PATCH /api/orders/${id}/status`, { marketplace: 'manual', status: 'canceled' })
  await isOwedBack()
  clock.setAhead(clock.ahead() + 21 * DAY)
  expect((await owner(`GET /api/shops/${shop_id}/mono/incoming`)).status).toBe(200)
  await isOwedBack()
  await owner(`DELETE /api/orders/${id}/prepayment`)
  expect(moneyBackText(await orderOf(id))).toBeNull()
  expect(linesOf(purpose)).toMatchObject([{ match: { status: 'returned' } }])
})

test('what has come besides to another account stays to be given back', async () => {
  const id = await sell(700, { payment_option: 'Переказ на рахунок' })
  const [paid, again] = [`Оплата замовлення №${id}`, `Ще раз за замовлення №${id}`]
  await transfer(700, paid)
  await transfer(700, again, '2:mono')
  await owner(`PATCH /api/orders/${id}/status`, { marketplace: 'manual', status: 'canceled' })
  const takeOff = { marketplace: 'manual', unset: true }
  await owner(`POST /api/orders/${id}/mark-paid`, takeOff)
  expect(linesOf(paid)).toMatchObject([{ match: { status: 'returned' } }])
  expect(linesOf(again)).toMatchObject([{ match: { status: 'amount_mismatch' } }])
  expect((await orderOf(id)).uncredited).toBe(700)
})

test('what was too much is noted as given back', async () => {
  const id = await sell(378)
  const purpose = `Оплата замовлення №${id}`
  await transfer(1378, purpose)
  await creditTo(id, purpose)
  expect((await orderOf(id)).overpaid).toBe(1000)
  await owner(`DELETE /api/orders/${id}/prepayment?too_much=true`)
  expect(await orderOf(id)).toMatchObject({ payment_status: 'paid', amount_total: 378 })
  expect((await orderOf(id)).overpaid).toBeUndefined()
  expect(linesOf(purpose)).toMatchObject([
    { amount_uah: 378, match: { status: 'paid' } },
    { amount_uah: 1000, match: { status: 'returned' } },
  ])
  // The mark is taken off by mistake and set again.
  await owner(`POST /api/orders/${id}/mark-paid`, { marketplace: 'manual', unset: true })
  expect((await orderOf(id)).uncredited).toBe(378)
  await owner(`POST /api/orders/${id}/mark-paid`, { marketplace: 'manual' })
  expect((await orderOf(id)).overpaid).toBeUndefined()
  expect(linesOf(purpose)).toMatchObject([{ amount_uah: 378 }, { amount_uah: 1000, match: { status: 'returned' } }])
})

test("a bank's money is taken off an order by who may see the bank, and after what was only typed", async () => {
  addMember('clerk', { sections: ['orders'], actions: ['order_status'], bank: false })
  const clerk = askAs('clerk')
  const id = await sell(849)
  await transfer(329, `Від сестри ${id}`)
  await creditTo(id, `Від сестри ${id}`)
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'mono', txn_id: `typed-${id}`, amount: 100 })
  expect((await clerk(`DELETE /api/orders/${id}/prepayment`)).status).toBe(200)
  expect((await clerk(`GET /api/orders/${id}`)).body).toMatchObject({ prepaid: 329, is_prepaid_removable: false })
  expect((await clerk(`DELETE /api/orders/${id}/prepayment`)).status).toBe(403)
  await owner(`DELETE /api/orders/${id}/prepayment`)
  expect((await orderOf(id)).prepaid).toBe(0)
})

test('whoever makes the waybill hears of money that nobody has credited', async () => {
  addMember('packer-of-parcels', { sections: ['orders'], actions: ['ttn'], bank: false })
  const id = await sell(1000)
  await transfer(200, `Передоплата за замовлення №${id}`)
  expect((await askAs('packer-of-parcels')(`GET /api/orders/${id}`)).body.uncredited).toBe(200)
})

test('a firm gets an invoice for the rest, and the one that it has paid stays', async () => {
  const id = await sell(600, { items: [600, 400].map((price) => ({ sku: 'TK-450', qty: 1, price })) })
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(600))
  await transfer(600, `Оплата за рахунком №${id}, 600`)
  const { items: left, discount } = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
  expect({ left, discount }).toMatchObject({ left: [{ qty: 1, price: 400 }], discount: 0 })
  await owner(`POST /api/orders/${id}/b2b-invoice`, { ...forFirm(400), items: left })
  await transfer(400, `Оплата за рахунком №${id}, 400`)
  const { items } = (await owner('GET /api/invoices')).body
  const own = items.filter(({ order_id }: { order_id: string }) => order_id === String(id))
  expect(own).toMatchObject([
    { number: `${id}-2`, amount: 400, status: 'paid' },
    { number: String(id), amount: 600, status: 'paid' },
  ])
  expect((await orderOf(id)).payment_status).toBe('paid')
  const sentByAnother = await owner(`PATCH /api/orders/${id}/fulfill-shop`, { shop_id: 2 })
  expect(sentByAnother.status, 'the income is of the ФОП that the firm has paid').toBe(409)
  const found = (await owner(`GET /api/orders/list?marketplace=all&search=${encodeURIComponent('дерево')}`)).body.items
  expect(found.map((one: { id: number }) => one.id)).toContain(id)
})

test('a firm has paid an advance: the next invoice asks for the goods without that', async () => {
  const id = await sell(1000)
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(300))
  await transfer(300, `Оплата за рахунком №${id}`)
  const draft = (await owner(`GET /api/orders/${id}/b2b-invoice`)).body
  expect(draft).toMatchObject({ items: [{ qty: 1, price: 1000 }], discount: 300 })
})

test('«Оплату отримано» on an invoice means what was still to come', async () => {
  const id = await sell(1000)
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(1000))
  await transfer(700, `Оплата за рахунком №${id}`)
  await creditTo(id, `Оплата за рахунком №${id}`)
  const invoice = inStore((store) => store.invoice.find('order', id)?.id)
  await owner(`POST /api/invoices/${invoice}/mark-paid`)
  const paid = await orderOf(id)
  expect([paid.payment_status, paid.overpaid]).toEqual(['paid', undefined])
})

test.each(['cancel', 'delete'])('a firm pays the carrier after all: its invoice is taken back by %s', async (way) => {
  const id = await sell(1000)
  await owner(`POST /api/orders/${id}/np-auto`)
  const collected = () => inStore((store) => collectedFor(store.order.get(id) ?? expect.fail()))
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(1000))
  expect(collected()).toBe(0)
  const invoice = inStore((store) => store.invoice.find('order', id)?.id)
  await owner(way === 'cancel' ? `POST /api/invoices/${invoice}/cancel` : `DELETE /api/invoices/${invoice}`)
  expect(collected()).toBe(1000)
})

test.each([
  ['Замовлення 2 пледи', '', false],
  ['Замовлення: 2 пледи', '', false],
  ['Замовлення №2, пледи', '', true],
  ['Оплата замовлення 2', '', true],
  ['Оплата замовлення 2', 'own', true],
  ['Оплата замовлення 2', 'other', false],
])('a link for a card pays the order that its purpose calls: %s, phone: %s', async (purpose, phone, isTied) => {
  const id = await sell(700)
  inStore((store) => store.order.put({ ...(store.order.get(id) ?? expect.fail()), order_id: '2' }))
  await sell(50, { customer: { first_name: 'Інна', last_name: 'Лис', phone: '+380671112288' } })
  const customer_phone = { own: customer.phone, other: '0671112288' }[phone] ?? ''
  const asked = { shop_id: 1, amount: 700, description: purpose, customer_phone }
  expect((await owner('POST /api/invoices', asked)).body.order_id).toBe(isTied ? '2' : null)
  inStore((store) => store.order.remove(id))
})

test('the cabinets of a deleted ФОП go on reading the account to which they are paid', async () => {
  const { id: shop_id } = (await owner('POST /api/shops', { name: 'Другий кабінет', same_fop_as: 1 })).body.shop
  const id = await sell(500, { shop_id })
  const { iban } = inStore((store) => store.shop.get(1)) ?? expect.fail()
  await owner('DELETE /api/shops/1')
  const isSame = (one: { shop_id: number }) => inStore((store) => store.shop.get(one.shop_id)?.iban) === iban
  const account = inStore((store) => store.bankAccount.all()).find(isSame)
  await transfer(500, `Оплата замовлення №${id}`, `${account?.shop_id}:mono`)
  expect((await orderOf(id)).payment_status).toBe('paid')
})

test('a firm that is still to pay is told the corrected account, and one that has paid keeps that to which it has', async () => {
  const id = await sell(500, { shop_id: 2 })
  await owner(`POST /api/orders/${id}/b2b-invoice`, forFirm(500))
  await owner('PATCH /api/shops/2', { iban: 'UA213223130000026007233566001' })
  const told = () =>
    inStore((store) => sellerOn(store, store.invoice.find('order', id) ?? expect.fail())?.iban)?.slice(-3)
  expect(told()).toBe('001')
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  await owner('PATCH /api/shops/2', { iban: 'UA903052992990004149123456789' })
  expect(told()).toBe('001')
})
