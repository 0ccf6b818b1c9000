import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import type { OrderDetail } from '@/orders/order'
import { saveToldSum } from '@/payments/orderMoneyData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { toldQuestion } from '@/waybills/toldSum'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { tap } from '../screen_kit/pieces'
import { SumReasonChoice } from '../screen_kit/SumReasonChoice'

export function ToldSumSheet({ order, onClose }: { order: OrderDetail; onClose: () => void }) {
  const [{ text, rest, options, start, toldBy }] = useState(() => toldQuestion(order))
  const [reason, setReason] = useState(start)
  const { isBusy, error, write } = useWrite({ staysBusy: true })
  const told = toldBy(reason)
  const save = () => told && write(() => saveToldSum(order, told), { onDone: onClose })
  const footer = (
    <PrimaryButton disabled={isBusy || !told} onClick={tap(save)}>
      {isBusy ? 'Записую…' : 'Записати'}
    </PrimaryButton>
  )
  return (
    <BottomSheet title="Скільки коштує замовлення" subtitle={text} onClose={onClose} isBusy={isBusy} footer={footer}>
      <div className="pw-stack">
        <SumReasonChoice
          {...{ rest, options, reason }}
          answer={reason.meaning}
          restMeans="Така ціна"
          onChange={(changed) => setReason((known) => ({ ...known, ...changed }))}
        />
        <ErrorNote error={error} />
      </div>
    </BottomSheet>
  )
}
