import type { MouseEvent } from 'react'

type Click = Pick<MouseEvent, 'detail'>

/** Nobody can see what has just come, and press it, in less time. */
export const UNSEEN_MS = 400
const FINGER_PX = 30

let latest: PointerEvent | undefined
/** Whether the latest click followed another at the same place too soon. */
let isSecond = false

/** A key always counts. Every browser counts the clicks of a mouse, but not every one the taps of a finger. */
const isSecondHalf = ({ detail }: Click) =>
  isSecond && detail !== 0 && (detail !== 1 || latest?.pointerType !== 'mouse')

/** Whether what was pressed has not moved, gone or been covered since. */
function isStillThere({ target, clientX, clientY }: PointerEvent): boolean {
  if (!(target instanceof Element)) return true
  const pressed = target.closest('button, a, label, [role], tr') ?? target
  return pressed.contains(document.elementFromPoint(clientX, clientY))
}

/**
 * Many double-click where a click would do. The second half was not meant for what the first one has brought under the
 * pointer (a confirmation, a dialog, the bin of the next row), so it presses nothing there.
 */
export function guardDoublePresses() {
  window.addEventListener(
    'click',
    (click) => {
      const before = latest
      latest = click
      isSecond =
        before !== undefined &&
        click.timeStamp - before.timeStamp < UNSEEN_MS &&
        Math.hypot(click.clientX - before.clientX, click.clientY - before.clientY) < FINGER_PX
      if (!before || !isSecondHalf(click) || isStillThere(before)) return
      click.preventDefault()
      click.stopPropagation()
    },
    true,
  )
}

/** For a button that stays where it is while it comes to mean something else: a double press counts once. */
export const atFirstClick = (act: () => unknown) => (click: Click) => {
  if (!isSecondHalf(click)) act()
}
