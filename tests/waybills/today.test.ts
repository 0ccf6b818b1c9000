/*
 * Drives the dialog of the day's waybills in a browser and checks what is picked for printing,
 * what the print request carries and how the list follows changes made outside the dialog.
 * Expected numbers are mostly relative: a test takes a starting count from the API or from the
 * dialog's own counter, then adds and subtracts what it does. That count must be taken before
 * anything is printed, created or deleted. Routed requests and an installed clock bring about the
 * failure, the race and the polls.
 */
import type { Page } from '@playwright/test'
import type { TodayWaybill } from '../../src/waybills/waybillsContract'
import { findOrder } from '../orders/orderPage'
import { expect, signIn, test } from '../service'
import { isWaiting } from './waiting'

const dialog = (page: Page) => page.getByRole('dialog', { name: 'ТТН за сьогодні' })

async function openToday(page: Page) {
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: /ТТН за сьогодні/ }).click()
  await expect(dialog(page)).toBeVisible()
}
/** What is offered for printing from the start. */
async function unprinted(page: Page, me: Awaited<ReturnType<typeof signIn>>) {
  const answer = await (await page.request.get('/api/np/ttn-today?days=1', me)).json()
  const items = (answer.items as TodayWaybill[]).filter(({ ttn_printed }) => !ttn_printed)
  // The tuple type lets callers read `items[0]` unchecked, so the day must hold at least one
  // unprinted waybill; with none, reading its `ttn` throws.
  return { count: items.length, items: items as [TodayWaybill, ...TodayWaybill[]] }
}
const chosen = (page: Page) => dialog(page).getByText(/^Обрано: /)

test('the day’s waybills and a draft are printed together, in one file', async ({ page, context }) => {
  const me = await signIn(page)
  const made = await unprinted(page, me)
  await openToday(page)
  await expect(chosen(page)).toHaveText(`Обрано: ${made.count}`)
  // One waybill out, one draft in: with 3 unprinted the counter goes 3, 2, 3.
  await dialog(page)
    .getByRole('button', { name: `ТТН ${made.items[0].ttn}` })
    .click()
  await dialog(page)
    .getByRole('button', { name: /^Чернетка / })
    .first()
    .click()
  await expect(chosen(page)).toHaveText(`Обрано: ${made.count}`)
  await expect(dialog(page).getByRole('button', { name: 'Виділити всі', exact: true }).first()).toHaveAttribute(
    'aria-pressed',
    'false',
  )
  // The waits start before the click, so neither the new tab nor the request can slip by. Only the
  // request is kept.
  const [, request] = await Promise.all([
    context.waitForEvent('page').then((tab) => tab.waitForEvent('download')), // this browser shows no PDFs
    page.waitForRequest('**/api/np/print-pdf?*'),
    dialog(page)
      .getByRole('button', { name: /^Друк PDF/ })
      .click(),
  ])
  // Without the parameter this is an empty list, and the length check fails with a readable
  // message.
  const numbers = new URL(request.url()).searchParams.get('ttns')?.split(',') ?? []
  expect(numbers).toHaveLength(made.count)
  expect(numbers).not.toContain(made.items[0].ttn)
  expect((await request.response())?.headers()['content-type']).toBe('application/pdf')
  // A second wave of labels begins without the first.
  await page.reload()
  await openToday(page)
  // Only the waybill left out above is still unprinted, so it alone is chosen.
  await expect(chosen(page)).toHaveText('Обрано: 1')
  await expect(dialog(page).getByRole('heading', { name: /^Вже надруковані · / })).toBeVisible()
})

test('a new waybill of the day is chosen along with all others; the same list changes nothing', async ({
  page,
  clock,
}) => {
  // The clock goes in before the page loads, so that the page's timers run on it.
  await page.clock.install()
  const me = await signIn(page)
  const { count, items } = await unprinted(page, me)
  await openToday(page)
  await expect(chosen(page)).toHaveText(`Обрано: ${count}`)
  await dialog(page)
    .getByRole('button', { name: `ТТН ${items[0].ttn}` })
    .click()
  const polled = () => page.waitForResponse('**/api/np/ttn-today?*')
  // The first poll brings the same list, and the waybill unticked by hand must stay unticked.
  await Promise.all([polled(), clock.pass(page, 61_000)])
  await expect(chosen(page)).toHaveText(`Обрано: ${count - 1}`)

  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await page.request.post(`/api/orders/${order.id}/np-auto`, me)
  await Promise.all([polled(), clock.pass(page, 61_000)])
  // A new number chooses the whole list again, the unticked one included: from 4 the counter goes
  // 3, 3, 5.
  await expect(chosen(page)).toHaveText(`Обрано: ${count + 1}`)
})

test('a failed print closes its tab and says why; the choice stays', async ({ page, context }) => {
  await signIn(page)
  await openToday(page)
  // Waits for the list to load, since the next line reads the counter just once.
  await expect(chosen(page)).not.toHaveText('Обрано: 0')
  const before = await chosen(page).textContent()
  await page.route('**/api/np/print-pdf?*', (route) => route.fulfill({ status: 502, body: 'Нова Пошта зачинена' }))
  // The message box holds the page until it is accepted, so the wait begins before the click, and
  // the click doesn't wait for what follows it.
  const told = page.waitForEvent('dialog')
  await dialog(page)
    .getByRole('button', { name: /^Друк PDF/ })
    .click({ noWaitAfter: true })
  const message = await told
  expect(message.message()).toBe('Помилка: Нова Пошта зачинена')
  await message.accept()
  // `pages()` is a plain snapshot, hence the polling until only the first tab is left.
  await expect.poll(() => context.pages()).toHaveLength(1)
  await expect(chosen(page)).toHaveText(before ?? '')
})

test('a deleted draft is gone, also from what will be printed, whoever has deleted it', async ({ page }) => {
  const me = await signIn(page)
  await openToday(page)
  // By their ticks: a button that deletes has another name while it works.
  const drafts = dialog(page).getByRole('button', { name: /^Чернетка / })
  // Looked up anew at each click, so the second click meets the next draft.
  const firstDelete = dialog(page).getByRole('button', { name: 'Видалити' }).first()
  await expect(drafts.first()).toBeVisible()
  const count = await drafts.count()
  await expect(chosen(page)).not.toHaveText('Обрано: 0')
  const before = await chosen(page).innerText()
  await dialog(page).getByRole('button', { name: 'Виділити всі', exact: true }).click()
  // Stays on for the rest of the test, because the closing alert has to be accepted too.
  page.on('dialog', (question) => question.accept())
  await firstDelete.click()
  await expect(drafts).toHaveCount(count - 1)
  // A colleague is a moment faster.
  await page.route('**/api/np/drafts/*', async (route) => {
    // `page.request` bypasses the page's routes, so this deletion goes through first and the
    // page's own finds the draft gone.
    await page.request.delete(route.request().url(), me)
    await route.continue()
  })
  const told = page.waitForEvent('dialog', (one) => one.type() === 'alert')
  await firstDelete.click()
  expect((await told).message()).toContain('вже видалено')
  await expect(drafts).toHaveCount(count - 2)
  const [, picked] = before.split(': ')
  // With 5 chosen at first and 3 drafts, ticking all gives 8, and two deletions leave 6.
  await expect(chosen(page)).toHaveText(`Обрано: ${Number(picked) + count - 2}`)
})

test('a row names its channel, and a long name of the goods leaves the waybill’s number in sight', async ({ page }) => {
  await signIn(page)
  let number = ''
  await page.route('**/api/np/ttn-today?*', async (route) => {
    const answer = await (await route.fetch()).json()
    number = answer.items[0].ttn
    Object.assign(answer.items[0], { marketplace: 'horoshop', product_name: 'Компресор автомобільний '.repeat(8) })
    await route.fulfill({ json: answer })
  })
  await openToday(page)
  // A visible row means that the route has answered and `number` is filled in.
  await expect(dialog(page).getByRole('button', { name: /^ТТН / }).first()).toBeVisible()
  await expect(dialog(page).getByText(number, { exact: true })).toBeInViewport({ ratio: 1 })
  await expect(dialog(page).getByText('Horoshop', { exact: true })).toBeVisible()
})
