/*
 * Opens dialogs of the stock page while an answer they need is held back, then lets it through and
 * checks that a button has hardly moved. `expectStill` measures, releases, measures again and
 * closes the dialog, so the next part starts from the bare page. A hold has to be set before the
 * step that sends its request.
 */
import type { Locator } from '@playwright/test'
import { expect, holdAnswers, test } from '../service'
import { findRow, openStock } from '../stock/stockPage'

test('what comes late into a dialog moves none of its buttons', async ({ page }) => {
  await openStock(page)
  const dialog = page.getByRole('dialog')
  async function expectStill(button: Locator, release: () => void, late: RegExp) {
    // A trial click presses nothing but waits until the button is visible and no longer moving, so
    // the first height is a settled one.
    await button.click({ trial: true })
    // A button without a box gives NaN, which fails the comparison instead of passing as unmoved.
    const heightNow = async () => (await button.boundingBox())?.y ?? Number.NaN
    const before = await heightNow()
    release()
    await expect(dialog.getByText(late)).toBeVisible()
    // The dialog may still be ending its own way in.
    expect(Math.abs((await heightNow()) - before)).toBeLessThan(8)
    await page.keyboard.press('Escape')
    await expect(dialog).toBeHidden()
  }

  const batches = await holdAnswers(page, /\/api\/(batches|master-stock\/.+\/expiry)/)
  await (await findRow(page, 'BZB-40')).getByRole('button', { name: 'Прихід нової партії' }).click()
  await expectStill(dialog.getByRole('button', { name: 'Додати партію' }), batches, /^\d+ активних/)

  const row = await findRow(page, 'NZH-6')
  await row.locator('button[aria-expanded]').first().click()
  const profit = await holdAnswers(page, '**/pricing-context')
  await row
    .getByTitle(/повне редагування ціни Prom/)
    .first()
    .click()
  await expectStill(dialog.getByRole('button', { name: 'Зберегти' }), profit, /^Комісія Prom \(/)

  await page.getByRole('button', { name: 'Прийняти товар' }).click()
  const code = dialog.getByLabel('Код товару')
  await code.fill('TK-450')
  await code.press('Enter')
  const more = dialog.getByRole('button', { name: 'На 1 більше' }).first()
  // The first article must be in before the hold, which would catch its request too.
  await expect(more).toBeVisible()
  const goods = await holdAnswers(page, '**/api/scan/resolve**')
  await code.fill('PB-20000')
  await code.press('Enter')
  // Playwright dismisses native questions when nobody listens; accepting them lets Escape close a
  // dialog that asks first.
  page.on('dialog', (question) => question.accept())
  await expectStill(more, goods, /^PB-20000$/)

  const drafts = await holdAnswers(page, '**/api/np/drafts**')
  await page.getByRole('button', { name: /ТТН за сьогодні/ }).click()
  await expectStill(dialog.getByRole('button', { name: /^Друк PDF/ }), drafts, /^Чернетки з НП кабінету/)
})
