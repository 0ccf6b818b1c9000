import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()

async function openFromStock(page: Page, entry: string) {
  const me = await signIn(page)
  await page.goto('/#stock')
  await page.getByTitle('Ще', { exact: true }).click()
  await page.getByText(entry).click()
  return me
}

test('a refused kit keeps its rows, and a saved one tells its new stock', async ({ page }) => {
  const { headers } = await openFromStock(page, 'Комплекти')
  await page.request.post('/api/scan/link', { headers, data: { code: '4820000000017', sku: 'DIM-SVCH' } })
  await press(page, 'Створити комплект')
  await page.getByPlaceholder('Напр. КОСТЮМ-1').fill('пара')
  const component = page.getByPlaceholder('Артикул складової').first()
  await component.fill('nothing-such')
  await page.getByLabel('Кількість', { exact: true }).first().click()
  await page.keyboard.type('2')
  await press(page, 'Зберегти')
  await expect(page.getByRole('alert')).toContainText('немає на складі')
  await component.fill('4820000000017')
  await component.press('Enter')
  await expect(component).toHaveValue('DIM-SVCH')
  await press(page, 'Зберегти')
  await expect(page.getByText('Комплект ПАРА збережено. Залишок комплекту: 0 → 12 шт')).toBeVisible()
})

test('a half-written kit outlives Escape and another kit', async ({ page }) => {
  await openFromStock(page, 'Комплекти')
  await press(page, 'Створити комплект')
  const article = page.getByPlaceholder('Напр. КОСТЮМ-1')
  await article.fill('пара')
  const questions: string[] = []
  page.on('dialog', (question) => {
    questions.push(question.message())
    return question.dismiss()
  })
  await page.getByRole('heading', { name: 'Новий комплект' }).click()
  await page.keyboard.press('Escape')
  await page.getByTitle('Змінити складові').first().click()
  await expect(article).toHaveValue('пара')
  expect(questions).toHaveLength(2)
})

test('sure pairs are confirmed at once, and their file is saved', async ({ page }) => {
  await openFromStock(page, 'Зведення артикулів')
  await press(page, 'Позначити всі впевнені')
  // Who tries to leave one out has not chosen it.
  await page.getByRole('checkbox', { name: 'Вибрати пару' }).first().click()
  await press(page, 'Зняти позначку з упевнених')
  await expect(page.getByRole('button', { name: 'Підтвердити' })).toBeDisabled()
  await press(page, 'Позначити всі впевнені')
  // The list is longer than a phone, and what came of it stands at its end.
  await page.setViewportSize({ width: 390, height: 660 })
  await press(page, 'Підтвердити (3)')
  await expect(page.getByText(/^Зведено карток Prom: 3\./)).toBeInViewport({ ratio: 1 })
  await press(page, 'Файл для Prom')
  await expect(page.getByText(/^Файл для «.+»: 3 карток$/)).toBeVisible()
})

test('all that a search finds is hidden from the stock, and nothing else', async ({ page }) => {
  const me = await openFromStock(page, 'Керувати товарами')
  const total = async (query: string) =>
    (await (await page.request.get(`/api/master-stock${query}`, me)).json()).total as number
  const [all, found] = [await total(''), await total('?search=павербанк')]
  // Pressed before the search has begun.
  await page.getByPlaceholder('Пошук за назвою або артикулом').fill('павербанк')
  await press(page, 'Зняти всі')
  await expect(page.getByRole('button', { name: 'Зберегти' })).toBeEnabled()
  // Whoever only wants to empty the search keeps what he has ticked.
  page.once('dialog', (question) => question.dismiss())
  await page.keyboard.press('Escape')
  await press(page, 'Зберегти')
  await expect(page.getByText('Які товари показувати')).toBeHidden()
  expect([await total(''), await total('?search=павербанк')]).toEqual([all - found, 0])
})
