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
function wokenContext() {
  if (isPressed) wakeSound()
  return context
}
/** None before the first press. */
export const chimeAudioContext = () => context

let lastClick = Number.NEGATIVE_INFINITY
let click: AudioBuffer | null = null

function clickSamples(sound: AudioContext): AudioBuffer {
  const length = Math.floor(0.006 * sound.sampleRate)
  const buffer = sound.createBuffer(1, length, sound.sampleRate)
  const samples = buffer.getChannelData(0)
  for (let i = 0; i < length; i++) {
    const x = i / length
    samples[i] = (0.6 * Math.sin(2 * Math.PI * 3400 * x) + 0.4 * (Math.random() * 2 - 1)) * (1 - x) ** 3
  }
  return buffer
}

/** A short dry click; two within 80 ms sound as one. */
export function playClickTick() {
  if (performance.now() - lastClick < 80) return
  lastClick = performance.now()
  try {
    const sound = wokenContext()
    if (!sound) return
    if (click?.sampleRate !== sound.sampleRate) click = clickSamples(sound)
    const source = sound.createBufferSource()
    const gain = sound.createGain()
    gain.gain.value = 0.08
    source.buffer = click
    source.connect(gain).connect(sound.destination)
    source.start()
  } catch {}
}

/** Answer to a tap on a button that starts something. */
export const tapFeedback = playClickTick

/** Says by sound and touch that something is wrong, to somebody who looks elsewhere. */
export function playErrorBuzz() {
  try {
    navigator.vibrate?.([40, 40, 40])
  } catch {}
  try {
    const sound = wokenContext()
    if (!sound) return
    const play = () => {
      const tone = sound.createOscillator()
      const gain = sound.createGain()
      const at = sound.currentTime
      tone.type = 'sawtooth'
      tone.frequency.value = 180
      gain.gain.setValueAtTime(0.0001, at)
      gain.gain.exponentialRampToValueAtTime(0.25, at + 0.02)
      gain.gain.exponentialRampToValueAtTime(0.0001, at + 0.28)
      tone.connect(gain).connect(sound.destination)
      tone.start(at)
      tone.stop(at + 0.3)
    }
    if (sound.state === 'suspended') void sound.resume().then(play, () => {})
    else play()
  } catch {}
}

/** A rising pair of tones: the second begins `gap` seconds after the first, and each dies away in `fade` seconds. */
export function playTwoTones({ gap, volume, fade }: { gap: number; volume: number; fade: number }) {
  const sound = context
  if (sound?.state !== 'running') return
  for (const [place, frequency] of [784, 1175].entries()) {
    const at = sound.currentTime + place * gap
    const tone = new OscillatorNode(sound, { frequency })
    const gain = new GainNode(sound, { gain: 0 })
    gain.gain.setValueAtTime(0, at)
    gain.gain.linearRampToValueAtTime(volume, at + 0.02)
    gain.gain.exponentialRampToValueAtTime(0.0001, at + fade)
    tone.connect(gain).connect(sound.destination)
    tone.start(at)
    tone.stop(at + fade + 0.05)
  }
}
