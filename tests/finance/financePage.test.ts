/*
 * Exercises the finance page: entering, changing and deleting expenses, grouping, periods, tax
 * groups, file downloads and missing costs. Each test starts signed in with the page already open,
 * so one that needs a controlled clock has to reload after installing it. Results are read from
 * the rows and sums on the page, and locators are written to keep matching when an amount changes.
 */
import type { Page } from '@playwright/test'
import { expect, loseAnswer, signIn, test } from '../service'

const expenses = (page: Page) => page.getByRole('region', { name: 'Витрати за період' })

test.beforeEach(async ({ page }) => {
  await signIn(page)
  await page.goto('/#finance')
})

test('a refused expense keeps what was typed, and one whose answer is lost is made once', async ({ page }) => {
  await page.getByRole('button', { name: 'Додати витрату' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel(/Що орендуєте/).fill('Гараж')
  // A word in place of a sum is refused and the dialog stays open. The name typed above is not
  // entered again below, so the row found at the end proves that it was kept.
  await dialog.getByLabel('Сума, ₴').fill('багато')
  await dialog.getByLabel('Сума, ₴').press('Enter')
  await expect(dialog.getByRole('alert')).toHaveText('Вкажіть суму, більшу за нуль')

  // Set only after the refused attempt, so that it meets the valid save that follows.
  await loseAnswer(page, '/api/expenses')
  await dialog.getByLabel('Сума, ₴').fill('2 500,75')
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog.getByRole('alert')).toContainText('Дані оновлено')
  // A list with one pattern demands exactly one matching row, so an expense saved twice would fail
  // here.
  await expect(page.locator('.fin-rows > button', { hasText: 'Гараж' })).toHaveText([/2\s500,75\s₴/])
})

test('an expense is changed and deleted', async ({ page }) => {
  // Matches by description and not by sum, so the same locator still finds the row after the sum
  // is changed.
  const row = expenses(page).getByRole('button', { name: /Коробки, скотч/ })
  await row.click()
  await page.getByLabel('Сума, ₴').fill('900')
  await page.getByRole('button', { name: 'Зберегти' }).click()
  await expect(row).toContainText('900 ₴')
  await expect(page.getByRole('dialog')).toBeHidden()
  await row.click()
  // The answer to the confirmation must be ready before the press that raises it.
  page.once('dialog', (question) => question.accept())
  await page.getByRole('button', { name: 'Видалити' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(row).toBeHidden()
})

test('the grouping is remembered, and a row opens to its expenses', async ({ page }) => {
  await page.getByRole('button', { name: 'По майданчиках' }).click()
  await page.reload()
  await page.getByRole('table').getByRole('button', { name: /Prom/ }).click()
  await expect(page.getByRole('table')).toContainText('Реклама:')
  // The event alone only tells that an expense has been asked for.
  await page.evaluate(() => dispatchEvent(new CustomEvent('kordyx:finance-add')))
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.evaluate(() => {
    // The time is set before the event goes out, because listeners run during dispatchEvent. The
    // two together open the form, while the event alone does not.
    window.__kxFinanceAdd = Date.now()
    dispatchEvent(new CustomEvent('kordyx:finance-add'))
  })
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('what was open overnight shows the new day as today', async ({ page }) => {
  await page.clock.install()
  // The page was opened before the clock was installed; the reload starts the app again on the
  // controlled clock.
  await page.reload()
  await page.getByRole('button', { name: 'Сьогодні', exact: true }).click()
  await expect(page.getByText('15.12.2026 – 15.12.2026')).toBeVisible()
  // Jumps exactly one day without touching the page, so the period has to move from the 15th to
  // the 16th by itself.
  await page.clock.fastForward(24 * 60 * 60_000)
  await expect(page.getByText('16.12.2026 – 16.12.2026')).toBeVisible()
})

test('a tax group is chosen and cleared; both files come', async ({ page }) => {
  const shop = page.getByRole('article').last()
  const first = shop.getByRole('button', { name: '1', exact: true })
  await first.click()
  await expect(shop).toContainText('лишилось')
  // Pressing the chosen group again clears it, and the limit gives way to the request to choose
  // one.
  await first.click()
  await expect(shop).toContainText('оберіть групу, щоб бачити ліміт')

  // The const assertion keeps each entry a pair of button and pattern; otherwise both would have
  // the union of the two types.
  const files = [
    [shop.getByRole('button', { name: /Облік доходів/ }), /^oblik-dohodiv.*csv$/],
    [page.getByRole('button', { name: /Для бухгалтера/ }), /^buhgalteru.*xlsx$/],
  ] as const
  for (const [button, name] of files) {
    const [download] = await Promise.all([page.waitForEvent('download'), button.click()])
    expect(download.suggestedFilename()).toMatch(name)
  }
})

test('a missing cost is entered through the list, and the profit follows', async ({ page }) => {
  const profit = page.getByRole('region', { name: 'Валовий прибуток' }).locator('b')
  const ownDays = page.getByRole('button', { name: '02.12.2026 – 14.12.2026' })
  await page.getByRole('button', { name: 'Свій', exact: true }).click()
  await page.getByRole('button', { name: /^01\.12\.2026/ }).click()
  // The first day picked opens the range and the second closes it.
  for (const day of ['02', '14']) await page.locator(`[data-day="2026-12-${day}"]`).click()
  await page.getByRole('button', { name: 'Застосувати' }).click()
  await expect(ownDays).toBeVisible()
  await page.getByRole('button', { name: 'Показати товари' }).click()
  const before = await profit.innerText()
  await page
    .getByRole('button', { name: /Артикул \S+ ·/ })
    .first()
    .click()
  // Waits until the list has narrowed to one product, so that the press below cannot be ambiguous.
  await expect(page.getByRole('button', { name: 'Вказати собівартість' })).toHaveCount(1)
  await page.getByRole('button', { name: 'Вказати собівартість' }).click()
  await page.getByLabel('Собівартість за штуку').fill('1')
  await page.keyboard.press('Enter')
  await expect(page.getByText('собів. 1 грн')).toBeVisible()
  await page.goBack()
  await expect(ownDays).toBeVisible()
  // A sum must be back first, since a placeholder during loading would also differ from the old
  // profit and pass the last check too early.
  await expect(profit).toContainText('₴')
  await expect(profit).not.toHaveText(before)
})
