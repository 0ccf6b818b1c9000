import { useState } from 'react'
import { flushSync } from 'react-dom'
import { useIsGone } from '@/core/useIsGone'

/** How long a dialog takes to leave the screen. */
const CLOSING_MS = 220

/** For a dialog that is only mounted while it is open: its owner hears of the closing once it has left the screen. */
export function useClosing(onClosed: () => void) {
  const [isOpen, setOpen] = useState(true)
  const isGone = useIsGone()
  function close() {
    // A late answer closes only the dialog that asked: by now its owner may show another one.
    if (!isOpen || isGone.current) return
    setOpen(false)
    afterLeaving(onClosed)
  }
  return { isOpen, close }
}

/** The next press ends the wait: told later, the owner would close the dialog which that press has opened. */
function afterLeaving(tell: () => void) {
  const waiting = new AbortController()
  const timer = setTimeout(end, CLOSING_MS)
  function end() {
    clearTimeout(timer)
    waiting.abort()
    // At once: drawn together with what the next press opens, the dialog would stay, closed, and that press bring nothing.
    flushSync(tell)
  }
  for (const press of ['pointerdown', 'keydown'])
    document.addEventListener(press, end, { capture: true, signal: waiting.signal })
}
