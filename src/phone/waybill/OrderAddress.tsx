import { useWrite } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { parseRecipient } from '@/waybills/waybillData'
import type { NpPlaceState } from '../screen_kit/NpPlacePicker'
import { SmallButton } from '../screen_kit/pieces'

interface Props {
  shopId: number
  address: string
  place: NpPlaceState
}
/** Where the order wants its parcel, until a branch is chosen: one tap finds it in Nova Poshta's directory. */
export function OrderAddress({ shopId, address, place }: Props) {
  const { write, isBusy, error } = useWrite()
  if (!address || place.branch) return null
  return (
    <div className="pw-field">
      <span>Адреса із замовлення</span>
      <div className="ph-card pw-chosen pw-offered">
        <span>{address}</span>
        <SmallButton
          isBusy={isBusy}
          busyLabel="Шукаю…"
          onClick={() => write(async () => place.take(await parseRecipient(shopId, address)))}
        >
          Підставити
        </SmallButton>
      </div>
      <ErrorNote error={error} />
    </div>
  )
}
