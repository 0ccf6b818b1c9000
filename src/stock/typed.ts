/** What the stock's fields let through, and how a count is read. Sums are read by `parseAmount`. */

/**
 * Of a pasted "12,000", as 1C and Excel write a count, the whole part. Its comma stays: without it, "2,5" typed sign by sign
 * would become 25.
 */
export const onlyDigits = (text: string) =>
  text.replace(/[.,]\d*\D*$/, '').replace(/\D/g, '') + (/\d[.,]\d*$/.test(text) ? ',' : '')
/** Without its sign, -1 would count as 1. */
const signOf = (text: string) => (/^\s*[-−–]/.test(text) ? '-' : '')
export const signedDigits = (text: string) => signOf(text) + onlyDigits(text)
/** Of a cost or a discount: "-10" is one of 10. */
export const onlyAmount = (text: string) => text.replace(/[^\d.,]/g, '')
/** A price of "-300" is none: it keeps its sign and is refused, since it was meant as a discount. */
export const signedAmount = (text: string) => signOf(text) + onlyAmount(text)

export interface PricedLine {
  price: string
  /** The price that came with what was picked, as long as nobody has typed another. */
  filled?: string
}
/** A newly picked thing brings its own price: it takes the place of an earlier pick's, never of a typed one. */
export const pickedPrice = ({ price, filled }: PricedLine, usual: string): Partial<PricedLine> =>
  price && price !== filled ? {} : { price: usual, filled: usual }

/** The leading digits with their sign: "12 шт" is 12. Pasted from a table, "1 500" is 1500. */
export function parseWhole(text: string): number | null {
  const whole = Number.parseInt(text.replace(/\s/g, ''), 10)
  return Number.isNaN(whole) ? null : whole
}
