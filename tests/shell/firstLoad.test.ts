/*
 * Measures what a cold visit downloads before a given element shows, and fails when the scripts,
 * the total or the number of requests pass a fixed ceiling. The moment is marked inside the page;
 * the browser's own timing entries that began by then are summed afterwards. The last two tests
 * compare a map of bundles on `window` with what has been fetched already, and so tell what a
 * further screen would still cost.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

// A page that others have used has most files already.
test.use({ reuseContext: false })

/** What the landing's copy for crawlers, which is in every start page, may add. */
const PRERENDERED_KB = 5

/** Opens an address with a cold cache, and tells what was asked for until `selector` was on the page. Sizes in kB. */
async function loadUntil(page: Page, address: string, selector: string) {
  // Added before the navigation, so that the observer is there before the page's own scripts run.
  // Marking the time in the page leaves out the round trip to the test.
  await page.addInitScript((selector) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector(selector)) return
      performance.mark('usable')
      watch.disconnect()
    })
    // The document itself is watched, since its body need not exist yet.
    watch.observe(document, { childList: true, subtree: true })
  }, selector)
  await page.goto(address)
  await page.waitForSelector(selector)
  const files = await page.evaluate(async () => {
    await document.fonts.ready
    const usable = performance.getEntriesByName('usable')[0]?.startTime ?? 0
    const asked = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')]
    // A request counts by its start: one that began before the mark counts with its whole size,
    // even if it ended later. `transferSize` is what came over the network, so compressed files
    // count as compressed.
    return (asked as PerformanceResourceTiming[])
      .filter(({ startTime }) => startTime <= usable)
      .map(({ name, transferSize }) => ({ name: new URL(name).pathname, kB: transferSize / 1000 }))
  })
  const sum = (some: typeof files) => some.reduce((all, { kB }) => all + kB, 0)
  return {
    requests: files.length,
    scripts: sum(files.filter(({ name }) => name.endsWith('.js'))),
    all: sum(files),
    list: files.map(({ name, kB }) => `${name} ${kB}`).join('\n'),
  }
}

/** What each further screen would still have to fetch. */
const missingFiles = (page: Page) =>
  page.evaluate(() => {
    const here = new Set(performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname))
    const screens = Object.entries(window.__kxBundles ?? {}).filter(([screen]) => screen.startsWith('page:'))
    // A screen that needs five files, two of them fetched, keeps three in its list; one that lacks
    // nothing keeps an empty list.
    return Object.fromEntries(screens.map(([screen, files]) => [screen, files.filter((file) => !here.has(file))]))
  })

test('signing in stays within its sizes', async ({ page }) => {
  const { scripts, all, list } = await loadUntil(page, '/?auth=login', 'input[type=password]')
  expect(scripts, list).toBeLessThanOrEqual(110)
  expect(all, list).toBeLessThanOrEqual(145 + PRERENDERED_KB)
})

test('the phone stays within its size until its first rows', async ({ page }) => {
  await signIn(page)
  const { scripts, list } = await loadUntil(page, '/?native=1', '.ph-list-head')
  expect(scripts, list).toBeLessThanOrEqual(200)
})

test('the orders, opened directly, stay within their sizes and requests; a further screen is a few files', async ({
  page,
}) => {
  await signIn(page)
  const { scripts, all, requests, list } = await loadUntil(page, '/#orders/all', '.ord-table tr.row')
  expect(scripts, list).toBeLessThanOrEqual(200)
  expect(all, list).toBeLessThanOrEqual(260 + PRERENDERED_KB)
  expect(requests, list).toBeLessThanOrEqual(15)

  const missing = Object.entries(await missingFiles(page))
  // Without the map of bundles the object would be empty, and the loop below would pass having
  // checked nothing.
  expect(missing.length).toBeGreaterThan(20)
  for (const [screen, files] of missing) expect(files.length, `${screen} ${files}`).toBeLessThanOrEqual(12)
})

test('a screen that is often the next one is there before it is opened', async ({ page }) => {
  await page.addInitScript(() => Object.assign(navigator.connection ?? {}, { saveData: false }))
  await signIn(page)
  await page.goto('/#orders/all')
  // Polled, since the files come in their own time. An empty list also proves that the map names
  // this screen: otherwise the value would be undefined.
  await expect.poll(async () => (await missingFiles(page))['page:stock']).toEqual([])
})
