import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { mayKeepPrepaid } from '@/orders/order'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { refuse } from '../core/refusal'
import { randomDigits } from '../core/secrets'
import type { OrderFacts } from '../orders/orderFacts'
import { unheardText } from '../shops/cabinets'
import { isTaxOfficeOut } from '../shops/endedKeys'
import { shippingShop } from '../shops/shopFacts'
import { unmarkPaid } from './incomingMoney'
import { issueReceipt } from './receiptFacts'

// What the register of an order's ФОП does. Each function refuses before anything is written.

/** A code of FISCAL_PAYMENT_FORMS; none: by the order's payment method. */
type PaymentForm = number | undefined

const newNumber = () => randomDigits(10)

function needRegister(store: Store, order: OrderFacts) {
  const shop = shippingShop(store, order)
  if (!shop?.fiscal_provider) refuse(409, 'Касу цього ФОПа не підключено: Налаштування → ФОПи → Фіскальні чеки (ПРРО)')
  if (isTaxOfficeOut(store, shop)) refuse(409, 'Податкова не зареєструвала чек: сервер ДПС не відповідає')
}

function needSale({ status, amount_total }: OrderFacts) {
  if (isCanceledStatus(status)) refuse(409, 'Замовлення скасовано: чек продажу не видається')
  if (amount_total <= 0) refuse(422, 'Сума замовлення — 0 грн, чек не видається')
}

/** No register takes the same sale twice. */
function needUnsold(store: Store, order: OrderFacts) {
  needRegister(store, order)
  if (order.fiscal?.fiscal_code) refuse(409, `Чек уже видано: № ${order.fiscal.fiscal_code}`)
  if (order.has_fiscal_external || order.fiscal?.external) refuse(409, 'Чек цього замовлення вже видано поза Kordyx')
  needSale(order)
}

/** An order may have become cheaper since: no register takes a receipt for less than nothing. */
function needPrepaidWithin({ fiscal_prepay, amount_total }: OrderFacts) {
  const prepaid = fiscal_prepay?.receipt_id ? (fiscal_prepay.amount ?? 0) : 0
  if (prepaid > amount_total)
    refuse(409, `Чек передоплати на ${prepaid} грн більший за суму замовлення (${amount_total} грн): залишку немає`)
}

/** What a prepayment has taken already, the receipt of the sale leaves out. */
function sell(store: Store, order: OrderFacts, form: PaymentForm, at: string): OrderFacts {
  const { receipt_id, amount } = order.fiscal_prepay ?? {}
  const sale = receipt_id
    ? { kind: 'rest' as const, paid: rounded(order.amount_total - (amount ?? 0)) }
    : { kind: 'sale' as const }
  return issueReceipt(store, order, { ...sale, number: newNumber(), form }, at)
}

export function issueSaleReceipt(store: Store, order: OrderFacts, form: PaymentForm, at: string): OrderFacts {
  needUnsold(store, order)
  needPrepaidWithin(order)
  return sell(store, order, form, at)
}

function takeSaleBack(store: Store, order: OrderFacts, at: string): OrderFacts {
  needRegister(store, order)
  if (!order.fiscal?.fiscal_code) refuse(409, 'Чека продажу ще немає')
  return issueReceipt(store, order, { kind: 'return', number: newNumber() }, at)
}

/**
 * The buyer has his money back: what he had paid in advance has a receipt of its own, which may be the only one. Beside a
 * sale's it stays while the seller may keep that part. Gives the number of the new receipt; of two, that for the sale.
 */
export function issueReturnReceipt(store: Store, order: OrderFacts, at: string): string {
  needRegister(store, order)
  const sale = order.fiscal?.fiscal_code
  const isPrepaidKept = sale && mayKeepPrepaid({ ...order, delivery_status: order.parcel })
  const valid = [sale, isPrepaidKept ? null : order.fiscal_prepay?.fiscal_code].filter((code) => code != null)
  if (valid.length === 0) refuse(409, 'Чека продажу ще немає')
  const numbers = valid.map(newNumber)
  const returned = numbers.reduce((now, number, place) => {
    return issueReceipt(store, now, { kind: 'return', number, returned: valid[place] }, at)
  }, order)
  // What a marketplace has taken, it gives back itself.
  const isPaidHere = returned.payment_status !== 'paid' || returned.payment_reconciled
  if (isCanceledStatus(returned.status) && isPaidHere) unmarkPaid(store, returned, at)
  return numbers[0] ?? ''
}

export function reissueSaleReceipt(store: Store, order: OrderFacts, form: PaymentForm, at: string): OrderFacts {
  needSale(order)
  needPrepaidWithin(order)
  return sell(store, takeSaleBack(store, order, at), form, at)
}

export function issuePrepaymentReceipt(
  store: Store,
  order: OrderFacts,
  { paid, form }: { paid: number; form: PaymentForm },
  at: string,
): OrderFacts {
  needUnsold(store, order)
  if (order.fiscal_prepay?.receipt_id) refuse(409, 'Чек передоплати вже видано')
  if (paid <= 0) refuse(422, 'Вкажіть суму передоплати')
  if (paid >= order.amount_total) refuse(422, 'Передоплата має бути меншою за суму замовлення')
  return issueReceipt(store, order, { kind: 'prepay', number: newNumber(), form, paid }, at)
}

/** Why Rozetka keeps no receipt of this order: it takes those of young ones alone. */
export function refusalOfReceipt(store: Store, order: OrderFacts, now: Date) {
  const { marketplace, date_created } = order
  if (marketplace !== 'rozetka') return null
  const isOld = date_created <= timeBefore(now, 14)
  const text = isOld ? 'замовлення старше 14 днів, Розетка не приймає до нього файлів' : null
  return unheardText(store, order) ?? text
}
