import { decimalComma, parseAmount } from '@/core/format'

/** The list that grows while goods are scanned in. */

export interface ScannedGoods {
  sku: string
  name?: string | null
  image?: string | null
  cost?: number | null
}
/** What a scanned code means. */
export type ScanAnswer = { found: false; sku?: undefined; name?: undefined } | ({ found: true } & ScannedGoods)
export interface IntakeLine {
  sku: string
  name: string
  image: string | null
  qty: number
  /** As typed. */
  cost: string
}

export function withUnit(lines: readonly IntakeLine[], { sku, name, image, cost }: ScannedGoods): IntakeLine[] {
  if (lines.some((line) => line.sku === sku))
    return lines.map((line) => (line.sku === sku ? { ...line, qty: line.qty + 1 } : line))
  return [...lines, { sku, name: name || sku, image: image ?? null, qty: 1, cost: decimalComma(cost ?? '') }]
}

/** `unpriced` stands for the cost of a line that has none: the server then takes the row's present one. */
export const intakeItems = (lines: readonly IntakeLine[], unpriced: 0 | undefined) =>
  lines
    .filter(({ qty }) => qty > 0)
    .map(({ sku, qty, cost }) => ({ sku, qty, unit_cost: parseAmount(cost) ?? unpriced }))
