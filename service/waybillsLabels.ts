/*
 * Draws parcel labels into a PDF with pdfkit, one square page each, and hands the bytes back as a
 * Buffer. labelsPdf registers the fonts, then drawLabel lays out each page from top to bottom.
 * Text is wrapped by linesOf and printed by drawLine, and both measure it in runs, since a line
 * may need two fonts. The pdf object carries the current font and size as shared state, so each
 * measurement or print sets them first.
 */
import { createRequire } from 'node:module'
import JsBarcode from 'jsbarcode'
import PDFDocument from 'pdfkit'

/** One parcel's label, 100 by 100 mm. */
export interface ParcelLabel {
  carrier: string
  number: string
  /** "26.12.2026" */
  day: string
  to: LabelParty
  from: LabelParty
  /** Weight, seats, declared value … */
  facts: readonly string[]
  /** What the carrier has to collect, in hryvnias. */
  collected: number
}
export interface LabelParty {
  name: string
  phone: string
  city: string
  place: string
}

/**
 * Sizes are in points, 72 to the inch: 100 mm / 25.4 * 72 = 283.46.
 */
const SIDE = 283.46
const EDGE = 14
const WIDTH = SIDE - 2 * EDGE

/**
 * An ES module has no require of its own; this one finds the font files inside the installed
 * package.
 */
const require = createRequire(import.meta.url)
const fontFile = (letters: 'cyrillic' | 'latin', isBold: boolean) =>
  require.resolve(
    `@fontsource/fira-sans-condensed/files/fira-sans-condensed-${letters}-${isBold ? 600 : 400}-normal.woff`,
  )

type Pdf = InstanceType<typeof PDFDocument>
interface Look {
  size: number
  isBold?: boolean
}

/** The font comes in two files, each with its own letters; what neither has is left out. */
const CYRILLIC = /[Ѐ-џҐґ№]/
/**
 * Spaces, digits and common punctuation go with the Latin letters: "Київ 5" gives "Київ" and " 5".
 * Empty text gives no runs.
 */
const runsOf = (text: string) => text.match(/[Ѐ-џҐґ№]+|[ -ÿʼ‐-…]+/g) ?? []
function setFont(pdf: Pdf, run: string, { size, isBold = false }: Look) {
  const letters = CYRILLIC.test(run) ? 'cyrillic' : 'latin'
  return pdf.font(`${letters}${isBold ? ' bold' : ''}`).fontSize(size)
}
const widthOf = (pdf: Pdf, text: string, look: Look) =>
  runsOf(text).reduce((width, run) => width + setFont(pdf, run, look).widthOfString(run), 0)

function drawLine(pdf: Pdf, text: string, x: number, y: number, look: Look) {
  let at = x
  for (const run of runsOf(text)) {
    // Without lineBreak: false pdfkit would wrap by its own rules; the next run starts where this
    // one ends, measured in the font just set.
    setFont(pdf, run, look).text(run, at, y, { lineBreak: false })
    at += pdf.widthOfString(run)
  }
}
function linesOf(pdf: Pdf, text: string, width: number, most: number, look: Look): string[] {
  const lines: string[] = []
  let line = ''
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const longer = line ? `${line} ${word}` : word
    // The first word of a line is taken even when it is wider than the line, so no empty line is
    // pushed.
    if (!line || widthOf(pdf, longer, look) <= width) line = longer
    else {
      lines.push(line)
      line = word
    }
  }
  if (line) lines.push(line)
  if (lines.length <= most) return lines
  let last = lines[most - 1] ?? ''
  // Shortens the last allowed line letter by letter until it fits together with the ellipsis.
  while (last && widthOf(pdf, `${last}…`, look) > width) last = last.slice(0, -1)
  return [...lines.slice(0, most - 1), `${last}…`]
}
/** Returns where the next text may begin. */
function drawText(pdf: Pdf, text: string, y: number, look: Look & { most?: number }): number {
  const lines = linesOf(pdf, text, WIDTH, look.most ?? 1, look)
  for (const [index, line] of lines.entries()) drawLine(pdf, line, EDGE, y + index * look.size * 1.18, look)
  return y + lines.length * look.size * 1.18
}

function drawBarcode(pdf: Pdf, number: string, y: number, height: number) {
  const drawn: { encodings?: { data: string }[] } = {}
  JsBarcode(drawn, number, { format: 'CODE128' })
  const bars = drawn.encodings?.map(({ data }) => data).join('') ?? ''
  // Scanners need ten blank modules on either side.
  const module = Math.min(2.1, SIDE / (bars.length + 20))
  const left = (SIDE - module * bars.length) / 2
  // Each run of ones becomes one rectangle, so neighbouring modules leave no seam; the single fill
  // below paints them all.
  for (const { index, 0: black } of bars.matchAll(/1+/g))
    pdf.rect(left + index * module, y, black.length * module, height)
  pdf.fill('#000')
}

function drawLabel(pdf: Pdf, label: ParcelLabel) {
  const { carrier, number, day, to, from, facts, collected } = label
  drawLine(pdf, carrier, EDGE, 12, { size: 15, isBold: true })
  drawLine(pdf, day, SIDE - EDGE - widthOf(pdf, day, { size: 10 }), 16, { size: 10 })
  pdf
    .moveTo(EDGE, 34)
    .lineTo(SIDE - EDGE, 34)
    .lineWidth(1)
    .stroke('#000')

  // With both two-line texts full, y goes 40, 61.06, 90.02 and ends at 115.98, just above the
  // barcode at 116. Larger type or more lines here would run into the bars.
  let y = drawText(pdf, to.city, 40, { size: 17, isBold: true })
  y = drawText(pdf, to.place, y + 1, { size: 11, most: 2 })
  drawText(pdf, [to.name, to.phone].filter(Boolean).join(', '), y + 3, { size: 11, isBold: true, most: 2 })

  drawBarcode(pdf, number, 116, 62)
  // Fourteen digits are grouped for reading, 20451234567890 as "20 4512 3456 7890"; any other
  // number is printed as it is.
  const digits = number.replace(/^(\d{2})(\d{4})(\d{4})(\d{4})$/, '$1 $2 $3 $4')
  const look = { size: 14, isBold: true }
  drawLine(pdf, digits, (SIDE - widthOf(pdf, digits, look)) / 2, 181, look)

  drawText(pdf, facts.join(' · '), 204, { size: 10 })
  if (collected > 0) drawText(pdf, `Післяплата ${collected} грн`, 217, { size: 13, isBold: true })
  pdf
    .moveTo(EDGE, 237)
    .lineTo(SIDE - EDGE, 237)
    .lineWidth(0.5)
    .stroke('#000')
  drawText(pdf, `Від: ${[from.name, from.phone].filter(Boolean).join(', ')}`, 242, { size: 9 })
  drawText(pdf, [from.city, from.place].filter(Boolean).join(', '), 253, { size: 9 })
}

/** One page for each label. Slow: answer with the function, so that it runs after the request's writes. */
export function labelsPdf(labels: readonly ParcelLabel[]): Promise<Buffer> {
  const pdf = new PDFDocument({ size: [SIDE, SIDE], margin: 0, autoFirstPage: false, info: { Title: 'Накладні' } })
  for (const letters of ['cyrillic', 'latin'] as const) {
    pdf.registerFont(letters, fontFile(letters, false))
    pdf.registerFont(`${letters} bold`, fontFile(letters, true))
  }
  const parts: Buffer[] = []
  // The listeners are attached before anything is drawn, and the promise settles only after
  // pdf.end() below has closed the document.
  const done = new Promise<Buffer>((resolve, reject) => {
    pdf.on('data', (part: Buffer) => parts.push(part))
    pdf.on('end', () => resolve(Buffer.concat(parts)))
    pdf.on('error', reject)
  })
  for (const label of labels) {
    pdf.addPage()
    drawLabel(pdf, label)
  }
  pdf.end()
  return done
}
