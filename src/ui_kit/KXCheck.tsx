import type { ChangeEvent, MouseEvent } from 'react'

interface KXCheckProps {
  checked: boolean | null | undefined
  onChange?: (next: boolean, event: ChangeEvent<HTMLInputElement>) => void
  onClick?: (event: MouseEvent<HTMLLabelElement>) => void
  title?: string
  ariaLabel?: string
  disabled?: boolean
}

export function KXCheck({ onClick, title, ariaLabel = title, ...box }: KXCheckProps) {
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the native box inside answers the keyboard
    // biome-ignore lint/a11y/noLabelWithoutControl: the same box is its control
    <label
      className="kx-check"
      title={title}
      onClick={(event) => {
        event.stopPropagation() // a box in a clickable row never presses the row
        onClick?.(event)
      }}
    >
      <CheckBox ariaLabel={ariaLabel} {...box} />
    </label>
  )
}

/** The bare box: what stands around it is its label. */
export const CheckBox = ({
  checked,
  onChange,
  ariaLabel,
  disabled,
}: Pick<KXCheckProps, 'checked' | 'onChange' | 'ariaLabel' | 'disabled'>) => (
  <>
    <input
      type="checkbox"
      className="kx-check__input"
      checked={Boolean(checked)}
      disabled={disabled}
      aria-label={ariaLabel}
      onChange={(event) => onChange?.(event.target.checked, event)}
    />
    <span className="kx-check__box" aria-hidden>
      {checked && ( // a long table holds hundreds of empty boxes, and each drawing slows its scrolling
        <svg className="kx-check__check" viewBox="0 0 24 24" role="presentation">
          <path d="M5 12.5l4.5 4.5L19 7.5" />
        </svg>
      )}
    </span>
  </>
)
