import type { AdModerationRecord } from './adProject'

/** A figure that is closed to the person who asks is null. */
export interface AdsHubOverviewRecord {
  spend_usd?: number
  spend_manual?: number
  orders: number
  in_progress: number
  delivered: number
  refused_returned: number
  buyout_pct: number | null
  profit: number | null
  cost_per_order_usd: number | null
  roas: number | null
  next_steps: { key: string; done: boolean }[]
  pixel_id: string
  landings_published: number
  creatives: number
  top_landings: {
    landing_id: number
    image: string
    name: string
    sku: string
    slug: string
    orders: number
    delivered: number
    revenue: number | null
  }[]
}

export interface AdsHubProductRecord {
  key: string
  marketplace: string
  id: number
  name: string
  sku: string
  image: string
  marketplaces: string[]
  price: number
  cost: number | null
  cost_source: string
  margin_uah: number | null
  margin_pct: number | null
  buyout_pct: number | null
  buyout_source: string
  buyout_finished: number
  stock: number
  stock_known: boolean
  max_cpa_uah: number | null
  moderation?: AdModerationRecord
  block_reason?: string
  project_id?: number
}
export interface AdsHubProductPage {
  items: AdsHubProductRecord[]
  total: number | null
  has_more: boolean
  scan_limited?: boolean
  buyout_default?: number
}

export const ADS_HUB_PRODUCT_COLUMNS = {
  name: 'Товар',
  price: 'Ціна',
  cost: 'Собівартість',
  margin: 'Маржа, ₴',
  margin_pct: 'Маржа, %',
  buyout: 'Викуп',
  stock: 'Залишок',
  max_cpa: 'Макс. ціна замовл.',
  moderation: 'Модерація',
}
export type ProductColumn = keyof typeof ADS_HUB_PRODUCT_COLUMNS
