import { setTimeout } from 'node:timers/promises'

const fetching = new WeakMap()

/** Call it before the page is opened, so that `settled` knows what is on its way. */
export function watchRequests(page) {
  const requests = new Set()
  /** The request for the document that the page is about to show. */
  let opening
  fetching.set(page, requests)
  page.on('request', (request) => {
    requests.add(request)
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) opening = request
  })
  page.on('framenavigated', (frame) => {
    if (!opening || frame !== page.mainFrame()) return
    // How the last document's requests end is not always told, least of all once `page.route` has begun to answer some.
    for (const request of requests) if (request !== opening) requests.delete(request)
    opening = undefined
  })
  for (const end of ['requestfinished', 'requestfailed']) page.on(end, (request) => requests.delete(request))
}

/** Every answer has come and is drawn, and for `calm` milliseconds nothing more was asked for. */
export async function settled(page, calm = 100) {
  const requests = fetching.get(page)
  for (let since = performance.now(); performance.now() - since < calm; ) {
    await setTimeout(25)
    if (requests.size === 0 && (await hasDrawn(page))) continue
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
