/*
 * Checks the rules behind the overview without rendering it: the choice of headline and tiles,
 * partial profit, the money flow, the grid and the previous period. Most cases vary one small KPI
 * record, whose figures are picked so that the results can be reckoned by hand.
 */
import { expect, test } from 'vitest'
import { hiddenFiguresOf, isProfitPartial } from '../kpi'
import { layoutOverviewGrid } from './grid'
import { primaryKpi, secondaryKpis } from './headline'
import { moneyFlow } from './moneyFlow'
import { previousPeriod } from './periods'

const hiding = (...fields: string[]) => hiddenFiguresOf(new Set(fields))
/**
 * Commission and payout leave 800 of the revenue unexplained, which the flow test expects as the
 * `other` row.
 */
const kpi = { orders_count: 10, revenue: 10_000, commission: 1_200, net_payout: 8_000, profit: 2_000 }

test.each([
  [[], 2_000, 'profit', ['revenue', 'net_payout', 'orders', 'aov']],
  [[], null, 'net_payout', ['revenue', 'orders', 'aov']],
  [['commission'], null, 'revenue', ['orders', 'aov']],
  [['revenue', 'profit'], 2_000, 'orders', []],
])('hiding %j with a profit of %s, the headline is %s', (hidden, profit, headline, tiles) => {
  expect(primaryKpi({ ...kpi, profit }, hiding(...hidden))).toBe(headline)
  expect(secondaryKpis({ ...kpi, profit }, hiding(...hidden))).toEqual(tiles)
})

test.each([
  [9_900, true],
  [400, false],
  [undefined, false],
])(
  'of a revenue of 10 000, %s without a cost make the profit one of a few goods: %s',
  (revenue_without_cogs, isPart) => {
    expect(isProfitPartial({ ...kpi, revenue_without_cogs })).toBe(isPart)
  },
)

test('expenses above the profit are a loss, for who may see them', () => {
  const spending = { ...kpi, expenses: { total: 3_000, by_category: [] } }
  // `toMatchObject` also compares the length of arrays, so this shows too that a cost of 0 gets no
  // row.
  const rows = [
    { k: 'commission', amount: 1_200 },
    { k: 'other', amount: 800 },
  ]
  expect(moneyFlow(spending, hiding(), true)).toMatchObject({ rows, netProfit: -1_000, loss: 1_000 })
  // Without the right to see expenses the profit of 2 000 stands, so there is no loss.
  expect(moneyFlow(spending, hiding(), false)).toMatchObject({ netProfit: null, loss: 0 })
})

test('a card that is alone in its row takes all of it', () => {
  // `main` has no neighbour and takes all 12 columns, while `hits` and `low` share a row and keep
  // their weights.
  const cells = layoutOverviewGrid((key) => ['main', 'hits', 'low'].includes(key), 'xl')
  expect(cells.map(({ span }) => span)).toEqual([12, 7, 5])
})

test('the period before is as long also across a change of the clock', () => {
  // The end is exclusive, so this is seven days. Where clocks go back on 26 October they last 169
  // hours, not 168.
  const october = { period_from: '2025-10-20T00:00:00', period_to: '2025-10-27T00:00:00' }
  expect(previousPeriod(october)).toEqual(['2025-10-13', '2025-10-19'])
})
