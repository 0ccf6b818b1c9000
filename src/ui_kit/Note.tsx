import type { ReactNode, Ref } from 'react'
import './Note.css'

interface Props {
  tone?: 'info' | 'warning' | 'positive'
  /** It tells how something went, and is read out when it comes. */
  isNews?: boolean
  className?: string
  /** `bringIntoView` for news at the end of what may be longer than the screen. */
  ref?: Ref<HTMLDivElement>
  children: ReactNode
}
/** A remark on a tinted ground; what is bold in it takes the tone. Failures have `ErrorNote`. */
export const Note = ({ tone = 'info', isNews = tone === 'positive', className = '', ref, children }: Props) => (
  <div ref={ref} className={`kx-note-box ${className}`} data-tone={tone} role={isNews ? 'status' : undefined}>
    {children}
  </div>
)
