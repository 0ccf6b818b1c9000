interface DocumentKindRecord {
  /** On its mark in the list. */
  readonly label: string
  readonly title: string
  /** On the button that makes one, and on the filter. */
  readonly one: string
  readonly many: string
}
export const DOCUMENT_KINDS = {
  invoice: { label: 'Рахунок', title: 'Рахунок-фактура', one: 'Рахунок', many: 'Рахунки' },
  waybill: { label: 'Видаткова', title: 'Видаткова накладна', one: 'Накладна', many: 'Накладні' },
  act: { label: 'Акт', title: 'Акт виконаних робіт (наданих послуг)', one: 'Акт', many: 'Акти' },
} as const satisfies Record<string, DocumentKindRecord>
export type DocumentKind = keyof typeof DOCUMENT_KINDS
export const DOCUMENT_KIND_KEYS = Object.keys(DOCUMENT_KINDS) as DocumentKind[]
/** A kind that is unknown here reads as an invoice. */
export const documentKind = (kind: string | null | undefined): DocumentKind =>
  DOCUMENT_KIND_KEYS.find((known) => known === kind) ?? 'invoice'

interface DocumentSellerRecord {
  shop_id?: number | null
  name?: string | null
  /** The code of the ФОП or company: ЄДРПОУ or ІПН. */
  edrpou?: string | null
  iban?: string | null
  address?: string | null
  vat_payer?: boolean
}
interface DocumentLineRecord {
  name: string
  qty: number
  unit: string
  price: number
  sum: number
}
/** A seller's document; orders have their sales waybill ("Видаткова накладна") in the same shape. */
export interface ProductionDocumentRecord {
  id: number
  doc_type: DocumentKind
  number: string
  doc_date: string
  seller?: DocumentSellerRecord | null
  buyer_name?: string | null
  buyer_edrpou?: string | null
  buyer_address?: string | null
  /** 0: without VAT. */
  vat_percent: number
  note?: string | null
  items?: DocumentLineRecord[] | null
  subtotal: number
  vat: number
  discount: number
  total: number
  vat_note?: string | null
  total_words?: string | null
}

export interface DocumentItemSuggestion {
  name: string
  sku: string
  qty: number
  price: number
}
export interface VchasnoStatusRecord {
  label: string
  signed: boolean
  rejected: boolean
}
