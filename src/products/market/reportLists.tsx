/*
 * Renders the lists of a finished market report: demand by price band, the user's own products,
 * the top sellers and the most popular products. They draw on the report's optional parts and show
 * a short text where a list is empty. What counts as demand, reviews of 30 days or of all time,
 * comes from the KPI block and steers the wording and the numbers alike. Only the seller list
 * holds state and reads more data, for its sparklines and the dialog of an opened seller.
 */
import { useState } from 'react'
import { signed } from '@/core/figures'
import { dotted, formatNumber, formatUah } from '@/core/format'
import { Panel } from '@/ui_kit/Panel'
import { Thumb } from '@/ui_kit/Thumb'
import { inkOfSign } from '../figures'
import {
  demandWords,
  isMonthlyDemand,
  type MarketKpi,
  type MarketReportRecord,
  type MarketSeller,
} from '../marketReport'
import { OutLink, TinyLine } from '../pieces'
import { useSellerSparklines } from './marketData'
import { SellerDrillDownDialog } from './SellerDrillDownDialog'

/**
 * Limits the rows of both the seller and the product list; the title of the seller list still
 * gives the full count.
 */
const MOST_ROWS = 15
/**
 * Treats 0 like a missing price, so an unknown median or average shows as a dash and not as a
 * price of zero.
 */
const priced = (price: number | undefined) => (price ? formatUah(price) : '—')

interface Props {
  report: MarketReportRecord
  isRozetka: boolean
}

/**
 * Takes the KPI fields directly as its props, so it is used by spreading a KPI block. The top band
 * is recognised by its lower bound, since the top segment may be a separate object from the one in
 * the list.
 */
export function PriceBands(kpi: MarketKpi) {
  const { price_segments, top_price_segment: top } = kpi
  // Bars are scaled to the largest share, not to 100: with shares of 40 and 10 the bars fill 100%
  // and 25% of the width, while the printed numbers stay 40% and 10%. The floor of 1 avoids a
  // division by zero when every share is 0 or there are no segments.
  const scale = Math.max(1, ...price_segments.map(({ demand_pct }) => demand_pct))
  return (
    <Panel title="Де попит за ціною" hint={`Частка ${demandWords(kpi)} у кожному ціновому діапазоні (разом 100%)`}>
      {price_segments.map(({ from, label, demand_pct, products_count, sellers_count, median_price }) => (
        <div key={from} className="prd-band" data-top={from === top?.from || undefined}>
          <span>{label}</span>
          <div className="prd-bar">
            <i style={{ width: `${(demand_pct / scale) * 100}%` }} />
          </div>
          <b>{demand_pct}%</b>
          <small className="prd-wide-only">
            {products_count} тов. · {sellers_count} прод. · медіана {priced(median_price)}
          </small>
        </div>
      ))}
      {top && (
        <p>
          Найбільше попиту — <b data-ink="warning">{top.label}</b>, типова ціна там {priced(top.median_price)}
        </p>
      )}
    </Panel>
  )
}

/**
 * With no own products in the run it suggests the market's median price, if one is known.
 * Otherwise each price is marked by its distance from the median: more than 10% above is a
 * warning, more than 10% below is positive, and exactly 10 either way stays unmarked. A null
 * position or distance is left out, whereas a distance of 0 is shown.
 */
export const OwnProducts = ({ overlap = [], total, price_stats }: MarketReportRecord & { total: number }) => (
  <Panel title="Твої товари в цій видачі" hint={overlap.length > 0 && 'Позиція у видачі і ціна відносно медіани ринку'}>
    {overlap.length === 0 ? (
      <small>
        Твоїх товарів серед {total} найпопулярніших немає.{' '}
        {price_stats?.median ? `Щоб конкурувати, орієнтуйся на ціну близько ${priced(price_stats.median)}.` : ''}
      </small>
    ) : (
      <ul className="prd-rows">
        {overlap.map(({ name, url, image, position, price, vs_median_pct: above }) => (
          <li key={url} className="prd-row">
            {image && <Thumb url={image} />}
            <div className="prd-main">
              <OutLink url={url} className="kx-two-lines">
                {name}
              </OutLink>
            </div>
            {position !== null && <small>№{position}</small>}
            <div className="prd-side">
              <b>{priced(price)}</b>
              {above !== null && (
                <small data-ink={above > 10 ? 'warning' : above < -10 ? 'positive' : undefined}>
                  {signed(above)}% до медіани
                </small>
              )}
            </div>
          </li>
        ))}
      </ul>
    )}
  </Panel>
)

/**
 * The scale starts at 0 and not at the smallest value, so small changes do not look like big
 * swings. The ink follows the last value minus the first: 4, 9, 7 gives +3, whatever happened in
 * between. Missing values count as an empty list, for which the range is 0 to 1 and the difference
 * 0.
 */
const SellerSparkline = ({ values = [] }: { values: number[] | undefined }) => (
  <TinyLine
    values={values}
    width={56}
    height={18}
    range={[0, Math.max(1, ...values)]}
    ink={inkOfSign((values.at(-1) ?? 0) - (values[0] ?? 0))}
  />
)

/**
 * Lists the sellers in the order given, numbered by place. The arrow link appears only when the
 * address contains "/seller/", and a null demand share shows as a dash, which keeps it apart from
 * a real 0%.
 */
export function TopSellers({
  report: { kpi, top_sellers = [] },
  isRozetka,
  runId,
  total,
}: Props & { runId: number; total: number }) {
  // Holds the seller itself, not just an id, so the dialog has its name at once. Null means
  // closed, and the dialog is then unmounted.
  const [opened, setOpened] = useState<MarketSeller | null>(null)
  // Undefined until loaded; the rows do not wait for it and draw an empty sparkline meanwhile.
  const sparklines = useSellerSparklines(runId).data?.sparklines
  return (
    <Panel
      title={`Топ продавців (${top_sellers.length})`}
      hint={`Частка ${demandWords(kpi)} серед ${total} найпопулярніших товарів. Натисни — товари продавця.`}
    >
      {top_sellers.length === 0 && <small>Продавців не вдалося визначити</small>}
      <ol className="prd-rows">
        {top_sellers.slice(0, MOST_ROWS).map((seller, place) => (
          <li key={seller.seller_id} className="prd-row prd-seller">
            <small className="prd-place">{place + 1}</small>
            <div className="prd-main">
              <span className="prd-clip">
                <button type="button" className="prd-bare" onClick={() => setOpened(seller)}>
                  <b>{seller.name}</b>
                </button>{' '}
                {seller.url.includes('/seller/') && <OutLink url={seller.url}>↗</OutLink>}
              </span>
            </div>
            <span className="prd-side prd-wide-only">
              <SellerSparkline values={sparklines?.[seller.seller_id]} />
            </span>
            <small className="prd-side prd-wide-only">{seller.products_count} тов.</small>
            <b className="prd-side">{seller.demand_pct === null ? '—' : `${seller.demand_pct}%`}</b>
            <small className="prd-side prd-wide-only prd-broad">
              {seller.avg_price ? `сер. ${priced(seller.avg_price)}` : '—'}
            </small>
          </li>
        ))}
      </ol>
      {opened && (
        <SellerDrillDownDialog runId={runId} seller={opened} isRozetka={isRozetka} onClose={() => setOpened(null)} />
      )}
    </Panel>
  )
}

/**
 * The demand figure follows the basis of the report. On the monthly basis a product with 12 new
 * reviews out of 340 shows +12 with 340 beneath; on the other basis only the total is shown, with
 * a missing one as 0. A rating or position that is null or 0 drops out of the small line.
 */
export const PopularProducts = ({ report: { kpi, top_products = [] }, isRozetka }: Props) => (
  <Panel
    title="Найпопулярніші товари"
    hint={`За кількістю ${demandWords(kpi)}${isRozetka ? ' · позиція — місце у видачі Розетки' : ''}`}
  >
    {top_products.length === 0 && <small>Немає даних</small>}
    <ol className="prd-rows">
      {top_products.slice(0, MOST_ROWS).map((product) => (
        <li key={product.product_id} className="prd-row">
          <Thumb url={product.image} size={40} />
          <div className="prd-main">
            <OutLink url={product.url} className="kx-two-lines">
              {product.name}
            </OutLink>
            <small>
              {dotted(
                product.seller_name || 'продавець не визначений',
                product.rating && `${product.rating} ★`,
                product.position && `№${product.position}`,
              )}
              {product.is_promoted && <span data-ink="warning"> · реклама</span>}
            </small>
          </div>
          <div className="prd-side prd-wide-only">
            <span>
              {isMonthlyDemand(kpi) ? `+${product.reviews_30d}` : formatNumber(product.reviews_total ?? 0)} відг.
            </span>
            {isMonthlyDemand(kpi) && typeof product.reviews_total === 'number' && (
              <small>з {product.reviews_total}</small>
            )}
          </div>
          <b className="prd-side">{priced(product.price)}</b>
        </li>
      ))}
    </ol>
  </Panel>
)
