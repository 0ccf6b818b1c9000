/**
 * Describes the states of the settings page, section by section, and of the page where an outside
 * client asks for access. A table maps the name of a section to the steps that open something in
 * it, and each pair becomes an entry whose address names the section. Further states of the same
 * sections, such as an empty list or a failed answer, are built by a factory that takes the
 * section from the key. Steps end by waiting for a text or an element that belongs to the finished
 * state.
 */
const press = (page, name) => page.getByRole('button', { name }).first().click()

/**
 * A key here is used twice, in the entry's key and in the address, so it must be the name that the
 * address expects for that section.
 */
const OPENED = {
  profile: async (page) => {
    await press(page, 'Профіль')
    await press(page, 'Змінити пароль')
  },
  security: (page) => press(page, 'Налаштувати'),
  templates: async (page) => {
    // The braces are plain text in an ordinary string: they reach the field as typed.
    await page.getByPlaceholder('Текст').fill('{name}, оплатіть, будь ласка: {pay_link}')
    await page.getByText('Показувати на кнопці Viber').click()
    await page.getByRole('figure').waitFor()
  },
  kb: (page) => press(page, 'Способи оплати'),
  team: (page) => press(page, 'Редагувати'),
  referral: (page) => page.getByText('Твоє посилання').waitFor(),
  callback: (page) => page.getByText('Коли зручно').waitFor(),
  journal: (page) => page.getByText('(власник)').first().waitFor(),
  interface: (page) => page.getByText('Канали продажу').waitFor(),
  ai_connect: (page) => press(page, 'Створити ключ'),
  api: (page) => page.getByText('без програміста').waitFor(),
}

/**
 * The part of the key before the first hyphen is the section: 'templates-list' opens templates,
 * and 'ai_connect-none' opens ai_connect, as an underscore does not split.
 */
const section = (key, steps, account = 'owner@demo.test') => ({
  key: `settings-${key}`,
  address: `/?settings=${key.split('-')[0]}#settings`,
  account,
  steps,
})
const shownSection = (page) => page.locator('.settings-section')

export default [
  ...Object.entries(OPENED).map(([section, steps]) => ({
    key: `settings-${section}`,
    address: `/?settings=${section}#settings`,
    account: 'owner@demo.test',
    steps: async (page) => {
      // Holds the steps back until the heading is of another section than the profile, so that
      // they do not press buttons of the wrong one. The profile itself is left out, since its own
      // heading would not pass this test.
      if (section !== 'profile') await page.locator('.settings-section h2', { hasNotText: 'Профіль' }).waitFor()
      await steps(page)
    },
  })),
  {
    key: 'consent',
    address: '/connect-ai?req=shown',
    account: 'owner@demo.test',
    steps: async (page) => {
      const json = { client_name: 'Claude', redirect_host: 'claude.ai' }
      await page.route('**/api/oauth/request/*', (route) => route.fulfill({ json }))
      // The page asked about the request when it first opened, so it has to ask again to get the
      // answer set above.
      await page.reload()
      await page.getByText('лише читати').waitFor()
    },
  },
  {
    key: 'consent-expired',
    address: '/connect-ai?req=none',
    account: 'owner@demo.test',
    steps: (page) => page.getByRole('alert').waitFor(),
  },
  section('team-new', (page) => press(page, 'Додати адміністратора')),
  section('team-none', (page) => shownSection(page).getByText('Адміністраторів ще немає').waitFor(), 'demo@demo.test'),
  section('templates-list', async (page) => {
    await press(page, 'Редагувати')
    await press(page, 'Скасувати')
    // Scrolling waits for the article to exist, so no separate wait follows the cancelled edit.
    await page.getByRole('article').last().scrollIntoViewIfNeeded()
  }),
  section('kb-answer', async (page) => {
    await page.getByLabel('Питання покупця').fill('Коли відправите, якщо замовлю сьогодні?')
    await press(page, 'Перевірити')
    await page.getByText('Вітаю!').scrollIntoViewIfNeeded()
  }),
  section('api-key', async (page) => {
    await page.getByLabel('Назва ключа').fill('BAS')
    await press(page, 'Створити ключ')
    await page.getByLabel('Ваш ключ').scrollIntoViewIfNeeded()
  }),
  section('ai_connect-none', (page) => page.getByText('Поки нічого').scrollIntoViewIfNeeded(), 'demo@demo.test'),
  section('journal-failed', async (page) => {
    await page.route('**/api/action-log', (route) => route.fulfill({ status: 500, json: {} }))
    await page.reload()
    // The section is chosen again by hand after the reload, before its failed answer can be shown.
    await press(page, 'Журнал дій')
    await page.getByText('Спробувати ще раз').waitFor()
  }),
]
