import { orderStage } from '@/core/vocab/orderPhases'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { askAi } from '../core/ai'
import type { Store } from '../core/facts'
import { shownSum } from '../core/money'
import type { OrderFacts } from '../orders/orderFacts'
import { owedFor } from '../orders/orderState'
import { knownAnswer } from '../settings/knowledgeFacts'
import { cardPrice, soldCard, withListed } from '../stock/cardFacts'
import { soldAs } from '../stock/rowViews'
import { rowNow, type StockFacts } from '../stock/stockFacts'
import { wishOf } from './cancelWish'
import { type ChatThreadFacts, changeThread, messagesOf } from './chatFacts'
import { orderOfThread } from './chatViews'

interface Known {
  order?: OrderFacts
  good?: StockFacts & { retail: number }
}
interface Topic {
  words: Pick<RegExp, 'test'>
  intent: string
  isUrgent?: boolean
  /** What the order or the stock says to it. What the seller would do, only his own rules tell. */
  facts?: (known: Known) => string | undefined
  /** Where neither has an answer. */
  otherwise?: string
}

const isTaken = (order: OrderFacts) => orderStage(order) === 'done'
/** Until then its waybill is only a number, and the box stands here. */
const hasLeft = ({ parcel }: OrderFacts) => Boolean(parcel && parcel.category !== 'created')

function whereabouts({ order }: Known): string | undefined {
  if (!order) return
  const number = `Замовлення №${order.order_id}`
  if (isCanceledStatus(order.status)) return `${number} скасовано. Якщо воно ще потрібне — оформимо знову.`
  if (isTaken(order)) return `${number} ви вже отримали. Якщо щось не так — напишіть, допоможемо.`
  if (order.ttn) return `${number}: ТТН ${order.ttn}. Стан посилки — «${order.parcel?.label ?? 'Накладну створено'}».`
  const { isLate, sum } = owedFor(order)
  if (isLate) return `${number} чекає на оплату ${shownSum(sum)}. Щойно вона надійде — відправимо.`
  return `${number} готуємо до відправки. Щойно відправимо — надішлемо номер ТТН.`
}
function cancellation({ order }: Known): string | undefined {
  if (!order || isCanceledStatus(order.status) || isTaken(order)) return whereabouts({ order })
  return hasLeft(order)
    ? `На посилку вже є ТТН ${order.ttn}. Від неї можна відмовитись у відділенні.`
    : 'Замовлення ще не відправлене, його можна скасувати. Підтвердіть, будь ласка.'
}
function availability({ good }: Known): string {
  if (!good) return 'Підкажіть, будь ласка, який саме товар вас цікавить — одразу перевіримо наявність і ціну.'
  const qty = withListed(good, good.qty)
  if (qty !== null && qty <= 0) return `На жаль, «${good.name}» зараз немає. Написати вам, щойно надійде?`
  return `«${good.name}» є в наявності, ціна — ${shownSum(good.retail)}. Оформити замовлення?`
}
function payment({ order }: Known): string | undefined {
  if (!order || isCanceledStatus(order.status)) return whereabouts({ order })
  const { isPaid, isLate, sum } = owedFor(order)
  if (isPaid) return `Оплату замовлення №${order.order_id} отримали, дякуємо!`
  if (isLate) return `До сплати ${shownSum(sum)}. Зараз надішлемо, куди оплатити.`
  return isCashOnDelivery(order.payment_option_name) && sum ? `До сплати ${shownSum(sum)} — при отриманні.` : undefined
}

const LATER = 'Дякуємо за повідомлення. Уточнимо й відповімо за кілька хвилин.'
const WHICH_ORDER = 'Підкажіть, будь ласка, номер замовлення — одразу перевіримо.'
/** The first that fits counts. */
const TOPICS: Topic[] = [
  {
    words: /різниц|дешевш/i,
    intent: 'Питає, чому ціна інша',
    otherwise: 'Дякуємо, що написали. Перевіримо ціну вашого замовлення й відповімо за кілька хвилин.',
  },
  {
    words: /брак|пошкодж|тріщин|розбит|не працює|поверн|обмін/i,
    intent: 'Скарга на товар, хоче обмін або повернення',
    isUrgent: true,
  },
  {
    words: { test: (text) => wishOf(text) === 'cancel' },
    intent: 'Просить скасувати замовлення',
    isUrgent: true,
    facts: cancellation,
    otherwise: WHICH_ORDER,
  },
  {
    words: /терміново|де (моє|моя|посилка)|досі/i,
    intent: 'Чекає на посилку',
    isUrgent: true,
    facts: whereabouts,
    otherwise: WHICH_ORDER,
  },
  { words: /оплат|реквізит|рахунок/i, intent: 'Питає про оплату', facts: payment },
  { words: /ттн|відправ|доставк/i, intent: 'Питає про відправку', facts: whereabouts, otherwise: WHICH_ORDER },
  { words: /наявн|ціна|кошту|актуальн|замовити/i, intent: 'Питає про наявність і ціну', facts: availability },
  { words: /дякую/i, intent: 'Дякує', facts: () => 'Дякуємо, що обрали нас! Будемо раді бачити вас знову.' },
]
const OTHER: Topic = { words: /./, intent: 'Запитання до продавця' }

/** What the buyer has written last, in one go. */
function lastWords(store: Store, thread: ChatThreadFacts): string {
  const messages = messagesOf(store, thread.id)
  const upToLast = messages.slice(0, messages.findLastIndex(({ direction }) => direction === 'in') + 1)
  const last = upToLast.slice(upToLast.findLastIndex(({ direction }) => direction === 'out') + 1)
  return last.map(({ text }) => text).join(' ') || (thread.subject ?? '')
}
const topicOf = (text: string) => TOPICS.find(({ words }) => words.test(text)) ?? OTHER

const wordsIn = (text: string) => text.toLowerCase().match(/[\p{L}\d]+/gu) ?? []
/** Buyers write «сукню» for «Сукня»; a size has to be the same. */
const stemOf = (word: string) => (word.length > 4 ? word.slice(0, Math.max(4, word.length - 2)) : word)

/** The article whose name has most of the asked words, its size included, where the conversation itself is about none. */
function goodOf(store: Store, thread: ChatThreadFacts, text: string, at: string) {
  const asked = new Set(wordsIn(text).map(stemOf))
  function named(): StockFacts | undefined {
    let [best, most]: [StockFacts | undefined, number] = [undefined, 0]
    for (const row of store.stock.all()) {
      const shared = wordsIn(row.name)
        .map(stemOf)
        .filter((word) => asked.has(word))
      // Letters and numbers alone name no goods.
      if (!shared.some((word) => word.length >= 4)) continue
      const isBetter = shared.length === most && best !== undefined && row.id < best.id
      if (shared.length > most || isBetter) [best, most] = [row, shared.length]
    }
    return best
  }
  const row = rowNow(store, thread.product_sku ?? '') ?? named()
  if (!row) return
  // The buyer has the price of that marketplace before him.
  const card = soldCard(store, thread, { sku: row.id, channel_sku: row.id })
  const now = new Date(at)
  const { name, price } = soldAs(store, row, now, { shopId: thread.shop_id })
  return card?.price ? { ...row, name: card.name, retail: cardPrice(card, now).price } : { ...row, name, retail: price }
}

export function suggestReply(store: Store, thread: ChatThreadFacts, at: string): string {
  const prompt = lastWords(store, thread)
  return askAi(store, { feature: 'chat_suggest', prompt }, at, () => {
    const known = { order: orderOfThread(store, thread), good: goodOf(store, thread, prompt, at) }
    const { facts, otherwise = LATER } = topicOf(prompt)
    const answers = [facts?.(known), knownAnswer(store, prompt)].filter(Boolean)
    return `Добрий день! ${answers.join('\n') || otherwise}`
  })
}

export function triageThreads(store: Store, threads: readonly ChatThreadFacts[], at: string) {
  if (threads.length === 0) return
  const texts = threads.map((thread) => ({ id: thread.id, text: lastWords(store, thread) }))
  const prompt = texts.map(({ text }) => text).join('\n')
  const found = askAi(store, { feature: 'chat_triage', prompt }, at, () =>
    texts.map(({ id, text }) => ({ id, ...topicOf(text) })),
  )
  for (const { id, intent, isUrgent } of found)
    changeThread(store, id, { triage: { intent, urgency: isUrgent ? 'high' : 'normal' } })
}
