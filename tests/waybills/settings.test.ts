import type { Page } from '@playwright/test'
import { findOrder, openOrder, panel } from '../orders/orderPage'
import { expect, signIn, test } from '../service'
import { isWaiting } from './waiting'

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Нова Пошта' })
const step = (page: Page, number: number) => dialog(page).getByRole('region', { name: `Крок ${number}` })

async function openSettings(page: Page, shopId: number) {
  await page.goto('/#orders/all')
  await expect(page.getByRole('heading', { name: 'Замовлення', exact: true })).toBeVisible()
  await page.evaluate(
    (id) => window.dispatchEvent(new CustomEvent('kordyx:open-shops', { detail: { shopId: id, focus: 'np' } })),
    shopId,
  )
  await page.getByRole('button', { name: /Відправник, місто, відділення/ }).click()
  await expect(dialog(page)).toBeVisible()
}

test('a sender is set up in four steps; a lone contact is chosen by itself', async ({ page }) => {
  const me = await signIn(page)
  const headers = { ...me.headers, 'x-active-shop-id': '2' }
  await page.request.post('/api/np/settings', { headers, data: { sender_address_ref: 'an old address' } })
  await openSettings(page, 2)
  await expect(dialog(page).getByRole('alert')).toHaveText('Оберіть відправника (Крок 1) — без цього ТТН не випишеться')
  await expect(step(page, 2).getByRole('textbox')).toBeHidden()
  await step(page, 1).getByRole('button', { name: 'Приватна особа' }).click()
  await expect(step(page, 4).getByRole('button', { pressed: true })).toBeVisible()
  await step(page, 2).getByRole('textbox').fill('Львів')
  await step(page, 2).getByRole('button', { name: /Львів/ }).click()
  await step(page, 3).getByRole('textbox').fill('4')
  await step(page, 3).getByRole('button', { name: /№4 / }).click()
  await expect(dialog(page).getByText(/^Готово · Львів, Відділення №4/)).toBeVisible()
  // Two choices in quick succession are both kept.
  await dialog(page).getByRole('button', { name: '14:00' }).click()
  await dialog(page).getByRole('button', { name: '0,3' }).click()
  const saved = () => page.request.get('/api/np/settings', { headers }).then((answer) => answer.json())
  const chosen = { sender_city_name: 'Львів', sender_address_ref: null, send_cutoff: '14:00', default_weight: '0.3' }
  await expect.poll(saved).toMatchObject(chosen)
  await dialog(page).getByRole('button', { name: 'Готово' }).click()
  await expect(page.getByRole('status').filter({ hasText: 'Нову Пошту налаштовано' })).toBeVisible()
  await expect(page.getByText('Налаштовано — можна виписувати ТТН')).toBeVisible()
})

test('a refused choice does not look saved, keeps the dialog open, and is in the next save', async ({ page }) => {
  const me = await signIn(page)
  const headers = { ...me.headers, 'x-active-shop-id': '1' }
  await openSettings(page, 1)
  let isRefused = true
  await page.route('**/api/np/settings', async (route) => {
    if (route.request().method() !== 'POST' || !isRefused) return route.continue()
    await new Promise((resolve) => setTimeout(resolve, 300))
    await route.fulfill({ status: 500, json: { detail: 'База зайнята' } })
  })
  await step(page, 2).getByRole('button', { name: 'Змінити' }).click()
  await dialog(page).getByRole('button', { name: 'Готово' }).click()
  await expect(dialog(page).getByRole('alert')).toHaveText('Не збережено: База зайнята')
  isRefused = false
  await step(page, 2).getByRole('textbox').fill('Львів')
  await step(page, 2).getByRole('button', { name: /Львів/ }).click()
  await dialog(page).getByRole('button', { name: 'Готово' }).click()
  await expect(dialog(page)).toBeHidden()
  const saved = await (await page.request.get('/api/np/settings', { headers })).json()
  expect(saved).toMatchObject({ sender_city_name: 'Львів', sender_warehouse_ref: null })
})

test('a shop without settings begins with the first step', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/np/settings', (route) => route.fulfill({ json: null }))
  await openSettings(page, 1)
  await expect(step(page, 1).getByRole('button', { name: 'Приватна особа' })).toBeEnabled()
})

test('an extra address and the main one change places', async ({ page }) => {
  await signIn(page)
  await openSettings(page, 1)
  const points = dialog(page).getByRole('region', { name: 'Додаткові адреси відправлення' })
  await points.getByRole('button', { name: 'Зробити основною' }).dblclick()
  await expect(step(page, 2)).toContainText('Біла Церква')
  await expect(points.getByRole('listitem')).toHaveText(/Київ, Відділення №2/)
  await points.getByRole('button', { name: /^Видалити адресу/ }).click()
  await expect(points.getByRole('listitem')).toHaveCount(0)
})

test('the sides of an own box are typed one after another, also past the size of a usual one', async ({ page }) => {
  const me = await signIn(page)
  const headers = { ...me.headers, 'x-active-shop-id': '1' }
  const data = { default_length: 30, default_width: 20, default_height: 10 }
  await page.request.post('/api/np/settings', { headers, data })
  await openSettings(page, 1)
  await dialog(page).getByLabel('Довжина, см').click()
  await page.keyboard.type('20')
  await page.keyboard.press('Tab')
  await page.keyboard.type('15')
  await page.keyboard.press('Tab')
  await expect(dialog(page).getByText('Коробка 20×15×10 см')).toBeVisible()
})

test('an order leads to the key and the sender that its waybill needs, and is there again afterwards', async ({
  page,
}) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  const headers = { ...me.headers, 'x-active-shop-id': String(order.shop_id) }
  await page.request.post('/api/np/settings', { headers, data: {} })
  await page.route('**/api/shops', async (route) => {
    const answer = await route.fetch()
    const { shops } = await answer.json()
    await route.fulfill({ json: { shops: shops.map((shop: object) => ({ ...shop, has_np: false })) } })
  })
  await openOrder(page, order)
  const refusal = panel(page).getByRole('alert').filter({ hasText: 'не налаштовано' })
  await panel(page).getByRole('button', { name: 'Виписати ТТН' }).click()
  await expect(refusal).toBeVisible()
  await panel(page).getByRole('button', { name: 'Додати ключ Нової Пошти' }).click()
  await page.getByLabel('API key').fill('9f8e7d6c5b4a39281706f5e4d3c2b1a0')
  await page.unrouteAll()
  await page.getByRole('button', { name: 'Зберегти ключ' }).click()
  await step(page, 1).getByRole('button', { name: 'Приватна особа' }).click()
  await page.keyboard.type('Львів')
  await step(page, 2).getByRole('button', { name: /Львів/ }).click()
  await dialog(page).getByRole('button', { name: 'Готово' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(panel(page).getByRole('button', { name: 'Обрати відправника' })).toBeVisible()
  await expect(refusal).toHaveCount(0)
})
