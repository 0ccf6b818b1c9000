import { type KeyboardEvent, useId, useState } from 'react'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import type { Suggestions } from '@/ui_kit/useSuggestions'
import { branchMeant } from '@/waybills/npDirectoryData'
import type { NpEntry } from '../dropshipContract'
import { useNpCities, useNpWarehouses } from './dropData'
import { type Place, UNPICKED } from './orderDraft'
import { DropInput, Unread } from './pieces'

interface PlaceProps {
  token: string
  place: Place
  cityPlaceholder?: string
  branchPlaceholder?: string
  onChange: (place: Place) => void
}

/** A city and one of its branches. Another city clears the branch. */
export const PlaceFields = ({ token, place, cityPlaceholder, branchPlaceholder, onChange }: PlaceProps) => (
  <div className="dp-pair">
    <NpCityPicker
      token={token}
      placeholder={cityPlaceholder}
      value={place.city}
      onChange={(city) => onChange({ city, branch: UNPICKED })}
    />
    <NpWarehousePicker
      // Nothing that was found for one city is ever offered under another.
      key={place.city.ref}
      token={token}
      cityRef={place.city.ref}
      placeholder={branchPlaceholder}
      value={place.branch}
      onChange={(branch) => onChange({ ...place, branch })}
    />
  </div>
)

interface PickerProps {
  token: string
  placeholder?: string
  value: NpEntry
  onChange: (entry: NpEntry) => void
}

/** What is picked already is no search text. */
const searched = ({ ref, name }: NpEntry) => (ref ? '' : name)

function NpCityPicker({ token, placeholder = 'Почни вводити місто', ...field }: PickerProps) {
  const [isOpen, setOpen] = useState(false)
  const found = useNpCities(token, searched(field.value), isOpen)
  const isAsked = searched(field.value).trim().length >= 2
  return <Picker {...field} placeholder={placeholder} found={found} isOpen={isOpen && isAsked} onOpen={setOpen} />
}

function NpWarehousePicker(props: PickerProps & { cityRef: string }) {
  const { token, cityRef, placeholder = 'Відділення / поштомат', ...field } = props
  const [isOpen, setOpen] = useState(false)
  const found = useNpWarehouses(token, cityRef, searched(field.value), isOpen)
  return (
    <Picker
      {...field}
      placeholder={cityRef ? placeholder : 'Спершу обери місто'}
      isDisabled={!cityRef}
      found={found}
      isOpen={isOpen}
      onOpen={setOpen}
    />
  )
}

interface ListProps extends Omit<PickerProps, 'token'> {
  found: Suggestions<NpEntry>
  isOpen: boolean
  isDisabled?: boolean
  onOpen: (isOpen: boolean) => void
}

function Picker({ placeholder, value, found, isOpen, isDisabled, onChange, onOpen }: ListProps) {
  const id = useId()
  /** By the arrow keys: the entry, not its position, where a late answer puts another one. */
  const [reached, setReached] = useState<string>()
  const entries = isOpen ? (found.items ?? []) : []
  // Where nothing is typed, nothing is meant: Enter would put the town's first branch in the place of the picked one.
  const meant = searched(value).trim() ? branchMeant(entries, value.name) : undefined
  const marked = entries.findIndex(({ ref }) => ref === (reached ?? meant?.ref))

  function pick(entry: NpEntry) {
    onChange(entry)
    onOpen(false)
  }
  function handleKey(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (event.key === 'Escape') onOpen(false)
    if (!step && event.key !== 'Enter') return
    const entry = entries[marked + (step ?? 0)]
    // From what is picked, Enter goes on.
    if (!step && !entry && value.ref) return
    // Enter in a search sends no order.
    event.preventDefault()
    if (!entry) return
    if (!step) return found.isCurrent && pick(entry)
    setReached(entry.ref)
    document.getElementById(`${id}-${marked + step}`)?.scrollIntoView({ block: 'nearest' })
  }

  return (
    <div className="dp-picker">
      <DropInput
        role="combobox"
        aria-expanded={entries.length > 0}
        aria-controls={id}
        aria-activedescendant={entries[marked] && `${id}-${marked}`}
        placeholder={placeholder}
        title={value.name}
        disabled={isDisabled}
        value={value.name}
        onChange={(name) => {
          onChange({ ref: '', name })
          setReached(undefined)
          onOpen(true)
        }}
        // Another place is typed instead of the picked one's name, not behind it.
        data-replaced={value.ref !== ''}
        onFocus={() => {
          setReached(undefined)
          onOpen(true)
        }}
        // After a pick the field still has the focus.
        onClick={({ currentTarget }) => {
          onOpen(true)
          if (value.ref) currentTarget.select()
        }}
        onBlur={() => onOpen(false)}
        onKeyDown={handleKey}
      />
      {entries.length > 0 && (
        // The field keeps the focus, so that the list is still there when the press lands.
        <div ref={bringIntoView} id={id} role="listbox" tabIndex={-1} onMouseDown={(event) => event.preventDefault()}>
          {entries.map((entry, place) => (
            <button
              key={entry.ref}
              id={`${id}-${place}`}
              type="button"
              role="option"
              tabIndex={-1}
              aria-selected={place === marked}
              onClick={() => pick(entry)}
            >
              {entry.name}
            </button>
          ))}
        </div>
      )}
      {isOpen && found.error && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the field keeps the focus here too
        <div onMouseDown={(event) => event.preventDefault()}>
          <Unread text="Не вдалося завантажити список" onRetry={found.retry} />
        </div>
      )}
    </div>
  )
}
