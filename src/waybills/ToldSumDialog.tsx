import { Tag } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import type { OrderDetail } from '@/orders/order'
import { saveToldSum } from '@/payments/orderMoneyData'
import { FormDialog } from '@/ui_kit/FormDialog'
import { SumReasonFields } from './SumReasonFields'
import { toldQuestion } from './toldSum'

/** Puts right what was said of a parcel's sum. */
export default function ToldSumDialog({ order, onClose }: { order: OrderDetail; onClose: () => void }) {
  const [{ text, rest, options, start, toldBy }] = useState(() => toldQuestion(order))
  const [reason, setReason] = useState(start)
  const { isBusy, error, write } = useWrite()
  const told = toldBy(reason)
  return (
    <FormDialog
      icon={Tag}
      title="Скільки коштує замовлення"
      subtitle={text}
      maxWidth={440}
      isBusy={isBusy}
      canSubmit={told !== null}
      error={error}
      onSubmit={() => told && write(() => saveToldSum(order, told))}
      onClose={onClose}
    >
      <SumReasonFields
        {...{ rest, options, reason }}
        answer={reason.meaning}
        restMeans="Така ціна"
        onChange={(changed) => setReason((known) => ({ ...known, ...changed }))}
      />
    </FormDialog>
  )
}
