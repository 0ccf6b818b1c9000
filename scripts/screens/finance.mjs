const account = 'owner@demo.test'
const press = (page, name) => page.getByRole('button', { name }).first().click()

export default [
  { key: 'overview', address: '/#overview/all', account, whole: true },
  { key: 'overview-overlap', address: '/#overview/all', account, steps: (page) => press(page, /на обох/) },
  { key: 'overview-small-shop', address: '/#overview', account: 'demo@demo.test', whole: true },
  {
    key: 'overview-failed',
    address: '/#overview/all',
    account,
    whole: true,
    async steps(page) {
      await page.route(/\/api\/(kpi|sales|analytics|products|stock)/, (route) =>
        route.fulfill({ status: 500, json: {} }),
      )
      await page.reload()
    },
  },
  {
    key: 'finance',
    address: '/#finance',
    account,
    whole: true,
    async steps(page) {
      await press(page, 'Показати товари')
      await press(page.getByRole('article'), 'По місяцях')
    },
  },
  { key: 'expense', address: '/#finance', account, steps: (page) => press(page, /Prom ProSale/) },
]
