import { escapeHtml } from '@/core/format'
import { readText } from '@/core/storage'

/** Millimetres. */
export const BARCODE_LABEL_SIZES = {
  '40x30': { w: 40, h: 30, label: '40×30 мм' },
  '50x40': { w: 50, h: 40, label: '50×40 мм' },
  '58x40': { w: 58, h: 40, label: '58×40 мм' },
  '58x30': { w: 58, h: 30, label: '58×30 мм' },
  '50x30': { w: 50, h: 30, label: '50×30 мм' },
} as const
export type BarcodeLabelSize = keyof typeof BARCODE_LABEL_SIZES
export type BarcodePrintMode = 'roll' | 'a4'

export function getBarcodeLabelSize(): BarcodeLabelSize {
  const stored = readText('kx_barcode_label_size') ?? ''
  return Object.hasOwn(BARCODE_LABEL_SIZES, stored) ? (stored as BarcodeLabelSize) : '40x30'
}

const MM_PER_POINT = 0.3528
const MAX_COPIES = 200
/** Width of a character of the SKU's font, letter spacing included, as a share of its size. */
const MONOSPACE_ADVANCE = 0.65

/** Latin letters, digits and signs. */
export const fitsBarcode = (text: string) => !/[^ -~]/.test(text)

async function drawBarcode(value: string, options: { width: number; height: number }): Promise<string> {
  const { default: JsBarcode } = await import('jsbarcode')
  const canvas = document.createElement('canvas')
  JsBarcode(canvas, value, { format: 'CODE128', displayValue: false, margin: 0, ...options })
  return canvas.toDataURL('image/png')
}

/** A dot of the usual label printer, in millimetres. */
const DOT = 0.125
const PIXEL = 25.4 / 96
/** The narrowest bars that also an old scanner reads, in dots. */
const PLAIN_BAR = 2
/** Scanners find a code by the blank around it, of five such signs at least on either side. */
const BLANK = 10

/** Black and white as "11010…", each sign as wide as the narrowest bar. */
async function barsOf(value: string): Promise<string> {
  const { default: JsBarcode } = await import('jsbarcode')
  const drawn: { encodings?: { data: string }[] } = {}
  JsBarcode(drawn, value, { format: 'CODE128' })
  return (drawn.encodings ?? []).map(({ data }) => data).join('')
}
/**
 * How wide the narrowest bar of a code with so many signs gets on a label: whole dots, since a printer makes one or two of
 * half a dot, and no scanner reads that.
 */
export const barWidth = (signs: number, label: BarcodeLabelSize) =>
  Math.min(3, Math.floor(BARCODE_LABEL_SIZES[label].w / DOT / (signs + BLANK)))
/** CODE128 has 11 signs for each letter, and 35 around them. */
export const isTooLongFor = (sku: string, label: BarcodeLabelSize) => barWidth(sku.length * 11 + 35, label) < PLAIN_BAR

/** `before`: what the label leaves free at its left edge, in millimetres. */
function drawBars(bars: string, label: BarcodeLabelSize, before: number): string {
  const { w } = BARCODE_LABEL_SIZES[label]
  // What doesn't fit even so gets smaller than it should: a part of a code would read as another one.
  const bar = barWidth(bars.length, label) || (w * 0.96) / DOT / bars.length
  const left = Math.round((w / DOT - bar * bars.length) / 2)
  const path = [...bars.matchAll(/1+/g)]
    .map(({ index, 0: { length } }) => `M${index} 0h${length}v1h-${length}z`)
    .join('')
  // Browsers move a picture's edges to whole pixels. These are there already, or the bars would leave their dots.
  const pixels = Math.floor(w / PIXEL)
  return `<svg class="bc" style="width:${pixels}px;margin-left:${-before}mm" viewBox="0 0 ${(pixels * PIXEL) / DOT} 1" preserveAspectRatio="none" shape-rendering="crispEdges"><path transform="translate(${left}) scale(${bar} 1)" d="${path}"/></svg>`
}

/** The barcode as a picture address for other printouts; null for a value that no barcode can hold. */
export async function barcodePngDataUrl(value: string): Promise<string | null> {
  if (!value) return null
  return drawBarcode(value, { width: 2, height: 46 }).catch(() => null)
}

const textWidth = () => {
  const context = document.createElement('canvas').getContext('2d')
  return (text: string, mm: number) => {
    if (!context) return 0
    context.font = `bold ${mm * 10}px Arial, Helvetica, sans-serif`
    return context.measureText(text).width / 10
  }
}

/** The largest size at which the text fits the lines allowed, and a limit of lines when none does (0: no limit). */
export function fitLabelFont(
  text: string,
  width: number,
  largest: number,
  lines: number,
  measure = textWidth(),
): [size: number, lineLimit: number] {
  const words = text.split(/\s+/).filter(Boolean)
  const budget = lines * largest
  const countLines = (size: number) => {
    let count = 0
    let line = ''
    for (const word of words) {
      const joined = `${line} ${word}`
      if (line && measure(joined, size) <= width) {
        line = joined
        continue
      }
      // A word longer than the line wraps inside itself.
      count += Math.max(1, Math.ceil(measure(word, size) / width))
      line = word
    }
    return Math.max(1, count)
  }
  for (let percent = 100; percent >= 60; percent -= 2) {
    const size = (largest * percent) / 100
    if (countLines(size) * size <= budget + 1e-9) return [size, 0]
  }
  const smallest = largest * 0.6
  return [smallest, Math.floor(budget / smallest + 1e-9)]
}

export const labelCopies = (copies: number) => Math.max(1, Math.min(MAX_COPIES, Math.trunc(copies) || 1))

function labelPage(sku: string, name: string, bars: string, copies: number, isRoll: boolean) {
  const { w, h } = BARCODE_LABEL_SIZES[getBarcodeLabelSize()]
  const picture = drawBars(bars, getBarcodeLabelSize(), isRoll ? 0 : 1.2)
  const isTall = h >= 40
  const largestPoints = isTall ? (w >= 50 ? 9 : 8.5) : 7.5
  const nameWidth = isRoll ? w * 0.98 : w - 2.4
  const [nameSize, lineLimit] = fitLabelFont(name, nameWidth, largestPoints * MM_PER_POINT, isTall ? 4 : 2)
  const barcode = h * (isTall ? 0.4 : 0.42)
  // A code cut off at the label's edge would read as another one: it gets smaller instead.
  const skuPoints = Math.min(isTall ? 10 : 8, (0.96 * w) / (MONOSPACE_ADVANCE * MM_PER_POINT * sku.length))
  const sizes = isRoll
    ? `@page{margin:0}
html,body{width:100%;height:100%}
.lb{width:100%;height:100vh;padding:2vh 0;break-after:page}
.lb:last-child{break-after:auto}
.nm{width:98%;font-size:${((nameSize / w) * 100).toFixed(2)}vw;margin-bottom:2vh}
.bc{height:${((barcode / h) * 100).toFixed(1)}vh}
.sku{font-size:${(((skuPoints * MM_PER_POINT) / h) * 100).toFixed(2)}vh;margin-top:1.5vh}`
    : `@page{size:A4;margin:8mm}
body{display:flex;flex-wrap:wrap;align-content:flex-start;gap:2mm}
.lb{width:${w}mm;height:${h}mm;padding:1mm 1.2mm;outline:.2mm dashed #bbb;outline-offset:-.2mm;break-inside:avoid}
.nm{font-size:${nameSize.toFixed(2)}mm;margin-bottom:.8mm}
.bc{height:${barcode.toFixed(1)}mm}
.sku{font-size:${+skuPoints.toFixed(2)}pt;margin-top:.6mm}`
  const clamp = lineLimit ? `.nm{display:-webkit-box;-webkit-box-orient:vertical;-webkit-line-clamp:${lineLimit}}` : ''
  const label = `<div class="lb">${name ? `<div class="nm">${escapeHtml(name)}</div>` : ''}${picture}<div class="sku">${escapeHtml(sku)}</div></div>`
  return `<!doctype html><html lang="uk"><head><meta charset="utf-8"><title> </title><style>
*{box-sizing:border-box}
html,body{margin:0;background:#fff}
.lb{display:flex;flex-direction:column;align-items:center;justify-content:center;overflow:hidden;color:#000;font-family:Arial,Helvetica,sans-serif}
.nm{flex:0 1 auto;min-height:0;width:100%;overflow:hidden;font-weight:bold;line-height:1.1;text-align:center;overflow-wrap:anywhere}
.bc{flex:none;align-self:flex-start}
.sku{flex:none;max-width:100%;overflow:hidden;font-family:Menlo,Consolas,monospace;font-weight:bold;letter-spacing:.04em;line-height:1.15;white-space:nowrap}
${sizes}
${clamp}
</style></head><body>${label.repeat(copies)}<script>onload=()=>setTimeout(()=>print(),150)</script></body></html>`
}

interface PrintOptions {
  copies?: number
  mode?: BarcodePrintMode
  /** What the barcode holds; else the article itself. */
  code?: Promise<string>
}
/** Prints one article's label. Problems are told by the browser's own alerts. */
export function printBarcodeLabels(
  sku: string,
  name: string,
  { copies = 1, mode = 'roll', code = Promise.resolve(sku) }: PrintOptions = {},
): void {
  const { w, h } = BARCODE_LABEL_SIZES[getBarcodeLabelSize()]
  const opened = window.open('', '_blank', `width=${Math.round((420 * w) / h)},height=420`)
  if (!opened) {
    alert(`Браузер заблокував вікно друку — дозвольте спливаючі вікна для ${location.hostname}`)
    return
  }
  code
    .then(barsOf)
    .then((bars) => {
      if (opened.closed) return
      opened.document.write(labelPage(sku, name.trim(), bars, labelCopies(copies), mode !== 'a4'))
      opened.document.close()
    })
    .catch((problem: unknown) => {
      opened.close()
      alert(`Помилка: ${problem instanceof Error ? problem.message : String(problem)}`)
    })
}
