const fetched = new Set<string>()

/** Brings screens' files into the browser's cache, after everything that is needed now. A failure has no effect. */
export function fetchFiles(...screens: string[]) {
  for (const href of screens.flatMap((screen) => window.__kxBundles?.[screen] ?? [])) {
    if (fetched.has(href)) continue
    fetched.add(href)
    const link = document.createElement('link')
    Object.assign(link, { rel: 'prefetch', crossOrigin: '', href })
    document.head.append(link)
  }
}

/** The same once the page has loaded and had some time. */
export function fetchLater(...screens: string[]) {
  const wait = () => setTimeout(() => fetchFiles(...screens), 3000)
  if (document.readyState === 'complete') wait()
  else window.addEventListener('load', wait, { once: true })
}
