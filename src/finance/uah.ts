import { isoToDmy } from '@/core/time'

const upToKopecks = new Intl.NumberFormat('uk-UA', { maximumFractionDigits: 2, signDisplay: 'negative' })
const written = (figure: number) => upToKopecks.format(figure).replace('-', '−')

/** The books are kept in hryvnias, whichever currency the workspace shows. */
export const formatUahPrecise = (sum: number | null | undefined): string =>
  typeof sum === 'number' ? `${written(sum)}\u00a0₴` : '—'
export const formatUahWhole = (sum: number | null | undefined): string =>
  formatUahPrecise(typeof sum === 'number' ? Math.round(sum) : sum)
export const formatShare = (pct: number): string => `${written(pct)}%`
export const formatDateDmy = (day: string | null | undefined): string => isoToDmy(day) || '—'
