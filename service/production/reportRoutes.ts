import type {
  ExpiringBatches,
  ExpiringBatchRecord,
  ProductionExpensesRecord,
  ProductionOrderRecord,
  WorkerOutputRecord,
} from '@/production/records'
import { USUAL_EXPIRY_ALERT_DAYS } from '@/stock/stock'
import { DAY, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { route } from '../core/route'
import { activeBatches } from '../stock/batchFacts'
import { visibleRows } from '../stock/stockFacts'
import { RIGHT } from './asked'
import { goodsKey } from './recipeFacts'

const TREND_MONTHS = 6
const PERIOD = { from: field.day(), to: field.day() }
interface Period {
  from: string
  to: string
}
const isIn = (day: string, { from, to }: Period) => day >= from && day <= to

/** Without the cost of parts that were made here too: it is that of the orders which have made them. */
function doneIn(store: Store, period: Period): ProductionOrderRecord[] {
  const done = store.productionOrder.where('status', 'done')
  const made = new Set(done.map(({ finished_sku }) => goodsKey(store, finished_sku)))
  return done
    .filter(({ completed_at }) => completed_at && isIn(kyivDay(completed_at), period))
    .map((order) => {
      const parts = sumOf(order.consumption, (line) =>
        made.has(goodsKey(store, line.material_code)) ? line.line_cost : 0,
      )
      return { ...order, material_cost: order.material_cost - parts, total_cost: order.total_cost - parts }
    })
}
const paidIn = (store: Store, period: Period) =>
  sumOf(store.rawPayment.all(), ({ paid_at, amount }) => (isIn(paid_at, period) ? amount : 0))

type Figure = 'total_cost' | 'material_cost' | 'labor_cost' | 'overhead_cost' | 'good_qty' | 'scrap_qty'
const total = (orders: readonly ProductionOrderRecord[], figure: Figure) => sumOf(orders, (order) => order[figure])

/** "YYYY-MM", the present month last. */
function trendMonths(now: Date): string[] {
  const today = new Date(kyivDay(now))
  return Array.from({ length: TREND_MONTHS }, (_, place) => {
    const month = today.getUTCMonth() - (TREND_MONTHS - 1 - place)
    return new Date(Date.UTC(today.getUTCFullYear(), month)).toISOString().slice(0, 7)
  })
}

export default [
  route(
    'GET /api/production/expenses',
    { ...RIGHT, query: PERIOD },
    ({ store, query, now }): ProductionExpensesRecord => {
      const done = doneIn(store, query)
      return {
        purchases_total: paidIn(store, query),
        production: {
          total: total(done, 'total_cost'),
          orders_count: done.length,
          material_cost: total(done, 'material_cost'),
          labor_cost: total(done, 'labor_cost'),
          overhead_cost: total(done, 'overhead_cost'),
        },
        months: trendMonths(now).map((month) => {
          const period = { from: `${month}-01`, to: `${month}-31` }
          return { month, purchases: paidIn(store, period), output: total(doneIn(store, period), 'total_cost') }
        }),
      }
    },
  ),
  route('GET /api/production/worker-output', { ...RIGHT, query: PERIOD }, ({ store, query }) => {
    const done = doneIn(store, query)
    const workers = [...new Set(done.map((order) => order.assignee_id))].map((assignee_id): WorkerOutputRecord => {
      const own = done.filter((order) => order.assignee_id === assignee_id)
      return {
        assignee_id,
        name: own.at(-1)?.assignee_name ?? 'Без виконавця',
        good_qty: total(own, 'good_qty'),
        scrap_qty: total(own, 'scrap_qty'),
        cost: total(own, 'total_cost'),
      }
    })
    return { workers: workers.sort((a, b) => b.good_qty - a.good_qty) }
  }),
  route('GET /api/production/expiring', RIGHT, ({ store, now }): ExpiringBatches => {
    const today = Date.parse(kyivDay(now))
    const items = visibleRows(store).flatMap((row) =>
      activeBatches(row.batches).flatMap(({ id, qty_remaining, expires_at }): ExpiringBatchRecord[] => {
        if (!expires_at) return []
        const days_left = Math.round((Date.parse(expires_at) - today) / DAY)
        if (days_left > (row.expiry_alert_days ?? USUAL_EXPIRY_ALERT_DAYS)) return []
        const status = days_left < 0 ? 'expired' : 'soon'
        return [{ batch_id: id, sku: row.id, qty: qty_remaining, status, days_left, expires_at }]
      }),
    )
    const expired_count = items.filter(({ status }) => status === 'expired').length
    return {
      expired_count,
      soon_count: items.length - expired_count,
      items: items.sort((a, b) => a.days_left - b.days_left),
    }
  }),
]
