export type DocumentKind = 'invoice' | 'waybill' | 'act'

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

export const DOCUMENT_KINDS: Readonly<Record<DocumentKind, { readonly label: string; readonly title: string }>> = {
  invoice: { label: 'Рахунок', title: 'Рахунок-фактура' },
  waybill: { label: 'Видаткова', title: 'Видаткова накладна' },
  act: { label: 'Акт', title: 'Акт виконаних робіт (наданих послуг)' },
}
/** A kind that is unknown here reads as an invoice. */
export const documentKind = (kind: string | null | undefined): DocumentKind =>
  kind === 'waybill' || kind === 'act' ? kind : 'invoice'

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
