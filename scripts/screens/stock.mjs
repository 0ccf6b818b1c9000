/**
 * Describes the states of the stock page: its table and filters, an unfolded row, and the dialogs
 * for batches, imports, scanning and supplier receipts. Small helpers do the moving: one opens an
 * item of the page's menu, one finds a row by its article, and the rest build on these two. Some
 * helpers act on the page at once, while others return a steps function for an entry, so the two
 * kinds are called differently. Most dialogs are reached as the last one on the page, which is the
 * one opened on top. Answers are altered by routes set before the request is made.
 */
const press = (place, name) => place.getByRole('button', { name }).first().click()
const dialog = (page) => page.getByRole('dialog').last()

/**
 * Needs at least one row in the table and waits for it, so it does not suit an empty stock. The
 * menu button is named either exactly 'Ще' or something that begins with 'Дії', and it is sought
 * in the head because the attention block has a button beginning with 'Ще' too.
 */
async function fromMenu(page, name) {
  await page.locator('.stock-row').first().waitFor()
  await press(page.locator('.stock-head'), /^(Ще$|Дії)/)
  await page.getByText(name, { exact: true }).click()
}
/**
 * Leaves the search filled in and returns a locator, not a fixed element: each later use looks the
 * row up again. The article is matched together with its caption, so a product that only mentions
 * the code in its name is not taken.
 */
async function findRow(page, sku) {
  await page.getByPlaceholder('Пошук: артикул або назва').fill(sku)
  const row = page
    .locator('.stock-table > ul:not([inert]) > li')
    .filter({ hasText: `Артикул ${sku}` })
    .first()
  await row.waitFor()
  return row
}
async function openRow(page, sku, tab = 'Посилка для ТТН') {
  const row = await findRow(page, sku)
  await row.locator('.stock-name > button').click()
  await row.getByText(tab).first().click()
  // Unfolding makes the row taller, so it is centred last, when the chosen tab is open.
  await row.evaluate((place) => place.scrollIntoView({ block: 'center' }))
  return row
}
/**
 * Returns the steps and does not run them, so it can stand directly in an entry; inside other
 * steps it needs a second call with the page.
 */
const pressInRow = (sku, name) => async (page) => press(await findRow(page, sku), name)
/**
 * Hands the file over from memory, so nothing is read from disk. The lines are joined by line
 * breaks, and the caller chooses the separator.
 */
const chooseTable = (page, lines) =>
  dialog(page)
    .locator('input[type="file"]')
    .setInputFiles({ name: 'table.csv', mimeType: 'text/csv', buffer: Buffer.from(lines.join('\n')) })
/**
 * The previews rely on varied lines: one table is split by semicolons with 210,50 as a price,
 * repeats GLK-1 and has a line with no article; the other is split by commas with 250.50, and its
 * last line has a quantity of -3, a word for the cost and the date 31.02.2026.
 */
const fromFile = (menu, lines) => async (page) => {
  await fromMenu(page, menu)
  await chooseTable(page, lines)
}
async function scan(page, codes) {
  const button = page.getByRole('button', { name: 'Прийняти товар' })
  // The button is used where the layout shows it; elsewhere the same action is in the menu.
  if (await button.isVisible()) await button.click()
  else await fromMenu(page, 'Прийняти товар')
  for (const code of codes) {
    await page.getByLabel('Код товару').fill(code)
    await page.keyboard.press('Enter')
    // Each code has to be answered before the next is typed. The message is expected to show a
    // count of 1 or a new code, so the list should name each code once.
    await page
      .locator('.scan-message')
      .filter({ hasText: /1 ·|Новий код/ })
      .waitFor()
  }
}
/**
 * Steps may be left out, and then the account alone makes the state, as with the packer.
 */
const screen = (key, steps, account = 'owner') => ({ key, address: '/#stock', account: `${account}@demo.test`, steps })
/**
 * Opens the receipts dialog on one of its tabs; `then` is optional and runs after the tab was
 * pressed.
 */
const book = (key, tab, then) =>
  screen(key, async (page) => {
    await fromMenu(page, 'Прихід від постачальника (накладна)')
    await press(dialog(page), tab)
    await then?.(page)
  })

export default [
  screen('stock'),
  screen('stock-rows', (page) =>
    page
      .locator('.stock-row')
      .nth(3)
      .evaluate((row) => row.scrollIntoView({ block: 'center' })),
  ),
  screen('stock-packer', undefined, 'packer'),
  screen('stock-empty', undefined, 'operator'),
  screen('stock-failed', async (page) => {
    await page.route('**/api/master-stock?*', (route) => route.fulfill({ status: 500, json: {} }))
    await page.reload()
  }),
  screen('stock-nothing-found', (page) => page.getByPlaceholder('Пошук: артикул або назва').fill('щось інше')),
  screen('stock-filters', (page) => press(page, 'Фільтри')),
  screen('stock-menu', (page) => press(page.locator('.stock-head'), /^(Ще$|Дії)/)),
  screen('stock-selection', async (page) => {
    // Counting starts from 0, so the second and third checkboxes are ticked and the first stays
    // free.
    for (const place of [1, 2]) await page.locator('.stock-row').getByRole('checkbox').nth(place).check()
  }),
  screen('stock-mode-choice', (page) =>
    press(page, /^Спільний склад:/).then(() => press(page.locator('.shared-stock-told'), 'Змінити')),
  ),
  screen('stock-ending-discounts', (page) =>
    press(page.locator('.stock-attention'), /^Ще/).then(() => press(page, /^показати/)),
  ),
  screen('stock-no-sku', (page) =>
    press(page.locator('.stock-attention'), /^Ще/).then(() =>
      page.locator('.stock-attention li').filter({ hasText: 'без артикулу' }).getByRole('button').first().click(),
    ),
  ),

  screen('stock-cards', (page) => openRow(page, 'TK-450')),
  screen('stock-sales', (page) => openRow(page, 'TK-450', 'Історія продажів')),
  screen('stock-moves', (page) => openRow(page, 'TK-450', 'Рух складу')),
  screen('stock-batches', pressInRow('MSK', 'Прихід нової партії')),
  screen('stock-batches-spread', async (page) => {
    // As before its first purchase was booked.
    await page.route('**/api/batches?*', (route) => route.fulfill({ json: [] }))
    // The route above has to be set first, so that the dialog finds no batches when it opens.
    await pressInRow('TK-450', 'Прихід нової партії')(page)
    await press(dialog(page), 'Розподілити')
    // Adds one more line to the split, so that it has several parts to show.
    await press(dialog(page), 'Ще рядок')
  }),
  screen('stock-price', pressInRow('TK-450', /\d грн$/)),
  screen('stock-barcode', pressInRow('TK-450', /Штрих-код|Друк штрих-коду/)),
  screen(
    'stock-conflict',
    async (page) => {
      const row = await findRow(page, 'TK-450')
      await row.getByTitle('Змінити залишок', { exact: true }).click()
      // The line break at the end is typed as Enter and confirms the number. Keys go to whatever
      // has the focus, so the click before must have opened the field.
      await page.keyboard.type('7\n')
      await dialog(page).waitFor()
    },
    'demo',
  ),
  screen('stock-content', async (page) => {
    // openRow returns the row, which keeps the press inside it even if other rows have the same
    // button.
    await press(await openRow(page, 'TK-450'), 'Змінити назву чи опис на Prom')
    await press(dialog(page), 'Написати опис ШІ')
  }),
  screen('stock-kasta-prices', async (page) => {
    const row = await openRow(page, 'VSH-M')
    await row.getByTitle('редагування 3 цін Kasta').first().click()
  }),
  screen('stock-link', async (page) => {
    await press(await openRow(page, 'TK-450'), 'Привʼязати картку')
    await dialog(page).getByRole('searchbox').fill('ліхтарик')
    // The article is sought in the dialog only, since the table behind it may show the same text.
    await dialog(page).getByText('арт. FL-1000').first().click()
  }),

  screen('stock-incoming', pressInRow('PB-20000', 'В дорозі')),
  screen('stock-intake', (page) => scan(page, ['TK-450', 'PLD-150', '4820000000451'])),
  screen('stock-unknown-code', async (page) => {
    // The known code goes first, so the list already holds a product when the unknown one brings
    // up the search.
    await scan(page, ['TK-450', '4829999999999'])
    await dialog(page).getByRole('searchbox').fill('плед')
  }),
  screen('stock-reconcile', (page) => fromMenu(page, 'Перевірити синхронізацію')),
  screen('stock-feed', (page) => fromMenu(page, 'Вигрузка товарів у XML (Kasta, сайт)')),
  screen('stock-products-file', (page) => fromMenu(page, 'Імпорт товарів з файлу (Excel / CSV)')),
  screen(
    'stock-products-preview',
    fromFile('Імпорт товарів з файлу (Excel / CSV)', [
      'Артикул;Назва;Кількість;Собівартість;Ціна',
      'TK-450;Термокухоль «Карпати» 450 мл;12;260;549',
      'GLK-1;Глечик керамічний 1 л, ручна робота;8;210,50;480',
      'GLK-1;Глечик керамічний 1 л, ручна робота;4;210,50;480',
      ';Миска без артикулу;3;90;190',
    ]),
  ),
  screen('stock-purchases-file', (page) => fromMenu(page, 'Імпорт закупок (CSV)')),
  screen(
    'stock-purchases-preview',
    fromFile('Імпорт закупок (CSV)', [
      'sku,qty,unit_cost,currency,purchased_at,delivery_cost,notes',
      'TK-450,50,250.50,UAH,2026-05-15,500,Постачальник X',
      'PLD-150,20,15.00,USD,2026-05-10,,З Китаю',
      'NEMAE,3,10,UAH,,,',
      'TK-450,-3,ціна,GBP,31.02.2026,,',
    ]),
  ),

  screen('stock-receipt', (page) => fromMenu(page, 'Прихід від постачальника (накладна)')),
  book('stock-receipts', 'Накладні'),
  book('stock-receipt-view', 'Накладні', (page) => press(dialog(page), /Текстиль-Центр/)),
  book('stock-suppliers', 'Постачальники й борги'),
  book('stock-supplier', 'Постачальники й борги', (page) => press(dialog(page), 'ми винні')),
  book('stock-turnover', 'Оборотна відомість'),
  book('stock-migration', 'Перенос з 1С / BAS', (page) =>
    chooseTable(page, ['Контрагент;Борг', 'ТОВ «Посуд-Опт»;48200', 'ФОП Гаврилюк О. П.;-3500']),
  ),
]
