/** Brings a screen's files into the browser's cache once everything that is needed now has arrived. */
export function fetchLater(...screens: string[]) {
  const fetchThem = () => {
    for (const href of new Set(screens.flatMap((screen) => window.__kxBundles?.[screen] ?? []))) {
      const link = document.createElement('link')
      Object.assign(link, { rel: 'prefetch', crossOrigin: '', href })
      document.head.append(link)
    }
  }
  const wait = () => setTimeout(fetchThem, 3000)
  if (document.readyState === 'complete') wait()
  else window.addEventListener('load', wait, { once: true })
}
