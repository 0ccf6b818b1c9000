/*
 * Sums up a list of calls: totals, waiting and talking times, callbacks, load by hour, sales and a
 * row for each extension. `analyticsOf` splits the calls and passes the answered incoming ones to
 * `ordersByCall`, whose map gives both the overall conversion and the conversions in `managersOf`.
 * The calls must come newest first, because that order decides which call is credited with a sale.
 */
import type { CallsAnalyticsRecord, ManagerCalls } from '@/conversations/call'
import { kyivClock } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { ordersOfPhone } from './callAi'
import { type CallFacts, isMissed, isUnreturned, secondsAfter, secondsBetween, talkSeconds } from './callFacts'
import { managerName } from './callViews'

const CONVERSION_SECONDS = 48 * 3600

const sum = (numbers: readonly number[]) => numbers.reduce((all, one) => all + one, 0)
/**
 * Null means there was nothing to average, while `percent` gives 0 for an empty whole.
 */
const average = (numbers: readonly number[]) => (numbers.length ? Math.round(sum(numbers) / numbers.length) : null)
const percent = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

function median(numbers: readonly number[]): number | null {
  const sorted = numbers.toSorted((one, other) => one - other)
  // Takes the one middle value of an odd count and the two of an even one: four numbers give
  // `slice(1, 3)`, five give `slice(2, 3)`. An empty list ends as null.
  return average(sorted.slice(Math.floor((sorted.length - 1) / 2), Math.floor(sorted.length / 2) + 1))
}
/** Each order counts for one call alone: the last answered incoming one of the 48 hours before it. */
function ordersByCall(store: Store, answered: readonly CallFacts[], isShopShown: (shop: number) => boolean) {
  // Newer calls come first and claim their orders here. With calls on Monday and Tuesday at 10:00
  // and an order on Tuesday at 12:00, Tuesday's call gets it and Monday's does not.
  const counted = new Set<OrderFacts>()
  const byCall = new Map<number, OrderFacts[]>()
  for (const { id, phone, started_at } of answered) {
    const until = secondsAfter(started_at, CONVERSION_SECONDS)
    const orders = ordersOfPhone(store, phone)
      .filter(({ date_created }) => date_created >= started_at && date_created <= until)
      .filter((order) => !counted.has(order) && isSale(order) && isShopShown(order.shop_id))
    for (const order of orders) counted.add(order)
    // Calls without a sale stay out, so the size of the map is the number of converted calls.
    if (orders.length > 0) byCall.set(id, orders)
  }
  return byCall
}

function managersOf(store: Store, calls: readonly CallFacts[], byCall: ReadonlyMap<number, unknown>): ManagerCalls[] {
  // Calls without an extension share the empty key and form one group.
  const keyOf = ({ internal_number }: CallFacts) => internal_number ?? ''
  const rows = [...new Set(calls.map(keyOf))].map((key): ManagerCalls => {
    const own = calls.filter((call) => keyOf(call) === key)
    // Zero stands for a call not answered or not yet over; a finished talk has at least 1 second,
    // so none is dropped.
    const talks = own.map(talkSeconds).filter(Boolean)
    return {
      key,
      name: (own[0] && managerName(store, own[0])) ?? (key ? `вн. ${key}` : 'Без менеджера'),
      internal_number: key || null,
      calls: own.length,
      answered: talks.length,
      missed: own.filter(isMissed).length,
      talk_sec: sum(talks),
      avg_talk_sec: average(talks) ?? 0,
      conversions: own.filter(({ id }) => byCall.has(id)).length,
    }
  })
  // The group without an extension goes last whatever its size; the others go by number of calls.
  return rows.sort((one, other) => Number(!one.key) - Number(!other.key) || other.calls - one.calls)
}

/** `calls`: newest first. */
export function analyticsOf(
  store: Store,
  calls: readonly CallFacts[],
  isShopShown: (shop: number) => boolean,
): Omit<CallsAnalyticsRecord, 'connected'> {
  const incoming = calls.filter(({ direction }) => direction === 'in')
  // A call still ringing is neither missed nor answered, so these two lists may add up to less
  // than `incoming`.
  const missed = incoming.filter(isMissed)
  const answered = incoming.filter(({ answered_at }) => answered_at)
  // In minutes, and only for calls that were returned: 90 seconds give 1.5.
  const delays = missed.flatMap(({ started_at, returned_at }) =>
    returned_at ? secondsBetween(started_at, returned_at) / 60 : [],
  )
  const byCall = ordersByCall(store, answered, isShopShown)
  const orders = [...byCall.values()].flat()
  const hours = Array.from({ length: 24 }, (_, h) => ({ h, incoming: 0, missed: 0 }))
  for (const call of incoming) {
    // `parseInt` stops at the first character that is not a digit, so "14:05" would give 14.
    const hour = hours[Number.parseInt(kyivClock(call.started_at), 10)]
    if (hour) hour.incoming++
    if (hour && isMissed(call)) hour.missed++
  }
  return {
    total: calls.length,
    incoming: incoming.length,
    outgoing: calls.length - incoming.length,
    missed: missed.length,
    missed_pct: percent(missed.length, incoming.length),
    unreturned: missed.filter(isUnreturned).length,
    callback_median_min: median(delays),
    callbacks: delays.length,
    avg_wait_sec: average(
      answered.map(({ started_at, answered_at }) => secondsBetween(started_at, answered_at ?? started_at)),
    ),
    avg_talk_sec: average(calls.map(talkSeconds).filter(Boolean)),
    conversion: {
      pct: percent(byCall.size, answered.length),
      converted: byCall.size,
      answered_in: answered.length,
      revenue: rounded(sum(orders.map(({ amount_total }) => amount_total))),
      orders: orders.length,
    },
    hours,
    managers: managersOf(store, calls, byCall),
  }
}
