/*
 * Lists the states of the phone layout, reached by the native parameter in the address. Most
 * entries are just a chain of button names, which pressing turns into steps. The builders inShell
 * and failing keep the other fields of screen but replace its steps: one starts the page again
 * with a played bridge and stored values, the other makes chosen requests fail before the presses.
 */
import { playBridge } from '../../tests/phone/bridge.mjs'

const address = '/?native=1'
const account = 'owner@demo.test'

/** Presses these buttons one after the other. */
const pressing =
  (...names) =>
  async (page) => {
    // The presses wait for one another, since a later button may appear only after the one before
    // it. Of several matches the last in the document is taken.
    for (const name of names) await page.getByRole('button', { name }).last().click()
  }
const screen = (key, ...names) => ({ key: `phone-${key}`, address, account, steps: pressing(...names) })

/** Inside the native shell, which plays an iPhone. */
const inShell = (key, stored, ...names) => ({
  ...screen(key),
  async steps(page) {
    await page.addInitScript(playBridge, { isFaceKnown: false })
    // Init scripts run at the start of a load, before the page's own scripts. The page is already
    // open here, so they take effect with the reload below, and the presses must follow it.
    await page.addInitScript((entries) => Object.assign(localStorage, entries), stored)
    await page.reload()
    await pressing(...names)(page)
  },
})
const failing = (key, path, ...names) => ({
  ...screen(key),
  async steps(page) {
    // No reload follows, so only requests sent from now on fail, such as those the presses cause.
    // What was read before stays on show.
    await page.route(path, (route) => route.fulfill({ status: 500, body: '' }))
    await pressing(...names)(page)
  },
})

export default [
  { key: 'phone-sign-in', address },
  { key: 'phone-reset', address, steps: pressing('Забули пароль?') },
  {
    key: 'phone-code',
    address,
    async steps(page) {
      // The login is answered here with a demand for a second factor, so any password leads to the
      // code and no real sign-in takes place.
      await page.route('/api/auth/login', (route) =>
        route.fulfill({ json: { need_2fa: true, challenge_token: 'played' } }),
      )
      await page.getByLabel('Email').fill(account)
      await page.getByRole('textbox', { name: 'Пароль' }).fill('any')
      await pressing('Увійти')(page)
    },
  },
  { key: 'phone-no-shop', address, account: 'new@demo.test' },
  { key: 'phone-blocked', address, account: 'blocked@demo.test' },
  inShell('lock', { kx_bio_lock: '1' }),
  screen('orders'),
  screen('selection', 'Обрати', 'Усі за фільтром'),
  screen('period', 'Період'),
  screen('figures', 'Огляд'),
  screen('overview', 'Огляд', 'Потребує уваги'),
  {
    ...screen('chart'),
    async steps(page) {
      await pressing('Огляд', 'Тижні')(page)
      await page.getByRole('img', { name: 'Обіг' }).evaluate((chart) => chart.scrollIntoView())
    },
  },
  screen('stock', 'Склад'),
  screen('chats', 'Чати'),
  screen('comments', 'Чати', 'Коментарі'),
  screen('menu', 'Меню'),
  screen('tasks', 'Меню', 'Задачі'),
  screen('finance', 'Меню', 'Фінанси'),
  screen('expense', 'Меню', 'Фінанси', 'Додати витрату'),
  screen('balances', 'Меню', 'Баланси банків'),
  screen('automation', 'Меню', 'ФОПи і автоматизація'),
  inShell('notifications', {}, 'Меню', 'Сповіщення'),
  screen('password', 'Меню', 'Змінити пароль'),
  screen('stock-settings', 'Меню', 'Налаштування складу'),
  { ...screen('impersonate', 'Меню', 'Увійти як юзер'), account: 'operator@demo.test' },
  { ...screen('packer', 'Меню'), account: 'packer@demo.test' },
  failing('overview-failed', /api\/(kpi|orders|sales)/, 'Огляд'),
  failing('finance-failed', '/api/finance/**', 'Меню', 'Фінанси'),
  {
    ...screen('nothing-found'),
    async steps(page) {
      await page.getByPlaceholder('Пошук за номером').fill('немає такого')
      // The wait lets the search finish, so the entry does not end on the former list.
      await page.getByText('Нічого не знайдено').waitFor()
    },
  },
  {
    ...screen('offline'),
    async steps(page) {
      // An aborted request fails as a broken connection does, without a status, unlike the 500 in
      // failing. The reload then starts the page with its API cut off.
      await page.route('/api/**', (route) => route.abort())
      await page.reload()
      await pressing('Склад')(page)
    },
  },
]
