/*
 * Draws the single lines of the money flow: what is taken off the revenue, and what is left at
 * some step. Both rows take plain sums and work out their share of the revenue with `shareOf`, so
 * the text and the bar agree. They hold no state; order and visibility are up to the card that
 * places them.
 */
import { formatAdaptiveDecimal, formatPercent } from '@/core/figures'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import { isSome } from '../kpi'
import { deductionTitle, type Outflow, shareOf } from './moneyFlow'

/**
 * Keyed by the `kind` of an `Outflow` and spread into the bar, so a new kind needs its look here
 * too.
 */
const BAR_LOOKS = {
  deduction: { color: 'var(--viz-neg)', op: 0.75 },
  cogs: { color: 'var(--text-3)', op: 0.6 },
  expense: { color: 'var(--viz-warn)', op: 0.6 },
}

/**
 * Does nothing when no element with that id is on the page.
 */
const showBuyout = () => document.getElementById('ov-buyout')?.scrollIntoView({ behavior: 'smooth', block: 'start' })
/**
 * Swaps the hyphen for a true minus sign, to match the one written before the amounts.
 */
const shareText = (share: number) => `${formatAdaptiveDecimal(share).replace('-', '−')}%`

export function DeductionRow({ row, revenue }: { row: Outflow; revenue: number }) {
  const M = useMoneyFormat()
  const { k, kind, label, amount, estimate } = row
  const share = shareOf(amount, revenue)
  return (
    <div className="ov-flow-row" title={deductionTitle(row, revenue, M)}>
      <span className="ov-name">
        {k === 'refusal' ? (
          <button type="button" className="ov-plain ov-cut ov-dotted" onClick={showBuyout}>
            {label}
          </button>
        ) : (
          <span className="ov-cut">{label}</span>
        )}
        {isSome(estimate) && <span className="ov-tag">оцінка</span>}
      </span>
      <span className="ov-num">−{M.money(amount)}</span>
      <span className="ov-muted">{shareText(share)}</span>
      <ProgressBar
        pct={share}
        {...BAR_LOOKS[kind]}
        label={`${label}, ${M.num(amount)} гривень, ${formatPercent(share)} виручки`}
      />
    </div>
  )
}

/** What is left at some step; the last one is bold and has a bar. */
export function TotalRow(props: { label: string; sum: number; revenue: number; isLast?: boolean }) {
  const { label, sum, revenue, isLast } = props
  const M = useMoneyFormat()
  const isLoss = sum < 0
  // The sign is written apart from the amount, and the bar needs a positive length. A sum of −1
  // 000 from a revenue of 10 000 is shown as a minus before 1 000, with a share of −10 and a bar
  // of 10 in the negative colour.
  const size = Math.abs(sum)
  return (
    <div className="ov-flow-row" data-last={isLast || undefined}>
      <span className="ov-cut">{label}</span>
      <span className="ov-num" data-tone={isLoss ? 'negative' : undefined}>
        {`${isLoss ? '−' : ''}${M.money(size)}`}
      </span>
      <span className="ov-muted">{revenue !== 0 && shareText(shareOf(sum, revenue))}</span>
      {isLast && (
        <ProgressBar
          pct={shareOf(size, revenue)}
          color={isLoss ? 'var(--viz-neg)' : undefined}
          label={`${isLoss ? 'Збиток' : 'Прибуток'}, ${M.num(size)} гривень`}
        />
      )}
    </div>
  )
}
