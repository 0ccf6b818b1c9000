/*
 * Walks the shop editor in a real browser and then asks the service what was stored. Three of the
 * tests reach the editor through openShops, while the last goes through the settings and so has to
 * wait for the workspace itself. Answers are faked per page with routes that must be in place
 * before the screen that asks for them opens.
 */
import { expect, signIn, test } from '../service'
import { openShops } from './editorPage'

test('the first shop is made from the empty list, and can be deleted with all its requests naming it no more', async ({
  page,
}) => {
  const { headers } = await signIn(page, 'new')
  // Whom the assistant leads gets its steps in place of the editor's list.
  await page.route('**/api/onboarding/state', (route) => route.fulfill({ status: 500, json: {} }))
  await openShops(page)
  await page.getByRole('button', { name: 'Додай свій перший ФОП' }).click()
  const editor = page.getByRole('dialog', { name: 'Додати ФОП' })
  const lacking = editor.getByRole('region', { name: 'Налаштування ФОПа' })
  await expect(lacking).toContainText('0 / 4')
  await editor.getByRole('textbox', { name: 'Назва ФОПа' }).fill('ФОП Бондар')
  await expect(lacking).toContainText('1 / 4')
  // The exact name matters, as a looser match could take in any other region whose title contains
  // the word.
  const kasta = editor.getByRole('region', { name: 'Kasta', exact: true })
  await kasta.getByRole('button').click()
  await kasta.getByLabel('API токен').fill('hub-2f71c0a9d35e')
  // A card's own button creates the whole shop.
  await kasta.getByRole('button', { name: 'Зберегти' }).click()
  await expect(editor).toBeHidden()

  // Read from the service, not from the screen; toMatchObject on an array also fixes its length,
  // so exactly one shop may exist.
  const { shops } = await (await page.request.get('/api/shops', { headers })).json()
  expect(shops).toMatchObject([{ name: 'ФОП Бондар', has_kasta: true, has_prom: false }])
  // Planted by hand so that the last check can tell whether deleting the shop clears it.
  await page.evaluate((id) => localStorage.setItem('kordyx_active_shop_id', id), String(shops[0].id))
  // It comes once the figures in it are known.
  const asked = page.waitForEvent('dialog')
  await page.getByRole('button', { name: 'Видалити ФОП' }).click()
  // Refusing the question must leave the shop in the list; the second click below accepts it.
  await (await asked).dismiss()
  await expect(page.getByText('ФОП Бондар')).toBeVisible()
  page.once('dialog', (question) => question.accept())
  // Deleting reloads the page. The wait for the load starts together with the click, so a quick
  // reload is not missed, and storage is read only afterwards.
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Видалити ФОП' }).click()])
  expect(await page.evaluate(() => localStorage.getItem('kordyx_active_shop_id'))).toBeNull()
})

test('in January, who deletes a ФОП is told of the income that is yet to be declared', async ({ page, clock }) => {
  // 18 * 86,400,000 ms is 18 days. The service and the browser keep separate clocks, so both are
  // moved, and before signing in.
  await clock.passInService(18 * 86_400_000)
  await page.clock.install({ time: '2027-01-02T09:30:00Z' })
  await signIn(page)
  await openShops(page)
  const asked = page.waitForEvent('dialog')
  await page.getByRole('button', { name: 'Видалити ФОП ФОП Гнатюк' }).click()
  const question = await asked
  // The browser stands in January 2027, so the year named is the one just ended.
  expect(question.message()).toMatch(/грн доходу 2026 року в «Єдиному податку»/)
  await question.dismiss()
})

test('shops that cannot be read are not shown as none', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/shops', (route) => route.fulfill({ status: 500, body: '<h1>Error</h1>' }))
  const shops = await openShops(page)
  await expect(shops.getByRole('alert')).toContainText('Не вдалося прочитати магазини')
  // A hidden check also passes while nothing is drawn yet, so it comes after the alert has been
  // seen.
  await expect(shops.getByText('Додай свій перший ФОП')).toBeHidden()
  // Without this the retry would meet the same faked failure.
  await page.unroute('**/api/shops')
  await shops.getByRole('button', { name: 'Спробувати ще раз' }).click()
  await expect(shops.getByText('ФОП Ковальчук О. В.')).toBeVisible()
})

test('in the settings a new shop stays open with all its cards, and nothing typed has to be typed again', async ({
  page,
}) => {
  await signIn(page)
  await page.goto('/#orders')
  // The event below is sent once, without the retries of openShops, so the workspace has to be
  // there first.
  await expect(page.getByRole('heading', { name: 'Замовлення' }).first()).toBeVisible()
  await page.evaluate(() =>
    window.dispatchEvent(new CustomEvent('kordyx:open-settings', { detail: { section: 'shops' } })),
  )
  await page.getByRole('button', { name: 'Додати ФОП' }).click()
  await page.getByText('Залишки веду на маркетплейсах').click()
  await page.getByRole('button', { name: 'Далі — підключити ФОП' }).click()
  await page.getByRole('textbox', { name: 'Назва ФОПа' }).fill('Другий кабінет')
  await page
    .getByRole('combobox', { name: 'Чий це магазин' })
    .selectOption({ label: 'Ще один кабінет ФОПа «ФОП Ковальчук О. В.»' })
  const kasta = page.getByRole('region', { name: 'Kasta', exact: true })
  await kasta.getByRole('button').click()
  await kasta.getByLabel('API токен').fill('hub-2f71c0a9d35e')
  // The method is compared too, because the list of shops is read from the same address.
  const created = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('/api/shops'))
  await page.getByRole('button', { name: 'Зберегти' }).last().click()
  expect((await created).postDataJSON()).toMatchObject({ same_fop_as: 1, kasta_api_token: 'hub-2f71c0a9d35e' })

  await expect(page.getByRole('heading', { name: 'Редагувати ФОП' })).toBeVisible()
  await expect(page.getByRole('region', { name: 'Monobank · надходження' })).toBeVisible()
  await expect(page.getByRole('combobox', { name: 'Чий це магазин' })).toBeHidden()
  // The locator is looked up anew at each use, so it now finds the card in the editing form that
  // replaced the creating one.
  await expect(kasta.getByLabel('API токен')).toHaveValue('hub-2f71c0a9d35e')
  await page.getByRole('button', { name: 'Назад' }).last().click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Другий кабінет' })).toBeVisible()
})
