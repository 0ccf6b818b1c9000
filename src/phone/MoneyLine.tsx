import type { ReactNode } from 'react'
import { toneOf } from './controls'

interface Props {
  label: ReactNode
  value: string
  /** In a column of its own; an empty text keeps the column. */
  share?: string
  isTotal?: boolean
  colour?: string
}

/** One line of a reckoning. */
export const MoneyLine = ({ label, value, share, isTotal, colour }: Props) => (
  <div className="ph-money-line" data-total={isTotal || undefined}>
    <span className="ph-grow">{label}</span>
    <span className={colour && 'ph-ink'} style={toneOf(colour)}>
      {value}
    </span>
    {share !== undefined && <small>{share}</small>}
  </div>
)
