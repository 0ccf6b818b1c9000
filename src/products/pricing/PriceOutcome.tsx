import { formatNumber, formatSum, formatUah } from '@/core/format'
import { type BuyerPreview, unitCommission, unitProfit } from '../pricing'

const exact = (sum: number) => formatUah(sum, { digits: 'exact' })

export const BuyerView = ({ price, crossedOut }: BuyerPreview) => (
  <div className="prd-buyer" role="status">
    <span>Покупець бачитиме:</span>
    {crossedOut !== null && <s>{formatSum(crossedOut)}</s>}
    <b>{exact(price)}</b>
    {crossedOut !== null && <em>−{exact(crossedOut - price)}</em>}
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
      <dd>{isAwaited ? '…' : `−${exact(unitCommission(price, commissionPct))}`}</dd>
      <dt>Чистий прибуток</dt>
      <dd>
        {left ? <b>{exact(left.profit)}</b> : isAwaited ? '…' : 'вкажіть собівартість'}
        {left && ` (${formatNumber(left.profitPct)}%)`}
      </dd>
    </dl>
  )
}
