import { setTimeout } from 'node:timers/promises'

const fetching = new WeakMap()
/**
 * Longer than any answer takes. The browser never tells how a request ended that was on its way while `page.route` began
 * and the page was loaded anew.
 */
const LOST_AFTER = 15_000

/** Call it before the page is opened, so that `settled` knows what is on its way. */
export function watchRequests(page) {
  const requests = new Map()
  fetching.set(page, requests)
  page.on('request', (request) => requests.set(request, performance.now()))
  for (const end of ['requestfinished', 'requestfailed']) page.on(end, (request) => requests.delete(request))
}

/** Every answer has come and is drawn, and for `calm` milliseconds nothing more was asked for. */
export async function settled(page, calm = 100) {
  const requests = fetching.get(page)
  for (let since = performance.now(); performance.now() - since < calm; ) {
    await setTimeout(25)
    const isAwaited = [...requests.values()].some((start) => performance.now() - start < LOST_AFTER)
    if (!isAwaited && (await hasDrawn(page))) continue
    since = performance.now()
  }
}

/**
 * False when the page went elsewhere meanwhile. Drawing what has come goes before a task in the background; on a page that
 * never rests, as on a busy machine, that one would never run.
 */
const hasDrawn = (page) =>
  page
    .evaluate(() =>
      Promise.race([
        scheduler.postTask(() => true, { priority: 'background' }),
        scheduler.postTask(() => true, { delay: 3_000 }),
      ]),
    )
    .catch((problem) => {
      if (page.isClosed()) throw problem
      return false
    })
