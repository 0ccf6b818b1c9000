/*
 * Shows how an article sold over a chosen number of days. The period is the only state: changing
 * it changes the arguments of useSalesHistory, and the answer is split into a summary with totals
 * per shop and a list of days. Revenue may be absent from the answer at each level, so all sums
 * pass through money, which prints a dash for undefined but still formats a real 0.
 */
import { useState } from 'react'
import { parseDateNoon } from '@/core/dayTexts'
import { formatNumber, formatUah } from '@/core/format'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded } from '@/ui_kit/Loaded'
import { Figure, ScrollList } from '../pieces'
import type { SalesHistoryRecord } from '../stock'
import { useSalesHistory } from './detailsData'

/**
 * Pairs of value and label, such as '7' and '7д'. The values are strings because the same text is
 * the option's identity, the state and the window_days parameter.
 */
const PERIODS = ['7', '30', '90', '365'].map((days) => [days, `${days}д`] as const)
const DAY = new Intl.DateTimeFormat('uk-UA', { weekday: 'short', day: '2-digit', month: 'short' })

/** Missing for somebody who may not see revenue. */
const money = (sum: number | undefined) => (sum === undefined ? '—' : formatUah(sum))

export function StockSalesHistory({ sku }: { sku: string }) {
  // Has to be one of the values in PERIODS, or no option would match at first. It lives outside
  // Loaded, so the period switch stays in place while another period loads.
  const [days, setDays] = useState('30')
  return (
    <>
      <GlassSeg size="sm" ariaLabel="Період" options={PERIODS} value={days} onChange={setDays} />
      <Loaded read={useSalesHistory(sku, days)} loadingText="Завантажую історію…">
        {({ summary, daily }) => (
          <div className="stock-moves">
            <Summary summary={summary} />
            <Days daily={daily} />
          </div>
        )}
      </Loaded>
    </>
  )
}

function Summary({ summary }: Pick<SalesHistoryRecord, 'summary'>) {
  // The totals come ready from the server and are not added up from by_shop. An empty by_shop
  // hides the heading, while the three totals remain, zeros included.
  const { total_qty, total_revenue, orders_count, by_shop } = summary
  return (
    <section className="stk-stack">
      <dl className="stk-figures">
        <Figure label="Продано">{formatNumber(total_qty)} шт</Figure>
        <Figure label="Виручка">{money(total_revenue)}</Figure>
        <Figure label="Замовлень">{formatNumber(orders_count)}</Figure>
      </dl>
      {by_shop.length > 0 && <h3 className="stk-heading">По ФОПах</h3>}
      <ul className="stk-lines">
        {by_shop.map(({ shop_id, shop_name, orders, qty, revenue }) => (
          <li key={shop_id} className="stk-line stock-sold">
            <span>{shop_name}</span>
            <span>{formatNumber(orders)} зам.</span>
            <span>{formatNumber(qty)} шт</span>
            <b>{money(revenue)}</b>
          </li>
        ))}
      </ul>
    </section>
  )
}

function Days({ daily }: Pick<SalesHistoryRecord, 'daily'>) {
  // Replaces only the list of days; the summary beside it is rendered all the same.
  if (daily.length === 0) return <p className="kx-waiting">За обраний період продажів цього SKU не було.</p>
  // The bold line of a day has an empty span where its entries show their number of orders, so
  // both have four cells and the quantities and sums can line up. Entries are keyed by shop name
  // and marketplace together, which must be unique within a day: one shop may sell on two
  // marketplaces, and two shops on the same one.
  return (
    <section className="stk-stack">
      <h3 className="stk-heading">По днях ({daily.length})</h3>
      <ScrollList label="Продажі по днях">
        {daily.map(({ date, total_qty, total_revenue, entries }) => (
          <li key={date} className="stk-line stock-day">
            <b className="stock-sold">
              <span>{DAY.format(parseDateNoon(date))}</span>
              <span />
              <span>{formatNumber(total_qty)} шт</span>
              <span>{money(total_revenue)}</span>
            </b>
            {entries.map(({ shop_name, marketplace, orders_count, qty, revenue }) => (
              <small key={`${shop_name} ${marketplace}`} className="stock-sold">
                <span>
                  <i data-prom={marketplace === 'prom' || undefined} />
                  {shop_name} · {marketplace.toUpperCase()}
                </span>
                <span>{formatNumber(orders_count)} зам.</span>
                <span>{formatNumber(qty)} шт</span>
                <span>{money(revenue)}</span>
              </small>
            ))}
          </li>
        ))}
      </ScrollList>
    </section>
  )
}
