/**
 * Lists the pictures of the AI listing page: its tabs, the editor of a draft, the publishing
 * dialogs and the batch import. States that the demo data lacks are laid over the service's
 * answers with routes, always before the click or reload that makes the page ask. The two constant
 * tables hold such states, and one entry uses both of them. The other entries click their way
 * through the page as the owner sees it, apart from one that signs in with another account.
 */
const press = (place, name) => place.getByRole('button', { name }).first().click()
/**
 * `rest` is spread last, so it can add `whole` and can also replace the account, as the empty page
 * does.
 */
const screen = (key, steps, rest) => ({ key, address: '/#ailisting', account: 'owner@demo.test', steps, ...rest })
const chooseTab = (page, name) => page.getByText(name).last().click()

/** How far drafts get at Prom and Rozetka: that takes them days. */
const PLACED = [
  {
    price: 1190,
    sku: 'AI-LMP-6',
    status: 'published',
    published_shop_id: 1,
    prom_discount: { base: 1490, value: 300, until: '2027-01-20' },
    rozetka: { status: 'created', price_old: 1490, card: { price: 1190, active: true }, promo_at: '2026-12-20' },
  },
  { status: 'partial', prom_import_error: 'Товар створено без фото', rozetka: { status: 'created' } },
  {
    status: 'publishing',
    published_at: new Date(Date.now() - 12 * 60_000).toISOString(),
    rozetka: { status: 'creating' },
  },
  { status: 'queued', prom_import_error: 'Prom зайнятий іншим імпортом', rozetka: { status: 'queued' } },
]
/**
 * The counts add up to the total: a finished batch has 117 done and 3 failed of 120, the other two
 * stand at 51 of 120.
 */
const BATCHES = ['running', 'paused', 'done'].map((status, id) => ({
  id,
  status,
  filename: 'Прайс Світлиця.xlsx',
  total: 120,
  done: status === 'done' ? 117 : 48,
  failed: 3,
  created_at: new Date().toISOString(),
}))

export default [
  screen('ai-cards'),
  screen('ai-cards-empty', undefined, { account: 'later@demo.test' }),
  screen('ai-cards-refused', async (page) => {
    // The address ends in `refused`, and the picture is of the alert that follows.
    await page.getByLabel('URL товару').fill('https://shop.example/refused')
    await press(page, 'Завантажити товар')
    await page.getByRole('alert').waitFor()
  }),
  screen('ai-cards-failed', async (page) => {
    // The page has already loaded by now, so the failure shows only after the reload below.
    await page.route('**/api/listing/**', (route) => route.fulfill({ status: 500, json: {} }))
    await page.reload()
  }),
  screen('ai-cards-manual', (page) => press(page, /Ввести опис і фото/)),
  screen('ai-cards-text', (page) => press(page, 'Відкрити'), { whole: true }),
  screen('ai-cards-photos', async (page) => {
    // The draft stays as it is: it has no room for the photos of every theme and width.
    await page.route('**/api/listing/drafts', (route) => {
      // A request without a body gives null here, hence the empty object; like a body without an
      // id, it goes on to the service. One with an id gets just that id back and is not saved.
      const { id } = route.request().postDataJSON() ?? {}
      return id ? route.fulfill({ json: { id } }) : route.continue()
    })
    await press(page, 'Відкрити')
    await press(page, 'Зробити 6 фото')
    await page.getByRole('button', { name: 'Позначте фото' }).scrollIntoViewIfNeeded()
  }),
  screen('ai-cards-table', async (page) => {
    await press(page, 'Відкрити')
    await page.getByText('Одне фото').click()
    await press(page, /Приклад: Характеристики/)
    await page.getByRole('button', { name: 'Зробити таблицю' }).scrollIntoViewIfNeeded()
  }),
  screen('ai-cards-posters', async (page) => {
    await press(page, 'Відкрити')
    await page.getByText('Реклама', { exact: true }).click()
    await press(page, '+ Побажання')
    await page.getByLabel('Побажання').scrollIntoViewIfNeeded()
  }),
  screen('ai-cards-viewer', async (page) => {
    await press(page, 'Відкрити')
    await press(page, 'Збільшити фото')
  }),
  screen('ai-cards-drafts', async (page) => {
    // The digit ties the match to the tab's label with its count, and not to other text that
    // starts with the same word.
    await chooseTab(page, /^Готові \d/)
    await press(page, 'Вибрати кілька')
    await page.getByText('Обрати всі на цій вкладці').click()
    await press(page, /^Рос. версія/)
  }),
  screen(
    'ai-cards-placed',
    async (page) => {
      await page.route('**/api/listing/batch', (route) => route.fulfill({ json: { items: BATCHES } }))
      await page.route('**/api/listing/drafts', async (route) => {
        // Asks the service for the real drafts first, so that their titles and photos stay and
        // only the publishing state changes.
        const { items } = await (await route.fetch()).json()
        // Answers with exactly four drafts, the first four of the service, each overlaid by the
        // entry of `PLACED` at the same place.
        await route.fulfill({ json: { items: PLACED.map((state, place) => ({ ...items[place], ...state })) } })
      })
      await page.reload()
      // The 4 is the length of `PLACED`; a change there has to be made here too.
      await page.getByText('Усюди 4').waitFor()
    },
    { whole: true },
  ),
  screen('ai-cards-errors', (page) => chooseTab(page, /^Помилки \d/)),
  screen('ai-cards-prom', async (page) => {
    await chooseTab(page, /^Готові \d/)
    await press(page, 'Викласти всі на Prom')
    await page.getByText('коренева').waitFor()
  }),
  screen('ai-cards-rozetka', async (page) => {
    await chooseTab(page, /^Готові \d/)
    await press(page, 'Викласти всі на Розетку')
    // Looks inside the dialog only, as the first button of that name on the page may be another.
    await press(page.getByRole('dialog'), 'Змінити')
    await page.getByPlaceholder(/^Пошук категорії/).fill('тер')
  }),
  screen('ai-cards-batch', async (page) => {
    await press(page, 'Картки з прайсу')
    // The path is relative to the working directory, so the command has to run from the root of
    // the project.
    await page.getByRole('dialog').locator('input[type=file]').setInputFiles('docs/samples/supplier-prices.csv')
    await page.getByText('Колонки файлу').waitFor()
  }),
]
