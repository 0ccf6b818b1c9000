import { chimeAudioContext, wokenContext } from './soundContext'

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

/**
 * A rising pair of tones: the second begins `gap` seconds after the first, and each dies away in `fade` seconds. False
 * when nothing can sound here.
 */
export function playTwoTones({ gap, volume, fade }: { gap: number; volume: number; fade: number }): boolean {
  const sound = chimeAudioContext()
  if (sound?.state !== 'running') return false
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
  return true
}
