/*
 * Button that calls a phone number in one of two ways. With telephony it requests the call and
 * shows the reply as a toast; without it, on a mobile, it is a link that leaves the dialling to
 * the device. With no number, or with neither way to call, it draws nothing.
 */
import { Phone } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { useHasTelephony } from '@/core/shop'
import { useIsMobile } from '@/core/useIsMobile'
import { dialLink } from '@/crm/foundBuyer'
import { Button, ButtonLink } from '@/ui_kit/Button'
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

/** Without telephony only a phone can call, by itself. */
export default function ClickToCallButton({ phone, shopId, label = 'Подзвонити', iconOnly, className }: Props) {
  const { write, isBusy } = useWrite()
  const hasTelephony = useHasTelephony()
  const isOnPhone = useIsMobile()
  // All hooks stand above this line, because the returns below end some renders early.
  if (!phone || !(hasTelephony || isOnPhone)) return null
  if (!hasTelephony)
    return (
      <ButtonLink icon={Phone} className={className} href={dialLink(phone)} aria-label={iconOnly ? label : undefined}>
        {!iconOnly && label}
      </ButtonLink>
    )

  function handlePress(event: MouseEvent) {
    // Keeps the press from handlers on the elements around the button.
    event.stopPropagation()
    void write(async () => {
      // A refusal comes as a reply with ok false, not as an exception, so its msg reaches the
      // toast too. If the request itself throws, no toast is shown from here and the error goes to
      // write.
      const { ok, msg } = await requestClickToCall(phone, shopId)
      showToast({ ok, text: msg, ms: TOAST_MS, isCentered: true })
    })
  }
  // With iconOnly the visible text goes and the label moves to aria-label, so the button still has
  // a name for screen readers.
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
