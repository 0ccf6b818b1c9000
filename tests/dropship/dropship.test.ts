/*
 * Follows goods from the stock page through a dropper's public link to the owner's panel and the
 * storekeeper's list, and checks payouts, late answers and layout that must hold still. The small
 * helpers find a demo link, open the panel in its dropship view and fill in the buyer's form; the
 * tests do the submitting. One page often plays both sides in turn, so what is observed about the
 * dropper has to be checked before the panel opens. Held answers and the installed clock make
 * delays repeatable.
 */
import type { Page } from '@playwright/test'
import type { DropperLinkRecord, DropperOrderRecord } from '../../src/dropship/dropper'
import { answer } from '../questions'
import { expect, holdAnswers, signIn, test } from '../service'
import { button, dialog, openStock } from '../stock/stockPage'

/**
 * Signs in and passes the result on as the request's options, then takes the first link whose name
 * begins with the given text. The cast relies on such a demo link being there.
 */
async function demoLink(page: Page, name: string) {
  const { links } = await (await page.request.get('/api/dropper-links', await signIn(page))).json()
  return links.find((link: DropperLinkRecord) => link.name.startsWith(name)) as DropperLinkRecord
}
async function openPanel(page: Page) {
  // An init script runs before the page's own scripts on each load, so the app finds the view
  // already chosen. It has to be added before goto.
  await page.addInitScript(() => localStorage.setItem('orders_view_mode', 'dropship'))
  await page.goto('/#orders')
}
/**
 * The city comes first, because the branch field is usable only after a city was picked from the
 * list. Typed text alone is not a choice.
 */
async function pickPlace(page: Page, city: string, branch: string) {
  await page.getByPlaceholder(city).fill('Льв')
  await page.getByRole('option', { name: /м\. Львів/ }).click()
  await page.getByPlaceholder(branch).click()
  await page.getByRole('option').first().click()
}
/**
 * Fills in everything but does not submit, so a caller can still change or check the form. The
 * last field is the sum to collect on delivery, typed with a grouping space.
 */
async function fillBuyer(page: Page, name: string) {
  await page.getByPlaceholder('ПІБ отримувача').fill(name)
  await page.getByPlaceholder('Телефон').fill('380671234567')
  await pickPlace(page, 'Місто отримувача', 'Відділення отримувача')
  await page.getByPlaceholder(/наклад/).fill('4 200')
}

test('from ticked goods over a prepaid cart to the storekeeper', async ({ page }) => {
  await openStock(page)
  await page.getByPlaceholder('Пошук: артикул або назва').fill('OLV-50')
  // Waits for the search to narrow the list to one row; ticking earlier could hit a product of the
  // unfiltered list.
  await expect(page.locator('.stock-row')).toHaveCount(1)
  await page.locator('.stock-table > ul .kx-check').click()
  await button(page, 'Створити посилання для дропера').click()
  await dialog(page).getByPlaceholder('Назва дропера').fill('Оксана')
  // The price has a decimal comma on purpose: two pieces at 200,5 come to 401, which the bank link
  // is checked for further down.
  await dialog(page).getByPlaceholder('грн', { exact: true }).fill('200,5')
  await dialog(page).getByRole('switch').click()
  await button(dialog(page), / · …/).first().click()
  await button(dialog(page), 'Створити посилання').click()
  const address = await page.getByLabel('Готово — надішліть').inputValue()

  await page.goto(address)
  await button(page, /^Вигрузка товарів/).click()
  await page.getByLabel('Націнка, %').click()
  await page.keyboard.type('25')
  // The equals sign and the end anchor leave no room for digits of an earlier value before or
  // after 25.
  await expect(page.getByLabel('Посилання на вигрузку')).toHaveValue(/markup=25$/)
  // Records each request from here on that carries an authorization header. The owner is still
  // signed in within this browser, and none of that may go along with the dropper's requests.
  const signed: string[] = []
  page.on('request', (asked) => 'authorization' in asked.headers() && signed.push(asked.url()))
  await page.getByPlaceholder('Встав свій NP API-ключ сюди').fill('key')
  await pickPlace(page, 'Почни вводити місто', 'Відділення / поштомат')
  await button(page, 'Зберегти').click()
  await expect(page.getByText('Підключи свій ключ')).toBeHidden()
  await button(page, '+ У кошик').click()
  // Raises the quantity to two, which makes the whole sum 401.
  await button(page, 'Більше').click()
  await fillBuyer(page, 'Мельник Ольга')
  await button(page, 'Оформити замовлення').click()
  await expect(page.getByText('оплатіть його в «Мої замовлення»')).toBeVisible()
  await button(page, 'Очікує оплату · реквізити').click()
  const bankLink = await page.getByRole('link', { name: 'Оплатити в банку' }).getAttribute('href')
  // The last part of the link is base64url text with the currency and sum on one line. The line
  // break in the expected text rules out a longer number such as 4010, and a missing link gives an
  // empty string that fails the check.
  expect(Buffer.from(bankLink?.split('/').at(-1) ?? '', 'base64url').toString()).toContain('UAH401\n')
  await button(page, 'Я оплатив').click()
  await expect(page.getByText('Оплату надіслано — чекаємо підтвердження')).toBeVisible()
  // Has to be read before the panel opens, because the listener stays attached and would go on to
  // record the owner's requests.
  expect(signed).toEqual([])

  await openPanel(page)
  await button(page, 'Оксана (1)').click()
  await expect(page.getByText('наложка 4 200 грн')).toBeVisible()
  await button(page, 'Оплату отримано — створити ТТН').click()
  await answer(page, 'Так, гроші прийшли')
  await expect(page.getByText('списано')).toBeVisible()
  // Listens on the whole context, so a label that opens in another tab is noticed too, and starts
  // before the press so that the response is not missed.
  const label = page.context().waitForEvent('response', (answer) => answer.url().includes('/dropper-labels/'))
  await button(page, 'Друк ТТН').click()
  expect((await label).headers()['content-type']).toBe('application/pdf')
  await page.getByText('Вибрати всі з ТТН · 1').click()
  await button(page, 'Посилання для комірника · 1').click()
  await page.goto((await page.getByRole('link', { name: 'Відкрити' }).getAttribute('href')) ?? '')
  await expect(page.getByText('Олія для волосся').first()).toBeVisible()
})

test('a search keeps what is typed, a lost order is in the list, and a retyped city is no choice', async ({ page }) => {
  await page.goto((await demoLink(page, 'Марина')).url)
  // A double click must leave the form open, as the next line fills it in.
  await button(page, 'Замовити').first().dblclick()
  // The odd last word marks this order, so that it can be told apart in the list afterwards.
  await fillBuyer(page, 'Мельник Ольга timeout')
  const branch = page.getByPlaceholder('Відділення отримувача')
  await branch.click()
  await page.getByRole('option').nth(2).click()
  const picked = await branch.inputValue()
  await page.getByPlaceholder('Телефон').click()
  await branch.click()
  // The options must be showing before Enter is pressed. With nothing highlighted, Enter then
  // moves on to the next field and leaves the earlier choice alone instead of taking the first
  // option.
  await expect(page.getByRole('option').first()).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(page.getByPlaceholder(/наклад/)).toBeFocused()
  await expect(branch).toHaveValue(picked)
  const search = page.getByPlaceholder('Пошук за назвою')
  // A search without hits hides the goods together with the open form. Once it is cleared, the
  // form is submitted without being filled in again, so its entries must have survived.
  await search.fill('немає такого')
  await expect(page.getByPlaceholder('ПІБ отримувача')).toBeHidden()
  await search.clear()
  await button(page, 'Підтвердити замовлення').click()
  await expect(page.getByRole('alert')).toContainText('Дані оновлено')
  // A count of one covers both risks of a lost answer: the order missing from the list, and the
  // order made twice.
  await expect(page.getByRole('region', { name: 'Мої замовлення' }).getByText('Ольга timeout')).toHaveCount(1)
  // Typing over the chosen city voids it, and with it the branch: that field goes back to its
  // other placeholder and is locked.
  await page.getByPlaceholder('Місто отримувача').fill('Київ')
  await expect(page.getByPlaceholder('Спершу обери місто')).toBeDisabled()
})

test('an order that is deleted no longer asks for money in its form', async ({ page }) => {
  page.on('dialog', (question) => question.accept())
  await page.goto((await demoLink(page, 'Затишний')).url)
  await button(page, 'Замовити').first().click()
  await fillBuyer(page, 'Мельник Ольга')
  // Whoever sees only the emptied form orders once more.
  await page.setViewportSize({ width: 390, height: 640 })
  const confirm = button(page, 'Підтвердити замовлення')
  // Puts the button at the lower edge of a small window, so that what appears beneath it is out of
  // sight unless the page scrolls to it.
  await confirm.evaluate((it) => it.scrollIntoView({ block: 'end' }))
  await confirm.click()
  await expect(page.getByText('оплатіть його нижче')).toBeInViewport({ ratio: 0.9 })
  await expect(button(page, 'Я оплатив')).toBeVisible()
  await button(page, 'Видалити (передумав').first().click()
  await expect(button(page, 'Я оплатив')).toBeHidden()
})

test('a requested payout is paid once from the ledger', async ({ page }) => {
  await signIn(page)
  await openPanel(page)
  await page.getByText('Розрахунки', { exact: true }).click()
  const card = page.getByRole('article', { name: /Марина/ })
  await expect(card).toContainText('просить виплату')
  // With the ledger held, the payout dialog cannot open yet, and the adjustment is asked for in
  // the meantime.
  const release = await holdAnswers(page, '**/ledger')
  await button(card, 'Виплатити').click()
  await button(card, 'Коригування').click()
  // The wait is set up before release, or the response could be over before anyone listens. The
  // dialog is checked after it has arrived: the late payout must not replace the adjustment.
  const late = page.waitForResponse('**/ledger')
  release()
  await late
  await expect(dialog(page)).toContainText('Коригування балансу')
  await page.keyboard.press('Escape')
  await button(card, 'Виплатити').click()
  await expect(dialog(page)).toContainText('Картка дропера: 4441')
  await page.keyboard.press('Escape')
  // The same payout is reached a second way, from the list of operations, and is completed only
  // here. The request must then be gone from both the list and the card.
  await button(card, 'Операції').click()
  await button(dialog(page), 'Виплатити').click()
  await expect(dialog(page)).toContainText('Картка дропера: 4441')
  await button(dialog(page), 'Виплачено').click()
  await expect(page.getByText('Запит на виплату')).toBeHidden()
  await expect(page.getByText('просить виплату')).toBeHidden()
})

test('parcels ticked after the storekeeper’s link was made are not in it, and it says so', async ({ page }) => {
  await signIn(page)
  await openPanel(page)
  await page.getByLabel('У список для комірника').first().check()
  await button(page, 'Посилання для комірника · 1').click()
  await expect(page.getByRole('link', { name: 'Відкрити' })).toBeVisible()
  const warning = page.getByText('Позначених пізніше в цьому посиланні немає')
  // Looked for only once the link is on show, so its absence says something: the warning comes
  // with the second tick and not with the link.
  await expect(warning).toHaveCount(0)
  await page.getByLabel('У список для комірника').nth(1).check()
  await expect(warning).toBeVisible()
})

test('the open panel follows what the menu counts', async ({ page, clock }) => {
  // The clock is installed before the app loads, so that the timers the app starts belong to it.
  await page.clock.install()
  const { token, orders_count } = await demoLink(page, 'Затишний')
  const { orders } = await (await page.request.get(`/api/drop/${token}/orders`)).json()
  const waiting = orders.find(({ status }: DropperOrderRecord) => status === 'awaiting_payment')
  await openPanel(page)
  await expect(page.getByText(`Затишний дім (${orders_count})`)).toBeVisible()
  // Deletes the order through the dropper's own address, so the open panel can learn of it only by
  // asking again.
  await page.request.delete(`/api/drop/${token}/orders/${waiting.id}`)
  // Lets 31 seconds pass for the page without a reload; the number beside the name must then be
  // one lower.
  await clock.pass(page, 31_000)
  await expect(page.getByText(`Затишний дім (${orders_count - 1})`)).toBeVisible()
})

test('a switched-off link offers no retry', async ({ page }) => {
  await page.goto((await demoLink(page, 'Оптовик')).url)
  await expect(page.getByRole('alert')).toContainText('Посилання недоступне')
  // Comes after the alert has shown, because a page that is still blank would have no buttons
  // either.
  await expect(page.getByRole('button')).toHaveCount(0)
})

test('a balance that comes late moves no goods under the finger of a dropper who was there before', async ({
  page,
  clock,
}) => {
  const { url } = await demoLink(page, 'Марина')
  await page.clock.install()
  await page.goto(url)
  const remembered = () => page.evaluate(() => localStorage.getItem('kx_place:drop'))
  // Moves the clock on by five seconds per attempt until the stored text has a colon followed by a
  // digit other than zero. Only then does the next load have a size to reserve.
  await expect.poll(() => clock.pass(page, 5_000).then(remembered)).toMatch(/:[1-9]/)
  const release = await holdAnswers(page, '**/balance')
  await page.reload()
  const order = button(page, 'Замовити').first()
  const top = () => order.evaluate((element) => element.getBoundingClientRect().top)
  // Measured while the balance is still held back, so that it can be compared with the position
  // after the balance has come in.
  const before = await top()
  release()
  await expect(page.getByRole('region', { name: 'Мій баланс' })).toBeVisible()
  expect(await top()).toBe(before)
})

test('another link at the head of the list leaves the one that is shown in its place', async ({ page }) => {
  await signIn(page)
  await openPanel(page)
  const shown = page.locator('.drop-link > [aria-pressed="true"]')
  const name = await shown.innerText()
  // From now on the list is answered in reverse order, so the link that stood first comes last at
  // the next reading.
  await page.route('**/api/dropper-links', async (route) => {
    const { links } = await (await route.fetch()).json()
    await route.fulfill({ json: { links: links.toReversed() } })
  })
  await button(page, 'Вимкнути').click()
  // Finding the link at the end shows that the reversed list has arrived. Only then does the next
  // check prove that the selection followed the link and not its position.
  await expect(page.locator('.drop-link').last()).toContainText(`${name} · вимкнено`)
  await expect(shown).toHaveText(`${name} · вимкнено`)
})
