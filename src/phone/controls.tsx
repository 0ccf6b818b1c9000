// The phone's small controls. Their looks, and the plain classes beside them, are in `phone.css`.
import { CalendarDays, PackageOpen, Search, X } from 'lucide-react'
import type { ComponentProps, CSSProperties, ReactNode } from 'react'
import { Button, type ButtonProps } from '@/ui_kit/Button'
import { GlassGridSegment } from '@/ui_kit/GlassGridSegment'
import { GlassTabBar } from '@/ui_kit/GlassTabBar'
import { useRetry } from '@/ui_kit/RetryButton'
import { formatIsoDateUa } from './format'
import { haptic } from './native'
import { currentTheme } from './theme'
import { closeKeyboard } from './useKeyboardHeight'

export type Tone = 'accent' | 'green' | 'amber' | 'red' | 'blue'

/** The style that gives `ph-ink`, `ph-pill` or a chip a colour out of a table. */
export const toneOf = (colour: string | undefined) => ({ '--tone': colour }) as CSSProperties

type PhoneButtonProps = Omit<ButtonProps, 'size' | 'kind'>

export const PrimaryButton = ({ className = '', ...rest }: PhoneButtonProps) => (
  <Button className={`ph-primary ${className}`} {...rest} />
)

export const GlassButton = ({ isAccent, className = '', ...rest }: PhoneButtonProps & { isAccent?: boolean }) => (
  <Button className={`ph-glass ${className}`} data-accent={isAccent || undefined} {...rest} />
)

type PressProps = Omit<ComponentProps<'button'>, 'onClick'> & { isOn?: boolean; onPress: () => void }

function withHaptic(onPress: () => void) {
  return () => {
    haptic()
    onPress()
  }
}

export const Chip = ({ isOn = false, onPress, ...rest }: PressProps) => (
  <button type="button" className="ph-chip" aria-pressed={isOn} onClick={withHaptic(onPress)} {...rest} />
)

export const RoundButton = ({ label, isOn, onPress, ...rest }: PressProps & { label: string }) => (
  <button
    type="button"
    className="ph-round"
    title={label}
    aria-label={label}
    data-on={isOn || undefined}
    onClick={withHaptic(onPress)}
    {...rest}
  />
)

interface ToggleProps {
  on: boolean
  onChange: (on: boolean) => void
  label: string
  disabled?: boolean
}
export const Toggle = ({ on, onChange, label, disabled }: ToggleProps) => (
  <button
    type="button"
    role="switch"
    className="ph-toggle"
    aria-checked={on}
    aria-label={label}
    disabled={disabled}
    onClick={withHaptic(() => onChange(!on))}
  />
)

interface ChoiceProps<Key extends string> {
  options: readonly (readonly [key: Key, label: string])[]
  value: string | null | undefined
  onChange: (key: Key) => void
  label?: string
}

function choicesOf<Key extends string>({ options, value, onChange, label }: ChoiceProps<Key>) {
  return {
    items: options.map(([key, text]) => ({ key, label: text })),
    activeIndex: options.findIndex(([key]) => key === value),
    ariaLabel: label,
    onSelect(index: number) {
      const chosen = options[index]
      if (!chosen) return
      haptic()
      onChange(chosen[0])
    },
  }
}

export function MobileSegmentedControl<Key extends string>({ fit, ...choice }: ChoiceProps<Key> & { fit?: boolean }) {
  const look = { fit, theme: currentTheme, className: fit ? 'gtb-bare' : undefined }
  return <GlassTabBar variant="segment" size="sm" {...look} {...choicesOf(choice)} />
}

export function PillTabs<Key extends string>(choice: ChoiceProps<Key>) {
  return <GlassGridSegment className={currentTheme === 'dark' ? 'gtb-dark' : ''} {...choicesOf(choice)} />
}

export const SectionLabel = ({ isFirst, children }: { isFirst?: boolean; children: ReactNode }) => (
  <div className="ph-label" data-first={isFirst || undefined}>
    {children}
  </div>
)

export const EstimateTag = ({ text = 'оцінка' }: { text?: string }) => <span className="ph-estimate">{text}</span>

export const OrderPlaceholderIcon = () => <PackageOpen size={18} strokeWidth={1.6} aria-hidden />

export function ErrorLine({ children }: { children: ReactNode }) {
  if (!children) return null
  return (
    <p className="ph-error" role="alert">
      {children}
    </p>
  )
}

/** Stands in the place of a list that is empty. */
export const StateNote = ({ children }: { children: ReactNode }) => <div className="ph-state">{children}</div>

const Again = (retry: { onRetry: () => unknown }) => <GlassButton {...useRetry(retry, 'Спробувати ще')} />
/** Stands in the place of what has not been read: it is on its way, or it has failed and can be tried again. */
export function Waiting({ error, onRetry }: { error?: Error | string | null; onRetry?: () => unknown }) {
  if (!error) return <StateNote>Завантаження…</StateNote>
  return (
    <StateNote>
      <ErrorLine>{typeof error === 'string' ? error : error.message}</ErrorLine>
      {onRetry && <Again onRetry={onRetry} />}
    </StateNote>
  )
}

interface SearchProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  onChange: (text: string) => void
}
/** A child is a round button at the field's right end. */
export const SearchField = ({ onChange, children, ...rest }: SearchProps) => (
  <div className="ph-search">
    <Search size={16} aria-hidden />
    <input
      type="search"
      className="ph-input"
      aria-label={rest.placeholder}
      autoCorrect="off"
      autoCapitalize="off"
      spellCheck={false}
      enterKeyHint="search"
      onKeyDown={closeKeyboard}
      onChange={(event) => onChange(event.target.value)}
      {...rest}
    />
    {rest.value && (
      // The field keeps the focus, and its keyboard, for the next search.
      <RoundButton label="Очистити пошук" onMouseDown={(event) => event.preventDefault()} onPress={() => onChange('')}>
        <X size={16} aria-hidden />
      </RoundButton>
    )}
    {children}
  </div>
)

interface DateProps {
  /** "YYYY-MM-DD", or empty. */
  value: string
  onChange: (day: string) => void
  label: string
  placeholder?: string
  isClearable?: boolean
}
/** The system's own date picker lies over it, unseen. */
export function MobileDateField({ value, onChange, label, placeholder = 'Оберіть дату', isClearable }: DateProps) {
  return (
    <div className="ph-input ph-date">
      <CalendarDays size={17} aria-hidden />
      <span data-empty={!value || undefined}>{value ? formatIsoDateUa(value) : placeholder}</span>
      <input
        type="date"
        aria-label={label}
        value={value}
        onClick={(event) => event.currentTarget.showPicker?.()}
        onChange={(event) => onChange(event.target.value)}
      />
      {isClearable && value && (
        <RoundButton label="Очистити" onPress={() => onChange('')}>
          <X size={16} aria-hidden />
        </RoundButton>
      )}
    </div>
  )
}

interface StatProps {
  label: string
  value: ReactNode
  sub?: ReactNode
  /** The colour of the value. */
  accent?: string
}
export const MobileStatCard = ({ label, value, sub, accent }: StatProps) => (
  <div className="ph-card ph-stat">
    <span className="ph-label ph-cut">{label}</span>
    <b className={accent && 'ph-ink'} style={toneOf(accent)}>
      {value}
    </b>
    {sub && <small>{sub}</small>}
  </div>
)
