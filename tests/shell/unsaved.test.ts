import { settled } from '../../scripts/settled.mjs'
import { expect, signIn, test } from '../service'

test('every way out of a dialog with typed text asks, and a refused Back finds the page again', async ({ page }) => {
  await signIn(page)
  await page.goto('/#customers')
  await page.getByRole('searchbox').first().waitFor()
  await page.evaluate(() => {
    location.hash = '#pipelines'
  })
  await page.getByRole('button', { name: 'Додати стадію' }).click()
  const dialog = page.getByRole('dialog', { name: 'Нова стадія' })
  const field = dialog.getByLabel('Назва')
  await field.fill('Чекаємо зразок')

  let asked = 0
  page.on('dialog', async (question) => {
    asked++
    await question.dismiss()
  })
  const ways = [
    () => page.keyboard.press('Escape'),
    () => dialog.getByRole('button', { name: 'Закрити' }).click(),
    () => page.mouse.click(5, 300),
    () => page.evaluate(() => history.back()),
    () => page.evaluate(() => history.back()),
    () => page.evaluate(() => dispatchEvent(new CustomEvent('kordyx:open-settings', { detail: {} }))),
  ]
  for (const [index, leave] of ways.entries()) {
    await leave()
    await expect.poll(() => asked).toBe(index + 1)
    await expect(page).toHaveURL(/#pipelines$/)
    await expect(field).toHaveValue('Чекаємо зразок')
  }

  page.removeAllListeners('dialog')
  page.once('dialog', (question) => question.accept())
  await page.goBack()
  await expect(page).toHaveURL(/#customers$/)
  await expect(dialog).toBeHidden()
})

test('what is written in passing waits while another page is looked at, and is saved once', async ({ page }) => {
  await signIn(page)
  await page.goto('/#tasks')
  const field = page.getByRole('textbox', { name: 'Нова задача' })
  await field.fill('Передзвонити Олені')
  await page.evaluate(() => {
    location.hash = '#customers'
  })
  await page.getByRole('searchbox').first().waitFor()
  await expect(field).toBeHidden()
  await page.goBack()
  await expect(field).toHaveValue('Передзвонити Олені')

  const isAsked = () => page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))
  expect(await isAsked()).toBe(true)
  await page.getByRole('button', { name: 'Додати', exact: true }).click()
  await expect(field).toHaveValue('')
  expect(await isAsked()).toBe(false)
})

test('a tab that is kept for its text saves nothing into the account that another tab has signed in to', async ({
  page,
  context,
}) => {
  const own = await signIn(page)
  await page.goto('/#tasks')
  const field = page.getByRole('textbox', { name: 'Нова задача' })
  await field.click()
  await field.fill('Моя задача')
  const questions: string[] = []
  page.on('dialog', async (question) => {
    questions.push(question.type())
    await question.dismiss()
  })
  // Nobody is as quick as to sign in elsewhere while the last parts of this page still ask for what they show.
  await page.locator('.gb-perch').waitFor()
  await settled(page)
  const other = await context.newPage()
  const next = await signIn(other, 'later')
  await other.goto('/#tasks')
  await other.evaluate(() => localStorage.setItem('theme', 'dark'))
  await expect.poll(() => questions).toEqual(['beforeunload'])

  const add = page.getByRole('button', { name: 'Додати', exact: true })
  const saved = page.waitForResponse(
    (answer) => answer.request().method() === 'POST' && answer.url().endsWith('/tasks'),
  )
  await add.click()
  expect((await saved).status()).toBe(401)
  await expect(field).toHaveValue('Моя задача')
  for (const { headers } of [own, next]) {
    const { items } = await (await page.request.get('/api/tasks?status=all', { headers })).json()
    expect(items.map(({ title }: { title: string }) => title)).not.toContain('Моя задача')
  }
})

test('a call or a chat opens without a question about a text that waits, closing the tab asks', async ({ page }) => {
  await signIn(page)
  await page.goto('/#tasks')
  const field = page.getByRole('textbox', { name: 'Нова задача' })
  // The browser asks only for somebody who has touched the page.
  await field.click()
  await field.fill('Передзвонити')
  const questions: string[] = []
  page.on('dialog', async (question) => {
    questions.push(question.type())
    await question.accept()
  })
  const call = page.locator('a[href^="tel:"]')
  await page.evaluate(() => document.body.insertAdjacentHTML('beforeend', '<a href="tel:+380671112233">Подзвонити</a>'))
  await call.evaluate((link: HTMLAnchorElement) => link.click())
  await page.waitForFunction((since) => performance.now() > since + 1_500, await page.evaluate(() => performance.now()))
  expect(questions).toEqual([])
  await page.reload()
  expect(questions).toEqual(['beforeunload'])
})

test('a page that is kept for its text, though its ФОП was deleted, can still be used', async ({ page }) => {
  await signIn(page)
  await page.goto('/#tasks')
  const field = page.getByRole('textbox', { name: 'Нова задача' })
  await field.fill('Передзвонити')
  await page.evaluate(() => dispatchEvent(new CustomEvent('kordyx:open-shops')))
  const shops = page.getByRole('dialog', { name: 'Магазини' })
  const remove = shops.getByRole('button', { name: 'Видалити ФОП' }).first()
  await page.evaluate(async () => {
    const headers = { authorization: `Bearer ${localStorage.getItem('kordyx_token')}` }
    const { shops } = await (await fetch('/api/shops', { headers })).json()
    localStorage.setItem('kordyx_active_shop_id', shops[0].id)
  })
  const questions: string[] = []
  page.on('dialog', async (question) => {
    questions.push(question.type())
    await (question.type() === 'beforeunload' ? question.dismiss() : question.accept())
  })
  await remove.click()
  await expect.poll(() => questions).toEqual(['confirm', 'beforeunload'])
  await page.keyboard.press('Escape')
  await field.fill('Передзвонити Олені')
  await expect(field).toBeFocused()
})

for (const where of ['here', 'in another window'])
  test(`a session that ends ${where} takes along what waits, and its user finds it after signing in`, async ({
    page,
    context,
  }) => {
    const { token } = await signIn(page)
    // What takes the text along comes after the first screen.
    await Promise.all([page.waitForResponse('**/assets/Troubles-*.js'), page.goto('/#tasks')])
    const field = page.getByRole('textbox', { name: 'Нова задача' })
    // The browser asks only for somebody who has touched the page.
    await field.click()
    await field.fill('Передзвонити')
    const user = await page.evaluate(() => localStorage.getItem('kordyx_user') ?? '')
    const questions: string[] = []
    page.on('dialog', async (question) => {
      questions.push(question.type())
      await question.accept()
    })
    const loadedAnew = page.waitForEvent('domcontentloaded')
    if (where === 'here') {
      await page.route('**/api/**', (route) => route.fulfill({ status: 401, json: {} }))
      await page.evaluate(() => window.dispatchEvent(new Event('focus'))).catch(() => {})
    } else {
      const other = await context.newPage()
      await other.goto('/favicon.svg')
      await other.evaluate(() => {
        for (const key of ['kordyx_token', 'kordyx_user']) localStorage.removeItem(key)
      })
    }
    await loadedAnew
    await expect(field).toBeHidden()
    await page.unroute('**/api/**')
    await page.evaluate(
      ([token, user]) => {
        localStorage.setItem('kordyx_user', user)
        localStorage.setItem('kordyx_token', token)
      },
      [token, user] as const,
    )
    await page.goto('/?again#tasks')
    await expect(field).toHaveValue('Передзвонити')
    expect(questions).toEqual([])
  })
