import type { LucideIcon } from 'lucide-react'
import type { ComponentProps } from 'react'

interface Props extends ComponentProps<'button'> {
  icon: LucideIcon
  /** Names the button on hover and for screen readers. */
  title: string
  /** What it does can't be undone. */
  isDanger?: boolean
  /** Of the icon. */
  size?: number
}
export const IconButton = ({ icon: Icon, title, isDanger, size = 15, ...button }: Props) => (
  <button
    type="button"
    className={isDanger ? 'kx-icon-btn danger' : 'kx-icon-btn'}
    title={title}
    aria-label={title}
    {...button}
  >
    <Icon size={size} aria-hidden="true" />
  </button>
)
