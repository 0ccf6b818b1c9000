/**
 * Lists the states of the operator's console. The builder screen turns to the admin page, waits
 * for the users, presses the given buttons in order and then runs an optional last step. The
 * helpers around it either scroll to a part of the console or open the menu in one seller's row.
 * Names are mostly patterns anchored at the start, as counts or other text may follow.
 */
const press = (page, name) => page.getByRole('button', { name }).first().click()

/** The console after these buttons were pressed, one after another. */
const screen = (key, buttons = [], more = async () => {}) => ({
  key: `operator-${key}`,
  address: '/',
  account: 'operator@demo.test',
  steps: async (page) => {
    // The stored page has to be set before the visit to the root address, so that the console
    // finds it on loading.
    await page.evaluate(() => localStorage.setItem('kx_page', 'admin'))
    await page.goto('/')
    // The owner's button shows that the users have arrived; presses made before that could meet a
    // half-filled console.
    await page.getByRole('button', { name: 'owner@demo.test', exact: true }).waitFor()
    for (const name of buttons) await press(page, name)
    await more(page)
  },
})
const bySight = (text) => (page) =>
  page
    .getByText(text)
    .first()
    .evaluate((found) => found.scrollIntoView())
/** What the menu of a seller's row opens. */
const fromMenu = (key, name) =>
  screen(key, [], async (page) => {
    // The text confines the search to one seller's row, as other rows may have a menu button with
    // the same title.
    const row = page.locator('.adm-user', { hasText: 'marta.koval@demo.test' })
    await row.getByTitle('Ще дії').click()
    // Without a name the menu is left open, which is what the entry "menu" needs.
    if (name) await page.getByRole('menuitem', { name }).click()
  })
const toUsers = (page) => page.locator('.adm-users').evaluate((card) => card.scrollIntoView())
const toMembers = (page) =>
  page
    .locator('.adm-user[data-member]')
    .first()
    .evaluate((row) => row.scrollIntoView({ block: 'center' }))

export default [
  screen('admin'),
  screen('users', [/^Продають/, /^marta.koval/], toUsers),
  screen('metrics', [/^marta.koval/, 'Детально →']),
  screen('support', [/^Підтримка \d/, /^Марта Коваль/]),
  screen('talks', [/^Блимаш$/], (page) => page.locator('.adm-pane-row').first().waitFor()),
  screen('card', [/^Блимаш$/, 'Акаунти', /Марта Коваль/]),
  screen('team', ['Показати команду (2)'], toMembers),
  fromMenu('menu'),
  fromMenu('activity', 'Активність'),
  fromMenu('sessions', 'Пристрої та IP'),
  fromMenu('block', 'Заблокувати'),
  screen('top-up', [], async (page) => {
    // On a phone the buttons come when the service's row is opened.
    const row = page.getByRole('button', { name: /^ШІ · зображення/ })
    // isVisible answers at once without waiting, which is enough here because screen has already
    // waited for the console.
    if (await row.isVisible()) await row.click()
    await press(page, 'Я поповнив')
  }),
  screen('leads', [/^Зробіть за мене/], bySight('Ліди — кому подзвонити')),
  screen('moderation', [/^Модерація реклами/], bySight('Модерація реклами')),
  screen('audit', [/^Audit log/], bySight('Audit log')),
  screen('inbox', [/^Підтримка \d/]),
  screen('guest', [/^Підтримка \d/, /без акаунта/, 'Чий це чат?']),
  screen('templates', [/^Підтримка \d/, /^Марта Коваль/, 'Шаблони відповідей']),
  screen('template-new', [/^Підтримка \d/, /^Марта Коваль/, 'Шаблони відповідей', 'Новий']),
  screen('accounts', [/^Блимаш$/, 'Акаунти']),
  screen('failed', [], async (page) => {
    await page.route('**/api/admin/**', (route) => route.fulfill({ status: 400, json: {} }))
    // The console had loaded before the route was set, so only a reload makes its requests meet
    // the refusal.
    await page.reload()
  }),
  screen('funnel', [/^Блимаш$/, /^Воронка$/]),
]
