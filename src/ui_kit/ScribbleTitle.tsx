/*
 * Draws a title and an optional subtitle over a decorative SVG loop that screen readers skip.
 */
import type { CSSProperties } from 'react'
import './ScribbleTitle.css'

interface ScribbleTitleProps {
  title?: string
  subtitle?: string
  color?: string
  height?: number
  fontSize?: number
}

/** A title inside a loop that draws itself. */
export function ScribbleTitle({
  title = 'Чекаємо ваші ідеї',
  subtitle = '',
  color = 'currentColor',
  height = 130,
  fontSize = 24,
}: ScribbleTitleProps) {
  // The 1200×600 drawing stretches to the box whatever its proportions. `pathLength` 1 lets styles
  // measure dashes as fractions of the loop. The cast is needed because `CSSProperties` doesn't
  // know `--ink`.
  return (
    <div className="kx-scribble" style={{ height, '--ink': color } as CSSProperties}>
      <svg viewBox="0 0 1200 600" preserveAspectRatio="none" aria-hidden="true">
        <path
          pathLength={1}
          d="M950 90C1250 300 1050 480 600 520 250 520 150 480 150 300 150 120 350 80 600 80c250 0 450 62 400 246"
        />
      </svg>
      <p className="kx-scribble-title" style={{ fontSize }}>
        {title}
      </p>
      {subtitle && <p className="kx-scribble-sub">{subtitle}</p>}
    </div>
  )
}
