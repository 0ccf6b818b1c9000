/*
 * Serves the operator's view of one user: recent activity, AI costs and events, business figures
 * and sessions. Each route first turns the operator's call into one made as the asked account, and
 * the helpers then read the store and user of that call. Limits and day counts still come from the
 * operator's own query. For a member of somebody's team the business figures are empty or zero,
 * while visits and AI uses are still reported.
 */
import { orderNoLabel } from '@/core/format'
import type {
  AiCostRecord,
  AiUsageEvent,
  UserActivityEvent,
  UserMetricsReport,
  UserSessionRecord,
} from '@/operator/adminUser'
import { dayStart, kyivDay, timeBefore } from '../core/days'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { type RouteCall, route } from '../core/route'
import { stockWorth } from '../finance/lowStock'
import { accountLines, type DayRange, daysOf, lastDays } from '../finance/reportScope'
import { groupBy, sumLines } from '../finance/sums'
import { visibleRows } from '../stock/stockFacts'
import { askedAccount, callAs, newestFirst, OPERATOR } from './operatorFacts'
import { aiUsesOf, lastLoginOf, usdOf, visitsOf } from './userFigures'

const LONGEST_DAYS = 3_650
const DAYS = field.whole(1, LONGEST_DAYS).default(30)
const LIMIT = field.whole(1, 500).default(100)
const MOST_QUESTIONS = 20

/**
 * Pass the result, not the original call, to the helpers below: they take store and user from it,
 * and the original call belongs to the operator.
 */
const asAsked = (call: RouteCall) => callAs(call, askedAccount(call))

function eventsOf({ store, user }: RouteCall): UserActivityEvent[] {
  // The type is part of the id because orders, AI uses and visits are numbered separately: order 7
  // and visit 7 become order-7 and visit-7.
  const event = (type: string, id: number, created_at: string, details: string) => ({
    id: `${type}-${id}`,
    type,
    details,
    created_at,
  })
  const orders = user.is_sub ? [] : store.order.all()
  return newestFirst([
    ...orders.map((order) =>
      event('order', order.id, order.date_created, `Замовлення ${orderNoLabel(order)} · ${order.marketplace}`),
    ),
    ...aiUsesOf(store, user).map((use) => event('ai', use.id, use.created_at, use.question ?? `AI: ${use.feature}`)),
    ...visitsOf(store, user).map((visit) =>
      event('visit', visit.id, visit.started_at, `Відкрив кабінет · ${visit.ip}`),
    ),
  ])
}

/** The business is the owner's: a member of his team has no figures of his own. */
const linesOf = (call: RouteCall, range: DayRange) => (call.user.is_sub ? [] : accountLines(call, range))

/**
 * Daily figures start at the given day, monthly ones cover the whole life of the account.
 */
function historyOf(call: RouteCall, from: string): Pick<UserMetricsReport, 'daily' | 'monthly'> {
  const today = kyivDay(call.now)
  // An empty string sorts before any day, which leaves the start of the range open.
  const lines = linesOf(call, { from: '', to: today })
  const uses = aiUsesOf(call.store, call.user)
  const dayLines = groupBy(lines, ({ day }) => day)
  const dayUses = groupBy(uses, ({ created_at }) => kyivDay(created_at))
  // Days compare correctly as text, so sorting finds the earliest one with either a sale or an AI
  // use. With sales from 2024-03-05 and a first AI use on 2024-03-02, history starts on
  // 2024-03-02.
  const [firstDay = today] = [...dayLines.keys(), ...dayUses.keys()].sort()
  // Takes one day or all days of a month. A day missing from either map adds nothing, so quiet
  // days need no special case.
  const figures = (days: string[]) => {
    const { revenue, orders } = sumLines(days.flatMap((day) => dayLines.get(day) ?? []))
    return { revenue, orders, ai_cost_usd: usdOf(days.flatMap((day) => dayUses.get(day) ?? [])) }
  }
  // Without this, firstDay would fall back to today and an account with no history would get a row
  // for today.
  if (lines.length + uses.length === 0) return { daily: [], monthly: [] }
  // If life starts on 2024-01-20 and the range on 2024-03-01, daily begins on 2024-03-01 while
  // monthly still lists March, February and January, newest first.
  const life = daysOf({ from: firstDay, to: today })
  return {
    daily: life.filter((day) => day >= from).map((date) => ({ date, ...figures([date]) })),
    monthly: [...groupBy(life, (day) => day.slice(0, 7))]
      .map(([month, days]) => ({ month, ...figures(days) }))
      .reverse(),
  }
}

function reportOf(call: RouteCall, days: number): UserMetricsReport {
  const { store, user, now } = call
  const range = lastDays(days, now)
  const since = dayStart(range.from)
  const sums = sumLines(linesOf(call, range))
  const stock = user.is_sub ? { atCost: 0, atRetail: 0 } : stockWorth(call, 'all')
  const allVisits = visitsOf(store, user)
  // A visit counts by when it was last seen, so one that began before the range and ran into it is
  // included with its full length.
  const visits = allVisits.filter(({ last_seen_at }) => last_seen_at >= since)
  // Rounded after summing, so short visits are not lost one by one: three visits of 20 seconds
  // make 1 minute, not 0. The average further down divides by at least 1, which keeps it at 0 when
  // there are no visits.
  const minutes = Math.round(
    sumOf(visits, (one) => (Date.parse(one.last_seen_at) - Date.parse(one.started_at)) / 60_000),
  )
  // Newest first matters for recent_questions, which skips uses without a question and then keeps
  // the first MOST_QUESTIONS.
  const uses = newestFirst(aiUsesOf(store, user, since))
  return {
    user: {
      id: user.id,
      email: user.email,
      full_name: user.full_name ?? '',
      phone: user.phone ?? '',
      last_login_at: lastLoginOf(store, user),
    },
    shops_count: user.is_sub ? 0 : store.shop.all().length,
    business: {
      revenue_uah: sums.revenue,
      profit_uah: sums.has_costs ? sums.profit : 0,
      orders_count: sums.orders,
      products_count: user.is_sub ? 0 : visibleRows(store).length,
      stock_value_uah: stock.atCost,
      stock_value_retail_uah: stock.atRetail,
      commission_uah: sums.breakdown.commission.amount,
    },
    activity: {
      sessions_count: visits.length,
      total_time_minutes: minutes,
      avg_session_minutes: Math.round(minutes / (visits.length || 1)),
      first_login_at: allVisits.at(-1)?.signed_in_at ?? null,
    },
    ai_usage: {
      total_cost_usd: usdOf(uses),
      total_count: uses.length,
      breakdown: [...groupBy(uses, ({ feature }) => feature)].map(([feature, own]) => ({
        feature,
        count: own.length,
        cost_usd: usdOf(own),
      })),
      recent_questions: uses
        .flatMap(({ question, created_at }) => (question ? { question, created_at } : []))
        .slice(0, MOST_QUESTIONS),
    },
    ...historyOf(call, range.from),
  }
}

function deviceKind(agent: string) {
  // Phones must be tested first, because the next pattern matches any Android. Android without a
  // later Mobile counts as a tablet, and an agent that matches neither pattern, even an empty one,
  // as a desktop.
  if (/iPhone|Android.*Mobile/.test(agent)) return 'mobile'
  return /iPad|Android/.test(agent) ? 'tablet' : 'desktop'
}

export default [
  route('GET /api/admin/users/:id/activity', { ...OPERATOR, query: { limit: LIMIT } }, (call) => {
    const own = asAsked(call)
    // The limit applies after the kinds of events are merged and sorted, so many recent visits can
    // push all orders out of the answer.
    return { user: { id: own.user.id, email: own.user.email }, events: eventsOf(own).slice(0, call.query.limit) }
  }),

  route('GET /api/admin/users/:id/ai-cost', { ...OPERATOR, query: { days: DAYS } }, (call): AiCostRecord => {
    const { store, user, now } = asAsked(call)
    // This window runs back from the present moment, while reportOf starts at the beginning of a
    // day, so the two can give different totals for the same number of days.
    const uses = aiUsesOf(store, user, timeBefore(now, call.query.days))
    const features = [...groupBy(uses, ({ feature }) => feature)].map(([feature, own]) => [feature, usdOf(own)])
    return { total_cost_usd: usdOf(uses), by_feature: Object.fromEntries(features), events_count: uses.length }
  }),

  route('GET /api/admin/users/:id/ai-events', { ...OPERATOR, query: { days: DAYS, limit: LIMIT } }, (call) => {
    const { store, user, now } = asAsked(call)
    const uses = newestFirst(aiUsesOf(store, user, timeBefore(now, call.query.days)))
    const items: AiUsageEvent[] = uses.slice(0, call.query.limit)
    // The count is taken after the cut, so it is the number of items returned and never exceeds
    // the limit.
    return { count: items.length, items }
  }),

  route('GET /api/admin/users/:id/billing-metrics', { ...OPERATOR, query: { period_days: DAYS } }, (call) =>
    reportOf(asAsked(call), call.query.period_days),
  ),

  route('GET /api/admin/users/:id/sessions', { ...OPERATOR, query: { limit: LIMIT } }, (call) => {
    const { store, user } = asAsked(call)
    // The cut relies on visitsOf giving the newest first, as does first_login_at in reportOf,
    // which reads the last element.
    const sessions = visitsOf(store, user)
      .slice(0, call.query.limit)
      .map(
        ({ id, user_agent, ip, requests_count, started_at, last_seen_at }): UserSessionRecord => ({
          id,
          device: deviceKind(user_agent),
          user_agent,
          ip,
          requests_count,
          started_at,
          last_seen_at,
        }),
      )
    return { sessions }
  }),
]
