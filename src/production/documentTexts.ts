/*
 * Builds the wording of an invoice, waybill or act from its stored record. The kind is settled
 * first and picks the title, party headings and signature places; the parties and the totals then
 * go through helpers of their own. Sums are taken from the record and formatted, not added up
 * again from the lines. Each row lists its cells in the order of DOCUMENT_COLUMNS, so a column
 * moved in one place must be moved in the other.
 */
import { formatNumber, formatUah } from '@/core/format'
import { isoToDmy } from '@/core/time'
import { priceChange } from '@/orders/priceChange'
import { DOCUMENT_KINDS, type DocumentKind, documentKind, type ProductionDocumentRecord } from './documents'

/** Printed with plain spaces. */
const formatUahDoc = (amount: number | null | undefined, digits: 'cents' | 'rateCents' = 'cents') =>
  formatUah(Number(amount) || 0, { unit: 'грн', digits }).replace(/\s/g, ' ')

interface KindTexts {
  seller: string
  buyer: string
  signatures: readonly string[]
}
/**
 * Keyed by DocumentKind, so a kind added to DOCUMENT_KINDS won't compile until it has its texts
 * here.
 */
const TEXTS: Readonly<Record<DocumentKind, KindTexts>> = {
  invoice: { seller: 'Постачальник (одержувач коштів)', buyer: 'Платник', signatures: ['Керівник / ФОП'] },
  waybill: { seller: 'Постачальник', buyer: 'Одержувач', signatures: ['Відпустив(ла)', 'Отримав(ла)'] },
  act: { seller: 'Виконавець', buyer: 'Замовник', signatures: ['Виконавець', 'Замовник'] },
}

/**
 * Goes out as the clause of an act; the other kinds get null instead.
 */
const ACT_CLAUSE = 'Сторони підтверджують, що роботи (послуги) виконані повністю та в строк, Замовник претензій не має.'

/** Widths in CSS pixels; the name takes what is left. */
export const DOCUMENT_COLUMNS: readonly { title: string; width?: number }[] = [
  { title: '№', width: 32 },
  { title: 'Найменування' },
  { title: 'К-сть', width: 60 },
  { title: 'Од.', width: 48 },
  { title: 'Ціна', width: 90 },
  { title: 'Сума', width: 100 },
]

/**
 * `lines` holds just the details that are filled in, so it may be empty, while `name` falls back
 * to a dash.
 */
export interface PartyTexts {
  heading: string
  name: string
  lines: string[]
}
function partyTexts(heading: string, party: ProductionDocumentRecord['seller']): PartyTexts {
  const { name, edrpou, iban, address } = party ?? {}
  // An absent or empty field stays falsy here and is filtered out below, so no label is printed
  // without its value.
  const lines = [edrpou && `код ЄДРПОУ/ІПН: ${edrpou}`, iban && `р/р: ${iban}`, address]
  return { heading, name: name || '—', lines: lines.filter((line): line is string => Boolean(line)) }
}

/**
 * The order of the pushes is the order on paper. With no VAT, discount or note, the grand total is
 * the only line.
 */
function totalsOf({ subtotal, vat, vat_percent, discount, total, vat_note }: ProductionDocumentRecord) {
  const totals: { text: string; isGrand?: boolean }[] = []
  // Tests the VAT amount, not the percent: a rate whose amount is 0 adds no VAT lines.
  if (vat)
    totals.push({ text: `Без ПДВ: ${formatUahDoc(subtotal)}` }, { text: `ПДВ ${vat_percent}%: ${formatUahDoc(vat)}` })
  // priceChange gets the sums before and after: a subtotal of 1000 with a discount of 50 is passed
  // as 1000 and 950. A null result skips both lines below.
  const change = discount ? priceChange(subtotal, subtotal - discount) : null
  if (change)
    totals.push(
      { text: `Сума товарів: ${formatUahDoc(subtotal)}` },
      { text: `${change.label}: ${formatUahDoc(change.sum)}` },
    )
  totals.push({ text: `Усього до сплати: ${formatUahDoc(total)}`, isGrand: true })
  if (vat_note) totals.push({ text: vat_note })
  return totals
}

/** All that a document says, as plain text: the printed page and the PDF only lay it out. */
export function documentTexts(document: ProductionDocumentRecord) {
  const kind = documentKind(document.doc_type)
  const { seller, buyer, signatures } = TEXTS[kind]
  const { title } = DOCUMENT_KINDS[kind]
  // Without the fallback a missing number would print as the word "undefined" in the heading and
  // the file name.
  const number = document.number ?? ''
  // Null items give no rows, and the line in words then counts 0 names.
  const items = document.items ?? []
  return {
    fileName: `${title} №${number}`,
    heading: `${title} № ${number}`,
    date: `від ${isoToDmy(document.doc_date)}`,
    parties: [
      partyTexts(seller, document.seller),
      partyTexts(buyer, { name: document.buyer_name, edrpou: document.buyer_edrpou, address: document.buyer_address }),
    ],
    rows: items.map(({ name, qty, unit, price, sum }, index) => [
      String(index + 1),
      name,
      formatNumber(Number(qty) || 0, 3),
      unit,
      formatUahDoc(price, 'rateCents'),
      formatUahDoc(sum),
    ]),
    totals: totalsOf(document),
    inWords: [
      `Усього найменувань ${items.length}, на суму ${formatUahDoc(document.total)}`,
      `Сума прописом: ${document.total_words ?? ''}`,
    ],
    clause: kind === 'act' ? ACT_CLAUSE : null,
    note: document.note,
    signatures: signatures.map((place) => `${place} ${'_'.repeat(16)}`),
  }
}
