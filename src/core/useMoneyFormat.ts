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
    // What an answer leaves out may just have been hidden from this person: it is no zero.
    const num = (sum: Sum) => (sum === undefined ? '—' : fmt(sum))
    const divisor = currency === 'USD' && rate > 0 ? rate : 1
    return {
      money: (sum) => `${num(sum)}\u00a0${unit}`,
      num,
      unit,
      compact: (sum) => formatCompact(typeof sum === 'number' ? sum / divisor : sum),
    }
  }, [fmt, unit, currency, rate])
}
