import { useWrite } from '@/core/api/useWrite'
import type { OrderDetail } from '@/orders/order'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { findInAddress } from '@/waybills/waybillData'
import type { NpPlaceState } from '../screen_kit/NpPlacePicker'
import { SmallButton } from '../screen_kit/pieces'
import { type PersonFields, useFoundPerson } from './useFoundPerson'

interface Props extends PersonFields {
  order: OrderDetail
  place: NpPlaceState
}
/** Where the order wants its parcel, until a branch is chosen: one tap finds it in Nova Poshta's directory. */
export function OrderAddress({ order, place, ...fields }: Props) {
  const { write, isBusy, error } = useWrite()
  const takePerson = useFoundPerson(fields)
  const address = order.delivery_address
  if (!address || place.branch) return null

  async function fill() {
    const found = await findInAddress(order, fields.person)
    takePerson(found)
    place.take(found)
  }
  return (
    <div className="pw-field">
      <span>Адреса із замовлення</span>
      <div className="ph-card pw-chosen pw-offered">
        <span>{address}</span>
        <SmallButton isBusy={isBusy} busyLabel="Шукаю…" onClick={() => write(fill)}>
          Підставити
        </SmallButton>
      </div>
      <ErrorNote error={error} />
    </div>
  )
}
