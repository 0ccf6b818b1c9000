/*
 * Shows the voices as tiles, each with one button to choose it and another to hear a sample. The
 * chosen voice belongs to the caller, while the sample being played is local state. Changing that
 * state is what starts and stops the sound, through the effect.
 */
import { Mic, Play, Square } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import type { MotionOptions } from '../generation'
import { Group } from '../hub/parts'

export function VoicePicker({
  voices,
  voice,
  onChoose,
}: {
  voices: MotionOptions['voices']
  voice: string
  onChoose: (key: string) => void
}) {
  // Holds a single key, so two samples cannot be marked as playing at once.
  const [playing, setPlaying] = useState<string | null>(null)
  useEffect(() => {
    if (!playing) return
    const sample = new Audio(`/voices/${playing}.mp3?v=3`)
    // Clears the state only if this sample is still the current one. Pausing a sample that hasn't
    // started rejects its play promise, and without the comparison that late call would stop the
    // next voice.
    const end = () => setPlaying((key) => (key === playing ? null : key))
    sample.onended = end
    // A rejected play, for example a file that can't be loaded, resets the button as a normal end
    // does.
    sample.play().catch(end)
    // Runs before the next sample starts and on unmount, so the sound doesn't outlive the tiles.
    return () => sample.pause()
  }, [playing])

  // Listening also chooses the voice. A second press on the playing one stops it but leaves it
  // chosen.
  function listen(key: string) {
    onChoose(key)
    setPlaying(key === playing ? null : key)
  }

  return (
    <Group label="Голос">
      <div className="ah-tiles ah-voices">
        {voices.map(({ key, label, gender }) => (
          <div key={key} className="ah-tile" data-chosen={key === voice} data-wide={key === 'brand'}>
            <button type="button" aria-pressed={key === voice} onClick={() => onChoose(key)}>
              <Mic size={14} aria-hidden="true" />
              <b>{label}</b>
              <small>{key === 'brand' ? 'як у рекламі Kordyx' : gender === 'f' ? 'жіночий' : 'чоловічий'}</small>
            </button>
            <Button
              icon={key === playing ? Square : Play}
              aria-label={key === playing ? 'Зупинити' : `Прослухати ${label}`}
              onClick={() => listen(key)}
            />
          </div>
        ))}
      </div>
    </Group>
  )
}
