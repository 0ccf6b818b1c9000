/*
 * Animates a number over 1.6 seconds, each climb starting from the value on screen, so a count
 * that changes midway goes on from there.
 */
import { useEffect, useRef, useState } from 'react'
import { prefersStillness } from '@/ui_kit/movement'

const MS = 1_600

/** A count that climbs to its new value in place of leaping there. */
export function useRising(count: number): number {
  const [shown, setShown] = useState(count)
  const latest = useRef(shown)
  latest.current = shown
  useEffect(() => {
    const from = latest.current
    // A falling or equal count is shown at once.
    if (count <= from || prefersStillness()) return setShown(count)
    const start = performance.now()
    let frame = requestAnimationFrame(function step(now) {
      const share = Math.min(1, Math.max(0, (now - start) / MS))
      // Fast at first, then slowing: from 0 to 80, half the time already shows 70.
      setShown(Math.round(from + (count - from) * (1 - (1 - share) ** 3)))
      if (share < 1) frame = requestAnimationFrame(step)
    })
    return () => cancelAnimationFrame(frame)
  }, [count])
  return shown
}
