import type { ReactNode } from 'react'
import './Bubble.css'

/** A conversation, oldest first. It opens at its end and stays there as it grows, unless the reader has scrolled back. */
export const BubbleList = ({ label, children }: { label: string; children: ReactNode }) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reachable by keyboard
  <div className="kx-bubbles kx-scroll-thin" role="log" aria-label={label} tabIndex={0}>
    <div>{children}</div>
  </div>
)

interface BubbleProps {
  /** Told by ear, where no side and no colour tells it; none where it stands beside the bubble. */
  author: string | null | undefined
  /** Written by the side that looks at it. */
  isOwn?: boolean
  /** Plain text; its line breaks are kept. */
  text?: string | null
  /** Taken back by its author. */
  isMuted?: boolean
  /** As wide as a bubble can be, for a field inside it. */
  isWide?: boolean
  /** Pictures, files, reactions: under the text. */
  children?: ReactNode
  /** The time, and small marks before it. */
  footer?: ReactNode
}
export const Bubble = ({ author, isOwn, text, isMuted, isWide, children, footer }: BubbleProps) => (
  <article className="kx-bubble" data-own={isOwn || undefined} data-wide={isWide || undefined}>
    {author && <span className="kx-by-ear">{author}:</span>}
    {text && <p data-muted={isMuted || undefined}>{text}</p>}
    {children}
    {footer && <footer>{footer}</footer>}
  </article>
)

/** Stands in the list in place of messages: loading, nothing yet. */
export const BubbleNote = ({ children }: { children: ReactNode }) => <div className="kx-bubble-note">{children}</div>
