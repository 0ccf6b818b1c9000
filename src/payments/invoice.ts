import { toHundredths } from '@/core/format'
import type { OrderLineRecord } from '@/orders/order'
import { dueOf, paidBefore } from '@/waybills/cashOnDelivery'

export const INVOICE_STATUSES = {
  created: { label: 'Створено', tone: 'neutral' },
  pending: { label: 'Очікує', tone: 'warning' },
  paid: { label: 'Оплачено', tone: 'positive' },
  expired: { label: 'Прострочено', tone: 'negative' },
  canceled: { label: 'Скасовано', tone: 'neutral' },
} as const
export type InvoiceStatus = keyof typeof INVOICE_STATUSES

export interface InvoiceRecord {
  id: number
  number: string
  description: string | null
  amount: number
  /** What its order still needs, where a part has come. */
  rest?: number
  status: InvoiceStatus | (string & {})
  /** The page on which the buyer pays. */
  payment_url: string | null
  /** "b2b": to a legal person, paid by transfer. Any other: by card. */
  payment_provider: string | null
  customer_name: string | null
  customer_phone: string | null
  order_id: string | number | null
  order_marketplace: string | null
  expires_at: string | null
  paid_at: string | null
  /** Only the seller's word says that it is paid, and he can take that back. */
  is_marked?: boolean
  created_at: string | null
}
export interface InvoiceList {
  items: InvoiceRecord[]
  summary: { unpaid_uah: number; paid_30d_uah: number }
}

export interface NewCardInvoice {
  shop_id: number
  amount: number
  description: string | null
  customer_name: string | null
  customer_phone: string | null
  validity_hours: number
}

export const statusOf = ({ status }: Pick<InvoiceRecord, 'status'>): InvoiceStatus =>
  Object.hasOwn(INVOICE_STATUSES, status) ? (status as InvoiceStatus) : 'created'
/** Nothing more will happen to it. An expired one may still be found paid. */
export const isSettled = ({ status }: Pick<InvoiceRecord, 'status'>) => status === 'paid' || status === 'canceled'
export const isB2b = ({ payment_provider }: Pick<InvoiceRecord, 'payment_provider'>) => payment_provider === 'b2b'

// To a legal person ------------------------------------------------------------------------------------------------------

export interface B2bPayer {
  name: string
  edrpou: string
  address: string
  iban: string
}
export interface SavedPayer extends B2bPayer {
  id: number
}
export interface B2bItem {
  name: string
  qty: number
  price: number
}
export interface B2bSeller {
  name: string
  edrpou: string | null
  vat_payer: boolean
}

/** What the form of an invoice begins with. */
export interface B2bInvoiceDraft {
  payer?: Partial<B2bPayer>
  payers?: SavedPayer[]
  discount?: number
  due_date?: string | null
  // Of an order
  items?: Partial<B2bItem>[]
  seller?: B2bSeller
  seller_error?: string | null
  date?: string
  // Without one
  sellers?: (B2bSeller & { shop_id: number; error: string | null })[]
}
export interface B2bInvoiceContent {
  payer: B2bPayer
  due_date: string | null
  discount: number
  items: B2bItem[]
}
export interface B2bProduct {
  name: string
  sku: string | null
  price: number | null
  image: string | null
}

/** What the state registry says of a code. */
export type EdrLookupResult =
  | { found: false; reason?: string; message?: string }
  | { found: true; name: string; name_short?: string; address: string; director?: string; closed: boolean }

export const itemSum = ({ qty, price }: Pick<B2bItem, 'qty' | 'price'>): number => toHundredths(qty * price)

export function b2bTotals({ items, discount }: Pick<B2bInvoiceContent, 'items' | 'discount'>) {
  const subtotal = toHundredths(items.reduce((sum, item) => sum + itemSum(item), 0))
  const total = Math.max(0, toHundredths(subtotal - discount))
  // Prices hold their 20 % of VAT already.
  return { subtotal, total, vat: toHundredths(total / 6) }
}

/** Its rows have all of the order's own goods, whatever discount was typed there, or a row for their delivery. */
export function isForGoods(
  { items }: Pick<B2bInvoiceContent, 'items'>,
  lines: readonly Pick<OrderLineRecord, 'price' | 'quantity'>[],
): boolean {
  const goods = lines.map(({ price, quantity }) => ({ name: '', qty: quantity, price }))
  const [asked, sold] = [items, goods].map((rows) => b2bTotals({ items: rows, discount: 0 }).subtotal)
  const hasAll = goods.every(({ qty, price }) => items.some((row) => row.qty === qty && row.price === price))
  return asked === sold || (hasAll && Number(asked) > Number(sold))
}

/** Its rows beside the order's own goods, such as their delivery; none where it names those in other words. */
export function addedRows(
  { items }: Pick<B2bInvoiceContent, 'items'>,
  lines: readonly Pick<OrderLineRecord, 'price' | 'quantity'>[],
): B2bItem[] {
  const added = [...items]
  for (const { price, quantity } of lines) {
    const place = added.findIndex((row) => row.qty === quantity && row.price === price)
    if (place < 0) return []
    added.splice(place, 1)
  }
  return added
}

/** A part has come, and it asks for what is missing. Its discount may be just that part. */
export const isForRest = ({ amount }: Pick<InvoiceRecord, 'amount'>, order: Parameters<typeof dueOf>[0]): boolean =>
  paidBefore(order) > 0 && amount === dueOf(order)

/** What has come in advance for the goods that it asks for. */
export function paidAhead(
  content: B2bInvoiceContent,
  order: Parameters<typeof dueOf>[0],
  lines: Parameters<typeof isForGoods>[1],
): number {
  const isOpen = order.payment_status !== 'paid' && isForGoods(content, lines)
  return isOpen && !isForRest({ amount: b2bTotals(content).total }, order) ? paidBefore(order) : 0
}

export const invoicePurpose = (number: string | number) => `Оплата згідно з рахунком №${number}`
export const invoiceFileName = (number: string | number) => `rakhunok-${number}.pdf`
