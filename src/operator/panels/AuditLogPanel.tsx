/*
 * Shows the latest audit events in a fold that starts closed, with the number of loaded events in
 * its title. Until the read has data, an UnreadBlock takes the place of the list.
 */
import { ScrollText } from 'lucide-react'
import { useState } from 'react'
import { Fold, UnreadBlock } from '../consoleParts'
import { fmtDateTime, fmtDaysAgo } from '../format'
import { useAuditLog } from './panelData'

export function AuditLogPanel() {
  const read = useAuditLog()
  const [isOpen, setOpen] = useState(false)
  // Both hooks above must run before this early return, since React needs the same hooks in the
  // same order on each render.
  if (!read.data) return <UnreadBlock read={read} what="Audit log" />
  const { events } = read.data
  // A missing list and an empty one both hide the panel, so no fold with a zero count appears.
  if (!events?.length) return null
  return (
    <Fold
      icon={ScrollText}
      title={`Audit log (${events.length})`}
      hasWords
      isOpen={isOpen}
      onToggle={() => setOpen(!isOpen)}
    >
      <ul className="adm-list">
        {events.map(({ id, created_at, admin_email, action, target_email }) => (
          <li key={id} className="adm-row adm-wrap">
            <span className="adm-dim adm-age" title={fmtDateTime(created_at)}>
              {fmtDaysAgo(created_at)}
            </span>
            <b>{admin_email}</b>
            <span data-ink="neutral">{action}</span>
            {target_email && <span>→ {target_email}</span>}
          </li>
        ))}
      </ul>
    </Fold>
  )
}
