import { formatUah, toHundredths } from '@/core/format'
import { canDo } from '@/core/rights'
import type { OrderDetail } from '@/orders/order'
import { isReasonClear, type Meaning, readPaid, type SumReason } from './typedSum'

// What the seller has said where a parcel collects another sum than the order's own price, and what he may say instead.

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })

type Order = Pick<OrderDetail, 'told_sum' | 'amount_total'>
/** Seller and buyer have agreed on another price. */
export const isPriceTold = ({ told_sum, amount_total }: Partial<Order>) =>
  told_sum !== undefined && told_sum.price !== amount_total

/** What was noted as paid, only those change who may note it. */
export const mayTellSum = ({ told_sum }: Partial<Order>) =>
  told_sum !== undefined && (canDo('order_status') || (canDo('ttn') && told_sum.paid === 0))

export function toldQuestion({ amount_total, told_sum }: Order) {
  const { price, rest, paid } = told_sum ?? { price: amount_total, rest: 0, paid: 0 }
  const agreed = toHundredths(price - rest)
  const options: (readonly [Meaning, string])[] = [
    ['price', `Ціна ${shown(agreed)}`],
    ['whole', `Ціна ${shown(price)}`],
  ]
  if (rest > 0 && canDo('order_status')) options.unshift(['paid', `${shown(rest)} уже сплачено`])
  const start: SumReason =
    paid > 0
      ? { meaning: 'paid', paid: String(paid), isRestTold: paid < rest || undefined }
      : { meaning: amount_total === price ? 'whole' : 'price' }

  /** What an answer makes of the order; null while it is not complete. */
  function toldBy(reason: SumReason): { price: number; paid: number } | null {
    if (reason.meaning === 'whole') return { price, paid: 0 }
    if (reason.meaning === 'price') return { price: agreed, paid: 0 }
    const part = readPaid(rest, reason)
    return part && isReasonClear(rest, 'paid', reason)
      ? { price: toHundredths(price - part.missing), paid: part.paid }
      : null
  }
  const text = `Замовлення коштувало ${shown(price)}, а посилка бере на ${shown(Math.abs(rest))} ${rest > 0 ? 'менше' : 'більше'}.`
  return { text, rest, options, start, toldBy }
}
