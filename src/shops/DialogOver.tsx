import type { ReactNode } from 'react'

/** Open dialogs close together at Escape; the one in here lies over others that have to stay, and closes alone. */
export function DialogOver({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what bubbles up from the dialog
    <div
      role="presentation"
      className="shop-dialog-over"
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || event.defaultPrevented) return
        event.preventDefault()
        onClose()
      }}
    >
      {children}
    </div>
  )
}
