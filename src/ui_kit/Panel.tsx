import { type ReactNode, useId } from 'react'
import './Panel.css'

interface Props {
  title: ReactNode
  hint?: ReactNode
  /** Controls beside the title. */
  actions?: ReactNode
  /** The content reaches the card's edges, as a table does. */
  isFlush?: boolean
  className?: string
  children: ReactNode
}
/** A card with a title. */
export function Panel({ title, hint, actions, isFlush, className = '', children }: Props) {
  const titleId = useId()
  return (
    <section className={`kx-card kx-panel ${className}`} aria-labelledby={titleId} data-flush={isFlush || undefined}>
      <header>
        <div>
          <h2 id={titleId}>{title}</h2>
          {hint && <p className="kx-hint">{hint}</p>}
        </div>
        {actions}
      </header>
      {children}
    </section>
  )
}
