import { MapPin } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { findInAddress } from '../waybillData'
import { withParsed } from './parsed'
import type { QuickFillProps } from './QuickFill'

/** Where the order wants its parcel, until a branch is chosen: one press finds it in Nova Poshta's directory. */
export function OrderAddress({ order, form, onForm }: QuickFillProps) {
  const { write, isBusy, error } = useWrite()
  const address = order.delivery_address
  if (!address || form.branch) return null

  async function fill() {
    const found = await findInAddress(order, form)
    onForm((known) => withParsed(known, found, form))
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div role="group" aria-label="Адреса із замовлення" className="kx-field">
      <span className="lg-label lg-label--soft">Адреса із замовлення</span>
      <div className="kx-chosen np-address">
        <MapPin size={15} aria-hidden="true" />
        <span>{address}</span>
        <Button isBusy={isBusy} busyLabel="Шукаю…" onClick={() => write(fill)}>
          Підставити
        </Button>
      </div>
      <ErrorNote error={error} />
    </div>
  )
}
