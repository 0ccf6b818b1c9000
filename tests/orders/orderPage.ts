import type { Page } from '@playwright/test'
import type { OrderDetail, OrderRecord } from '../../src/orders/order'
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
export async function readOrder(page: Page, { headers }: Session, id: number): Promise<OrderDetail> {
  return (await page.request.get(`/api/orders/${id}`, { headers })).json()
}

export const panel = (page: Page) => page.getByRole('complementary', { name: 'Замовлення', exact: true })
export const section = (page: Page, name: string | RegExp) => panel(page).getByRole('region', { name })

/** Opens an order's card from the list. */
export async function openOrder(page: Page, order: Pick<OrderRecord, 'order_id'>) {
  await page.goto('/#orders/all')
  await page.getByPlaceholder('пошук за номером').first().fill(order.order_id)
  const rows = page.getByRole('row').filter({ hasText: order.order_id })
  await expect(page.locator('tr.row')).toHaveCount(1)
  await rows.click()
  await expect(section(page, 'Наступний крок')).toBeVisible()
}
