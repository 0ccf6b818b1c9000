/*
 * Makes waybills from the order panel for several carriers and follows what happens when an answer
 * is late, lost or a refusal. A test finds or makes a fitting order, fills in the form, then
 * compares the request that was sent, what the panel shows and often the order as the service
 * keeps it. The Rozetka Delivery tests run on two clocks: `passInService` moves the service's,
 * `page.clock.runFor` the page's.
 */
import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder, section } from '../orders/orderPage'
import { expect, signIn, test } from '../service'
import { isTabHeld } from '../typedText'

/**
 * Without a number and not canceled: an order that can still get a waybill.
 */
const waits = ({ ttn, is_canceled }: OrderRecord) => !ttn && !is_canceled
const isRozetkaStore = (order: OrderRecord) => waits(order) && order.delivery_provider === 'Магазини Rozetka'
const isPaidOnDelivery = ({ payment_option_name }: OrderRecord) => /при отриманні|Накладений/.test(payment_option_name)

/** Counts the requests that make a real waybill. */
function countMaking(page: Page) {
  const sent: object[] = []
  // It watches without stopping the request. The array is returned empty and grows later, so the
  // counting has to start before the press that is to be counted.
  page.on('request', (request) => request.url().endsWith('/ttn/create') && sent.push(request.postDataJSON()))
  return sent
}

test.describe('Rozetka Delivery', () => {
  const dialog = (page: Page) => page.getByRole('dialog', { name: 'Створити ТТН ROZETKA Delivery' })
  const create = (page: Page) => dialog(page).getByRole('button', { name: 'Створити ТТН' })
  const ask = (page: Page) => panel(page).getByRole('button', { name: 'Створити ТТН ROZETKA Delivery' })

  async function openForm(page: Page) {
    // The clock is installed before signing in, so that the pages opened afterwards already run on
    // it.
    await page.clock.install()
    const me = await signIn(page)
    const order = await findOrder(
      page,
      me,
      'marketplace=rozetka&ttn=no',
      (row) => isRozetkaStore(row) && isPaidOnDelivery(row),
    )
    // The number comes when the test moves the service's clock, not before.
    await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'late' } })
    // The panel is opened after the note is saved, so the order is read with it.
    await openOrder(page, order)
    await ask(page).click()
    // An enabled button means that the form has what it needs; the tests change it from this state
    // on.
    await expect(create(page)).toBeEnabled()
    return { me, order }
  }

  test('the number comes later; a closed dialog neither loses it nor lets a second one be made', async ({
    page,
    clock,
  }) => {
    const { me, order } = await openForm(page)
    // The dialog hides the card that says where the parcel goes.
    await expect(dialog(page)).toContainText(order.delivery_address)
    const sent = countMaking(page)
    // Two presses in one go inside the page, before it can draw the button as disabled.
    // Playwright's own second click would wait for an enabled button and so never test this.
    await create(page).evaluate((button: HTMLButtonElement) => {
      button.click()
      button.click()
    })
    await expect(dialog(page).getByText('Розетка готує номер ТТН…')).toBeVisible()
    await dialog(page).getByRole('button', { name: 'Закрити' }).last().click()
    await expect(dialog(page)).toBeHidden()
    await expect(ask(page)).toBeHidden()
    // The button that makes a waybill has given way to one that leads back to the waiting dialog,
    // so there is nothing left to start a second with.
    await panel(page).getByRole('button', { name: 'Розетка готує номер ТТН…' }).click()
    await expect(dialog(page).getByText(/Чекаю поки Розетка згенерує номер/)).toBeVisible()

    // The order matters: 90 seconds at the service make the number ready, and then 5 seconds in
    // the page let it ask again. The other way round it would ask too early.
    await clock.passInService(90_000)
    await page.clock.runFor(5_000)
    await expect(dialog(page).getByText('ТТН створено')).toBeVisible()
    const { ttn } = await readOrder(page, me, order.id)
    await expect(dialog(page)).toContainText(ttn)
    await expect(section(page, /^Відправлення/)).toContainText(ttn)
    // Matching against an array checks its length too, so the double press sent exactly one
    // request. The money is still to be collected, hence `has_paid: false` and the order's total
    // in whole hryvnias.
    expect(sent).toMatchObject([{ order_pk: order.id, has_paid: false, cost: Math.round(order.amount_total) }])
  })

  test('a request whose answer was lost is not repeated, not even after a reload', async ({ page, clock }) => {
    const { me, order } = await openForm(page)
    const sent = countMaking(page)
    await page.route('**/rz-delivery/ttn/create', async (route) => {
      // The request does reach the service, which can make the waybill, while the page is told of
      // a 504: the case in which trying again could make two.
      await route.fetch()
      await route.fulfill({ status: 504, contentType: 'text/html', body: '<html><h1>504 Gateway Time-out</h1></html>' })
    })
    const weight = dialog(page).getByLabel('Вага (кг)')
    await weight.fill('2,5')
    // After the failure the page reads the order again to see whether a number is there. The wait
    // is set up before the press so that this answer can't slip by.
    const looked = page.waitForResponse(`**/api/orders/${order.id}`)
    await create(page).click()
    await looked
    await expect.poll(() => sent.length).toBe(1)
    await page.clock.runFor(5_000)
    const said = dialog(page).getByRole('alert')
    await expect(said).toContainText('HTTP 504 — сервер віддав не-JSON: 504 Gateway Time-out')
    await expect(said).toContainText('щоб не вийшло двох ТТН')
    await expect(weight).toHaveValue('2,5')
    // What was typed stays, but the button is blocked, as nobody can tell yet whether the waybill
    // exists.
    await expect(create(page)).toBeDisabled()

    await page.reload()
    await openOrder(page, order)
    // The warning survives the reload, so it can't live in the page's memory alone.
    await expect(panel(page).getByRole('alert')).toContainText('щоб не вийшло двох ТТН')
    await ask(page).click()
    await expect(create(page)).toBeDisabled()
    await page.keyboard.press('Escape')
    await clock.passInService(90_000)
    await page.clock.runFor(10_000)
    await expect(section(page, /^Відправлення/)).toContainText((await readOrder(page, me, order.id)).ttn)
    // The number has arrived, and still just the first request was ever sent.
    expect(sent).toHaveLength(1)
  })

  test('without its token the form leads to the place for it, and goes on once it is there', async ({ page }) => {
    const { me, order } = await openForm(page)
    await page.request.patch(`/api/shops/${order.shop_id}`, { ...me, data: { rz_delivery_api_token: '' } })
    // The form was opened while the token was there; the reload makes the page read the shop
    // without it.
    await page.reload()
    await openOrder(page, order)
    await ask(page).click()
    await expect(create(page)).toBeDisabled()
    await dialog(page).getByRole('button', { name: 'Додати токен' }).click()
    await page.getByLabel('API token').fill('f3b0c442-98fc-1c14-9afb-f4c8996fb924')
    await page.getByLabel('API token').press('Enter')
    // The button comes alive in the same form, with no reload or second opening.
    await expect(create(page)).toBeEnabled()
  })

  test('a refusal keeps the form, and is still there beside the button', async ({ page }) => {
    const { order } = await openForm(page)
    await dialog(page).getByLabel('Вага (кг)').fill('45')
    // A word that is no number blocks the button, while a sum followed by "грн", as filled in
    // next, is understood.
    await dialog(page).getByLabel('Сума накладеного платежу').fill('багато')
    await expect(create(page)).toBeDisabled()
    await dialog(page)
      .getByLabel('Сума накладеного платежу')
      .fill(`${Math.round(order.amount_total)} грн`)
    await create(page).click()
    await expect(dialog(page).getByRole('alert')).toContainText('посилка до 30 кг, а ця важить 45 кг')
    await page.keyboard.press('Escape')
    // The refusal moves to the panel when the dialog closes, and the form opens again with the
    // refused 45.
    await expect(panel(page).getByRole('alert')).toContainText('посилка до 30 кг')
    await ask(page).click()
    await expect(dialog(page).getByLabel('Вага (кг)')).toHaveValue('45')
  })

  test('a sum that lacks what was paid in advance is explained, and that noted', async ({ page }) => {
    const { me, order } = await openForm(page)
    const sum = dialog(page).getByLabel('Сума накладеного платежу')
    const owed = Number(await sum.inputValue())
    // For 500 owed this enters 450. The missing 50 has to be explained before the button works.
    await sum.fill(String(owed - 50))
    await expect(create(page)).toBeDisabled()
    await dialog(page).getByRole('button', { name: 'Решту вже сплачено' }).click()
    // The wait and the press start together, so the request can't leave before someone listens.
    const [request] = await Promise.all([page.waitForRequest('**/ttn/create'), create(page).click()])
    expect(request.postDataJSON()).toMatchObject({ has_paid: false, cost: owed - 50 })
    // The 50 is noted as prepaid and the order's total stays: less to collect, but not a lower
    // price.
    expect(await readOrder(page, me, order.id)).toMatchObject({ prepaid: 50, amount_total: order.amount_total })
  })

  test('a ФОП that always insures opens the next form insured', async ({ page }) => {
    await openForm(page)
    const tick = dialog(page).getByRole('checkbox', { name: 'Застрахувати посилку' })
    await expect(tick).not.toBeChecked()
    await dialog(page).getByRole('switch', { name: 'Завжди страхувати' }).click()
    // The switch also ticks the form that is already open, which brings up the declared value.
    await expect(tick).toBeChecked()
    const declared = dialog(page).getByLabel('Оголошена вартість')
    await expect(declared).toBeVisible()
    // `force` skips the check that the tick itself would receive the press.
    await tick.uncheck({ force: true })
    // The choice must not be left in this browser's storage under that key.
    expect(await page.evaluate(() => localStorage.getItem('kx_rzd_insurance'))).toBeNull()
  })
})

test('Ukrposhta takes one click; an error page becomes a clear text', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=prom&ttn=no',
    (row) => waits(row) && row.delivery_provider === 'Укрпошта' && isPaidOnDelivery(row),
  )
  await openOrder(page, order)
  const create = panel(page).getByRole('button', { name: 'Виписати ТТН Укрпошта' })
  await page.route(
    '**/ukrposhta/ttn/create',
    (route) => route.fulfill({ status: 500, contentType: 'text/html', body: `<h1>Збій</h1>${'x'.repeat(300)}` }),
    { times: 1 },
  )
  await create.click()
  // The markup is dropped and the text cut to 200 characters: "Збій" and a space make 5, so 195 of
  // the 300 letters remain.
  await expect(panel(page).getByRole('alert')).toHaveText(`Збій ${'x'.repeat(195)}`)
  // The route answered once, so this press goes through to the service.
  await create.click()
  await expect(section(page, /^Відправлення/)).toContainText(/ТТН: 05\d{11}/)
})

test('an own order that names no carrier goes by the chosen one, and its label prints from the row', async ({
  page,
}) => {
  const me = await signIn(page)
  // An address but no carrier, which is why one has to be chosen in the panel below.
  const data = {
    shop_id: 1,
    address: '79000, м. Львів, вул. Городоцька, 31',
    customer: { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112233' },
    items: [{ sku: 'TK-450', qty: 1 }],
  }
  const { id } = await (await page.request.post('/api/manual/orders', { ...me, data })).json()
  const order = await findOrder(page, me, 'marketplace=manual', (row) => row.id === id)
  await openOrder(page, order)
  await panel(page).getByLabel('Перевізник').selectOption('Укрпошта')
  await panel(page).getByRole('button', { name: 'Виписати ТТН Укрпошта' }).click()
  await expect(panel(page).getByRole('button', { name: 'Друк ТТН' }).first()).toBeVisible()
  await page.keyboard.press('Escape')
  // The label is asked for from the table row, after the panel was closed, and its response is
  // awaited along with the press.
  const [label] = await Promise.all([
    page.waitForResponse(/ukrposhta\/ttn\/[^/]+\/label/),
    page.getByRole('row', { name: order.order_id }).getByRole('button', { name: 'Друкувати ТТН' }).click(),
  ])
  expect(label.status()).toBe(200)
})

test('Meest: a refused form stays as it is, another branch helps, the money goes along', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=prom&ttn=no',
    (row) => waits(row) && row.delivery_provider === 'Meest ПОШТА' && isPaidOnDelivery(row),
  )
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Створити ТТН Meest' }).click()
  const dialog = page.getByRole('dialog', { name: 'Накладна Meest' })
  const create = dialog.getByRole('button', { name: 'Створити накладну' })
  await dialog.getByLabel('Вага, кг').fill('45')
  await create.click()
  await expect(dialog.getByRole('alert')).toContainText('приймає до 30 кг')
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  // Escape hides the refused form without dropping its text, so the tab stays held until the
  // waybill is made; the same check expects false after that.
  expect(await isTabHeld(page)).toBe(true)
  await panel(page).getByRole('button', { name: 'Створити ТТН Meest' }).click()
  await expect(dialog.getByLabel('Вага, кг')).toHaveValue('45')

  const search = dialog.getByLabel('Пошук відділення Meest')
  await search.fill('київ 26')
  // It would go to the branch that the order came with.
  await create.click()
  // A search without a choice stops the sending and gets the focus back.
  await expect(search).toBeFocused()
  await expect(dialog.getByRole('button', { name: /Київ, відділення №26/ })).toBeVisible()
  await search.press('Enter')
  // Enter takes the found branch and empties the search. Waiting for that keeps the next press
  // from being stopped like the one before.
  await expect(search).toHaveValue('')
  const [request] = await Promise.all([page.waitForRequest('**/meest/ttn/create'), create.click()])
  const sum = Math.round(order.amount_total)
  // The same 45 kg that the first branch refused goes through to this one, together with the sum
  // to collect.
  expect(request.postDataJSON()).toMatchObject({ branch_id: 'meest-1-26', weight: 45, cod: true, cod_amount: sum })
  await expect(dialog).toBeHidden()
  await expect(section(page, /^Відправлення/)).toContainText(/ТТН: MR\d{10}/)
  expect(await isTabHeld(page)).toBe(false)

  // Awaited after the press but begun before it, so a quick answer isn't missed.
  const label = page.waitForResponse('**/meest/orders/*/label')
  await section(page, /^Відправлення/)
    .getByRole('button', { name: 'Наклейка' })
    .click()
  expect((await label).headers()['content-type']).toBe('application/pdf')
})

test('Meest: an own order costs what the seller has agreed on for its parcel', async ({ page }) => {
  const me = await signIn(page)
  const customer = { first_name: 'Олена', last_name: 'Ткач', phone: '+380671112233' }
  const data = { shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price: 1250 }], customer, address: 'Meest, Київ' }
  const { id } = await (await page.request.post('/api/manual/orders', { ...me, data })).json()
  await openOrder(page, await readOrder(page, me, id))
  await panel(page).getByRole('button', { name: 'Створити ТТН Meest' }).click()
  const dialog = page.getByRole('dialog', { name: 'Накладна Meest' })
  const create = dialog.getByRole('button', { name: 'Створити накладну' })
  await dialog.getByLabel('Пошук відділення Meest').fill('київ 26')
  await dialog.getByRole('button', { name: /Київ, відділення №26/ }).click()
  // 150 less than the 1,250 of the order, so the button waits until the difference is explained.
  await dialog.getByLabel('Сума накладеного платежу').fill('1100')
  await expect(create).toBeDisabled()
  await dialog.getByRole('button', { name: 'Така ціна' }).click()
  await create.click()
  await expect(dialog).toBeHidden()
  // "Така ціна" makes 1,100 the total itself. In the Rozetka form above, the missing part was
  // noted as prepaid and the total stayed.
  expect(await readOrder(page, me, id)).toMatchObject({ amount_total: 1100, collected_on_delivery: 1100 })
})

test('Nova Poshta through Rozetka, and what Rozetka says of the number', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=rozetka&ttn=no', (row) => waits(row) && !row.delivery_provider)
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'nopush' } })
  const payment = { payment_option_name: 'RozetkaPay', payment_kind: 'online', payment_status: 'unpaid' }
  await page.route(`**/api/orders/${order.id}`, async (route) => {
    // The real order is fetched anew for every read and just its payment is replaced, so the
    // number that the service adds later still reaches the panel.
    const known = await (await route.fetch()).json()
    await route.fulfill({ json: { ...known, ...payment } })
  })
  await openOrder(page, order)
  const said: string[] = []
  // The listener has to accept the notice, since Playwright leaves a native dialog open once
  // someone listens.
  page.on('dialog', (notice) => {
    said.push(notice.message())
    return notice.accept()
  })
  // One press sends it.
  await expect(panel(page).getByText('Клієнт ще не оплатив')).toBeVisible()
  await panel(page).getByRole('button', { name: 'Створити ТТН Нової Пошти' }).click()
  await expect(section(page, /^Відправлення/)).toContainText(/ТТН: 2045\d{10}/)
  // One notice in all: the number was made, 2045 and ten more digits, but Rozetka hasn't got it.
  expect(said).toEqual([expect.stringMatching(/^ТТН 2045\d{10} створено, але Rozetka її ще не має/)])
})
