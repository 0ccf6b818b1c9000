import { type ReactNode, useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { readText } from '@/core/storage'

interface Props {
  anchor: HTMLElement | null
  open: boolean
  onClose: () => void
  placement?: 'bottom-start' | 'bottom-end'
  className?: string
  role?: string
  children: ReactNode
}

/** Whatever floats at an element; it closes by Escape and by a press outside. */
export function Popover({ anchor, open, onClose, placement = 'bottom-start', className, role, children }: Props) {
  const [box, setBox] = useState<HTMLDivElement | null>(null)
  useEffect(() => {
    if (!open) return
    const handlePress = (event: Event) => {
      const at = event.target as Node
      if (!box?.contains(at) && !anchor?.contains(at)) onClose()
    }
    const handleKey = (event: KeyboardEvent) => event.key === 'Escape' && onClose()
    document.addEventListener('pointerdown', handlePress)
    document.addEventListener('keydown', handleKey)
    return () => {
      document.removeEventListener('pointerdown', handlePress)
      document.removeEventListener('keydown', handleKey)
    }
  })
  if (!open || !anchor) return null
  const at = anchor.getBoundingClientRect()
  const side =
    placement === 'bottom-end' ? { right: document.documentElement.clientWidth - at.right } : { left: at.left }
  return createPortal(
    <div className={readText('theme') === 'dark' ? 'kx-root dark' : 'kx-root'} style={{ minHeight: 0 }}>
      <div
        ref={setBox}
        role={role}
        className={className}
        style={{ position: 'fixed', zIndex: 1300, top: at.bottom + 6, ...side }}
      >
        {children}
      </div>
    </div>,
    document.body,
  )
}
