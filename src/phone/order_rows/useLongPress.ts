/*
 * Tells a tap from a hold on one element: pointer down starts a timer, and lifting, leaving or
 * moving too far clears it before the hold fires.
 */
import { useEffect, useRef } from 'react'
import { haptic } from '../native'

const HOLD_MS = 480
const SLACK_PX = 8

/** Handlers for an element that is tapped or held; the click that ends a hold is no tap. */
export function useLongPress(onTap: () => void, onHold: (() => void) | undefined) {
  const press = useRef({ x: 0, y: 0, timer: 0, hasFired: false })
  const cancel = () => clearTimeout(press.current.timer)
  useEffect(() => () => clearTimeout(press.current.timer), [])

  return {
    onPointerDown({ clientX, clientY }: React.PointerEvent) {
      cancel()
      press.current = { x: clientX, y: clientY, timer: 0, hasFired: false }
      if (!onHold) return
      press.current.timer = window.setTimeout(() => {
        press.current.hasFired = true
        haptic(true)
        onHold()
      }, HOLD_MS)
    },
    onPointerMove({ clientX, clientY }: React.PointerEvent) {
      // The larger of the two axes counts: 8 px sideways still holds, 9 px cancels.
      if (Math.max(Math.abs(clientX - press.current.x), Math.abs(clientY - press.current.y)) > SLACK_PX) cancel()
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onPointerLeave: cancel,
    onClick() {
      // The click comes after the pointer is lifted, so the flag set by the timer swallows that
      // one click and is reset.
      if (press.current.hasFired) press.current.hasFired = false
      else onTap()
    },
  }
}
