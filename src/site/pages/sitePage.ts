import { SIGNUP_URL } from '../content/links'
import type { FaqPair } from '../content/modules'
import type { Block } from '../prose/blocks'

export type PageLink = readonly [label: string, href: string]

/** What the sitemap and the digest say of an address. */
export interface ListedPage {
  path: string
  title: string
  description: string
  /** YYYY-MM-DD */
  updated: string
}

/** A pre-written page. Its language and its twin follow from its path. */
export interface SitePage extends ListedPage {
  /** In the breadcrumbs. */
  name: string
  parent?: PageLink
  heading: string
  lead: string
  blocks: readonly Block[]
  faq: readonly FaqPair[]
  /** Only articles have one. */
  topic?: string
  /** `utm_content`, where it is not made from the path. */
  key?: string
  /** Drawn in the plain frame. */
  isPlain?: boolean
  keywords?: string
  robots?: string
}

export type Language = 'uk' | 'ru'
export const languageOf = (path: string): Language => (path.startsWith('/ru/') ? 'ru' : 'uk')
export const inLanguage = (language: Language, path: string) => (language === 'ru' ? `/ru${path}` : path)

export const MIGRATION_PATH = '/perekhid-z-keycrm/'

export const signUpLink = ({ path, key }: Pick<SitePage, 'path' | 'key'>) =>
  `${SIGNUP_URL}&utm_source=site&utm_medium=seo&utm_content=${key ?? path.slice(1, -1).replaceAll('/', '-')}`

export const byPath = (one: ListedPage, other: ListedPage) => (one.path < other.path ? -1 : 1)
