import { getChannels } from '@/core/chosenChannels'
import { canSeePage, firstAllowedPage } from '@/core/rights'
import { storedUser } from '@/core/session'
import { ALL_MARKETPLACES_PAGES, MARKETPLACE_PAGES, type MarketplaceKey, type PageKey, SHELL_PAGES } from '@/core/shell'
import { readText } from '@/core/storage'
import { isChannel, ROUTE_MARKETPLACES } from '@/core/vocab/channels'

/** The marketplace is the chosen one: "all" stays chosen on pages that show a single marketplace. */
export interface Route {
  page: PageKey
  marketplace: MarketplaceKey
}

const isShellPage = (text: unknown): text is PageKey => (SHELL_PAGES as readonly unknown[]).includes(text)
const isMarketplace = (text: unknown): text is MarketplaceKey =>
  (ROUTE_MARKETPLACES as readonly unknown[]).includes(text)

/** The place that an address names: without "#", "#/" and what follows "?". */
const placeOf = (hash: string) => hash.replace(/^#?\/?/, '').replace(/\?.*$/s, '')

/** History entries that a full-screen dialog makes for itself: they name no page. */
export const isModalHash = (hash: string) => /^m\d+[a-z\d]+$/i.test(placeOf(hash))

const storedPage = (): PageKey => {
  const page = readText('kx_page')
  return isShellPage(page) || page === 'admin' ? page : 'overview'
}
const firstChannel = (): MarketplaceKey => getChannels()[0] ?? 'prom'
/** A channel that was switched off in the settings has no button any more: another takes its place. */
export const openMarketplace = (marketplace: unknown): MarketplaceKey =>
  marketplace === 'all' || (isChannel(marketplace) && getChannels().includes(marketplace))
    ? marketplace
    : firstChannel()
const storedMarketplace = (): MarketplaceKey => {
  const marketplace = readText('marketplace')
  return marketplace === 'all' ? firstChannel() : openMarketplace(marketplace)
}

/** Where an address names no marketplace, or the one that "all" stands for there, the chosen one stays. */
export function readRouteFromHash(hash: string, chosen = storedMarketplace()): Route {
  const [key, named] = placeOf(hash).split('/').filter(Boolean)
  const page = isShellPage(key) ? key : storedPage()
  const route = { page, marketplace: openMarketplace(chosen) }
  const asked = isMarketplace(named) && openMarketplace(named)
  return !asked || asked === effectiveMarketplace(route) ? route : { page, marketplace: asked }
}

/** `current` is the address as it stands: the ads hub keeps a route of its own there. */
export function buildRouteHash(page: PageKey, marketplace: MarketplaceKey, current = ''): string {
  if (MARKETPLACE_PAGES.includes(page)) return `#${page}/${marketplace}`
  if (page === 'adshub' && /^#adshub\/[a-z]+(\?.*)?$/.test(current)) return current
  return `#${page}`
}

/** Whether an address already names this place; what a screen has yet to read after "?" stays in it. */
export const isAt = (hash: string, built: string) => hash === built || hash.replace(/\?.*$/s, '') === built

/** What a page shows: only some can show every marketplace together. */
export function effectiveMarketplace({ page, marketplace }: Route): MarketplaceKey {
  return marketplace === 'all' && !ALL_MARKETPLACES_PAGES.includes(page) ? storedMarketplace() : marketplace
}

/** Whoever has the same one keeps what is on the page. The settings belong to no marketplace: one can be switched off there. */
export const bodyKey = (page: PageKey, marketplace: MarketplaceKey) =>
  page === 'settings' || page === 'admin' ? page : `${page}:${marketplace}`

export const mayOpen = (page: PageKey) => (page === 'admin' ? storedUser()?.is_superadmin === true : canSeePage(page))

/** The asked page, or another that this user may see: settings are open to everybody. */
export function admittedPage(page: PageKey): PageKey {
  if (mayOpen(page)) return page
  return [firstAllowedPage(), ...SHELL_PAGES].find(mayOpen) ?? 'settings'
}
