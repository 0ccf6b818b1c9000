import type { MouseEvent } from 'react'

/** Nobody can see what has just come, and press it, in less time. */
export const UNSEEN_MS = 400
const FINGER_PX = 30

let latest: PointerEvent | undefined
/** Whether the latest press followed another at the same place too soon. */
let isSecond = false
globalThis.window?.addEventListener(
  'pointerdown',
  (press) => {
    isSecond =
      latest !== undefined &&
      press.timeStamp - latest.timeStamp < UNSEEN_MS &&
      Math.hypot(press.clientX - latest.clientX, press.clientY - latest.clientY) < FINGER_PX
    latest = press
  },
  true,
)

/**
 * For a button that a press may bring under the pointer: the second half of a double press was not meant for it. A key
 * always counts. The browser itself counts the clicks of a mouse, but not everywhere the taps of a finger.
 */
export const atFirstClick =
  <C extends Pick<MouseEvent, 'detail'>>(act?: (click: C) => unknown) =>
  (click: C) => {
    const isMeant = !isSecond || click.detail === 0 || (click.detail === 1 && latest?.pointerType === 'mouse')
    if (isMeant) act?.(click)
  }
