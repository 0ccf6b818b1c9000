/**
 * Describes the data of price file batches, from the column mapping to the preview, and lists the
 * rounding choices as pairs of value and label. `as const` keeps the values as literal types, so a
 * type of allowed modes can be derived from the list.
 */
export const PRICE_ROUND_MODES = [
  ['1', 'до гривні'],
  ['10', 'до 10 грн'],
  ['9', 'на …9'],
  ['none', 'без округлення'],
] as const

export interface ListingBatchRecord {
  id: number
  filename: string
  status: 'running' | 'paused' | 'done' | 'canceled'
  total: number
  done: number
  failed: number
  created_at: string
}

/** From a field to the position of the column that feeds it. */
export type PriceMapping = Partial<Record<string, number>>

export interface PriceFileItem {
  pictures: string[]
  sku: string
  name: string
  qty: number | null
  /** What the supplier asks. */
  price: number | null
  sale_price: number | null
}

export interface PriceFilePreview {
  mapping: PriceMapping
  fields: { key: string; label: string }[]
  header: string[]
  stats: Record<'rows' | 'items' | 'with_photo' | 'with_price' | 'dupes' | 'no_name', number> & { truncated: boolean }
  sample: PriceFileItem[]
}
