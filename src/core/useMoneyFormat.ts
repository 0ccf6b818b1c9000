import { useMemo } from 'react'
import { useCurrency } from './currency'
import { formatCompact } from './figures'

type Sum = number | null | undefined

/** Hryvnia sums, written in the currency that the user has chosen. */
export interface MoneyFormat {
  /** "1 200 грн" */
  money: (sum: Sum) => string
  /** "1 200" */
  num: (sum: Sum) => string
  unit: string
  /** "1,2 тис" */
  compact: (sum: Sum) => string
}

export function useMoneyFormat(): MoneyFormat {
  const { fmt, unit, currency, rate } = useCurrency()
  return useMemo(() => {
    const divisor = currency === 'USD' && rate > 0 ? rate : 1
    return {
      money: (sum) => `${fmt(sum)}\u00a0${unit}`,
      num: (sum) => fmt(sum),
      unit,
      compact: (sum) => formatCompact(typeof sum === 'number' ? sum / divisor : sum),
    }
  }, [fmt, unit, currency, rate])
}
