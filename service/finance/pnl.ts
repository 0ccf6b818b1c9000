/*
 * Builds the profit and loss report by shop, marketplace or month. Sold lines and expense shares
 * are fetched for one range, split by the same key, and turned into figures by figuresOf, which
 * also makes the totals. The chosen grouping supplies the key and its label, so the report itself
 * needs no branch per grouping except for the order of rows.
 */
import { isoToDmy } from '@/core/time'
import { EXPENSE_CATEGORIES, expenseMarketplaceLabel } from '@/finance/expense'
import { marketplaceLabel } from '@/finance/marketplaces'
import type { PnlFigures, PnlGrouping, PnlReport } from '@/finance/pnl'
import { adSpendOf } from '../ads/campaignFacts'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { permittedShops } from '../shops/shopFacts'
import { byCategory, type ExpenseShare, expenseShares } from './expenseFacts'
import {
  analyticsSince,
  countedRange,
  type DayRange,
  isInRange,
  isPermitted,
  permittedLines,
  type ReportCall,
} from './reportScope'
import type { SoldLine } from './soldLines'
import { groupBy, isProfitKnown, percentOf, sumLines } from './sums'

const MONTHS = 'Січень Лютий Березень Квітень Травень Червень Липень Серпень Вересень Жовтень Листопад Грудень'.split(
  ' ',
)
/**
 * "2024-03" gives 3, less 1 is index 2, so the label is "Березень 2024".
 */
const monthName = (month: string) => `${MONTHS[Number(month.slice(5, 7)) - 1]} ${month.slice(0, 4)}`
export const channelName = (code: string) => expenseMarketplaceLabel(code) ?? marketplaceLabel(code)

/**
 * keyOf may read only the fields that lines and shares have in common; that is what lets sales and
 * expenses meet in one row.
 */
interface Grouping {
  keyOf: (one: Pick<ExpenseShare, 'day' | 'shop_id' | 'marketplace'>) => string
  labelOf: (key: string, store: Store) => string
}
/**
 * Stands for a missing shop or marketplace, as with expenses tied to none.
 */
const NOBODY = 'none'
const GROUPINGS: Record<PnlGrouping, Grouping> = {
  fop: {
    keyOf: ({ shop_id }) => String(shop_id ?? NOBODY),
    // The key is a string by now and is turned back into a number for the lookup. Sales of a shop
    // that is no longer stored keep their row under a general label.
    labelOf: (key, store) =>
      key === NOBODY ? 'Спільні витрати' : (store.shop.get(Number(key))?.name ?? 'Видалений ФОП'),
  },
  marketplace: {
    keyOf: ({ marketplace }) => marketplace ?? NOBODY,
    labelOf: (key) => (key === NOBODY ? 'Без майданчика' : channelName(key)),
  },
  month: { keyOf: ({ day }) => day.slice(0, 7), labelOf: monthName },
}

/**
 * Unknown profit passes down as null through gross_profit, net_profit and margin_pct, while
 * revenue and expenses are still given. With revenue 3000, profit 1000 and expenses 250, net is
 * 750 and the margin 25.
 */
export function figuresOf(store: Store, lines: readonly SoldLine[], shares: readonly ExpenseShare[]): PnlFigures {
  const sums = sumLines(lines)
  const { orders, revenue, deductions, cogs, profit } = sums
  // Where none of the goods sold has a cost, refusals and expenses alone would pass for a loss.
  const hasProfit = isProfitKnown(store, sums)
  const expenses_total = sumOf(shares, ({ amount }) => amount)
  const net_profit = hasProfit ? rounded(profit - expenses_total) : null
  return {
    orders,
    revenue,
    deductions,
    cogs,
    gross_profit: hasProfit ? profit : null,
    expenses_total,
    net_profit,
    margin_pct: net_profit === null ? null : percentOf(net_profit, revenue),
    expenses: Object.fromEntries(byCategory(shares)),
  }
}

/** Profit and loss of all ФОПи that this person may see: months in their order, other rows by turnover. */
export function pnlReport(call: ReportCall, asked: DayRange, group: PnlGrouping): PnlReport {
  // May begin later than asked. All sums below must use this range; `asked` serves only to tell
  // whether the note has to mention the cut.
  const range = countedRange(call, asked)
  const { keyOf, labelOf } = GROUPINGS[group]
  const lines = permittedLines(call, range)
  const shares = expenseShares(call, range).filter(isPermitted(call))
  const [linesOf, sharesOf] = [groupBy(lines, keyOf), groupBy(shares, keyOf)]
  // Keys of both sides are joined, so a group with expenses but no sales still has its row.
  const rows = [...new Set([...linesOf.keys(), ...sharesOf.keys()])]
    .map((key) => ({
      key,
      label: labelOf(key, call.store),
      ...figuresOf(call.store, linesOf.get(key) ?? [], sharesOf.get(key) ?? []),
    }))
    .sort((one, other) => (group === 'month' ? one.key.localeCompare(other.key) : other.revenue - one.revenue))
  // Totals are counted afresh from all lines and shares, since rows with a null profit couldn't be
  // added up. ads_hub_spend stands beside them and is not subtracted from net_profit here.
  return {
    group,
    rows,
    totals: {
      ...figuresOf(call.store, lines, shares),
      revenue_without_cogs: sumOf(lines, ({ cogs, revenue }) => (cogs === null ? revenue : 0)),
      revenue_without_fee: sumOf(lines, ({ lacks_fee, revenue }) => (lacks_fee ? revenue : 0)),
    },
    ads_hub_spend: sumOf(call.store.adCampaign.all().filter(isPermitted(call)), (campaign) =>
      adSpendOf(call.store, campaign, (day) => isInRange(day, range)),
    ),
    own_shipping: sumOf(lines, (line) =>
      sumOf(line.deductions, ({ kind, amount }) => (kind === 'delivery' || kind === 'refusal' ? amount : 0)),
    ),
    shops: permittedShops(call).map(({ id, name }) => ({ id, name })),
    categories: EXPENSE_CATEGORIES,
    allocation_note: `Спільні витрати поділено між ФОПами й майданчиками пропорційно обороту за період.${
      range.from > asked.from ? ` Продажі й витрати до ${isoToDmy(analyticsSince(call))} сюди не входять.` : ''
    }`,
  }
}
