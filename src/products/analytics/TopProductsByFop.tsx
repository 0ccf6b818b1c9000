/*
 * Lists the best-selling goods of each shop, parted by marketplace. One read for the window brings
 * all shops with their totals. How many rows are drawn is kept here and passed to each list, which
 * hands back a request for more. Nothing is read again when a list grows, as it only uncovers
 * products that the answer already holds.
 */
import { useState } from 'react'
import { formatUah } from '@/core/format'
import { shortFop } from '@/core/shopNames'
import { channelColor, channelLabel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import type { MarketSales } from '../sales'
import { useTopProducts } from './analyticsData'

/**
 * Rows added by one click. The tab starts with 10 and the read asks for 15, so a single click can
 * uncover the rest.
 */
const MORE = 5
/**
 * These words are also the keys of the row counts and of each shop's sales, so a new one needs
 * both. 'prom' is drawn even without sales and then says so; 'rozetka' is drawn only if it has
 * products or a sold count above zero.
 */
const MARKETS = ['prom', 'rozetka'] as const

export function TopProductsByFop({ windowDays, topN }: { windowDays: number; topN: number }) {
  // One count per marketplace, shared by all shops: asking for more in one shop lengthens the
  // lists of that marketplace in the others too. `topN` is only the starting value, so a later
  // change of the prop does not reset it.
  const [rowCounts, setRowCounts] = useState({ prom: topN, rozetka: topN })
  return (
    <Loaded
      read={useTopProducts(windowDays)}
      loadingText="Будую профіль по ФОПах…"
      isEmpty={({ shops }) => shops.length === 0}
      empty="За цей час продажів не було"
    >
      {({ shops, totals }) => (
        <Panel
          title={
            <>
              Топ товарів по ФОПах <Pill>{windowDays} дн</Pill>
            </>
          }
          actions={<small>Виручка: {formatUah(totals.revenue, { unit: 'грн' })}</small>}
        >
          <div className="prd-grid prd-shops">
            {shops.map((shop) => (
              <section key={shop.shop_id} className="prd-box">
                <div className="prd-inline">
                  <h3 className="prd-clip">{shortFop(shop.shop_name)}</h3>
                  <small className="prd-end">
                    {shop.total_sold} шт · {formatUah(shop.total_revenue, { unit: 'грн' })}
                  </small>
                </div>
                {MARKETS.filter(
                  (market) => market === 'prom' || shop.rozetka.products.length > 0 || shop.rozetka.sold > 0,
                ).map((market) => (
                  <MarketList
                    key={market}
                    market={market}
                    sales={shop[market]}
                    isLeader={shop.leader_marketplace === market}
                    count={rowCounts[market]}
                    onMore={() => setRowCounts({ ...rowCounts, [market]: rowCounts[market] + MORE })}
                  />
                ))}
              </section>
            ))}
          </div>
        </Panel>
      )}
    </Loaded>
  )
}

interface ListProps {
  market: string
  sales: MarketSales
  isLeader: boolean
  /**
   * May exceed the number of products; `slice` then simply gives them all.
   */
  count: number
  onMore: () => void
}
/**
 * The button names what the click will really uncover: with 12 products and a count of 10 it
 * offers 2, with 20 it offers 5, and once all are drawn it is gone. The row key joins id, article
 * and name, so products that share one of these still differ.
 */
const MarketList = ({ market, sales, isLeader, count, onMore }: ListProps) => (
  <>
    <div className="prd-inline">
      <b style={{ color: channelColor(market) }}>{channelLabel(market)}</b>
      {isLeader && <Pill color={channelColor(market)}>лідер</Pill>}
      <small className="prd-end">
        {sales.sold} шт · {formatUah(sales.revenue, { unit: 'грн' })}
      </small>
    </div>
    {sales.products.length === 0 && <small>— нічого не продано</small>}
    <ul className="prd-rows">
      {sales.products.slice(0, count).map(({ product_id, name, sku, image, sold, revenue }) => (
        <li key={`${product_id} ${sku} ${name}`} className="prd-row">
          <Thumb url={image} />
          <div className="prd-main">
            <span className="prd-clip" title={name}>
              {name}
            </span>
            <small>Артикул {sku || '—'}</small>
          </div>
          <div className="prd-side">
            <b>{sold} шт</b>
            <small>{formatUah(revenue, { unit: 'грн' })}</small>
          </div>
        </li>
      ))}
    </ul>
    {sales.products.length > count && (
      <Button kind="ghost" onClick={onMore}>
        + ще {Math.min(MORE, sales.products.length - count)}
      </Button>
    )}
  </>
)
