/*
 * Gathers the pre-written pages of both languages into one list and answers questions about it:
 * which pages match a pattern, and which address is a page's twin. `alternatesOf` builds on
 * `twinsOf`, which searches `SITE_PAGES`. The application's own pages are described separately and
 * stay out of that list, so neither lookup finds them.
 */
import { IBAN_PAGE_DESCRIPTION, IBAN_PAGE_TITLE } from '@/payments/ibanPage'
import { ACTIVE_INTEGRATIONS } from '../content/integrations'
import { BLOG_INDEXES } from './blogIndexes'
import { comparisonPages } from './comparisonPages'
import { HELP_ARTICLES, HELP_INDEX } from './helpPages'
import { AUDIENCE_PAGES, MODULE_PAGES, TABLES_UPDATED } from './modulePages'
import { byPath, type ListedPage, type SitePage } from './sitePage'
import { WRITTEN_PAGES } from './writtenPages'

export const SITE_PAGES: readonly SitePage[] = [
  ...BLOG_INDEXES,
  ...WRITTEN_PAGES,
  ...comparisonPages('uk'),
  ...comparisonPages('ru'),
  ...MODULE_PAGES,
  ...AUDIENCE_PAGES,
  ...HELP_ARTICLES,
  HELP_INDEX,
]

/**
 * Pass a pattern without the `g` or `y` flag: `test` would then remember its position between
 * pages and skip matches.
 */
export const pagesAt = (paths: RegExp) => SITE_PAGES.filter(({ path }) => paths.test(path))

/** The addresses of a page in both languages; nothing for a page without a twin. */
export function twinsOf(path: string): { uk: string; ru: string } | undefined {
  // Either language may come in: `/ru/blog/` and `/blog/` both give `/blog/` here and `/ru/blog/`
  // below.
  const uk = path.replace(/^\/ru\//, '/')
  const ru = `/ru${uk}`
  // Only the Russian address is looked up; the Ukrainian one is taken to exist.
  return SITE_PAGES.some((page) => page.path === ru) ? { uk, ru } : undefined
}

export function alternatesOf(path: string) {
  const twins = twinsOf(path)
  return twins ? Object.entries({ ...twins, 'x-default': twins.uk }) : []
}

// The pages below are the application's own.

export const HOME_PAGE: ListedPage = {
  path: '/',
  title: 'Kordyx — CRM для Prom, Rozetka, Епіцентру й Kasta',
  description: 'Замовлення, накладні, склад, чеки й чати онлайн-продавця в одному вікні.',
  updated: '2026-10-15',
}
export const IBAN_PAGE: ListedPage = {
  path: '/iban',
  title: IBAN_PAGE_TITLE,
  description: IBAN_PAGE_DESCRIPTION,
  updated: '2026-11-16',
}
/**
 * The index is added after sorting, so it stays last.
 */
export const INTEGRATION_PAGES: readonly ListedPage[] = [
  ...ACTIVE_INTEGRATIONS.filter(({ href }) => !href)
    .map(({ slug, n, note }) => ({
      path: `/integrations/${slug}/`,
      title: `${n} і Kordyx`,
      description: note,
      updated: TABLES_UPDATED,
    }))
    .sort(byPath),
  {
    path: '/integrations/',
    title: 'Інтеграції Kordyx',
    description: 'Майданчики, сайти, перевізники, каси, банки й месенджери, з якими працює Kordyx.',
    updated: TABLES_UPDATED,
  },
]
