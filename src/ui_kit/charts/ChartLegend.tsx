/*
 * Lists the series of a chart as coloured marks with labels, which are also the React keys and so
 * must differ.
 */
import './charts.css'

export interface LegendItem {
  label: string
  color: string
  /** A series of bars; a line otherwise. */
  bar?: boolean
}

export const ChartLegend = ({ items }: { items: readonly LegendItem[] }) => (
  <div className="kx-legend">
    {items.map(({ label, color, bar }) => (
      <span key={label}>
        <i data-bar={bar || undefined} style={{ background: color }} />
        {label}
      </span>
    ))}
  </div>
)
