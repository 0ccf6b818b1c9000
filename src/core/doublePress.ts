/** Nobody can see what has just come, and press it, in less time. */
export const UNSEEN_MS = 400
export const FINGER_PX = 30

let latest: PointerEvent | undefined
let pressed: Element | undefined
let isSecondHalf = false

/** Every browser counts the clicks of a mouse, by the speed that its owner has set, but not every one a finger's taps. */
function endsDoublePress(click: PointerEvent, before: PointerEvent): boolean {
  if (click.detail === 0) return false // by a key
  if (click.pointerType === 'mouse') return click.detail % 2 === 0
  const distance = Math.hypot(click.clientX - before.clientX, click.clientY - before.clientY)
  return click.timeStamp - before.timeStamp < UNSEEN_MS && distance < FINGER_PX
}

/** Whether what was pressed has not moved, gone or been covered since. What it has unfolded a second press would fold. */
const isStillThere = ({ clientX, clientY }: PointerEvent) =>
  !pressed || (!pressed.ariaExpanded && pressed.contains(document.elementFromPoint(clientX, clientY)))

/** The button and not its icon, which the press may replace. */
const pressedBy = ({ target }: PointerEvent) =>
  target instanceof Element ? (target.closest('button, a, label, [role], tr') ?? target) : undefined

/** What a press turns on or off: the second half of a double one would turn it back. A day pressed twice is a period of its own. */
const TURNED = '[aria-pressed]:not([data-day]), [role="switch"], input[type="checkbox"]'
const isTurnedBack = ({ target }: PointerEvent) =>
  target instanceof Element &&
  pressed?.contains(target) &&
  Boolean(target.closest(TURNED) ?? target.closest('label')?.control?.matches(TURNED))

/** A label passes its press on to its control, as another click at the same place: in Firefox with a time of its own. */
const isPassedOn = ({ target, clientX, clientY }: PointerEvent, before: PointerEvent) =>
  clientX === before.clientX &&
  clientY === before.clientY &&
  before.target instanceof Element &&
  before.target !== target &&
  before.target.closest('label')?.control === target

/** For what answers a finger before its click, and keeps that back: the next tap may still belong to this one. */
export function notePress(press: PointerEvent) {
  latest = press
  pressed = pressedBy(press)
}

export const wasLastPressIn = (element: Element) => element.contains(pressed ?? null)

/**
 * Many double-click where a click would do. The second half was not meant for what the first one has brought under the
 * pointer (a confirmation, a dialog, the bin of the next row), so it presses nothing there.
 */
export function guardDoublePresses() {
  window.addEventListener(
    'click',
    (click) => {
      if (latest && isPassedOn(click, latest)) return
      isSecondHalf = latest !== undefined && endsDoublePress(click, latest)
      const isMeant = !latest || !isSecondHalf || (isStillThere(latest) && !isTurnedBack(click))
      notePress(click)
      // A third press begins anew: a finger that removes one line after another is quick.
      if (isSecondHalf) latest = undefined
      if (isMeant) return
      click.preventDefault()
      click.stopPropagation()
    },
    true,
  )
  // Browsers press a button for as long as Enter is held: a switch would go on and off, and what comes next be pressed too.
  window.addEventListener(
    'keydown',
    (press) => {
      const isWriting = press.target instanceof Element && press.target.matches('textarea, [contenteditable="true"]')
      if (press.repeat && press.key === 'Enter' && !isWriting) press.preventDefault()
    },
    true,
  )
}

/** For another button that stays where it is while it comes to mean something else: a double press counts once. */
export const atFirstClick = (act: () => unknown) => () => {
  if (!isSecondHalf) act()
}
