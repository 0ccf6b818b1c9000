import { maySeeCosts } from '@/core/access'
import { SpecialAnswer, withoutFields } from '../core/answers'
import type { Route, RouteCall } from '../core/route'

/** What a recipe and a planned order say of labour and overheads stays: they are saved as a whole. */
const COSTS = new Set([
  'avg_cost',
  'stock_value',
  'total_value',
  'diff_value',
  'unit_cost',
  'material_cost',
  'total_cost',
  'line_cost',
  'cost',
  // What suppliers are paid tells what the goods cost.
  'unit_price',
  'goods_total',
  'extra_cost',
  'billed',
  'paid',
  'debt',
  'total_debt',
  'payments',
  // Of the report on expenses.
  'purchases_total',
  'production',
  'months',
])

/** The same route, which tells no costs to those who may not see them. */
export const hidingCosts = (route: Route): Route => ({
  ...route,
  answer: (call: RouteCall) => {
    const answer = route.answer(call as never)
    const isTold = !answer || answer instanceof SpecialAnswer || maySeeCosts(call.user)
    return isTold ? answer : withoutFields(answer, COSTS)
  },
})
