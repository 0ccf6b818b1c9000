import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import './EmptyState.css'

interface Props {
  icon?: LucideIcon
  /** The icon turns: what is missing is on its way. */
  isBusy?: boolean
  title: ReactNode
  text?: ReactNode
  role?: 'alert' | 'status'
  /** The buttons that lead on. */
  children?: ReactNode
}
/** Stands where a list would be, and says why there is none. */
export const EmptyState = ({ icon: Icon, isBusy, title, text, role, children }: Props) => (
  <div className="kx-empty" role={role}>
    {Icon && (
      <span className="kx-empty-icon">
        <Icon size={22} strokeWidth={1.7} className={isBusy ? 'kx-spin' : undefined} aria-hidden="true" />
      </span>
    )}
    <h2>{title}</h2>
    {text && <p>{text}</p>}
    {children && <div>{children}</div>}
  </div>
)
