import { parseAmount } from '@/core/format'
import { isBegun } from '@/stock/keyedRows'

export const BLANK_SIZE = { size: '', sku: '', price: '', cost_price: '', qty: '0' }
type TypedSize = Omit<typeof BLANK_SIZE, 'cost_price'> & Partial<typeof BLANK_SIZE>

/**
 * What a size lacks that somebody began or stored: left out, it would be lost with its stock. `price`: that of all sizes
 * without one of their own. Nobody could buy a size that has neither; who may not price it can still change the rest.
 */
export function sizeProblem<Size extends TypedSize>(
  rows: readonly Size[],
  price: string,
  mayPrice: (row: Size) => boolean = () => true,
): string | null {
  const half = rows.find((row) => isBegun(row, BLANK_SIZE) && !(row.size.trim() && row.sku.trim()))
  if (!half) {
    const unpriced = rows.find((row) => isBegun(row, BLANK_SIZE) && !parseAmount(row.price) && mayPrice(row))
    const isPriced = parseAmount(price) || rows.every((row) => !parseAmount(row.price))
    return unpriced && !isPriced ? `Розмір ${unpriced.size.trim()} без ціни: вкажіть її або спільну для всіх` : null
  }
  if (half.size.trim()) return `Розмір ${half.size.trim()}: вкажіть артикул`
  if (half.sku.trim()) return `Артикул ${half.sku.trim()}: вкажіть розмір`
  return 'Вкажіть розмір і артикул або приберіть рядок'
}
