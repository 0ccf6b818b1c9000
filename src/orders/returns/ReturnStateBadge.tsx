import { RETURN_STATE_LABELS, type ReturnState } from '@/core/vocab/delivery'
import { RowIcon } from '../RowIcon'

/** Where a parcel is that comes back to the seller. */
export function ReturnStateBadge({ state }: { state?: ReturnState | null }) {
  const entry = state && RETURN_STATE_LABELS[state]
  if (!entry) return null
  return (
    <span className={`glass-pill ${entry.tone}`}>
      <RowIcon name="back" size={11} />
      {entry.label}
    </span>
  )
}
