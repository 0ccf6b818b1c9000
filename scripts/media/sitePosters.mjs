// npm run build && node scripts/media/sitePosters.mjs: the landing's screenshots and the films' posters, from the running application.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { signIn, startService } from '../service.mjs'
import { launchBrowser, savePicture } from './drawing.mjs'
import { openOwnerPage } from './ownerPage.mjs'

/**
 * Three clips share this address, which lets the loop below reuse one screenshot for them.
 */
const ORDERS = '/#orders/all'
const moduleStrip = (slug) => `#m-${slug} .kx-strip`

/** By clip: the screen that it shows, and the landing's strip that tells its point where the screen is too small to read. */
const TOUR = {
  orders: [ORDERS, moduleStrip('zamovlennya')],
  stock: ['/#stock', moduleStrip('sklad')],
  invoices: ['/#invoices', moduleStrip('groshi')],
  chats: ['/#chats', moduleStrip('chaty')],
  automations: ['/#automations', moduleStrip('avtomatyzatsiyi')],
  overview: ['/#overview', moduleStrip('analityka')],
  ailisting: ['/#ailisting', moduleStrip('kartky-shi')],
  'parcel-dark': [ORDERS, '#specials article:last-child .kx-strip'],
  'receipt-dark': [ORDERS, '#blymash article:first-child .kx-strip'],
}

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-posters-'))
const { address: baseURL, service } = await startService(folder)
const browser = await launchBrowser()
const session = await signIn(baseURL, 'owner@demo.test')

/**
 * A new page for each picture, because `openOwnerPage` sets the theme before the application
 * loads. The result is 2160 by 1290 pixels: the viewport times 1.5.
 */
async function screenshot(address, theme) {
  const viewport = { width: 1440, height: 860 }
  const page = await openOwnerPage(browser, session, { baseURL, theme, viewport, deviceScaleFactor: 1.5 })
  await page.goto(address, { waitUntil: 'networkidle' })
  // Counters and hints follow the first rows.
  await page.waitForTimeout(1_500)
  const png = await page.screenshot()
  await page.close()
  return png
}

/**
 * `format` has to name what the bytes really are; nothing is converted here.
 */
const asAddress = (picture, format = 'png') => `data:image/${format};base64,${picture.toString('base64')}`

const GROUND =
  'radial-gradient(70% 110% at 0 100%,#7c3aed,transparent),radial-gradient(70% 110% at 100% 0,#2563eb,transparent),#1b1640'
const LIFTED = 'box-shadow:0 0 0 2px #fff3,0 40px 90px #000a'

/** Pictures, each with its style, on the landing's colours. */
async function poster(...layers) {
  const page = await browser.newPage({ viewport: { width: 1280, height: 720 } })
  // Each layer is an address and a style, and later ones lie over earlier ones. Being positioned
  // absolutely, they don't push each other, and whatever passes the frame's edge is cut off.
  const pictures = layers.map(([address, style]) => `<img src="${address}" style="position:absolute;${style}">`)
  await page.setContent(`<body style="margin:0;height:720px;overflow:hidden;background:${GROUND}">${pictures.join('')}`)
  const png = await page.screenshot()
  await page.close()
  return png
}

try {
  // Kept in a variable because the hero poster below uses the same picture.
  const lightOrders = await screenshot(ORDERS, 'light')
  await savePicture('src/site/sections/orders.webp', lightOrders)
  await savePicture('src/site/sections/orders-dark.webp', await screenshot(ORDERS, 'dark'))
  // The mascot in `point.webp` points to the left, so `scale:-1 1` mirrors it towards the
  // screenshot, which stands on its right. It comes second to lie in front.
  const hero = await poster(
    [
      asAddress(lightOrders),
      `left:340px;top:84px;width:1120px;border-radius:22px;transform:perspective(1800px) rotateY(-15deg) rotateX(5deg);${LIFTED}`,
    ],
    [
      asAddress(readFileSync('public/blymash/point.webp'), 'webp'),
      'left:10px;top:170px;width:400px;scale:-1 1;filter:drop-shadow(0 24px 30px #0008)',
    ],
  )
  await savePicture('public/promo/blymash-hero-v5.jpg', hero)

  // As narrow as a phone, so that a strip's text is large. At a scale of 3 a strip may be up to
  // 1140 pixels wide, enough to fill its 940 on the poster without being enlarged.
  const landing = await browser.newPage({
    baseURL,
    viewport: { width: 380, height: 800 },
    deviceScaleFactor: 3,
    reducedMotion: 'reduce',
  })
  // Set before the landing's scripts run, so light strips stand out on the dark screens behind
  // them.
  await landing.addInitScript(() => localStorage.setItem('theme', 'light'))
  await landing.goto('/')
  const screens = new Map()
  for (const [name, [address, selector]] of Object.entries(TOUR)) {
    // Nine clips need just seven screenshots: the orders screen is taken for the first clip and
    // found in the map for the two parcel and receipt ones.
    if (!screens.has(address)) screens.set(address, await screenshot(address, 'dark'))
    const strip = landing.locator(selector)
    // Brings the strip into view and then pauses, so that whatever the scrolling sets off has time
    // to finish before the picture.
    await strip.evaluate((element) => element.scrollIntoView({ block: 'center' }))
    await landing.waitForTimeout(400)
    // The screen fills the back and runs off the right edge, as 230 plus 1200 passes 1280. The
    // strip covers its lower left part.
    const png = await poster(
      [asAddress(screens.get(address)), `left:230px;top:56px;width:1200px;border-radius:22px;${LIFTED}`],
      [asAddress(await strip.screenshot()), `left:64px;bottom:64px;width:940px;border-radius:30px;${LIFTED}`],
    )
    await savePicture(`public/promo/tour/${name}.jpg`, png, 960)
  }
} finally {
  await browser.close()
  // `once` returns the service itself, so `kill` is called on it, and the temporary folder goes
  // after the process has ended.
  service.once('exit', () => rmSync(folder, { recursive: true, force: true })).kill()
}
