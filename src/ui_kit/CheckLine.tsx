import type { ReactNode } from 'react'
import { CheckBox } from './KXCheck'

interface Props {
  checked: boolean
  onChange: (next: boolean) => void
  title?: string
  children: ReactNode
}
/** A box with its text; both take the press. */
export const CheckLine = ({ checked, onChange, title, children }: Props) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the box inside is its control
  <label className="kx-check-line" title={title}>
    <span className="kx-check">
      <CheckBox checked={checked} onChange={onChange} />
    </span>
    <span>{children}</span>
  </label>
)
