/*
 * Follows a landing in its editor, from typing through saving and preview to publishing and a
 * buyer's order. `openEditor` makes a fresh project through the API, opens it from the list and
 * hands back a reader, so a test can compare what the page shows with what the service has stored.
 * Most tests interfere with the draft's save request: they hold it, drop it or lose its answer,
 * and then check that no typed text is lost. The interference is set before the edit that triggers
 * the save.
 */
import type { Page } from '@playwright/test'
import { expect, loseAnswer, signIn, test } from '../../service'
import { fillOrderForm } from '../buyer'

const DRAFT = '**/landing/draft'
/**
 * `exact` affects string names only; a regular expression matches by its own pattern.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click()
const headline = (page: Page) => page.getByLabel('Заголовок', { exact: true })
/**
 * The frame is found only while it isn't loading, and it is looked up anew for each assertion, so
 * checks wait for the redrawn preview.
 */
const preview = (page: Page) => page.frameLocator('iframe[data-loading="false"]')
const editor = (page: Page) => page.getByRole('dialog', { name: /Редактор лендинга/ })

/** Of a project that has no draft yet. */
async function openEditor(page: Page) {
  const { headers } = await signIn(page)
  const [product] = (await (await page.request.get('/api/ads/products?q=GAN-65', { headers })).json()).items
  const data = { product_marketplace: product.marketplace, product_id: product.id }
  const { id } = await (await page.request.post('/api/ads/projects', { headers, data })).json()
  await page.goto('/#adshub/landings')
  await page
    .getByRole('row', { name: /GaN 65/ })
    .getByRole('button', { name: 'Редагувати' })
    .click()
  await expect(preview(page).getByRole('heading', { level: 1 })).toContainText('GaN 65')
  // The reader keeps the project's id and headers: '' reads the project itself, '/landing' its
  // landing.
  return (rest: string) =>
    page.request.get(`/api/ads/projects/${id}${rest}`, { headers }).then((answer) => answer.json())
}

test('a seller mends a forbidden phrase and publishes; a buyer orders once, although the answer is lost', async ({
  page,
  context,
}) => {
  const readProject = await openEditor(page)
  await press(page, /^Перший екран/)
  await headline(page).fill('Вилікує ваш ноутбук')
  await press(page, 'Опублікувати')
  await expect(page.getByText('Перед публікацією виправте: 1')).toBeVisible()
  // Leads to the block with the forbidden phrase, where the headline is mended.
  await press(page, 'Перейти до блоку')
  await headline(page).fill('Одна зарядка для всього')
  await expect(preview(page).getByRole('heading', { level: 1 })).toHaveText('Одна зарядка для всього')
  // It is published, also where the answer doesn't say so.
  await page.route('**/landing/publish', async (route) => route.fulfill({ response: await route.fetch(), body: '' }))
  await press(page, 'Опублікувати')
  // The answer to publishing came with an empty body, so the address has to be found without it.
  const address = await page.getByLabel('Адреса лендинга').inputValue()

  const buyer = await context.newPage()
  await fillOrderForm(buyer, `${address}?utm_content=01`)
  await loseAnswer(buyer, '**/order', { times: 1 })
  await press(buyer, 'Підтвердити замовлення')
  await expect(buyer.getByRole('alert')).toContainText('Немає звʼязку')
  // The same form is sent twice, the first time with its answer lost. The project must count one
  // order.
  await press(buyer, 'Підтвердити замовлення')
  await expect(buyer.getByText('Замовлення прийнято')).toBeVisible()
  expect((await readProject('')).orders).toBe(1)
})

test('what is typed during the last save is saved before leaving', async ({ page }) => {
  const readProject = await openEditor(page)
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route(DRAFT, (route) => held.then(() => route.continue()), { times: 1 })
  await press(page, /^Перший екран/)
  // Set up before typing, as the save may leave as soon as the text changes.
  const sent = page.waitForRequest(DRAFT)
  await headline(page).fill('Перше')
  await press(page, 'Назад до Ads Hub')
  // Makes sure that the held save carries the first text. Typing the second earlier could put it
  // into that same request, and nothing would be left to test.
  await sent
  await headline(page).fill('Друге')
  release()
  // Closing must wait for a further save, since the released one holds only the older headline.
  await expect(editor(page)).toBeHidden()
  expect((await readProject('/landing')).draft_config.sections[0].content.headline).toBe('Друге')
})

test('after a failed save nothing is published, and Back asks before the edits are dropped', async ({ page }) => {
  const readProject = await openEditor(page)
  await page.route(DRAFT, (route) => route.abort())
  await press(page, /^Перший екран/)
  await headline(page).fill('Моє')
  await press(page, 'Опублікувати')
  await expect(page.getByText('Зміни залишились тут')).toBeVisible()
  // Called inside the page because Playwright's own `goBack` waits for a navigation, while here a
  // question keeps the editor open.
  await page.evaluate(() => history.back())
  await press(page, 'Скасувати')
  await expect(headline(page)).toHaveValue('Моє')
  expect((await readProject('/landing')).published_at).toBeNull()

  // With saving possible again, Escape closes the editor and no question has to be answered.
  await page.unroute(DRAFT)
  await page.keyboard.press('Escape')
  await expect(editor(page)).toBeHidden()
  await expect(page).toHaveURL(/#adshub\/landings/)
})

test("after a lost answer the seller's own text is nobody else's", async ({ page }) => {
  const readProject = await openEditor(page)
  await press(page, /^Перший екран/)
  await loseAnswer(page, DRAFT, { times: 1 })
  await headline(page).fill('Перше')
  // The failure must be on the page before the next edit, so that the second save starts from an
  // unknown outcome. It must not be taken for a clash with another person's change.
  await expect(page.getByText('Зміни залишились тут')).toBeVisible()
  await headline(page).fill('Друге')
  await expect(preview(page).getByRole('heading', { level: 1 })).toHaveText('Друге')
  expect((await readProject('/landing')).draft_config.sections[0].content.headline).toBe('Друге')
})

test('a photo uploaded in a block stays with it when the photos change places', async ({ page }) => {
  await openEditor(page)
  await press(page, /^Фото з текстом/)
  await editor(page).locator('input[type=file]').setInputFiles('public/kordyx-logo.png')
  const picture = preview(page).locator('.feature img')
  await expect(picture).toHaveAttribute('src', /\/api\/files\//)
  await page.getByRole('tab', { name: 'Фото' }).click()
  // Moves the uploaded photo to the front, which shifts the places of the others. A block that
  // remembered a place and not the photo would now show a different picture.
  await press(page, 'Зробити головним')
  await expect(preview(page).locator('.slides img').first()).toHaveAttribute('src', /\/api\/files\//)
  await expect(picture).toHaveAttribute('src', /\/api\/files\//)
})

test('the preview tab opens with the press, and shows the draft once it is saved', async ({ page, context }) => {
  await openEditor(page)
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route(DRAFT, (route) => held.then(() => route.continue()))
  await press(page, /^Перший екран/)
  await headline(page).fill('Щойно набране')
  // The wait for the tab starts together with the press. Saving is still held at this point, so
  // the tab has to open without it and get its content later.
  const [tab] = await Promise.all([context.waitForEvent('page'), press(page, 'Превʼю')])
  release()
  await expect(tab.getByRole('heading', { level: 1 })).toHaveText('Щойно набране')
  // The new tab must have no handle on the editor's window.
  expect(await tab.evaluate(() => window.opener)).toBeNull()
})
