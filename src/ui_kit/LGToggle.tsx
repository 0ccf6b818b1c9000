/*
 * A switch that holds no state: a click reports the opposite of `on`, and the knob's side changes
 * only once the caller passes the new value back.
 */
import type { CSSProperties } from 'react'

interface LGToggleProps {
  on: boolean
  onChange: (next: boolean) => void
  style?: CSSProperties
  disabled?: boolean
  /** Name for screen readers, where no visible label is tied to the switch. */
  ariaLabel?: string
  id?: string
}

export function LGToggle({ on, onChange, style, disabled, ariaLabel, id }: LGToggleProps) {
  return (
    <button
      type="button"
      role="switch"
      id={id}
      aria-checked={on}
      aria-label={ariaLabel}
      className={on ? 'lg-toggle on' : 'lg-toggle'}
      style={style}
      disabled={disabled}
      onClick={(event) => {
        // Keeps the click from also reaching a React handler on a row around the switch.
        event.stopPropagation()
        onChange(!on)
      }}
    >
      <span className="lg-toggle-knob" />
    </button>
  )
}
