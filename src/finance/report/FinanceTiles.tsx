/*
 * Lays out four tiles with the totals of a profit and loss report: turnover, gross profit,
 * expenses and net profit. The tiles are drawn even before there are totals, with undefined sums
 * passed on to the formatter, so the layout is there from the start. While the figures are stale
 * the group is marked busy.
 */
import { formatNumber, formatUah } from '@/core/format'
import type { PnlReport } from '../pnl'
import { formatShare } from '../uah'

/**
 * Breaking even counts as positive: only a sum below 0 is negative.
 */
const toneOf = (profit: number) => (profit < 0 ? 'negative' : 'positive')

export function FinanceTiles({ totals, isStale }: { totals: PnlReport['totals'] | undefined; isStale: boolean }) {
  const margin = totals?.margin_pct
  // Null means that the profit is not known. It gets no tone, because a comparison with 0 would
  // colour it as a gain.
  const net = totals?.net_profit
  return (
    <div className="fin-tiles" aria-busy={isStale}>
      <FinanceStatTile
        label="Оборот"
        sum={totals?.revenue}
        hint={totals && `${formatNumber(totals.orders)} замовлень`}
        size="hero"
      />
      <FinanceStatTile label="Валовий прибуток" sum={totals?.gross_profit} hint="після комісій і собівартості" />
      <FinanceStatTile label="Витрати" sum={totals?.expenses_total} hint="оренда, зарплата, реклама…" />
      <FinanceStatTile
        label="Чистий прибуток"
        sum={net}
        hint={typeof margin === 'number' ? `${formatShare(margin)} від обороту` : undefined}
        tone={typeof net === 'number' ? toneOf(net) : undefined}
        size="wide"
      />
    </div>
  )
}

interface TileProps {
  label: string
  sum: number | null | undefined
  hint: string | undefined
  tone?: 'negative' | 'positive'
  size?: 'hero' | 'wide'
}
/**
 * A no-break space fills in for a missing hint, so the tile keeps the height of that line.
 */
const FinanceStatTile = ({ label, sum, hint, tone, size }: TileProps) => (
  <section className="kx-card fin-tile" aria-label={label} data-size={size}>
    <span className="fin-tile-label">{label}</span>
    <b className="fin-cut" data-tone={tone}>
      {formatUah(sum)}
    </b>
    <span className="fin-note">{hint ?? '\u00a0'}</span>
  </section>
)
