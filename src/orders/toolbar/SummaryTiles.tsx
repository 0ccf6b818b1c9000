/*
 * Draws the key figures above the order list from one summary record. Each value passes through a
 * helper that covers the waiting and failed states. Two tiles are also switches: a click toggles
 * an attention filter in the shared filters, and the tile shows as pressed while that filter is
 * on.
 */
import { memo, type ReactNode } from 'react'
import { useCurrency } from '@/core/currency'
import { formatNumber, periodLabel } from '@/core/format'
import { type Attention, type OrderFilters, toggleAttention } from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'
import type { OrderSummaryRecord } from '../order'

interface Props {
  /** None until the first answer. */
  summary: OrderSummaryRecord | undefined
  /**
   * Without it, money tiles show just the currency unit, and the unpaid tile shows the number of
   * orders in place of their sum.
   */
  seesTurnover: boolean
  /** None is on its way. */
  isFailed: boolean
  period: OrderFilters['period']
  attention: OrderFilters['attention']
  update: UpdateFilters
}

/**
 * Memoised, which helps only while `update` and the summary keep their identity between renders.
 */
export const SummaryTiles = memo(function SummaryTiles(props: Props) {
  const { summary, seesTurnover, isFailed, period, attention: shown, update } = props
  const { fmt, unit } = useCurrency()
  const span = periodLabel(period)
  // The average passes 0 here when nothing was sold, which avoids a division by zero; revenue of
  // 3000 from 4 sold orders gives 750.
  const money = (amount: number) => (
    <>
      {seesTurnover && `${fmt(amount)} `}
      <small>{unit}</small>
    </>
  )
  // A summary that is there wins even if a later request failed, so old figures stay visible. With
  // none, a failure gives a dash and waiting gives a placeholder.
  const show = (draw: (facts: OrderSummaryRecord) => ReactNode) =>
    summary ? draw(summary) : isFailed ? '—' : <span className="ov-skel ord-awaited" />
  // Spread into a tile, this supplies the three props that make it a switch, so they cannot
  // disagree about the key.
  const attention = (key: Attention) => ({
    attention: key,
    isOn: shown === key,
    // Toggles from the latest filters, so a second click takes the filter off again.
    onClick: () => update((now) => toggleAttention(now, key)),
  })
  return (
    <div className="ord-tiles">
      <Tile
        label="Виручка"
        value={show((facts) => money(facts.revenue ?? 0))}
        sub={span}
        title="Прийняті, відправлені й виконані замовлення — без нових, скасованих, відмов і повернених"
      />
      <Tile label="Замовлень" value={show(({ count }) => formatNumber(count, 0))} sub={span} />
      <Tile
        label="Середній чек"
        value={show(({ revenue = 0, sold }) => money(sold ? revenue / sold : 0))}
        sub={show(({ sold }) => `виручка ÷ ${formatNumber(sold, 0)} замовл.`)}
      />
      <Tile
        label="В обробці"
        value={show(({ processing }) => formatNumber(processing, 0))}
        sub="зараз"
        tone="warning"
      />
      <Tile
        label="Без ТТН"
        value={show(({ no_ttn }) => formatNumber(no_ttn, 0))}
        sub="з тих, що в обробці"
        tone={summary?.no_ttn ? 'negative' : undefined}
        title="Замовлення в обробці, на які ще не виписана ТТН. Клікни — покажу їх"
        {...attention('no_ttn')}
      />
      <Tile
        label="Клієнт не оплатив"
        value={show(({ unpaid_sum, unpaid_count }) =>
          seesTurnover ? money(unpaid_sum) : formatNumber(unpaid_count, 0),
        )}
        sub={show(({ unpaid_count }) => `${unpaid_count} замовл. з передоплатою`)}
        tone={summary?.unpaid_count ? 'warning' : undefined}
        title="Замовлення в обробці з оплатою наперед (Prom-оплата, картка, на рахунок), за які клієнт ще не заплатив. Післяплата сюди не входить. Не відправляйте, поки не оплатять. Клікни — покажу їх"
        {...attention('unpaid')}
      />
    </div>
  )
})

interface TileProps {
  label: string
  value: ReactNode
  sub: ReactNode
  tone?: 'warning' | 'negative'
  title?: string
  /** What a click shows in the list. */
  attention?: Attention
  /**
   * Also replaces the line under the value with a hint on how to reset the filter.
   */
  isOn?: boolean
  onClick?: () => void
}
function Tile({ label, value, sub, tone, title, attention, isOn = false, onClick }: TileProps) {
  const content = (
    <>
      <span className="kx-kpi-label">{label}</span>
      <span className="kx-kpi-num sm" data-tone={tone}>
        {value}
      </span>
      <span className="kx-kpi-sub">{isOn ? 'показано в списку · клікни, щоб скинути' : sub}</span>
    </>
  )
  // With no attention key the tile has nothing to switch and stays a plain box, out of the
  // keyboard's tab order.
  if (!attention)
    return (
      <div className="kx-card ord-tile" title={title}>
        {content}
      </div>
    )
  // A real button gives keyboard use, and `aria-pressed` tells screen readers whether the filter
  // is on.
  return (
    <button
      type="button"
      className={`kx-card ord-tile kx-kpi-click${isOn ? ' on' : ''}`}
      data-gb={`kpi-${attention}`}
      title={title}
      aria-pressed={isOn}
      onClick={onClick}
    >
      {content}
    </button>
  )
}
