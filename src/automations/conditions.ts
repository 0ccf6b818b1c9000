import { parseAmount } from '@/core/format'
import { carrierOf } from '@/core/vocab/carriers'
import { paymentKind } from '@/core/vocab/payments'
import type { OrderRecord } from '@/orders/order'
import { RULE_CARRIERS, type RuleConditions } from './rule'

type RuledOrder = Parameters<typeof carrierOf>[0] &
  Pick<OrderRecord, 'marketplace' | 'shop_id' | 'amount_total' | 'buyer_rating' | 'payment_option_name' | 'ttn'>

/** Rozetka's ratings: 1 is high, 3 low. */
const RATINGS = { high: [1], mid_high: [1, 2], mid_low: [2, 3], low: [3] }

const isAmong = <T>(chosen: readonly T[] | null | undefined, one: T) => !chosen?.length || chosen.includes(one)

/** The first condition that the order fails; nothing when it meets them all. */
export function failedCondition(conditions: RuleConditions, order: RuledOrder): string | null {
  const { marketplaces, shop_ids, min_sum, max_sum, payment, buyer, rating, no_rating, carriers, no_ttn } = conditions
  const paid = paymentKind(order.payment_option_name)
  const carrier = RULE_CARRIERS[carrierOf(order)]
  const isRozetka = order.marketplace === 'rozetka'
  const rated = isRozetka ? order.buyer_rating : null
  const failures: [unknown, string][] = [
    [!isAmong(marketplaces, order.marketplace), 'інший майданчик'],
    [!isAmong(shop_ids, order.shop_id), 'інший ФОП'],
    [order.amount_total < (parseAmount(min_sum) ?? 0), `сума менша за ${min_sum} грн`],
    [order.amount_total > (parseAmount(max_sum) || Number.POSITIVE_INFINITY), `сума більша за ${max_sum} грн`],
    [payment === 'cod' && paid !== 'cod', 'не накладений платіж'],
    [payment === 'prepay' && paid !== 'online' && paid !== 'invoice', 'не передоплата'],
    [buyer && !RATINGS[buyer].includes(rated ?? 0), 'у покупця немає такого рейтингу на Розетці'],
    [rating && rated && !RATINGS[rating].includes(rated), 'рейтинг покупця занизький'],
    [no_rating === 'skip' && isRozetka && !rated, 'у покупця немає рейтингу'],
    [!isAmong<string | null>(carriers, carrier), 'інший перевізник'],
    [no_ttn && order.ttn, 'ТТН уже створено'],
  ]
  return failures.find(([isFailed]) => isFailed)?.[1] ?? null
}
