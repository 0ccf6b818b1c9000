import { CARRIERS, carrierMark, carrierOf } from '@/core/vocab/carriers'

interface Props {
  ttn: string
  deliveryProvider?: string | null
  deliveryType?: string | null
}
export function CarrierBadge({ ttn, deliveryProvider, deliveryType }: Props) {
  const carrier = carrierOf({ ttn, delivery_provider: deliveryProvider, ttn_delivery_type: deliveryType })
  const mark = carrierMark(carrier)
  if (!ttn || carrier === 'other' || !mark) return null
  return (
    <svg
      className="pw-carrier"
      data-carrier={carrier}
      width={10}
      height={10}
      viewBox="0 0 10 10"
      role="img"
      aria-label={CARRIERS[carrier].label}
    >
      <rect x={0.5} y={0.5} width={9} height={9} rx={carrier === 'nova_poshta' ? 2 : 4.5} />
      <text x={5} y={7.3}>
        {mark}
      </text>
    </svg>
  )
}
