// npm run build && node scripts/media/siteIcons.mjs: the home-screen icons, the social card and the cash-register guide's screenshot.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { signIn, startService } from '../service.mjs'
import { send } from '../shotSteps.mjs'
import { launchBrowser, saveDrawing, savePicture } from './drawing.mjs'

/** To the edges, with the letter in the middle: a home screen cuts its own shape out of it. */
const ICON = `<svg viewBox="-3 -4 40 40"><linearGradient id="tile" x2="1" y2="1"><stop stop-color="#7c6df2"/>
  <stop offset="1" stop-color="#3b34a8"/></linearGradient><rect x="-3" y="-4" width="40" height="40" fill="url(#tile)"/>
  <path fill="#fff" d="M9.2 7.2h4.2v17.6H9.2zM16 16l6.2-8.4h4L20 16l6.2 8.4h-4z"/></svg>`
/**
 * File name and side in pixels; all three are cut from the same drawing.
 */
const ICONS = { 'icon-192': 192, 'icon-512': 512, 'apple-touch-icon': 180 }

/**
 * Files are embedded because a page filled by `setContent` has no address from which relative
 * paths could be resolved.
 */
const inlined = (file, type) => `data:${type};base64,${readFileSync(file, 'base64')}`
/**
 * The family is named after its subset, and the card's `font` lists both names so that one text
 * can mix the two alphabets.
 */
const face = (subset) =>
  `@font-face{font-family:${subset};src:url(${inlined(`node_modules/@fontsource/unbounded/files/unbounded-${subset}-600-normal.woff2`, 'font/woff2')})}`
/**
 * A function and not a constant, since it reads `icon-192.png`, which this same run draws first.
 * The orders screenshot must already exist. It starts at 640 and is 980 wide, so the card's right
 * edge, at 1200, cuts it off.
 */
const socialCard = () => `<style>${face('latin')}${face('cyrillic')}</style>
  <body style="margin:0;padding:84px 72px;overflow:hidden;background:#0e0e13;color:#f2f0ea;font:46px/1.25 latin,cyrillic">
  <div style="display:flex;align-items:center;gap:18px"><img src="${inlined('public/icon-192.png', 'image/png')}" width="68" style="border-radius:18px">kordyx</div>
  <p style="width:540px;margin:84px 0 28px">Усі замовлення в одному вікні</p>
  <div style="font-size:22px;color:#a5b4fc">Prom · Rozetka · Епіцентр · Kasta</div>
  <img src="${inlined('src/site/sections/orders-dark.webp', 'image/webp')}" style="position:fixed;left:640px;top:84px;width:980px;border:1px solid #34344a;border-radius:22px">`

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-icons-'))
const { address: baseURL, service } = await startService(folder)
const browser = await launchBrowser()

async function saveTokenForm() {
  const { token, user } = await signIn(baseURL, 'owner@demo.test')
  const page = await browser.newPage({ baseURL, viewport: { width: 1280, height: 1400 }, deviceScaleFactor: 1.5 })
  // Runs before the page's own scripts, so the application finds the session on its first load.
  // The values are passed as an argument because the function is sent to the browser and can't see
  // variables from here.
  await page.addInitScript(
    (keys) => {
      for (const [key, value] of Object.entries(keys)) localStorage.setItem(key, value)
    },
    { theme: 'dark', kordyx_token: token, kordyx_user: JSON.stringify(user) },
  )
  await page.goto('/#orders', { waitUntil: 'networkidle' })
  await send(page, 'open-shops', { shopId: 3 })
  const card = page.getByRole('region', { name: 'Фіскальні чеки (ПРРО)' })
  // Either label is accepted, so the step works whether or not the form was filled in before.
  await card.getByRole('button', { name: /Заповнити|Змінити/ }).click()
  await card.getByRole('button', { name: 'Вчасно.Каса', exact: true }).click()
  // The field appears after the choice above; without the wait the picture could show the form
  // before it.
  await card.getByLabel('Токен каси').first().waitFor()
  await savePicture('public/vchasno-kasa-guide-step.png', await card.screenshot({ animations: 'disabled' }))
}

try {
  const page = await browser.newPage()
  // Has to come before `socialCard()`, which embeds one of these icons.
  for (const [name, size] of Object.entries(ICONS)) await saveDrawing(page, `public/${name}.png`, ICON, size)
  // The screenshot below covers the viewport, so this is what sets the social card's size.
  await page.setViewportSize({ width: 1200, height: 630 })
  await page.setContent(socialCard())
  await savePicture('public/og-image.png', await page.screenshot())
  await saveTokenForm()
} finally {
  await browser.close()
  // The folder is removed once the service has exited, as a running one could still be using its
  // files. The listener is attached before `kill`, so the exit can't be missed, and `finally` does
  // this after a failed step too.
  service.once('exit', () => rmSync(folder, { recursive: true, force: true })).kill()
}
