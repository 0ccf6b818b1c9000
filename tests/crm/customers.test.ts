import type { Page, Route } from '@playwright/test'
import type { TimelinePage } from '../../src/crm/timeline'
import { expect, loseAnswer, signIn, test } from '../service'

test.beforeEach(async ({ page }) => {
  await signIn(page)
  await page.goto('/#customers')
})

async function openTab(page: Page, tab: string) {
  await page.getByRole('row').nth(1).getByRole('cell').nth(2).click()
  await page
    .getByRole('dialog')
    .getByText(new RegExp(`^${tab}`))
    .last()
    .click()
}
async function closeCard(page: Page) {
  await page.getByRole('dialog').getByRole('button', { name: 'Закрити' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}
const refuseSaves = (page: Page, status = 500) =>
  page.route(/api\/customers\/\d+$/, (route) =>
    route.request().method() === 'PATCH' ? route.fulfill({ status, json: { detail: 'Збій' } }) : route.continue(),
  )
const notes = (page: Page) => page.getByRole('textbox', { name: 'Замітки' })

test('a note typed just before closing is saved', async ({ page }) => {
  await openTab(page, 'Замітки')
  await notes(page).fill('Дзвонити після обіду')
  const saved = page.waitForResponse((answer) => answer.request().method() === 'PATCH')
  await closeCard(page)
  await saved
  await page.reload()
  await openTab(page, 'Замітки')
  await expect(notes(page)).toHaveValue('Дзвонити після обіду')
})

test('a note that could not be saved says so, and is saved later though its card stays closed', async ({ page }) => {
  await refuseSaves(page)
  await openTab(page, 'Замітки')
  await notes(page).fill('Важливе')
  await expect(page.getByText('Не збережено.')).toBeVisible()
  await closeCard(page)
  await expect(page.getByText('Замітку не збережено')).toBeVisible()
  await page.unrouteAll()
  await page.waitForResponse((answer) => answer.request().method() === 'PATCH' && answer.ok())
  await page.reload()
  await openTab(page, 'Замітки')
  await expect(notes(page)).toHaveValue('Важливе')
})

test('on a slow network typing on is no conflict, and closing the page loses no word', async ({ page }) => {
  await openTab(page, 'Замітки')
  await page.route(/api\/customers\/\d+$/, async (route) => {
    if (route.request().method() === 'GET') await new Promise((done) => setTimeout(done, 1_000))
    await route.continue().catch(() => {})
  })
  await notes(page).fill('Дзвонити')
  await expect(page.getByText('Зберігаю…')).toBeVisible()
  await notes(page).fill('Дзвонити після обіду')
  await expect(page.getByText('Збережено', { exact: true })).toBeVisible()
  await notes(page).fill('Дзвонити після шостої')
  await expect(page.getByText('Зберігаю…')).toBeVisible()
  await page.reload()
  await page.unrouteAll({ behavior: 'ignoreErrors' })
  await openTab(page, 'Замітки')
  await expect(notes(page)).toHaveValue('Дзвонити після шостої')
})

test('a note whose answer was lost is taken back, and is no colleague’s', async ({ page }) => {
  await openTab(page, 'Замітки')
  const before = await notes(page).inputValue()
  await loseAnswer(page, /api\/customers\/\d+$/, { times: 1 })
  await notes(page).fill('Зайве')
  await expect(page.getByText('Збережено', { exact: true })).toBeVisible()
  const saved = page.waitForResponse((answer) => answer.request().method() === 'PATCH')
  await notes(page).fill(before)
  await saved
  await expect(page.getByText('Збережено', { exact: true })).toBeVisible()
  await page.reload()
  await openTab(page, 'Замітки')
  await expect(notes(page)).toHaveValue(before)
})

test('a refused note is not sent again until it is changed', async ({ page }) => {
  await page.clock.install()
  await page.reload()
  await refuseSaves(page, 422)
  const sent: unknown[] = []
  page.on('request', (request) => request.method() === 'PATCH' && sent.push(request.postDataJSON()))
  await openTab(page, 'Замітки')
  await notes(page).fill('Зайве')
  await page.clock.runFor(1_000)
  await expect(page.getByText('сервер не прийняв цей текст')).toBeVisible()
  await page.clock.runFor(12_000)
  await notes(page).fill('Інше')
  await page.clock.runFor(1_000)
  await expect.poll(() => sent).toEqual([{ notes: 'Зайве' }, { notes: 'Інше' }])
})

test('a tag reaches the list; a refused one is taken back and stays typed', async ({ page }) => {
  await openTab(page, 'Теги')
  const field = page.getByRole('textbox', { name: 'Новий тег' })
  await field.fill('сусід')
  await field.press('Enter')
  await expect(page.locator('tbody')).toContainText('сусід')
  await refuseSaves(page)
  await field.fill('друг')
  await field.press('Enter')
  await expect(field).toHaveValue('друг')
  await expect(page.getByRole('button', { name: /^Видалити тег (сусід|друг)/ })).toHaveCount(1)
})

test('the history leads to its order', async ({ page }) => {
  await openTab(page, 'Історія')
  const order = page.getByRole('button', { name: /^Замовлення #/ }).first()
  const [, number = ''] = /#(\S+)/.exec(await order.innerText()) ?? []
  await order.click()
  await expect(page).toHaveURL(/#orders/)
  await expect(page.getByRole('searchbox').first()).toHaveValue(number)
})

test('a page of sleeping buyers gets one message each; a lost answer is not called a refusal', async ({ page }) => {
  page.on('dialog', (question) => question.accept())
  await page
    .getByText(/^Сплячі \d/)
    .last()
    .click()
  await expect(page.getByRole('row').nth(1)).toContainText('Сплячий')
  await page.getByRole('button', { name: 'Виділити всіх на сторінці' }).first().click()
  await page.getByRole('button', { name: 'Розсилка' }).click()
  // A file that is kept beside it has reached nobody.
  await page.getByRole('dialog').getByRole('button', { name: 'CSV' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Закрити' }).last().click()
  await page.getByRole('button', { name: 'Розсилка' }).click()
  // The money ends before the last 20, who get it once there is more.
  const cutShort = async (route: Route) => {
    const { messages, ...body } = route.request().postDataJSON()
    await route.fetch({ postData: { ...body, messages: messages.slice(0, 30) } })
    await route.fulfill({ json: { sent: 30, failed: 20 } })
  }
  await page.route('**/api/sms/bulk-send', cutShort, { times: 1 })
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByText('Надіслано 30 · не доставлено 20')).toBeVisible()
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByText('Надіслано 20', { exact: true })).toBeVisible()
  expect((await (await page.request.get('/outbox')).text()).split('спецпропозиція')).toHaveLength(51)

  await page.getByRole('textbox', { name: /Шаблон/ }).fill('timeout')
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('могли надіслатися')
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByText('Усі обрані вже отримали цей текст')).toBeVisible()

  const text = '{name}, для вас чай у подарунок'
  await page.getByRole('textbox', { name: /Шаблон/ }).fill(text)
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByText('Надіслано 50', { exact: true })).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: 'Закрити' }).last().click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('button', { name: 'Розсилка' }).click()
  await expect(page.getByRole('textbox', { name: /Шаблон/ })).toHaveValue(text)

  // A call leads away in the middle of it.
  await page.getByRole('dialog').getByRole('button', { name: 'Закрити' }).last().click()
  await page.evaluate(() => {
    location.hash = '#calls'
  })
  await expect(page.getByRole('heading', { name: 'Дзвінки' })).toBeVisible()
  await page.goBack()
  await page
    .getByText(/^Сплячі \d/)
    .last()
    .click()
  await expect(page.getByRole('row').nth(1)).toContainText('Сплячий')
  await page.getByRole('button', { name: 'Виділити всіх на сторінці' }).first().click()
  await page.getByRole('button', { name: 'Розсилка' }).click()
  await expect(page.getByText('50 вже отримали цей текст')).toBeVisible()
})

async function writeToPage(page: Page, text: string) {
  await page
    .getByText(/^Сплячі \d/)
    .last()
    .click()
  await expect(page.getByRole('row').nth(1)).toContainText('Сплячий')
  await page.getByRole('button', { name: 'Виділити всіх на сторінці' }).first().click()
  await page.getByRole('button', { name: 'Розсилка' }).click()
  await page.getByRole('textbox', { name: /Шаблон/ }).fill(text)
}

test('the next buyers get a mailing from the same ФОП', async ({ page }) => {
  const data = { provider: 'turbosms', api_token: '0123456789abcdef' }
  await page.request.post('/api/shops/2/sms/setup', { ...(await signIn(page)), data })
  await page.reload()
  page.on('dialog', (question) => question.accept())
  await writeToPage(page, '{name}, знижка 10 %. ФОП Гнатюк')
  const sender = page.getByRole('dialog').getByLabel('ФОП')
  await sender.selectOption('2')
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByText('Надіслано 50', { exact: true })).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: 'Закрити' }).last().click()
  await page.getByRole('button', { name: 'Розсилка' }).click()
  await expect(sender).toHaveValue('2')
})

async function questionBeforeSending(page: Page) {
  const asked = page.waitForEvent('dialog')
  const pressed = page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  const question = await asked
  await question.dismiss()
  await pressed
  return question.message()
}

test('two colleagues who send the same mailing reach each buyer once', async ({ page, secondPage }) => {
  const other = await secondPage()
  await signIn(other, 'manager')
  await other.goto(new URL('/#customers', page.url()).href)
  const text = 'Доброго дня, {name}! До неділі −30 % на все'
  for (const one of [page, other]) {
    one.on('dialog', (question) => question.accept())
    await writeToPage(one, text)
  }
  await page.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(page.getByText('Надіслано 50', { exact: true })).toBeVisible()
  await other.getByRole('button', { name: 'Надіслати SMS (50)' }).click()
  await expect(other.getByText('Усі обрані вже отримали цей текст')).toBeVisible()
  other.removeAllListeners('dialog')
  await other.getByRole('textbox', { name: /Шаблон/ }).fill('{name}, до неділі знижка 30 % на все')
  expect(await questionBeforeSending(other)).toContain('Сьогодні вже отримали іншу розсилку: 50.')
  expect((await (await page.request.get('/outbox')).text()).split('До неділі')).toHaveLength(51)
})

test.describe('where the server does not tell who was written to', () => {
  test.use({ isHosted: true })
  test('a team is told so before a mailing', async ({ page }) => {
    await writeToPage(page, 'Знижка')
    expect(await questionBeforeSending(page)).toContain('кому сьогодні писали колеги')
  })
})

test('the history leads to its chat', async ({ page }) => {
  const { headers } = await signIn(page)
  const read = async (address: string) => (await page.request.get(`/api/${address}`, { headers })).json()
  for (const { id, phone } of (await read('customers?limit=200')).items) {
    const { items }: TimelinePage = await read(`customers/${id}/timeline`)
    const message = items.find((item) => item.kind === 'chat')
    if (!message) continue
    await page.getByPlaceholder('пошук за іменем').fill(phone)
    await expect(page.locator('tbody:not([inert]) tr')).toHaveCount(1)
    await openTab(page, 'Історія')
    await page
      .getByRole('button', { name: /повідомл/ })
      .first()
      .click()
    await expect(page).toHaveURL(/#chats/)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    return expect(page.getByRole('log')).toContainText(message.text)
  }
  throw new Error('No buyer has written')
})
