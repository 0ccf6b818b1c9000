import { declareGaps, type Gaps, orNull } from '@/core/api/contract'
import type {
  CompetitorExclusionRecord,
  CompetitorHistoryRecord,
  CompetitorListRecord,
  SuggestedPriceRecord,
  WatchListRecord,
} from './competitor'
import type { AiInsightsReport, ProductDecisionReport } from './decision'
import type { MarketReportRecord, SellerHistoryRecord, SellerProductsRecord } from './marketReport'
import type {
  CategoryChoice,
  Market,
  MarketRunRecord,
  MarketRunsAnswer,
  MarketTrendsFeed,
  NicheFeed,
  TrendCategory,
} from './marketRun'
import type { PriceRequest, PricingContext } from './pricing'
import type {
  MarketSales,
  ProductAdviceRecord,
  ProductTimelineRecord,
  SkuBreakdown,
  TopProductsReport,
  YearOverYearReport,
} from './sales'

interface OfMarketplace {
  marketplace?: string
}
interface OfWindow {
  window_days: number
}

declare module '@/core/api/contract' {
  interface Contract {
    // Sums that this member may not see are null in these answers.
    'GET /api/products/decision': {
      query: { marketplace: string } & OfWindow & { limit: number }
      answer: ProductDecisionReport
    }
    'GET /api/products/ai_insights': {
      query: { marketplace: string } & OfWindow & { force?: boolean }
      answer: AiInsightsReport
    }
    'GET /api/analytics/yoy': { query: { months: number; top_n: number }; answer: YearOverYearReport }
    'GET /api/shops/top-products': { query: OfWindow & { top_n: number }; answer: TopProductsReport }
    'GET /api/export/products': { query: { marketplace: string }; answer: Blob }

    'GET /api/products/:id/timeline': { query: OfWindow; answer: ProductTimelineRecord }
    'GET /api/products/by-sku/:sku/breakdown': { query: OfWindow; answer: SkuBreakdown }
    /** Without `force` it gives only what is stored. */
    'POST /api/products/:id/ai-advice': {
      query: { marketplace: string; force: string }
      answer: ProductAdviceRecord
    }
    'GET /api/products/:id/pricing-context': { answer: PricingContext }
    /** A marketplace's refusal comes as a good answer. */
    'POST /api/products/:id/price': { body: PriceRequest; answer: { ok: boolean; error?: string } }

    'GET /api/products/:id/competitors': { query: OfMarketplace & { limit?: number }; answer: CompetitorListRecord }
    'GET /api/products/:id/competitors-history': {
      query: OfMarketplace & { days: number }
      answer: CompetitorHistoryRecord
    }
    'GET /api/products/:id/suggested-price': { query: OfMarketplace; answer: SuggestedPriceRecord }
    'POST /api/competitors/refresh-product/:id': { query: OfMarketplace }
    'GET /api/products/:id/competitor-exclusions': {
      query: OfMarketplace
      answer: { items: CompetitorExclusionRecord[] }
    }
    'POST /api/products/:id/competitor-exclusions': { query: OfMarketplace; body: { competitor_url: string } }
    'DELETE /api/products/:id/competitor-exclusions': { query: OfMarketplace & { key: string } }
    'GET /api/competitors/watch/:id': { query: OfMarketplace; answer: { watched: boolean } }
    'PUT /api/competitors/watch/:id': { query: OfMarketplace; body: { on: boolean } }
    'GET /api/competitors/watch-list': { answer: WatchListRecord }

    'GET /api/market/runs': { query: { limit: number }; answer: MarketRunsAnswer }
    'POST /api/market/analyze': {
      body: { category_url: string; target_products: number; deep: true; force: boolean }
      answer: { reused_existing?: boolean; existing_run_id?: number }
    }
    'GET /api/market/runs/:id': { answer: MarketReportRecord }
    'DELETE /api/market/runs/:id': object
    'POST /api/market/runs/:id/cancel': object
    'POST /api/market/runs/:id/ai-summary': { query: { force?: boolean } }
    'GET /api/market/runs/:id/sellers-sparkline': { answer: { sparklines: Record<string, number[]> } }
    'GET /api/market/runs/:id/seller/:seller': { answer: SellerProductsRecord }
    'GET /api/market/sellers/:id/history': { query: { days: number }; answer: SellerHistoryRecord }
    'GET /api/market/category-search': { query: { mp: Market; q: string }; answer: { items: CategoryChoice[] } }
    'GET /api/market-trends': { answer: MarketTrendsFeed }
    'GET /api/discover-niches': { query: { force?: boolean }; answer: NicheFeed }
  }
}

const MARKET_SALES: Gaps<MarketSales> = {
  sold: 0,
  revenue: null,
  products: [{ product_id: null, name: '', sku: '', image: '', sold: 0, revenue: null }],
}
const RUN: Gaps<MarketRunRecord> = {
  category_name: '',
  category_url: '',
  products_scraped: 0,
  products_target: 0,
  started_at: null,
  finished_at: null,
  error: '',
  ai_summary: '',
}
const TRENDS: Gaps<TrendCategory[]> = [{ search_term: undefined, url: undefined, products: [{ price: 0 }] }]

declareGaps({
  'GET /api/products/decision': {
    kpi: { a_count: 0, b_count: 0, c_count: 0, a_share: 0, rising_count: 0, declining_count: 0 },
    items: [
      {
        marketplace: '',
        name: '',
        sku: '',
        price: 0,
        velocity_30d: 0,
        velocity_7d: 0,
        sold_30d: 0,
        revenue_30d: null,
        profit_30d: null,
        quantity_in_stock: 0,
        days_of_stock: null,
        ai_hint: '',
        recommended_price: null,
        recommended_diff_pct: 0,
        discount: null,
        dup_count: 0,
        dup_names: [],
        competitors: { count: 0, min_price: null },
        price_vs_min: null,
      },
    ],
    total_items: ({ items }) => items.length,
  },
  'GET /api/products/ai_insights': {
    insights: [{ priority: 'low', title: '', product: '', product_id: null, action: '', reason: '' }],
    generated_at: undefined,
    error: undefined,
  },
  'GET /api/analytics/yoy': { data_months: 0, top_skus: [{ name: '', peak_month: '' }], monthly: {} },
  'GET /api/shops/top-products': {
    shops: [
      { total_sold: 0, total_revenue: null, leader_marketplace: null, prom: MARKET_SALES, rozetka: MARKET_SALES },
    ],
    totals: { revenue: null },
  },

  'GET /api/products/:id/timeline': {
    product: { name: '', sku: '', quantity_in_stock: 0, cost_price: null, main_image_url: '' },
    kpi: {
      total_qty_sold: 0,
      velocity_per_day: 0,
      total_revenue: null,
      total_orders: 0,
      profit: null,
      total_canceled: 0,
    },
    sku_aggregate: orNull({ listings_count: 0, total_qty_sold: 0, total_revenue: null, profit: null }),
    sales_chart: [],
    prom_twin: undefined,
    sale_orders: [{ date: '', client: '', total: null }],
  },
  'GET /api/products/by-sku/:sku/breakdown': {
    shops: [{ total_sold: 0, total_revenue: null, cards: [] }],
    totals: { sold: 0 },
    best_shop_id: null,
  },
  'POST /api/products/:id/ai-advice': {
    cached: false,
    generated_at: undefined,
    ai: orNull({ severity: 'low', reasoning: '', specific_steps: [], expected_outcome: '' }),
  },
  'GET /api/products/:id/pricing-context': { cost_price: null, commission_pct: null },

  'GET /api/products/:id/competitors': {
    competitors: [
      {
        position: undefined,
        seller: '',
        name: '',
        price: undefined,
        url: undefined,
        is_self: false,
        confidence: undefined,
        velocity_30d_est: 0,
        reviews_30d: 0,
      },
    ],
    stats: orNull({ competitors_count: 0, min_price: 0, avg_price: 0, max_price: 0 }),
    own_price: 0,
    scraped_at: undefined,
    scrape_status: undefined,
  },
  'GET /api/products/:id/competitors-history': {
    series: [{ seller: '', points: [{ price: null }], delta_pct: undefined }],
  },
  'GET /api/products/:id/suggested-price': {
    suggested: null,
    delta_vs_current_pct: 0,
    min_competitor: null,
    undercut_pct: 0,
    cost: 0,
    margin_at_suggested_pct: null,
    floor: 0,
    margin_floor_pct: 0,
  },
  'GET /api/products/:id/competitor-exclusions': { items: [{ seller: '', name: '', price: undefined }] },
  'GET /api/competitors/watch/:id': { watched: false },
  'GET /api/competitors/watch-list': {
    items: [{ sku: '', image: '', checked_at: null, price: null, competitors: 0, min_price: null, events_7d: 0 }],
  },

  'GET /api/market/runs': { items: [RUN], queued: [] },
  'GET /api/market/runs/:id': {
    // A report may tell of its run only what is new in it.
    run: { ...RUN, status: 'success' },
    category: { name: '', url: '' },
    kpi: {
      products_total: 0,
      sellers_count: 0,
      top3_pct: null,
      total_demand: 0,
      avg_rating: null,
      ads_count: 0,
      ads_pct: 0,
      price_segments: [{ demand_pct: 0, products_count: 0, sellers_count: 0, median_price: 0 }],
      top_price_segment: undefined,
    },
    price_stats: { median: 0, min: 0, max: 0 },
    top_sellers: [{ name: '', url: '', products_count: 0, demand_pct: null, avg_price: 0 }],
    top_products: [
      {
        image: '',
        seller_name: '',
        rating: null,
        position: null,
        is_promoted: false,
        reviews_30d: 0,
        price: 0,
      },
    ],
    overlap: [{ image: '', position: null, price: 0, vs_median_pct: null }],
  },
  'GET /api/market/runs/:id/sellers-sparkline': { sparklines: {} },
  'GET /api/market/runs/:id/seller/:seller': {
    seller: { url: '' },
    products: [{ image: '', position: null, reviews_total: 0, reviews_30d: 0, price: 0 }],
    total_reviews_30d: 0,
    total_reviews: 0,
  },
  'GET /api/market/sellers/:id/history': {
    timeline: [{ products_count: 0, reviews_30d_total: 0, avg_position: null, avg_price: 0 }],
    summary: { delta_sku: 0, delta_reviews_30d: 0 },
  },
  'GET /api/market/category-search': { items: [] },
  'GET /api/market-trends': { prom: TRENDS, rozetka: TRENDS },
  'GET /api/discover-niches': {
    hint: undefined,
    niches: [
      { badge: '', revenue_30d: 0, why_for_user: '', prom_url: undefined, rozetka_url: undefined, search_term: '' },
    ],
  },
})
