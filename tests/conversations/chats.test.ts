import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { signInWith } from '../members'
import { answer } from '../questions'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'
import { play } from './outside'

const row = (page: Page, name: string | RegExp) =>
  page.getByRole('region', { name: 'Розмови' }).getByRole('button', { name })
const reply = (page: Page) => page.getByRole('textbox', { name: 'Відповідь' })
const messages = (page: Page) => page.getByRole('log')
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function openThread(page: Page, name: string | RegExp = 'Ірина Мельник') {
  await signIn(page)
  await page.goto('/#chats')
  await row(page, name).click()
  await expect(messages(page).getByRole('article').first()).toBeVisible()
}
async function send(page: Page, text: string) {
  await reply(page).fill(text)
  await press(page, 'Надіслати')
}

test('a new buyer writes: alert, thread, AI draft, photo, payment link, new order', async ({ page, clock }) => {
  const { headers } = await signIn(page)
  await page.clock.install()
  const baseline = page.waitForResponse('**/api/chats/recent-unread*')
  await page.goto('/#orders')
  await (await baseline).finished()
  const text = 'Термокухоль є в наявності?'
  await play(page, 'chat', { channel: 'telegram:1', name: 'Катерина Вовк', phone: '0671112233', text })
  await clock.pass(page, 31_000)
  await expect(page.locator('[data-kind="chats"] .alert-card')).toHaveCount(1)
  await page.getByRole('button', { name: /Катерина Вовк/ }).click()

  const buyer = row(page, 'Катерина Вовк')
  await expect(reply(page)).toBeFocused()
  await expect(page.getByText('· 5 непрочитаних')).toBeVisible()
  // What comes into the open conversation is read by another press. The alert shows it whatever is searched for.
  await page.getByRole('searchbox', { name: 'Пошук чатів' }).fill('Ірина')
  await play(page, 'chat', { channel: 'telegram:1', name: 'Катерина Вовк', phone: '0671112233', text })
  await clock.pass(page, 31_000)
  await expect(page.getByText('· 6 непрочитаних')).toBeVisible()
  // Nor does it cover the button that sends.
  await reply(page).fill('Так')
  await page.getByRole('button', { name: 'Надіслати', exact: true }).click({ trial: true })
  await reply(page).fill('')
  await page.locator('[data-kind="chats"] .alert-card').getByRole('button').first().click()
  await expect(buyer).toBeVisible()
  await expect(page.getByText('· 5 непрочитаних')).toBeVisible()
  // What has come before an order's card leads here is read too, though the list tells of it only later.
  await page.goto('/#invoices')
  await expect(buyer).toBeHidden()
  await play(page, 'chat', { channel: 'telegram:1', name: 'Катерина Вовк', phone: '0671112233', text })
  await page.clock.runFor(20_000)
  const [{ id }] = (await (await page.request.get('/api/chats', { headers })).json()).items
  await page.evaluate((thread) => localStorage.setItem('open_chat_thread_id', thread), String(id))
  const read = page.waitForRequest('**/api/chats/*/read')
  await page.goto('/#chats')
  await read
  await press(page, 'AI-відповідь')
  await expect(reply(page)).toHaveValue(/Термокухоль.*є в наявності/)
  await press(page, 'Оплата')
  await expect(reply(page)).toHaveValue(/\nОплатити можна за посиланням.*\/pay\//)
  await press(page, 'Надіслати')
  await expect(messages(page)).toContainText('/pay/')
  await expect(reply(page)).toHaveValue('')

  await page.locator('input[type=file]').setInputFiles('public/favicon-32x32.png')
  await answer(page, 'Надіслати')
  await expect(messages(page).getByRole('img', { name: 'favicon-32x32.png' })).toHaveJSProperty('naturalWidth', 32)
  await page.getByRole('button', { name: /^Створити замовлення з цим клієнтом/ }).click()
  const phone = page.getByRole('dialog').locator('input[value*="671112233"]')
  await expect(phone).toBeVisible()
  // The buyer orders by himself meanwhile.
  await page.route('**/api/chats?*', async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { items: answer.items.map((item: object) => ({ ...item, order_id: '4815' })) } })
  })
  await clock.pass(page, 31_000)
  await expect(page.getByRole('button', { name: 'Замовлення #4815', includeHidden: true }).first()).toBeAttached()
  await expect(phone).toBeVisible()
})

test('a refused reply keeps its text, also over a reload; after a partial one only the rest stays', async ({
  page,
}) => {
  await openThread(page)
  await send(page, 'refused: тест')
  await expect(page.getByRole('alert')).toContainText('не приймає')
  await page.reload()
  await row(page, 'Ірина Мельник').click()
  await expect(reply(page)).toHaveValue('refused: тест')

  await send(page, 'Початок partial і решта')
  await expect(reply(page)).toHaveValue('і решта')
  await expect(messages(page).getByText('Початок partial', { exact: true })).toBeVisible()
})

test('a reply and a file whose answers were lost reach the buyer once', async ({ page }) => {
  await openThread(page)
  await send(page, 'Раз timeout')
  await expect(reply(page)).toHaveValue('')
  await expect(messages(page).getByText('Раз timeout')).toHaveCount(1)

  const buffer = readFileSync('public/favicon-32x32.png')
  const picker = page.locator('input[type=file]')
  await picker.setInputFiles({ name: 'timeout.png', mimeType: 'image/png', buffer })
  await answer(page, 'Надіслати')
  await expect(messages(page).getByRole('img', { name: 'timeout.png' })).toHaveCount(1)
  await expect(page.getByRole('button', { name: 'Надіслати фото або файл' })).toBeEnabled()
  await expect(page.getByRole('alert')).toBeHidden()
})

test('a late AI draft lands in the thread that asked for it', async ({ page }) => {
  await openThread(page)
  const release = await holdAnswers(page, '**/ai-suggest')
  await press(page, 'AI-відповідь')
  await row(page, 'Людмила Остапчук').click()
  await reply(page).fill('Своє')
  const answered = page.waitForResponse('**/ai-suggest')
  release()
  await answered
  await expect(reply(page)).toHaveValue('Своє')
  await row(page, 'Ірина Мельник').click()
  await expect(reply(page)).toHaveValue(/Термокухоль/)

  // Whoever writes elsewhere by then goes on there.
  await reply(page).clear()
  const releaseNext = await holdAnswers(page, '**/ai-suggest')
  await press(page, 'AI-відповідь')
  const search = page.getByPlaceholder(/^Пошук: /)
  await search.fill('Ірина')
  releaseNext()
  await expect(reply(page)).toHaveValue(/Термокухоль/)
  await page.keyboard.type(' Мельник', { delay: 20 })
  await expect(search).toHaveValue('Ірина Мельник')
})

test("a phone's Back leads from a conversation to the list", async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await openThread(page)
  await page.goBack()
  await expect(messages(page)).toBeHidden()
  await expect(row(page, 'Ірина Мельник')).toBeVisible()
})

test('at 400 % the messages keep their place above a long answer', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 256 })
  await openThread(page)
  await page.getByLabel('Відповідь').fill('Добрий день!\n\n\nТак, є.\nДякуємо!')
  expect((await messages(page).boundingBox())?.height).toBeGreaterThan(100)
})

test('a conversation that has just slid into the place of another is not opened for it', async ({ page }) => {
  await openThread(page, 'Юлія Савчук')
  /** Whether a press there, as soon as the list has changed, would open anything. */
  const opensAtPlaceOf = (name: string) =>
    row(page, name).evaluate((place) => {
      const { x, y } = place.getBoundingClientRect()
      const isRow = () => Boolean(document.elementFromPoint(x + 9, y + 9)?.closest('button'))
      return new Promise((tell) => {
        new MutationObserver(() => tell(isRow())).observe(place.parentElement as Element, { childList: true })
      })
    })
  const afterReply = ['Ірина Мельник', 'sofia.moroz'].map(opensAtPlaceOf)
  await send(page, 'Так, є')
  expect(await Promise.all(afterReply)).toEqual([false, false])

  // A conversation that is read leaves the unread ones.
  await press(page, 'Тільки непрочитані')
  await expect(row(page, 'Юлія Савчук')).toBeHidden()
  const afterReading = opensAtPlaceOf('sofia.moroz')
  await row(page, 'Ірина Мельник').click()
  expect(await afterReading).toBe(false)
})

test('quick tag toggles all count, in their order', async ({ page }) => {
  await openThread(page)
  const release = await holdAnswers(page, '**/api/chats/*/tags')
  await press(page, 'Позначка')
  for (const tag of ['Важливо', 'Готово', 'Передзвонити', 'Готово']) await press(page, tag)
  const saved = page.waitForResponse((answer) => /"Важливо","Передзвонити"/.test(answer.request().postData() ?? ''))
  release()
  await saved
  await page.reload()
  await expect(row(page, 'Ірина Мельник').locator('.chat-tag')).toHaveText(['Важливо', 'Передзвонити'])
})

test('a conversation that has left its list keeps each new tag, also where its own answer names none', async ({
  page,
}) => {
  await page.route(/\/api\/chats\/\d+$/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, json: { ...(await response.json()), tags: undefined } })
  })
  await openThread(page)
  await press(page, 'Тільки непрочитані')
  await expect(row(page, 'Ірина Мельник')).toBeHidden()
  await press(page, 'Позначка')
  for (const tag of ['Важливо', 'Готово']) {
    const saved = page.waitForResponse('**/api/chats/*/tags')
    await press(page, tag)
    await saved
    await page.waitForResponse('**/api/tags/popular*')
  }
  await page.reload()
  await expect(row(page, 'Ірина Мельник').locator('.chat-tag')).toHaveText(['Важливо', 'Готово'])
})

test("an order's sum goes into the payment link, but not that of another order", async ({ page }) => {
  await openThread(page, /Чекаю оплату/)
  // A part of it waits to be credited.
  page.once('dialog', (dialog) => dialog.accept())
  await press(page, 'Оплата')
  await expect(reply(page)).toHaveValue(/^Оплатити [\d\s,]+грн можна/)

  await reply(page).clear()
  await page.route(/\/api\/orders\/\d+$/, (route) =>
    route.fulfill({ json: { order_id: '1', shop_id: 1, amount_total: 5 } }),
  )
  await press(page, 'Оплата')
  await expect(reply(page)).toHaveValue(/^Оплатити можна/)
})

test("Instagram's closed window locks the reply; a comment's author gets one Direct message", async ({ page }) => {
  await openThread(page, 'olena.honchar')
  await expect(reply(page)).toBeDisabled()

  // A refusal here signs nobody out.
  await page.route(/ig-comments\?/, (route) => route.fulfill({ status: 401, json: {} }), { times: 1 })
  await page.getByText('Коментарі Instagram 2').click()
  await expect(page.getByText('Помилка 401')).toBeVisible()
  await press(page, 'Без відповіді')
  const comment = page.getByRole('article').filter({ hasText: 'kate.lytvyn' })
  await comment.getByRole('button', { name: 'Відповісти в Direct' }).click()
  await comment.getByRole('textbox').fill('я'.repeat(501))
  await expect(comment.getByRole('button', { name: 'Надіслати в Direct' })).toBeDisabled()
  await comment.getByRole('textbox').fill('599 грн')
  await comment.getByRole('button', { name: 'Надіслати в Direct' }).click()
  await expect(messages(page)).toContainText('599 грн')
  await expect(page.getByText('Коментарі Instagram', { exact: true }).first()).toBeVisible()
})

test('of two colleagues who answer a comment the second learns of the first answer', async ({ page }) => {
  const { headers } = await signIn(page)
  await page.goto('/#chats')
  await page.getByText('Коментарі Instagram 2').click()
  const comment = page.getByRole('article').filter({ hasText: 'kate.lytvyn' })
  const answer = comment.getByRole('button', { name: 'Відповісти', exact: true }).last()
  await answer.click()
  await comment.getByRole('textbox').fill('599 грн')
  const { items } = await (await page.request.get('/api/chats/ig-comments', { headers })).json()
  const { id } = items.find(({ author_username }: { author_username: string }) => author_username === 'kate.lytvyn')
  await page.request.post(`/api/chats/ig-comments/${id}/reply`, { headers, data: { text: 'Є, 649 грн' } })
  await answer.click()
  await expect(comment.getByRole('alert')).toContainText('відповів хтось інший: «Є, 649 грн»')
  await answer.click()
  await expect(comment).toContainText('Ваша відповідь: 599 грн')
})

test("the first message to an order's buyer begins a thread", async ({ page }) => {
  const { headers } = await signIn(page)
  const list = await page.request.get('/api/orders/list?marketplace=prom&period=all&page=3', { headers })
  const [order] = (await list.json()).items
  await page.addInitScript((id) => localStorage.setItem('draft_chat_for_order', id), String(order.id))
  await page.goto('/#chats')
  const first = page.getByRole('textbox', { name: 'Перше повідомлення' })
  async function comeBack() {
    await page.goto('/#invoices')
    await expect(page.getByRole('region', { name: 'Розмови' })).toBeHidden()
    await page.evaluate((id) => localStorage.setItem('draft_chat_for_order', id), String(order.id))
    await page.goto('/#chats')
  }
  await first.fill('Не те')
  await press(page, 'Скасувати')
  await comeBack()
  await expect(first).toHaveValue('')
  await first.fill('Чи все гаразд із замовленням?')
  await page.evaluate(() => {
    const detail = { threadId: 1, at: Date.now() }
    window.dispatchEvent(new CustomEvent('kordyx:chats-focus', { detail }))
  })
  await expect(first, 'only an alert leads away from it').toHaveValue('Чи все гаразд із замовленням?')
  await comeBack()
  await expect(first).toHaveValue('Чи все гаразд із замовленням?')
  // The message goes, its answer is lost, and nobody can tell yet: the second press finds the thread.
  const sent: string[] = []
  page.on('request', (request) => request.url().endsWith('send-review-request') && sent.push(request.url()))
  await loseAnswer(page, '**/send-review-request')
  await page.route('**/find-by-order/*', (route) => route.abort(), { times: 1 })
  page.once('dialog', (told) => told.accept())
  await press(page, 'Надіслати')
  await expect(page.getByRole('button', { name: 'Надіслати', exact: true })).toBeEnabled()
  await press(page, 'Надіслати')
  await expect(messages(page)).toContainText('Чи все гаразд')
  await expect(row(page, `#${order.order_id}`)).toBeVisible()
  expect(sent).toHaveLength(1)
})

test('who may not write to buyers is offered no first message', async ({ page }) => {
  await signInWith(page, { sections: ['orders', 'chats'] })
  await page.addInitScript(() => localStorage.setItem('draft_chat_for_order', '1'))
  await page.goto('/#chats')
  await expect(page.getByRole('textbox', { name: 'Перше повідомлення' })).toBeDisabled()
})

test('whoever may not answer leaves what he has read to those who may', async ({ page }) => {
  await signInWith(page, { sections: ['chats'] })
  await page.goto('/#chats')
  await row(page, 'Ірина Мельник').click()
  await expect(messages(page)).toContainText('в наявності')
  await signIn(page)
  await page.reload()
  await expect(page.getByText('· 5 непрочитаних')).toBeVisible()
})

test('the conversations stay in sight, at rest, until another channel has answered', async ({ page }) => {
  await openThread(page)
  const release = await holdAnswers(page, '**/api/chats?*marketplace=olx')
  await page.getByText('OLX 1', { exact: true }).first().click()
  const list = page.locator('section.chats-list')
  await expect(list).toHaveAttribute('inert')
  await expect(list).toContainText('Ірина Мельник')
  release()
  await expect(list).not.toContainText('Ірина Мельник')
  await expect(row(page, 'Тарас')).toBeVisible()
})

test('a search goes as far back as the server lets it', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/chats?limit=500*', (route) => route.fulfill({ status: 422, json: {} }))
  await page.goto('/#chats')
  await page.getByRole('searchbox', { name: 'Пошук чатів' }).fill('Мельник')
  await expect(row(page, /Мельник/).first()).toBeEnabled()
  await page.getByText('OLX 1', { exact: true }).first().click()
  await page.getByRole('button', { name: 'Шукати в усіх розмовах' }).click()
  await expect(row(page, /Мельник/).first()).toBeEnabled()
})

test('an inbox that could not be read is not shown as empty', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/chats?*', (route) => route.fulfill({ status: 500, json: { detail: 'Помилка сервера' } }))
  await page.goto('/#chats')
  await expect(page.getByRole('region', { name: 'Розмови' })).toContainText('Помилка сервера')
})

test('a photo too large for its channel is made smaller; an unreadable HEIC is not sent', async ({ page }) => {
  await openThread(page)
  const picker = page.locator('input[type=file]')
  await picker.setInputFiles({ name: 'фото.HEIC', mimeType: '', buffer: Buffer.from('no picture') })
  await expect(page.getByRole('alert')).toContainText('Не вдалося перетворити фото HEIC')

  const buffer = Buffer.concat([readFileSync('public/favicon-32x32.png'), Buffer.alloc(11 * 1024 * 1024)])
  await picker.setInputFiles({ name: 'велике.png', mimeType: 'image/png', buffer })
  await answer(page, 'Надіслати')
  await expect(messages(page).getByRole('img', { name: 'велике.jpg' })).toHaveJSProperty('naturalWidth', 32)
})

test('a message of yesterday that comes into the short list of unread ones is no news', async ({ page, clock }) => {
  await signIn(page)
  await page.clock.install()
  const threads: object[] = []
  await page.route('**/api/chats/recent-unread*', (route) => route.fulfill({ json: { threads } }))
  const baseline = page.waitForResponse('**/api/chats/recent-unread*')
  await page.goto('/#invoices')
  await (await baseline).finished()
  const now = await page.evaluate(() => Date.now())
  const heard = (thread_id: number, customer_name: string, hoursAgo: number) => ({
    ...{ thread_id, customer_name, marketplace: 'prom', preview: 'Добрий день' },
    updated_at: new Date(now - hoursAgo * 3_600_000).toISOString(),
  })
  threads.push(heard(1, 'Катерина', 0), heard(2, 'Тетяна', 20))
  await clock.pass(page, 31_000)
  const cards = page.locator('[data-kind="chats"] .alert-card')
  await expect(cards).toHaveText([/Катерина/])

  // What came early in the computer's sleep is.
  threads.push(heard(3, 'Оксана', -1))
  await page.clock.setSystemTime(now + 9 * 3_600_000)
  await clock.pass(page, 31_000)
  await expect(cards).toHaveText([/Оксана/])
})

test('a new order is told once: by a card, and in a hidden tab by a notification', async ({ page, clock }) => {
  const { headers } = await signIn(page)
  const told: string[] = []
  await page.exposeFunction('tell', (title: string) => told.push(title))
  await page.addInitScript(
    "window.Notification = class { static permission = 'granted'; constructor(title) { window.last = this; tell(title) } close() {} }",
  )
  await page.clock.install()
  const baseline = page.waitForResponse('**/api/orders/recent-new*')
  await page.goto('/#invoices')
  await (await baseline).finished()
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  const items = [{ sku: 'TK-450', qty: 1, price: 549 }]
  const data = { shop_id: 1, customer: { first_name: 'Оксана', phone: '0671112233' }, items }
  await expect(await page.request.post('/api/manual/orders', { headers, data }), 'the own one is no news').toBeOK()
  async function orderAt(shop: number, name: string) {
    const { api_key } = await (await page.request.post(`/api/shops/${shop}/api-key`, { headers })).json()
    const order = { external_id: '7001', customer: { name }, items }
    await expect(
      await page.request.post('/api/external/orders', { headers: { 'x-api-key': api_key }, data: order }),
    ).toBeOK()
  }
  await orderAt(1, 'Катерина')

  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('recent-new'))
  await page.route('**/api/orders/recent-new*', (route) => route.abort(), { times: 1 })
  await clock.pass(page, 31_000)
  await failed
  await clock.pass(page, 31_000)
  const card = page.locator('[data-kind="orders"] .alert-card')
  await expect(card).toHaveText([/Катерина.*549\sгрн/])
  // Nobody has seen it yet.
  await clock.pass(page, 31_000)
  await card.getByRole('button').first().click()
  await expect(page).toHaveURL(/#orders/)
  await clock.pass(page, 31_000)
  expect(told).toEqual([expect.stringMatching(/^Нове замовлення · /)])

  await orderAt(2, 'Тетяна')
  await clock.pass(page, 31_000)
  await expect.poll(() => told.length, 'an order of another shop with the same number is one more').toBe(2)
  await page.getByRole('button', { name: 'ТТН за сьогодні' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.evaluate('last.onclick()')
  await clock.pass(page, 1_000)
  await expect(page.getByRole('dialog'), 'nothing lies over what a notification leads to').toHaveCount(0)

  // Whoever comes back hours later finds it in the list.
  await expect(card).toHaveCount(1)
  await page.clock.setSystemTime(await page.evaluate(() => Date.now() + 2 * 3_600_000))
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(card).toHaveCount(0)
})

test.describe('on a tablet', () => {
  test.use({ viewport: { width: 1180, height: 820 }, hasTouch: true })

  test('a finger learns what a mouse reads in a title', async ({ page }) => {
    await signIn(page)
    await page.goto('/#chats')
    const told = page.getByRole('tooltip')
    // What hears it comes after the first chats.
    await expect(async () => {
      await page.getByRole('img', { name: /^Розетка віддає/ }).tap()
      await expect(told).toContainText('старіші лише в кабінеті продавця', { timeout: 500 })
    }).toPass()
    await page.getByRole('searchbox', { name: 'Пошук чатів' }).tap()
    await expect(told).toBeHidden()
  })
})
