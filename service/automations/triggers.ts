import { failedCondition } from '@/automations/conditions'
import type { RuleEvent } from '@/automations/rule'
import { acceptMinutes } from '@/automations/shopRoutines'
import { keysOf } from '@/core/collections'
import { isUnaccepted, orderPhase, orderStage } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { orderFacts } from '@/orders/order'
import { wayAfterCancelling } from '@/orders/parcelDoubts'
import { wishOf } from '../conversations/cancelWish'
import { orderOfThread } from '../conversations/chatViews'
import { DAY, later } from '../core/days'
import { type Heard, type Listener, on } from '../core/events'
import type { Store } from '../core/facts'
import { isRefused } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import type { ShopFacts } from '../shops/shopFacts'
import { automationsFor, type Occasion, pausedFor } from './automations'
import { replyKindOf, WISH } from './conditions'
import {
  addRun,
  isUntried,
  type RunFacts,
  rescheduleSteps,
  type Step,
  SWITCHED_OFF,
  saveRun,
  withinHours,
} from './runFacts'
import { type ByHand, CANCEL_BY_HAND, handOver } from './sellerActions'
import { closeTasks } from './taskEnds'

type OrderNews = Heard<'order.arrived'>

/** Each parcel has these by itself: of one that is sent anew, the buyer has to know the number as well. */
const OF_PARCEL: readonly Occasion[] = ['shipping', 'in_transit', 'arrived', 'delivered', 'refused', 'returned']

/** Only writes the runs down: they are done before the next answer, each step in a transaction of its own. */
function beginRuns(
  { store, order, at, isReplay }: OrderNews,
  occasion: Occasion,
  { reply, switchedOn, leastMs = 0 }: { reply?: RunFacts['reply']; switchedOn?: string; leastMs?: number } = {},
) {
  if (isReplay) return
  const event: RuleEvent = occasion !== 'shipping' ? occasion : order.payment_status === 'paid' ? 'paid' : 'confirmed'
  const ttn = (OF_PARCEL.includes(occasion) && order.ttn) || undefined
  const isOfThisParcel = (run: RunFacts) => !ttn || !run.ttn || run.ttn === ttn
  // A rule that has been given another event since begins anew. A waybill and its payment are one occasion.
  const earlier = store.automationRun
    .where('order', order.id)
    .filter((run) => run.reply?.id === reply?.id && (occasion === 'shipping' || run.event === event))
    .filter(isOfThisParcel)
  const paused = switchedOn ? [] : pausedFor(store, order, at)
  for (const automation of [...automationsFor(store, order), ...paused]) {
    const { source, name, concerns, conditions = {}, delayMs = 0 } = automation
    if (automation.occasion !== occasion || concerns?.(order, store) === false) continue
    if (switchedOn && switchedOn !== source) continue
    // Once for an order, however often its status goes back and forth. This also ends rules that set off each other.
    if (earlier.some((run) => run.source === source && !(switchedOn && run.status === 'skipped'))) continue
    if (source.startsWith('rule:') && failedCondition({ ...conditions, no_ttn: false }, order)) continue
    if (reply && conditions.reply && conditions.reply !== replyKindOf(reply.text)) continue
    const due = later(at, Math.max(delayMs, leastMs))
    const begun = paused.includes(automation)
      ? ({ status: 'skipped', note: SWITCHED_OFF } as const)
      : ({ status: 'pending', note: '' } as const)
    const steps = automation.steps.map((step): Step => ({ ...step, ...begun, due_at: withinHours(due, step.hours) }))
    addRun(store, order, { source, rule: name, event, ttn, reply, steps }, at)
  }
}

/** What could not be done yet is tried again with any news of its order. */
function wakeRuns({ store, order, at }: OrderNews) {
  for (const run of store.automationRun.where('order', order.id))
    rescheduleSteps(store, run, (step) => step.status === 'pending' && !isUntried(step), at)
}

const WANTED_AFTER_ALL: ByHand = { title: 'Покупець усе ж хоче замовлення #{номер}', right: 'orders' }
/**
 * «Ні, вибачте, відправляйте»: what has stopped at his wish goes on. Where a run has made the parcel already, or cancelled
 * the order, nobody has looked at it, and only a person can take that back.
 */
function followWish(heard: Heard<'chat.message'>) {
  const { store, thread, message, at, isReplay } = heard
  const wish = wishOf(message.text)
  const order = wish && !isReplay && orderOfThread(store, thread)
  if (!order) return
  const runs = store.automationRun.where('order', order.id)
  closeTasks({ ...heard, order }, wish === 'send' ? 'wanted' : 'unwanted')
  if (wish === 'send') for (const run of runs) rescheduleSteps(store, run, ({ note }) => note === WISH, at)
  const leave = (type: 'ttn' | 'cancel', byHand: ByHand, reason: string) => {
    const run = runs.find(({ steps }) => steps.some(({ action, status }) => action.type === type && status === 'done'))
    if (run) handOver({ store, order, action: { type }, run, origin: '', at }, byHand, reason)
  }
  const isCanceled = orderPhase(order) === 'canceled'
  if (wish === 'send' && isCanceled)
    leave(
      'cancel',
      WANTED_AFTER_ALL,
      `Його вже скасовано. ${wayAfterCancelling({ ...order, delivery_status: order.parcel })}`,
    )
  if (wish === 'cancel' && !isCanceled && order.parcel?.category === 'created')
    leave('ttn', CANCEL_BY_HAND, 'ТТН уже створено: вийміть посилку з відправлення')
}

function noteAnswer(heard: Heard<'chat.answered'>) {
  const order = orderOfThread(heard.store, heard.thread)
  if (order) closeTasks({ ...heard, order }, 'answered')
}

/** The runs of an occasion begin with an event that makes it happen. */
type Trigger = (occasion: Occasion) => Listener
type OrderEvent = 'order.arrived' | 'order.status' | 'order.parcel' | 'order.prepaid' | 'order.paid' | 'waybill.made'
const when =
  <Name extends OrderEvent>(name: Name, isMeant: (heard: Heard<Name>) => boolean = () => true): Trigger =>
  (occasion) =>
    on(name, (heard) => {
      if (isMeant(heard)) beginRuns(heard, occasion)
    })

const isOpen = ({ order }: OrderNews) => ['new', 'working'].includes(orderStage(order))
const orderBefore = ({ order, before }: Heard<'order.status'>) => ({ ...order, status: before })
const isAccepted = (heard: Heard<'order.status'>) =>
  orderPhase(heard.order) === 'working' && isUnaccepted(orderBefore(heard)) && !isUnaccepted(heard.order)
const turnsCanceled = (heard: Heard<'order.status'>) =>
  orderPhase(heard.order) === 'canceled' && orderPhase(orderBefore(heard)) !== 'canceled' && !isRefused(heard.order)

type ParcelCategory = NonNullable<OrderFacts['parcel']>['category']
const carried = (category: ParcelCategory) =>
  when('order.parcel', ({ order, before }) => order.parcel?.category === category && before?.category !== category)
const turns = (heard: Heard<'order.status'>, phase: ReturnType<typeof orderPhase>) =>
  orderPhase(heard.order) === phase && orderPhase(orderBefore(heard)) !== phase
/** What the carrier has told already is no news, also to an automation that was switched on since. */
const moved = (phase: ReturnType<typeof orderPhase>, category: ParcelCategory) =>
  when('order.status', (heard) => turns(heard, phase) && heard.order.parcel?.category !== category)

const REPLY_DAYS = 14
const answered: Trigger = (occasion) =>
  on('chat.message', (heard) => {
    const { store, thread, message, at } = heard
    const order = store.order.get(thread.order ?? 0)
    if (!order || !message.text || order.date_created < later(at, -REPLY_DAYS * DAY)) return
    const { isShipped, isCanceled } = orderFacts({ ...order, delivery_status: order.parcel })
    if (isCanceled || !['prom', 'rozetka', 'telegram'].includes(thread.marketplace)) return
    // Of a parcel on its way only this matters: somebody has to turn it round.
    if (isShipped && wishOf(message.text) !== 'cancel') return
    beginRuns({ ...heard, order }, occasion, { reply: { id: message.id, text: message.text } })
  })

/** A rule for an occasion without a trigger would wait for ever. */
const TRIGGERS: Record<Occasion, readonly [Trigger, ...Trigger[]]> = {
  new: [when('order.arrived', isOpen)],
  confirmed: [
    when('order.arrived', (heard) => isOpen(heard) && !isUnaccepted(heard.order)),
    when('order.status', isAccepted),
  ],
  paid: [
    when('order.arrived', (heard) => isOpen(heard) && heard.order.payment_status === 'paid'),
    // With cash on delivery the carrier collects the rest; any other order is paid once all of it has come.
    when('order.prepaid', ({ order }) => isCashOnDelivery(order.payment_option_name)),
    when('order.paid'),
  ],
  shipping: [when('order.paid', ({ order }) => order.ttn !== ''), when('waybill.made')],
  in_transit: [moved('shipped', 'in_transit'), carried('in_transit')],
  arrived: [moved('arrived', 'arrived'), carried('arrived')],
  // Who closes an order as he sends it has not been paid, and its buyer has nothing to thank for yet.
  delivered: [when('order.status', (heard) => turns(heard, 'done') && !heard.order.parcel), carried('delivered')],
  refused: [carried('refused')],
  returned: [
    carried('returned'),
    when('order.status', (heard) => turnsCanceled(heard) && orderStage(orderBefore(heard)) === 'done'),
  ],
  canceled: [when('order.status', (heard) => turnsCanceled(heard) && orderStage(orderBefore(heard)) !== 'done')],
  reply: [answered],
}

/** An order that was forgotten for longer is no longer meant. */
const AWAITED_DAYS = 14
const isAwaited = ({ date_created }: OrderFacts, at: string) => date_created >= later(at, -AWAITED_DAYS * DAY)

// Only what accepts and sends takes the orders that are there already: receipts and messages can't be taken back.
export function acceptPresent(store: Store, shop: ShopFacts, at: string, isMeant = (_: OrderFacts) => true) {
  // Epicentr's too: who switches several on, one after the other, wants a waybill for what the first accepts.
  const how = { switchedOn: 'routine:auto_accept', leastMs: acceptMinutes(shop) * 60_000 }
  for (const order of store.order.where('shop_id', shop.id))
    if (isAwaited(order, at) && isMeant(order)) beginRuns({ store, order, at, isReplay: false }, 'new', how)
}
/** Whoever pauses it for a weekend finds the orders of those days accepted, and nobody would send them. */
export function sendPresent(store: Store, at: string) {
  for (const order of store.order.all()) {
    const news = { store, order, at, isReplay: false }
    if (isAwaited(order, at) && isOpen(news) && !isUnaccepted(order) && !order.ttn)
      beginRuns(news, 'confirmed', { switchedOn: 'preset:auto_ttn' })
  }
}
/** What waits for its time, waits by the delay and the hours that are chosen now, also if that was done while it was off. */
export function followDelay(store: Store, source: string, at: string, shop?: ShopFacts) {
  for (const run of store.automationRun.where('source', source)) {
    const order = run.status === 'pending' && (!shop || run.shop_id === shop.id) && store.order.get(run.order)
    const automation = order && automationsFor(store, order).find((one) => one.source === source)
    if (!automation) continue
    const delayMs = shop ? acceptMinutes(shop) * 60_000 : (automation.delayMs ?? 0)
    const wanted = later(run.created_at, delayMs)
    const due = wanted > at ? wanted : at
    const steps = run.steps.map((step): Step => {
      const { hours } = automation.steps.find(({ action }) => action.type === step.action.type) ?? step
      return { ...step, hours, ...(isUntried(step) && { due_at: withinHours(due, hours) }) }
    })
    saveRun(store, run, steps, at)
  }
}

export const runListeners = [
  on('order.prepaid', wakeRuns),
  on('order.paid', wakeRuns),
  on('waybill.made', wakeRuns),
  on('receipt.issued', wakeRuns),
  on('chat.message', followWish),
  on('chat.answered', noteAnswer),
  // A part, or another sum: the seller is to credit it now, not when the run would ask again.
  on('transfer.unmatched', (heard) => heard.named.forEach((order) => void wakeRuns({ ...heard, order }))),
  ...keysOf(TRIGGERS).flatMap((occasion) => TRIGGERS[occasion].map((trigger) => trigger(occasion))),
  on('shop.loaded', ({ store, shop_id, marketplace, at }) => {
    const shop = store.shop.get(shop_id)
    if (shop?.auto_accept_new_orders) acceptPresent(store, shop, at, (order) => order.marketplace === marketplace)
  }),
  on('shop.removed', ({ store, shop }) => {
    for (const { id } of store.automationRun.where('shop_id', shop.id)) store.automationRun.remove(id)
  }),
]
