/*
 * Supplies the shell of a static page and the parts of its head: title and description, link
 * previews, and schema.org objects that StructuredData prints as JSON-LD. Much is derived from the
 * page's path, which gives the language, the links to translations and the full address. The
 * object makers return plain data that can be nested, and the context is added once, around the
 * outermost object.
 */
import type { ReactNode } from 'react'
import { SITE_ORIGIN } from '@/core/ownPages'
import type { FaqPair } from '../content/modules'
import { type ListedPage, languageOf, type PageLink, type SitePage } from '../pages/sitePage'
import { alternatesOf } from '../pages/sitePages'

/**
 * Joins without adding a slash, so a path must bring its own leading one, as '/og-image.png' does.
 */
export const absolute = (path: string) => SITE_ORIGIN + path
export const NIGHT = '#0E0E13'
const LOCALES = { uk: 'uk_UA', ru: 'ru_UA' }

/**
 * Leaves the date out, so a page that has none can still be given these tags.
 */
type Described = Omit<ListedPage, 'updated'>

interface DocumentProps {
  language?: string
  head: ReactNode
  css: string
  children: ReactNode
}
/**
 * The CSS is put inline, with its comments cut first and each run of whitespace then squeezed to
 * one space. That applies inside quoted CSS strings too, so don't rely on double spaces there.
 */
export const Document = ({ language = 'uk', head, css, children }: DocumentProps) => (
  <html lang={language}>
    <head>
      <meta charSet="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      {head}
      <link rel="icon" href="/favicon.svg" type="image/svg+xml" />
      <style>{css.replace(/\/\*.*?\*\//gs, '').replace(/\s+/g, ' ')}</style>
    </head>
    <body>{children}</body>
  </html>
)

export const Description = ({ page, robots }: { page: Described; robots?: string }) => (
  <>
    <title>{page.title}</title>
    <meta name="description" content={page.description} />
    {robots && <meta name="robots" content={robots} />}
    <link rel="canonical" href={absolute(page.path)} />
    {alternatesOf(page.path).map(([language, path]) => (
      <link key={language} rel="alternate" hrefLang={language} href={absolute(path)} />
    ))}
  </>
)

export const OpenGraph = ({ page, isArticle }: { page: Described; isArticle?: boolean }) => (
  <>
    <meta property="og:type" content={isArticle ? 'article' : 'website'} />
    <meta property="og:title" content={page.title} />
    <meta property="og:description" content={page.description} />
    <meta property="og:url" content={absolute(page.path)} />
  </>
)

/**
 * The other locale is named just for a page that has alternates: a Ukrainian one then names ru_UA,
 * a Russian one uk_UA.
 */
export function SocialCards({ page, isArticle }: { page: Described; isArticle?: boolean }) {
  const language = languageOf(page.path)
  const picture = absolute('/og-image.png')
  return (
    <>
      <OpenGraph page={page} isArticle={isArticle} />
      <meta property="og:site_name" content="Kordyx" />
      <meta property="og:locale" content={LOCALES[language]} />
      {alternatesOf(page.path).length > 0 && (
        <meta property="og:locale:alternate" content={language === 'uk' ? LOCALES.ru : LOCALES.uk} />
      )}
      <meta property="og:image" content={picture} />
      <meta name="twitter:card" content="summary_large_image" />
      <meta name="twitter:title" content={page.title} />
      <meta name="twitter:description" content={page.description} />
      <meta name="twitter:image" content={picture} />
    </>
  )
}

export const typed = (type: string, fields: object) => ({ '@type': type, ...fields })

/** A "<" in a text could end the script. */
export const StructuredData = ({ data }: { data: object }) => (
  <script type="application/ld+json">
    {JSON.stringify({ '@context': 'https://schema.org', ...data }).replaceAll('<', '\\u003c')}
  </script>
)

export const ORGANISATION = typed('Organization', {
  name: 'Kordyx',
  url: absolute('/'),
  logo: absolute('/icon-512.png'),
})
export const APPLICATION = typed('SoftwareApplication', {
  name: 'Kordyx',
  applicationCategory: 'BusinessApplication',
  operatingSystem: 'Web, iOS',
  url: absolute('/'),
})

/**
 * Positions count from 1 while the array counts from 0: a trail of home and one page gives 1 and
 * 2.
 */
export const breadcrumbData = (trail: readonly PageLink[]) =>
  typed('BreadcrumbList', {
    itemListElement: trail.map(([name, path], at) =>
      typed('ListItem', { position: at + 1, name, item: absolute(path) }),
    ),
  })

export const faqData = (faq: readonly FaqPair[]) =>
  typed('FAQPage', {
    mainEntity: faq.map(([name, text]) => typed('Question', { name, acceptedAnswer: typed('Answer', { text }) })),
  })

export const articleData = ({ heading, updated, path }: Pick<SitePage, 'heading' | 'updated' | 'path'>) =>
  typed('Article', {
    headline: heading,
    inLanguage: languageOf(path),
    url: absolute(path),
    datePublished: updated,
    dateModified: updated,
    publisher: ORGANISATION,
  })

/**
 * The page itself must stay last, because Breadcrumbs prints the last entry as plain text and
 * links those before it. Without a parent the trail has two entries, with one it has three.
 */
export const trailOf = ({ path, name, parent }: SitePage): PageLink[] => [
  [languageOf(path) === 'ru' ? 'Главная' : 'Головна', '/'],
  ...(parent ? [parent] : []),
  [name, path],
]
