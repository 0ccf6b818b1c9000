/*
 * Gathers signs of a failed start from three sources: error events, unhandled rejections, and a
 * look after 20 seconds at whether `window.__kxMounted` is set. All three end in `report`, which
 * shares one counter between them and sends JSON with a short diagnosis of the page. A file that
 * fails before mounting may get a reload instead, limited by a time kept in session storage.
 */
import { withoutKeys } from '@/shell/withoutKeys'

// Runs before any bundle, on old browsers too: it tells the server what keeps the application from starting.
;(() => {
  const GAP = 30_000
  const PATIENCE = 20_000
  const start = Date.now()
  let reports = 0

  function diagnosis() {
    try {
      const root = document.getElementById('root')
      const files = performance.getEntriesByType('resource').filter((entry) => /\/assets\/.*\.js$/.test(entry.name))
      const last = files
        .slice(-6)
        .map((entry) => `${entry.name.split('/assets/')[1]?.slice(0, 28)}:${Math.round(entry.duration)}ms`)
      const html = root ? root.innerHTML.replace(/\s+/g, ' ').slice(0, 160) : '-'
      return `vis=${document.visibilityState} root=${html} js[${files.length}]=${last.join(',')}`
    } catch {
      return 'diag-fail'
    }
  }

  function report(kind: string, message: string, source: string) {
    // The counter rises before the comparison, so the first two reports of a page load go out,
    // whatever their kind, and later ones are dropped.
    if (++reports > 2) return
    try {
      const facts = {
        kind,
        msg: message.slice(0, 500),
        src: source.slice(0, 200),
        url: location.pathname + location.hash,
        ms: Date.now() - start,
        diag: diagnosis(),
      }
      const body = withoutKeys(JSON.stringify(facts))
      const address = '/api/auth/client-error'
      if (navigator.sendBeacon) navigator.sendBeacon(address, body)
      else {
        const request = new XMLHttpRequest()
        request.open('POST', address)
        request.send(body)
      }
    } catch {}
  }

  /** One reload brings back a file that a new build has replaced. */
  function reloadOnce() {
    try {
      const last = Number(sessionStorage.getItem('kx_asset_reload')) || 0
      // With nothing stored `last` is 0 and the reload goes ahead; a failure 10 seconds later
      // finds 10000 <= GAP and is reported instead. The time is stored before the reload, and
      // storage that throws means no reload, since nothing would then stop a loop.
      if (Date.now() - last <= GAP) return false
      sessionStorage.setItem('kx_asset_reload', String(Date.now()))
    } catch {
      return false
    }
    setTimeout(() => location.reload(), 400)
    return true
  }

  const isOwnFile = (source: string) =>
    source.indexOf('/assets/') === 0 || source.indexOf(`${location.origin}/assets/`) === 0

  // The error of a failed script or link doesn't bubble, so only the capture phase brings it to
  // the window.
  window.addEventListener(
    'error',
    (event) => {
      const element = event.target as Partial<HTMLScriptElement & HTMLLinkElement> | null
      // Firefox fails the preload of a module that it already has; a missing module fails its script or import too.
      if (element?.rel === 'modulepreload') return
      const source = String(event.filename || element?.src || element?.href || '')
      const message = String(event.message || '')
      if (!isOwnFile(source) && message.indexOf('assets/') < 0) return
      if (document.visibilityState === 'hidden') return
      const isFile = /^(SCRIPT|LINK)$/.test(String(element?.tagName))
      // `reloadOnce` stays last in the condition because it stores the time and sets off the
      // reload.
      if (isFile && !window.__kxMounted && reloadOnce()) return
      report('error', message || 'resource failed', source)
    },
    true,
  )

  window.addEventListener('unhandledrejection', ({ reason }) => {
    const text = String(reason?.message || reason)
    if (/import|chunk|module|assets/i.test(text)) report('rejection', text, '')
  })

  function look() {
    if (window.__kxMounted) return
    const root = document.getElementById('root')
    // A page with a text of its own is no empty page.
    if (!document.querySelector('.prerender-landing') && (!root || root.firstElementChild)) return
    if (document.visibilityState !== 'hidden') {
      report('not-mounted', 'Інтерфейс не відкрився за 20 секунд', '')
      return
    }
    // Once the tab is visible, the page gets another full 20 seconds before it is judged.
    document.addEventListener('visibilitychange', function wait() {
      if (document.visibilityState === 'hidden') return
      document.removeEventListener('visibilitychange', wait)
      setTimeout(look, PATIENCE)
    })
  }
  setTimeout(look, PATIENCE)
})()
