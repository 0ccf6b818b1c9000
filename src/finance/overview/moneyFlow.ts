/*
 * Splits the revenue into what comes off it and what remains, as plain data for the card to draw.
 * Hidden figures are taken out here, before any row exists, so the rows need no checks of their
 * own. `deductionsOf` supplies the deductions, `moneyFlow` adds costs, expenses and the resulting
 * profit, and `deductionTitle` words the hover text of one row.
 */
import { formatFixed, formatPercent } from '@/core/figures'
import type { MoneyFormat } from '@/core/useMoneyFormat'
import { DEDUCTION_KINDS, DEDUCTIONS, type HiddenFigures, isSome, type KpiFigures } from '../kpi'

/** Something that comes off the revenue. */
export interface Outflow {
  k: string
  kind: 'deduction' | 'cogs' | 'expense'
  label: string
  amount: number
  estimate: number
  /** Its share of the revenue in the period before. */
  prevShare?: number
}
type Figures = KpiFigures & { prev?: KpiFigures }

/**
 * Gives per cent, not a fraction: 1 200 of 10 000 is 12. A revenue of 0 or none gives 0 instead of
 * a division by zero.
 */
export const shareOf = (amount: number, revenue = 0): number => (revenue ? (amount / revenue) * 100 : 0)

function deductionsOf(
  { breakdown, prev, revenue = 0, commission, net_payout }: Figures,
  hid: HiddenFigures,
): Outflow[] {
  if (breakdown)
    return DEDUCTION_KINDS.map((k) => {
      const before = prev?.breakdown?.[k]
      // Stays undefined without a previous amount or revenue, and the hover text then leaves the
      // comparison out.
      const prevShare = before && prev?.revenue ? shareOf(before.amount, prev.revenue) : undefined
      // The order of the spread matters: the zeros are defaults that the breakdown overwrites, and
      // a kind it lacks keeps 0 and is filtered out later.
      return { k, kind: 'deduction', label: DEDUCTIONS[k], amount: 0, estimate: 0, ...breakdown[k], prevShare }
    })
  if (typeof commission !== 'number') return []
  // Without a breakdown the rest is inferred: 10 000 − 1 200 commission − 8 000 payout leaves 800.
  // With no payout known it is 0.
  const other = typeof net_payout === 'number' ? revenue - commission - net_payout : 0
  const known = { kind: 'deduction', estimate: 0 } as const
  return [
    { ...known, k: 'commission', label: DEDUCTIONS.commission, amount: hid.commission ? 0 : commission },
    { ...known, k: 'other', label: 'Інші утримання', amount: other },
  ]
}

/** From the revenue down to what is left of it, as far as this person may follow. */
export function moneyFlow(kpi: Figures, hid: HiddenFigures, maySeeExpenses: boolean) {
  const cogs = hid.profit ? 0 : (kpi.cogs ?? 0)
  const cost: Outflow = { k: 'cogs', kind: 'cogs', label: 'Собівартість', amount: cogs, estimate: 0 }
  const rows = [...deductionsOf(kpi, hid), cost]
    .filter(({ amount }) => isSome(amount))
    .sort((one, other) => other.amount - one.amount)

  // Undefined means not visible or not supplied, which the result keeps apart from expenses that
  // come to 0.
  const expenses = !hid.profit && maySeeExpenses ? kpi.expenses : undefined
  const spent = isSome(expenses?.total) ? expenses.total : 0
  const expenseRows = (expenses?.by_category ?? [])
    .filter(({ amount }) => isSome(amount))
    .map(({ key, label, amount }): Outflow => ({ k: `exp_${key}`, kind: 'expense', label, amount, estimate: 0 }))

  const profit = hid.profit ? null : (kpi.profit ?? null)
  // With a profit of 2 000 and 3 000 spent this is −1 000, and `loss` below is 1 000. With nothing
  // spent it is null, and `loss` falls back to the profit itself.
  const netProfit = profit !== null && spent > 0 ? profit - spent : null
  return {
    rows,
    estimate: rows.reduce((sum, row) => sum + row.estimate, 0),
    areExpensesVisible: expenses !== undefined,
    expenseRows,
    spent,
    profit,
    netProfit,
    loss: Math.max(0, -(netProfit ?? profit ?? 0)),
  }
}

export function deductionTitle({ label, amount, estimate, prevShare }: Outflow, revenue: number, M: MoneyFormat) {
  const share = shareOf(amount, revenue)
  const estimated = isSome(estimate) ? ` · з них оцінка ${M.money(estimate)}` : ''
  const title = `${label} · ${M.money(amount)} · ${formatPercent(share)} виручки${estimated}`
  if (prevShare === undefined) return title
  // The difference is in percentage points: 12 now against 10.5 before gives +1.5.
  const change = `${share >= prevShare ? '+' : '−'}${formatFixed(Math.abs(share - prevShare))}`
  return `${title}\nминулий період: ${formatPercent(prevShare)} · ${change} п.п.`
}
