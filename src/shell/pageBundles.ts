import { lazy } from 'react'
import type { PageKey, ShellContext } from '@/core/shell'
import { PAGES } from './pages'
import { whenIdle } from './settled'

export const PAGE_BUNDLES = new Map(PAGES.map((entry) => [entry.key, { ...entry, Body: lazy(entry.load) }]))
export const isBuilt = (page: PageKey) => PAGE_BUNDLES.has(page)

/** Ahead of time: when it fails, the page itself will ask again. */
export async function fetchPage(page: PageKey) {
  await PAGE_BUNDLES.get(page)
    ?.load()
    .catch(() => {})
}

const LIKELY_NEXT: PageKey[] = ['orders', 'overview', 'stock', 'products', 'customers']

/** One after another, so that they never stand in the way of what the user asks for. */
export async function fetchLikelyPages(hasPage: ShellContext['hasPage']) {
  for (const page of LIKELY_NEXT.filter(hasPage)) {
    await new Promise((resolve) => whenIdle(() => resolve(null)))
    await fetchPage(page)
  }
}
