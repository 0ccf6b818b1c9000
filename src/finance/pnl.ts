import type { ExpenseCategory } from './expense'

export const PNL_GROUPINGS = [
  ['fop', 'По ФОПах'],
  ['marketplace', 'По майданчиках'],
  ['month', 'По місяцях'],
] as const
export type PnlGrouping = (typeof PNL_GROUPINGS)[number][0]

/** Hryvnias; what is taken off is a positive sum. */
export interface PnlFigures {
  orders: number
  revenue: number
  deductions: number
  cogs: number
  /** Of the goods whose cost is known. Both profits are null when that is none of the period's. */
  gross_profit: number | null
  expenses_total: number
  net_profit: number | null
  /** Net profit in percent of the turnover; null without turnover. */
  margin_pct: number | null
  /** By the key of their category. */
  expenses: Record<string, number>
}
export interface PnlRow extends PnlFigures {
  key: string
  label: string
}

export interface PnlReport {
  group: PnlGrouping
  rows: PnlRow[]
  totals: PnlFigures & { revenue_without_cogs: number; revenue_without_fee?: number }
  /** Advertising that was entered in the Ads Hub: no expense until it is entered here too. */
  ads_hub_spend?: number
  /** What the orders' profit lacks already for the ways of their parcels. */
  own_shipping?: number
  shops: { id: number; name: string }[]
  categories?: readonly ExpenseCategory[]
  allocation_note?: string
}

/** Receipts and the tax go by the ФОП that fulfils an order. */
export const BY_CABINET = 'ФОПи тут — за кабінетом, де зроблено замовлення.'
export const unknownFeeText = (turnover: string) =>
  `З ${turnover} обороту невідома комісія майданчика, оплати чи перевізника — її не відняли.`

/** Goods that were sold without a purchase cost. */
export interface NoCogsItem {
  sku: string
  name: string
  marketplaces: string[]
  qty: number
  orders: number
  revenue: number
}
