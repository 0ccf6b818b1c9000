import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { newPrepayment, savePrepaid } from '@/payments/orderMoneyData'
import { readPrepaid } from '@/payments/prepayment'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { TextField, tap } from '../screen_kit/pieces'
import type { CardOrder } from './cardRules'

export function PrepaymentSheet({ order, onClose }: { order: CardOrder; onClose: () => void }) {
  const [text, setText] = useState('')
  const [key] = useState(newPrepayment)
  const { isBusy, error, write } = useWrite({ staysBusy: true })
  const typed = readPrepaid(text, order)
  const save = () => 'sum' in typed && write(() => savePrepaid(order, typed.sum, key), { onDone: onClose })
  const footer = (
    <PrimaryButton disabled={isBusy || !('sum' in typed)} onClick={tap(save)}>
      {isBusy ? 'Записую…' : 'Записати'}
    </PrimaryButton>
  )
  return (
    <BottomSheet title="Передоплата" onClose={onClose} isBusy={isBusy} footer={footer}>
      <div className="pw-field">
        <TextField label="Передоплата, ₴" inputMode="decimal" value={text} onChange={setText} />
        <p className="ph-hint">
          {'rest' in typed ? typed.rest : text ? typed.problem : 'Частина, яку покупець уже сплатив наперед'}
        </p>
      </div>
      <ErrorNote error={error} />
    </BottomSheet>
  )
}
