import { readSession, writeSession } from '@/core/storage'

/** Frames without and with the blur; the first of each kind come from a queue, whatever they cost. */
const CLEAR = 3
const BLURRED = 5

/** One more beat of the screen for each frame can be seen, but not on a fast screen. */
const isSlow = (clear: number, blurred: number) => blurred > 25 && blurred > 1.5 * clear

let verdict = readSession('kx_glass')
/** False also while nobody knows. */
export const isGlassFast = () => verdict === 'fast'
export const isGlassSlow = () => verdict === 'slow'
const showVerdict = () => document.documentElement.classList.toggle('kx-plain', isGlassSlow())

/**
 * Without a graphics card a blurred page takes several frames' time for each frame, every key press in a dialog
 * included: there the page behind a dialog is only dimmed. The first dialog of a tab tells which machine this is,
 * while its blur is still too faint to be seen.
 */
export function watchGlass() {
  showVerdict()
  if (!verdict) document.addEventListener('animationstart', test)
}

function test({ target, pseudoElement }: AnimationEvent) {
  if (pseudoElement !== '::after' || !(target instanceof Element) || !target.classList.contains('kx-shade')) return
  const fade = target
    .getAnimations({ subtree: true })
    .find(
      ({ effect }) =>
        effect instanceof KeyframeEffect && effect.target === target && effect.pseudoElement === '::after',
    )
  if (!fade) return
  fade.pause()
  const start = Number(fade.effect?.getTiming().delay)
  fade.currentTime = start
  const took: number[] = []
  let last = 0
  requestAnimationFrame(function step(now) {
    // Closed before the end: the next dialog tells.
    if (target.matches('[inert]') || !target.isConnected) return
    if (last) took.push(now - last)
    last = now
    if (took.length < CLEAR + BLURRED) {
      // Only what changes is painted again.
      fade.currentTime = start + Math.max(0, took.length - CLEAR)
      requestAnimationFrame(step)
      return
    }
    // The shortest: the page itself may have been busy for some of them.
    const quickest = (from: number, to: number) => Math.min(...took.slice(from, to))
    verdict = isSlow(quickest(0, CLEAR), quickest(CLEAR + 2, took.length)) ? 'slow' : 'fast'
    writeSession('kx_glass', verdict)
    document.removeEventListener('animationstart', test)
    showVerdict()
    fade.play()
  })
}
