import { Undo2 } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { byStatus, errorText, useWrite } from '@/core/api'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { useClosing } from '@/ui_kit/useClosing'
import { isNpReturnNumber, type OrderDetail } from '../order'
import { startCustomerReturn } from '../orderData'
import './returns.css'

const WHEN = [
  ['later', 'Чекаю посилку'],
  ['now', 'Товар уже в мене'],
] as const

function numberHint(number: string): string {
  if (isNpReturnNumber(number))
    return 'Нова Пошта: стежитимемо за посилкою, товар повернеться на склад, коли ви її отримаєте.'
  if (number.trim()) return 'Інший перевізник: номер збережемо, а на склад повернете кнопкою, коли посилка прийде.'
  return 'Необовʼязково.'
}

interface Props {
  order: OrderDetail
  onClose: () => void
}
export default function CustomerReturnDialog({ order, onClose }: Props) {
  const { isOpen, close } = useClosing(onClose)
  const [number, setNumber] = useState('')
  const [reason, setReason] = useState('')
  const [when, setWhen] = useState<(typeof WHEN)[number][0]>('later')
  const { isBusy, failure, write } = useWrite({ staysBusy: true })
  const isInHand = when === 'now'

  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    const goods = { ttn: number.trim() || null, reason: reason.trim() || null, now: isInHand }
    if (await write(() => startCustomerReturn(order, goods))) close()
  }

  return (
    <LiquidGlassModal open={isOpen} onClose={() => (isBusy ? false : close())} maxWidth={520} zIndex={2100}>
      <LGHeader
        icon={Undo2}
        title="Покупець повертає товар"
        subtitle={`Замовлення №${order.id}. Статус на майданчику не змінюється.`}
        onClose={isBusy ? undefined : close}
      />
      <form className="oret-form" onSubmit={handleSubmit}>
        <label>
          Номер накладної повернення
          <input
            className="lg-input"
            placeholder="Нова Пошта — 14 цифр, або будь-який номер"
            value={number}
            onChange={({ target }) => setNumber(target.value)}
          />
          <small>{numberHint(number)}</small>
        </label>
        <label>
          Причина
          <input
            className="lg-input"
            placeholder="Напр. не підійшов розмір"
            maxLength={500}
            value={reason}
            onChange={({ target }) => setReason(target.value)}
          />
        </label>
        <div>
          <GlassSeg size="sm" ariaLabel="Де товар" options={WHEN} value={when} onChange={setWhen} />
          <small>
            {isInHand
              ? 'Товар повернеться на склад зараз, а замовлення не рахуватиметься у виручці й прибутку.'
              : 'Товар повернеться на склад, коли посилка надійде, — тоді ж замовлення зникне з виручки й прибутку.'}
          </small>
        </div>
        {failure && (
          <p className="oret-problem" role="alert">
            {errorText(failure, byStatus)}
          </p>
        )}
        <footer>
          <button type="button" className="lg-btn" disabled={isBusy} onClick={close}>
            Скасувати
          </button>
          <button type="submit" className="lg-btn primary" disabled={isBusy}>
            {isBusy ? 'Зберігаю…' : isInHand ? 'Повернути на склад' : 'Оформити повернення'}
          </button>
        </footer>
      </form>
    </LiquidGlassModal>
  )
}
