import { expect, signIn, test } from '../service'

test('a missing picture or film is not found; an address that names a page gets the start page', async ({
  request,
}) => {
  for (const address of ['/brands/nobody.svg', '/films/intro.mp4?v=2'])
    expect((await request.get(address)).status()).toBe(404)
  for (const address of ['/login', '/reset-password?token=a.png'])
    expect(await (await request.get(address)).text()).toContain('<!doctype html>')
})

test('a dialog opens where the browser remembers that its file has not come', async ({ page }) => {
  await signIn(page)
  await page.route(/IbanPaymentLinkDialog-[^?]*\.js$/, (route) => route.abort())
  await page.goto('/#invoices')
  await page.getByRole('button', { name: 'Рахунок на IBAN' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('a dialog whose file does not come leaves the page as it is, and opens at the next press', async ({ page }) => {
  await signIn(page)
  await page.route('**/assets/IbanPaymentLinkDialog-*.js*', (route) => route.fulfill({ status: 404 }))
  await page.goto('/#invoices')
  const button = page.getByRole('button', { name: 'Рахунок на IBAN' })
  await button.click()
  await expect(page.getByRole('alert')).toContainText('Не вдалося відкрити')
  await expect(button).toBeVisible()
  await page.unroute('**/assets/IbanPaymentLinkDialog-*.js*')
  await expect(async () => {
    await button.click({ timeout: 1000 })
    await expect(page.getByRole('dialog')).toBeVisible({ timeout: 1000 })
  }).toPass()
})
