import { formatPercent } from '@/core/figures'
import { formatUah } from '@/core/format'
import { isFieldHidden } from '@/core/rights'
import { isOwnSale } from '@/core/vocab/channels'
import { unsoldText } from '../moneyBack'
import type { OrderEconomicsRecord } from '../order'

/** With both closed to this person, orders have no finance section at all. */
export const profitHidden = (): boolean => isFieldHidden('profit') && isFieldHidden('commission')

interface Mark {
  text: 'оцінка' | 'невідомо'
  title: string
}
export interface MoneyRow {
  label: string
  title?: string
  mark?: Mark
  value: string
  /** Beside the value, in muted type. */
  more?: string
  look?: 'muted' | 'struck' | 'positive' | 'negative'
}
interface MoneyRows {
  /** What an order without a sale means for the money. */
  outcome?: string
  rows: MoneyRow[]
  profit?: MoneyRow
}

const sum = (amount: number) => formatUah(Math.abs(amount), { unit: 'грн' })
const charge = (amount: number) => `−${sum(amount)}`

const ESTIMATED_COMMISSION: Mark = {
  text: 'оцінка',
  title: 'Майданчик не віддав точне число — оцінка за вашими продажами в тій самій категорії',
}

/** The server's figures, row by row, without those that are closed to this person. Nothing is computed here. */
export function moneyRows(econ: OrderEconomicsRecord, marketplace: string, isReturned = false): MoneyRows {
  const seesProfit = !isFieldHidden('profit')
  const seesCommission = !isFieldHidden('commission')
  const { outcome, profit, margin_pct } = econ
  const rows: MoneyRow[] = [{ label: 'Ціна', value: sum(econ.revenue), look: outcome ? 'struck' : undefined }]
  if (!outcome && seesCommission && typeof econ.commission === 'number')
    rows.push(commissionRow(econ.commission, econ.commission_source, marketplace))
  if (seesCommission && seesProfit) rows.push(...econ.deductions.map(deductionRow))
  if (!outcome && seesProfit && !isFieldHidden('cogs')) rows.push(costRow(econ.cogs))
  return {
    rows,
    outcome: outcome ? unsoldText(outcome, isReturned) : undefined,
    profit: seesProfit ? profitRow(profit, margin_pct) : undefined,
  }
}

function commissionRow(
  commission: number,
  source: OrderEconomicsRecord['commission_source'],
  marketplace: string,
): MoneyRow {
  const label = 'Комісія майданчика'
  if (source === 'none' && commission === 0)
    return { label, value: isOwnSale(marketplace) ? 'немає' : 'невідома', look: 'muted' }
  return { label, value: charge(commission), mark: source === 'estimate' ? ESTIMATED_COMMISSION : undefined }
}

function deductionRow({
  label,
  amount,
  source,
  is_estimate,
  note,
}: OrderEconomicsRecord['deductions'][number]): MoneyRow {
  const title = note || undefined
  if (source === 'unknown') {
    const mark: Mark = { text: 'невідомо', title: note || 'У тарифах немає даних — суму не вгадуємо' }
    return amount ? { label, title, mark, value: charge(amount) } : { label, title, mark, value: '—', look: 'muted' }
  }
  const estimated: Mark = { text: 'оцінка', title: note || 'Розраховано за тарифом, а не з даних майданчика' }
  return { label, title, mark: is_estimate ? estimated : undefined, value: charge(amount) }
}

const costRow = (cogs: number | null | undefined): MoneyRow =>
  typeof cogs === 'number'
    ? { label: 'Собівартість', value: charge(cogs) }
    : { label: 'Собівартість', value: 'не вказана', look: 'muted' }

function profitRow(profit: number | null | undefined, margin: number | null | undefined): MoneyRow {
  if (typeof profit !== 'number') return { label: 'Прибуток', value: 'собівартість не вказана', look: 'muted' }
  return {
    label: 'Прибуток',
    value: profit < 0 ? charge(profit) : sum(profit),
    more: typeof margin === 'number' ? ` · ${formatPercent(margin)}` : undefined,
    look: profit > 0 ? 'positive' : profit < 0 ? 'negative' : undefined,
  }
}

/** The collapsed section in one line. */
export function orderFinanceSummary(econ: OrderEconomicsRecord | null | undefined): string | undefined {
  if (!econ) return undefined
  const isEstimate =
    econ.commission_source === 'estimate' ||
    econ.deductions.some(({ is_estimate, source }) => is_estimate || source === 'unknown')
  const mark = isEstimate ? '≈ ' : ''
  if (isFieldHidden('profit'))
    return typeof econ.commission === 'number'
      ? `${mark}Комісія ${formatUah(econ.commission, { unit: 'грн' })}`
      : undefined
  if (econ.outcome === 'canceled') return 'скасовано'
  const { value, more = '' } = profitRow(econ.profit, econ.margin_pct)
  return typeof econ.profit === 'number' ? `${mark}Прибуток ${value}${more}` : value
}
