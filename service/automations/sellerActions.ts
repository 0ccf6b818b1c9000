import { hiddenFieldsOf, type Right } from '@/core/access'
import { fullName, pluralUk } from '@/core/format'
import { calledName } from '@/core/personName'
import { leftToDo } from '@/orders/leftToDo'
import { ASKS_TO_CANCEL } from '@/orders/order'
import { newParcel } from '@/orders/owes'
import { DAY, later } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { makeTask, type TaskFacts } from '../crm/taskFacts'
import type { OrderFacts } from '../orders/orderFacts'
import { uncreditedFor } from '../shops/bankFacts'
import { tellingShop } from '../shops/cabinets'
import { endedKeyText } from '../shops/endedKeys'
import { type Alert, alertSeller, isAlertOn, sendPush, sendTelegram, telegramLetters } from './alerts'
import { tellByDay } from './dayNews'
import { tellFailure } from './outages'
import { type Acting, done, filledText, type Outcome, skipped } from './outcome'
import type { Action, Step } from './runFacts'
import { closeTasks, tellsWhyUnsent, UNSENT_TASK, WISH_TASK } from './taskEnds'

const NOT_THERE = { ТТН: 'ще немає', чек: 'ще немає' }

/** What a text says in place of the sums, to a member from whom they are hidden. */
const NO_SUMS = { сума: '…', до_оплати: '…' }

function textForSeller(acting: Acting, more?: Record<string, string>): string {
  const { client_first_name, client_last_name } = acting.order
  // Whom to call, he has to know also where nothing tells the first name.
  const імʼя = calledName(acting.order) || fullName(client_first_name, client_last_name)
  const text = filledText(acting, { імʼя, ...more }).replace(
    /\{(ТТН|чек)\}/g,
    (_, name: keyof typeof NOT_THERE) => NOT_THERE[name],
  )
  return (text || `${acting.run.rule}: замовлення #${acting.order.order_id}`) + unpaidNote(acting)
}
const UNPAID = ' (ще не оплачено)'
/** «2 дні без ТТН — відправити» would have somebody send what nobody has paid. */
function unpaidNote({ store, order, run, action }: Acting): string {
  const rule = store.automationRule.get(Number(run.source.replace('rule:', '')))
  if (action.type !== 'task' && !rule?.conditions.no_ttn) return ''
  const { isUnpaid } = newParcel({ ...order, uncredited: uncreditedFor(store, order) })
  return isUnpaid ? UNPAID : ''
}
const alertOf = (acting: Acting): Alert => ({
  rights: ['orders'],
  shop_id: acting.order.shop_id,
  text: (user) => textForSeller(acting, hiddenFieldsOf(user).has('revenue') ? NO_SUMS : {}),
})

export function writeInTelegram(acting: Acting): Outcome {
  if (telegramLetters(acting.store, alertOf(acting)).length === 0) return skipped('Telegram не підключено')
  if (sendTelegram(acting.store, alertOf(acting), acting.at) === 0) refuse(400, 'Бот не може написати у ваш Telegram')
  return done('Написали вам у Telegram')
}

export const pushToPhone = (acting: Acting): Outcome =>
  sendPush(acting.store, alertOf(acting), acting.at) ? done('Пуш надіслано') : skipped('Немає телефона для пушів')

export const alertEverywhere = (acting: Acting): Outcome =>
  alertSeller(acting.store, alertOf(acting), acting.at)
    ? done('Сповіщення надіслано')
    : skipped('Сповіщенням нікуди надходити')

function makeOrderTask(
  store: Store,
  { id, order_id }: OrderFacts,
  task: Pick<TaskFacts, 'title' | 'priority'>,
  at: string,
) {
  const link = { linked_type: 'order', linked_id: order_id, linked_label: `#${order_id}` } as const
  return makeTask(store, { ...task, due_at: at, order: id, ...link }, at)
}
function leaveTask(acting: Acting) {
  const { store, order, action, at } = acting
  const title = textForSeller(acting).slice(0, 200)
  return makeOrderTask(store, order, { title, priority: action.priority ?? 'normal' }, at)
}
/** No person sees what is left to do with an order that accounting software cancels. */
export function tellCanceled(store: Store, order: OrderFacts, at: string) {
  const left = leftToDo({ ...order, delivery_status: order.parcel })
  if (left.length === 0) return
  const title = `Облікова програма скасувала замовлення #${order.order_id}`
  const task = makeOrderTask(store, order, { title, priority: 'high' }, at).id
  const text = [`${title}.`, ...left].join(' ')
  tellByDay(store, 'by_hand', { rights: ['orders', 'order_cancel'], shop_id: order.shop_id, text, task }, at)
}
export function setTask(acting: Acting): Outcome {
  const { store, order } = acting
  const why = store.task.where('order', order.id).find((one) => tellsWhyUnsent(one.title) && !one.completed_at)
  if (why && UNSENT_TASK.test(textForSeller(acting))) return skipped(`Уже є задача «${why.title}»`)
  return done(`Задача: «${leaveTask(acting).title}»`)
}

export interface ByHand {
  title: string
  right: Right
}
export const CANCEL_BY_HAND: ByHand = {
  title: `${ASKS_TO_CANCEL} замовлення #{номер}`,
  right: 'order_cancel',
}
export const CREDIT_BY_HAND: ByHand = { title: 'Зарахувати оплату: замовлення #{номер}', right: 'bank' }
export const MONEY_BACK_BY_HAND: ByHand = {
  title: 'Повернути гроші покупцю: замовлення #{номер}',
  right: 'order_status',
}
const BY_HAND: Partial<Record<Action['type'], ByHand>> = {
  ttn: { title: 'Створити ТТН вручну: замовлення #{номер}', right: 'ttn' },
  cancel: CANCEL_BY_HAND,
}

/** Leaves it to the seller: one task, however often it is tried, and one message, unless there is news of it. */
export function handOver(acting: Acting, { title, right }: ByHand, reason: string, isNews = false) {
  const { store, order, at } = acting
  const asTask: Acting = { ...acting, action: { type: 'task', title, priority: 'high' } }
  // It may have been paid since, which the title tells as well.
  const begins = filledText(asTask)
  const open = store.task.where('order', order.id).find((one) => one.title.startsWith(begins) && !one.completed_at)
  if (open && !isNews) return
  if (tellsWhyUnsent(begins)) closeTasks({ ...acting, isReplay: false }, 'explained')
  const task = (open ?? leaveTask(asTask)).id
  const text = `${textForSeller(asTask)}. ${reason}`
  const opens = { type: 'order', order_id: order.id } as const
  tellByDay(store, 'by_hand', { rights: ['orders', right], shop_id: order.shop_id, text, task, opens }, at)
}

/** What orders are refused for alike: their numbers and sums may stand in it. */
const causeOf = (reason: string) => reason.replace(/\d+/g, '')

/** A register or a provider that is out refuses every order to each automation: it is told once a day, with how many. */
function tellOfRun({ store, order, run, at }: Acting, reason: string) {
  const { shop_id } = order
  // A marketplace's dead key is told by itself, with what to do about it.
  const endedKey = endedKeyText(store, tellingShop(store, order), order.marketplace)
  if (endedKey && reason.includes(endedKey) && isAlertOn(store, 'notify_sync_errors')) return
  const since = later(at, -DAY)
  const cause = causeOf(reason)
  const isAlike = ({ status, due_at, note }: Step) => status === 'failed' && due_at > since && causeOf(note) === cause
  const times = store.automationRun.where('shop_id', shop_id).filter(({ steps }) => steps.some(isAlike)).length
  const counted = times > 1 ? ` За добу не спрацювало ${times} ${pluralUk(times, 'раз', 'рази', 'разів')}.` : ''
  const text = `«${run.rule}» не спрацювало, замовлення #${order.order_id}: ${reason}.${counted} Усі збої — в «Автоматизації» → «Журнал».`
  tellFailure(store, `${cause} ${shop_id}`, { rights: ['orders'], shop_id, text, run: run.id }, at)
}

export function leaveFailed(acting: Acting, reason: string) {
  const byHand = BY_HAND[acting.action.type]
  if (byHand) handOver(acting, byHand, reason)
  else tellOfRun(acting, reason)
}

/** «Не відправляйте, оплачу завтра»: nobody would look at the order again for a task that says it isn't paid. */
export const tellPaid = on('order.paid', ({ store, order, at, isReplay }) => {
  if (isReplay) return
  for (const task of store.task.where('order', order.id)) {
    if (task.completed_at || !task.title.endsWith(UNPAID)) continue
    const { id, title } = store.task.put({ ...task, title: task.title.slice(0, -UNPAID.length) })
    const news = { rights: ['orders', CANCEL_BY_HAND.right], shop_id: order.shop_id, task: id } as const
    if (WISH_TASK.test(title)) tellByDay(store, 'by_hand', { ...news, text: `${title}, але вже оплатив його` }, at)
  }
})
