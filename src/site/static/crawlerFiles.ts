/*
 * Produces the files that crawlers and browsers ask for by convention: the sitemap, robots.txt and
 * the web app manifest. Pages are picked from the site's list by path patterns, so a new page
 * under a known prefix joins the sitemap by itself. The article and Russian groups are exported
 * because the text digest lists the same ones.
 */
import { SITE_ORIGIN } from '@/core/ownPages'
import type { ListedPage } from '../pages/sitePage'
import { alternatesOf, HOME_PAGE, IBAN_PAGE, INTEGRATION_PAGES, pagesAt } from '../pages/sitePages'
import { absolute, NIGHT } from './head'

/**
 * The final dot asks for at least one more character, so "/blog/" itself is left out while
 * "/blog/x/" matches.
 */
const articles = pagesAt(/^\/blog\/./)
/**
 * `isPlain` splits the articles in two, so an article lands in exactly one of these groups.
 */
export const OLDER_ARTICLES = articles.filter(({ isPlain }) => isPlain)
export const TWIN_ARTICLES = articles.filter(({ isPlain }) => !isPlain)
/**
 * flatMap calls pagesAt with the index and the array as well, so an optional second parameter
 * added to pagesAt would receive them. Results follow the order of the patterns.
 */
export const RUSSIAN_PAGES = [/^\/ru\/blog\/./, /^\/ru\/compare/, /^\/ru\/(crm|rishennya)/, /^\/ru\/blog\/$/].flatMap(
  pagesAt,
)

/**
 * Sets the order of the sitemap. Nothing removes duplicates, so patterns must not overlap: the
 * blog's front page is matched with `$` because its articles come from their own groups. The Viber
 * entry is written by hand, and its date has to be changed here.
 */
const MAPPED: readonly Pick<ListedPage, 'path' | 'updated'>[] = [
  HOME_PAGE,
  ...pagesAt(/^\/blog\/$/),
  ...OLDER_ARTICLES,
  ...pagesAt(/^\/perekhid/),
  { path: '/integrations/viber/', updated: '2026-11-14' },
  ...TWIN_ARTICLES,
  ...[/^\/compare/, /^\/crm-dlya/].flatMap(pagesAt),
  ...INTEGRATION_PAGES,
  ...[/^\/mozhlyvosti/, /^\/dlya-kogo/, /^\/dopomoga/, /^\/rishennya/].flatMap(pagesAt),
  ...RUSSIAN_PAGES,
  IBAN_PAGE,
]

/**
 * A page with twins in other languages gets one alternate link for each; with none, the spread
 * adds no lines.
 */
export function sitemap() {
  const entries = MAPPED.flatMap(({ path, updated }) => [
    '  <url>',
    `    <loc>${absolute(path)}</loc>`,
    `    <lastmod>${updated}</lastmod>`,
    ...alternatesOf(path).map(
      ([language, twin]) => `    <xhtml:link rel="alternate" hreflang="${language}" href="${absolute(twin)}"/>`,
    ),
    '  </url>',
  ])
  // The XML declaration must be the first thing in the file, so the template starts right after
  // the backtick. The xhtml namespace is what makes the alternate links valid.
  return `<?xml version="1.0" encoding="UTF-8"?>
<urlset xmlns="http://www.sitemaps.org/schemas/sitemap/0.9" xmlns:xhtml="http://www.w3.org/1999/xhtml">
${entries.join('\n')}
</urlset>
`
}

/**
 * The first item of a row is a label for the comment, and the rest are user-agent names. The tuple
 * type demands the label but allows any number of agents.
 */
const CRAWLERS: readonly (readonly [operator: string, ...agents: string[]])[] = [
  ['OpenAI', 'GPTBot', 'OAI-SearchBot', 'ChatGPT-User'],
  ['Anthropic', 'ClaudeBot', 'Claude-Web', 'anthropic-ai'],
  ['Perplexity', 'PerplexityBot', 'Perplexity-User'],
  ['Google', 'Google-Extended'],
  ['Apple', 'Applebot-Extended', 'Applebot'],
  ['Microsoft', 'bingbot', 'BingPreview'],
  ['Meta', 'Meta-ExternalAgent', 'Meta-ExternalFetcher', 'FacebookBot'],
  ['Cohere', 'cohere-ai', 'cohere-training-data-crawler'],
  ['Mistral', 'MistralAI-User'],
  ['DuckDuckGo', 'DuckAssistBot'],
  ['You.com', 'YouBot'],
  ['ByteDance', 'Bytespider'],
  ['Common Crawl', 'CCBot'],
  ['Yandex', 'YandexBot'],
  ['Diffbot', 'Diffbot'],
]

/**
 * Every agent gets a group of its own, so the OpenAI row yields three groups under the same
 * comment. Joining with an empty line keeps the groups apart.
 */
export const ROBOTS = [
  `# Kordyx\n# ${SITE_ORIGIN}`,
  '# Everybody\nUser-agent: *\nAllow: /\nDisallow: /api/\nDisallow: /admin\nDisallow: /experimental',
  ...CRAWLERS.flatMap(([operator, ...agents]) =>
    agents.map((agent) => `# ${operator}\nUser-agent: ${agent}\nAllow: /`),
  ),
  `Sitemap: ${absolute('/sitemap.xml')}\n`,
].join('\n\n')

/**
 * The colours share NIGHT with the theme-color tag of the framed pages, so the installed app and
 * the site change together.
 */
export const MANIFEST = {
  name: 'Kordyx',
  short_name: 'Kordyx',
  description: 'Українська CRM для Prom і Rozetka з AI',
  start_url: '/',
  scope: '/',
  display: 'standalone',
  orientation: 'any',
  background_color: NIGHT,
  theme_color: NIGHT,
  lang: 'uk',
  categories: ['business', 'productivity'],
  icons: [
    { src: '/icon-192.png', sizes: '192x192', type: 'image/png', purpose: 'any' },
    { src: '/icon-512.png', sizes: '512x512', type: 'image/png', purpose: 'any maskable' },
  ],
}
