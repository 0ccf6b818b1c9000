import { focusInPlaceOf } from './focusPlace'

/**
 * Whatever lies over the page registers here, newest last: one place decides what Escape, Back, Tab and a press
 * outside do, so layers may close in any order.
 */
export interface Layer {
  element: HTMLElement
  onClose: () => unknown
  /** A menu or a picker closes by a press outside; a dialog does not. */
  isPopover: boolean
  /** The button that opened it: a press there is its own business. */
  anchor?: Element | null
  /** Off where typing goes on in the field that the layer belongs to. */
  holdsFocus: boolean
  /** Gets the focus back; by default, what has it now. Read it while rendering where the content may take it at once. */
  opener?: Element | null
}
const layers: Layer[] = []

export function addLayer(layer: Layer): () => void {
  if (!layers.length) {
    window.addEventListener('keydown', handleKey)
    document.addEventListener('pointerdown', handlePress, true)
    document.addEventListener('focusin', noteFocus)
  }
  const { element, opener = document.activeElement } = layer
  // A dialog may come, or come back, together with a list that hangs in it: the list still lies over it.
  const over = layers.findIndex((one) => hangsIn(one, element))
  layers.splice(over < 0 ? layers.length : over, 0, layer)
  if (layer.holdsFocus && !element.contains(document.activeElement)) {
    const first = element.role === 'menu' ? focusableIn(element)[0] : undefined
    ;(first ?? element).focus({ preventScroll: true })
  }
  return () => {
    layers.splice(layers.indexOf(layer), 1)
    // A little later: what it was opened from may come back into sight in this same moment.
    if (layer.holdsFocus) queueMicrotask(() => returnFocus(element, opener))
    if (layers.length) return
    window.removeEventListener('keydown', handleKey)
    document.removeEventListener('pointerdown', handlePress, true)
    document.removeEventListener('focusin', noteFocus)
  }
}

/** A layer that everything else waits for: it takes the focus, and the page stays still. */
export function addDialog(layer: Pick<Layer, 'element' | 'onClose' | 'opener'>): () => void {
  const removeLayer = addLayer({ ...layer, isPopover: false, holdsFocus: true })
  const unlock = lockScroll()
  return () => {
    removeLayer()
    unlock()
  }
}

/** Whether Escape already belongs to something, other than what lies in `own`. */
export const isLayerOpen = (own?: Element | null): boolean => layers.some(({ element }) => !own?.contains(element))

/** What a phone's Back does; false when nothing is open. */
export function closeTopLayer(): boolean {
  const top = layers.at(-1)
  top?.onClose()
  return top !== undefined
}

/** Whether the keyboard belongs to a layer that lies over this element. */
export function isCovered(element: Element | null): boolean {
  const top = layers.findLast((one) => one.holdsFocus)
  return top !== undefined && !top.element.contains(element)
}

/** For whoever leaves the page: false when something stays open, as a form with unsaved text may. */
export const closeLayers = (): boolean => layers.toReversed().every((layer) => layer.onClose() !== false)

/** Whether a layer hangs on something in this element, or in a layer that does. */
const hangsIn = ({ anchor }: Layer, element: Element): boolean =>
  anchor != null &&
  (element.contains(anchor) || layers.some((one) => one.element.contains(anchor) && hangsIn(one, element)))

/** How high an element lies: the largest stacking level around it. */
export function levelOf(element: Element | null | undefined): number {
  let level = 0
  for (let one = element; one; one = one.parentElement)
    level = Math.max(level, Number(getComputedStyle(one).zIndex) || 0)
  return level
}
/** What opens later lies above what is open, whichever numbers their owners chose. */
export function levelAbove(wanted: number, element: Element): number {
  const others = layers.filter((one) => !element.contains(one.element) && !hangsIn(one, element))
  return Math.max(wanted, ...others.map((one) => levelOf(one.element) + 1))
}

function returnFocus(element: HTMLElement, opener: Element | null) {
  if (layers.some((one) => one.element === element)) return
  const active = document.activeElement
  // It has moved on by itself.
  if (active && active !== document.body && !element.contains(active)) return
  const target = opener?.isConnected && opener !== document.body ? opener : layers.at(-1)?.element
  if (target instanceof HTMLElement) target.focus({ preventScroll: true })
  // It is gone, rests, is out of sight, or was only the place of something gone.
  if (opener && document.activeElement !== target) focusInPlaceOf(opener)
}

function handleKey(event: KeyboardEvent) {
  if (event.defaultPrevented || event.isComposing) return
  if (event.key === 'Tab') keepFocusInside(event)
  // Only what lies on top: the form beneath may hold something typed.
  if (event.key === 'Escape') layers.at(-1)?.onClose()
}

let hasClosedPopover = false
/** Whether the press that has just begun was a popover's: what lies beneath stays as it is. */
export const isPressTaken = (): boolean => hasClosedPopover

function handlePress(event: PointerEvent) {
  const pressed = event.target
  hasClosedPopover = false
  if (!(pressed instanceof Node)) return
  for (const layer of layers.toReversed()) {
    if (!layer.isPopover || layer.element.contains(pressed) || layer.anchor?.contains(pressed)) return
    hasClosedPopover = true
    layer.onClose()
  }
}

const FOCUSABLE =
  'a[href], button:not(:disabled), input:not(:disabled, [type="hidden"]), select:not(:disabled), textarea:not(:disabled), summary, [contenteditable="true"], [tabindex]'

export function focusableIn(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (one) => one.tabIndex >= 0 && one.checkVisibility({ visibilityProperty: true }),
  )
}

/** A button that rests while it works leaves the focus to nobody: Tab goes on from its place, not from the top. */
let lastFocus: Element | null = null
function noteFocus({ target }: FocusEvent) {
  lastFocus = target instanceof Element ? target : null
}

function keepFocusInside(event: KeyboardEvent) {
  const layer = layers.findLast((one) => one.holdsFocus && one.element.checkVisibility({ visibilityProperty: true }))
  if (!layer) return
  const active = document.activeElement
  const isInside = layer.element.contains(active)
  // A popover without focus of its own belongs to the field in front of it.
  if (
    !isInside &&
    active &&
    layers.some((one) => one.element.contains(active) && layers.indexOf(one) > layers.indexOf(layer))
  )
    return
  const stops = focusableIn(layer.element)
  const from = active === document.body ? lastFocus : active
  const side = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING
  const ahead = from?.isConnected ? stops.filter((stop) => from.compareDocumentPosition(stop) & side) : []
  // The browser finds the next one by itself, and only beyond the last one the page.
  if (isInside && ahead.length > 0) return
  event.preventDefault()
  const ways = ahead.length > 0 ? ahead : stops
  const next = event.shiftKey ? ways.at(-1) : ways[0]
  ;(next ?? layer.element).focus()
}

let locks = 0
let before = { overflow: '', paddingRight: '' }

/** The page stays still until the last one who asked for it has let go. */
export function lockScroll(): () => void {
  const { style } = document.body
  if (locks++ === 0) {
    before = { overflow: style.overflow, paddingRight: style.paddingRight }
    // Without its scroll bar, or the place that is kept for one, the page would grow wider and jump.
    const bar = window.innerWidth - document.documentElement.getBoundingClientRect().width
    const zoom = (document.body as { currentCSSZoom?: number }).currentCSSZoom ?? 1
    if (bar > 0) style.paddingRight = `${bar / zoom}px`
    style.setProperty('--kx-missing-bar', `${bar / zoom}px`)
    style.overflow = 'hidden'
    // A dialog's shade reaches to the window's edge.
    document.documentElement.style.scrollbarGutter = 'auto'
  }
  return once(() => {
    if (--locks > 0) return
    Object.assign(style, before)
    style.removeProperty('--kx-missing-bar')
    document.documentElement.style.scrollbarGutter = ''
  })
}

const holders = new Map<string, number>()

/** A class on the body that says what is open; it stays while anybody holds it. */
export function holdBodyClass(name: string): () => void {
  holders.set(name, (holders.get(name) ?? 0) + 1)
  document.body.classList.add(name)
  return once(() => {
    const left = (holders.get(name) ?? 1) - 1
    holders.set(name, left)
    if (left === 0) document.body.classList.remove(name)
  })
}

function once(work: () => void): () => void {
  let isDone = false
  return () => {
    if (!isDone) work()
    isDone = true
  }
}
