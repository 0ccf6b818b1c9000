import { formatUah } from '@/core/format'
import { isFieldHidden } from '@/core/rights'
import { isOwnSale } from '@/core/vocab/channels'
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

/** The server's figures, row by row, without those that are closed to this person. Nothing is computed here. */
export function moneyRows(econ: OrderEconomicsRecord, marketplace: string): MoneyRows {
  const isProfitHidden = isFieldHidden('profit')
  const isCommissionHidden = isFieldHidden('commission')
  const { outcome, commission, cogs, profit, margin_pct } = econ
  const rows: MoneyRow[] = [{ label: 'Ціна', value: sum(econ.revenue), look: outcome ? 'struck' : undefined }]

  if (!outcome && !isCommissionHidden && typeof commission === 'number') {
    const isUnknown = econ.commission_source === 'none' && commission === 0
    rows.push({
      label: 'Комісія майданчика',
      mark:
        econ.commission_source === 'estimate'
          ? {
              text: 'оцінка',
              title: 'Майданчик не віддав точне число — оцінка за вашими продажами в тій самій категорії',
            }
          : undefined,
      value: isUnknown ? (isOwnSale(marketplace) ? 'немає' : 'невідома') : charge(commission),
      look: isUnknown ? 'muted' : undefined,
    })
  }

  if (!isCommissionHidden && !isProfitHidden)
    for (const { label, amount, source, is_estimate, note } of econ.deductions) {
      const isUnknown = source === 'unknown'
      const isNothing = isUnknown && !amount
      rows.push({
        label,
        title: note || undefined,
        mark: isUnknown
          ? { text: 'невідомо', title: note || 'У тарифах немає даних — суму не вгадуємо' }
          : is_estimate
            ? { text: 'оцінка', title: note || 'Розраховано за тарифом, а не з даних майданчика' }
            : undefined,
        value: isNothing ? '—' : charge(amount),
        look: isNothing ? 'muted' : undefined,
      })
    }

  if (!outcome && !isProfitHidden && !isFieldHidden('cogs'))
    rows.push(
      typeof cogs === 'number'
        ? { label: 'Собівартість', value: charge(cogs) }
        : { label: 'Собівартість', value: 'не вказана', look: 'muted' },
    )

  return {
    rows,
    outcome: outcome
      ? outcome === 'refused'
        ? 'Відмова: товар повернувся, комісію майданчик повертає. Мінус лише те, що не повертається.'
        : 'Скасовано: товар не продано, комісії немає.'
      : undefined,
    profit: isProfitHidden ? undefined : profitRow(profit, margin_pct),
  }
}

function profitRow(profit: number | null | undefined, margin: number | null | undefined): MoneyRow {
  if (typeof profit !== 'number') return { label: 'Прибуток', value: 'собівартість не вказана', look: 'muted' }
  return {
    label: 'Прибуток',
    value: profit < 0 ? charge(profit) : sum(profit),
    more: typeof margin === 'number' ? ` · ${margin}%` : undefined,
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
