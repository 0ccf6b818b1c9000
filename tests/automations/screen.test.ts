/*
 * Works through the automations page, which beforeEach opens signed in at #automations. The tests
 * change rules, switches and texts through the page, often while a route drops, delays or fakes an
 * answer, and then compare what the page shows with what was stored. Routes are set after the page
 * has been opened and before the press that they concern. Tests that also talk to the API sign in
 * once more to get the headers.
 */
import { settled } from '../../scripts/settled.mjs'
import { findOrder } from '../orders/orderPage'
import { answer } from '../questions'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'

test.beforeEach(async ({ page }) => {
  await signIn(page)
  await page.goto('/#automations')
})

test('an example becomes a rule, which comes back when its deletion gets no answer', async ({ page }) => {
  await page.getByText('Мої правила', { exact: true }).last().click()
  await page.getByRole('button', { name: /^Відмова на суму/ }).click()
  await expect(page.getByText('підходить', { exact: true })).toBeVisible()
  // The figure that stands there gives way to the typed one.
  await page.getByLabel('Сума від').click()
  await page.keyboard.type('2000')
  await page.getByRole('button', { name: 'Своя' }).click()
  // "2 днів": the emptied field still counts in days.
  await page.getByLabel('Скільки').fill('')
  await page.getByLabel('Скільки').fill('5')
  // It is not made a second time.
  await loseAnswer(page, '**/api/automations', { times: 1 })
  await page.getByRole('button', { name: 'Увімкнути' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const rule = page.getByRole('listitem', { name: 'Велика відмова — передзвонити' })
  // Both typed figures have to come back in the rule's sentence: 2000 as the lowest sum, and 5
  // with the unit that the field kept while it was empty.
  await expect(rule).toContainText('Коли відмова від посилки (від 2000 грн) → поставити мені задачу, через 5 дн.')
  // Set after the rule has been made and listed, so it is the deletion that gets no answer.
  await page.route('**/api/automations**/**', (route) => route.abort())
  await rule.getByRole('button', { name: 'Видалити' }).click()
  // The alert is awaited first: the row may still be there before the failure arrives, so checking
  // the row alone could pass too early.
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(rule).toBeVisible()
})

test('the bot’s «Старт» gives the alerts somewhere to go', async ({ page, context }) => {
  await expect(page.getByText('Нікуди не надходить').first()).toBeVisible()
  // The link opens a new tab. The wait has to stand before the click, or the event could be
  // missed.
  const opened = context.waitForEvent('page')
  await page.getByRole('link', { name: 'Підключити Telegram' }).click()
  await (await opened).getByRole('button', { name: 'Старт' }).click()
  // Nothing reloads this page after the press in the other tab, so it has to learn of it by
  // itself; the longer limit leaves time for that.
  await expect(page.getByText('Готово — бот уже надіслав підтвердження.')).toBeVisible({ timeout: 10_000 })
  await expect(page.getByText('Нікуди не надходить')).toHaveCount(0)
})

test('a switch of all shops goes back when nothing gets an answer', async ({ page }) => {
  const toggle = page.getByRole('switch', { name: 'Повернення ставити на склад лише вручну' })
  await expect(toggle).not.toBeChecked()
  // The list of shops and the addresses below it both go without an answer, so neither the change
  // nor a new reading can confirm the switch.
  await page.route('**/api/shops**', (route) => route.abort())
  await page.route('**/api/shops/**', (route) => route.abort())
  await toggle.click()
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(toggle).not.toBeChecked()
})

test('a switch that is stored stays so when the list of shops cannot be read again', async ({ page }) => {
  const toggle = page.getByRole('switch', { name: 'Повернення ставити на склад лише вручну' })
  await expect(toggle).not.toBeChecked()
  // This pattern ends at the list itself. Requests to addresses below it still get through, so the
  // change is stored while the reading after it fails.
  await page.route('**/api/shops', (route) => route.abort())
  const reread = page.waitForEvent('requestfailed')
  await toggle.click()
  await reread
  // The switch looks right straight after the press. The check counts only once the page has had
  // time to react to the failed reading, which could turn it back.
  await settled(page, 400)
  await expect(toggle).toBeChecked()
})

test('a switch, and a setting that is chosen before its answer, are both stored', async ({ page }) => {
  const { headers } = await signIn(page)
  const item = page.getByRole('listitem', { name: 'Самі приймати нові замовлення' })
  await item.getByRole('button', { name: 'Налаштувати' }).click()
  // The switch's request stays open until release is called, so the interval is chosen while the
  // first answer is still out.
  const release = await holdAnswers(page, '**/automation/auto-accept')
  await item.getByRole('switch').first().click()
  await item.getByText('1 год', { exact: true }).first().click()
  await expect(item.getByRole('switch').first()).toBeChecked()
  release()
  // The writes end some time after the release, so the stored shop is read again until both are
  // there. «1 год» has to arrive as 60 minutes beside the switch, with neither change overwriting
  // the other.
  await expect(async () => {
    const { shops } = await (await page.request.get('/api/shops', { headers })).json()
    expect(shops[0]).toMatchObject({ auto_accept_new_orders: true, auto_accept_after_min: 60 })
  }).toPass()
})

test('a buyer who asks to cancel has the order cancelled, and the seller is told', async ({ page, context }) => {
  const { headers } = await signIn(page)
  // The message that is looked for in /outbox at the end needs a chat to go to.
  await page.request.patch('/api/me/telegram', { headers, data: { telegram_chat_id: '777' } })
  await page.getByText('Мої правила', { exact: true }).last().click()
  await page.getByRole('button', { name: /^Покупець просить скасувати/ }).click()
  await page.getByRole('button', { name: 'Увімкнути' }).click()
  await expect(page.getByRole('listitem', { name: 'Покупець скасував у чаті' })).toContainText('Працює')

  const waiting = await page.request.get('/api/orders?marketplace=prom&status=waiting', { headers })
  // One order under two names: id picks it in the form at /outside, while order_id is the number
  // that the log and the message show after the #.
  const [{ id, order_id }] = (await waiting.json()).items
  const outside = await context.newPage()
  await outside.goto('/outside')
  const form = outside.locator('form', { hasText: 'Відповідь покупця' })
  await form.getByRole('combobox').selectOption(String(id))
  await form.getByRole('button').click()
  await expect(outside.getByText('Повідомлення надійшло')).toBeVisible()

  await page.getByText('Журнал', { exact: true }).last().click()
  await expect(page.getByRole('listitem').filter({ hasText: `#${order_id}` })).toContainText('Замовлення скасовано')
  await outside.goto('/outbox')
  await expect(outside.getByText(`Скасовано на прохання покупця #${order_id}`)).toBeVisible()
})

test('a text that is not saved yet outlives the folding of its panel, and is what switching on puts to work', async ({
  page,
}) => {
  const item = page.getByRole('listitem', { name: 'Дякувати за замовлення' })
  const text = item.getByRole('textbox')
  await item.getByRole('button', { name: 'Налаштувати' }).click()
  await text.fill('Дякуємо!')
  await item.getByRole('button', { name: 'Налаштувати' }).click()
  await expect(text).toBeHidden()
  await expect(item).toContainText('ще не збережено')
  await item.getByRole('button', { name: 'Налаштувати' }).click()
  await expect(text).toHaveValue('Дякуємо!')
  // «Зберегти» is never pressed in this test. Finding the text again after the reload shows that
  // switching on stored it too.
  await item.getByRole('switch').click()
  await expect(item.getByRole('switch')).toBeChecked()
  await page.reload()
  await item.getByRole('button', { name: 'Налаштувати' }).click()
  await expect(text).toHaveValue('Дякуємо!')
})

test('a text that is typed on while it is saved, in words that the server changes, is no colleague’s', async ({
  page,
}) => {
  // Each save takes at least half a second, so the next text is typed while the one before is
  // still on its way.
  await page.route('**/api/automations/standard/thanks', async (route) => {
    await new Promise((done) => setTimeout(done, 500))
    await route.continue()
  })
  const item = page.getByRole('listitem', { name: 'Дякувати за замовлення' })
  const [text, save] = [item.getByRole('textbox'), item.getByRole('button', { name: 'Зберегти' })]
  await item.getByRole('button', { name: 'Налаштувати' }).click()
  for (const typed of ['Дякуємо, {name}', 'Дякуємо, {name}!', 'Дякуємо, {name}! Чекаємо знову']) {
    await text.fill(typed)
    await save.click()
  }
  // The server turns {name} into {імʼя}, so its answers differ from what was typed. That must
  // neither count as somebody else's edit, which would raise a dialog, nor push the last text out
  // of the field.
  await expect(item).not.toContainText('Скасувати')
  await expect(text).toHaveValue('Дякуємо, {імʼя}! Чекаємо знову')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('who has waybills made by itself is told how many orders that sends at once', async ({ page }) => {
  const turn = page.getByRole('switch', { name: 'Самі створювати ТТН' })
  await turn.click()
  const question = page.getByRole('dialog', { name: /^Створити ТТН і на \d+ прийнят/ })
  await question.getByRole('button', { name: 'Скасувати' }).click()
  await expect(question).toBeHidden()
  await expect(turn).not.toBeChecked()
})

test('who switches a message on again decides about the orders that it has missed', async ({ page }) => {
  const { headers } = await signIn(page)
  const thanks = (enabled: boolean) =>
    page.request.patch('/api/automations/standard/thanks', { headers, data: { enabled } })
  const runs = async () => (await (await page.request.get('/api/automations/runs', { headers })).json()).runs
  // On and off again leaves the rule idle, so the order that is received next is logged as skipped
  // rather than thanked for.
  await thanks(true)
  await thanks(false)
  const order = await findOrder(page, { headers }, 'marketplace=prom', ({ status }) => status === 'pending')
  await page.request.patch(`/api/orders/${order.id}/status`, { headers, data: { status: 'received' } })
  const isOfOrder = ({ order_id, rule }: Record<string, string>) =>
    order_id === order.order_id && rule === 'Подяка за замовлення'
  expect((await runs()).find(isOfOrder)).toMatchObject({ status: 'skipped' })
  // The runs and the order were changed through the API behind the open page, which has to read
  // them anew before it can offer to catch up.
  await page.reload()
  await page.getByRole('switch', { name: 'Дякувати за замовлення' }).click()
  await expect(page.getByRole('dialog')).toContainText('пропущено 1 замовлення. Виконати зараз?')
  await answer(page, 'Виконати')
  await expect(async () => expect((await runs()).find(isOfOrder).status).not.toBe('skipped')).toPass()
})

test('receipts that are switched on again come back to the ФОПи that had them; where nobody knows whose, he is asked', async ({
  page,
}) => {
  const main = page.getByRole('switch', { name: /^Видавати чек, коли покупець забрав посилку \(ручні/ })
  const item = page.getByRole('listitem').filter({ has: main })
  const openItem = () => item.getByRole('button', { name: 'Налаштувати' }).click()
  const first = item.getByRole('switch', { name: 'ФОП Ковальчук О. В.' })
  await openItem()
  // One ФОП of three is chosen here. Switching the main switch off and on later has to bring back
  // this one, not all three.
  await first.click()
  await expect(item).toContainText('1 з 3 ФОПів')
  await main.click()
  await expect(first).not.toBeChecked()
  // Reloading at once could cut off the request that stores the switching off. The reload then
  // shows that the choice outlives the page.
  await settled(page, 400)
  await page.reload()
  // A failure forgets nobody.
  await page.route('**/automation/delivery', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  // The route answers one request with 500, so this press fails and the next one reaches the
  // server.
  await main.click()
  await expect(item).toContainText('Не вдалося змінити')
  await main.click()
  await expect(item).toContainText('1 з 3 ФОПів')
  await openItem()
  // Once the last chosen ФОП is switched off by itself, there is no earlier choice to bring back,
  // so the main switch asks instead of guessing.
  await first.click()
  await expect(main).not.toBeChecked()
  await main.click()
  await expect(page.getByRole('dialog', { name: /^Видавати чеки від усіх ФОПів/ })).toBeVisible()
})
