/*
 * Composes the analysis of a call from stored orders, goods and customers, with a summary, a next
 * step and a transcript. `analysisOf` chooses between a talk about an existing order and a new
 * order, and is handed as a callback to `askAi` or `tryAi`. `analyseCall` serves a direct request
 * and returns the result, while `analyseByItself` first checks the length of the talk. Both store
 * the result on the call.
 */
import { type CallAiAnalysis, MANAGER_ROLE } from '@/conversations/call'
import { fullName } from '@/core/format'
import { askAi, tryAi } from '../core/ai'
import { DAY } from '../core/days'
import type { Store } from '../core/facts'
import { shownSum } from '../core/money'
import { customerByPhone } from '../crm/customerFacts'
import type { OrderFacts } from '../orders/orderFacts'
import { soldAs } from '../stock/rowViews'
import type { CallFacts } from './callFacts'

/** Shorter talks say nothing, longer ones cost too much. */
export const isWorthAnalysing = (seconds: number) => seconds > 15 && seconds <= 15 * 60

/** Newest first, also those that this number only receives: who waits for a present asks for its parcel too. */
export function ordersOfPhone(store: Store, phone: string): OrderFacts[] {
  // A hidden number is an empty string, and would otherwise match orders whose recipient phone is
  // empty.
  if (!phone) return []
  const customer = store.customerPhone.get(phone)?.customer
  const orders = customer ? store.order.where('customer_id', customer) : []
  // An order found both by its customer and by its recipient is kept once. The Set compares
  // objects, not order ids.
  return [...new Set([...orders, ...store.order.where('recipient_phone', phone)])].sort((one, other) =>
    other.date_created.localeCompare(one.date_created),
  )
}

/** The manager speaks first, then they take turns. */
const talk = (...lines: string[]) => lines.map((text, turn) => ({ role: turn % 2 ? 'Покупець' : MANAGER_ROLE, text }))

/**
 * The parcel number decides both the state, which the summary and the transcript share, and what
 * the manager has to do next.
 */
function aboutOrder(order: OrderFacts): CallAiAnalysis {
  const state = order.ttn ? `Посилку оформлено, ТТН ${order.ttn}` : 'Замовлення комплектують'
  return {
    intent: 'питання про замовлення',
    summary: `Покупець питав про замовлення №${order.order_id}. ${state}.`,
    order: null,
    next_action: order.ttn ? 'Надіслати покупцю номер ТТН' : 'Відправити замовлення й повідомити ТТН',
    transcript: talk(
      'Добрий день, слухаю вас.',
      `Добрий день! Підкажіть, що з моїм замовленням? Там «${order.lines[0]?.name ?? 'товар'}».`,
      `Бачу його, номер ${order.order_id}. ${state}.`,
      'Дякую, чекатиму.',
    ),
  }
}

/**
 * Picked by the call's id, so the same call gets the same city and name each time: id 10 takes
 * index 4 here and index 2 in `NAMES`.
 */
const CITIES = ['Київ', 'Львів', 'Одеса', 'Дніпро', 'Вінниця', 'Полтава']
const NAMES = ['Оксана Руденко', 'Віктор Данилюк', 'Марина Білик', 'Ігор Сорока']

function newOrder(store: Store, call: CallFacts): CallAiAnalysis {
  // The buyer below takes one or two pieces, so at least two must be in stock; a `qty` of null
  // passes too. Sorting by id keeps the choice independent of the store's order.
  const goods = store.stock
    .all()
    .filter(({ qty }) => qty === null || qty > 1)
    .sort((one, other) => one.id.localeCompare(other.id))
  // With 12 goods, call 10 takes index 70 % 12 = 10. With no goods the index is NaN and `good` is
  // undefined, which leads to the answer about the assortment.
  const good = goods[(call.id * 7) % goods.length]
  if (!good) {
    const transcript = talk('Добрий день, слухаю вас.', 'Що у вас є в наявності?', 'Надішлемо перелік повідомленням.')
    const next_action = 'Надіслати перелік товарів'
    return { intent: 'питання про асортимент', summary: 'Покупець питав, що є.', order: null, next_action, transcript }
  }
  // The price is asked for the moment of the call and its shop, not for the time of the analysis.
  const { name, price } = soldAs(store, good, new Date(call.started_at), { shopId: call.shop_id })
  const buyer = customerByPhone(store, call.phone)
  const customer_name = buyer ? fullName(buyer.first_name, buyer.last_name) : NAMES[call.id % NAMES.length]
  const city = CITIES[call.id % CITIES.length]
  const np_branch = String(1 + (call.id % 24))
  const qty = 1 + (call.id % 2)
  // The order's phone loses its first three characters, so "+380…" becomes "0…".
  return {
    intent: 'нове замовлення',
    summary: `Покупець замовляє «${name}», доставка Новою поштою.`,
    order: {
      customer_name,
      phone: call.phone.slice(3),
      city,
      np_branch,
      items: [{ name, qty }],
      payment: 'при отриманні',
    },
    next_action: 'Оформити замовлення',
    transcript: talk(
      'Добрий день, слухаю вас.',
      `Добрий день! Чи є у вас «${name}»?`,
      `Так, є, ціна ${shownSum(price)}. Оформити?`,
      `Так, ${qty} шт. ${city}, відділення ${np_branch}, отримувач ${customer_name}. Оплачу при отриманні.`,
      'Записали, відправимо найближчим часом. Дякуємо!',
    ),
  }
}

/** Who ordered in the week before the call asks about that order; anybody else orders. */
function analysisOf(store: Store, call: CallFacts): CallAiAnalysis {
  // The list is newest first, so this finds the last order made before the call. Orders made
  // during or after it are passed over, even if the analysis runs later.
  const order = ordersOfPhone(store, call.phone).find(({ date_created }) => date_created < call.started_at)
  const isRecent = order && Date.parse(call.started_at) - Date.parse(order.date_created) < 7 * DAY
  return isRecent ? aboutOrder(order) : newOrder(store, call)
}

const requestOf = (call: CallFacts) => ({ feature: 'call_analysis', prompt: `Дзвінок ${call.phone}` })

/**
 * The length of the talk is not checked here. The whole `call` is written back, so it must be the
 * current fact, or newer changes to it are lost.
 */
export function analyseCall(store: Store, call: CallFacts, at: string): CallAiAnalysis {
  const ai = askAi(store, requestOf(call), at, () => analysisOf(store, call))
  store.call.put({ ...call, ai })
  return ai
}
export function analyseByItself(store: Store, call: CallFacts, seconds: number, at: string) {
  // A talk of 15 seconds is skipped; 16 seconds and a full 900 are analysed.
  if (!isWorthAnalysing(seconds)) return
  store.call.put({ ...call, ai: tryAi(store, requestOf(call), at, () => analysisOf(store, call)) })
}
