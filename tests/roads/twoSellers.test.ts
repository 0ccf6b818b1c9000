import type { Locator, Page } from '@playwright/test'
import { button, fromMenu, PHONE, sheet, startPhone } from '../phone/workScreens'
import { expect, signIn, test } from '../service'

// The same mugs at two ФОПи, each with his own name and price for them.
const SKU = 'TWO-MUGS'
const HERS = { shop_id: 1, name_uk: 'Кухоль дубовий', price: 100 }
const HIS = { shop_id: 2, name_uk: 'Чашка різьблена', price: 145 }

async function addMugs(page: Page, me: Awaited<ReturnType<typeof signIn>>) {
  for (const product of [HERS, HIS])
    await page.request.post('/api/manual/products', { ...me, data: { ...product, sku: SKU, qty: 30 } })
}

test('the catalogue and an order say whose goods they are, and those of the ФОП that sells are sold', async ({
  page,
}) => {
  await addMugs(page, await signIn(page))
  await page.goto('/#catalog')
  await expect(button(page, /Чашка різьблена ФОП Гнатюк/)).toBeVisible()
  await button(page, /Кухоль дубовий ФОП Ковальчук/).click()
  await expect(page.getByRole('dialog')).toContainText('Ручний товар каталогу · ФОП Ковальчук')
  await button(page, 'Скасувати').click()

  await button(page, 'Додати замовлення').click()
  const goods = page.getByRole('combobox', { name: 'Додати товар' })
  const lines = page.getByRole('list', { name: 'Товари замовлення' }).getByRole('listitem')
  await goods.fill(SKU)
  const offered = page.getByRole('listbox', { name: 'Товари' }).getByRole('option')
  await expect(offered).toHaveText([/Чашка.*ФОП Гнатюк/, /Кухоль.*ФОП Ковальчук/])
  await page.keyboard.press('Enter')
  await expect(goods).toHaveValue(SKU)
  await offered.last().click()
  await button(page, 'Додати').click()
  await expect(page.getByLabel('ФОП', { exact: true })).toHaveValue('1')
  await goods.fill(HIS.name_uk)
  await expect(offered).toHaveText([/Кухоль/])
  await offered.click()
  await page.getByLabel('Ціна').fill('90')
  await button(page, 'Додати').click()
  await goods.fill(SKU)
  await offered.click()
  await page.getByLabel('ФОП', { exact: true }).selectOption('2')
  await expect(lines).toHaveText([/Чашка.*1 × 145/, /Чашка.*1 × 90/])
  await expect(page.getByLabel('Ціна')).toHaveValue('145')
  await page.route('**/api/master-stock/sellable?*', (route) => route.abort())
  await page.getByLabel('ФОП', { exact: true }).selectOption('1')
  await expect(page.getByText('Не всі ціни цього ФОПа прочиталися').first()).toBeVisible()
})

const PAPERS: [string, string, (page: Page) => Promise<void>, string, string][] = [
  ['an invoice', '/#invoices', (page) => button(page, 'Для юрособи').click(), 'Постачальник (ФОП)', 'Назва'],
  [
    'a delivery note',
    '/#production',
    async (page) => {
      await button(page, 'Документи').click()
      await button(page, 'Накладна').click()
    },
    'ФОП (продавець)',
    'Назва товару',
  ],
]
for (const [paper, address, open, seller, nameField] of PAPERS)
  test(`${paper} of another ФОП has his name and price for the goods, but for what was typed`, async ({ page }) => {
    await addMugs(page, await signIn(page))
    await page.goto(address)
    await open(page)
    const dialog = page.getByRole('dialog')
    const [name, price] = [dialog.getByLabel(nameField, { exact: true }), dialog.getByLabel('Ціна')]
    const addRow = button(dialog, /^Додати (рядок|позицію)$/)
    const pick = async (row: Locator) => {
      await row.fill(SKU)
      await dialog.page().getByText('Кухоль дубовий').last().click()
    }
    await dialog.getByLabel(seller).selectOption('1')
    await pick(name)
    await expect(price).toHaveValue('100')
    await addRow.click()
    await pick(name.last())
    await price.last().fill('90')
    await dialog.getByLabel(seller).selectOption('2')
    await expect(price.first()).toHaveValue('145')
    await expect(price.last()).toHaveValue('90')
    await expect(name.first()).toHaveValue(/^Чашка різьблена/)
  })

test.describe('on a phone', () => {
  test.use(PHONE)
  test('a quick sale offers the goods of the ФОП that sells', async ({ page }) => {
    const me = await startPhone(page)
    await addMugs(page, me)
    await fromMenu(page, 'Каталог і продаж')
    await expect(page.getByRole('article', { name: 'Чашка різьблена' })).toContainText('ФОП Гнатюк')
    await button(page, 'Швидкий продаж').click()
    const sale = sheet(page, 'Швидкий продаж')
    const goods = sale.getByPlaceholder('Назва або артикул товару')
    const offered = sale.locator('.pw-options button')
    await goods.fill(SKU)
    await expect(offered).toHaveText([/Чашка.*ФОП Гнатюк/, /Кухоль.*ФОП Ковальчук/])
    await sale.getByLabel('ФОП').selectOption('1')
    await goods.fill(HIS.name_uk)
    await expect(offered).toHaveText([/Кухоль/])
    await offered.tap()
    await button(sale, 'Додати').tap()
    const [order] = await Promise.all([page.waitForRequest('**/api/manual/orders'), button(sale, 'Продати').tap()])
    expect(order.postDataJSON()).toMatchObject({ shop_id: 1, items: [{ price: 100 }] })
  })
})
