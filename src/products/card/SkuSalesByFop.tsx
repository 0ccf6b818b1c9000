/*
 * Lists how one article sold across shops, a box per shop with pieces, revenue and a line for each
 * of its cards. The caller does the reading and passes the result in; the exported component
 * decides whether the panel is there at all, and Shops draws the loaded breakdown. Which shop is
 * best comes with the data and is not computed here.
 */
import { formatUah } from '@/core/format'
import { shortFop } from '@/core/shopNames'
import { channelColor, channelLabel } from '@/core/vocab/channels'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import type { SkuBreakdown } from '../sales'
import type { useSkuBreakdown } from './cardData'

export function SkuSalesByFop({ read, windowDays }: { read: ReturnType<typeof useSkuBreakdown>; windowDays: number }) {
  // Without an error, the section is absent both before there is data and when the data holds no
  // shops. An error still opens the panel, so that Loaded gets to handle it.
  if (!read.error && !read.data?.shops.length) return null
  return (
    <div className="prd-stack" aria-busy={read.isStale}>
      <Panel
        title={`Продажі по ФОПах · ${windowDays} дн`}
        actions={read.data && <small>Усього: {read.data.totals.sold} шт</small>}
      >
        <Loaded read={read}>{(breakdown) => <Shops {...breakdown} />}</Loaded>
      </Panel>
    </div>
  )
}

const Shops = ({ shops, totals, best_shop_id }: SkuBreakdown) => (
  <div className="prd-grid prd-by-shop">
    {shops.map(({ shop_id, shop_name, total_sold, total_revenue, cards }) => {
      // A matching best_shop_id is not enough: with 0 pieces sold in total, no shop gets the tint
      // or the badge.
      const isBest = shop_id === best_shop_id && totals.sold > 0
      return (
        <div key={shop_id} className="prd-box" data-tint={isBest ? 'positive' : undefined}>
          <div className="prd-inline">
            <b className="prd-clip">{shortFop(shop_name)}</b>
            {isBest && <Pill tone="positive">✓ ТОП</Pill>}
          </div>
          <p>
            <b className="prd-large" data-ink={isBest ? 'positive' : undefined}>
              {total_sold} шт
            </b>{' '}
            <small>{formatUah(total_revenue, { unit: 'грн' })} виручки</small>
          </p>
          {cards.map(({ product_id, marketplace, sold }) => (
            <div key={`${marketplace} ${product_id}`} className="prd-inline">
              <span style={{ color: channelColor(marketplace) }} aria-hidden="true">
                ●
              </span>
              {channelLabel(marketplace)}
              <span className="prd-end">{sold} шт</span>
            </div>
          ))}
        </div>
      )
    })}
  </div>
)
