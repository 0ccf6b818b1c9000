import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { expect, signIn, test } from '../service'
import { isWaiting } from './waiting'

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })
const submit = (page: Page) => dialog(page).getByRole('button', { name: 'Виписати ТТН' })

async function openForm(page: Page, fits: (order: OrderRecord) => boolean = () => true) {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', (row) => isWaiting(row) && fits(row))
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'або виписати вручну' }).click()
  await expect(dialog(page)).toBeVisible()
  return { me, order }
}

test('a pasted text fills the form; what Nova Poshta refuses stays there until it is right', async ({ page }) => {
  const { me, order } = await openForm(
    page,
    ({ payment_option_name }) => payment_option_name === 'Оплата при отриманні',
  )
  await dialog(page).getByRole('button', { name: 'Відділення', exact: true }).click()
  await expect(submit(page)).toBeDisabled()
  await dialog(page)
    .getByLabel('Дані клієнта одним блоком')
    .fill('Шевченко Олена\n+380 67 123 45 67\nКиїв, відділення №5')
  await dialog(page).getByRole('button', { name: 'Розібрати та підставити' }).click()
  await expect(dialog(page).getByRole('group', { name: 'Відділення' })).toContainText('Відділення №5 (до 10 кг)')
  await expect(dialog(page).getByLabel('ПІБ одержувача')).toHaveValue('Шевченко Олена')
  await expect(dialog(page).getByLabel('Телефон')).toHaveValue('380671234567')
  const collected = dialog(page).getByLabel('Накладений платіж (післяплата)')
  await expect(collected).toHaveValue(String(Math.round(order.amount_total)))

  await dialog(page).getByLabel('Вага, кг').fill('12,5')
  await submit(page).click()
  await expect(dialog(page).getByRole('alert')).toContainText('приймає до 10 кг')
  await expect(dialog(page).getByLabel('ПІБ одержувача')).toHaveValue('Шевченко Олена')
  await expect(collected).toHaveValue(String(Math.round(order.amount_total)))

  await dialog(page).getByLabel('Вага, кг').fill('2,5')
  await dialog(page).getByLabel('Місць').click()
  await page.keyboard.type('2')
  const [request] = await Promise.all([page.waitForRequest('**/np-ttn'), submit(page).click()])
  expect(request.postDataJSON()).toMatchObject({
    weight: 2.5,
    seats_amount: 2,
    backward_money: Math.round(order.amount_total),
  })
  await expect(dialog(page)).toBeHidden()
  expect((await readOrder(page, me, order.id)).ttn).toMatch(/^2045/)
})

test('one press finds the order’s own branch, and its recipient stays', async ({ page }) => {
  const { order } = await openForm(page, ({ delivery_address }) => /Відділення №\d+ /.test(delivery_address))
  const name = await dialog(page).getByLabel('ПІБ одержувача').inputValue()
  const offered = dialog(page).getByRole('group', { name: 'Адреса із замовлення' })
  await expect(offered).toContainText(order.delivery_address)
  await offered.getByRole('button').click()
  const branch = order.delivery_address.replace(/^[^,]+, /, '')
  await expect(dialog(page).getByRole('group', { name: 'Відділення' })).toContainText(branch)
  await expect(offered).toBeHidden()
  await expect(dialog(page).getByLabel('ПІБ одержувача')).toHaveValue(name)
  await expect(submit(page)).toBeEnabled()
})

test('a courier goes to a street that the directory lacks, once the parcel is known; a typed side stays', async ({
  page,
}) => {
  let answer = () => {}
  const isKnown = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/parcel?*', async (route) => {
    await isKnown
    await route.fulfill({ json: { parcel: { weight: 1.2, length: 30, width: 20, height: 10, volume_m3: 0.006 } } })
  })
  await openForm(page)
  await dialog(page).getByRole('button', { name: 'Адреса (курʼєр)' }).click()
  await dialog(page).getByLabel("Місто одержувача (кур'єр)").fill('Колоч')
  await dialog(page).getByRole('button', { name: 'с. Колочава' }).click()
  await dialog(page).getByLabel('Вулиця').fill('Центральна')
  await dialog(page).getByRole('button', { name: 'Вказати «Центральна»' }).click()
  await dialog(page).getByLabel('Будинок').fill('12')
  await expect(submit(page)).toBeDisabled()
  await dialog(page).getByRole('button', { name: 'Свої' }).click()
  await dialog(page).getByLabel('Довжина, см').click()
  await page.keyboard.type('4')
  answer()
  await expect(submit(page)).toBeEnabled()
  await page.keyboard.type('0')
  const [request] = await Promise.all([page.waitForRequest('**/np-ttn'), submit(page).click()])
  expect(request.postDataJSON()).toMatchObject({
    length: 40,
    width: 20,
    recipient_street_ref: 'manual',
    recipient_street_name: 'Центральна',
    door_settlement: { name: 'Колочава' },
  })
  await expect(dialog(page)).toBeHidden()
})

test('a firm needs a right code and a person to speak to', async ({ page }) => {
  await openForm(page)
  await dialog(page).getByRole('button', { name: 'Юридична особа' }).click()
  const code = dialog(page).getByLabel('Код ЄДРПОУ')
  await code.fill('ЄДРПОУ 14360571 9')
  await expect(code).toHaveValue('14360571')
  await expect(dialog(page).getByText('Код не проходить перевірку контрольної цифри')).toBeVisible()
  await code.fill('14360570')
  await expect(dialog(page).getByText('Назву організації Нова Пошта підставить сама за кодом')).toBeVisible()
  await dialog(page).getByRole('button', { name: 'Безготівка' }).click()
  await expect(dialog(page).getByText('Нова Пошта виставить рахунок організації-одержувачу.')).toBeVisible()
})

test('only the last text is asked for; a late answer to another one shows nothing; the next search replaces the last', async ({
  page,
}) => {
  await page.clock.install()
  await openForm(page)
  const asked: string[] = []
  await page.route('**/api/np/cities?*', (route) => {
    asked.push(new URL(route.request().url()).searchParams.get('q') ?? '')
    return route.continue()
  })
  const field = dialog(page).getByLabel('Місто одержувача')
  await page.clock.pauseAt(Date.now() + 60_000)
  await field.pressSequentially('Хмельн')
  await page.clock.resume()
  await expect(dialog(page).getByRole('button', { name: /Хмельницький/ })).toBeVisible()
  expect(asked).toEqual(['Хмельн'])
  await field.press('Enter')
  // The town's first branches are there at once.
  await expect(dialog(page).getByRole('listitem')).toHaveCount(15)

  await page.keyboard.type('2')
  await dialog(page).getByRole('button', { name: /№2:/ }).click()
  await dialog(page).getByRole('group', { name: 'Відділення' }).getByRole('button', { name: 'Змінити' }).click()
  await page.keyboard.type('1')
  await expect(dialog(page).getByRole('textbox', { name: 'Відділення' })).toHaveValue('1')
})

test('a press beside a form that somebody has filled in asks first', async ({ page }) => {
  await openForm(page)
  await dialog(page).getByLabel('Опис вантажу').fill('Скло')
  page.once('dialog', (question) => question.dismiss())
  await page.keyboard.press('Escape')
  await expect(dialog(page).getByLabel('Опис вантажу')).toHaveValue('Скло')
  await dialog(page).getByRole('button', { name: 'Скасувати' }).click()
  await expect(dialog(page)).toBeHidden()
  await expect(panel(page)).toBeVisible()
})
