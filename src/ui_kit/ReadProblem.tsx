import type { ReactNode } from 'react'
import { useRetry } from './RetryButton'
import './Note.css'

interface Props {
  /** Puts it on a tinted ground. */
  tone?: 'negative' | 'warning'
  className?: string
  /** Why it could not be read. */
  children: ReactNode
  onRetry: () => unknown
}
/** Stands where something should be that could not be read. */
export const ReadProblem = ({ tone, className = '', children, onRetry }: Props) => (
  <p className={tone ? `kx-note-box ${className}` : className} data-tone={tone} role="alert">
    {children} <button type="button" className="kx-op-link" {...useRetry({ onRetry })} />
  </p>
)
