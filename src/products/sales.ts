import type { Priority } from './decision'

/** A sum of money; null where it is unknown, or closed to this member. */
type Money = number | null

export interface MarketSales {
  sold: number
  revenue: Money
  products: { product_id: number | null; name: string; sku: string; image: string; sold: number; revenue: Money }[]
}
interface ShopSales {
  shop_id: number
  shop_name: string
  total_sold: number
  total_revenue: Money
}
export interface TopProductsReport {
  shops: (ShopSales & { leader_marketplace: string | null; prom: MarketSales; rozetka: MarketSales })[]
  totals: { revenue: Money }
}
export interface SkuBreakdown {
  shops: (ShopSales & { cards: { product_id: number | null; marketplace: string; sold: number }[] })[]
  totals: { sold: number }
  best_shop_id: number | null
}

export interface MonthSales {
  /** "YYYY-MM" */
  month: string
  qty: number
}
export interface YearOverYearReport {
  data_months: number
  top_skus: { sku: string; name: string; total_qty: number; peak_month: string }[]
  monthly: Record<string, MonthSales[]>
}

interface SalesFigures {
  total_qty_sold: number
  total_revenue: Money
  profit: Money
}
export interface ProductTimelineRecord {
  product: {
    id: number
    name: string
    sku: string
    marketplace: string
    price: number
    quantity_in_stock: number
    cost_price: Money
    main_image_url: string
  }
  kpi: SalesFigures & { velocity_per_day: number; total_orders: number; total_canceled: number }
  /** Of all listings with this article. */
  sku_aggregate?: (SalesFigures & { listings_count: number }) | null
  sales_chart: { date: string; qty: number }[]
  prom_twin?: { id: number }
  sale_orders: { order_id: string; date: string; client: string; qty: number; total: Money }[]
}

export const ADVICE_ACTION_LABELS: Readonly<Record<string, string>> = {
  raise_price: 'Підняти ціну',
  lower_price: 'Знизити ціну',
  reorder: 'Закупити',
  clearance: 'Розпродати',
  hold: 'Тримати',
  bundle: 'Створити комплект',
  other: 'Інше',
}
export interface ProductAdvice {
  severity: Priority
  action: string
  headline: string
  reasoning: string
  specific_steps: string[]
  expected_outcome: string
}
export interface ProductAdviceRecord {
  cached: boolean
  generated_at?: string
  ai?: ProductAdvice | null
}
