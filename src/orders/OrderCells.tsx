import type { CSSProperties } from 'react'
import { carrierMark, carrierOf } from '@/core/vocab/carriers'
import { channelColor, listChannel, orderChannelLabel } from '@/core/vocab/channels'
import { deliveryLabel } from '@/core/vocab/delivery'
import { orderStatusLabel, type StatusCode } from '@/core/vocab/orderStatuses'
import { KXCheck } from '@/ui_kit/KXCheck'
import type { DeliveryStatusRecord } from './order'
import { paidStorageNote } from './paidStorage'
import { RowIcon } from './RowIcon'
import './OrderCells.css'

/** A pill holds 14 characters; its tooltip has the whole text. */
export const shortLabel = (text: string): string => (text.length > 14 ? `${text.slice(0, 12)}…` : text)

interface StatusProps {
  status: StatusCode
  /** The server's own name of the status. */
  name?: string | null
  mp?: string | null
}
export function OrderStatusPill({ status, name, mp }: StatusProps) {
  const { label, tone } = orderStatusLabel({ status, status_label_uk: name, marketplace: mp })
  return (
    <span className={`glass-pill ${tone} oc-status`} title={label}>
      {shortLabel(label)}
    </span>
  )
}

export function MarketplaceLabel({ marketplace }: { marketplace: string }) {
  const channel = listChannel(marketplace)
  return (
    <span className="oc-market" style={{ '--market': channelColor(channel) } as CSSProperties}>
      {orderChannelLabel(channel)}
    </span>
  )
}

interface TtnProps {
  ttn?: string | null
  deliveryProvider?: string | null
  deliveryType?: string | null
}
export function TtnChip({ ttn, deliveryProvider, deliveryType }: TtnProps) {
  if (!ttn) return null
  const carrier = carrierOf({ ttn, delivery_provider: deliveryProvider, ttn_delivery_type: deliveryType })
  return (
    <span className="ttn-chip">
      <span className="oc-carrier" data-carrier={carrier} aria-hidden="true">
        {carrierMark(carrier)}
      </span>
      {ttn}
    </span>
  )
}

interface DeliveryProps {
  state?: DeliveryStatusRecord | null
  /** The wide form, with the carrier's own words. */
  full?: boolean
}
function DeliveryStateText({ state, full = false }: DeliveryProps) {
  const { label, colour } = deliveryLabel(state?.category)
  return (
    <span
      className="oc-delivery"
      data-full={full || undefined}
      data-delivered={state?.category === 'delivered' || undefined}
      style={{ '--state': colour } as CSSProperties}
      title={state?.label || label}
    >
      {(full && state?.label) || label}
    </span>
  )
}
export function DeliveryStateBadge({ state, full = false }: DeliveryProps) {
  if (!state?.category) return null
  const note = paidStorageNote(state)
  const text = <DeliveryStateText state={state} full={full} />
  if (!note) return text
  return (
    <span className="oc-delivery-note" data-full={full || undefined}>
      {text}
      <span
        className="oc-storage"
        data-late={note.late || undefined}
        data-soon={note.soon || undefined}
        title={note.text}
      >
        {full ? `· ${note.text}` : note.short}
      </span>
    </span>
  )
}

interface PrintToggleProps {
  selected: boolean
  printed?: boolean
  onClick: () => void
}
/** Takes a waybill into the print selection; the card around it does not open. */
export function PrintToggle({ selected, printed = false, onClick }: PrintToggleProps) {
  const again = printed ? 'Вже друкувалась — додати до друку знову' : 'Додати до друку'
  const title = selected ? 'Прибрати з друку' : again
  return (
    <span className="oc-print">
      <KXCheck checked={selected} onChange={onClick} title={title} ariaLabel={title} />
      {printed && (
        <span role="img" title="Ця ТТН вже друкувалась" aria-label="Ця ТТН вже друкувалась">
          <RowIcon name="printer" size={12} />
        </span>
      )}
    </span>
  )
}
