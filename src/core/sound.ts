import { chimeAudioContext, wokenContext } from './soundContext'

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
  const sound = chimeAudioContext()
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
