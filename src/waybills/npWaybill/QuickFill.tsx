import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { fulfillingShopId, type OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { parseRecipient } from '../waybillData'
import type { NpForm } from './form'
import { parsedText, withParsed } from './parsed'

const SAMPLE = 'Шевченко Олена\n+380 67 123 45 67\nКиїв, відділення №5'

export interface QuickFillProps {
  order: OrderDetail
  form: NpForm
  onForm: (update: (known: NpForm) => NpForm) => void
}
/** What a buyer wrote in a chat, taken apart by the server. */
export function QuickFill({ order, form, onForm }: QuickFillProps) {
  const [text, setText] = useState('')
  const [isParsing, setParsing] = useState(false)
  const [message, setMessage] = useState('')

  async function handleParse() {
    const pasted = text.trim()
    if (!pasted || isParsing) return
    setMessage('')
    setParsing(true)
    try {
      const found = await parseRecipient(fulfillingShopId(order), pasted)
      onForm((known) => withParsed(known, found, form))
      setMessage(parsedText(found))
    } catch (problem) {
      setMessage(`✗ ${errorText(problem, 'не вдалося розібрати')}`)
    } finally {
      setParsing(false)
    }
  }

  return (
    <section className="np-quick" aria-label="Швидке заповнення">
      <h3>Швидке заповнення</h3>
      <p className="kx-hint">Встав дані клієнта одним блоком — ПІБ, телефон, місто, № відділення. Розберемо самі.</p>
      <textarea
        className="lg-input"
        rows={3}
        aria-label="Дані клієнта одним блоком"
        placeholder={SAMPLE}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <Button isBusy={isParsing} busyLabel="Розбираю…" disabled={!text.trim()} onClick={handleParse}>
        Розібрати та підставити
      </Button>
      {message && (
        <p className="kx-hint" role="status" data-bad={message.startsWith('✗') || undefined}>
          {message}
        </p>
      )}
    </section>
  )
}
