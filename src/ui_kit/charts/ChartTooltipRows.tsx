/*
 * Lays out the inside of a chart's tooltip: a title, a swatch, value and label for each row, and a
 * foot if there is one.
 */
import { Fragment, type ReactNode } from 'react'
import './charts.css'

export interface TooltipRow {
  /** The value, as it is written. */
  v: string
  /**
   * Also the React key of its row, so it has to be unique within one tooltip.
   */
  label: string
  color?: string
}

export const ChartTooltipRows = (props: { title: string; rows: readonly TooltipRow[]; foot?: ReactNode }) => (
  <div className="kx-tip">
    <div className="kx-tip-title">{props.title}</div>
    <div className="kx-tip-rows">
      {props.rows.map(({ v, label, color }) => (
        <Fragment key={label}>
          <i style={{ background: color }} />
          <b>{v}</b>
          <span>{label}</span>
        </Fragment>
      ))}
    </div>
    {props.foot && <div className="kx-tip-foot">{props.foot}</div>}
  </div>
)
