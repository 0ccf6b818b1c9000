import type { OrderDetail } from '@/orders/order'
import { placeName } from '@/waybills/npSender'
import { ChosenPlace, NpPlacePicker, type NpPlaceState } from '../screen_kit/NpPlacePicker'
import { Choice, TextInput } from '../screen_kit/pieces'
import { OrderAddress } from './OrderAddress'
import { DELIVERY_MODES, type WaybillFields } from './waybillForm'

interface Props {
  order: OrderDetail
  fields: WaybillFields
  place: NpPlaceState
  onChange: (changed: Partial<WaybillFields>) => void
}

export function RecipientFields({ order, fields, place, onChange }: Props) {
  const door = order.np_address
  return (
    <>
      {door && (
        <Choice label="Доставка" options={DELIVERY_MODES} value={fields.mode} onChange={(mode) => onChange({ mode })} />
      )}
      <div className="pw-field">
        <span>Отримувач</span>
        <TextInput placeholder="ПІБ" value={fields.name} onChange={(name) => onChange({ name })} />
        <TextInput
          aria-label="Телефон"
          type="tel"
          placeholder="380XXXXXXXXX"
          value={fields.phone}
          onChange={(phone) => onChange({ phone })}
        />
      </div>
      {door && fields.mode === 'door' ? (
        <>
          <ChosenPlace label="Адреса одержувача" name={placeName(door.city_name, door.street_name)} />
          <div className="ph-two">
            <TextInput placeholder="Будинок" value={fields.building} onChange={(building) => onChange({ building })} />
            <TextInput placeholder="Квартира" value={fields.flat} onChange={(flat) => onChange({ flat })} />
          </div>
        </>
      ) : (
        <>
          <OrderAddress order={order} place={place} person={fields} onPerson={onChange} />
          <NpPlacePicker
            place={place}
            autoFocus
            cityLabel="Місто одержувача"
            cityFailure="Не вдалось пошукати місто — перевір зʼєднання і спробуй ще"
            branchFailure="Не вдалось пошукати відділення — перевір зʼєднання і спробуй ще"
          />
        </>
      )}
    </>
  )
}
