import type { MouseEvent } from 'react'

type Click = Pick<MouseEvent, 'detail'>

/** Nobody can see what has just come, and press it, in less time. */
export const UNSEEN_MS = 400
const FINGER_PX = 30

let latest: PointerEvent | undefined
/** Whether the latest click followed another at the same place too soon. */
let isSecond = false
globalThis.window?.addEventListener(
  'click',
  (click) => {
    isSecond =
      latest !== undefined &&
      click.timeStamp - latest.timeStamp < UNSEEN_MS &&
      Math.hypot(click.clientX - latest.clientX, click.clientY - latest.clientY) < FINGER_PX
    latest = click
  },
  true,
)

/**
 * False for the second half of a double press. A key always counts. The browser itself counts the clicks of a mouse, but
 * not everywhere the taps of a finger.
 */
export const isFirstClick = ({ detail }: Click) =>
  !isSecond || detail === 0 || (detail === 1 && latest?.pointerType === 'mouse')

/** For a button that a press may bring under the pointer: the second half of a double press was not meant for it. */
export const atFirstClick =
  <C extends Click>(act?: (click: C) => unknown) =>
  (click: C) => {
    if (isFirstClick(click)) act?.(click)
  }
