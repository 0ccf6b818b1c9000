/*
 * Holds the text form of a sales document and its ways in and out. documentDraft builds it from a
 * record or from defaults, totalOf reads it for the running total, and contentOf turns it into the
 * part of the request that depends on the draft alone. Lines may also remember the goods they were
 * picked from.
 */
import { kyivToday } from '@/core/time'
import { keyed } from '@/stock/keyedRows'
import type { PickedGoods } from '@/stock/soldGoods'
import type { ProductionDocumentRecord } from '../documents'
import { decimalOrZero, fieldText, textOrNull } from '../figures'

interface DocumentLine {
  name: string
  qty: string
  unit: string
  price: string
  /**
   * Kept for the form only; contentOf does not send it.
   */
  goods?: PickedGoods
}
export const BLANK_LINE: DocumentLine = { name: '', qty: '1', unit: 'шт', price: '' }
/**
 * Goods without a price leave the typed one in place. The spread comes first, so quantity, unit
 * and the row's key survive the pick.
 */
export const withGoods = <Line extends DocumentLine>(line: Line, { name, sku, price }: PickedGoods): Line => ({
  ...line,
  goods: { name, sku, price },
  name,
  price: price ? fieldText(price) : line.price,
})

export function documentDraft(document?: ProductionDocumentRecord) {
  const lines = document?.items?.map(
    ({ name, qty, unit, price }): DocumentLine => ({
      name,
      unit,
      qty: fieldText(qty),
      price: fieldText(price),
    }),
  )
  return {
    /** Shop and number are `null` until they are chosen: what is proposed for them stands in. */
    shop: document ? String(document.seller?.shop_id ?? '') : null,
    number: document?.number ?? null,
    date: document?.doc_date.slice(0, 10) ?? kyivToday(),
    buyer: document?.buyer_name ?? '',
    buyerCode: document?.buyer_edrpou ?? '',
    buyerAddress: document?.buyer_address ?? '',
    vat: document?.vat_percent ? fieldText(document.vat_percent) : '',
    note: document?.note ?? '',
    lines: (lines?.length ? lines : [BLANK_LINE]).map((line) => keyed(line)),
  }
}
type DocumentDraft = ReturnType<typeof documentDraft>

/**
 * The tax is added on top: 2 × 100 with 20 percent gives 200 + 40 = 240. Blank figures count as 0,
 * and nothing is rounded here.
 */
export function totalOf({ lines, vat }: DocumentDraft) {
  const subtotal = lines.reduce((sum, { qty, price }) => sum + decimalOrZero(qty) * decimalOrZero(price), 0)
  return subtotal + (subtotal * decimalOrZero(vat)) / 100
}

/** Lines without a name or a quantity are left out. */
export const contentOf = (draft: DocumentDraft) => ({
  doc_date: draft.date,
  buyer_name: textOrNull(draft.buyer),
  buyer_edrpou: textOrNull(draft.buyerCode),
  buyer_address: textOrNull(draft.buyerAddress),
  vat_percent: decimalOrZero(draft.vat),
  note: textOrNull(draft.note),
  items: draft.lines
    .map(({ name, qty, unit, price }) => ({
      name: name.trim(),
      qty: decimalOrZero(qty),
      unit: unit.trim() || 'шт',
      price: decimalOrZero(price),
    }))
    .filter(({ name, qty }) => name && qty > 0),
})
