/*
 * Shows a foldable card that compares the catalogue on Prom and Rozetka. The period becomes a
 * number of days, the feed is read for them, and the head sums up the answer in a line. The
 * details are a separate part, rendered only while the card is open, with the same record, days
 * and side.
 */
import { ChevronDown, LoaderCircle } from 'lucide-react'
import { decimalComma, formatNumber } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useIsMobile } from '@/core/useIsMobile'
import type { CrossMarketplaceOverview } from '../feeds'
import { FeedProblem } from '../overview/OverviewCard'
import { useCrossMarketplace } from '../overview/overviewData'
import { useKeptSwitch } from '../overview/useKeptSwitch'
import { overlapDays, SIDES, type Side } from './overlap'
import './goods.css'

/**
 * Made once for the module: made inside the component, it would be a new part on each render.
 */
const crossMarketplaceDetails = loadable(() => import('./CrossMarketplaceDetails'))

const TITLE = 'Товари на майданчиках'

/** How the seller's own catalogue and prices differ between Prom and Rozetka. */
export function CrossMarketplacePanel({ period, marketplace }: { period: string; marketplace: string }) {
  const days = overlapDays(period)
  const feed = useCrossMarketplace(days)
  const [isOpen, toggle] = useKeptSwitch('ov_cross_open')
  const isMobile = useIsMobile()
  // Any marketplace but Rozetka, «all» included, is looked at from the side of Prom.
  const here: Side = marketplace === 'rozetka' ? 'rozetka' : 'prom'
  const { data } = feed

  // Old data outlives a failed read: this branch is only for a feed that has none yet. The spinner
  // gives way to the problem once there is an error.
  if (!data)
    return (
      <div className="kx-card ov-card ov-cross">
        <FeedProblem feed={feed} what="товари на майданчиках" />
        {!feed.error && (
          <p className="ov-name ov-note">
            <LoaderCircle size={14} className="kx-spin" aria-hidden="true" />
            {TITLE} · завантаження…
          </p>
        )}
      </div>
    )
  // Besides hiding a card with nothing to compare, this keeps the zero from the division in the
  // details. It stands after the hooks, whose order must not change between renders.
  if (data.empty || !data.total_unique_skus) return null

  return (
    <section className="kx-card ov-card ov-cross" aria-label={TITLE} aria-busy={feed.isStale}>
      <button type="button" className="ov-plain ov-cross-head" aria-expanded={isOpen} onClick={toggle}>
        <b>{isMobile ? SIDES[here].crossing : TITLE}</b>
        <span className="ov-note ov-cut">{summaryOf(data, isMobile)}</span>
        <span className="ov-cross-switch">
          {!isMobile && (isOpen ? 'Згорнути' : 'Показати')}
          <ChevronDown size={15} aria-hidden="true" />
        </span>
      </button>
      {isOpen && <LazyPart part={crossMarketplaceDetails} data={data} days={days} here={here} />}
    </section>
  )
}

function summaryOf(data: CrossMarketplaceOverview, isShort: boolean): string {
  const parts = [`${formatNumber(data.total_unique_skus)} ${isShort ? 'товарів' : 'усього'}`]
  parts.push(`${formatNumber(data.on_both)} на обох`)
  // On a phone the two one-sided counts are dropped, so the line keeps the total, the overlap and
  // the price gap.
  if (!isShort)
    parts.push(`${formatNumber(data.on_prom_only)} лише Prom`, `${formatNumber(data.on_rozetka_only)} лише Розетка`)
  if (data.avg_price_diff_pct > 0)
    parts.push(`ціни різняться в середньому на ${decimalComma(data.avg_price_diff_pct)}%`)
  return parts.join(' · ')
}
