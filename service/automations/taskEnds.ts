import { orderStage } from '@/core/vocab/orderPhases'
import { type Heard, on } from '../core/events'
import type { Store } from '../core/facts'
import { withCompletion } from '../crm/taskFacts'
import type { OrderFacts } from '../orders/orderFacts'

// Left open, a task would send somebody to make a second waybill, or to pay a buyer back once more.

export const WAYBILL_TASK = /^Створити ТТН вручну/
export const WISH_TASK = /^Покупець просить (скасувати|не відправляти)/
export const CREDIT_TASK = /^Зарахувати оплату/
const TWICE_TASK = /^Дубль чи/
const RECEIVER_TASK = /^Хто отримає/
/** Of a ready rule: it only says that the order has waited for long. */
export const UNSENT_TASK = / без ТТН — відправити/
const MONEY_BACK_TASK = /^Повернути гроші/
const TOO_MUCH_TASK = /^Покупець заплатив зайве/

/** These say also why the order has no waybill yet. */
export const tellsWhyUnsent = (title: string) =>
  [WAYBILL_TASK, TWICE_TASK, RECEIVER_TASK, CREDIT_TASK, WISH_TASK].some((one) => one.test(title))

/** What sees to a task. `over`: its order is done or cancelled. */
type End =
  | 'waybill'
  | 'explained'
  | 'packed'
  | 'over'
  | 'restored'
  | 'prepaid'
  | 'credited'
  | 'paid_back'
  | 'surplus_gone'
  | 'answered'
  | 'wanted'
  | 'unwanted'
/** By their titles, those of automations and of the ready rules. */
const ENDS: readonly (readonly [title: RegExp, ...ends: End[]])[] = [
  [WAYBILL_TASK, 'waybill', 'over'],
  [UNSENT_TASK, 'waybill', 'explained', 'over'],
  [TWICE_TASK, 'waybill', 'over'],
  [RECEIVER_TASK, 'waybill', 'over'],
  [/^Немає на складі/, 'packed', 'over'],
  [/^Низький викуп/, 'prepaid', 'over'],
  [/^Відповісти покупцю/, 'answered'],
  [WISH_TASK, 'wanted', 'over'],
  [/^Покупець усе ж хоче/, 'unwanted', 'restored'],
  [CREDIT_TASK, 'credited'],
  [MONEY_BACK_TASK, 'paid_back', 'waybill'],
  [TOO_MUCH_TASK, 'surplus_gone'],
]

type OrderNews = Heard<'order.arrived'>
function close({ store, order, at, isReplay }: OrderNews, isDone: (title: string) => boolean) {
  if (isReplay) return
  for (const task of store.task.where('order', order.id))
    if (isDone(task.title)) store.task.put(withCompletion(task, true, at))
}
export const closeTasks = (heard: OrderNews, end: End) =>
  close(heard, (title) => ENDS.some(([one, ...ends]) => ends.includes(end) && one.test(title)))

export const isTaskOpen = (store: Store, { id }: Pick<OrderFacts, 'id'>, title: RegExp) =>
  store.task.where('order', id).some((task) => title.test(task.title) && !task.completed_at)

function closeOfEnded(heard: OrderNews) {
  if (['done', 'canceled'].includes(orderStage(heard.order))) closeTasks(heard, 'over')
}
export const taskEnds = [
  on('waybill.made', (heard) => closeTasks(heard, 'waybill')),
  on('order.prepaid', (heard) => closeTasks(heard, 'prepaid')),
  on('order.packed', (heard) => closeTasks(heard, 'packed')),
  on('order.parcel', (heard) => {
    closeOfEnded(heard)
    // Whoever has sent the goods has found them.
    if (heard.order.parcel?.category !== 'created') closeTasks(heard, 'packed')
  }),
  on('order.status', (heard) => {
    closeOfEnded(heard)
    if (orderStage(heard.order) !== 'canceled') closeTasks(heard, 'restored')
  }),
  // Its money still is to go back.
  on('order.deleted', (heard) => close(heard, (title) => !MONEY_BACK_TASK.test(title) && !TOO_MUCH_TASK.test(title))),
]
