import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { savePrepaidGone } from '@/payments/orderMoneyData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { prepaidMistake } from '../moneyBack'
import type { OrderDetail } from '../order'
import { DetailRow } from './OrderCardSection'

/** What has been paid in part, and the way to take it off. */
export function PrepaidRow({ order }: { order: OrderDetail }) {
  const { isBusy, error, write } = useWrite()
  const mistake = prepaidMistake(order)
  if (!mistake) return null
  const { what, sum, label, question } = mistake
  return (
    <DetailRow label={what}>
      {formatUah(sum, { unit: 'грн' })}
      {canDo('order_status') && (
        <button
          type="button"
          className="ocard-link"
          disabled={isBusy}
          onClick={() => window.confirm(question) && void write(() => savePrepaidGone(order))}
        >
          {label}
        </button>
      )}
      <ErrorNote error={error} />
    </DetailRow>
  )
}
