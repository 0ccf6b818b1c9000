import { type ReactNode, useEffect } from 'react'
import { closeLayers, holdBodyClass, isLayerOpen, lockScroll } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useModalHistory } from '@/ui_kit/useModalHistory'

/** A conversation over the whole of a phone's screen. */
export function ChatMobileSheet({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  // Back first takes what lies over the conversation.
  useModalHistory(true, () => (isLayerOpen() ? closeLayers() && false : onClose()))
  useEffect(() => holdBodyClass('kx-sheet-open'), [])
  useEffect(lockScroll, [])
  return (
    <ThemedPortal>
      <div className="chats-sheet">{children}</div>
    </ThemedPortal>
  )
}
