/*
 * Holds a screen's short message and draws it as a pill that fades in place after its owner has
 * cleared it. `useFloatingToast` gives the owner the message and a `tell` function; the owner
 * passes the message to `FloatingToast` and clears it in `onClose`. The component keeps its own
 * copy in `shown`, which outlives `toast` until the leaving animation has finished.
 */
import { Check, TriangleAlert } from 'lucide-react'
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { afterSeen } from '@/core/afterSeen'
import { showToast } from '@/core/events'
import { useIsGone } from '@/core/useIsGone'
import { move, type Timing } from './movement'
import './FloatingToast.css'

interface Told {
  ok: boolean
  msg: string
}
interface FloatingToastProps {
  toast: Told | null | undefined
  /** After this time `onClose` is called by itself. */
  shownMs?: number
  onClose: () => void
}
const TIMING: Timing = { duration: 220, easing: 'cubic-bezier(0.32, 0.72, 0, 1)' }

/** A screen's message, and how to tell the next. Once the screen has gone, a notice tells of a failure. */
export function useFloatingToast<T extends Told = Told>() {
  const [toast, setToast] = useState<T | null>(null)
  const isGone = useIsGone()
  // Keeps its identity between renders, so it can stand in dependency lists. After the screen has
  // gone, a success or a `null` is dropped silently.
  const tell = useCallback(
    (next: T | null) => {
      if (!isGone.current) setToast(next)
      else if (next && !next.ok) showToast({ ok: false, text: next.msg })
    },
    [isGone],
  )
  return [toast, tell] as const
}

/** A screen's own short message. Its owner clears it; a press does too. */
export function FloatingToast({ toast, shownMs, onClose }: FloatingToastProps) {
  const [shown, setShown] = useState(toast)
  const box = useRef<HTMLButtonElement>(null)
  // Set during rendering, so React renders again with the new message before painting the old one.
  // Messages are compared by identity: the same text in a new object is a new message.
  if (toast && toast !== shown) setShown(toast)
  const isLeaving = !toast

  const expire = useEffectEvent(onClose)
  useEffect(() => {
    // The wait starts again with each new message; without `shownMs` only a press or the owner
    // ends it.
    if (toast && shownMs) return afterSeen(expire, shownMs)
  }, [toast, shownMs])

  useEffect(() => {
    if (!shown || !isLeaving || !box.current) return
    const leaving = move(
      box.current,
      [{ opacity: 1 }, { opacity: 0, transform: 'translateY(12px) scale(0.96)' }],
      TIMING,
    )
    // Holds the last frame, or the pill would flash back before the render that removes it.
    leaving.effect?.updateTiming({ fill: 'both' })
    // Cancelling rejects `finished`; the empty handler keeps that from surfacing as an unhandled
    // rejection.
    leaving.finished.then(
      () => setShown(null),
      () => {},
    )
    // A message that comes during the fade cancels it, and the same pill stands there in full
    // again.
    return () => leaving.cancel()
  }, [shown, isLeaving])

  return (
    <div aria-live={shown && !shown.ok ? 'assertive' : 'polite'}>
      {shown && (
        <button
          type="button"
          ref={box}
          className="kx-float-toast kx-toast-pill"
          data-ok={shown.ok || undefined}
          onClick={onClose}
        >
          <span className="kx-float-toast-badge">
            {shown.ok ? <Check size={13} strokeWidth={3} /> : <TriangleAlert size={13} strokeWidth={2.4} />}
          </span>
          <span className="kx-float-toast-text">{shown.msg}</span>
        </button>
      )}
    </div>
  )
}
