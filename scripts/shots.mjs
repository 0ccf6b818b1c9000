// npm run shots [screen…] [light|dark] [1440|1280|390]: pictures into shots/, with a service and data of their own.
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { SCREENS } from './screens.mjs'
import { signIn, startService } from './service.mjs'
import { settled, watchRequests } from './settled.mjs'
import { build, findChromium } from './setup.mjs'

// Packages may only be there since the line above.
const { chromium } = await import('@playwright/test')

/**
 * Keys that look like integers are listed in ascending order and as strings, so the reversed
 * widths start with '1440', and a width is later compared with '390', not with the number.
 */
const HEIGHTS = { 390: 844, 1280: 720, 1440: 900 }
const TALL = 2600
/** Somebody will look at it: what still moves a little later is waited for. */
const CALM = 900

const words = process.argv.slice(2)
/**
 * Keeps the options named on the command line, or all of them when none is named: `dark 390` gives
 * the themes ['dark'], the widths ['390'] and, with no key left over, every screen.
 */
const choose = (all, asked = all.filter((one) => words.includes(one))) => (asked.length ? asked : all)
const themes = choose(['light', 'dark'])
const widths = choose(Object.keys(HEIGHTS).reverse())
const keys = words.filter((word) => !themes.includes(word) && !widths.includes(word))
const screens = keys.length ? SCREENS.filter((screen) => keys.includes(screen.key)) : SCREENS
const unknown = keys.filter((key) => !SCREENS.some((screen) => screen.key === key))
if (unknown.length) {
  console.error(`No such screen: ${unknown.join(', ')}. There are ${SCREENS.map((screen) => screen.key).join(', ')}.`)
  process.exit(1)
}

const built = await build()
if (built.status !== 0) {
  console.error(built.output)
  process.exit(built.status)
}

/** The kit's gallery is not in the build. */
const isInGallery = (screen) => screen.address.startsWith('/kit.html')
async function startGallery() {
  const { createServer } = await import('vite')
  // Port 0 takes any free port, which siteOf reads back. Calls to the API go on to the started
  // service, so this can run only once `api` is set.
  const server = { port: 0, hmr: false, watch: null, proxy: { '/api/': api } }
  return (await createServer({ logLevel: 'error', server })).listen()
}

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-shots-'))
const { address: api, service } = await startService(folder)
/**
 * Listened for from the start: if the service ended before the cleanup, a listener added there
 * would miss it and wait forever.
 */
const ended = new Promise((resolve) => service.once('exit', resolve))
const vite = screens.some(isInGallery) ? await startGallery() : undefined
const siteOf = (screen) => (isInGallery(screen) ? `http://127.0.0.1:${vite.httpServer.address().port}` : api)
const browser = await chromium.launch({
  executablePath: findChromium() || undefined,
  // Letters would stand at whole pixels, which no user sees.
  args: ['--font-render-hinting=none'],
  ignoreDefaultArgs: ['--hide-scrollbars'],
})
mkdirSync('shots', { recursive: true })

const sessions = new Map()
async function sessionOf(email) {
  if (!sessions.has(email)) sessions.set(email, await signIn(api, email))
  return sessions.get(email)
}

/**
 * Takes one picture, such as shots/waybill-np-dark-390.png, in a browser context of its own, so
 * that storage isn't shared between themes or accounts. When opening the page or its steps fail,
 * the picture is still tried, and the problems are printed under its name.
 */
async function picture(screen, theme, width) {
  const name = `shots/${screen.key}-${theme}-${width}.png`
  const isPhone = width === '390'
  const context = await browser.newContext({
    baseURL: siteOf(screen),
    viewport: { width: Number(width), height: screen.tall ? TALL : HEIGHTS[width] },
    hasTouch: isPhone,
    isMobile: isPhone,
    // A whole page at twice its size has too many dots for a busy machine.
    deviceScaleFactor: isPhone && !screen.whole ? 2 : 1,
    locale: 'uk-UA',
    timezoneId: 'Europe/Kyiv',
    // Pages for buyers follow the system.
    colorScheme: theme,
  })
  const session = screen.account && (await sessionOf(screen.account))
  // Runs before the page's own scripts on every load, so the application finds the theme and the
  // session already stored. For a screen without an account `session` is undefined, and no token
  // is written.
  await context.addInitScript(
    ([look, signed]) => {
      localStorage.setItem('theme', look)
      localStorage.setItem('kordyx_theme', look)
      // Pictures show what a graphics card shows.
      sessionStorage.setItem('kx_glass', 'fast')
      if (!signed) return
      localStorage.setItem('kordyx_token', signed.token)
      localStorage.setItem('kordyx_user', JSON.stringify(signed.user))
    },
    [theme, session],
  )
  const page = await context.newPage()
  const problems = new Set()
  watchRequests(page)
  page.on('pageerror', (error) => problems.add(error.message))
  page.on('console', (message) => message.type() === 'error' && problems.add(message.text().split('\n')[0]))
  page.on('response', (answer) => answer.status() >= 500 && problems.add(`${answer.status()} ${answer.url()}`))
  try {
    await page.goto(screen.address)
    await settled(page, CALM)
    if (screen.steps) {
      await screen.steps(page)
      await settled(page, CALM)
    }
    // Whatever ends by itself is let run to its end.
    await page.evaluate(async () => {
      await document.fonts.ready
      // Endless animations and those on another timeline, such as scrolling, are left out: their
      // `finished` might never come. A cancelled one rejects, hence allSettled, and after 3
      // seconds the picture is taken anyway.
      const ends = (one) => one.timeline === document.timeline && one.effect?.getComputedTiming().endTime !== Infinity
      const moving = document.getAnimations().filter(ends)
      await Promise.race([
        Promise.allSettled(moving.map((one) => one.finished)),
        new Promise((done) => setTimeout(done, 3000)),
      ])
    })
  } catch (error) {
    problems.add(String(error.message).split('\n')[0])
  }
  await page
    .screenshot({ path: name, fullPage: Boolean(screen.whole), timeout: 90_000 })
    .catch((error) => problems.add(error.message.split('\n')[0]))
  await context.close()
  console.log([name, ...problems].join('\n    '))
}

try {
  // The themes of one screen and width are drawn side by side and the rest in turn, so no more
  // than two pictures are in work at once.
  for (const screen of screens)
    for (const width of widths) await Promise.all(themes.map((theme) => picture(screen, theme, width)))
} finally {
  await browser.close()
  await vite?.close()
  service.kill()
  // The folder holds the service's data, so it is removed only after the process has ended.
  await ended
  rmSync(folder, { recursive: true, force: true })
}
