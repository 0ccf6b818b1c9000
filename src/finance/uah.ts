import { formatNumber, formatUah } from '@/core/format'
import { isoToDmy } from '@/core/time'

/** The books are kept in hryvnias, whichever currency the workspace shows. */
export const formatUahPrecise = (sum: number | null | undefined): string => formatUah(sum, { digits: 'exact' })
export const formatShare = (pct: number): string => `${formatNumber(pct, 2).replace('-', '−')}%`
export const formatDateDmy = (day: string | null | undefined): string => isoToDmy(day) || '—'
