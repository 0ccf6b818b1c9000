import { maySeeCosts } from '@/core/access'
import { matches } from '@/core/search'
import { TURNOVER_COLUMNS, type TurnoverColumn, type TurnoverReport, type TurnoverRow } from '@/stock/accounting'
import { ownSku } from '@/stock/stock'
import { file } from '../core/answers'
import { csv } from '../core/csv'
import { addDays, dayStart } from '../core/days'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { roundedRate, sumOf } from '../core/money'
import { route } from '../core/route'
import { piecesOf } from './batchFacts'
import { isStockShared } from './places'
import { stockValue } from './rowViews'
import { kitBehind, type LedgerFacts, type LedgerSource, rowsEverCounted, type StockFacts } from './stockFacts'

const query = { from: field.day(), to: field.day(), q: field.text().default('') }
const RETURNS: readonly LedgerSource[] = ['order_canceled', 'manual_return', 'customer_return']

function columnOf({ source, delta, is_purchase }: LedgerFacts): TurnoverColumn {
  if (is_purchase || source === 'initial_import' || source === 'manual_topup_external') return 'in'
  if (source === 'order_confirmed') return 'sold'
  if (source === 'dropship') return delta < 0 ? 'sold' : 'returned'
  return RETURNS.includes(source) ? 'returned' : 'adjust'
}

const NOTHING: Record<TurnoverColumn, number> = { start: 0, in: 0, sold: 0, returned: 0, adjust: 0, end: 0 }

/** What moved pieces have cost and when they came: each belongs to a purchase, or to what was there before. */
function purchasesOf({ batches, cost_price }: StockFacts, moves: readonly LedgerFacts[]) {
  const byId = new Map(batches.map((batch) => [batch.id, batch]))
  const first = new Map(moves.toReversed().map(({ holder, created_at }) => [holder, created_at]))
  const restCost = batches.find(({ was_there }) => was_there)?.unit_cost ?? cost_price ?? 0
  const costOf = (batch: number) => byId.get(batch)?.unit_cost ?? restCost
  return {
    restCost,
    dayOf({ is_purchase, parts: [part] = [], source, holder, created_at }: LedgerFacts) {
      // What was taken to be bought for a buyer is taken back on its own day, once the receipt has come.
      if (source === 'manual_topup_external') return (holder && first.get(holder)) || created_at
      return (is_purchase && part && byId.get(part.batch)?.purchased_at) || created_at
    },
    sumOf: ({ delta, parts = [] }: LedgerFacts) =>
      parts.reduce((sum, { batch, qty }) => sum - qty * costOf(batch), (delta + piecesOf(parts)) * restCost),
  }
}

/**
 * Every article that was in stock or moved. What is there now and the ledger's movements make its start and its end. A kit
 * stands here as its components.
 */
function turnoverRows(store: Store, { from, to, q }: Input<typeof query>) {
  if (!isStockShared(store)) return []
  const [start, end] = [dayStart(from), dayStart(addDays(to, 1))]
  return rowsEverCounted(store)
    .filter(({ id, name }) => !kitBehind(store, id) && matches(q, id, name))
    .map((goods) => {
      const { id: sku, name, qty, cost_price } = goods
      const moves = store.ledger.where('sku', sku)
      const purchases = purchasesOf(goods, moves)
      const row: TurnoverRow = { sku, name, ...NOTHING, start: qty ?? 0, end: qty ?? 0 }
      const worth = stockValue(store, goods) + Math.min(0, qty ?? 0) * purchases.restCost
      const sums = { ...NOTHING, start: worth, end: worth }
      for (const entry of moves) {
        const day = purchases.dayOf(entry)
        if (day < start) continue
        const sum = purchases.sumOf(entry)
        row.start -= entry.delta
        sums.start -= sum
        if (day >= end) {
          row.end -= entry.delta
          sums.end -= sum
        } else {
          const column = columnOf(entry)
          const sign = column === 'sold' ? -1 : 1
          row[column] += sign * entry.delta
          sums[column] += sign * sum
        }
      }
      return { row, sums, cost: row.end > 0 ? roundedRate(sums.end / row.end) || null : cost_price }
    })
    .filter(({ row }) => TURNOVER_COLUMNS.some(({ key }) => row[key] !== 0))
    .sort((a, b) => b.row.sold - a.row.sold || a.row.name.localeCompare(b.row.name, 'uk'))
}

export default [
  route('GET /api/accounting/turnover', { right: 'stock', query }, ({ store, user, query }): TurnoverReport => {
    if (!isStockShared(store)) return { has_stock: false, rows: [], no_cost: 0, note: '' }
    const goods = turnoverRows(store, query)
    const seesCosts = maySeeCosts(user)
    const totals: TurnoverReport['totals'] = { ...NOTHING }
    for (const { key } of TURNOVER_COLUMNS) {
      totals[key] = goods.reduce((sum, { row }) => sum + row[key], 0)
      if (seesCosts) totals[`${key}_sum`] = sumOf(goods, ({ sums }) => sums[key])
    }
    return {
      has_stock: true,
      rows: goods.map(({ row }) => row),
      totals,
      no_cost: seesCosts ? goods.filter(({ cost }) => cost === null).length : 0,
      note: seesCosts ? 'Суми пораховано за собівартістю тих закупівель, з яких товар.' : '',
    }
  }),
  route('GET /api/accounting/turnover.csv', { right: 'stock', query }, ({ store, user, need, query }) => {
    need('bulk_export')
    const titles = ['Артикул', 'Товар', ...TURNOVER_COLUMNS.map(({ label }) => label)]
    const lines = turnoverRows(store, query).map(({ row, cost }) => ({
      Артикул: ownSku(row.sku),
      Товар: row.name,
      ...Object.fromEntries(TURNOVER_COLUMNS.map(({ key, label }) => [label, row[key]])),
      Собівартість: cost,
    }))
    return file({
      name: `oborotna-vidomist_${query.from}_${query.to}.csv`,
      type: 'text/csv; charset=utf-8',
      bytes: csv(lines, maySeeCosts(user) ? [...titles, 'Собівартість'] : titles),
    })
  }),
]
