import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatTimeHm } from '../timeline'
import { tint } from '../tint'

interface Props {
  icon: LucideIcon
  color: string
  at: string
  title: ReactNode
  /** Follows the title after a dot. */
  detail?: string
  /** The title takes the badge's colour. */
  isTinted?: boolean
  onClick?: () => void
  /** A button at the right of a row that leads nowhere itself. */
  action?: ReactNode
  children?: ReactNode
}

export function TimelineRow({ icon: Icon, color, at, title, detail, isTinted, onClick, action, children }: Props) {
  const heading = (
    <>
      <b data-tinted={isTinted || undefined}>{title}</b>
      {detail && ` · ${detail}`}
    </>
  )
  return (
    <li className="history-row" style={tint(color)}>
      <span className="history-badge">
        <Icon size={14} aria-hidden="true" />
      </span>
      <div className="history-body">
        {onClick ? (
          <button type="button" className="history-head" onClick={onClick}>
            {heading}
          </button>
        ) : (
          <div className="history-head">
            <span>{heading}</span>
            {action}
          </div>
        )}
        {children}
      </div>
      <time dateTime={at}>{formatTimeHm(at)}</time>
    </li>
  )
}
