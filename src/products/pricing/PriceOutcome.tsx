import { formatNumber, formatUah } from '@/core/format'
import { type BuyerPreview, unitProfit } from '../pricing'

export const BuyerView = ({ price, crossedOut }: BuyerPreview) => (
  <div className="prd-buyer" role="status">
    <span>Покупець бачитиме:</span>
    {crossedOut !== null && <s>{formatNumber(crossedOut)}</s>}
    <b>{formatUah(price)}</b>
    {crossedOut !== null && <em>−{formatUah(crossedOut - price)}</em>}
  </div>
)

interface Props {
  market: string
  price: number
  /** `null` while it is awaited: a dialog that grew for it later would carry its buttons away under the pointer. */
  commissionPct: number | null
  cost: number | null
}
export function ProfitView({ market, price, commissionPct, cost }: Props) {
  const known = commissionPct === null ? null : unitProfit(price, commissionPct, cost)
  return (
    <dl className="prd-profit" data-loss={(known && known.profit < 0) || undefined}>
      <dt>
        Комісія {market}
        {commissionPct !== null && ` (${formatNumber(commissionPct)}%)`}
      </dt>
      <dd>{known ? `−${formatUah(known.commission)}` : '…'}</dd>
      <dt>Чистий прибуток</dt>
      <dd>
        <b>{known ? formatUah(known.profit) : '…'}</b>
        {known && ` (${formatNumber(known.profitPct)}%)`}
      </dd>
    </dl>
  )
}
