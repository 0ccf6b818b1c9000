import { TriangleAlert } from 'lucide-react'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { errorText } from '@/core/api/failures'
import { GlassGridSegment } from '@/ui_kit/GlassGridSegment'
import type { useCancelReasons } from '../orderData'

/** A number that the marketplace wants to know beside the status. */
export function DemandedNumber({ label, hint, ...input }: ComponentProps<'input'> & { label: string; hint: string }) {
  const id = useId()
  return (
    <div className="ostat-field">
      <label htmlFor={id}>{label}</label>
      <input id={id} className="kx-input kx-mono" {...input} />
      <small>{hint}</small>
    </div>
  )
}

interface CancelReasonsProps {
  read: ReturnType<typeof useCancelReasons>
  chosen: string
  onChoose: (reason: string) => void
  /** Shown once a reason is chosen. */
  children: ReactNode
}
export function CancelReasons({ read: { data, error }, chosen, onChoose, children }: CancelReasonsProps) {
  const reasons = data?.reasons ?? []
  const reason = reasons.find(({ value }) => value === chosen)
  return (
    <>
      <h4>Причина скасування</h4>
      {!data && (
        <p data-failed={Boolean(error) || undefined}>
          {error ? `Помилка: ${errorText(error)}` : 'Завантажую причини…'}
        </p>
      )}
      <GlassGridSegment
        ariaLabel="Причина скасування"
        items={reasons.map(({ value, label }) => ({ key: value, label }))}
        activeIndex={reasons.findIndex(({ value }) => value === chosen)}
        onSelect={(index) => onChoose(reasons[index]?.value ?? '')}
      />
      {reason?.customer_message && (
        <p>
          Покупець побачить: <i>«{reason.customer_message}»</i>
        </p>
      )}
      {reason && children}
      <p className="ostat-warning">
        <TriangleAlert size={14} aria-hidden="true" />
        Для доставки «Магазини Rozetka» статус ЕН зміниться автоматично і назад не повернеться.
      </p>
    </>
  )
}
