import { wokenContext } from './soundContext'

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
