import { type Holder, hasRight, hiddenFieldsOf } from '@/core/access'
import { withoutFields } from '../core/answers'

/** For each figure that can be closed to a member, the fields of the overview's feeds that would tell it. */
const TELLING_FIELDS = {
  revenue: [
    'revenue',
    'avg_order_value',
    'net_payout',
    'margin_pct',
    'commission_pct',
    'revenue_without_cogs',
    'revenue_without_fee',
    'breakdown',
    'prom_revenue',
    'rozetka_revenue',
    'stock_value_by_price',
    'cod',
  ],
  profit: [
    'profit',
    'margin_pct',
    'net_profit',
    'expenses',
    'cogs',
    'stock_value_by_cost',
    'revenue_without_cogs',
    'items_without_cogs',
  ],
  commission: ['commission', 'commission_pct', 'net_payout', 'revenue_without_fee'],
  cogs: ['cogs', 'stock_value_by_cost'],
}
const EXPENSE_FIELDS = ['expenses', 'net_profit']

/** The answer without what this person may not see, however deep it lies. */
export function withoutHidden<T>(user: Holder, answer: T): T {
  const hidden = hiddenFieldsOf(user)
  const closed = new Set(
    Object.entries(TELLING_FIELDS).flatMap(([figure, fields]) => (hidden.has(figure) ? fields : [])),
  )
  if (!hasRight(user, 'finance')) for (const name of EXPENSE_FIELDS) closed.add(name)
  return withoutFields(answer, closed)
}
