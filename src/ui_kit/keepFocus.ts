/** One level of the way from a control up to the page. */
interface Step {
  parent: HTMLElement
  before: Element | null
}
/** Noted while a control has the focus: once it is gone, it can't tell where it stood. */
const trails = new WeakMap<Element, Step[]>()

function trailOf(control: Element): Step[] {
  const trail: Step[] = []
  for (let one = control; one.parentElement && one.parentElement !== document.body; one = one.parentElement)
    trail.push({ parent: one.parentElement, before: one.previousElementSibling })
  return trail
}

/** Puts the focus on something that is no control, so that Tab goes on from there. */
export function focusPlace(place: HTMLElement, options?: FocusOptions) {
  if (!place.hasAttribute('tabindex')) {
    place.tabIndex = -1
    place.dataset.focusPlace = ''
    const forget = () => {
      place.removeAttribute('tabindex')
      delete place.dataset.focusPlace
    }
    place.addEventListener('blur', forget, { once: true })
  }
  place.focus(options)
}

/** Focuses what stands where a control stood, if the keyboard was on it. */
export function focusInPlaceOf(control: Element) {
  const step = trails.get(control)?.find(({ parent }) => parent.isConnected)
  if (!step) return
  const { parent, before } = step
  const heir = before ? before.nextElementSibling : parent.firstElementChild
  // Never another control: a second Enter would press it.
  const isPlace = heir instanceof HTMLElement && heir.tabIndex < 0 && heir.checkVisibility()
  focusPlace(isPlace ? heir : parent, { preventScroll: true })
}

/**
 * A control that goes, or rests while it works, leaves the focus to nobody. For whoever works by keyboard it stays in
 * that place, and comes back to a control that works again.
 */
export function keepFocus(): () => void {
  let isKeyboard = false
  let control: HTMLElement | undefined
  // A frame later: whoever knows a better place for the focus goes first.
  const changes = new MutationObserver(() => requestAnimationFrame(recover))

  function recover() {
    if (!isKeyboard || !control || document.activeElement !== document.body) return
    if (control.isConnected) control.focus({ preventScroll: true })
    else focusInPlaceOf(control)
  }
  function watch(focused: EventTarget | null) {
    if (!isKeyboard || !(focused instanceof HTMLElement) || focused === document.body) return
    control = focused
    const trail = trailOf(control)
    trails.set(control, trail)
    changes.disconnect()
    changes.observe(control, { attributeFilter: ['disabled'] })
    for (const { parent } of trail) changes.observe(parent, { childList: true })
  }
  function handleKey() {
    isKeyboard = true
    if (document.activeElement !== control) watch(document.activeElement)
  }
  function handlePress() {
    isKeyboard = false
    control = undefined
    changes.disconnect()
  }

  const end = new AbortController()
  const early = { capture: true, signal: end.signal }
  document.addEventListener('keydown', handleKey, early)
  document.addEventListener('pointerdown', handlePress, early)
  document.addEventListener('focusin', ({ target }) => watch(target), early)
  return () => {
    end.abort()
    changes.disconnect()
  }
}
