/*
 * Lets the user find a Nova Poshta town and then a branch in it. The useNpPlace hook keeps what is
 * chosen and typed in one state object and asks the directory for matches; the picker draws that
 * state and calls its setters. A choice replaces its search field with the name and a link to
 * change it. The state belongs to whoever calls the hook, who can also fill it from a parsed text
 * through take.
 */
import { type ComponentProps, useRef, useState } from 'react'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { useLeftText } from '@/ui_kit/useLeftText'
import { type NpCity, useNpBranches, useNpCities } from '@/waybills/npDirectoryData'
import type { NpParsedRecipient } from '@/waybills/waybillsContract'
import { TextField, tap } from './pieces'

export interface Place {
  ref: string
  name: string
}

const NOWHERE = { city: null as Place | null, branch: null as Place | null, cityText: '', branchText: '' }

/** A Nova Poshta town and branch: what is chosen, what is typed, and what the directory offers for it. */
export function useNpPlace(shopId?: number) {
  const [place, setPlace] = useState(NOWHERE)
  // Updated on each render, so a take that was kept across a wait can compare the place of its own
  // render with the present one.
  const latest = useRef(place)
  latest.current = place
  // Merges into the newest state, so both changes made by a single take survive.
  const change = (part: Partial<typeof NOWHERE>) => setPlace((now) => ({ ...now, ...part }))
  const { city, branch, cityText, branchText } = place
  /** A branch belongs to its town, and goes with it. */
  const withCity = (next: Place | null) => ({
    city: next,
    cityText: '',
    branch: next?.ref === city?.ref ? branch : null,
  })
  return {
    ...place,
    cities: useNpCities(cityText.trim(), !city, shopId),
    branches: useNpBranches(city?.ref, branchText.trim(), shopId),
    // Null reopens the town search with an empty field. The branch text is not cleared, so a
    // number typed earlier is searched for in the next town too.
    chooseCity: (next: Place | null) => change(withCity(next)),
    setBranch: (next: Place | null) => change({ branch: next }),
    setCityText: (text: string) => change({ cityText: text }),
    setBranchText: (text: string) => change({ branchText: text }),
    /**
     * Fills in what was found in a text; what could only be read there is searched for. False: somebody has changed the
     * place since the text was sent, and it stays theirs.
     */
    take(found: NpParsedRecipient): boolean {
      // Comparing identity is enough, as each change makes a new object, even when the values are
      // equal.
      if (latest.current !== place) return false
      const { city_ref, city_str, warehouse_ref, warehouse_num } = found
      // The town has to come before the branch: withCity drops the branch of another town, and in
      // the reverse order it would wipe out the one just found.
      if (city_ref) change(withCity({ ref: city_ref, name: found.city_name || city_str || '' }))
      else if (city_str) change({ city: null, branch: null, cityText: city_str })
      // With a ref but no name, number 5 is chosen as 'Відділення №5'. With the number alone, '5'
      // goes into the search field and the user picks from the matches.
      if (warehouse_ref)
        change({ branch: { ref: warehouse_ref, name: found.warehouse_name || `Відділення №${warehouse_num}` } })
      else if (warehouse_num) change({ branch: null, branchText: String(warehouse_num) })
      return true
    },
  }
}
export type NpPlaceState = ReturnType<typeof useNpPlace>

interface Props {
  place: NpPlaceState
  cityLabel: string
  cityFailure: string
  branchFailure: string
  autoFocus?: boolean
}

export function NpPlacePicker({ place, cityLabel, cityFailure, branchFailure, autoFocus }: Props) {
  const { city, branch, cities, branches } = place
  if (!city) {
    // One letter shows neither towns nor a failure. Branches have no such minimum and are offered
    // as soon as they are read.
    const isAsked = place.cityText.trim().length >= 2
    return (
      <>
        <SearchField
          label={cityLabel}
          placeholder="Київ, Львів, Одеса…"
          autoFocus={autoFocus}
          value={place.cityText}
          onChange={place.setCityText}
        />
        {isAsked && cities.error && <ErrorNote>{cityFailure}</ErrorNote>}
        {isAsked && <Found items={cities.items?.slice(0, 12)} onChoose={place.chooseCity} />}
      </>
    )
  }
  return (
    <>
      <ChosenPlace label={cityLabel} name={city.name} onChange={() => place.chooseCity(null)} />
      {branch ? (
        <ChosenPlace label="Відділення" name={branch.name} onChange={() => place.setBranch(null)} />
      ) : (
        <>
          <SearchField
            label="Відділення"
            placeholder="Номер або назва відділення"
            value={place.branchText}
            onChange={place.setBranchText}
          />
          {branches.error && <ErrorNote>{branchFailure}</ErrorNote>}
          <Found items={branches.items?.slice(0, 20)} onChoose={place.setBranch} />
        </>
      )}
    </>
  )
}

/**
 * The field's own props are spread last, so they win over those from useLeftText.
 */
const SearchField = (field: ComponentProps<typeof TextField>) => (
  <TextField inputMode="search" {...useLeftText(field.value)} {...field} />
)

/**
 * Undefined draws nothing, so 'nothing found' appears only for an answer that is empty.
 */
function Found({ items, onChoose }: { items: NpCity[] | undefined; onChoose: (place: Place) => void }) {
  if (!items) return null
  if (items.length === 0) return <p className="ph-hint">Нічого не знайдено</p>
  // The area helps to tell towns of one name apart, but only the Description is kept as the chosen
  // name.
  return (
    <div className="pw-options">
      {items.map(({ Ref, Description, AreaDescription }) => (
        <button key={Ref} type="button" onClick={tap(() => onChoose({ ref: Ref, name: Description }))}>
          {AreaDescription ? `${Description} (${AreaDescription})` : Description}
        </button>
      ))}
    </div>
  )
}

/**
 * Without onChange the place is shown as settled, with no link to change it.
 */
export const ChosenPlace = ({ label, name, onChange }: { label: string; name: string; onChange?: () => void }) => (
  <div className="pw-field">
    <span>{label}</span>
    <div className="ph-notice pw-chosen" data-tone="green">
      <span>{name}</span>
      {onChange && (
        <button type="button" className="ph-link" onClick={onChange}>
          Змінити
        </button>
      )}
    </div>
  </div>
)
