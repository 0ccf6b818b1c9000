export const TAX_GROUPS = [1, 2, 3] as const
export type TaxGroup = (typeof TAX_GROUPS)[number]

/** One ФОП's income of a year against the limit of its group; without a group there is no limit. */
export interface SingleTaxShop {
  id: number
  name: string
  group: TaxGroup | null
  income: number
  limit: number | null
  pct: number | null
  /** Negative once the limit is exceeded. */
  left: number | null
  over: boolean
  /** January first. */
  months: number[]
}

export interface SingleTaxReport {
  year: number
  years: number[]
  shops: SingleTaxShop[]
  limits?: Record<TaxGroup, number>
  /** On 1 January: the limits follow from it. */
  min_wage: number
  /** Another than the report's while that year's wage isn't known. */
  min_wage_year?: number
  note: string
}

export const monthsElapsed = (year: number, today: string): number =>
  year === Number(today.slice(0, 4)) ? Number(today.slice(5, 7)) : 12

/** The monthly average, where going on at it would exceed the limit before the year ends. */
export function riskyAverage({ income, limit, over }: SingleTaxShop, year: number, today: string): number | null {
  if (limit === null || over || year !== Number(today.slice(0, 4))) return null
  const average = income / monthsElapsed(year, today)
  return average * 12 > limit ? average : null
}
