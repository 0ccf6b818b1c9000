/*
 * Draws one button per option and hands the picked key to the caller. It holds no state, so the
 * pressed button changes when the caller passes a new `value`.
 */
import type { LucideIcon } from 'lucide-react'
import { playClickTick } from '@/core/sound'
import './interface.css'

interface Props<Key> {
  label: string
  value: Key
  options: readonly (readonly [key: Key, label: string, icon?: LucideIcon])[]
  onChange: (key: Key) => void
}
/** Shows only what `value` says, so a choice that the server refuses never looks taken. */
export function SettingsSegmented<Key>({ label, value, options, onChange }: Props<Key>) {
  function choose(key: Key) {
    // A click on the pressed option makes no sound and no write. Keys are compared by identity, so
    // `Key` should be a primitive.
    if (key === value) return
    playClickTick()
    onChange(key)
  }
  return (
    <fieldset className="interface-segments" aria-label={label}>
      {options.map(([key, text, Icon]) => (
        <button
          key={text}
          type="button"
          className="interface-choice"
          aria-pressed={key === value}
          onClick={() => choose(key)}
        >
          {Icon && <Icon size={13} />}
          {text}
        </button>
      ))}
    </fieldset>
  )
}
