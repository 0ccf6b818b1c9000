import { carrierOf } from '../screen_kit/orderTexts'

const MARKS = { nova: { letter: 'H', name: 'Нова Пошта' }, rozetka: { letter: 'R', name: 'Rozetka Delivery' } }

export function CarrierBadge({ ttn, deliveryProvider }: { ttn: string; deliveryProvider?: string | null }) {
  const carrier = carrierOf(ttn, deliveryProvider)
  if (!carrier) return null
  return (
    <svg
      className="pw-carrier"
      data-carrier={carrier}
      width={10}
      height={10}
      viewBox="0 0 10 10"
      role="img"
      aria-label={MARKS[carrier].name}
    >
      <rect x={0.5} y={0.5} width={9} height={9} rx={carrier === 'nova' ? 2 : 4.5} />
      <text x={5} y={7.3}>
        {MARKS[carrier].letter}
      </text>
    </svg>
  )
}
