/*
 * Shows its children as a modal dialog in a themed portal for as long as it is mounted; closing is
 * left to whoever renders it, through `onClose`.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import { pickLang } from '@/core/lang'
import { holdBodyClass } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useCover } from '@/ui_kit/useCover'

/** A conversation over the whole of a phone's screen. */
export function ChatMobileSheet({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  const sheet = useRef<HTMLDivElement>(null)
  useCover(sheet, true, onClose)
  // The effect returns what `holdBodyClass` gives back, which React then uses as cleanup on
  // unmount.
  useEffect(() => holdBodyClass('kx-sheet-open'), [])
  return (
    <ThemedPortal>
      <div
        ref={sheet}
        className="chats-sheet"
        role="dialog"
        aria-modal
        aria-label={pickLang('Розмова', 'Conversation')}
        tabIndex={-1}
      >
        {children}
      </div>
    </ThemedPortal>
  )
}
