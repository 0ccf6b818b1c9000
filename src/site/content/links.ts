/*
 * Builds the links the site shares: sign-in and sign-up, the comparison pages, and a resource list
 * that draws on those pages.
 */
import { COMPARED_PRODUCTS } from './comparison'

export const SIGNIN_URL = '/?auth=clerk'
export const SIGNUP_URL = '/?auth=clerk&mode=register'

/** For a link to an outside service. */
export const NEW_TAB = { target: '_blank', rel: 'noopener noreferrer' } as const

export interface SiteLink {
  label: string
  href: string
}

/**
 * The entry keyed kordyx is left out, so no page compares it with itself.
 */
export const COMPARISON_PAGES = COMPARED_PRODUCTS.filter(({ key }) => key !== 'kordyx').map(({ key, name }) => ({
  slug: key,
  name,
}))
export const comparisonLink = ({ slug, name }: { slug: string; name: string }): SiteLink => ({
  label: `Порівняння з ${name}`,
  href: `/compare/${slug}`,
})

/**
 * The keycrm page is filtered in rather than looked up, so without it the list is merely one link
 * shorter.
 */
export const RESOURCE_LINKS: readonly SiteLink[] = [
  { label: 'CRM для Prom', href: '/crm-dlya-prom' },
  { label: 'CRM для Rozetka', href: '/crm-dlya-rozetka' },
  { label: 'Рішення для маркетплейсів', href: '/rishennya/marketplejsy' },
  { label: 'Блог', href: '/blog' },
  ...COMPARISON_PAGES.filter(({ slug }) => slug === 'keycrm').map(comparisonLink),
  { label: 'API для сайту', href: '/integration' },
]
