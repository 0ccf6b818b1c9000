import { ArrowDown, ArrowUp } from 'lucide-react'
import { formatOfferMoney } from '../feeds/feedTexts'
import type { SupplierOfferRecord } from '../supplierFeed'
import { priceChange } from './offerRules'

interface Props {
  offer: SupplierOfferRecord
}

export const SupplierPrice = ({ offer }: Props) => (
  <span className="offer-inline">
    {formatOfferMoney(offer.price, offer.currency)}
    <PriceChangeMark offer={offer} />
  </span>
)

function PriceChangeMark({ offer }: Props) {
  const change = priceChange(offer)
  if (!change) return null
  const Arrow = change.isUp ? ArrowUp : ArrowDown
  return (
    <small
      className="offer-figure"
      data-tone={change.isUp ? 'negative' : 'positive'}
      title={`Було ${formatOfferMoney(offer.prev_price, offer.currency)}`}
    >
      <Arrow size={11} strokeWidth={2.6} />
      {change.percent}%
    </small>
  )
}

export function OfferStockCell({ offer: { gone, available, qty, target_qty } }: Props) {
  if (gone || !available)
    return (
      <span className="offer-figure" data-tone={gone ? 'warning' : 'negative'}>
        {gone ? 'зник' : 'немає'}
      </span>
    )
  return (
    <span className="offer-figure">
      {qty ?? 'є'}
      <span> → {target_qty}</span>
    </span>
  )
}
