import { DAY } from '@/core/durations'
import { pluralUk } from '@/core/format'
import { matches } from '@/core/search'
import type { Sort } from '@/ui_kit/sorting'

/** One article on one marketplace. The figures are those of the asked window, whatever their names say. */
export interface ProductDecisionRecord {
  product_id: number
  marketplace: string
  name: string
  name_uk: string
  name_ru: string
  sku: string
  main_image_url: string
  price: number
  abc_zone: 'A' | 'B' | 'C'
  velocity_trend: 'rising' | 'declining' | 'stable'
  velocity_30d: number
  velocity_7d: number
  sold_30d: number
  /** Null where it is closed to this member. */
  revenue_30d: number | null
  profit_30d: number | null
  quantity_in_stock: number
  days_of_stock: number | null
  ai_hint: string
  ai_hint_action: 'success' | 'warn' | 'danger' | 'neutral'
  ai_hint_explanation: string
  recommended_price: number | null
  recommended_diff_pct: number
  recommended_reason: string
  recommended_suspicious: boolean
  on_order: boolean
  presence: 'available' | 'order' | 'not_available'
  discount: { days_to_expire: number } | null
  dup_count: number
  dup_names: string[]
  competitors: { count: number; min_price: number | null }
  i_am_cheapest: boolean
  price_vs_min: number | null
}

export interface ProductDecisionReport {
  kpi: Record<'a_count' | 'b_count' | 'c_count' | 'rising_count' | 'declining_count', number> & {
    /** Null where the revenue is closed to this member. */
    a_share: number | null
  }
  items: ProductDecisionRecord[]
  total_items: number
}

export type Priority = 'high' | 'medium' | 'low'

export interface AiInsightRecord {
  priority: Priority
  title: string
  product: string
  product_id: number | null
  action: string
  reason: string
}
export interface AiInsightsReport {
  insights: AiInsightRecord[]
  cached: boolean
  generated_at?: string
  error?: string
}

export const priorityTone = (priority: string) =>
  priority === 'high' ? 'negative' : priority === 'medium' ? 'warning' : 'positive'

const ALL_TIME_DAYS = 3650
export const windowLabel = (days: number) => (days >= ALL_TIME_DAYS ? 'весь час' : `${days}д`)
/** «останні 10 днів»: of picked days only their number counts. */
export function windowText(days: number) {
  if (days >= ALL_TIME_DAYS) return 'весь час'
  return days === 1 ? 'сьогодні' : `останні ${days} ${pluralUk(days, 'день', 'дні', 'днів')}`
}
export const periodOfWindow = (days: number) => (days >= ALL_TIME_DAYS ? 'all' : `${days}d`)

/** Of a range of days only its length is kept. Null for what names no period. */
export function windowOfPeriod(period: string): number | null {
  if (period === 'all') return ALL_TIME_DAYS
  const [kind, first = '', last = ''] = period.split(':')
  const days = kind === 'r' ? Math.round((Date.parse(last) - Date.parse(first)) / DAY) + 1 : Number.parseInt(period, 10)
  return days > 0 ? Math.min(days, ALL_TIME_DAYS) : null
}

export const isDiscountEnding = ({ discount, presence, quantity_in_stock }: ProductDecisionRecord) =>
  typeof discount?.days_to_expire === 'number' &&
  discount.days_to_expire <= 3 &&
  presence !== 'not_available' &&
  quantity_in_stock > 0

const FILTERS = new Map<string, (item: ProductDecisionRecord) => boolean>([
  ['A', ({ abc_zone }) => abc_zone === 'A'],
  ['rising', ({ velocity_trend }) => velocity_trend === 'rising'],
  ['declining', ({ velocity_trend }) => velocity_trend === 'declining'],
  ['action', ({ ai_hint_action }) => ['warn', 'danger', 'success'].includes(ai_hint_action)],
  ['on_order', ({ on_order }) => on_order],
  ['discount_ending', isDiscountEnding],
])

const SORT_FIELDS = ['revenue_30d', 'velocity_30d', 'sold_30d', 'profit_30d', 'quantity_in_stock'] as const

/** What passes both filter and search, sorted. Goods without a profit count as the worst. */
export function listedProducts(items: readonly ProductDecisionRecord[], filter: string, search: string, sort: Sort) {
  const isFound = ({ name, name_uk, name_ru, sku, product_id, dup_names }: ProductDecisionRecord) =>
    matches(search, name, name_uk, name_ru, sku, product_id, dup_names)
  const field = SORT_FIELDS.find((key) => key === sort.key) ?? 'revenue_30d'
  const figureOf = (item: ProductDecisionRecord) => item[field] ?? (field === 'profit_30d' ? -Number.MAX_VALUE : 0)
  const sign = sort.direction === 'asc' ? 1 : -1
  const passes = FILTERS.get(filter) ?? (() => true)
  return items.filter((item) => passes(item) && isFound(item)).sort((a, b) => sign * (figureOf(a) - figureOf(b)))
}

const nameKey = (name: string) => name.toLowerCase().slice(0, 40)

/** Finds a product's insight by its id, else by the beginning of its name; of two, the later one counts. */
export function insightFinder(insights: readonly AiInsightRecord[] = []) {
  const known = new Map(insights.map((one) => [one.product_id ? `id:${one.product_id}` : nameKey(one.product), one]))
  known.delete('')
  return ({ product_id, name }: ProductDecisionRecord) => known.get(`id:${product_id}`) ?? known.get(nameKey(name))
}

/** An AI names goods loosely: the closest match counts. */
export function productOfInsight({ product_id, product }: AiInsightRecord, items: readonly ProductDecisionRecord[]) {
  if (product_id) return items.find((item) => item.product_id === product_id)
  const named = product.toLowerCase().trim()
  if (!named) return undefined
  const by = (fits: (name: string) => boolean) => items.find(({ name }) => name && fits(name.toLowerCase()))
  return (
    by((name) => name.trim() === named) ??
    by((name) => nameKey(name) === nameKey(named)) ??
    by((name) => name.includes(named.slice(0, 25))) ??
    by((name) => named.includes(name.slice(0, 25)))
  )
}
