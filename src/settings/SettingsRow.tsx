import type { ReactNode } from 'react'
import './SettingsRow.css'

interface Props {
  label: ReactNode
  sub?: ReactNode
  /** The controls at the right. */
  children?: ReactNode
  below?: ReactNode
  /** Without the line that parts it from the next row. */
  last?: boolean
}

/** One row of a section: what it is about, and its controls. */
export function SettingsRow({ label, sub, children, below, last = false }: Props) {
  return (
    <div className="settings-row" data-last={last || undefined}>
      <div className="settings-row-line">
        <div className="settings-row-text">
          <b>{label}</b>
          {sub && <span>{sub}</span>}
        </div>
        <div className="settings-row-controls">{children}</div>
      </div>
      {below}
    </div>
  )
}

interface ChipProps {
  on: boolean
  onClick: () => void
  title?: string
  children: ReactNode
}
export function ToggleChip({ on, onClick, title, children }: ChipProps) {
  return (
    <button type="button" className="settings-chip" aria-pressed={on} title={title} onClick={onClick}>
      {children}
    </button>
  )
}
