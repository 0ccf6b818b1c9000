import { formatNumber, formatSum } from '@/core/format'
import { isoToDmy } from '@/core/time'

const withMinus = (figure: string) => figure.replace('-', '−')
const inUah = (figure: string) => `${withMinus(figure)}\u00a0₴`

/** The books are kept in hryvnias, whichever currency the workspace shows. */
export const formatUahPrecise = (sum: number | null | undefined): string =>
  typeof sum === 'number' ? inUah(formatSum(sum)) : '—'
export const formatUahWhole = (sum: number | null | undefined): string =>
  typeof sum === 'number' ? inUah(formatNumber(sum, 0)) : '—'
export const formatShare = (pct: number): string => `${withMinus(formatNumber(pct, 2))}%`
export const formatDateDmy = (day: string | null | undefined): string => isoToDmy(day) || '—'
