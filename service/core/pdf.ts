import { createRequire } from 'node:module'
import type PDFDocument from 'pdfkit'

export type Pdf = InstanceType<typeof PDFDocument>
export interface Look {
  size: number
  isBold?: boolean
}

const require = createRequire(import.meta.url)
/** The font comes in several files, each with its own letters. */
const FILES = {
  cyrillic: '\\u0400-\\u045f\\u0490\\u0491\\u2116',
  latin: '\\u0020-\\u00ff\\u0131\\u0152\\u0153\\u02bb\\u02bc\\u2010-\\u203a\\u20ac\\u2122\\u2212',
  'latin-ext': '\\u0100-\\u02ba\\u1e00-\\u1e9f\\u2113',
  greek: '\\u0370-\\u03ff',
  'cyrillic-ext': '\\u0460-\\u048f\\u0492-\\u052f\\u20b4',
} as const
type Letters = keyof typeof FILES
const fontFile = (letters: Letters, isBold: boolean) =>
  require.resolve(
    `@fontsource/fira-sans-condensed/files/fira-sans-condensed-${letters}-${isBold ? 600 : 400}-normal.woff`,
  )

/** A document that can write Ukrainian; `draw` adds its pages. Slow: make it after the request's writes. */
export async function makePdf(title: string, size: 'A4' | [number, number], draw: (pdf: Pdf) => void): Promise<Buffer> {
  const { default: Document } = await import('pdfkit')
  const pdf = new Document({ size, margin: 0, autoFirstPage: false, bufferPages: true, info: { Title: title } })
  for (const letters of Object.keys(FILES) as Letters[]) {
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

/** What one file can write at a time; a sign that none has is left out. */
const RUNS = new RegExp(
  Object.values(FILES)
    .map((signs) => `[${signs}]+`)
    .join('|'),
  'g',
)
/** Signs that no file has, and what people write in their place: «10,1″», a hyphen from a text processor. */
const ALIKE: Readonly<Record<string, string>> = {
  '″': '"',
  '′': "'",
  '‐': '-',
  '‑': '-',
  '‒': '–',
  '―': '—',
  '⌀': 'Ø',
  '≥': '>=',
  '≤': '<=',
}
const UNUSUAL = new RegExp(`[${Object.keys(ALIKE).join('')}]`, 'g')
/** A Mac writes «й» as two signs, of which only the first is a letter. */
const writable = (text: string) => text.normalize('NFC').replace(UNUSUAL, (sign) => ALIKE[sign] ?? sign)
const runsOf = (text: string) => writable(text).match(RUNS) ?? []
const HAS = Object.entries(FILES).map(([letters, signs]) => [letters, new RegExp(`^[${signs}]`)] as const)
function setFont(pdf: Pdf, run: string, { size, isBold = false }: Look) {
  const [letters] = HAS.find(([, signs]) => signs.test(run)) ?? ['latin']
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
/** Sheets of one paper that get apart tell where they belong. */
export function numberSheets(pdf: Pdf, title: string, x: number, y: number) {
  const { count } = pdf.bufferedPageRange()
  for (let page = 0; count > 1 && page < count; page++) {
    pdf.switchToPage(page)
    drawLine(pdf.fillColor('#6d6a62'), `${title} · сторінка ${page + 1} з ${count}`, x, y, { size: 8 })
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
    // «Чохол/бампер/силіконовий/…» goes on in the next line: else it would run over the figures beside it.
    while (line.length > 1 && widthOf(pdf, line, look) > width) {
      let end = line.length - 1
      while (end > 1 && widthOf(pdf, line.slice(0, end), look) > width) end--
      lines.push(line.slice(0, end))
      line = line.slice(end)
    }
  }
  if (line) lines.push(line)
  if (lines.length <= most) return lines
  let last = lines[most - 1] ?? ''
  while (last && widthOf(pdf, `${last}…`, look) > width) last = last.slice(0, -1)
  return [...lines.slice(0, most - 1), `${last}…`]
}
