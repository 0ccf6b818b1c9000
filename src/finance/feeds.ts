/** One article on one marketplace. */
export interface TopProductRow {
  /** Null where no listing is known for it. */
  product_id: number | null
  marketplace: string
  name: string
  quantity: number
  revenue?: number
  profit?: number | null
}
export type TopMetric = 'revenue' | 'profit' | 'quantity'

export type AbcClass = 'A' | 'B' | 'C'
export interface AbcRow {
  class: AbcClass
  /** The product's share of the revenue. */
  share_pct: number
}

export interface LowStockRow {
  product_id: number | null
  sku: string
  name: string
  quantity_in_stock: number
  /** How long the stock lasts at the present pace. */
  days_of_stock: number
  velocity_per_day: number
}

export interface StockValueRecord {
  stock_value_by_cost: number | null
  stock_value_by_price: number | null
}

export interface CashflowRecord {
  /** Without a balance for who may not see the bank accounts. */
  totals: { balance?: number }
  shops: { shop_id: number; shop_name: string; balance: { total: number } }[]
  /** The accounts that the sum lacks, since their bank refuses the key. */
  unread?: { shop_name: string; provider: string }[]
}

export interface PriceGap {
  name: string
  prom_price: number
  rozetka_price: number
  notes: string[]
}
export interface CrossMarketplaceOverview {
  empty: boolean
  total_unique_skus: number
  on_both: number
  on_prom_only: number
  on_rozetka_only: number
  avg_price_diff_pct: number
  overpriced_on_prom: PriceGap[]
  overpriced_on_rozetka: PriceGap[]
  sales_period?: { prom_qty: number; rozetka_qty: number; prom_revenue?: number; rozetka_revenue?: number }
}

/** Of the cash-on-delivery parcels whose way has ended, how many the buyers took. */
export interface BuyoutStat {
  taken: number
  finished: number
  pct: number | null
  prev_pct: number | null
  prepaid_pct: number | null
}
export interface BuyoutWeek extends Pick<BuyoutStat, 'taken' | 'finished' | 'pct'> {
  /** Its Monday. */
  week: string
}

type ParcelPlace = `${'' | 'prepaid_'}${'in_transit' | 'arrived'}`
/** Sums of the parcels that buyers have not taken yet, and under "…_n" their numbers. */
export type ParcelsOnTheWay = Partial<Record<ParcelPlace | `${ParcelPlace}_n`, number>>

export interface BuyoutRecord extends BuyoutStat {
  marketplace?: string
  prepaid_finished: number
  by_marketplace: (BuyoutStat & { marketplace: string })[]
  by_shop: (BuyoutStat & { shop_id: number; name: string })[]
  /** The worst first. */
  worst_products: (BuyoutStat & { sku: string; name: string })[]
  weekly: BuyoutWeek[]
  /** Left out for who may not see the revenue. */
  cod?: ParcelsOnTheWay
}
