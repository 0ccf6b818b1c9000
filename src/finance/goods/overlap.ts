/*
 * Holds the words for the two sides of the comparison, the days it covers and the price gap as
 * text.
 */
import { decimalComma } from '@/core/format'
import type { PriceGap } from '../feeds'

export type Side = 'prom' | 'rozetka'

export const SIDES = {
  prom: { name: 'Prom', locative: 'Prom', other: 'rozetka', crossing: 'Перетин з Розеткою' },
  rozetka: { name: 'Розетка', locative: 'Розетці', other: 'prom', crossing: 'Перетин з Prom' },
} as const

/**
 * «all» is held to a year; a period not listed here gives 30 days.
 */
const DAYS: Record<string, number> = { '7d': 7, '90d': 90, '365d': 365, all: 365 }
export const overlapDays = (period: string): number => DAYS[period] ?? 30

/** By how many percent the price here is above the price there: "+10", "−9,1". */
export function priceGapText(item: PriceGap, here: Side): string {
  const there = item[`${SIDES[here].other}_price`]
  // Rounded to a tenth: 100 here against 110 there is −90.9, then −91, then −9.1. The 1 guards
  // against a price of zero.
  const gap = Math.round(((item[`${here}_price`] - there) * 1000) / Math.max(there, 1)) / 10
  const sign = gap > 0 ? '+' : gap < 0 ? '−' : ''
  return `${sign}${decimalComma(Math.abs(gap))}`
}
