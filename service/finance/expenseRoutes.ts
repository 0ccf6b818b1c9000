/*
 * Lists the expenses of a period and lets them be added, changed and deleted, all under the
 * finance right. New and changed ones pass the same checks of sum, dates and shop, while a change
 * or deletion first looks the expense up among those the member is permitted. The list takes its
 * sums from the shares of expenseFacts, filtered by the same permission.
 */
import { chargeDays, isListed } from '@/finance/chargeDays'
import {
  categoryLabel,
  EXPENSE_CATEGORIES,
  type ExpenseFields,
  type ExpenseList,
  FINANCE_MARKETPLACE_FILTER,
  MOST_COMMENT_LENGTH,
} from '@/finance/expense'
import { kyivDay } from '../core/days'
import { field, type Input } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { type RouteCall, refuse, route } from '../core/route'
import { askedShop } from '../shops/shopFacts'
import { expenseShares } from './expenseFacts'
import { askedRange, countedRange, isPermitted, RANGE_QUERY } from './reportScope'
import { groupBy } from './sums'

const CATEGORIES = EXPENSE_CATEGORIES.map(({ key }) => key)
const MARKETPLACES = FINANCE_MARKETPLACE_FILTER.map(([code]) => code)
/**
 * A null or negative amount gets through here and meets the 422 of checkedFields.
 */
const EXPENSE = {
  category: field.oneOf(CATEGORIES, 'Невідома категорія витрат'),
  amount: field.maybe(field.number(-1e9, 1e9)),
  date: field.day(),
  comment: field.text(MOST_COMMENT_LENGTH).default(''),
  recurring: field.flag().default(false),
  end_date: field.maybe(field.day()),
  shop_id: field.maybe(field.id()),
  marketplace: field.maybe(field.oneOf(MARKETPLACES, 'Невідомий майданчик')),
}

/**
 * A field left out is not taken from the old expense: without shop_id, a changed one becomes
 * shared.
 */
function checkedFields(call: RouteCall<Input<typeof EXPENSE>>, old?: ExpenseFields): ExpenseFields {
  const { body } = call
  const { shop_id = null, marketplace = null } = body
  // Rounding comes before the check, so a sum that rounds to zero is refused as well.
  const amount = rounded(body.amount ?? 0)
  // A single expense loses any end date that was sent with it.
  const end_date = (body.recurring && body.end_date) || null
  if (amount <= 0) refuse(422, 'Вкажіть суму, більшу за нуль')
  // Days are compared as text, which works for year-month-day. Ending on the first day is allowed.
  if (end_date && end_date < body.date) refuse(422, 'Дата закінчення раніша за дату початку')
  // One whose ФОП has been deleted since can still be changed, or ended.
  if (shop_id !== null && shop_id !== old?.shop_id) askedShop(call, shop_id)
  return { ...body, amount, end_date, shop_id, marketplace }
}

function askedExpense(call: RouteCall) {
  const expense = call.store.expense.get(Number(call.params.id))
  // An expense of a foreign shop gives the same 404 as one that does not exist.
  return expense && isPermitted(call)(expense) ? expense : refuse(404, 'Витрату не знайдено')
}

export default [
  route('GET /api/expenses', { right: 'finance', query: RANGE_QUERY }, (call): ExpenseList => {
    // Days before the one that reports begin with are cut off here, as in the other reports.
    const range = countedRange(call, askedRange(call.query))
    const today = kyivDay(call.now)
    // A member who sees some of the ФОПи has their part of a shared expense here, as in the profit.
    const shares = groupBy(expenseShares(call, range).filter(isPermitted(call)), ({ expense_id }) => expense_id)
    const items = call.store.expense
      .all()
      .filter(isPermitted(call))
      .filter((expense) => isListed(expense, range, today))
      .map((expense) => {
        const period_times = chargeDays(expense, range, today).length
        // This can be less than amount times period_times, since shares the member may not see are
        // already filtered out. No shares at all give 0.
        const period_total = sumOf(shares.get(expense.id) ?? [], ({ amount }) => amount)
        return { ...expense, category_label: categoryLabel(expense.category), period_times, period_total }
      })
      .sort((one, other) => other.date.localeCompare(one.date) || other.id - one.id)
    return { items, total: sumOf(items, ({ period_total }) => period_total), categories: EXPENSE_CATEGORIES }
  }),

  route('POST /api/expenses', { right: 'finance', body: EXPENSE }, (call) =>
    call.store.expense.put({ ...checkedFields(call), id: call.store.expense.nextId() }),
  ),

  route('PUT /api/expenses/:id', { right: 'finance', body: EXPENSE }, (call) => {
    const old = askedExpense(call)
    return call.store.expense.put({ id: old.id, ...checkedFields(call, old) })
  }),

  route('DELETE /api/expenses/:id', { right: 'finance' }, (call) => {
    call.store.expense.remove(askedExpense(call).id)
  }),
]
