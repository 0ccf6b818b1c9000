/*
 * Drives the order panel in a browser to see which ФОП ships an order: the one chosen by rules,
 * the one chosen by hand, and how that choice is told when the server's data is partial. The tests
 * sign in, look through the API for an order that fits the case, open it and read the panel. Real
 * requests stand beside answers made up with page.route, so the chosen orders are really changed
 * on the server, while a made-up refusal changes nothing there.
 */
import { answer } from '../questions'
import { expect, signIn, test } from '../service'
import { findDueOrder, findOrder, openOrder, panel, readOrder, section } from './orderPage'

test('rules choose the ФОП that ships an order, and a choice by hand holds against them', async ({ page }) => {
  const me = await signIn(page)
  // With a fulfill_shop_id already set, the value read into own would not be the one that the end
  // of the test expects to be stored as null.
  const order = await findOrder(
    page,
    me,
    'marketplace=prom&ttn=no',
    (row) => !row.is_canceled && !row.fiscal && row.payment_status !== 'paid' && !row.fulfill_shop_id,
  )
  await openOrder(page, order)
  const chosen = panel(page).getByLabel('ТТН і чек від ФОПа')
  const own = await chosen.inputValue()
  // Two ФОПи besides the current one are needed. With the options 1, 2, 3 and own at 1, second is
  // 2 and third is 3.
  const [second = '', third = ''] = (
    await chosen.locator('option').evaluateAll((options) => (options as HTMLOptionElement[]).map((one) => one.value))
  ).filter((value) => value !== own)

  await panel(page).getByRole('button', { name: 'Правила вибору ФОПа' }).click()
  const dialog = page.getByRole('dialog', { name: 'Правила вибору ФОПа' })
  await expect(dialog.getByRole('listitem')).toHaveCount(2)
  await dialog.getByRole('button', { name: 'Видалити правило' }).first().click()
  await answer(page, 'Видалити')
  await expect(dialog.getByRole('listitem')).toHaveCount(1)
  await dialog.getByRole('button', { name: 'Видалити правило' }).click()
  await answer(page, 'Видалити')
  await expect(dialog.getByText(/^Правил ще немає/)).toBeVisible()
  // Both rules fit the same order, so their order decides: second was added first and wins, until
  // the rule for third is moved above it.
  for (const shop of [second, third]) {
    await dialog.getByRole('combobox', { name: 'Майданчик' }).selectOption('prom')
    await dialog.getByRole('textbox', { name: 'Категорія або назва товару' }).press('Enter') // the ФОП comes after it
    await dialog.getByRole('combobox', { name: 'ФОП' }).selectOption(shop)
    await dialog.getByRole('button', { name: 'Додати правило' }).click()
    // The emptied field tells that the rule was taken. Without this wait the next round could fill
    // in a form that is about to be cleared.
    await expect(dialog.getByRole('combobox', { name: 'Майданчик' })).toHaveValue('')
  }
  await expect(dialog.getByRole('listitem')).toHaveCount(2)
  await expect(chosen).toHaveValue(second)
  await dialog.getByRole('button', { name: 'Підняти правило' }).click()
  await expect(chosen).toHaveValue(third)
  await page.keyboard.press('Escape')
  await expect(panel(page).getByText('Обрано за правилом')).toBeVisible()

  await page.route(/fulfill-shop/, (route) => route.fulfill({ status: 409, json: { detail: 'Уже є чек' } }))
  await chosen.selectOption(second)
  await expect(panel(page).getByText('Уже є чек')).toBeVisible()
  // The refused choice goes back to what the rule gave, third, and not to own.
  await expect(chosen).toHaveValue(third)
  await page.unroute(/fulfill-shop/)
  await chosen.selectOption(own)
  // Waiting for the label to go lets the change be finished before the order is read, because that
  // read happens once and is not repeated.
  await expect(panel(page).getByText('Обрано за правилом')).toHaveCount(0)
  expect(await readOrder(page, me, order.id)).toMatchObject({ fulfill_shop_id: null, fulfill_manual: true })

  const data = { payer: { name: 'ТОВ «Тест»' }, items: [{ name: 'Чашка', qty: 1, price: 100 }] }
  await page.request.post(`/api/orders/${order.id}/b2b-invoice`, { headers: me.headers, data })
  await chosen.selectOption(second)
  await expect(page.getByText('Фірма вже має рахунок за це замовлення')).toBeVisible()
})

test('a ФОП that the member may not see is still named as the one that ships', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=prom&ttn=no',
    (row) => !row.is_canceled && !row.fiscal && row.payment_status !== 'paid',
  )
  const shop_id = order.shop_id === 2 ? 1 : 2
  await page.request.patch(`/api/orders/${order.id}/fulfill-shop`, { headers: me.headers, data: { shop_id } })
  const { shops } = await (await page.request.get('/api/shops', { headers: me.headers })).json()
  const seen = shops.filter(({ id }: { id: number }) => id !== shop_id)
  await page.route(/api\/shops$/, (route) => route.fulfill({ json: { shops: seen } }))
  await openOrder(page, order)
  await expect(panel(page).getByLabel('ТТН і чек від ФОПа').locator('option:checked')).toHaveText(`ФОП #${shop_id}`)
})

test('whether Prom issues the receipt is told by the ФОП that sells there, not by the one that ships', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await findDueOrder(page, me, 'marketplace=prom', ({ payment_option_name }) =>
    /Пром-оплата|частинами/i.test(payment_option_name),
  )
  const fulfill_shop_id = order.shop_id === 2 ? 1 : 2
  // Not every server tells it with the order.
  const detail = { ...(await readOrder(page, me, order.id)), fulfill_shop_id, receipt_by_prom: undefined }
  await page.route(`**/api/orders/${order.id}`, (route) => route.fulfill({ json: detail }))
  const { shops } = await (await page.request.get('/api/shops', { headers: me.headers })).json()
  // The ФОП that sells says yes and the one that ships says no. If the order was sold by 1 it
  // ships from 2, so asking the wrong one would lead to another next step.
  const told = shops.map((shop: { id: number }) => ({
    ...shop,
    has_fiscal: true,
    prom_pay_receipt_by_prom: shop.id === order.shop_id,
  }))
  await page.route(/api\/shops$/, (route) => route.fulfill({ json: { shops: told } }))
  await openOrder(page, order)
  await expect(section(page, 'Наступний крок')).toContainText('Замовлення виконано')
})
