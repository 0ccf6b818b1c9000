/*
 * Sells one piece at a moment when New York and Kyiv have different dates, then checks that
 * finance, orders and stock all agree on the Kyiv day. The sale goes straight to the API, and the
 * screens are read afterwards. Meanwhile a listener gathers requests that name the New York date,
 * and the list has to be empty at the end.
 */
import { expect, signIn, test } from '../service'
import { button, dialog, findRow, fromMenu, openStock } from '../stock/stockPage'

/**
 * Midnight UTC is 19:00 on 15 December in New York and 02:00 on 16 December in Kyiv.
 */
const EVENING = Date.parse('2026-12-16T00:00:00Z')
const localDay = '2026-12-15'

test('who sells from New York in the evening finds it under today, though it is tomorrow in Kyiv', async ({
  secondPage,
  clock,
}) => {
  const page = await secondPage({ timezoneId: 'America/New_York' })
  await clock.passInService(14.5 * 3_600_000)
  // The browser's clock is apart from the service's, so both are moved, this one before a page
  // loads and reads the date.
  await page.clock.install({ time: EVENING })
  const { headers } = await signIn(page)
  const named: string[] = []
  page.on('request', (request) => {
    const asked = `${request.url()} ${request.postData()}`
    if (asked.includes(localDay)) named.push(asked)
  })
  const sale = { shop_id: 1, instant: true, pos: true, items: [{ sku: 'BZB-40', qty: 1, price: 777 }] }
  await expect(await page.request.post('/api/manual/orders', { headers, data: sale })).toBeOK()

  await page.goto('/#finance')
  await page.getByRole('button', { name: 'Сьогодні', exact: true }).click()
  await expect(page.getByText('16.12.2026 – 16.12.2026')).toBeVisible()
  await expect(page.getByText(/^777\s₴$/).first()).toBeVisible()

  await button(page, 'Додати витрату').click()
  await dialog(page).getByLabel('Сума').fill('50')
  await button(dialog(page), 'Зберегти').click()
  await expect(page.getByText('16.12.2026 · усі ФОПи')).toBeVisible()

  await page.goto('/#orders/all')
  await button(page, 'Фільтри в колонках').click()
  await page.locator('.ord-date-filter').click()
  await button(dialog(page), 'Застосувати').click()
  await expect(page.locator('tbody').getByRole('row')).toHaveCount(1)

  await openStock(page)
  const row = await findRow(page, 'BZB-40')
  const left = await row.qty.innerText()
  await fromMenu(page, 'Оборотна відомість (залишки й рух)')
  await dialog(page).getByLabel('Пошук').fill('BZB-40')
  const line = dialog(page).getByRole('row', { name: /BZB-40/ })
  // The last cell of the turnover report must equal the quantity read from the stock table before
  // the dialog opened.
  await expect(line.getByRole('cell').last()).toHaveText(left)
  expect(named, 'the service counts in days of Kyiv').toEqual([])
})
