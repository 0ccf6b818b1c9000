/*
 * Draws an icon button whose click only sends `open-command`, the event at which PaletteHost opens
 * the palette; it holds no state.
 */
import { Search } from 'lucide-react'
import { sendEvent } from '@/core/events'

interface Props {
  title: string
  size: number
  className?: string
}
export function SearchButton({ title, size, className = 'kx-icon-btn' }: Props) {
  return (
    <button
      type="button"
      className={className}
      title={title}
      aria-label="Пошук і дії"
      onClick={() => sendEvent('open-command')}
    >
      <Search size={size} />
    </button>
  )
}
