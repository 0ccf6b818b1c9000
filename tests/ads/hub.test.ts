/*
 * Drives the ads hub in a browser: the campaign wizard, spend fields, landings, product filters
 * and the creatives queue. Sign-in runs before each test; a test that also calls the API directly
 * signs in again to get the request headers. Slow answers are staged with a route handler that
 * waits on a promise until the test calls `answer()`, so the order of user action and answer is
 * fixed and not left to timing. Such routes must stand before the press that sends the request,
 * and a wait for a response must begin before whatever causes it.
 */
import type { Page } from '@playwright/test'
import { settled } from '../../scripts/settled.mjs'
import { expect, loseAnswer, signIn, test } from '../service'

test.beforeEach(({ page }) => signIn(page))
/**
 * A string name matches any part of a button's name, without regard to case, so several buttons
 * may fit. Taking the last in document order avoids the error that Playwright raises for an
 * ambiguous click.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click()

test('a campaign is assembled past a forbidden phrase and launched, and a refused spend stays typed', async ({
  page,
}) => {
  await page.goto('/#adshub/campaigns')
  await press(page, 'Нова кампанія')
  const wizard = page.getByRole('dialog')
  await wizard.getByRole('combobox').selectOption('3')
  await press(page, 'Далі')
  await press(page, /Гаряче до вечора/)
  // Every text that is made costs money: looking back at the creatives asks for no second one.
  let asked = 0
  // The placeholder is replaced at once, because a promise runs its executor synchronously; from
  // then on `answer()` lets the held request go.
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/campaigns/texts', async (route) => {
    asked++
    await held
    await route.continue()
  })
  await press(page, 'Далі')
  await expect(wizard.getByText('Пишемо тексти — до хвилини')).toBeVisible()
  // Leaves the texts step and comes back while the first request is still held. A step that asked
  // anew on entry would raise `asked` to 2 here.
  await wizard.getByRole('button', { name: /^Креативи/ }).click()
  await press(page, 'Далі')
  answer()
  await expect(wizard.getByLabel('Заголовок 1')).not.toHaveValue('')
  expect(asked).toBe(1)
  await wizard.getByLabel('Заголовок 1').fill('Вилікує застуду')
  await expect(wizard.getByText('«Вилікує» — Медичні обіцянки заборонені')).toBeVisible()
  await expect(wizard.getByRole('button', { name: 'Далі' })).toBeDisabled()
  await wizard.getByLabel('Заголовок 1').fill('Гаряче до вечора')
  // The second click of the pair must not carry the wizard past the budget step, whose text is
  // looked for next.
  await wizard.getByRole('button', { name: 'Далі' }).dblclick()
  // The daily budget follows a price that was typed just before, too.
  await expect(wizard.getByText(/на день на кожен креатив/)).toBeVisible()
  const currency = wizard.getByLabel('Валюта рекламного кабінету')
  await expect(currency).toHaveValue('UAH')
  await currency.selectOption('USD')
  // `Готово` follows with no pause, so a total that lags behind the typed price would show up as
  // another daily sum.
  await wizard.getByLabel('Ціна, ₴').fill('99999')
  await press(page, 'Готово')
  await expect(wizard.getByText(/utm_content=07$/)).toBeVisible()
  await expect(wizard.getByText('$20,00 на день')).toBeVisible()
  await press(page, 'Я запустив')

  const spend = page.getByLabel('Витрата сьогодні №07')
  // Only the first save is refused; the second Enter below reaches the service.
  await page.route('**/spend', (route) => route.fulfill({ status: 500 }), { times: 1 })
  await spend.fill('3,40')
  await spend.press('Enter')
  await expect(page.getByText('Помилка', { exact: true })).toBeVisible()
  await expect(spend).toHaveValue('3,40')
  await expect(spend).toHaveAttribute('aria-invalid', 'true')
  // Nothing is typed again before this Enter, so the total of $3,40 proves that the field kept a
  // value that can still be sent.
  await spend.press('Enter')
  await expect(page.getByText('всього $3,40')).toBeVisible()
  // The evening's figure takes the place of the morning's.
  await spend.click()
  // Typed by key because `fill` would clear the field first. Here the click itself has to make the
  // new figure replace the old: 5,2 added to a standing 3,40 could not give $5,20.
  await page.keyboard.type('5,2')
  await spend.press('Enter')
  await expect(page.getByText('всього $5,20')).toBeVisible()
  // Once the campaign is launched, no key of the wizard may stay in the browser, or the next one
  // could start from its leftovers.
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('wizard')))).toEqual([])
})

test('a price typed for one product is not taken for another', async ({ page }) => {
  // An init script runs before the page's own scripts, so the stored choice is there when the app
  // first reads it. A price of 1 hryvnia for product 1 gives the loss that is expected below.
  await page.addInitScript(() =>
    localStorage.setItem('adshub_wizard', JSON.stringify({ projectId: '1', calcIn: { price_uah: '1' } })),
  )
  await page.goto('/#adshub/campaigns')
  await press(page, 'Нова кампанія')
  const wizard = page.getByRole('dialog')
  await expect(wizard.getByText(/^−\$/)).toBeVisible()
  // The sign has to turn positive with the product; the price of 1 carried over to product 2 would
  // be another product's figure. The loss is written with a true minus sign, not a hyphen.
  await wizard.getByRole('combobox').selectOption('2')
  await expect(wizard.getByText(/^\$/)).toBeVisible()
})

test('what is changed in a draft outlasts closing, beside what a colleague saves meanwhile', async ({ page }) => {
  const { headers } = await signIn(page)
  const texts = { primary: ['Заряд на три дні'], headlines: ['Павербанк'], descriptions: [] }
  const data = { project_id: 1, creative_ids: [1], texts, currency: 'USD', per_creative_daily: 5, name: 'Чернетка' }
  const { id } = await (await page.request.post('/api/adshub/campaigns', { headers, data })).json()
  await page.goto('/#adshub/campaigns')
  const wizard = page.getByRole('dialog')
  const headline = wizard.getByLabel('Заголовок 1')
  await press(page, 'Продовжити')
  await press(page, /^Тексти/)
  await headline.fill('Заряд без розетки')
  await press(page, 'Закрити')
  // The colleague's save still holds the old headline and differs only in the daily sum, 9 for 5.
  // Reopening must therefore merge both sides: the headline typed here and the 9 from the service,
  // which for one creative gives $9,00 a day.
  const dearer = { ...data, per_creative_daily: 9 }
  await page.request.put(`/api/adshub/campaigns/${id}`, { headers, data: dearer })
  await press(page, 'Продовжити')
  await expect(headline).toHaveValue('Заряд без розетки')
  await press(page, 'Далі')
  await press(page, 'Готово')
  await expect(wizard.getByText(/utm_content=01$/)).toBeVisible()
  await expect(wizard.getByText('$9,00 на день')).toBeVisible()
  await press(page, 'Закрити')
  // By now the wizard has passed `Готово`, so no unsaved edit stands against the service, and the
  // newer 11 must show.
  await page.request.put(`/api/adshub/campaigns/${id}`, { headers, data: { ...data, per_creative_daily: 11 } })
  await press(page, 'Продовжити')
  await expect(wizard.getByText('$11,00 на день')).toBeVisible()
})

test('with another product a draft becomes a new campaign: closing keeps it, and a lost answer makes it once', async ({
  page,
}) => {
  const { headers } = await signIn(page)
  const texts = { primary: ['Заряд на три дні'], headlines: ['Павербанк'], descriptions: [] }
  const data = { project_id: 1, creative_ids: [1], texts, currency: 'USD', per_creative_daily: 5, name: 'Чернетка' }
  await page.request.post('/api/adshub/campaigns', { headers, data })
  await page.goto('/#adshub/campaigns')
  const wizard = page.getByRole('dialog')
  await press(page, 'Продовжити')
  await wizard.getByRole('button', { name: /^Товар/ }).click()
  // Changing the product of an opened draft is the step that turns it into a new campaign, which
  // is why it is found again under `Нова кампанія` after closing.
  await wizard.getByRole('combobox').selectOption('3')
  await press(page, 'Далі')
  await press(page, /Гаряче до вечора/)
  await press(page, 'Далі')
  const headline = wizard.getByLabel('Заголовок 1')
  await expect(headline).not.toHaveValue('')
  // The space at the end is deliberate: the field gives it back unchanged after closing, while the
  // saved headline is compared without it below.
  await headline.fill('Тепло з собою ')
  await press(page, 'Закрити')
  await press(page, 'Нова кампанія')
  await expect(headline).toHaveValue('Тепло з собою ')
  await press(page, 'Далі')
  await loseAnswer(page, '**/api/adshub/campaigns', { times: 1 })
  await press(page, 'Готово')
  await expect(page.getByText('Сервер не відповідає')).toBeVisible()
  // The second press repeats a request whose outcome the page doesn't know. The list must then
  // hold one campaign with this headline, not two.
  await press(page, 'Готово')
  await expect(wizard.getByText(/utm_content=07$/)).toBeVisible()
  const { items } = await (await page.request.get('/api/adshub/campaigns', { headers })).json()
  expect(items.filter((one: { texts: typeof texts }) => one.texts.headlines[0] === 'Тепло з собою')).toHaveLength(1)
})

test('a scaled group takes its guide away, and Back saves the spend that stands in its field', async ({ page }) => {
  await page.goto('/#adshub/overview')
  await press(page, 'Кампанії')
  await page.getByRole('button', { name: 'Перевести в масштаб' }).first().click()
  await press(page, 'Готово, перевів')
  await expect(page.getByText(/: у Масштабі/)).toBeVisible()
  await expect(page.getByRole('button', { name: 'Готово, перевів' })).toBeHidden()
  const spend = page.getByLabel(/Витрата сьогодні/).first()
  // No Enter follows: going back is what has to send the figure.
  await spend.fill('7,77')
  // Not awaited here, since the request starts only with the step back; waiting for it afterwards
  // could miss a quick answer.
  const saved = page.waitForResponse('**/spend')
  await page.goBack()
  expect((await saved).ok()).toBe(true)
})

test('Back closes the wizard alone, and returns to its tab from where it has led', async ({ page }) => {
  // With an empty project list the wizard has nothing to choose from, and the way to the products
  // is pressed from inside it.
  await page.route('**/api/ads/projects', (route) => route.fulfill({ json: { items: [] } }))
  await page.goto('/#adshub/campaigns')
  const wizard = page.getByRole('dialog', { name: 'Нова кампанія' })
  await press(page, 'Нова кампанія')
  await expect(wizard).toBeVisible()
  await page.goBack()
  await expect(wizard).toBeHidden()
  await expect(page).toHaveURL(/#adshub\/campaigns$/)
  await press(page, 'Нова кампанія')
  await press(page, 'До товарів')
  await expect(page).toHaveURL(/#adshub\/products/)
  await page.goBack()
  await expect(page).toHaveURL(/#adshub\/campaigns$/)
  await expect(page.getByRole('button', { name: 'Нова кампанія' }).last()).toBeVisible()
  await press(page, 'Нова кампанія')
  await expect(wizard).toBeVisible()
  // The wizard is open during the reload, and the tab beneath it must still be the current one.
  await page.reload()
  await expect(page.getByRole('button', { name: 'Кампанії', exact: true })).toHaveAttribute('aria-current', 'true')
})

test('a late answer opens no other landing over the one that is being edited', async ({ page }) => {
  await page.goto('/#adshub/products')
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  // `times: 1` holds the first project's request alone. The second passes freely and opens its
  // editor, after which the first answer arrives late.
  await page.route('**/api/ads/projects', (route) => held.then(() => route.continue()), { times: 1 })
  const buttons = page.getByRole('button', { name: 'Створити рекламу' })
  await buttons.nth(0).click()
  await buttons.nth(1).click()
  const editor = page.getByRole('dialog', { name: /Редактор лендинга/ })
  const name = await editor.getAttribute('aria-label')
  const created = page.waitForResponse('**/api/ads/projects')
  answer()
  await created
  // The check is that nothing changes, and a retrying assertion would pass at once. So the page
  // gets time to act on the late answer before the name is read.
  await settled(page)
  expect(await editor.getAttribute('aria-label')).toBe(name)
})

test('a reload in the middle of a landing keeps the marketplace', async ({ page }) => {
  await page.goto('/#adshub/overview')
  await press(page, 'Лендинги')
  await page.getByRole('button', { name: 'Редагувати' }).first().click()
  await expect(page.getByRole('dialog', { name: /Редактор лендинга/ })).toBeVisible()
  await page.reload()
  await press(page, 'CRM')
  await expect(page).toHaveURL(/#overview\/prom$/)
})

test('the address keeps the tab and its filters, and Back returns to them', async ({ page }) => {
  await page.goto('/#adshub/products?margin=45&mod=prohibited&sort=price&dir=asc')
  // The question mark is followed directly by `mod`, so `margin=45` must have gone from the
  // address.
  await expect(page).toHaveURL(/#adshub\/products\?mod=prohibited&sort=price&dir=asc$/)
  await expect(page.getByRole('row', { name: /ніж складаний/ })).toBeVisible()
  const asked: string[] = []
  // Listening starts after the first list is shown, so its request isn't counted.
  page.on('request', (request) => request.url().includes('/adshub/products?') && asked.push(request.url()))
  await press(page, 'Заборонено')
  await press(page, 'Усі')
  // Two presses, one request: `Заборонено` is already on and asks for nothing, while `Усі` asks
  // without the moderation filter.
  await expect.poll(() => asked).toEqual([expect.not.stringContaining('moderation')])
  await press(page, 'Заборонено')
  await expect(page).toHaveURL(/mod=prohibited/)
  await press(page, 'Результати')
  await expect(page.getByRole('cell', { name: 'Разом' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('row', { name: /ніж складаний/ }).getByRole('button')).toBeDisabled()
})

test('a brief leads to a voiced video in the queue, also where its answer is lost, and a wrong file fails alone', async ({
  page,
}) => {
  await page.goto('/#adshub/creatives')
  await page.getByRole('combobox', { name: 'Товар' }).last().selectOption('1')
  // Every brief that is made costs money: whoever leaves meanwhile finds it there.
  let asked = 0
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/brief/prefill', async (route) => {
    asked++
    await held
    await route.continue()
  })
  await press(page, 'Історії з брифом')
  await expect(page.getByText('Заповнюємо бриф')).toBeVisible()
  // Leaves the tab while the brief is still being written; the answer then arrives with its form
  // out of sight.
  await press(page, 'Результати')
  await expect(page.getByRole('cell', { name: 'Разом' })).toBeVisible()
  const written = page.waitForResponse('**/brief/prefill')
  answer()
  await written
  await settled(page)
  await page.goBack()
  await press(page, 'Історії з брифом')
  await press(page, 'Показати 3 підходи')
  await page.getByRole('radio').first().check()
  // Leaving and returning has used the one brief that was asked for.
  expect(asked).toBe(1)
  await press(page, 'Далі: голос')
  await loseAnswer(page, '**/creatives/motion', { times: 1 })
  await press(page, 'Згенерувати відео')
  await expect(page.getByText('перевірте їх, перш ніж повторювати')).toBeVisible()
  // The page reports a failure, yet the video is in the queue, which is why the message says to
  // look there before repeating.
  await expect(page.getByText('Історія · голос Андрій')).toBeVisible()

  const png = await page.screenshot({ clip: { x: 0, y: 0, width: 8, height: 8 } })
  // Both files hold the same image bytes and go in one choice, so name and type alone tell them
  // apart. The refusal of the first must not stop the second.
  await page.locator('.ah input[type=file]').setInputFiles([
    { name: 'notes.txt', mimeType: 'text/plain', buffer: png },
    { name: 'photo.png', mimeType: 'image/png', buffer: png },
  ])
  await expect(page.getByRole('alert').last()).toHaveText('Лише відео MP4/MOV/WEBM або фото JPEG/PNG/WEBP')
  await expect(page.getByRole('article').filter({ hasText: 'photo.png' })).toBeVisible()
})

test('on a phone the tab of the address is in sight', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await page.goto('/#adshub/results')
  // A ratio of 1 asks for the whole button within the screen; a partly cut one fails.
  await expect(page.getByRole('button', { name: 'Результати' })).toBeInViewport({ ratio: 1 })
})
