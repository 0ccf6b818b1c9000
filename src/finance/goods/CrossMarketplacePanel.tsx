import { ChevronDown, LoaderCircle } from 'lucide-react'
import { decimalComma, formatNumber } from '@/core/format'
import { useIsMobile } from '@/core/useIsMobile'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import type { CrossMarketplaceOverview } from '../feeds'
import { marketplaceColor } from '../marketplaces'
import { FeedProblem } from '../overview/OverviewCard'
import { useCrossMarketplace } from '../overview/overviewData'
import { useKeptSwitch } from '../overview/useKeptSwitch'
import { overlapDays, SIDES, type Side } from './overlap'
import { PriceGaps } from './PriceGaps'
import './goods.css'

const TITLE = 'Товари на майданчиках'

/** How the seller's own catalogue and prices differ between Prom and Rozetka. */
export function CrossMarketplacePanel({ period, marketplace }: { period: string; marketplace: string }) {
  const days = overlapDays(period)
  const feed = useCrossMarketplace(days)
  const [isOpen, toggle] = useKeptSwitch('ov_cross_open')
  const isMobile = useIsMobile()
  const here: Side = marketplace === 'rozetka' ? 'rozetka' : 'prom'
  const { data } = feed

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
      {isOpen && (
        <>
          <Tiles data={data} />
          {data.sales_period && <SalesSplit sales={data.sales_period} days={days} />}
          <PriceGaps data={data} here={here} />
        </>
      )}
    </section>
  )
}

function summaryOf(data: CrossMarketplaceOverview, isShort: boolean): string {
  const parts = [`${formatNumber(data.total_unique_skus)} ${isShort ? 'товарів' : 'усього'}`]
  parts.push(`${formatNumber(data.on_both)} на обох`)
  if (!isShort)
    parts.push(`${formatNumber(data.on_prom_only)} лише Prom`, `${formatNumber(data.on_rozetka_only)} лише Розетка`)
  if (data.avg_price_diff_pct > 0)
    parts.push(`ціни різняться в середньому на ${decimalComma(data.avg_price_diff_pct)}%`)
  return parts.join(' · ')
}

function Tiles({ data }: { data: CrossMarketplaceOverview }) {
  const tiles = [
    ['На обох', data.on_both, `${Math.round((data.on_both / data.total_unique_skus) * 100)}% каталогу`],
    ['Тільки Prom', data.on_prom_only, 'можна на Розетку'],
    ['Тільки Розетка', data.on_rozetka_only, 'можна на Prom'],
    ['Ср. різниця', `${decimalComma(data.avg_price_diff_pct)}%`, 'Prom vs Розетка'],
  ] as const
  return (
    <dl className="ov-cross-tiles">
      {tiles.map(([label, figure, note]) => (
        <div key={label}>
          <dt className="ov-label">{label}</dt>
          <dd className="ov-figure">{figure}</dd>
          <dd className="ov-note">{note}</dd>
        </div>
      ))}
    </dl>
  )
}

function SalesSplit({ sales, days }: { sales: NonNullable<CrossMarketplaceOverview['sales_period']>; days: number }) {
  const pieces = Math.max(1, sales.prom_qty + sales.rozetka_qty)
  return (
    <div className="ov-split">
      <h4 className="ov-label">Продажі за {days === 365 ? '12 міс' : `${days} днів`}</h4>
      {(['prom', 'rozetka'] as const).map((side) => {
        const revenue = sales[`${side}_revenue`]
        return (
          <div key={side}>
            {SIDES[side].name}
            <ProgressBar pct={(sales[`${side}_qty`] / pieces) * 100} color={marketplaceColor(side)} />
            <span className="ov-muted">{formatNumber(sales[`${side}_qty`])} шт</span>
            {revenue !== undefined && <b className="ov-num">{formatNumber(revenue)} ₴</b>}
          </div>
        )
      })}
    </div>
  )
}
