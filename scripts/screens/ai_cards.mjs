const press = (place, name) => place.getByRole('button', { name }).first().click()
const screen = (key, steps, rest) => ({ key, address: '/#ailisting', account: 'owner@demo.test', steps, ...rest })
const chooseTab = (page, name) => page.getByText(name).last().click()

export default [
  screen('ai-cards'),
  screen('ai-cards-empty', undefined, { account: 'later@demo.test' }),
  screen('ai-cards-refused', async (page) => {
    await page.getByLabel('URL товару').fill('https://shop.example/refused')
    await press(page, 'Завантажити товар')
    await page.getByRole('alert').waitFor()
  }),
  screen('ai-cards-failed', async (page) => {
    await page.route('**/api/listing/**', (route) => route.fulfill({ status: 500, json: {} }))
    await page.reload()
  }),
  screen('ai-cards-manual', (page) => press(page, /Ввести опис і фото/)),
  screen('ai-cards-text', (page) => press(page, 'Відкрити'), { whole: true }),
  screen('ai-cards-photos', async (page) => {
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
    await chooseTab(page, /^Готові \d/)
    await press(page, 'Вибрати кілька')
    await page.getByText('Обрати всі на цій вкладці').click()
    await press(page, /^Рос. версія/)
  }),
  screen('ai-cards-errors', (page) => chooseTab(page, /^Помилки \d/)),
  screen('ai-cards-prom', async (page) => {
    await chooseTab(page, /^Готові \d/)
    await press(page, 'Викласти всі на Prom')
    await page.getByText('коренева').waitFor()
  }),
  screen('ai-cards-rozetka', async (page) => {
    await chooseTab(page, /^Готові \d/)
    await press(page, 'Викласти всі на Розетку')
    await press(page.getByRole('dialog'), 'Змінити')
    await page.getByPlaceholder(/^Пошук категорії/).fill('тер')
  }),
  screen('ai-cards-batch', async (page) => {
    await press(page, 'Картки з прайсу')
    await page.getByRole('dialog').locator('input[type=file]').setInputFiles('docs/samples/supplier-prices.csv')
    await page.getByText('Колонки файлу').waitFor()
  }),
]
