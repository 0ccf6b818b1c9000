import type { ReactNode } from 'react'
import './RadioCard.css'

interface Props {
  /** Shared by the cards of one choice. */
  name: string
  checked: boolean
  onChoose: () => void
  title: string
  children?: ReactNode
}
/** One of a few choices that need a few words each. */
export const RadioCard = ({ name, checked, onChoose, title, children }: Props) => (
  <label className="kx-radio-card">
    <input type="radio" name={name} checked={checked} onChange={onChoose} />
    <span>
      <b>{title}</b>
      {children}
    </span>
  </label>
)
