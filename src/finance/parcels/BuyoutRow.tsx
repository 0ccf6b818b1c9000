/*
 * Draws one line of a buyout list: name, bar, rate and counts, with the fuller wording in the
 * tooltip. The texts, colours and bar scale come from the shared buyout helpers, and a scarce
 * sample is both faded and toned down.
 */
import { formatFixed, formatPercent } from '@/core/figures'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import type { BuyoutStat } from '../feeds'
import { Dot } from '../overview/OverviewCard'
import { barLength, buyoutColor, countsText, earlierText, isScarce, LOW_BUYOUT, rateClause, takenText } from './buyout'

export interface NamedStat extends BuyoutStat {
  key: string
  name: string
  dot?: string
}

/**
 * Scarcity is tested first: 3 taken of 10 is 30 %, yet it stays quiet and not negative, because
 * ten parcels prove little.
 */
function toneOf(stat: BuyoutStat) {
  if (isScarce(stat)) return 'quiet'
  return stat.pct !== null && stat.pct < LOW_BUYOUT ? 'negative' : undefined
}

export function BuyoutRow({ stat }: { stat: NamedStat }) {
  const { name, dot, pct, prev_pct, prepaid_pct } = stat
  // Each later part brings its own separator or is empty, so the parts are joined with nothing
  // between them.
  const title = [
    `${name}: ${takenText(stat)}`,
    isScarce(stat) ? ' (мало даних)' : '',
    rateClause('попередні 90 днів', prev_pct),
    rateClause('з передоплатою', prepaid_pct),
    ' · шкала 50–100%',
  ]
  // The earlier rate goes through the same scale as the bar, so the two can be compared: 80 %
  // lands at 60 and 75 % at 50. Without an earlier rate both marker props are left out.
  const marker = typeof prev_pct === 'number' ? { marker: barLength(prev_pct), markerTitle: earlierText(prev_pct) } : {}
  return (
    <li className="ov-buyout-row" title={title.join('')}>
      <span className="ov-name">
        {dot && <Dot color={dot} />}
        <span className="ov-cut">{name}</span>
      </span>
      <ProgressBar
        pct={barLength(pct)}
        color={buyoutColor(pct)}
        op={isScarce(stat) ? 0.35 : 1}
        label={`${name}: викуп ${typeof pct === 'number' ? formatFixed(pct) : '—'}%`}
        {...marker}
      />
      <b className="ov-num" data-tone={toneOf(stat)}>
        {formatPercent(pct)}
      </b>
      <span className="ov-muted">{countsText(stat)}</span>
    </li>
  )
}
