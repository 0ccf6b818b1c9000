/*
 * Plays the assistant's chime unless the stored setting is '0'; anything else counts as on.
 */
import { readText } from '@/core/storage'
import { playTwoTones } from '@/core/tones'

export const isAssistantSoundOn = () => readText('gb_sound') !== '0'

export function playChime() {
  if (isAssistantSoundOn()) playTwoTones({ gap: 0.11, volume: 0.07, fade: 0.35 })
}
