import { isCashOnDelivery } from '@/core/vocab/payments'
import { DAY, HOUR, later } from '../core/days'
import type { Store } from '../core/facts'
import {
  attachWaybill,
  changeStatus,
  type OrderFacts,
  receiveRest,
  returnByHand,
  saveParcel,
  startCustomerReturn,
  trackParcel,
  trackReturn,
} from '../orders/orderFacts'
import { issueReceipt } from '../payments/receiptFacts'
import type { DemoDelivery } from './deliveries'
import type { Codes } from './marketplaces'
import { digits, pick, type Random } from './people'

/** What becomes of an order. Its steps are replayed up to now, so a young order stands where its age puts it. */
export type Fate =
  | 'delivered'
  | 'canceled'
  /** Nobody has sent it yet. */
  | 'waits'
  | 'unaccepted'
  | 'custom'
  | 'labelled'
  /** It lies at the branch. */
  | 'uncollected'
  | 'refused'
  | 'coming_back'
  | 'back_at_branch'
  | 'back_received'
  | 'back_by_hand'
  | 'handed_over'
  | 'customer_waits'
  | 'customer_returned'

/** For the oldest orders: one in seven ends without a sale. */
export function usualFate(random: Random): Fate {
  const chance = random()
  if (chance < 0.06) return 'canceled'
  if (chance < 0.135) return 'refused'
  return chance < 0.145 ? 'customer_returned' : 'delivered'
}

/** For orders younger than so many days: the chances up to which each fate is theirs. */
const YOUNG: [days: number, fates: Partial<Record<Fate, number>>][] = [
  [0.6, { unaccepted: 0.6, waits: 1 }],
  [2, { unaccepted: 0.08, waits: 0.4, labelled: 0.58, canceled: 0.63, delivered: 1 }],
  [5, { waits: 0.07, labelled: 0.12, canceled: 0.19, delivered: 1 }],
]
export function recentFate(random: Random, daysAgo: number): Fate {
  const chance = random()
  const [, fates = {}] = YOUNG.find(([days]) => daysAgo < days) ?? []
  const [fate] = Object.entries(fates).find(([, upTo]) => chance < upTo) ?? []
  return (fate as Fate | undefined) ?? usualFate(random)
}

/** Something that happens at a moment, once all before it has happened. */
export interface DemoEvent {
  /** In ms. */
  at: number
  run: (store: Store, at: string) => void
}
type Step = (store: Store, order: OrderFacts, at: string) => unknown

interface Life {
  random: Random
  /** In ms, like `created`. */
  now: number
  id: number
  created: number
  codes: Codes
  delivery: DemoDelivery
}

/** In hours of UTC: in Kyiv from nine to eight in winter, an hour later in summer. */
const WORK = { begins: 7, ends: 18 }

/** What comes up at night is done in the first two hours of the next morning, in the order in which it came. */
function inWorkingHours(time: number): number {
  const night = (24 - WORK.ends + WORK.begins) * HOUR
  const sinceClosing = (time - WORK.ends * HOUR) % DAY
  return sinceClosing < night ? time - sinceClosing + night + (sinceClosing / night) * 2 * HOUR : time
}

/** All that happens to an order after its arrival, as far as it has happened by now. */
export function eventsOf(fate: Fate, { random, now, id, created, codes, delivery }: Life): DemoEvent[] {
  const events: DemoEvent[] = []
  let clock = created
  /** About so many hours after the step before. */
  const then = (hours: number, step: Step) => {
    clock = inWorkingHours(clock + hours * HOUR * (0.6 + random() * 0.8))
    if (clock > now) return
    events.push({
      at: clock,
      run: (store, at) => {
        const order = store.order.get(id)
        if (order) step(store, order, at)
      },
    })
  }
  /** Stations that leave no trace once an order has gone on: long finished ones skip them. */
  const isOld = created < now - 45 * DAY
  const inPassing = (hours: number, step: Step) => {
    if (isOld) clock += hours * HOUR
    else then(hours, step)
  }
  const goTo = (stage: keyof Codes): Step => {
    const code = codes[stage].length > 0 ? pick(random, codes[stage]) : null
    return (store, order, at) => {
      const isUntrue = code === 'paid' && order.payment_status !== 'paid'
      return code && changeStatus(store, order, isUntrue ? 'received' : code, at)
    }
  }

  function send() {
    const ttn = delivery.ttn()
    then(4, (store, order, at) => {
      const scheduled_at = later(at, 2 * DAY)
      attachWaybill(store, order, { ttn, delivery_type: delivery.type, raw: delivery.raw, scheduled_at }, at)
    })
    const isPrinted = random() < 0.75
    inPassing(0.5, (store, order, at) => isPrinted && saveParcel(store, order, { ttn_printed: true }, at))
    if (fate === 'labelled') return
    then(1, (store, order, at) => {
      const waybill_printed_at = isPrinted ? at : null
      saveParcel(store, order, { ttn_printed: isPrinted }, at, { packed_at: at, waybill_printed_at })
    })
  }

  function travel() {
    inPassing(4, (store, order, at) => {
      trackParcel(store, order, { category: 'in_transit', label: `Відправлення прямує до м. ${cityOf(order)}` }, at)
    })
    inPassing(0.2, goTo('shipped'))
    inPassing(34, (store, order, at) => {
      const paidFrom = Date.parse(at) + 7 * DAY
      const paid_from = new Date(paidFrom).toISOString().slice(0, 10)
      const storage_price = 10 * Math.max(0, Math.floor((now - paidFrom) / DAY) + 1)
      trackParcel(store, order, { category: 'arrived', label: 'Прибув у відділення', paid_from, storage_price }, at)
    })
    inPassing(0.2, goTo('arrived'))
  }

  function comeBack() {
    then(50, (store, order, at) => {
      trackParcel(store, order, { category: 'refused', label: 'Відмова від отримання' }, at)
    })
    then(2, goTo('canceled'))
    if (fate === 'coming_back') return
    then(40, (store, order, at) => trackReturn(store, order, 'at_branch', at))
    if (fate === 'back_at_branch') return
    if (fate === 'back_by_hand') then(20, returnByHand)
    else then(22, (store, order, at) => trackReturn(store, order, 'received_back', at, fate === 'back_received'))
  }

  function endWell() {
    const hasReceipt = random() < 0.93
    then(26, (store, order, at) => {
      const news = { category: 'delivered', label: 'Відправлення отримано', actual_at: at } as const
      const received = trackParcel(store, order, news, at)
      const payer = isCashOnDelivery(order.payment_option_name) ? 'carrier' : 'marked'
      if (order.payment_status !== 'paid') receiveRest(store, received, payer, at)
    })
    if (fate === 'handed_over') return then(5, goTo('canceled'))
    then(1, goTo('done'))
    then(1, (store, order, at) => {
      const isOverdue = Date.parse(at) < now - 9 * DAY
      // What a first sync brings was sold before this service could issue its receipt.
      if (
        order.loaded_at ||
        order.has_fiscal_external ||
        order.shop_id === 2 ||
        !(hasReceipt && (isOverdue || random() < 0.7))
      )
        return
      issueReceipt(store, order, { kind: 'sale', number: receiptNumber(random) }, at)
    })
    if (fate !== 'customer_waits' && fate !== 'customer_returned') return
    then(40, (store, order, at) => {
      const isWaiting = fate === 'customer_waits'
      const ttn = isWaiting ? `2045${digits(random, 10)}` : null
      const reason = pick(random, ['Не підійшов розмір', 'Очікував інший колір', 'Дефект упаковки'])
      startCustomerReturn(store, order, { ttn, reason, now: !isWaiting }, at)
    })
  }

  if (fate === 'unaccepted') return events
  if (fate === 'canceled') {
    then(7, goTo('canceled'))
    return events
  }
  inPassing(3, goTo('accepted'))
  if (fate === 'custom')
    then(1, (store, order, at) => changeStatus(store, order, pick(random, ['custom-129', 'custom-142']), at))
  if (fate === 'custom' || fate === 'waits') return events
  send()
  if (fate === 'labelled') return events
  travel()
  if (fate === 'uncollected') return events
  if (BACK.includes(fate)) comeBack()
  else endWell()
  return events
}
const BACK: Fate[] = ['refused', 'coming_back', 'back_at_branch', 'back_received', 'back_by_hand']
const cityOf = ({ delivery_address }: OrderFacts) => delivery_address.replace(/^\d{5}, м\. /, '').split(',')[0] ?? ''

export const receiptNumber = (random: Random) => digits(random, 10)
