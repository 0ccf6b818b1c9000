import { createRequire } from 'node:module'
import type PDFDocument from 'pdfkit'

export type Pdf = InstanceType<typeof PDFDocument>
export interface Look {
  size: number
  isBold?: boolean
}

const require = createRequire(import.meta.url)
const fontFile = (letters: 'cyrillic' | 'latin', isBold: boolean) =>
  require.resolve(
    `@fontsource/fira-sans-condensed/files/fira-sans-condensed-${letters}-${isBold ? 600 : 400}-normal.woff`,
  )

/** A document that can write Ukrainian; `draw` adds its pages. Slow: make it after the request's writes. */
export async function makePdf(title: string, size: 'A4' | [number, number], draw: (pdf: Pdf) => void): Promise<Buffer> {
  const { default: Document } = await import('pdfkit')
  const pdf = new Document({ size, margin: 0, autoFirstPage: false, info: { Title: title } })
  for (const letters of ['cyrillic', 'latin'] as const) {
    pdf.registerFont(letters, fontFile(letters, false))
    pdf.registerFont(`${letters} bold`, fontFile(letters, true))
  }
  const parts: Buffer[] = []
  const done = new Promise<Buffer>((resolve, reject) => {
    pdf.on('data', (part: Buffer) => parts.push(part))
    pdf.on('end', () => resolve(Buffer.concat(parts)))
    pdf.on('error', reject)
  })
  draw(pdf)
  pdf.end()
  return done
}

/** The font comes in two files, each with its own letters; what neither has is left out. */
const CYRILLIC = /[Ѐ-џҐґ№]/
const runsOf = (text: string) => text.match(/[Ѐ-џҐґ№]+|[ -ÿʼ‐-…]+/g) ?? []
function setFont(pdf: Pdf, run: string, { size, isBold = false }: Look) {
  const letters = CYRILLIC.test(run) ? 'cyrillic' : 'latin'
  return pdf.font(`${letters}${isBold ? ' bold' : ''}`).fontSize(size)
}
export const widthOf = (pdf: Pdf, text: string, look: Look) =>
  runsOf(text).reduce((width, run) => width + setFont(pdf, run, look).widthOfString(run), 0)

export function drawLine(pdf: Pdf, text: string, x: number, y: number, look: Look) {
  let at = x
  for (const run of runsOf(text)) {
    setFont(pdf, run, look).text(run, at, y, { lineBreak: false })
    at += pdf.widthOfString(run)
  }
}
export function linesOf(pdf: Pdf, text: string, width: number, most: number, look: Look): string[] {
  const lines: string[] = []
  let line = ''
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const longer = line ? `${line} ${word}` : word
    if (!line || widthOf(pdf, longer, look) <= width) line = longer
    else {
      lines.push(line)
      line = word
    }
  }
  if (line) lines.push(line)
  if (lines.length <= most) return lines
  let last = lines[most - 1] ?? ''
  while (last && widthOf(pdf, `${last}…`, look) > width) last = last.slice(0, -1)
  return [...lines.slice(0, most - 1), `${last}…`]
}
