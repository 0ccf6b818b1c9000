/*
 * Leads a new seller through the first connection of a shop, by the ways that succeed, are
 * refused, lose an answer or get it late. The tests share openWizard, which signs in and waits for
 * the first step, choose, which picks a place of sale, and shopsOf, which reads the stored shops
 * with the headers of that session. What the page shows is thus compared with what the service
 * holds, above all that a repeated attempt leaves one shop.
 */
import type { Page } from '@playwright/test'
import { signInWith } from '../members'
import { expect, loseAnswer, signIn, test } from '../service'

/**
 * Accepted as it stands; tests that need a refusal swap its first four characters for "refused".
 */
const TOKEN = '5f8e2c9b7a1d4036be5c71f9a8d2e604'

async function openWizard(page: Page) {
  const session = await signIn(page, 'new')
  await page.goto('/#orders')
  await expect(page.getByRole('heading', { name: /^Підключіть магазин/ })).toBeVisible()
  return session
}
/**
 * The group's name differs from step to step, so the pattern lets one helper serve them all.
 */
const choose = (page: Page, name: string) =>
  page
    .getByRole('group', { name: /Де продаєте|На чому сайт|Площадка/ })
    .getByRole('button', { name })
    .click()
/**
 * Goes past the page to the service, so a stale screen cannot hide a missing or a doubled shop.
 */
const shopsOf = async (page: Page, headers: Record<string, string>) =>
  (await (await page.request.get('/api/shops', { headers })).json()).shops

test('from a token to the first orders', async ({ page, clock }) => {
  // Installed before the page is first opened, so that its timers run on the controlled clock from
  // the start.
  await page.clock.install()
  const { headers } = await openWizard(page)
  const connect = page.getByRole('button', { name: 'Підключити Prom' })
  await expect(connect).toBeDisabled()
  // The next Tab leads into it, not through the whole menu.
  await expect(page.getByRole('main')).toBeFocused()
  await page.getByLabel('Токен Prom').fill(` ${TOKEN.replace('5f8e', 'refused')} `)
  await connect.click()
  await expect(page.getByText('Prom не прийняв токен.')).toBeVisible()
  // A refused Prom token leaves no shop behind, unlike refused site keys, after which one shop
  // stays.
  expect(await shopsOf(page, headers)).toEqual([])

  // The spaces at both ends do not keep the token from being accepted.
  await page.getByLabel('Токен Prom').fill(` ${TOKEN} `)
  await connect.click()
  await expect(page.getByRole('button', { name: 'Підключено' })).toBeDisabled()
  // The button first says that the shop is connected; the next screen comes only when the page's
  // time moves on.
  await clock.pass(page, 1_000)
  await expect(page.getByRole('heading', { name: 'Тягнемо замовлення й товари…' })).toBeVisible()
  expect(await shopsOf(page, headers)).toMatchObject([{ name: 'Мій магазин на Prom', has_prom: true }])

  // One locator follows the same figure through its three states: still loading, partly there, and
  // the final count.
  const orders = page.getByRole('definition').first()
  await expect(orders).toContainText('тягнемо…')
  // The steps add up: 1 s after connecting, then 20, 60 and 5 more, 86 s in all before the full
  // count is expected.
  await clock.pass(page, 20_000)
  await expect(page.getByRole('heading', { name: 'Ось ваші замовлення' })).toBeVisible()
  await clock.pass(page, 60_000)
  await expect(orders).toContainText('уже є')
  await clock.pass(page, 5_000)
  await expect(orders).toContainText('300')
  await page.getByRole('button', { name: 'Відкрити замовлення' }).click()
  await expect(page).toHaveURL(/#orders\/all$/)
  // Counted from zero, so this is the eleventh row, and the table must hold at least that many.
  await expect(page.getByRole('table').getByRole('row').nth(10)).toBeVisible()
})

test('refused site keys keep the wizard, all that was typed, and the one shop', async ({ page }) => {
  const { headers } = await openWizard(page)
  await choose(page, 'Свій сайт')
  // Keyed by the label of the field, so the same pairs first fill the form and later show that it
  // kept them.
  const fields = { 'https://myshop.com.ua': 'https://kvity.com.ua', 'ck_… (перший ключ)': 'ck_refused1' }
  for (const [label, text] of Object.entries(fields)) await page.getByLabel(label).fill(text)
  await page.getByLabel('cs_… (другий ключ)').fill('cs_0123456789')
  await page.getByRole('button', { name: 'Підключити WooCommerce' }).click()
  await expect(page.getByText('Сайт не прийняв Consumer Key.')).toBeVisible()

  // The workspace learns of the new shop, and leaves the wizard alone.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  // Though the keys were refused, the shop is already stored. The second attempt has to fill this
  // one, not add another.
  await expect.poll(() => shopsOf(page, headers)).toHaveLength(1)
  for (const [label, text] of Object.entries(fields)) await expect(page.getByLabel(label)).toHaveValue(text)
  // Only the refused key is typed again; the address and the second key are sent as they were left
  // in the form.
  await page.getByLabel('ck_… (перший ключ)').fill('ck_0123456789')
  await page.getByRole('button', { name: 'Підключити WooCommerce' }).click()
  await expect(page.getByText('WooCommerce підключено')).toBeVisible()
  expect(await shopsOf(page, headers)).toMatchObject([{ name: 'kvity.com.ua', has_woocommerce: true }])
})

test('who gives a shop its keys in the settings comes back to work, not to the wizard', async ({ page }) => {
  const { headers } = await openWizard(page)
  await choose(page, 'Свій сайт')
  await page.getByLabel('https://myshop.com.ua').fill('https://kvity.com.ua')
  await page.getByLabel('ck_… (перший ключ)').fill('ck_refused1')
  await page.getByLabel('cs_… (другий ключ)').fill('cs_0123456789')
  await page.getByRole('button', { name: 'Підключити WooCommerce' }).click()
  await expect(page.getByText('Сайт не прийняв Consumer Key.')).toBeVisible()
  const menu = page.getByRole('navigation').first()
  await menu.getByRole('button', { name: 'Налаштування', exact: true }).click()
  // The refused attempt left a shop without working keys, and its id is needed to give it a key.
  const [{ id }] = await shopsOf(page, headers)
  // Sent straight to the service, so the open page has not seen the change when the menu leads
  // back to the orders.
  await page.request.patch(`/api/shops/${id}`, { headers, data: { prom_api_token: TOKEN } })
  await menu.getByRole('button', { name: 'Замовлення', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Замовлення', exact: true })).toBeVisible()
  // Checked after the orders heading has appeared; earlier, the count could be zero simply because
  // nothing was drawn.
  await expect(page.getByRole('heading', { name: /^Підключіть магазин/ })).toHaveCount(0)
})

test('after a refused key another way leads to the same shop, and from there to work', async ({ page }) => {
  const { headers } = await openWizard(page)
  await choose(page, 'Свій сайт')
  // This time the address carries the mark of refusal, while both keys have the accepted form.
  await page.getByLabel('https://myshop.com.ua').fill('https://refused.com.ua')
  await page.getByLabel('ck_… (перший ключ)').fill('ck_0123456789')
  await page.getByLabel('cs_… (другий ключ)').fill('cs_0123456789')
  await page.getByRole('button', { name: 'Підключити WooCommerce' }).click()
  // No message is awaited here, so the poll is what holds the test until the attempt has stored
  // its shop.
  await expect.poll(() => shopsOf(page, headers)).toHaveLength(1)
  await page.getByRole('button', { name: 'Kasta, Епіцентр, OLX' }).click()
  await choose(page, 'Інше')
  await page.getByRole('button', { name: 'Відкрити налаштування магазину' }).click()
  await expect(page.getByRole('heading', { name: 'Редагувати ФОП' })).toBeVisible()
  const [{ id }] = await shopsOf(page, headers)
  // A key under np_api_key alone is enough for the orders to open in place of the wizard.
  await page.request.patch(`/api/shops/${id}`, { headers, data: { np_api_key: TOKEN } })
  await page.getByRole('navigation').first().getByRole('button', { name: 'Замовлення', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Замовлення', exact: true })).toBeVisible()
})

test('a member to whom no shop is open has his pages, and hears whom to ask', async ({ page }) => {
  // The member may see shop 2 and no other, so deleting it below leaves him with an empty list
  // while his sections stay.
  const rights = { sections: ['orders', 'tasks'], actions: [], hidden_fields: [], bank: false, shops: [2] }
  const { headers } = await signInWith(page, rights)
  // The owner is signed in by a plain request, and the token goes into the header of the one call
  // that needs his rights.
  const owner = await (
    await page.request.post('/api/auth/login', { data: { email: 'owner@demo.test', password: 'kordyx-demo' } })
  ).json()
  await page.request.delete('/api/shops/2', { headers: { authorization: `Bearer ${owner.token}` } })
  expect(await shopsOf(page, headers)).toEqual([])
  await page.goto('/#tasks')
  await expect(page.getByRole('heading', { name: 'Задачі', exact: true })).toBeVisible()
  await expect(page.getByText(/Попросіть власника акаунта/)).toBeVisible()
})

test('on a phone a refusal is brought into view', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 700 })
  await openWizard(page)
  await page.getByLabel('Токен Prom').fill(TOKEN.replace('5f8e', 'refused'))
  // Enter sends the form from the field, so the test itself does not scroll down to the button.
  await page.getByLabel('Токен Prom').press('Enter')
  // The poll below counts a missing box as 700, the full height of the screen, so it keeps waiting
  // until the message exists. Without the bar 700 - 60 = 640 px are free, and the limit of 620
  // leaves 20 px for the text itself.
  const refusal = page.getByText('Prom не прийняв токен.')
  // The bar with the pages covers the last 60 px.
  await expect.poll(async () => (await refusal.boundingBox())?.y ?? 700).toBeLessThan(620)
})

test('who looks into the settings meanwhile finds the typed token again', async ({ page }) => {
  await openWizard(page)
  await page.getByLabel('Токен Prom').fill(TOKEN)
  const menu = page.getByRole('navigation').first()
  // The order matters: first away to the settings, then back to where the wizard stands.
  for (const name of ['Налаштування', 'Замовлення']) await menu.getByRole('button', { name, exact: true }).click()
  await expect(page.getByLabel('Токен Prom')).toHaveValue(TOKEN)
})

test('a lost answer makes no second shop, and who sells at Rozetka sees no empty pages of Prom', async ({ page }) => {
  const { headers } = await openWizard(page)
  await choose(page, 'Розетка')
  // Set up once the wizard is open and for a single use, so that requests made while opening it
  // cannot use it up.
  await loseAnswer(page, '**/api/shops', { times: 1 })
  await page.getByLabel('Токен Розетка').fill('rz_7c4a1e90b2d85f3660ae')
  // Two quick clicks, and then a third after the lost answer, must still end in the one shop
  // counted below.
  await page.getByRole('button', { name: 'Підключити Розетку' }).dblclick()
  await expect(page.getByText('Немає звʼязку — спробуйте ще раз')).toBeVisible()
  await page.getByRole('button', { name: 'Підключити Розетку' }).click()
  await expect(page.getByText('Розетка підключено')).toBeVisible()
  expect(await shopsOf(page, headers)).toHaveLength(1)
  await page.getByRole('button', { name: 'На Огляд' }).click()
  await expect(page).toHaveURL(/#overview\/rozetka$/)
  await page.getByRole('navigation').first().getByRole('button', { name: 'Аналітика товарів' }).click()
  await expect(page).toHaveURL(/#products\/rozetka$/)
})

test('what the seller has chosen or typed stays when the answers of the sign-up come late', async ({ page }) => {
  // The empty function only gives the variable a value; the promise runs its callback at once, so
  // the real one is in place before anything calls it.
  let answer = () => {}
  const isAsked = new Promise<void>((resolve) => {
    answer = resolve
  })
  // Set before signing in, so that the very first request for the state is held back until the
  // test lets it go.
  await page.route('**/api/onboarding/state', async (route) => {
    await isAsked
    await route.fulfill({ json: { answers: { has_shop: 'rozetka' } } })
  })
  await openWizard(page)
  await page.getByLabel('Токен Prom').fill('5f8e')
  // Nothing is awaited between this call and the next, so the wait for the response begins before
  // the released route can answer.
  answer()
  await page.waitForResponse('**/api/onboarding/state')
  // The late answer names another marketplace, yet the Prom field must stay with its four
  // characters.
  await expect(page.getByLabel('Токен Prom')).toHaveValue('5f8e')
})

test('without a marketplace the catalogue opens', async ({ page, secondPage }) => {
  const { headers } = await openWizard(page)
  // The assistant's answer counts as the seller's own.
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('kordyx:wizard-mkt', { detail: 'none' })))
  await page.getByRole('button', { name: 'Почати і додати товари' }).click()
  await expect(page).toHaveURL(/#catalog/)
  await expect(page.getByRole('heading', { name: /Підключіть магазин|Тягнемо/ })).toBeHidden()
  expect(await shopsOf(page, headers)).toMatchObject([{ name: 'Мій магазин' }])
  // The first steps ask for no marketplace either.
  const steps = async () => (await (await page.request.get('/api/onboarding/state', { headers })).json()).steps
  // Polled, because the step may be marked as done a little after the shop is created.
  await expect.poll(steps).toContainEqual(expect.objectContaining({ id: 'connect', done: true }))
  // His sales are in no marketplace's list, but in that of his own shop.
  await page.getByRole('navigation').first().getByRole('button', { name: 'Замовлення' }).click()
  await expect(page).toHaveURL(/#orders\/manual$/)
  // A second page with its own sign-in opens the plain address, so the choice of list cannot come
  // from where the first page has been.
  const office = await secondPage()
  await signIn(office, 'new')
  await office.goto('/#orders')
  await expect(office).toHaveURL(/#orders\/manual$/)
})

test('OLX asks for consent on its own page, and leads back', async ({ page }) => {
  const { headers } = await openWizard(page)
  await page.getByRole('button', { name: 'Kasta, Епіцентр, OLX' }).click()
  await choose(page, 'OLX')
  await page.getByRole('button', { name: 'Увійти в OLX' }).click()
  // This button is on the consent page; the same page object follows the browser there and back.
  await page.getByRole('button', { name: 'Дозволити' }).click()
  await expect(page.getByRole('heading', { name: 'Замовлення' })).toBeVisible()
  expect(await shopsOf(page, headers)).toMatchObject([{ name: 'Мій магазин на OLX', has_olx: true }])
})
