import { findOrder, openOrder, panel, section } from '../orders/orderPage'
import { expect, signIn, test } from '../service'
import { play } from './outside'

test('a missed call is seen live, waits in the journal, and is settled by calling back', async ({ page, clock }) => {
  await signIn(page)
  await page.goto('/#calls')
  await play(page, 'ring', { line: 'binotel:1', phone: '0990001122' })
  const live = page.getByRole('complementary', { name: 'Дзвінок на лінії' })
  await expect(live).toContainText('Новий номер')
  await play(page, 'hang-up')

  await page.getByRole('searchbox').fill('Ніхто')
  await expect(page.getByText('Дзвінків не знайдено')).toBeVisible()
  await page.getByRole('button', { name: /без передзвону$/ }).click()
  const missed = page.getByRole('row', { name: /99 000 11 22/ })
  await missed.getByRole('button', { name: 'Передзвонити' }).click()
  const told = page.getByText('Binotel дзвонить на ваш номер 901')
  await told.click()
  await expect(told).toBeHidden()
  await expect(live).toContainText(/Вихідний дзвінок|Розмова/)
  await clock.passInService(60_000)
  await expect(missed).toBeHidden()
})

test('a call that is over is in the journal at once', async ({ page }) => {
  // It gets its own number with the journal's row.
  await page.route('**/api/binotel/live', async (route) => {
    const { items } = await (await route.fetch()).json()
    await route.fulfill({ json: { items: items.map((call: object) => ({ ...call, id: undefined })) } })
  })
  await signIn(page)
  await page.goto('/#calls')
  await expect(page.getByRole('row').nth(1)).toBeVisible()
  await play(page, 'ring', { line: 'binotel:1', phone: '0990001122' })
  const live = page.getByRole('complementary', { name: 'Дзвінок на лінії' })
  await expect(live).toBeVisible()
  await play(page, 'hang-up')
  await expect(live).toBeHidden()
  await expect(page.getByRole('row', { name: /99 000 11 22/ })).toBeVisible({ timeout: 5_000 })
})

test('what a colleague sells during the talk is asked about: the only piece, and this very order', async ({ page }) => {
  const me = await signIn(page)
  const product = { shop_id: 1, name_uk: 'Єдина ваза', sku: 'ONE-VASE', price: 900, qty: 1 }
  await page.request.post('/api/manual/products', { ...me, data: product })
  await page.goto('/#calls')
  await play(page, 'ring', { line: 'binotel:1', phone: '0990001122' })
  await page.getByRole('button', { name: 'Створити замовлення' }).click()
  const form = page.getByRole('dialog', { name: 'Нове замовлення' })
  await form.getByRole('combobox', { name: 'Додати товар' }).fill(product.sku)
  await page.getByRole('option', { name: product.name_uk }).click()
  await form.getByRole('button', { name: 'Додати' }).click()
  // She had called before, and was cut off.
  const customer = { first_name: 'Ганна', last_name: '', phone: '+380990001122' }
  const sale = { shop_id: 1, customer, items: [{ sku: product.sku, qty: 1 }] }
  await page.request.post('/api/manual/orders', { ...me, data: sale })
  const [question] = await Promise.all([
    page.waitForEvent('dialog').then(async (dialog) => {
      await dialog.dismiss()
      return dialog.message()
    }),
    form.getByRole('button', { name: 'Створити' }).click(),
  ])
  expect(question).toMatch(
    /^«Єдина ваза»: на складі 0. Усе одно продати\?\n\nТаке саме замовлення цього покупця вже є: №\d+, /,
  )
  await expect(form.getByRole('button', { name: 'Створити' })).toBeEnabled()
})

test('a call during a sale leaves the button that sells free', async ({ page }) => {
  await signIn(page)
  await page.goto('/#pos')
  const goods = page.getByRole('region', { name: 'Товари' }).getByRole('button')
  for (const place of [0, 1, 2, 3]) await goods.nth(place).click()
  await play(page, 'ring', { line: 'binotel:1', phone: '0990001122' })
  await expect(page.getByRole('complementary', { name: 'Дзвінок на лінії' })).toBeVisible()
  await page.getByRole('button', { name: 'Оплачено — продати' }).click({ trial: true })
})

test('a talk is heard and analysed', async ({ page, clock }) => {
  await signIn(page)
  await play(page, 'ring', { line: 'binotel:1', phone: '0990001122', taken: 'yes' })
  await clock.passInService(200_000)
  await page.goto('/#calls')
  await page.getByRole('searchbox').fill('099 000 11')
  await expect(page.getByText('Знайдено 1 дзвінків')).toBeVisible()

  await page.getByRole('button', { name: 'Запис' }).click()
  const player = page.getByRole('table').locator('audio')
  await expect(player).toHaveJSProperty('duration', 120)
  await expect(player).toHaveJSProperty('paused', false)
  // The next one is heard alone.
  await page.getByRole('searchbox').clear()
  await page.getByRole('button', { name: 'Запис' }).first().click()
  await expect(player).toHaveCount(2)
  await expect(player.first()).toHaveJSProperty('paused', true)
  await expect(player.last()).toHaveJSProperty('paused', false)
  await page.getByRole('searchbox').fill('099 000 11')
  const view = page.getByRole('group', { name: 'Вигляд' })
  await view.getByRole('button', { name: 'Аналітика' }).click()
  await expect(player).toHaveCount(0)
  await view.getByRole('button', { name: 'Список' }).click()
  await expect(player).toHaveCount(1)
  await expect(player).toHaveJSProperty('autoplay', false)
  await page.getByRole('button', { name: 'Розбір' }).click()
  await expect(page.getByText('Нове замовлення.')).toBeVisible()
  await page.getByRole('table').getByRole('button', { name: 'Замовлення' }).click()
  await expect(page.getByRole('dialog').locator('input[value*="990001122"]')).toBeVisible()
})

test('a journal that could not be read does not say that there is no telephony', async ({ page }) => {
  await signIn(page)
  await page.goto('/#calls')
  await expect(page.getByRole('table')).toBeVisible()
  await page.route('**/api/binotel/history*', (route) => route.fulfill({ status: 500, json: {} }))
  await page.getByText('30 днів').first().click()
  await expect(page.getByText('Не вдалося завантажити дзвінки')).toBeVisible()
})

test("a known buyer's call is found in the card of their order", async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ shop_id, phone }) => shop_id === 1 && Boolean(phone))
  await play(page, 'ring', { line: 'binotel:1', phone: order.phone })
  await play(page, 'hang-up')
  await openOrder(page, order)
  await section(page, 'Покупець').getByRole('button', { name: 'Докладніше' }).click()
  await expect(panel(page).getByRole('region', { name: 'Дзвінки покупця' })).toContainText('Пропущений')
})
