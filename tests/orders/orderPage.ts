import type { Page } from '@playwright/test'
import type { OrderDetail, OrderRecord } from '../../src/orders/order'
import { isReceiptDue } from '../../src/payments/receipts'
import { expect } from '../service'

type Session = { headers: Record<string, string> }

/** The first order of the last year that fits, asked of the service itself. */
export async function findOrder(page: Page, { headers }: Session, query: string, fits: (row: OrderRecord) => boolean) {
  const answer = await page.request.get(`/api/orders/list?period=all&page_size=200&${query}`, { headers })
  const { items } = (await answer.json()) as { items: OrderRecord[] }
  const order = items.find(fits)
  if (!order) throw new Error(`No such order: ${query} ${fits}`)
  return order
}
/** The same, of those that «Видати всі» issues a receipt for. */
export async function findDueOrder(page: Page, me: Session, query: string, fits = (_: OrderRecord) => true) {
  const { shops } = await (await page.request.get('/api/shops', me)).json()
  return findOrder(page, me, `${query}&awaiting_fiscal=true`, (row) => isReceiptDue(row, shops) && fits(row))
}
export async function readOrder(page: Page, { headers }: Session, id: number): Promise<OrderDetail> {
  return (await page.request.get(`/api/orders/${id}`, { headers })).json()
}

/** An own order without any receipt; that of a prepayment shows only in its card. */
export async function deletableOrder(page: Page, me: Session, passed: number[] = []): Promise<OrderRecord> {
  const isOpen = ({ id, marketplace, fiscal }: OrderRecord) =>
    marketplace === 'manual' && !fiscal && !passed.includes(id)
  const order = await findOrder(page, me, 'marketplace=manual', isOpen)
  const { fiscal_prepay } = await readOrder(page, me, order.id)
  return fiscal_prepay ? deletableOrder(page, me, [...passed, order.id]) : order
}

/** Own orders of one buyer, each for one of these goods, that travel in one parcel. */
export async function ordersInOneParcel(page: Page, { headers }: Session, skus: readonly string[], ttn: string) {
  const customer = { first_name: 'Ганна', last_name: 'Мельник', phone: '+380671112299' }
  const ids: number[] = []
  for (const sku of skus) {
    const data = { shop_id: 0, customer, items: [{ sku, qty: 1, price: 90 }] }
    const { id } = await (await page.request.post('/api/manual/orders', { headers, data })).json()
    expect((await page.request.patch(`/api/orders/${id}/ttn`, { headers, data: { ttn } })).status()).toBe(200)
    ids.push(id)
  }
  return Promise.all(ids.map((id) => readOrder(page, { headers }, id)))
}

/** On a phone it covers the list. */
export const panel = (page: Page) =>
  page
    .getByRole('complementary', { name: 'Замовлення', exact: true })
    .or(page.getByRole('dialog', { name: 'Замовлення', exact: true }))
export const section = (page: Page, name: string | RegExp) => panel(page).getByRole('region', { name })

/** Opens an order's card from the list. */
export async function openOrder(page: Page, order: Pick<OrderRecord, 'order_id'>) {
  await page.goto('/#orders/all')
  await page.getByPlaceholder('пошук за номером').first().fill(order.order_id)
  const rows = page.getByRole('row').filter({ hasText: order.order_id })
  await expect(page.locator('tr.row')).toHaveCount(1)
  // The only order of an account stands there before the search has answered too, and takes no press then: first the
  // list has yet to follow the field, then to be answered.
  await expect(page.locator('.ord-search > [aria-busy=true], .ord-table [aria-busy=true]')).toHaveCount(0)
  await rows.click()
  await expect(section(page, 'Наступний крок')).toBeVisible()
}
