import { Wallet } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { orderNoLabel } from '@/core/format'
import type { OrderDetail } from '@/orders/order'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { newPrepayment, savePrepaid } from '../orderMoneyData'
import { readPrepaid } from '../prepayment'

export default function PrepaymentDialog({ order, onClose }: { order: OrderDetail; onClose: () => void }) {
  const [text, setText] = useState('')
  const [key] = useState(newPrepayment)
  const { isBusy, error, write } = useWrite()
  const typed = readPrepaid(text, order)
  const isWrong = text !== '' && 'problem' in typed
  return (
    <FormDialog
      isFinal
      icon={Wallet}
      title="Передоплата"
      subtitle={`Замовлення ${orderNoLabel(order)}. Гроші вже у вас.`}
      submitLabel="Записати"
      maxWidth={400}
      isBusy={isBusy}
      canSubmit={'sum' in typed}
      error={error}
      onSubmit={() => 'sum' in typed && write(() => savePrepaid(order, typed.sum, key))}
      onClose={onClose}
    >
      <AmountField
        autoFocus
        label="Передоплата, ₴"
        value={text}
        problem={isWrong ? typed.problem : null}
        hint={'rest' in typed ? typed.rest : 'Частина, яку покупець сплатив наперед'}
        onChange={setText}
      />
    </FormDialog>
  )
}
