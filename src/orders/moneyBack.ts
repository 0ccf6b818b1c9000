import { formatUah, toHundredths } from '@/core/format'
import { moneyOf, paidBefore } from '@/waybills/cashOnDelivery'
import { areGoodsWithBuyer, isReceiptToReturn, type OrderEconomicsRecord, type OrderRecord, orderFacts } from './order'

type Paid = Parameters<typeof orderFacts>[0] & Pick<OrderRecord, 'amount_total' | 'return_state' | 'stock_deducted'>

const KEPT_BACK = 'комісію майданчик повертає. Мінус лише те, що не повертається.'
/** What it means for the money that nothing was sold after all. */
export function unsoldText(outcome: NonNullable<OrderEconomicsRecord['outcome']>, isReturned: boolean): string {
  if (outcome === 'canceled') return `${isReturned ? 'Повернено' : 'Скасовано'}: товар не продано, комісії немає.`
  return isReturned ? `Покупець повернув товар: ${KEPT_BACK}` : `Відмова: товар повернувся, ${KEPT_BACK}`
}

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })

/** What the buyer has paid to the seller, credited or not. What a marketplace has taken, it gives back itself. */
function paidToSeller(order: Paid): number {
  const isTakenElsewhere = order.payment_status === 'paid' && order.payment_reconciled === false
  return toHundredths((isTakenElsewhere ? 0 : moneyOf(order).came) + (order.uncredited ?? 0))
}
/** The seller may have given back already what was too much. */
function paidText(order: Paid, sum: number): string {
  const { tooMuch } = moneyOf(order)
  return `Покупець сплатив ${shown(sum)}${tooMuch ? `, з них ${shown(tooMuch)} зайві` : ''}`
}

/** The buyer has the goods, and hasn't sent them back since. */
export const isKeptByBuyer = (order: Paid): boolean => areGoodsWithBuyer(order) && order.stock_deducted

/** Of what isn't sold after all. What was prepaid for a refused parcel, sellers may keep for its way. */
export function moneyBackText(order: Paid): string | null {
  const { isCanceled, isRefused, isReturned } = orderFacts(order)
  const isPaid = order.payment_status === 'paid'
  const sum = paidToSeller(order)
  if (sum === 0 || isKeptByBuyer(order) || !(isCanceled || isReturned || (isRefused && isPaid))) return null
  // «Оплачено» can be taken off while the sale has its receipt, a part that was paid can't.
  const hasReceipt = (isCanceled || !isPaid) && isReceiptToReturn(order)
  const button = isPaid ? 'зніміть позначку «Оплачено»' : order.is_prepaid_removable && 'натисніть «Гроші повернуто»'
  const done = hasReceipt ? 'зробіть «Чек повернення»' : button
  // Whoever exchanges the goods has paid for the new order with it.
  const ways = isCanceled
    ? ' або зарахуйте їх у нове замовлення'
    : ', зарахуйте їх у нове замовлення або надішліть товар знову'
  return `${paidText(order, sum)}. Поверніть йому гроші${ways}.${done ? ` Коли повернете чи зарахуєте, ${done}.` : ''}`
}

/** Whoever deletes an order deletes what it tells of its money as well. */
export function moneyOfDeleted(order: Paid): string | null {
  const sum = isKeptByBuyer(order) ? 0 : paidToSeller(order)
  return sum > 0 ? `${paidText(order, sum)} — поверніть йому гроші.` : null
}

const GIVEN_BACK = { label: 'Гроші повернуто' }
/**
 * How a part that was paid, or what is too much, is taken off; null where there is none, or where a receipt tells of it.
 * What a carrier has collected has come beyond doubt, and only goes back with the goods. Older orders count it as prepaid
 * until all is paid.
 */
export function prepaidMistake(order: Paid): { what: string; sum: number; label: string; question: string } | null {
  const { prepaid = 0, fiscal, fiscal_prepay, payment_status, amount_total } = order
  const { isUnsold } = orderFacts(order)
  const isTaken = areGoodsWithBuyer(order) && !isUnsold
  // What nobody has credited goes back as well.
  const sum = isUnsold ? toHundredths(paidBefore(order) + (order.uncredited ?? 0)) : prepaid
  const { tooMuch } = moneyOf(order)
  if (order.is_prepaid_removable && tooMuch > 0 && !isUnsold)
    return { what: 'Переплата', sum: tooMuch, ...GIVEN_BACK, question: `Ви повернули покупцю ${shown(tooMuch)}?` }
  if (!order.is_prepaid_removable || sum <= 0 || fiscal?.fiscal_code || fiscal_prepay?.receipt_id) return null
  if ((payment_status === 'paid') !== isTaken) return null
  if (isUnsold) return { what: 'Сплачено', sum, ...GIVEN_BACK, question: `Ви повернули покупцю ${shown(sum)}?` }
  const { prepaid_by_bank: banked = 0 } = order
  const told = toHundredths(prepaid - banked)
  if (told <= 0) {
    const question = `${shown(banked)} надійшли на рахунок. Відвʼязати їх від цього замовлення?`
    return { what: 'Передоплата', sum, label: 'Відвʼязати', question }
  }
  return {
    what: 'Передоплата',
    sum,
    label: 'Передоплати не було',
    question: isTaken
      ? `Передоплата ${shown(told)} так і не надійшла? Замовлення рахуватиме лише решту, яку покупець сплатив.`
      : `Передоплата ${shown(told)} так і не надійшла? Покупець буде винен ${banked ? '' : 'усю суму: '}${shown(amount_total - banked)}.`,
  }
}
