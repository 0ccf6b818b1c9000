import type { AbcClass } from '@/finance/feeds'
import { type Breakdown, DEDUCTION_KINDS } from '@/finance/kpi'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { type SoldLine, soldLines } from './soldLines'

/** What some sold lines come to. */
export interface Sums {
  orders: number
  quantity: number
  revenue: number
  deductions: number
  breakdown: Breakdown
  cogs: number
  /** Lines without a cost stay out of it, with their share of the deductions. */
  profit: number
  /** Whether any of the goods sold has a cost: otherwise `profit` says nothing of them. */
  has_costs: boolean
  /** Profit in percent of the revenue that it rests on. */
  margin_pct: number | null
  revenue_without_cogs: number
  revenue_without_fee: number
  /** How many articles lack their cost. */
  items_without_cogs: number
}

/** With one decimal; null where there is no whole. */
export const percentOf = (part: number, whole: number): number | null =>
  whole > 0 ? Math.round((part / whole) * 1000) / 10 : null

export const deductedFrom = ({ deductions }: SoldLine): number => sumOf(deductions, ({ amount }) => amount)
export const profitOf = (line: SoldLine): number | null =>
  line.cogs === null ? null : rounded(line.revenue - deductedFrom(line) - line.cogs)

function breakdownOf(lines: readonly SoldLine[]): Breakdown {
  const breakdown = Object.fromEntries(DEDUCTION_KINDS.map((kind) => [kind, { amount: 0, estimate: 0 }])) as Breakdown
  for (const { deductions } of lines)
    for (const { kind, amount, is_estimate } of deductions) {
      const sum = breakdown[kind]
      sum.amount = rounded(sum.amount + amount)
      if (is_estimate) sum.estimate = rounded(sum.estimate + amount)
    }
  return breakdown
}

export function sumLines(lines: readonly SoldLine[]): Sums {
  const sales = lines.filter(({ is_refusal }) => !is_refusal)
  const withoutCost = sales.filter(({ cogs }) => cogs === null)
  const revenue = sumOf(sales, (line) => line.revenue)
  const revenue_without_cogs = sumOf(withoutCost, (line) => line.revenue)
  const profit = sumOf(lines, (line) => profitOf(line) ?? 0)
  return {
    orders: new Set(sales.map(({ order }) => order.id)).size,
    quantity: sumOf(sales, (line) => line.quantity),
    revenue,
    deductions: sumOf(lines, deductedFrom),
    breakdown: breakdownOf(lines),
    cogs: sumOf(sales, (line) => line.cogs ?? 0),
    profit,
    has_costs: withoutCost.length < sales.length,
    margin_pct: percentOf(profit, rounded(revenue - revenue_without_cogs)),
    revenue_without_cogs,
    revenue_without_fee: sumOf(
      sales.filter((line) => line.lacks_fee),
      (line) => line.revenue,
    ),
    items_without_cogs: new Set(withoutCost.map(({ article }) => article)).size,
  }
}

/**
 * Days without sales have earned nothing, or lost what a refusal has cost; only a seller who has never entered a cost is
 * asked for one there.
 */
export const isProfitKnown = (store: Store, { has_costs, orders }: Sums): boolean =>
  has_costs || (orders === 0 && soldLines(store).some(({ cogs }) => Boolean(cogs)))

/** In the order in which the keys first occur. */
export function groupBy<T, Key>(list: readonly T[], keyOf: (one: T) => Key): Map<Key, [T, ...T[]]> {
  const groups = new Map<Key, [T, ...T[]]>()
  for (const one of list) {
    const key = keyOf(one)
    const group = groups.get(key)
    if (group) group.push(one)
    else groups.set(key, [one])
  }
  return groups
}

/** One article on one marketplace, or on all of them, whichever ФОП has sold it. */
export interface ProductSales extends Sums, Pick<SoldLine, 'marketplace' | 'sku' | 'name' | 'product_id'> {
  abc: AbcClass
  /** Its share of the revenue of all these products. */
  share_pct: number
}

const onItsMarketplace = ({ marketplace, article }: SoldLine) => `${marketplace}:${article}`

/** What has sold, the largest revenue first. A: the goods that bring the first 80 % of it, B: the next 15 %. */
export function productSales(lines: readonly SoldLine[], keyOf = onItsMarketplace): ProductSales[] {
  const products = [...groupBy(lines, keyOf).values()]
    .map((own) => {
      const { marketplace, sku, name, product_id } = own.findLast((line) => line.product_id !== null) ?? own[0]
      return { marketplace, sku, name, product_id, ...sumLines(own) }
    })
    .filter(({ orders }) => orders > 0)
    .sort((one, other) => other.revenue - one.revenue)
  const total = sumOf(products, ({ revenue }) => revenue) || 1
  let before = 0
  return products.map((product) => {
    const abc = before < 80 ? 'A' : before < 95 ? 'B' : 'C'
    const share_pct = (product.revenue / total) * 100
    before += share_pct
    return { ...product, abc, share_pct }
  })
}
