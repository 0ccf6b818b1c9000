/*
 * Draws one numbered step of the connection wizard, and the small pill that shows a value to type
 * or press. Both only turn props into markup; which step is done or active is decided by the
 * caller.
 */
import { Check } from 'lucide-react'
import type { ReactNode } from 'react'

interface Props {
  n: number
  done: boolean
  /** The one to do now. */
  active: boolean
  last: boolean
  title: ReactNode
  hint?: ReactNode
  children?: ReactNode
  /** The phone's narrow form. */
  compact: boolean
}

/**
 * Done wins over active: with n = 2 and both set, the step shows the tick, not the 2, yet still
 * carries aria-current. When compact is false the attribute is left out altogether, since React
 * would otherwise write data-compact="false".
 */
export function ConnectWizardStep({ n, done, active, last, title, hint, children, compact }: Props) {
  return (
    <li
      className="start-step"
      data-state={done ? 'done' : active ? 'active' : 'later'}
      data-compact={compact || undefined}
      aria-current={active ? 'step' : undefined}
    >
      <span className="start-marker">
        {done ? <Check size={compact ? 13 : 16} strokeWidth={2.6} aria-label="Зроблено" /> : n}
      </span>
      {!last && <span className="start-line" />}
      <div className="start-step-body">
        <h2>{title}</h2>
        {hint && <p>{hint}</p>}
        {children}
      </div>
    </li>
  )
}

/** What to type or press in a marketplace's cabinet. */
export function WizardValuePill({ label, value }: { label?: string; value: string }) {
  return (
    <span className="start-value">
      {label && <small>{label}</small>}
      <b>{value}</b>
    </span>
  )
}
