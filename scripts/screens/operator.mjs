const press = (page, name) => page.getByRole('button', { name }).first().click()

/** The console after these buttons were pressed, one after another. */
const screen = (key, buttons = [], more = async () => {}) => ({
  key: `operator-${key}`,
  address: '/',
  account: 'operator@demo.test',
  steps: async (page) => {
    await page.evaluate(() => localStorage.setItem('kx_page', 'admin'))
    await page.goto('/')
    await page.getByRole('button', { name: 'owner@demo.test', exact: true }).waitFor()
    for (const name of buttons) await press(page, name)
    await more(page)
  },
})
const toUsers = (page) => page.locator('.adm-users').evaluate((card) => card.scrollIntoView())

export default [
  screen('admin'),
  screen('users', [/^Продають/, /^marta.koval/], toUsers),
  screen('metrics', [/^marta.koval/, 'Детально →']),
  screen('support', [/^Підтримка \d/, /^Марта Коваль/]),
  screen('talks', [/^Блимаш$/], (page) => page.locator('.adm-pane-row').first().waitFor()),
  screen('card', [/^Блимаш$/, 'Акаунти', /Марта Коваль/]),
  screen('failed', [], async (page) => {
    await page.route('**/api/admin/**', (route) => route.fulfill({ status: 400, json: {} }))
    await page.reload()
  }),
  screen('funnel', [/^Блимаш$/, /^Воронка$/]),
]
