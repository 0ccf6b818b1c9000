import { Phone } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { useHasTelephony } from '@/core/shop'
import { requestClickToCall } from './callsData'

const TOAST_MS = 5_000

interface Props {
  phone: string
  /** Whose telephony should place the call. */
  shopId?: number | null
  label?: string
  iconOnly?: boolean
  className?: string
}

/** Is there only where some shop has telephony. */
export default function ClickToCallButton({ phone, shopId, label = 'Подзвонити', iconOnly, className = '' }: Props) {
  const { write, isBusy } = useWrite()
  if (!useHasTelephony() || !phone) return null

  function handlePress(event: MouseEvent) {
    event.stopPropagation()
    void write(async () => {
      const { ok, msg } = await requestClickToCall(phone, shopId)
      showToast({ ok, text: msg, ms: TOAST_MS })
    })
  }
  return (
    <button
      type="button"
      className={`kx-btn ${className}`}
      title="Подзвонити: спершу задзвонить ваш телефон"
      aria-label={iconOnly ? label : undefined}
      disabled={isBusy}
      onClick={handlePress}
    >
      <Phone size={13} />
      {!iconOnly && (isBusy ? 'Дзвоню…' : label)}
    </button>
  )
}
