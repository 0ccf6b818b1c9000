/*
 * Drives the support chat and the feature guide in a real browser, with a fresh sign-in and a hash
 * route at the start of each test. The first test follows a photo from the file input to the
 * request that fetches it, then asks for that address as two further accounts. The second lets the
 * server store a message but drops the answer, and the third goes from a search to the page it
 * finds.
 */
import { expect, signIn, test } from '../service'

test('a photo goes to support with its caption, and no other account can fetch it', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'Відкрити підтримку' }).click()
  const panel = page.getByRole('dialog', { name: 'Підтримка' })
  await panel.getByPlaceholder('Повідомлення…').fill('Ось що бачу')
  // The wait starts before the file is chosen, since the request could be over by the time a later
  // wait began. Its address is taken at the end.
  const fetched = page.waitForResponse('**/support/attachment/*')
  await panel.locator('[type=file]').setInputFiles('public/blymash/wow.webp')
  await expect(panel.getByRole('img', { name: 'wow.webp' })).toBeVisible()
  await expect(panel.getByText('Ось що бачу')).toHaveCount(1)
  // The chats have their own composer in its corner.
  await page.evaluate(() => location.assign('#chats'))
  await expect(panel).toBeHidden()
  await page.evaluate(() => location.assign('#orders/all'))
  await expect(panel.getByText('Ось що бачу')).toBeVisible()
  const address = (await fetched).url()
  for (const [name, status] of [
    ['demo', 404],
    ['operator', 200],
  ] as const)
    expect((await page.request.get(address, await signIn(page, name))).status()).toBe(status)
})

test('a blocked account writes; a message whose answer was lost is not sent twice', async ({ page, clock }) => {
  await signIn(page, 'blocked')
  await page.goto('/#orders')
  await page.getByRole('button', { name: 'Написати в підтримку' }).click()
  let sends = 0
  await page.route('**/support/send', async (route) => {
    sends++
    // The server handles the message before the abort takes its answer away, so the retry meets a
    // message that is already stored. The count stays at 1 because the retry does not post again.
    await route.fetch()
    await route.abort()
  })
  await page.getByPlaceholder('Повідомлення…').fill('Я вже оплатив')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Не надіслано')).toBeVisible()
  await clock.passInService(3_000)
  await page.getByRole('button', { name: 'Повторити' }).click()
  await expect(page.getByText('Kordyx AI')).toBeVisible()
  await expect(page.getByText('Я вже оплатив')).toHaveCount(1)
  expect(sends).toBe(1)
})

test('the guide finds a feature and leads there', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'Путівник по функціях' }).click()
  await page.getByPlaceholder('Пошук по функціях…').fill('РАЗОМ огляд майданчики')
  await page
    .getByRole('article', { name: 'Огляд: усі майданчики разом' })
    .getByRole('button', { name: 'Перейти' })
    .click()
  await expect(page).toHaveURL(/#overview\/all/)
  await expect(page.getByRole('dialog')).toBeHidden()
})
