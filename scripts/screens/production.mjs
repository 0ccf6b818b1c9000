const press = (page, name) => page.locator('.prod-screen').getByRole('button', { name }).first().click()

/** The screen after these buttons were pressed, one after another. */
const screen = (key, buttons = [], account = 'owner') => ({
  key: `production-${key}`,
  address: '/#production',
  account: `${account}@demo.test`,
  steps: async (page) => {
    for (const name of buttons) await press(page, name)
  },
})

export default [
  screen('orders'),
  screen('order', [/^SKT-IND/]),
  screen('done', [/^SVCH-PRV Завершено/]),
  screen('board', ['Конвеєр']),
  screen('recipe', ['Рецепти', /^SVCH-PRV/]),
  screen('materials', ['Сировина']),
  screen('material', ['Сировина', /^LN-150/]),
  screen('count', ['Сировина', 'Інвентаризація']),
  screen('purchase', ['Сировина', 'Закупівлі', /^#\d+ Частково/]),
  screen('supplier', ['Сировина', 'Постачальники', /Поліський/]),
  screen('document', ['Документи', /^Видаткова/]),
  screen('new-document', ['Документи', /^Накладна$/]),
  {
    ...screen('failed'),
    steps: async (page) => {
      await page.route('**/api/production/materials*', (route) => route.fulfill({ status: 500, json: {} }))
      await page.reload()
      await press(page, 'Сировина')
    },
  },
  screen('expenses', ['Витрати']),
  { ...screen('guide', [], 'mode'), steps: (page) => page.getByRole('button', { name: 'Зберегти вибір' }).click() },
]
