import { FADE, leave, MODAL_SPRING, move, SHADE, springTiming, type Timing } from './movement'
import { isGlassFast, isGlassSlow } from './plainGlass'

/** A card in the window's middle, a phone's bottom sheet, or the whole window. */
export type DialogForm = 'card' | 'sheet' | 'fullscreen'

const FOCUS: Timing = { duration: 90, easing: 'ease-out' }
const SOFT: Timing = { duration: 250, easing: 'cubic-bezier(0.22, 1, 0.36, 1)' }
const REST = { opacity: 1, transform: 'none' }
const START: Record<DialogForm, Keyframe> = {
  card: { opacity: 0, transform: 'translateY(24px) scale(0.96)' },
  sheet: { transform: 'translateY(100%)' },
  fullscreen: { opacity: 0, transform: 'scale(0.985)' },
}
const END: Record<DialogForm, Keyframe> = {
  card: { opacity: 0, transform: 'translateY(16px) scale(0.97)' },
  sheet: START.sheet,
  fullscreen: { opacity: 0, transform: 'scale(0.99)' },
}

/** The resting values of just those properties that move. */
function restOf(moving: Keyframe): Keyframe {
  const rest: Record<string, string | number> = REST
  return Object.fromEntries(Object.keys(moving).map((name) => [name, rest[name]])) as Keyframe
}

const shadeOf = (form: DialogForm) => (form === 'fullscreen' ? undefined : SHADE)
/** A whole window that fades and grows at a time is more than a slow processor can paint in a frame. */
const isFadeOnly = (form: DialogForm) => form === 'fullscreen' && isGlassSlow()
const isBlurred = (form: DialogForm) => form === 'card' && isGlassFast()

/** What it returns calls it off. */
export function showDialog(layer: Element, card: Element, form: DialogForm): () => void {
  const running = [move(layer, [{ opacity: 0 }, { opacity: 1 }], FADE, shadeOf(form))]
  const timing = form === 'fullscreen' ? SOFT : springTiming(MODAL_SPRING)
  if (!isFadeOnly(form)) running.push(move(card, [START[form], restOf(START[form])], timing))
  // Sharp long before it rests: blurring a whole card for every frame would make it stumble.
  if (isBlurred(form)) running.push(move(card, [{ filter: 'blur(6px)' }, { filter: 'blur(0)' }], FOCUS))
  return () => {
    for (const one of running) one.cancel()
  }
}

/** What it returns calls it off. */
export function hideDialog(layer: Element, card: HTMLElement, form: DialogForm, onGone: () => void): () => void {
  const leaving = [move(layer, [{ opacity: 1 }, { opacity: 0 }], FADE, shadeOf(form))]
  // A sheet that was pulled down leaves from where the finger let it go.
  const from = { ...restOf(END[form]), transform: card.style.transform || 'none' }
  if (!isFadeOnly(form)) leaving.push(move(card, [from, END[form]], form === 'fullscreen' ? SOFT : FADE))
  if (isBlurred(form)) leaving.push(move(card, [{ filter: 'blur(0)' }, { filter: 'blur(4px)' }], FADE))
  return leave(leaving, onGone)
}
