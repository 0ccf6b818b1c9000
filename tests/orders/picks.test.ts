import type { Page } from '@playwright/test'
import { canPrintLabel, type OrderRecord } from '../../src/orders/order'
import { expect, holdAnswers, signIn, test } from '../service'
import { ordersInOneParcel, panel, readOrder } from './orderPage'

type Session = Awaited<ReturnType<typeof signIn>>
const dialog = (page: Page) => page.getByRole('dialog', { name: 'Список для комірника' })

/** Ticks the first orders of the list that fit, and opens their pick list. */
async function openPickList(page: Page, { headers }: Session, fits: (order: OrderRecord) => boolean, count = 2) {
  const answer = await page.request.get('/api/orders/list?days=30&page_size=50&marketplace=all', { headers })
  const orders = ((await answer.json()).items as OrderRecord[]).filter(fits).slice(0, count)
  expect(orders).toHaveLength(count)
  await page.goto('/#orders/all')
  for (const { order_id } of orders)
    await page.locator('tr.row').filter({ hasText: order_id }).getByRole('checkbox').check()
  await page.getByRole('button', { name: 'Список для комірника' }).click()
  await expect(dialog(page)).toContainText(`Замовлень: ${count}`)
  return orders
}
const isOpen = ({ is_canceled, packed }: OrderRecord) => !is_canceled && !packed

test('a note that is being typed survives another view and an attempt to close; then it is printed', async ({
  page,
}) => {
  const me = await signIn(page)
  // Its note stands under each of its products.
  const [order] = await openPickList(page, me, (one) => isOpen(one) && one.items_count > 1, 1)
  await dialog(page).getByRole('button', { name: 'Коментар для комірника' }).click()
  const field = dialog(page).getByPlaceholder('Наприклад')
  await field.fill('Листівка <b>')
  await dialog(page).getByText('По товарах').first().click()
  await expect(field).toHaveValue('Листівка <b>')
  page.once('dialog', (question) => question.dismiss())
  await page.keyboard.press('Escape')
  await expect(field).toHaveValue('Листівка <b>')
  const print = async () => {
    const [printed] = await Promise.all([
      page.waitForEvent('popup'),
      dialog(page).getByRole('button', { name: 'Друкувати', exact: true }).click(),
    ])
    await expect(printed.getByText('Листівка <b>').first()).toBeVisible()
  }
  await print()

  await page.route('**/crm-note', (route) => route.fulfill({ status: 500, json: { detail: 'Не вийшло' } }), {
    times: 1,
  })
  await dialog(page).getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog(page).getByRole('alert')).toHaveText('Не вийшло')
  await dialog(page).getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog(page).getByTitle('Змінити коментар').first()).toHaveText('Листівка <b>')
  expect((await readOrder(page, me, order?.id ?? 0)).crm_note).toBe('Листівка <b>')

  await print()
  await page.evaluate(() => {
    window.open = () => null
  })
  await dialog(page).getByRole('button', { name: 'Друкувати', exact: true }).click()
  await expect(dialog(page)).toContainText('Дозвольте спливаючі вікна для друку')
})

test('a note from the card is in the list that follows, however slowly it is saved', async ({ page }) => {
  const me = await signIn(page)
  await openPickList(page, me, isOpen, 1)
  await page.keyboard.press('Escape')
  await page.locator('tr.row:has(:checked)').click()
  const release = await holdAnswers(page, '**/crm-note')
  await panel(page).getByLabel('Коментар для комірника').fill('Листівка')
  await page.getByRole('button', { name: 'Список для комірника' }).click()
  await expect(dialog(page)).toContainText('Завантаження…')
  release()
  await expect(dialog(page).getByTitle('Змінити коментар')).toHaveText('Листівка')
})

test('what the storekeeper ticks without a network arrives later, and the seller sees it', async ({
  page,
  browser,
  clock,
}) => {
  await page.clock.install()
  const me = await signIn(page)
  const orders = await openPickList(page, me, isOpen)
  await dialog(page).getByRole('button', { name: 'Посилання для комірника' }).click()
  await expect(dialog(page)).toContainText('запаковано 0 з 2')
  const address = await dialog(page).getByLabel('Посилання для комірника').getByRole('textbox').inputValue()

  const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const list = await phone.newPage()
  await list.goto(address)
  await expect(list.getByText('Запаковано 0 з 2')).toBeVisible()
  // The page opens without a network once it is kept.
  await list.evaluate(async () => {
    await navigator.serviceWorker.ready
  })
  await phone.setOffline(true)
  await list.getByRole('checkbox').first().tap()
  await list.getByRole('button', { name: 'Запаковано' }).last().tap()
  await expect(list.getByText('Запаковано 1 з 2')).toBeVisible()
  await expect(list.getByRole('status')).toContainText('Позначок чекає: 2')
  await list.reload()
  await expect(list.getByText('Запаковано 1 з 2')).toBeVisible()
  await expect(list.getByRole('checkbox').first()).toBeChecked()
  await phone.setOffline(false)
  await expect(list.getByRole('status')).toBeHidden()
  await expect.poll(async () => (await readOrder(page, me, orders[1]?.id ?? 0)).packed).toBe(true)

  await clock.pass(page, 16_000)
  await expect(dialog(page)).toContainText('запаковано 1 з 2')
  await expect(dialog(page).getByText('Запаковано', { exact: true })).toBeVisible()

  page.once('dialog', (question) => question.accept())
  await dialog(page).getByRole('button', { name: 'Відкликати' }).click()
  await expect(dialog(page)).toContainText('Посилання відкликано')
  await list.reload()
  await expect(list.getByText('Посилання відкликано')).toBeVisible()
  await phone.close()
})

test('two packers on one link: a box that somebody else has packed stays where it is, and orders of one number are one box', async ({
  page,
  browser,
}) => {
  const me = await signIn(page)
  const orders = await ordersInOneParcel(page, me, ['CHL-15', 'KRM-75'], '20451234500099')
  const refs = orders.map(({ id, marketplace }) => ({ id, marketplace }))
  const made = await page.request.post('/api/pick-links', { headers: me.headers, data: { orders: refs } })
  const { url } = await made.json()
  const phones = await Promise.all(
    [1, 2].map(async () => {
      const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
      const list = await phone.newPage()
      await list.goto(url)
      await expect(list.getByRole('heading', { name: '0099' })).toHaveCount(1)
      return list
    }),
  )
  const [first, second] = phones as [Page, Page]
  await second.getByRole('checkbox').first().tap()
  await first.getByRole('button', { name: 'Запаковано' }).tap()
  await expect(first.getByText('Запаковано 2 з 2')).toBeVisible()
  await expect.poll(async () => (await readOrder(page, me, orders[1]?.id ?? 0)).packed).toBe(true)
  await second.getByRole('checkbox').last().tap()
  await expect(second.getByText('Щойно запакував хтось інший')).toBeVisible()
  await expect(second.getByRole('checkbox').first()).toBeVisible()
  // The press that was meant to pack takes no mark off by itself.
  second.once('dialog', (question) => question.dismiss())
  await second.getByRole('button', { name: 'Запаковано' }).tap()
  await second.getByRole('button', { name: 'Зрозуміло' }).tap()
  await expect(second.getByRole('checkbox').first()).toBeHidden()
  expect((await readOrder(page, me, orders[0]?.id ?? 0)).packed).toBe(true)
  for (const list of phones) await list.context().close()
})

test('a phone that hears too late what others have done with its box says so', async ({ page, browser, clock }) => {
  const me = await signIn(page)
  const orders = await ordersInOneParcel(page, me, ['CHL-15', 'KRM-75'], '20451234500088')
  const [first, second] = orders
  if (!first || !second) throw new Error('No orders')
  const post = async (address: string, data: object = {}) =>
    (await page.request.post(address, { headers: me.headers, data })).json()
  // The second one comes into its parcel after the link was made.
  const { url } = await post('/api/pick-links', { orders: [{ id: first.id, marketplace: first.marketplace }] })
  await post(`/api/orders/${first.id}/pack`)
  const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const list = await phone.newPage()
  await list.clock.install()
  await list.goto(url)
  await expect(list.getByText(`№${first.local_no} вже запаковано: покладіть решту`)).toBeVisible()
  await expect(list.getByRole('checkbox', { checked: true })).toHaveCount(1)

  await post(`/api/orders/${second.id}/pack`)
  await list.getByRole('button', { name: 'Запаковано' }).tap()
  await expect(list.getByText('Щойно запакував хтось інший')).toBeVisible()
  await list.getByRole('button', { name: 'Зрозуміло' }).tap()

  for (const { id } of orders) await post(`/api/orders/${id}/unpack`)
  await clock.pass(list, 16_000)
  await expect(list.getByRole('checkbox').first()).toBeVisible()
  // A tap on what has just moved doesn't count.
  await clock.pass(list, 500)
  await list.getByRole('button', { name: 'Запаковано' }).tap()
  await expect.poll(async () => (await readOrder(page, me, second.id)).packed).toBe(true)
  await page.request.patch(`/api/orders/${first.id}/status`, { headers: me.headers, data: { status: 'canceled' } })
  await clock.pass(list, 16_000)
  await expect(list.getByText('Скасовано — цих товарів не кладіть')).toBeVisible()
  await list.getByRole('button', { name: 'Перевірте: 2' }).tap()
  await expect(list.getByText('Ви вже запакували це: вийміть')).toBeVisible()
  await expect(list.getByText('Змінилося, відколи ви запакували')).toBeVisible()
  expect((await readOrder(page, me, second.id)).packed).toBe(false)
  await phone.close()
})

test('labels of all carriers open together; one that fails is named', async ({ page }) => {
  const me = await signIn(page)
  const of = (carrier: string) => (order: OrderRecord) =>
    !order.is_canceled && canPrintLabel(order) && order.ttn_delivery_type === carrier
  const wanted = [of('nova_poshta'), of('rozetka_delivery')]
  await openPickList(page, me, (order) => {
    const fits = wanted.findIndex((one) => one(order))
    if (fits >= 0) wanted.splice(fits, 1)
    return fits >= 0
  })
  await page.route('**/api/rz-delivery/labels/batch?*', (route) =>
    route.fulfill({ status: 502, json: { detail: 'Rozetka не відповідає' } }),
  )
  const [labels] = await Promise.all([
    page.waitForResponse(/np\/print-pdf/),
    dialog(page).getByRole('button', { name: 'Надрукувати всі ТТН · 2' }).click(),
  ])
  expect(labels.headers()['content-type']).toContain('pdf')
  await expect(page.getByText('ROZETKA Delivery · 1 ТТН: Rozetka не відповідає')).toBeVisible()
})

test('every link of the month is listed, and can be taken back', async ({ page }) => {
  const { headers } = await signIn(page)
  const answer = await page.request.get('/api/orders/list?days=30&page_size=2&marketplace=prom&packed=no', {
    headers,
  })
  const { items } = await answer.json()
  await page.request.post('/api/pick-links', { headers, data: { orders: items } })
  await page.goto('/#orders/all')
  await page.getByTitle('Ще', { exact: true }).click()
  await page.getByRole('menuitem', { name: 'Посилання для комірника' }).click()
  const links = page.getByRole('dialog', { name: 'Посилання для комірника' })
  await expect(links).toContainText('запаковано 0 з 2')
  page.once('dialog', (question) => question.accept())
  await links.getByRole('button', { name: 'Відкликати' }).click()
  await expect(links).toContainText('Відкликано')
  await expect(links.getByRole('button', { name: 'Копіювати' })).toBeHidden()
  await links.getByRole('button', { name: 'Закрити' }).click()
  await expect(links).toBeHidden()
})
