import { failedCondition } from '@/automations/conditions'
import { isSameValue } from '@/core/merged'
import { isSentBack } from '@/core/vocab/delivery'
import { orderPhase, orderStage } from '@/core/vocab/orderPhases'
import { newParcel } from '@/orders/owes'
import { DAY, HOUR, later } from '../core/days'
import { type Due, DueStep } from '../core/due'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { isComingBack, isSentAnew, type OrderFacts } from '../orders/orderFacts'
import { owedFor } from '../orders/orderState'
import { doubtsOf } from '../orders/sendingDoubts'
import { tellingShop } from '../shops/cabinets'
import { disconnectedText } from '../shops/shopFacts'
import { type Automation, automationsFor, isToBuyer } from './automations'
import { askBeforeSending, askToPay, sendText, tellWaybill, writeInChat } from './buyerActions'
import { hasAskedToCancel, hasComplained, isAnswered, replyKindOf, WISH } from './conditions'
import {
  AFTER_PAYMENT,
  acceptOrder,
  cancelOrder,
  completeOrder,
  giveReceipt,
  makeWaybill,
  takeOrder,
} from './orderActions'
import { type Acting, type Outcome, skipped, waiting } from './outcome'
import { moveParcel } from './parcelTrips'
import { type Action, nextTime, type RunFacts, type Step, SWITCHED_OFF, saveRun, withinHours } from './runFacts'
import { alertEverywhere, leaveFailed, pushToPhone, setTask, writeInTelegram } from './sellerActions'
import { isTaskOpen, WAYBILL_TASK } from './taskEnds'

const ACTIONS: Record<Action['type'], (acting: Acting) => Outcome> = {
  chat: writeInChat,
  sms: sendText,
  sms_ttn: tellWaybill,
  pay: askToPay,
  telegram: writeInTelegram,
  push: pushToPhone,
  alert: alertEverywhere,
  task: setTask,
  ttn: makeWaybill,
  cancel: cancelOrder,
  accept: acceptOrder,
  take: takeOrder,
  complete: completeOrder,
  receipt: giveReceipt,
}

const BEFORE_DELIVERY = ['new', 'confirmed', 'in_transit', 'arrived', 'reply']
const ENDINGS = ['canceled', 'refused', 'returned']
const LONGEST_WAIT = 14 * DAY

/**
 * The step's action as it is wanted by now: the seller may have corrected a text that waits for its time. Those that
 * still stand in the rule stay themselves, whatever was added or removed before them: else a buyer would get one twice.
 */
function actionNow(automation: Automation, { steps }: RunFacts, { action }: Step): Action | undefined {
  const ofType = (some: readonly Pick<Step, 'action'>[]) =>
    some.map((one) => one.action).filter(({ type }) => type === action.type)
  const [begun, now] = [ofType(steps), ofType(automation.steps)]
  const isIn = (some: readonly Action[], one: Action) => some.some((other) => isSameValue(other, one))
  if (isIn(now, action)) return action
  return now.filter((one) => !isIn(begun, one))[begun.filter((one) => !isIn(now, one)).indexOf(action)]
}

/** By an earlier version, the receipt was a step of what is done as Prom's parcels are delivered. */
const sourceOf = ({ source }: RunFacts, { action }: Step) =>
  source === 'routine:delivered_prom' && action.type === 'receipt' ? 'routine:receipt_prom' : source

/** Why this step has no sense any more; nothing when it has. */
const staleReason = (store: Store, automation: Automation, run: RunFacts, step: Step, order: OrderFacts) =>
  whyRunIsOver(automation, run, step, order) ??
  whyUnwanted(store, run, step, order) ??
  whyOrderIsOver(automation, run, step, order) ??
  whyUnfit(automation, run, order)

const tellsNumber = ({ type, text }: Action) => type === 'sms_ttn' || text?.includes('{ТТН}') === true
const had = ({ steps }: RunFacts, type: Action['type'], status: Step['status']) =>
  steps.some((one) => one.action.type === type && one.status === status)

function whyRunIsOver({ occasion }: Automation, run: RunFacts, { action }: Step, order: OrderFacts): string | null {
  const isOfWaybill = occasion === 'shipping'
  if (!isOfWaybill && occasion !== run.event) return 'Автоматизації дали іншу подію'
  // The next parcel begins runs of its own.
  const isOfParcel = isOfWaybill || BEFORE_DELIVERY.includes(run.event) || isToBuyer(action.type)
  if (isOfParcel && run.ttn && run.ttn !== order.ttn) return 'Цієї ТТН у замовленні вже немає'
  // The steps after a cancellation tell of it.
  if (had(run, 'cancel', 'failed') || had(run, 'cancel', 'skipped'))
    return 'Решту дій пропущено: замовлення не скасовано'
  const isGivenUp = run.steps.some((one) => one.action.type === 'ttn' && one.status === 'failed' && !one.again_at)
  if (isGivenUp && tellsNumber(action)) return 'Повідомлення не надіслано: немає ТТН'
  return null
}

/** He is neither thanked, asked to pay nor reminded; but the number of a parcel that comes all the same he has to know. */
function whyUnwanted(store: Store, run: RunFacts, { action }: Step, order: OrderFacts): string | null {
  const { event, reply } = run
  if (reply && replyKindOf(reply.text) === 'question' && isAnswered(store, order, reply.id))
    return 'Покупцю вже відповіли'
  if (!isToBuyer(action.type)) return null
  const isWish = event === 'delivered' && !action.text?.includes('{чек}')
  if (isWish && hasComplained(store, order, run.created_at)) return 'Покупець писав уже після отримання'
  if (!hasAskedToCancel(store, order)) return null
  if (event === 'arrived' && order.parcel?.category === 'arrived') return 'Покупець пише, що не забере посилку'
  return ['new', 'confirmed'].includes(event) && !tellsNumber(action) ? WISH : null
}

function whyOrderIsOver({ isLasting }: Automation, run: RunFacts, { action }: Step, order: OrderFacts): string | null {
  const phase = orderPhase(order)
  const parcel = order.parcel?.category
  const isForBuyer = isToBuyer(action.type)
  const isEnding = ENDINGS.includes(run.event)
  if (phase === 'canceled' && !isEnding && !had(run, 'cancel', 'done')) return 'Замовлення скасовано'
  if (phase !== 'canceled' && run.event === 'canceled') return 'Замовлення відновлено'
  // «Підтвердіть замовлення» would come after «Відправлено».
  const isLate = run.event === 'new' && ['chat', 'sms'].includes(action.type) && order.ttn
  if (isLate && !tellsNumber(action)) return 'Замовлення вже зібрано'
  // A payment on delivery comes with the parcel: «Замовлення зібрали» would reach the buyer who holds it already.
  if (!isLasting && (BEFORE_DELIVERY.includes(run.event) || (run.event === 'paid' && isForBuyer))) {
    if ((phase === 'done' && !isSentAnew(order)) || parcel === 'delivered') return 'Покупець уже забрав посилку'
    if (isSentBack(parcel)) return 'Покупець відмовився від посилки'
  }
  return isForBuyer && !isEnding && (isComingBack(order) || isSentBack(parcel)) ? 'Покупець повертає товар' : null
}

function whyUnfit({ isStill, conditions }: Automation, run: RunFacts, order: OrderFacts): string | null {
  // The run's own steps may have changed what its conditions ask.
  if (run.steps.some(({ status }) => status === 'done')) return null
  const stage = orderStage(order)
  const hasMoved = run.event === 'new' ? stage !== 'new' : !['new', 'working'].includes(stage)
  if (isStill && hasMoved) return 'Статус замовлення вже змінився'
  const failed = failedCondition(conditions ?? {}, order)
  return failed && `Не підходить: ${failed}`
}

/** The mark "paid" was taken off again: the buyer hears of the payment once it has really come. */
const isPaymentAwaited = ({ occasion }: Automation, { action }: Step, { payment_status, prepaid }: OrderFacts) =>
  occasion === 'paid' && isToBuyer(action.type) && payment_status !== 'paid' && prepaid === 0

function changeOf({ status, note, until }: Outcome, run: RunFacts, step: Step): Partial<Step> {
  if (status !== 'pending') return { status, note }
  // A sale that is paid later still needs its receipt.
  const isPatient = step.action.type === 'receipt'
  if (!until && !isPatient && step.awaits_news && step.due_at > later(run.created_at, LONGEST_WAIT)) {
    const end = `${note} — не дочекались за 14 днів`
    // The order is still there, and nobody else would think of it.
    return step.action.type === 'ttn' ? refuse(409, end) : { status: 'skipped', note: end }
  }
  return { status, note, awaits_news: !until, due_at: withinHours(until ?? later(step.due_at, DAY), step.hours) }
}

/** A provider or a marketplace that is down takes the message later. */
const RETRY_HOURS = [1, 3, 12]
/** A sale needs its parcel and its receipt, and its marketplace counts the hours, however long the outage was. */
const NEEDED: readonly Action['type'][] = ['accept', 'take', 'complete', 'receipt', 'ttn']
function retryOf({ action, retries = 0, hours }: Step, run: RunFacts, at: string): Partial<Step> {
  const isForBuyer = isToBuyer(action.type)
  // The number of a parcel is worth telling until the buyer has that.
  const isNeeded = NEEDED.includes(action.type) || (isForBuyer && tellsNumber(action))
  const pause = isNeeded && at < later(run.created_at, LONGEST_WAIT) ? 1 : isForBuyer ? RETRY_HOURS[retries] : undefined
  return pause ? { again_at: withinHours(later(at, pause * HOUR), hours), retries: retries + 1 } : {}
}

/** Whoever goes on with the orders of a marketplace in its own cabinet would do these twice. */
const AT_MARKETPLACE: readonly Action['type'][] = ['accept', 'take', 'complete', 'cancel', 'ttn']
const disconnectedFrom = (store: Store, order: OrderFacts) =>
  disconnectedText(store.shop.get(tellingShop(store, order)), order.marketplace)

/** The run's next step, done as of the time when it was due. */
function stepOf(run: RunFacts): DueStep {
  const position = run.steps.findIndex((one) => nextTime(one) === run.run_at)
  const step = run.steps[position]
  if (!step) throw new Error(`Run ${run.id} waits without a waiting step`)
  const at = run.run_at
  function note(store: Store, change: Partial<Step>) {
    // The action may have woken the run's other steps.
    const fresh = store.automationRun.get(run.id) ?? run
    saveRun(
      store,
      fresh,
      fresh.steps.map((one, index) => (index === position ? { ...one, again_at: undefined, ...change } : one)),
      at,
    )
  }
  const outcomeOf = (store: Store, order: OrderFacts, origin: string): Outcome => {
    const automation = automationsFor(store, order).find(({ source }) => source === sourceOf(run, step))
    // Nothing is missed while it is off: it may be on again once the payment comes.
    if (!automation)
      return step.action.type === 'receipt' && owedFor(order).isDue ? AFTER_PAYMENT : skipped(SWITCHED_OFF)
    const action = actionNow(automation, run, step)
    if (!action) return skipped('Цю дію прибрали з автоматизації')
    // Whoever has ticked its task off has seen to the parcel otherwise.
    if (action.type === 'ttn' && step.status === 'failed' && !isTaskOpen(store, order, WAYBILL_TASK))
      return skipped('Задачу «Створити ТТН вручну» вже закрито')
    const wanted = { ...step, action }
    const stale = staleReason(store, automation, run, wanted, order)
    if (stale) return skipped(stale)
    if (isPaymentAwaited(automation, wanted, order)) return waiting('Повідомлення чекає на оплату')
    const disconnected = AT_MARKETPLACE.includes(action.type) && disconnectedFrom(store, order)
    if (disconnected) refuse(409, disconnected)
    const acting = { store, order, action, run, origin, at }
    const twin = automation.isPromise && doubtsOf(store, order).find(({ about }) => about === 'twin')
    if (twin) return skipped(twin.text)
    return automation.isPromise && newParcel(order).isUnpaid ? askBeforeSending(acting) : ACTIONS[action.type](acting)
  }
  return new DueStep(
    (store, origin) => {
      const order = store.order.get(run.order)
      if (!order) return note(store, skipped('Замовлення видалено'))
      note(store, changeOf(outcomeOf(store, order, origin), run, step))
    },
    (store, reason) => {
      note(store, { status: 'failed', note: reason, due_at: at, ...retryOf(step, run, at) })
      const order = store.order.get(run.order)
      // What the seller has disconnected himself he hears of once.
      if (order && !(step.retries && reason === disconnectedFrom(store, order)))
        leaveFailed({ store, order, action: step.action, run, origin: '', at }, reason)
    },
  )
}

/**
 * Runs and parcels take turns in the order of their times: after an hour without a request the buyer must still get
 * the waybill's number before the parcel is collected.
 */
export const runAutomations: Due = ({ store, at }) => {
  const [run] = store.automationRun
    .where('status', 'pending')
    .filter(({ run_at }) => run_at <= at)
    .sort((one, other) => one.run_at.localeCompare(other.run_at) || one.id - other.id)
  const [trip] = store.parcelTrip
    .where('is_moving', true)
    .filter(({ next_at }) => next_at <= at)
    .sort((one, other) => one.next_at.localeCompare(other.next_at))
  if (run && (!trip || run.run_at <= trip.next_at)) return stepOf(run)
  if (!trip) return undefined
  return new DueStep(
    (own) => moveParcel(own, trip),
    (own) => own.parcelTrip.remove(trip.id),
  )
}
