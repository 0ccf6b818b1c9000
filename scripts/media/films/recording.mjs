// A clip is recorded as one screenshot per step, so that a slow machine makes the same film as a fast one.
import { loadImage } from '@napi-rs/canvas'
import { openOwnerPage } from '../ownerPage.mjs'

export const WINDOW = { width: 1440, height: 810 }

/** Returns a function that waits until nothing is being fetched and the page has stopped changing. */
function watchForCalm(page) {
  const requests = new Set()
  page.on('request', (request) => requests.add(request))
  for (const end of ['requestfinished', 'requestfailed']) page.on(end, (request) => requests.delete(request))
  return async () => {
    let before = -1
    for (let turn = 0, quiet = 0; turn < 60 && quiet < 3; turn++) {
      await page.waitForTimeout(150)
      const size = await page.evaluate(() => document.body.innerHTML.length)
      quiet = size === before && requests.size === 0 ? quiet + 1 : 0
      before = size
    }
  }
}

/** Runs in the page. The recording's own address would mean nothing to a viewer. */
function hideLocalAddress() {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const node = texts.currentNode
    if (node.data.includes(location.origin)) node.data = node.data.replace(location.origin, 'https://example.com')
  }
}

/** Plays a clip's steps. A shot is `{ picture, caption, box, zoom, isPress }`, where `box` is what the camera looks at. */
export async function record(browser, baseURL, session, { address, play }) {
  const options = { baseURL, theme: 'dark', viewport: WINDOW, deviceScaleFactor: 1.5 }
  const page = await openOwnerPage(browser, session, options)
  const calm = watchForCalm(page)
  const shots = []

  async function shoot(target, shot) {
    await target.waitFor()
    await calm()
    await target.evaluate((element) => {
      const { top, bottom } = element.getBoundingClientRect()
      // The caption covers the foot of the picture.
      if (top < 0 || bottom > innerHeight * 0.8) element.scrollIntoView({ block: 'center', behavior: 'instant' })
    })
    await page.evaluate(hideLocalAddress)
    const picture = await loadImage(await page.screenshot({ type: 'jpeg', quality: 95 }))
    shots.push({ ...shot, picture, box: await target.boundingBox() })
  }
  const show = (target, caption, zoom = 1.6) => shoot(target.first(), { caption, zoom })
  async function press(target, caption, zoom = 1.5) {
    await shoot(target.first(), { caption, zoom, isPress: true })
    await target.first().click()
  }

  await page.goto(address)
  await play({ page, press, show, calm })
  await page.close()
  return shots
}
