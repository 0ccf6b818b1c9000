/*
 * Cuts each expense into parts by shop and marketplace, in proportion to the turnover of the
 * period, and repeats those parts for each day on which the expense is charged. Sold lines are
 * first summed per pair of shop and marketplace; an expense then takes the pairs that fit its own
 * fields and is divided by their revenue. Where no pair fits, the working shops bear it instead.
 */
import { chargeDays } from '@/finance/chargeDays'
import type { ExpenseFields } from '@/finance/expense'
import { kyivDay } from '../core/days'
import { splitSum, sumOf } from '../core/money'
import { accountLines, type DayRange, type ReportCall } from './reportScope'
import type { SoldLine } from './soldLines'
import { groupBy } from './sums'

interface ExpenseFacts extends ExpenseFields {
  id: number
}
declare module '../core/facts' {
  interface Facts {
    expense: ExpenseFacts
  }
}

/** Where a part of an expense belongs. Null: there was no turnover to tell by. */
interface Bearer {
  shop_id: number | null
  marketplace: string | null
}
export interface ExpenseShare extends Bearer {
  expense_id: number
  day: string
  category: string
  amount: number
}

type Sold = Pick<SoldLine, 'shop_id' | 'marketplace' | 'revenue'>
function turnovers(lines: readonly Sold[]) {
  const groups = groupBy(lines, ({ shop_id, marketplace }) => `${shop_id}:${marketplace}`)
  // Pairs with zero or negative revenue drop out, so the weights taken from here are above zero.
  return [...groups.values()]
    .map((own) => ({
      shop_id: own[0].shop_id,
      marketplace: own[0].marketplace,
      revenue: sumOf(own, (one) => one.revenue),
    }))
    .filter(({ revenue }) => revenue > 0)
}

/** Where nothing was sold, a shared expense falls on all working ФОПи alike. */
function idleBearers({ store }: ReportCall, { shop_id, marketplace }: Bearer) {
  const working = store.shop.all().filter(({ is_active }) => is_active !== false)
  // An expense with its own shop stays there. With no working shop, a shared one keeps a null
  // shop_id.
  const shops = shop_id === null && working.length > 0 ? working.map(({ id }) => id) : [shop_id]
  return shops.map((id) => ({ shop_id: id, marketplace, revenue: 0 }))
}

/** The period's expenses, cut by turnover into parts of one ФОП on one marketplace: however grouped, they add up alike. */
export function expenseShares(
  call: ReportCall,
  range: DayRange,
  lines: readonly Sold[] = accountLines(call, range),
): ExpenseShare[] {
  const today = kyivDay(call.now)
  const sold = turnovers(lines)
  return call.store.expense.all().flatMap((expense) => {
    // A null field on the expense fits any pair, as the pair is then compared with itself.
    const selling = sold
      .filter(({ shop_id }) => shop_id === (expense.shop_id ?? shop_id))
      .filter(({ marketplace }) => marketplace === (expense.marketplace ?? marketplace))
    const bearers = selling.length > 0 ? selling : idleBearers(call, expense)
    const weights = bearers.map(({ revenue }) => revenue)
    // The amount is split once and charged whole on each day: 100 on three days makes 300.
    const parts = splitSum(expense.amount, weights)
    return chargeDays(expense, range, today).flatMap((day) =>
      bearers.map(({ shop_id, marketplace }, position) => ({
        expense_id: expense.id,
        day,
        shop_id,
        marketplace,
        category: expense.category,
        amount: parts[position] ?? 0,
      })),
    )
  })
}

/** The largest first. */
export const byCategory = (shares: readonly ExpenseShare[]): [category: string, amount: number][] =>
  [...groupBy(shares, ({ category }) => category)]
    .map(([category, own]): [string, number] => [category, sumOf(own, ({ amount }) => amount)])
    .sort(([, one], [, other]) => other - one)
