export default [
  {
    key: 'kit',
    address: '/kit.html',
    whole: true,
    steps: (page) => page.getByText('GlassRangeCalendar').waitFor(),
  },
  { key: 'kit-modal', address: '/kit.html?only=overlays', steps: (page) => page.getByText('Картка').click() },
  {
    key: 'kit-menu',
    address: '/kit.html?only=buttons',
    steps: (page) => page.getByTitle('Ще', { exact: true }).first().click(),
  },
  { key: 'kit-lists', address: '/kit.html?only=lists', whole: true },
  { key: 'kit-forms', address: '/kit.html?only=forms', whole: true },
  {
    key: 'kit-form-dialog',
    address: '/kit.html?only=forms',
    steps: async (page) => {
      await page.getByRole('button', { name: 'Прихід товару' }).click()
      await page.getByRole('button', { name: 'Зберегти' }).click()
      await page.getByText('Вкажіть назву').waitFor()
    },
  },
  { key: 'kit-choices', address: '/kit.html?only=choices', whole: true },
  { key: 'kit-dates', address: '/kit.html?only=dates', whole: true },
  { key: 'kit-brands', address: '/kit.html?only=brands', whole: true },
  {
    key: 'kit-period',
    address: '/kit.html?only=dates',
    steps: (page) => page.getByTitle('Свій діапазон дат').last().click(),
  },
  {
    key: 'kit-labels',
    address: '/kit.html?only=brands',
    steps: (page) => page.getByRole('button', { name: 'Друк штрих-коду' }).click(),
  },
  { key: 'kit-service', address: '/kit.html?only=service', whole: true },
]
