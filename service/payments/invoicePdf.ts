import { create as createQr } from 'qrcode'
import { toHundredths } from '@/core/format'
import { writeNumber } from '@/core/numbers'
import { isoToDmy } from '@/core/time'
import { type B2bInvoiceContent, b2bTotals, invoicePurpose, itemSum } from '@/payments/invoice'
import { bankLinkOf, receiverOf } from '@/payments/paymentLink'
import { shownDay } from '../core/days'
import { amountInWords } from '../core/money'
import { drawLine, type Look, linesOf, makePdf, numberSheets, type Pdf, widthOf } from '../core/pdf'
import type { ShopFacts } from '../shops/shopFacts'

interface PrintedInvoice {
  number: string
  created_at: string
  content: B2bInvoiceContent
  seller: ShopFacts
  /** What the buyer has paid for the order in advance. */
  prepaid: number
}

const LEFT = 48
const RIGHT = 547
const TOP = 52
const BOTTOM = 790
const LINE = 14
const QR_SIDE = 124
/** Sums, their words, the code and the signature. */
const END_HEIGHT = 10 * LINE + QR_SIDE + 24
/** Where the name begins, and where the figures end. */
const COLUMNS = { name: LEFT + 24, qty: 385, price: 465, sum: RIGHT }
const NAME_WIDTH = 265
const PARTY_LEFT = LEFT + 90

const TEXT: Look = { size: 10.5 }
const BOLD: Look = { ...TEXT, isBold: true }
const INK = '#15140f'
const QUIET = '#6d6a62'

const money = (sum: number) => writeNumber(sum, 2, 2)

/** Writes down the page, and begins another where the next piece would not fit. */
class Sheet {
  readonly pdf: Pdf
  y = TOP
  constructor(pdf: Pdf) {
    this.pdf = pdf.addPage()
  }
  /** Whether another page was begun. */
  makeRoom(height: number) {
    if (this.y + height <= BOTTOM) return false
    this.pdf.addPage()
    this.y = TOP
    return true
  }
  from(x: number, text: string, look = TEXT, color = INK) {
    drawLine(this.pdf.fillColor(color), text, x, this.y, look)
  }
  until(x: number, text: string, look = TEXT, color = INK) {
    this.from(x - widthOf(this.pdf, text, look), text, look, color)
  }
  paragraph(x: number, text: string, look = TEXT, color = INK) {
    for (const line of linesOf(this.pdf, text, RIGHT - x, 6, look)) {
      this.from(x, line, look, color)
      this.y += LINE
    }
  }
  rule(color: string) {
    this.pdf.moveTo(LEFT, this.y).lineTo(RIGHT, this.y).lineWidth(0.6).stroke(color)
    this.y += 6
  }
}

type Party = Record<'name' | 'edrpou' | 'iban' | 'address', string | null>
function drawParty(sheet: Sheet, role: string, { name, edrpou, iban, address }: Party) {
  sheet.from(LEFT, role, TEXT, QUIET)
  sheet.paragraph(PARTY_LEFT, name ?? '', BOLD)
  const code = edrpou && `${edrpou.length === 8 ? 'ЄДРПОУ' : 'РНОКПП'} ${edrpou}`
  for (const line of [code, iban && `IBAN ${iban}`, address]) if (line) sheet.paragraph(PARTY_LEFT, line)
  sheet.y += 12
}

function drawColumns(sheet: Sheet) {
  sheet.from(LEFT, '№', TEXT, QUIET)
  sheet.from(COLUMNS.name, 'Товар або послуга', TEXT, QUIET)
  sheet.until(COLUMNS.qty, 'Кількість', TEXT, QUIET)
  sheet.until(COLUMNS.price, 'Ціна, грн', TEXT, QUIET)
  sheet.until(COLUMNS.sum, 'Сума, грн', TEXT, QUIET)
  sheet.y += LINE + 4
  sheet.rule(INK)
}
function drawItems(sheet: Sheet, { items }: B2bInvoiceContent) {
  drawColumns(sheet)
  for (const [index, item] of items.entries()) {
    const name = linesOf(sheet.pdf, item.name, NAME_WIDTH, 8, TEXT)
    // A sheet with the sum and the signature alone belongs to no paper.
    if (sheet.makeRoom(name.length * LINE + 10 + (index === items.length - 1 ? END_HEIGHT : 0))) drawColumns(sheet)
    sheet.from(LEFT, String(index + 1), TEXT, QUIET)
    sheet.until(COLUMNS.qty, item.qty.toLocaleString('uk-UA'))
    sheet.until(COLUMNS.price, writeNumber(item.price, 4, 2))
    sheet.until(COLUMNS.sum, money(itemSum(item)))
    for (const line of name) {
      sheet.from(COLUMNS.name, line)
      sheet.y += LINE
    }
    sheet.y += 4
    sheet.rule('#dcd9d2')
  }
}

const restOf = ({ content, prepaid }: PrintedInvoice) => Math.max(0, toHundredths(b2bTotals(content).total - prepaid))

function drawTotals(sheet: Sheet, invoice: PrintedInvoice) {
  const { content, prepaid } = invoice
  const isVatPayer = invoice.seller.vat_payer
  const { subtotal, total, vat } = b2bTotals(content)
  const row = (label: string, value: string, look = TEXT) => {
    sheet.until(COLUMNS.price, label, look)
    sheet.until(COLUMNS.sum, value, look)
    sheet.y += look.size + 6
  }
  sheet.y += 4
  if (content.discount > 0) {
    row('Сума без знижки', money(subtotal))
    row('Знижка', money(content.discount))
  }
  const vatRow = () => row(isVatPayer ? 'У тому числі ПДВ 20%' : 'Без ПДВ', isVatPayer ? money(vat) : '')
  if (prepaid > 0) {
    row('Разом', money(total))
    vatRow()
    row('Сплачено раніше', money(prepaid))
  }
  row('Разом до сплати', money(restOf(invoice)), { size: 13, isBold: true })
  if (prepaid === 0) vatRow()
  sheet.y += 8
  sheet.paragraph(LEFT, `До сплати: ${amountInWords(restOf(invoice))}`, BOLD)
}

function drawQr({ pdf, y }: Sheet, text: string) {
  const { modules } = createQr(text)
  const side = QR_SIDE / modules.size
  for (let row = 0; row < modules.size; row++)
    for (let column = 0; column < modules.size; column++)
      if (modules.get(row, column)) pdf.rect(LEFT + column * side, y + row * side, side, side)
  pdf.fill('#000')
}

function drawPayment(sheet: Sheet, invoice: PrintedInvoice) {
  const { number, content, seller } = invoice
  const purpose = invoicePurpose(number)
  const beside = LEFT + QR_SIDE + 20
  sheet.makeRoom(QR_SIDE + 24)
  sheet.y += 24
  const end = sheet.y + QR_SIDE
  drawQr(sheet, bankLinkOf({ ...receiverOf(seller), amount: restOf(invoice).toFixed(2), purpose }))
  sheet.paragraph(beside, 'Відскануйте QR у застосунку банку: сума й призначення підставляться самі.', TEXT, QUIET)
  sheet.y += 6
  sheet.paragraph(beside, `Призначення платежу: ${purpose}`, BOLD)
  if (content.due_date) sheet.paragraph(beside, `Оплатити до ${isoToDmy(content.due_date)}`)
  sheet.y = end - LINE
  sheet.until(RIGHT, 'Виписав(ла) ______________________', TEXT, QUIET)
}

export function invoicePdf(invoice: PrintedInvoice): Promise<Buffer> {
  const { number, created_at, content, seller } = invoice
  const title = `Рахунок-фактура № ${number} від ${shownDay(created_at)}`
  return makePdf(title, 'A4', (pdf) => {
    const sheet = new Sheet(pdf)
    sheet.from(LEFT, title, { size: 19, isBold: true })
    sheet.y += 44
    drawParty(sheet, 'Постачальник', { ...seller, name: seller.legal_name, address: seller.legal_address })
    drawParty(sheet, 'Платник', content.payer)
    sheet.y += 8
    drawItems(sheet, content)
    drawTotals(sheet, invoice)
    drawPayment(sheet, invoice)
    numberSheets(pdf, title, LEFT, 810)
  })
}
