import type { BrowserContext, Disposable, Page } from '@playwright/test'
import { settled } from '../scripts/settled.mjs'
import { goToStart, type Screen } from './screens'
import { test as base, kept, leave, post, prepare } from './service'
import { isTabHeld } from './typedText'

const startOf = ({ address, account }: Screen) => `${account} ${address}`

/** One worker opens a group: short ones leave no worker alone with the last. */
const LONGEST_GROUP = 12
/** Screens that start alike, so that they can share a page. */
export function groupsByStart(screens: readonly Screen[]): Screen[][] {
  const groups: Screen[][] = []
  const open = new Map<string, Screen[]>()
  for (const screen of screens) {
    const start = startOf(screen)
    const group = open.get(start)
    if (group && group.length < LONGEST_GROUP) {
      group.push(screen)
      continue
    }
    const next = [screen]
    open.set(start, next)
    groups.push(next)
  }
  return groups
}

interface Opening {
  /** How the service answers, where it isn't the usual way: the body of `/test/thin`. */
  answers?: object
  /** Sees the page before it is opened. */
  watch?: (page: Page) => void
}

/** Where the page stood when all was drawn. */
interface Start extends Opening {
  name: string
  look: string
  /** The page has written, was loaded anew or got other answers: nothing leads back. */
  isSpent: boolean
}
let context: BrowserContext | undefined
let last: Start | undefined
/** Scripts that the last test has added to the page. */
const scripts = new Set<Disposable>()

/**
 * `openStart` gives a page that stands where the screen starts: as the test before has left it, when that only read and
 * all it had opened closes again; else loaded anew, and then the service's data are as at the start too. After a failure
 * the worker is another one, and so is the page.
 */
export const test = base.extend<{ openStart: (screen: Screen, opening?: Opening) => Promise<Page> }>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads the names of this pattern
  fresh: ({}, use) => use(undefined),
  openStart: async ({ browser, address }, use) => {
    await use(async (screen, { answers, watch } = {}) => {
      context ??= await browser.newContext({ reducedMotion: 'reduce' })
      kept.close = async () => {
        await context?.close()
        context = last = undefined
      }
      const [page = await context.newPage(), ...others] = context.pages()
      for (const other of others) await other.close()

      const name = startOf(screen)
      if (last?.name === name && last.answers === answers && (await isBack(page, last))) {
        watch?.(page)
        return page
      }
      await empty(page, address)
      await post(`${address}/test/reset`)
      if (answers) await post(`${address}/test/thin`, answers)
      await prepare(page)
      watch?.(page)
      await goToStart(page, screen)
      const start: Start = { name, answers, look: await lookOf(page), isSpent: false }
      watchSpending(page, start)
      last = start
      return page
    })
  },
})

/** Makes the page as new, but for what the browser has compiled. */
async function empty(page: Page, address: string) {
  await leave(page)
  page.removeAllListeners()
  await page.unrouteAll()
  for (const script of scripts) await script.dispose().catch(() => {})
  scripts.clear()
  // `prepare` and the watching of the last start have put their own in place.
  Reflect.deleteProperty(page, 'route')
  Reflect.deleteProperty(page, 'addInitScript')
  Reflect.deleteProperty(page.clock, 'install')
  page.setDefaultTimeout(0)
  await page.setViewportSize({ width: 1280, height: 720 })
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Storage.clearDataForOrigin', { origin: address, storageTypes: 'all' })
  await devtools.detach()

  const addInitScript = page.addInitScript.bind(page)
  page.addInitScript = async (...script) => {
    const one = await addInitScript(...script)
    scripts.add(one)
    return one
  }
  // What a tab keeps for itself goes only from within.
  await page.addInitScript((name) => {
    if (window.name === name || !location.protocol.startsWith('http')) return
    window.name = name
    sessionStorage.clear()
  }, `opened ${performance.now()}`)
}

function watchSpending(page: Page, start: Start) {
  page.on('request', (request) => {
    if (request.method() !== 'GET' || request.isNavigationRequest()) start.isSpent = true
  })
  const route = page.route.bind(page)
  page.route = (...rule) => {
    start.isSpent = true
    return route(...rule)
  }
}

/** Closes what the last test has opened, and tells whether the page then looks as at the start. */
async function isBack(page: Page, { look, isSpent }: Start) {
  if (isSpent || (await isTabHeld(page))) return false
  for (const event of ['dialog', 'pageerror', 'console', 'response'] as const) page.removeAllListeners(event)
  page.setDefaultTimeout(0)
  await page.mouse.move(0, 0)
  for (let turn = 0; turn < 4; turn++) {
    if ((await lookOf(page)) === look) return true
    await page.keyboard.press('Escape')
    await settled(page, 50)
  }
  return (await lookOf(page)) === look
}

async function lookOf(page: Page) {
  // Around the page itself some things come late, as the counts of what waits elsewhere.
  const pages = await page.locator('[data-page]').allInnerTexts()
  const text = pages.length ? pages.join() : await page.locator('body').innerText()
  const rest = await page.evaluate(() => {
    const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea, select')]
    const values = fields.map(({ type, checked, value }) => (/checkbox|radio/.test(type) ? checked : value))
    const chosen = '[aria-expanded=true], [aria-pressed=true], [aria-selected=true], [aria-checked=true], [aria-modal]'
    const states = [...document.querySelectorAll(chosen)].map((one) => one.textContent)
    return [location.href, values, states]
  })
  return `${text.replace(/\s+/g, ' ')} ${JSON.stringify(rest)}`
}
