/*
 * Draws incoming and missed calls by hour as an SVG. Both bars of an hour share one scale and one
 * place, the missed one painted over the incoming.
 */
import type { CallsAnalyticsRecord } from '../call'

/**
 * The width of one hour in the drawing's units; 24 of them make it 336 wide.
 */
const SLOT = 14
const BAR = 10
const HEIGHT = 90

export function CallsByHourChart({ hours }: Pick<CallsAnalyticsRecord, 'hours'>) {
  // The 1 prevents division by zero when there are no incoming calls, and covers an empty list
  // too.
  const scale = Math.max(1, ...hours.map(({ incoming }) => incoming))
  function bar(count: number, className: string) {
    // With a peak of 20, a count of 5 is 22.5 high and starts at y 67.5, because y grows
    // downwards.
    const height = (count / scale) * HEIGHT
    return count > 0 && <rect className={className} y={HEIGHT - height} width={BAR} height={height} rx={2} />
  }
  return (
    <figure className="calls-hours">
      <svg viewBox={`0 0 ${24 * SLOT} 104`} role="img" aria-label="Вхідні та пропущені за годинами">
        <line x2={24 * SLOT} y1={HEIGHT} y2={HEIGHT} />
        {hours.map(({ h, incoming, missed }) => (
          <g key={h} transform={`translate(${h * SLOT + 2})`}>
            <title>{`${String(h).padStart(2, '0')}:00 — вхідних ${incoming}, пропущено ${missed}`}</title>
            <rect width={BAR} height={HEIGHT} fill="transparent" />
            {bar(incoming, 'calls-hours-in')}
            {bar(missed, 'calls-hours-missed')}
            {h % 3 === 0 && (
              <text x={BAR / 2} y={101}>
                {h}
              </text>
            )}
          </g>
        ))}
      </svg>
      <figcaption>
        <i className="calls-hours-in" /> Вхідні
        <i className="calls-hours-missed" /> Пропущені
      </figcaption>
    </figure>
  )
}
