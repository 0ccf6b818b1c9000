import { formatNumber, formatUah } from '@/core/format'
import { type BuyerPreview, unitCommission, unitProfit } from '../pricing'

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
  const isAwaited = commissionPct === null
  const left = isAwaited || cost === null ? null : unitProfit(price, commissionPct, cost)
  return (
    <dl className="prd-profit" data-loss={(left && left.profit < 0) || undefined}>
      <dt>
        Комісія {market}
        {!isAwaited && ` (${formatNumber(commissionPct)}%)`}
      </dt>
      <dd>{isAwaited ? '…' : `−${formatUah(unitCommission(price, commissionPct))}`}</dd>
      <dt>Чистий прибуток</dt>
      <dd>
        {left ? <b>{formatUah(left.profit)}</b> : isAwaited ? '…' : 'вкажіть собівартість'}
        {left && ` (${formatNumber(left.profitPct)}%)`}
      </dd>
    </dl>
  )
}
