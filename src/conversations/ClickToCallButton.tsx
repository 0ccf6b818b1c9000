import { Phone } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { useHasTelephony } from '@/core/shop'
import { Button } from '@/ui_kit/Button'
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
export default function ClickToCallButton({ phone, shopId, label = 'Подзвонити', iconOnly, className }: Props) {
  const { write, isBusy } = useWrite()
  if (!useHasTelephony() || !phone) return null

  function handlePress(event: MouseEvent) {
    event.stopPropagation()
    void write(async () => {
      const { ok, msg } = await requestClickToCall(phone, shopId)
      showToast({ ok, text: msg, ms: TOAST_MS, isCentered: true })
    })
  }
  return (
    <Button
      icon={Phone}
      className={className}
      title="Подзвонити: спершу задзвонить ваш телефон"
      aria-label={iconOnly ? label : undefined}
      isBusy={isBusy}
      busyLabel={!iconOnly && 'Дзвоню…'}
      onClick={handlePress}
    >
      {!iconOnly && label}
    </Button>
  )
}
