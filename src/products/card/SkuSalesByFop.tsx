import { formatNumber } from '@/core/format'
import { channelColor, channelLabel } from '@/core/vocab/channels'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { useSkuBreakdown } from './cardData'

export function SkuSalesByFop({ sku, windowDays }: { sku: string; windowDays: number }) {
  const { data } = useSkuBreakdown(sku, windowDays)
  if (!data?.shops?.length) return null
  return (
    <Panel title={`Продажі по ФОПах · ${windowDays} дн`} actions={<small>Усього: {data.totals.sold} шт</small>}>
      <div className="prd-grid">
        {data.shops.map(({ shop_id, shop_name, total_sold, total_revenue, cards }) => {
          const isBest = shop_id === data.best_shop_id && data.totals.sold > 0
          return (
            <div key={shop_id} className="prd-box" data-tint={isBest ? 'positive' : undefined}>
              <div className="prd-inline">
                <b className="prd-clip">{shop_name}</b>
                {isBest && <Pill tone="positive">✓ ТОП</Pill>}
              </div>
              <p>
                <b className="prd-large" data-ink={isBest ? 'positive' : undefined}>
                  {total_sold} шт
                </b>{' '}
                <small>{formatNumber(total_revenue)} грн виручки</small>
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
    </Panel>
  )
}
