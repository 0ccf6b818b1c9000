import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { newParcel } from '../../src/orders/owes'
import { findOrder, openOrder, panel, readOrder, section } from '../orders/orderPage'
import { agreeToAll, answer } from '../questions'
import { expect, loseAnswer, signIn, test } from '../service'
import { isWaiting } from './waiting'

const create = (page: Page) => panel(page).getByRole('button', { name: 'Виписати ТТН Нова Пошта' })
/** Counts the requests that make a real waybill. */
function countMaking(page: Page) {
  const sent: (string | null)[] = []
  page.on(
    'request',
    (request) => /\/(np-auto|accept-and-ttn|np-ttn)$/.test(request.url()) && sent.push(request.postData()),
  )
  return sent
}

test('one click makes one waybill, however often it is pressed', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && one.status === 'received')
  await openOrder(page, order)
  const sent = countMaking(page)
  await expect(panel(page).getByLabel('Звідки відправляємо')).toBeVisible()
  await panel(page).getByRole('button', { name: '2 кг' }).click()
  const reads: string[] = []
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url())
    if (pathname.endsWith('/np-auto')) reads.length = 0
    else if (pathname === `/api/orders/${order.id}` || search.includes('search=')) reads.push(pathname)
  })
  await create(page).evaluate((button: HTMLButtonElement) => {
    button.click()
    button.click()
  })
  await expect(section(page, /^Відправлення/)).toContainText(/ТТН: 2045\d{10}/)
  const { ttn } = await readOrder(page, me, order.id)
  await expect(page.locator('tr.row')).toContainText(ttn)
  expect(reads.sort()).toEqual([`/api/orders/${order.id}`, '/api/orders/list'])
  // With several addresses the chosen one always goes along, the main one too.
  expect(sent.map((body) => JSON.parse(body ?? ''))).toEqual([{ sender_warehouse_ref: expect.any(String), weight: 2 }])

  // The third click: its label.
  const [label] = await Promise.all([
    page.waitForResponse('**/api/np/print-pdf?*'),
    section(page, 'Наступний крок').getByRole('button', { name: 'Друк ТТН' }).click(),
  ])
  expect(label.headers()['content-type']).toBe('application/pdf')
  await expect.poll(async () => (await readOrder(page, me, order.id)).ttn_printed).toBe(true)
})

test('a new order of Prom that has its waybill is offered to be accepted there', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && one.status === 'pending')
  await openOrder(page, order)
  await create(page).click()
  const question = page.getByRole('dialog', { name: /^Прийняти замовлення №\d+ і на Prom\?$/ })
  await question.getByRole('button', { name: 'Прийняти' }).click()
  await expect.poll(async () => (await readOrder(page, me, order.id)).status).toBe('received')
})

test('money that has come since the card was read is asked about first, and a no leaves all as it was', async ({
  page,
}) => {
  const me = await signIn(page)
  const isCollected = (one: OrderRecord) => isWaiting(one) && newParcel(one).collects > 0
  const order = await findOrder(page, me, 'marketplace=prom', isCollected)
  await openOrder(page, order)
  const sent = countMaking(page)
  const purpose = `Передоплата за замовлення №${order.order_id}`
  await page.request.post('/outside/transfer', { data: { bank: '1:mono', amount: '200', purpose } })
  await create(page).click()
  await expect(page.locator('.kx-question')).toContainText('У «Звірці» є незараховані 200')
  await answer(page, 'Не виписувати')
  await expect(create(page)).toBeEnabled()
  await expect(section(page, 'Наступний крок').getByRole('alert')).toHaveCount(0)
  expect(sent).toEqual([])
})

test('a waybill whose answer was lost is found, not made again', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await openOrder(page, order)
  const sent = countMaking(page)
  await loseAnswer(page, '**/np-auto')
  await create(page).click()
  await expect(page.getByText('Накладну створено, хоча відповідь загубилась.')).toBeVisible()
  await expect(section(page, /^Відправлення/)).toContainText((await readOrder(page, me, order.id)).ttn)
  expect(sent).toHaveLength(1)
})

test('after a time-out and a reload the next press waits for what the first one may still bring', async ({ page }) => {
  await page.clock.install()
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await openOrder(page, order)
  const sent = countMaking(page)
  await page.route('**/np-auto', (route) =>
    route.fulfill({ status: 504, contentType: 'text/html', body: '<html><h1>504</h1></html>' }),
  )
  await create(page).click()
  const looks: string[] = []
  page.on('response', (answer) => answer.url().endsWith(`/api/orders/${order.id}`) && looks.push(answer.url()))
  await expect.poll(() => looks.length).toBeGreaterThan(0)
  await page.clock.runFor(5_000)
  await expect(panel(page).getByRole('alert')).toContainText('Сервер не відповів вчасно. Спробуй ще раз через хвилину.')

  await page.reload()
  await openOrder(page, order)
  await create(page).click()
  await expect(page.getByText('Перевіряємо попередній запит')).toBeVisible()
  const late = await page.request.post(`/api/orders/${order.id}/np-auto`, me)
  await page.clock.runFor(3_000)
  await expect(page.getByText('Замовлення вже має накладну, другу не створюємо.')).toBeVisible()
  await expect(section(page, /^Відправлення/)).toContainText((await late.json()).ttn)
  expect(sent).toHaveLength(1)
})

test('a number that the marketplace refused stays, and its notice outlives the panel', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=epicentr', (row) => isWaiting(row) && row.status === 'new')
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'nopush' } })
  await openOrder(page, order)
  await page.getByRole('button', { name: 'Прийняти + Виписати ТТН' }).click()
  await expect(section(page, /^Відправлення/)).toContainText(/ТТН: 2045/)
  await expect(page.getByText(/ТТН створено, але не надіслано на маркетплейс: Епіцентр тимчасово/)).toBeVisible()
})

test('a refusal says why and leads to the full form, also on a phone', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'refused' } })
  await openOrder(page, order)
  await page.setViewportSize({ width: 390, height: 844 })
  await create(page).click()
  const reason = panel(page).getByRole('alert').filter({ hasText: '✗ Нова Пошта: сервіс не прийняв накладну' })
  await expect(reason).toBeInViewport({ ratio: 0.9 })
  await panel(page).getByRole('button', { name: 'Виписати вручну →' }).click()
  await expect(page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })).toBeVisible()
})

test('a refusal that comes after the card was closed is told all the same', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await openOrder(page, order)
  let answer = () => {}
  const isClosed = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/np-auto', async (route) => {
    await isClosed
    await route.fulfill({ status: 400, json: { detail: 'Відділення зачинено' } })
  })
  await Promise.all([page.waitForRequest('**/np-auto'), create(page).click()])
  await page.keyboard.press('Escape')
  await expect(panel(page)).toBeHidden()
  answer()
  await expect(page.getByText(`ТТН для #${order.order_id} не створено`)).toBeVisible()
  await expect(page.getByText('Відділення зачинено')).toBeVisible()
})

test('a number is typed in, kept after a refusal, and taken away again', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Вписати' }).click()
  const field = panel(page).getByLabel('Номер ТТН (ручний ввід)')
  await panel(page).getByLabel('Перевізник').selectOption('Meest')
  await field.fill('АБВ')
  await panel(page).getByRole('button', { name: 'Зберегти' }).click()
  await expect(panel(page).getByRole('alert')).toContainText('Номер ТТН має лише')
  await expect(field).toHaveValue('АБВ')
  await panel(page).getByRole('button', { name: 'Закрити' }).click()
  await page.locator('tr.row').click()
  await expect(field).toHaveValue('АБВ')
  await field.fill(' 20451234567890 ')
  await field.press('Enter')
  await expect(section(page, /^Відправлення/)).toContainText('20451234567890')
  await page.reload()
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Змінити', exact: true }).click()
  await expect(panel(page).getByLabel('Перевізник')).toHaveValue('meest')
  // The number was right, its carrier was not.
  await panel(page).getByLabel('Перевізник').selectOption('Укрпошта')
  await panel(page).getByRole('button', { name: 'Зберегти' }).click()
  await expect(field).toBeHidden()
  expect((await readOrder(page, me, order.id)).ttn_delivery_type).toBe('ukr_poshta')
  await panel(page).getByRole('button', { name: 'Змінити', exact: true }).click()
  // A scanner types over the old number, not after it; who comes back from another window types on.
  await page.keyboard.type('20 4512 ')
  await field.evaluate((one) => {
    one.blur()
    one.focus()
  })
  await page.keyboard.type('3456 7891')
  await expect(field).toHaveValue('20 4512 3456 7891')
  await page.keyboard.press('Enter')
  await expect(section(page, /^Відправлення/)).toContainText('20451234567891')

  const asked: string[] = []
  page.on('dialog', (question) => {
    asked.push(question.message())
    return question.accept()
  })
  await page.route('**/ttn', async (route) => {
    const answer = await route.fetch()
    await route.fulfill({ response: answer, json: { ok: true, np_note: 'уже в дорозі' } })
  })
  await panel(page).getByRole('button', { name: 'Прибрати' }).click()
  await expect(panel(page).getByText('не виписано')).toBeVisible()
  expect(asked[0]).toContain('Видалити ТТН «20451234567891»?')
  expect(asked[1]).toContain('в Новій Пошті видалити не вдалося: уже в дорозі')
})

test('nobody is sent to Nova Poshta’s cabinet for the waybill of a parcel that the buyer has', async ({ page }) => {
  const me = await signIn(page)
  const isTaken = (row: OrderRecord) =>
    row.delivery_status?.category === 'delivered' && row.ttn_delivery_type === 'nova_poshta'
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', isTaken))
  const asked: string[] = []
  page.on('dialog', (question) => {
    asked.push(question.message())
    return question.accept()
  })
  await panel(page).getByRole('button', { name: 'Прибрати' }).click()
  await expect(panel(page).getByText('не виписано')).toBeVisible()
  expect(asked).toEqual([expect.stringContaining('Ця посилка вже поїхала')])
})

test('several orders get their waybills one after another; one that fails is named', async ({ page }) => {
  const me = await signIn(page)
  const answer = await page.request.get('/api/orders/list?marketplace=prom&period=all&ttn=no&page_size=50', me)
  const orders = ((await answer.json()).items as OrderRecord[]).filter(isWaiting).slice(0, 3)
  const [refused] = orders
  await page.request.patch(`/api/orders/${refused?.id}/crm-note`, { ...me, data: { note: 'refused' } })
  await page.goto('/#orders/prom')
  for (const { order_id } of orders)
    await page.locator('tr.row').filter({ hasText: order_id }).getByRole('checkbox').check({ force: true })
  const said: string[] = []
  page.on('dialog', (question) => {
    said.push(question.message())
    return question.accept()
  })
  await agreeToAll(page)
  await page.getByRole('button', { name: 'Виписати ТТН · 3' }).click()
  await expect(page.getByText('ТТН виписано: 2 з 3')).toBeVisible()
  expect(said[0]).toContain(`№${refused?.local_no} — Нова Пошта: сервіс не прийняв накладну`)
  for (const { id } of orders.slice(1)) expect((await readOrder(page, me, id)).ttn).toMatch(/^2045/)
})
