import { formatPercent } from '@/core/figures'
import { formatNumber, pluralUk } from '@/core/format'

/** What marketplaces and services keep of a sale. */
export const DEDUCTIONS = {
  commission: 'Комісія майданчика',
  payment: 'Прийом оплати',
  installment: 'Оплата частинами',
  cod: 'Накладений платіж',
  delivery: 'Доставка за ваш рахунок',
  refusal: 'Втрати на відмовах',
} as const
export type DeductionKind = keyof typeof DEDUCTIONS
export const DEDUCTION_KINDS = Object.keys(DEDUCTIONS) as DeductionKind[]

/** `estimate`: the part of the amount that is reckoned by a tariff, not told by the marketplace. */
export type Breakdown = Record<DeductionKind, { amount: number; estimate: number }>

/** The figures of one period. What a member may not see is left out; sums are hryvnias. */
export interface KpiFigures {
  orders_count: number
  revenue?: number
  avg_order_value?: number | null
  /** Null while no cost of goods is known. */
  profit?: number | null
  margin_pct?: number | null
  /** Profit less the seller's own expenses. */
  net_profit?: number | null
  /** Revenue less all deductions. */
  net_payout?: number | null
  commission?: number
  commission_pct?: number | null
  cogs?: number
  revenue_without_cogs?: number
  /** The revenue from which something is kept back that nobody has told; profit and payout lack it. */
  revenue_without_fee?: number
  items_without_cogs?: number
  breakdown?: Partial<Breakdown>
  expenses?: { total: number; by_category: { key: string; label: string; amount: number }[] }
}

export interface MarketplaceKpi extends KpiFigures {
  marketplace: string
  prev?: { revenue?: number }
}

export interface KpiRecord extends KpiFigures {
  /** Local times without a zone; the end is not included. */
  period_from: string
  period_to: string
  /** The period of the same length before this one. */
  prev?: KpiFigures
  by_marketplace: MarketplaceKpi[]
}

export interface ShopKpi extends KpiFigures {
  shop_id: number
  shop_name: string
}
export interface KpiByShopRecord {
  shops: ShopKpi[]
}

export interface DailySalesRow {
  day: string
  orders: number
  revenue?: number
  profit?: number | null
  revenue_without_cogs?: number
  net_payout?: number | null
  /** The day's best seller. */
  top?: { name: string; qty: number }
}

/** Which finance figures are closed to the person who looks. */
export type HiddenFigures = Record<'revenue' | 'profit' | 'commission' | 'cogs', boolean>

export const hiddenFiguresOf = (fields: ReadonlySet<string>): HiddenFigures => ({
  revenue: fields.has('revenue'),
  profit: fields.has('profit'),
  commission: fields.has('commission'),
  cogs: fields.has('cogs'),
})

/** Nobody has told what this marketplace keeps of a sale. */
export const isCommissionUnknown = ({ commission_pct, revenue_without_fee }: KpiFigures): boolean =>
  commission_pct === null && Boolean(revenue_without_fee)

/** Without the commission the margin can only be lower: «до 58,4%». */
export const marginText = (figures: KpiFigures): string | undefined =>
  typeof figures.margin_pct === 'number'
    ? `${isCommissionUnknown(figures) ? 'до ' : ''}${formatPercent(figures.margin_pct)}`
    : undefined

/** Of how much of the revenue the profit tells, in percent; null where no cost is missing. */
export const profitShare = ({ revenue = 0, revenue_without_cogs = 0 }: KpiFigures): number | null =>
  revenue > 0 && revenue_without_cogs > 0 ? Math.round((1 - revenue_without_cogs / revenue) * 100) : null
/** Whoever has entered the first few costs would take the profit of those goods for that of the whole business. */
export const isProfitPartial = (figures: KpiFigures) => (profitShare(figures) ?? 100) < 90

export const withoutCostText = (revenue: string) => `Без собівартості ${revenue} виручки — у прибуток не входять`
export const withoutFeeText = (revenue: string) =>
  `З ${revenue} виручки невідома комісія майданчика, оплати чи перевізника — прибуток пораховано без неї`

/** A sum that is more than what rounding leaves behind. */
export const isSome = (sum: number | null | undefined): sum is number => (sum ?? 0) > 0.005

/** Profit is what is left after the seller's own expenses, once there are some that this person may see. */
export const isAfterExpenses = ({ net_profit, expenses }: KpiFigures, maySeeExpenses: boolean): boolean =>
  maySeeExpenses && typeof net_profit === 'number' && isSome(expenses?.total)

export const ordersText = (count: number): string =>
  `${formatNumber(count)} ${pluralUk(count, 'замовлення', 'замовлення', 'замовлень')}`
