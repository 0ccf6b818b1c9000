import { entryOf } from '@/core/collections'
import type { SourceKey } from '@/core/vocab/channels'
import { FISCAL_PAYMENT_FORMS } from '@/core/vocab/paymentForms'
import { POS_PAYMENT_LABELS, paymentKind } from '@/core/vocab/payments'
import { fulfillingShopId } from '@/orders/order'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { groupBy } from '../finance/sums'
import { announce, editOrder, type OrderFacts } from '../orders/orderFacts'
import type { MoneyFacts } from '../orders/orderMoney'
import { isFetched } from '../orders/orderState'
import { type Issuer, issuerOf } from '../shops/shopFacts'

/** `rest` completes a prepayment. */
export type ReceiptKind = 'sale' | 'prepay' | 'rest' | 'return'

/** A receipt as the tax service keeps it: nothing of it ever changes. */
export interface ReceiptFacts {
  /** Its fiscal number. */
  id: string
  kind: ReceiptKind
  order: number
  shop: number
  /** The ФОП as it was. */
  issuer?: Issuer
  issued_at: string
  /** Code of FISCAL_PAYMENT_FORMS. */
  form: number
  lines: { name: string; price: number; quantity: number }[]
  total: number
  /** What this receipt takes or gives back; less than the total where another one has the rest. */
  paid: number
}
declare module '../core/facts' {
  interface Facts {
    receipt: ReceiptFacts
  }
}
declare module '../core/events' {
  interface Events {
    'receipt.issued': { order: OrderFacts; receipt: ReceiptFacts }
  }
}

/** What a payment online is where the buyer has ordered. Own orders have none: their money comes by our link or a transfer. */
const CHANNEL_FORMS: Readonly<Record<SourceKey, number | null>> = {
  prom: 18,
  rozetka: 18,
  epicentr: 16,
  kasta: 16,
  woocommerce: 16,
  magento: 16,
  horoshop: 16,
  opencart: 16,
  manual: null,
  pos: null,
}
/** Services that a register knows by name. */
const SERVICE_FORMS: readonly (readonly [words: RegExp, form: number])[] = [
  [/liqpay/i, 17],
  [/portmone/i, 19],
  [/nova ?pay/i, 20],
]
function formOnline({ payment_option_name, marketplace }: OrderFacts): number | null {
  const form = entryOf(CHANNEL_FORMS, marketplace) ?? null
  return form === 16 ? (SERVICE_FORMS.find(([words]) => words.test(payment_option_name))?.[1] ?? form) : form
}
const ACQUIRER_FORMS = { monobank: 16, liqpay: 17, wayforpay: 16 }
const COUNTER_FORMS = { [POS_PAYMENT_LABELS.cash]: 0, [POS_PAYMENT_LABELS.card]: 2 }

/** How such money comes, as a register calls it; null where only somebody's word tells of it. */
function formBy(store: Store, { by, of }: MoneyFacts): number | null {
  if (by === 'card') return ACQUIRER_FORMS[store.invoice.get(Number(of))?.provider as keyof typeof ACQUIRER_FORMS]
  return by === 'bank' ? 1 : by === 'carrier' ? 4 : null
}
/** How most of it has come. */
function formSeen(store: Store, { money }: OrderFacts): number | null {
  const [most] = [...groupBy(money, ({ by }) => by).values()].sort(
    (one, other) => sumOf(other, ({ sum }) => sum) - sumOf(one, ({ sum }) => sum),
  )
  return most?.[0] ? formBy(store, most[0]) : null
}

/** How the buyer pays, as a register calls it. */
function formOf(store: Store, order: OrderFacts): number {
  const { payment_option_name } = order
  const atCounter = entryOf(COUNTER_FORMS, payment_option_name)
  if (atCounter !== undefined) return atCounter
  const kind = paymentKind(payment_option_name)
  // «Готівкою при отриманні» is collected by the carrier as well. What comes before the parcel, comes by transfer.
  if (kind === 'cod') {
    if (isFetched(order)) return formSeen(store, order) ?? 0
    return order.payment_status === 'paid' ? (formSeen(store, order) ?? 1) : 4
  }
  if (/(?<!без)(готівк|наличн)/i.test(payment_option_name)) return 0
  if (/термінал/i.test(payment_option_name)) return 2
  return formSeen(store, order) ?? (kind === 'online' ? formOnline(order) : null) ?? 1
}
/** What comes before the parcel leaves, no carrier has collected: most often it is a transfer. */
function prepaidForm(store: Store, order: OrderFacts, amount?: number): number {
  if (paymentKind(order.payment_option_name) !== 'cod') return formOf(store, order)
  const part = order.money.find(({ by, sum }) => by === 'card' && sum === amount)
  return (part && formBy(store, part)) ?? 1
}
export const formName = (form: number) => FISCAL_PAYMENT_FORMS.find(({ code }) => code === form)?.label ?? ''

interface NewReceipt {
  kind: ReceiptKind
  number: string
  /** None: by the order's payment method. */
  form?: number
  /** None: the whole sum. */
  paid?: number
  /** The number of the receipt that a return takes back; none: the sale's. */
  returned?: string | null
}

/** Registers a receipt, and says so in the order. One of a return takes back exactly what the other had taken. */
export function issueReceipt(
  store: Store,
  order: OrderFacts,
  { kind, number, returned = order.fiscal?.fiscal_code, ...asked }: NewReceipt,
  at: string,
): OrderFacts {
  const sold = kind === 'return' ? store.receipt.get(returned ?? '') : undefined
  const usual = kind === 'prepay' ? prepaidForm(store, order, asked.paid) : formOf(store, order)
  const { form = usual, paid = order.amount_total } = sold ?? asked
  const receipt = store.receipt.put({
    id: number,
    kind,
    order: order.id,
    shop: fulfillingShopId(order),
    // Who gives the money back is who has taken it.
    issuer: sold?.issuer ?? issuerOf(store, fulfillingShopId(order)),
    issued_at: at,
    form,
    lines: sold?.lines ?? order.lines.map(({ name, price, quantity }) => ({ name, price, quantity })),
    total: sold?.total ?? order.amount_total,
    paid,
  })
  const noted = editOrder(store, order, notesOf(order, receipt, sold), at)
  return announce(store, 'receipt.issued', { order: noted, receipt }, at)
}

/** What an order says of a new receipt; `sold` is the one that a return takes back. */
function notesOf(order: OrderFacts, { id: number, kind, paid, total }: ReceiptFacts, sold?: ReceiptFacts) {
  if (kind === 'return') {
    if (sold?.kind === 'prepay') return { fiscal_prepay: null }
    // The prepayment's own receipt still stands: the next sale is for the rest again.
    const reopened = sold?.kind === 'rest' ? { fiscal_prepay: { ...order.fiscal_prepay, closed: false } } : {}
    return { fiscal: { returned: true, return_fiscal_code: number }, ...reopened }
  }
  const record = { receipt_id: number, fiscal_code: number, tax_url: `/api/receipts/${number}` }
  if (kind === 'prepay') return { fiscal_prepay: { ...record, amount: paid, closed: false } }
  const closed = kind === 'rest' ? { fiscal_prepay: { ...order.fiscal_prepay, closed: true } } : {}
  return { fiscal: { ...record, amount: total }, ...closed }
}
