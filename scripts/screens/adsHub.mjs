/**
 * Builds the list of pictures of the ads hub and the ad export page, each an entry with an
 * address, the demo owner's account and often `steps` that drive a Playwright page. Small
 * factories make the entries: one replaces an answer of the service, one walks the campaign wizard
 * and one opens a campaign button. The entries share no state, so each `steps` has to get from its
 * own address to the finished view alone. Steps often end by waiting for or scrolling to a text,
 * which holds them until the view is there.
 */
const owner = (key, address, steps) => ({ key, address, account: 'owner@demo.test', steps })
/**
 * Takes the last match, so a button that comes later in the document, as in an open dialog, wins
 * over one of the same name before it.
 */
const press = (page, name) => page.getByRole('button', { name }).last().click()
const TABS = ['overview', 'products', 'landings', 'creatives', 'campaigns', 'results', 'settings']

/** The tab with another answer from an address of the service. */
const answered = (key, tab, address, answer) =>
  owner(`ads-${key}`, '/', async (page) => {
    // The route has to stand before the tab asks for its data. That is why the entry opens at `/`
    // and goes to the tab only here.
    await page.route(address, (route) => route.fulfill(answer))
    await page.goto(`/#adshub/${tab}`)
    // From `/` to a hash is no new load, so `goto` doesn't wait for the tab; this text does.
    await page.getByText('[ ADS HUB /').waitFor()
  })
/**
 * A fixed time keeps the picture the same from run to run.
 */
const none = { json: { items: [], updated_at: '2026-01-05T09:00:00Z', usd_rate: 41.5 } }

const WIZARD = ['product', 'creatives', 'texts', 'budget', 'launch']
/**
 * Stops at step `last` by finishing the steps before it: `product` goes through none, `texts` goes
 * through `product` and `creatives`, and `launch` goes through all four others.
 */
const wizard = (last) =>
  owner(`ads-wizard-${last}`, '/#adshub/campaigns', async (page) => {
    await press(page, 'Нова кампанія')
    await page.getByRole('dialog').getByRole('combobox').selectOption('1')
    for (const step of WIZARD.slice(0, WIZARD.indexOf(last))) {
      if (step === 'creatives') await press(page, /^№01/)
      await press(page, step === 'budget' ? 'Готово' : 'Далі')
    }
  })
/**
 * The locator is looked up again for the scroll, so the button must keep its name once it is
 * clicked.
 */
const campaign = (key, name) =>
  owner(`ads-${key}`, '/#adshub/campaigns', async (page) => {
    const button = page.getByRole('button', { name }).first()
    await button.click()
    await button.scrollIntoViewIfNeeded()
  })

/**
 * The scroll also waits for the text to appear, and fails if more than one element has it.
 */
async function chooseProduct(page) {
  await page.getByRole('combobox', { name: 'Товар' }).last().selectOption('1')
  await page.getByText('Фірмовий').scrollIntoViewIfNeeded()
}
async function openAngles(page) {
  await chooseProduct(page)
  await press(page, 'Історії з брифом')
  await press(page, 'Показати 3 підходи')
  await press(page, 'Інші варіанти')
}

export default [
  ...TABS.map((tab) => owner(`ads-${tab}`, `/#adshub/${tab}`)),
  answered('no-landings', 'landings', '**/api/ads/projects', none),
  answered('no-campaigns', 'campaigns', '**/api/adshub/campaigns', none),
  answered('no-results', 'results', '**/api/adshub/results*', none),
  answered('failed', 'overview', '**/api/adshub/**', { status: 400, json: {} }),

  owner('ads-motion', '/#adshub/creatives', chooseProduct),
  owner('ads-motion-templates', '/#adshub/creatives', async (page) => {
    await chooseProduct(page)
    await press(page, 'Інші шаблони')
  }),
  owner('ads-motion-brief', '/#adshub/creatives', async (page) => {
    await chooseProduct(page)
    await press(page, 'Історії з брифом')
    await page.getByText('Головна вигода').scrollIntoViewIfNeeded()
  }),
  owner('ads-motion-angles', '/#adshub/creatives', openAngles),
  owner('ads-motion-job', '/#adshub/creatives', async (page) => {
    await chooseProduct(page)
    await press(page, 'Неон')
    await press(page, 'Створити ролик')
    await page.getByText('Дослідження товару і монтаж').scrollIntoViewIfNeeded()
  }),
  owner('ads-library', '/#adshub/creatives', (page) => page.getByText('Новий креатив').scrollIntoViewIfNeeded()),
  owner('ads-wrong-file', '/#adshub/creatives', async (page) => {
    // The file is made in memory; a text file is what brings up the alert awaited below.
    const file = { name: 'Опис товару.txt', mimeType: 'text/plain', buffer: Buffer.from('Опис') }
    await page.locator('.ah input[type=file]').setInputFiles(file)
    await page.getByRole('alert').scrollIntoViewIfNeeded()
  }),
  owner('ads-creative-edit', '/#adshub/creatives', (page) => press(page, 'Змінити назву або товар')),
  owner('ads-creative', '/#adshub/creatives', (page) => page.getByTitle('Відкрити в повному розмірі').first().click()),
  owner('ads-archive', '/#adshub/creatives', (page) => page.getByRole('checkbox', { name: 'Архів' }).check()),

  ...WIZARD.map(wizard),
  owner('ads-draft', '/#adshub/campaigns', async (page) => {
    // Reuses the steps of the `launch` entry, which work here because both entries start at the
    // same address.
    await wizard('launch').steps(page)
    await page.getByText('Завантажити ZIP').waitFor()
    await press(page, 'Закрити')
  }),
  campaign('set-detail', 'Детальніше'),
  campaign('set-guide', 'Поставити на паузу'),

  owner('ads-projects', '/#adexport'),
  owner('ads-project-new', '/#adexport', async (page) => {
    await press(page, 'Створити рекламу')
    await page.getByText('Свій ·').first().waitFor()
  }),
]
