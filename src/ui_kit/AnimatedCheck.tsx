/*
 * A square toggle button with a tick drawn inside; it keeps no state, so `checked` must come back
 * changed from the owner after `onClick`.
 */
import './AnimatedCheck.css'

interface AnimatedCheckProps {
  checked: boolean
  onClick?: (event: React.MouseEvent<HTMLButtonElement>) => void
  size?: number
  title?: string
}

export function AnimatedCheck({ checked, onClick, size = 20, title }: AnimatedCheckProps) {
  // The tick takes 70% of the button: 14 px at the default 20.
  const tick = Math.round(size * 0.7)
  return (
    <button
      type="button"
      aria-pressed={checked}
      aria-label={title}
      title={title}
      className="kx-anim-check"
      style={{ width: size, height: size }}
      onClick={onClick}
    >
      <svg width={tick} height={tick} viewBox="0 0 24 24" aria-hidden="true">
        <path d="M5 12.5l4.5 4.5L19 7.5" pathLength={1} />
      </svg>
    </button>
  )
}
