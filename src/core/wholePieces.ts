import { parseAmount } from './format'

export const WHOLE_PIECES_TEXT = 'Кількість — ціле число. На вагу: ціна за 100 г'

/** Goods are sold by whole pieces, at least one; null where the text tells of a part of one, or of no number. */
export function parsePieces(text: string): number | null {
  const pieces = parseAmount(text)
  return pieces !== null && Number.isInteger(pieces) ? Math.max(1, pieces) : null
}
