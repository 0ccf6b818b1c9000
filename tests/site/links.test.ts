/*
 * Looks for dead links and missing files across the public site. The first test crawls the pages
 * written beforehand, starting from the sitemap and adding each link it finds; the second group
 * opens every page in the table in a browser and reads the drawn markup. Both pass the addresses
 * through isRoute, writtenPage and missingFiles, and expect an empty list, so a failure names the
 * faulty paths.
 */
import type { APIRequestContext } from '@playwright/test'
import { expect, test } from '../service'

/** One address for each public route of the application, with words of its heading. */
const APPLICATION_PAGES: Record<string, string> = {
  '/': 'Блимаш помічає все',
  '/mozhlyvosti': 'Можливості Kordyx',
  '/mozhlyvosti/sklad': 'Спільний склад',
  '/dlya-kogo': 'Для кого Kordyx',
  '/dlya-kogo/kilka-fop': 'Кілька ФОПів',
  '/integrations': 'інтеграцій',
  '/integrations/prom': 'Prom',
  '/integrations/vchasno-kasa': 'Вчасно',
  '/compare/keycrm': 'KeyCRM',
  '/changelog': 'Що нового',
  '/blog': 'Блог',
  '/integration': 'Kordyx API',
  '/iban': 'IBAN',
  '/privacy': 'Політика конфіденційності',
  '/terms': 'оферт',
  '/data-deletion': 'Видалення даних',
}
/**
 * Routes that are valid targets of a link but have no entry in the table above.
 */
const OTHER_ROUTES = /^\/(signup|login|blog\/\d+)$/

/**
 * Drops a closing slash but keeps the root: "/blog/" becomes "/blog", while "/" has nothing before
 * its slash and stays.
 */
const bare = (path: string) => path.replace(/(.)\/$/, '$1')

/**
 * Picks the tags first and then their addresses within the site, cut before a query or hash:
 * "/blog?page=2#top" gives "/blog". Full addresses of other sites do not begin with a slash and
 * are left out.
 */
function addressesIn(html: string) {
  const inTags = (tags: RegExp) =>
    new Set(
      [...(html.match(tags) ?? []).join('').matchAll(/ (?:href|src|poster)="(\/[^"?#]*)/g)].map(
        ([, path = '']) => path,
      ),
    )
  return { links: inTags(/<a\s[^>]*>/g), files: inTags(/<(img|link|video)\s[^>]*>/g) }
}

async function mappedPaths(request: APIRequestContext) {
  const sitemap = await (await request.get('/sitemap.xml')).text()
  return [...sitemap.matchAll(/<loc>(.+)<\/loc>/g)].map(([, address = '']) => new URL(address).pathname)
}

/** The application answers any path, so its links are held against its routes and the pages that the sitemap lists. */
const isRoute = (path: string, mapped: string[]) =>
  bare(path) in APPLICATION_PAGES || OTHER_ROUTES.test(path) || mapped.includes(`${bare(path)}/`)

/** The text of a page that is written beforehand; nothing for one that the application draws. */
async function writtenPage(request: APIRequestContext, path: string) {
  const answer = await request.get(path)
  expect(answer.status(), path).toBe(200)
  const html = await answer.text()
  // The root element marks the shell of the application, whose content is not in the answer.
  return html.includes('id="root"') ? undefined : html
}

async function missingFiles(request: APIRequestContext, paths: Iterable<string>) {
  const missing = await Promise.all(
    [...paths].map(async (path) => {
      const answer = await request.head(path)
      // An HTML answer counts as missing, because the application answers unknown paths too. Found
      // files give an empty array, which flat removes.
      return answer.ok() && !answer.headers()['content-type']?.includes('html') ? [] : path
    }),
  )
  return missing.flat()
}

test('every link of the written pages leads to a page, and every file of theirs is there', async ({ request }) => {
  const mapped = await mappedPaths(request)
  const paths = new Set(['/404.html', ...mapped])
  // Named by hand, since addressesIn reads no meta tags or manifests.
  const files = new Set(['/og-image.png', '/icon-512.png'])
  const dead: string[] = []

  // The set grows while it is walked.
  for (const path of paths) {
    const html = await writtenPage(request, path)
    if (html === undefined && !isRoute(path, mapped)) dead.push(path)
    const found = addressesIn(html ?? '')
    for (const link of found.links) paths.add(link)
    for (const file of found.files) files.add(file)
  }

  // Guards against a crawl that passes only because it found next to nothing.
  expect([...paths]).toEqual(expect.arrayContaining(['/api/', '/api/v1/openapi.json', '/changelog']))
  expect([...dead, ...(await missingFiles(request, files))]).toEqual([])
})

test.describe('drawn by the application', () => {
  test.use({ contextOptions: { reducedMotion: 'reduce' } })

  for (const [path, heading] of Object.entries(APPLICATION_PAGES))
    test(`${path} has no dead link and no missing picture`, async ({ page, request }) => {
      await page.goto(path, { waitUntil: 'commit' })
      // Skips the heading of the pre-rendered copy, which could match before the application has
      // drawn its own.
      await expect(page.locator('h1:not(.prerender-landing *)').first()).toContainText(heading)
      await expect(page.getByText('Завантаження…')).toHaveCount(0)
      const { links, files } = addressesIn(await page.locator('#root').innerHTML())
      await page.close()

      const mapped = await mappedPaths(request)
      const dead: string[] = []
      // The page is requested only for a link that is no known route; one that then turns out to
      // be the bare application is dead.
      for (const link of links) if (!isRoute(link, mapped) && !(await writtenPage(request, link))) dead.push(link)
      expect([...dead, ...(await missingFiles(request, files))]).toEqual([])
    })
})
