import { maySeeCosts } from '@/core/access'
import { matches } from '@/core/search'
import { TURNOVER_COLUMNS, type TurnoverColumn, type TurnoverReport, type TurnoverRow } from '@/stock/accounting'
import { ownSku } from '@/stock/stock'
import { file } from '../core/answers'
import { csv } from '../core/csv'
import { addDays, dayStart } from '../core/days'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { sumOf } from '../core/money'
import { route } from '../core/route'
import { isStockShared } from './places'
import { kitBehind, type LedgerFacts, type LedgerSource, rowsEverCounted } from './stockFacts'

const query = { from: field.day(), to: field.day(), q: field.text().default('') }
const RETURNS: readonly LedgerSource[] = ['order_canceled', 'manual_return', 'customer_return']

function columnOf({ source, delta, is_purchase }: LedgerFacts): TurnoverColumn {
  if (is_purchase || source === 'initial_import' || source === 'manual_topup_external') return 'in'
  if (source === 'order_confirmed') return 'sold'
  if (source === 'dropship') return delta < 0 ? 'sold' : 'returned'
  return RETURNS.includes(source) ? 'returned' : 'adjust'
}

/**
 * Every article that was in stock or moved, from the ledger alone: its start and its movements make its end. A kit
 * stands here as its components.
 */
function turnoverRows(store: Store, { from, to, q }: Input<typeof query>): TurnoverRow[] {
  if (!isStockShared(store)) return []
  const [start, end] = [dayStart(from), dayStart(addDays(to, 1))]
  return rowsEverCounted(store)
    .filter(({ id, name }) => !kitBehind(store, id) && matches(q, id, name))
    .map(({ id: sku, name }) => {
      const row = { sku, name, start: 0, in: 0, sold: 0, returned: 0, adjust: 0, end: 0 }
      for (const entry of store.ledger.where('sku', sku)) {
        if (entry.created_at >= end) continue
        const column = entry.created_at < start ? 'start' : columnOf(entry)
        row[column] += column === 'sold' ? -entry.delta : entry.delta
        row.end += entry.delta
      }
      return row
    })
    .filter((row) => TURNOVER_COLUMNS.some(({ key }) => row[key] !== 0))
    .sort((a, b) => b.sold - a.sold || a.name.localeCompare(b.name, 'uk'))
}
const costOf = (store: Store, { sku }: TurnoverRow) => store.stock.get(sku)?.cost_price ?? null

export default [
  route('GET /api/accounting/turnover', { right: 'stock', query }, ({ store, user, query }): TurnoverReport => {
    if (!isStockShared(store)) return { has_stock: false, rows: [], no_cost: 0, note: '' }
    const rows = turnoverRows(store, query)
    const seesCosts = maySeeCosts(user)
    const totals: TurnoverReport['totals'] = { start: 0, in: 0, sold: 0, returned: 0, adjust: 0, end: 0 }
    for (const { key } of TURNOVER_COLUMNS) {
      totals[key] = rows.reduce((sum, row) => sum + row[key], 0)
      if (seesCosts) totals[`${key}_sum`] = sumOf(rows, (row) => row[key] * (costOf(store, row) ?? 0))
    }
    return {
      has_stock: true,
      rows,
      totals,
      no_cost: seesCosts ? rows.filter((row) => costOf(store, row) === null).length : 0,
      note: seesCosts ? 'Суми пораховано за поточною собівартістю товарів.' : '',
    }
  }),
  route('GET /api/accounting/turnover.csv', { right: 'stock', query }, ({ store, user, need, query }) => {
    need('bulk_export')
    const titles = ['Артикул', 'Товар', ...TURNOVER_COLUMNS.map(({ label }) => label)]
    const lines = turnoverRows(store, query).map((row) => ({
      Артикул: ownSku(row.sku),
      Товар: row.name,
      ...Object.fromEntries(TURNOVER_COLUMNS.map(({ key, label }) => [label, row[key]])),
      Собівартість: costOf(store, row),
    }))
    return file({
      name: `oborotna-vidomist_${query.from}_${query.to}.csv`,
      type: 'text/csv; charset=utf-8',
      bytes: csv(lines, maySeeCosts(user) ? [...titles, 'Собівартість'] : titles),
    })
  }),
]
