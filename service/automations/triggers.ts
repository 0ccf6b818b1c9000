import type { RuleEvent } from '@/automations/rule'
import { orderPhase } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { orderFacts } from '@/orders/order'
import { DAY, later } from '../core/days'
import { type Heard, on } from '../core/events'
import { isRefused } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { automationsFor, type Occasion } from './automations'
import { failedCondition, replyKindOf } from './conditions'
import { addRun, type RunFacts, rescheduleSteps, type Step, withinHours } from './runFacts'

type OrderNews = Heard<'order.arrived'>

/** Each parcel has these by itself: of one that is sent anew, the buyer has to know the number as well. */
const OF_PARCEL: readonly Occasion[] = ['shipping', 'in_transit', 'arrived', 'delivered', 'refused', 'returned']

/** Only writes the runs down: they are done before the next answer, each step in a transaction of its own. */
function beginRuns({ store, order, at, isReplay }: OrderNews, occasion: Occasion, reply?: RunFacts['reply']) {
  if (isReplay) return
  const event: RuleEvent = occasion !== 'shipping' ? occasion : order.payment_status === 'paid' ? 'paid' : 'confirmed'
  const ttn = (OF_PARCEL.includes(occasion) && order.ttn) || undefined
  const isOfThisParcel = (run: RunFacts) => !ttn || !run.ttn || run.ttn === ttn
  // A rule that has been given another event since begins anew. A waybill and its payment are one occasion.
  const earlier = store.automationRun
    .where('order', order.id)
    .filter((run) => run.reply?.id === reply?.id && (occasion === 'shipping' || run.event === event))
    .filter(isOfThisParcel)
  for (const automation of automationsFor(store, order)) {
    const { source, name, concerns, conditions = {}, delayMs = 0 } = automation
    if (automation.occasion !== occasion || concerns?.(order) === false) continue
    // Once for an order, however often its status goes back and forth. This also ends rules that set off each other.
    if (earlier.some((run) => run.source === source)) continue
    if (source.startsWith('rule:') && failedCondition({ ...conditions, no_ttn: false }, order)) continue
    if (reply && conditions.reply && conditions.reply !== replyKindOf(reply.text)) continue
    const due = later(at, delayMs)
    const steps = automation.steps.map(
      (step): Step => ({ ...step, status: 'pending', note: '', due_at: withinHours(due, step.hours) }),
    )
    addRun(store, order, { source, rule: name, event, ttn, reply, steps }, at)
  }
}

function wakeRuns({ store, order, at }: OrderNews) {
  for (const run of store.automationRun.where('order', order.id))
    rescheduleSteps(store, run, (step) => step.status === 'pending' && step.awaits_news === true, at)
}

/** Nobody has said yes to it: at Rozetka «На розгляді» and «Очікує оплату» set an order aside. */
const isUnaccepted = ({ marketplace, status }: Pick<OrderFacts, 'marketplace' | 'status'>) =>
  orderPhase({ marketplace, status }) === 'new' || (marketplace === 'rozetka' && ['2', '55'].includes(String(status)))

const OF_PHASE = { shipped: 'in_transit', arrived: 'arrived', done: 'delivered' } as const
const REPLY_DAYS = 14

export const runListeners = [
  on('order.arrived', (heard) => {
    const phase = orderPhase(heard.order)
    if (phase !== 'new' && phase !== 'working') return
    beginRuns(heard, 'new')
    if (!isUnaccepted(heard.order)) beginRuns(heard, 'confirmed')
    if (heard.order.payment_status === 'paid') beginRuns(heard, 'paid')
  }),
  on('order.status', (heard) => {
    const { order, before } = heard
    const past = { ...order, status: before }
    const [was, phase] = [orderPhase(past), orderPhase(order)]
    if (phase === 'working' && isUnaccepted(past) && !isUnaccepted(order)) beginRuns(heard, 'confirmed')
    if (was === phase || phase === 'new' || phase === 'working') return
    if (phase === 'canceled') {
      if (!isRefused(order)) beginRuns(heard, was === 'done' ? 'returned' : 'canceled')
    }
    // What the carrier has told already is no news, also to an automation that was switched on since.
    else if (order.parcel?.category !== OF_PHASE[phase]) beginRuns(heard, OF_PHASE[phase])
  }),
  on('order.parcel', (heard) => {
    const category = heard.order.parcel?.category
    if (!category || category === 'created' || category === heard.before?.category) return
    if (category !== 'delivered' || orderPhase(heard.order) !== 'done') beginRuns(heard, category)
  }),
  // With cash on delivery the carrier collects the rest; any other order is paid once all of it has come.
  on('order.prepaid', (heard) => {
    if (isCashOnDelivery(heard.order.payment_option_name)) beginRuns(heard, 'paid')
  }),
  on('order.paid', (heard) => {
    wakeRuns(heard)
    beginRuns(heard, 'paid')
    if (heard.order.ttn) beginRuns(heard, 'shipping')
  }),
  on('waybill.made', (heard) => {
    wakeRuns(heard)
    beginRuns(heard, 'shipping')
  }),
  on('receipt.issued', wakeRuns),
  on('chat.message', (heard) => {
    const { store, thread, message, at } = heard
    const order = store.order.get(thread.order ?? 0)
    if (!order || !message.text || order.date_created < later(at, -REPLY_DAYS * DAY)) return
    const { isShipped, isCanceled } = orderFacts({ ...order, delivery_status: order.parcel })
    if (isShipped || isCanceled || !['prom', 'rozetka', 'telegram'].includes(thread.marketplace)) return
    beginRuns({ ...heard, order }, 'reply', { id: message.id, text: message.text })
  }),
  on('shop.removed', ({ store, shop }) => {
    for (const { id } of store.automationRun.where('shop_id', shop.id)) store.automationRun.remove(id)
  }),
]
