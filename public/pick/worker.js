// Keeps the storekeeper's page for warehouses without a network. It is the same for every link.
const PAGE = '/pick/'
const PATIENCE_MS = 4000

addEventListener('install', (event) => {
  skipWaiting()
  event.waitUntil(caches.open('pick').then((cache) => cache.add(PAGE)))
})
addEventListener('fetch', (event) => {
  if (event.request.mode !== 'navigate') return
  const kept = caches.open('pick').then((cache) => cache.match(PAGE))
  const fresh = fetch(event.request).then(async (page) => {
    if (page.ok) await (await caches.open('pick')).put(PAGE, page.clone())
    return page
  })
  event.waitUntil(fresh.catch(() => {}))
  // A network that hangs is worse than none: the kept page is there after a moment.
  const soon = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS)).then(() => kept)
  event.respondWith(
    Promise.race([fresh, soon])
      .catch(() => kept)
      .then((page) => page ?? fresh),
  )
})
