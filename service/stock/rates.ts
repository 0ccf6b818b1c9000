import { roundedRate } from '../core/money'

/** Hryvnias for one unit: the National Bank's rates change once a day, those of this service never. */
export const NBU_RATES = { UAH: 1, USD: 41.5, EUR: 45.2, PLN: 10.6, CNY: 5.75 } as const
export type RatedCurrency = keyof typeof NBU_RATES

/** A price as a batch keeps it: converted once, here. No price, or 0, is no cost. */
export function purchaseCost(price: number | null | undefined, currency: RatedCurrency, rate?: number | null) {
  if (!price) return { unit_cost: null }
  if (currency === 'UAH') return { unit_cost: roundedRate(price) }
  const exchange_rate = rate || NBU_RATES[currency]
  return { unit_cost: roundedRate(price * exchange_rate), currency, exchange_rate }
}
