import { formatNumber, formatSum } from '@/core/format'
import { isoToDmy } from '@/core/time'

const withMinus = (figure: string) => figure.replace('-', '−')

/** The books are kept in hryvnias, whichever currency the workspace shows. */
export const formatUahPrecise = (sum: number | null | undefined): string =>
  typeof sum === 'number' ? `${withMinus(formatSum(sum))}\u00a0₴` : '—'
export const formatUahWhole = (sum: number | null | undefined): string =>
  formatUahPrecise(typeof sum === 'number' ? Math.round(sum) : sum)
export const formatShare = (pct: number): string => `${withMinus(formatNumber(pct, 2))}%`
export const formatDateDmy = (day: string | null | undefined): string => isoToDmy(day) || '—'
