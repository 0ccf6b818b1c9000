/*
 * Renders one competing offer as a list row: rank, seller, name, price compared with the user's
 * own, and a small price history. The row keeps no state: the parent picks the matching history
 * series, and hiding is passed up through a callback with the offer's url.
 */
import { ExternalLink } from 'lucide-react'
import { signed } from '@/core/figures'
import { formatUah } from '@/core/format'
import { Pill } from '@/ui_kit/Pill'
import type { CompetitorRecord, PriceSeries } from '../competitor'
import { inkOfSign } from '../figures'
import { OutLink, TinyLine } from '../pieces'
import { NotMyCompetitorButton } from './hiding'

interface Props {
  offer: CompetitorRecord
  /**
   * The parent's own count from 1, shown when the offer carries no position.
   */
  place: number
  own: number
  history: PriceSeries | undefined
  isRozetka: boolean
  onHide: (url: string) => void
}
export function CompetitorRow({ offer, place, own, history, isRozetka, onHide }: Props) {
  const { position, seller, name, price, url, velocity_30d_est: sales, reviews_30d } = offer
  // Percent by which the offer is dearer than the own price: 110 against 100 gives 10, and 90
  // gives -10. A missing or zero price on either side gives null, which hides the figure and
  // avoids dividing by 0.
  const difference = price && own ? Math.round(((price - own) / own) * 100) : null
  return (
    <li className="prd-row">
      <small className="prd-place">{position ?? place}</small>
      <div className="prd-main">
        <div className="prd-inline">
          <b>{seller || 'Без назви'}</b>
          {sales > 0 && (
            <Pill tone="positive" title={`Орієнтовно ${sales} продажів за 30 днів (${reviews_30d} відгуків × 15)`}>
              ~{sales}/міс
            </Pill>
          )}
        </div>
        <small className="kx-two-lines" title={name}>
          {name}
        </small>
      </div>
      <PriceSparkline points={history?.points ?? []} change={history?.delta_pct ?? 0} />
      <div className="prd-side">
        <b>{formatUah(price ?? 0, { unit: 'грн' })}</b>
        {difference !== null && <small data-ink={inkOfSign(difference, 5)}>{signed(difference)}%</small>}
      </div>
      {url && (
        <>
          <OutLink url={url} title={isRozetka ? 'Відкрити товар на Розетці' : 'Відкрити товар на Prom'}>
            <ExternalLink size={14} />
          </OutLink>
          <NotMyCompetitorButton onClick={() => onHide(url)} />
        </>
      )}
    </li>
  )
}

function PriceSparkline({ points, change }: { points: PriceSeries['points']; change: number }) {
  // Null prices vanish here, because flatMap spreads the empty array to nothing: 100, null, 90
  // becomes 100, 90. The title below still counts all points, gaps included.
  const prices = points.flatMap(({ price }) => price ?? [])
  // Positive when the price went down: from 100 to 90 gives 10. The percentage below is negated
  // for its ink for the same reason, so that a fall has the same sign in both places.
  const fall = (prices[0] ?? 0) - (prices.at(-1) ?? 0)
  return (
    <div
      className="prd-side prd-wide-only"
      title={points.length >= 2 ? `${points.length} точок за 30 днів` : 'Мало даних — потрібно ще оновлень'}
    >
      <TinyLine
        values={prices}
        width={80}
        height={22}
        inset={2}
        range={[Math.min(...prices), Math.max(...prices)]}
        ink={inkOfSign(fall)}
      />
      {Math.abs(change) >= 0.5 && <small data-ink={inkOfSign(-change, 2)}>{signed(change)}%·30д</small>}
    </div>
  )
}
