import type { ReactNode } from 'react'
import './InfoRow.css'

/** One fact of a record: its name at the left, its value at the right. */
export const InfoRow = ({ label, value }: { label: string; value: ReactNode }) => (
  <dl className="kx-info-row">
    <dt>{label}</dt>
    <dd>{value}</dd>
  </dl>
)
