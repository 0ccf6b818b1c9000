import type { PublicPageEntry } from '@/core/shell'

/** Addresses that are open without signing in; the first that matches is shown. */
export const PUBLIC_PAGES: PublicPageEntry[] = []
