/*
 * A controlled search field that takes typed text and scanned codes alike: both reach the caller
 * through `onChange`, a code after `latinKeys`.
 */
import { Search } from 'lucide-react'
import { type ComponentProps, type KeyboardEvent, useState } from 'react'
import { latinKeys } from './latinKeys'
import { strayCodes } from './strayCodes'
import './SearchBox.css'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  onChange: (text: string) => void
  /** Name for screen readers. */
  label?: string
}
/** The search above a list. */
export function SearchBox({ onChange, onKeyDown, label = 'Пошук', className = '', ...attributes }: Props) {
  // React calls `strayCodes` once per mount, so one listener hears every key of this field across
  // renders.
  const [hearCode] = useState(strayCodes)
  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    const scanned = hearCode(event, '', true)
    // It takes the place of the code before it.
    if (scanned) onChange(latinKeys(scanned.code))
    // The caller's handler runs for each key, also after a scan.
    onKeyDown?.(event)
  }
  // `value` comes in with the attributes; the handlers stand after them so that the caller's can't
  // replace these.
  return (
    <div className={`kx-search ${className}`}>
      <Search size={14} aria-hidden="true" />
      <input
        type="search"
        className="lg-input"
        aria-label={label}
        autoComplete="off"
        spellCheck={false}
        {...attributes}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={handleKey}
      />
    </div>
  )
}
