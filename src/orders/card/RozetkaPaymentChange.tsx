import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { useRozetkaPaymentOptions } from '../orderData'
import { saveRozetkaPayment } from '../orderWrites'
import './RozetkaPaymentChange.css'

/** Other ways to pay that Rozetka allows for this order, unfolded under the button. */
export function RozetkaPaymentChange({ order }: { order: { id: number } }) {
  const [isOpen, setOpen] = useState(false)
  const { isBusy, failure, write } = useWrite()
  const { data, error, isLoading, mutate } = useRozetkaPaymentOptions(order.id, isOpen)
  const methods = data?.methods ?? []

  async function handleChoose(method: { id: number; name: string }) {
    if (await write(() => saveRozetkaPayment(order.id, method))) setOpen(false)
  }

  return (
    <>
      <button
        type="button"
        className="ocard-link"
        title="Змінити спосіб оплати на Розетка-кабінеті"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        Змінити оплату
      </button>
      {isOpen && (
        <div className="orzpay" aria-busy={isBusy}>
          {isLoading && <p>Завантаження…</p>}
          {error && !data && !isLoading && <ReadProblem onRetry={mutate}>{errorText(error)}</ReadProblem>}
          {data && methods.length === 0 && (
            <p>
              Rozetka дозволяє міняти оплату лише для замовлень у статусі «У менеджера» і ще не оплачених. Для цього
              замовлення зміна недоступна.
            </p>
          )}
          {methods.map((method) => (
            <button key={method.id} type="button" disabled={isBusy} onClick={() => handleChoose(method)}>
              {method.name}
            </button>
          ))}
          <ErrorNote error={failure} />
        </div>
      )}
    </>
  )
}
