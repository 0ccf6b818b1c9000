/*
 * Draws the panel's head: the mascot's face for the current mood, a line telling what the panel is
 * busy with, the sound switch and the closing button. The sound setting is kept in storage and
 * mirrored in local state, so that the icon changes at once.
 */
import { ChevronDown, Volume2, VolumeX } from 'lucide-react'
import { useState } from 'react'
import { writeText } from '@/core/storage'
import { type Mood, moodFramePath } from '../advice'
import { isAssistantSoundOn, playChime } from '../mascot/chime'
import { ONBOARDING_STEP_TITLES } from '../onboarding'
import { type Assistant, useAssistant } from './useAssistant'

/**
 * Modes are tested before the step, so a chat opened during the setup is named as a chat. 'done'
 * has no line of its own and falls through to the step's title, as 'step' does.
 */
function subtitleOf({ panel: { mode, tourIndex }, step, stops }: Assistant) {
  if (mode === 'tour') return `Екскурсія · ${tourIndex + 1} з ${stops.length}`
  if (mode === 'chat') return 'Відповідаю на питання'
  if (mode === 'callback') return 'Заявка на дзвінок'
  if (mode === 'reply') return 'Відповідь клієнту'
  return step ? `Налаштування · ${ONBOARDING_STEP_TITLES[step]}` : 'Завжди поруч'
}

export function PanelHeader({ mood, onClose }: { mood: Mood; onClose: () => void }) {
  // The function itself is passed, so React calls it for the first render only.
  const [soundOn, setSoundOn] = useState(isAssistantSoundOn)
  // `soundOn` keeps its old value throughout the handler: when it was false, '1' is stored and the
  // chime sounds as a sample.
  function handleSound() {
    writeText('gb_sound', soundOn ? '0' : '1')
    setSoundOn(!soundOn)
    if (!soundOn) playChime()
  }
  return (
    <header className="gb-head">
      <i />
      <img src={moodFramePath(mood)} alt="" />
      <div>
        <h2>Блимаш</h2>
        <p>{subtitleOf(useAssistant())}</p>
      </div>
      <button
        type="button"
        className="gb-icon"
        aria-label={soundOn ? 'Вимкнути звук Блимаша' : 'Увімкнути звук Блимаша'}
        title={soundOn ? 'Звук реплік увімкнено' : 'Звук реплік вимкнено'}
        onClick={handleSound}
      >
        {soundOn ? <Volume2 size={16} /> : <VolumeX size={16} />}
      </button>
      <button type="button" className="gb-icon" aria-label="Згорнути" title="Згорнути" onClick={onClose}>
        <ChevronDown size={18} />
      </button>
    </header>
  )
}
