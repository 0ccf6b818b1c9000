import { Check } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api'
import { showToast } from '@/core/events'
import { formatShortDateTime } from '@/core/time'
import type { OrderDetail } from '../order'
import { savePacked } from '../orderData'

export function PackedButton({ order }: { order: OrderDetail }) {
  const [isBusy, setBusy] = useState(false)
  const { packed_at } = order

  async function handleToggle() {
    setBusy(true)
    try {
      await savePacked(order, !packed_at)
    } catch (problem) {
      showToast({ ok: false, title: 'Не вдалося змінити «Запаковано»', text: errorText(problem) })
    } finally {
      setBusy(false)
    }
  }
  return (
    <button
      type="button"
      className="ocard-packed"
      aria-pressed={Boolean(packed_at)}
      disabled={isBusy}
      title={
        packed_at
          ? `Запаковано ${formatShortDateTime(packed_at)}. Натисніть, щоб зняти позначку`
          : 'Позначити запакованим без сканера'
      }
      onClick={handleToggle}
    >
      <i>
        <Check size={11} strokeWidth={3} aria-hidden="true" />
      </i>
      Запаковано
    </button>
  )
}
