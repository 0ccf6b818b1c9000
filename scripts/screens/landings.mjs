/**
 * Lists states of the landing editor and of published landings, up to an order sent by a buyer.
 * The builder editor opens a landing and waits for its blocks before further steps; page reads a
 * row's link and goes to the public address. The builder ordered reuses the steps of page and then
 * fills in the form, so it depends on that entry's shape.
 */
const press = (page, name) => page.getByRole('button', { name }).last().click()
const openTab = (name) => (page) => page.getByRole('tab', { name, exact: true }).last().click()

const editor = (key, steps) => ({
  key,
  address: '/#adshub/landings',
  account: 'owner@demo.test',
  steps: async (page) => {
    await press(page, 'Редагувати')
    // The steps that follow take the last matching button, so they must wait until the editor has
    // replaced the list.
    await page.getByRole('list', { name: 'Блоки сторінки' }).waitFor()
    await steps?.(page)
  },
})

/** A published page as its buyers see it; each of the three has a template of its own. */
const page = (template, name) => ({
  key: `landing-page-${template}`,
  address: '/#adshub/landings',
  account: 'owner@demo.test',
  whole: true,
  steps: async (page) => {
    const row = page.getByRole('row', { name })
    // The address is read and visited instead of clicking the link, which keeps the steps in this
    // page even if the link would open a new tab.
    await page.goto(await row.getByRole('link', { name: 'Відкрити' }).getAttribute('href'))
    // Pictures further down are fetched when they come near.
    await page.evaluate(() => {
      // Lazy pictures start to load once they are set to eager, without any scrolling.
      for (const picture of document.images) picture.loading = 'eager'
    })
  },
})

/** The form of a published page after it was sent. */
const ordered = (key, phone, answer) => {
  // Taking whole out here drops it from the new entry, while steps is kept under its own name to
  // be run first.
  const { whole, steps, ...opened } = page('clean', /Постільна/)
  return {
    ...opened,
    key: `landing-${key}`,
    steps: async (buyer) => {
      await steps(buyer)
      await buyer.getByLabel('Імʼя та прізвище').fill('Ірина Коваль')
      await buyer.getByLabel('Телефон').fill(phone)
      await buyer.getByLabel('Місто').fill('Льв')
      // The city is typed in part and then chosen from the suggestions before the branch is filled
      // in.
      await press(buyer, /Львів/)
      await buyer.getByLabel('Відділення Нової Пошти').fill('5')
      // The number must be followed by something that is not a digit: "№5:" fits, "№52" does not.
      await buyer.getByRole('button', { name: /№5\D/ }).first().click()
      await buyer.locator('form .button').click()
      await buyer.getByText(answer).scrollIntoViewIfNeeded()
    },
  }
}

export default [
  page('clean', /Постільна/),
  page('volt', /павербанк/i),
  page('craft', /термокухоль/i),
  editor('landing-blocks'),
  editor('landing-block', (page) => press(page, /^Перший екран/)),
  editor('landing-template', openTab('Шаблон')),
  editor('landing-style', openTab('Стиль')),
  editor('landing-photos', openTab('Фото')),
  editor('landing-seller', openTab('Продавець')),
  editor('landing-add', (page) => press(page, 'Додати блок')),
  editor('landing-confirm', (page) => press(page, 'Згенерувати тексти ШІ')),
  editor('landing-preview', async (page) => {
    const tab = page.getByRole('button', { name: 'Превʼю', exact: true })
    // Below a width of 760 the preview has to be opened by its button; from 760 on the computer
    // view is pressed instead.
    if (page.viewportSize().width < 760) await tab.click()
    else await press(page, 'Компʼютер')
  }),
  editor('landing-published', (page) => press(page, 'Опублікувати')),
  editor('landing-refused', async (page) => {
    await press(page, /^Перший екран/)
    await page.getByLabel('Підзаголовок').fill('Найкращий вибір: вилікує від нудьги')
    await press(page, 'Опублікувати')
  }),
  {
    ...editor('landing-failed'),
    // These steps replace the editor's own, which wait for the list of blocks and would time out
    // if it never came. The route is set before the press that opens the landing, and its pattern
    // ends in /landing, so the request for /landings is not caught.
    steps: async (page) => {
      await page.route('**/landing', (route) => route.fulfill({ status: 500 }))
      await press(page, 'Редагувати')
      await page.getByText('Не вдалося відкрити лендинг').waitFor()
    },
  },
  ordered('order-refused', '067555', /^Вкажіть повний номер/),
  ordered('ordered', '0675554433', /Замовлення прийнято/),
  { key: 'landing-missing', address: '/lp/nemaie' },
]
