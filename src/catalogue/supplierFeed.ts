import type { PricingRules } from './pricingRules'

/** A supplier's price list. */
export interface SupplierFeedRecord extends PricingRules {
  id: number
  name: string | null
  url: string
  /** It is fetched every hour. */
  enabled: boolean
  status: 'new' | 'ok' | 'error'
  running: boolean
  last_error: string | null
  last_fetched_at: string | null
  last_synced_at: string | null
  items: number
  available: number
  linked: number
  gone: number
  /** What it counts is offered beside the seller's own pieces, and not in their place. */
  keeps_own_qty?: boolean
}
/** `owns_none`: what the stock tells of these goods has been the supplier's. Else it is the seller's, and sold beside his. */
export interface Tying {
  owns_none?: boolean
}
/** An error that holds these words can be overridden by a forced fetch. */
export const FORCE_WORDS = 'все одно'

/** The seller's own price list for a marketplace that takes goods in no other way. */
export interface OutgoingFeedRecord {
  url: string
  count: number
}

export interface FeedPreviewRecord {
  summary: Record<'count' | 'with_price' | 'with_qty' | 'available' | 'with_photos' | 'with_sku', number>
  /** Our field, and the supplier's column that it is read from. */
  columns: Record<string, string>
  /** Those without an exchange rate. */
  currencies: string[]
  truncated: boolean
  sample: (Pick<SupplierOfferRecord, 'offer_id' | 'name' | 'sku' | 'price' | 'currency'> & { pictures: string[] })[]
}

export type OfferId = string | number
export interface SupplierOfferRecord {
  offer_id: OfferId
  name: string
  sku: string | null
  picture: string | null
  photos: number
  category: string | null
  /** In `currency`, like the price before it. */
  price: number | null
  prev_price: number | null
  currency: string
  /** The seller's price in hryvnias: the own one, else by the feed's rules. */
  target_price: number | null
  own_price: number | null
  /** Null: the supplier only says whether it has the goods. */
  qty: number | null
  available: boolean
  target_qty: number
  /** It is no longer in the price list. */
  gone: boolean
  linked_sku: string | null
  /** The seller's own pieces of the linked goods, beside the supplier's. */
  own_qty?: number
  suggest_sku: string | null
  /** How many pieces of it the seller has himself. */
  suggest_qty?: number | null
  /** How many are sold besides, and still to be sent. */
  suggest_to_send?: number
  /** The highest price of its cards; 0 where it has none. */
  suggest_price?: number | null
  sync_note: string | null
  prom_status: 'queued' | 'publishing' | 'published' | 'partial' | 'failed' | null
  prom_error: string | null
  rz_status: 'queued' | 'creating' | 'created' | 'failed' | 'unknown' | null
  rz_error: string | null
  on_rozetka: boolean
  on_epicentr: boolean
}
export interface OfferList {
  items: SupplierOfferRecord[]
  total: number
  suggested: number
}

export const OFFER_FILTERS = [
  ['all', 'Усі'],
  ['available', 'В наявності'],
  ['unlinked', 'Не звʼязані'],
  ['suggested', 'Є збіг'],
  ['linked', 'Звʼязані'],
  ['changed', 'Ціна змінилась'],
  ['gone', 'Зникли з прайсу'],
] as const
export type OfferFilter = (typeof OFFER_FILTERS)[number][0]

export const PUBLISH_SELECTION_LIMIT = 500

export interface PublishResultRecord {
  count: number
  /** Prom is busy with another import. */
  queued?: boolean
  skipped: { reason: string }[]
}
