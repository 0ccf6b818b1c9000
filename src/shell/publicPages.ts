/*
 * Lists address patterns with the loader of the page behind each, and turns captured path parts
 * into that page's props. chooseView in routing.ts walks the list from the top and hands the match
 * to `props`, so a narrow pattern must stand before a wider one.
 */
import type { PublicPageEntry } from '@/core/shell'
import { changelogProps, withProps } from './withFeatures'

/**
 * An optional group that took no part in the match is undefined and stays so: /mozhlyvosti gives
 * slug undefined, /mozhlyvosti/Sklad gives 'sklad'.
 */
const lower = (text: string | undefined) => text?.toLowerCase()

/** Addresses that are open without signing in, for signed-in people as well; the first that matches is shown. */
export const PUBLIC_PAGES: PublicPageEntry[] = [
  {
    path: /^\/s\/([a-z0-9-]+)\/?$/i,
    load: () => import('@/catalogue/StorefrontPage'),
    // The slug keeps its capitals: /S/My-Shop/ gives 'My-Shop'.
    props: ([, slug]) => ({ slug }),
  },
  {
    path: /^\/compare\/([a-z0-9-]+)\/?$/i,
    load: () => import('@/site/ComparisonPage'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  { path: /^\/integrations\/vchasno-kasa\/?$/i, load: () => import('@/site/CashRegisterGuidePage') },
  {
    path: /^\/mozhlyvosti(?:\/([a-z0-9-]+))?\/?$/i,
    load: () => import('@/site/ModulePage'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  {
    path: /^\/dlya-kogo(?:\/([a-z0-9-]+))?\/?$/i,
    load: () => import('@/site/SegmentPage'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  { path: /^\/integrations\/?$/i, load: () => import('@/site/IntegrationsCatalogPage') },
  {
    path: /^\/integrations\/([a-z0-9-]+)\/?$/i,
    // The fixed guide address under /integrations/ also fits this pattern, so its entry has to
    // stay earlier in the list.
    load: () => import('@/site/IntegrationPage'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  { path: /^\/changelog\/?$/i, load: withProps(() => import('@/site/ChangelogPage'), changelogProps) },
  { path: /^\/iban\/?$/i, load: () => import('@/payments/PaymentLinkCreatorPage') },
  {
    path: /^\/pay\/([a-z0-9]+)\/?$/i,
    load: () => import('@/payments/PublicPaymentPage'),
    props: ([, code]) => ({ code }),
  },
  {
    path: /^\/blog(?:\/(\d+))?\/?$/,
    load: () => import('@/site/BlogPage'),
    // The pattern takes digits alone: /blog/12/ gives 12, /blog gives null, and /blog/news matches
    // nothing here.
    props: ([, id]) => ({ postId: id ? Number(id) : null }),
  },
  { path: /^\/integration\/?$/, load: () => import('@/site/SiteIntegrationDocsPage') },
  { path: /^\/privacy\/?$/, load: () => import('@/site/PrivacyPolicyPage') },
  { path: /^\/data-deletion\/?$/, load: () => import('@/site/DataDeletionPage') },
  { path: /^\/terms\/?$/, load: () => import('@/site/PublicOfferPage') },
]
