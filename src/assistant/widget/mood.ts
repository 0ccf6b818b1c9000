/*
 * Picks the mascot's face from the assistant's state, the first matching rule winning: what it
 * says while closed, then what the open panel is doing, and last the mood of the stop or scene.
 */
import { knownMood, type Mood } from '../advice'
import type { Assistant } from './useAssistant'

export function moodOf({ panel, chat, stop, scene }: Assistant): Mood {
  const speech = panel.guideHint ?? panel.bubble
  if (!panel.open) return speech ? knownMood(speech.mood ?? 'point') : 'idle'
  if (panel.mode === 'reply') return 'point'
  if (chat.isBusy) return 'think'
  if (chat.input) return 'left'
  // Takes the latest message from 'b', skipping any the seller has sent since.
  if (panel.mode === 'chat') return knownMood(chat.messages.findLast(({ who }) => who === 'b')?.mood ?? 'happy')
  if (panel.mode === 'done') return 'happy'
  if (panel.mode === 'callback') return 'point'
  return (stop ?? scene).mood
}
