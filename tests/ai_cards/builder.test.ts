import type { Page } from '@playwright/test'
import { signInWith } from '../members'
import { expect, signIn, test } from '../service'
import { isTabHeld } from '../typedText'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const openTab = (page: Page, name: RegExp) => page.getByText(name).last().click()
const photos = (page: Page) => page.getByRole('list', { name: 'Фото картки' }).getByRole('listitem')

async function loadLink(page: Page, word: string) {
  const [field, link] = [page.getByLabel('URL товару'), `https://shop.example/item/${word}`]
  await field.click()
  await page.keyboard.insertText(link)
  // It takes the place of the last one.
  await expect(field).toHaveValue(link)
  await button(page, 'Завантажити товар').click()
}
async function holdText(page: Page) {
  let release = () => {}
  const released = new Promise<void>((done) => {
    release = done
  })
  await page.route('**/api/listing/generate', (route) => released.then(() => route.continue()))
  await button(page, 'Написати опис').click()
  return release
}

test('a text written off the page, its photos and a reload all end in one draft', async ({ page }) => {
  test.slow()
  await signIn(page, 'later')
  await page.goto('/#ailisting')
  await loadLink(page, 'hoodie')
  const release = await holdText(page)
  await page.goto('/#tasks')
  await expect(page.getByLabel('URL товару')).toHaveCount(0)
  const saved = page.waitForResponse(
    (answer) => answer.url().endsWith('/drafts') && answer.request().method() === 'POST',
  )
  release()
  await saved
  await page.goto('/#ailisting')

  await page.getByLabel('Назва характеристики').last().clear()
  await page.keyboard.type('Колір корпусу')
  await page.keyboard.press('Tab')
  await expect(page.getByLabel('Колір', { exact: true })).toHaveValue('Синій')
  await expect(page.getByLabel('Колір корпусу')).toBeFocused()
  await button(page, 'Додати').click()
  await page.getByLabel('Назва характеристики').last().click()
  await page.keyboard.type('Вага')
  await page.keyboard.press('Tab')
  await expect(page.getByLabel('Вага', { exact: true })).toBeFocused()

  await page.locator('input[type=file]').setInputFiles('public/ai-card-examples/n-clothes-main.jpg')
  await expect(photos(page)).toHaveCount(1)
  await page.getByLabel('Якість').selectOption('1K')
  await button(page, 'Зробити 6 фото').click()
  // By key: each new photo moves the others under a mouse.
  await photos(page).filter({ hasText: 'оригінал' }).getByRole('button', { name: 'Збільшити' }).press('Enter')
  const viewer = page.getByRole('dialog', { name: 'Фото' })
  await expect(viewer).toContainText('/ 7', { timeout: 30_000 })
  await expect(viewer, 'the new ones come before it, and not in its place').toContainText('оригінал з джерела')
  await viewer.getByRole('button', { name: 'Закрити' }).click()
  await expect(button(page, 'Позначте фото')).toBeVisible({ timeout: 30_000 })
  await button(page, 'зробити таблицю').click()
  await page.getByLabel('Ваші розміри').fill('Розмір; Груди\nS; 84')
  await button(page, 'Зробити таблицю').click()
  await expect(page.getByText('8 фото ·')).toBeVisible({ timeout: 15_000 })

  await page.reload()
  await expect(photos(page)).toHaveCount(8)
  await expect(page.getByText('готово', { exact: true })).toHaveCount(6)
  await expect(page.getByRole('heading', { name: 'Товари для публікації (1)' })).toBeVisible()
})

test('a late text does not land on the next card, and a refused link gives way to what is entered by hand', async ({
  page,
}) => {
  await signIn(page, 'later')
  await page.goto('/#ailisting')
  await loadLink(page, 'hoodie')
  const release = await holdText(page)
  page.once('dialog', (question) => question.accept())
  await loadLink(page, 'refused')
  const answered = page.waitForResponse('**/api/listing/generate')
  release()
  await (await answered).finished()
  await expect(page.getByRole('alert')).toContainText('Сайт не віддає')
  await expect(page.getByText(/Дані з посилання|Чернетка ШІ/)).toHaveCount(0)

  const name = page.getByLabel('Назва товару')
  await button(page, 'Ввести назву або фото вручну').click()
  await name.fill('Термос')
  expect(await isTabHeld(page)).toBe(true)
  await button(page, 'Зберегти і генерувати').click()
  await expect(page.getByText(/Дані з посилання/)).toBeVisible()
  expect(await isTabHeld(page)).toBe(false)
  await button(page, 'Ввести опис і фото вручну →').click()
  await expect(name).toHaveValue('Термос')

  await page.getByLabel(/^Посилання на фото/).fill('https://shop.example/1.jpg\nhttps://shop.example/2.jpg')
  await button(page, 'Зберегти і генерувати').click()
  await expect(photos(page)).toHaveCount(2)
  await button(page, 'Написати опис').click()
  const title = page.getByLabel('Назва', { exact: true })
  await title.fill('Термос сталевий')
  await page.reload()
  await expect(title).toHaveValue('Термос сталевий')
  await expect(photos(page)).toHaveCount(2)
})

test('nothing is published while the typed price is not saved, and then that price is', async ({ page, clock }) => {
  await signIn(page)
  await page.goto('/#ailisting')
  const row = page.getByRole('listitem', { name: /Лампа/ })
  await page.route(/drafts\/\d+$/, (route) => route.fulfill({ status: 500, json: { detail: 'Збій' } }))
  await row.getByLabel('Ціна продажу').fill('1 200,50')
  await row.getByLabel('Артикул').fill('AI-LMP')
  await row.getByLabel('Кількість').click()
  await page.keyboard.type('5')
  await expect(row.getByLabel('Кількість')).toHaveValue('5')
  await row.getByRole('button', { name: 'Викласти на Prom' }).click()
  await button(page, 'Опублікувати').click()
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('»: Збій')

  await page.unrouteAll()
  await button(page, 'Опублікувати').click()
  await expect(row).toContainText('Публікується')
  await clock.passInService(10_000)
  await page.reload()
  await openTab(page, /^Викласти ще 1/)
  await expect(row).toContainText(/Опубліковано.*1\s200,50\s₴/)
})

test('categories are looked for at each opening, and not once more while the goods are published', async ({ page }) => {
  await signIn(page)
  await page.goto('/#ailisting')
  await openTab(page, /^Готові \d/)
  const publish = page.getByRole('listitem', { name: /Худі/ }).getByRole('button', { name: 'Викласти на Prom' })
  await publish.click()
  await expect(button(page, 'Опублікувати')).toBeEnabled()
  await page.keyboard.press('Escape')
  await page.route('**/prom-category/suggest*', () => {})
  await publish.click()
  await expect(page.getByText('Підбираємо категорію…')).toBeVisible()
  await expect(button(page, 'Опублікувати')).toBeDisabled()

  await page.keyboard.press('Escape')
  await page.unrouteAll()
  await publish.click()
  await expect(button(page, 'Опублікувати')).toBeEnabled()
  await page.route('**/prom-category/suggest*', () => {})
  await button(page, 'Змінити').click()
  const search = page.getByLabel('Пошук категорії')
  await search.fill('мікрофон')
  await button(page, 'Опублікувати').click()
  // The goods would go into the category that is to be replaced.
  await expect(search).toBeFocused()
  await search.fill('')
  await button(page, 'Опублікувати').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a new draft on an earlier tab takes no row away from whoever types in it', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/listing/drafts', async (route) => {
    const response = await route.fetch()
    const { items } = await response.json()
    await route.fulfill({ response, json: { items: items.filter(({ price }: { price: number }) => price) } })
  })
  await page.goto('/#ailisting')
  const row = page.getByRole('listitem', { name: /Худі/ })
  await row.getByLabel('Ціна продажу').fill('1200')
  await page.unrouteAll()
  await page.keyboard.press('Tab')
  await expect(page.getByText(/^Заповнити 1/).last()).toBeVisible()
  await expect(row.getByLabel('Стара ціна')).toBeFocused()
})

test('a price file is stocked once, also when its batch starts at the second try', async ({ page, clock }) => {
  await signIn(page)
  await page.goto('/#ailisting')
  let imports = 0
  page.on('request', (request) => {
    if (request.url().endsWith('/import-file')) imports++
  })
  await button(page, 'Картки з прайсу').click()
  await page.getByRole('dialog').locator('input[type=file]').setInputFiles('docs/samples/supplier-prices.csv')
  await expect(page.getByRole('row', { name: /OPT-101/ })).toContainText(/1\s569/)
  await button(page, 'Спершу одна пробна картка').click()
  await expect(page.getByText(/ціна 1\s569\s₴/)).toBeVisible()
  await page.route('**/api/listing/batch', (route) => route.fulfill({ status: 500, json: { detail: 'Збій' } }), {
    times: 1,
  })
  // The press that leaves the field counts.
  await page.getByLabel(/^Націнка/).fill('50')
  await button(page, 'Зробити решту 6 карток').click()
  await expect(page.getByRole('dialog').getByRole('alert')).toHaveText('Збій')
  await button(page, 'Зробити решту 6 карток').click()
  await button(page, 'Пауза').click()
  await expect(button(page, 'Продовжити')).toBeVisible()
  await clock.passInService(60_000)
  await page.reload()
  await button(page, 'Продовжити').click()
  await expect(button(page, 'Пауза')).toBeVisible()
  await clock.passInService(60_000)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Товари для публікації (11)' })).toBeVisible()
  expect(imports).toBe(1)
})

test('a first save whose answer is lost makes no second draft', async ({ page }) => {
  await signIn(page, 'later')
  await page.goto('/#ailisting')
  await loadLink(page, 'hoodie')
  await expect(button(page, 'Написати опис')).toBeVisible()
  await page.route('**/api/listing/drafts', async (route) => {
    if (route.request().method() !== 'POST') return route.continue()
    await route.fetch()
    await route.abort()
  })
  await button(page, 'Написати опис').click()
  await expect(page.getByText('Сервер не відповідає')).toBeVisible()
  await page.unrouteAll()
  await button(page, 'Зберегти').click()
  await expect(button(page, 'Оновити')).toBeEnabled()
  await expect(page.getByRole('heading', { name: 'Товари для публікації (1)' })).toBeVisible()
})

test('a draft is exported for Prom, and sent through moderation at Rozetka', async ({ page, clock }) => {
  await signIn(page)
  await page.goto('/#ailisting')
  const row = page.getByRole('listitem', { name: /Худі/ })
  await openTab(page, /^Готові \d/)
  await button(page, 'Вибрати кілька').click()
  await page.getByText('Обрати всі на цій вкладці').click()
  const download = page.waitForEvent('download')
  await button(page, 'Скачати файл для Prom').click()
  expect((await download).suggestedFilename()).toBe('prom-import.xlsx')

  await row.getByRole('button', { name: 'Викласти на Розетку' }).click()
  await button(page, 'Відправити').click()
  await expect(row).toContainText(/У черзі на створення|Створюємо/)
  await clock.passInService(60_000)
  await page.reload()
  await openTab(page, /^Викласти ще 1/)
  await expect(row).toContainText(/У продажу.*Акцію поставлено/)
})

test('who may not change prices reads what goods cost at Prom, and holds up no texts by another price', async ({
  page,
  clock,
}) => {
  // The first who signs in is the one whose page it is.
  await signInWith(page, { sections: ['listing'] })
  const owner = await signIn(page)
  const { items } = await (await page.request.get('/api/listing/drafts', owner)).json()
  const { id } = items.find(({ title }: { title: string }) => title.includes('Худі'))
  const data = { ids: [id], shop_id: 1, group_id: 1000, categories: { [id]: 14101 } }
  expect((await page.request.post('/api/listing/drafts/publish', { data, ...owner })).status()).toBe(200)
  await clock.passInService(60_000)
  await page.request.get('/api/listing/drafts', owner)
  await page.request.patch(`/api/listing/drafts/${id}`, { data: { price: 950 }, ...owner })

  await page.goto('/#ailisting')
  const row = page.getByRole('listitem', { name: /Худі/ })
  await openTab(page, /^Викласти ще 1/)
  await expect(row).toContainText(/Опубліковано.*1\s190\s₴.*Щоб змінити ціну на Prom/)
  for (const name of ['Ціна продажу', 'Кількість']) await expect(row.getByLabel(name)).toBeDisabled()
  await expect(row).toContainText('ціну і кількість змінює той, хто має на це право')
})

test('a price file becomes cards also for a seller who has no shop yet', async ({ page }) => {
  await signIn(page, 'later')
  await page.goto('/#ailisting')
  await button(page, 'Картки з прайсу').click()
  await page.getByRole('dialog').locator('input[type=file]').setInputFiles('docs/samples/supplier-prices.csv')
  await button(page, 'Зробити 7 карток').click()
  await expect(page.getByText(/supplier-prices.csv — готово/)).toBeVisible()
})

test('an edited text and a new photo are kept when another card is opened, and go out with their draft', async ({
  page,
  secondPage,
}) => {
  await signIn(page)
  await page.goto('/#ailisting')
  const text = (on: Page) => on.getByLabel('Опис', { exact: true })
  const open = (on: Page, name: RegExp) =>
    on.getByRole('listitem', { name }).getByRole('button', { name: 'Відкрити' }).click()
  await openTab(page, /^Готові \d/)
  await open(page, /Навушники/)
  await text(page).fill('Перший опис')
  await expect(page.getByText('Ще не збережено')).toBeVisible()
  await open(page, /Худі/)
  await expect(text(page)).toHaveValue(/^Худі/)
  await open(page, /Навушники/)
  await expect(text(page)).toHaveValue('Перший опис')

  await page.locator('input[type=file]').setInputFiles('public/ai-card-examples/n-tech-main.jpg')
  await expect(photos(page)).toHaveCount(4)
  await open(page, /Худі/)
  await expect(text(page)).toHaveValue(/^Худі/)
  await open(page, /Навушники/)
  await expect(photos(page)).toHaveCount(4)

  await text(page).fill('Другий опис')
  const row = page.getByRole('listitem', { name: /Навушники/ })
  await row.getByRole('button', { name: 'Викласти на Prom' }).click()
  await button(page, 'Опублікувати').click()
  await expect(row).toContainText('Публікується')
  // It doesn't hold back the others.
  await page.getByRole('button', { name: /^Викласти всі на Prom/ }).click()
  await expect(page.getByRole('dialog')).toContainText('вже публікується')
  await button(page, 'Опублікувати').click()
  await expect(page.getByRole('listitem', { name: /Худі/ })).toContainText('Публікується')
  const other = await secondPage()
  await signIn(other)
  await other.goto('/#ailisting')
  await openTab(other, /^Викласти ще \d/)
  await open(other, /Навушники/)
  await expect(text(other)).toHaveValue('Другий опис')
})

test('each press that makes no photo tells why in sight, also below the bar of a narrow window', async ({ page }) => {
  await signIn(page, 'later')
  await page.setViewportSize({ width: 390, height: 700 })
  await page.goto('/#ailisting')
  await loadLink(page, 'headphones')
  await button(page, 'Знайти в інтернеті').click()
  for (const _press of [1, 2]) {
    await button(page, 'Зробити 6 фото').click()
    const reason = page.getByText('Спочатку завантажте фото')
    let place: number | undefined
    async function restingPlace() {
      const before = place
      place = (await reason.boundingBox())?.y
      return place === before ? place : undefined
    }
    // A press while it still scrolls would stop that.
    await expect.poll(restingPlace).toBeCloseTo(82, -1)
  }
})
