import type { Page } from '@playwright/test'
import { answer } from '../questions'
import { expect, holdAnswers, showShop, signIn, test } from '../service'
import { SELLER, shownQr } from './bankLink'

const dialog = (page: Page) => page.getByRole('dialog')
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const rows = (page: Page, hasText: string) =>
  page.getByRole('list', { name: 'Рахунки' }).getByRole('button').filter({ hasText })

test.beforeEach(async ({ page }) => {
  await signIn(page)
  await page.goto('/#invoices')
})

test("a card invoice whose answer got lost exists once, and is paid on the acquirer's page", async ({ page }) => {
  await press(page, 'Рахунок карткою')
  await page.getByLabel('Сума ₴').fill('0,5')
  await press(page, 'Створити')
  await expect(dialog(page).getByRole('alert')).toHaveText('Введи суму від 1 ₴')
  await page.getByLabel('Сума ₴').fill('1 199,50')
  await page.getByLabel('Призначення').fill('Плед timeout')
  await press(page, 'Створити')

  const buyer = await page.context().newPage()
  await buyer.goto(await page.getByRole('textbox', { name: 'Посилання на оплату' }).inputValue())
  await buyer.getByRole('button', { name: 'Відхилити платіж' }).click()
  await expect(buyer.getByRole('alert')).toContainText('Банк відхилив платіж')
  await buyer.getByRole('button', { name: 'Оплатити' }).click()
  await expect(buyer.getByText('Продавець отримав оплату')).toBeVisible()
  await buyer.close()

  await press(page, 'Оновити статус')
  await expect(dialog(page).getByRole('button', { name: 'Видалити' })).toBeHidden()
  await page.keyboard.press('Escape')
  await expect(rows(page, 'Плед timeout')).toHaveText([/Оплачено.*1\s199,50\s₴/])
})

test('a known payer is forgotten only once the seller agrees', async ({ page }) => {
  await press(page, 'Для юрособи')
  const known = page.getByRole('option', { name: /ЄДРПОУ/ })
  for (const [reply, left] of [
    ['Скасувати', 1],
    ['Забути', 0],
  ] as const) {
    await page.getByLabel('Платник *').fill('')
    await page.getByLabel('Платник *').click()
    const { name } = (await known.first().innerText()).match(/^(?<name>.*)/)?.groups ?? {}
    await known.first().getByRole('button', { name: 'Забути платника' }).click()
    await answer(page, reply)
    await page.getByLabel('Платник *').fill(name ?? '')
    await expect(known).toHaveCount(left)
  }
})

test('a firm is found in the registry, gets its PDF and pays', async ({ page }) => {
  await press(page, 'Для юрособи')
  await press(page, 'Завантажити PDF')
  await expect(dialog(page).getByRole('alert')).toHaveText('Вкажіть платника — назву юрособи або ФОП')
  await page.getByLabel('Адреса').fill('Одеса, склад 2')
  await page.getByLabel('ЄДРПОУ').fill('4428 1061')
  await expect(page.getByLabel('Платник *')).toHaveValue('Приватне підприємство «Готель Затишок»')
  await expect(page.getByLabel('Адреса')).toHaveValue('Одеса, склад 2')
  await page.getByLabel('Назва', { exact: true }).fill('Пошиття штор')
  await page.getByLabel('Кількість').fill('1,5')
  await page.getByLabel('Ціна').fill('1 000')
  await page.getByLabel('Знижка, грн').fill('300')
  await expect(dialog(page)).toContainText(/Разом 1\s200,00\sгрн/)
  const download = page.waitForEvent('download')
  await press(page, 'Завантажити PDF')
  expect((await download).suggestedFilename()).toBe('rakhunok-2026-12-15.pdf')

  await rows(page, 'Готель Затишок').click()
  await press(page, 'Оплату отримано')
  await answer(page, 'Так, гроші прийшли')
  await expect(rows(page, 'Готель Затишок')).toHaveText([/Оплачено.*1\s200\s₴/])
  await press(page, 'Гроші не прийшли')
  await expect(rows(page, 'Готель Затишок')).toHaveText([/Очікує.*1\s200\s₴/])
})

test('other requisites, typed before the own ФОПи are known, are kept as a template', async ({ page }) => {
  const release = await holdAnswers(page, '**/api/shops')
  await showShop(page, 2)
  await press(page, 'Рахунок на IBAN')
  await page.getByLabel('ПІБ або назва отримувача').fill('ФОП Сестра')
  release()
  await expect(page.getByLabel('Від кого рахунок')).toHaveValue('other')
  await page.getByLabel('ЄДРПОУ або РНОКПП').fill(SELLER.code)
  await page.getByLabel('IBAN', { exact: true }).fill(SELLER.iban)
  await press(page, 'Створити посилання і QR')
  expect(await shownQr(page)).toMatch(/\/pay\/[a-z\d]+$/i)
  await press(page, 'Ще один рахунок')
  await page.getByLabel('Від кого рахунок').selectOption('ФОП Сестра')
  await press(page, 'Видалити шаблон')
  await press(page, 'Скасувати')
  await page.getByLabel('Від кого рахунок').selectOption('ФОП Сестра')
  await press(page, 'Видалити шаблон')
  // The ФОП that the workspace shows.
  await expect(page.getByLabel('Від кого рахунок')).toHaveValue('2')
  await page.getByLabel('Сума, ₴').fill('1299')
  await press(page, 'Створити посилання і QR')
  await press(page, 'Ще один рахунок')
  await page.getByLabel('Сума, ₴').click()
  await page.keyboard.type('500')
  await expect(page.getByLabel('Сума, ₴')).toHaveValue('500')

  // It can't be paid by card: whoever gets the money instead is named.
  page.once('dialog', (question) => question.accept())
  await page.keyboard.press('Escape')
  await press(page, 'Рахунок карткою')
  await expect(page.getByLabel('ФОП', { exact: true })).toHaveValue('1')
  await page.getByLabel('Сума ₴').fill('90')
  await press(page, 'Створити')
  await expect(page.getByText('Він належить іншому ФОПу')).toBeVisible()
})

test('a list that could not be read is not shown as empty', async ({ page }) => {
  await expect(rows(page, 'INV-00001')).toBeVisible()
  await page.route('**/api/invoices?*', (route) => route.fulfill({ status: 500, json: {} }))
  await page.getByText('Очікують', { exact: true }).click()
  await expect(page.getByText('Не вдалося завантажити рахунки')).toBeVisible()
  await expect(rows(page, 'INV-')).toHaveCount(0)
})

test('an open invoice shows its payment by itself', async ({ page, clock }) => {
  await page.clock.install()
  await page.reload()
  await press(page, 'Рахунок карткою')
  await page.getByLabel('Сума ₴').fill('250')
  await page.keyboard.press('Enter')
  await page.getByLabel('Призначення').fill('За свічку')
  await press(page, 'Створити')
  const address = await page.getByRole('textbox', { name: 'Посилання на оплату' }).inputValue()
  await page.request.post(address, { form: { outcome: 'pay' } })
  await clock.pass(page, 16_000)
  await expect(dialog(page).getByRole('button', { name: 'Видалити' })).toBeHidden()
  await page.keyboard.press('Escape')
  await expect(rows(page, 'За свічку')).toContainText('Оплачено')
})
