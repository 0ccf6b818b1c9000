import { FieldRow, TextField } from '@/ui_kit/Field'
import { ChosenItem, SearchPicker } from '@/ui_kit/SearchPicker'
import { type NpStreet, useNpBranches, useNpCities, useNpSettlements, useNpStreets } from '../npDirectoryData'
import type { FormPartProps } from './NpWaybillDialog'

interface Props extends FormPartProps {
  /** The ФОП that ships: Nova Poshta answers by its key, and the one in the header may have none. */
  shopId: number
}
/** Where the parcel goes: to a branch, or by courier. */
export function Delivery(props: Props) {
  return props.form.isDoor ? <DoorDelivery {...props} /> : <BranchDelivery {...props} />
}

function BranchDelivery({ form, change, shopId }: Props) {
  const { city, branch, cityText, branchText } = form
  const cities = useNpCities(cityText, !city, shopId)
  const branches = useNpBranches(branch ? null : city?.ref, branchText, shopId)
  return (
    <>
      {city ? (
        <ChosenItem label="Місто одержувача" name={city.name} onChange={() => change({ city: null, branch: null })} />
      ) : (
        <SearchPicker
          {...cities}
          label="Місто одержувача"
          placeholder="Київ, Львів, Одеса…"
          takesFocus
          text={cityText}
          onText={(text) => change({ cityText: text })}
          most={12}
          rowOf={({ Description, AreaDescription }) => ({
            text: Description,
            after: AreaDescription && `(${AreaDescription})`,
          })}
          onPick={({ Ref, Description }) => change({ city: { ref: Ref, name: Description }, cityText: '' })}
        />
      )}
      {city && branch && <ChosenItem label="Відділення" name={branch.name} onChange={() => change({ branch: null })} />}
      {city && !branch && (
        <SearchPicker
          {...branches}
          label="Відділення"
          placeholder="№ або адреса відділення/поштомата"
          takesFocus
          text={branchText}
          onText={(text) => change({ branchText: text })}
          most={15}
          rowOf={({ Description }) => ({ text: Description })}
          onPick={({ Ref, Description }) => change({ branch: { ref: Ref, name: Description } })}
        />
      )}
    </>
  )
}

const streetName = ({ StreetsType, Description }: NpStreet) => [StreetsType, Description].filter(Boolean).join(' ')

function DoorDelivery({ form, change, shopId }: Props) {
  const { doorCity, street, cityText, streetText } = form
  const settlements = useNpSettlements(cityText, !doorCity, shopId)
  const place = doorCity && !street ? { settlement: doorCity.settlement?.ref, city: doorCity.ref } : null
  const streets = useNpStreets(place, streetText, shopId)
  const typed = streetText.trim()
  return (
    <>
      {doorCity ? (
        <ChosenItem
          label="Місто одержувача (кур'єр)"
          name={doorCity.name}
          onChange={() => change({ doorCity: null, street: null, streetText: '' })}
        />
      ) : (
        <SearchPicker
          {...settlements}
          label="Місто одержувача (кур'єр)"
          placeholder="Місто чи село, напр. Велика Димерка"
          text={cityText}
          onText={(text) => change({ cityText: text })}
          rowOf={({ present, name }) => ({ text: present || name })}
          onPick={({ ref, name, present, delivery_city, area, region }) =>
            change({
              doorCity: { ref: delivery_city ?? '', name: present || name, settlement: { ref, name, area, region } },
              street: null,
              cityText: '',
            })
          }
          empty="Нова Пошта не знайшла такий населений пункт — спробуйте інше написання."
        />
      )}
      {doorCity && street && (
        <ChosenItem label="Вулиця" name={street.shown} onChange={() => change({ street: null, streetText: '' })} />
      )}
      {doorCity && !street && (
        <SearchPicker
          {...streets}
          label="Вулиця"
          placeholder="Назва вулиці, напр. Шевченка"
          takesFocus
          text={streetText}
          onText={(text) => change({ streetText: text })}
          most={15}
          rowOf={({ StreetsType, Description }) => ({ text: Description, before: StreetsType })}
          onPick={(found) =>
            change({
              street: { ref: found.Ref, name: found.Description, shown: streetName(found) },
              streetText: '',
            })
          }
          empty={
            doorCity.settlement ? (
              <>
                У довіднику Нової Пошти немає такої вулиці.{' '}
                <button
                  type="button"
                  className="wb-link"
                  onClick={() => change({ street: { ref: 'manual', name: typed, shown: typed } })}
                >
                  Вказати «{typed}»
                </button>
              </>
            ) : (
              'Нова Пошта не знайшла таку вулицю в цьому місті — спробуйте інше написання.'
            )
          }
        />
      )}
      <FieldRow>
        <TextField
          label="Будинок"
          placeholder="18"
          value={form.building}
          onChange={(building) => change({ building })}
        />
        <TextField label="Квартира" placeholder="28" value={form.flat} onChange={(flat) => change({ flat })} />
      </FieldRow>
    </>
  )
}
