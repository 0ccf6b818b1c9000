/*
 * Shows one seller of a market run in a dialog: a block of figures over time, then the seller's
 * products within that run. The two parts read separately, the products by run and seller, the
 * history by seller alone, so either can appear before the other. The title comes from the seller
 * that the caller passes in, while the subtitle and the header link wait for the loaded products.
 */
import { Store } from 'lucide-react'
import { signed } from '@/core/figures'
import { formatUah } from '@/core/format'
import { buttonClass } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { Loaded } from '@/ui_kit/Loaded'
import { Thumb } from '@/ui_kit/Thumb'
import { inkOfSign, whole } from '../figures'
import type { MarketSeller } from '../marketReport'
import { Figure, OutLink } from '../pieces'
import { useSellerHistory, useSellerProducts } from './marketData'

/**
 * Caps the bars only; the heading of the block still counts the whole timeline.
 */
const MOST_BARS = 30

interface Props {
  runId: number
  seller: MarketSeller
  isRozetka: boolean
  onClose: () => void
}
export function SellerDrillDownDialog({ runId, seller, isRozetka, onClose }: Props) {
  // The whole read goes to Loaded, which handles the list, while its data is also taken out for
  // the subtitle and the header link. Both of these must cope with data being undefined until the
  // answer is there.
  const read = useSellerProducts(runId, seller.seller_id)
  const { data } = read
  // In a product row, a null position falls back to the row's own place counted from one, so the
  // third product without a position shows 3. A price of 0 shows as a dash, and the 30-day reviews
  // are left out unless there are some.
  return (
    <Dialog
      icon={Store}
      title={seller.name}
      subtitle={
        data &&
        `${data.products.length} товарів в цій категорії · ${data.total_reviews_30d} відг./30д · ${data.total_reviews} всього`
      }
      headerActions={
        data?.seller.url && (
          <OutLink url={data.seller.url} className={buttonClass({})}>
            {isRozetka ? 'На Розетці →' : 'На Prom →'}
          </OutLink>
        )
      }
      maxWidth={720}
      onClose={onClose}
    >
      <div className="lg-body prd prd-stack">
        <Dynamics sellerId={seller.seller_id} />
        <Loaded
          read={read}
          isEmpty={({ products }) => products.length === 0}
          empty="Цей продавець не має товарів у виборці"
        >
          {({ products }) => (
            <ul className="prd-rows">
              {products.map(({ product_id, name, url, image, position, reviews_total, reviews_30d, price }, place) => (
                <li key={product_id} className="prd-row">
                  <Thumb url={image} size={44} />
                  <div className="prd-main">
                    <OutLink url={url} title={name} className="kx-two-lines">
                      {name}
                    </OutLink>
                    <small>
                      поз. {position ?? place + 1} · {reviews_total} відг.{' '}
                      {reviews_30d > 0 && <span data-ink="positive">+{reviews_30d}/30д</span>}
                    </small>
                  </div>
                  <b>{price ? formatUah(price, { unit: 'грн' }) : '—'}</b>
                  <OutLink url={url} className={buttonClass({ className: 'prd-wide-only' })}>
                    {isRozetka ? 'Розетка →' : 'Prom →'}
                  </OutLink>
                </li>
              ))}
            </ul>
          )}
        </Loaded>
      </div>
    </Dialog>
  )
}

/**
 * Renders nothing both for a change of 0 and for a missing summary, so a figure that has not moved
 * stands alone.
 */
const Change = ({ by }: { by: number | undefined }) => (by ? <span data-ink={inkOfSign(by)}>{signed(by)}</span> : null)

/**
 * Compares snapshots, so it renders nothing while the history is loading, after a read without
 * data, or with fewer than two snapshots. Two are enough for the figures; the bars need three. The
 * last entry is shown as the current state, which relies on the timeline running from oldest to
 * newest.
 */
function Dynamics({ sellerId }: { sellerId: number }) {
  const { timeline = [], summary } = useSellerHistory(sellerId).data ?? {}
  const last = timeline.at(-1)
  if (!last || timeline.length < 2) return null
  // The floor of 1 keeps the bar height from dividing by zero when all counts are 0. A bar is 4 +
  // 24 * count / most pixels high: with a maximum of 20, a count of 10 gives 16, 20 gives 28 and 0
  // still leaves a visible 4. The maximum is taken over the whole timeline, not only over the bars
  // drawn.
  const most = Math.max(1, ...timeline.map(({ products_count }) => products_count))
  return (
    <section className="prd-box">
      <h3>Динаміка · {timeline.length} зрізів за 90 днів</h3>
      <div className="prd-figures">
        <Figure label="SKU">
          {last.products_count} <Change by={summary?.delta_sku} />
        </Figure>
        <Figure label="Відг./міс">
          {last.reviews_30d_total} <Change by={summary?.delta_reviews_30d} />
        </Figure>
        <Figure label="Сер. позиція">{whole(last.avg_position)}</Figure>
        <Figure label="Сер. ціна">{formatUah(last.avg_price || null)}</Figure>
      </div>
      {timeline.length >= 3 && (
        <div className="prd-snapshots">
          {timeline.slice(-MOST_BARS).map(({ date, products_count }) => (
            <i
              key={date}
              title={`${date}: ${products_count} SKU`}
              style={{ height: 4 + (24 * products_count) / most }}
            />
          ))}
        </div>
      )}
    </section>
  )
}
