import JsBarcode from 'jsbarcode'
import { drawLine, type Look, linesOf, makePdf, type Pdf, widthOf } from '../core/pdf'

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
  /** Each box of a parcel gets a label of its own. */
  seats?: number
  /** What the carrier has to collect, in hryvnias. */
  collected: number
}
export interface LabelParty {
  name: string
  phone: string
  city: string
  place: string
}

const SIDE = 283.46
const EDGE = 14
const WIDTH = SIDE - 2 * EDGE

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
  for (const { index, 0: black } of bars.matchAll(/1+/g))
    pdf.rect(left + index * module, y, black.length * module, height)
  pdf.fill('#000')
}

function drawLabel(pdf: Pdf, label: ParcelLabel, seat: number) {
  const { carrier, number, day, to, from, facts, seats = 1, collected } = label
  drawLine(pdf, carrier, EDGE, 12, { size: 15, isBold: true })
  drawLine(pdf, day, SIDE - EDGE - widthOf(pdf, day, { size: 10 }), 16, { size: 10 })
  pdf
    .moveTo(EDGE, 34)
    .lineTo(SIDE - EDGE, 34)
    .lineWidth(1)
    .stroke('#000')

  let y = drawText(pdf, to.city, 40, { size: 17, isBold: true })
  y = drawText(pdf, to.place, y + 1, { size: 11, most: 2 })
  y = drawText(pdf, to.name, y + 3, { size: 11, isBold: true })
  drawText(pdf, to.phone, y, { size: 11, isBold: true })

  drawBarcode(pdf, number, 119, 59)
  const digits = number.replace(/^(\d{2})(\d{4})(\d{4})(\d{4})$/, '$1 $2 $3 $4')
  const look = { size: 14, isBold: true }
  drawLine(pdf, digits, (SIDE - widthOf(pdf, digits, look)) / 2, 181, look)
  const box = `${seat} з ${seats}`
  if (seats > 1) drawLine(pdf, box, SIDE - EDGE - widthOf(pdf, box, look), 181, look)

  drawText(pdf, facts.filter(Boolean).join(' · '), 204, { size: 10 })
  if (collected > 0) drawText(pdf, `Післяплата ${collected} грн`, 217, { size: 13, isBold: true })
  const sender = [from.name, from.phone].filter(Boolean).join(', ')
  if (!sender) return
  pdf
    .moveTo(EDGE, 237)
    .lineTo(SIDE - EDGE, 237)
    .lineWidth(0.5)
    .stroke('#000')
  drawText(pdf, `Від: ${sender}`, 242, { size: 9 })
  drawText(pdf, [from.city, from.place].filter(Boolean).join(', '), 253, { size: 9 })
}

/** One page for each box. Slow: answer with the function, so that it runs after the request's writes. */
export function labelsPdf(labels: readonly ParcelLabel[]): Promise<Buffer> {
  return makePdf('Накладні', [SIDE, SIDE], (pdf) => {
    for (const label of labels)
      for (let seat = 1; seat <= (label.seats ?? 1); seat++) {
        pdf.addPage()
        drawLabel(pdf, label, seat)
      }
  })
}
