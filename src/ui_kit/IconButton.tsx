import { type LucideIcon, X } from 'lucide-react'
import type { ComponentProps } from 'react'
import { atFirstClick } from './atFirstClick'

interface Props extends ComponentProps<'button'> {
  icon: LucideIcon
  /** Names the button on hover and for screen readers. */
  title: string
  /** What it does can't be undone. */
  isDanger?: boolean
  /** Of the icon. */
  size?: number
}
export const IconButton = ({ icon: Icon, title, isDanger, size = 15, onClick, ...button }: Props) => (
  <button
    type="button"
    className={isDanger ? 'kx-icon-btn danger' : 'kx-icon-btn'}
    title={title}
    aria-label={title}
    // A row that it takes away leaves its place to the next one.
    onClick={isDanger || Icon === X ? atFirstClick(onClick) : onClick}
    {...button}
  >
    <Icon size={size} aria-hidden="true" />
  </button>
)
