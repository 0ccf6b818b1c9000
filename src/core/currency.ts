import { useContext } from 'react'
import { type Currency, CurrencyContext, type CurrencyState } from './currencyState'
import { formatNumber, formatOwnSum } from './numbers'

export type { Currency }

interface Money {
  /** A hryvnia sum in the chosen currency, without its unit. */
  fmt: (amount: unknown, options?: { decimals?: number }) => string
  unit: string
  symbol: string
}

function moneyIn(currency: Currency, rate: number): Money {
  // Sum and unit change together: no hryvnias with a dollar sign while the rate is on its way.
  const isDollars = currency === 'USD' && rate > 0
  return {
    fmt: (amount, { decimals } = {}) => {
      const hryvnias = Number(amount) || 0
      const sum = isDollars ? Math.round((hryvnias / rate) * 100) / 100 : hryvnias
      return decimals === undefined ? formatOwnSum(sum) : formatNumber(sum, Math.max(0, decimals))
    },
    unit: isDollars ? '$' : 'грн',
    symbol: isDollars ? '$' : '₴',
  }
}

const WITHOUT_CHOICE: CurrencyState & Money = {
  currency: 'UAH',
  setCurrency: () => {},
  rate: 0,
  uiPrefs: null,
  ...moneyIn('UAH', 0),
  fmt: (amount) => formatNumber(Number(amount) || 0, 0),
}

/** The same for all readers: rows compare by it. */
let known: { state: CurrencyState; whole: CurrencyState & Money } | undefined
export function useCurrency(): CurrencyState & Money {
  const state = useContext(CurrencyContext)
  if (!state) return WITHOUT_CHOICE
  if (known?.state !== state) known = { state, whole: { ...state, ...moneyIn(state.currency, state.rate) } }
  return known.whole
}
