import { Check, Search } from 'lucide-react'
import type { AriaAttributes, KeyboardEvent, ReactNode } from 'react'
import { errorText } from '@/core/api'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Field } from '@/ui_kit/Field'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import type { Suggestions } from './useSuggestions'
import './waybills.css'
import './DirectorySearch.css'

interface Row {
  text: string
  /** Said more quietly, before or after the text. */
  before?: string
  after?: string
}
interface Props<T> extends Suggestions<T> {
  label: string
  placeholder: string
  text: string
  onText: (text: string) => void
  rowOf: (item: T) => Row
  onPick: (item: T) => void
  most?: number
  /** In place of an empty list. */
  empty?: ReactNode
  takesFocus?: boolean
  /** The label is only spoken: the place around says it already. */
  isBare?: boolean
}

/** A field that offers what a carrier's directory has for the typed text. */
export function DirectorySearch<T>({ isBare, ...props }: Props<T>) {
  if (isBare) return <SearchBox {...props} control={{ 'aria-label': props.label }} />
  return <Field label={props.label}>{(control) => <SearchBox {...props} control={control} />}</Field>
}

function SearchBox<T>(props: Omit<Props<T>, 'isBare'> & { control: AriaAttributes & { id?: string } }) {
  const { placeholder, text, onText, items, isCurrent, error, retry, rowOf, onPick, most, empty, takesFocus } = props
  const shown = items?.slice(0, most)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the arrow keys of the field and its list
    <div className="wb-search" onKeyDown={walk}>
      <Search size={15} aria-hidden="true" />
      <input
        {...props.control}
        ref={NO_AUTO_KEYBOARD ? undefined : takeLostFocus}
        className="lg-input"
        autoComplete="off"
        spellCheck={false}
        placeholder={placeholder}
        // biome-ignore lint/a11y/noAutofocus: it is the next thing to fill in
        autoFocus={takesFocus && !NO_AUTO_KEYBOARD}
        value={text}
        onChange={({ target }) => onText(target.value)}
        onKeyDown={(event) => {
          const [first] = shown ?? []
          if (event.key !== 'Enter' || !first || !isCurrent || !text.trim()) return
          event.preventDefault()
          onPick(first)
        }}
      />
      {shown && shown.length > 0 && (
        <ul className="wb-found">
          {shown.map((item, index) => {
            const { text: name, before, after } = rowOf(item)
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: the list is replaced as a whole
              <li key={index}>
                <button type="button" onClick={() => onPick(item)}>
                  {before && <small>{before} </small>}
                  {name}
                  {after && <small> {after}</small>}
                </button>
              </li>
            )
          })}
        </ul>
      )}
      {shown?.length === 0 && empty && <div className="wb-found-none">{empty}</div>}
      {error && (
        <ReadProblem className="wb-found-none" onRetry={retry}>
          {errorText(error)}
        </ReadProblem>
      )}
    </div>
  )
}

/** A place and its search stand in for each other: the focus must not fall out of the form when they change. */
const takeLostFocus = (control: HTMLElement | null) => {
  if (document.activeElement === document.body) control?.focus()
}

/** The arrows go from the field through its list and back. */
function walk(event: KeyboardEvent<HTMLElement>) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  if (!step) return
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, .wb-found button')]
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
export function ChosenPlace({ label, isBare, name, onChange }: ChosenProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div role="group" aria-label={label} className="kx-field">
      {!isBare && <span className="lg-label lg-label--soft">{label}</span>}
      <div className="wb-chosen">
        <Check size={15} aria-hidden="true" />
        <span>{name}</span>
        <button ref={takeLostFocus} type="button" className="wb-link" onClick={onChange}>
          Змінити
        </button>
      </div>
    </div>
  )
}
