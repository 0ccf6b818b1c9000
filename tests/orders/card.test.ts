import { orderNoLabel } from '../../src/core/format'
import { expect, loseAnswer, signIn, test } from '../service'
import { isTabHeld } from '../typedText'
import { deletableOrder, findOrder, openOrder, panel, readOrder, section } from './orderPage'

const note = (page: Parameters<typeof panel>[0]) => panel(page).getByLabel('Коментар для комірника')

test('Escape and a press beside the panel close it, but not while somebody writes', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received'))
  await note(page).click()
  await page.keyboard.press('Escape')
  await expect(panel(page)).toBeVisible()

  await panel(page).getByRole('button', { name: 'Ще дії' }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('menu')).toBeHidden()
  await expect(panel(page)).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(panel(page)).toBeHidden()

  // A box that was ticked has the focus, but nothing is written there.
  const row = page.locator('tr.row')
  await row.click()
  await row.getByRole('checkbox').click()
  await expect(panel(page)).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(panel(page)).toBeHidden()

  // Some open everything by a double click; at the row's end the panel comes under the mouse.
  for (const x of [300, ((await row.boundingBox())?.width ?? 0) - 40]) {
    await row.dblclick({ position: { x, y: 5 } })
    await expect(panel(page)).toBeVisible()
    await page.getByRole('heading', { name: 'Замовлення', exact: true }).click()
    await expect(panel(page)).toBeHidden()
  }
})

test('a note is saved by itself; what another writes meanwhile does not replace it', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  await openOrder(page, order)
  await note(page).fill('Покласти подарунок')
  await expect(panel(page).getByText('Збережено — комірник побачить')).toBeVisible()
  expect((await readOrder(page, me, order.id)).crm_note).toBe('Покласти подарунок')

  let isHeld = true
  await page.route(`**/api/orders/${order.id}/crm-note`, (route) => (isHeld ? route.abort() : route.continue()))
  await note(page).fill('Два подарунки')
  await expect(panel(page).getByText('Не вдалося зберегти')).toBeVisible()

  // Closed before it could be saved, it waits in the card.
  await panel(page).getByRole('button', { name: 'Закрити' }).click()
  await expect(page.getByRole('alert').filter({ hasText: 'не збережено' })).toBeVisible()
  expect(await isTabHeld(page)).toBe(true)
  isHeld = false
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'Без подарунка' } })
  await page.locator('tr.row').click()
  await expect(note(page)).toHaveValue('Два подарунки')
  await expect(panel(page).getByRole('alert')).toContainText('Хтось щойно написав: Без подарунка')
  expect((await readOrder(page, me, order.id)).crm_note).toBe('Без подарунка')
  await panel(page).getByRole('button', { name: 'Лишити обидва' }).click()
  await expect(panel(page).getByText('Збережено — комірник побачить')).toBeVisible()
  expect((await readOrder(page, me, order.id)).crm_note).toBe('Без подарунка\nДва подарунки')
})

test('a page that closes after the first words leaves a note that its writer has not seen', async ({ page }) => {
  await page.clock.install()
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  await openOrder(page, order)
  page.on('dialog', (question) => question.accept())
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'НЕ ВІДПРАВЛЯТИ' } })
  // The wait before a note saves itself never ends.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1_000))
  await note(page).fill('Подарунок')
  await expect(panel(page).getByRole('alert')).toContainText('НЕ ВІДПРАВЛЯТИ')
  await page.reload()
  expect((await readOrder(page, me, order.id)).crm_note).toBe('НЕ ВІДПРАВЛЯТИ')
  await page.clock.resume()
  await openOrder(page, order)
  await expect(note(page)).toHaveValue('Подарунок')
  await expect(panel(page).getByRole('alert')).toContainText('НЕ ВІДПРАВЛЯТИ')
})

test('a note whose page closes before it knows what stands there is saved by the next start, over nobody’s', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  page.on('dialog', (question) => question.accept())
  let isHeld = false
  await page.route(`**/api/orders/${order.id}`, (route) => (isHeld ? undefined : route.fallback()))
  page.on('framenavigated', () => (isHeld = false))
  const typeAndClose = async (text: string, theirs?: string) => {
    await openOrder(page, order)
    isHeld = true
    await note(page).fill(text)
    // Earlier, the card's own reading could still bring it, and the writer would have seen it.
    if (theirs) await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: theirs } })
    await page.reload()
  }
  const stored = async () => (await readOrder(page, me, order.id)).crm_note
  await typeAndClose('Подарунок')
  await expect.poll(stored).toBe('Подарунок')

  await typeAndClose('Два подарунки', 'НЕ ВІДПРАВЛЯТИ')
  await expect(page.getByRole('alert').filter({ hasText: 'не збережено' })).toContainText(orderNoLabel(order))
  expect(await stored()).toBe('НЕ ВІДПРАВЛЯТИ')
  await openOrder(page, order)
  await expect(note(page)).toHaveValue('Два подарунки')
  await expect(panel(page).getByRole('alert')).toContainText('НЕ ВІДПРАВЛЯТИ')
})

test('a note typed just before closing is saved once', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  await openOrder(page, order)
  const sent: string[] = []
  page.on('request', (request) => request.url().endsWith('/crm-note') && sent.push(request.postData() ?? ''))
  await note(page).pressSequentially('Терміново')
  await page.evaluate(() =>
    (document.activeElement as HTMLElement)
      .closest('.kx-order-panel')
      ?.querySelector<HTMLElement>('[aria-label="Закрити"]')
      ?.click(),
  )
  await expect(panel(page)).toBeHidden()
  await expect.poll(async () => (await readOrder(page, me, order.id)).crm_note).toBe('Терміново')
  expect(sent).toEqual([JSON.stringify({ note: 'Терміново' })])
})

for (const { change, last } of [
  { change: 'typed on', last: 'Два пакунки' },
  { change: 'taken back', last: '' },
])
  test(`a note that is ${change} while its first words are sent stays so when the card closes`, async ({ page }) => {
    const me = await signIn(page)
    const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
    await openOrder(page, order)
    let release = () => {}
    const isReleased = new Promise<void>((resolve) => (release = resolve))
    const sent: string[] = []
    await page.route('**/crm-note', async (route) => {
      sent.push(route.request().postDataJSON().note)
      if (sent.length === 1) await isReleased
      await route.continue()
    })
    await note(page).fill('Два')
    await expect.poll(() => sent).toEqual(['Два'])
    await note(page).fill(last)
    await panel(page).getByRole('button', { name: 'Закрити' }).click()
    await expect(panel(page)).toBeHidden()
    release()
    await expect.poll(() => sent).toEqual(['Два', last])
    await expect.poll(async () => (await readOrder(page, me, order.id)).crm_note ?? '').toBe(last)
    await expect(page.getByRole('alert').filter({ hasText: 'не збережено' })).toHaveCount(0)
  })

test('a comment for the buyer is never sent unseen', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status, ttn }) => status === 'received' && !ttn)
  await openOrder(page, order)
  const sheet = section(page, 'Статус замовлення')
  const comment = sheet.getByLabel('Коментар для покупця')
  await panel(page).getByRole('button', { name: 'Змінити статус' }).click()
  await sheet.getByRole('button', { name: 'Скасовано' }).click()
  await sheet.getByRole('button', { name: 'Змінилась ціна' }).click()
  await comment.fill('На жаль, скасовуємо')
  await sheet.getByRole('button', { name: 'Закрити' }).click()

  await panel(page).getByRole('button', { name: 'Змінити статус' }).click()
  await expect(comment).toBeHidden()
  await sheet.getByRole('button', { name: 'Оплачено' }).click()
  await expect(comment).toHaveValue('На жаль, скасовуємо')
  await comment.fill('')
  const told = page.waitForRequest((request) => request.method() === 'PATCH')
  await sheet.getByRole('button', { name: 'Зберегти' }).click()
  expect((await told).postDataJSON()).toEqual({ status: 'paid' })
})

test('who cancels an order for missing goods is told that they are offered anew, and how many', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', (row) => row.status === 'received' && !row.ttn)
  const sku = (await readOrder(page, me, order.id)).items[0]?.sku
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Змінити статус' }).click()
  const sheet = section(page, 'Статус замовлення')
  await sheet.getByRole('button', { name: 'Скасовано' }).click()
  await sheet.getByRole('button', { name: 'Немає в наявності' }).click()
  await sheet.getByRole('button', { name: 'Зберегти' }).click()
  const told = page.getByRole('alert').filter({ hasText: 'Знову в продажу' })
  await expect(told).toBeVisible()
  const { items } = await (await page.request.get(`/api/master-stock?search=${sku}`, me)).json()
  await expect(told).toContainText(`${sku}: ${items[0].qty} шт`)
  await expect(told.getByRole('button', { name: 'Зняти з продажу' })).toBeHidden()
})

test('cancelling on Prom asks for a reason; a refusal keeps all that was typed', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status, ttn }) => status === 'received' && !ttn)
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Змінити статус' }).click()
  const sheet = section(page, 'Статус замовлення')
  await sheet.getByRole('button', { name: 'Скасовано' }).click()
  await expect(sheet.getByRole('button', { name: 'Вибери причину' })).toBeDisabled()
  await sheet.getByRole('button', { name: 'Змінилась ціна' }).click()
  const comment = sheet.getByPlaceholder('Коментар для покупця')
  await comment.fill('Я'.repeat(300))
  await expect(sheet.getByText('250/250')).toBeVisible()

  const detail = 'Prom не відповів. Спробуйте за хвилину'
  await page.route('**/status', (route) => route.fulfill({ status: 409, json: { detail } }), { times: 1 })
  await sheet.getByRole('button', { name: 'Зберегти' }).click()
  await expect(sheet.getByRole('alert')).toContainText(detail)
  await expect(comment).toHaveValue('Я'.repeat(250))
  expect((await readOrder(page, me, order.id)).status).toBe('received')

  // Saved, but the answer is lost on its way.
  await loseAnswer(page, '**/status')
  await sheet.getByRole('button', { name: 'Зберегти' }).click()
  await expect(sheet).toBeHidden()
  await expect(section(page, 'Наступний крок')).toContainText('Замовлення скасовано.')
})

test('Rozetka offers only the steps that it allows; a duplicate needs its number', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=rozetka', ({ status }) => String(status) === '1'))
  await panel(page).getByRole('button', { name: 'Прийняти або скасувати' }).click()
  const sheet = section(page, 'Статус замовлення')
  await sheet.getByRole('button', { name: 'Повторне замовлення' }).click()
  const save = sheet.getByRole('button', { name: 'Зберегти' })
  await expect(save).toBeDisabled()
  await sheet.getByLabel('ID замовлення-дубля').pressSequentially('№ 896-679')
  await expect(sheet.getByLabel('ID замовлення-дубля')).toHaveValue('896679')
  await expect(save).toBeEnabled()
  await sheet.getByRole('button', { name: 'У менеджера' }).click()
  await save.click()
  await expect(sheet).toBeHidden()
  await expect(panel(page).getByTitle('У менеджера')).toBeVisible()
  // The form had scrolled it away.
  await expect(section(page, 'Наступний крок').getByRole('heading')).toBeInViewport()
})

test('an order that Epicentr is told of as sent brings its own number', async ({ page }) => {
  const me = await signIn(page)
  const query = 'marketplace=epicentr&status=confirmed,confirmed_by_merchant'
  const order = await findOrder(page, me, query, ({ ttn }) => !ttn)
  const data = { ttn: '20459900000032' }
  await page.request.patch(`/api/orders/${order.id}/ttn`, { headers: me.headers, data })
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Змінити статус' }).click()
  const sheet = section(page, 'Статус замовлення')
  await sheet.getByRole('button', { name: 'Відправлено' }).click()
  await expect(sheet.getByLabel('Номер ТТН (Нова Пошта)')).toHaveValue(data.ttn)
})

test('other quantities go to Rozetka; only those that changed', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=rozetka',
    ({ status, ttn, items_count }) => ['1', '26', '2', '3'].includes(String(status)) && !ttn && items_count > 0,
  )
  await openOrder(page, order)
  const items = section(page, /^Товари/)
  await items.getByRole('button', { name: 'Змінити кількість' }).click()
  const quantity = items.getByLabel('Кількість').first()
  await quantity.click()
  await page.keyboard.type('8')
  await expect(quantity).toHaveValue('8')
  await quantity.fill('1500')
  await expect(quantity).toHaveValue('999')
  await quantity.fill('0')
  await expect(quantity).toHaveValue('1')
  await quantity.fill('7')
  await quantity.hover()
  await page.mouse.wheel(0, 100)
  const [request] = await Promise.all([
    page.waitForRequest('**/rozetka-quantities'),
    items.getByRole('button', { name: 'Зберегти' }).click(),
  ])
  expect(request.postDataJSON().items).toMatchObject([{ quantity: 7 }])
  await expect(items.getByTitle('Кількість: 7')).toBeVisible()
})

test('a refused "packed" mark is taken back', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=all', ({ packed }) => !packed))
  const mark = section(page, /^Товари/).getByRole('button', { name: 'Запаковано' })
  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/pack?*', async (route) => {
    await held
    await route.fulfill({ status: 500, json: { detail: 'Склад зачинено' } })
  })
  await mark.click()
  await expect(mark).toHaveAttribute('aria-pressed', 'true')
  answer()
  await expect(mark).toHaveAttribute('aria-pressed', 'false')
  await expect(page.getByText('Склад зачинено')).toBeVisible()
})

test('tags: one more joins those just saved, one that is refused comes back to the field', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  await page.request.patch(`/api/orders/${order.id}/tags`, { ...me, data: { tags: ['VIP'] } })
  await openOrder(page, order)
  const field = panel(page).getByLabel('Новий тег')
  await field.fill('vip')
  await field.press('Enter')
  await expect(field).toHaveValue('')
  await field.fill('крихке')
  await field.press(',')
  await expect(panel(page).getByText('крихке')).toBeVisible()
  await expect.poll(async () => (await readOrder(page, me, order.id)).tags).toEqual(['VIP', 'крихке'])
  await field.fill('опт')
  await field.press('Enter')
  await expect.poll(async () => (await readOrder(page, me, order.id)).tags).toEqual(['VIP', 'крихке', 'опт'])

  await page.route('**/tags', (route) => route.fulfill({ status: 500, json: { detail: 'Не вийшло' } }))
  await field.fill('зайвий')
  await field.press('Enter')
  await expect(page.getByText('Не вийшло')).toBeVisible()
  await expect(field).toHaveValue('зайвий')
})

test('own statuses are made, chosen and deleted', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ crm_status_id }) => !crm_status_id)
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Налаштувати статуси' }).click()
  const dialog = page.getByRole('dialog', { name: 'Внутрішні статуси' })
  await dialog.getByLabel('Новий статус').fill('Чекає лікаря')
  await dialog.getByRole('radio', { name: 'Зелений' }).last().click()
  await dialog.getByLabel('Новий статус').press('Enter')
  await expect(dialog.getByLabel('Назва статусу').last()).toHaveValue('Чекає лікаря')
  await dialog.getByLabel('Новий статус').fill('чекає лікаря')
  await dialog.getByLabel('Новий статус').press('Enter')
  await expect(dialog.getByRole('alert')).toContainText('вже є')
  // A name goes out as the dialog closes, and may be refused when nobody sees it any more.
  await dialog.getByLabel('Назва статусу').first().fill('Чекає лікаря')
  await page.keyboard.press('Escape')
  await expect(page.getByText('Внутрішні статуси не змінено')).toBeVisible()

  await panel(page).getByLabel('Внутрішній статус').selectOption('Чекає лікаря')
  await expect.poll(async () => (await readOrder(page, me, order.id)).crm_status_id).not.toBeNull()
  const filter = page.getByRole('combobox', { name: 'Внутрішній статус' }).first()
  await filter.selectOption('Чекає лікаря')
  await panel(page).getByRole('button', { name: 'Налаштувати статуси' }).click()
  page.once('dialog', (question) => question.accept())
  await dialog.getByRole('button', { name: 'Видалити Чекає лікаря' }).click()
  await expect(dialog.getByLabel('Назва статусу').last()).not.toHaveValue('Чекає лікаря')
  await expect.poll(async () => (await readOrder(page, me, order.id)).crm_status_id).toBeNull()
  // The list is filtered by a status that is gone no more.
  await expect(page.locator('tbody').getByRole('row').first()).toBeVisible()
})

test('what an order has is not hidden by statuses that did not load, nor by a tag whose answer was lost', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ crm_status_id }) => Boolean(crm_status_id))
  await page.request.patch(`/api/orders/${order.id}/tags`, { ...me, data: { tags: ['VIP'] } })
  await page.route('**/api/order-crm-statuses', (route) => route.fulfill({ status: 500, json: { detail: 'Збій' } }))
  await openOrder(page, order)
  const status = panel(page).getByLabel('Внутрішній статус')
  await expect(status).toHaveValue(String(order.crm_status_id))
  await panel(page).getByRole('button', { name: 'Налаштувати статуси' }).click()
  const dialog = page.getByRole('dialog', { name: 'Внутрішні статуси' })
  await expect(dialog.getByRole('alert')).toContainText('Збій')
  await page.unroute('**/api/order-crm-statuses')
  await dialog.getByRole('button', { name: 'Спробувати ще раз' }).click()
  await expect(dialog.getByLabel('Назва статусу').first()).toBeVisible()
  await page.keyboard.press('Escape')

  await loseAnswer(page, '**/tags')
  await panel(page).getByLabel('Новий тег').fill('крихке')
  await panel(page).getByLabel('Новий тег').press('Enter')
  await expect(panel(page).getByText('крихке', { exact: true })).toBeVisible()
})

test('a line without an article is tied to the stock', async ({ page }) => {
  const me = await signIn(page)
  const rows = await page.request.get('/api/orders/list?marketplace=epicentr&period=all&page_size=60', me)
  const details = await Promise.all((await rows.json()).items.map(({ id }: { id: number }) => readOrder(page, me, id)))
  const order = details.find(({ items }) => items.some(({ unlinked }: { unlinked: boolean }) => unlinked))
  await openOrder(page, order)
  await expect(panel(page).getByText('1 товар не привʼязано')).toBeVisible()
  await panel(page).getByRole('button', { name: 'Привʼязати' }).click()
  const dialog = page.getByRole('dialog', { name: 'Привʼязати товар' })
  await dialog.getByRole('button', { name: /арт\./ }).first().click()
  await expect(dialog).toBeHidden()
  await expect(panel(page).getByText('не привʼязано')).toHaveCount(0)
})

test('an arrangement that did not load is not lost by the next change', async ({ page }) => {
  const me = await signIn(page)
  const address = '/api/me/ui-prefs/order_card'
  const order = ['buyer', 'items', 'shipment', 'payment', 'finance', 'labels', 'details']
  await page.request.put(address, { ...me, data: { layout: { v: 1, order, hidden: ['payment'], collapsed: [] } } })
  await page.route(`**${address}`, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received'))
  await expect(panel(page).locator('[data-block]').first()).toContainText('Товари')
  await section(page, 'Відправлення').getByTitle('Згорнути').click()
  await expect(panel(page).locator('[data-block]').first()).toContainText('Покупець')
  const { mine } = await (await page.request.get(address, me)).json()
  expect(mine).toEqual({ v: 1, order, hidden: ['payment'], collapsed: ['shipment'] })
})

test('the card keeps its arrangement; a member to whom profit is closed never gets it', async ({ page, browser }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  await openOrder(page, order)
  await expect(section(page, 'Фінанси замовлення')).toContainText('Прибуток')
  await section(page, 'Покупець')
    .getByRole('button', { name: /Покупець/ })
    .click()
  await panel(page).getByRole('button', { name: 'Ще дії' }).click()
  await page.getByRole('menuitem', { name: 'Налаштувати картку' }).click()
  const dialog = page.getByRole('dialog', { name: 'Налаштувати картку' })
  await expect(dialog.getByRole('button', { name: 'Скинути до стандарту' })).toBeEnabled()
  const titles = dialog.getByRole('listitem')
  await titles.nth(0).getByRole('button', { name: 'Перетягнути' }).dragTo(titles.nth(2))
  await expect(titles.nth(2)).toContainText('Товари')
  await titles.filter({ hasText: 'Оплата' }).getByRole('button', { name: 'Сховано' }).click()
  // Even what was changed in the last moment.
  await page.reload()
  await openOrder(page, order)
  await expect(panel(page).getByText('Приховано: Оплата')).toBeVisible()
  await expect(panel(page).locator('[data-block]').nth(2)).toContainText('Товари')

  const packer = await browser.newPage()
  const member = await signIn(packer, 'packer')
  await openOrder(packer, order)
  const finance = section(packer, 'Фінанси замовлення')
  await finance.getByRole('button', { name: /Фінанси/ }).click()
  await expect(finance).toContainText('Комісія')
  await expect(panel(packer)).not.toContainText('Прибуток')
  expect(JSON.stringify(await readOrder(packer, member, order.id))).not.toMatch(/profit|cogs|margin/)
  await packer.close()
})

test('a waybill that somebody else makes meanwhile is not offered again', async ({ page, clock }) => {
  await page.clock.install()
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status, ttn }) => status === 'received' && !ttn)
  await openOrder(page, order)
  const next = section(page, 'Наступний крок')
  await expect(next.getByText('не виписано')).toBeVisible()
  const data = { ttn: '20451234567890', delivery_type: 'nova_poshta' }
  await page.request.patch(`/api/orders/${order.id}/ttn`, { ...me, data })
  await clock.pass(page, 21_000)
  await expect(next.getByText('не виписано')).toBeHidden()
  await expect(next.getByRole('button', { name: 'Друк ТТН' })).toBeVisible()
})

test('an order that somebody deletes meanwhile says so, and offers nothing more', async ({ page }) => {
  const me = await signIn(page)
  const order = await deletableOrder(page, me)
  await openOrder(page, order)
  await page.request.delete(`/api/manual/orders/${order.id}?shop_id=${order.shop_id}`, me)
  await section(page, /^Товари/)
    .getByRole('button', { name: 'Запаковано' })
    .click()
  await expect(panel(page).getByRole('alert')).toContainText('Цього замовлення вже немає')
  await expect(section(page, 'Наступний крок')).toBeHidden()
})

test('an own order is deleted by two presses in a row', async ({ page }) => {
  const me = await signIn(page)
  const order = await deletableOrder(page, me)
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Видалити', exact: true }).dblclick()
  expect((await readOrder(page, me, order.id)).id).toBe(order.id)
  await panel(page).getByRole('button', { name: 'Точно видалити?' }).click()
  await expect(panel(page)).toBeHidden()
  await expect(page.locator('tr.row')).toHaveCount(0)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } })
  test('Back closes what lies over the card, then the card, and stays with the orders', async ({ page }) => {
    await signIn(page)
    await page.goto('/#invoices')
    await expect(page.getByRole('heading', { name: 'Рахунки' })).toBeVisible()
    // As a link from an alert or a chat does it.
    await page.evaluate(() => location.assign('#orders/all'))
    const order = page.getByRole('article').first()
    await order.click({ position: { x: 180, y: 20 } })
    await panel(page).getByRole('button', { name: 'Ще дії' }).click()
    await page.getByRole('menuitem', { name: 'Налаштувати картку' }).click()
    const dialog = page.getByRole('dialog', { name: 'Налаштувати картку' })
    await expect(dialog).toBeVisible()
    await page.goBack()
    await expect(dialog).toBeHidden()
    await expect(panel(page)).toBeVisible()
    await page.goBack()
    await expect(panel(page)).toBeHidden()
    await expect(page).toHaveURL(/#orders\/all$/)

    // Back from another page leads to the orders, also from one that the card itself has opened.
    await order.click({ position: { x: 180, y: 20 } })
    await panel(page).getByTitle('Перейти до товару на складі').first().click()
    await expect(page).toHaveURL(/#stock$/)
    await page.goBack()
    await expect(page).toHaveURL(/#orders\/all$/)
    await expect(order).toBeVisible()
  })
})

test('a counter sale says why it cost less than its goods', async ({ page }) => {
  const me = await signIn(page)
  const sale = { shop_id: 1, instant: true, pos: true, discount: 19.5, items: [{ sku: 'TK-450', qty: 1, price: 195 }] }
  const { id } = await (await page.request.post('/api/manual/orders', { ...me, data: sale })).json()
  await openOrder(page, await readOrder(page, me, id))
  await expect(section(page, 'Товари')).toContainText(/195Разом зі знижкою176\s*грн/)
})
