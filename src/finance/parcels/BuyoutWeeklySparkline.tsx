/*
 * Draws the weekly buyout rate as a sparkline with a tooltip for each point and a spoken text of
 * the same weeks.
 */
import { formatDayMonShort } from '@/core/dayTexts'
import { formatPercent } from '@/core/figures'
import { ChartTooltipRows } from '@/ui_kit/charts/ChartTooltipRows'
import { Sparkline } from '@/ui_kit/charts/Sparkline'
import type { BuyoutWeek } from '../feeds'
import { takenText } from './buyout'

export function BuyoutWeeklySparkline({ weeks }: { weeks: readonly BuyoutWeek[] }) {
  // Empty weeks are dropped before the cut, so the 13 kept can span more than 13 calendar weeks.
  // Fewer than four draw no line at all.
  const kept = weeks.filter(({ finished }) => finished > 0).slice(-13)
  if (kept.length < 4) return null

  // The index counts within the kept weeks. The last two carry the warning that their rate may
  // still change: 11 and 12 when there are 13.
  function tip(index: number) {
    const week = kept[index]
    if (!week) return null
    return (
      <ChartTooltipRows
        title={`Тиждень з ${formatDayMonShort(week.week)}`}
        rows={[{ v: formatPercent(week.pct), label: takenText(week), color: 'var(--viz-series-1)' }]}
        foot={index >= kept.length - 2 && 'Ще не всі посилки доїхали — відсоток може змінитись'}
      />
    )
  }
  const spoken = kept.map(({ week, pct }) => `${formatDayMonShort(week)} ${formatPercent(pct)}`).join(', ')
  return <Sparkline values={kept.map(({ pct }) => pct)} h={36} tip={tip} ariaLabel={`Викуп по тижнях: ${spoken}`} />
}
