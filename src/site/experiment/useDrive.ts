/*
 * Collects wheel, touch and arrow keys into one mutable object. Listeners raise its velocity and
 * stop autoplay, a timer restores autoplay, and GalleryScene's frame loop reads the object and
 * slows it down.
 */
import { useEffect, useState } from 'react'

const REST_MS = 3_000
const KEY_PUSH: Record<string, number> = { ArrowUp: -2, ArrowLeft: -2, ArrowDown: 2, ArrowRight: 2 }

/** The gallery's velocity, as wheel, arrow keys and a finger change it. It is read every frame and draws nothing itself. */
export function useDrive(canvas: HTMLElement, speed: number) {
  // State serves only to keep the same object between renders; it is mutated, so input triggers no
  // render.
  const [drive] = useState({ velocity: 0, isAutoplay: true })
  useEffect(() => {
    let [touchedAt, fingerY] = [0, 0]
    function push(force: number | undefined) {
      // Keys missing from KEY_PUSH arrive as undefined and must not interrupt autoplay.
      if (force === undefined) return
      drive.velocity += force * speed
      drive.isAutoplay = false
      touchedAt = Date.now()
    }
    function turn(event: WheelEvent) {
      event.preventDefault()
      push(event.deltaY * 0.01)
    }
    function drag({ type, pointerType, clientY }: PointerEvent) {
      if (pointerType !== 'touch') return
      if (type === 'pointermove') push((fingerY - clientY) * 0.02)
      // Also stored on pointerdown, so a new touch doesn't jump from where the last one ended.
      fingerY = clientY
    }
    const listening = new AbortController()
    const { signal } = listening
    // preventDefault needs a non-passive listener; without it the page would scroll along.
    canvas.addEventListener('wheel', turn, { signal, passive: false })
    canvas.addEventListener('pointerdown', drag, { signal })
    canvas.addEventListener('pointermove', drag, { signal })
    document.addEventListener('keydown', ({ key }) => push(KEY_PUSH[key]), { signal })
    // Checked once a second, so autoplay resumes some 3 to 4 seconds after the last push.
    const timer = setInterval(() => {
      if (Date.now() - touchedAt > REST_MS) drive.isAutoplay = true
    }, 1_000)
    return () => {
      listening.abort()
      clearInterval(timer)
    }
  }, [canvas, speed, drive])
  return drive
}
