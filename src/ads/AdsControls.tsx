import { Loader2, type LucideIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { adsErrorText } from './adsRequests'

export const Spinner = () => <Loader2 size={14} className="kx-spin" aria-hidden="true" />

interface ButtonProps extends ComponentProps<'button'> {
  kind?: 'filled' | 'danger' | 'link'
  icon?: LucideIcon
  isSmall?: boolean
  /** It spins and cannot be pressed. */
  isBusy?: boolean
}
export const Button = ({ kind, icon: Icon, isSmall, isBusy, disabled, children, ...button }: ButtonProps) => (
  <button
    type="button"
    className="ah-btn"
    data-kind={kind}
    data-small={isSmall}
    disabled={disabled || isBusy}
    {...button}
  >
    {isBusy ? <Spinner /> : Icon && <Icon size={14} aria-hidden="true" />}
    {children}
  </button>
)

export const Pill = ({ tone, children }: { tone?: 'ok' | 'lim' | 'no' | 'wait'; children: ReactNode }) => (
  <span className="ah-pill" data-tone={tone}>
    {children}
  </span>
)

interface NoteProps {
  label?: string
  tone?: 'bad' | 'warn'
  action?: ReactNode
  children: ReactNode
}
export const Note = ({ label, tone, action, children }: NoteProps) => (
  <div className="ah-note" data-tone={tone} role={tone === 'bad' ? 'alert' : undefined}>
    {label && <span className="ah-label">{label}</span>}
    <p>{children}</p>
    {action}
  </div>
)

/** Without a failure nothing stands there. */
export function ErrorNote({ error, onRetry }: { error: unknown; onRetry?: () => unknown }) {
  if (!error) return null
  const retry = onRetry && (
    <Button isSmall onClick={() => onRetry()}>
      Спробувати ще раз
    </Button>
  )
  return (
    <Note label="[ ПОМИЛКА ]" tone="bad" action={retry}>
      {adsErrorText(error)}
    </Note>
  )
}
