import type { Page } from '@playwright/test'
import { ROLE_PRESETS } from '../../src/core/roles'
import { signInWith } from '../members'
import { findOrder, openOrder } from '../orders/orderPage'
import { expect, holdAnswers, signIn, test } from '../service'

const panelOf = (page: Page) => page.getByRole('dialog', { name: 'Помічник Блимаш' })
const press = (page: Page, name: string | RegExp) => panelOf(page).getByRole('button', { name }).first().click()

async function openPanel(page: Page) {
  await signIn(page)
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'AI-асистент' }).click()
  await expect(panelOf(page).getByText('Зараз важливо')).toBeVisible()
}

test('an alert leads to as many orders as it said, and the mascot points at them', async ({ page }) => {
  await openPanel(page)
  const alert = panelOf(page).getByRole('article', { name: /без ТТН/ })
  const button = alert.getByRole('button').first()
  const [said] = /\d+/.exec(await button.innerText()) ?? /\d+/.exec(await alert.innerText()) ?? []
  const list = page.waitForResponse(/orders\/list.*attention=no_ttn/)
  await button.click()
  expect(String((await (await list).json()).total)).toBe(said)
  await expect(page.locator('[data-gb="kpi-no_ttn"][data-gb-spot]')).toBeVisible()
  await page.getByRole('button', { name: 'Зрозумів' }).click()
  await expect(page.locator('[data-gb-spot]')).toHaveCount(0)
})

test('the mascot and the support button leave the last column of a long page free', async ({ page }) => {
  await signIn(page)
  await page.goto('/#calls')
  await expect(page.getByRole('button', { name: 'Відкрити підтримку' })).toBeAttached()
  await expect(page.getByRole('button', { name: 'Відкрити помічника' })).toBeAttached()
  const covered = () =>
    page.evaluate(
      () =>
        [...document.querySelectorAll('.call-actions > :last-child')].filter((button) => {
          const { left, right, top, bottom } = button.getBoundingClientRect()
          const found = top > 0 && document.elementFromPoint(right - 4, (top + bottom) / 2)
          return bottom < innerHeight && left > 0 && found && !button.contains(found)
        }).length,
    )
  await expect.poll(covered).toBe(0)
  await page.mouse.wheel(0, 600)
  await expect.poll(covered).toBe(0)
})

test('a late suggestion keeps the typed reply, which is sent once', async ({ page }) => {
  await openPanel(page)
  let release = () => {}
  const typed = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route('**/ai-suggest', (route) => typed.then(() => route.continue()))
  const replies: unknown[] = []
  page.on('request', (request) => request.url().endsWith('/reply') && replies.push(request.postDataJSON()))
  await press(page, 'Відповісти тут')
  await page.getByLabel('Ваша відповідь').fill('Відправимо сьогодні')
  release()
  await panelOf(page).getByRole('button', { name: 'Надіслати' }).dblclick()
  await expect(panelOf(page)).toContainText('Чат позначено прочитаним')
  expect(replies).toEqual([{ text: 'Відправимо сьогодні' }])
  await press(page, 'Готово')
  await expect(panelOf(page).getByRole('heading', { name: /чека\S+ відповіді/ })).toBeVisible()
})

test('another suggestion takes the place of one that was not sent', async ({ page }) => {
  await openPanel(page)
  const suggestions = ['Перша', 'Друга']
  await page.route('**/ai-suggest', (route) => route.fulfill({ json: { suggestion: suggestions.shift() } }))
  await page.route('**/reply', (route) => route.fulfill({ status: 502, json: { detail: 'Канал не відповів' } }))
  await press(page, 'Відповісти тут')
  await expect(page.getByLabel('Ваша відповідь')).toHaveValue('Перша')
  await press(page, 'Надіслати')
  await expect(panelOf(page)).toContainText('Канал не відповів')
  await press(page, 'Інший варіант')
  await expect(page.getByLabel('Ваша відповідь')).toHaveValue('Друга')
})

test('figures are answered, an unknown code does nothing, a price list goes to the import', async ({ page }) => {
  await openPanel(page)
  await press(page, 'Виручка за тиждень')
  await expect(panelOf(page)).toContainText(/Виручка: \d/)
  await page.route('**/onboarding/ask', (route) =>
    route.fulfill({ json: { text: 'Ось', actions: [{ label: 'Кудись', go: 'page:nowhere' }] } }),
  )
  await page.getByPlaceholder('Запитати Блимаша…').fill('Куди?')
  await page.keyboard.press('Enter')
  await press(page, 'Кудись')
  await panelOf(page)
    .locator('[type=file]')
    .setInputFiles({
      name: 'прайс.csv',
      mimeType: 'text/csv',
      buffer: Buffer.from('Артикул;Назва;Ціна\nN-1;Кружка;120'),
    })
  await press(page, 'Імпортувати товари')
  await expect(page).toHaveURL(/#stock/)
  await expect(page.getByRole('dialog').getByText('Кружка').first()).toBeVisible()
})

test('a tip that has been followed is gone when the panel opens again', async ({ page }) => {
  const tip = { id: 'no_cost', title: 'Є товари без собівартості', text: '', label: 'До складу', go: 'page:stock' }
  let items = [tip]
  await page.route('**/onboarding/tips', (route) => route.fulfill({ json: { items } }))
  await openPanel(page)
  await press(page, 'До складу')
  items = []
  await page.getByRole('button', { name: 'AI-асистент' }).click()
  await expect(panelOf(page).getByText('Зараз важливо')).toBeVisible()
  await expect(panelOf(page).getByText(tip.title)).toHaveCount(0)
})

test('an alert that was marked stays away, however late its mark arrives', async ({ page }) => {
  await openPanel(page)
  const alerts = panelOf(page).getByRole('article', { name: /без ТТН|відмов/ })
  await expect(alerts).toHaveCount(2)
  const arrive = await holdAnswers(page, '**/alerts/checked')
  for (const left of [1, 0]) {
    await alerts.first().getByRole('button', { name: '✓ Перевірено' }).click()
    await expect(alerts).toHaveCount(left)
  }
  const reread = () => page.waitForResponse('**/onboarding/alerts')
  await press(page, 'Згорнути')
  const early = reread()
  await page.getByRole('button', { name: 'AI-асистент' }).click()
  expect((await (await early).json()).items).toContainEqual(expect.objectContaining({ id: 'no_ttn' }))
  await expect(panelOf(page).getByText('Зараз важливо')).toBeVisible()
  await expect(alerts).toHaveCount(0)
  const late = reread()
  arrive()
  await late
  await expect(alerts).toHaveCount(0)
})

test('in quiet mode a message of the operator waits in the chat', async ({ page }) => {
  const { headers } = await signIn(page)
  await page.request.post('/api/onboarding/state', { headers, data: { hidden: true } })
  const message = { id: 1, kind: 'admin_bubble', text: 'Ваш тариф продовжено' }
  await page.route('**/onboarding/followups', (route) => route.fulfill({ json: { items: [message] } }))
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'AI-асистент' }).click()
  await expect(panelOf(page)).toContainText('Ваш тариф продовжено')
})

test('the tour leads through its pages, beside their menu items', async ({ page }) => {
  await openPanel(page)
  await press(page, 'Провести екскурсію')
  await press(page, 'Далі')
  await expect(page).toHaveURL(/#finance/)
  const middle = async (selector: string) => {
    const box = await page.locator(selector).boundingBox()
    return box ? box.y + box.height / 2 : Number.NaN
  }
  await expect
    .poll(async () => Math.abs((await middle('.gb-perch')) - (await middle('[data-nav="finance"]'))))
    .toBeLessThan(10)
  for (let stop = 2; stop < 11; stop++) await press(page, 'Далі')
  await press(page, 'До роботи')
  await expect(panelOf(page)).toContainText('Олена, я Блимаш — ось що я вмію')
})

test('on a phone too the tour begins at its first page, and Back returns from there', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await signIn(page)
  await page.goto('/#tasks')
  await page.getByRole('button', { name: 'Відкрити помічника' }).click()
  await press(page, 'Провести екскурсію')
  await expect(page).toHaveURL(/#overview/)
  await press(page, 'Завершити екскурсію')
  await page.goBack()
  await expect(panelOf(page)).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL(/#tasks/)
})

test('a member is asked to nothing, and led nowhere, that is closed to him', async ({ page }) => {
  const rights = ROLE_PRESETS.find(({ key }) => key === 'manager')?.rights
  if (!rights) throw new Error('There is no such role')
  await signInWith(page, rights)
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'AI-асистент' }).click()
  const chips = panelOf(page).locator('.gb-chip')
  await expect(chips.filter({ hasText: 'Перевір мій магазин' })).toBeVisible()
  await expect(chips.filter({ hasText: /Що докупити|Виручка|Найприбутковіший/ })).toHaveCount(0)
  await press(page, /екскурсі/i)
  await expect(panelOf(page)).toContainText('Екскурсія · 1 з 3')
  for (const place of ['orders', 'chats']) {
    await expect(page).toHaveURL(new RegExp(`#${place}`))
    await press(page, 'Далі')
  }
  await expect(panelOf(page)).toContainText('Бізнес працює без вас')
})

test('whoever tries something during the tour comes back from the ads hub to where he was', async ({ page }) => {
  await openPanel(page)
  await press(page, 'Провести екскурсію')
  await expect(page).toHaveURL(/#overview/)
  await press(page, 'Спробувати тут')
  await page.evaluate(() => location.assign('#tasks'))
  await expect(page.getByRole('heading', { name: 'Задачі' })).toBeVisible()
  await page.evaluate(() => location.assign('#adshub'))
  await page.getByTitle('Назад у CRM').click()
  await expect(page.getByRole('button', { name: 'Відкрити помічника' })).toBeAttached()
  await expect(page).toHaveURL(/#tasks/)
})

test.describe('left to itself', () => {
  test.use({ isAssistantCalm: false })

  test('a step opens the panel once per tab; a call is booked, a step skipped', async ({ page }) => {
    const { headers } = await signIn(page, 'new')
    await page.request.post('/api/onboarding/state', { headers, data: { answer: { has_shop: 'none' } } })
    await page.request.post('/api/shops', { headers, data: { name: 'ФОП Бондар' } })
    await page.goto('/#overview')
    await expect(panelOf(page)).toContainText('ФОП створено!')
    await press(page, 'Зробіть за мене')
    await panelOf(page).getByText('За 30 хв').click()
    await press(page, 'Подзвоніть мені')
    await press(page, 'Добре')
    await expect(panelOf(page)).toContainText('Дзвінок: сьогодні')

    await page.reload()
    const checklist = page.getByRole('region', { name: 'Початок роботи' })
    await checklist
      .getByRole('listitem')
      .filter({ hasText: 'Оплати' })
      .getByRole('button', { name: 'Пропустити' })
      .click()
    await expect(checklist).toContainText('2/5')
    await expect(page.getByRole('button', { name: 'Відкрити помічника' })).toBeAttached()
  })

  test('a step that begins while a ФОП is being edited opens the panel afterwards', async ({ page }) => {
    const { headers } = await signIn(page, 'new')
    await page.request.post('/api/onboarding/state', { headers, data: { answer: { has_shop: 'none' } } })
    await page.request.post('/api/shops', { headers, data: { name: 'ФОП Бондар' } })
    let begin = () => {}
    const isOpen = new Promise<void>((resolve) => (begin = resolve))
    await page.route('**/onboarding/state', async (route) => {
      await isOpen
      await route.continue()
    })
    // Not among the orders: there the page itself says what comes next.
    await page.goto('/#overview')
    const shops = page.getByRole('dialog', { name: 'Магазини' })
    await expect(async () => {
      await page.evaluate(() => window.dispatchEvent(new CustomEvent('kordyx:open-shops')))
      await expect(shops).toBeVisible({ timeout: 3_000 })
    }).toPass()
    const state = page.waitForResponse('**/onboarding/state')
    begin()
    await state
    await expect(page.locator('.gb-dock')).toBeAttached()
    await expect(panelOf(page)).toHaveCount(0)
    await expect(shops).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(panelOf(page)).toContainText('ФОП створено!')
  })

  test('a new seller is led from the marketplace’s name to the first orders', async ({ page, clock }) => {
    await page.clock.install()
    await signIn(page, 'new')
    await page.goto('/#orders')
    await expect(page.getByRole('heading', { name: /^Підключіть магазин/ })).toBeVisible()
    await page.getByRole('button', { name: 'Відкрити помічника' }).dispatchEvent('click')
    await press(page, /^Prom$/)
    await expect(panelOf(page)).toContainText('Потрібен ключ доступу Prom')
    await page.getByLabel('Токен Prom').fill('5f8e2c9b7a1d4036be5c71f9a8d2e604')
    await page.getByRole('main').getByRole('button', { name: 'Підключити Prom' }).click()
    await expect(page.getByRole('heading', { name: 'Тягнемо замовлення й товари…' })).toBeVisible()
    await clock.passInService(90_000)
    await page.goto('/#overview')
    await page.reload()
    await expect(panelOf(page)).toContainText('Є контакт!')
    await press(page, 'Далі')
    for (const name of ['Не продаю на Розетці', 'Не відправляю НП']) await press(page, name)
    for (const title of ['Оплата на ваш ФОП', 'Хай працює саме']) {
      await expect(panelOf(page)).toContainText(title)
      await press(page, 'Пізніше')
    }
    await expect(panelOf(page)).toContainText('Магазин налаштовано')
    await expect(page.getByRole('region', { name: 'Початок роботи' })).toHaveCount(0)
  })

  test('news that came where the mascot is silent is told on the next page, unless it is settled by then', async ({
    page,
  }) => {
    const settled = { id: 'chats', title: 'Покупець чекає', text: 'Олена', label: 'Чати', go: 'chats', new: 1 }
    const news = { id: 'stock_out', title: 'Товар закінчився', text: 'Павербанк', label: 'Склад', go: 'stock', new: 1 }
    let items = [settled, news]
    await page.route('**/onboarding/alerts', (route) => route.fulfill({ json: { items } }))
    await signIn(page)
    const alerts = page.waitForResponse('**/onboarding/alerts')
    await page.goto('/#overview')
    await alerts
    const bubble = page.getByRole('complementary', { name: 'Блимаш каже' })
    await expect(bubble).toBeHidden()
    items = [news]
    await page.evaluate(() => location.assign('#orders/all'))
    await expect(bubble).toContainText('Товар закінчився')
  })

  test('news that comes while an order’s card hides the mascot is told once the card is closed', async ({ page }) => {
    const me = await signIn(page)
    const order = await findOrder(page, me, 'marketplace=prom', () => true)
    const news = { id: 'stock_out', title: 'Товар закінчився', text: 'Павербанк', label: 'Склад', go: 'stock', new: 1 }
    let tell = () => {}
    const isOpen = new Promise<void>((resolve) => (tell = resolve))
    await page.route('**/onboarding/alerts', async (route) => {
      await isOpen
      await route.fulfill({ json: { items: [news] } })
    })
    await openOrder(page, order)
    const told = page.waitForResponse('**/onboarding/alerts')
    tell()
    await told
    const bubble = page.getByRole('complementary', { name: 'Блимаш каже' })
    await expect(bubble).toHaveCount(0)
    await page.keyboard.press('Escape')
    await expect(bubble).toContainText('Товар закінчився')
  })

  test('the bubble makes room for the focus that rests beneath it', async ({ page }) => {
    const news = { id: 'stock_out', title: 'Товар закінчився', text: 'Павербанк', label: 'Склад', go: 'stock', new: 1 }
    await page.route('**/onboarding/alerts', (route) => route.fulfill({ json: { items: [news] } }))
    await page.setViewportSize({ width: 960, height: 470 })
    await page.clock.install()
    await signIn(page)
    await page.goto('/#orders/all')
    const bubble = page.getByRole('complementary', { name: 'Блимаш каже' })
    await expect(bubble).toBeVisible()
    await page.clock.fastForward(5_000)
    await page.getByRole('button', { name: /^КЛІЄНТ НЕ ОПЛАТИВ/i }).focus()
    await page.clock.fastForward(1_000)
    await expect(bubble).toBeVisible()
    await page.getByRole('searchbox', { name: 'Пошук замовлень' }).focus()
    await page.clock.fastForward(1_000)
    await expect(bubble).toBeHidden()
  })

  test('what was read in the panel is no news any more', async ({ page }) => {
    const seen = page.waitForRequest('**/onboarding/alerts/seen')
    const news = { id: 'stock_out', title: 'Товар закінчився', text: 'Павербанк', label: 'Склад', go: 'stock', new: 1 }
    await page.route('**/onboarding/alerts', (route) => route.fulfill({ json: { items: [news] } }))
    await signIn(page)
    await page.goto('/#overview')
    await page.getByRole('button', { name: 'AI-асистент' }).click()
    await expect(panelOf(page)).toContainText('Товар закінчився')
    await seen
  })

  test('the mascot speaks up after a while, of what is still so by then', async ({ page }) => {
    const alert = (title: string) => ({ id: title, title, text: '', label: 'Показати', go: 'orders:waiting', new: 0 })
    let items = [alert('Покупець чекає'), alert('Замовлення без ТТН')]
    await page.route('**/onboarding/alerts', (route) => route.fulfill({ json: { items } }))
    await page.clock.install()
    await signIn(page)
    const alerts = page.waitForResponse('**/onboarding/alerts')
    await page.goto('/#orders/all')
    await alerts
    items = items.slice(1)
    await page.clock.fastForward(61_000)
    const bubble = page.getByRole('complementary', { name: 'Блимаш каже' })
    await expect(bubble).toContainText('Замовлення без ТТН')
    await bubble.getByRole('button', { name: 'Згодом' }).click()
    await page.clock.fastForward(61_000)
    await expect(bubble).toBeHidden()
  })
})
