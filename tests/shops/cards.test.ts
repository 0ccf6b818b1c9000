import { settled } from '../../scripts/settled.mjs'
import { asking } from '../roads/requests'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'
import { cardOf, editor, openCard, openShops } from './editorPage'

test('a Meest branch is found while typing and saved alone', async ({ page }) => {
  await page.clock.install()
  await signIn(page)
  await openShops(page, { shopId: 1 })
  const searches: string[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname === '/api/meest/branches') searches.push(searchParams.get('q') ?? '')
  })
  const meest = await openCard(page, 'Meest ПОШТА')
  const search = meest.getByRole('textbox', { name: 'Пошук відділення Meest' })
  await page.clock.pauseAt(Date.now() + 60_000)
  await search.fill('Ль')
  await search.fill('Львів 11')
  await page.clock.resume()
  await meest.getByRole('button', { name: 'Львів, відділення №11' }).click()
  expect(searches).toEqual(['Львів 11'])
  // Parcels would go on leaving from the one that is to be replaced.
  await search.fill('Київ 26')
  await meest.getByRole('button', { name: 'Зберегти' }).click()
  await expect(search).toBeFocused()
  await search.fill('')

  const saved = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('/settings'))
  await meest.getByRole('button', { name: 'Зберегти' }).click()
  expect(Object.keys((await saved).postDataJSON())).toEqual(['shop_id', 'sender_branch_id', 'sender_branch_label'])
  await expect(meest.getByText('Збережено', { exact: true })).toBeVisible()
  await expect(meest.getByText('Львів, відділення №11')).toBeVisible()
  await expect(meest.getByRole('button', { name: 'Зберегти' })).toBeDisabled()
})

test('a choice that is saved at once comes back when it is refused', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2, focus: 'fees' })
  const fees = cardOf(page, 'Тарифи для прибутку')
  const sent: unknown[] = []
  await page.route('**/fee-settings', (route) => {
    sent.push(route.request().postDataJSON())
    return route.fulfill({ status: 503, body: '' })
  })
  await fees.getByRole('button', { name: 'Стандартний' }).click()
  await expect(fees.getByRole('alert')).toHaveText('Помилка 503')
  await expect(fees.getByRole('button', { name: 'Універсальний' })).toHaveAttribute('aria-current', 'page')
  expect(sent).toEqual([{ cod_novapay_tariff: 'standard', cod_novapay_bank: 'other', prom_payout: null }])

  const requisites = await openCard(page, 'Реквізити для оплати')
  await page.route('**/api/shops/2', (route) =>
    route.fulfill({ status: 409, json: { detail: 'Спершу закрийте місяць' } }),
  )
  await requisites.getByRole('switch', { name: 'Платник ПДВ' }).click()
  await expect(requisites.getByText('Спершу закрийте місяць')).toBeVisible()
  await expect(requisites.getByRole('switch', { name: 'Платник ПДВ' })).not.toBeChecked()
})

test('a switch whose answer was lost stays where it is stored, and no failure is told', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const vat = (await openCard(page, 'Реквізити для оплати')).getByRole('switch', { name: 'Платник ПДВ' })
  await loseAnswer(page, '**/api/shops/2')
  const reread = page.waitForResponse('**/api/shops')
  await vat.click()
  await reread
  await settled(page, 400)
  // It has ended as any saved card does.
  await expect(editor(page)).toBeHidden()
  await page.getByRole('button', { name: 'Редагувати ФОП Гнатюк А. М.' }).click()
  await openCard(page, 'Реквізити для оплати')
  await expect(vat).toBeChecked()
  await expect(page.getByRole('alert')).toHaveCount(0)
})

test('a choice that never reached the server is taken back and told, also while nothing can be read', async ({
  page,
}) => {
  await signIn(page)
  await openShops(page, { shopId: 2, focus: 'fees' })
  const fees = cardOf(page, 'Тарифи для прибутку')
  await expect(fees.getByRole('button', { name: 'З комісіями' })).toHaveAttribute('aria-current', 'page')
  await page.route('**/api/finance/profit-mode', (route) => route.abort())
  await fees.getByRole('button', { name: 'Ціна − собівартість' }).click()
  await expect(fees.getByRole('alert')).toContainText('Сервер не відповідає')
  await expect(fees.getByRole('button', { name: 'З комісіями' })).toHaveAttribute('aria-current', 'page')
})

test('keys are sent to no other site that a colleague has connected meanwhile', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await openShops(page, { shopId: 1 })
  const card = await openCard(page, 'WooCommerce')
  const keys = { consumer_key: 'ck_0123456789', consumer_secret: 'cs_0123456789' }
  await card.getByLabel('Consumer Key').fill(keys.consumer_key)
  await card.getByLabel('Consumer Secret').fill(keys.consumer_secret)
  await ask('POST /api/shops/1/woocommerce', { store_url: 'https://nova.shop', ...keys })
  const sent: string[] = []
  page.on('request', (request) => request.method() !== 'GET' && sent.push(request.url()))
  await card.getByRole('button', { name: 'Зберегти' }).click()
  const question = page.getByRole('dialog', { name: 'Хтось щойно змінив те саме' })
  await question.getByRole('radio', { name: /nova\.shop/ }).check()
  await question.getByRole('button', { name: 'Зберегти вибране' }).click()
  await expect(editor(page)).toBeHidden()
  expect(sent.filter((url) => url.endsWith('/woocommerce'))).toEqual([])
})

test('LiqPay that is saved without its keys asks for them', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const liqPay = await openCard(page, 'Прийом платежів · LiqPay')
  await liqPay.getByRole('button', { name: 'Зберегти' }).click()
  await expect(liqPay.getByRole('alert')).toHaveText('Вкажіть Public key і Private key LiqPay')
})

test('the register is connected, and who issues the receipts of Prom payments is chosen', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const fiscal = await openCard(page, 'Фіскальні чеки (ПРРО)')
  const connect = fiscal.getByRole('button', { name: 'Підключити' })
  await fiscal.getByLabel('Токен каси').fill('  ')
  await connect.click()
  await expect(fiscal.getByRole('alert')).toHaveText('Вкажи токен каси')
  await fiscal.getByRole('button', { name: 'Checkbox' }).click()
  await fiscal.getByLabel('License Key каси').fill('0123456789abcdef')
  await fiscal.getByLabel('PIN касира').fill('1234')
  await connect.click()
  await expect(editor(page)).toBeHidden()

  await page.getByRole('button', { name: 'Редагувати ФОП Гнатюк А. М.' }).click()
  await expect(cardOf(page, 'Фіскальні чеки (ПРРО)')).toContainText('Checkbox підключено')
  await openCard(page, 'Фіскальні чеки (ПРРО)')
  await fiscal.getByRole('button', { name: 'Сам Prom' }).click()
  await expect(editor(page)).toBeHidden()
  await page.getByRole('button', { name: 'Редагувати ФОП Гнатюк А. М.' }).click()
  await expect(cardOf(page, 'Фіскальні чеки (ПРРО)')).toContainText('чеки за Пром-оплату пробиває Prom')
})

test('a checked acquiring token is stored without closing the editor; a test one is told apart', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const card = await openCard(page, 'Прийом платежів · Monobank Acquiring')
  const check = card.getByRole('button', { name: 'Перевірити і зберегти' })
  await check.click()
  await expect(card.getByRole('alert')).toHaveText('Вставте токен')
  await card.getByLabel('Acquiring X-Token').fill('test-0123456789abcdef')
  await check.click()
  await expect(card.getByText('Test Caption · збережено ✓')).toBeVisible()
  await expect(card.getByText('Це тестовий токен')).toBeVisible()
  await expect(card.getByLabel('Acquiring X-Token')).toHaveValue('')
  await expect(card.getByText('авторизовано')).toBeVisible()
})

test('a site is checked and saved again with its stored password', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 1 })
  await openCard(page, 'Horoshop')
  const dialog = page.getByRole('dialog', { name: 'Horoshop' })
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(editor(page)).toBeVisible()
  await openCard(page, 'Horoshop')
  await dialog.getByRole('button', { name: 'Перевірити' }).click()
  await expect(dialog.getByText('Доступ є')).toBeVisible()
  await dialog.getByLabel('Склад для залишків').fill('  ')
  const answer = await holdAnswers(page, '**/horoshop')
  const saved = page.waitForRequest((request) => request.url().endsWith('/horoshop'))
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  const { password, warehouse } = (await saved).postDataJSON()
  expect({ password, warehouse }).toEqual({ password: null, warehouse: null })
  // What somebody typed now would go with the dialog.
  await expect(dialog.locator('[inert]').getByLabel('Пароль')).toHaveCount(1)
  answer()
  await expect(editor(page)).toBeHidden()
})
