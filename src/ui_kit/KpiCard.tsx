/*
 * Draws one figure as a card: a label with an optional hint above, the value in large type, then
 * an optional line below it and whatever children the caller adds. It keeps no state.
 */
import type { ReactNode } from 'react'

export interface KpiCardProps {
  label: ReactNode
  value: ReactNode
  sub?: ReactNode
  /**
   * Any CSS colour; left out, the number keeps the colour of the style sheet.
   */
  valueColor?: string
  hint?: ReactNode
  /** Colour of the line along the top edge. */
  accent?: string
  /**
   * Always written to `data-size`, but the number gets an extra class only for sm and lg: md is
   * the plain `kx-kpi-num`.
   */
  size?: 'sm' | 'md' | 'lg'
  children?: ReactNode
}

export function KpiCard({ label, value, sub, valueColor, hint, accent, size = 'md', children }: KpiCardProps) {
  return (
    <div className="kx-card kx-kpi" data-size={size}>
      {accent && (
        <span
          className="kx-kpi-line"
          style={{ background: `linear-gradient(90deg, ${accent}, transparent 80%)` }}
          aria-hidden
        />
      )}
      <div className="kx-kpi-top">
        <span className="kx-kpi-label">{label}</span>
        {hint && <span className="kx-kpi-sub">{hint}</span>}
      </div>
      <div className={size === 'md' ? 'kx-kpi-num' : `kx-kpi-num ${size}`} style={{ color: valueColor }}>
        {value}
      </div>
      {sub && <div className="kx-kpi-sub">{sub}</div>}
      {children}
    </div>
  )
}
