import { useEffect } from 'react'
import { sendEvent } from '@/core/events'
import { Button } from '@/ui_kit/Button'
import { Note } from '@/ui_kit/Note'
import CarrierLabelButton from '../CarrierLabelButton'
import type { CarrierPartProps } from '../carrierParts'
import { useIsMakingWaybill } from '../oneWaybill'
import { meestNumbers } from './meestResult'
import '../waybills.css'

/** Leads to Meest's form; once there is a waybill, to its label. */
export default function MeestWaybillButton({ order }: CarrierPartProps) {
  const isMaking = useIsMakingWaybill(order.id)
  const made = meestNumbers.use(order.id)
  useEffect(() => {
    const forget = () => meestNumbers.set(order.id, undefined)
    forget() // of a waybill that the order had, and has no more
    return forget
  }, [order.id])
  const known = order.raw?.meest_state
  if (made || known?.parcel_id)
    return (
      <Note tone="positive" className="wb-with-label">
        <b>Накладна Meest: {made || known?.barcode}</b>
        <CarrierLabelButton order={order} />
      </Note>
    )
  return (
    <Button
      kind="primary"
      className="wb-create"
      disabled={isMaking}
      onClick={() => sendEvent('waybill-form', { orderId: order.id, form: 'meest' })}
    >
      Створити ТТН Meest
    </Button>
  )
}
