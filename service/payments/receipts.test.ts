import { expect, test } from 'vitest'
import type { OrderDetail, OrderList, OrderRecord } from '@/orders/order'
import { isReceiptDue } from '@/payments/receipts'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { storeOf } from '../core/facts'
import { ordersToSend, startTestService } from '../testService'

const { askAs, askAsStranger, records } = startTestService()
const owner = askAs('owner')
const { shops } = (await owner('GET /api/shops')).body
const { items } = (await owner('GET /api/orders/list?days=60&page_size=50&awaiting_fiscal=true')).body as OrderList
const waiting = items.filter((order) => isReceiptDue(order, shops))
const next = () => waiting.pop() as OrderRecord
const detail = async (id: number) => (await owner(`GET /api/orders/${id}`)).body as OrderDetail

test('a sale has one receipt, until it is taken back', async () => {
  const { id } = next()
  const issue = () => owner(`POST /api/orders/${id}/fiscal-receipt`, {})
  const first = await issue()
  expect((await issue()).body.detail).toBe(`Чек уже видано: № ${first.body.fiscal_code}`)
  expect((await owner(`POST /api/orders/${id}/fiscal-external`, {})).status).toBe(409)
  expect((await detail(id)).fiscal?.fiscal_code).toBe(first.body.fiscal_code)

  const takeBack = () => owner(`POST /api/orders/${id}/fiscal-receipt/return`, {})
  await takeBack()
  expect((await issue()).status).toBe(200)

  // What is sent anew has to get its own, unless it was issued elsewhere.
  await takeBack()
  await owner(`POST /api/orders/${id}/fiscal-external`, {})
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000070' })
  expect((await detail(id)).fiscal?.external).toBe(true)
  await owner(`POST /api/orders/${id}/fiscal-external`, { unset: true })
  await owner(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000071' })
  expect((await detail(id)).fiscal).toBeNull()
})

test('the receipt of a cancelled order is only taken back', async () => {
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const { id } = (await owner('POST /api/manual/orders', { items, instant: true })).body
  const { fiscal_code } = (await owner(`POST /api/orders/${id}/fiscal-receipt`, {})).body
  await owner(`PATCH /api/orders/${id}/status`, { status: 'canceled' })
  expect((await owner(`POST /api/orders/${id}/fiscal-receipt/reissue`, {})).status).toBe(409)
  expect((await detail(id)).fiscal).toMatchObject({ fiscal_code })
  expect((await owner(`POST /api/orders/${id}/fiscal-receipt/return`, {})).status).toBe(200)
})

test.each([
  ['Готівка (каса)', false, 'Готівка'],
  ['Картка (термінал)', true, 'Картка<br>термінал'],
  ['Переказ на рахунок', true, 'Безготівка<br>на рахунок ФОП'],
  ['Готівкою при отриманні', null, 'Готівка'],
])('the receipt of a sale, %s', async (payment_option, cashless, form) => {
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const { id } = (await owner('POST /api/manual/orders', { items, instant: true, pos: true, payment_option })).body
  const { tax_url } = (await owner(`POST /api/orders/${id}/fiscal-receipt`, { cashless })).body
  expect((await askAsStranger(`GET ${tax_url}`)).text).toContain(`<span>${form}</span>`)
})

test('the rest after a prepayment is sold and given back as it was paid', async () => {
  const { id, amount_total } = next()
  const tooMuch = await owner(`POST /api/orders/${id}/fiscal-prepayment`, { amount: amount_total })
  expect(tooMuch.status).toBe(422)
  const prepaid = await owner(`POST /api/orders/${id}/fiscal-prepayment`, { amount: 30 })
  expect((await askAsStranger(`GET ${prepaid.body.tax_url}`)).text).not.toContain('Післяплата')
  const sold = await owner(`POST /api/orders/${id}/fiscal-receipt`, { pay_type: 0 })
  const returned = await owner(`POST /api/orders/${id}/fiscal-receipt/return`, {})
  // The buyer has all of it back, and the next sale is a whole one.
  const { fiscal, fiscal_prepay } = await detail(id)
  expect([fiscal?.return_fiscal_code, fiscal_prepay]).toEqual([returned.body.return_fiscal_code, null])
  const given = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).receipt.where('order', id))
  expect(given.filter(({ kind }) => kind === 'return').map(({ paid }) => paid)).toEqual([
    expect.closeTo(amount_total - 30),
    30,
  ])
  const rest = (amount_total - 30).toFixed(2).replace('.', ',')
  const soldPage = (await askAsStranger(`GET ${sold.body.tax_url}`)).text
  const returnPage = (await askAsStranger(`GET /api/receipts/${returned.body.return_fiscal_code}`)).text
  for (const [page, line] of [
    [soldPage, 'ЗАЛИШОК'],
    [returnPage, 'ПОВЕРНУТО'],
  ] as const) {
    expect(page).toContain(`<span>${line}</span><span>${rest}</span>`)
    expect(page).toContain('Готівка')
  }
})

test.each([
  ['fiscal-receipt', false],
  ['fiscal-receipt/reissue', true],
])('an order that has become cheaper than its prepayment: %s', async (address, isSold) => {
  const { items } = (await owner('GET /api/orders/list?days=60&page_size=200&marketplace=rozetka')).body
  const open = (items as OrderRecord[]).filter(({ ttn, is_canceled, fiscal }) => !ttn && !is_canceled && !fiscal)
  const { id, items: lines } = await detail(open[isSold ? 1 : 0]?.id ?? 0)
  const order = `/api/orders/${id}`
  const setQuantity = (quantity: number) =>
    owner(`POST ${order}/rozetka-quantities`, { items: lines.map(({ purchase_id }) => ({ purchase_id, quantity })) })
  await setQuantity(9)
  const amount = (await detail(id)).amount_total - 1
  expect((await owner(`POST ${order}/fiscal-prepayment`, { amount })).status).toBe(200)
  if (isSold) await owner(`POST ${order}/fiscal-receipt`, {})
  const { fiscal } = await detail(id)
  expect((await setQuantity(1)).status).toBe(200)
  expect((await owner(`POST ${order}/${address}`, {})).status).toBe(409)
  expect((await detail(id)).fiscal).toEqual(fiscal)
})

test('another ФОП in the place of the old one signs what is sold from then on, and none of the papers before', async () => {
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const sell = async () => (await owner('POST /api/manual/orders', { shop_id: 1, items, instant: true })).body.id
  const pages = async (id: number) => {
    const { fiscal } = await detail(id)
    const { seller } = (await owner(`GET /api/orders/${id}/waybill`)).body
    return [(await askAsStranger(`GET ${fiscal?.tax_url}`)).text, seller.name, seller.edrpou]
  }
  const sold = await sell()
  await owner(`POST /api/orders/${sold}/fiscal-receipt`, {})
  const before = await pages(sold)

  const next = { legal_name: 'ФОП Новенко Н. Н.', edrpou: '2990315546', iban: 'UA903052992990004149123456789' }
  await owner('PATCH /api/shops/1', next)
  expect(await pages(sold)).toEqual(before)
  const { return_fiscal_code } = (await owner(`POST /api/orders/${sold}/fiscal-receipt/return`, {})).body
  await owner(`POST /api/orders/${sold}/customer-return`, { now: true })
  expect((await pages(sold)).slice(1)).toEqual(before.slice(1))
  expect((await askAsStranger(`GET /api/receipts/${return_fiscal_code}`)).text).not.toContain(next.edrpou)

  const fresh = await sell()
  await owner(`POST /api/orders/${fresh}/fiscal-receipt`, {})
  expect(await pages(fresh)).toEqual([expect.stringContaining(next.edrpou), next.legal_name, next.edrpou])
})

test('a sales waybill that was printed by a slip is right once the ФОП is corrected, until the goods leave', async () => {
  const { takeOrder } = ordersToSend(owner)
  const { id } = await takeOrder(({ shop_id, fulfill_shop_id, status }) => {
    return shop_id === 1 && !fulfill_shop_id && status === 'received'
  })
  const seller = async () => (await owner(`GET /api/orders/${id}/waybill?mark=true`)).body.seller.name
  const rename = (legal_name: string) => owner('PATCH /api/shops/1', { legal_name })
  await rename('ФОП Ковльчук О. В.')
  expect(await seller()).toBe('ФОП Ковльчук О. В.')
  await rename('ФОП Ковальчук О. В.')
  expect(await seller()).toBe('ФОП Ковальчук О. В.')
  await owner(`PATCH /api/orders/${id}/status`, { status: 'delivered' })
  await rename('ФОП Ковальчук Олена')
  expect(await seller()).toBe('ФОП Ковальчук О. В.')
})

test('the papers of what was sold before a ФОП told of himself have his requisites once he does', async () => {
  const { id: shop_id } = (await owner('POST /api/shops', { name: 'Новий' })).body.shop
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const sell = async () => (await owner('POST /api/manual/orders', { shop_id, items, instant: true })).body.id
  const first = await sell()
  const told = { legal_name: 'ФОП Новий Н. Н.', edrpou: '2990315546', iban: 'UA903052992990004149123456789' }
  await owner(`PATCH /api/shops/${shop_id}`, told)
  const second = await sell()
  await owner(`PATCH /api/shops/${shop_id}`, { legal_address: 'м. Київ' })
  const { docs } = (await owner('POST /api/orders/waybills', { refs: [{ id: first }, { id: second }] })).body
  const seller = { name: told.legal_name, edrpou: told.edrpou, iban: told.iban, address: 'м. Київ' }
  expect(docs).toMatchObject([{ seller }, { seller }])
  await owner(`DELETE /api/shops/${shop_id}`)
})

test('a ФОП that has been deleted stays on the papers that it has issued', async () => {
  const register = { legal_name: 'ФОП Колишня К. К.', edrpou: '2990315546', iban: 'UA903052992990004149123456789' }
  const { id: closing } = (await owner('POST /api/shops', { name: 'ФОП на рік', ...register })).body.shop
  await owner(`POST /api/shops/${closing}/vchasno/setup`, { token: 'vchasno-0123456789-0123456789', taxgrp: '2' })
  const items = [{ sku: 'TK-450', qty: 1, price: 500 }]
  const { id: own } = (await owner('POST /api/manual/orders', { shop_id: closing, items, instant: true })).body
  const { id: shipped } = (await owner('POST /api/manual/orders', { shop_id: 1, items, instant: true })).body
  await owner(`PATCH /api/orders/${shipped}/fulfill-shop`, { shop_id: closing })
  const receipts = []
  for (const id of [own, shipped])
    receipts.push((await owner(`POST /api/orders/${id}/fiscal-receipt`, {})).body.tax_url)
  await owner(`DELETE /api/shops/${closing}`)
  for (const receipt of receipts) expect((await askAsStranger(`GET ${receipt}`)).text).toContain(register.edrpou)
  expect((await owner(`GET /api/orders/${shipped}/waybill`)).body.seller.edrpou).toBe(register.edrpou)
})

test('the rows of receipt and sales waybill add up to what is paid, also where a piece costs a part of a kopeck', async () => {
  const items = [
    { sku: 'TK-450', qty: 333, price: 0.045 },
    { sku: 'BZB-40', qty: 3, price: 33.333 },
  ]
  const { id } = (await owner('POST /api/manual/orders', { shop_id: 1, items, instant: true })).body
  await owner(`POST /api/orders/${id}/fiscal-receipt`, {})
  const { fiscal, amount_total } = await detail(id)
  const { total, discount } = (await owner(`GET /api/orders/${id}/waybill`)).body
  expect([amount_total, total, discount]).toEqual([114.99, 114.99, 0])
  expect((await askAsStranger(`GET ${fiscal?.tax_url}`)).text).toContain('<span>14,99</span>')
})
