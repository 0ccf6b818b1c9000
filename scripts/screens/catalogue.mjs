const account = 'owner@demo.test'
const press = (page, name) => page.getByRole('button', { name }).first().click()
const catalog = (key, steps) => ({ key, address: '/#catalog', account, steps })
const suppliers = (key, steps) => ({ key, address: '/#suppliers', account, steps })
const ofStock = (key, entry) => ({
  key,
  address: '/#stock',
  account,
  steps: async (page) => {
    await page.getByTitle('Ще', { exact: true }).click()
    await page.getByText(entry).click()
  },
})

export default [
  catalog('catalog'),
  { key: 'catalog-empty', address: '/#catalog', account: 'demo@demo.test' },
  catalog('catalog-settings', (page) => press(page, 'Публічна вітрина')),
  catalog('catalog-product', (page) => press(page, 'Худі з вишитим')),
  catalog('catalog-order', async (page) => {
    await page.locator('.own-actions button').first().click()
    await page.getByRole('combobox', { name: 'Додати товар' }).fill('DIM-PLD')
    await page.getByRole('option').first().click()
    await page.getByLabel('Ціна', { exact: true }).fill('2200')
    await page.getByRole('button', { name: 'Додати', exact: true }).click()
    await page.getByText('Передоплата + наложка').click()
  }),
  { key: 'storefront', address: '/s/dim-kovalchuk', account, steps: (page) => press(page, 'Додати в кошик') },
  suppliers('suppliers'),
  { key: 'suppliers-empty', address: '/#suppliers', account: 'demo@demo.test' },
  suppliers('suppliers-add', async (page) => {
    await press(page, 'Додати прайс')
    await page.getByLabel('Посилання на прайс').fill('https://usd.example.com/price.csv')
    await press(page, 'Перевірити')
  }),
  suppliers('suppliers-publish', async (page) => {
    for (const place of [4, 5, 6]) await page.getByLabel('Обрати товар').nth(place).click()
    await press(page, 'Опублікувати на Prom')
  }),
  ofStock('kits', 'Комплекти'),
  ofStock('sku-unify', 'Зведення артикулів'),
  ofStock('tracked-products', 'Керувати товарами'),
]
