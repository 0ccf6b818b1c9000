import { expect, test } from 'vitest'
import type { OrderDetail, OrderRecord } from '@/orders/order'
import { startTestService } from '../testService'

const { askAs, askAsStranger } = startTestService()
const owner = askAs('owner')
const waiting: OrderRecord[] = (await owner('GET /api/orders/list?days=60&page_size=50&awaiting_fiscal=true')).body
  .items
const next = () => waiting.pop() as OrderRecord
const detail = async (id: number) => (await owner(`GET /api/orders/${id}`)).body as OrderDetail

test('a sale has one receipt, until it is taken back', async () => {
  const { id } = next()
  const issue = () => owner(`POST /api/orders/${id}/fiscal-receipt`, {})
  const first = await issue()
  expect((await issue()).body.detail).toBe(`Чек уже видано: № ${first.body.fiscal_code}`)
  expect((await owner(`POST /api/orders/${id}/fiscal-external`, {})).status).toBe(409)
  expect((await detail(id)).fiscal?.fiscal_code).toBe(first.body.fiscal_code)

  await owner(`POST /api/orders/${id}/fiscal-receipt/return`, {})
  expect((await issue()).status).toBe(200)
})

test.each([
  ['Готівка (каса)', false, 'Готівка'],
  ['Картка (термінал)', true, 'Картка<br>термінал'],
  ['Переказ на рахунок', true, 'Безготівка<br>на рахунок ФОП'],
  ['Готівкою при отриманні', null, 'Післяплата<br>оплата при отриманні'],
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
  expect((await detail(id)).fiscal_prepay).toMatchObject({ amount: 30, closed: false })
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
