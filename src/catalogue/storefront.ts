export interface StorefrontTemplate {
  key: string
  name: string
  desc: string
  /** Three colours. */
  swatch: readonly string[]
}
export interface StorefrontSettings {
  slug: string | null
  template: string | null
  templates: readonly StorefrontTemplate[]
  /** Goods without stock are not shown. */
  hide_oos: boolean
}
export const DEFAULT_TEMPLATE = 'clean'

/** Tokens and keys never come back: the flags tell whether they are stored. */
export interface StorefrontPaymentSettings {
  provider: string | null
  wfp_account: string | null
  mono_set: boolean
  wfp_set: boolean
}

export interface TelegramChannelSettings {
  channel: string | null
  has_bot: boolean
}

export interface FeedImportResult {
  imported: number
  updated: number
  total: number
  duplicates_count: number
  duplicates: { sku: string }[]
  /** Products that the marketplaces sell already: the import left their quantity alone. */
  on_marketplaces: number
}

interface StorefrontVariation {
  sku: string
  size: string
  qty: number
  price: number | null
}
/** What a buyer may know of a product. */
export interface StorefrontItem {
  id: number
  name_uk?: string | null
  name_ru?: string | null
  name?: string | null
  images?: string[]
  image_url?: string | null
  price: number | null
  qty: number
  variations: StorefrontVariation[]
}
export interface PublicStorefront {
  shop_name: string
  /** "dark", "auto", or any other for the light scheme. */
  theme?: string
  items: StorefrontItem[]
  /** A form that is sent again makes no second order. */
  knows_forms?: boolean
}

export interface StorefrontOrder {
  form_key: string
  customer: { first_name: string; phone: string }
  address: string
  items: { product_id: number; qty: number; variation_sku?: string }[]
}
