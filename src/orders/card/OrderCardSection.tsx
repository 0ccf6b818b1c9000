import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import type { OrderCardBlock } from '../cardLayout/layout'

/** What every section is given for its frame. */
export interface SectionFrame {
  id: OrderCardBlock
  collapsed: boolean
  onToggle: () => void
}
interface Props extends SectionFrame {
  title: string
  /** Stands in the header while the section is collapsed. */
  summary?: string
  /** Controls of the open section. */
  right?: ReactNode
  children: ReactNode
}

export function OrderCardSection({ id, title, summary, collapsed, onToggle, right, children }: Props) {
  return (
    <section className="kx-op-sec" data-block={id} aria-label={title}>
      <header className="ocard-sec-head">
        <h3>
          <button
            type="button"
            className="kx-op-bhead"
            aria-expanded={!collapsed}
            title={collapsed ? 'Розгорнути' : 'Згорнути'}
            onClick={onToggle}
          >
            <ChevronRight size={14} aria-hidden="true" />
            <b>{title}</b>
            {collapsed && summary && <span className="kx-op-bsum">{summary}</span>}
          </button>
        </h3>
        {!collapsed && right}
      </header>
      {!collapsed && <div className="ocard-sec-body">{children}</div>}
    </section>
  )
}

/** A fact of a section: its name in a column of its own. */
export const DetailRow = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="ocard-row">
    <span>{label}</span>
    <div>{children}</div>
  </div>
)
