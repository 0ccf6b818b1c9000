import { Truck, Undo2 } from 'lucide-react'
import { useState } from 'react'
import { formatShortDateTime } from '@/core/time'
import type { ReturnPanelProps } from '../cardParts'
import { dropCustomerReturn, receiveCustomerReturn } from '../orderData'
import { refusalText } from '../refusalText'
import './returns.css'

type Action = 'receive' | 'drop'

/** Goods that the buyer sends back, or has sent back. */
export default function CustomerReturnPanel({ order }: ReturnPanelProps) {
  const [running, setRunning] = useState<Action | null>(null)
  const [problem, setProblem] = useState('')
  const known = order.customer_return
  if (!known) return null
  const isWaiting = known.state === 'waiting'
  const received = known.received_at ? ` з ${formatShortDateTime(known.received_at)}` : ''

  async function run(action: Action) {
    setRunning(action)
    setProblem('')
    try {
      await (action === 'receive' ? receiveCustomerReturn(order) : dropCustomerReturn(order))
      // The buttons stay busy until the new order is here, which has no use for them.
    } catch (failure) {
      setProblem(refusalText(failure))
      setRunning(null)
    }
  }

  return (
    <div className="oret oret-framed" data-waiting={isWaiting || undefined}>
      <h4>
        <Undo2 size={15} aria-hidden="true" />
        {isWaiting ? 'Покупець повертає товар — чекаємо посилку' : `Покупець повернув товар — на складі${received}`}
      </h4>
      {known.ttn && (
        <p className="oret-ttn">
          <Truck size={14} aria-hidden="true" />
          <span>
            {known.carrier === 'np' ? 'Нова Пошта' : 'Накладна'} {known.ttn}
            {known.np_status && <small> · {known.np_status}</small>}
          </span>
        </p>
      )}
      {known.reason && <p>Причина: {known.reason}</p>}
      {!isWaiting && <p>Замовлення не рахується у виручці й прибутку.</p>}
      {isWaiting && (
        <div className="oret-row">
          <button type="button" className="kx-btn primary" disabled={running !== null} onClick={() => run('receive')}>
            {running === 'receive' ? 'Повертаю…' : 'Посилка прийшла — на склад'}
          </button>
          <button type="button" className="kx-btn" disabled={running !== null} onClick={() => run('drop')}>
            {running === 'drop' ? 'Скасовую…' : 'Покупець передумав'}
          </button>
        </div>
      )}
      {isWaiting && known.carrier === 'np' && !problem && (
        <p className="oret-hint">Коли Нова Пошта покаже «отримано», товар повернеться на склад сам.</p>
      )}
      {problem && (
        <p className="oret-problem" role="alert">
          {problem}
        </p>
      )}
    </div>
  )
}
