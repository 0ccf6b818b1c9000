import { toHundredths } from '@/core/format'

/** What was agreed on beside the prices of the goods. Papers name it: without it they would not add up to what was paid. */
export function priceChange(goods: number, total: number) {
  const less = toHundredths(goods - total)
  // An order may have a sum and no goods.
  if (less === 0 || goods === 0) return null
  return less > 0
    ? { label: 'Знижка', total: 'Разом зі знижкою', sign: '−', sum: less }
    : { label: 'Надбавка', total: 'Разом з надбавкою', sign: '+', sum: -less }
}
