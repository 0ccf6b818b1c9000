import { settled } from '../../scripts/settled.mjs'
import { expect, loseAnswer, signIn, test } from '../service'
import { cardOf, openCard, openShops } from '../shops/editorPage'

test('a press on the tick box straight from the template ends the automatic SMS', async ({ page }) => {
  const { headers } = await signIn(page)
  await openShops(page, { shopId: 1 })
  const card = await openCard(page, 'SMS · TurboSMS')
  await card.getByLabel("Шаблон (необов'язково)").fill('ТТН {ttn}')
  await card.getByText('Авто-SMS клієнту при появі ТТН').click()
  await expect(card).toBeHidden()
  const { shops } = await (await page.request.get('/api/shops', { headers })).json()
  expect(shops[0]).toMatchObject({ sms_auto_ttn: false, sms_ttn_template: 'ТТН {ttn}' })
})

test('a personal Telegram signs in by the code that was sent, and by no other', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const card = await openCard(page, 'Telegram')
  await card.getByRole('button', { name: 'Надіслати код' }).click()
  await card.getByPlaceholder('Код').fill('0')
  await card.getByRole('button', { name: 'Увійти' }).click()
  await expect(card.getByRole('alert')).toHaveText('Невірний код')
  const [, code = ''] = /Код для входу: (\d+)/.exec(await (await page.request.get('/outbox')).text()) ?? []
  await card.getByPlaceholder('Код').fill(code)
  await page.keyboard.press('Enter')
  await expect(card).toContainText('Підключено · Олена Ковальчук')
})

test('WhatsApp: a refused key stays in its field, a good one brings the address for events', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  const card = await openCard(page, 'WhatsApp · E-chat')
  const key = card.getByLabel('API-ключ номера WhatsApp')
  await key.fill('refused-0123456789')
  await card.getByLabel('Номер WhatsApp', { exact: true }).fill('0501112233')
  await card.getByRole('button', { name: 'Підключити' }).click()
  await expect(card.getByRole('alert')).toContainText('E-chat не прийняв')
  await expect(key).toHaveValue('refused-0123456789')
  await key.fill('key-0123456789')
  await card.getByRole('button', { name: 'Підключити' }).click()
  await expect(card.getByLabel(/Адреса для подій/)).toHaveValue(/webhook/)
  await card.getByRole('button', { name: 'Згорнути' }).click()
  await expect(card).toContainText('Підключено · +380501112233')
})

test('Instagram is connected by a consent, and says what goes with it', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 2 })
  await cardOf(page, 'Instagram').getByRole('button', { name: 'Підключити Instagram' }).click()
  await page.getByRole('button', { name: 'Дозволити' }).click()
  await page.waitForURL(/#chats/)
  await openShops(page, { shopId: 2 })
  await expect(cardOf(page, 'Instagram')).toContainText('Підключено: @')
  const question = page.waitForEvent('dialog')
  const press = cardOf(page, 'Instagram').getByRole('button', { name: 'Відʼєднати' }).click()
  const asked = await question
  expect(asked.message()).toContain('Переписки Direct і коментарі зникнуть')
  await asked.dismiss()
  await press
})

test('a refused switch of Binotel flips back', async ({ page }) => {
  await signIn(page)
  await openShops(page, { shopId: 1 })
  const card = await openCard(page, 'Binotel')
  const alerts = card.getByRole('switch', { name: /Пропущені/ })
  await expect(alerts).toBeChecked()
  await page.route('**/api/binotel/shops/1', (route) => route.fulfill({ status: 500, json: { detail: 'Збій' } }))
  await alerts.click()
  await expect(card.getByRole('alert')).toHaveText('Збій')
  await expect(alerts).toBeChecked()

  // One that is stored has not failed, though its answer is lost.
  await page.unroute('**/api/binotel/shops/1')
  await loseAnswer(page, '**/api/binotel/shops/1')
  const reread = page.waitForResponse('**/api/binotel/shops/1')
  await alerts.click()
  await reread
  await settled(page, 400)
  await expect(card.getByRole('alert')).toHaveCount(0)
  await expect(alerts).not.toBeChecked()
})

test('Stream Telecom is connected, and keeps the own line, also while the card is folded', async ({ page }) => {
  const { headers } = await signIn(page)
  await openShops(page, { shopId: 2 })
  const card = await openCard(page, 'Stream Telecom')
  await card.getByLabel('API-ключ Stream Telecom').fill('key-0123456789')
  await card.getByRole('button', { name: 'Підключити' }).click()
  const line = card.getByLabel(/Моя внутрішня лінія/)
  await line.fill('80044123456')
  await card.getByRole('button', { name: 'Згорнути' }).click()
  await card.getByRole('button', { name: 'Змінити' }).click()
  await line.focus()
  await loseAnswer(page, '**/my-ext')
  await page.keyboard.press('Enter')
  await expect
    .poll(async () => (await page.request.get('/api/stream-telecom/shops/2', { headers })).json())
    .toMatchObject({ connected: true, my_ext: '80044123456' })
  await settled(page, 400)
  await expect(card.getByRole('alert')).toHaveCount(0)
})
