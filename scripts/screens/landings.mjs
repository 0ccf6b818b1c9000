const press = (page, name) => page.getByRole('button', { name }).last().click()
const openTab = (name) => (page) => page.getByRole('tab', { name, exact: true }).last().click()

const editor = (key, steps) => ({
  key,
  address: '/#adshub/landings',
  account: 'owner@demo.test',
  steps: async (page) => {
    await press(page, 'Редагувати')
    await page.getByRole('list', { name: 'Блоки сторінки' }).waitFor()
    await steps?.(page)
  },
})

export default [
  editor('landing-blocks'),
  editor('landing-block', (page) => press(page, /^Перший екран/)),
  editor('landing-template', openTab('Шаблон')),
  editor('landing-style', openTab('Стиль')),
  editor('landing-photos', openTab('Фото')),
  editor('landing-seller', openTab('Продавець')),
  editor('landing-published', (page) => press(page, 'Опублікувати')),
  editor('landing-refused', async (page) => {
    await press(page, /^Перший екран/)
    await page.getByLabel('Підзаголовок').fill('Найкращий вибір: вилікує від нудьги')
    await press(page, 'Опублікувати')
  }),
]
