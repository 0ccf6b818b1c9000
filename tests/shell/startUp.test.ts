import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

interface Report {
  kind: string
  msg: string
  src: string
  url: string
  diag: string
}
function reportsOf(page: Page) {
  const reports: Report[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/api/auth/client-error')) reports.push(JSON.parse(request.postData() ?? '{}'))
  })
  return reports
}

test('a file of the build comes whole, packed or not; one that is not there is not found', async ({ request }) => {
  const [script = ''] = /\/assets\/index-[^"]+\.js/.exec(await (await request.get('/')).text()) ?? []
  const packed = await request.get(script)
  const plain = await request.get(script, { headers: { 'accept-encoding': 'identity' } })
  expect(packed.headers()).toMatchObject({
    'content-encoding': 'gzip',
    'cache-control': expect.stringContaining('immutable'),
  })
  expect(plain.headers()['content-encoding']).toBeUndefined()
  expect((await packed.text()) === (await plain.text())).toBe(true)
  for (const name of ['gone.js', 'gone.webp', '..%2findex.html', '..%2f..%2fpackage.json'])
    expect((await request.get(`/assets/${name}`)).status(), name).toBe(404)
})

test('an application that cannot load is tried once more, then reported, and the page says what goes on', async ({
  page,
}) => {
  await signIn(page)
  const reports = reportsOf(page)
  let loads = 0
  page.on('domcontentloaded', () => loads++)
  await page.route('**/assets/index-*.js', (route) => route.fulfill({ status: 404 }))
  await page.goto('/#orders')
  await expect.poll(() => reports[0]).toMatchObject({ kind: 'error', msg: 'resource failed', url: '/#orders' })
  expect(reports[0]?.src).toContain('/assets/index-')
  expect(loads).toBe(2)
  await expect(page.getByRole('heading', { name: 'Блимаш помічає все' })).toBeHidden()
  await page.evaluate(() => {
    for (const movement of document.getAnimations())
      if (movement.effect?.getTiming().iterations === 1) movement.finish()
  })
  await expect(page.getByRole('link', { name: 'Оновити сторінку' })).toBeVisible()

  // A dropper's address is his key.
  await page.goto('/drop/aB3xY9')
  await expect.poll(() => reports.at(-1)?.url).toBe('/drop/***')
})

test('a failed preload, which Firefox tells of modules that it has, neither reloads the page nor is reported', async ({
  page,
}) => {
  const reports = reportsOf(page)
  let loads = 0
  page.on('domcontentloaded', () => loads++)
  await page.route('**/assets/AuthScreen-*.js', async (route) => {
    await page.evaluate(
      () =>
        new Promise((done) => {
          const link = Object.assign(document.createElement('link'), { rel: 'modulepreload', href: '/assets/gone.js' })
          link.onerror = done
          document.head.append(link)
        }),
    )
    await route.continue()
  })
  await page.goto('/login')
  await expect(page.getByLabel('Email')).toBeVisible()
  expect(loads).toBe(1)
  expect(reports).toEqual([])
})

test('an application that does not start within 20 s is reported; a page with its own text is not', async ({
  page,
}) => {
  const reports = reportsOf(page)
  await page.clock.install()
  await page.route('**/assets/index-*.js', () => {})
  for (const [address, count] of [
    ['/iban', 0],
    ['/', 1],
  ] as const) {
    await page.goto(address, { waitUntil: 'commit' })
    await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
    await page.clock.runFor(20_000)
    await expect.poll(() => reports.length).toBe(count)
  }
  expect(reports[0]).toMatchObject({ kind: 'not-mounted', src: '' })
  expect(reports[0]?.diag).toMatch(/^vis=visible root= *<div class="prerender-landing">.+ js\[\d+\]=/)
})

test('a visit keeps its campaign and the first referral code, and tells the server once', async ({ page, context }) => {
  const landings: unknown[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/api/auth/landing')) landings.push(request.postDataJSON())
  })
  await page.goto('/?gclid=1&utm_content=b%20c&ref=ab12')
  await expect(page.getByRole('heading', { name: 'Блимаш помічає все' })).toBeVisible()
  await page.goto('/?utm_source=google&utm_content=b%20c&ref=ZZZZ')
  await expect(page.getByRole('heading', { name: 'Блимаш помічає все' })).toBeVisible()
  await page.goto('/?ref=a-b-c')
  expect(landings).toEqual([{ utm_source: 'google', utm_campaign: null, utm_content: 'b c' }])
  expect(await page.evaluate(() => localStorage.getItem('kx_ref'))).toBe('AB12')
  const cookies = Object.fromEntries((await context.cookies()).map(({ name, value }) => [name, value]))
  expect(cookies.kx_ref).toBe('AB12')
  expect(decodeURIComponent(cookies.kx_attr ?? '')).toBe('s=google&c=&n=b+c&t=&f=')
})
