import { type ReactNode, useEffect } from 'react'
import { holdBodyClass, lockScroll } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'

/** A conversation over the whole of a phone's screen. */
export function ChatMobileSheet({ children }: { children: ReactNode }) {
  useEffect(() => holdBodyClass('kx-sheet-open'), [])
  useEffect(lockScroll, [])
  return (
    <ThemedPortal>
      <div className="chats-sheet">{children}</div>
    </ThemedPortal>
  )
}
