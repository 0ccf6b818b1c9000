import { isCashOnDelivery, PAYMENT_OPTIONS } from '../../src/core/vocab/payments'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder, section } from '../orders/orderPage'
import { button, openCard, PHONE, sheet, startPhone } from '../phone/workScreens'
import { answer } from '../questions'
import { expect, signIn, test } from '../service'

type Me = Awaited<ReturnType<typeof signIn>>
async function ownOrder(page: Parameters<typeof openOrder>[0], me: Me, payment = {}, price = 1250) {
  const customer = { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112233' }
  const items = [{ sku: 'TK-450', qty: 1, price }]
  const data = { shop_id: 2, items, customer, address: 'Київ, відділення №2', ...payment }
  const { id } = await (await page.request.post('/api/manual/orders', { ...me, data })).json()
  return readOrder(page, me, id)
}

test('a prepayment that came after the order leaves the parcel the rest; «Оплачено» asks for the money', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await ownOrder(page, me)
  await openOrder(page, order)
  const payment = section(page, 'Оплата')
  await payment.getByRole('button', { name: 'Передоплата' }).click()
  const dialog = page.getByRole('dialog', { name: 'Передоплата' })
  await dialog.getByLabel('Передоплата, ₴').fill('1250')
  await expect(dialog.getByRole('button', { name: 'Записати' })).toBeDisabled()
  await dialog.getByLabel('Передоплата, ₴').fill('200')
  await expect(dialog).toContainText('Посилка візьме решту: 1 050 грн')
  await dialog.getByRole('button', { name: 'Записати' }).click()
  await expect(payment).toContainText('До сплати1 050 грн')
  expect((await readOrder(page, me, order.id)).prepaid).toBe(200)
  await payment.getByRole('button', { name: 'Для юрособи' }).click()
  await expect(page.getByRole('dialog', { name: 'Рахунок для юрособи' })).toContainText('уже сплачено 200,00 грн')
  await page.keyboard.press('Escape')

  await panel(page).getByRole('button', { name: 'Прийняти або скасувати' }).click()
  const choice = section(page, 'Статус замовлення')
  await choice.getByRole('button', { name: 'Оплачено' }).click()
  await choice.getByRole('button', { name: 'Зберегти' }).click()
  await expect(page.getByRole('dialog', { name: 'Гроші вже прийшли?' })).toBeVisible()
  await answer(page, 'Так, прийшли')
  await expect(payment).toContainText('оплачено')
  expect(await readOrder(page, me, order.id)).toMatchObject({ status: 'paid', payment_status: 'paid' })
})

const PART = { payment_option: PAYMENT_OPTIONS.part, prepaid: 200 }
test('another sum is typed for the parcel than the buyer owes: the seller says why', async ({ page }) => {
  const me = await signIn(page)
  for (const [answer, payment, sum, told] of [
    ['Решту вже сплачено', {}, 1050, { amount_total: 1250, prepaid: 200 }],
    ['Така ціна', {}, 1050, { amount_total: 1050, prepaid: 0 }],
    ['Передоплати не було', PART, 1250, { amount_total: 1250, prepaid: 0 }],
  ] as const) {
    const order = await ownOrder(page, me, payment)
    await openOrder(page, order)
    await panel(page).getByRole('button', { name: 'або виписати вручну' }).click()
    const form = page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })
    await form.getByRole('group', { name: 'Адреса із замовлення' }).getByRole('button').click()
    const submit = form.getByRole('button', { name: 'Виписати ТТН' })
    await expect(submit).toBeEnabled()
    await form.getByLabel('Накладений платіж (післяплата)').fill(String(sum))
    await expect(submit).toBeDisabled()
    await form.getByRole('button', { name: answer }).click()
    await submit.click()
    await expect(form).toBeHidden()
    expect(await readOrder(page, me, order.id)).toMatchObject({ ...told, collected_on_delivery: sum })
  }
})

const COD = { payment_option: PAYMENT_OPTIONS.cod }
/** What each of these orders has its parcel collect. */
async function collectedInOne(page: Parameters<typeof openOrder>[0], me: Me, orders: readonly OrderRecord[]) {
  const now = await Promise.all(orders.map(({ id }) => readOrder(page, me, id)))
  expect(now[0]?.ttn).toBeTruthy()
  expect(new Set(now.map(({ ttn }) => ttn)).size).toBe(1)
  return now.map(({ collected_on_delivery }) => collected_on_delivery)
}
test('a parcel for four orders collects for all of them, as its seller has typed', async ({ page }) => {
  const me = await signIn(page)
  const order = await ownOrder(page, me, COD, 500)
  const others: OrderRecord[] = []
  for (const price of [400, 600, 300]) others.push(await ownOrder(page, me, COD, price))
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'або виписати вручну' }).click()
  const form = page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })
  await form.getByRole('group', { name: 'Адреса із замовлення' }).getByRole('button').click()
  await form.getByLabel('Накладений платіж (післяплата)').fill('1800')
  await form.getByRole('button', { name: 'Це й за' }).click()
  await expect(form).toContainText('посилка візьме 1 800 грн')
  await form.getByRole('button', { name: 'Виписати ТТН' }).click()
  await expect(form).toBeHidden()
  expect(await collectedInOne(page, me, [order, ...others])).toEqual([500, 400, 600, 300])
})

test('the buyer has paid a part, and the rest is a discount; once the parcel has left, that is put right', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await ownOrder(page, me)
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'або виписати вручну' }).click()
  const form = page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })
  await form.getByRole('group', { name: 'Адреса із замовлення' }).getByRole('button').click()
  const submit = form.getByRole('button', { name: 'Виписати ТТН' })
  await form.getByLabel('Накладений платіж (післяплата)').fill('1000')
  await form.getByRole('button', { name: 'Решту вже сплачено' }).click()
  await expect(submit).toBeEnabled()
  await form.getByLabel('Скільки вже сплачено').fill('200')
  await expect(submit).toBeDisabled()
  await form.getByRole('button', { name: 'Така ціна' }).last().click()
  await submit.click()
  await expect(form).toBeHidden()
  const told = () => readOrder(page, me, order.id)
  expect(await told()).toMatchObject({ amount_total: 1200, prepaid: 200, collected_on_delivery: 1000 })

  const payment = section(page, 'Оплата')
  await expect(payment).toContainText('Ціна за домовленістю')
  await payment.getByRole('button', { name: 'Змінити' }).click()
  const dialog = page.getByRole('dialog', { name: 'Скільки коштує замовлення' })
  await dialog.getByRole('button', { name: 'Ціна 1 000 грн' }).click()
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog).toBeHidden()
  expect(await told()).toMatchObject({ amount_total: 1000, prepaid: 0, collected_on_delivery: 1000 })
})

test("a firm's invoice tells that the parcel collects nothing any more, and can be had again", async ({ page }) => {
  const me = await signIn(page)
  const order = await ownOrder(page, me)
  await openOrder(page, order)
  await section(page, 'Оплата').getByRole('button', { name: 'Для юрособи' }).click()
  const dialog = page.getByRole('dialog', { name: 'Рахунок для юрособи' })
  await dialog.getByLabel('Платник *').fill('ТОВ «Тест»')
  for (const [price, gap] of Object.entries({
    1300: '50,00 грн з цього рахунку будуть переплатою',
    600: 'лише частину',
  })) {
    await dialog.getByLabel('Ціна').first().fill(price)
    await expect(dialog).toContainText(gap)
  }
  await dialog.getByLabel('Ціна').first().fill('1250')
  await expect(dialog).not.toContainText('Фірма бере інше?')
  await dialog.getByRole('button', { name: 'Додати рядок' }).click()
  await dialog.getByLabel('Ціна').last().fill('100')
  await expect(dialog).toContainText('замовлення коштуватиме 1 350,00 грн')
  await dialog.getByLabel('Ціна').last().fill('')
  for (const told of ['посилка не братиме післяплати', 'Рахунок збережено']) {
    const download = page.waitForEvent('download')
    await dialog.getByRole('button', { name: 'Завантажити PDF' }).click()
    await download
    await expect(dialog).toContainText(told)
  }
  await expect(section(page, 'Оплата')).toContainText('Переказ на рахунок')
})

test('money that waits to be credited shows in the list, before a firm is asked for it, and leads to its account', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await ownOrder(page, me)
  const transfer = { bank: '2:mono', amount: '1200', purpose: `Оплата замовлення №${order.order_id}` }
  await page.request.post('/outside/transfer', { data: transfer })
  await openOrder(page, order)
  await section(page, 'Оплата').getByRole('button', { name: 'Для юрособи' }).click()
  const dialog = page.getByRole('dialog', { name: 'Рахунок для юрособи' })
  await dialog.getByLabel('Платник *').fill('ТОВ «Тест»')
  await dialog.getByRole('button', { name: 'Завантажити PDF' }).click()
  await expect(page.getByRole('dialog', { name: 'Усе одно попросити оплату?' })).toContainText('незараховані 1 200 ₴')
  const download = page.waitForEvent('download')
  await answer(page, 'Попросити')
  await download
  await expect(page.locator('tr.row')).toContainText('У «Звірці»')
  await dialog.getByRole('button', { name: 'Закрити' }).click()
  await section(page, 'Наступний крок').getByRole('button', { name: 'Відкрити «Звірку»' }).click()
  const account = page.getByRole('dialog', { name: /^Надходження/ })
  await account.getByRole('button', { name: 'Зарахувати 1 200' }).click()
  await expect(account).toContainText(new RegExp(`Зараховано .*№${order.order_id}`))
  await page.keyboard.press('Escape')
  await expect(section(page, 'Наступний крок')).not.toContainText('незараховані')
})

test("a firm's invoice for a marketplace's order warns that its parcel still collects", async ({ page }) => {
  const me = await signIn(page)
  const isCollected = (row: OrderRecord) => isCashOnDelivery(row.payment_option_name) && !row.is_canceled && !row.ttn
  await openOrder(page, await findOrder(page, me, 'marketplace=prom&ttn=no', isCollected))
  await section(page, 'Оплата').getByRole('button', { name: 'Для юрособи' }).click()
  const dialog = page.getByRole('dialog', { name: 'Рахунок для юрособи' })
  await dialog.getByLabel('Платник *').fill('ТОВ «Тест»')
  await dialog.getByRole('button', { name: 'Завантажити PDF' }).click()
  await expect(dialog).toContainText('Але посилка бере післяплату')
})

test.describe('on the phone', () => {
  test.use(PHONE)
  test('a prepayment is noted, and a parcel described by hand', async ({ page }) => {
    const me = await startPhone(page)
    const order = await ownOrder(page, me)
    const card = await openCard(page, order)
    await button(card, 'Ще').click()
    await button(sheet(page, 'Ще'), 'Передоплата').click()
    await sheet(page, 'Передоплата').getByLabel('Передоплата, ₴').fill('200')
    await button(sheet(page, 'Передоплата'), 'Записати').click()
    await expect(card).toContainText('200')
    await button(card, 'Ще').click()
    await button(sheet(page, 'Ще'), 'Виписати вручну').click()
    const form = sheet(page, 'Виписати ТТН')
    await expect(form.getByLabel('Післяплата (грн)')).toHaveValue('1050')
    await form.getByLabel('Післяплата (грн)').fill('900')
    await button(form, 'Така ціна').click()
    await expect(button(form, 'Така ціна')).toHaveAttribute('aria-pressed', 'true')
  })

  test('a parcel for two orders collects for both', async ({ page }) => {
    const me = await startPhone(page)
    const [order, other] = [await ownOrder(page, me, COD, 300), await ownOrder(page, me, COD, 400)]
    const card = await openCard(page, order)
    await button(card, 'Ще').click()
    await button(sheet(page, 'Ще'), 'Виписати вручну').click()
    const form = sheet(page, 'Виписати ТТН')
    await form.getByLabel('Швидке заповнення').fill('Ткач Олена\n0671112233\nКиїв, відділення 2')
    await button(form, 'Розібрати та підставити').click()
    await form.getByLabel('Післяплата (грн)').fill('700')
    await form.getByRole('button', { name: 'Це й за' }).click()
    await expect(form).toContainText('посилка візьме 700 грн')
    await button(form, 'Виписати ТТН').click()
    await expect(form).toBeHidden()
    expect(await collectedInOne(page, me, [order, other])).toEqual([300, 400])
  })
})
