import { readSession, writeSession } from '@/core/storage'

/** Frames before the blur; after it, some that still come from a queue, whatever they cost. */
const CLEAR = 3
const QUEUED = 2
/** So many alike decide: for the others the page itself may have been busy. */
const ENOUGH = 3

let verdict = readSession('kx_glass')
/** False also while nobody knows. */
export const isGlassFast = () => verdict === 'fast'
export const isGlassSlow = () => verdict === 'slow'
function showVerdict() {
  const { classList } = document.documentElement
  classList.toggle('kx-plain', isGlassSlow())
  classList.toggle('kx-frosted', isGlassFast())
}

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
    const usual = Math.min(...took.slice(0, CLEAR))
    const blurred = took.slice(CLEAR + QUEUED)
    // A laptop that saves its battery shows 30 frames a second whatever it paints.
    const slow = blurred.filter((time) => time > 25 && time > 1.5 * usual).length
    if (slow < ENOUGH && blurred.length - slow < ENOUGH) {
      // Only what changes is painted again.
      fade.currentTime = start + Math.max(0, took.length - CLEAR)
      requestAnimationFrame(step)
      return
    }
    verdict = slow < ENOUGH ? 'fast' : 'slow'
    writeSession('kx_glass', verdict)
    document.removeEventListener('animationstart', test)
    showVerdict()
    fade.play()
  })
}
