import { createContext, type ReactNode, useContext, useMemo, useReducer, useState } from 'react'
import useSWR from 'swr'
import { getToken } from './api/browserSession'
import { fetchJsonOrThrow } from './api/requests'
import { useKordyxEvent } from './events'
import { useIsDrawn } from './loading/useIsDrawn'
import { formatNumber, formatOwnSum } from './numbers'
import type { UiPrefs } from './session'
import { readText, writeText } from './storage'

export type Currency = 'UAH' | 'USD'

interface CurrencyContext {
  currency: Currency
  setCurrency: (currency: Currency) => void
  /** Hryvnias per dollar; 0 while unknown. */
  rate: number
  /** A hryvnia sum in the chosen currency, without its unit. */
  fmt: (amount: unknown, options?: { decimals?: number }) => string
  unit: string
  symbol: string
  uiPrefs: UiPrefs | null
}

function moneyIn(currency: Currency, rate: number): Pick<CurrencyContext, 'fmt' | 'unit' | 'symbol'> {
  // Sum and unit change together: no hryvnias with a dollar sign while the rate is on its way.
  const isDollars = currency === 'USD' && rate > 0
  return {
    fmt: (amount, { decimals } = {}) => {
      const sum = (Number(amount) || 0) / (isDollars ? rate : 1)
      return decimals === undefined ? formatOwnSum(sum) : formatNumber(sum, Math.max(0, decimals))
    },
    unit: isDollars ? '$' : 'грн',
    symbol: isDollars ? '$' : '₴',
  }
}

const Context = createContext<CurrencyContext>({
  currency: 'UAH',
  setCurrency: () => {},
  rate: 0,
  uiPrefs: null,
  ...moneyIn('UAH', 0),
  fmt: (amount) => formatNumber(Number(amount) || 0, 0),
})
export const useCurrency = () => useContext(Context)

const HALF_HOUR = 30 * 60_000

export function CurrencyProvider({ children }: { children: ReactNode }) {
  const [currency, choose] = useState<Currency>(() => (readText('kordyx_display_currency') === 'USD' ? 'USD' : 'UAH'))
  const [, renderAgain] = useReducer((count: number) => count + 1, 0)
  useKordyxEvent('signed-in', renderAgain)
  const isDrawn = useIsDrawn()
  // Not by `useRead`: a refused session is the gate's business, and a reload from here would get in its way.
  const { data: nbu } = useSWR(isDrawn ? '/api/nbu-rate' : null, fetchJsonOrThrow<'/api/nbu-rate'>, {
    refreshInterval: HALF_HOUR,
    dedupingInterval: HALF_HOUR,
    revalidateOnFocus: false,
  })
  const { data: uiPrefs = null } = useSWR(
    getToken() ? '/api/me/ui-prefs' : null,
    fetchJsonOrThrow<'/api/me/ui-prefs'>,
    {
      revalidateOnFocus: false,
    },
  )
  // The plain number formatter reads this during the same render.
  window.__kxUiPrefs = uiPrefs
  const rate = Number(nbu?.rate) || 0
  const value = useMemo(
    () => ({
      currency,
      setCurrency: (next: Currency) => {
        writeText('kordyx_display_currency', next)
        choose(next)
      },
      rate,
      uiPrefs,
      ...moneyIn(currency, rate),
    }),
    [currency, rate, uiPrefs],
  )
  return <Context value={value}>{children}</Context>
}
