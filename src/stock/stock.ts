import type { MarketKey } from '@/core/vocab/channels'

/** The records of the stock as the server answers them. A cost that this person may not see is left out. */

export type PurchaseCurrency = 'UAH' | 'USD'

/** Which card: one listing at one channel of one ФОП. */
export interface CardKey {
  shop_id: number
  marketplace: string
  product_id: number
}
/** Where the marketplace goes without saying. */
export type ListedCard = Omit<CardKey, 'marketplace'>
export const priceRowKey = ({ shop_id, marketplace, product_id }: CardKey) => `${shop_id}:${marketplace}:${product_id}`
export const cardKeyOf = ({ shop_id, marketplace, product_id }: CardKey): CardKey => ({
  shop_id,
  marketplace,
  product_id,
})

/** The server gives goods without an article a key of this form. */
export const isNoSkuKey = (sku: string) => sku.startsWith('#')
/** The seller's own article, or nothing. */
export const ownSku = (sku: string) => (sku && !isNoSkuKey(sku) ? sku : '')
/** What people call goods by in few words: their article, or their name where they have none. */
export const skuOrName = (sku: string, { name }: { name: string }) => ownSku(sku) || name
const NO_SKU = 'Без артикулу'
/** A row's key as people read it. */
export const shownSku = (sku: string) => (isNoSkuKey(sku) ? NO_SKU : sku)
export const articleText = (sku: string) => (isNoSkuKey(sku) ? NO_SKU : `Артикул ${sku || '—'}`)

export interface CardDiscount {
  type: 'percent' | 'amount'
  value: number
  /** Its last day. */
  until?: string
}
export interface MarketplaceCardRecord extends CardKey {
  shop_name?: string
  name: string
  name_uk?: string
  name_ru?: string
  image?: string
  /** What the buyer pays. */
  price: number | null
  /** The crossed-out price. */
  original_price: number | null
  qty: number | null
  discount_active: boolean
  discount: CardDiscount | null
  promo_new_price: number | null
  /** The marketplace has given the card the article of another row. */
  sku_conflict?: { platform_sku: string; here_qty: number; there_qty: number }
}

/** Where a row can have cards. */
export type ListingPlace = MarketKey | 'allo'
/** One article across all shops and marketplaces. */
export interface MasterStockRecord extends Record<`${ListingPlace}_listings`, number> {
  sku: string
  name: string
  name_uk?: string
  name_ru?: string
  image_url: string | null
  main_image_url?: string
  image?: string
  no_sku: boolean
  /** Null: in stock at the marketplaces, but nobody counts it. */
  qty: number | null
  /** Sold pieces that lie on the shelf until their parcels leave; `qty` is without them. */
  to_send_qty?: number
  cost_price?: number | null
  /** "weighted_avg" while the cost follows from the batches. */
  cost_calc_method: string
  batches_total_qty: number
  stock_value?: number
  /** The pieces that `days_of_stock` counts: where cards count by themselves, those of the first to sell out. */
  scarcest_qty?: number | null
  velocity_per_day: number
  days_of_stock: number | null
  is_dead: boolean
  is_low: boolean
  /** The supplier's price list that its count and its price come from. */
  price_list?: { name: string; keeps_qty: boolean; keeps_price: boolean } | null
  /** Where a price list counts what its supplier has: the seller's own pieces, below 0 those that he has yet to buy. */
  own_qty?: number
  on_order: boolean
  /** By the card at Prom: it can't be cleared here. */
  on_order_auto: boolean
  track_expiry: boolean
  expired_qty: number
  expiring_qty: number
  next_expiry: string | null
  expiry_alert_days: number
  discount_days_to_expire?: number | null
  variations: MarketplaceCardRecord[]
}
/** Of so many pieces those that are still at the supplier's. */
export const listedQty = (qty: number | null, own: number | null = qty) => Math.max(0, qty ?? 0) - Math.max(0, own ?? 0)
/** What the seller has himself. Null: nobody counts it. */
export const ownQty = ({ qty, own_qty }: Pick<MasterStockRecord, 'qty' | 'own_qty'>): number | null => own_qty ?? qty
/** The row with so many; what its supplier has is the same. Null: nobody knows how many. */
export const withQty = (row: MasterStockRecord, qty: number | null): MasterStockRecord => {
  const { own_qty } = row
  const isSplit = own_qty !== undefined && qty !== null
  return { ...row, qty, own_qty: isSplit ? qty - listedQty(row.qty, own_qty) : undefined }
}

export const STOCK_FILTER_KEYS = [
  'all',
  'available',
  'out_of_stock',
  'low',
  'dead',
  'no_cost',
  'no_discount',
  'disc_ending',
  'expired',
  'expiring',
  'unknown_qty',
] as const
export type StockFilterKey = (typeof STOCK_FILTER_KEYS)[number]
export const STOCK_SORT_KEYS = ['sku', 'name', 'qty', 'stock_value'] as const
export type StockSortKey = (typeof STOCK_SORT_KEYS)[number]
export const NO_CATEGORY = '__none__'
/** A discount at Prom counts as ending from so many days before its last one. */
export const DISCOUNT_ENDING_DAYS = 3
export const USUAL_EXPIRY_ALERT_DAYS = 14

export type StockCounts = Partial<Record<StockFilterKey | 'no_cost_any', number>>
/** Whoever sees no costs is not told how many are missing, also since the owner has hidden them a moment ago. */
export const isFilterOffered = (key: StockFilterKey, { no_cost }: StockCounts, seesCosts: boolean) =>
  key !== 'no_cost' || (seesCosts && no_cost !== undefined)
export interface StockTotals {
  value_cost?: number
  value_retail: number
  value_rozetka: number
  /** By the prices of own products. */
  value_own?: number
  units: number
  dead_value_cost?: number
  dead_value_retail?: number
  /** At the prices of each marketplace that has cards; a server that leaves it out tells of Prom and Rozetka alone. */
  value_by_channel?: { marketplace: string; value: number; dead_value: number }[]
}
export interface StockListResponse {
  items: MasterStockRecord[]
  total: number
  counts: StockCounts
  categories: string[]
  has_uncategorized: boolean
  totals: StockTotals
  unknown_qty: number
  stock_sync_enabled?: boolean
}

/** A row that can be sold, bought or put into a kit. */
export interface SellableItem {
  sku: string
  name: string
  image: string | null
  qty: number | null
  price: number
  cost_price?: number | null
  /** Bought once somebody has ordered them: they need not lie there. */
  on_order?: boolean
  /** Its marketplaces' cards have numbers of their own, and so will an own product. */
  is_counted_apart?: boolean
}

/** What a write has made of a row. */
export interface StockWriteResult {
  sku: string
  delta?: number
  old_qty?: number
  new_qty?: number
  cost_price?: number | null
  listings_pushed_prom?: number
  listings_pushed_rozetka?: number
  /** The cards that did not take the new quantity. */
  errors?: string[]
}
export interface ConflictCard extends CardKey {
  label: string
  shop_name: string
  qty: number | null
}
/** A typed quantity that waits for an answer: its cards differ, or goods have come or gone since it was begun. */
export type QtyConflict = { sku: string; qty: number } & ({ cards: ConflictCard[] } | QtyChange)
/** Of the seller's own pieces. */
export interface QtyChange {
  seen: number | null
  now: number | null
  /** Sold, and still on the shelf beside them; left out where nobody knows. */
  toSend?: number
}

export interface BatchRecord {
  id: number
  purchased_at: string
  qty_total: number
  qty_remaining: number
  qty_consumed: number
  /** Hryvnias, whatever the currency of the purchase; null where nobody has entered it. */
  unit_cost?: number | null
  currency: string
  exchange_rate: number | null
  notes: string | null
  expires_at: string | null
  lot_code: string | null
}
export interface ExpirySettings {
  track_expiry: boolean
  shelf_life_days: number | null
  expiry_alert_days: number | null
}

export interface IncomingGoodsRecord {
  id: number
  sku: string
  name: string | null
  image_url: string | null
  qty_ordered: number
  qty_received: number
  /** In `currency`; 0 = no price. */
  unit_cost?: number
  currency: PurchaseCurrency
  supplier_name: string | null
  ordered_at: string
}
export const stillOnTheWay = ({ qty_ordered, qty_received }: IncomingGoodsRecord) => qty_ordered - qty_received

export interface StockLedgerEntry {
  id: number
  source: string
  delta: number
  qty_after: number
  created_at: string
  note: string | null
  marketplace?: string
  order_id?: string
  shop_name?: string
  customer?: string
  had_ttn?: boolean | null
}
export interface SalesHistoryRecord {
  summary: {
    total_qty: number
    total_revenue?: number
    orders_count: number
    by_shop: { shop_id: number; shop_name: string; orders: number; qty: number; revenue?: number }[]
  }
  daily: {
    date: string
    total_qty: number
    total_revenue?: number
    entries: { shop_name: string; marketplace: string; orders_count: number; qty: number; revenue?: number }[]
  }[]
}

export interface ProductDimsRecord {
  sku: string
  /** What waybills call the goods. */
  ttn_name: string | null
  weight_kg: number | null
  length_cm: number | null
  width_cm: number | null
  height_cm: number | null
}
export interface PriceAllResult extends CardKey {
  ok: boolean
  skipped?: boolean
  error?: string
  new_price?: number
}

/** A card that counts under a row of another article. */
export interface SkuLinkRecord extends CardKey {
  master_sku: string
  name: string
  orig_sku: string
  shop_name: string
}
/** Of a search for cards to link. */
export const MOST_CARDS_FOUND = 40
export interface SkuLinkCard extends CardKey {
  name: string
  shop_name: string
  /** The article that it counts under now. */
  sku: string
  /** Its own article, where it is linked to another. */
  orig_sku?: string
  image_url: string
  qty: number | null
}

export interface ExpiringDiscounts {
  count: number
  sku_count: number
  product_ids: number[]
  items: {
    product_id: number
    image: string | null
    name: string
    sku: string
    shop_name: string
    disc_value: number | null
    disc_type: CardDiscount['type']
  }[]
}
export interface DiscountRenewal {
  background: boolean
  queued: number
  /** Renewed at once, where the server counts them apart. */
  extended?: number | null
  failed: { product_id: number; error: string }[]
}

export interface ReconcileShop {
  shop_name?: string
  total_checked?: number
  total?: number
  diverged?: number
  reconciled?: number
  details?: {
    sku: string
    target: number
    cards: { id: number; marketplace: string; name: string; old_qty: number | null }[]
  }[]
}
export interface ReconcileReport {
  per_shop: Record<string, ReconcileShop>
}

export interface NoSkuItem {
  id: number
  marketplace: string
  shop_name?: string
  name: string
  image?: string
  qty: number
  url?: string
}

export interface PurchasesCsvPreview {
  total_rows: number
  valid: number
  invalid: number
  preview: { row: number; sku: string; qty: number; unit_cost: number; currency: string }[]
  errors: { row: number; sku: string; problems: string[] }[]
}
export interface PurchasesCsvResult {
  created: number
  pushed?: { prom: number; rozetka: number }
  failed_count: number
  failed: { row: number; sku: string; error?: string; warn_push?: string }[]
}

/** Which column of a file holds which field. */
export type ColumnMapping = Record<string, number>
export interface ProductImportPreview {
  fields: { key: string; label: string }[]
  header: string[]
  mapping: ColumnMapping
  /** The workbook's other sheets that hold tables. */
  unread_sheets?: string[]
  /** Whether any is connected. */
  has_marketplaces?: boolean
  stats: Record<
    'rows' | 'items' | 'new' | 'existing' | 'with_qty' | 'units' | 'with_cost' | 'with_image' | 'merged' | 'no_sku',
    number
  > & {
    /** Goods in stock that get another quantity, and how many of them at the marketplaces too. */
    new_qty?: number
    pushed_qty?: number
    /** Sizes and colours that share an article in the file. */
    sizes?: number
    /** Goods with sizes whose quantity stays, since the file counts all sizes together. */
    uncounted?: number
    /** Articles without a name that the stock doesn't know. */
    no_name?: number
    /** Goods with a price in the file that marketplaces sell, at their own. */
    kept_prices?: number
    /** Goods that get another cost, and those that keep the one that was paid for them. */
    new_costs?: number
    kept_costs?: number
    /** Pieces of goods with a new quantity that are sold and wait for their parcels. */
    to_send?: number
  }
  sample: {
    image: string | null
    sku: string
    name: string
    qty: number | null
    cost: number | null
    price: number | null
  }[]
}
/** Whether marketplaces go on asking their price beside the file's. */
export const keepsPrices = ({ mapping, stats }: ProductImportPreview) =>
  mapping.price !== undefined && (stats.kept_prices ?? stats.existing) > 0
/** The same of their quantities, where each counts by itself. `pushed`: so many goods get the file's there as well. */
export const keepsQty = (preview: ProductImportPreview, pushed = preview.stats.pushed_qty) =>
  preview.mapping.qty !== undefined &&
  pushed === 0 &&
  (preview.mapping.price === undefined ? preview.stats.existing > 0 : keepsPrices(preview))
export interface ProductImportResult {
  created: number
  updated: number
  pushed: number
  /** Goods whose quantity stays, since their cards hold different ones and each counts by itself. */
  differing?: number
}
