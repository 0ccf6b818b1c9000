/**
 * Describes the states of the products page and of the market page, with the price dialog that is
 * reached from the stock page. Two small factories build the entries, one for each page, and both
 * let a last argument override the address or the account or add `whole`. Steps act through
 * Playwright locators on a page that is already open. When an answer has to be empty or failed,
 * the route is set first, and then the page is reloaded or the part that asks for the data is
 * opened.
 */
const account = 'owner@demo.test'
const press = (place, name) => place.getByRole('button', { name }).first().click()
/**
 * `rest` is spread last, so its address replaces the default one: 'product-rozetka' opens
 * /#products/rozetka with the same kind of steps.
 */
const products = (key, steps, rest) => ({ key, address: '/#products/prom', account, steps, ...rest })
/**
 * Steps may be undefined, as for 'market-empty', where the account alone makes the state. The
 * running analysis encodes its search address, so that the inner ? and & stay within the one url
 * value.
 */
const market = (key, steps, rest) => ({ key, address: '/#market', account, steps, ...rest })

/** Has an address refused, and opens the page anew. */
async function fail(page, address) {
  // The route must be there before the reload, because the page has already had its good answers
  // once.
  await page.route(address, (route) => route.fulfill({ status: 500, json: { detail: 'Сервер перевантажений' } }))
  await page.reload()
}
/**
 * Works on the stock page only, which is why its callers pass /#stock as the address. The title
 * decides which price of the row is opened, and the function returns once the dialog is there.
 */
async function openPrice(page, title) {
  await page.getByPlaceholder('Пошук: артикул або назва').fill('TK-450')
  // Waits for the found row in the list that is not inert; otherwise the next click could unfold
  // the first row of the unfiltered table.
  await page.locator('.stock-table > ul:not([inert]) > li', { hasText: 'TK-450' }).first().waitFor()
  await page.locator('.stock-row button[aria-expanded]').first().click()
  await page.getByTitle(title).first().click()
  await page.getByRole('dialog').waitFor()
}
/** A marketplace is open once the page knows the account's channels. */
const goTo = (page, hash) => page.evaluate((to) => location.replace(to), hash)
/**
 * The answer of the goods request with nothing in it, in the shape the page reads: totals, rows
 * and their number.
 */
const noGoods = { kpi: {}, items: [], total_items: 0 }
/**
 * The name is sought within the new analysis region and matched exactly, so longer texts that
 * contain it are passed over.
 */
const chooseRozetka = (page) =>
  page.getByRole('region', { name: 'Новий аналіз' }).getByText('Розетка', { exact: true }).click()

export default [
  products('products'),
  products('products-list', (page) =>
    page
      .getByRole('button', { name: /Деталі/ })
      .nth(5)
      .scrollIntoViewIfNeeded(),
  ),
  products('products-season', async (page) => {
    await press(page, /Сезонність/)
    await press(page, /Показати конкурентів/)
  }),
  products('products-ending', async (page) => {
    // Applies the filter by the page's own window event, with the filter's key in `detail`, so no
    // button has to be found for it.
    await page.evaluate(() =>
      dispatchEvent(new CustomEvent('kordyx:apply-filter:products', { detail: { key: 'discount_ending' } })),
    )
    // Clicks the label around the checkbox, and the browser hands the click on to the checkbox.
    // One chosen product comes first, then the button that chooses all.
    await page
      .locator('label', { has: page.getByRole('checkbox', { name: /^Обрати/ }) })
      .first()
      .click()
    await press(page, 'Вибрати всі')
  }),
  products('products-shops', (page) => press(page, 'По ФОПах'), { whole: true }),
  products('products-rivals', (page) => press(page, /\d конк/)),
  products('products-watch', (page) => page.getByText('Мої відстеження').click()),
  products('products-watch-none', async (page) => {
    await page.route('**/api/competitors/watch-list', (route) => route.fulfill({ json: { items: [] } }))
    await page.getByText('Мої відстеження').click()
  }),
  products('products-epicentr', (page) => goTo(page, '#products/epicentr')),
  products('products-empty', async (page) => {
    await page.route('**/api/products/decision?*', (route) => route.fulfill({ json: noGoods }))
    // The insights come by a request of their own, so they are emptied as well; otherwise advice
    // about goods could stand beside an empty list.
    await page.route('**/api/products/ai_insights?*', (route) => route.fulfill({ json: { insights: [] } }))
    await page.reload()
  }),
  products('products-failed', (page) => fail(page, /api\/(products|analytics)\//)),

  products('product-card', async (page) => {
    await press(page, /Деталі/)
    await press(page, 'Згенерувати')
  }),
  products('product-card-failed', async (page) => {
    // No reload is needed here: the route only has to precede the opening of the card, whose
    // dialog then shows the alert.
    await page.route('**/timeline?*', (route) => route.fulfill({ status: 500, json: {} }))
    await press(page, /Деталі/)
    await page.getByRole('dialog').getByRole('alert').waitFor()
  }),
  products('product-competitors', async (page) => {
    await press(page, /Деталі/)
    await page.getByText('Останні замовлення').scrollIntoViewIfNeeded()
  }),
  products(
    'product-rozetka',
    async (page) => {
      await press(page, /Деталі/)
      await page.getByText('Конкуренти на Prom').scrollIntoViewIfNeeded()
    },
    { address: '/#products/rozetka' },
  ),
  products('price', (page) => openPrice(page, /повне редагування ціни Prom/), { address: '/#stock' }),
  products(
    'price-discount',
    async (page) => {
      await openPrice(page, /повне редагування ціни Prom/)
      // The discount goes in after openPrice has seen the dialog, and nothing is saved.
      await page.getByLabel('Знижка (опційно)').fill('50')
    },
    { address: '/#stock' },
  ),
  products('price-rozetka', (page) => openPrice(page, /редагування ціни Розетка/), { address: '/#stock' }),

  market('market', (page) => press(page, 'Зробити висновок'), { whole: true }),
  market('market-trends', async (page) => {
    await press(page, /Тренди ринку/)
    await press(page, /Твої категорії/)
  }),
  market('market-category', (page) => page.getByPlaceholder(/^Почніть вводити товар/).fill('тер')),
  market('market-rozetka', async (page) => {
    await chooseRozetka(page)
    await page.getByText('Немає потрібної категорії?').click()
  }),
  market('market-seller', (page) => press(page.getByRole('region', { name: /^Топ продавців/ }), /./)),
  market('market-running', (page) => page.getByText('оброблено').waitFor(), {
    address: `/#market?url=${encodeURIComponent('https://prom.ua/ua/search?search_term=ковдра&slow')}`,
  }),
  market('market-empty', undefined, { account: 'later@demo.test' }),
  market('market-failed', (page) => fail(page, '**/api/market/**')),
]
