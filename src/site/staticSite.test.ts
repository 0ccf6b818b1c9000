/*
 * Checks the finished site as text: staticFiles runs once for the whole module, and the tests
 * search the resulting map of names and contents with patterns. They depend on the exact markup,
 * so a change to a class name, a heading or the order of attributes can fail them though the page
 * still works.
 */
import { expect, test } from 'vitest'
import { pageFor } from './hosting'
import { findFeature } from './pages/featureBlocks'
import { HELP_TOPICS } from './pages/helpPages'
import { MODULE_FEATURES } from './pages/modulePages'
import { twinsOf } from './pages/sitePages'
import { staticFiles } from './staticSite'

const files = staticFiles()
/**
 * Returns the first group of each match, so a pattern needs a group, and the g flag too, without
 * which matchAll throws. A missing file gives an empty list.
 */
const found = (file: string, pattern: RegExp) => [...(files.get(file) ?? '').matchAll(pattern)].map(([, text]) => text)

// The final slash can matter: /blog/ gets the written page and /blog gets index.html, while
// /compare gets its page without one.
test.each([
  ['/blog', 'index.html', 200],
  ['/blog/', 'blog/index.html', 200],
  ['/blog/12', 'index.html', 200],
  ['/compare/keycrm', 'index.html', 200],
  ['/compare', 'compare/index.html', 200],
  ['/crm-dlya-prom', 'crm-dlya-prom/index.html', 200],
  ['/integrations/prom/', 'index.html', 200],
  ['/ru/', 'index.html', 200],
  ['/ru/nemaye/', '404.html', 404],
  ['/dopomoga/../api/', '404.html', 404],
])('%s is answered by %s', (path, file, status) =>
  expect(pageFor(path, (name) => files.has(name))).toEqual({ file, status }),
)

// Compares the list of names not found with an empty one, so a failure prints the missing names.
test('every entry of the guide that a page names is there', () => {
  const named = [...Object.values(MODULE_FEATURES), ...HELP_TOPICS.map(([, , ...features]) => features)].flat()
  expect(named.filter((beginning) => !findFeature(beginning))).toEqual([])
})

// A new page means raising these counts. The digest names 104 + 15 = 119 addresses, all of them in
// the sitemap, which has 3 more.
test('the sitemap and the digest list each page once', () => {
  const mapped = found('sitemap.xml', /<loc>(.+)<\/loc>/g)
  expect([mapped.length, new Set(mapped).size]).toEqual([122, 122])
  const described = found('llms.txt', /\]\((.+)\): /g)
  expect(new Set(described).size).toBe(104 + 15)
  expect(mapped).toEqual(expect.arrayContaining(described))
})

// The group spans language and address together, so equal lists mean equal pairs. The i flag
// accepts hrefLang as well as hreflang.
test('twins name each other alike, and a page without one names none', () => {
  const alternates = (path: string) => found(`${path}/index.html`, /hreflang="(\S+" href="\S+)"/gi)
  expect(alternates('compare/keycrm')).toHaveLength(3)
  expect(alternates('ru/compare/keycrm')).toEqual(alternates('compare/keycrm'))
  expect(alternates('crm-dlya-kasta')).toEqual([])
})

test('every page with a twin has the switch to it', () => {
  // Turns a file name back into a path: 'ru/compare/keycrm/index.html' becomes
  // '/ru/compare/keycrm/'.
  for (const name of files.keys()) {
    const path = `/${name.replace('index.html', '')}`
    const twins = twinsOf(path)
    if (!twins) continue
    const other = path === twins.uk ? twins.ru : twins.uk
    expect(found(name, /class="language" href="([^"]+)"/g), name).toContain(other)
  }
})

// Guides are recognised by a phrase in their text. The lower bound stops the test from passing on
// an empty list if that phrase is reworded.
test('every guide to a connection has steps', () => {
  const guides = [...files].filter(([, text]) => text.includes('>сторінці інтеграції</a>'))
  expect(guides.length).toBeGreaterThan(5)
  expect(guides.filter(([, text]) => !text.includes('Кроки</h2><ol')).map(([name]) => name)).toEqual([])
})

test.each([
  ['dlya-kogo/vyrobnyk', 'gen-seg-vyrobnyk'],
  ['ru/compare/keycrm', 'ru-compare-keycrm'],
  ['perekhid-z-keycrm', 'perekhid-keycrm'],
])('the sign-up links of %s carry %s', (path, key) =>
  expect(new Set(found(`${path}/index.html`, /utm_content=([\w-]+)/g))).toEqual(new Set([key])),
)

// Parsing throws on broken JSON, and the name passed to expect tells which file failed.
test('no page has an unfilled place or broken structured data', () => {
  for (const [name, text] of files) {
    expect(text, name).not.toMatch(/\{\{|undefined/)
    for (const data of found(name, /ld\+json">(.*?)<\/script>/g)) expect(JSON.parse(data ?? '')).toHaveProperty('@type')
  }
})
