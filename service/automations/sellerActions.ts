import { on } from '../core/events'
import { refuse } from '../core/refusal'
import { makeTask, withCompletion } from '../crm/taskFacts'
import { alertSeller, isTelegramConnected, sendPush, sendTelegram } from './alerts'
import { type Acting, done, filledText, type Outcome, skipped } from './outcome'

const NOT_THERE = { ТТН: 'ще немає', чек: 'ще немає' }

function textForSeller(acting: Acting): string {
  const text = filledText(acting).replace(/\{(ТТН|чек)\}/g, (_, name: keyof typeof NOT_THERE) => NOT_THERE[name])
  return text || `${acting.run.rule}: замовлення #${acting.order.order_id}`
}
const alertOf = (acting: Acting) => ({ shop_id: acting.order.shop_id, text: textForSeller(acting) })

export function writeInTelegram(acting: Acting): Outcome {
  if (!isTelegramConnected(acting.store)) return skipped('Telegram не підключено')
  if (sendTelegram(acting.store, alertOf(acting), acting.at) === 0) refuse(400, 'Бот не може написати у ваш Telegram')
  return done('Написали вам у Telegram')
}

export const pushToPhone = (acting: Acting): Outcome =>
  sendPush(acting.store, alertOf(acting), acting.at) ? done('Пуш надіслано') : skipped('Немає телефона для пушів')

export const alertEverywhere = (acting: Acting): Outcome =>
  alertSeller(acting.store, alertOf(acting), acting.at)
    ? done('Сповіщення надіслано')
    : skipped('Сповіщенням нікуди надходити')

export function setTask(acting: Acting): Outcome {
  const { store, order, action, at } = acting
  const title = textForSeller(acting).slice(0, 200)
  const link = { linked_type: 'order', linked_id: order.order_id, linked_label: `#${order.order_id}` } as const
  makeTask(store, { title, priority: action.priority ?? 'normal', due_at: at, order: order.id, ...link }, at)
  return done(`Задача: «${title}»`)
}

const WAYBILL_BY_HAND = 'Створити ТТН вручну: замовлення #'
const BY_HAND: Record<string, string> = {
  ttn: `${WAYBILL_BY_HAND}{номер}`,
  cancel: 'Покупець просить скасувати замовлення #{номер}',
}

/** A waybill or a cancellation that failed is left to the seller: one task, however often it is tried. */
export function handOver(acting: Acting, reason: string) {
  const { store, order, at } = acting
  const title = BY_HAND[acting.action.type]
  if (!title) return
  const asTask: Acting = { ...acting, action: { type: 'task', title, priority: 'high' } }
  const text = textForSeller(asTask)
  if (store.task.where('order', order.id).some((task) => task.title === text && !task.completed_at)) return
  setTask(asTask)
  sendPush(store, { shop_id: order.shop_id, text: `${text}. ${reason}` }, at)
}

/** Left open, the task would send somebody to make a second waybill. */
export const closeWaybillTask = on('waybill.made', ({ store, order, at, isReplay }) => {
  if (isReplay) return
  for (const task of store.task.where('order', order.id))
    if (task.title === WAYBILL_BY_HAND + order.order_id) store.task.put(withCompletion(task, true, at))
})
