import { decimalComma, normKey, parseAmount } from '@/core/format'
import { latinKeys } from '@/ui_kit/latinKeys'
import type { ArrivedGoods } from './announced'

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
  /** What was scanned, once for each piece. */
  codes: readonly string[]
}

export function withUnit(
  lines: readonly IntakeLine[],
  { sku, name, image, cost }: ScannedGoods,
  code: string,
): IntakeLine[] {
  if (lines.some((line) => line.sku === sku))
    return lines.map((line) => (line.sku === sku ? { ...line, qty: line.qty + 1, codes: [...line.codes, code] } : line))
  const known = { sku, name: name || sku, image: image ?? null }
  return [...lines, { ...known, qty: 1, cost: decimalComma(cost ?? ''), codes: [code] }]
}

/** Typed where a code is expected. */
export const isName = (text: string) => !/\d/.test(text) || /\s/.test(text)

/** The barcode that may have been linked to the wrong goods; our own labels carry the article itself. */
export const linkedCode = ({ sku, codes }: Pick<IntakeLine, 'sku' | 'codes'>) =>
  codes.findLast((code) => !isName(code) && normKey(latinKeys(code)) !== normKey(sku))

/** The pieces of a code, counted as other goods so far, under those that it means. */
export function relinked(lines: readonly IntakeLine[], code: string, goods: ScannedGoods): readonly IntakeLine[] {
  const wrong = lines.find((line) => line.sku !== goods.sku && line.codes.includes(code))
  if (!wrong) return lines
  const codes = wrong.codes.filter((one) => one !== code)
  const moved = Math.min(wrong.qty, wrong.codes.length - codes.length)
  const left = wrong.qty > moved ? [{ ...wrong, codes, qty: wrong.qty - moved }] : []
  const rest = lines.flatMap((line) => (line === wrong ? left : line))
  return Array.from({ length: moved }).reduce<IntakeLine[]>((known) => withUnit(known, goods, code), rest)
}

export const arrivedLines = (lines: readonly IntakeLine[]): ArrivedGoods[] =>
  lines.map(({ sku, qty, cost }) => ({ sku, qty, isOnlyCounted: !cost.trim() }))

/** `unpriced` stands for the cost of a line that has none: the server then takes the row's present one. */
export const intakeItems = (lines: readonly IntakeLine[], unpriced: 0 | undefined) =>
  lines
    .filter(({ qty }) => qty > 0)
    .map(({ sku, qty, cost }) => ({ sku, qty, unit_cost: parseAmount(cost) ?? unpriced }))
