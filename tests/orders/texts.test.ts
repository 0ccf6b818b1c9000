import type { OrderRecord } from '@/orders/order'
import { expect, signIn, test } from '../service'
import { findOrder, openOrder, panel } from './orderPage'

test('a ready text for the buyer is copied, and the service hears of it', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', (row) => row.status === 'received' && row.phone !== '')
  await openOrder(page, order)
  const told = page.waitForRequest(/viber-copied/)
  await panel(page).getByRole('button', { name: 'Обрати інший шаблон' }).click()
  const template = page.getByRole('menuitem', { name: /^Відправлено/ })
  await expect(template).toHaveAttribute('href', /^viber:\/\/chat\?number=%2B380\d{9}$/)
  await template.click()
  await expect(page.getByText('Текст скопійовано — вставте в чат Viber (Ctrl+V)')).toBeVisible()
  expect((await told).postDataJSON()).toMatchObject({ marketplace: 'prom' })
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('ваше замовлення відправлено')
})

test('the texts in the list follow what somebody else makes of an order', async ({ page }) => {
  await page.clock.install()
  await page.addInitScript(() => {
    for (const key of ['kx_orders_msg_default', 'kx_orders_names_default']) localStorage.setItem(key, '1')
  })
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  const read = page.waitForResponse(/viber-texts/)
  await page.goto('/#orders/prom')
  await read
  await page.request.patch(`/api/orders/${order.id}/status`, { ...me, data: { status: 'paid' } })
  const again = page.waitForResponse(/viber-texts/)
  await page.clock.runFor(21_000)
  expect((await (await again).json()).items).toHaveProperty(`prom:${order.id}`)
})

test('a template that was changed a moment ago is what the list offers', async ({ page }) => {
  await page.addInitScript(() => localStorage.setItem('kx_orders_msg_default', '1'))
  await signIn(page)
  const showOrders = () => Promise.all([page.waitForResponse(/viber-texts/), page.goto('/#orders/prom')])
  await showOrders()
  await page.goto('/#settings')
  await page.getByRole('button', { name: 'Шаблони чатів' }).click()
  await page.getByRole('article', { name: 'Відправлено' }).getByRole('button', { name: 'Редагувати' }).click()
  const editor = page.getByRole('form', { name: 'Відправлено' })
  await editor.getByLabel('Текст').fill('Їде до вас')
  await editor.getByRole('button', { name: 'Зберегти' }).click()
  await expect(editor).toBeHidden()
  const [texts] = await showOrders()
  expect(await texts.text()).toContain('Їде до вас')
})

test('the sales receipt opens ready to print, with its barcodes and whoever has sold it', async ({ page }) => {
  const me = await signIn(page)
  const isSold = (row: OrderRecord) => row.shop_id === 1 && row.delivery_status?.category === 'delivered'
  const order = await findOrder(page, me, 'marketplace=prom', isSold)
  const next = { legal_name: 'ФОП Новенко Н. Н.', edrpou: '2990315546' }
  await page.request.patch('/api/shops/1', { ...me, data: next })
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Ще дії' }).click()
  const opened = page.waitForEvent('popup')
  await page.getByRole('menuitem', { name: 'Товарний чек' }).click()
  const receipt = await opened
  await expect(receipt.getByText(`ТТН: ${order.ttn}`)).toBeVisible()
  await expect(receipt.getByRole('presentation')).toHaveCount(2)
  await expect(receipt.getByText(/^Продавець: ФОП Ковальчук/)).toBeVisible()
})
