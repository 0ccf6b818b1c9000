import type { ChatThreadRecord } from '../../src/conversations/chat'
import type { StockListResponse } from '../../src/stock/stock'
import { expect, holdAnswers, loseAnswer, test } from '../service'
import { button, countRequests, fromMenu, goTo, PHONE, sheet, startPhone } from './workScreens'

test.use(PHONE)

test('a batch whose answer was lost may have counted, and the list shows that it did', async ({ page }) => {
  await startPhone(page)
  await goTo(page, 'Склад')
  await button(page, /^Додати: /)
    .first()
    .click()
  await button(page, '+ Нова').click()
  await page.getByLabel('Кількість').fill('37.9')
  await page.getByLabel('Собівартість за од.').fill('12,5')
  await button(page, '$').click()
  await loseAnswer(page, '**/api/batches', { times: 1 })
  await button(page, 'Додати партію').click()
  const batches = sheet(page, 'Партії')
  await expect(batches.getByRole('alert')).toContainText('Дані оновлено')
  await expect(batches).toContainText(/12,50\s\$\/шт.*Залишок 37\/37/)
  await expect(page.getByLabel('Кількість')).toHaveValue('37.9')
})

test('a packer who sees no costs takes goods in at an unknown cost, which is not 0', async ({ page }) => {
  const permissions = { sections: ['orders', 'stock'], actions: ['stock_edit'], hidden_fields: ['cogs'] }
  await page.route('**/api/auth/me', async (route) => {
    const answer = await route.fetch()
    await route.fulfill({ response: answer, json: { ...(await answer.json()), is_sub: true, permissions } })
  })
  await startPhone(page)
  await goTo(page, 'Склад')
  await button(page, /^Додати: /)
    .first()
    .click()
  await button(page, '+ Нова').click()
  await page.getByLabel('Кількість').fill('41')
  const sent = countRequests(page, /batch/)
  await button(page, 'Додати партію').click()
  await expect(sheet(page, 'Партії')).toContainText('Залишок 41/41')
  expect(sent).toMatchObject([{ qty: 41, cost_price: null }])
  // Nor what the others have cost, though this server tells it.
  await expect(sheet(page, 'Партії')).not.toContainText('/шт')
})

test("a price that the marketplace refuses doesn't look saved", async ({ page }) => {
  const me = await startPhone(page)
  await goTo(page, 'Склад')
  await page.locator('.pw-goods > button').first().click()
  const editor = page.getByRole('region', { name: /^Prom/ }).first()
  await editor.getByLabel('Базова ціна').fill('1299,90')
  const sent = countRequests(page, /\/price$/)
  await page.route('**/price', (route) => route.fulfill({ json: { error: 'Prom не прийняв ціну' } }), { times: 1 })
  await button(editor, 'Зберегти').click()
  await expect(editor.getByRole('alert')).toHaveText('Prom не прийняв ціну')
  await expect(page.getByText('Збережено ✓')).toBeHidden()
  await button(editor, 'Зберегти').click()
  await expect(page.getByText('Збережено ✓')).toBeVisible()
  expect(sent.at(-1)).toEqual({ base_price: 1299.9 })

  // The own price of a moment ago is no colleague's.
  await editor.getByLabel('Базова ціна').fill('1350')
  const [request] = await Promise.all([page.waitForRequest('**/price'), button(editor, 'Зберегти').click()])
  await expect.poll(() => sent.at(-1)).toEqual({ base_price: 1350 })
  await expect(page.getByText('Збережено ✓')).toBeVisible()

  // A colleague's, which a discount has left as it is, stands in the field: else the old one would go next.
  await page.request.post(request.url(), { ...me, data: { base_price: 1500 } })
  await editor.getByLabel('Знижка (опц.)').fill('100')
  const reread = page.waitForResponse(/master-stock\?page_size=30/)
  await button(editor, 'Зберегти').click()
  await expect(editor.getByLabel('Базова ціна')).toHaveValue('1500')
  expect(sent.at(-1)).toMatchObject({ base_price: 1500, discount_value: 100 })
  // The discount still stands in its field, and goes with the next price as well.
  await expect(button(editor, 'Зберегти')).toBeEnabled()
  await editor.getByLabel('Базова ціна').fill('1400')
  await button(editor, 'Зберегти').click()
  await expect.poll(() => sent.at(-1)).toMatchObject({ base_price: 1400, discount_value: 100 })

  // The next price would end the discount without a word.
  await reread
  await page.keyboard.press('Escape')
  await page.locator('.pw-goods > button').first().click()
  await expect(editor).toContainText(/діє знижка: покупець платить 1\s300/)
})

test('a new price at Rozetka leaves the crossed-out one, unless it is higher', async ({ page }) => {
  await page.route('**/api/master-stock?*', async (route) => {
    const answer = await route.fetch()
    const list: StockListResponse = await answer.json()
    for (const card of list.items.flatMap(({ variations }) => variations))
      if (card.marketplace === 'prom') Object.assign(card, { price: 500, original_price: 700, discount_active: false })
    await route.fulfill({ response: answer, json: list })
  })
  await startPhone(page)
  await goTo(page, 'Склад')
  await page.getByPlaceholder(/Пошук/).fill('TK-450')
  const release = await holdAnswers(page, '**/pricing-context')
  await page.locator('.pw-goods > button', { hasText: 'TK-450' }).first().click()
  const editor = page.getByRole('region', { name: /^Розетка/ }).first()
  // What the cards above learn late pushes no field away from under the finger.
  const place = () => editor.evaluate((one: HTMLElement) => one.offsetTop)
  const before = await place()
  release()
  await expect(editor).toContainText('Прибуток з продажу')
  expect(await place()).toBe(before)
  // What Prom crosses out without a discount is not what it starts from.
  await expect(page.getByLabel('Базова ціна').first()).toHaveValue('500')
  const price = await editor.getByLabel('Ціна продажу').inputValue()
  const price_old = Number(price) + 90
  // The old price is Rozetka's own to read from the feed; it stays as it was.
  await expect(editor).toContainText('керується лише з вашого XML-прайс-фіду')
  await editor.getByLabel('Ціна продажу').fill('400')
  const sent = countRequests(page, /\/price$/)
  await button(editor, 'Зберегти').click()
  await expect(page.getByText('Збережено ✓')).toBeVisible()
  expect(sent).toEqual([{ price: 400, price_old }])
})

test('a chat is answered, and an order is made from it', async ({ page }) => {
  const me = await startPhone(page)
  const threads: ChatThreadRecord[] = (await me.read('/api/chats?limit=100')).items
  const thread = threads.find((one) => one.marketplace === 'telegram' && !one.order_id) as ChatThreadRecord
  // Only the list may tell who writes.
  await page.route(`**/api/chats/${thread.id}`, async (route) => {
    const record = await (await route.fetch()).json()
    await route.fulfill({ json: { ...record, customer_name: null } })
  })
  await goTo(page, 'Чати')
  await page
    .locator('.pw-thread', { hasText: thread.customer_name ?? '' })
    .first()
    .click()
  const field = page.getByRole('textbox', { name: 'Повідомлення' })
  await field.fill('Так, є в наявності')
  await button(page, 'Надіслати').click()
  await expect(page.getByRole('log')).toContainText('Так, є в наявності')
  await expect(field).toHaveValue('')

  await field.fill('Чернетка')
  await button(page, 'Змінити').last().click()
  await field.fill('Так, є три штуки')
  await button(page, 'Змінити').last().click()
  await button(page, 'Надіслати').click()
  await expect(page.getByRole('log')).toContainText('Так, є три штуки')
  await expect(field).toHaveValue('Чернетка')

  await button(page, 'Оформити замовлення з цієї розмови').click()
  const form = sheet(page, 'Нове замовлення')
  await form.getByPlaceholder('Назва або артикул товару').click()
  await button(form, /залишок [1-9]/)
    .first()
    .click()
  await button(form, 'Додати').click()
  await form.getByLabel('Місто (Нова Пошта)').fill('Львів')
  await button(form, /^Львів/)
    .first()
    .click()
  await button(form, /^Відділення/)
    .first()
    .click()
  const [order] = await Promise.all([page.waitForRequest('**/api/manual/orders'), button(form, 'Створити').click()])
  expect(order.postDataJSON().shop_id).toBe(thread.shop_id)
  // As soon as the chat is read again, it names the order.
  await expect(button(page, /^Замовлення (оформлено|№)/)).toBeVisible()
  const [made] = (await me.read('/api/orders/list?marketplace=manual&period=all')).items
  expect(made).toMatchObject({
    client_first_name: thread.customer_name?.split(' ')[0],
    delivery_address: expect.stringMatching(/^Львів, Відділення/),
    delivery_provider: 'Нова Пошта',
  })
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('a message to support that failed stays, and goes at the second try', async ({ page }) => {
  await startPhone(page)
  await fromMenu(page, 'Підтримка')
  await page.route('**/api/support/send', (route) => route.abort(), { times: 1 })
  await page.getByPlaceholder('Питання до підтримки…').fill('Де мій чек?')
  await button(page, 'Надіслати').click()
  await button(page, 'Повторити').click()
  await expect(page.locator('[data-unsent]')).toHaveCount(0)
  await expect(page.getByText('Де мій чек?')).toHaveCount(1)
})

test('a task opens with its steps also where the list only counts them', async ({ page }) => {
  await page.route(/\/api\/tasks\?/, async (route) => {
    const answer = await route.fetch()
    const { items } = await answer.json()
    for (const task of items) delete task.checklist
    await route.fulfill({ response: answer, json: { items } })
  })
  await startPhone(page)
  await fromMenu(page, 'Задачі')
  await button(page, /^Замовити коробки й пакувальну плівку/).click()
  const tick = page.getByRole('checkbox', { name: 'Плівка, 4 рулони' })
  await tick.click()
  await expect(tick).not.toBeChecked()
  await expect(page.getByText('☑ 1/2')).toBeAttached()
})

test('a task about an order opens it, and is still there to be ticked off', async ({ page }) => {
  const me = await startPhone(page)
  const { items } = await me.read('/api/orders/list?marketplace=prom&page_size=1')
  const [{ id, order_id }] = items
  const about = { linked_type: 'order', linked_id: order_id, linked_label: `#${order_id}` }
  await page.request.post('/api/tasks', { headers: me.headers, data: { title: 'Створити ТТН', ...about } })
  await fromMenu(page, 'Задачі')
  await button(page, /^Створити ТТН/).click()
  await button(sheet(page, 'Задача'), `Замовлення #${order_id}`).click()
  await expect(sheet(page, `Замовлення №${id}`)).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(sheet(page, `Замовлення №${id}`)).toBeHidden()
  await expect(sheet(page, 'Задача')).toBeVisible()
})

test("a task's tick goes back when it is refused, and what a colleague has renamed stays so", async ({ page }) => {
  const me = await startPhone(page)
  await fromMenu(page, 'Задачі')
  await button(page, '+ Нова задача').click()
  await page.getByPlaceholder('Що зробити').fill('Замовити коробки')
  await button(page, 'Створити').click()
  await button(page, 'Замовити коробки').click()
  const answer = await holdAnswers(page, '**/checklist/add')
  await page.getByPlaceholder('Додати пункт…').fill('Малі')
  await page.keyboard.press('Enter')
  // Whoever types a list does not wait for the network.
  await page.keyboard.type('Великі')
  answer()
  await expect(page.getByPlaceholder('Додати пункт…')).toHaveValue('Великі')
  const tick = page.getByRole('checkbox', { name: 'Малі' })
  await page.route('**/checklist/toggle', (route) => route.fulfill({ status: 500, body: '' }), { times: 1 })
  await tick.click()
  await expect(sheet(page, 'Задача').getByRole('alert')).toBeVisible()
  await expect(tick).not.toBeChecked()
  await tick.click()
  await expect(page.getByText('☑ 1/1')).toBeAttached()

  const { items } = await me.read('/api/tasks')
  const { id } = items.find(({ title }: { title: string }) => title === 'Замовити коробки')
  await page.request.patch(`/api/tasks/${id}`, { ...me, data: { title: 'Замовити пакети' } })
  await tick.click()
  await expect(tick).not.toBeChecked()
  await page.getByPlaceholder('Опис (опц.)').fill('До пʼятниці')
  await button(page, 'Зберегти зміни').click()
  await expect(page.getByLabel('Назва задачі')).toHaveValue('Замовити пакети')
})

test("a buyer's notes and tags stay in his card, and what is typed next is added to them, also just before closing", async ({
  page,
}) => {
  const me = await startPhone(page)
  const [{ id, phone }] = (await me.read('/api/customers?limit=50')).items
  const stored = () => me.read(`/api/customers/${id}`)
  await fromMenu(page, 'Покупці')
  await sheet(page, 'Покупці').getByRole('button', { name: phone }).click()
  for (const tag of ['Турка', 'Опт']) {
    await page.getByPlaceholder('+ тег').fill(tag)
    await page.keyboard.press('Enter')
    await expect.poll(async () => (await stored()).tags).toContain(tag)
    await expect(page.getByText('зберігаю…')).toHaveCount(0)
  }
  expect((await stored()).tags).toEqual(expect.arrayContaining(['Турка', 'Опт']))
  const note = page.getByPlaceholder('Приватні нотатки про клієнта')
  await note.fill('Дзвонити')
  await expect.poll(async () => (await stored()).notes).toBe('Дзвонити')
  await expect(page.getByText('зберігаю…')).toHaveCount(0)
  await note.press('End')
  await page.keyboard.type(' після шостої')
  await page.keyboard.press('Escape')
  await expect.poll(async () => (await stored()).notes).toBe('Дзвонити після шостої')
})

test('a piece written off without an answer is gone once, and the row shows it', async ({ page }) => {
  const me = await startPhone(page)
  const { items } = await me.read('/api/master-stock?page_size=30&page=1&filter=all')
  const { sku, qty } = items.find((one: { qty: number }) => one.qty > 2)
  await goTo(page, 'Склад')
  const row = page.locator('.pw-goods').filter({ has: page.getByText(`Артикул ${sku}`, { exact: true }) })
  const sent = countRequests(page, /master-stock\/delta$/)
  await loseAnswer(page, '**/api/master-stock/delta', { times: 1 })
  await button(row, /^Списати/).evaluate((minus: HTMLElement) => {
    minus.click()
    minus.click()
  })
  await expect(page.getByText(/Дані оновлено/)).toBeVisible()
  await expect(row.locator('.pw-goods-qty b')).toHaveText(String(qty - 1))
  expect(sent).toHaveLength(1)
})

test('pieces that a finger has taken off by mistake come back at one press', async ({ page }) => {
  const me = await startPhone(page)
  const qty = async () => (await me.read('/api/master-stock?search=BZB-40')).items[0].qty
  const before = await qty()
  await goTo(page, 'Склад')
  await page.getByPlaceholder(/Пошук/).fill('BZB-40')
  await expect(page.locator('.pw-goods')).toHaveCount(1)
  for (const pieces of [1, 2]) {
    await expect(async () => {
      await button(page, /^Списати/).tap()
      await expect(page.getByText(`Списано ${pieces} шт`)).toBeVisible({ timeout: 1000 })
    }).toPass()
  }
  await expect.poll(qty).toBe(before - 2)
  await button(page, 'Скасувати').tap()
  await expect.poll(qty).toBe(before)
  await expect(page.locator('.pw-goods-qty b')).toHaveText(String(before))
})

test('a new product of goods in stock shows their count, and a sale names who still offers them', async ({ page }) => {
  const me = await startPhone(page)
  const { qty } = (await me.read('/api/master-stock?search=BZB-40')).items[0]
  await page.request.put('/api/product-dims', { ...me, data: { sku: 'BZB-40', ttn_name: 'refused' } })
  await fromMenu(page, 'Каталог і продаж')
  await button(page, '+ Новий товар').tap()
  await page.getByLabel('Залишок').fill('10')
  await page.getByLabel('Артикул').fill('bzb-40')
  await expect(page.getByLabel('Залишок')).toBeDisabled()
  await expect(page.getByLabel('Залишок')).toHaveValue(String(qty))
  await page.getByText('Товар з розмірами').tap()
  await page.getByPlaceholder('SKU').fill('BZB-40')
  await expect(page.getByPlaceholder('К-сть')).toHaveValue(String(qty))
  await page.keyboard.press('Escape')

  await button(page, 'Швидкий продаж').tap()
  const sale = sheet(page, 'Швидкий продаж')
  await sale.getByPlaceholder('Назва або артикул товару').fill('BZB-40')
  await sale.locator('.pw-options button').first().tap()
  await button(sale, 'Додати').tap()
  await button(sale, 'Продати').tap()
  await expect(page.getByText(/^Нової кількості ще не прийняли: .*Prom/)).toBeVisible()
})

test('a piece written off while the list is read anew keeps no other row old', async ({ page }) => {
  const me = await startPhone(page)
  const { items } = await me.read('/api/master-stock?page_size=30&page=1&filter=all')
  const [first, other] = items.filter(({ qty }: { qty: number }) => qty > 2)
  const rowOf = ({ sku }: { sku: string }) =>
    page.locator('.pw-goods').filter({ has: page.getByText(`Артикул ${sku}`, { exact: true }) })
  const shown = rowOf(other).locator('.pw-goods-qty b')
  await goTo(page, 'Склад')
  await expect(shown).toHaveText(String(other.qty))
  await goTo(page, 'Замовлення')
  await page.request.post('/api/master-stock/delta', { ...me, data: { sku: other.sku, delta: -2 } })
  const release = await holdAnswers(page, /master-stock\?/)
  await goTo(page, 'Склад')
  const counted = page.waitForResponse('**/api/master-stock/delta')
  await button(rowOf(first), /^Списати/).click()
  await counted
  release()
  await expect(shown).toHaveText(String(other.qty - 2))
  await expect(rowOf(first).locator('.pw-goods-qty b')).toHaveText(String(first.qty - 1))
})

test('a part of a delivery is received', async ({ page }) => {
  const me = await startPhone(page)
  const { name, qty_ordered, qty_received } = (await me.read('/api/incoming'))[0]
  await goTo(page, 'Склад')
  await button(page, 'Товар у дорозі').click()
  const delivery = page.getByRole('article', { name }).first()
  const receive = button(delivery, /^Оприбуткувати/)
  // "Гаразд" comes under a finger at the right end: a double tap there receives nothing yet.
  const { width = 0 } = (await receive.boundingBox()) ?? {}
  await receive.dblclick({ position: { x: width - 10, y: 10 } })
  // What is typed takes the place of the whole rest, which stands there.
  await delivery.getByLabel('Кількість').tap()
  await page.keyboard.type('1')
  await button(delivery, 'Гаразд').click()
  await expect(delivery).toContainText(`${qty_received + 1}/${qty_ordered}`)

  // The next one must not come up under the finger that is on its way to it.
  const next = sheet(page, 'Товар у дорозі').getByRole('article').nth(1)
  const place = await next.boundingBox()
  await receive.click()
  await button(delivery, 'Гаразд').click()
  await expect(button(delivery, 'Оприбутковано')).toBeDisabled()
  expect(await next.boundingBox()).toEqual(place)
  const counted = page.waitForResponse('**/api/incoming')
  await button(page, 'Закрити').click()
  await counted
  await button(page, 'Товар у дорозі').click()
  await expect(next).toBeVisible()
  await expect(delivery).toBeHidden()

  // Whoever goes on to another while the answer is on its way keeps what he types there.
  const [first, second] = await sheet(page, 'Товар у дорозі').getByRole('article').all()
  if (!first || !second) throw new Error('Too few deliveries')
  const release = await holdAnswers(page, '**/api/incoming/*/receive')
  await button(first, /^Оприбуткувати/).click()
  await button(first, 'Гаразд').click()
  await button(second, /^Оприбуткувати/).click()
  await second.getByLabel('Кількість').fill('2')
  release()
  await expect(button(first, 'Оприбутковано')).toBeVisible()
  await expect(second.getByLabel('Кількість')).toHaveValue('2')
})

test('goods that come late move no button of their sheet from under the finger', async ({ page }) => {
  await startPhone(page)
  const release = await holdAnswers(page, '**/api/manual/products**')
  await fromMenu(page, 'Каталог і продаж у точці')
  const sell = button(page, 'Швидкий продаж')
  await sell.click({ trial: true })
  const before = await sell.boundingBox()
  release()
  await expect(sheet(page, 'Каталог').locator('.ph-row').first()).toBeVisible()
  expect(await sell.boundingBox()).toEqual(before)
})

test('a sale with goods in it asks before it closes', async ({ page }) => {
  await startPhone(page)
  await fromMenu(page, 'Каталог і продаж')
  await button(page, 'Швидкий продаж').click()
  const sale = sheet(page, 'Швидкий продаж')
  const goods = sale.getByPlaceholder('Назва або артикул товару')
  await goods.tap()
  await sale.locator('.pw-options button').first().tap()
  // The wrong ones: another name takes their place.
  await goods.tap()
  await page.keyboard.type('а')
  await expect(goods).toHaveValue('а')
  await page.keyboard.press('Enter')
  await sale.locator('.pw-options button').last().tap()
  // Picked once more, they keep the price that was typed for them.
  await sale.getByPlaceholder('Ціна').fill('7')
  await goods.tap()
  await sale
    .locator('.pw-options')
    .getByText(await goods.inputValue(), { exact: true })
    .tap()
  await expect(sale.getByPlaceholder('Ціна')).toHaveValue('7')
  await button(sale, 'Додати').tap()
  page.removeAllListeners('dialog')
  page.once('dialog', (question) => question.dismiss())
  await button(sale, 'Закрити').click()
  await expect(sale).toContainText('Разом:')
  page.once('dialog', (question) => question.accept())
  await button(sale, 'Закрити').click()
  await expect(sale).toHaveCount(0)
})
