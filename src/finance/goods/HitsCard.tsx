/*
 * Shows the best-selling goods of the period with bars, by revenue or by profit, and the summary
 * of classes beneath. The rights decide first: without revenue the list goes by pieces, and the
 * switch to profit needs both revenue and profit to be open. The feed, the metric and the text for
 * an empty list all follow from that one choice. A click on a row sends an event that asks for the
 * product to be opened.
 */
import { useState } from 'react'
import type { Feed } from '@/core/api/useFeed'
import { sendEvent } from '@/core/events'
import { formatNumber } from '@/core/format'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import type { AbcRow, TopMetric, TopProductRow } from '../feeds'
import type { HiddenFigures } from '../kpi'
import { marketplaceColor, marketplaceLabel } from '../marketplaces'
import { Awaited, Dot, OverviewCard, type Pages, SkeletonRows } from '../overview/OverviewCard'
import { AbcSummary } from './AbcSummary'
import './goods.css'

const LISTS = [
  ['revenue', 'За виручкою'],
  ['profit', 'За прибутком'],
] as const
/**
 * The feed is cut to the larger number before anything is counted: of 12 goods 5 are shown, and
 * the button offers 3 more, not 7.
 */
const FOLDED = 5
const UNFOLDED = 8

interface Props extends Pages {
  /** By revenue, or by pieces where that is hidden. */
  rev: Feed<TopProductRow[]>
  prof: Feed<TopProductRow[]>
  abc: Feed<AbcRow[]>
  hid: HiddenFigures
}

export function HitsCard({ rev, prof, abc, hid, ...pages }: Props) {
  const [chosen, choose] = useState<TopMetric>('revenue')
  const [isUnfolded, unfold] = useState(false)
  const canProfit = !hid.profit && !hid.revenue
  // The choice stays in the state even when profit is closed, so it counts only together with the
  // right.
  const isByProfit = canProfit && chosen === 'profit'
  const feed = isByProfit ? prof : rev
  const rows = feed.data?.slice(0, UNFOLDED)
  const metric = isByProfit ? 'profit' : hid.revenue ? 'quantity' : 'revenue'
  // An empty profit list means missing costs unless the revenue list is known to be empty too:
  // then there were simply no sales.
  const lacksCosts = isByProfit && rev.data?.length !== 0

  return (
    <OverviewCard
      title="Хіти періоду"
      sub={hid.revenue ? 'за кількістю проданих штук' : undefined}
      stale={feed.isStale || abc.isStale}
      right={canProfit && <GlassSeg size="sm" ariaLabel="Хіти" options={LISTS} value={chosen} onChange={choose} />}
    >
      {!rows && (
        <Awaited feed={feed}>
          <SkeletonRows count={FOLDED} />
        </Awaited>
      )}
      {rows?.length === 0 && (
        <p className="ov-empty">
          {lacksCosts ? 'Прибуток по товарах з’явиться, коли вкажете собівартість.' : 'За цей період продажів немає.'}
        </p>
      )}
      {rows && rows.length > 0 && (
        <Hits rows={rows} count={isUnfolded ? UNFOLDED : FOLDED} metric={metric} canOpen={pages.hasPage('products')} />
      )}
      {rows && rows.length > FOLDED && (
        <button type="button" className="ov-link" aria-expanded={isUnfolded} onClick={() => unfold(!isUnfolded)}>
          {isUnfolded ? 'Згорнути' : `Ще ${rows.length - FOLDED}`}
        </button>
      )}
      {!hid.revenue && <AbcSummary abc={abc} {...pages} />}
    </OverviewCard>
  )
}

function Hits(props: { rows: readonly TopProductRow[]; count: number; metric: TopMetric; canOpen: boolean }) {
  const { rows, count, metric, canOpen } = props
  const M = useMoneyFormat()
  // Measured over all the rows given, not just those unfolded, so the bars keep their length when
  // the list opens. Losses count by their size: next to a profit of 400, a loss of 100 fills 25%.
  // The 1 avoids dividing by zero when every figure is 0.
  const largest = Math.max(1, ...rows.map((row) => Math.abs(row[metric] ?? 0)))
  // The same goods are a hit on several marketplaces: without a mark they would look like a double.
  const hasSeveralMarkets = rows.some(({ marketplace }) => marketplace !== rows[0]?.marketplace)
  return (
    <div className="ov-hits">
      {rows.slice(0, count).map((row) => {
        // Goods without an id can't be opened and their button is disabled; marketplace and name
        // in the key tell them apart.
        const { product_id: id, marketplace, name } = row
        const figure = row[metric] ?? 0
        const pieces = `${formatNumber(row.quantity)} шт`
        return (
          <button
            key={`${marketplace} ${id} ${name}`}
            type="button"
            className="ov-plain"
            title={`${name} · ${marketplaceLabel(marketplace)}`}
            disabled={!canOpen || !id}
            onClick={() => id && sendEvent('open-product', { id, marketplace })}
          >
            <span className="ov-name">
              {hasSeveralMarkets && <Dot color={marketplaceColor(marketplace)} />}
              <span className="ov-cut">{name}</span>
            </span>
            <ProgressBar
              pct={(Math.abs(figure) / largest) * 100}
              color={metric === 'profit' ? 'var(--viz-series-2)' : undefined}
              op={0.85}
            />
            <b className="ov-num">{metric === 'quantity' ? pieces : M.money(figure)}</b>
            <span className="ov-muted">{metric !== 'quantity' && pieces}</span>
          </button>
        )
      })}
    </div>
  )
}
