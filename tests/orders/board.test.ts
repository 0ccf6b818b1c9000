import type { Page } from '@playwright/test'
import { answer } from '../questions'
import { expect, signIn, test } from '../service'
import { findOrder, openOrder, panel, readOrder, section } from './orderPage'

const column = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
async function openBoard(page: Page, marketplace: string) {
  await page.addInitScript(() => localStorage.setItem('orders_view_mode', 'kanban'))
  await page.goto(`/#orders/${marketplace}`)
  await expect(column(page, 'Очікують')).toBeVisible()
}
const card = (page: Page, order: { order_id: string }) => page.getByRole('article').filter({ hasText: order.order_id })
async function choose(page: Page, order: { order_id: string }, target: string) {
  await card(page, order).getByRole('button', { name: /^Дії/ }).click()
  await page.getByRole('menuitem', { name: target }).click()
}
/** The text of the next alert; it is closed at once, since the page stands still until then. */
const readAlert = (page: Page) =>
  new Promise<string>((resolve) => {
    page.once('dialog', async (dialog) => {
      await dialog.accept()
      resolve(dialog.message())
    })
  })

test('a card carried to another column changes the status; cancelling on Prom asks why', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'pending')
  await openBoard(page, 'prom')
  const sent: unknown[] = []
  let lists = 0
  page.on('request', (request) => {
    if (request.method() === 'PATCH') sent.push(request.postDataJSON())
    if (/orders\/list.*page_size=50/.test(request.url())) lists++
  })
  await card(page, order).dragTo(column(page, 'Очікують'))
  await card(page, order).dragTo(column(page, 'В обробці'))
  await expect(column(page, 'В обробці').getByText(order.order_id)).toBeVisible()
  expect(lists, 'reads of the list after one move').toBe(1)

  page.once('dialog', (dialog) => dialog.accept(''))
  await card(page, order).dragTo(column(page, 'Скасовано'))
  page.once('dialog', (dialog) => dialog.accept(dialog.defaultValue()))
  await choose(page, order, 'Скасовано')
  await expect(column(page, 'Скасовано').getByText(order.order_id)).toBeVisible()
  expect(sent).toEqual([{ status: 'received' }, { status: 'canceled', cancellation_reason: 'Відмова клієнта' }])
})

test('of two quick moves the last one counts, however late the first is answered', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'pending')
  await openBoard(page, 'prom')
  const sent: string[] = []
  let release = () => {}
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route(/\/status$/, async (route) => {
    const { status } = route.request().postDataJSON()
    sent.push(status)
    if (status === 'received') await isReleased
    await route.continue()
  })
  await choose(page, order, 'В обробці')
  await expect.poll(() => sent).toEqual(['received'])
  await choose(page, order, 'Відправлено')
  await card(page, order).hover()
  expect(sent).toEqual(['received'])
  release()
  await expect(column(page, 'Відправлено').getByText(order.order_id)).toBeVisible()
  expect((await readOrder(page, me, order.id)).status).toBe('paid')
})

test('orders of another filter leave the board when the wanted ones cannot be read', async ({ page }) => {
  await signIn(page)
  await openBoard(page, 'prom')
  await page.route(/orders\/list.*status=completed/, (route) => route.fulfill({ status: 502, body: '<html>' }))
  await page.getByRole('button', { name: 'Виконані' }).click()
  await expect(page.getByRole('heading', { name: 'Не вдалося завантажити замовлення' })).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(0)
})

test('a Rozetka order takes a code that Rozetka allows, never one that cancels it', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=rozetka', ({ status }) => String(status) === '1')
  await openBoard(page, 'rozetka')
  const told = readAlert(page)
  await choose(page, order, 'Відправлено')
  expect(await told).toContain('Не вдалось змінити статус: Розетка не дозволяє')
  expect((await readOrder(page, me, order.id)).status).toBe(order.status)
  await choose(page, order, 'Скасовано')
  await answer(page, 'Не скасовувати')
  await choose(page, order, 'В обробці')
  await expect(column(page, 'В обробці').getByText(order.order_id)).toBeVisible()
})

test('a cancelling code stands apart from the steps, and is asked about in the card as on the board', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=rozetka', ({ status }) => String(status) === '1')
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Змінити статус' }).or(panel(page).getByText('Прийняти або')).click()
  const sheet = section(page, 'Статус замовлення')
  await expect(sheet.getByRole('group', { name: 'Статус' })).not.toContainText('Передоплата')
  await sheet.getByRole('group', { name: 'Скасувати через…' }).getByRole('button', { name: 'Передоплата' }).click()
  await sheet.getByRole('button', { name: 'Зберегти' }).click()
  await expect(page.getByRole('dialog', { name: /^Скасувати замовлення .+ назавжди\?$/ })).toContainText('Розетка')
  await answer(page, 'Не скасовувати')
  expect((await readOrder(page, me, order.id)).status).toBe(order.status)
  await sheet.getByRole('button', { name: 'Зберегти' }).click()
  await answer(page, 'Скасувати назавжди')
  await expect.poll(async () => String((await readOrder(page, me, order.id)).status)).toBe('37')
})

test('who may not cancel is not offered it, and a refusal is told whole', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'pending')
  const permissions = { sections: ['orders'], actions: ['order_status'], hidden_fields: [], bank: false, shops: [] }
  await page.route('**/api/auth/me', async (route) => {
    const user = await (await route.fetch()).json()
    await route.fulfill({ json: { ...user, is_sub: true, permissions } })
  })
  await openBoard(page, 'prom')
  await card(page, order).getByRole('button', { name: /^Дії/ }).click()
  await expect(page.getByRole('menuitem')).toHaveText(['В обробці', 'Відправлено', 'Доставлено'])

  await page.route(/\/status$/, (route) => route.fulfill({ status: 500, body: 'п'.repeat(300) }))
  const told = readAlert(page)
  await page.getByRole('menuitem', { name: 'В обробці' }).click()
  expect(await told).toBe(`Не вдалось змінити статус: ${'п'.repeat(200)}\n\nЗамовлення №${order.local_no}`)
  await expect(column(page, 'Очікують').getByText(order.order_id)).toBeVisible()
})
