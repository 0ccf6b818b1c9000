/*
 * Serves the finance reports to holders of the finance right: profit and loss, goods sold without
 * a known cost, and the accountant's workbook. The query becomes a range of days in each handler,
 * and only the list of goods without cost is put together here.
 */
import { type NoCogsItem, PNL_GROUPINGS } from '@/finance/pnl'
import { field } from '../core/fields'
import { route } from '../core/route'
import { workbookFile } from '../core/tables'
import { accountantSheets } from './accountantSheets'
import { pnlReport } from './pnl'
import { askedRange, permittedLines, RANGE_QUERY } from './reportScope'
import { groupBy, sumLines } from './sums'

const PNL_QUERY = { ...RANGE_QUERY, group: field.oneOf(PNL_GROUPINGS.map(([key]) => key)).default('fop') }

export default [
  route('GET /api/finance/pnl', { right: 'finance', query: PNL_QUERY }, (call) =>
    pnlReport(call, askedRange(call.query), call.query.group),
  ),

  route('GET /api/finance/no-cogs', { right: 'finance', query: RANGE_QUERY }, (call) => {
    // Null means an unknown cost; a cost of zero is known and stays off the list.
    const lines = permittedLines(call, askedRange(call.query)).filter(({ cogs }) => cogs === null)
    const items = [...groupBy(lines, ({ article }) => article).values()].map((own): NoCogsItem => {
      const { quantity, orders, revenue } = sumLines(own)
      // The Set names each marketplace once, with 'manual' given as 'own'.
      const marketplaces = new Set(own.map(({ marketplace }) => (marketplace === 'manual' ? 'own' : marketplace)))
      return { sku: own[0].sku, name: own[0].name, marketplaces: [...marketplaces], qty: quantity, orders, revenue }
    })
    return { items: items.sort((one, other) => other.revenue - one.revenue) }
  }),

  route('GET /api/accounting/export.xlsx', { right: 'finance', query: RANGE_QUERY }, (call) => {
    // One range feeds both the file name and the sheets, so they can't disagree.
    const range = askedRange(call.query)
    return workbookFile(`buhgalteru_${range.from}_${range.to}.xlsx`, accountantSheets(call, range))
  }),
]
