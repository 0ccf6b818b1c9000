// The records of drop-shipping, as the seller's panel, the dropper's page and the service all know them.
import type { Question } from '@/core/askFirst'
import { formatUah, toHundredths } from '@/core/format'

/** Who makes the waybill, and so who gets the buyer's money. */
export type ShipMode = 'dropper' | 'seller'

/** Where the dropper pays; IBAN and card are as the seller typed them. */
export interface DropperPayee {
  pay_iban: string
  pay_card: string
  pay_recipient: string
  pay_code: string
}

/** They count only where the seller ships. */
export interface SellerTerms {
  /** Null: the first ФОП with Nova Poshta. */
  ship_shop_id: number | null
  /** The deposit for each order. */
  seller_prepay: number | null
  hold_days: number
  debt_limit: number
  /** Null: twice the price of the delivery. */
  refusal_fee: number | null
  cod_fee_pct: number
}

export interface DropperLinkRecord extends DropperPayee, SellerTerms {
  id: number
  name: string
  token: string
  url: string
  is_active: boolean
  orders_count: number
  sku_list: string[]
  /** By the SKU's `normKey`. */
  prices: Record<string, number | null>
  prepay_required: boolean
  ship_mode: ShipMode
}

export interface DropperOrderRecord {
  id: number
  status: 'awaiting_payment' | 'ttn_created' | 'error' | 'processing'
  ttn_number: string | null
  error_text: string
  item_name: string
  item_image_url: string | null
  qty: number
  recipient_name: string
  cod_amount: number
  ship_mode: ShipMode
  /** What the dropper earns where the seller ships. */
  margin: number | null
  prepay_amount: number | null
  /** What the dropper owes for the goods where he ships. */
  amount_due: number | null
  /** What he has to transfer before the waybill is made. */
  pay_amount: number | null
  np_status_text: string
  delivery_state: 'created' | 'in_transit' | 'delivered' | 'refused' | null
  supplier_fault: boolean
  paid_reported_at: string | null
  owner_confirmed: boolean
  /** Its goods are out of the seller's stock. */
  is_written_off?: boolean
  /** The seller has taken in what the dropper had sent and the buyer refused. Where it is absent, the server knows no such step. */
  is_taken_back?: boolean
}

export interface DropperBalanceRow {
  link_id: number
  name: string
  ship_mode: ShipMode
  is_active: boolean
  blocked: boolean
  requested: number
  pending: number
  /** Above 0 the seller owes the dropper. */
  balance: number
  we_owe: number
  dropper_owes: number
  buyout_pct: number | null
  delivered: number
  refused: number
  in_transit: number
  turnover: number
}

export interface DropperLedgerEntry {
  id: number
  created_at: string
  label: string
  amount: number
  pending: boolean
  available_at: string
  note: string
  void: boolean
}
export interface DropperPayoutRecord {
  id: number
  status: 'requested' | 'paid' | 'rejected'
  amount: number
  card: string
}
export interface DropperLedger {
  entries: DropperLedgerEntry[]
  payouts: DropperPayoutRecord[]
}
export interface DropperBalanceRecord extends DropperLedger {
  enabled: boolean
  hold_days: number
  balance: { balance: number; pending: number }
}

export interface DropCatalogItem {
  sku: string
  name: string
  image_url: string
  qty: number
  price: number | null
}
/** Of the payee only what the seller has filled in. */
export interface DropPageData extends Partial<Record<keyof DropperPayee, string | null>> {
  np_configured: boolean
  ship_mode: ShipMode
  seller_prepay: number
  prepay_required: boolean
  tg_url: string | null
  tg_connected: boolean
  items: DropCatalogItem[]
}

export interface DropOrderLine {
  sku: string
  qty: number
}
export interface DropRecipient {
  recipient_name: string
  recipient_phone: string
  city_ref: string
  warehouse_ref: string
  cod_amount: number
  manual_ttn: string
}
export type DropOrderRequest = DropRecipient & (DropOrderLine | { items: DropOrderLine[] })

export const DROPSHIP_DEFAULTS = {
  ship_mode: 'dropper',
  ship_shop_id: null,
  seller_prepay: null,
  hold_days: 7,
  debt_limit: 300,
  refusal_fee: null,
  cod_fee_pct: 0,
} as const satisfies SellerTerms & { ship_mode: ShipMode }

/** What a refusal without words is called. */
export const PLAIN_FAILURE = 'Помилка'

type OrderState = Pick<DropperOrderRecord, 'status' | 'owner_confirmed' | 'ttn_number'>

/** Which press of the seller an order waits for. */
export function awaitedPress({ status, owner_confirmed, ttn_number }: OrderState) {
  if (owner_confirmed) return status === 'error' && !ttn_number ? 'retry' : null
  if (status === 'awaiting_payment') return 'money_and_waybill'
  return status === 'ttn_created' ? 'money' : null
}

export const mayDropperDelete = ({ ship_mode, ttn_number }: Pick<DropperOrderRecord, 'ship_mode' | 'ttn_number'>) =>
  !(ship_mode === 'seller' && ttn_number)

export const deliveryTone = ({ delivery_state }: DropperOrderRecord) =>
  delivery_state === 'refused' ? 'negative' : delivery_state === 'delivered' ? 'positive' : undefined

export const isRequested = ({ status }: Pick<DropperPayoutRecord, 'status'>) => status === 'requested'
/** What waits to be paid out. */
export const requestedSum = (payouts: readonly Pick<DropperPayoutRecord, 'status' | 'amount'>[]) =>
  payouts.filter(isRequested).reduce((sum, { amount }) => sum + amount, 0)

/** What may be paid out beside the open requests: each of them is paid by itself. */
export const payableSum = ({ balance, requested }: Pick<DropperBalanceRow, 'balance' | 'requested'>) =>
  Math.max(0, toHundredths(balance - requested))

/** A price in the dropper's feed. */
export const feedPrice = (price: number, markup: number, plus: number) =>
  toHundredths((price * (100 + markup)) / 100 + plus)

type Travelling = Pick<DropperOrderRecord, 'ship_mode' | 'delivery_state' | 'is_taken_back'>
/** What buyers have stays with them, and what the dropper has sent comes back to him. */
export const areGoodsAway = ({ ship_mode, delivery_state, is_taken_back }: Travelling) =>
  delivery_state === 'delivered' ||
  (ship_mode === 'dropper' &&
    (delivery_state === 'in_transit' || (delivery_state === 'refused' && is_taken_back === false)))

type Payment = Pick<DropperOrderRecord, 'paid_reported_at' | 'owner_confirmed' | 'pay_amount' | 'amount_due'>
/** What the dropper has paid, by his own word or the seller's. Once his parcel has left, the money is for the goods. */
export function paidByDropper(order: Travelling & Payment): number {
  const { paid_reported_at, owner_confirmed, pay_amount, amount_due } = order
  const isPaid = Boolean(paid_reported_at) || owner_confirmed
  return isPaid && !areGoodsAway(order) ? (pay_amount ?? amount_due ?? 0) : 0
}
/** Only the seller knows whether it has come: then it belongs on the dropper's balance. */
export const reportedDeposit = (order: DropperOrderRecord): number =>
  order.ship_mode === 'seller' && !order.owner_confirmed ? paidByDropper(order) : 0

/** What is shipped for money that has not come can't be called back. */
export function moneyQuestion(order: DropperOrderRecord): Question | null {
  const press = awaitedPress(order)
  if (press !== 'money_and_waybill' && press !== 'money') return null
  const sum = order.pay_amount ?? order.amount_due
  return {
    title: sum
      ? `${formatUah(sum, { unit: 'грн', digits: 'exact' })} від дропера вже на рахунку?`
      : 'Гроші від дропера вже на рахунку?',
    text: `№${order.id}, ${order.recipient_name}: товар буде списано зі складу${press === 'money' ? '.' : ', і одразу створиться ТТН.'}`,
    verb: 'Так, гроші прийшли',
  }
}

/** `mayCredit`: who deletes the order may put its deposit on the balance, and is asked about that by itself. */
export function deleteQuestion(order: DropperOrderRecord, mayCredit: boolean): string {
  const { id, recipient_name, ship_mode, owner_confirmed } = order
  const isUnsettled = order.is_written_off === false
  const goods = !areGoodsAway(order)
    ? ' Якщо товар був списаний зі складу — повернеться назад.'
    : isUnsettled
      ? ' Товар поїхав: його буде списано зі складу.'
      : ''
  const paid = formatUah(paidByDropper(order), { unit: 'грн', digits: 'exact' })
  const money =
    paidByDropper(order) === 0 || (ship_mode === 'seller' && (owner_confirmed || mayCredit))
      ? ''
      : owner_confirmed
        ? `\nДропер заплатив ${paid}: поверніть їх.`
        : `\nДропер повідомив, що заплатив ${paid}. Якщо гроші прийшли, поверніть їх.`
  return `Видалити це замовлення?${goods}${money}\n№${id} · ${recipient_name}`
}
export const depositQuestion = (order: DropperOrderRecord) =>
  `Дропер повідомив, що заплатив заставу ${formatUah(paidByDropper(order), { unit: 'грн', digits: 'exact' })}. Гроші прийшли?\n«OK» — зарахувати їх на баланс дропера, «Скасувати» — грошей не було.`
