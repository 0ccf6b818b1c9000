import type { ReceiptFormRequest } from '@/core/events'
import { formatUah, parseAmount } from '@/core/format'
import { formatDay } from '@/core/time'
import {
  type FiscalReceiptRecord,
  fulfillingShop,
  isAwaitingReceipt,
  isReceiptedByProm,
  isReceiptOutdated,
  type OrderDetail,
  type OrderRecord,
  orderFacts,
  type Register,
} from '@/orders/order'
import { owes, unpaidText } from '@/orders/owes'

export const exactSum = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })

export type ReceiptMode = ReceiptFormRequest['mode']
export interface ReceiptAnswer extends Pick<FiscalReceiptRecord, 'tax_url' | 'fiscal_code' | 'return_fiscal_code'> {
  receipt_id?: string | number | null
  dps_url?: string | null
  amount?: number | null
  rozetka_attached?: boolean | null
  rozetka_error?: string | null
}

/** Where an order stands with its receipts. */
export interface Receipts {
  /** The receipt of the sale that counts now. */
  sale: Pick<FiscalReceiptRecord, 'fiscal_code' | 'tax_url' | 'amount'> | null
  returned: { fiscal_code?: string | null } | null
  prepay: FiscalReceiptRecord | null
  isExternal: boolean
}

export function receiptsOf({ fiscal, fiscal_prepay }: Pick<OrderDetail, 'fiscal' | 'fiscal_prepay'>): Receipts {
  const { fiscal_code, tax_url, amount } = fiscal ?? {}
  const sale = fiscal_code ? { fiscal_code, tax_url, amount } : null
  return {
    sale,
    returned: !sale && fiscal?.returned ? { fiscal_code: fiscal.return_fiscal_code } : null,
    prepay: fiscal_prepay?.receipt_id ? fiscal_prepay : null,
    isExternal: !sale && Boolean(fiscal?.external),
  }
}
/** Why the receipt of the sale is to be issued anew. */
export function outdatedText({ sale }: Receipts, order: OrderRecord & Partial<OrderDetail>): string | null {
  const { amount_total } = order
  if (orderFacts(order).isUnsold || !isReceiptOutdated({ fiscal: sale, amount_total })) return null
  return `У чеку ${exactSum(sale?.amount ?? 0)}, а замовлення коштує ${exactSum(amount_total)}.`
}
/** The sale has, or had, its receipt: another one is issued only by somebody who sees this and asks for it. */
export const isReceipted = ({ sale, returned, isExternal }: Receipts): boolean =>
  Boolean(sale || returned || isExternal)
export const isPrepayOpen = ({ prepay }: Receipts): boolean => Boolean(prepay && !prepay.closed)
/** The rest of it, where a prepayment has a receipt already. */
export const amountToReceipt = ({ prepay }: Receipts, { amount_total }: Pick<OrderRecord, 'amount_total'>): number =>
  (amount_total ?? 0) - ((!prepay?.closed && prepay?.amount) || 0)

/** What speaks against a receipt of the sale. `shop` is the order's own one. */
export function receiptDoubt(
  order: OrderRecord & Partial<OrderDetail>,
  shop: Parameters<typeof isReceiptedByProm>[1],
  mode: 'issue' | 'prepay' = 'issue',
): string | null {
  const { isCanceled, isRefused, isReturned } = orderFacts(order)
  if (isCanceled) return 'Замовлення скасовано.'
  if (isRefused) return 'Покупець не забрав посилку.'
  if (isReturned) return 'Покупець повернув товар.'
  if (isReceiptedByProm(order, shop)) return 'Чек за цю оплату пробиває Prom.'
  if (mode !== 'issue') return null
  const { isLate, doubt } = owes(order)
  return isLate ? `${unpaidText(order)}.` : doubt
}

/** Of the orders that wait for a receipt, a sale that needs no look: the buyer keeps the goods and owes nothing. */
export function isReceiptDue(order: OrderRecord, shops: readonly (Register & { id: number })[]): boolean {
  const hasRegister = fulfillingShop(order, shops)?.has_fiscal
  const seller = shops.find(({ id }) => id === order.shop_id)
  return isAwaitingReceipt(order) && !owes(order).isDue && Boolean(hasRegister) && !isReceiptedByProm(order, seller)
}

/** Beside their number, whoever decides about many of them reads this: a sale of long ago may have a receipt from elsewhere. */
export function sumAndOldest(orders: readonly Pick<OrderRecord, 'amount_total' | 'date_created'>[]): string {
  const sum = orders.reduce((total, { amount_total }) => total + amount_total, 0)
  const [oldest] = orders.map(({ date_created }) => date_created).sort()
  return `Разом ${formatUah(sum)}, найдавніше замовлення — від ${formatDay(oldest)}.`
}

/** What the server's answer makes of them; `keepsPrepaid`: what was prepaid stays where the sale's receipt is returned. */
export function afterReceipt(now: Receipts, mode: ReceiptMode, answer: ReceiptAnswer, keepsPrepaid = false): Receipts {
  if (mode === 'prepay') {
    const { receipt_id, fiscal_code, tax_url, amount } = answer
    return { ...now, prepay: { receipt_id, fiscal_code, tax_url, amount } }
  }
  if (mode === 'return') {
    // Without a sale only a prepayment is given back: the goods may be sold yet.
    const returned = now.sale ? { fiscal_code: answer.return_fiscal_code } : now.returned
    const prepay = now.sale && keepsPrepaid ? now.prepay && { ...now.prepay, closed: false } : null
    return { ...now, sale: null, returned, prepay }
  }
  const { fiscal_code } = answer
  const tax_url = answer.tax_url || answer.dps_url
  const prepay = now.prepay && { ...now.prepay, closed: true }
  return { sale: { fiscal_code, tax_url }, returned: null, prepay, isExternal: false }
}

const keyOf = ({ sale, returned, prepay, isExternal }: Receipts) =>
  JSON.stringify([sale?.fiscal_code, returned && true, prepay?.receipt_id, Boolean(prepay?.closed), isExternal])
export const isSameState = (a: Receipts, b: Receipts): boolean => keyOf(a) === keyOf(b)

/** Whether the order, read again after a lost answer, has what was asked for. */
export function isReceiptThere(mode: ReceiptMode, before: Receipts, after: Receipts): boolean {
  if (mode === 'prepay') return Boolean(after.prepay)
  if (mode === 'return') return !(before.sale ? after.sale : after.prepay)
  return Boolean(after.sale) && after.sale?.fiscal_code !== before.sale?.fiscal_code
}

export interface ReceiptBody {
  pay_type?: number
  /** The counter only says whether it was cash. */
  cashless?: boolean
  amount?: number
}
/** What is sent; null: the prepaid sum is missing. `form` is a code as text, empty for the automatic choice. */
export function receiptBody(mode: ReceiptMode, form: string, typedAmount: string): ReceiptBody | null {
  const body: ReceiptBody = form === '' ? {} : { pay_type: Number(form) }
  if (mode !== 'prepay') return body
  const amount = parseAmount(typedAmount)
  return amount && amount > 0 ? { ...body, amount } : null
}
