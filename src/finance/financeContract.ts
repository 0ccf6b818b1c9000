/*
 * Declares what the finance endpoints take and answer, and which values stand in for gaps in the
 * answers. The types merge into the shared Contract and exist only at compile time, whereas
 * declareGaps runs once, when this module is loaded. An endpoint therefore appears in two places
 * under the same key of method and path, and both have to be kept in step.
 */
import { declareGaps, type Gaps } from '@/core/api/contract'
import type { ExpenseFields, ExpenseList } from './expense'
import type {
  AbcRow,
  BuyoutRecord,
  CashflowRecord,
  CrossMarketplaceOverview,
  LowStockRow,
  StockValueRecord,
  TopMetric,
  TopProductRow,
} from './feeds'
import type { DailySalesRow, KpiByShopRecord, KpiFigures, KpiRecord } from './kpi'
import type { NoCogsItem, PnlFigures, PnlGrouping, PnlReport } from './pnl'
import type { SingleTaxReport, TaxGroup } from './singleTax'

interface OfMarketplace {
  /** "all" or a marketplace. */
  marketplace?: string
}
interface OfPeriod extends OfMarketplace {
  /** "all", "30d" or "r:<first day>:<last day>". */
  period: string
}
/** Days, both included. */
interface Range {
  from: string
  to: string
}
/** An amount that is no number goes as null: the server says what is wrong with it. */
export type ExpenseBody = Omit<ExpenseFields, 'amount' | 'comment' | 'marketplace'> & {
  /**
   * Redeclared because ExpenseFields allows only a number here. bodyOf passes on what parseAmount
   * returns, null included, without replacing it by 0, which would be a valid sum.
   */
  amount: number | null
  /**
   * Looser than in ExpenseFields, where the comment is required. The form's bodyOf sends it as
   * text, even when it is empty.
   */
  comment?: string | null
  /**
   * Null where the expense belongs to no single marketplace: bodyOf turns the form's empty choice
   * into it.
   */
  marketplace?: string | null
}

/**
 * Adds to the interface of that module instead of replacing it, which works because this file is
 * itself a module. Each key is the method and path, and its entry names the query, body and answer
 * as far as there are any. A ":id" in the path is a placeholder for the expense's id.
 */
declare module '@/core/api/contract' {
  interface Contract {
    // What a member may not see is left out of these answers.
    'GET /api/kpi': { query: OfPeriod; answer: KpiRecord }
    'GET /api/kpi/by-shop': { query: OfPeriod; answer: KpiByShopRecord }
    /** `econ` 0: without profits, which are dear to reckon. */
    'GET /api/sales/daily': { query: OfPeriod & { econ?: 0 }; answer: DailySalesRow[] }
    'GET /api/products/top': { query: OfPeriod & { metric: TopMetric; limit: number }; answer: TopProductRow[] }
    'GET /api/analysis/abc': { query: OfPeriod & { by: 'revenue' }; answer: AbcRow[] }
    'GET /api/stock/low': {
      query: OfMarketplace & { window_days: number; days_threshold: number }
      answer: LowStockRow[]
    }
    'GET /api/stock/value': { query: OfMarketplace; answer: StockValueRecord }
    /** `prev` 1: with the rates of the days before. */
    'GET /api/analytics/buyout': { query: OfMarketplace & { days: number; prev?: 1 }; answer: BuyoutRecord }
    'GET /api/cashflow/cumulative': { query: { period: string }; answer: CashflowRecord }
    'GET /api/cross-marketplace/overview': { query: { days: number }; answer: CrossMarketplaceOverview }

    'GET /api/finance/pnl': { query: Range & { group: PnlGrouping }; answer: PnlReport }
    'GET /api/finance/no-cogs': { query: Range; answer: { items: NoCogsItem[] } }
    'GET /api/accounting/export.xlsx': { query: Range; answer: Blob }
    'GET /api/expenses': { query: Range; answer: ExpenseList }
    'POST /api/expenses': { body: ExpenseBody }
    'PUT /api/expenses/:id': { body: ExpenseBody }
    'DELETE /api/expenses/:id': object
    'GET /api/finance/single-tax': { query: { year: number }; answer: SingleTaxReport }
    'PUT /api/finance/single-tax/group': { body: { shop_id: number; group: TaxGroup | null; year: number } }
    'GET /api/finance/single-tax/ledger.csv': { query: { shop_id: number; year: number }; answer: Blob }
  }
}

/**
 * The counts fall back to 0 but the rates to null, as 0 per cent would say that no parcel was
 * taken. The object is used for the overall figures and again for each kind of breakdown, so a
 * change here reaches them all.
 */
const RATE = { taken: 0, finished: 0, pct: null, prev_pct: null, prepaid_pct: null }
/**
 * Used for the rows and the totals of the profit report alike. Sums fall back to 0, while both
 * profits and the margin become null, so an unknown result can't be read as a profit of zero. The
 * empty object for expenses lets a category be looked up without a check for the object itself.
 */
const FIGURES: Gaps<PnlFigures> = {
  orders: 0,
  revenue: 0,
  deductions: 0,
  cogs: 0,
  gross_profit: null,
  expenses_total: 0,
  net_profit: null,
  margin_pct: null,
  expenses: {},
}

/** What is told with null, or not at all, is not shown. */
const SALES: Gaps<KpiFigures> = {
  orders_count: 0,
  revenue: undefined,
  commission: undefined,
  cogs: undefined,
  breakdown: undefined,
  expenses: undefined,
}

// Covers the GET endpoints that answer with data. The two that answer with a Blob, and those that
// write, have no entry. Fields left out of a pattern are not declared as gaps: for an expense
// these include id, amount and date, without which a row would mean little. Undefined marks a
// field that may be absent altogether, such as revenue, and code that reads it has to allow for
// that.
declareGaps({
  'GET /api/kpi': { ...SALES, prev: undefined, by_marketplace: [{ ...SALES, prev: undefined }] },
  'GET /api/kpi/by-shop': { shops: [{ ...SALES, shop_name: '' }] },
  'GET /api/sales/daily': [{ orders: 0, revenue: undefined, top: undefined }],
  'GET /api/products/top': [{ product_id: null, name: '', quantity: 0 }],
  'GET /api/analysis/abc': [{ share_pct: 0 }],
  'GET /api/stock/low': [{ product_id: null, name: '', quantity_in_stock: 0, days_of_stock: 0, velocity_per_day: 0 }],
  'GET /api/stock/value': { stock_value_by_cost: null, stock_value_by_price: null },
  'GET /api/analytics/buyout': {
    ...RATE,
    prepaid_finished: 0,
    by_marketplace: [RATE],
    by_shop: [{ ...RATE, name: '' }],
    worst_products: [{ ...RATE, name: '' }],
    weekly: [{ taken: 0, finished: 0, pct: null }],
    cod: undefined,
  },
  'GET /api/cashflow/cumulative': { totals: { balance: undefined }, shops: [{ shop_name: '', balance: { total: 0 } }] },
  'GET /api/cross-marketplace/overview': {
    empty: false,
    total_unique_skus: 0,
    on_both: 0,
    on_prom_only: 0,
    on_rozetka_only: 0,
    avg_price_diff_pct: 0,
    overpriced_on_prom: [{ notes: [] }],
    overpriced_on_rozetka: [{ notes: [] }],
    sales_period: undefined,
  },
  'GET /api/finance/pnl': {
    rows: [FIGURES],
    totals: { ...FIGURES, revenue_without_cogs: 0 },
    shops: [],
    categories: undefined,
  },
  'GET /api/finance/no-cogs': { items: [{ sku: '', name: '', marketplaces: [], qty: 0, orders: 0, revenue: 0 }] },
  'GET /api/expenses': {
    items: [{ comment: '', recurring: false, end_date: null, shop_id: null, marketplace: null, category_label: '' }],
    total: 0,
    categories: undefined,
  },
  'GET /api/finance/single-tax': {
    years: [],
    shops: [{ group: null, limit: null, pct: null, left: null, months: [] }],
  },
})
