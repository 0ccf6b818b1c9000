/*
 * Groups a flat list of exchanges into one conversation per account: a single pass fills a map by
 * user id, then the entries and the conversations are sorted.
 */
import type { AssistantConversationRecord } from '../mascotRecords'

export interface Conversation {
  userId: number
  title: string
  email: string
  lastAt: string
  /** Oldest first. */
  entries: AssistantConversationRecord[]
}

/** One for each account, the latest first. */
export function conversationsOf(items: readonly AssistantConversationRecord[]): Conversation[] {
  const byUser = new Map<number, Conversation>()
  for (const entry of items) {
    const { user_id: userId, name, email, created_at } = entry
    if (!userId) continue
    // The title and the email come from the first record met for an account; later records don't
    // change them.
    const known = byUser.get(userId) ?? { userId, title: name || email || `#${userId}`, email, lastAt: '', entries: [] }
    byUser.set(userId, known)
    known.entries.push(entry)
    // Compared as text, so the dates must be in a form that sorts by time. The initial `''` loses
    // to a filled date.
    if (created_at > known.lastAt) known.lastAt = created_at
  }
  for (const { entries } of byUser.values()) entries.sort((one, other) => one.id - other.id)
  return [...byUser.values()].sort((one, other) => other.lastAt.localeCompare(one.lastAt))
}
