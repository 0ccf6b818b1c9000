import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'

export interface SupplierFacts {
  id: number
  name: string
  /** What was owed on the day of the move from another program; below 0, prepaid. */
  opening?: { debt: number; date: string }
}
export interface ReceiptLineFacts {
  sku: string
  name: string
  qty: number
  price: number
  /** The line's share of the receipt's delivery. */
  delivery: number
  batch: number
  /** Pieces that went back to the supplier: they aren't owed for. */
  returned?: number
}
export interface SupplierReceiptFacts {
  id: number
  supplier_id: number
  doc_no: string | null
  doc_date: string
  status: 'posted' | 'canceled'
  delivery_cost: number
  lines: ReceiptLineFacts[]
}
interface SupplierPaymentFacts {
  id: number
  supplier_id: number
  amount: number
  paid_at: string
  note: string | null
}
declare module '../core/facts' {
  interface Facts {
    supplier: SupplierFacts
    supplierReceipt: SupplierReceiptFacts
    supplierPayment: SupplierPaymentFacts
  }
}

/** Without the line's share of the delivery. */
export const lineSum = ({ qty, returned = 0, price }: ReceiptLineFacts) => (qty - returned) * price
export const goodsSum = ({ lines }: SupplierReceiptFacts) => sumOf(lines, lineSum)
export const receiptSum = (receipt: SupplierReceiptFacts) => rounded(goodsSum(receipt) + receipt.delivery_cost)

/** What a supplier has brought and was paid in the stock's accounting. Debts are never stored: they follow from these. */
export function goodsAccountOf(store: Store, { id, opening }: SupplierFacts) {
  const receipts = store.supplierReceipt.where('supplier_id', id).filter(({ status }) => status === 'posted')
  const payments = store.supplierPayment.where('supplier_id', id)
  const before = opening?.debt ?? 0
  return {
    receipts,
    payments,
    billed: rounded(Math.max(0, before) + sumOf(receipts, receiptSum)),
    paid: rounded(Math.max(0, -before) + sumOf(payments, ({ amount }) => amount)),
  }
}
