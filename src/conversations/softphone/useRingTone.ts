import { useEffect } from 'react'

const EVERY_MS = 2_500
const TONE_SECONDS = 0.9

export function useRingTone(isRinging: boolean) {
  useEffect(() => {
    if (!isRinging || typeof AudioContext === 'undefined') return
    const sound = new AudioContext()
    function ring() {
      const tone = new OscillatorNode(sound, { frequency: 440 })
      tone.connect(new GainNode(sound, { gain: 0.06 })).connect(sound.destination)
      tone.start()
      tone.stop(sound.currentTime + TONE_SECONDS)
    }
    ring()
    const timer = setInterval(ring, EVERY_MS)
    return () => {
      clearInterval(timer)
      void sound.close()
    }
  }, [isRinging])
}
