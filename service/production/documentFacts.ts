import { normKey } from '@/core/format'
import { isSameValue } from '@/core/merged'
import type { DocumentKind, ProductionDocumentRecord } from '@/production/documents'
import type { Store } from '../core/facts'
import { amountInWords, rounded, shownSum, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { type ShopFacts, shopOf } from '../shops/shopFacts'

export interface DocumentFacts extends ProductionDocumentRecord {
  vchasno?: { sent_at: string; is_refused: boolean }
}
declare module '../core/facts' {
  interface Facts {
    salesDocument: DocumentFacts
  }
}

interface Line {
  name: string
  qty: number
  unit: string
  price: number
}
/** Each line is rounded before they are added, so that the printed figures add up. */
export function summedLines(lines: readonly Line[]) {
  const items = lines.map((line) => ({ ...line, sum: rounded(line.price * line.qty) }))
  return { items, subtotal: sumOf(items, (line) => line.sum) }
}

export const sellerOf = (shop: ShopFacts | undefined) => ({
  shop_id: shop?.id ?? null,
  name: shop?.legal_name ?? shop?.name ?? null,
  edrpou: shop?.edrpou ?? null,
  iban: shop?.iban ?? null,
  address: shop?.legal_address ?? null,
  ...(shop?.vat_payer && { vat_payer: true }),
})
/** Under a total that no tax was added to. */
export const vatNote = (seller: { vat_payer?: boolean }, total: number) =>
  seller.vat_payer ? `У тому числі ПДВ 20%: ${shownSum(rounded(total / 6))}` : 'Без ПДВ'

const isOfYear = ({ doc_date }: DocumentFacts, day: string) => doc_date.slice(0, 4) === day.slice(0, 4)

/** Each ФОП numbers his documents by himself, whichever of his cabinets writes them. */
function seriesOf(store: Store, kind: DocumentKind, shopId: number | null): DocumentFacts[] {
  const fopOf = (id: number | null = null) => store.shop.get(id ?? 0)?.fop_parent_id ?? id
  return store.salesDocument.where('doc_type', kind).filter(({ seller }) => fopOf(seller?.shop_id) === fopOf(shopId))
}

/** One above that year's highest plain number. A year's first goes on from the last one's: the seller may begin at 1. */
export function nextNumber(store: Store, kind: DocumentKind, shopId: number | null, day: string): string {
  const plain = seriesOf(store, kind, shopId).filter(({ number }) => /^\d{1,15}$/.test(number))
  const ofYear = plain.filter((document) => isOfYear(document, day))
  const known = ofYear.length > 0 ? ofYear : plain
  return String(known.reduce((highest, { number }) => Math.max(highest, Number(number)), 0) + 1)
}

/** Beyond it a sum can't be written in words. */
const LARGEST_TOTAL = 999_999_999

type Head = 'doc_type' | 'doc_date' | 'buyer_name' | 'buyer_edrpou' | 'buyer_address' | 'vat_percent' | 'note'
interface WrittenDocument extends Pick<ProductionDocumentRecord, Head> {
  shop_id: number | null
  number: string | null
  items: readonly Line[]
}
/** The seller's requisites are copied as they are now; those of a ФОП that has been deleted stay as they were. */
export function saveDocument(store: Store, { shop_id, ...written }: WrittenDocument, old?: DocumentFacts) {
  if (written.items.length === 0) refuse(400, 'Додай хоч одну позицію')
  const number = written.number ?? old?.number ?? nextNumber(store, written.doc_type, shop_id, written.doc_date)
  const isTaken = (other: DocumentFacts) =>
    other.id !== old?.id && isOfYear(other, written.doc_date) && normKey(other.number) === normKey(number)
  if (seriesOf(store, written.doc_type, shop_id).some(isTaken))
    refuse(409, `Документ цього виду з номером ${number} вже є`)
  const shop = shopOf(store, shop_id)
  const former = old?.seller?.shop_id === shop_id ? old.seller : null
  const { items, subtotal } = summedLines(written.items)
  const vat = rounded((subtotal * written.vat_percent) / 100)
  const total = rounded(subtotal + vat)
  if (total > LARGEST_TOTAL) refuse(400, 'Завелика сума документа')
  const seller = (!shop && former) || sellerOf(shop)
  const document: DocumentFacts = {
    ...written,
    id: old?.id ?? store.salesDocument.nextId(),
    number,
    seller,
    items,
    subtotal,
    vat,
    discount: 0,
    total,
    vat_note: written.vat_percent > 0 ? null : vatNote(seller, total),
    total_words: amountInWords(total),
  }
  // Вчасно has what was sent. What is corrected, or was rejected, can be sent anew.
  const { vchasno, ...before } = old ?? {}
  const isSent = vchasno && !vchasno.is_refused && isSameValue(before, document)
  return store.salesDocument.put(isSent ? { ...document, vchasno } : document)
}
