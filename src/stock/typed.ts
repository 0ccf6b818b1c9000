/** What the stock's fields let through, and how a count is read. Sums are read by `parseAmount`. */

export const onlyDigits = (text: string) => text.replace(/\D/g, '')
export const onlyAmount = (text: string) => text.replace(/[^\d.,]/g, '')

/** The leading digits with their sign: "12 шт" is 12. */
export function parseWhole(text: string): number | null {
  const whole = Number.parseInt(text, 10)
  return Number.isNaN(whole) ? null : whole
}
