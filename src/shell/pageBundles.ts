import { loadable } from '@/core/loadable'
import type { PageKey } from '@/core/shell'
import { fetchFiles } from './boot/fetchLater'
import { PAGES } from './pages'

export const PAGE_BUNDLES = new Map(PAGES.map((entry) => [entry.key, { ...entry, Body: loadable(entry.load) }]))
export const isBuilt = (page: PageKey) => PAGE_BUNDLES.has(page)

export const fetchPages = (...pages: PageKey[]) => fetchFiles(...pages.map((page) => `page:${page}`))
