export interface Spring {
  stiffness: number
  damping: number
  mass: number
}
export const MODAL_SPRING: Spring = { stiffness: 320, damping: 32, mass: 0.9 }

export interface Timing {
  duration: number
  easing: string
}
const timings = new Map<Spring, Timing>()
const STEP = 1 / 60

/** The spring as an easing, so that the browser runs it beside the page's own work. */
export function springTiming(spring: Spring): Timing {
  const known = timings.get(spring)
  if (known) return known
  const { stiffness, damping, mass } = spring
  const speed = Math.sqrt(stiffness / mass)
  const ratio = Math.min(damping / (2 * Math.sqrt(stiffness * mass)), 0.999)
  const swing = speed * Math.sqrt(1 - ratio * ratio)
  const points: number[] = []
  let time = 0
  for (let rest = 1; rest > 0.002 && time < 3; time += STEP) {
    rest = Math.exp(-ratio * speed * time)
    points.push(1 - rest * (Math.cos(swing * time) + ((ratio * speed) / swing) * Math.sin(swing * time)))
  }
  const easing = `linear(${points.map((point) => +point.toFixed(4)).join()}, 1)`
  const timing = {
    duration: Math.round(time * 1000),
    easing: CSS.supports('transition-timing-function', easing) ? easing : 'cubic-bezier(0.22, 1, 0.36, 1)',
  }
  timings.set(spring, timing)
  return timing
}

export const FADE: Timing = { duration: 220, easing: 'ease-out' }

export const prefersStillness = () => window.matchMedia('(prefers-reduced-motion: reduce)').matches

/** What dims the page under a layer of the class `kx-shade`. */
export const SHADE = '::before'

/** Whoever asked for less motion gets the end at once. */
export function move(element: Element, keyframes: Keyframe[], timing: Timing, pseudoElement?: string): Animation {
  return element.animate(keyframes, {
    ...timing,
    pseudoElement,
    duration: prefersStillness() ? 0 : timing.duration,
    fill: 'backwards',
  })
}

/** The way out: it keeps its end until the owner takes the element off the page. What it returns calls it off. */
export function leave(moving: Animation[], onGone: () => void): () => void {
  let isBack = false
  for (const one of moving) one.effect?.updateTiming({ fill: 'both' })
  void Promise.allSettled(moving.map((one) => one.finished)).then(() => !isBack && onGone())
  return () => {
    isBack = true
    for (const one of moving) one.cancel()
  }
}
