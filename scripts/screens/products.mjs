const account = 'owner@demo.test'
const address = '/#products/prom'
const press = (page, name) => page.getByRole('button', { name }).first().click()

export default [
  { key: 'products', address, account },
  {
    key: 'products-list',
    address,
    account,
    steps: (page) =>
      page
        .getByRole('button', { name: /Деталі/ })
        .nth(5)
        .scrollIntoViewIfNeeded(),
  },
  { key: 'products-watch', address, account, steps: (page) => page.getByText('Мої відстеження').click() },
  {
    key: 'product-card',
    address,
    account,
    async steps(page) {
      await press(page, /Деталі/)
      await press(page, 'Згенерувати')
    },
  },
  {
    key: 'product-competitors',
    address,
    account,
    async steps(page) {
      await press(page, /Деталі/)
      await page.getByText('Останні замовлення').scrollIntoViewIfNeeded()
    },
  },
  { key: 'products-shops', address, account, whole: true, steps: (page) => press(page, 'По ФОПах') },
  { key: 'products-rivals', address, account, steps: (page) => press(page, /\d конк/) },
  { key: 'market-empty', address: '/#market', account: 'later@demo.test' },
  { key: 'market', address: '/#market', account, whole: true, steps: (page) => press(page, 'Зробити висновок') },
]
