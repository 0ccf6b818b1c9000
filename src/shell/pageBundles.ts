import { whenIdle } from '@/core/idle'
import { loadable } from '@/core/loadable'
import type { PageKey } from '@/core/shell'
import { fetchFiles } from './boot/fetchLater'
import { PAGES } from './pages'

export const PAGE_BUNDLES = new Map(PAGES.map((entry) => [entry.key, { ...entry, Body: loadable(entry.load) }]))
export const isBuilt = (page: PageKey) => PAGE_BUNDLES.has(page)

/**
 * Has a page ready before it is asked for. Its files come first, as a mere hint to the browser:
 * an import that fails would count as a lost bundle and reload the page.
 */
export async function fetchPage(page: PageKey) {
  const bundle = PAGE_BUNDLES.get(page)
  if (bundle && (await fetchFiles(`page:${page}`))) whenIdle(() => bundle.Body.fetch().catch(() => {}), 2_000)
}
