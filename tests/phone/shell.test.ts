import type { BrowserContext, Locator, Page, Route } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { signInWith } from '../members'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'
import { playBridge } from './bridge.mjs'
import { swipe } from './workScreens'

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: typeof name === 'string' })
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })
const listHead = (page: Page) => page.getByText(/· спочатку (нові|старі)$/)
const fire = (page: Page, event: string, what?: unknown) =>
  page.evaluate(([name, given]) => window.played.fire(name, given), [event, what] as const)

async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).last().click()
}
async function openPhone(page: Page, account: Parameters<typeof signIn>[1] = 'owner') {
  const { headers } = await signIn(page, account)
  await page.goto('/?native=1')
  return async (address: string) => (await page.request.get(address, { headers })).json()
}

/** The packer, in another tab of the same browser. */
async function signInBeside(context: BrowserContext) {
  const tab = await context.newPage()
  await signIn(tab, 'packer')
  await tab.goto('/favicon.svg')
  await tab.close()
}

test('the owner swipes to a marketplace and a ФОП, follows an attention item and packs its orders', async ({
  page,
}) => {
  const read = await openPhone(page)
  const hero = page.getByRole('region', { name: 'ФОП і маркетплейс' })
  await expect(listHead(page)).toContainText('Prom · Всі ФОПи')
  await swipe(page, hero, 90, 0)
  await expect(listHead(page)).toContainText('Усі майданчики · Всі ФОПи')
  await swipe(page, hero, 0, -70)
  await expect(listHead(page)).not.toContainText('Всі ФОПи')
  await swipe(page, hero, 0, 70)
  const search = page.getByPlaceholder(/^Пошук за номером/)
  await search.fill('20450912345678')
  await search.press('Enter')
  // The phone's keyboard would go on covering half of the list.
  await expect(search).not.toBeFocused()
  await press(page, 'Очистити пошук')
  await expect(search).toHaveValue('')
  await search.fill('такого немає')
  await expect(page.getByText('Нічого не знайдено за цими фільтрами')).toBeVisible()
  await press(page, 'Огляд', /Потребує уваги/, /Нові — прийняти/, 'Обрати', /Усі за фільтром/, 'Запаковано')
  await expect(page.getByText(/Позначено «Запаковано»: \d+ з \d+/)).toBeVisible()
  expect((await read('/api/orders/list?marketplace=all&period=all&status=waiting&packed=no')).total).toBe(0)
  // They stay chosen, and the bar says that nobody sees them.
  await search.fill('такого немає')
  await expect(page.getByLabel('Обрані замовлення')).toContainText('показано 0')
})

test("a caller's order is found from another marketplace", async ({ page }) => {
  const read = await openPhone(page)
  await expect(listHead(page)).toContainText('Prom')
  const [{ order_id }] = (await read('/api/orders/list?marketplace=rozetka')).items
  await page.getByPlaceholder(/^Пошук за номером/).fill(order_id)
  await press(page, 'Шукати в усіх замовленнях')
  await expect(listHead(page)).toContainText('Усі майданчики · Всі ФОПи · 1 ')
})

test('an attention item shows all that it counts, whatever was chosen there earlier', async ({ page }) => {
  await openPhone(page)
  await press(page, 'Чати', 'OLX')
  await expect(page.locator('.pw-thread')).toHaveCount(1)
  await press(page, 'Огляд', /Потребує уваги/)
  const item = button(page, /Непрочитані чати/)
  const unread = Number.parseInt(await item.innerText(), 10)
  expect(unread).toBeGreaterThan(1)
  await item.click()
  await expect(page.locator('.pw-thread[data-unread]')).toHaveCount(unread)

  await press(page, 'Огляд')
  const unsent = button(page, /В обробці без ТТН/)
  const count = Number.parseInt(await unsent.innerText(), 10)
  await unsent.click()
  await expect(listHead(page)).toContainText(` · ${count} · `)
})

test('orders that could not be marked as packed are told of after their selection was closed', async ({ page }) => {
  await openPhone(page)
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route('**/pack-bulk', (route) => held.then(() => route.fulfill({ status: 500, json: {} })))
  await press(page, 'Обрати', /^№/, 'Запаковано', 'Скинути вибір')
  release()
  await expect(page.getByText(/Не вдалося позначити/)).toBeVisible()
})

test('a late page joins no other list', async ({ page }) => {
  await openPhone(page)
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route(/orders\/list.*page=2&period=all$/, (route) => held.then(() => route.continue()))
  const more = button(page, /Завантажити ще/)
  const before = await more.innerText()
  await press(page, /Завантажити ще/, 'Спочатку нові')
  await expect(listHead(page)).toContainText('спочатку старі')
  const late = page.waitForResponse(/page=2&period=all$/)
  release()
  await late
  await expect(more).toHaveText(before)
  await more.click()
  await expect(more).toHaveText(before.replace(/\d+/, (left) => String(Number(left) - 30)))
})

test('a list that was empty earlier in the day does not say so of now', async ({ page }) => {
  await openPhone(page)
  const asked = /master-stock\?.*filter=low/
  await page.route(asked, (route) => route.fulfill({ json: { items: [], total: 0 } }), { times: 1 })
  await press(page, 'Склад', /^Закінчується/)
  await expect(page.getByText('Товарів нема')).toBeVisible()
  await press(page, /^В наявності/)
  const release = await holdAnswers(page, asked)
  await press(page, /^Закінчується/)
  await expect(page.getByText('Завантаження…')).toBeVisible()
  release()
  await expect(page.locator('.pw-goods').first()).toBeVisible()
})

test('an order that has left a list takes none of the next page along', async ({ page }) => {
  await openPhone(page)
  const moveUp = async (route: Route) => {
    const list = await (await route.fetch()).json()
    await route.fulfill({ json: { ...list, total: list.total - 1, items: list.items.slice(1) } })
  }
  await page.route(/page=2&period=all$/, moveUp, { times: 1 })
  await press(page, /Завантажити ще/)
  await expect(page.locator('.pw-swipe')).toHaveCount(60)
})

test('an expense whose answer is lost is read back before it can be sent again', async ({ page }) => {
  await openPhone(page)
  await press(page, 'Меню', /^Фінанси/, 'Додати витрату', 'Зберегти витрату')
  await expect(page.getByText('Вкажіть суму')).toBeVisible()
  await page.getByLabel('Сума, ₴').fill('1 250,50')
  await page.getByLabel('Коментар').fill('Скотч')
  await loseAnswer(page, '/api/expenses')
  await press(page, 'Зберегти витрату')
  await expect(page.getByText(/Дані оновлено/)).toBeVisible()
  await expect(page.getByText(/· Скотч/)).toHaveCount(1)
})

test("an expense of a member who sees one ФОП is that ФОП's, unless he says otherwise", async ({ page }) => {
  const rights = { sections: ['orders'], actions: ['finance'], hidden_fields: [], bank: false, shops: [2] }
  const { headers } = await signInWith(page, rights)
  await page.goto('/?native=1')
  await press(page, 'Меню', /^Фінанси/, 'Додати витрату')
  await expect(page.getByRole('combobox', { name: 'ФОП' })).toHaveValue('2')
  await page.getByLabel('Сума, ₴').fill('10000')
  await press(page, 'Зберегти витрату')
  await expect(page.getByRole('dialog', { name: 'Нова витрата' })).toBeHidden()
  const { items } = await (await page.request.get('/api/expenses?from=2026-12-15&to=2026-12-15', { headers })).json()
  expect(items).toContainEqual(expect.objectContaining({ amount: 10_000, shop_id: 2 }))

  await page.goto('/#finance')
  await press(page, 'Додати витрату')
  await expect(page.getByRole('combobox', { name: 'ФОП' })).toHaveValue('2')
})

test('whoever deletes a monthly expense hears that it leaves the months that are over', async ({ page }) => {
  await openPhone(page)
  await press(page, 'Меню', /^Фінанси/)
  const questions: string[] = []
  page.on('dialog', (question) => {
    questions.push(question.message())
    return question.dismiss()
  })
  const remove = (comment: string) =>
    page.locator('.ph-expense', { hasText: comment }).getByRole('button', { name: 'Видалити витрату' }).click()
  await remove('Prom ProSale')
  await remove('Просування на Розетці')
  expect(questions.map((text) => text.includes('і минулих теж'))).toEqual([true, false])
})

test('without the server the lists and the menu stay, under the banner', async ({ page }) => {
  await openPhone(page)
  await expect(listHead(page)).toBeVisible()
  await page.route('/api/**', (route) => route.abort())
  // What only one tab needs keeps no sheet shut.
  await page.route('**/assets/InstagramCommentsPanel-*.js*', (route) => route.abort())
  await page.reload()
  await expect(listHead(page)).toBeVisible()
  await expect(page.getByText(/Немає звʼязку · дані на \d\d:\d\d/)).toBeVisible()
  await press(page, 'Меню')
  await swipe(page, sheet(page, 'Меню').locator('.ph-sheet-strip'), 0, 200)
  await expect(sheet(page, 'Меню')).toBeHidden()
  await press(page, 'Склад')
  await expect(page.getByRole('alert')).toContainText('Немає звʼязку з сервером')
  await page.unrouteAll()
  await press(page, 'Спробувати ще')
  await expect(page.getByText(/^Склад · Всі ФОПи · \d+/)).toBeVisible()
  await expect(page.getByText(/Немає звʼязку/)).toBeHidden()
})

test("after a refused session the next person finds nothing of the last, nor the operator's token", async ({
  page,
}) => {
  await openPhone(page)
  await press(page, 'Огляд')
  await expect(page.getByText('Куди йдуть гроші')).toBeVisible()
  await page.evaluate(() => localStorage.setItem('kordyx_token_admin_backup', 'operator'))
  await page.route(/\/api\/chats\?/, (route) => route.fulfill({ status: 401, json: {} }), { times: 1 })
  await press(page, 'Чати')
  await page.getByLabel('Email').fill(' packer@demo.test ')
  const keys = await page.evaluate(() => Object.keys(localStorage))
  expect(keys.filter((key) => /^(kx_oc:|kordyx_token|kordyx_user)/.test(key))).toEqual([])
  await page.getByLabel('Пароль', { exact: true }).fill('kordyx-demo')
  await press(page, 'Увійти')
  await expect(listHead(page)).toBeVisible()
  await press(page, 'Меню')
  await expect(button(page, 'Змінити пароль')).toBeVisible()
  await expect(page.getByText(/Гроші(?! у «Звірці»)|ФОПи і автоматизація|Прибуток/)).toHaveCount(0)
})

test('a forgotten password needs no address typed before', async ({ page }) => {
  await page.goto('/?native=1')
  await press(page, 'Забули пароль?', 'Надіслати посилання')
  await expect(page.getByRole('alert')).toHaveText('Спершу введи email вище')
  await page.getByLabel('Email').fill('packer@demo.test')
  await press(page, 'Надіслати посилання')
  await expect(page.getByText(/^Перевір пошту packer@demo.test/)).toBeVisible()
})

for (const way of ['is refused', 'gives way to somebody else in the next tab'])
  test(`a session that ${way} over a form is taken up again by its user, and by nobody else`, async ({
    page,
    context,
  }) => {
    await openPhone(page)
    const note = page.getByLabel('Коментар')
    async function typeAndSignIn(email: string) {
      await press(page, 'Меню', /^Фінанси/, 'Додати витрату')
      await note.fill('Скотч')
      await page.getByLabel('Сума, ₴').fill('120')
      if (way === 'is refused') {
        await page.route('/api/expenses', (route) => route.fulfill({ status: 401, json: {} }), { times: 1 })
        await press(page, 'Зберегти витрату')
      } else await signInBeside(context)
      await page.getByLabel('Email').fill(email)
      await expect(note).toBeHidden()
      await page.getByLabel('Пароль', { exact: true }).fill('kordyx-demo')
      await press(page, 'Увійти')
    }
    await typeAndSignIn('owner@demo.test')
    await expect(note).toHaveValue('Скотч')
    await press(page, 'Зберегти витрату')
    await expect(page.getByText(/· Скотч/)).toHaveCount(1)
    await page.reload()
    await typeAndSignIn('packer@demo.test')
    await expect(listHead(page)).toBeVisible()
    await expect(note).toHaveCount(0)
  })

for (const isCached of [false, true])
  test(`whoever signs in in the next tab is the one whose account the phone shows${isCached ? ', also when Back brings the page out of the browser’s cache' : ''}`, async ({
    page,
    context,
  }) => {
    // Such a page has heard nothing meanwhile.
    if (isCached)
      await page.addInitScript(() => addEventListener('storage', (event) => event.stopImmediatePropagation()))
    await openPhone(page)
    await expect(listHead(page)).toBeVisible()
    const loadedAnew = page.waitForEvent('load')
    await signInBeside(context)
    if (isCached)
      await page.evaluate(() => void dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })))
    await loadedAnew
    await press(page, 'Меню')
    await expect(button(page, 'Змінити пароль')).toBeVisible()
    await expect(button(page, 'ФОПи і автоматизація')).toHaveCount(0)
  })

test('held sideways it shows orders, not only what stands above them', async ({ page }) => {
  await page.setViewportSize({ width: 667, height: 375 })
  await openPhone(page)
  const row = await button(page, /^№/).first().boundingBox()
  const dock = await page.locator('.ph-dock').boundingBox()
  expect((row?.y ?? 999) + (row?.height ?? 0)).toBeLessThan(dock?.y ?? 0)
})

test('a list that cannot be read anew stays, and one without rows leaves the way to the others free', async ({
  page,
}) => {
  await openPhone(page)
  await expect(listHead(page)).toBeVisible()
  await page.route(/api\/(orders\/list|master-stock)/, (route) => route.fulfill({ status: 500, json: {} }))
  await Promise.all([page.waitForResponse(/orders\/list/), swipe(page, listHead(page), 0, 180)])
  await press(page, 'Склад')
  await expect(page.getByRole('alert')).toContainText('Сервер тимчасово недоступний')
  await press(page, 'Замовлення')
  await expect(listHead(page)).toBeVisible()
})

test('on an iPhone a push opens its order, and a long absence locks all of it away', async ({ page }) => {
  await page.clock.install()
  await page.addInitScript(playBridge, {})
  const read = await openPhone(page)
  await press(page, 'Меню', /Вхід за Face ID/)
  await expect(button(page, /Вхід за Face ID/)).toContainText('Увімкнено')
  expect((await read('/api/push/status')).devices).toBe(1)

  const rows: OrderRecord[] = (await read('/api/orders/list?marketplace=rozetka&page_size=200')).items
  const order = rows.find((row) => row.has_fiscal_external && row.ttn) as OrderRecord
  const late = rows.find(({ id }) => id !== order.id) as OrderRecord
  await page.route(`**/api/orders/${order.id}`, async (route) => {
    const { has_fiscal_external: _, ...record } = await (await route.fetch()).json()
    await route.fulfill({ json: record })
  })
  const data = { type: 'order', order_id: String(order.id), shop_id: String(order.shop_id) }
  const release = await holdAnswers(page, `**/api/orders/${late.id}`)
  const answered = page.waitForResponse(`**/api/orders/${late.id}`)
  await fire(page, 'pushNotificationActionPerformed', {
    notification: { data: { ...data, order_id: String(late.id) } },
  })
  await page.getByRole('button', { name: /^№\d/ }).first().click()
  const chosen = page.getByRole('dialog', { name: /^Замовлення №/ })
  const name = await chosen.getAttribute('aria-label')
  release()
  await (await answered).finished()
  await page.clock.runFor(1_000)
  await expect(chosen, 'its next press is meant for the order that was tapped last').toHaveAttribute(
    'aria-label',
    String(name),
  )
  // Its code is here already: a phone that has just woken may reach nothing yet.
  await page.route(/\.js$/, (route) => route.abort())
  await fire(page, 'pushNotificationActionPerformed', { notification: { data } })
  const card = page.getByRole('dialog').filter({ hasText: order.client_last_name })
  await expect(card, 'only the list tells of a receipt by Rozetka').toContainText('Замовлення оброблено')

  await page.evaluate(() => Object.assign(window.played, { isFaceKnown: false }))
  await fire(page, 'appStateChange', { isActive: false })
  await page.clock.fastForward(61_000)
  await fire(page, 'appStateChange', { isActive: true })
  await expect(page.getByText('Face ID не підтверджено')).toBeVisible()
  await expect(page.getByRole('button')).toHaveText(['Розблокувати · Face ID', 'Вийти й увійти паролем'])
  await press(page, 'Вийти й увійти паролем')
  await expect.poll(async () => (await read('/api/push/status')).devices).toBe(0)
  expect(await page.evaluate(() => window.played.calls)).toContain('WidgetBridge.clear')
})

test("Android's Back closes the top sheet, then leaves the tab, then the app", async ({ page }) => {
  await page.addInitScript(playBridge, { platform: 'android' as const })
  const minimized = () => page.evaluate(() => window.played.calls.filter((call) => call === 'App.minimizeApp').length)
  await page.goto('/?native=1')
  await expect(page.getByLabel('Email')).toBeVisible()
  await fire(page, 'backButton')
  expect(await minimized()).toBe(1)
  await openPhone(page)
  await press(page, 'Склад', 'Меню', /^Фінанси/, 'Додати витрату')
  for (const name of ['Нова витрата', 'Фінанси']) {
    await expect(sheet(page, name)).toBeVisible()
    await fire(page, 'backButton')
    await expect(sheet(page, name)).toBeHidden()
  }
  await fire(page, 'backButton')
  await expect(listHead(page)).toBeVisible()
  await fire(page, 'backButton')
  expect(await minimized()).toBe(1)
})

test('an operator acts as a seller, and comes back', async ({ page }) => {
  await openPhone(page, 'operator')
  await press(page, 'Меню', 'Адмін · Увійти як юзер')
  await page.getByPlaceholder('Пошук за email…').fill('OWNER')
  await Promise.all([page.waitForEvent('load'), press(page, /owner@demo.test/)])
  await Promise.all([page.waitForEvent('load'), press(page, 'Меню', 'Ви як owner@demo.test · Вийти')])
  await press(page, 'Меню')
  await expect(button(page, 'Адмін · Увійти як юзер')).toBeVisible()
})

test('a double tap on the menu opens it, and presses nothing that has come under the finger', async ({ page }) => {
  await openPhone(page)
  await expect(listHead(page)).toBeVisible()
  const asked: string[] = []
  page.on('dialog', (question) => {
    asked.push(question.message())
    return question.dismiss()
  })
  const { x, y, width, height } = (await button(page, 'Меню').boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  const middle = { x: x + width / 2, y: y + height / 2 }
  const underFinger = () => page.evaluate(({ x, y }) => document.elementFromPoint(x, y)?.textContent, middle)
  const finger = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  // However busy the machine is, the second tap comes 200 ms after the first.
  for (const timestamp of [start, start + 0.2]) {
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [middle], timestamp })
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
    await expect.poll(underFinger).toBe('Вийти')
  }
  expect(asked).toEqual([])
})

test('a pull reads the list anew', async ({ page }) => {
  await openPhone(page)
  await expect(listHead(page)).toBeVisible()
  const reread = page.waitForRequest(/orders\/list/)
  await swipe(page, listHead(page), 0, 180)
  await reread
})

test('a password is checked before it is sent, and a refusal keeps what was typed', async ({ page }) => {
  await openPhone(page)
  await press(page, 'Меню', 'Змінити пароль')
  const form = sheet(page, 'Змінити пароль')
  await form.getByLabel('Поточний пароль').fill('not-the-one')
  await form.getByLabel('Новий пароль (мін. 8)').fill('long enough')
  await form.getByLabel('Повтори').fill('another one')
  await press(page, 'Зберегти пароль')
  await expect(form.getByRole('alert')).toHaveText('Паролі не співпадають')
  await form.getByLabel('Повтори').fill('long enough')
  await press(page, 'Зберегти пароль')
  await expect(form.getByRole('alert')).toContainText(/поточний/i)
  await form.getByLabel('Поточний пароль').fill('kordyx-demo')
  await page.route('/api/auth/change-password', (route) => route.fulfill({ json: {} }))
  await press(page, 'Зберегти пароль')
  await expect(form).toContainText('Пароль змінено ✓')
})
