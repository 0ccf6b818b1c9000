export interface CompetitorRecord {
  position?: number
  seller: string
  name: string
  price?: number
  /** Without it an offer can be neither opened nor hidden. */
  url?: string
  is_self: boolean
  /** From 0 to 1: how surely it is the same product. */
  confidence?: number
  velocity_30d_est: number
  reviews_30d: number
}

export interface ScanStatusRecord {
  status: 'ok' | 'blocked' | 'error' | 'zero'
  marketplace: string
  checked_at: string
}

export interface CompetitorListRecord {
  competitors: CompetitorRecord[]
  stats?: { competitors_count: number; min_price: number; avg_price: number; max_price: number } | null
  own_price: number
  /** The last scan that succeeded; `scrape_status` tells of the last attempt. */
  scraped_at?: string
  scrape_status?: ScanStatusRecord
}

export interface PriceSeries {
  seller: string
  points: { price: number | null }[]
  delta_pct?: number
}
export interface CompetitorHistoryRecord {
  series: PriceSeries[]
}

export interface SuggestedPriceRecord {
  suggested: number | null
  current: number
  delta_vs_current_pct: number
  min_competitor: number | null
  undercut_pct: number
  cost: number
  margin_at_suggested_pct: number | null
  /** The lowest price that keeps the least margin. */
  floor: number
  margin_floor_pct: number
}

export interface CompetitorExclusionRecord {
  key: string
  seller: string
  name: string
  price?: number
}

export interface WatchListItemRecord {
  product_id: number
  marketplace: string
  name: string
  sku: string
  image: string
  checked_at: string | null
  price: number | null
  competitors: number
  min_price: number | null
  events_7d: number
}
export interface WatchListRecord {
  items: WatchListItemRecord[]
  telegram_connected: boolean
}

export const PROM_COMPETITOR_NOTES: Partial<Record<string, string>> = {
  blocked: 'Prom тимчасово блокує запити — оновимо пізніше',
  error: 'Не вдалося отримати дані з Prom — спробуємо пізніше',
  zero: 'Конкурентів не знайшли. Якщо назва товару загальна, під неї на Prom багато різних моделей і точного збігу не видно. Додайте в назву бренд і модель',
}
export const ROZETKA_NO_SELLERS_NOTE = 'Rozetka не показала інших продавців цього товару'

/** Why a scan has brought nothing, where that is so. */
export function scanNote(scan: ScanStatusRecord | undefined): string | undefined {
  const note = scan && PROM_COMPETITOR_NOTES[scan.status]
  if (scan?.marketplace !== 'rozetka') return note
  return scan.status === 'zero' ? ROZETKA_NO_SELLERS_NOTE : note?.replace('Prom', 'Rozetka')
}
export const hasScanFailed = (scan: ScanStatusRecord | undefined) =>
  scan?.status === 'blocked' || scan?.status === 'error'

/** A rescan at Prom is over when the check time is no longer `prev`. */
export interface ScanWaitRecord {
  prev: string | null
  started: number
}
export const LONGEST_WAIT_MS = 4 * 60_000
export const QUICK_SCAN_SECONDS = 15

export function resumedWait(stored: unknown, now: number): ScanWaitRecord | null {
  if (!stored || typeof stored !== 'object' || !('started' in stored) || typeof stored.started !== 'number') return null
  const prev = 'prev' in stored && typeof stored.prev === 'string' ? stored.prev : null
  return now - stored.started < LONGEST_WAIT_MS ? { prev, started: stored.started } : null
}

export const waitPercent = (seconds: number) =>
  seconds <= QUICK_SCAN_SECONDS
    ? (seconds / QUICK_SCAN_SECONDS) * 30 + 5
    : Math.min(95, 30 + ((seconds - QUICK_SCAN_SECONDS) / 180) * 65)

/** Others' offers: the sure matches first, each group from the cheapest. */
export function rankedOffers(offers: readonly CompetitorRecord[]) {
  const doubt = ({ confidence = 0 }: CompetitorRecord) => Number(confidence < 0.7)
  return offers.filter(({ is_self }) => !is_self).sort((a, b) => doubt(a) - doubt(b) || (a.price ?? 0) - (b.price ?? 0))
}
