/*
 * Lets the user give a delivery address either as a Nova Poshta branch or as free text. The parent
 * owns the `Delivery` value and hears of each change through `onChange`; the mode and the chosen
 * city are local state. In branch mode the screen follows two values: with neither city nor place
 * the city search shows, with a city alone its branch search, and with a place the chosen branch.
 * Free text carries a null `place`, and a picked branch fills both `address` and `place`.
 */
import { type ReactNode, useState } from 'react'
import { ChosenItem, SearchPicker } from '@/ui_kit/SearchPicker'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { type NpCity, useNpBranches, useNpCities } from '@/waybills/npDirectoryData'
import type { NpPlace } from '../manualOrder'

export interface Delivery {
  address: string
  /** Set while the address is a branch of Nova Poshta. */
  place: NpPlace | null
  /** The town that still lacks its branch, or what is typed to find it. */
  town: string
}
interface Props {
  delivery: Delivery
  onChange: (delivery: Delivery) => void
}

/** A branch of Nova Poshta, or any other address as text. */
export function NpDeliveryPicker({ delivery: { address, place, town }, onChange }: Props) {
  // Read once, at mount: an address without a branch opens as free text, while an empty address or
  // one with a branch opens in branch mode. Later changes of the props do not switch the mode.
  const [isFreeText, setFreeText] = useState(Boolean(address) && !place)
  const [city, setCity] = useState<NpCity | null>(null)

  // Drops the address and the branch together, so a branch picked before cannot outlive a new
  // search. Changing a chosen branch also comes here with its town's name: if the city is still in
  // state the branch search returns, otherwise the city search opens with that name filled in.
  const search = (typed: string) => onChange({ address: '', place: null, town: typed })
  function switchMode() {
    // `isFreeText` is still the old mode here. Leaving branch mode keeps what is known: with no
    // branch picked and the town "Київ", the free text starts as "Київ". Going back to branch mode
    // starts empty.
    onChange({ address: isFreeText ? '' : address || town, place: null, town: '' })
    setCity(null)
    setFreeText(!isFreeText)
  }
  // Null comes from the button for another city and empties the town as well. For a chosen city
  // its name stays in `town`, so the parent can tell that a branch is still lacking.
  function chooseCity(chosen: NpCity | null) {
    setCity(chosen)
    search(chosen?.Description ?? '')
  }

  if (isFreeText)
    return (
      <Headed title="Адреса доставки" link="Обрати відділення Нової Пошти" onLink={switchMode}>
        <input
          className="lg-input"
          aria-label="Адреса доставки"
          placeholder="Укрпошта, самовивіз, адреса…"
          value={address}
          onChange={({ target }) => onChange({ address: target.value, place: null, town: '' })}
        />
      </Headed>
    )
  return (
    <Headed title="Нова Пошта: місто й відділення" link="Інша адреса" onLink={switchMode}>
      {!city && !place && <CitySearch text={town} onText={search} onPick={chooseCity} />}
      {city && !place && (
        <BranchSearch
          city={city}
          onOtherCity={() => chooseCity(null)}
          onPick={(picked) =>
            onChange({ address: `${picked.city_name}, ${picked.warehouse_name}`, place: picked, town: '' })
          }
        />
      )}
      {place && (
        <ChosenItem
          isBare
          label="Відділення"
          name={`${place.city_name}, ${place.warehouse_name}`}
          onChange={() => search(place.city_name)}
        />
      )}
    </Headed>
  )
}

interface HeadedProps {
  title: string
  link: string
  onLink: () => void
  children: ReactNode
}
const Headed = ({ title, link, onLink, children }: HeadedProps) => (
  <div className="kx-field">
    <div className="mo-head">
      <span className="lg-label lg-label--soft">{title}</span>
      <button type="button" className="kx-op-link" onClick={onLink}>
        {link}
      </button>
    </div>
    {children}
  </div>
)

interface CityProps {
  text: string
  onText: (text: string) => void
  onPick: (city: NpCity) => void
}
function CitySearch({ text, onText, onPick }: CityProps) {
  // The error is taken out of the spread because it is shown below the picker with a hint of its
  // own.
  const { error, ...cities } = useNpCities(text.trim())
  return (
    <>
      <SearchPicker
        {...cities}
        isBare
        label="Місто"
        placeholder="Почніть вводити місто: Київ, Львів…"
        text={text}
        onText={onText}
        most={12}
        rowOf={({ Description, AreaDescription }) => ({
          text: Description,
          after: AreaDescription && `(${AreaDescription})`,
        })}
        onPick={onPick}
      />
      {error && (
        <span className="kx-field-problem" role="alert">
          Не вдалося знайти місто — перевірте ключ Нової Пошти в{' '}
          <ShopCardLink focus="np">Налаштування → ФОПи</ShopCardLink>, або введіть «Інша адреса».
        </span>
      )}
    </>
  )
}

interface BranchProps {
  city: NpCity
  onOtherCity: () => void
  onPick: (place: NpPlace) => void
}
function BranchSearch({ city, onOtherCity, onPick }: BranchProps) {
  // The branch text stays local, so the parent hears nothing until a branch is picked. Picking one
  // or going back to the cities unmounts this search, and the next one starts empty.
  const [text, setText] = useState('')
  const branches = useNpBranches(city.Ref, text.trim())
  return (
    <>
      <div className="mo-head">
        <b>{city.Description}</b>
        <button type="button" className="kx-op-link" onClick={onOtherCity}>
          Інше місто
        </button>
      </div>
      <SearchPicker
        {...branches}
        isBare
        label="Відділення"
        placeholder="№ або адреса відділення / поштомата"
        text={text}
        onText={setText}
        most={20}
        rowOf={({ Description }) => ({ text: Description })}
        onPick={({ Ref, Description }) =>
          onPick({ city_ref: city.Ref, city_name: city.Description, warehouse_ref: Ref, warehouse_name: Description })
        }
      />
    </>
  )
}
