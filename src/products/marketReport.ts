/*
 * Describes the answers behind a market report and the seller dialog, and turns parts of them into
 * words. The demand basis in the KPI block decides which review count is meant by demand, so the
 * lists ask the helpers here and do not compare the field themselves. The other two helpers grade
 * market concentration and split the text of a conclusion for display.
 */
import type { Market, MarketRunRecord } from './marketRun'

export interface PriceSegment {
  /**
   * Also serves as the band's identity, as the row key and to find the top band, so it must be
   * unique within a report.
   */
  from: number
  label: string
  demand_pct: number
  products_count: number
  sellers_count: number
  median_price: number
}
export interface MarketKpi {
  marketplace: Market
  demand_basis: 'reviews_30d' | 'reviews_total'
  products_total: number
  sellers_count: number
  /**
   * marketVerdict takes a plain number, so a null has to be dealt with before calling it.
   */
  top3_pct: number | null
  total_demand: number
  avg_rating: number | null
  ads_count: number
  ads_pct: number
  price_segments: PriceSegment[]
  top_price_segment?: PriceSegment
}
export interface MarketSeller {
  seller_id: number
  name: string
  url: string
  products_count: number
  demand_pct: number | null
  avg_price: number
}
export interface MarketProduct {
  product_id: number
  name: string
  url: string
  image: string
  seller_name: string
  rating: number | null
  position: number | null
  is_promoted: boolean
  reviews_30d: number
  reviews_total: number
  price: number
}
/**
 * There is no product id here, so the list of own products uses the address as its key.
 */
type OwnMarketProduct = Pick<MarketProduct, 'name' | 'url' | 'image' | 'position' | 'price'> & {
  /**
   * In percent, positive when the own price is above the median.
   */
  vs_median_pct: number | null
}

/** A run that has not succeeded has no figures. */
export interface MarketReportRecord {
  run: MarketRunRecord
  category?: { name: string; url: string }
  kpi?: MarketKpi
  price_stats?: { median: number; min: number; max: number }
  top_sellers?: MarketSeller[]
  top_products?: MarketProduct[]
  overlap?: OwnMarketProduct[]
}

export interface SellerProductsRecord {
  seller: { url: string }
  products: MarketProduct[]
  total_reviews_30d: number
  total_reviews: number
}
export interface SellerSnapshot {
  date: string
  products_count: number
  reviews_30d_total: number
  avg_position: number | null
  avg_price: number
}
export interface SellerHistoryRecord {
  /**
   * Read as oldest first: the last entry is taken as the current state.
   */
  timeline: SellerSnapshot[]
  summary: { delta_sku: number; delta_reviews_30d: number }
}

/**
 * A missing KPI block gives false, so the wording falls back to reviews of all time.
 */
export const isMonthlyDemand = (kpi: MarketKpi | undefined) => kpi?.demand_basis === 'reviews_30d'
export const demandWords = (kpi: MarketKpi | undefined) =>
  isMonthlyDemand(kpi) ? 'відгуків за 30 днів' : 'відгуків усього'

/** By the share of the demand that the three biggest sellers hold. */
export function marketVerdict(top3Pct: number) {
  // The bounds are strict: 70 is still dense competition and 45 is still an open market.
  if (top3Pct > 70) return { text: 'монополія', tone: 'danger' } as const
  if (top3Pct > 45) return { text: 'щільна конкуренція', tone: 'warning' } as const
  return { text: 'ринок відкритий', tone: 'success' } as const
}

/** Each paragraph is cut into stretches, of which every second one is bold. */
export function readConclusion(text: string): { verdict: string; paragraphs: string[][] } {
  // The m flag lets the verdict line stand anywhere in the text. Without such a line both parts
  // are empty strings, and replacing an empty string with another leaves the text whole.
  const [line = '', verdict = ''] = /^\s*ВИСНОВОК:\s*(.*)$/m.exec(text) ?? []
  const paragraphs = text
    .replace(line, '')
    .trim()
    .split(/\n{2,}/)
    .filter(Boolean)
  // Split keeps the captured group, so "a **b** c" gives "a ", "b", " c", with bold at the odd
  // indexes. A paragraph that opens in bold gets an empty first stretch, which keeps that order.
  return { verdict, paragraphs: paragraphs.map((paragraph) => paragraph.split(/\*\*([^*]+)\*\*/)) }
}
