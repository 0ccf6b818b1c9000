/*
 * Lists the pictures of buyers, bulk messages, tasks and the sales pipelines. Helpers open a
 * buyer, a task or an action of an order, and entries build on them with one or two more clicks.
 * Failures come either from a shared helper that reloads the page or from a route set before the
 * click that asks. The conflict entry is the most delicate: it edits a task in the form while the
 * same task is changed through the service.
 */
import { openOrder, reloadWithout } from '../shotSteps.mjs'

const owner = (key, address, steps) => ({ key, address, account: 'owner@demo.test', steps })
const press = (page, name) => page.getByRole('button', { name }).first().click()
/**
 * Takes the last match, while `press` takes the first; swapping them may hit another element of
 * the same name.
 */
const choose = (page, text) => page.getByText(text).last().click()

async function openBuyer(page) {
  await press(page, /^VIP/)
  // Waits until the filtered list is no longer inert, so the click below doesn't land on a row
  // about to be replaced. Each pair of selectors covers both layouts, the table and the cards.
  await page.locator('tbody:not([inert]), .buyer-cards:not([inert])').waitFor()
  await page.locator('.buyer-name > b, .buyer-card-who > button').first().click()
  // This label belongs to the loaded card, so steps that follow can count on its contents.
  await page.getByText('AOV').waitFor()
}
async function openBuyersTab(page, tab) {
  await openBuyer(page)
  // Kept to the dialog, because the page behind it may hold the same word.
  await page.getByRole('dialog').getByText(tab).last().click()
}
async function sendBulk(page, answer) {
  // Playwright dismisses a browser dialog that nobody listens for, which would call the sending
  // off. The listener therefore comes before the button that asks.
  page.on('dialog', (question) => question.accept())
  // No SMS goes out: the answer is made up, and its counts decide between the sent and the refused
  // picture.
  await page.route('/api/sms/bulk*', (route) => route.fulfill({ json: answer }))
  await press(page, /^Обрати: /)
  await press(page, 'Розсилка')
  await press(page, /^Надіслати SMS/)
  // The digit fits both results, one sent or none.
  await page.getByText(/^Надіслано \d/).scrollIntoViewIfNeeded()
}
async function openTask(page) {
  // The task is looked for by name in the list view, so the view is switched first.
  await choose(page, 'Список')
  await press(page, /^Провести інвентаризацію/)
}
async function chooseInOrder(page, action) {
  await openOrder(page)
  await press(page, 'Ще дії')
  await page.getByRole('menuitem', { name: action }).click()
}

export default [
  owner('customers', '/#customers'),
  owner('customers-failed', '/#customers', (page) => reloadWithout(page, '**/api/customers*')),
  owner('customers-none', '/#customers', (page) => page.getByRole('searchbox').first().fill('Нікого')),
  owner('customer-card', '/#customers', openBuyer),
  owner('customer-card-failed', '/#customers', async (page) => {
    // Only an address that ends in a buyer's number fails, so the list behind the card stays. The
    // card is read on the click, and no reload is needed.
    await page.route(/\/api\/customers\/\d+$/, (route) => route.fulfill({ status: 500, json: {} }))
    // `openBuyer` can't be used here, as it waits for a label that a failed card doesn't show.
    await page.locator('.buyer-name > b, .buyer-card-who > button').first().click()
    await page.getByRole('dialog').getByRole('alert').waitFor()
  }),
  owner('customer-history', '/#customers', async (page) => {
    await openBuyersTab(page, 'Історія')
    await page.locator('.history-row').last().scrollIntoViewIfNeeded()
  }),
  owner('customer-notes', '/#customers', (page) => openBuyersTab(page, 'Замітки')),
  owner('customer-tags', '/#customers', (page) => openBuyersTab(page, /^Теги/)),
  owner('customer-task', '/#customers', async (page) => {
    await openBuyer(page)
    await page.getByRole('dialog').getByRole('button', { name: 'Задача' }).click()
  }),
  owner('bulk-message', '/#customers', async (page) => {
    await press(page, /^Обрати: /)
    await press(page, 'Розсилка')
  }),
  owner('bulk-message-sent', '/#customers', (page) => sendBulk(page, { sent: 1, failed: 0 })),
  owner('bulk-message-refused', '/#customers', (page) => sendBulk(page, { sent: 0, failed: 1 })),
  owner('tasks-month', '/#tasks'),
  owner('tasks-list', '/#tasks', (page) => choose(page, 'Список')),
  owner('tasks-failed', '/#tasks', (page) => reloadWithout(page, '**/api/tasks*')),
  {
    key: 'tasks-empty',
    address: '/#tasks',
    account: 'operator@demo.test',
    steps: (page) => choose(page, 'Список'),
  },
  owner('task', '/#tasks', openTask),
  owner('task-edit', '/#tasks', async (page) => {
    await openTask(page)
    await press(page, 'Редагувати')
  }),
  owner('task-conflict', '/#tasks', async (page) => {
    // The wait starts along with the opening, not after it, so a quick answer isn't missed. Its
    // address holds the number of the task, which the steps don't know otherwise.
    const [answer] = await Promise.all([page.waitForResponse(/\/api\/tasks\/\d+$/), openTask(page)])
    const address = answer.url()
    await press(page, 'Редагувати')
    const title = page.getByRole('dialog').getByRole('textbox').first()
    // The title is changed but not saved, so the form still rests on the task as it was read.
    await title.fill('Інвентаризація: лише дрібний товар')
    // Plays the other person: the same task gets another title past the open form, and the save
    // below then meets the conflict.
    await page.evaluate((task) => {
      const headers = {
        Authorization: `Bearer ${localStorage.getItem('kordyx_token')}`,
        'Content-Type': 'application/json',
      }
      // Returned so that `evaluate` waits for the change to be answered; otherwise the save below
      // could come first.
      return fetch(task, { method: 'PATCH', headers, body: JSON.stringify({ title: 'Інвентаризація всього складу' }) })
    }, address)
    await page.getByRole('dialog').getByRole('button', { name: 'Зберегти' }).click()
    await page.getByText('Хтось щойно змінив те саме').waitFor()
  }),
  owner('pipelines', '/#pipelines'),
  owner('pipelines-failed', '/#pipelines', (page) => reloadWithout(page, '**/api/pipelines*')),
  { key: 'pipelines-empty', address: '/#pipelines', account: 'operator@demo.test' },
  owner('deal', '/#pipelines', (page) => press(page, /Панорама/)),
  owner('deal-edit', '/#pipelines', async (page) => {
    // The deal is opened before its edit button is looked for, as in the `deal` entry.
    await press(page, /Панорама/)
    await press(page, 'Редагувати')
  }),
  owner('deal-new', '/#pipelines', (page) => press(page, 'Нова угода')),
  owner('deal-of-order', '/#orders/all', (page) => chooseInOrder(page, 'У воронку')),
  owner('stage', '/#pipelines', (page) => press(page, /^Перемовини/)),
  owner('stage-new', '/#pipelines', (page) => press(page, 'Додати стадію')),
]
