import { type ReplyKind, RULE_CARRIERS, type RuleConditions } from '@/automations/rule'
import { parseAmount } from '@/core/format'
import { carrierOf } from '@/core/vocab/carriers'
import { paymentKind } from '@/core/vocab/payments'
import { messagesOf } from '../conversations/chatFacts'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'

/** Rozetka's ratings: 1 is high, 3 low. */
const RATINGS = { high: [1], mid_high: [1, 2], mid_low: [2, 3], low: [3] }

const isAmong = <T>(chosen: readonly T[] | null | undefined, one: T) => !chosen?.length || chosen.includes(one)

/** The first condition that the order fails; nothing when it meets them all. */
export function failedCondition(conditions: RuleConditions, order: OrderFacts): string | null {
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

/** Said beside a wish, or beside its reason, without changing it. */
const COURTESY =
  /(?<!\p{L})(будь ?ласка|пожалуйста|прошу|дякую|спасибі|вибачте|перепрошую|добр\p{L}+ (день|дня|вечір|вечора)|вітаю|я|ми|моє|це|його)(?!\p{L})\s*/gu
const CANCELS =
  /^((скасуй(те)?|скасувати|скасовую|відмін(іть|ити|яю)|отмен(ите|ить)|відмовляю(сь|ся)|передума(в|ла|ли))( замовлення)?|((вже|уже|більше|замовлення) )*не актуальн\p{L}+|((вже|уже|більше|замовлення) )+не (потрібн\p{L}+|треба))$/u
const DOUBTS = /\?|скас|відмін|отмен|відмовля|передума|якщо|але|змін[иі]|замін|дзвон|телефон|крім/
const CONFIRMS = /(?<!\p{L})(так|да|ок|добре)(?!\p{L})|підтверджую|подтверждаю|актуальн|відправляйте|надсилайте/u

/** A cancellation only where nothing else is said: of several goods the buyer may want to keep some. */
export function replyKindOf(message: string): ReplyKind {
  const words = message.toLowerCase()
  const said = words
    .replace(COURTESY, '')
    .split(/[.,!;\n]/)
    .map((part) => part.trim())
    .filter(Boolean)
  if (said.length > 0 && said.every((part) => CANCELS.test(part))) return 'cancel'
  return CONFIRMS.test(words) && !DOUBTS.test(words) && !/(?<!\p{L})(не|ні)(?!\p{L})/u.test(words)
    ? 'confirm'
    : 'question'
}

/** The buyer's last clear word on it. */
export function hasAskedToCancel(store: Store, order: Pick<OrderFacts, 'id'>): boolean {
  const said = messagesOf(store, store.chatThread.find('order', order.id)?.id ?? 0)
    .filter(({ direction }) => direction === 'in')
    .map(({ text }) => replyKindOf(text))
  return said.findLast((kind) => kind !== 'question') === 'cancel'
}
