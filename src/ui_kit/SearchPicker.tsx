import { Check, Search } from 'lucide-react'
import type { AriaAttributes, KeyboardEvent, ReactNode } from 'react'
import { errorText } from '@/core/api/failures'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Field } from './Field'
import { ReadProblem } from './ReadProblem'
import { useLeftText } from './useLeftText'
import type { Suggestions } from './useSuggestions'
import './SearchPicker.css'

interface Row {
  text: string
  /** Said more quietly, before or after the text. */
  before?: string
  after?: string
  /** At the row's end: a price, what is left. */
  aside?: ReactNode
}
interface Props<T> extends Pick<Suggestions<T>, 'items'>, Partial<Omit<Suggestions<T>, 'items'>> {
  label: string
  placeholder: string
  text: string
  onText: (text: string) => void
  rowOf: (item: T) => Row
  onPick: (item: T) => void
  most?: number
  /** Which one Enter takes, also of those that `most` leaves out; by default the first. */
  meant?: (items: readonly T[], text: string) => T | undefined
  /** Any text may stand: Enter goes on with what is typed. */
  isFree?: boolean
  /** What is typed stands for another choice than the form has: a `FormDialog` waits until it is picked or cleared. */
  isAwaited?: boolean
  /** In place of an empty list. */
  empty?: ReactNode
  takesFocus?: boolean
  /** The label is only spoken: the place around says it already. */
  isBare?: boolean
}

/** A field that offers what is found for the typed text. */
export function SearchPicker<T>({ isBare, ...props }: Props<T>) {
  if (isBare) return <FieldWithList {...props} control={{ 'aria-label': props.label }} />
  return <Field label={props.label}>{(control) => <FieldWithList {...props} control={control} />}</Field>
}

function FieldWithList<T>(props: Omit<Props<T>, 'isBare'> & { control: AriaAttributes & { id?: string } }) {
  const { placeholder, text, onText, items, error, retry, rowOf, onPick, most, empty, takesFocus } = props
  const { meant = ([first]) => first } = props
  const shown = items?.slice(0, most)
  const leftText = useLeftText(text)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the arrow keys of the field and its list
    <div className="kx-picker" onKeyDown={walk}>
      <Search size={15} aria-hidden="true" />
      <input
        {...props.control}
        ref={NO_AUTO_KEYBOARD ? undefined : takeLostFocus}
        className="lg-input"
        inputMode="search"
        autoComplete="off"
        spellCheck={false}
        placeholder={placeholder}
        // biome-ignore lint/a11y/noAutofocus: it is the next thing to fill in
        autoFocus={takesFocus && !NO_AUTO_KEYBOARD}
        {...(props.isAwaited && awaited(text))}
        {...(!props.isFree && leftText)}
        value={text}
        onChange={({ target }) => onText(target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || props.isFree) return
          // A search is no form to be sent.
          event.preventDefault()
          const wanted = meant(items ?? [], text)
          if (wanted && props.isCurrent !== false && text.trim()) onPick(wanted)
        }}
      />
      {props.isAwaited && <NotPicked text={text} />}
      <span className="kx-by-ear" aria-live="polite">
        {shown && shown.length > 0 && `Знайдено: ${shown.length}`}
      </span>
      {shown && shown.length > 0 && (
        <ul className="kx-found">
          {shown.map((item, index) => {
            const { text: name, before, after, aside } = rowOf(item)
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: the list is replaced as a whole
              <li key={index}>
                <button type="button" onClick={() => onPick(item)}>
                  <span>
                    {before && <small>{before} </small>}
                    {name}
                    {after && <small> {after}</small>}
                  </span>
                  {aside && <small>{aside}</small>}
                </button>
              </li>
            )
          })}
        </ul>
      )}
      <div aria-live="polite">{shown?.length === 0 && empty && <div className="kx-found-none">{empty}</div>}</div>
      {error && (
        <ReadProblem className="kx-found-none" onRetry={() => retry?.()}>
          {errorText(error)}
        </ReadProblem>
      )}
    </div>
  )
}

/** For the field of a search whose finds replace or join what the form has: sent now, it would go out without them. */
export const awaited = (text: string) => ({ 'data-unreadable': text.trim() !== '' || undefined })
/** Stands above what is found: below a long list nobody would learn why the button does nothing. */
export const NotPicked = ({ text }: { text: string }) =>
  text.trim() !== '' && <p className="kx-found-none">Ще не обрано: натисніть знайдене або очистьте пошук.</p>

/** A choice and its search stand in for each other: the focus must not fall out of the form when they change. */
const takeLostFocus = (control: HTMLElement | null) => {
  if (document.activeElement === document.body) control?.focus()
}

/** The arrows go from the field through its list and back. */
function walk(event: KeyboardEvent<HTMLElement>) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  if (!step) return
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, .kx-found button')]
  const next = stops[stops.indexOf(document.activeElement as HTMLElement) + step]
  if (!next) return
  event.preventDefault()
  next.focus()
}

interface ChosenProps {
  label: string
  isBare?: boolean
  name: string
  onChange: () => void
}
/** What was chosen, in the place of its search. */
export function ChosenItem({ label, isBare, name, onChange }: ChosenProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div role="group" aria-label={label} className="kx-field">
      {!isBare && <span className="lg-label lg-label--soft">{label}</span>}
      <div className="kx-chosen">
        <Check size={15} aria-hidden="true" />
        <span>{name}</span>
        <button ref={takeLostFocus} type="button" className="kx-op-link" onClick={onChange}>
          Змінити
        </button>
      </div>
    </div>
  )
}
