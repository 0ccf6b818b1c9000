import { formatPercent } from '@/core/figures'
import { formatNumber } from '@/core/format'
import type { BuyoutStat } from '../feeds'

/** A rate that rests on fewer finished parcels says little. */
const BUYOUT_MIN_FINISHED = 20
export const isScarce = ({ finished }: Pick<BuyoutStat, 'finished'>): boolean => finished < BUYOUT_MIN_FINISHED

export const LOW_BUYOUT = 70

export function buyoutColor(pct: number | null): string {
  if (pct === null) return 'var(--text-3)'
  if (pct >= 85) return 'var(--good-ink)'
  return pct >= LOW_BUYOUT ? 'var(--viz-warn)' : 'var(--viz-neg)'
}

/** The bars span 50 to 100 %: below that no seller stays in business. */
export const barLength = (pct: number | null): number => Math.max(0, Math.min(100, ((pct ?? 0) - 50) * 2))

/** Those with finished parcels, the weakest first. */
export const weakestFirst = <T extends BuyoutStat>(stats: readonly T[]): T[] =>
  stats.filter(({ finished }) => finished > 0).sort((one, other) => (one.pct ?? 0) - (other.pct ?? 0))

export const countsText = ({ taken, finished }: BuyoutStat) => `${formatNumber(taken)} з ${formatNumber(finished)}`
export const takenText = ({ taken, finished }: Pick<BuyoutStat, 'taken' | 'finished'>) =>
  `забрали ${taken} з ${finished}`
export const earlierText = (pct: number) => `попередні 90 днів: ${formatPercent(pct)}`

/** " · з передоплатою 97,5%", or nothing for a rate that is not known. */
export const rateClause = (words: string, pct: number | null | undefined): string =>
  typeof pct === 'number' ? ` · ${words} ${formatPercent(pct)}` : ''
