import type { ReactNode } from 'react'
import { errorText } from '@/core/api/failures'
import { bringIntoView } from './bringIntoView'
import './Note.css'

interface Props {
  /** A failure or its text. */
  error?: unknown
  /** Said where the server refused without a word. */
  otherwise?: Parameters<typeof errorText>[1]
  /** For what is there from the start, or comes while somebody types elsewhere: the page doesn't scroll to it. */
  isStill?: boolean
  className?: string
  /** In place of `error`, for more than a text. */
  children?: ReactNode
}
/** Why something did not work. Without a reason nothing stands there. */
export function ErrorNote({ error, otherwise, isStill, className = '', children }: Props) {
  const reason = error ? errorText(error, otherwise) : children
  if (!reason) return null
  return (
    <div
      // The next reason is news as well, while the last one still stands out of sight.
      key={typeof reason === 'string' ? reason : undefined}
      className={`kx-note-box ${className}`}
      data-tone="negative"
      role="alert"
      ref={isStill ? undefined : bringIntoView}
    >
      {reason}
    </div>
  )
}
