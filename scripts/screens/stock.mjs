const press = (place, name) => place.getByRole('button', { name }).first().click()

async function fromMenu(page, name) {
  await page.locator('.stock-row').first().waitFor()
  await press(page.locator('.stock-head'), /^(Ще$|Дії)/)
  await page.getByText(name, { exact: true }).click()
}
async function findRow(page, sku) {
  await page.getByPlaceholder('Пошук: артикул або назва').fill(sku)
  await page.waitForLoadState('networkidle')
  await page.locator('.stock-table > ul:not([inert])').waitFor()
}
async function openRow(page, sku, tab) {
  await findRow(page, sku)
  await page.locator('.stock-name > button').first().click()
  await page
    .getByText(tab ?? 'Посилка для ТТН')
    .first()
    .click()
  await page
    .locator('.stock-row')
    .first()
    .evaluate((row) => row.scrollIntoView({ block: 'center' }))
}
const pressInRow = (sku, name) => async (page) => {
  await findRow(page, sku)
  await press(page.locator('.stock-table'), name)
}
const screen = (key, steps, account = 'owner') => ({ key, address: '/#stock', account: `${account}@demo.test`, steps })

export default [
  screen('stock'),
  screen('stock-rows', (page) =>
    page
      .locator('.stock-row')
      .nth(3)
      .evaluate((row) => row.scrollIntoView({ block: 'center' })),
  ),
  screen('stock-packer', undefined, 'packer'),
  screen('stock-cards', (page) => openRow(page, 'TK-450')),
  screen('stock-sales', (page) => openRow(page, 'TK-450', 'Історія продажів')),
  screen('stock-moves', (page) => openRow(page, 'TK-450', 'Рух складу')),
  screen('stock-batches', pressInRow('MSK', 'Прихід нової партії')),
  screen('stock-price', pressInRow('TK-450', /\d грн$/)),
  screen('stock-incoming', pressInRow('PB-20000', 'В дорозі')),
  screen('stock-reconcile', (page) => fromMenu(page, 'Перевірити синхронізацію')),
  screen('stock-receipt', (page) => fromMenu(page, 'Прихід від постачальника (накладна)')),
  screen('stock-turnover', (page) => fromMenu(page, 'Оборотна відомість (залишки й рух)')),
  screen('stock-supplier', async (page) => {
    await fromMenu(page, 'Постачальники й борги')
    await press(page, 'ми винні')
  }),
  screen('stock-purchases-file', (page) => fromMenu(page, 'Імпорт закупок (CSV)')),
]
