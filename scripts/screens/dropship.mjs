/*
 * Builds a list of entries, each with a key, a start address, an account and steps that drive a
 * Playwright page to one state of the drop-shipping panel or of the pages its links lead to. The
 * steps open the panel first in all cases but the one that starts from the stock. From the panel,
 * ofPage goes on to the address shown in an input, and withLinks replaces the answer to the list
 * of links before the panel asks for it.
 */
import { send } from '../shotSteps.mjs'

const OWNER = 'owner@demo.test'
const press = (page, name) => page.getByRole('button', { name }).first().click()

async function openPanel(page) {
  // The fallback matters because localStorage holds strings: a missing theme passed on as it is
  // would be stored as the word "null".
  await page.evaluate(() => localStorage.setItem('dp_theme', localStorage.getItem('theme') ?? 'light'))
  await send(page, 'set-orders-view', 'dropship')
  // Later steps take the first button that matches, so they must not start while the former view
  // is still on show.
  await page.locator('.drop-tabs').waitFor()
}
const ofPanel = (key, steps) => ({
  key,
  address: '/#orders',
  account: OWNER,
  steps: async (page) => {
    await openPanel(page)
    // Without steps the call yields undefined and the entry ends at the opened panel; withLinks
    // relies on this when it calls ofPanel with a key alone.
    await steps?.(page)
  },
})
const ofPage = (key, name, steps) =>
  ofPanel(key, async (page) => {
    await press(page, name)
    // The link is followed in the same page object, so later steps and routes go on working with
    // it. The locator must match a single input, as inputValue throws on several.
    await page.goto(await page.locator('.drop-address input').inputValue())
    await steps(page)
  })
const withLinks = (key, answer) => ({
  ...ofPanel(key),
  steps: async (page) => {
    // The route has to stand before the panel opens, or the real answer could arrive first. The
    // pattern must match the whole URL, so a request with a query string would pass by it.
    await page.route('**/api/dropper-links', (route) => route.fulfill(answer))
    await openPanel(page)
  },
})
const openMoney = (page) => page.getByText('Розрахунки', { exact: true }).click()

export default [
  ofPanel('dropship', (page) => press(page, /^Затишний/)),
  withLinks('dropship-empty', { json: { links: [] } }),
  withLinks('dropship-failed', { status: 500, json: {} }),
  ofPanel('dropship-edit', (page) => press(page, 'Редагувати')),
  ofPanel('dropship-money', openMoney),
  ofPanel('dropship-ledger', async (page) => {
    await openMoney(page)
    await press(page, 'Операції')
  }),
  ofPage('dropper-balance', /^Марина/, (page) => page.getByText('Мій баланс').waitFor()),
  ofPage('dropper-order', /^Затишний/, (page) => press(page, 'Замовити')),
  ofPage('dropper-cart', /^Марина/, async (page) => {
    await press(page, '+ У кошик')
    await press(page, '+ У кошик')
    // Two letters leave the city unfinished, and nothing is chosen afterwards.
    await page.getByPlaceholder('Місто отримувача').fill('Ль')
  }),
  ofPanel('dropper-unavailable', (page) => page.goto('/drop/none')),
  {
    key: 'dropship-create',
    address: '/#stock',
    account: OWNER,
    steps: async (page) => {
      // Rows count from zero and are clicked in turn; with fewer than three in the stock the last
      // click would time out.
      for (const row of [0, 1, 2]) await page.locator('.stock-row .kx-check').nth(row).click()
      // The pattern leaves out the first letter, so the name matches with a capital or a small
      // one.
      await press(page, /осилання для дропера/)
      await page.getByText('Ми, з наложкою').click()
    },
  },
  ofPage('dropper-payment', /^Затишний/, async (page) => {
    await press(page, 'Очікує оплату')
    await page.getByText('Я оплатив').scrollIntoViewIfNeeded()
  }),
  ofPanel('dropship-payout', async (page) => {
    await openMoney(page)
    await press(page, 'Виплатити')
  }),
  ofPanel('dropship-adjust', async (page) => {
    await openMoney(page)
    await press(page, 'Коригування')
    // Nothing is typed between opening the form and saving it.
    await press(page, 'Зберегти')
  }),
  ofPanel('dropship-storekeeper', async (page) => {
    await page.getByText('Вибрати всі з ТТН').click()
    await press(page, 'Посилання для комірника')
    await page.getByText('Діє 7 днів').waitFor()
  }),
  ofPage('dropper-sender', /^Затишний/, async (page) => {
    // Only addresses with a single segment after /api/drop/ match; deeper ones go through
    // untouched. The real answer is fetched and passed on with np_configured forced to false,
    // which works because that field comes after the spread.
    await page.route(/\/api\/drop\/[^/]+$/, async (route) => {
      const answer = await route.fetch()
      await route.fulfill({ json: { ...(await answer.json()), np_configured: false } })
    })
    // The page had read its data before the route was set, so it must load again to get the
    // changed answer.
    await page.reload()
    await page.getByText('Підключи свій ключ').waitFor()
  }),
  ofPage('dropper-feed', /^Марина/, async (page) => {
    await press(page, 'Вигрузка товарів')
    // The browser's own scrollIntoView brings the button to the top, while scrollIntoViewIfNeeded
    // would not move a button that is already in view.
    await page.getByText('Згорнути').evaluate((button) => button.scrollIntoView())
  }),
]
