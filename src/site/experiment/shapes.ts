/**
 * Writes SVG markup as strings: shape makes any element, and the other helpers either call it for
 * a particular one or return look attributes to spread into it.
 */
type Attributes = Record<string, string | number>

export const WHITE = '#fff'

/**
 * Nothing is escaped here, so inner can carry the markup of other shapes; plain text has to come
 * through words.
 */
export function shape(name: string, attributes: Attributes, inner = '') {
  const written = Object.entries(attributes).map(([key, value]) => `${key}="${value}"`)
  return `<${name} ${written.join(' ')}>${inner}</${name}>`
}

export const fill = (colour: string, opacity = 1) => ({ fill: colour, 'fill-opacity': opacity })
export const outline = (colour: string, opacity: number) => ({ stroke: colour, 'stroke-opacity': opacity })
export const CENTRED = { 'text-anchor': 'middle' }
export const BOLD = { 'font-weight': 700 }

/**
 * Thin boxes get round ends: a height of 10 gives a radius of 5. The look comes last and may
 * override even that.
 */
export const box = (x: number, y: number, width: number, height: number, look: Attributes) =>
  shape('rect', { x, y, width, height, rx: Math.min(12, height / 2), ...look })
export const dot = (cx: number, cy: number, r: number, look: Attributes) => shape('circle', { cx, cy, r, ...look })
export const rule = (x1: number, x2: number, y: number, look: Attributes) =>
  shape('line', { x1, x2, y1: y, y2: y, ...look })
/**
 * The ampersand goes first; otherwise the one written for a less-than sign would be escaped again.
 */
export const words = (x: number, y: number, size: number, text: string, look: Attributes) =>
  shape('text', { x, y, 'font-size': size, ...look }, text.replaceAll('&', '&amp;').replaceAll('<', '&lt;'))
