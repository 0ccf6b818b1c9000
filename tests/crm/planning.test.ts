/*
 * Drives the task list and the deal board in a browser, finding controls by their visible
 * Ukrainian labels and checking what the page then shows. A sign-in runs before each test, and the
 * tests rely on demo records such as the stocktaking task. Where timing or failure matters, a test
 * puts a route handler, holdAnswers or loseAnswer between the page and the API. These must be in
 * place before the action whose request they are to catch, and a held answer is let go only once
 * the state in between has been seen.
 */
import type { Route } from '@playwright/test'
import { findOrder, openOrder, panel } from '../orders/orderPage'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'

// The promise is returned so that a test waits for the sign-in. Its result is dropped here, so a
// test that needs the request headers calls signIn again.
test.beforeEach(({ page }) => signIn(page))

test('a day of the calendar begins a task, which a failure does not lose and its chip ticks off', async ({ page }) => {
  // With a dialog listener attached Playwright no longer dismisses dialogs itself, so the listener
  // has to answer them or the page stays blocked.
  page.on('dialog', (alert) => alert.accept())
  await page.goto('/#tasks')
  await page.getByRole('button', { name: 'Наступний місяць' }).click()
  // The space after 20 ends the day number, so a label where more digits follow, such as 2026,
  // does not match.
  await page.getByRole('button', { name: /^Нова задача на 20 / }).click()
  // Typing goes to whatever has focus, so this also requires that the press on the day has put the
  // cursor in the title field.
  await page.keyboard.type('Забрати зразки')
  const title = page.getByLabel('Нова задача', { exact: true })
  // Holds back the refusal until the next title stands in the field. The failure thus meets text
  // that is already being typed, which is when restoring the first title could overwrite
  // something.
  async function failOnceNextIsBegun(route: Route) {
    await expect(title).toHaveValue('зважити')
    await route.fulfill({ status: 500 })
  }
  // Only the first request is refused; the later press on the add button reaches the server.
  await page.route('**/api/tasks', failOnceNextIsBegun, { times: 1 })
  await title.press('Enter')
  await expect(title).toHaveValue('')
  // The wait for the dialog starts together with the typing, because the last letter typed is what
  // lets the handler answer. Started afterwards, it could miss the event.
  await Promise.all([page.waitForEvent('dialog'), page.keyboard.type('зважити')])
  await page.getByRole('button', { name: 'Додати', exact: true }).click()
  // The refused title comes back in front of the newer text, joined by a comma: the two entries
  // end as one task, and neither is lost.
  const chip = page.getByRole('button', { name: '09:00 Забрати зразки, зважити' })
  await chip.click()
  await expect(chip).toHaveAttribute('aria-pressed', 'true')
})

test('a task whose answer was lost is looked for, and not called a failure', async ({ page }) => {
  // Collects the browser dialogs that the page raises. It must still be empty at the end, since a
  // lost answer is to be told in the page's own alert and not as a failure.
  const told: string[] = []
  page.on('dialog', (alert) => {
    told.push(alert.message())
    return alert.accept()
  })
  await page.goto('/#tasks')
  const title = page.getByLabel('Нова задача', { exact: true })
  await title.fill('Забрати зразки')
  // The asterisk at the end also covers addresses with a query, so reads of the list wait as well.
  // That keeps the interim notice on screen until release is called.
  const release = await holdAnswers(page, '**/api/tasks*')
  await loseAnswer(page, '**/api/tasks', { times: 1 })
  await title.press('Enter')
  await expect(page.getByRole('alert')).toContainText('Оновлюємо дані')
  release()
  await expect(page.getByRole('alert')).toContainText('Дані оновлено: перевірте їх')
  expect(told).toEqual([])
})

test('a task gets a checklist item and a mention, and keeps its due time', async ({ page }) => {
  await page.goto('/#tasks')
  await page.getByText('Список').last().click()
  await page.getByRole('button', { name: 'Провести інвентаризацію складу', exact: true }).click()
  const dialog = page.getByRole('dialog')
  // The due date is kept as shown, so that it can be compared after the description has been
  // edited and saved.
  const due = await dialog.getByText(/\d\d\.\d\d\.\d{4}/).innerText()
  // The field is focused once for both steps, so the second one arrives only if Enter leaves the
  // cursor where it was.
  await dialog.getByPlaceholder('Додати пункт…').focus()
  for (const step of ['Сфотографувати', 'Зважити']) {
    await page.keyboard.type(step)
    await page.keyboard.press('Enter')
  }
  // The task starts with three items, one of them done, so two more give 1/5. Ticking one makes it
  // 2/5, deleting that ticked one lowers both numbers to 1/4, and undoing brings back the item
  // with its tick: 2/5.
  await expect(dialog.getByText('Чекліст · 1/5')).toBeVisible()
  await dialog.getByRole('button', { name: 'Виконано: Сфотографувати' }).click()
  await expect(dialog.getByText('Чекліст · 2/5')).toBeVisible()
  await dialog.getByRole('button', { name: 'Видалити: Сфотографувати' }).click()
  await expect(dialog.getByText('Чекліст · 1/4')).toBeVisible()
  await page.getByRole('button', { name: 'Скасувати', exact: true }).click()
  await expect(dialog.getByText('Чекліст · 2/5')).toBeVisible()
  await dialog.getByRole('button', { name: 'Редагувати' }).click()
  await dialog.getByLabel(/^Опис/).fill('Рахує @наз')
  await expect(page.getByRole('option', { name: 'Назар Гнатюк' })).toBeVisible()
  for (const key of ['ArrowDown', 'Enter']) await page.keyboard.press(key)
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog.getByText(due)).toBeVisible()
  await expect(dialog.getByText('Рахує @Назар Гнатюк')).toBeVisible()
})

test('a step that is saved after its task was closed does not wait in the field as well', async ({ page }) => {
  await page.goto('/#tasks')
  await page.getByText('Список').last().click()
  const dialog = page.getByRole('dialog')
  const openTask = () => page.getByRole('button', { name: 'Провести інвентаризацію складу', exact: true }).click()
  await openTask()
  // The answer to the added step is held, so the task can be closed while the step is still being
  // saved.
  const release = await holdAnswers(page, '**/api/tasks/*/checklist/add')
  await dialog.getByPlaceholder('Додати пункт…').fill('Зважити')
  await page.keyboard.press('Enter')
  await dialog.getByRole('button', { name: 'Готово' }).click()
  // The dialog must be gone before the answer is released, or the answer would arrive in an open
  // task and test something else.
  await expect(dialog).toHaveCount(0)
  release()
  await openTask()
  await expect(dialog.getByText('Зважити')).toBeVisible()
  // A text lookup does not see what is typed in a field, so the two checks differ: the step is in
  // the list, and no draft of it is left in the input.
  await expect(dialog.getByPlaceholder('Додати пункт…')).toHaveValue('')
})

test('a deal is made with a grouped sum and dragged to another stage', async ({ page }) => {
  await page.goto('/#pipelines')
  await page.getByRole('button', { name: 'Нова угода' }).click()
  // One that is listed first later takes nothing out of sight.
  await page.route('**/api/pipelines', async (route) => {
    // The real answer is fetched and only extended, so the known pipelines stay as the server
    // gives them, with another one ahead of them.
    const { items } = await (await route.fetch()).json()
    await route.fulfill({ json: { items: [{ id: 99, name: 'Опт' }, ...items] } })
  })
  await page.getByLabel('Назва').fill('Пекарня')
  // It is not made before its sum is there.
  await page.keyboard.press('Enter')
  await page.getByLabel(/Сума угоди/).fill('15 000')
  await page.getByRole('button', { name: 'Створити' }).click()
  // The dialog closes after saving, so the new card can be dragged without anything lying over it.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const empty = page.getByRole('region', { name: 'Комплектуємо' })
  await page.getByRole('button', { name: /^Пекарня/ }).dragTo(empty)
  // The stage had no cards, so its heading counts one card and that card's sum. \s also matches
  // the no-break spaces used in formatted numbers.
  await expect(empty).toContainText(/1 · 15\s000\s₴/)
})

test('on a phone a deal moves from its dialog, and a stage with cards asks where they go', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await page.goto('/#pipelines')
  const dialog = page.getByRole('dialog')
  await page.getByRole('button', { name: /Панорама/ }).click()
  // The second press mends the first, which is still on its way.
  for (const stage of ['Комплектуємо', 'Успішно']) await dialog.getByRole('button', { name: stage }).click()
  await expect(dialog.getByText('Закрито')).toBeVisible()
  await dialog.getByRole('button', { name: 'Готово' }).click()

  await page.getByRole('button', { name: /^Нові запити 3/ }).click()
  // A stage with cards takes two presses. The first is answered with a question that names the
  // number of cards; the second goes through once a target stage is chosen, and the cards turn up
  // there.
  await dialog.getByRole('button', { name: 'Видалити' }).click()
  await expect(dialog.getByRole('alert')).toHaveText('У стадії 3 карток — обери куди їх перенести')
  await dialog.getByLabel(/При видаленні/).selectOption({ label: 'Комплектуємо' })
  await dialog.getByRole('button', { name: 'Видалити' }).click()
  await expect(page.getByRole('region', { name: 'Комплектуємо' })).toContainText('Зерно')
})

test('an order gives a task about its buyer and a deal with its sum', async ({ page }) => {
  const order = await findOrder(page, await signIn(page), 'marketplace=prom', () => true)
  // Blanks the buyer's name in both forms that a missing value can take, an empty string and null.
  // It must be set before the order is opened, because the panel reads the record then.
  await page.route(`**/api/orders/${order.id}`, async (route) => {
    const record = await (await route.fetch()).json()
    await route.fulfill({ json: { ...record, client_first_name: '', client_last_name: null } })
  })
  await openOrder(page, order)
  const fromMenu = async (entry: string) => {
    await panel(page).getByRole('button', { name: 'Ще дії' }).click()
    await page.getByRole('menuitem', { name: entry }).click()
  }
  await fromMenu('Задача')
  await page.getByRole('button', { name: 'Запросити відгук' }).click()
  await page.getByRole('button', { name: 'Додати', exact: true }).click()
  await expect(page.getByText('Задачу додано')).toBeVisible()
  await fromMenu('У воронку')
  // The suggested title is kept, because the card on the board is later found by it.
  const title = await page.getByLabel('Назва картки').inputValue()
  expect(title, 'no dash stands for a name that is not known').toMatch(/^Замовлення/)
  await page.getByRole('button', { name: 'Додати', exact: true }).click()
  await expect(page.getByText('Угоду додано')).toBeVisible()
  await page.goto('/#pipelines')
  await expect(page.getByRole('button', { name: title })).toContainText('₴')
})

test('a task about an order leads to it', async ({ page }) => {
  const me = await signIn(page)
  const { order_id } = await findOrder(page, me, 'marketplace=prom', () => true)
  // The link consists of a type, an id and a label. The label is what the list shows as a button,
  // and pressing it puts the id in the search field.
  const about = { linked_type: 'order', linked_id: order_id, linked_label: `#${order_id}` }
  await page.request.post('/api/tasks', { headers: me.headers, data: { title: 'Створити ТТН', ...about } })
  await page.goto('/#tasks')
  await page.getByText('Список').last().click()
  await page.getByRole('button', { name: `#${order_id}` }).click()
  await expect(page.getByRole('searchbox')).toHaveValue(order_id)
})

test('whoever removes one task after another finds the next one under the pointer', async ({ page }) => {
  page.on('dialog', (question) => question.accept())
  await page.setViewportSize({ width: 1280, height: 420 })
  await page.goto('/#tasks')
  await page.getByText('Список').last().click()
  const rows = page.getByRole('list', { name: 'Задачі' }).getByRole('listitem')
  // Locators are looked up anew at each use, and nth counts from zero: this is the fourth row, and
  // after the removal it would be the row that moved up.
  const bin = rows.nth(3).getByTitle('Видалити')
  // Scrolled, the page could also move down.
  await bin.evaluate((button) => button.scrollIntoView({ block: 'center' }))
  // The fifth row's text is read before the removal, since that row is the one expected to slide
  // under the pointer.
  const next = await rows.nth(4).innerText()
  const count = await rows.count()
  await bin.click()
  await expect(rows).toHaveCount(count - 1)
  // The mouse has not moved since the press, so the hovered row is whichever now lies there. The
  // text is compared as innerText because it was read that way.
  await expect(page.locator('.task-list > li:hover')).toHaveText(next, { useInnerText: true })
})
