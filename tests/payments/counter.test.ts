import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import type { SellableItem } from '../../src/stock/stock'
import { scanCode } from '../scanner'
import { expect, holdAnswers, signIn, test } from '../service'
import { SELLER, shownTransfer, transferLines } from './bankLink'

const SALE = '**/api/manual/orders'
const receipt = (page: Page) => page.getByRole('region', { name: 'Чек' })
const sell = (page: Page) => page.getByRole('button', { name: 'Оплачено — продати' }).click()

/** The goods are still there when somebody comes back. */
async function lookElsewhere(page: Page) {
  await page.evaluate(() => (location.hash = '#invoices'))
  await expect(page.getByRole('heading', { name: 'Рахунки' })).toBeVisible()
  await page.evaluate(() => (location.hash = '#pos'))
}

async function openCounter(page: Page) {
  const me = await signIn(page)
  const read = async <Item>(address: string): Promise<Item[]> =>
    (await (await page.request.get(address, me)).json()).items
  const stock = () => read<SellableItem>('/api/master-stock/sellable?limit=24')
  const sales = async () => {
    const orders = await read<OrderRecord>('/api/orders/list?marketplace=all&days=1&page_size=200')
    return orders.filter(({ payment_option_name }) => payment_option_name === 'Готівка (каса)')
  }
  const [first, second, third] = (await stock()).filter(({ qty, price }) => price && (qty ?? 0) > 2)
  if (!first || !second || !third) throw new Error('Too few goods')
  const salesBefore = (await sales()).map(({ id }) => id)
  await page.goto('/#pos')
  await expect(page.getByLabel('Штрих-код')).toBeFocused()
  const newSales = async () => (await sales()).filter(({ id }) => !salesBefore.includes(id))
  return { goods: [first, second, third] as const, stock, newSales, me }
}

async function scan(page: Page, { sku }: SellableItem, price?: string, falterMs?: number) {
  await scanCode(page, sku, falterMs)
  const line = receipt(page)
    .getByRole('listitem')
    .filter({ hasText: `${sku} ·` })
  await expect(line).toBeVisible()
  // The next code is scanned from there.
  if (price) await line.getByLabel('Ціна').fill(price)
}

test('three scans, a discount and cash: order, receipt and stock agree', async ({ page }) => {
  const { goods, stock, newSales } = await openCounter(page)
  await scan(page, goods[0], '99,99', 100)
  // A press on a button must not keep the next code.
  await receipt(page).getByRole('button', { name: 'Більше' }).click()
  await receipt(page).getByRole('button', { name: 'Менше' }).click()
  await scan(page, goods[1], '60')
  await page.getByLabel('Штрих-код').fill('Чаш')
  await scan(page, goods[2])
  // A long receipt shows what was scanned last.
  const last = receipt(page).getByRole('listitem').nth(2)
  await expect(last).toBeInViewport({ ratio: 0.9 })
  await last.getByLabel('Ціна').fill('40')
  await page.getByLabel('Знижка').fill('15%')
  await page.getByLabel('Отримано готівкою').fill('150')
  await expect(receipt(page)).toContainText('не вистачає 19,99 ₴')
  await page.getByLabel('Отримано готівкою').fill('200')
  await sell(page)
  await expect(receipt(page)).toContainText('169,99 ₴Решта: 30,01 ₴')
  await expect(page.getByLabel('Штрих-код')).toBeFocused()
  expect(await newSales()).toMatchObject([{ marketplace: 'pos', amount_total: 169.99, payment_status: 'paid' }])
  const left = await stock()
  for (const { sku, qty } of goods) expect(left.find((item) => item.sku === sku)?.qty).toBe((qty ?? 0) - 1)

  // The register has no need of a read that fails.
  await page.route(/\/api\/orders\/\d+$/, (route) => route.fulfill({ status: 403 }), { times: 1 })
  await page.getByRole('button', { name: 'Видати фіскальний чек' }).click()
  await page.goto((await page.getByRole('link', { name: 'Чек видано — відкрити' }).getAttribute('href')) ?? '')
  await expect(page.locator('body')).toContainText(/ЗНИЖКА\s*−30,00\s*СУМА\s*169,99 ГРН.*Готівка/s)
})

test('equal goods that are scanned one right after the other are each counted, also before the first is found', async ({
  page,
}) => {
  const { goods } = await openCounter(page)
  const release = await holdAnswers(page, '**/api/master-stock/sellable?limit=5&*')
  for (const { sku } of [goods[0], goods[0], goods[0]]) await scanCode(page, sku)
  release()
  await expect(receipt(page).getByLabel('Кількість')).toHaveValue('3')
})

test('350 pieces are typed, and a part of one is no sale', async ({ page }) => {
  const { goods, newSales } = await openCounter(page)
  await scan(page, goods[0])
  const quantity = receipt(page).getByLabel('Кількість')
  await quantity.fill('0,35')
  await sell(page)
  await expect(receipt(page).getByRole('alert')).toContainText('ціна за 100 г')
  await quantity.fill('350')
  await receipt(page).getByRole('button', { name: 'Більше' }).click()
  await expect(quantity).toHaveValue('351')
  // Emptied, it means as many as before, also for the next scan.
  await quantity.press('End')
  for (const _ of '351') await quantity.press('Backspace')
  await scan(page, goods[0])
  await expect(quantity).toHaveValue('352')
  await sell(page)
  await expect(receipt(page)).toContainText('Продано')
  expect(await newSales()).toMatchObject([{ items_qty: 352 }])
})

test('on a phone the change comes into view with the sale', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  const { goods } = await openCounter(page)
  for (const item of goods) await scan(page, item)
  // The receipt is out of sight there: the goods tell that they are in it.
  const tile = page.getByRole('region', { name: 'Товари' }).getByRole('button').filter({ hasText: '×1' }).first()
  await tile.evaluate((button: HTMLButtonElement) => button.click())
  await expect(page.getByRole('region', { name: 'Товари' })).toContainText('×2')
  await page.getByLabel('Отримано готівкою').fill('50000')
  await sell(page)
  await expect(page.getByText('Решта: ')).toBeInViewport()
})

test('a sale waits for the last code; cut off, it is found, and what was scanned meanwhile stays', async ({ page }) => {
  const { goods, newSales } = await openCounter(page)
  await scan(page, goods[0])
  await page.context().setOffline(true)
  await scanCode(page, '0000000000000')
  await expect(receipt(page).getByRole('alert')).toContainText('код почекає')
  await page.context().setOffline(false)
  await expect(receipt(page).getByRole('alert')).toBeHidden()
  for (const [code, lines] of [
    ['0000000000000', 1], // names nothing
    [goods[2].sku, 2],
  ] as const) {
    const release = await holdAnswers(page, '**/api/master-stock/sellable?limit=5&*')
    await scanCode(page, code)
    await sell(page)
    await expect(receipt(page).getByRole('alert')).toContainText('ще шукається')
    release()
    await expect(receipt(page).getByRole('alert')).toBeHidden()
    await expect(receipt(page).getByRole('listitem')).toHaveCount(lines)
  }
  await page.route(SALE, async (route) => {
    await route.fetch()
    await scan(page, goods[1])
    await route.abort()
  })
  // Its goods would go unpaid: by now another code stands in the search.
  await sell(page)
  await expect(receipt(page).getByRole('alert')).toContainText('в чеку немає: 0000000000000')
  await sell(page)
  await expect(receipt(page)).toContainText('Продано · #')
  await expect(receipt(page).getByRole('listitem')).toContainText([goods[1].sku])
  expect(await newSales()).toHaveLength(1)
})

test('the goods stay at hand when they cannot be read again after a sale', async ({ page }) => {
  await openCounter(page)
  const tile = page.getByRole('region', { name: 'Товари' }).getByRole('button').first()
  await tile.click()
  await page.route('**/api/master-stock/sellable*', (route) => route.abort())
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('/sellable'))
  await sell(page)
  await failed
  await expect(page.getByText('Продано')).toBeVisible()
  await expect(tile).toBeVisible()
})

test('whoever leaves while a sale is on its way finds it sold, and cannot sell it again', async ({ page }) => {
  const { goods, newSales } = await openCounter(page)
  await scan(page, goods[0])
  let answer = () => {}
  const isAnswered = new Promise<void>((resolve) => (answer = resolve))
  await page.route(SALE, async (route) => {
    const response = await route.fetch()
    await isAnswered
    await route.fulfill({ response })
  })
  await sell(page)
  await lookElsewhere(page)
  await expect(page.getByRole('button', { name: 'Проводжу…' })).toBeDisabled()
  answer()
  await expect(page.getByText('Продано · #')).toBeVisible()
  await expect(receipt(page).getByRole('listitem')).toHaveCount(0)
  expect(await newSales()).toHaveLength(1)
})

test('goods in the receipt cost what the chosen ФОП asks, unless a price was typed', async ({ page }) => {
  const { goods } = await openCounter(page)
  await scan(page, { ...goods[0], sku: 'TK-450' })
  await scan(page, goods[1], '60')
  const prices = receipt(page).getByLabel('Ціна')
  await expect(prices.first()).toHaveValue('549')
  await page.getByLabel('ФОП продажу').selectOption({ label: 'ФОП Гнатюк А. М.' })
  await expect(prices.first()).toHaveValue('565')
  await expect(prices.last()).toHaveValue('60')
})

test('goods that a marketplace has without telling how many are there', async ({ page }) => {
  await openCounter(page)
  await page.getByLabel('Штрих-код').fill('ORG-STL')
  await expect(page.getByRole('region', { name: 'Товари' }).getByRole('button')).toHaveText([/315\s₴є$/])
})

test('discount and phone wait with the goods, and go with the buyer who takes none', async ({ page }) => {
  const { goods } = await openCounter(page)
  await scan(page, goods[0])
  await page.getByLabel('Знижка').fill('10%')
  await page.getByLabel('Телефон покупця').fill('0671112233')
  await lookElsewhere(page)
  await expect(page.getByLabel('Знижка')).toHaveValue('10%')
  const receives = async (discount: string, phone: string) => {
    await expect(page.getByLabel('Знижка')).toHaveValue(discount)
    await expect(page.getByLabel('Телефон покупця')).toHaveValue(phone)
  }
  await receipt(page).getByRole('button', { name: 'Очистити' }).click()
  await scan(page, goods[1])
  await receives('', '')
  // Taken back, they stand beside what has been typed since.
  await page.getByLabel('Знижка').fill('5')
  await page.getByRole('button', { name: 'Скасувати' }).click()
  await receives('5', '0671112233')
  await expect(receipt(page).getByRole('listitem')).toHaveCount(2)
  const remove = receipt(page).getByRole('button', { name: 'Прибрати' }).first()
  await remove.click()
  await remove.click()
  await scan(page, goods[2])
  await receives('', '')
})

test('where the outcome of a sale is unknown, a second one is asked about', async ({ page }) => {
  const { goods, newSales } = await openCounter(page)
  await scan(page, goods[0])
  await page.route(SALE, async (route) => {
    await route.fetch()
    await page.route('**/api/orders/list?*', (list) => list.abort())
    await route.abort()
  })
  await sell(page)
  await expect(receipt(page).getByRole('alert')).toContainText('Невідомо, чи дію виконано')
  const asked = page.waitForEvent('dialog').then((question) => question.dismiss())
  await Promise.all([sell(page), asked])
  await page.unroute('**/api/orders/list?*')
  await page.reload()
  await expect(page.getByLabel('Штрих-код')).toBeFocused()
  await scan(page, goods[0])
  await sell(page)
  await expect(receipt(page)).toContainText('Продано · #')
  expect(await newSales()).toHaveLength(1)
})

test('the QR and the link are those of the total on the screen, and of the shop also after a look elsewhere', async ({
  page,
}) => {
  const { goods, me } = await openCounter(page)
  await scan(page, goods[0])
  await receipt(page).getByLabel('Ціна').click()
  await page.keyboard.type('250')
  await receipt(page).getByText('Переказ / QR').first().click()
  await page.getByRole('button', { name: 'Копіювати посилання на оплату' }).click()
  await expect(receipt(page)).toContainText('/pay/')
  await page.getByLabel('Знижка').fill('12,5%')
  await expect(receipt(page)).not.toContainText('/pay/')
  expect(await shownTransfer(page)).toEqual(transferLines('218.75', 'Оплата за товар'))
  await page.getByLabel('ФОП продажу').selectOption({ index: 1 })
  await lookElsewhere(page)
  expect(await shownTransfer(page)).toContain('ФОП Гнатюк Андрій Миколайович')

  // Somebody else gives the ФОП another account: from the next transfer on buyers pay there.
  const shopId = await page.getByLabel('ФОП продажу').inputValue()
  await page.request.patch(`/api/shops/${shopId}`, { ...me, data: { iban: SELLER.iban } })
  await receipt(page).getByText('Готівка').first().click()
  await receipt(page).getByText('Переказ / QR').first().click()
  await expect.poll(() => shownTransfer(page)).toContain(SELLER.iban)
})
