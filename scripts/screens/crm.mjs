const owner = (key, address, steps) => ({ key, address, account: 'owner@demo.test', steps })
const press = (page, name) => page.getByRole('button', { name }).first().click()
const choose = (page, text) => page.getByText(text).last().click()

async function openBuyer(page) {
  await press(page, /^VIP/)
  await page.locator('tbody:not([inert]), .buyer-cards:not([inert])').waitFor()
  await page.locator('.buyer-name > b, .buyer-card-who > button').first().click()
  await page.getByText('AOV').waitFor()
}

export default [
  owner('customers', '/#customers'),
  owner('customer-card', '/#customers', openBuyer),
  owner('customer-history', '/#customers', async (page) => {
    await openBuyer(page)
    await choose(page, 'Історія')
    await page.locator('.history-row').last().scrollIntoViewIfNeeded()
  }),
  owner('bulk-message', '/#customers', async (page) => {
    await press(page, /^Обрати: /)
    await press(page, 'Розсилка')
  }),
  owner('tasks-month', '/#tasks'),
  owner('tasks-list', '/#tasks', (page) => choose(page, 'Список')),
  owner('task', '/#tasks', async (page) => {
    await choose(page, 'Список')
    await press(page, /^Провести інвентаризацію/)
  }),
  owner('pipelines', '/#pipelines'),
  owner('deal', '/#pipelines', (page) => press(page, /Панорама/)),
  owner('stage', '/#pipelines', (page) => press(page, /^Перемовини/)),
]
