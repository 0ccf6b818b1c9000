/** "#RRGGBB" in upper case; null for what is no colour. */
export function normalizeHexColor(text: unknown): string | null {
  // Null and undefined become an empty string, which fails the test below and gives null.
  const digits = String(text ?? '')
    .trim()
    .replace(/^#/, '')
  // The short form has each digit doubled: #fa0 becomes ffaa00 and comes out as #FFAA00.
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  return /^[\da-f]{6}$/i.test(full) ? `#${full.toUpperCase()}` : null
}

/**
 * Expects the form that normalizeHexColor returns; #FF8000 gives [255, 128, 0].
 */
export const rgbOf = (color: string) => [1, 3, 5].map((from) => Number.parseInt(color.slice(from, from + 2), 16))

/**
 * Luminance as WCAG defines it, from 0 for black to 1 for white: the channels are made linear,
 * then weighted.
 */
function relativeLuminance(color: string): number {
  const [red = 0, green = 0, blue = 0] = rgbOf(color).map((channel) => {
    const share = channel / 255
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/**
 * Runs from 1 for equal colours to 21 for black with white, in either order of arguments.
 */
export function contrastRatio(one: string, other: string): number {
  const both = [relativeLuminance(one), relativeLuminance(other)]
  return (Math.max(...both) + 0.05) / (Math.min(...both) + 0.05)
}

/**
 * A share of 0 gives the first colour and 1 the second; black to white at 0.5 is 127.5, rounded to
 * 128, hence #808080.
 */
export function mixHexColors(from: string, to: string, share: number): string {
  const target = rgbOf(to)
  const mixed = rgbOf(from).map((channel, place) => Math.round(channel + ((target[place] ?? 0) - channel) * share))
  return `#${mixed.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`
}

/** Black or white, whichever reads better on this colour. */
export const inkOn = (color: string) =>
  contrastRatio(color, '#000000') >= contrastRatio(color, '#FFFFFF') ? '#000000' : '#FFFFFF'
