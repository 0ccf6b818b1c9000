/*
 * Holds the small controls from which the automation forms are built: choice chips, captioned
 * rows, number fields, an icon box and a message preview. None of them keeps state; each draws the
 * value it is given and reports a press or an edit through onChange, so nothing changes on screen
 * until the parent passes a new value.
 */
import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { toggled } from '@/core/collections'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import '../automations.css'

/**
 * false becomes undefined, which leaves data-on out altogether; React would write data-on="false",
 * and a selector on the bare attribute would match it.
 */
export const ItemIconBox = ({ icon: Icon, isOn }: { icon: LucideIcon; isOn: boolean }) => (
  <span className="auto-icon" data-on={isOn || undefined}>
    <Icon size={17} aria-hidden="true" />
  </span>
)

interface ChoiceProps<Key> {
  options: readonly (readonly [Key, string])[]
  value: Key
  onChange: (key: Key) => void
}
/**
 * Labels serve as React keys, so they must differ within one list. The comparison is strict: null
 * lights only an option whose key is null, and undefined lights none of the options that hold null
 * or text.
 */
export const ChooseOne = <Key,>({ options, value, onChange }: ChoiceProps<Key>) =>
  options.map(([key, label]) => (
    <ChoiceChip key={label} isOn={key === value} onClick={() => onChange(key)}>
      {label}
    </ChoiceChip>
  ))

interface SetProps<Key> {
  options: readonly (readonly [Key, string])[]
  chosen: readonly Key[] | null | undefined
  onChange: (keys: Key[]) => void
}
export function ChooseSome<Key>({ options, chosen, onChange }: SetProps<Key>) {
  // null and undefined both count as nothing chosen, though onChange reports an array in either
  // case.
  const keys = chosen ?? []
  const toggle = (key: Key) => onChange(toggled(keys, key))
  return options.map(([key, label]) => (
    <ChoiceChip key={String(key)} isOn={keys.includes(key)} onClick={() => toggle(key)}>
      {label}
    </ChoiceChip>
  ))
}

interface RowProps {
  caption: string
  title?: string
  note?: ReactNode
  children: ReactNode
}
export const OptionRow = ({ caption, title, note, children }: RowProps) => (
  <div className="auto-option">
    <span title={title}>{caption}</span>
    <fieldset className="auto-line" aria-label={caption}>
      {children}
    </fieldset>
    {note && <p className="kx-hint">{note}</p>}
  </div>
)

interface NumberProps {
  label: string
  /** The word before the number. */
  before?: string
  unit?: string
  value: string | number | null | undefined
  placeholder?: string
  hasDecimals?: boolean
  /**
   * Gets text, not a number, and '' once the field is emptied.
   */
  onChange: (digits: string) => void
}
/**
 * A stored 1.5 is shown as "1,5", and an edit reports the text with whichever separator it then
 * has. Other characters are dropped as they are typed: "2,5 кг" gives "2,5" with hasDecimals, and
 * "300 грн" gives "300" without it.
 */
export const NumberInput = ({ label, before, unit, value, placeholder, hasDecimals, onChange }: NumberProps) => (
  <span className="auto-line">
    {before}
    <input
      className="kx-input auto-number"
      aria-label={label}
      inputMode={hasDecimals ? 'decimal' : 'numeric'}
      placeholder={placeholder}
      value={String(value ?? '').replace('.', ',')}
      onChange={({ target }) => onChange(target.value.replace(hasDecimals ? /[^\d.,]/g : /\D/g, ''))}
    />
    {unit}
  </span>
)

export const ChatBubblePreview = ({ text, who = 'Ваш магазин' }: { text: string; who?: string }) => (
  <figure className="auto-bubble">
    <figcaption>{who}</figcaption>
    <p>{text || '…'}</p>
  </figure>
)
