/*
 * Asks for what is not there and checks what comes instead: a 404, the start page, or, for a
 * dialog whose script fails, the dialog after all or a notice with another chance.
 */
import { expect, signIn, test } from '../service'

test('a missing picture or film is not found; an address that names a page gets the start page', async ({
  request,
}) => {
  for (const address of ['/brands/nobody.svg', '/films/intro.mp4?v=2'])
    expect((await request.get(address)).status()).toBe(404)
  // The dot of `a.png` stands in the query, so it must not make the address pass for a picture.
  for (const address of ['/login', '/reset-password?token=a.png'])
    expect(await (await request.get(address)).text()).toContain('<!doctype html>')
})

for (const [where, name, file] of [
  ['invoices', 'Рахунок на IBAN', 'IbanPaymentLinkDialog'],
  // Another screen holds a copy of this one.
  ['catalog', 'Додати замовлення', 'NewManualOrderDialog'],
]) {
  test(`«${name}» opens where the browser remembers that its file has not come`, async ({ page }) => {
    await signIn(page)
    // The pattern ends at `.js`, so only the plain address is cut off; the same script asked for
    // with a query gets through.
    await page.route(new RegExp(`${file}-[^?]*\\.js$`), (route) => route.abort())
    await page.goto(`/#${where}`)
    await page.getByRole('button', { name }).click()
    await expect(page.getByRole('dialog')).toBeVisible()
  })

  test(`«${name}» leaves the page as it is while its file does not come, and opens at the next press`, async ({
    page,
  }) => {
    await signIn(page)
    // Here the last `*` takes in a query too, so a second try under such an address fails as well.
    await page.route(`**/assets/${file}-*.js*`, (route) => route.fulfill({ status: 404 }))
    await page.goto(`/#${where}`)
    const button = page.getByRole('button', { name })
    await button.click()
    await expect(page.getByRole('alert')).toContainText('Не вдалося відкрити')
    await expect(button).toBeVisible()
    await page.unrouteAll()
    await expect(async () => {
      await button.click({ timeout: 1000 })
      await expect(page.getByRole('dialog')).toBeVisible({ timeout: 1000 })
    }).toPass()
  })
}
