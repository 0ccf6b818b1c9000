/*
 * Small building blocks from which the hub's panels are put together: read states, switches,
 * labelled fields, ticks, tiles and figures. They hold no state of their own: values come in as
 * props, and changes go back through callbacks to the parent, which has to pass the new value down
 * again. The markup carries the accessibility roles and the class names that the styling relies
 * on.
 */
import { ImageIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { safePictureSrc } from '@/core/safeLink'
import { Picture } from '@/ui_kit/Picture'
import { ErrorNote, Spinner } from '../AdsControls'

export const Loading = ({ text = 'Завантажую' }: { text?: string }) => (
  <p className="ah-loading" role="status">
    <Spinner /> {text}
  </p>
)

/** What stands above a read's data: its failure, or the loading line before its first answer. */
export function ReadState({ read }: { read: { data?: unknown; error?: unknown; mutate: () => unknown } }) {
  // The error is checked first, so a failed reread is told even while older data is still on
  // screen below. The retry is the read's own mutate.
  if (read.error) return <ErrorNote error={read.error} onRetry={read.mutate} />
  // Only the first load shows the loading line; a later reread with data present shows nothing.
  // Data that is itself falsy, such as 0, would count as not loaded.
  return read.data ? null : <Loading />
}

interface SwitchProps<Value> {
  label: string
  options: readonly (readonly [Value, string])[]
  value: Value
  onChange: (value: Value) => void
}
/**
 * A press on the option already chosen is ignored, so onChange always means a different value.
 * Options are keyed by their text, which therefore has to be unique within a switch.
 */
export const Switch = <Value,>({ label, options, value, onChange }: SwitchProps<Value>) => (
  <fieldset className="ah-switch" aria-label={label}>
    {options.map(([key, text]) => (
      <button key={text} type="button" aria-pressed={key === value} onClick={() => key !== value && onChange(key)}>
        {text}
      </button>
    ))}
  </fieldset>
)

/**
 * Turns each number of days into a pair for Switch, 7 becoming 7 with its label; value and
 * onChange pass through untouched.
 */
export const PeriodSwitch = ({
  periods,
  ...props
}: {
  periods: number[]
  value: number
  onChange: (days: number) => void
}) => <Switch label="Період" options={periods.map((days) => [days, `${days} днів`] as const)} {...props} />

interface FieldProps {
  label: string
  note?: ReactNode
  children: ReactNode
}
/**
 * The label element wraps the control, so a click on the caption reaches it without an id. That
 * works for a single control; a set of them needs Group, or the caption would act on the first
 * one.
 */
export const Field = ({ label, note, children }: FieldProps) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the control is the child
  <label className="ah-field">
    <span>
      {label} {note && <small>{note}</small>}
    </span>
    {children}
  </label>
)
/** A field made of several controls. */
export const Group = ({ label, note, children }: FieldProps) => (
  <fieldset className="ah-field">
    <legend>
      {label} {note && <small>{note}</small>}
    </legend>
    {children}
  </fieldset>
)

/**
 * Hands the parent the new state rather than the event. The box is controlled, so it stays as it
 * was until checked changes.
 */
export const Tick = ({
  checked,
  onChange,
  children,
}: {
  checked: boolean
  onChange: (isOn: boolean) => void
  children: ReactNode
}) => (
  <label className="ah-tick">
    <input type="checkbox" checked={checked} onChange={({ target }) => onChange(target.checked)} />
    {children}
  </label>
)

/** A style, a template or a creative to choose. */
export const Tile = ({ isChosen, ...button }: ComponentProps<'button'> & { isChosen: boolean }) => (
  <button type="button" className="ah-tile" aria-pressed={isChosen} {...button} />
)

interface PanelProps {
  label: string
  title?: string
  hint?: ReactNode
  children: ReactNode
}
/**
 * The section is named for screen readers by its title, or by the small label when there is none.
 */
export const Panel = ({ label, title, hint, children }: PanelProps) => (
  <section className="ah-panel" aria-label={title ?? label}>
    <header>
      <span className="ah-label" data-ink="accent">
        {label}
      </span>
      {title && <h2 className="ah-title">{title}</h2>}
      {hint && <p className="ah-hint">{hint}</p>}
    </header>
    {children}
  </section>
)

interface FigureProps {
  label?: string
  ink?: string
  note?: ReactNode
  title?: string
  children: ReactNode
}
/** A value with its label above and a small line under it. */
export const Figure = ({ label, ink, note, title, children }: FigureProps) => (
  <div className="ah-figure" title={title}>
    {label && <span className="ah-label">{label}</span>}
    <b data-ink={ink}>{children}</b>
    {note && <small>{note}</small>}
  </div>
)

/**
 * Still gives a readable row when data is missing: an empty title becomes the text for a deleted
 * product, and no usable picture becomes an icon.
 */
export function ProductNameCell({ img, title, sub }: { img?: string; title: string; sub?: string }) {
  const src = safePictureSrc(img)
  return (
    <div className="ah-named">
      <span className="ah-thumb">{src ? <Picture src={src} /> : <ImageIcon size={18} />}</span>
      <Figure note={sub}>{title || 'Товар видалено'}</Figure>
    </div>
  )
}
