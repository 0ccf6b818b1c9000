import type { ReactNode } from 'react'
import './Note.css'

interface Props {
  tone?: 'info' | 'warning' | 'positive'
  /** It tells how something went, and is read out when it comes. */
  isNews?: boolean
  className?: string
  children: ReactNode
}
/** A remark on a tinted ground; what is bold in it takes the tone. Failures have `ErrorNote`. */
export const Note = ({ tone = 'info', isNews = tone === 'positive', className = '', children }: Props) => (
  <div className={`kx-note-box ${className}`} data-tone={tone} role={isNews ? 'status' : undefined}>
    {children}
  </div>
)
