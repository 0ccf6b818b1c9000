import { playBridge } from '../../tests/phone/bridge.mjs'

const address = '/?native=1'
const account = 'owner@demo.test'

/** Presses these buttons one after the other. */
const pressing =
  (...names) =>
  async (page) => {
    for (const name of names) await page.getByRole('button', { name }).last().click()
  }
const screen = (key, ...names) => ({ key: `phone-${key}`, address, account, steps: pressing(...names) })

export default [
  { key: 'phone-sign-in', address },
  { key: 'phone-no-shop', address, account: 'new@demo.test' },
  screen('orders'),
  screen('selection', 'Обрати', 'Усі за фільтром'),
  screen('period', 'Період'),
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
  {
    ...screen('notifications'),
    async steps(page) {
      await page.addInitScript(playBridge, {})
      await page.reload()
      await pressing('Меню', 'Сповіщення')(page)
    },
  },
  {
    ...screen('offline'),
    async steps(page) {
      await page.route('/api/**', (route) => route.abort())
      await page.reload()
      await pressing('Склад')(page)
    },
  },
]
