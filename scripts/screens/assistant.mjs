/**
 * Lists the pictures of the assistant's panel, its chat, the feature guide and the support chat.
 * Three factories make most entries: one presses buttons in the open panel, one asks a question
 * and one writes to support. The panel is opened by its button, while the guide and the support
 * chat are opened by an event on the window.
 */
const account = 'owner@demo.test'
const address = '/#orders/all'
/**
 * The event's name is put together here and passed in, because the inner function runs in the
 * browser and can't see `name`.
 */
const send = (page, name) => page.evaluate((event) => window.dispatchEvent(new CustomEvent(event)), `kordyx:${name}`)
const press = (page, name) => page.getByRole('button', { name }).first().click()

async function openPanel(page) {
  // A dispatched click skips Playwright's checks that the button is still and uncovered.
  await page.getByRole('button', { name: 'Відкрити помічника' }).dispatchEvent('click')
  await page.getByText('Зараз важливо').waitFor()
}
const inPanel = (key, ...buttons) => ({
  key,
  address,
  account,
  async steps(page) {
    await openPanel(page)
    // The names are pressed in the order given, each once the one before is done: `Далі` can
    // follow only after the tour has begun.
    for (const name of buttons) await press(page.locator('.gb-dock'), name)
  },
})
const ask = (key, question) => ({
  key,
  address,
  account,
  async steps(page) {
    await openPanel(page)
    await page.getByPlaceholder('Запитати Блимаша…').fill(question)
    await page.keyboard.press('Enter')
    // The wait ends at the first button in the conversation, so an answer without one would never
    // be taken as ready.
    await page.getByRole('log', { name: 'Розмова з Блимашем' }).getByRole('button').first().waitFor()
  },
})
const writeToSupport = (key, text, shown) => ({
  key,
  address,
  account,
  async steps(page) {
    await send(page, 'open-support')
    await page.getByPlaceholder('Повідомлення…').fill(text)
    await page.keyboard.press('Enter')
    // `shown` is the message itself when it goes through, or the failure note when the text is
    // `refused`.
    await page.getByRole('dialog', { name: 'Підтримка' }).getByText(shown).first().waitFor()
  },
})

export default [
  inPanel('assistant'),
  inPanel('assistant-chat', 'Виручка за тиждень'),
  inPanel('assistant-reply', 'Відповісти тут'),
  inPanel('assistant-callback', 'Зробіть за мене'),
  inPanel('assistant-tour', 'Провести екскурсію', 'Далі'),
  inPanel('assistant-hint', 'Усі чати'),
  {
    key: 'assistant-start',
    address,
    account: 'new@demo.test',
    steps: (page) => page.getByRole('button', { name: 'Відкрити помічника' }).dispatchEvent('click'),
  },
  { key: 'feature-guide', address, account, steps: (page) => send(page, 'open-feature-guide') },
  {
    key: 'feature-guide-search',
    address,
    account,
    async steps(page) {
      await send(page, 'open-feature-guide')
      await page.getByPlaceholder('Пошук по функціях…').fill('накладна')
    },
  },
  ask('assistant-how', 'Як виписати ТТН Нової Пошти прямо із замовлення?'),
  ask('assistant-failed', 'refused'),
  { key: 'assistant-tucked', address: '/#calls', account, steps: (page) => page.locator('.gb-orb').waitFor() },
  writeToSupport('support', 'Як додати співробітника?', 'Як додати співробітника?'),
  writeToSupport('support-failed', 'refused', 'Не надіслано'),
]
