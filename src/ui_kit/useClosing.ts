import { useState } from 'react'

/** How long a dialog takes to leave the screen. */
const CLOSING_MS = 220

/** For a dialog that is only mounted while it is open: its owner hears of the closing once it has left the screen. */
export function useClosing(onClosed: () => void) {
  const [isOpen, setOpen] = useState(true)
  function close() {
    setOpen(false)
    setTimeout(onClosed, CLOSING_MS)
  }
  return { isOpen, close }
}
