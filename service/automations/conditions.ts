import type { ReplyKind } from '@/automations/rule'
import { ASKS_TO_CANCEL } from '@/orders/order'
import { wishOf } from '../conversations/cancelWish'
import { messagesOf } from '../conversations/chatFacts'
import { threadsNaming } from '../conversations/chatViews'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'

/** Said beside a wish, or beside its reason, without changing it. */
const COURTESY =
  /(?<!\p{L})(будь ?ласка|пожалуйста|прошу|дякую|спасибі|вибачте|перепрошую|добр\p{L}+ (день|дня|вечір|вечора)|вітаю|я|ми|моє|це|його)(?!\p{L})\s*/gu
const CANCELS =
  /^((скасуй(те)?|скасувати|скасовую|відмін(іть|ити|яю)|отмен(ите|ить)|відмовляю(сь|ся)|передума(в|ла|ли))( замовлення)?|((вже|уже|більше|замовлення) )*не актуальн\p{L}+|((вже|уже|більше|замовлення) )+не (потрібн\p{L}+|треба))$/u
/** Fits each of these words; "*" stands for any ending. */
const oneOf = (words: string) => new RegExp(`^(${words.replaceAll('*', '\\p{L}*').replace(/\s+/g, '|')})$`, 'u')
// «Вже відправили» is a question, with or without its sign.
const AGREES = oneOf(
  `так да ага угу ок окей добре гаразд хорошо супер чудово вірно верно правильно звичайно конечно дяк* спасиб* благодар*
  підтвер* подтвер* актуальн* беру замовляю чекаю чекаємо чекатим* очікую очікуємо очікуватим* жду ждем відправляйте
  відправте відправляти відправити надсилайте отправляйте отправьте отправлять отправить \\+ 👍`,
)
const BESIDE_A_YES = oneOf(
  `я ми вам вас за на і й дуже все всё усе вже уже ще це його моє можна можете сьогодні замовлення заказ товар посилк*
  відправку відправлення отправку будь ласка пожалуйста прошу вітаю добр* гарн* день дня вечір вечора`,
)
/** Nothing but yes or thanks: «Так, відділення 5» is more. */
function isPlainYes(words: string): boolean {
  const said = words.match(/[\p{L}\d]+|[+👍]/gu) ?? []
  const isYes = (word: string) => AGREES.test(word)
  return !words.includes('?') && said.some(isYes) && said.every((word) => isYes(word) || BESIDE_A_YES.test(word))
}

/** A cancellation only where nothing else is said: of several goods the buyer may want to keep some. */
export function replyKindOf(message: string): ReplyKind {
  const words = message.toLowerCase()
  const said = words
    .replace(COURTESY, '')
    .split(/[.,!;\n]/)
    .map((part) => part.trim())
    .filter(Boolean)
  if (said.length > 0 && said.every((part) => CANCELS.test(part))) return 'cancel'
  return isPlainYes(words) ? 'confirm' : 'question'
}

/** What the buyer has written about it, wherever. Outside its own conversation he may have spoken of an earlier one before. */
const heardAbout = (store: Store, order: OrderFacts) =>
  threadsNaming(store, order)
    .flatMap((thread) =>
      messagesOf(store, thread.id).filter(({ sent_at }) => thread.order || sent_at >= order.date_created),
    )
    .filter(({ direction }) => direction === 'in')
    .toSorted((one, other) => one.sent_at.localeCompare(other.sent_at))

export const lastHeard = (store: Store, order: OrderFacts) => heardAbout(store, order).at(-1)

/** Whether somebody has answered this message of the buyer's; what automations have written is no answer. */
export function isAnswered(store: Store, order: Pick<OrderFacts, 'id'>, message: number): boolean {
  const written = new Set(store.autoMessage.where('order', order.id).map(({ sent_at }) => sent_at))
  const thread = store.chatMessage.get(message)?.thread ?? 0
  return messagesOf(store, thread).some(
    ({ id, direction, sent_at }) => id > message && direction === 'out' && !written.has(sent_at),
  )
}

/** What the buyer has written since he ordered, after these words, beside a plain yes: it may be another branch or colour. */
export const wishesOf = (store: Store, order: OrderFacts, unread: string): string[] =>
  [
    unread,
    ...heardAbout(store, order).flatMap(({ text, sent_at }) => (sent_at >= order.date_created ? text : [])),
  ].filter((text) => text && replyKindOf(text) !== 'confirm')

const PLEASED = /дяк|спасиб|вдячн|супер|чудов|клас|сподоб|задовол|отрима[вл]|забра[вл]/
const COMPLAINS =
  /(?<!\p{L})(не|ні|нет|але|но|тільки|лише)(?!\p{L})|\?|розби|побит|злам|брак|подряп|поверн|обмін|замін|інш|мал[аеиі]|велик/u
/** Since he has his goods, the buyer has said more than «Дякую, все супер!»: a person answers that, and asks for no review. */
export const hasComplained = (store: Store, order: OrderFacts, since: string): boolean =>
  heardAbout(store, order).some(({ text, sent_at }) => {
    const words = text.toLowerCase()
    return sent_at >= since && (!PLEASED.test(words) || COMPLAINS.test(words))
  })

/** Why a step was left out, which the buyer may take back. */
export const WISH = `${ASKS_TO_CANCEL} замовлення`
/** Whether a person should look before the order goes on. */
export const hasAskedToCancel = (store: Store, order: OrderFacts): boolean =>
  heardAbout(store, order)
    .map(({ text }) => wishOf(text))
    .findLast(Boolean) === 'cancel'
