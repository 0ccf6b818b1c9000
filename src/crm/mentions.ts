import { matches } from '@/core/search'
import type { TeamMentionRecord } from './task'

const BEGUN_MENTION = /@([^\s@]{0,30})$/
const MOST_SUGGESTIONS = 6

/** The people whom the mention before the caret may mean; nobody when none is begun there. */
export function suggestedPeople(team: readonly TeamMentionRecord[], text: string, caret: number) {
  const query = BEGUN_MENTION.exec(text.slice(0, caret))?.[1]
  if (query === undefined) return []
  return team.filter(({ label }) => matches(query, label)).slice(0, MOST_SUGGESTIONS)
}

export function completeMention(text: string, caret: number, label: string) {
  const before = text.slice(0, caret).replace(BEGUN_MENTION, () => `@${label} `)
  return { text: before + text.slice(caret), caret: before.length }
}
