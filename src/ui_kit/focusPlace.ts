/** One level of the way from a control up to the page. */
interface Step {
  parent: HTMLElement
  before: Element | null
}
/** Noted while a control has the focus: once it is gone, it can't tell where it stood. */
const trails = new WeakMap<Element, Step[]>()

export function noteTrail(control: Element): Step[] {
  const trail: Step[] = []
  for (let one = control; one.parentElement && one.parentElement !== document.body; one = one.parentElement)
    trail.push({ parent: one.parentElement, before: one.previousElementSibling })
  trails.set(control, trail)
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
  const step = trails.get(control)?.find(({ parent }) => parent.isConnected && parent.checkVisibility())
  if (!step) return
  const { parent, before } = step
  const heir = before ? before.nextElementSibling : parent.firstElementChild
  // Never another control: a second Enter would press it.
  const isPlace = heir instanceof HTMLElement && heir.tabIndex < 0 && heir.checkVisibility()
  focusPlace(isPlace ? heir : parent, { preventScroll: true })
}
