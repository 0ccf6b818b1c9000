/*
 * Draws the card of parcel buyout over 90 days: a headline rate with its change, a weekly
 * sparkline, and lists of rates by marketplace, shop and product. The card picks between waiting,
 * empty and filled, and only the filled state mounts Headline and Lists. Lists turns the different
 * kinds of records into one NamedStat shape, so that a single row component can draw them all. The
 * only state is which extra list is open.
 */
import { useState } from 'react'
import type { Feed } from '@/core/api/useFeed'
import { formatFixed, formatPercent } from '@/core/figures'
import type { BuyoutRecord } from '../feeds'
import { marketplaceColor, marketplaceLabel } from '../marketplaces'
import { Awaited, OverviewCard, SkeletonRows } from '../overview/OverviewCard'
import { BuyoutRow, type NamedStat } from './BuyoutRow'
import { BuyoutWeeklySparkline } from './BuyoutWeeklySparkline'
import { countsText, earlierText, isScarce, rateClause, takenText, weakestFirst } from './buyout'
import './parcels.css'

interface Props {
  buyout: Feed<BuyoutRecord>
  isAll: boolean
  mktLabel: string
}

export function BuyoutCard({ buyout, isAll, mktLabel }: Props) {
  const { data } = buyout
  // True when one marketplace was asked for but the answer covers them all; an answer that names
  // no marketplace counts as all. The chip then says so, lest the figures be read as those of the
  // chosen marketplace.
  const isWiderThanAsked = !isAll && data !== undefined && (data.marketplace ?? 'all') === 'all'
  // Prepaid parcels alone are enough to fill the card, so the empty text needs both finished
  // counts to be zero or absent.
  return (
    <OverviewCard
      id="ov-buyout"
      title="Викуп посилок"
      sub={data && 'Наложка: скільки посилок забрали з тих, що дійшли до кінця'}
      chips={<span className="ov-muted">90 днів{isWiderThanAsked && ' · усі майданчики'}</span>}
      className="ov-buyout"
      stale={buyout.isStale}
    >
      {!data ? (
        <Awaited feed={buyout}>
          <SkeletonRows count={3} h={12} />
        </Awaited>
      ) : data.finished || data.prepaid_finished ? (
        <>
          <div className="ov-buyout-top">
            <Headline data={data} mktLabel={mktLabel} />
            <BuyoutWeeklySparkline weeks={data.weekly} />
          </div>
          <Lists data={data} isAll={isAll} />
        </>
      ) : (
        <p className="ov-empty">Ще немає завершених доставок за 90 днів</p>
      )}
    </OverviewCard>
  )
}

function Headline({ data, mktLabel }: { data: BuyoutRecord; mktLabel: string }) {
  const { pct, prev_pct } = data
  const prepaid = rateClause('з передоплатою', data.prepaid_pct)
  // Only prepaid parcels have finished here, so there is no main rate to show; the line carries
  // the prepaid rate if it is known.
  if (!data.finished) return <p data-tone="quiet">Наложки ще не було{prepaid}</p>
  // The change is in percentage points and needs both rates: 82 after 85 gives a down arrow and 3.
  // React would write a false data attribute out as text, so undefined is used to leave data-down
  // off.
  return (
    <div title={`${mktLabel}: ${takenText(data)}${prepaid}`}>
      <p className="ov-label">Забрали посилок</p>
      <p className="ov-buyout-rate">
        <span className="ov-figure" data-tone={isScarce(data) ? 'quiet' : undefined}>
          {formatPercent(pct)}
        </span>
        {typeof pct === 'number' && typeof prev_pct === 'number' && (
          <span className="kx-delta" data-down={pct < prev_pct || undefined} title={earlierText(prev_pct)}>
            {`${pct < prev_pct ? '↓' : '↑'}\u2009${formatFixed(Math.abs(pct - prev_pct))} п.п.`}
          </span>
        )}
      </p>
      <p className="ov-note">
        {countsText(data)}
        {isScarce(data) && ' · мало даних'}
        {rateClause('раніше', prev_pct)}
      </p>
    </div>
  )
}

type ExtraList = 'goods' | 'shops'

function Lists({ data, isAll }: { data: BuyoutRecord; isAll: boolean }) {
  // One value for both extra lists, so opening one closes the other.
  const [open, setOpen] = useState<ExtraList | null>(null)
  // The marketplace code becomes the row's key and also gives its name and the colour of its dot.
  const markets = weakestFirst(data.by_marketplace).map(({ marketplace: key, ...stat }) => ({
    ...stat,
    key,
    name: marketplaceLabel(key),
    dot: marketplaceColor(key),
  }))
  const everyShop = weakestFirst(data.by_shop).map((stat) => ({ ...stat, key: String(stat.shop_id) }))
  // A single shop has nothing to be compared with, so the list needs at least two shops with
  // finished parcels; weakestFirst has already dropped the others.
  const shops = everyShop.length > 1 ? everyShop : []
  // At most ten goods, in the order they arrive. The key joins article and name, so goods that
  // share just one of them stay apart, and the article stands in for an empty name.
  const goods = data.worst_products
    .slice(0, 10)
    .map((stat) => ({ ...stat, key: `${stat.sku} ${stat.name}`, name: stat.name || stat.sku }))

  // With all marketplaces chosen they are the main list and the shops an extra one; with a single
  // marketplace the shops take the main place.
  const main: NamedStat[] = isAll ? markets : shops
  const extra: NamedStat[] = open ? { goods, shops }[open] : []
  const shown = [...main, ...extra]
  // The legend looks at the rows on screen, extra list included, so it explains a mark or a pale
  // bar only while one is shown.
  const hasMarks = shown.some(({ prev_pct }) => typeof prev_pct === 'number')
  // Conditions that fail leave false in the array; the filter drops them, and an empty legend is
  // not drawn.
  const legend = [hasMarks && 'попередні 90 днів', shown.some(isScarce) && 'бліді — мало даних'].filter(Boolean)
  const switchFor = (list: ExtraList, showText: string, hideText: string) => (
    <button
      type="button"
      className="ov-link"
      aria-expanded={open === list}
      onClick={() => setOpen(open === list ? null : list)}
    >
      {open === list ? hideText : showText}
    </button>
  )
  return (
    <>
      <Rows stats={main} />
      <Rows stats={extra} />
      <div className="ov-buyout-foot ov-last">
        {goods.length > 0 && switchFor('goods', `Товари з низьким викупом (${goods.length})`, 'Сховати товари')}
        {isAll && shops.length > 0 && switchFor('shops', `По ФОПах (${shops.length})`, 'Сховати ФОПи')}
        {legend.length > 0 && (
          <span className="ov-note ov-buyout-legend" data-marks={hasMarks || undefined}>
            {legend.join(' · ')}
          </span>
        )}
      </div>
    </>
  )
}

/**
 * An empty list renders nothing, not an empty ul.
 */
const Rows = ({ stats }: { stats: readonly NamedStat[] }) =>
  stats.length > 0 && (
    <ul className="ov-buyout-rows">
      {stats.map((stat) => (
        <BuyoutRow key={stat.key} stat={stat} />
      ))}
    </ul>
  )
