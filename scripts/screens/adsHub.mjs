const owner = (key, address, steps) => ({ key, address, account: 'owner@demo.test', steps })
const press = (page, name) => page.getByRole('button', { name }).last().click()
const TABS = ['overview', 'products', 'landings', 'creatives', 'campaigns', 'results', 'settings']

async function openBudget(page) {
  await press(page, 'Нова кампанія')
  await page.getByRole('dialog').getByRole('combobox').selectOption('1')
  await press(page, 'Далі')
  await press(page, /^№01/)
  await press(page, 'Далі')
  await press(page, 'Далі')
  await page.getByText('Це ціль для кожного креативу').waitFor()
}

export default [
  ...TABS.map((tab) => owner(`ads-${tab}`, `/#adshub/${tab}`)),
  owner('ads-motion', '/#adshub/creatives', async (page) => {
    await page.getByRole('combobox', { name: 'Товар' }).last().selectOption('1')
    await page.getByText('Фірмовий').scrollIntoViewIfNeeded()
  }),
  owner('ads-library', '/#adshub/creatives', (page) => page.getByText('Новий креатив').scrollIntoViewIfNeeded()),
  owner('ads-budget', '/#adshub/campaigns', openBudget),
  owner('ads-projects', '/#adexport'),
]
