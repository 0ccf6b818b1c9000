import { keysOf } from '@/core/collections'
import { nextStatuses, orderPhase } from '@/core/vocab/orderPhases'
import { heldBackText } from './heldBackBuyer'
import { ASKS_TO_CANCEL, isSentBackByBuyer, type OrderDetail, type OrderRecord, orderFacts } from './order'
import { newParcel, unpaidText } from './owes'

type Sendable = Parameters<typeof orderFacts>[0] &
  Pick<OrderRecord, 'payment_status' | 'payment_option_name' | 'amount_total' | 'phone' | 'ttn' | 'delivery_address'> &
  Partial<Pick<OrderDetail, 'recipient_phone'>>

/** `impossible`: the carrier isn't even asked. All else only the seller can decide. */
type About =
  'impossible' | 'done' | 'on_its_way' | 'asks_to_cancel' | 'twin' | 'uncredited' | 'unpaid' | 'money_kept' | 'receiver'
export interface ParcelDoubt {
  about: About
  text: string
}

/** How a cancelled order's goods can be sent after all: their money counts with a sale alone. */
export const wayAfterCancelling = (order: Sendable): string =>
  nextStatuses(order).length > 0
    ? 'Щоб відправити товар, спершу змініть статус.'
    : 'Якщо покупець передумав, внесіть нове.'

const MOBILE = /(?<!\d)(?:\+?3?8[\s(-]*)?0[5679]\d(?:[\s()-]*\d){7}(?!\d)/g
export const lastDigits = (phone = '') => phone.replace(/\D/g, '').slice(-9)
/** A present's buyer writes in the address whose it is: a form with one name has no other place for it. */
export function receiversPhones({ delivery_address, phone }: Pick<Sendable, 'delivery_address' | 'phone'>): string[] {
  const named = (delivery_address ?? '').match(MOBILE) ?? []
  return named.map(lastDigits).filter((one) => one !== lastDigits(phone))
}

/**
 * What speaks against sending the order's goods now. Whoever makes a parcel, by hand, in bulk or by itself, goes by this
 * alone: a card shows it, `makeOneWaybill` asks about what nobody has read, an automation has an answer to each.
 */
export function parcelDoubts(order: Sendable): ParcelDoubt[] {
  const { isCanceled, isDelivered } = orderFacts(order)
  const impossible = isCanceled ? `Замовлення скасовано. ${wayAfterCancelling(order)}` : heldBackText(order)
  if (impossible) return [{ about: 'impossible', text: impossible }]
  const { isCollected, isUnpaid, doubt } = newParcel(order)
  const isOnItsWay = !order.ttn && ['shipped', 'arrived'].includes(orderPhase(order))
  // Only the seller knows whether this is an exchange, or the money went back.
  const isMoneyKept =
    order.payment_status === 'paid' && isCollected && (isSentBackByBuyer(order) || order.fiscal?.returned)
  const found: Record<Exclude<About, 'impossible'>, string | false | null | undefined> = {
    done: isDelivered && !isMoneyKept && 'Замовлення вже виконано.',
    on_its_way: isOnItsWay && 'За статусом посилка вже в дорозі. Якщо ТТН уже є, впишіть її номер.',
    asks_to_cancel: order.asks_to_cancel && `${ASKS_TO_CANCEL}.`,
    twin: order.twin_no && `Таке саме замовлення цього покупця вже є: ${order.twin_no}.`,
    uncredited: doubt,
    unpaid: isUnpaid && `${unpaidText(order)}, а посилка буде без післяплати.`,
    money_kept:
      isMoneyKept &&
      'Товар повернувся, а замовлення досі оплачене, тож нова посилка не братиме грошей. Якщо ви повернули оплату покупцеві, спершу зніміть позначку «Оплачено».',
    receiver:
      receiversPhones(order).some((phone) => phone !== lastDigits(order.recipient_phone)) &&
      'В адресі є інший телефон. Якщо посилку отримає не покупець, випишіть ТТН вручну на імʼя отримувача.',
  }
  return keysOf(found).flatMap((about) => (found[about] ? [{ about, text: found[about] }] : []))
}
