import type { Page } from '@playwright/test'
import { findOrder, openOrder, ordersInOneParcel, panel, readOrder } from '../orders/orderPage'
import { scanCode } from '../scanner'
import { expect, signIn, test } from '../service'

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Комплектування замовлення' })

/** Opens the picking of an order with several articles, each needed once. */
async function openPicking(page: Page) {
  const me = await signIn(page)
  const { id } = await findOrder(
    page,
    me,
    'marketplace=all&packed=no&ttn=yes',
    (row) => row.items_count > 1 && row.items_count === row.items_qty,
  )
  const order = await readOrder(page, me, id)
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Комплектувати' }).click()
  await expect(dialog(page).getByLabel('Код товару')).toBeFocused()
  return { me, order }
}
async function scan(page: Page, code: string) {
  await page.keyboard.type(code)
  await page.keyboard.press('Enter')
}

test('a parcel is checked unit by unit, and marked as packed', async ({ page }) => {
  const { me, order } = await openPicking(page)
  const [first, ...others] = order.items.map(({ sku }) => sku)
  await scan(page, 'ЧУЖИЙ-КОД')
  await expect(dialog(page)).toContainText('Невідомий код ЧУЖИЙ-КОД')
  // A piece that is scanned again is not one more of those that are needed.
  await scan(page, ` ${first?.toLowerCase()} `)
  await scan(page, ` ${first?.toLowerCase()} `)
  await expect(dialog(page)).toContainText(`1/${order.items_qty} шт зібрано`)
  await expect(dialog(page).getByRole('listitem').filter({ hasText: '2 з 1' })).toBeVisible()

  page.once('dialog', (question) => question.dismiss())
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  expect((await readOrder(page, me, order.id)).packed_at).toBeNull()

  for (const sku of others) await scan(page, sku)
  await expect(dialog(page)).toContainText('Все зібрано ✓')
  await page.route('**/pack', (route) => route.fulfill({ status: 500, body: '' }), { times: 1 })
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page)).toContainText('помилка')
  await expect(dialog(page)).toContainText('Все зібрано ✓')
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page)).toBeHidden()
  await expect(panel(page).getByRole('button', { name: 'Запаковано' })).toHaveAttribute('aria-pressed', 'true')
  expect((await readOrder(page, me, order.id)).packed_at).not.toBeNull()
})

test('orders of one parcel are picked together, and whoever packs what others have packed or dropped is told', async ({
  page,
}) => {
  const me = await signIn(page)
  const [order, mate] = await ordersInOneParcel(page, me, ['CHL-15', 'KRM-75'], '20451234500099')
  if (!order || !mate) throw new Error('No orders')
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Комплектувати' }).click()
  await expect(dialog(page)).toContainText('В одній посилці 2 замовлення')
  for (const sku of ['CHL-15', 'KRM-75']) await scan(page, sku)
  await expect(dialog(page)).toContainText('Все зібрано ✓')

  await page.request.post(`/api/orders/${order.id}/pack`, { headers: me.headers })
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page)).toContainText(/Упаковка: було «ні», тепер «запаковано/)
  expect((await readOrder(page, me, mate.id)).packed_at).toBeNull()
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page)).toBeHidden()
  expect((await readOrder(page, me, mate.id)).packed_at).not.toBeNull()
})

test('goods of an order that leaves the parcel while it is picked are named, and the rest is packed', async ({
  page,
}) => {
  const me = await signIn(page)
  const [order, mate] = await ordersInOneParcel(page, me, ['CHL-15', 'KRM-75'], '20451234500088')
  if (!order || !mate) throw new Error('No orders')
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Комплектувати' }).click()
  await expect(dialog(page)).toContainText('В одній посилці 2 замовлення')
  for (const sku of ['CHL-15', 'KRM-75']) await scan(page, sku)
  const data = { status: 'canceled', reason: 'duplicate', cancellation_reason: 'Відмова клієнта' }
  await page.request.patch(`/api/orders/${mate.id}/status`, { headers: me.headers, data })
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page).getByRole('alert')).toContainText('скасовано — його товарів не кладіть')
  expect((await readOrder(page, me, order.id)).packed_at).toBeNull()
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page)).toBeHidden()
  expect((await readOrder(page, me, order.id)).packed_at).not.toBeNull()
  expect((await readOrder(page, me, mate.id)).packed_at).toBeNull()
})

test('an order that is cancelled while it is picked cannot be packed', async ({ page }) => {
  const { me, order } = await openPicking(page)
  const change = { status: 'canceled', reason: 'duplicate', cancellation_reason: 'Відмова клієнта' }
  const answer = await page.request.patch(`/api/orders/${order.id}/status`, { headers: me.headers, data: change })
  expect(answer.status()).toBe(200)
  for (const { sku } of order.items) await scan(page, sku)
  await dialog(page).getByRole('button', { name: 'Зібрано' }).click()
  await expect(dialog(page)).toContainText('скасовано — не відправляти')
  await expect(dialog(page).getByRole('button', { name: 'Зібрано' })).toHaveCount(0)
})

test('goods of another order, a failed look-up and a closed camera say what they are', async ({ page }) => {
  const { order } = await openPicking(page)
  const own = new Set(order.items.map(({ sku }) => sku))
  const foreign = ['DSH-38', 'KRM-75', 'SHP-V'].find((sku) => !own.has(sku)) ?? ''
  await scan(page, foreign)
  await expect(dialog(page)).toContainText('Цього товару немає в замовленні: ')
  await scanCode(page, 'FALTERS-1', 100)
  await expect(dialog(page)).toContainText('Невідомий код FALTERS-1')
  await page.route('**/api/scan/resolve?*', (route) => route.fulfill({ status: 500, json: { detail: 'Збій' } }))
  await scan(page, order.items[0]?.sku ?? '')
  await expect(dialog(page)).toContainText('Помилка зчитування')
  await dialog(page).getByRole('button', { name: 'Камера' }).click()
  await expect(dialog(page)).toContainText('Немає доступу до камери')
  await expect(dialog(page).getByRole('button', { name: 'Камера' })).toBeVisible()
})
