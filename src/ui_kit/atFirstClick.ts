import type { MouseEvent } from 'react'

/** Nobody can see what has just come, and press it, in less time. */
export const UNSEEN_MS = 400
const FINGER_PX = 30

type Click = Pick<MouseEvent, 'detail'>

let before: PointerEvent | undefined
let latest: PointerEvent | undefined
window.addEventListener(
  'pointerdown',
  (press) => {
    before = latest
    latest = press
  },
  true,
)

function isSecondHalf({ detail }: Click): boolean {
  const isByKey = detail === 0
  if (isByKey || !latest || !before || latest.timeStamp - before.timeStamp > UNSEEN_MS) return false
  // Every browser counts the clicks of a mouse, but not every one the taps of a finger.
  if (latest.pointerType === 'mouse') return detail > 1
  return Math.hypot(latest.clientX - before.clientX, latest.clientY - before.clientY) < FINGER_PX
}

/** For a button that a press may bring under the pointer: the second half of a double press was not meant for it. */
export const atFirstClick = (act: () => unknown) => (click: Click) => {
  if (!isSecondHalf(click)) act()
}
