import { changePct, formatAdaptiveDecimal } from '@/core/figures'
import './charts.css'

interface Props {
  cur: number | null | undefined
  old: number | null | undefined
  size?: number
  title?: string
}

/** The change of a figure in percent; nothing where there is no earlier figure. */
export function DeltaBadge({ cur, old, size = 12, title }: Props) {
  const change = changePct(cur, old)
  if (change === null) return null
  return (
    <span className="kx-delta" data-down={change < 0 || undefined} style={{ fontSize: size }} title={title}>
      {`${change < 0 ? '↓' : '↑'}\u2009${formatAdaptiveDecimal(Math.abs(change))}%`}
    </span>
  )
}
