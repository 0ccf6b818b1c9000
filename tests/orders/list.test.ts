/*
 * Drives the orders list in a browser: filters, counts, pages, columns, searches, polling, packing
 * marks and the phone layout. Most tests sign in, open the list with openOrders and act through
 * the small locator helpers below. Answers are held, refused or changed on the way with page.route
 * and holdAnswers, and a mocked clock lets the waits for the next poll pass quickly. The order of
 * the steps matters: a route or a listener that is set before the list opens also meets its first
 * read, while a later one meets what follows.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { settled } from '../../scripts/settled.mjs'
import { signInWith } from '../members'
import { scanCode } from '../scanner'
import { expect, holdAnswers, signIn, test } from '../service'
import { findOrder, panel, section } from './orderPage'

/**
 * A locator looks its rows up anew at each use, so rows(page).first() is whichever row is first at
 * that moment. Tests that follow one order tie the row to the name of its checkbox or to the order
 * number instead.
 */
const rows = (page: Page) => page.locator('tbody').getByRole('row')
/** "Усі майданчики · 83 виконаних з 129 за 30 днів" */
const total = (page: Page) => page.getByText(/виконаних з \d/)
const search = (page: Page) => page.getByRole('searchbox', { name: 'Пошук замовлень' })
/**
 * The search stays inside the group, because tiles and bulk actions have buttons of their own. A
 * name given as a string matches any part of the label, so a counter beside it does no harm.
 */
const status = (page: Page, name: string) => page.getByRole('group', { name: 'Статус' }).getByRole('button', { name })

/**
 * Waits for a row, so it suits only a list that has at least one order. Going to an address where
 * nothing but the hash differs does not load the page anew; tests that need a fresh start reload
 * or pass through about:blank.
 */
async function openOrders(page: Page, marketplace = 'all') {
  await page.goto(`/#orders/${marketplace}`)
  await expect(rows(page).first()).toBeVisible()
}

test('a tile shows as many orders as it says', async ({ page }) => {
  await signIn(page)
  await openOrders(page)
  const tile = page.getByRole('button', { name: /^Без ТТН/ })
  await expect(tile).toContainText(/\d/)
  // The first run of digits in the tile, so "Без ТТН 12" gives 12. innerText does not wait for the
  // sums, which is why a digit is awaited above.
  const count = /\d+/.exec(await tile.innerText())?.[0]
  await status(page, 'Нові').click()
  const ofPeriod = await total(page).innerText()
  await tile.click()
  await expect(page.getByText(`${count} замовл.`)).toBeVisible()
  // The line above the tiles speaks of the period, whatever the filter.
  await expect(total(page)).toHaveText(ofPeriod)
  await expect(page.getByRole('group', { name: 'Статус' }).locator('[aria-current]')).toHaveCount(0)
  // The second press on the tile lifts its filter. While it was on, no status was marked as
  // current; now "Усі" is again.
  await tile.click()
  await expect(status(page, 'Усі')).toHaveAttribute('aria-current')
})

test('the first list is asked for once, the way it was shown last', async ({ page }) => {
  const lists: string[] = []
  // Listens from before signing in, so that no early request is missed. The lookahead leaves out
  // addresses that have "awaiting" somewhere after orders/list.
  page.on('request', (request) => {
    if (/orders\/list(?!.*awaiting)/.test(request.url())) lists.push(request.url())
  })
  await signIn(page)
  await openOrders(page)
  await page.getByRole('group', { name: 'Скільки замовлень' }).getByRole('button', { name: '100' }).click()
  // The request for 100 has to be out before the reload, or the third one would not show what was
  // remembered.
  await expect.poll(() => lists.length).toBe(2)
  await page.reload()
  await expect(page.getByText('100 замовл.')).toBeVisible()
  // One request each for the first opening, the press on 100 and the reload. A reload that began
  // with 50 and then corrected itself would make four.
  expect(lists.map((address) => new URL(address).searchParams.get('page_size'))).toEqual(['50', '100', '100'])
})

test('the first rows wait for ten files at most, and signing in for none of the workspace', async ({ page }) => {
  const files: string[] = []
  page.on('request', (request) => request.url().includes('/assets/') && files.push(request.url()))
  await page.goto('/?auth=login')
  await expect(page.locator('input[type=password]')).toBeVisible()
  expect(await page.locator('link[rel=modulepreload][href*="/common-"]').count()).toBe(0)

  await signIn(page)
  // A handler that does nothing leaves the request without an answer. The page stays at its
  // loading text, and the files counted are those asked for up to then.
  await page.route(/orders\/list/, () => {})
  // Leaving for a blank page makes the next visit a full load, and emptying the array drops the
  // files that signing in has asked for.
  await page.goto('about:blank')
  files.length = 0
  await page.goto('/#orders/all')
  await expect(page.getByText('Завантаження…')).toBeVisible()
  expect(files.length, files.join('\n')).toBeLessThanOrEqual(10)
})

test('the tab that somebody starts with costs no second list', async ({ page }) => {
  await page.route('**/api/me/ui-prefs', (route) => route.fulfill({ json: { orders_default_tab: 'processing' } }))
  await signIn(page)
  await openOrders(page)
  await expect(status(page, 'В обробці')).toHaveAttribute('aria-current')
  // The first visit may learn the tab from the server. The second is a full load with whatever the
  // first left in the browser, and its one request has to carry the tab already.
  await page.goto('about:blank')
  const lists: string[] = []
  page.on('request', (request) => /orders\/list(?!.*awaiting)/.test(request.url()) && lists.push(request.url()))
  await openOrders(page)
  expect(lists.map((address) => new URL(address).searchParams.get('status'))).toEqual(['processing'])
})

test('rows that are there already show kopecks that are turned on late, and their day once it is over', async ({
  page,
}) => {
  // The promise resolves with the route itself, which keeps the preferences unanswered until
  // fulfill is called below. The rows are therefore drawn before it is known that kopecks are
  // wanted.
  const prefs = new Promise<Route>((resolve) => void page.route('**/api/me/ui-prefs', resolve))
  await signIn(page)
  await openOrders(page)
  // Looks at the first six rows, for cells with a digit after a comma, as in "12,50". A commission
  // without kopecks does not match.
  const commissions = page.locator('tbody tr:nth-child(-n+6) .c-commission', { hasText: /,\d/ })
  await expect(commissions).toHaveCount(0)
  await (await prefs).fulfill({ json: { kopecks: true } })
  await expect(commissions.first()).toBeVisible()

  const ofToday = page.locator('td.c-date', { hasText: /^\d\d:\d\d$/ })
  await expect(ofToday.first()).toBeVisible()
  // Moves the date a day on while timers go on as before. Orders of today show a bare time such as
  // 14:05, and after the click draws the rows again no cell may still do so.
  await page.clock.setFixedTime(Date.now() + 24 * 60 * 60_000)
  await rows(page).first().click()
  await expect(ofToday).toHaveCount(0)
})

test('the end of a long page gets its rows after a search, and nothing moves while the rest comes', async ({
  page,
}) => {
  // Stored before the page's own scripts run, so the list starts with 200 rows and is long enough
  // to be filled in parts.
  await page.addInitScript(() => localStorage.setItem('orders_page_size', '200'))
  await signIn(page)
  await openOrders(page)
  await search(page).fill('Петренко')
  await expect(page.getByText('200 замовл.')).toBeHidden()
  await search(page).fill('')
  await page.getByText('200 замовл.').scrollIntoViewIfNeeded()
  // Scroll position and page height together. If rows that come later took more room than was kept
  // for them, one of the two would change.
  const place = () => page.evaluate(() => [scrollY, document.documentElement.scrollHeight])
  const before = await place()
  await expect(rows(page).last()).toBeInViewport()
  // The class counts the orders and the role counts every row of the body. Both at 200 in a single
  // tbody means that nothing which held the place is left over.
  await expect(page.locator('tr.row')).toHaveCount(200)
  await expect(rows(page)).toHaveCount(200)
  await expect(page.locator('tbody')).toHaveCount(1)
  expect(await place()).toEqual(before)
})

test('a page that fits in the window comes with its foot: nothing below it moves', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 2800 })
  await signIn(page)
  // No frame ever ends, so what waits for the first one stays away.
  await page.addInitScript(() => {
    // Returns a handle as the real function does but does not call back, so work put off to a
    // frame is not done in this test.
    window.requestAnimationFrame = () => 0
  })
  await openOrders(page)
  await expect(page.getByText('50 замовл.')).toBeVisible()
})

test('the columns keep their names while the page is scrolled', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page)
  await openOrders(page)
  // The forty-first row of fifty lies well below a window of 800 pixels. The ratio of 1 asks for
  // the whole heading to be seen and not just its edge.
  await rows(page).nth(40).scrollIntoViewIfNeeded()
  await expect(page.getByRole('columnheader', { name: 'Прибуток' })).toBeInViewport({ ratio: 1 })
})

test('filters, columns and the empty list lead back to all orders', async ({ page }) => {
  await signIn(page)
  // It has an empty list of its own, for whoever has no orders there yet.
  await page.addInitScript(() => localStorage.setItem('kordyx_channels', '["kasta"]'))
  await openOrders(page, 'kasta')
  const shown = page.getByText(/^\d+ замовл\.$/)
  // The count without filters. Both ways back, the reset button and the hidden column, have to
  // return to exactly this text.
  const all = await shown.innerText()
  await page.getByRole('combobox', { name: 'Доставка' }).selectOption('delivered')
  await expect(rows(page).first()).toContainText('Отримано')
  await page.getByRole('button', { name: 'Фільтри в колонках' }).click()
  await page.getByRole('combobox', { name: 'Фільтр за ТТН' }).selectOption('no')
  await page.getByRole('button', { name: 'Скинути фільтри' }).click()
  await expect(shown).toHaveText(all)
  await expect(page.getByRole('combobox', { name: 'Доставка' })).toHaveValue('all')
  // With its column goes the only control that shows this filter.
  await page.getByRole('combobox', { name: 'Фільтр за оплатою' }).selectOption('online')
  await expect(shown).not.toHaveText(all)
  await page.getByRole('button', { name: 'Колонки таблиці' }).click()
  await page.getByRole('checkbox', { name: 'Оплата' }).uncheck()
  await expect(shown).toHaveText(all)
})

test('a new member finds a caller whose order came elsewhere, and hears that a section is not hers', async ({
  page,
}) => {
  const { headers } = await signInWith(page, { sections: ['orders'] })
  // The order comes from rozetka but is searched for under prom, so the list there does not have
  // it and the offer to search all orders is needed.
  const [order] = (await (await page.request.get('/api/orders/list?marketplace=rozetka', { headers })).json()).items
  await openOrders(page, 'prom')
  await search(page).fill(order.order_id)
  await page.getByRole('button', { name: 'Шукати в усіх замовленнях' }).click()
  await expect(rows(page).first()).toContainText(order.order_id)
  await expect(search(page)).toHaveValue(order.order_id)
  await page.getByRole('button', { name: 'Рахунки' }).click()
  await expect(page.getByText('Цей розділ вам не відкрито')).toBeVisible()
})

test('a search answered late shows nothing of it, and a poll leaves what is typed', async ({ page }) => {
  // Installed before the page loads, so that the timers of its polling belong to this clock and
  // can be run by hand.
  await page.clock.install()
  await signIn(page)
  await openOrders(page)
  // Takes the digits after "#" in the third row, six at least: "#318456" gives 318456, while
  // "#318" is passed over.
  const [, number = ''] = /#(\d{6,})/.exec(await rows(page).nth(2).innerText()) ?? []
  const late: Route[] = []
  // The encoded letter is the Cyrillic "о" typed below. It has to be followed by "&" or the end of
  // the address, so a longer search that begins with it is not caught, and neither is the search
  // by number.
  await page.route(/orders\/list.*search=%D0%BE&|orders\/list.*search=%D0%BE$/, (route) => void late.push(route))
  await search(page).fill('о')
  await expect.poll(() => late.length).toBe(1)
  // The old rows are to be seen, not to be used.
  await rows(page).first().getByRole('checkbox').click()
  await expect(rows(page).first().getByRole('checkbox')).not.toBeChecked()
  await expect(page.getByRole('checkbox', { name: 'Обрати всі замовлення на сторінці' })).toBeDisabled()

  await search(page).fill(number)
  await expect(rows(page).filter({ hasNotText: number })).toHaveCount(0)
  const count = await rows(page).count()
  // The held answer is let go only after the second search has its rows. Whatever it brings is for
  // a search that is over and must not replace them.
  await late[0]?.continue()
  const poll = page.waitForResponse(/orders\/list/)
  // The wait for the response is set up before the clock runs, because an answer that came in
  // between would be missed.
  await page.clock.runFor(21_000)
  await poll
  await expect(search(page)).toHaveValue(number)
  await expect(rows(page)).toHaveCount(count)
})

test('a filter that cannot be read says so and does not show the orders of another', async ({ page }) => {
  await signIn(page)
  await openOrders(page)
  // Only the list for this status fails, and with a body that is not JSON, so the page cannot
  // count on reading a reason from it.
  await page.route(/orders\/list.*status=completed/, (route) => route.fulfill({ status: 500, body: '<html>' }))
  await status(page, 'Виконані').click()
  await expect(page.getByRole('heading', { name: 'Не вдалося завантажити замовлення' })).toBeVisible()
  // The rows of the former filter must go as well: left under "Виконані", they would pass for
  // completed orders.
  await expect(rows(page)).toHaveCount(0)
  await page.unroute(/orders\/list.*status=completed/)
  await page.getByRole('button', { name: 'Спробувати ще раз' }).click()
  await expect(rows(page).first()).toContainText(/Виконано|Оплачено/)
})

test('sums that cannot be read say so and are not those of another period', async ({ page }) => {
  await signIn(page)
  await openOrders(page)
  const tile = page.getByRole('button', { name: /^Без ТТН/ })
  await expect(tile).toContainText(/\d/)
  // Becomes the resolver of the promise below. Until it is called, the request for the sums hangs,
  // which gives time to look at the page between the press and the answer.
  let fail = () => {}
  const isFailed = new Promise<void>((resolve) => (fail = resolve))
  await page.route(/orders\/summary/, async (route) => {
    await isFailed
    await route.fulfill({ status: 500, body: '<html>' })
  })
  await page.getByRole('button', { name: '7д' }).click()
  // While the new sums are on their way the old ones are still shown, so the words beside them
  // must go on naming the 30 days they belong to.
  await expect(page.getByText('7 днів', { exact: true })).toHaveCount(0)
  await expect(total(page)).toContainText('за 30 днів')
  fail()
  const problem = page.getByRole('alert').filter({ hasText: 'Не вдалося завантажити підсумки' })
  await expect(problem).toBeVisible()
  // After the failure the tile has no number at all: one for 30 days would be read as one for 7.
  await expect(tile).not.toContainText(/\d/)
  await page.unroute(/orders\/summary/)
  await problem.getByRole('button', { name: 'Спробувати ще раз' }).click()
  await expect(tile).toContainText(/\d/)
  await expect(problem).toBeHidden()
})

test('other screens hand over a search or a filter, also before this one is there', async ({ page }) => {
  await signIn(page)
  await page.addInitScript(() => {
    // What another screen leaves behind when this one is not loaded yet. The stored view is that
    // of the droppers, and the search has to appear in the list all the same.
    sessionStorage.setItem('kx_pending_order_search', JSON.stringify({ q: 'Кушнір' }))
    localStorage.setItem('orders_view_mode', 'dropship')
  })
  await openOrders(page)
  await expect(search(page)).toHaveValue('Кушнір')
  await expect(rows(page).filter({ hasNotText: 'Кушнір' })).toHaveCount(0)

  const send = (name: string, detail: object) =>
    page.evaluate(([name, detail]) => dispatchEvent(new CustomEvent(name, { detail })), [name, detail] as const)
  // Now the screen is there and hears an event. Each handover replaces the one before: the filter
  // empties the search, and the search then puts the filter back to "all". The number 318 has to
  // arrive as text.
  await send('kordyx:orders-filter', { delivery: 'arrived' })
  await expect(search(page)).toHaveValue('')
  await expect(page.getByRole('combobox', { name: 'Доставка' })).toHaveValue('arrived')
  await send('kordyx:open-order', { q: 318 })
  await expect(search(page)).toHaveValue('318')
  await expect(page.getByRole('combobox', { name: 'Доставка' })).toHaveValue('all')
})

test('the menu leads from the droppers’ orders back to the list, also over another page', async ({ page }) => {
  await signIn(page)
  await openOrders(page)
  const menu = page.getByRole('navigation', { name: 'Головне меню' })
  // The first round goes from the droppers' orders straight back, the second by way of the
  // customers. The check for no rows in between makes sure that the rows seen at the end are new
  // ones.
  for (const between of [[], ['Покупці']]) {
    for (const name of ['Дропшипінг', ...between]) await menu.getByRole('button', { name, exact: true }).click()
    await expect(rows(page)).toHaveCount(0)
    await menu.getByRole('button', { name: 'Замовлення', exact: true }).click()
    await expect(rows(page).first()).toBeVisible()
  }
})

test('a selection survives another page and ends with another filter', async ({ page }) => {
  await signIn(page)
  await openOrders(page)
  const first = rows(page).first()
  // The label of the checkbox names the order, so the box can be followed from page to page, where
  // its place in the table would point at another order.
  const name = await first.getByRole('checkbox').getAttribute('aria-label')
  const box = page.getByRole('checkbox', { name: name ?? '', exact: true })
  await box.check()
  await page.getByRole('button', { name: 'Далі →' }).click()
  await expect(page.getByText('ст. 2 з')).toBeVisible()
  await expect(rows(page).first()).toBeInViewport()
  await expect(box).toHaveCount(0)
  await page.getByRole('button', { name: '← Назад' }).click()
  await expect(box).toBeChecked()
  // Going to another status and back shows the same row again. It must come unselected, or a bulk
  // action could reach orders chosen under an earlier filter.
  await status(page, 'Виконані').click()
  await status(page, 'Усі').click()
  await expect(box).toBeVisible()
  await expect(box).not.toBeChecked()
})

test('a packed mark moves no row; a refused one goes back and says why', async ({ page }) => {
  // During a sync the list is read all the time.
  await page.route('**/api/sync/state', (route) => route.fulfill({ json: {} }))
  await signIn(page)
  await openOrders(page)
  const row = rows(page)
    .filter({ has: page.getByRole('button', { name: 'Запаковано: ні' }) })
    .first()
  // The row above is found by its unpacked mark and would slip to the next order as soon as this
  // one is packed. The name of the checkbox keeps hold of the same order.
  const name = await row.getByRole('checkbox').getAttribute('aria-label')
  const mark = rows(page).filter({ has: page.getByRole('checkbox', { name: name ?? '', exact: true }) })
  // A list of unpacked orders, read again at once, would put the next one under the packer's next press.
  const isReread = page.waitForRequest(/orders\/list(?!.*awaiting)/, { timeout: 1_000 }).then(
    () => true,
    () => false,
  )
  // The watch for a list request was started before this press and lasts a second. Running out of
  // time counts as false, the wanted result, and not as an error.
  await mark.getByRole('button', { name: 'Запаковано: ні' }).click()
  await expect(mark.getByRole('button', { name: 'Запаковано: так' })).toBeEnabled()
  expect(await isReread).toBe(false)
  // The refusal carries its reason in detail, which has to appear in the message, while the mark
  // goes back to "так".
  await page.route(/unpack/, (route) => route.fulfill({ status: 409, json: { detail: 'Посилку вже передано' } }))
  await mark.getByRole('button', { name: 'Запаковано: так' }).click()
  await expect(page.getByText('Не вдалося змінити «Запаковано»: Посилку вже передано')).toBeVisible()
  await expect(mark.getByRole('button', { name: 'Запаковано: так' })).toBeEnabled()
})

test('an order that is packed while its card is on its way shows that card', async ({ page }) => {
  await signIn(page)
  await openOrders(page)
  const unpacked = rows(page).filter({ has: page.getByRole('button', { name: 'Запаковано: ні' }) })
  const name = await unpacked.first().getByRole('checkbox').getAttribute('aria-label')
  const row = rows(page).filter({ has: page.getByRole('checkbox', { name: name ?? '', exact: true }) })
  // Two separate holds: one for the packing, one for the card, whose address ends with the order's
  // number. Their answers can so be let go in a chosen order, the card first.
  const packed = await holdAnswers(page, /orders\/\d+\/pack/)
  const read = await holdAnswers(page, /orders\/\d+$/)
  await row.getByRole('button', { name: 'Запаковано: ні' }).click()
  await row.click()
  await expect(panel(page)).toBeVisible()
  // The mark changes before the server has answered. It is only visible here and becomes enabled
  // after packed() lets the answer through.
  await expect(row.getByRole('button', { name: 'Запаковано: так' })).toBeVisible()
  read()
  // The card arrives while the packing is still open. A change to the order in the meantime must
  // not make the page throw that answer away.
  await expect(section(page, 'Наступний крок')).toBeVisible()
  packed()
  await expect(row.getByRole('button', { name: 'Запаковано: так' })).toBeEnabled()
})

test('the next order stays under a packer’s pointer, also when the list is read again', async ({ page, clock }) => {
  // It would bring other new orders above than the one below.
  await page.route('**/api/sync/**', (route) => route.fulfill({ json: {} }))
  await page.clock.install()
  await signIn(page)
  await openOrders(page)
  await page.getByRole('button', { name: 'Фільтри в колонках' }).click()
  const filtered = page.waitForResponse(/orders\/list.*packed=no/)
  await page.getByLabel('Фільтр «Запаковано»').selectOption('no')
  await (await filtered).finished()
  await settled(page)
  // The order below the one about to be packed. Its name is compared after each reread to see that
  // it is still second.
  const next = await rows(page).nth(1).getByRole('checkbox').getAttribute('aria-label')
  const first = rows(page).first()
  await first.getByRole('button', { name: 'Запаковано: ні' }).click()
  await expect(first.getByRole('button', { name: 'Запаковано: так' })).toBeEnabled()
  const again = page.waitForResponse(/orders\/list.*packed=no/)
  // Enough time for the list to be read again. The packed order no longer fits packed=no, yet its
  // row has to stay, or the next one would move up under the pointer.
  await clock.pass(page, 21_000)
  await (await again).finished()
  await settled(page)
  await expect(rows(page).nth(1).getByRole('checkbox')).toHaveAttribute('aria-label', next ?? '')

  const nextRow = rows(page).filter({ has: page.getByRole('checkbox', { name: next ?? '', exact: true }) })
  const top = () => nextRow.evaluate((row) => Math.round(row.getBoundingClientRect().top))
  const before = await top()
  // A date far ahead puts the made-up order above the others. The rest of its fields are copied
  // from the first order of the real answer.
  const newest = { id: 1, local_no: null, order_id: '700700700', date_created: '2099-01-01T00:00:00Z' }
  const news = page.getByRole('button', { name: '1 нове · показати' })
  let isThere = true
  await page.route(/orders\/list.*packed=no/, async (route) => {
    const response = await route.fetch()
    const list = await response.json()
    if (isThere) list.items.unshift({ ...list.items[0], ...newest })
    await route.fulfill({ response, json: list })
  })
  // The loop assigns the outer variable, which the route reads at each request: in the first round
  // the new order is in the answer, in the second it is gone again.
  for (isThere of [true, false]) {
    // One event may come to nothing, so it is sent again until the list has been reread. The
    // notice is expected once for true and not at all for false.
    await expect(async () => {
      await page.evaluate(() => window.dispatchEvent(new Event('online')))
      await expect(news).toHaveCount(Number(isThere), { timeout: 500 })
    }).toPass()
    // In both rounds the order itself stays out of the table and the row keeps its height on the
    // screen: only the notice comes and goes.
    await expect(page.getByText(newest.order_id)).toHaveCount(0)
    expect(await top()).toBe(before)
  }
  // A slip is taken back where it was made.
  await first.getByRole('button', { name: 'Запаковано: так' }).click()
  await expect(first.getByRole('button', { name: 'Запаковано: ні' })).toBeEnabled()
  // Whatever else is done to it, its row would not show.
  await first.getByRole('button', { name: 'Запаковано: ні' }).click()
  await first.getByRole('checkbox').click()
  // Unlike the mark in the row, the bulk action lets the packed order leave at once, so the next
  // one becomes the first.
  await page.getByLabel('Дії з обраними замовленнями').getByRole('button', { name: 'Запаковано' }).click()
  await expect(rows(page).first().getByRole('checkbox')).toHaveAttribute('aria-label', next ?? '')
  // Nor does it stand there on the next morning.
  await first.getByRole('button', { name: 'Запаковано: ні' }).click()
  await expect(first.getByRole('button', { name: 'Запаковано: так' })).toBeEnabled()
  // The jump carries the clock past the time for which a packed row is kept, and the run after it
  // gives the poll its turn. The first row is then an unpacked one.
  await page.clock.fastForward(11 * 60_000)
  await page.clock.runFor(21_000)
  await expect(first.getByRole('button', { name: 'Запаковано: ні' })).toBeVisible()
})

test('a saved view brings its filters back and can be deleted', async ({ page }) => {
  await signIn(page)
  await openOrders(page, 'prom')
  await status(page, 'Скасовані').click()
  await page.getByRole('button', { name: 'Зберегти поточні фільтри як вид' }).click()
  const name = page.getByRole('textbox', { name: 'Назва виду' })
  // Refuses the first attempt only. The second Enter is pressed without typing again, so the name
  // must have stayed in the field, by then without the spaces around it.
  await page.route(/saved-views$/, (route) => route.fulfill({ status: 503, json: {} }), { times: 1 })
  await name.fill('  Відмови ')
  await name.press('Enter')
  // Not saved, the name is there for another attempt.
  await expect(name).toHaveValue('Відмови')
  await name.press('Enter')
  const view = page.getByRole('button', { name: 'Відмови', exact: true })
  await expect(view).toHaveAttribute('aria-pressed', 'true')
  await status(page, 'Усі').click()
  // The view counts as pressed while the filters are the ones it holds, so choosing another status
  // releases it without a press on the view itself.
  await expect(view).toHaveAttribute('aria-pressed', 'false')
  await view.click()
  await expect(status(page, 'Скасовані')).toHaveAttribute('aria-current')
  await page.getByRole('button', { name: 'Видалити вид «Відмови»' }).click()
  await expect(view).toHaveCount(0)
  // Takes the deletion back. The filters have not changed meanwhile, so the view returns already
  // pressed.
  await page.getByRole('button', { name: 'Скасувати', exact: true }).click()
  await expect(view).toHaveAttribute('aria-pressed', 'true')
})

test('however many statuses the seller has at Prom, each can be reached', async ({ page }) => {
  const { headers } = await signIn(page)
  const list = await (await page.request.get('/api/orders/list?marketplace=prom', { headers })).json()
  const custom_statuses = Array.from({ length: 9 }, (_, at) => ({
    code: `custom-${at}`,
    name: `Чекаємо на товар № ${at}`,
  }))
  // Every list request gets this one answer, whatever its filter. That is enough here, since the
  // test looks at the status buttons and not at the rows.
  await page.route(/orders\/list/, (route) => route.fulfill({ json: { ...list, custom_statuses } }))
  await openOrders(page, 'prom')
  // Numbers start at 0, so № 8 is the last of the nine. Both it and a standard status must lie
  // wholly inside the window, not cut off at its edge.
  await expect(status(page, 'Чекаємо на товар № 8')).toBeInViewport({ ratio: 1 })
  await expect(status(page, 'Скасовані')).toBeInViewport({ ratio: 1 })
})

test('columns are hidden, moved and remembered, and none lies over the next', async ({ page }) => {
  const me = await signIn(page)
  await openOrders(page)
  // Reads the headings that can be dragged, from the first header row. It does not wait for
  // anything, which is why the check after the move is polled and the one after the reload comes
  // behind a visible row.
  const headers = () => page.locator('thead tr').first().locator('th[draggable]').allInnerTexts()
  const before = await headers()
  expect(before.join()).not.toMatch(/доставка|месенджери|назви/i)
  await page.getByRole('button', { name: 'Колонки таблиці' }).click()
  for (const name of ['Доставка', 'Назви товарів']) await page.getByRole('checkbox', { name }).check()
  await page.keyboard.press('Escape')
  await page.getByRole('columnheader', { name: 'Сума' }).dragTo(page.getByRole('columnheader', { name: 'Площадка' }))
  await expect.poll(async () => (await headers())[0]).toMatch(/сума/i)
  await page.reload()
  await expect(rows(page).first()).toBeVisible()
  // The headings are joined with commas, so the sum must be the first and the delivery somewhere
  // after it. The s flag lets the pattern run over line breaks inside a heading.
  expect((await headers()).join()).toMatch(/^сума.*доставка/is)

  const order = await findOrder(page, me, 'marketplace=rozetka', (row) => row.delivery_provider === 'Магазини Rozetka')
  await search(page).fill(order.order_id)
  const delivery = rows(page).filter({ hasText: order.order_id }).locator('td.c-delivery')
  // A difference of 0 means that the text is no wider than its cell; more would lie over the next
  // column.
  expect(await delivery.evaluate((cell) => cell.scrollWidth - cell.clientWidth)).toBe(0)
  const large = await findOrder(page, me, '', ({ items_count }) => items_count > 3)
  await search(page).fill(large.order_id)
  const names = rows(page).filter({ hasText: large.order_id }).locator('td.c-names')
  // The same for height: the names of more than three goods must not need more room than their row
  // has.
  expect(await names.evaluate((cell) => cell.scrollHeight - (cell.parentElement?.clientHeight ?? 0))).toBeLessThan(1)
  const foot = [page.locator('tfoot').getByRole('button', { name: '200' }), page.locator('tfoot .c-amount')]
  const [lastSize = 0, sum = 0] = await Promise.all(foot.map(async (part) => (await part.boundingBox())?.x))
  // Compares left edges in the foot: the last of the page sizes has to begin before the sum does.
  expect(lastSize).toBeLessThan(sum)
})

test('a packer sees no profit', async ({ page }) => {
  await signIn(page, 'packer')
  await openOrders(page)
  // The sum is awaited first. Without it the missing profit could simply mean that the table is
  // not drawn yet.
  await expect(page.getByRole('columnheader', { name: 'Сума' })).toBeVisible()
  await expect(page.getByRole('columnheader', { name: 'Прибуток' })).toHaveCount(0)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } })
  test('orders are cards, and the filters stand in a sheet', async ({ page }) => {
    await signIn(page)
    // openOrders would wait for a table row, and here the orders are articles, so the page is
    // opened directly.
    await page.goto('/#orders/all')
    await expect(page.getByRole('article').first()).toBeVisible()
    await page.getByRole('button', { name: 'Фільтри' }).click()
    const sheet = page.getByRole('dialog', { name: 'Фільтри — Замовлення' })
    await sheet.getByRole('combobox', { name: 'Доставка' }).selectOption('arrived')
    await page.keyboard.press('Escape')
    // The number in the button's name counts the filters that are on, which is all that shows of
    // them once the sheet is closed.
    await expect(page.getByRole('button', { name: 'Фільтри 1' })).toBeVisible()
    await expect(page.getByRole('article').filter({ hasNotText: 'У відділенні' })).toHaveCount(0)
  })
})

test('a code that is scanned after a press on a row goes to the search, and the open order makes way', async ({
  page,
}) => {
  await signIn(page)
  await openOrders(page)
  // The button that opens the order is found by its collapsed state. Opening with Enter moves the
  // focus to the panel, from which the test then takes it back to the row.
  await rows(page).first().getByRole('button', { expanded: false }).first().press('Enter')
  await expect(panel(page)).toBeFocused()
  const mark = rows(page)
    .first()
    .getByRole('button', { name: /^Запаковано: / })
  // It is heard once the page has settled.
  await expect(async () => {
    // The focus is put on the mark before every attempt, so that each code arrives while a button
    // of the row holds it.
    await mark.focus()
    await scanCode(page, '2045987')
    await expect(search(page)).toHaveValue('2045987', { timeout: 1_000 })
  }).toPass()
  await expect(panel(page)).toBeHidden()
  await expect(search(page)).toBeFocused()
})

test('whoever marks an order that a colleague has just packed is told', async ({ page }) => {
  await page.route('**/api/sync/**', (route) => route.fulfill({ json: {} }))
  const me = await signIn(page)
  const { id, order_id } = await findOrder(page, me, 'marketplace=all&packed=no', (order) => !order.is_canceled)
  await openOrders(page)
  const row = rows(page).filter({ hasText: order_id })
  await expect(row.getByRole('button', { name: 'Запаковано: ні' })).toBeVisible()
  // Packed through the API after the row was drawn, so the page still shows "ні" and the press
  // that follows is the second packing of the same order.
  await page.request.post(`/api/orders/${id}/pack`, { headers: me.headers })
  await row.getByRole('button', { name: 'Запаковано: ні' }).click()
  await expect(page.getByText('Перевірте, чи немає другої посилки.')).toBeVisible()
})

test('under a pointer no row moves: a new order waits, and what a colleague packs leaves the unpacked afterwards', async ({
  page,
  clock,
}) => {
  const me = await signIn(page)
  await page.clock.install()
  await openOrders(page)
  await page.getByRole('button', { name: 'Фільтри в колонках' }).click()
  const filtered = page.waitForResponse(/orders\/list.*packed=no/)
  await page.getByLabel('Фільтр «Запаковано»').selectOption('no')
  // Taken from the answer that fills the filtered table, so items[1] is the order in the second
  // row and its id can be used for packing it behind the page.
  const { items } = await (await filtered).json()
  await settled(page)
  const [second, third] = [rows(page).nth(1), rows(page).nth(2)]
  const number = (row: Locator) => row.getByRole('button', { expanded: false }).first().innerText()
  const [packed, name] = [await number(second), await number(third)]
  const place = await third.boundingBox()
  // The pointer resting on the third row is what keeps the list still. Nothing is pressed before
  // the two changes are made through the API.
  await third.hover()
  const data = { items: [{ sku: 'DIM-CHY', qty: 1, price: 400 }], customer: { first_name: 'Олеся' } }
  await expect(await page.request.post('/api/manual/orders', { ...me, data })).toBeOK()
  await expect(await page.request.post(`/api/orders/${items[1].id}/pack`, me)).toBeOK()
  const news = page.getByRole('button', { name: '1 нове · показати' })
  await expect(async () => {
    await clock.pass(page, 5_000)
    await expect(news).toBeVisible({ timeout: 500 })
  }).toPass()
  // The colleague's packing is shown in place: the mark turns to "так", but the row stays second
  // and the one under the pointer does not shift.
  await expect(second.getByRole('button', { name: 'Запаковано: так' })).toBeVisible()
  expect([await number(second), await number(third)]).toEqual([packed, name])
  expect(await third.boundingBox()).toEqual(place)
  // A slip of one's own is put right there too.
  await second.getByRole('button', { name: 'Запаковано: так' }).click()
  await second.getByRole('button', { name: 'Запаковано: ні' }).click()
  await expect(second.getByRole('button', { name: 'Запаковано: так' })).toBeEnabled()
  // With the pointer away from the rows, what was held back happens: the new order takes the top,
  // the notice goes and the packed order leaves the list.
  await page.mouse.move(5, 5)
  await expect(rows(page).first()).toContainText('Олеся')
  await expect(news).toBeHidden()
  await expect(rows(page).getByText(packed, { exact: true })).toHaveCount(0)
})

test('new orders also wait for a finger, until it presses elsewhere', async ({ secondPage, clock }) => {
  // Has touch but is wide enough for the table, so the list still has rows with checkboxes and not
  // the cards of a phone.
  const page = await secondPage({ hasTouch: true, viewport: { width: 1180, height: 820 } })
  const me = await signIn(page)
  await page.clock.install()
  await openOrders(page)
  const boxes = rows(page).getByRole('checkbox')
  const next = await boxes.nth(2).getAttribute('aria-label')
  // There is no pointer that could rest on a row, so this tap is what makes the list hold still.
  await boxes.nth(1).tap()
  const data = { items: [{ sku: 'DIM-CHY', qty: 1, price: 400 }], customer: { first_name: 'Олеся' } }
  await expect(await page.request.post('/api/manual/orders', { ...me, data })).toBeOK()
  await expect(async () => {
    await clock.pass(page, 5_000)
    await expect(page.getByRole('button', { name: '1 нове · показати' })).toBeVisible({ timeout: 500 })
  }).toPass()
  await boxes.nth(2).tap()
  // Had the new order slipped in above, the third place would belong to the order that was second,
  // and the tap would have hit that one instead.
  await expect(page.getByRole('checkbox', { name: next ?? '', exact: true })).toBeChecked()
  // A press outside the rows ends the hold, and the new order comes to the top.
  await page.getByLabel('Дії з обраними замовленнями').getByRole('button').first().tap()
  await expect(rows(page).first()).toContainText('Олеся')
})
