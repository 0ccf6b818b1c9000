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
  commissionPct: number
  cost: number | null
}
export function ProfitView({ market, price, commissionPct, cost }: Props) {
  const { commission, profit, profitPct } = unitProfit(price, commissionPct, cost)
  return (
    <dl className="prd-profit" data-loss={profit < 0 || undefined}>
      <dt>
        Комісія {market} ({formatNumber(commissionPct)}%)
      </dt>
      <dd>−{formatUah(commission)}</dd>
      <dt>Чистий прибуток</dt>
      <dd>
        <b>{formatUah(profit)}</b> ({formatNumber(profitPct)}%)
      </dd>
    </dl>
  )
}
