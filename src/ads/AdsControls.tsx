/*
 * Small display parts for the ads pages: a spinner, a pill, a note and an error note built on it.
 */
import { Loader2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { RetryButton } from '@/ui_kit/RetryButton'
import { adsErrorText } from './adsRequests'

/**
 * Hidden from screen readers, so the place that uses it needs words of its own.
 */
export const Spinner = () => <Loader2 size={14} className="kx-spin" aria-hidden="true" />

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
/**
 * The 'bad' tone alone gets the alert role, which makes screen readers announce the note when it
 * appears.
 */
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
  // Without onRetry this stays undefined and the note shows no button.
  const retry = onRetry && <RetryButton onRetry={onRetry} />
  return (
    <Note label="[ ПОМИЛКА ]" tone="bad" action={retry}>
      {adsErrorText(error)}
    </Note>
  )
}
