import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findDueOrder, findOrder, openOrder, panel, readOrder, section } from '../orders/orderPage'
import { openCard, PHONE, startPhone } from '../phone/workScreens'
import { expect, signIn, test } from '../service'

const dialog = (page: Page) => page.getByRole('dialog')
const press = (page: Page, name: string) => panel(page).getByRole('button', { name, exact: true }).click()

/** Opens a delivered order that waits for its receipt; `asked` collects what the register is asked for. */
async function openUnreceipted(page: Page, query = 'marketplace=prom') {
  const me = await signIn(page)
  const order = await findDueOrder(page, me, query)
  const asked: unknown[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && /\/fiscal-(receipt|prepayment)/.test(request.url()))
      asked.push(request.postDataJSON())
  })
  await openOrder(page, order)
  return { me, order, asked }
}

test('a receipt is issued, issued anew and taken back', async ({ page }) => {
  const { me, order, asked } = await openUnreceipted(page)
  await press(page, 'Виписати чек')
  await dialog(page).getByLabel('Спосіб оплати').selectOption('Готівка')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await expect(panel(page)).toContainText('Чек видано · ')
  const first = (await readOrder(page, me, order.id)).fiscal?.fiscal_code
  await expect(panel(page)).toContainText(String(first))

  await press(page, 'Перевиписати')
  await expect(dialog(page)).toContainText('Створюється чек повернення на старий, потім новий чек продажу.')
  await dialog(page).getByRole('button', { name: 'Перевиписати' }).click()
  await expect(panel(page)).not.toContainText(String(first))
  const second = (await readOrder(page, me, order.id)).fiscal?.fiscal_code
  await expect(panel(page)).toContainText(String(second))

  await press(page, 'Чек повернення')
  await dialog(page).getByRole('button', { name: 'Створити чек повернення' }).click()
  await expect(panel(page)).toContainText('Повернення оформлено · ')
  await expect(panel(page).getByRole('button', { name: 'Виписати чек' })).toBeVisible()
  expect(asked).toEqual([{ pay_type: 0 }, {}, {}])
})

test('an exchange for something dearer: its parcel collects the difference, and the receipt is issued anew', async ({
  page,
  clock,
  secondPage,
}) => {
  const me = await signIn(page)
  const isKept = (row: OrderRecord) =>
    row.payment_option_name === 'Накладений платіж' &&
    row.delivery_status?.category === 'delivered' &&
    !row.customer_return_state
  const { id, ...order } = await findDueOrder(page, me, 'marketplace=manual', isKept)
  await page.request.post(`/api/orders/${id}/fiscal-receipt`, { ...me, data: {} })
  await page.request.post(`/api/orders/${id}/customer-return`, { ...me, data: {} })
  await openOrder(page, order)
  const [question] = await Promise.all([
    page.waitForEvent('dialog').then(async (asked) => {
      await asked.accept()
      return asked.message()
    }),
    press(page, 'Прибрати'),
  ])
  expect(question).toContain('Замовлення лишиться оплаченим: якщо ця посилка була не його, зніміть')
  await press(page, 'або виписати вручну')
  await dialog(page).getByLabel('Накладений платіж (післяплата)').fill('150')
  await dialog(page).getByRole('group', { name: 'Адреса із замовлення' }).getByRole('button').click()
  await dialog(page).getByRole('button', { name: 'Виписати ТТН' }).click()
  await expect(dialog(page)).toHaveCount(0)
  await page.request.get(`/api/np/print-pdf?ttns=${(await readOrder(page, me, id)).ttn}`, me)
  await clock.passInService(30 * 60_000)
  await page.reload()

  await openOrder(page, order)
  const next = section(page, 'Наступний крок')
  await expect(next.getByRole('button', { name: 'Перевиписати' })).toBeVisible()
  const phone = await secondPage(PHONE)
  await startPhone(phone)
  const card = await openCard(phone, { ...order, id })
  await card.getByRole('button', { name: 'Перевиписати чек' }).click()
  await expect(card).toContainText('Замовлення оброблено')
  const { fiscal, amount_total } = await readOrder(page, me, id)
  expect([amount_total, fiscal?.amount]).toEqual(Array(2).fill(order.amount_total + 150))
})

test('a prepayment leaves the rest to another receipt', async ({ page }) => {
  const { me, order, asked } = await openUnreceipted(page)
  await press(page, 'Чек передоплати')
  const amount = dialog(page).getByLabel('Сума передоплати, грн')
  await amount.fill('нуль')
  await dialog(page).getByRole('button', { name: 'Видати чек передоплати' }).click()
  await expect(dialog(page).getByRole('alert')).toHaveText('Вкажіть суму передоплати')
  await amount.fill('50,5')
  await dialog(page).getByRole('button', { name: 'Видати чек передоплати' }).click()
  await expect(panel(page)).toContainText('Чек передоплати 50,50 грн · ')
  await expect(panel(page).getByRole('button', { name: 'Чек видано поза Kordyx' })).toBeHidden()

  await press(page, 'Чек післяплати (залишок)')
  await expect(dialog(page)).toContainText('Передоплату 50,50 грн вже закрито чеком')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await expect(panel(page)).toContainText('Чек видано')
  expect(asked).toEqual([{ amount: 50.5 }, {}])
  expect((await readOrder(page, me, order.id)).fiscal_prepay).toMatchObject({ amount: 50.5, closed: true })
})

test('a typed prepayment survives a window that becomes a phone’s', async ({ page }) => {
  await openUnreceipted(page)
  await press(page, 'Чек передоплати')
  const amount = dialog(page).getByLabel('Сума передоплати, грн')
  await amount.fill('75')
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(panel(page)).toHaveClass(/mobile/)
  await expect(amount).toHaveValue('75')
  await dialog(page).getByRole('button', { name: 'Видати чек передоплати' }).click()
  await expect(panel(page)).toContainText('Чек передоплати 75 грн · ')
})

test('after a reload the next press waits for what the first one may still bring', async ({ page }) => {
  await page.clock.install()
  const { me, order, asked } = await openUnreceipted(page)
  await page.route('**/fiscal-receipt', () => {})
  const issue = async () => {
    await press(page, 'Виписати чек')
    await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  }
  await issue()
  await expect.poll(() => asked).toHaveLength(1)
  await page.reload()
  await openOrder(page, order)
  await issue()
  await expect(page.getByText('Перевіряємо попередній запит')).toBeVisible()
  await page.request.post(`/api/orders/${order.id}/fiscal-receipt`, { ...me, data: {} })
  await page.clock.runFor(3_000)
  await expect(panel(page)).toContainText('Чек видано · ')
  expect(asked).toHaveLength(1)
})

test('a receipt whose answer was lost is not issued twice', async ({ page }) => {
  const { me, order, asked } = await openUnreceipted(page)
  await page.route('**/fiscal-receipt', async (route) => {
    await route.fetch()
    await route.fulfill({ status: 504, body: '<html>Gateway Time-out</html>' })
  })
  await press(page, 'Виписати чек')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).dblclick()
  await expect(dialog(page)).toBeHidden()
  const { fiscal } = await readOrder(page, me, order.id)
  await expect(panel(page)).toContainText(`Чек видано · ${fiscal?.fiscal_code}`)
  expect(asked).toHaveLength(1)
})

test('two tabs that ask at once get one receipt', async ({ page, context }) => {
  const { order, asked } = await openUnreceipted(page)
  const other = await context.newPage()
  await signIn(other)
  await openOrder(other, order)
  let letGo = () => {}
  const isFree = new Promise<void>((resolve) => {
    letGo = resolve
  })
  await context.route('**/fiscal-receipt', async (route) => {
    if (route.request().frame().page() === other) asked.push('the other tab')
    await isFree
    await route.continue()
  })
  for (const tab of [page, other]) {
    await press(tab, 'Виписати чек')
    await dialog(tab).getByRole('button', { name: 'Видати чек' }).click()
    await expect(dialog(tab).getByRole('button', { name: 'Створюю…' })).toBeDisabled()
  }
  letGo()
  for (const tab of [page, other]) await expect(panel(tab)).toContainText('Чек видано · ')
  expect(asked).toEqual([{}])
})

test('whoever was faster is seen before the register is asked', async ({ page }) => {
  const { me, order, asked } = await openUnreceipted(page)
  await press(page, 'Виписати чек')
  await page.request.post(`/api/orders/${order.id}/fiscal-receipt`, { ...me, data: {} })
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  const { fiscal } = await readOrder(page, me, order.id)
  await expect(panel(page)).toContainText(`Чек видано · ${fiscal?.fiscal_code}`)
  expect(asked).toEqual([])
})

test('a question about a receipt that somebody else has replaced is asked anew', async ({ page }) => {
  const { me, order, asked } = await openUnreceipted(page)
  await press(page, 'Виписати чек')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await press(page, 'Перевиписати')
  await page.request.post(`/api/orders/${order.id}/fiscal-receipt/reissue`, { ...me, data: {} })
  await dialog(page).getByRole('button', { name: 'Перевиписати' }).click()
  await expect(panel(page).getByRole('alert')).toContainText('щойно змінився, нового не видано')
  await expect(dialog(page)).toBeHidden()
  const { fiscal } = await readOrder(page, me, order.id)
  await expect(panel(page)).toContainText(`Чек видано · ${fiscal?.fiscal_code}`)
  expect(asked).toHaveLength(1)
})

test('a card that is opened again knows that the register is still working', async ({ page }) => {
  const { order, asked } = await openUnreceipted(page)
  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/fiscal-receipt', async (route) => {
    await held
    await route.continue()
  })
  await press(page, 'Виписати чек')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await page.keyboard.press('Escape')
  await expect(dialog(page)).toBeHidden()
  await panel(page).getByRole('button', { name: 'Закрити' }).click()
  await page.getByRole('row').filter({ hasText: order.order_id }).click()
  await expect(panel(page).getByRole('button', { name: 'Створюю чек…' })).toBeDisabled()
  answer()
  await expect(panel(page)).toContainText('Чек видано')
  expect(asked).toHaveLength(1)
})

test('an order that is sent anew after its receipt was taken back needs another one', async ({ page }) => {
  const { me, order } = await openUnreceipted(page)
  await press(page, 'Виписати чек')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await expect(panel(page)).toContainText('Чек видано · ')
  const address = `/api/orders/${order.id}`
  await expect(await page.request.post(`${address}/fiscal-receipt/return`, { ...me, data: {} })).toBeOK()
  await expect(await page.request.patch(`${address}/ttn`, { ...me, data: { ttn: '20459900000002' } })).toBeOK()
  // A card that is opened again at once is not read anew.
  await expect(async () => {
    await panel(page).getByRole('button', { name: 'Закрити' }).click()
    await page.getByRole('row').filter({ hasText: order.order_id }).click()
    await expect(panel(page).getByRole('button', { name: 'Виписати чек' })).toBeVisible({ timeout: 2_500 })
  }).toPass()
})

test('a receipt that Rozetka does not take counts as issued, and says so', async ({ page }) => {
  await openUnreceipted(page, 'marketplace=rozetka')
  await page.route('**/fiscal-receipt', async (route) => {
    const answer = await route.fetch()
    await route.fulfill({ json: { ...(await answer.json()), rozetka_attached: false, rozetka_error: null } })
  })
  await press(page, 'Виписати чек')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await expect(panel(page)).toContainText('Чек видано · ')
  await expect(panel(page)).toContainText("прив'язка до Розетки не вдалась: невідома помилка")
})

test('a receipt that was taken back, but not issued anew, no longer counts as issued', async ({ page }) => {
  const { me, order } = await openUnreceipted(page)
  await press(page, 'Виписати чек')
  await dialog(page).getByRole('button', { name: 'Видати чек' }).click()
  await page.route('**/fiscal-receipt/reissue', async (route) => {
    await page.request.post(`/api/orders/${order.id}/fiscal-receipt/return`, me)
    await route.fulfill({ status: 400, json: { detail: 'Каса не прийняла новий чек' } })
  })
  await press(page, 'Перевиписати')
  await dialog(page).getByRole('button', { name: 'Перевиписати' }).click()
  await expect(panel(page)).toContainText('Повернення оформлено · ')
  await expect(panel(page)).toContainText('Каса не прийняла новий чек')
})

test('a receipt from elsewhere is marked, and the mark taken off; a refusal says why', async ({ page }) => {
  const { me, order } = await openUnreceipted(page)
  await press(page, 'Чек видано поза Kordyx')
  await expect(panel(page).getByRole('button', { name: 'Зняти позначку' })).toBeVisible()
  expect((await readOrder(page, me, order.id)).fiscal?.external).toBe(true)
  await page.route('**/fiscal-external', (route) => route.fulfill({ status: 500, body: 'oops' }), { times: 1 })
  await press(page, 'Зняти позначку')
  await expect(panel(page).getByRole('alert')).toHaveText('HTTP 500')
  await press(page, 'Зняти позначку')
  await expect(panel(page).getByRole('button', { name: 'Виписати чек' })).toBeVisible()
})

test('a receipt that Prom issues by itself is asked about before a second one', async ({ page }) => {
  const me = await signIn(page)
  const isByProm = ({ payment_option_name }: OrderRecord) => payment_option_name === 'Пром-оплата'
  const order = await findDueOrder(page, me, 'marketplace=prom', isByProm)
  const detail = { ...(await readOrder(page, me, order.id)), receipt_by_prom: true }
  await page.route(`**/api/orders/${order.id}`, (route) => route.fulfill({ json: detail }))
  await openOrder(page, order)
  await press(page, 'Виписати чек')
  await expect(dialog(page)).toContainText('Чек за цю оплату пробиває Prom.')
})

test('an order that Rozetka has given its receipt says so where another one could be issued', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=rozetka', ({ has_fiscal_external: isIssued }) => isIssued)
  // Only the list may tell of it.
  await page.route(`**/api/orders/${order.id}`, async (route) => {
    const { has_fiscal_external: _, ...record } = await (await route.fetch()).json()
    await route.fulfill({ json: record })
  })
  await openOrder(page, order)
  await expect(panel(page)).toContainText('Чек видала Розетка автоматично')
})
