/*
 * Looks at what lies over a page or speaks to the visitor from it: notices, the sign of an
 * operator who acts as somebody, the words to a blocked or a demo account, and the menus, sheets
 * and cards that Back has to close. The tests of time push a fake clock. Those of Back first make
 * a history of two pages, then expect `#m` in the address while something is open and the page's
 * own hash once it is closed.
 */
import { expect, signIn, test } from '../service'

const orders = { name: 'Замовлення', exact: true }

test('notices stack, and each goes in its own time', async ({ page }) => {
  await signIn(page)
  await page.clock.install()
  await page.goto('/?ig=error&reason=no_code&lang=uk#orders')
  // The way back from connecting Instagram says how it went, and leaves the address.
  await page.clock.runFor(500)
  // The title and the text stand in separate elements, so they are read joined without a space.
  await expect(page.getByRole('alert')).toHaveText('Instagram не підключеноДоступ не надано в Instagram')
  // `ig` and `reason` have left the query, `lang` and the hash have stayed.
  expect(page.url()).toContain('/?lang=uk#orders')
  await page.clock.runFor(6_000)
  await expect(page.getByRole('alert')).toHaveCount(0)

  await page.evaluate(() => {
    // A success with a time of its own, a failure without one (`ms: 0`), and an event without any
    // detail, which has to show as a bare error. Successes have the role `status`, failures
    // `alert`.
    for (const detail of [{ ok: true, ms: 1_000 }, { ok: false, text: 'Немає звʼязку', ms: 0 }, undefined])
      window.dispatchEvent(new CustomEvent('kordyx:toast', { detail }))
  })
  await expect(page.getByRole('status').filter({ hasText: 'Готово' })).toBeVisible()
  await expect(page.getByRole('alert')).toHaveText(['ПомилкаНемає звʼязку', 'Помилка'])
  // After 1 100 ms the success, set to 1 000, is over and both errors stand. Another 5 000 make 6
  // 100, by which the errors have gone too: `ms: 0` does not mean for good.
  await page.clock.runFor(1_100)
  await expect(page.getByRole('status').filter({ hasText: 'Готово' })).toBeHidden()
  await expect(page.getByRole('alert')).toHaveCount(2)
  await page.clock.runFor(5_000)
  await expect(page.getByRole('alert')).toHaveCount(0)
})

test('a notice that comes under a press on its way takes none of it', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders')
  await expect(page.getByRole('row').nth(5)).toBeVisible()
  const isPressed = () =>
    page.evaluate(async () => {
      const find = () => document.querySelector('.toast-card')
      // Only the first call raises a notice; later ones find the card and test the same one again.
      if (!find()) window.dispatchEvent(new CustomEvent('kordyx:toast', { detail: { ok: true, ms: 0 } }))
      while (!find()) await new Promise((drawn) => setTimeout(drawn))
      const { x, y, width, height } = find()?.getBoundingClientRect() ?? new DOMRect()
      // Gives what a press at the middle of the card would hit. Just after the card is drawn this
      // has to be something under it, a little later the card itself.
      return find()?.contains(document.elementFromPoint(x + width / 2, y + height / 2))
    })
  expect(await isPressed()).toBe(false)
  await expect.poll(isPressed).toBe(true)
})

test('an operator who acts as somebody always sees it, and gets back to his own account', async ({ page }) => {
  const operator = await signIn(page, 'operator')
  await page.goto('/#orders')
  // The operator's page has to be up before another sign-in and the change of its storage. The
  // entry may be a link or a button, so both are accepted.
  await expect(page.getByRole('link', orders).or(page.getByRole('button', orders)).first()).toBeVisible()
  const { token } = await signIn(page, 'owner')
  await page.evaluate(
    ([own, token]) => {
      // Sets the keys as they stand while an operator acts as somebody: his own token in the
      // backup, the other account's in the main key.
      localStorage.setItem('kordyx_token_admin_backup', own)
      localStorage.setItem('kordyx_impersonation_email', 'owner@demo.test')
      localStorage.setItem('kordyx_token', token)
      localStorage.setItem('kordyx_active_shop_id', '1')
    },
    [operator.token, token] as const,
  )
  await page.reload()
  await page.getByRole('button', { name: 'Перегляд як owner@demo.test' }).click()
  await page.getByRole('button', { name: 'Вийти', exact: true }).click()
  await expect(page).toHaveURL(/screen=admin/)
  await expect(page.getByRole('button', { name: /Перегляд як/ })).toBeHidden()
  const keys = ['kordyx_token', 'kordyx_token_admin_backup', 'kordyx_impersonation_email', 'kordyx_active_shop_id']
  // The operator's token is back in its place and nothing of the acting is left, nor the shop that
  // was chosen under the other account.
  expect(await page.evaluate((keys) => keys.map((key) => localStorage.getItem(key)), keys)).toEqual([
    operator.token,
    null,
    null,
    null,
  ])
})

test('a blocked account reads why, and is let in as soon as the block is lifted, until the next one', async ({
  page,
}) => {
  await signIn(page, 'blocked')
  await page.clock.install()
  await page.goto('/#orders')
  await expect(page.getByRole('heading', { name: 'Доступ тимчасово обмежено' })).toBeVisible()
  await expect(page.getByText('Рахунок за минулий місяць не оплачено.')).toBeVisible()
  await page.route('**/api/auth/me', async (route) => {
    // The true answer is fetched and only the block is taken out of it, so the rest of the account
    // stays real.
    const answer = await route.fetch()
    await route.fulfill({ response: answer, json: { ...(await answer.json()), access_blocked: null } })
  })
  // The first answer may still be on its way: only after it does the next half minute begin.
  await expect(async () => {
    await page.clock.runFor(31_000)
    await expect(page.locator('.kx-main')).toBeVisible({ timeout: 3_000 })
  }).toPass()
  await expect(page.getByRole('heading', { name: 'Доступ тимчасово обмежено' })).toBeHidden()
  await page.unroute('**/api/auth/me')
  // Once let in, the page has to go on asking: with the route gone the server's own answer carries
  // the block again, and it has to show without a reload by the test.
  await expect(async () => {
    await page.clock.runFor(61_000)
    await expect(page.getByText('Рахунок за минулий місяць не оплачено.')).toBeVisible({ timeout: 3_000 })
  }).toPass()
})

test('a demo account says so, and leads to an account of one’s own', async ({ page }) => {
  await signIn(page, 'demo')
  await page.goto('/#orders')
  await expect(page.getByText('Зовнішні API заблоковано. Скид о 03:00')).toBeVisible()
  await page.getByRole('link', { name: 'Створити акаунт →' }).click()
  await expect(page.getByRole('heading', { name: 'Реєстрація' })).toBeVisible()
  // The link has to end the demo session too, so that registration begins without its token.
  expect(await page.evaluate(() => localStorage.getItem('kordyx_token'))).toBeNull()
})

test("in a phone's browser Back closes what covers the page, and the page under it stays", async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page)
  await page.goto('/#tasks')
  await page.getByRole('textbox', { name: 'Нова задача' }).waitFor()
  await page.evaluate(() => {
    // The second entry in the history. A Back that went a step too far would land on `#tasks` and
    // fail the check of the address.
    location.hash = '#overview'
  })
  const menu = page.getByRole('dialog', { name: 'Меню' })
  for (const [name, opener] of [
    ['Підтримка', menu.getByRole('button', { name: 'Підтримка' })],
    ['ТТН за сьогодні', menu.getByRole('button', { name: 'ТТН за сьогодні' })],
    ['Помічник Блимаш', menu.getByRole('button', { name: 'AI-асистент' })],
    ['Пошук і дії', page.getByRole('button', { name: 'Пошук і дії' })],
    ['Свій діапазон', page.getByTitle('Свій діапазон дат')],
  ] as const) {
    // Still sliding away, it would seem open.
    await expect(menu).toBeHidden()
    // Three of the openers lie in the menu and are not there until it is open; the other two stand
    // on the page itself.
    if (!(await opener.isVisible())) await page.getByRole('button', { name: 'Меню' }).click()
    await opener.first().click()
    const sheet = page.getByRole('dialog', { name })
    await expect(sheet).toBeVisible()
    await expect(page).toHaveURL(/#m/)
    // One step has to lead straight to the page, not to the menu from which the sheet was opened.
    await page.goBack()
    await expect(sheet).toBeHidden()
    await expect(page).toHaveURL(/#overview/)
  }

  // Nor does Back stop at a card that has led to another page.
  await page.evaluate(() => {
    location.hash = '#orders/all'
  })
  await page.getByRole('button', { name: /^№\d/ }).first().click()
  await page.getByTitle('Перейти до товару на складі').first().click()
  // The way was overview, orders, card, stock. Back has to go from stock to the orders and then to
  // the overview; an entry left by the card would show as `#m` between them.
  for (const address of [/#stock/, /#orders/, /#overview/]) {
    await expect(page).toHaveURL(address)
    await page.goBack()
  }
})

test('a field that is shown above the keyboard lies under no bar', async ({ page }) => {
  // The low window leaves about as much room as a phone does above its keyboard.
  await page.setViewportSize({ width: 390, height: 400 })
  await signIn(page)
  for (const [address, opener, name] of [
    ['/#pos', /^Бізіборд/, 'Телефон покупця'],
    ['/#orders/all', /^№\d/, 'Коментар для комірника'],
  ] as const) {
    await page.goto(address)
    await page.getByRole('button', { name: opener }).first().click()
    const field = page.getByRole('textbox', { name })
    await expect(field).toBeVisible()
    // As the browser does when the keyboard rises.
    const isFree = await field.evaluate((element) => {
      window.scrollTo(0, 0)
      // `nearest` scrolls no further than it must, so a field from below comes to rest at the
      // lower edge, just where a bar fixed there would cover it.
      element.scrollIntoView({ block: 'nearest' })
      const { x, y, height } = element.getBoundingClientRect()
      // Asks what lies on top at one point of the field. With x 16, y 340 and height 40 that is
      // (36, 360); a bar over it would be returned instead of the field.
      return document.elementFromPoint(x + 20, y + height / 2) === element
    })
    expect(isFree, name).toBe(true)
  }
})

test('on a tablet Back closes the question, then its dialog, and leaves the page only after them', async ({
  secondPage,
}) => {
  const tablet = await secondPage({ viewport: { width: 820, height: 1180 }, hasTouch: true })
  await signIn(tablet)
  await tablet.goto('/#overview/all')
  await tablet.evaluate(() => {
    location.hash = '#invoices'
  })
  await tablet
    .getByRole('button', { name: /INV-00008/ })
    .first()
    .tap()
  const invoice = tablet.getByRole('dialog', { name: /INV-/ })
  await expect(tablet).toHaveURL(/#m/)
  // Kept for comparison: the question has to add an entry of its own, and both addresses contain
  // `#m`.
  const ofInvoice = tablet.url()
  await invoice.getByRole('button', { name: 'Скасувати', exact: true }).tap()
  const question = tablet.getByRole('dialog', { name: /^Анулювати рахунок/ })
  await expect(question).toBeVisible()
  // It is seen a moment before Back can close it.
  await expect(tablet).not.toHaveURL(ofInvoice)
  // From the top down: the first Back takes the question and leaves the invoice's `#m`, the second
  // takes the invoice and leaves the page's own hash.
  for (const [gone, address] of [
    [question, /#m/],
    [invoice, /#invoices/],
  ] as const) {
    await tablet.goBack()
    await expect(gone).toBeHidden()
    await expect(tablet).toHaveURL(address)
  }
  await tablet.goBack()
  await expect(tablet).toHaveURL(/#overview/)
})

test('on a tablet Back closes the order beside the list, and the menu leads on from it', async ({ secondPage }) => {
  const tablet = await secondPage({ viewport: { width: 820, height: 1180 }, hasTouch: true })
  await signIn(tablet)
  await tablet.goto('/#overview/all')
  await tablet.evaluate(() => {
    location.hash = '#orders/all'
  })
  // At this width the card stands beside the list and is no dialog, yet Back has to close it in
  // the same way.
  const card = tablet.getByRole('complementary', { name: 'Замовлення' })
  const open = async (place: number) => {
    await tablet.locator('.ord-card').nth(place).tap()
    await expect(card).toBeVisible()
    await expect(tablet).toHaveURL(/#m/)
  }
  await open(0)
  await tablet.goBack()
  await expect(card).toBeHidden()
  await expect(tablet).toHaveURL(/#orders/)

  await open(1)
  // The menu is used while the card is open. The new page has to take the place of the card's
  // entry, so that one Back leads to the orders and the next to the overview.
  await tablet.getByRole('button', { name: 'Виробництво' }).tap()
  await expect(tablet).toHaveURL(/#production/)
  await expect(card).toBeHidden()
  await tablet.goBack()
  await expect(tablet).toHaveURL(/#orders/)
  await tablet.goBack()
  await expect(tablet).toHaveURL(/#overview/)
})
