/*
 * Checks the public landing page as a visitor meets it: before its scripts arrive, without them,
 * in both themes, on a phone and when films fail. The tests need no account and look things up
 * through three small helpers for buttons, headings and the stored theme. Many depend on order:
 * routes, motion settings and replaced browser functions must be set before the page opens, and
 * positions are measured only once fonts or animations have settled.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../service'

/**
 * With a string the whole name has to match; Playwright ignores the exact flag for a pattern.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name })
const storedTheme = (page: Page) => page.evaluate(() => localStorage.getItem('theme'))

test('the pre-rendered copy gives way to the page without a jump', async ({ page }) => {
  let letIn = () => {}
  const landing = new Promise<void>((resolve) => {
    letIn = resolve
  })
  // Holds back the script of the landing page, so the pre-rendered copy stays on screen until
  // letIn is called.
  await page.route('**/assets/LandingPage-*.js', (route) => landing.then(() => route.continue()))
  await page.emulateMedia({ reducedMotion: 'reduce' })
  // Returns as soon as the answer begins, since a fuller wait might last as long as the held
  // script.
  await page.goto('/', { waitUntil: 'commit' })
  // A font set that has not begun to load also reports "loaded", so its size and the height of the
  // heading are checked as well. A font arriving later would move the text between the two
  // measurements.
  await page.waitForFunction(
    () => document.fonts.size > 0 && document.querySelector('h1')?.offsetHeight && document.fonts.status === 'loaded',
  )
  // Takes both boxes at once and is called before and after the change, so any shift in place or
  // size shows.
  const places = () =>
    Promise.all([page.locator('h1'), page.getByText('Почати з Блимашем')].map((one) => one.boundingBox()))
  const before = await places()
  letIn()
  await expect(button(page, 'Почати з Блимашем')).toBeVisible()
  expect(await places()).toEqual(before)
})

test('without scripts the first screen says what is missing, and leads on', async ({ secondPage }) => {
  const page = await secondPage({ javaScriptEnabled: false })
  await page.goto('/')
  // A mere look would also see what lies behind the header.
  await page.locator('noscript b').click({ trial: true })
  await page.getByRole('banner').getByRole('link', { name: 'Можливості' }).click()
  await expect(heading(page, 'Можливості')).toBeInViewport()
})

test('the theme is dark at first, and the chosen one carries over to signing up', async ({ page }) => {
  await page.goto('/')
  // Polled, as the theme is stored by a script that may run after the page has opened.
  await expect.poll(() => storedTheme(page)).toBe('dark')
  await button(page, 'Світла тема').click()
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(247, 247, 245)')
  await button(page, 'Почати з Блимашем').click()
  // Waiting for the sign-up form makes sure that the theme is read after the move, not before it.
  await expect(page.getByLabel('Імʼя та прізвище')).toBeVisible()
  expect(await storedTheme(page)).toBe('light')
})

test('the menu leads to a section, from another page too', async ({ page }) => {
  await page.goto('/integrations')
  await expect(button(page, 'Головна')).toBeVisible()
  await button(page, 'Ресурси').hover()
  await page.getByRole('banner').getByRole('link', { name: 'Питання й відповіді' }).click()
  await expect(heading(page, 'Часті питання')).toBeInViewport()
  // This button was visible on the first page, so its absence shows that the page has really
  // changed.
  await expect(button(page, 'Головна')).toBeHidden()

  // One answer is open from the start, and opening another closes it.
  await expect(page.getByText('якщо токен Prom')).toBeVisible()
  await button(page, 'Чи безпечні мої ключі?').click()
  await expect(page.getByText('якщо токен Prom')).toBeHidden()
  await expect(page.getByText('Токен відкриває лише API')).toBeVisible()
})

for (const [address, title] of [
  ['/#privacy', 'Політика конфіденційності'],
  ['/?legal=privacy', 'Політика конфіденційності'],
  ['/?legal=terms', 'Договір оферти'],
] as const)
  test(`${address} opens "${title}" under a header that still works`, async ({ page }) => {
    await page.goto(address)
    const reader = page.getByRole('dialog', { name: title })
    // A click fails when something else covers its target, so this also shows that the header does
    // not lie over the title.
    await reader.getByRole('heading', { level: 1 }).click()
    await button(page, 'Світла тема').click()
    await button(page, 'Закрити').click()
    await expect(reader).toBeHidden()
    // Closing the text keeps the address, query and hash included.
    await expect(page).toHaveURL(address)
  })

test('the list of integrations holds the page still, and closes by Escape', async ({ page }) => {
  await page.goto('/')
  await button(page, 'Усі 32 інтеграцій').click()
  const dialog = page.getByRole('dialog', { name: 'Інтеграції' })
  // A click inside the list must not close it.
  await dialog.getByText('Allo').click()
  await expect(dialog.getByRole('link')).toHaveCount(33)
  await expect(page.locator('body')).toHaveCSS('overflow-y', 'hidden')
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(page.locator('body')).toHaveCSS('overflow-y', 'visible')
})

test('the contact form keeps what was typed until it has been accepted', async ({ page }) => {
  const sent: unknown[] = []
  // Gathers the body of every attempt to send, so the last check can count them as well as compare
  // them.
  page.on('request', (request) => request.url().endsWith('/api/contact') && sent.push(request.postDataJSON()))
  await page.goto('/#contact')
  await page.getByLabel('Імʼя').fill('refused')
  // With the phone still empty nothing is sent: only the two later attempts appear in the
  // collected bodies.
  await button(page, 'Відправити').click()
  await page.getByLabel('Телефон').fill(' 0671234567 ')
  await button(page, 'Відправити').click()
  await expect(page.getByRole('alert')).toContainText('Не вдалось надіслати')
  // Leaving with an unsent message raises a question. It is answered alongside the click, which
  // might otherwise wait for the dialog, and dismissing it keeps the visitor on the form.
  const isAsked = page.waitForEvent('dialog').then((question) => question.dismiss())
  await Promise.all([isAsked, button(page, 'Увійти').first().click({ noWaitAfter: true })])
  // Only the name is typed again; the phone, spaces included, goes out a second time from what the
  // form kept.
  await page.getByLabel('Імʼя').fill('Олена')
  await button(page, 'Відправити').click()
  await expect(page.getByText('Дякуємо! Ми звʼяжемось з вами.')).toBeVisible()
  await expect(page.getByRole('alert')).toBeHidden()
  await expect(page.getByLabel('Телефон')).toHaveValue('')
  expect(sent).toEqual(['refused', 'Олена'].map((name) => ({ name, email: '', phone: ' 0671234567 ', message: '' })))
})

test('a logo gives way to the pointer', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await page.goto('/')
  const logo = page.locator('.hero-logo').nth(2)
  // The logo's own animations must end first, or the box would be measured in mid-flight.
  await logo.evaluate((place) => Promise.all(place.getAnimations().map(({ finished }) => finished)))
  const { x = 0, y = 0, width = 0, height = 0 } = (await logo.boundingBox()) ?? {}
  // Puts the pointer 75 px left of the logo's centre and level with it, so the logo should move to
  // the right.
  await page.mouse.move(x + width / 2 - 75, y + height / 2)
  // Reads the horizontal part alone: "27.5px 0px" gives 27.5, and "none" gives NaN, on which the
  // poll goes on. With zero digits the match allows a difference of less than 0.5.
  const push = () => logo.locator('span').evaluate((inner) => Number.parseFloat(getComputedStyle(inner).translate))
  await expect.poll(push).toBeCloseTo(27.5, 0)
})

test('a film that cannot play leaves its poster', async ({ page }) => {
  await page.route('**/promo/**/*.mp4', (route) => route.fulfill({ status: 404 }))
  await page.goto('/')
  const film = page.locator('.kx-hero-video')
  // The click has to wait until the browser has given up on the film, which it reports through the
  // error property.
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => Boolean(video.error))).toBe(true)
  await button(page, 'Дивитись відео про Kordyx').click()
  await expect(film).toHaveJSProperty('controls', false)
})

test('a browser without H.264 gets the films in free codecs', async ({ page }) => {
  // Runs before the page's own scripts, so they already meet the replaced function. An empty
  // string is how canPlayType says no.
  await page.addInitScript(() => {
    HTMLMediaElement.prototype.canPlayType = (type) => (type.includes('avc1') ? '' : 'probably')
  })
  await page.goto('/')
  const films = page.locator('video')
  await expect(films).toHaveCount(7)
  const addresses = await films.evaluateAll((all) => all.map((film) => (film as HTMLVideoElement).src))
  // Asks for the headers alone, which tell the type without loading the film.
  for (const address of addresses)
    expect((await page.request.head(address)).headers()['content-type']).toBe('video/webm')
})

test('on a phone the menu covers the page, and the sign-up button follows the reader', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await page.goto('/')
  const sticky = button(page, 'Зареєструватися в Kordyx')
  await button(page, 'Відкрити меню').click()
  await expect(sticky).toBeHidden()
  await button(page, 'Ресурси').click()
  await button(page, 'Порівняння з іншими CRM').click()
  await expect(heading(page, 'Що вміє Kordyx')).toBeInViewport()
  await expect(sticky).toBeVisible()

  await button(page, 'Відкрити меню').click()
  // The window is widened while the menu is open: the menu must go, and the page must be able to
  // scroll again.
  await page.setViewportSize({ width: 1000, height: 844 })
  await expect(page.getByRole('dialog', { name: 'Меню' })).toBeHidden()
  await expect(sticky).toBeHidden()
  await expect(page.locator('body')).toHaveCSS('overflow-y', 'visible')
})
