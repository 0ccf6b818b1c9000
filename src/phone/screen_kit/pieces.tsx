/*
 * Small building blocks for the phone's screens: buttons, text inputs, a choice of chips,
 * pictures, captions and switch rows. Values are held by the caller and come back through
 * `onChange`; only `Picture` keeps state of its own. The larger pieces are made of the smaller:
 * `TextField` wraps `TextInput`, `CurrencySwitch` wraps `Choice`, and `SwitchRow` puts a `Caption`
 * beside a toggle.
 */
import { LayoutGrid, X } from 'lucide-react'
import { type ComponentProps, type ReactNode, useId, useState } from 'react'
import { safePictureSrc } from '@/core/safeLink'
import type { PurchaseCurrency } from '@/stock/stock'
import { Chip, GlassButton, Toggle } from '../controls'
import { haptic } from '../native'
import { closeKeyboard, scrollIntoViewSoon } from '../useKeyboardHeight'
import './work.css'

type Labelled = { label: string } & ComponentProps<'button'>

/**
 * The props are spread last, so a caller can turn the accent off; a `className` of his replaces
 * `pw-small` and is not added to it.
 */
export const SmallButton = (button: ComponentProps<typeof GlassButton>) => (
  <GlassButton isAccent className="pw-small" {...button} />
)

/**
 * An icon has no text to be read aloud, so `label` is required and serves as both the accessible
 * name and the tooltip.
 */
export const IconButton = ({ label, ...button }: Labelled) => (
  <button type="button" className="ph-round" aria-label={label} title={label} {...button} />
)

/** A small circle with room for a finger around it. */
export const StepButton = ({ label, children, ...button }: Labelled) => (
  <button type="button" className="pw-bare" aria-label={label} {...button}>
    <span>{children}</span>
  </button>
)

export const RemoveButton = ({ label, ...button }: Labelled) => (
  <button type="button" className="pw-bare" data-ink="red" aria-label={label} {...button}>
    <X size={18} />
  </button>
)

/** The handler of a press that is felt. */
export const tap = (work: () => unknown) => () => {
  // The buzz comes first, so the press is felt even when `work` throws. What `work` returns is
  // dropped: a promise is neither awaited nor caught here.
  haptic()
  work()
}

interface InputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  onChange: (text: string) => void
}
/**
 * The order around `{...input}` matters. What stands before it is a default that the caller may
 * replace, `onKeyDown` included; `onFocus` and `onChange` stand after it, so the scrolling and the
 * unwrapping of the event can't be lost.
 */
export const TextInput = ({ onChange, ...input }: InputProps) => (
  <input
    className="ph-input"
    aria-label={input.placeholder}
    autoComplete="off"
    autoCorrect="off"
    spellCheck={false}
    onKeyDown={closeKeyboard}
    {...input}
    onFocus={(event) => {
      scrollIntoViewSoon(event.target)
      input.onFocus?.(event)
    }}
    onChange={({ target }) => onChange(target.value)}
  />
)

/** A field under its name; the children stand beside it. */
export function TextField({ label, children, ...input }: InputProps & { label: string }) {
  // Ties the label to its input. A caller should pass no `id`, since the spread would put it in
  // place of this one. The explicit undefined `aria-label` keeps the placeholder from overriding
  // the visible label as the field's name.
  const id = useId()
  return (
    <div className="pw-field">
      <label htmlFor={id}>{label}</label>
      <div className="pw-line">
        <TextInput id={id} aria-label={undefined} {...input} />
        {children}
      </div>
    </div>
  )
}

interface AreaProps extends Omit<ComponentProps<'textarea'>, 'value' | 'onChange'> {
  value: string
  onChange: (text: string) => void
}
export const TextArea = ({ onChange, ...area }: AreaProps) => (
  <textarea
    className="ph-input"
    aria-label={area.placeholder}
    autoCorrect="off"
    spellCheck={false}
    {...area}
    onChange={({ target }) => onChange(target.value)}
  />
)

interface ChoiceProps<Key> {
  label: string
  options: readonly (readonly [Key, string])[]
  value: Key | undefined
  onChange: (key: Key) => void
  /** `chips` wrap, `equal` share a row, `switch` stands beside a field. */
  look?: 'chips' | 'equal' | 'switch'
}
/**
 * Pressing the chip that is already on calls `onChange` with its key again. The choice never
 * clears itself, but a caller with a single option can use that second press to switch it off.
 */
export const Choice = <Key extends string>({ label, options, value, onChange, look = 'equal' }: ChoiceProps<Key>) => (
  <fieldset className="pw-choice" data-look={look} aria-label={label}>
    {options.map(([key, text]) => (
      <Chip key={key} isOn={key === value} onPress={() => onChange(key)}>
        {text}
      </Chip>
    ))}
  </fieldset>
)

/**
 * `as const` keeps the codes as literal types, which `Choice` needs to match them with
 * `PurchaseCurrency`.
 */
const CURRENCIES = [
  ['UAH', '₴'],
  ['USD', '$'],
] as const
export const CurrencySwitch = (props: Pick<ChoiceProps<PurchaseCurrency>, 'value' | 'onChange'>) => (
  <Choice label="Валюта" look="switch" options={CURRENCIES} {...props} />
)

const ProductPlaceholderIcon = () => <LayoutGrid size={17} strokeWidth={1.6} aria-hidden="true" />

interface PictureProps {
  src: string | null | undefined
  size?: number
  /** Stands in for a missing picture; by default the mark of goods. */
  children?: ReactNode
}
export function Picture({ src, size = 42, children = <ProductPlaceholderIcon /> }: PictureProps) {
  const address = safePictureSrc(src)
  // Remembers which address failed, not merely that one did: when `src` changes, the new address
  // differs from `gone` and is tried at once, with no reset needed.
  const [gone, setGone] = useState<string>()
  return (
    <span className="ph-thumb pw-picture" style={{ width: size, height: size }}>
      {address && address !== gone ? (
        <img src={address} alt="" loading="lazy" draggable={false} onError={() => setGone(address)} />
      ) : (
        children
      )}
    </span>
  )
}

/** A name, and a muted line under it. */
export const Caption = ({ title, children }: { title: ReactNode; children?: ReactNode }) => (
  <span className="pw-caption">
    <b>{title}</b>
    {children && <small>{children}</small>}
  </span>
)

type TextTone = 'green' | 'amber' | 'red' | 'muted'

/** One fact of a record; without a value it is not drawn. */
export const Fact = ({ label, tone, children }: { label: ReactNode; tone?: TextTone; children: ReactNode }) =>
  children ? (
    <dl className="pw-fact">
      <dt>{label}</dt>
      <dd data-ink={tone}>{children}</dd>
    </dl>
  ) : null

export const SwitchRow = ({ title, note, isOn, onChange }: SwitchProps) => (
  <div className="pw-switch-row">
    <Caption title={title}>{note}</Caption>
    <Toggle label={title} on={isOn} onChange={onChange} />
  </div>
)
interface SwitchProps {
  title: string
  note?: string
  isOn: boolean
  onChange: (isOn: boolean) => void
}
