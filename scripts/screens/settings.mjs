const press = (page, name) => page.getByRole('button', { name }).first().click()

const OPENED = {
  profile: async (page) => {
    await press(page, 'Профіль')
    await press(page, 'Змінити пароль')
  },
  security: (page) => press(page, 'Налаштувати'),
  templates: async (page) => {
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

export default [
  ...Object.entries(OPENED).map(([section, steps]) => ({
    key: `settings-${section}`,
    address: `/?settings=${section}#settings`,
    account: 'owner@demo.test',
    steps: async (page) => {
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
      await page.reload()
      await page.getByText('лише читати').waitFor()
    },
  },
]
