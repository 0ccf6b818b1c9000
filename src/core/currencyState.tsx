import { createContext, type ReactNode, useMemo, useReducer, useState } from 'react'
import useSWR from 'swr'
import { getToken } from './api/browserSession'
import { fetchJsonOrThrow } from './api/requests'
import { useKordyxEvent } from './events'
import { useIsDrawn } from './loading/useIsDrawn'
import type { UiPrefs } from './session'
import { readText, writeText } from './storage'

export type Currency = 'UAH' | 'USD'

export interface CurrencyState {
  currency: Currency
  setCurrency: (currency: Currency) => void
  /** Hryvnias per dollar; 0 while unknown. */
  rate: number
  uiPrefs: UiPrefs | null
}

/** None: a page without a choice of currency. `useCurrency` reads it. */
export const CurrencyContext = createContext<CurrencyState | null>(null)

const HALF_HOUR = 30 * 60_000

/** Apart from `useCurrency`: who signs in needs no sums yet. */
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
    }),
    [currency, rate, uiPrefs],
  )
  return <CurrencyContext value={value}>{children}</CurrencyContext>
}
