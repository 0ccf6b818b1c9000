const press = (page, name) => page.getByRole('button', { name }).first().click()
const screen = (key, steps, account = 'owner@demo.test') => ({ key, address: '/#ailisting', account, steps })

export default [
  screen('ai-cards'),
  screen('ai-cards-empty', undefined, 'later@demo.test'),
  screen('ai-cards-photos', async (page) => {
    await press(page, 'Відкрити')
    await press(page, 'Зробити 6 фото')
    await page.getByRole('button', { name: 'Позначте фото' }).scrollIntoViewIfNeeded()
  }),
  { ...screen('ai-cards-text', (page) => press(page, 'Відкрити')), whole: true },
  screen('ai-cards-prom', async (page) => {
    await page
      .getByText(/^Готові \d/)
      .last()
      .click()
    await press(page, 'Викласти всі на Prom')
    await page.getByText('коренева').waitFor()
  }),
  screen('ai-cards-batch', async (page) => {
    await press(page, 'Картки з прайсу')
    await page.getByRole('dialog').locator('input[type=file]').setInputFiles('docs/samples/supplier-prices.csv')
    await page.getByText('Колонки файлу').waitFor()
  }),
]
