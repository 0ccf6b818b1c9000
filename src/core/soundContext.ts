let context: AudioContext | null = null

let isPressed = false

/**
 * Browsers let a page sound only after a press: the one audio context wakes at the first press anywhere. Making it holds
 * the page up for several frames, so what the press does comes first.
 */
export function wakeSoundOnPress() {
  window.addEventListener('pointerdown', wakeSoundSoon, { passive: true })
  window.addEventListener('keydown', wakeSoundSoon, { passive: true })
}
function wakeSoundSoon() {
  isPressed = true
  // After more than a second Safari no longer takes it for an answer to the press.
  if (context?.state !== 'running') setTimeout(wakeSound, 400)
}
function wakeSound() {
  try {
    context ??= new AudioContext()
    if (context.state === 'suspended') void context.resume()
  } catch {}
}
/** For a sound that answers the first press itself. */
export function wokenContext() {
  if (isPressed) wakeSound()
  return context
}
/** None before the first press. */
export const chimeAudioContext = () => context
