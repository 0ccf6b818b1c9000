/*
 * Walks one product through the whole chain: landing, creatives, campaign, a buyer's order, spend,
 * results and the order's own page. Stock and overview totals are read at the start and compared
 * as differences at the end, so the test doesn't depend on their absolute values. The steps build
 * on one another: creative №10 goes into the campaign, its link brings the buyer, and its row gets
 * the spend.
 */
import { readFileSync } from 'node:fs'
import type { Locator, Page } from '@playwright/test'
import { unzipSync } from 'fflate'
import { findOrder, openOrder, panel } from '../orders/orderPage'
import { expect, signIn, test } from '../service'
import { fillOrderForm } from './buyer'

/**
 * Takes a locator as well as a page, so that wizard presses can't hit a like-named button behind
 * it.
 */
const press = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).last().click()

test('from a product through its landing, creatives and campaign to an order in the results', async ({
  page,
  context,
  clock,
}) => {
  test.slow()
  const { headers } = await signIn(page)
  const read = async (address: string) => (await page.request.get(address, { headers })).json()
  const stock = async () => (await read('/api/adshub/products?q=GAN-65')).items[0].stock
  const [stockBefore, before] = [await stock(), await read('/api/adshub/overview')]

  await page.goto('/#adshub/products?q=GAN-65')
  await press(page, 'Створити рекламу')
  await page.getByRole('list', { name: 'Блоки сторінки' }).waitFor()
  await press(page, 'Опублікувати')
  // The address field appears once publishing is done; closing earlier could cut it short.
  await page.getByLabel('Адреса лендинга').waitFor()
  await press(page, 'Закрити')
  await press(page, 'Назад до Ads Hub')

  await press(page, 'Креативи')
  await page.getByRole('combobox', { name: 'Товар' }).last().selectOption({ index: 1 })
  await press(page, 'Створити постери')
  await press(page, 'Неон')
  await press(page, 'Створити ролик')
  await expect(page.getByText('Відео з озвучкою · Моушн «Неон»')).toBeVisible()
  // Moves the service's clock on by 180 seconds, so the queued creatives finish without a real
  // wait.
  await clock.passInService(180_000)
  await expect(page.getByRole('article')).toHaveCount(3)
  await page.locator('.ah input[type=file]').setInputFiles('public/ad-clips/pop.mp4')
  await expect(page.getByRole('article')).toHaveCount(4)
  await page.getByRole('article').filter({ hasText: 'Неон' }).getByTitle('Відкрити на весь екран').click()
  const film = page.getByRole('dialog').locator('video')
  // A position above zero shows that the film really plays, not merely that its player is there.
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  await press(page, 'Закрити')

  await press(page, 'Кампанії')
  await press(page, 'Нова кампанія')
  const wizard = page.getByRole('dialog')
  await wizard.getByRole('combobox').selectOption({ index: 1 })
  await press(wizard, 'Далі')
  for (const number of [/^№08/, /^№10/, /^№11/]) await press(wizard, number)
  await press(wizard, 'Далі')
  await press(wizard, 'Далі')
  await wizard.getByLabel('Валюта рекламного кабінету').selectOption('USD')
  await press(wizard, 'Готово')
  const link = await wizard.getByText(/utm_content=10$/).innerText()
  const [zip] = await Promise.all([page.waitForEvent('download'), press(wizard, 'Завантажити ZIP')])
  const files = unzipSync(readFileSync(await zip.path()))
  // Sorted because the order within the archive doesn't matter. The number links a file to its
  // creative: 08 is a picture, 10 and 11 are videos.
  expect(Object.keys(files).sort()).toEqual(['08.jpg', '10.mp4', '11.mp4', 'instruction.txt', 'texts.txt'])
  await press(wizard, 'Я запустив')

  const buyer = await context.newPage()
  // The link ends in 10, which is how the order comes to count for that creative.
  await fillOrderForm(buyer, link)
  await press(buyer, 'Підтвердити замовлення')
  await expect(buyer.getByText('Замовлення прийнято')).toBeVisible()
  await buyer.close()
  expect(await stock()).toBe(stockBefore - 1)

  await page.getByLabel('Витрата сьогодні №10').fill('3,40')
  await page.keyboard.press('Enter')
  const row = page.getByRole('row', { name: /№10/ })
  // One order for 3,40 of spend makes the price of an order 3,40 / 1 = $3,40.
  await expect(row.locator('[data-caption="Ціна замовлення"]')).toContainText('$3,40')
  await press(page, 'Результати')
  await expect(row.locator('[data-caption="Замовл."]')).toHaveText('1')
  await expect(row.locator('[data-caption="Ціна замовл."]')).toContainText('$3,40')
  await press(page, 'Огляд')
  await expect(page.locator('.ah-kpis b').nth(1)).toHaveText(String(before.orders + 1))
  // One decimal place allows a difference below 0.05, enough for the rounding of fractional sums.
  expect((await read('/api/adshub/overview')).spend_usd).toBeCloseTo(before.spend_usd + 3.4, 1)

  await openOrder(
    page,
    await findOrder(page, { headers }, 'marketplace=manual', ({ phone }) => phone.endsWith('675554433')),
  )
  await expect(panel(page)).toContainText('Ірина')
  await expect(panel(page)).toContainText('реклама')
})
