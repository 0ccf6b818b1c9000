/*
 * Defines the shapes of runs, trends and niches, and the rules that work on them without a server:
 * telling a marketplace from an address, building search addresses, reading pasted or handed-over
 * links, and estimating how long a scan takes. A run carries no marketplace field, so it is
 * derived from its category address, and the time estimate depends on that result.
 */
import { PROM_SITE, ROZETKA_SITE } from '@/core/outside'
import { parseServerDate } from '@/core/time'

export type Market = 'prom' | 'rozetka'

export interface MarketRunRecord {
  id: number
  status: 'running' | 'success' | 'error' | 'canceled'
  category_name: string
  category_url: string
  products_scraped: number
  products_target: number
  started_at: string | null
  finished_at: string | null
  error: string
  /** Null for the weekly re-run. */
  user?: { id: number; name: string; email: string } | null
  ai_summary: string
}
export interface MarketRunsAnswer {
  items: MarketRunRecord[]
  queued: { id: number }[]
}

export interface CategoryChoice {
  name: string
  /** Its levels are parted by " > ". */
  path: string
  url: string
  search?: boolean
}

export interface TrendCategory {
  category: string
  search_term?: string
  url?: string
  products: { name: string; url: string; price: number }[]
}
export type MarketTrendsFeed = Partial<Record<Market, TrendCategory[]>>

export interface Niche {
  name: string
  badge: string
  badge_type: 'growth' | 'growth_soft' | 'new' | 'neutral' | 'decline'
  revenue_30d: number
  why_for_user: string
  prom_url?: string
  rozetka_url?: string
  search_term: string
}
export interface NicheFeed {
  empty: boolean
  hint?: string
  niches: Niche[]
}

const SITES = { prom: PROM_SITE, rozetka: ROZETKA_SITE }

/** By the address's real host: a marketplace's name elsewhere in a foreign address must not get it scanned. */
export function marketOfAddress(address: string | null | undefined): Market | null {
  if (!address || !/^https?:\/\//i.test(address)) return null
  try {
    // The dot in front of both hosts makes the comparison stop at a label border: the site's own
    // host and its subdomains match, but a longer name that merely ends in the same letters does
    // not.
    const host = `.${new URL(address).hostname}`
    return (['rozetka', 'prom'] as const).find((market) => host.endsWith(`.${new URL(SITES[market]).hostname}`)) ?? null
  } catch {
    return null
  }
}
export const marketOfRun = ({ category_url }: MarketRunRecord) => marketOfAddress(category_url)

export const promSearchUrl = (words: string) => `${PROM_SITE}/ua/search?search_term=${encodeURIComponent(words)}`
export const rozetkaSearchUrl = (words: string) => `${ROZETKA_SITE}/ua/search/?text=${encodeURIComponent(words)}`

export const NOT_A_CATEGORY = 'Оберіть категорію зі списку — почніть вводити назву товару'
export const ROZETKA_RUN_SIZE = 60

/** A link that is pasted into the category search is a choice by itself. */
export function pastedChoice(market: Market, text: string): CategoryChoice | null {
  // The pasted text serves as both path and address. A Rozetka link must have a category segment
  // followed by /c and digits, as in /ua/kastruli/c12345/.
  const link = { path: text, url: text }
  if (market === 'prom') return /^https?:\/\/\S*prom\.ua\//i.test(text) ? { ...link, name: 'Посилання Prom' } : null
  return /rozetka\.com\.ua\/(ua\/)?[^/?#]+\/c\d+/i.test(text) ? { ...link, name: 'Посилання Розетки' } : null
}

/** The address in `#market?url=…`. */
export function handedAddress(hash: string): string | null {
  try {
    // The value ends at the first &, so the sender must encode the address. Broken percent escapes
    // make decodeURIComponent throw, which gives null, as does an empty value.
    return decodeURIComponent(/[?&]url=([^&]*)/.exec(hash)?.[1] ?? '') || null
  } catch {
    return null
  }
}

export const promScanSeconds = (products: number) => 25 + 1.5 * products

export function marketScanEstimate(run: MarketRunRecord): number {
  // A target of 0 is estimated as 100 products.
  const products = run.products_target || 100
  return marketOfRun(run) === 'rozetka' ? 30 + 0.6 * products : promScanSeconds(products)
}

export function scanProgress(run: MarketRunRecord, now: number) {
  // In seconds. A missing start time counts as now, and a start ahead of the local clock is held
  // at 0.
  const elapsed = Math.max(0, now - (parseServerDate(run.started_at)?.getTime() ?? now)) / 1000
  const estimate = marketScanEstimate(run)
  const counted = run.products_target ? run.products_scraped / run.products_target : 0
  // The furthest of counted products and elapsed time wins, so the bar moves even before products
  // are counted. For a Prom run of 100 products the estimate is 175 seconds; after 60 seconds with
  // 20 scraped, time gives about 34% against 20%, which leaves 115 seconds, shown as 2 minutes.
  // The cap of 97 covers scans that outlast the estimate.
  const percent = Math.min(97, Math.max(counted * 100, (elapsed / estimate) * 100, 2))
  const left = Math.round(estimate * (1 - percent / 100))
  if (percent >= 97 || left < 15) return { percent, timeLeft: 'майже готово…' }
  return { percent, timeLeft: left < 60 ? `≈ ${left} с` : `≈ ${Math.ceil(left / 60)} хв` }
}
