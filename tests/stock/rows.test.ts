import type { Page } from '@playwright/test'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { scanCode } from '../scanner'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'
import { button, dialog, findRow, fromMenu, openStock } from './stockPage'

test('a typed quantity is sent once, quick presses on minus count once, and both reach the ledger', async ({
  page,
}) => {
  await openStock(page)
  const writes: string[] = []
  page.on('request', (request) => /stock\/(set|delta)/.test(request.url()) && writes.push(request.url()))
  const row = await findRow(page, 'BZB-40')
  await row.qty.click()
  await page.keyboard.type('99')
  await page.keyboard.press('Escape')
  await expect(row.qty).toBeFocused()
  const old = await row.qty.innerText()
  const shown = await row.evaluateHandle((element) => {
    const texts = new Set<string | null | undefined>()
    const note = () => texts.add(element.querySelector('button.stock-qty')?.textContent)
    new MutationObserver(note).observe(element, { childList: true, characterData: true, subtree: true })
    return texts
  })
  // What follows from a quantity is read again for as long as it takes: the row goes on all the same.
  const release = await holdAnswers(page, '**/api/products/no-sku*')
  await row.qty.click()
  await page.keyboard.type('30')
  await page.keyboard.press('Enter')
  await expect(page.getByText(/BZB-40: → 30 шт \(пушнуто на [1-9]/)).toBeVisible()
  await button(row, 'Списати 1').evaluate((minus: HTMLElement) => [minus.click(), minus.click(), minus.click()])
  await expect(page.getByText('BZB-40: 30 → 29 шт')).toBeVisible()
  release()
  expect(writes).toHaveLength(2)
  expect(await shown.evaluate((texts) => [...texts])).not.toContain(old)

  await button(row, /Бізіборд/).click()
  await expect(row.locator('.stock-card').first()).toContainText('залишок 29')
  await row.getByText('Рух складу').first().click()
  await expect(row).toContainText('Ручна корекція')
})

test('a count of the whole shelf puts on sale only what is not sold yet', async ({ page }) => {
  const { headers } = await openStock(page)
  await page.request.post('/api/manual/products', { headers, data: { name_uk: 'Крем', sku: 'SHELF-1', qty: 110 } })
  const items = [{ sku: 'SHELF-1', qty: 40, price: 90 }]
  await page.request.post('/api/manual/orders', { headers, data: { shop_id: 0, items } })
  await page.reload()
  const row = await findRow(page, 'SHELF-1')
  await expect(row.qty).toHaveText('70')
  await row.qty.click()
  await expect(page.getByText('Ще 40 шт продано й чекають відправки: на полиці має бути 110.')).toBeVisible()
  const sent: string[] = []
  page.on('request', (request) => request.url().endsWith('/set') && sent.push(request.postData() ?? ''))
  await button(page, 'На всій полиці 110: у продажу 70').click()
  // Whoever has said so once counts on with the keys alone.
  await row.qty.click()
  await expect(row.getByLabel('Залишок, шт')).toHaveValue('110')
  await page.keyboard.type('108')
  await page.keyboard.press('Enter')
  await expect(row.qty).toHaveText('68')
  await row.qty.click()
  await page.keyboard.type('60')
  await button(page, 'Без проданих 60: у продажу 60').click()
  await expect(row.qty).toHaveText('60')

  // More than there were: the others are still to come, whatever lies there.
  await page.request.post('/api/manual/products', { headers, data: { name_uk: 'Тонік', sku: 'SHELF-2', qty: 2 } })
  const ordered = [{ sku: 'SHELF-2', qty: 5, price: 90 }]
  await page.request.post('/api/manual/orders', { headers, data: { shop_id: 0, items: ordered } })
  await page.reload()
  const owing = await findRow(page, 'SHELF-2')
  await owing.qty.click()
  await expect(page.getByText('Ще 5 шт продано й чекають відправки: на полиці має бути 2.')).toBeVisible()
  await button(page, 'На всій полиці 2: у продажу 0').click()
  await expect(owing.qty).toHaveText('-3')
  expect(sent.map((body) => JSON.parse(body).qty)).toEqual([68, 60])

  // Sold before anybody has counted them, they lie there too.
  const buffer = Buffer.from('Артикул;Назва;Ціна\nSHELF-3;Олія;90')
  const file = { name: 'goods.csv', mimeType: 'text/csv', buffer }
  await page.request.post('/api/manual/import-file', { headers, multipart: { file } })
  const wanted = [{ sku: 'SHELF-3', qty: 3, price: 90 }]
  await page.request.post('/api/manual/orders', { headers, data: { shop_id: 0, items: wanted } })
  await page.reload()
  const uncounted = await findRow(page, 'SHELF-3')
  await uncounted.locator('.stock-qty').click()
  await page.keyboard.type('10')
  await expect(button(page, 'На всій полиці 10: у продажу 7 (Enter)')).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(uncounted.qty).toHaveText('7')
})

test('a shelf that is counted while orders come in has no sold piece on sale', async ({ page }) => {
  const { headers } = await openStock(page)
  const order = (sku: string, qty: number) =>
    page.request.post('/api/manual/orders', { headers, data: { shop_id: 0, items: [{ sku, qty, price: 90 }] } })
  for (const [sku, qty] of Object.entries({ 'COUNTED-1': 30, 'COUNTED-2': 22 }))
    await page.request.post('/api/manual/products', { headers, data: { name_uk: 'Крем', sku, qty } })
  await order('COUNTED-1', 5)
  await page.reload()
  const whole = await findRow(page, 'COUNTED-1')
  await expect(whole.qty).toHaveText('25')
  await whole.qty.click()
  await order('COUNTED-1', 3)
  await page.keyboard.type('29')
  await button(page, 'На всій полиці 29: у продажу 24').click()
  await expect(whole.qty).toHaveText('21')

  const free = await findRow(page, 'COUNTED-2')
  await expect(free.qty).toHaveText('22')
  await order('COUNTED-2', 3)
  await free.qty.click()
  await page.keyboard.type('21\n')
  const question = page.getByRole('dialog', { name: 'Залишок тим часом змінився' })
  await question.getByText('На всій полиці 21: у продажу 18').click()
  await button(question, 'Зберегти').click()
  await expect(free.qty).toHaveText('18')
})

test('a set that is written off asks first, and names what goes with it', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'NABIR-CHAI')
  const qty = row.locator('.stock-qty')
  const before = Number(await qty.textContent())
  await expect(row.getByText('комплект', { exact: true })).toBeVisible()
  await expect(qty).toBeDisabled()
  await button(row, 'Списати 1').click()
  await expect(page.getByRole('dialog')).toContainText('Зі складу підуть: ')
  await button(page.getByRole('dialog'), 'Скасувати').click()
  await expect(qty).toHaveText(String(before))
  await button(row, 'Списати 1').click()
  await button(page.getByRole('dialog'), 'Списати').click()
  await expect(qty).toHaveText(String(before - 1))
})

test('the rows stand still while missing costs are entered in them', async ({ page }) => {
  let missing = 10
  await page.route('**/api/master-stock?*', async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, counts: { ...answer.counts, all: 12, no_cost_any: missing } } })
  })
  await openStock(page)
  const next = page.locator('.stock-row').nth(1)
  await expect(page.getByText('У 10 товарів не вказана собівартість')).toBeVisible()
  const before = await next.boundingBox()
  missing = 9
  await button(page.locator('.stock-row').first(), 'Списати 1').click()
  await expect(page.getByText('У 9 товарів не вказана собівартість')).toBeVisible()
  expect(await next.boundingBox()).toEqual(before)
})

test('goods that no longer run low keep their place in that list, and a slip can be mended there', async ({ page }) => {
  await openStock(page)
  await button(page, /^Закінчується/).click()
  const rows = page.locator('.stock-table > ul[aria-busy="false"] > li')
  await expect(rows.first()).toContainText('закінчується')
  const next = await rows.nth(1).locator('.stock-sku').innerText()
  const qty = rows.first().getByTitle('Змінити залишок', { exact: true })
  let answer = () => {}
  const isAnswered = new Promise<void>((done) => (answer = done))
  await page.route('**/api/master-stock?*', (route) => isAnswered.then(() => route.continue()))
  await qty.click()
  await page.keyboard.type('500\n')
  await qty.click()
  await page.keyboard.type('2')
  answer()
  await expect(rows.first()).toHaveAttribute('data-left')
  await expect(rows.nth(1)).toContainText(next)
  await page.keyboard.press('Enter')
  await expect(page.getByText('→ 2 шт')).toBeVisible()
  await expect(qty).toHaveText('2')
})

test('a code scanned into a quantity goes to the search, and the quantity is saved as it was typed', async ({
  page,
}) => {
  await openStock(page)
  // It is heard once the page has settled.
  await expect(async () => {
    await (await findRow(page, 'BZB-40')).qty.click()
    await page.keyboard.type('15')
    await scanCode(page, 'VSH-M')
    await expect(page.getByPlaceholder('Пошук: артикул або назва')).toHaveValue('VSH-M', { timeout: 1_000 })
  }).toPass()
  await expect((await findRow(page, 'BZB-40')).qty).toHaveText('15')
})

test('a batch whose answer is lost shows in the history before it can be sent again', async ({ page }) => {
  const me = await openStock(page)
  // More than its batches hold.
  await page.request.post('/api/master-stock/set', { ...me, data: { sku: 'BZB-40', qty: 90 } })
  await page.reload()
  const row = await findRow(page, 'BZB-40')
  const before = Number(await row.qty.textContent())
  await loseAnswer(page, '**/api/master-stock/batch')
  await button(row, 'Прихід нової партії').click()
  await dialog(page).getByLabel('Кількість', { exact: true }).fill('17')
  await dialog(page).getByLabel('Собівартість за шт').fill('12,5')
  await button(dialog(page), 'Розподілити').click()
  await button(dialog(page), 'Додати партію').click()
  await expect(dialog(page).getByRole('alert')).toContainText('Розподіл ще не записано')
  await button(dialog(page), 'Скасувати').click()
  await button(dialog(page), 'Додати партію').click()
  await expect(dialog(page).getByRole('alert')).toContainText('Дані оновлено')
  await expect(dialog(page)).toContainText('17/17 шт · 12,50 ₴/шт')
  await expect(dialog(page)).toContainText(`${before + 17} шт зараз`)
})

test('pieces that are spread over batches while one of them is sold can be spread all the same', async ({ page }) => {
  const { headers } = await openStock(page)
  const ofGoods = (data: object) => ({ headers, data: { sku: 'BZB-40', ...data } })
  await page.request.post('/api/master-stock/set', ofGoods({ qty: 90 }))
  await page.reload()
  await button(await findRow(page, 'BZB-40'), 'Прихід нової партії').click()
  await button(dialog(page), 'Розподілити').click()
  await dialog(page).getByLabel('Ціна в партії').fill('100')
  await page.request.post('/api/master-stock/delta', ofGoods({ delta: -1 }))
  await button(dialog(page), 'Створити партії').click()
  await expect(dialog(page).getByRole('alert')).toHaveText('Сума по рядках 90 ≠ залишок на складі 89')
  await dialog(page).getByLabel('Кількість у партії').fill('89')
  await button(dialog(page), 'Створити партії').click()
  await expect(dialog(page)).toContainText('89/89 шт · 100,00 ₴/шт')
})

test('cards that refuse a quantity are named, and reconciling brings them into line', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'BZB-40')
  const describe = async (text: string) => {
    await row.getByLabel('Опис посилки в ТТН').fill(text)
    await button(row, 'Зберегти').click()
    await expect(row).toContainText('Збережено')
  }
  await button(row, /Бізіборд/).click()
  await button(row, 'Посилка для ТТН').click()
  await describe('refused')
  await row.qty.click()
  await page.keyboard.type('41\n')
  await expect(page.getByText(/пушнуто на 0 listings\)\. .+/)).toBeVisible()
  await describe('Бізіборд')
  await fromMenu(page, 'Перевірити синхронізацію')
  await expect(dialog(page)).toContainText('→ 41')
  await button(dialog(page), 'Виправити всі').click()
  await expect(dialog(page)).toContainText('Залишки синхронні')
  await expect(row.locator('.stock-card').first()).toContainText('залишок 41')
})

test('one price goes to all cards, and a card with another article is linked to the row', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'BZB-40')
  await row.getByTitle('Ціна на всіх майданчиках').click()
  const price = dialog(page).getByLabel('Нова ціна, грн')
  await expect(price).toBeFocused()
  // One card's price is not meant for the others.
  await expect(price).toHaveValue('')
  await expect(button(dialog(page), 'Змінити на всіх')).toBeDisabled()
  await page.keyboard.type('120\n')
  await expect(dialog(page).getByText(/^Продавати за 120\s₴, нижче собівартості 5\d\d/)).toBeVisible()
  await page.keyboard.press('Escape')
  await price.fill('777')
  await price.press('Enter')
  await expect(dialog(page)).toContainText('Змінено на всіх вибраних картках')
  await page.keyboard.press('Escape')
  await expect(row.getByTitle('Ціна на всіх майданчиках')).toHaveText('777 грн')

  await button(row, /Бізіборд/).click()
  await button(row, 'Привʼязати картку').click()
  await dialog(page).getByRole('searchbox').fill('FL-1000')
  await dialog(page).getByText('арт. FL-1000').first().click()
  await button(dialog(page), 'Привʼязати 1').click()
  await expect(row).toContainText('артикул на майданчику FL-1000')
})

test('the assistant opens a card with its description already being written', async ({ page }) => {
  const { headers } = await openStock(page)
  const { items } = await (await page.request.get('/api/master-stock?search=BZB-40', { headers })).json()
  const detail = items[0].variations.find(({ marketplace }: { marketplace: string }) => marketplace === 'prom')
  await page.evaluate(({ shop_id, product_id }) => {
    dispatchEvent(new CustomEvent('kordyx:open-product-content', { detail: { shop_id, product_id } }))
  }, detail)
  await expect(dialog(page).getByLabel(/^Назва ·/)).toHaveValue(/Бізіборд/)
  await button(dialog(page), 'Зберегти на Prom').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a packer sees no cost, and is offered no change of price or quantity, nor a file', async ({ page }) => {
  await openStock(page, 'packer')
  await fromMenu(page, 'Оборотна відомість (залишки й рух)')
  await expect(dialog(page).getByText('Продано').first()).toBeVisible()
  await expect(button(dialog(page), 'Excel')).toHaveCount(0)
  await page.keyboard.press('Escape')
  await fromMenu(page, 'Комплекти')
  await expect(dialog(page).getByText('можна зібрати').first()).toBeVisible()
  await expect(button(dialog(page), /комплект|складові/)).toHaveCount(0)
  await page.keyboard.press('Escape')
  const row = await findRow(page, 'BZB-40')
  await expect(row).not.toContainText(/собів/i)
  await expect(button(row, 'Списати 1')).toBeDisabled()
  await expect(button(row, /грн/)).toBeDisabled()
  await button(page.locator('.stock-head'), /^В дорозі/).click()
  await expect(button(dialog(page), 'Оприбуткувати').first()).toBeDisabled()
  await expect(button(dialog(page), 'Додати в дорогу')).toHaveCount(0)
})

test('a refused change does not look made', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'BZB-40')
  const before = await row.qty.textContent()
  // The right has been taken away since the page was opened.
  const detail = 'Немає права: змінювати залишки'
  await page.route('**/api/master-stock/delta', (route) => route.fulfill({ status: 403, json: { detail } }))
  await button(row, 'Списати 1').click()
  await expect(page.getByText('Немає права').first()).toBeVisible()
  await expect(row.qty).toHaveText(before ?? '')
})

test('a dialog that opens in the middle of typing sends no half of a quantity', async ({ page }) => {
  await openStock(page)
  const sent: number[] = []
  page.on('request', (request) => request.url().endsWith('/set') && sent.push(request.postDataJSON().qty))
  const row = await findRow(page, 'BZB-40')
  await row.qty.click()
  await page.keyboard.type('1')
  await page.evaluate(() => dispatchEvent(new CustomEvent('kordyx:stock-reconcile')))
  await expect(dialog(page)).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(row.getByLabel('Залишок, шт')).toBeFocused()
  await page.keyboard.type('2\n')
  await expect(page.getByText('BZB-40: → 12 шт')).toBeVisible()
  expect(sent).toEqual([12])
})

/** The cards of whatever gets a quantity differ; that is said once the returned function is called. */
async function refuseLate(page: Page) {
  let refuse = () => {}
  const isRefused = new Promise<void>((done) => (refuse = done))
  await page.route('**/api/master-stock/set', async (route) => {
    await isRefused
    await route.fulfill({ status: 409, json: { detail: { code: 'cards_differ', cards: [] } } })
  })
  return refuse
}

test('two quantities whose cards differ are asked about one after the other', async ({ page }) => {
  await openStock(page)
  const refuse = await refuseLate(page)
  for (const row of [0, 1]) {
    await page.getByTitle('Змінити залишок', { exact: true }).nth(row).click()
    await page.keyboard.type('717\n')
  }
  refuse()
  const question = page.getByRole('dialog', { name: 'На картках різна кількість' })
  const first = await question.innerText()
  await button(question, 'Скасувати').click()
  await expect(question).not.toHaveText(first, { useInnerText: true })
  await expect(question.getByLabel('Поставити на всіх')).toHaveValue('717')
})

test('a quantity that is refused once the stock has been left is told all the same', async ({ page }) => {
  await openStock(page)
  const refuse = await refuseLate(page)
  const row = await findRow(page, 'BZB-40')
  await row.qty.click()
  await page.keyboard.type('71')
  await page.evaluate(() => {
    location.hash = '#orders'
  })
  await expect(page.locator('.stock-head')).toHaveCount(0)
  refuse()
  await expect(page.getByRole('alert')).toContainText('BZB-40: на картках різна кількість')
})

test('a failed read is no empty stock, and of the notices above it the gravest shows', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/me/setup-status', async (route) => {
    const { hints } = await (await route.fetch()).json()
    await route.fulfill({ json: { hints: hints.toReversed() } })
  })
  await page.route('**/api/master-stock?*', (route) => route.fulfill({ status: 500, json: { detail: 'Збій' } }), {
    times: 1,
  })
  await page.goto('/#stock')
  await expect(page.getByText('Не вдалося завантажити')).toBeVisible()
  await expect(page.getByText('Склад порожній')).toHaveCount(0)
  await expect(page.locator('.stock-attention li')).toContainText('продано більше, ніж є')
  await button(page, 'Спробувати ще раз').click()
  await expect(page.locator('.stock-row')).toHaveCount(100)
})

test('the goods of the list before a search cannot be ticked as its finds', async ({ page }) => {
  await openStock(page)
  const all = page.getByRole('checkbox', { name: 'Вибрати всі на сторінці' })
  let answer = () => {}
  const isAwaited = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/master-stock?*', (route) => isAwaited.then(() => route.continue()))
  await page.getByPlaceholder('Пошук: артикул або назва').fill('PLD-150')
  await expect(all).toBeDisabled()
  answer()
  await expect(all).toBeEnabled()
})

test('the line of an order leads to its row', async ({ page }) => {
  const me = await signIn(page)
  const order = await readOrder(page, me, (await findOrder(page, me, 'marketplace=prom', () => true)).id)
  const sku = order.items[0]?.sku ?? ''
  await openOrder(page, order)
  await panel(page).getByTitle('Перейти до товару на складі').first().click()
  await expect(page.getByPlaceholder('Пошук: артикул або назва')).toHaveValue(sku)
  await expect(page.locator('.stock-row').first()).toContainText(sku)
})

test('of goods that a price list counts too, the seller types his own', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'OPT-1004')
  await expect(row.qty).toHaveText(/своїх 0$/)
  const listed = Number.parseInt(await row.qty.innerText(), 10)
  await row.qty.click()
  await row.getByLabel('Своїх, шт').fill('4')
  await page.keyboard.press('Enter')
  await expect(row.qty).toHaveText(`${listed + 4}своїх 4`)
  await button(row, 'Списати 1').click()
  await expect(row.qty).toHaveText(`${listed + 3}своїх 3`)
})
