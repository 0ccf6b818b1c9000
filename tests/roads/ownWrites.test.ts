import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder, section } from '../orders/orderPage'
import { button, issueReceipt, openCard, PHONE, startPhone } from '../phone/workScreens'
import { answer } from '../questions'
import { openScreen, type Screen, screens } from '../screens'
import { expect, holdAnswers, signIn, test } from '../service'
import { isWaiting } from '../waybills/waiting'
import { type Ask, asking } from './requests'

/** Every answer takes this long. */
const slow = (page: Page, ms: number) =>
  page.route('**/api/**', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, ms))
    await route.fallback()
  })

test('a receipt that is asked for right after the user’s own «Оплачено» goes', async ({ secondPage }) => {
  const page = await secondPage(PHONE)
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', (row) => isWaiting(row) && row.payment_status !== 'paid')
  await asking(page, me)(`POST /api/orders/${order.id}/np-auto`)
  const card = await openCard(page, order)
  await expect(button(card, 'Видати чек')).toBeVisible()
  await slow(page, 500)
  await card.getByRole('button', { name: /^Оплачено/ }).click()
  await page.waitForTimeout(600)
  await issueReceipt(page, card)
  await expect.poll(async () => (await readOrder(page, me, order.id)).fiscal?.fiscal_code).toBeTruthy()
  await expect(card.getByText('тим часом змінилися')).toHaveCount(0)
})

test('a waybill that is asked for right after the user’s own prepayment goes', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=prom',
    (row) => isWaiting(row) && row.payment_status !== 'paid' && (row.amount_total ?? 0) > 200,
  )
  await openOrder(page, order)
  await page.route(`**/api/orders/${order.id}`, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 2_500))
    await route.fallback()
  })
  await button(panel(page), 'Чек передоплати').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Сума передоплати, грн').fill('100')
  await dialog.getByRole('button', { name: 'Видати чек передоплати' }).click()
  await button(panel(page), 'Виписати ТТН Нова Пошта').click()
  await expect.poll(async () => (await readOrder(page, me, order.id)).ttn, { timeout: 30_000 }).not.toBe('')
  await expect(panel(page).getByText('тим часом змінилися')).toHaveCount(0)
})

test('«Оплачено» waits for the waybill that a carrier still works on, and goes then', async ({ secondPage }) => {
  const page = await secondPage(PHONE)
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', (row) => isWaiting(row) && !row.payment_status)
  const card = await openCard(page, order)
  const release = await holdAnswers(page, '**/np-auto')
  const asked = page.waitForRequest('**/np-auto')
  await button(card, 'Виписати ТТН').click()
  await asked
  await card.getByRole('button', { name: /^Оплачено/ }).click()
  expect((await readOrder(page, me, order.id)).payment_status).not.toBe('paid')
  release()
  await expect(card.getByText('ТТН створено')).toBeVisible()
  await expect.poll(async () => (await readOrder(page, me, order.id)).payment_status).toBe('paid')
})

test('a payment that is credited in the bank’s statement waits for a waybill as well', async ({ page }) => {
  const me = await signIn(page)
  const isOwed = (row: OrderRecord) => row.shop_id === 1 && isWaiting(row) && !row.payment_status
  const order = await findOrder(page, me, 'marketplace=manual', isOwed)
  const purpose = `Оплата за замовлення №${order.order_id}`
  await page.request.post('/outside/transfer', { data: { bank: '1:mono', amount: '11', purpose } })
  await openOrder(page, order)
  const release = await holdAnswers(page, '**/np-auto')
  const asked = page.waitForRequest('**/np-auto')
  await button(panel(page), 'Виписати ТТН Нова Пошта').click()
  await asked
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Звірка Mono' }).click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^ФОП Ковальчук О. В./ })
    .click()
  const payment = page.getByRole('article').filter({ hasText: purpose })
  const story: string[] = []
  page.on('response', (answer) => answer.url().endsWith('/np-auto') && story.push('waybill made'))
  page.on('request', (request) => request.url().endsWith('/mark-paid') && story.push('payment credited'))
  await payment.getByRole('button', { name: /^Зарахувати/ }).click()
  await expect(payment).toContainText('Зараховую…')
  release()
  await expect(payment).toContainText(`Зараховано до №${order.order_id}`)
  expect(story).toEqual(['waybill made', 'payment credited'])
})

/** What Rozetka lets the seller change in an order that he has taken on. */
const AT_ROZETKA: Record<string, (page: Page) => Promise<void>> = {
  async quantity(page) {
    await button(panel(page), 'Змінити кількість').click()
    await panel(page).getByLabel('Кількість').first().fill('7')
    await slow(page, 1_000)
    await button(panel(page), 'Зберегти').click()
  },
  async payment(page) {
    await button(panel(page), 'Змінити оплату').click()
    const method = button(panel(page), 'Безготівковий розрахунок')
    await expect(method).toBeVisible()
    await slow(page, 1_000)
    await method.click()
  },
}
for (const [what, change] of Object.entries(AT_ROZETKA))
  test(`a waybill that is asked for right after the user has changed the ${what} goes`, async ({ page }) => {
    const me = await signIn(page)
    const order = await findOrder(
      page,
      me,
      'marketplace=rozetka',
      (row) => isWaiting(row) && String(row.status) === '1',
    )
    await asking(page, me)(`PATCH /api/orders/${order.id}/status`, { status: '26' })
    await openOrder(page, order)
    await change(page)
    await panel(page)
      .getByRole('button', { name: /Виписати ТТН/ })
      .first()
      .click()
    // Who is to pay in advance by now hasn't yet.
    if (what === 'payment') await answer(page, 'Виписати ТТН')
    await expect.poll(async () => (await readOrder(page, me, order.id)).ttn, { timeout: 30_000 }).toBeTruthy()
    await expect(panel(page).getByText('тим часом змінилися')).toHaveCount(0)
  })

test('a number that is typed while the order is still being marked as sent with another one stays', async ({
  page,
}) => {
  const me = await signIn(page)
  const query = 'marketplace=epicentr&status=confirmed,confirmed_by_merchant'
  const order = await findOrder(page, me, query, ({ ttn }) => !ttn)
  await openOrder(page, order)
  await button(panel(page), 'Змінити статус').click()
  const sheet = section(page, 'Статус замовлення')
  await button(sheet, 'Відправлено').click()
  await sheet.getByLabel('Номер ТТН (Нова Пошта)').fill('59000000000041')
  await button(panel(page), 'Вписати').click()
  const typed = panel(page).getByLabel('Номер ТТН (ручний ввід)')
  await typed.fill('59000000000042')
  await slow(page, 1_000)
  const sent: string[] = []
  page.on('request', (request) => request.method() === 'PATCH' && sent.push(request.postDataJSON().ttn))
  await button(sheet, 'Зберегти').click()
  await typed.press('Enter')
  await expect.poll(() => sent, { timeout: 20_000 }).toEqual(['59000000000041', '59000000000042'])
  await expect.poll(async () => (await readOrder(page, me, order.id)).ttn).toBe('59000000000042')
})

const REWRITTEN = [
  {
    text: 'storefront address',
    place: '/#catalog',
    async formOf(page: Page) {
      await button(page, /^Публічна вітрина та оплати/).click()
      return page.getByRole('form', { name: 'Адреса вітрини' })
    },
    typed: ['My Nice Shop', '-two'],
    stored: async (ask: Ask) => (await ask('GET /api/manual/storefront')).slug,
    ends: /two$/,
  },
  {
    text: 'phone on the landings',
    place: '/#adshub/settings',
    formOf: async (page: Page) => page.locator('.ah-settings'),
    label: 'Телефон на лендингу',
    typed: ['0671234567', '8'],
    stored: async (ask: Ask) => (await ask('GET /api/ads/settings')).landing_phone,
    ends: /^\+380671234568$/,
  },
]
for (const { text, place, formOf, label, typed, stored, ends } of REWRITTEN)
  test(`a ${text} that the server keeps in other words is no colleague’s when more is typed`, async ({ page }) => {
    const ask = asking(page, await signIn(page))
    // A changed address leaves the old one to others.
    page.on('dialog', (question) => question.accept())
    await page.goto(place)
    const form = await formOf(page)
    const field = label ? form.getByLabel(label) : form.getByRole('textbox')
    const [first = '', more = ''] = typed
    await field.fill(first)
    await slow(page, 500)
    await button(form, 'Зберегти').click()
    await page.waitForTimeout(300)
    await field.press('End')
    await field.press('Backspace')
    await field.pressSequentially(more)
    await expect(button(form, 'Зберегти')).toBeEnabled()
    await button(form, 'Зберегти').click()
    await expect(button(form, 'Зберегти')).toBeEnabled()
    await expect(page.getByRole('dialog', { name: 'Хтось щойно змінив те саме' })).toHaveCount(0)
    await expect.poll(() => stored(ask)).toMatch(ends)
  })

test('a price dialog that is opened again at once shows the price that was saved, and asks nothing', async ({
  page,
}) => {
  await openScreen(page, screens.find(({ key }) => key === 'price') as Screen)
  const dialog = page.getByRole('dialog')
  const price = dialog.getByLabel('Базова ціна (₴)')
  const before = await price.inputValue()
  await page.route('**/api/master-stock?**', async (route) => {
    // The list alone: what the dialog itself reads comes in pages of a hundred.
    if (!route.request().url().endsWith('search=TK-450&page=1&page_size=100'))
      await new Promise((resolve) => setTimeout(resolve, 3_000))
    await route.fallback()
  })
  await price.fill('950')
  await button(dialog, 'Зберегти').click()
  await expect(dialog).toHaveCount(0)
  await page
    .getByTitle(/повне редагування ціни Prom/)
    .first()
    .click()
  expect(before).not.toBe('950')
  await expect(price).toHaveValue('950')
  await price.fill('960')
  await button(dialog, 'Зберегти').click()
  await expect(dialog).toHaveCount(0)
})
