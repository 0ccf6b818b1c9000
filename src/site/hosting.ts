/** Addresses that the application shows too: without the closing "/" they are its own. */
const APPLICATION_TOO = /^\/((compare|mozhlyvosti|dlya-kogo)\/[^/]+|blog|privacy|terms|data-deletion)$/
/** Only pre-written pages lie below these, so an unknown one is missing. */
const ONLY_WRITTEN = /^\/(dopomoga|ru)\/./
const PLAIN_PATH = /^(\/[a-z0-9-]+)+\/?$/

/** The page of the build that answers a path which names no file. What lies below `/api/` and `/lp/` is the server's. */
export function pageFor(path: string, isBuilt: (file: string) => boolean): { file: string; status: 200 | 404 } {
  if (/^\/pick\/[\w-]+\/?$/.test(path)) return { file: 'pick/index.html', status: 200 }
  const written = `${path.slice(1).replace(/\/$/, '')}/index.html`
  if (PLAIN_PATH.test(path) && !APPLICATION_TOO.test(path) && isBuilt(written)) return { file: written, status: 200 }
  return ONLY_WRITTEN.test(path) ? { file: '404.html', status: 404 } : { file: 'index.html', status: 200 }
}
