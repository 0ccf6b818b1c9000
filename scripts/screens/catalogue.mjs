/**
 * Lists the pictures of the catalogue, the public storefront, the supplier price lists and the
 * stock tools. Each area has a factory that fixes its address, and the first three take a key and
 * steps in the same order, so `failed` can wrap any of them. Step functions used by several
 * entries, such as `publish` and `order`, stop before the last click and leave the rest to the
 * entry.
 */
const account = 'owner@demo.test'
const press = (page, name) => page.getByRole('button', { name }).first().click()
const catalog = (key, steps) => ({ key, address: '/#catalog', account, steps })
const suppliers = (key, steps) => ({ key, address: '/#suppliers', account, steps })
/**
 * No account is given, so the storefront is seen signed out, as a buyer sees it.
 */
const storefront = (key, steps, slug = 'dim-kovalchuk') => ({ key, address: `/s/${slug}`, steps })
/** The screen as it is when its first read fails. */
const failed = (open, key, address) =>
  open(key, async (page) => {
    // The first load went through, so the page is loaded again with the route in place. The retry
    // text then tells that the failure is on the screen.
    await page.route(address, (route) => route.fulfill({ status: 500, json: {} }))
    await page.reload()
    await page.getByText('Спробувати ще раз').first().waitFor()
  })
const ofStock = (key, entry, steps) => ({
  key,
  address: '/#stock',
  account,
  steps: async (page) => {
    // Fits a button named just `Ще` or one whose name begins with `Дії`; other names that begin
    // with `Ще` are left out by the `$`.
    await press(page.locator('.stock-head'), /^(Ще$|Дії)/)
    await page.getByText(entry).click()
    // Without steps the picture is of the tool as it opens.
    await steps?.(page)
  },
})
/**
 * Returns the steps, so it is called in the list: `publish()` leaves the dialog at its first
 * market, `publish('Rozetka')` switches it.
 */
const publish = (market) => async (page) => {
  // Places count from 0, so these are the fifth, sixth and seventh offers.
  for (const place of [4, 5, 6]) await page.getByLabel('Обрати товар').nth(place).click()
  await press(page, 'Опублікувати на Prom')
  if (market) await page.getByRole('dialog').getByText(market, { exact: true }).click()
}
/**
 * Fills in the phone but sends nothing; an entry that needs a placed order presses the button
 * itself.
 */
async function order(page) {
  await press(page, 'Додати в кошик')
  await page.getByLabel('Телефон').fill('+380671112233')
}

export default [
  catalog('catalog'),
  { key: 'catalog-empty', address: '/#catalog', account: 'demo@demo.test' },
  failed(catalog, 'catalog-failed', '**/api/manual/products'),
  catalog('catalog-settings', (page) => press(page, 'Публічна вітрина')),
  catalog('catalog-product', (page) => press(page, 'Худі з вишитим')),
  catalog('catalog-product-new', async (page) => {
    // The whole name has to match one of the two, which keeps out longer names that merely contain
    // `Товар`.
    await press(page, /^(Додати товар|Товар)$/)
    // Pressed with the form untouched, so the picture has the form's reply to an empty product.
    await press(page, 'Зберегти')
  }),
  catalog('catalog-post', async (page) => {
    await press(page, 'Худі з вишитим')
    await press(page, 'Опублікувати')
    await press(page, 'AI-текст поста')
  }),
  catalog('catalog-order-new', (page) => page.locator('.own-actions button').first().click()),
  catalog('catalog-order', async (page) => {
    await page.locator('.own-actions button').first().click()
    // The option exists only after the search has answered; the click on it below waits for that.
    await page.getByRole('combobox', { name: 'Додати товар' }).fill('DIM-PLD')
    await page.getByRole('listbox', { name: 'Товари' }).getByRole('option').first().click()
    await page.getByLabel('Ціна', { exact: true }).fill('2200')
    await page.getByRole('button', { name: 'Додати', exact: true }).click()
    await page.getByText('Передоплата + наложка').click()
  }),
  storefront('storefront', (page) => press(page, 'Додати в кошик')),
  storefront('storefront-night', async (page) => {
    await page.route('**/api/storefront/*', async (route) => {
      // Keeps the shop's real answer and changes the theme alone. The single `*` stops at a slash,
      // so deeper addresses are not touched.
      const answer = await (await route.fetch()).json()
      await route.fulfill({ json: { ...answer, theme: 'dark' } })
    })
    await page.reload()
    await press(page, 'Додати в кошик')
  }),
  storefront('storefront-checkout', async (page) => {
    await order(page)
    await page.getByRole('form', { name: 'Оформлення' }).scrollIntoViewIfNeeded()
  }),
  storefront('storefront-accepted', async (page) => {
    // The order is answered here and never reaches the service, so taking the picture leaves no
    // order behind.
    await page.route('**/order', (route) => route.fulfill({ json: { ok: true } }))
    await order(page)
    await press(page, /^Замовити/)
    await page.getByText('Замовлення прийнято!').waitFor()
  }),
  storefront('storefront-missing', undefined, 'nobody'),
  failed(storefront, 'storefront-failed', '**/api/storefront/*'),
  suppliers('suppliers'),
  suppliers('suppliers-offers', async (page) => {
    // Anchored at both ends, so a longer name that holds the same word doesn't match.
    await press(page, /^Звʼязані$/)
    await press(page, 'Відвʼязати')
  }),
  suppliers('suppliers-settings', async (page) => {
    // Each price list has its own settings button, so the search is kept to the first one.
    await press(page.getByRole('article').first(), 'Налаштування')
    await press(page, 'Видалити прайс')
  }),
  failed(suppliers, 'suppliers-failed', '**/api/suppliers/feeds'),
  { key: 'suppliers-empty', address: '/#suppliers', account: 'demo@demo.test' },
  suppliers('suppliers-add', async (page) => {
    await press(page, 'Додати прайс')
    await page.getByLabel('Посилання на прайс').fill('https://usd.example.com/price.csv')
    await press(page, 'Перевірити')
  }),
  suppliers('suppliers-publish', publish()),
  suppliers('suppliers-publish-rozetka', publish('Rozetka')),
  suppliers('suppliers-publish-epicentr', publish('Епіцентр')),
  ofStock('kits', 'Комплекти'),
  ofStock('kits-new', 'Комплекти', (page) => press(page, 'Створити комплект')),
  ofStock('kits-edit', 'Комплекти', (page) => press(page, 'Змінити складові')),
  ofStock('sku-unify', 'Зведення артикулів'),
  ofStock('tracked-products', 'Керувати товарами'),
  ofStock('tracked-products-found', 'Керувати товарами', async (page) => {
    await page.getByPlaceholder('Пошук за назвою або артикулом').fill('павербанк')
    // The number in the button's name shows that the search has its results; `Зняти всі` is
    // pressed only after that.
    await page.getByRole('button', { name: /^Обрати всі \(\d/ }).waitFor()
    await press(page, 'Зняти всі')
  }),
]
