/**
 * Describes the states of the production page as a list of objects, each with a key, an address, a
 * demo account and a steps function that brings an open Playwright page into that state. Plain
 * states come from a helper that only presses buttons by name, first on the page and then in the
 * dialog on top. States that need typed text or altered answers spread the helper's object and put
 * their own steps over it. There the order counts: a route has to be set before the request it
 * answers.
 */
const dialog = (page) => page.getByRole('dialog').last()
const press = (place, name) => place.getByRole('button', { name }).first().click()

/** The screen after these buttons were pressed, one after another, and then those of the dialog that they open. */
const screen = (key, buttons = [], inDialog = [], account = 'owner') => ({
  key: `production-${key}`,
  address: '/#production',
  account: `${account}@demo.test`,
  steps: async (page) => {
    for (const name of buttons) await press(page.locator('.prod-screen'), name)
    // The topmost dialog is looked up anew for each name, so a press that opens a second dialog
    // over the first moves the next press into it.
    for (const name of inDialog) await press(dialog(page), name)
  },
})
const empty = (key, buttons) => screen(key, buttons, [], 'operator')

export default [
  screen('orders'),
  screen('order', [/^SKT-IND/]),
  screen('done', [/^SVCH-PRV Завершено/]),
  screen('new-order', [/^Виробити/]),
  screen('board', ['Конвеєр']),
  screen('stages', ['Конвеєр', 'Етапи']),
  screen('recipes', ['Рецепти']),
  screen('recipe', ['Рецепти', /^SVCH-PRV/]),
  screen('new-recipe', ['Рецепти', /^Рецепт$/]),
  screen('materials', ['Сировина']),
  screen('material', ['Сировина', /^LN-150/]),
  {
    ...screen('new-material'),
    steps: async (page) => {
      await press(page, 'Сировина')
      // The tab and this button share one name; without the narrower place, the first match could
      // be the tab again.
      await press(page.locator('.prod-bar'), 'Сировина')
    },
  },
  {
    ...screen('conflict'),
    // A colleague has changed two of the fields as well.
    steps: async (page) => {
      await press(page, 'Сировина')
      await press(page, /^LN-150/)
      await dialog(page).getByLabel('Мін. залишок').fill('40')
      await dialog(page).getByLabel('Нотатка').fill('Везуть у четвер')
      // Set only after the form was opened and filled, so the form started from the real values
      // and just the later reads bring the colleague's 60 against the typed 40.
      await page.route('**/api/production/materials*', async (route) => {
        // Saving uses the same address, so requests other than GET go on unaltered.
        if (route.request().method() !== 'GET') return route.fallback()
        const answer = await (await route.fetch()).json()
        const theirs = {
          reorder_point: 60,
          note: 'Постачальник переніс доставку на наступний тиждень, дзвонити Оксані',
        }
        // Changes each item, which spares finding the open one; `theirs` is spread last so that it
        // wins.
        await route.fulfill({ json: { ...answer, items: answer.items.map((one) => ({ ...one, ...theirs })) } })
      })
      await press(dialog(page), 'Зберегти')
      await page.getByText('Хтось щойно змінив те саме').waitFor()
    },
  },
  screen('count', ['Сировина', 'Інвентаризація']),
  screen('counts', ['Сировина', 'Інвентаризація'], ['Історія актів']),
  screen('purchases', ['Сировина', 'Закупівлі']),
  screen('purchase', ['Сировина', 'Закупівлі', /^#\d+ Частково/]),
  screen('new-purchase', ['Сировина', 'Закупівлі', /^Закупка$/]),
  screen('suppliers', ['Сировина', 'Постачальники']),
  screen('supplier', ['Сировина', 'Постачальники', /Поліський/]),
  screen('supplier-editor', ['Сировина', 'Постачальники', /Поліський/], ['Редагувати']),
  screen('documents', ['Документи']),
  screen('document', ['Документи', /^Видаткова/]),
  screen('new-document', ['Документи', /^Накладна$/]),
  {
    ...screen('failed'),
    steps: async (page) => {
      await page.route('**/api/production/materials*', (route) => route.fulfill({ status: 500, json: {} }))
      // Drops what was loaded before the route existed; the route itself outlives the reload.
      await page.reload()
      await press(page, 'Сировина')
    },
  },
  screen('expenses', ['Витрати']),
  {
    ...screen('expiring'),
    steps: (page) =>
      page
        .getByText(/прострочено/)
        .first()
        .click(),
  },
  empty('guide'),
  empty('no-purchases', ['Сировина', 'Закупівлі']),
  empty('no-expenses', ['Витрати']),
]
