const fetched = new Map<string, Promise<boolean>>()

function fetchFile(href: string): Promise<boolean> {
  const known = fetched.get(href)
  if (known) return known
  const link = document.createElement('link')
  Object.assign(link, { rel: 'prefetch', crossOrigin: '', href })
  const arrival = new Promise<boolean>((resolve) => {
    link.onload = () => resolve(true)
    link.onerror = () => resolve(false)
  })
  fetched.set(href, arrival)
  document.head.append(link)
  return arrival
}

/** Brings a screen's files into the browser's cache, after everything that is needed now; tells whether all are there. */
export async function fetchFiles(screen: string): Promise<boolean> {
  const files = window.__kxBundles?.[screen]
  return files !== undefined && (await Promise.all(files.map(fetchFile))).every(Boolean)
}

/** The same once the page has loaded and had some time. */
export function fetchLater(...screens: string[]) {
  const wait = () => setTimeout(() => screens.map(fetchFiles), 3000)
  if (document.readyState === 'complete') wait()
  else window.addEventListener('load', wait, { once: true })
}
