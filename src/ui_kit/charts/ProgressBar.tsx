import { clamp } from './geometry'
import './charts.css'

interface Props {
  pct: number
  color?: string
  /** Opacity of the fill. */
  op?: number
  /** With it the bar is a picture for screen readers too. */
  label?: string
  /** A tick at so many percent, and its hover text. */
  marker?: number
  markerTitle?: string
}

/** A thin bar that shows a share. */
export function ProgressBar({ pct, color, op = 1, label, marker, markerTitle }: Props) {
  const picture = label ? { role: 'img', 'aria-label': label } : {}
  return (
    <span className="kx-share" {...picture}>
      {pct > 0 && (
        <span className="kx-share-fill" style={{ width: `${clamp(pct, 1, 100)}%`, background: color, opacity: op }} />
      )}
      {marker !== undefined && (
        <span className="kx-share-marker" style={{ left: `${clamp(marker, 0, 100)}%` }} title={markerTitle} />
      )}
    </span>
  )
}
