/*
 * Shows what is under the fold of the marketplace comparison: four tiles about the shared
 * catalogue, how sales split between Prom and Rozetka, and the table of price gaps. The split is
 * left out when the record has no sales period. The panel that opens it passes the record, the
 * days and the side.
 */
import { decimalComma, formatNumber, formatUah } from '@/core/format'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import type { CrossMarketplaceOverview } from '../feeds'
import { marketplaceColor } from '../marketplaces'
import { SIDES, type Side } from './overlap'
import { PriceGaps } from './PriceGaps'

interface Props {
  data: CrossMarketplaceOverview
  /** The days that the sales are counted over. */
  days: number
  here: Side
}

export default function CrossMarketplaceDetails({ data, days, here }: Props) {
  return (
    <>
      <Tiles data={data} />
      {data.sales_period && <SalesSplit sales={data.sales_period} days={days} />}
      <PriceGaps data={data} here={here} />
    </>
  )
}

function Tiles({ data }: { data: CrossMarketplaceOverview }) {
  // The share divides by the number of distinct goods, so that mustn't be zero; the panel shows
  // nothing at all in that case. With 40 of 160 on both, the tile says 25%.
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
  // At least 1, so that a period without sales gives two empty bars and not 0 / 0. With 30 and 10
  // pieces the bars are 75% and 25%.
  const pieces = Math.max(1, sales.prom_qty + sales.rozetka_qty)
  return (
    <div className="ov-split">
      <h4 className="ov-label">Продажі за {days === 365 ? '12 міс' : `${days} днів`}</h4>
      {(['prom', 'rozetka'] as const).map((side) => {
        // Undefined means that no revenue came with the record; a revenue of 0 is still shown.
        const revenue = sales[`${side}_revenue`]
        return (
          <div key={side}>
            {SIDES[side].name}
            <ProgressBar pct={(sales[`${side}_qty`] / pieces) * 100} color={marketplaceColor(side)} />
            <span className="ov-muted">{formatNumber(sales[`${side}_qty`])} шт</span>
            {revenue !== undefined && <b className="ov-num">{formatUah(revenue)}</b>}
          </div>
        )
      })}
    </div>
  )
}
