import { toHundredths } from '@/core/format'

/**
 * What was agreed on beside the prices of the goods. Papers name it: without it they would not add up to what was paid.
 * Some marketplaces count the delivery in.
 */
export function priceChange(goods: number, total: number, delivery_cost?: number | null) {
  const less = toHundredths(goods - total)
  // An order may have a sum and no goods.
  if (less === 0 || goods === 0) return null
  if (less > 0) return { label: 'Знижка', total: 'Разом зі знижкою', sign: '−', sum: less }
  const isDelivery = delivery_cost && Math.abs(delivery_cost + less) < 1
  return isDelivery
    ? { label: 'Доставка', total: 'Разом з доставкою', sign: '+', sum: -less }
    : { label: 'Надбавка', total: 'Разом з надбавкою', sign: '+', sum: -less }
}
