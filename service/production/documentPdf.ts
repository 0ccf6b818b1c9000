import type { ProductionDocumentRecord } from '@/production/documents'
import { DOCUMENT_COLUMNS, documentTexts } from '@/production/documentTexts'
import { sumOf } from '../core/money'
import { drawLine, type Look, linesOf, makePdf, numberSheets, type Pdf, widthOf } from '../core/pdf'

const MARGIN = 40
const WIDTH = 595 - 2 * MARGIN
const BOTTOM = 842 - MARGIN
const LEADING = 1.4
const CELL_PADDING = 4
const POINTS_PER_PIXEL = 0.85

const PLAIN: Look = { size: 10 }
const BOLD: Look = { size: 10, isBold: true }

const fixedWidths = DOCUMENT_COLUMNS.map(({ width = 0 }) => width * POINTS_PER_PIXEL)
const COLUMN_WIDTHS = fixedWidths.map((width) => width || WIDTH - sumOf(fixedWidths, (one) => one))
/** The share of a cell's free room that lies before its text. */
const COLUMN_ALIGNS = [0.5, 0, 0.5, 0.5, 1, 1]

/** Writes from top to bottom, and turns the page where it is full. */
class Sheets {
  readonly #pdf: Pdf
  y = MARGIN

  constructor(pdf: Pdf) {
    this.#pdf = pdf.addPage()
  }
  /** Whether the page had to be turned. */
  makeRoom(height: number) {
    if (this.y + height <= BOTTOM) return false
    this.#pdf.addPage()
    this.y = MARGIN
    return true
  }
  text(text: string, look = PLAIN, { left = MARGIN, width = WIDTH, align = 0 } = {}) {
    for (const line of linesOf(this.#pdf, text, width, Infinity, look)) {
      this.makeRoom(look.size * LEADING)
      drawLine(this.#pdf, line, left + align * (width - widthOf(this.#pdf, line, look)), this.y, look)
      this.y += look.size * LEADING
    }
  }
  /** Two columns side by side. */
  columns(columns: readonly (readonly (readonly [string, Look])[])[]) {
    this.makeRoom(PLAIN.size * LEADING)
    const top = this.y
    const ends = columns.map((lines, place) => {
      this.y = top
      for (const [line, look] of lines)
        this.text(line, look, { left: MARGIN + (place * WIDTH) / 2, width: WIDTH / 2 - 12 })
      return this.y
    })
    this.y = Math.max(...ends)
  }
  head() {
    this.row(
      DOCUMENT_COLUMNS.map(({ title }) => title),
      BOLD,
    )
  }
  /** `after`: what must stand on the same sheet. */
  row(cells: readonly string[], look = PLAIN, after = 0) {
    const widths = COLUMN_WIDTHS.map((width) => width - 2 * CELL_PADDING)
    const lineCounts = cells.map((cell, place) => linesOf(this.#pdf, cell, widths[place] ?? 0, Infinity, look).length)
    const height = Math.max(...lineCounts) * look.size * LEADING + 2 * CELL_PADDING
    if (this.makeRoom(height + after)) this.head()
    const top = this.y
    let left = MARGIN
    for (const [place, width] of COLUMN_WIDTHS.entries()) {
      this.#pdf.lineWidth(0.5).rect(left, top, width, height).stroke('#999')
      this.y = top + CELL_PADDING
      this.text(cells[place] ?? '', look, {
        left: left + CELL_PADDING,
        width: widths[place],
        align: COLUMN_ALIGNS[place],
      })
      left += width
    }
    this.y = top + height
  }
}

export function documentPdf(document: ProductionDocumentRecord): Promise<Buffer> {
  const texts = documentTexts(document)
  return makePdf(texts.fileName, 'A4', (pdf) => {
    const sheets = new Sheets(pdf)
    sheets.text(texts.heading, { size: 15, isBold: true })
    sheets.text(texts.date)
    sheets.y += 12
    sheets.columns(
      texts.parties.map(({ heading, name, lines }) => [
        [heading.toUpperCase(), { size: 8 }],
        [name, BOLD],
        ...lines.map((line) => [line, PLAIN] as const),
      ]),
    )
    sheets.y += 12
    const paragraphs = [...texts.inWords, texts.clause, texts.note].filter(Boolean) as string[]
    const lineCount = sumOf(paragraphs, (text) => linesOf(pdf, text, WIDTH, Infinity, PLAIN).length)
    const end = 8 + texts.totals.length * 19 + paragraphs.length * 6 + (lineCount + 2) * PLAIN.size * LEADING + 28
    sheets.head()
    // A sheet with the sum and the signatures alone belongs to no paper.
    for (const [index, row] of texts.rows.entries()) sheets.row(row, PLAIN, index === texts.rows.length - 1 ? end : 0)
    sheets.y += 8
    for (const { text, isGrand } of texts.totals)
      sheets.text(text, isGrand ? { size: 13, isBold: true } : PLAIN, { align: 1 })
    for (const paragraph of paragraphs) {
      sheets.y += 6
      sheets.text(paragraph)
    }
    sheets.y += 28
    sheets.columns(texts.signatures.map((place) => [[place, PLAIN]]))
    numberSheets(pdf, texts.heading, MARGIN, 816)
  })
}
