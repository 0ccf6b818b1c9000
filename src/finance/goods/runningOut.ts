/*
 * Words and grades for goods that run out, and the worth of the stock by what the person may see.
 */
import { formatAdaptiveDecimal } from '@/core/figures'
import { pluralUk } from '@/core/format'
import type { LowStockRow, StockValueRecord } from '../feeds'
import type { HiddenFigures } from '../kpi'

type Supply = Pick<LowStockRow, 'quantity_in_stock' | 'days_of_stock' | 'velocity_per_day'>

/**
 * Turned round on purpose: a negative count or NaN is out of stock as well.
 */
export const isOut = ({ quantity_in_stock }: Supply): boolean => !(quantity_in_stock > 0)

export function urgencyOf(row: Supply): 'negative' | 'warning' | 'quiet' {
  // Both limits are included: 3 days are still negative, 7 still a warning, 7.5 is quiet.
  if (isOut(row) || row.days_of_stock <= 3) return 'negative'
  return row.days_of_stock <= 7 ? 'warning' : 'quiet'
}

function lastsText(row: Supply): string {
  // Rounded down, so as not to promise too much: 2.9 days read as 2, and 0.6 as less than a day.
  const days = Math.floor(row.days_of_stock)
  if (isOut(row)) return 'немає в наявності'
  return days < 1 ? 'вистачить менше ніж на день' : `вистачить на ${days} ${pluralUk(days, 'день', 'дні', 'днів')}`
}
export const supplyText = (row: Supply): string =>
  `${lastsText(row)} · продажі ${formatAdaptiveDecimal(row.velocity_per_day)}/день`

/** At cost where that may be seen, else at the selling prices. */
export function stockWorth(value: StockValueRecord | undefined, hid: HiddenFigures) {
  const [byCost, byPrice] = [value?.stock_value_by_cost, value?.stock_value_by_price]
  // A cost of 0 is shown as it is; a price of 0 gives nothing.
  if (!hid.cogs && typeof byCost === 'number') return { sum: byCost, basis: 'за собівартістю' }
  return !hid.revenue && byPrice ? { sum: byPrice, basis: 'за цінами продажу' } : undefined
}
