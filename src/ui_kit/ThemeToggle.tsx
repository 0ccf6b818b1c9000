/*
 * Draws a button that asks its owner for the other theme. It holds no state, so the picture
 * changes only when a new `theme` comes back through the props. One SVG serves both looks, and
 * `data-dark` tells the style sheet which is on.
 */
import type { Theme } from '@/core/shell'
import { tapFeedback } from '@/core/sound'
import './ThemeToggle.css'

/**
 * Degrees: one short stroke at the top is turned about the centre (12, 12), so 90 puts it at the
 * right.
 */
const RAYS = [0, 45, 90, 135, 180, 225, 270, 315]

interface Props {
  theme: Theme
  onChange: (theme: Theme) => void
  /** In place of the name of the theme that a press brings. */
  title?: string
}
/** The sun turns into the moon and back. */
export function ThemeToggle({ theme, onChange, title: named }: Props) {
  const isDark = theme === 'dark'
  const title = named ?? (isDark ? 'Світла тема' : 'Темна тема')
  // By its attributes alone the mask's black circle misses the disc: the centres are about 21.6
  // apart, more than the radii 8 and 9 together.
  return (
    <button
      type="button"
      className="kx-icon-btn theme-toggle"
      data-dark={isDark || undefined}
      title={title}
      aria-label={title}
      onClick={() => {
        tapFeedback()
        onChange(isDark ? 'light' : 'dark')
      }}
    >
      <svg width="15" height="15" viewBox="0 0 24 24" aria-hidden="true">
        <mask id="theme-toggle-moon">
          <rect width="24" height="24" fill="#fff" />
          <circle className="theme-toggle-shade" cx="30" cy="0" r="8" fill="#000" />
        </mask>
        <circle
          className="theme-toggle-disc"
          cx="12"
          cy="12"
          r="9"
          fill="currentColor"
          mask="url(#theme-toggle-moon)"
        />
        <g className="theme-toggle-rays" stroke="currentColor" strokeWidth="2" strokeLinecap="round">
          {RAYS.map((angle) => (
            <path key={angle} d="M12 1.5v2" transform={`rotate(${angle} 12 12)`} />
          ))}
        </g>
      </svg>
    </button>
  )
}
