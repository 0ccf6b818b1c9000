import { parseAmount } from '@/core/format'
import { isBegun } from '@/stock/keyedRows'

/**
 * What a line lacks that somebody began: left out, it would never reach stock, debt or document. One of quantity 0 says
 * "none", and is left out.
 */
export function lineProblem<Line extends { qty: string }>(
  lines: readonly Line[],
  blank: Line,
  itemOf: (line: Line) => string,
): string | null {
  const isHalf = (line: Line) => {
    const qty = parseAmount(line.qty)
    return qty !== 0 && isBegun(line, blank) && !(itemOf(line).trim() && qty && qty > 0)
  }
  const at = lines.findIndex(isHalf)
  return at < 0 ? null : `Рядок ${at + 1} неповний: вкажіть позицію й кількість або приберіть його`
}
