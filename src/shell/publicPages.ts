import type { PublicPageEntry } from '@/core/shell'

const notBuilt = () => import('./NotBuiltPage')
const lower = (text: string | undefined) => text?.toLowerCase()

/** Addresses that are open without signing in, for signed-in people as well; the first that matches is shown. */
export const PUBLIC_PAGES: PublicPageEntry[] = [
  { path: /^\/s\/([a-z0-9-]+)\/?$/i, load: notBuilt, props: ([, slug]) => ({ slug }) },
  { path: /^\/compare\/([a-z0-9-]+)\/?$/i, load: notBuilt, props: ([, slug]) => ({ slug: lower(slug) }) },
  { path: /^\/integrations\/vchasno-kasa\/?$/i, load: notBuilt },
  { path: /^\/mozhlyvosti(?:\/([a-z0-9-]+))?\/?$/i, load: notBuilt, props: ([, slug]) => ({ slug: lower(slug) }) },
  { path: /^\/dlya-kogo(?:\/([a-z0-9-]+))?\/?$/i, load: notBuilt, props: ([, slug]) => ({ slug: lower(slug) }) },
  { path: /^\/integrations\/?$/i, load: notBuilt },
  { path: /^\/integrations\/([a-z0-9-]+)\/?$/i, load: notBuilt, props: ([, slug]) => ({ slug: lower(slug) }) },
  { path: /^\/changelog\/?$/i, load: notBuilt },
  { path: /^\/iban\/?$/i, load: notBuilt },
  { path: /^\/pay\/([a-z0-9]+)\/?$/i, load: notBuilt, props: ([, code]) => ({ code }) },
  { path: /^\/blog(?:\/(\d+))?\/?$/, load: notBuilt, props: ([, id]) => ({ postId: id ? Number(id) : null }) },
  { path: /^\/integration\/?$/, load: notBuilt },
  { path: /^\/privacy\/?$/, load: notBuilt },
  { path: /^\/data-deletion\/?$/, load: notBuilt },
  { path: /^\/terms\/?$/, load: notBuilt },
]
