/*
 * Judges an ad by what one order costs against its target, as a chain of early returns where the
 * first match wins. Sold-out goods come first, then the cases in which no comparison can be made,
 * then the cost bands from dear to cheap.
 */
import { type AdVerdict, WINNER_ORDERS } from '@/ads/campaign'

interface Standing {
  spend: number
  orders: number
  /** In the same currency as the spend. */
  target: number | null
  /** The landing sells nothing to whoever comes. */
  isSoldOut: boolean
  isScaled: boolean
  /** Its budget has rested for two days. */
  mayRaise: boolean
}

export function judge({ spend, orders, target, isSoldOut, isScaled, mayRaise }: Standing): AdVerdict {
  if (isSoldOut)
    return {
      key: 'expensive',
      label: 'Товар закінчився',
      hint: 'Лендинг нічого не продає — призупиніть',
      action: 'pause',
    }
  if (spend === 0) return { key: 'new', label: 'Чекає на витрату', hint: 'Впишіть витрату з Ads Manager' }
  if (!target) return { key: 'unknown', label: 'Без цілі', hint: 'Ціль невідома — порівняти немає з чим' }
  // With no orders the whole spend counts as the cost. For a target of 100: no orders is early at
  // 199 and expensive from 200; one order is expensive at 201, weak at 200 and good at 100.
  const cost = spend / Math.max(orders, 1)
  if (orders === 0 && spend < 2 * target)
    return { key: 'early', label: 'Збираємо дані', hint: 'Замовлень ще немає, але судити зарано' }
  if (orders === 0 || cost > 2 * target) {
    const hint = orders === 0 ? 'Витрачено дві цілі, а замовлень немає' : 'Замовлення більш ніж удвічі дорожче цілі'
    return { key: 'expensive', label: 'Дорого', hint, action: 'pause' }
  }
  if (cost > target) return { key: 'weak', label: 'Слабко', hint: 'Дорожче цілі — дайте ще 1–2 дні' }
  const raise = mayRaise ? 'up' : undefined
  if (orders < WINNER_ORDERS) return { key: 'good', label: 'Добре', hint: 'Замовлення дешевші за ціль', action: raise }
  return { key: 'winner', label: 'Переможець', hint: '3+ замовлення дешевше цілі', action: isScaled ? raise : 'scale' }
}
