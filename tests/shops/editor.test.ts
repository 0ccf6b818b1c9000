import { readQr } from '../qr'
import { answer } from '../questions'
import { expect, signIn, test } from '../service'
import { cardOf, editor, openCard, openShops } from './editorPage'

const PROM_TOKEN = '5f8e2c9b7a1d4036be5c71f9a8d2e604'
const KASTA_TOKEN = 'hub-2f71c0a9d35e'

test('a refused or lost save says so in its card, and no card loses what is typed', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const prom = await openCard(page, 'Prom.ua')
  const kasta = await openCard(page, 'Kasta')
  await kasta.getByLabel('API токен').fill(KASTA_TOKEN)

  const token = prom.getByLabel('API token')
  const save = prom.getByRole('button', { name: 'Зберегти' })
  await token.fill('refused-0123456789abcdef')
  await save.click()
  await expect(prom.getByRole('alert')).toHaveText(/Prom не прийняв токен/)
  // The keyboard goes on from the button that was pressed, not from the top of the editor.
  await page.keyboard.press('Shift+Tab')
  await expect(prom.getByRole('button', { name: 'Показати' })).toBeFocused()

  await page.route('**/api/shops/2', (route) => route.abort())
  await save.click()
  await expect(prom.getByRole('alert')).toHaveText(/Сервер не відповідає/)
  await expect(token).toHaveValue('refused-0123456789abcdef')
  await page.unroute('**/api/shops/2')

  // Saved, yet the editor stays: the other card's token would be lost.
  await token.fill(` ${PROM_TOKEN} `)
  await save.click()
  await expect(token).toHaveValue('')
  await expect(kasta.getByLabel('API токен')).toHaveValue(KASTA_TOKEN)
  await kasta.getByLabel('API токен').press('Enter')
  await expect(editor(page)).toBeHidden()
  await expect(page.getByRole('dialog', { name: 'Магазини' })).toBeVisible()
})

test('a second press sends nothing, and a card sends only its own fields', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const sent: unknown[] = []
  let answer = () => {}
  await page.route('**/api/shops/2', async (route) => {
    sent.push(route.request().postDataJSON())
    await new Promise<void>((resolve) => {
      answer = resolve
    })
    await route.continue()
  })
  const epicentr = await openCard(page, 'Епіцентр')
  await epicentr.getByLabel('API ключ (Bearer)').fill('epc_91d0c7aa34')
  await epicentr.getByRole('button', { name: 'Зберегти' }).click()
  await expect(epicentr.getByRole('button', { name: 'Зберігаю…' })).toBeDisabled()
  await epicentr.getByRole('button', { name: 'Зберігаю…' }).click({ force: true })
  answer()
  await expect(editor(page)).toBeHidden()
  expect(sent).toEqual([{ epicentr_api_token: 'epc_91d0c7aa34' }])
})

test('the whole shop is saved with what was typed; the rest is null and stays as it is', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 1 })
  const request = page.waitForRequest((one) => one.method() === 'PATCH')
  await page.getByRole('textbox', { name: 'Назва ФОПа' }).fill('')
  const save = page.getByRole('contentinfo').getByRole('button', { name: 'Зберегти' })
  await save.click()
  await expect(page.getByText("Назва обов'язкова")).toBeVisible()
  await page.getByRole('textbox', { name: 'Назва ФОПа' }).fill(' ФОП Нова ')
  await save.click()
  const body = (await request).postDataJSON()
  expect(body).toMatchObject({
    name: 'ФОП Нова',
    prom_login: 'olena@kovalchuk.shop',
    rozetka_login: 'olena@kovalchuk.shop',
  })
  expect(Object.values(body).filter((value) => value === null)).toHaveLength(12)
  await expect(page.getByText('ФОП Нова')).toBeVisible()
})

test('a second cabinet with a key of its own is led to its own sender', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 3 })
  const card = await openCard(page, 'Нова Пошта')
  await expect(card.getByText('Налаштовано — можна виписувати ТТН')).toBeVisible()
  await card.getByLabel('API key').fill('9f8e7d6c5b4a39281706f5e4d3c2b1a0')
  await card.getByRole('button', { name: 'Зберегти ключ' }).click()
  await expect(page.getByRole('dialog', { name: 'Нова Пошта' })).toBeVisible()
})

test('unlinking takes two presses, in one card at a time', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 1, focus: 'market' })
  const rozetka = cardOf(page, 'Розетка')
  const prom = await openCard(page, 'Prom.ua')
  await prom.getByRole('button', { name: 'Відключити Prom від цього ФОПа' }).click()
  await expect(prom.getByText('Prom перестане синхронізуватися')).toBeVisible()
  await rozetka.getByRole('button', { name: 'Відключити Розетку від цього ФОПа' }).click()
  await expect(prom.getByText('Prom перестане синхронізуватися')).toBeHidden()

  const request = page.waitForRequest((one) => one.method() === 'PATCH')
  await rozetka.getByRole('button', { name: 'Так, відключити Розетку' }).click()
  expect((await request).postDataJSON()).toEqual({ rozetka_api_token: '', rozetka_login: '', rozetka_password: '' })
  await expect(editor(page)).toBeHidden()
  const shop = page.getByRole('listitem').filter({ hasText: 'ФОП Ковальчук О. В.' })
  await expect(shop.getByText('Розетка')).toContainText('не підключено')
})

test('leaving asks first while something typed would be lost', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const requisites = await openCard(page, 'Реквізити для оплати')
  await requisites.getByLabel('Адреса (для видаткової накладної)').fill('Львів')
  // The switch saves by itself; what stands beside it isn't saved by that.
  const saved = page.waitForResponse((answer) => answer.request().method() === 'PATCH')
  await requisites.getByRole('switch', { name: 'Платник ПДВ' }).click()
  await saved
  await page.getByRole('contentinfo').getByRole('button', { name: 'Зберегти' }).click()
  await expect(page.getByRole('alert')).toHaveText(/Збережено не все/)
  page.once('dialog', (question) => question.dismiss())
  await page.keyboard.press('Escape')
  await expect(requisites.getByLabel('Адреса (для видаткової накладної)')).toHaveValue('Львів')
  page.once('dialog', (question) => question.dismiss())
  await page.goBack()
  await expect(editor(page)).toBeVisible()
  page.once('dialog', (question) => question.accept())
  await page.goBack()
  await expect(editor(page)).toBeHidden()
  await expect(page.getByRole('dialog', { name: 'Магазини' })).toBeVisible()
})

test('wrong requisites are named beside their fields; right ones give a payment page whose QR reads back', async ({
  page,
}) => {
  const { headers } = await signIn(page)
  await openShops(page, { shopId: 2 })
  const card = await openCard(page, 'Реквізити для оплати')
  const former = await card.getByLabel('IBAN').inputValue()
  await card.getByLabel('IBAN').fill('UA213223130000026007233566002')
  await expect(card.getByText('контрольні цифри не сходяться')).toBeVisible()
  await card.getByRole('button', { name: 'Зберегти реквізити' }).click()
  await expect(card.getByRole('alert')).toBeVisible()
  await card.getByLabel('IBAN').fill('UA21 3223 1300 0002 6007 2335 6600 1')
  // A server that leaves the links as they are.
  const { links } = await (await page.request.get('/api/dropper-links', { headers })).json()
  const link = { ...links[0], name: 'Олег', pay_iban: former }
  await page.route('**/api/dropper-links', (route) => route.fulfill({ json: { links: [link] } }))
  await card.getByRole('button', { name: 'Зберегти реквізити' }).click()
  await expect(editor(page)).toBeHidden()
  await expect(page.getByText('Олег. Змініть його в їхніх посиланнях')).toBeVisible()

  await page.getByRole('button', { name: 'Редагувати ФОП Гнатюк А. М.' }).click()
  await page.getByRole('button', { name: 'Постійне посилання на оплату' }).click()
  const address = await readQr(page.getByAltText('QR на сторінку оплати'))
  expect(address).toMatch(/^http:.*\/pay\/[A-Za-z0-9]+$/)
  await expect(page.getByText(address)).toBeVisible()
})

test('a save that ends after its editor was left closes no other one', async ({ page }) => {
  await page.clock.install()
  await signIn(page)
  await openShops(page, { shopId: 1 })
  let answer = () => {}
  await page.route('**/api/shops/1', async (route) => {
    await new Promise<void>((resolve) => {
      answer = resolve
    })
    await route.continue()
  })
  const name = page.getByRole('textbox', { name: 'Назва ФОПа' })
  await name.fill('ФОП Нова')
  await page.getByRole('contentinfo').getByRole('button', { name: 'Зберегти' }).click()
  page.once('dialog', (question) => question.accept())
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Редагувати ФОП Гнатюк А. М.' }).click()
  await name.fill('Інша назва')
  const saved = page.waitForResponse((one) => one.request().method() === 'PATCH')
  answer()
  await saved
  await page.clock.runFor(5_000)
  await expect(name).toHaveValue('Інша назва')
})

test('a new shop whose answer was lost is not made a second time', async ({ page }) => {
  const { headers } = await signIn(page, 'new')
  await openShops(page)
  await page.getByRole('button', { name: 'Додай свій перший ФОП' }).click()
  await page.getByRole('textbox', { name: 'Назва ФОПа' }).fill('ФОП Бондар')
  await page.route('**/api/shops', async (route) => {
    if (route.request().method() !== 'POST') return route.continue()
    await route.fetch()
    await route.abort()
  })
  const save = page.getByRole('contentinfo').getByRole('button', { name: 'Зберегти' })
  await save.click()
  await expect(page.getByRole('alert')).toHaveText(/Сервер не відповідає/)
  await page.getByRole('textbox', { name: 'Назва ФОПа' }).fill('ФОП Бондаренко')
  await save.click()
  await expect(page.getByRole('dialog', { name: 'Додати ФОП' })).toBeHidden()
  const { shops } = await (await page.request.get('/api/shops', { headers })).json()
  expect(shops).toMatchObject([{ name: 'ФОП Бондаренко' }])
})

test('a new shop with its Nova Poshta key leads to the sender, and then to the cards that were promised', async ({
  page,
}) => {
  await signIn(page, 'new')
  await openShops(page)
  await page.getByRole('button', { name: 'Додай свій перший ФОП' }).click()
  await page.getByRole('textbox', { name: 'Назва ФОПа' }).fill('ФОП Бондар')
  const card = await openCard(page, 'Нова Пошта')
  await card.getByLabel('API key').fill('9f8e7d6c5b4a39281706f5e4d3c2b1a0')
  await page.getByRole('contentinfo').getByRole('button', { name: 'Зберегти' }).click()
  const sender = page.getByRole('dialog', { name: 'Нова Пошта' })
  await sender.getByRole('button', { name: 'Закрити' }).click()
  await expect(sender).toBeHidden()
  await expect(cardOf(page, 'OLX')).toBeVisible()
})

test('whoever enters another taxpayer for a ФОП that has sold is asked first', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const card = await openCard(page, 'Реквізити для оплати')
  const [code, save] = [card.getByLabel('ЄДРПОУ / ІПН'), card.getByRole('button', { name: 'Зберегти реквізити' })]
  await code.fill('2990315546')
  await save.click()
  await expect(page.getByRole('dialog', { name: /Це інший ФОП/ })).toBeVisible()
  await answer(page, 'Скасувати')
  await expect(code).toHaveValue('2990315546')
  await save.click()
  await answer(page, 'Зберегти інший код')
  await expect(editor(page)).toBeHidden()
})
