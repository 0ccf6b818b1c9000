import { ReceiptText } from 'lucide-react'
import { type FormEvent, useId, useState } from 'react'
import { FISCAL_PAYMENT_FORMS } from '@/core/delivery'
import { formatNumber } from '@/core/format'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import type { OrderDetail } from '@/orders/order'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { isPrepayOpen, type ReceiptMode, type Receipts } from './receipts'

const TITLES = { reissue: 'Перевиписати чек', return: 'Чек повернення', prepay: 'Чек передоплати' }
const BUTTONS: Record<ReceiptMode, string> = {
  issue: 'Видати чек',
  reissue: 'Перевиписати',
  return: 'Створити чек повернення',
  prepay: 'Видати чек передоплати',
}
const NOTES = {
  reissue: 'Створюється чек повернення на старий, потім новий чек продажу. Обидва записуються в ДПС.',
  return:
    'Чек повернення на всю суму чека продажу — тим самим способом оплати. Записується в ДПС, скасувати не можна. Робіть, лише якщо покупець справді повернув товар і ви повернули гроші.',
  prepay:
    'У чеку будуть усі товари замовлення, оплачено — лише сума передоплати. Решту закриє «Чек післяплати» (вручну або авточек, коли покупець забере посилку). Чек записується в ДПС.',
}
const restNote = ({ prepay }: Receipts) =>
  `Передоплату ${prepay?.amount ? `${formatNumber(prepay.amount, 2)} грн ` : ''}вже закрито чеком — цей чек буде на залишок суми.`

interface FormProps {
  order: OrderDetail
  receipts: Receipts
  mode: ReceiptMode
  isBusy: boolean
  problem: string
  onClose: () => void
  /** The chosen payment form's code, empty for the automatic one, and the prepaid sum as it was typed. */
  onSubmit: (form: string, amount: string) => void
}
interface Props extends Omit<FormProps, 'mode'> {
  /** None: closed. `opened` counts the openings: each begins with an empty form. */
  mode: ReceiptMode | null
  opened: number
}
export function ReceiptDialog({ mode, opened, ...form }: Props) {
  return (
    <ThemedPortal>
      <LiquidGlassModal open={mode !== null} onClose={form.onClose} maxWidth={400}>
        {mode && <ReceiptForm key={opened} mode={mode} {...form} />}
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

function ReceiptForm({ order, receipts, mode, isBusy, problem, onClose, onSubmit }: FormProps) {
  const id = useId()
  const [form, setForm] = useState('')
  const [amount, setAmount] = useState(order.prepaid > 0 ? String(order.prepaid) : '')
  const isRest = mode === 'issue' && isPrepayOpen(receipts)
  const title = mode === 'issue' ? (isRest ? 'Чек післяплати' : 'Видати фіскальний чек') : TITLES[mode]
  const note = mode === 'issue' ? isRest && restNote(receipts) : NOTES[mode]
  const sum = order.amount_total || 0

  function submit(event: FormEvent) {
    event.preventDefault()
    onSubmit(form, amount)
  }
  return (
    <>
      <LGHeader icon={ReceiptText} title={title} subtitle={`#${order.id} · ${formatNumber(sum, 0)} грн`} />
      <form className="lg-body fiscal-form" onSubmit={submit}>
        {note && <p>{note}</p>}
        {mode === 'prepay' && (
          <div>
            <label className="lg-label lg-label--soft" htmlFor={`${id}-amount`}>
              Сума передоплати, грн
            </label>
            <input
              id={`${id}-amount`}
              className="lg-input"
              inputMode="decimal"
              placeholder="100"
              // biome-ignore lint/a11y/noAutofocus: the only thing that this dialog asks for
              autoFocus={!NO_AUTO_KEYBOARD}
              value={amount}
              onChange={({ target }) => setAmount(target.value)}
            />
          </div>
        )}
        {mode !== 'return' && (
          <div>
            <label className="lg-label lg-label--soft" htmlFor={`${id}-form`}>
              Спосіб оплати
            </label>
            <select
              id={`${id}-form`}
              className="lg-input"
              value={form}
              onChange={({ target }) => setForm(target.value)}
            >
              {FISCAL_PAYMENT_FORMS.map(({ code, label }) => (
                <option key={label} value={code ?? ''}>
                  {label}
                </option>
              ))}
            </select>
          </div>
        )}
        {problem && (
          <p className="fiscal-problem" role="alert">
            {problem}
          </p>
        )}
        <footer>
          <button type="button" className="lg-btn" disabled={isBusy} onClick={onClose}>
            Скасувати
          </button>
          <button type="submit" className="lg-btn primary" disabled={isBusy}>
            {isBusy ? 'Створюю…' : BUTTONS[mode]}
          </button>
        </footer>
      </form>
    </>
  )
}
