import { userScopedKey } from '@/core/api/browserSession'
import { readText, removeKey, storedKeys, writeText } from '@/core/storage'
import { keyedStore, useKeyed } from './keyedStore'

/** Threads of two accounts may have the same number: who acts for a seller finds nothing of his own there. */
function keyOf(thread: number) {
  const key = `chat_draft_${thread}` as const
  return readText('kordyx_impersonation_email') ? userScopedKey(key) : key
}
const drafts = keyedStore((thread) => readText(keyOf(thread)) ?? '')

/** The unsent reply of a thread. It survives a reload, and the phone's layout finds it too. */
export const useDraft = (thread: number) => useKeyed(drafts, thread)
export const draftOf = drafts.get

export function writeDraft(thread: number, text: string) {
  if (text) writeText(keyOf(thread), text)
  else removeKey(keyOf(thread))
  drafts.set(thread, text)
}

/** For a session that ends on a shared phone. */
export function forgetDrafts() {
  for (const key of storedKeys('chat_draft_')) removeKey(key as `chat_draft_${number}`)
  drafts.clear()
}
