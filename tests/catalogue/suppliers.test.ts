import { answer } from '../questions'
import { expect, signIn, test } from '../service'

test('a feed is added, an offer linked and followed, and three are published to Prom', async ({ page, clock }) => {
  const me = await signIn(page, 'demo')
  const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click()
  const row = (sku: string) => page.getByRole('row').filter({ hasText: sku })
  const stockRow = async () => (await (await page.request.get('/api/master-stock?search=PLD-150', me)).json()).items[0]
  await page.clock.install()
  await page.goto('/#suppliers')
  await press('Додати прайс')
  await page.getByLabel('Посилання на прайс').fill('https://nowhere.example.org/price.xml')
  await press('Перевірити')
  await expect(page.getByRole('alert')).toContainText('не відповідає')
  await page.getByLabel('Посилання на прайс').fill('https://opt.example.com/price.xml')
  await press('Перевірити')
  await page.getByLabel('Націнка, %').click()
  await page.keyboard.type('14')
  await expect(page.getByText(/у вас 1\s140\s₴/)).toBeVisible()
  await press('Додати')
  await expect(page.getByText('Завантажуємо прайс…')).toBeVisible()
  await clock.pass(page, 5_000)

  await row('OPT-1002').getByRole('button', { name: 'Звʼязати' }).click()
  await expect(page.getByLabel('Ваш артикул')).toHaveValue('OPT-1002')
  // The seller's own pieces stay his.
  await page.request.post('/api/master-stock/set', { ...me, data: { sku: 'PLD-150', qty: 9, force: true } })
  const asked = page.waitForEvent('dialog').then((question) => question.accept().then(() => question.message()))
  await page.keyboard.type('pld-150\n')
  await answer(page, 'Ні, лежать у мене')
  expect(await asked).toMatch(/^PLD-150: .*ціна [^,]+, стане 119/)
  await expect(row('OPT-1002')).toContainText('PLD-150')
  expect(await stockRow()).toMatchObject({ qty: 9 + 16, own_qty: 9 })
  await press('Оновити зараз')
  await expect(page.getByText('Оновлюється…')).toBeVisible()
  await clock.pass(page, 5_000)
  await expect(row('OPT-1002')).toContainText('21 → 21')
  expect((await stockRow()).qty).toBe(9 + 21)
  await clock.pass(page, 300_000)
  await expect(page.getByText(/^Оновлено [56] хв тому/), 'nothing else on the page has changed').toBeVisible()

  // A colleague may have set another one since the list was read.
  const prices: string[] = []
  page.on('request', (request) => request.url().endsWith('/own-price') && prices.push(request.url()))
  await row('OPT-1002').locator('.offer-price').click()
  await row('OPT-1002').getByRole('button', { name: 'Зберегти' }).click()
  await expect(row('OPT-1002').locator('.offer-price')).toBeVisible()

  for (const sku of ['OPT-1001', 'OPT-1004', 'OPT-1005']) await row(sku).getByLabel('Обрати товар').click()
  await press('Опублікувати на Prom / Rozetka / Епіцентр')
  await press('Опублікувати на Prom')
  await expect(page.getByText('Prom: публікується')).toHaveCount(3)
  await clock.pass(page, 10_000)
  await expect(page.getByText('На Prom', { exact: true })).toHaveCount(3)
  expect(prices).toEqual([])

  // The question comes under the finger, with what deletes the price list and empties the stock.
  await page.setViewportSize({ width: 390, height: 700 })
  await press('Налаштування')
  await page.getByRole('button', { name: 'Видалити прайс' }).dblclick()
  await expect(page.getByText('Видалити прайс?')).toBeVisible()
  await press('Видалити, залишок лишити')
  await expect(page.getByText('Прайс видалено')).toBeVisible()
  expect((await stockRow()).qty).toBe(9 + 21)
  // No list counts them any more: whatever he types is all there is.
  await page.request.post('/api/master-stock/set', { ...me, data: { sku: 'PLD-150', qty: 4 } })
  expect((await stockRow()).qty).toBe(4)
})

test('where a list takes the place of own pieces, the question before tying all matches names those of every page', async ({
  page,
}) => {
  await signIn(page)
  await page.route('**/api/suppliers/feeds', async (route) => {
    const { feeds } = await (await route.fetch()).json()
    await route.fulfill({ json: { feeds: feeds.map((feed: object) => ({ ...feed, keeps_own_qty: undefined })) } })
  })
  await page.route('**/items?*filter=suggested*', (route) =>
    route.continue({ url: route.request().url().replace('per_page=200', 'per_page=2') }),
  )
  await page.goto('/#suppliers')
  const asked = page.waitForEvent('dialog').then((question) => question.dismiss().then(() => question.message()))
  await page.getByRole('button', { name: /^Звʼязати збіги/ }).click()
  expect((await asked).match(/: у вас \d+ шт, стане \d+/g)?.length).toBeGreaterThan(2)
})

test('who unties goods reads which price they keep', async ({ page }) => {
  await signIn(page)
  await page.goto('/#suppliers')
  await page.getByRole('button', { name: 'Відвʼязати' }).first().click()
  await expect(page.getByText(/^Ціна лишиться \d+/)).toBeVisible()
  await page.getByRole('button', { name: 'Лишити як є' }).click()
  await expect(page.getByText(/^Відвʼязано\. Ціна лишиться \d+/)).toBeVisible()
})

test('the next page of offers begins below the bar of a phone, not under it', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page)
  await page.goto('/#suppliers')
  await page.getByRole('button', { name: 'Далі →' }).click()
  await expect(page.getByText(/^2 \/ \d+ · /)).toBeVisible()
  const [first, bar] = [page.getByLabel('Обрати товар').first(), page.getByRole('banner').first()]
  const room = async () => ((await first.boundingBox())?.y ?? 0) - ((await bar.boundingBox())?.height ?? 0)
  await expect.poll(room).toBeGreaterThan(0)
  await expect(first).toBeInViewport()
})

test('offers of the last filter cannot be ticked for publishing as those of the next one', async ({ page }) => {
  await signIn(page)
  await page.goto('/#suppliers')
  const all = page.getByRole('checkbox', { name: 'Обрати всі на сторінці' })
  await expect(all).toBeEnabled()
  let answer = () => {}
  const isAwaited = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/suppliers/feeds/*/items?*', (route) => isAwaited.then(() => route.continue()))
  await page.getByRole('button', { name: 'Є збіг', exact: true }).click()
  await expect(all).toBeDisabled()
  answer()
})

test('another price list at the head of the others leaves the offers on view, and what is ticked there', async ({
  page,
}) => {
  await signIn(page)
  await page.goto('/#suppliers')
  const offer = page.getByLabel('Обрати товар').first()
  await offer.click()
  await page.route('**/api/suppliers/feeds', async (route) => {
    const { feeds } = await (await route.fetch()).json()
    await route.fulfill({ json: { feeds: [{ ...feeds[0], id: 99, name: 'Новий прайс' }, ...feeds] } })
  })
  await page.getByRole('button', { name: 'Оновити зараз' }).first().click()
  await expect(page.getByText('Новий прайс')).toBeVisible()
  await expect(offer).toBeChecked()
})
