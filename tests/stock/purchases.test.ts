import QRCode from 'qrcode'
import { scanCode } from '../scanner'
import { expect, holdAnswers, test } from '../service'
import { button, chooseTable, dialog, findRow, fromMenu, openStock } from './stockPage'

test('a receipt outlasts a look at another tab, and becomes goods and a debt that a payment lowers', async ({
  page,
}) => {
  const { headers } = await openStock(page)
  await page.request.post('/api/scan/link', { headers, data: { code: '4820000000017', sku: 'BZB-40' } })
  const row = await findRow(page, 'BZB-40')
  const before = Number(await row.qty.textContent())
  const book = dialog(page)
  await fromMenu(page, 'Прихід від постачальника')
  await book.getByLabel('Постачальник', { exact: true }).fill('Іграшки-опт')
  await book.getByLabel('Артикул').focus()
  const answer = await holdAnswers(page, '**/api/scan/resolve*')
  await scanCode(page, '4820000000017')
  // The usual price comes when the cursor is there already, and gives way to this one.
  await book.getByLabel('Ціна за шт').click()
  answer()
  await expect(book.getByLabel('Артикул')).toHaveValue('BZB-40')
  await expect(book.getByLabel('Ціна за шт')).toHaveValue(/^\d+,\d\d$/)
  // At the pace of a hand.
  await page.keyboard.type('100,5\n', { delay: 60 })
  await expect(book.getByLabel('Артикул').nth(1)).toBeFocused()
  await button(book, 'Прибрати рядок').nth(1).click()
  await button(book, 'Провести накладну').click()
  await expect(book.getByRole('alert')).toHaveText('Кількість для BZB-40 — ціле число більше 0')
  await book.getByLabel('К-сть').fill('4')
  await button(book, 'Накладні').click()
  await button(book, 'Новий прихід').click()
  // Whoever sees an empty form and no word above it enters the goods a second time.
  await page.setViewportSize({ width: 1280, height: 420 })
  await button(book, 'Провести накладну').click()
  await expect(book.getByText('Борг перед «Іграшки-опт»: 402 грн')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 1280, height: 720 })
  await expect(row.qty).toHaveText(String(before + 4))

  await button(book, 'Постачальники й борги').click()
  await button(book, /Іграшки-опт/).click()
  await book.getByLabel('Сума, грн').fill('500')
  // The day and a comment are still to come.
  await page.keyboard.press('Enter')
  // Whoever could change it meanwhile, or leave it and come back, would pay it twice.
  await page.route('**/suppliers/*/payments', async (route) => {
    await expect(book.locator('.lg-body')).toHaveAttribute('inert')
    await route.continue()
  })
  await button(book, 'Записати оплату').click()
  await expect(book).toContainText('Переплата98 грн')
})

test('a payment that a colleague has just booked is shown before another one can be', async ({ page }) => {
  const { headers } = await openStock(page)
  const book = dialog(page)
  // A supplier's card does not repeat his number.
  await page.route('**/accounting/suppliers/*', async (route) => {
    const { id, ...card } = await (await route.fetch()).json()
    await route.fulfill({ json: card })
  })
  await fromMenu(page, 'Прихід від постачальника')
  await button(book, 'Постачальники й борги').click()
  await button(book, /Текстиль-Центр/).click()
  await book.getByLabel('Сума, грн').fill('70')
  await book.getByLabel('Дата оплати').fill('2999-01-10')
  await button(book, 'Записати оплату').click()
  await expect(book.getByRole('alert')).toHaveText('Дата не може бути пізнішою за сьогоднішню')
  await book.getByLabel('Дата оплати').fill('2026-01-10')
  const { items } = await (await page.request.get('/api/accounting/suppliers', { headers })).json()
  const { id } = items.find(({ name }: { name: string }) => name.includes('Текстиль-Центр'))
  const data = { amount: 70, paid_at: '2026-01-10', note: 'Колега' }
  await page.request.post(`/api/accounting/suppliers/${id}/payments`, { headers, data })
  await button(book, 'Записати оплату').click()
  await expect(book.getByRole('alert')).toContainText('Оплачено: було')
  await expect(book).toContainText('Колега')
  await button(book, 'Записати оплату').click()
  await expect(book.getByLabel('Сума, грн')).toHaveValue('')
  // The next one is often of the same day.
  await expect(book.getByLabel('Дата оплати')).toHaveValue('2026-01-10')
})

test('goods of a receipt that was begun for one supplier are not booked to another', async ({ page }) => {
  await openStock(page)
  const book = dialog(page)
  await fromMenu(page, 'Прихід від постачальника')
  await book.getByLabel('Постачальник', { exact: true }).fill('Іграшки-опт')
  await book.getByLabel('Артикул').focus()
  await scanCode(page, 'BZB-40')
  await page.keyboard.type('4')
  // The next goods come while the cursor is still in the quantity.
  await scanCode(page, 'PB-20000')
  await expect(book.getByLabel('К-сть').first()).toHaveValue('4')
  await expect(book.getByLabel('Артикул').last()).toHaveValue('PB-20000')
  await expect(book.getByLabel('К-сть').last()).toBeFocused()
  await button(book, 'Постачальники й борги').click()
  await button(book, /Текстиль-Центр/).click()
  const newReceipt = book.getByRole('button', { name: 'Прихід', exact: true })
  page.once('dialog', (question) => question.dismiss())
  await newReceipt.click()
  await expect(newReceipt).toBeVisible()
  page.once('dialog', (question) => question.accept())
  await newReceipt.click()
  await expect(book.getByLabel('Постачальник', { exact: true })).toHaveValue('ТОВ «Текстиль-Центр»')
  await expect(book.getByLabel('Артикул')).toHaveValue('')
  // Nothing is typed that could be lost.
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('unknown codes scanned one after the other are each linked and counted, and goods in transit are received', async ({
  page,
}) => {
  const { headers } = await openStock(page)
  await page.request.patch('/api/master-stock/PB-20000/expiry', { headers, data: { track_expiry: true } })
  const row = await findRow(page, 'PB-20000')
  const before = Number(await row.qty.textContent())
  // Its label, scanned with the Ukrainian keyboard on, takes the place of what was searched before.
  const search = page.getByPlaceholder('Пошук: артикул або назва')
  await search.focus()
  await scanCode(page, 'ЗИ-20000')
  await expect(search).toHaveValue('PB-20000')
  await button(page, 'Прийняти товар').click()
  const release = await holdAnswers(page, '**/api/scan/resolve*')
  const codes = ['4829999999999', '4829999999982']
  for (const code of [...codes, '4829999999982']) {
    await dialog(page).getByLabel('Код товару').fill(code)
    await page.keyboard.press('Enter')
  }
  // What is still looked up would go with the dialog.
  page.once('dialog', (question) => question.dismiss())
  await page.keyboard.press('Escape')
  release()
  // Their answers may come in either order.
  const asked = await dialog(page).getByRole('heading', { name: 'Привʼязати код' }).textContent()
  for (const code of asked?.includes('4829999999999') ? codes : codes.toReversed()) {
    await expect(dialog(page).getByRole('heading', { name: code })).toBeVisible()
    await dialog(page).getByRole('searchbox').fill('PB-20000')
    await button(dialog(page), /PB-20000/)
      .first()
      .click()
  }
  // Whoever has just typed a cost scans on.
  const cost = dialog(page).getByLabel('Собівартість, грн')
  await cost.fill('120')
  await page.context().setOffline(true)
  await scanCode(page, '4829999999999')
  await expect(dialog(page)).toContainText('Немає звʼязку')
  await page.context().setOffline(false)
  await expect(cost).toHaveValue('120')
  await button(dialog(page), 'Прийняти 4 шт').click()
  await expect(row.qty).toHaveText(String(before + 4))
  // The scanner has no field for the date.
  await expect(page.getByText('Вкажіть термін придатності')).toBeVisible()

  await button(row, 'В дорозі').click()
  const delivery = dialog(page).getByRole('listitem').filter({ hasText: 'PB-20000' })
  // A part of it came yesterday.
  for (const [come, qty] of [
    ['12', before + 16],
    ['48', before + 64],
  ] as const) {
    await button(delivery, 'Оприбуткувати').click()
    await delivery.getByLabel('Скільки прийшло, шт').fill(come)
    await button(delivery, 'На склад').click()
    await expect(row.qty).toHaveText(String(qty))
  }
  // Its line stays, and none that has not come moves up under the next press.
  await expect(button(delivery, 'Оприбутковано')).toBeDisabled()
  const other = dialog(page).getByRole('listitem').filter({ hasNotText: 'PB-20000' }).first()
  const left = other.locator('.stk-count')
  const ordered = Number(await left.textContent())
  await button(other, 'Прибрати 1 шт з дороги').click()
  await expect(left).toHaveText(String(ordered - 1))
  await expect(button(delivery, 'Оприбутковано')).toBeVisible()
})

test('whoever looks at the goods scans on past a code that nobody knows, and a wrongly linked one is put right', async ({
  page,
}) => {
  const { headers } = await openStock(page)
  const data = { sku: 'CHL-15', name: 'Чохол', qty: 2 }
  await page.request.post('/api/incoming', { headers, data })
  await page.reload()
  const row = await findRow(page, 'CHL-15')
  const before = Number(await row.qty.textContent())
  await button(page, 'Прийняти товар').click()
  const unknown = '4829999000017'
  for (const code of ['CHL-15', unknown, 'CHL-16-BLK', unknown, unknown, 'CHL-16-BLK']) await scanCode(page, code)
  const box = dialog(page).getByRole('heading', { name: `Привʼязати код ${unknown}` })
  await expect(box).toBeVisible()
  await expect(dialog(page)).toContainText('всього 3 шт')
  await dialog(page).getByRole('searchbox').fill('CHL-16-BLK')
  await button(dialog(page).locator('.scan-found'), /CHL-16-BLK/).click()
  await expect(dialog(page)).toContainText('Позицій: 2 · всього 6 шт')

  const line = (sku: string) => dialog(page).getByRole('listitem').filter({ hasText: sku })
  await button(line('CHL-16-BLK'), 'не той товар?').click()
  await expect(box).toBeVisible()
  await dialog(page).getByRole('searchbox').fill('CHL-15')
  await button(dialog(page).locator('.scan-found'), /CHL-15/).click()
  const pieces = (sku: string) => line(sku).getByLabel('Кількість')
  await expect(pieces('CHL-16-BLK')).toHaveValue('2')
  await expect(pieces('CHL-15')).toHaveValue('4')
  await scanCode(page, unknown)
  await expect(pieces('CHL-15')).toHaveValue('5')
  // A whole box is typed, and a code that is scanned right after that is no part of the count.
  await pieces('CHL-15').fill('40')
  await scanCode(page, unknown)
  await expect(pieces('CHL-15')).toHaveValue('41')

  // More have come than were announced: somebody has to say that these are among them.
  const isThem = dialog(page).getByRole('checkbox', { name: /ще 2 шт рахується в дорозі/ })
  await expect(isThem).not.toBeChecked()
  await pieces('CHL-15').fill('2')
  await expect(isThem).toBeChecked()
  await button(dialog(page), 'Прийняти 4 шт').click()
  await expect(row.qty).toHaveText(String(before + 2))
  await expect(row.getByTitle(/шт в дорозі/)).toHaveCount(0)
})

test('of the same goods from two suppliers, those come in that are chosen, at their own price', async ({ page }) => {
  const { headers } = await openStock(page)
  const sku = 'TWICE-1'
  await page.request.post('/api/manual/products', { headers, data: { name_uk: 'Глек', sku, qty: 0, cost_price: 60 } })
  for (const [supplier_name, unit_cost] of Object.entries({ 'Світло-Опт': 50, Дім: 80 }))
    await page.request.post('/api/incoming', { headers, data: { sku, qty: 2, unit_cost, supplier_name } })
  await page.reload()
  const row = await findRow(page, sku)
  await button(page, 'Прийняти товар').click()
  for (const _piece of [1, 2]) await scanCode(page, sku)
  await expect(dialog(page).getByLabel('Собівартість, грн')).toHaveValue('')
  const orders = dialog(page).getByRole('checkbox', { name: /ще 2 шт рахується в дорозі/ })
  await expect(orders).toHaveCount(2)
  for (const order of await orders.all()) await expect(order).not.toBeChecked()
  await dialog(page)
    .getByRole('checkbox', { name: /Світло-Опт · 50 ₴/ })
    .check()
  await button(dialog(page), 'Прийняти 2 шт').click()
  await expect(row.qty).toHaveText('2')
  const left = await (await page.request.get('/api/incoming', { headers })).json()
  expect(left.filter((one: { sku: string }) => one.sku === sku)).toMatchObject([{ supplier_name: 'Дім' }])
  const batches = await (await page.request.get(`/api/batches?sku=${sku}`, { headers })).json()
  expect(batches).toMatchObject([{ unit_cost: 50 }])
})

test('announced goods cost what they were ordered for, whoever takes them in', async ({ page }) => {
  const permissions = { sections: ['orders', 'stock'], actions: ['stock_edit'], hidden_fields: ['cogs'] }
  await page.route('**/api/auth/me', async (route) => {
    const answer = await route.fetch()
    await route.fulfill({ response: answer, json: { ...(await answer.json()), is_sub: true, permissions } })
  })
  const { headers } = await openStock(page)
  for (const [sku, qty] of Object.entries({ 'ORDERED-1': 3, 'ORDERED-2': 2 })) {
    await page.request.post('/api/manual/products', { headers, data: { name_uk: 'Ваза', sku, qty: 0, cost_price: 50 } })
    await page.request.post('/api/incoming', { headers, data: { sku, qty, unit_cost: 80 } })
  }
  await page.reload()
  const row = await findRow(page, 'ORDERED-1')
  await button(page, 'Прийняти товар').click()
  for (const code of ['ORDERED-1', 'ORDERED-1', 'ORDERED-2']) await scanCode(page, code)
  const isThem = dialog(page).getByRole('checkbox', { name: /ще 3 шт рахується в дорозі/ })
  await isThem.check()
  await button(dialog(page), 'Прийняти 3 шт').click()
  await expect(row.qty).toHaveText('2')
  // More than were ordered: the others cost what such goods do.
  await button(row, 'Прихід нової партії (кількість + собівартість + дата)').click()
  await dialog(page).getByLabel('Кількість').fill('4')
  await dialog(page)
    .getByRole('checkbox', { name: /ще 1 шт рахується в дорозі/ })
    .check()
  await button(dialog(page), 'Додати партію').click()
  await expect(row.qty).toHaveText('6')
  // With a note, they come in by another way.
  const other = await findRow(page, 'ORDERED-2')
  await button(other, 'Прихід нової партії (кількість + собівартість + дата)').click()
  await dialog(page).getByLabel('Кількість').fill('2')
  await dialog(page).getByLabel('Нотатка').fill('Полиця 3')
  await button(dialog(page), 'Додати партію').click()
  await expect(other.qty).toHaveText('3')
  const batches = async (sku: string) => {
    const answer = await page.request.get(`/api/batches?sku=${sku}`, { headers })
    return (await answer.json()).map((one: { qty_total: number; unit_cost: number }) => [one.qty_total, one.unit_cost])
  }
  expect([await batches('ORDERED-1'), await batches('ORDERED-2')]).toEqual([
    [
      [1, 80],
      [3, 80],
      [2, 80],
    ],
    [
      [2, 80],
      [1, 50],
    ],
  ])
})

test('a name typed in place of a code finds its goods, and means none of them the next time', async ({ page }) => {
  await openStock(page)
  for (const sku of ['CHL-15', 'CHL-16-BLK']) {
    await button(page, 'Прийняти товар').click()
    await dialog(page).getByLabel('Код товару').fill('чохол')
    await page.keyboard.press('Enter')
    await button(dialog(page), new RegExp(sku)).click()
    await expect(dialog(page)).toContainText('всього 1 шт')
    page.once('dialog', (question) => question.accept())
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})

test('files bring goods, purchases and debts', async ({ page }) => {
  const { headers } = await openStock(page)
  await fromMenu(page, 'Імпорт товарів з файлу')
  await chooseTable(
    page,
    'Артикул;Назва;Кількість;Собівартість;Ціна\nNEW-1;Глечик;2;50;120\nNEW-1;Глечик;3;50;120\n;Без коду;1;1;1',
  )
  await expect(dialog(page)).toContainText('Пропущено без артикулу: 1')
  // Columns that were never previewed are not what is imported.
  await page.route('**/import-file', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await dialog(page).getByLabel('Кількість').selectOption('— немає —')
  await expect(dialog(page).getByRole('alert')).toHaveText('Помилка 500')
  await dialog(page).getByLabel('ФОП').selectOption('2')
  const asked = page.waitForRequest('**/import-file')
  await button(dialog(page), 'Імпортувати 1 товарів').click()
  expect((await asked).headers()).toMatchObject({ 'x-active-shop-id': '2' })
  await expect(dialog(page)).toContainText('Готово: нових товарів 1')
  await page.keyboard.press('Escape')
  const row = await findRow(page, 'NEW-1')
  await expect(row.qty).toHaveText('5')

  // A supplier's columns are chosen on the first morning alone.
  const table = 'Позначення;Опис;Залишок\nNEW-2;Глек;4'
  await fromMenu(page, 'Імпорт товарів з файлу')
  await chooseTable(page, table)
  await dialog(page).getByLabel('Артикул *').selectOption('Позначення')
  await dialog(page).getByLabel('Назва *').selectOption('Опис')
  await button(dialog(page), 'Імпортувати 1 товарів').click()
  await expect(dialog(page)).toContainText('Готово: нових товарів 1')
  await page.keyboard.press('Escape')
  await fromMenu(page, 'Імпорт товарів з файлу')
  await chooseTable(page, table)
  await expect(dialog(page)).toContainText('оновиться 1')
  await page.keyboard.press('Escape')

  await page.request.post('/api/incoming', { headers, data: { sku: 'NEW-1', qty: 10 } })
  await fromMenu(page, 'Імпорт закупок (CSV)')
  await expect(dialog(page)).toContainText('Завантажити шаблон')
  await chooseTable(page, 'sku,qty,unit_cost\nNEW-1,10,60\nNEW-1,багато,60')
  await expect(dialog(page)).toContainText('Готові: 1 · Помилки: 1')
  await button(dialog(page), 'Імпортувати 1').click()
  await expect(dialog(page)).toContainText('Створено 1 партій')
  // They were announced, and would come in once more.
  await expect(dialog(page).getByRole('checkbox', { name: /ще 10 шт рахується в дорозі/ })).toBeChecked()
  await button(dialog(page), 'Готово').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(row.qty).toHaveText('15')
  await expect(row.getByTitle(/шт в дорозі/)).toHaveCount(0)

  await fromMenu(page, 'Перенос з 1С / BAS')
  await expect(dialog(page)).toContainText('Дата сальдо')
  await chooseTable(page, 'Контрагент;Сальдо Дт;Сальдо Кт\nТОВ Глина;;900\nТОВ Піч;200;')
  await expect(dialog(page)).toContainText('ми винні 900 грн, передоплата 200 грн')
  await button(dialog(page), 'Перенести борги').click()
  await expect(dialog(page)).toContainText('Перенесено борги 2 постачальників')
})

test('a code shown to the camera adds its goods', async ({ page }) => {
  await openStock(page)
  await page.evaluate(
    async (src) => {
      const picture = Object.assign(new Image(), { src })
      await picture.decode()
      const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 320 })
      setInterval(() => canvas.getContext('2d')?.drawImage(picture, 0, 0), 100)
      navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
    },
    await QRCode.toDataURL('4820000000451', { width: 320 }),
  )
  await button(page, 'Прийняти товар').click()
  await button(dialog(page), 'Камера').click()
  await expect(dialog(page).getByRole('listitem')).toContainText('TK-450', { timeout: 15_000 })
})

test('a file says where its quantities do not reach', async ({ page }) => {
  const { headers } = await openStock(page)
  await page.request.post('/api/master-stock/sync-confirm', { headers, data: { enable: false } })
  await page.reload()
  const told = dialog(page).getByText('Залишки на Prom/Розетці не змінились')
  const files: [string, number][] = [
    // Sold at Prom, and from now on a product of his own too.
    ['Артикул;Назва;Кількість;Ціна\nF-0412;Форма;2;100', 1],
    ['Артикул;Назва;Кількість\nF-0412;Форма;1', 1],
    ['Артикул;Назва;Ціна\nF-0412;Форма;101', 0],
    ['Артикул;Назва;Кількість\nFL-1000;Ліхтарик;3', 0],
    ['Артикул;Назва;Кількість;Ціна\nDIM-KSH;Кошик;4;100', 0],
  ]
  for (const [text, notes] of files) {
    await fromMenu(page, 'Імпорт товарів з файлу')
    await chooseTable(page, text)
    await button(dialog(page), 'Імпортувати 1 товарів').click()
    await expect(dialog(page)).toContainText('Готово')
    await expect(told, text).toHaveCount(notes)
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})

test('a dollar batch with a date is added in a narrow window', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openStock(page)
  const row = await findRow(page, 'BZB-40')
  const before = Number(await row.qty.textContent())
  const panel = dialog(page)
  await button(row, 'Прихід нової партії').click()
  await panel.getByLabel('Кількість', { exact: true }).fill('8')
  await panel.getByLabel('Собівартість за шт').fill('10')
  await panel.getByText('USD', { exact: true }).first().click()
  await panel.getByText('Облік термінів придатності').click()
  await panel.getByLabel('Попереджати за').press('Enter')
  await expect(panel.locator('input[type="date"]')).toBeFocused()
  await panel.locator('input[type="date"]').fill('2035-03-01')
  await button(panel, 'Додати партію').click()
  await expect(row.qty).toHaveText(String(before + 8))
  await expect(row).toContainText('до 01.03.35')
  await button(row, 'Прихід нової партії').click()
  await expect(panel).toContainText('8/8 шт · 415,00 ₴/шт')
})
