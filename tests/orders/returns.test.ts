import { expect, loseAnswer, signIn, test } from '../service'
import { findOrder, openOrder, panel, readOrder, section } from './orderPage'

test('a fetched parcel brings its goods back to stock, from the row and from the card', async ({ page }) => {
  const me = await signIn(page)
  const isBack = (row: { return_state: unknown; stock_deducted: boolean }) =>
    Boolean(row.return_state) && row.stock_deducted
  const first = await findOrder(page, me, 'returns=active', isBack)
  await page.goto('/#orders/all')
  await page.getByPlaceholder('пошук за номером').fill(first.order_id)
  const row = page.locator('tr.row').filter({ hasText: first.order_id })
  await row.getByRole('button', { name: /^Посилка:/ }).dblclick()
  await page.route(/return-to-stock/, (route) => route.fulfill({ status: 409, json: { detail: 'Склад зайнятий' } }), {
    times: 1,
  })
  await row.getByRole('button', { name: 'Так, товар на складі' }).click()
  await row.getByRole('button', { name: 'Склад зайнятий' }).click()
  await expect(page.getByText('Склад зайнятий')).toBeVisible()
  await expect(panel(page)).toHaveCount(0)
  await row.getByRole('button', { name: 'Так, товар на складі' }).click()
  await expect(row.getByRole('button', { name: 'Так, товар на складі' })).toHaveCount(0)
  expect((await readOrder(page, me, first.id)).stock_deducted).toBe(false)

  const second = await findOrder(page, me, 'returns=active', isBack)
  await openOrder(page, second)
  const next = section(page, 'Наступний крок')
  await next.getByRole('button', { name: 'Товар повернувся — на склад' }).click()
  // The server does it, only its answer is lost.
  await loseAnswer(page, /return-to-stock/)
  await next.getByRole('button', { name: 'Так, на склад' }).click()
  await expect(next.getByText(/^Товар повернуто на склад/)).toBeVisible()
  await expect(next.getByRole('button', { name: 'Товар повернувся — на склад' })).toBeDisabled()
})

test('a buyer sends the goods back, changes their mind, and brings them in the end', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(
    page,
    me,
    'status=completed&marketplace=prom',
    (row) => row.stock_deducted && !row.customer_return_state && row.delivery_status?.category === 'delivered',
  )
  await openOrder(page, order)
  const next = section(page, 'Наступний крок')
  const dialog = page.getByRole('dialog', { name: 'Покупець повертає товар' })
  await next.getByRole('button', { name: 'Покупець повертає товар' }).click()
  await dialog.getByLabel('Номер накладної повернення').fill(' 2045 0000-0000 01 ')
  await expect(dialog.getByText(/^Нова Пошта: стежитимемо/)).toBeVisible()

  let isRefused = true
  await page.route(/customer-return/, (route) =>
    isRefused ? route.fulfill({ status: 409, json: { detail: 'Зачекайте' } }) : route.continue(),
  )
  await dialog.getByRole('button', { name: 'Оформити повернення' }).click()
  await expect(dialog.getByRole('alert')).toHaveText('Зачекайте')
  isRefused = false
  await dialog.getByRole('button', { name: 'Оформити повернення' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(next.getByText('Нова Пошта 2045 0000-0000 01')).toBeVisible()
  expect((await readOrder(page, me, order.id)).customer_return).toMatchObject({ carrier: 'np', reason: null })

  await next.getByRole('button', { name: 'Покупець передумав' }).click()
  await next.getByRole('button', { name: 'Покупець повертає товар' }).click()
  await dialog.getByRole('button', { name: 'Оформити повернення' }).click()
  await next.getByRole('button', { name: 'Посилка прийшла — на склад' }).click()
  page.once('dialog', (question) => question.accept())
  await next.getByRole('button', { name: 'Це помилка' }).click()
  await next.getByRole('button', { name: 'Покупець повертає товар' }).click()
  await dialog.getByRole('button', { name: 'Товар уже в мене' }).click()
  await dialog.getByRole('button', { name: 'Повернути на склад' }).click()
  await expect(next.getByText(/^Покупець повернув товар — на складі з/)).toBeVisible()
  await expect(panel(page).getByText('Замовлення не рахується у виручці й прибутку.')).toBeVisible()
  expect((await readOrder(page, me, order.id)).stock_deducted).toBe(false)
})

test('money that a shop without requisites has given back is noted as such', async ({ page }) => {
  const me = await signIn(page, 'operator')
  const cup = { name_uk: 'Чашка', sku: 'CUP', price: 100, qty: 2 }
  await page.request.post('/api/manual/products', { ...me, data: cup })
  const sale = {
    items: [{ sku: 'CUP', qty: 1, price: 100 }],
    instant: true,
    pos: true,
    payment_option: 'Готівка (каса)',
  }
  const { id } = await (await page.request.post('/api/manual/orders', { ...me, data: sale })).json()
  const back = { ttn: null, reason: null, now: true }
  await page.request.post(`/api/orders/${id}/customer-return?marketplace=pos`, { ...me, data: back })
  await page.goto('/#orders/all')
  await page.getByText(`#${id}`, { exact: true }).click()
  const advice = section(page, 'Наступний крок').getByText(/Коли повернете чи зарахуєте, зніміть позначку «Оплачено»/)
  await expect(advice).toBeVisible()
  await panel(page).getByRole('button', { name: 'Оплачено' }).click()
  await expect(advice).toBeHidden()
  expect((await readOrder(page, me, id)).payment_status).toBe('unpaid')
})

test('who may not take goods back sees where the parcel is and who can, and no button', async ({ page }) => {
  const me = await signIn(page, 'packer')
  const order = await findOrder(page, me, 'returns=active', (row) => Boolean(row.return_state) && row.stock_deducted)
  await openOrder(page, order)
  await expect(page.locator('tr.row').getByRole('img', { name: /^Посилка:/ })).toBeVisible()
  await expect(
    section(page, 'Наступний крок').getByText(/^Посилка повертається до вас\. На склад її поставить той/),
  ).toBeVisible()
  await expect(page.getByRole('button', { name: /^Посилка:|на склад/ })).toHaveCount(0)
})
