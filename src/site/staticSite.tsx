/*
 * Renders the static site to a map of file names and contents and leaves the writing to its
 * caller. Pages go through React to plain markup with no hydration data; the crawler files are
 * added as ready text.
 */
import type { ReactNode } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { SITE_PAGES } from './pages/sitePages'
import { ApiReferencePage } from './reference/ApiReferencePage'
import { MANIFEST, ROBOTS, sitemap } from './static/crawlerFiles'
import { digest, fullDigest } from './static/digest'
import { FramedPage } from './static/FramedPage'
import { NotFoundPage, PlainPage } from './static/PlainPage'
import { LEGAL_PAGES, StaticLegalPage } from './static/StaticLegalPage'
import { HomeHead, IbanHead } from './static/startHeads'

export { FONT_FILES } from './static/fonts'

/**
 * React doesn't print a doctype, and without one browsers fall back to quirks mode.
 */
const html = (page: ReactNode) => `<!doctype html>${renderToStaticMarkup(page)}`
/**
 * Expects a slash at both ends: '/blog/' gives 'blog/index.html' and '/' gives 'index.html'.
 */
const fileOf = (path: string) => `${path.slice(1)}index.html`

/** What the build writes beside the application, by file name. No page of it loads the application. */
export function staticFiles(): Map<string, string> {
  const files = new Map([
    ['404.html', html(<NotFoundPage />)],
    ['api/index.html', html(<ApiReferencePage />)],
    ['sitemap.xml', sitemap()],
    ['robots.txt', ROBOTS],
    ['manifest.webmanifest', JSON.stringify(MANIFEST, null, 2)],
    ['llms.txt', digest()],
    ['llms-full.txt', fullDigest()],
  ])
  for (const page of SITE_PAGES)
    files.set(fileOf(page.path), html(page.isPlain ? <PlainPage page={page} /> : <FramedPage page={page} />))
  // Legal paths come without the final slash that fileOf needs, so it is added here.
  for (const page of LEGAL_PAGES) files.set(fileOf(`${page.path}/`), html(<StaticLegalPage page={page} />))

  const key: string | undefined = import.meta.env.VITE_INDEXNOW_KEY
  // A malformed key stops the build; with no key, the key file is simply not made.
  if (key && !/^[0-9a-f]{32}$/.test(key)) throw new Error('VITE_INDEXNOW_KEY must be 32 lower-case hexadecimal digits')
  if (key) files.set(`${key}.txt`, key)
  return files
}

/** For `<!--head home-->` and `<!--head iban-->` of the application's own pages. */
export const startHead = (name: string) => renderToStaticMarkup(name === 'iban' ? <IbanHead /> : <HomeHead />)
