/*
 * A read-only field with a copy button beside it; focusing the field selects its whole text, so it
 * can be copied by hand too.
 */
import type { ReactNode } from 'react'
import { CopyButton, type CopyButtonProps } from './CopyButton'
import './CopyField.css'

interface Props extends Pick<CopyButtonProps, 'copiedLabel' | 'copiedMs' | 'onCopy'> {
  value: string
  label?: string
  /**
   * Left out, it reaches `CopyButton` as undefined, and the default label there applies.
   */
  copyLabel?: string
  /** Further buttons. */
  children?: ReactNode
}
/** A link or a key to take elsewhere. */
export const CopyField = ({ value, label, copyLabel, children, ...button }: Props) => (
  <div className="kx-field">
    {label && <span className="lg-label lg-label--soft">{label}</span>}
    <div className="kx-copy-field">
      <input
        className="kx-input kx-mono"
        aria-label={label ?? 'Текст для копіювання'}
        readOnly
        value={value}
        onFocus={({ target }) => target.select()}
      />
      <CopyButton {...button} text={value} label={copyLabel} />
      {children}
    </div>
  </div>
)
