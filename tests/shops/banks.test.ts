import type { Page } from '@playwright/test'
import type { ShopRecord } from '../../src/core/shop'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, section } from '../orders/orderPage'
import { answer } from '../questions'
import { expect, signIn, test } from '../service'

const accounts = (page: Page) => page.getByRole('dialog', { name: 'Рахунки' })
const incomings = (page: Page) => page.getByRole('dialog', { name: /^Надходження/ })
const openAccounts = (page: Page) =>
  page
    .locator('main')
    .getByRole('button', { name: /^Рахунки/ })
    .click()

test('balances arrive, and a payment that does not fit is credited by hand', async ({ page, clock }) => {
  const { headers } = await signIn(page)
  // The buyer has paid in two parts.
  await page.route('**/mono/incoming?*', async (route) => {
    const answer = await route.fetch()
    if (!answer.ok()) return route.fulfill({ response: answer })
    const { incoming } = await answer.json()
    const part = incoming.find((one: { match?: { status: string } }) => one.match?.status === 'amount_mismatch')
    await route.fulfill({ response: answer, json: { incoming: [...incoming, { ...part, id: 'another' }] } })
  })
  await page.goto('/#orders/all')
  await openAccounts(page)
  await expect(accounts(page).getByText('завантаження…').first()).toBeVisible()
  await expect(accounts(page).getByText('ключ протух — онови в NovaPay')).toHaveAttribute('title', /refresh token/i)
  await clock.passInService(10_000)
  const second = accounts(page).getByRole('region', { name: 'ФОП Гнатюк А. М.' })
  await second.getByRole('button', { name: /Monobank.*надходження/ }).click()

  const misfit = incomings(page).getByRole('article').filter({ hasText: 'Сума не збігається' }).first()
  const number = /за №(\d+)/.exec((await misfit.textContent()) ?? '')?.[1] ?? ''
  await page.route('**/mark-paid', (route) => route.abort(), { times: 1 })
  const credit = misfit.getByRole('button', { name: /^Зарахувати/ })
  await credit.click()
  await expect(credit).toBeEnabled()
  await credit.click()
  await expect(incomings(page).getByText(`Зараховано до №${number}`)).toBeVisible()
  await expect(page).toHaveURL(/#orders\/all$/)
  const parts = incomings(page).getByRole('article').filter({ hasText: number })
  await expect(parts.getByRole('button', { name: /^Зарахувати/ })).toHaveCount(1)
  const order = await (await page.request.get(`/api/orders/${number}`, { headers })).json()
  expect(order.prepaid).toBeGreaterThan(0)
  const unseen = await (await page.request.get('/api/mono/pending-count', { headers })).json()
  expect(Object.keys(unseen.by_shop), 'nobody has looked at the other accounts').toEqual(['1'])

  // Closing leads back to the accounts; going to the order leaves nothing in its way.
  await page.keyboard.press('Escape')
  await expect(incomings(page)).toBeHidden()
  await second.getByRole('button', { name: /Monobank/ }).click()
  await expect(incomings(page).getByText(`Зараховано до №${number}`)).toBeVisible()
  await parts.getByText('Перейти до замовлення').first().click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL(/#orders\/prom$/)
  await expect(page.getByRole('table').getByText(number)).toBeVisible()
})

test('a payment that names none of the orders is credited to the one that is chosen', async ({ page, clock }) => {
  const me = await signIn(page)
  const customer = { first_name: 'Олена', last_name: 'Перебийніс', phone: '+380671112233' }
  const data = { shop_id: 2, items: [{ sku: 'TK-450', qty: 10, price: 190 }], customer }
  const { id } = await (await page.request.post('/api/manual/orders', { ...me, data })).json()
  await page.goto('/#orders/all')
  await openAccounts(page)
  await clock.passInService(10_000)
  const second = accounts(page).getByRole('region', { name: 'ФОП Гнатюк А. М.' })
  await second.getByRole('button', { name: /Monobank.*надходження/ }).click()
  const payment = incomings(page).getByRole('article').filter({ hasText: 'Савчук Ірина' })
  await payment.getByRole('button', { name: 'Зарахувати за замовлення…' }).click()
  await payment.getByRole('searchbox').fill('Перебийніс Олена')
  const detail = 'Посилка вже в дорозі: оплату візьме перевізник'
  await page.route('**/mark-paid', (route) => route.fulfill({ status: 409, json: { detail } }), { times: 1 })
  const found = payment.getByRole('button', { name: /Олена Перебийніс · 1 900 ₴ · ФОП Гнатюк/ })
  await found.click()
  await expect(page.getByRole('dialog', { name: /^Зарахувати 1 320 ₴ за замовлення №/ })).toBeVisible()
  await answer(page, 'Зарахувати')
  await expect(payment).toContainText(detail)
  await found.click()
  await answer(page, 'Зарахувати')
  await expect(payment).toContainText(`Зараховано до №${id}`)
  expect((await (await page.request.get(`/api/orders/${id}`, me)).json()).prepaid).toBe(1320)
})

test('a firm that names an old invoice and pays two new ones has both credited', async ({ page, clock }) => {
  const me = await signIn(page)
  const sell = async (qty: number, last_name: string) => {
    const customer = { first_name: 'Олег', last_name, phone: '+380671112244' }
    const data = { shop_id: 1, items: [{ sku: 'TK-450', qty, price: 500 }], customer }
    return (await (await page.request.post('/api/manual/orders', { ...me, data })).json()).id as number
  }
  const [old, first, second] = [await sell(1, 'Старий'), await sell(2, 'Перший'), await sell(3, 'Другий')]
  const pay = (amount: number, purpose: string) =>
    page.request.post('/outside/transfer', { data: { bank: '1:mono', amount: String(amount), purpose } })
  await pay(500, `Оплата за рахунком №${old}`)
  const purpose = `Канцтовари, рахунок №${old}`
  await pay(2500, purpose)
  const openStatement = async () => {
    await clock.passInService(61_000)
    await page.goto('about:blank')
    await page.goto('/#orders/all')
    await page.getByRole('button', { name: 'Звірка Mono' }).click()
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /^ФОП Ковальчук О. В./ })
      .click()
  }
  const payment = incomings(page).getByRole('article').filter({ hasText: purpose })
  const credit = async (buyer: string, sum: string) => {
    await payment.getByRole('button', { name: 'За інше замовлення…' }).click()
    await payment.getByRole('searchbox').fill(buyer)
    await payment.getByRole('button', { name: new RegExp(buyer) }).click()
    await expect(page.getByRole('dialog', { name: `Зарахувати ${sum} за замовлення` })).toBeVisible()
    await answer(page, 'Зарахувати')
  }
  await openStatement()
  await credit('Перший', '2 500 ₴')
  await expect(payment).toContainText(`Зараховано до №${first}`)
  await page.goto('about:blank')
  await openOrder(page, { order_id: String(first) })
  await expect(section(page, 'Оплата')).toContainText('Переплата1 500 грн')
  await openStatement()
  await credit('Другий', '1 500 ₴')
  await expect(payment).toHaveText([/^\+1.000.*оплачено/, new RegExp(`^\\+1.500.*Зараховано до №${second}`)])
  for (const id of [first, second])
    expect((await (await page.request.get(`/api/orders/${id}`, me)).json()).payment_status).toBe('paid')
})

test('what is too much for an order is told as the buyer’s as soon as it is credited', async ({ page }) => {
  const me = await signIn(page)
  const isOwed = (row: OrderRecord) => row.shop_id === 1 && !row.ttn && !row.is_canceled && !row.payment_status
  const { order_id } = await findOrder(page, me, 'marketplace=manual', isOwed)
  const purpose = `Оплата за замовлення №${order_id}`
  await page.request.post('/outside/transfer', { data: { bank: '1:mono', amount: '100000', purpose } })
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'Звірка Mono' }).click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^ФОП Ковальчук О. В./ })
    .click()
  const payment = incomings(page).getByRole('article').filter({ hasText: purpose })
  const owed = /— ([\d\s]+)₴/.exec(await payment.innerText())?.[1] ?? ''
  await payment.getByRole('button', { name: /^Зарахувати/ }).click()
  await expect(payment).toContainText(`Зараховано до №${order_id}`)
  const surplus = 100_000 - Number(owed.replace(/\s/g, ''))
  await expect(payment).toContainText(`${surplus.toLocaleString('uk-UA')} ₴ — понад суму`)
  await expect(payment.getByRole('button', { name: 'За інше замовлення…' })).toBeVisible()
})

test('a bank that may not be asked again yet says so, and can be asked a minute later', async ({ page, clock }) => {
  const { headers } = await signIn(page)
  await page.request.get('/api/shops/1/mono/incoming?days=7', { headers })
  await page.request.get('/api/mono/balances', { headers })
  await clock.passInService(10_000)
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'Звірка Mono' }).click()
  const shop = page.getByRole('dialog').getByRole('button', { name: /^ФОП Ковальчук О. В./ })
  const sum = await shop.locator('.bank-sum').innerText()
  const figureOf = (text: string) => Number(text.replace('−', '-').replace(/[^\d-]/g, ''))
  const rows = (await page.getByRole('dialog').locator('.bank-sum').allInnerTexts()).map(figureOf)
  const total = figureOf(await page.getByText(/^Разом: /).innerText())
  expect(Math.abs(total - rows.reduce((all, one) => all + one)), 'what is listed, but for kopecks').toBeLessThan(3)
  await shop.click()
  await expect(incomings(page), 'it is not the sum of its other bank').toContainText(`Баланс: ${sum}`)
  await expect(incomings(page).getByRole('alert')).toContainText('Ліміт Monobank — зачекай хвилину й онови')
  const unseen = async () =>
    (await (await page.request.get('/api/mono/pending-count', { headers })).json()).by_shop[1] ?? 0
  expect(await unseen(), 'nobody has seen them yet').toBeGreaterThan(0)
  await clock.passInService(61_000)
  await incomings(page).getByRole('button', { name: 'Спробувати ще раз' }).click()
  await expect(incomings(page).getByText(/є в кількох ФОПів/)).toBeVisible()
  await expect.poll(unseen).toBe(0)
})

test('whoever has one account is not asked which one', async ({ page }) => {
  const { headers } = await signIn(page)
  const { shops } = await (await page.request.get('/api/shops', { headers })).json()
  const others = (shops as ShopRecord[]).filter(({ id, has_mono }) => has_mono && id !== 1)
  for (const { id } of others) await page.request.delete(`/api/shops/${id}/mono`, { headers })
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'Звірка Mono' }).click()
  await expect(incomings(page).getByRole('article').first()).toBeVisible()
})

test('a member who may not see the bank gets neither the button nor the sums', async ({ page }) => {
  const { headers } = await signIn(page, 'packer')
  await page.goto('/#orders/all')
  await expect(page.getByRole('table').getByRole('row').nth(3)).toBeVisible()
  await expect(page.locator('main').getByRole('button', { name: /Рахунки|Звірка Mono/ })).toBeHidden()
  expect((await page.request.get('/api/mono/balances', { headers })).status()).toBe(403)
})
