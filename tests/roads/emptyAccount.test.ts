/*
 * Opens the pages of the application one after another for an account that has a shop but no data.
 * Each has to show its own empty text, stop loading and print no leftovers of a failed
 * calculation. Script errors and failed responses are gathered along the way and judged once at
 * the end, with the address where they arose.
 */
import { PAGES } from '../../src/shell/pages'
import { expect, signIn, test } from '../service'
import { asking } from './requests'

/** What each page says when it has read that there is nothing. */
const EMPTY_TEXTS: Record<string, string> = {
  overview: 'За цей період продажів немає',
  finance: '0 замовлень',
  market: 'Поки порожньо',
  products: 'Товарів поки немає',
  orders: 'За цей період замовлень немає',
  calls: 'Телефонію не підключено',
  chats: 'Чатів ще немає',
  stock: 'Склад порожній',
  catalog: 'Поки немає товарів',
  suppliers: 'Додайте перший прайс постачальника',
  ailisting: '0 / 5 кроків',
  pos: 'Нічого не знайдено на Складі',
  invoices: 'Поки що рахунків нема',
  customers: 'Покупців не знайдено',
  tasks: 'Натисни на день',
  pipelines: 'Порожньо',
  automations: 'дій за тиждень',
  production: 'Замовлень ще нема',
  settings: 'new@demo.test',
}
/** The operator's console and the beta of the ads. */
const CLOSED = ['admin', 'adshub', 'adexport']
const BUSY = '[data-spinner], .apple-spin, .kx-spin, [aria-busy=true]'

test('an account with a shop and no data sees an empty state on every page', async ({ page }) => {
  test.slow()
  const ask = asking(page, await signIn(page, 'new'))
  await ask('POST /api/shops', { name: 'ФОП Бондар' })
  // Requests to outside hosts are cut off. An aborted request yields no response, so it does not
  // land among the problems.
  await page.route('https://**', (route) => route.abort())
  const problems: string[] = []
  page.on('pageerror', ({ message }) => problems.push(`${page.url()}: ${message}`))
  page.on('response', (answer) => answer.status() >= 400 && problems.push(`${page.url()}: ${answer.url()}`))

  for (const key of Object.keys(PAGES).filter((key) => !CLOSED.includes(key)))
    await test.step(key, async () => {
      await page.goto(`/#${key}`)
      const body = page.locator(`[data-page="${key}"]`)
      // A page added to PAGES without an entry here fails, since the fallback text is not found on
      // it.
      await expect(body).toContainText(EMPTY_TEXTS[key] ?? 'its line in EMPTY_TEXTS')
      await expect(body.locator(BUSY)).toHaveCount(0)
      // Checked last, because a page that is still blank would pass it at once.
      await expect(body).not.toContainText(/NaN|undefined|null|Infinity|Invalid Date|\[object|Завантаж(ення|уємо|ую)…/)
    })
  expect(problems).toEqual([])
})
