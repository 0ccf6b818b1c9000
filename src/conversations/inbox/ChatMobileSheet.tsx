import { type ReactNode, useEffect } from 'react'
import { holdBodyClass, lockScroll } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useCoverHistory } from '@/ui_kit/useCoverHistory'

/** A conversation over the whole of a phone's screen. */
export function ChatMobileSheet({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  useCoverHistory(true, onClose)
  useEffect(() => holdBodyClass('kx-sheet-open'), [])
  useEffect(lockScroll, [])
  return (
    <ThemedPortal>
      <div className="chats-sheet">{children}</div>
    </ThemedPortal>
  )
}
